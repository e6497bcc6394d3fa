/** The motions of people as the game opens them: their names and lengths, and what grips, steps and blows rely on. */
import { type AnimationClip, type Bone, type KeyframeTrack, type Object3D, Quaternion, Vector3 } from "three";
import { afterAll, beforeAll, describe, expect, test } from "vitest";
import { newAnimState } from "../../../../client/src/models/anim-state";
import { setHeld } from "../../../../client/src/models/models";
import type { ClipSet } from "../../../../client/src/models/rig/clip-ops";
import { fatorQuadril, type RigLib, setRigLib } from "../../../../client/src/models/rig/library";
import { CLIP_FILES } from "../../../../client/src/models/rig/names";
import { animateRig, makeRigAdapter } from "../../../../client/src/models/rig/rig";
import type { RigHuman } from "../../../../client/src/models/rig/types";
import { initBareModels } from "../../../../client/src/models/testing";
import type { AnimState, HumanoidModel } from "../../../../client/src/models/types";
import { mannequinLibrary } from "../mannequin";
import { humanSkeleton } from "../skeletons";
import type { ClipFile } from "./clips";
import { watchFeet } from "./footing";
import { GAITS } from "./gaits";
import { clipBytes, openClips } from "./open";

/**
 * The clips are kept twice: by file, to check what each file holds, and by name in one set, from
 * which the library is built. In that set a later clip of the same name would replace an earlier
 * one.
 */
const files = {} as Record<ClipFile, AnimationClip[]>;
/**
 * Without a prototype, a lookup finds nothing but clips, not inherited names such as
 * "constructor".
 */
const clips: ClipSet = Object.create(null);
let lib: RigLib;

beforeAll(async () => {
  initBareModels();
  for (const file of CLIP_FILES) {
    files[file] = await openClips(file);
    for (const clip of files[file]) clips[clip.name] = clip;
  }
  lib = mannequinLibrary(clips);
  setRigLib(lib);
});
afterAll(() => setRigLib(null));

/**
 * Joining before splitting lets a long list run over several strings. Names must be parted by
 * exactly one space, or an empty name appears in the list.
 */
const names = (...parts: string[]): string[] => parts.join(" ").split(" ");
const WANTED: Record<ClipFile, string[]> = {
  anims: names(
    "Idle_Loop Sword_Idle Walk_Loop Jog_Fwd_Loop Sprint_Loop Sitting_Idle_Loop Punch_Jab Punch_Cross Sword_Regular_A",
    "Stroll_Loop",
    "Sword_Regular_B Sword_Regular_C Sword_Attack Sword_Block OverhandThrow Spell_Simple_Shoot Spell_Simple_Idle_Loop",
    "TreeChopping_Loop Interact Consume PickUp_Table Roll Hit_Chest Hit_Head Death01 Zombie_Idle_Loop",
    "Zombie_Walk_Fwd_Loop Zombie_Scratch",
  ),
  anims_escudo: names("Idle_Shield_Loop Shield_OneShot"),
  anims_ride: names("Ride_Idle Ride_Walk Ride_Gallop"),
  anims_velmorath: ["Spell_Area"],
  anims_trabalho: names(
    "Mining_Loop Dig_Loop Fishing_Cast Fishing_Idle_Loop Gather_Herb_Loop Skinning_Loop Smith_Hammer_Loop",
    "Cook_Stir_Loop",
  ),
};

/** Shortest and longest length in seconds: sounds, blows and works are timed by these. */
const LENGTHS: readonly (readonly [clips: RegExp, from: number, to: number])[] = [
  [/^(Idle_Loop|Sword_Idle)$/, 2, 4],
  [/^Walk_Loop$/, 0.65, 0.75],
  [/^Jog_Fwd_Loop$/, 0.54, 0.58],
  [/^Sprint_Loop$/, 0.47, 0.53],
  [/^(Sword_(Reg|Att)|Punch_|Zombie_Scratch|OverhandThrow)/, 0.7, 1.2],
  [/^Mining_Loop$/, 1.5, 1.5],
  [/^Dig_Loop$/, 1.35, 1.35],
  [/^(Smith_Hammer|Gather_Herb|Cook_Stir)_Loop$/, 1.2, 1.2],
  [/^Skinning_Loop$/, 1.6, 1.6],
  [/^Fishing_Cast$/, 1.2, 2],
  [/^TreeChopping_Loop$/, 0.9, 0.9],
  [/^Roll$/, 0.65, 0.75],
  [/^Death01$/, 0.8, 1.6],
  [/^(Hit_|Sword_Block|Shield_OneShot|Consume|PickUp_Table)/, 0.3, 1.5],
];

const boneNames = Object.keys(humanSkeleton().bones);
type Sampler = { evaluate(time: number): ArrayLike<number> };
/**
 * Reads a track at any time between its keys, without a mixer or a model.
 */
const sampler = (of: KeyframeTrack): Sampler => (of as unknown as { createInterpolant(): Sampler }).createInterpolant();

test("every file has its clips, each with a turn of every bone", async () => {
  let bytes = 0;
  for (const file of CLIP_FILES) {
    expect(files[file].map(({ name }) => name).sort()).toEqual(WANTED[file].toSorted());
    bytes += (await clipBytes(file)).length;
  }
  // The limit is for all files together, not for each.
  expect(bytes).toBeLessThan(700_000);
  const wanted = [
    ...boneNames.map((name) => `${name}.quaternion`),
    ...["pelvis.position", "upperarm_l.position", "upperarm_r.position"],
  ].sort();
  // The lists must be equal, so a superfluous track fails as a missing one does. Places are wanted
  // for the pelvis and both upper arms; other bones have turns alone.
  for (const clip of Object.values(clips)) expect(clip!.tracks.map(({ name }) => name).sort()).toEqual(wanted);
});

test("clips last as long as the game counts on", () => {
  for (const [pattern, from, to] of LENGTHS)
    for (const { name, duration } of Object.values(clips) as AnimationClip[]) {
      if (!pattern.test(name)) continue;
      // A millisecond of slack lets a row name one exact length: from 1.5 to 1.5 accepts 1.499 to
      // 1.501, without the ends.
      expect(duration, name).toBeGreaterThan(from - 0.001);
      expect(duration, name).toBeLessThan(to + 0.001);
    }
});

test("loops close: neither bones nor hips jump, nor turn back at once", () => {
  for (const clip of Object.values(clips) as AnimationClip[]) {
    // Clips that are played once may end in another pose than they began in, so they are left out.
    if (!/Loop$|^Ride_|^Sword_Idle$/.test(clip.name)) continue;
    const { duration } = clip;
    const step = 1 / 30;
    for (const one of clip.tracks) {
      const sample = sampler(one);
      // An interpolant answers with the same buffer each time. Without the copy, all four samples
      // below would show the values of the last call.
      const at = (t: number): number[] => Array.from(sample.evaluate(t)).slice(0, one.getValueSize());
      const [start, end, next, before] = [at(0), at(duration), at(step), at(duration - step)];
      // A turn and its negative are the same.
      const sign = start.length === 4 && start[3]! * end[3]! < 0 ? -1 : 1;
      const gap = Math.hypot(...start.map((v, i) => v - sign * end[i]!));
      expect(gap, `${clip.name} ${one.name}`).toBeLessThan(0.002);
      // Only a tool may stop at once.
      if (/Chop|Hammer|Mining|Dig/.test(clip.name)) continue;
      // Compares the step out of the start with the step into the end. Steady motion across the
      // seam gives 0; a value that comes in by +0.1 and leaves by -0.1 gives 0.2, which fails. The
      // sign has to be applied here too, or a negated turn would look like a jolt.
      const jolt = Math.hypot(...start.map((v, i) => next[i]! - v - sign * (end[i]! - before[i]!)));
      expect(jolt, `${clip.name} ${one.name}`).toBeLessThan(0.2);
    }
  }
});

const hero = (...held: [string | null, string?]): HumanoidModel => {
  const model = makeRigAdapter({ kind: "human", hero: true, sex: "male" })!;
  setHeld(model, ...held);
  return model;
};
const run = (model: HumanoidModel, state: AnimState, seconds: number): void => {
  // The root is not moved here, so the model acts on the spot. Seconds become whole frames: 4 / 30
  // gives four.
  for (let i = 0; i < Math.round(30 * seconds); i++) animateRig(model, state, 1 / 30);
  model.root.updateMatrixWorld(true);
};
const bone = (model: HumanoidModel, name: string): Bone => (model.inner as RigHuman).bones[name]!;
/**
 * Asking for a world position also brings the matrices of the object and its parents up to date.
 */
const place = (object: Object3D): Vector3 => object.getWorldPosition(new Vector3());

test("whoever stands has both feet on the ground, as at rest", () => {
  // The factor for the hips has to stay within 0.005 of 1.
  expect(fatorQuadril(lib, "base_male_mpfb", lib.clipsRotBase["base_male_mpfb"]!["Idle_Loop"])).toBeCloseTo(1, 2);
  const model = hero(null);
  run(model, newAnimState(), 2);
  for (const side of ["l", "r"]) expect(place(bone(model, `ball_${side}`)).y).toBeCloseTo(0.02, 2);
  // Upright: the head above the feet, and the face lifted a little towards whoever looks from above.
  const ahead = new Vector3(0, 0, 1).applyQuaternion(bone(model, "Head").getWorldQuaternion(new Quaternion()));
  // The height of this unit vector is the sine of the pitch: 0.12 to 0.3 is about 7 to 17 degrees
  // above level.
  expect(ahead.y).toBeGreaterThan(0.12);
  expect(ahead.y).toBeLessThan(0.3);
  expect(Math.abs(place(bone(model, "Head")).z)).toBeLessThan(0.06);
});

test.each(Object.entries(GAITS))(
  "feet that bear the body go back with the ground in %s",
  (name, { speed, seconds }) => {
    const model = hero(null);
    const body = model.inner as RigHuman;
    const { mixer } = body;
    // The clip is played by the mixer alone, on a root that stands still: a foot on the ground
    // must then run backwards as fast as the body would get ahead. Without a fade, no other pose
    // is mixed in.
    body.play(name, { fade: 0 });
    // An update by no time puts the first pose on the bones, before the first place is read.
    mixer.update(0);
    const STEP = 1 / 120;
    const ball = (): Vector3 => place(bone(model, "ball_l"));
    let before = ball();
    const speeds: number[] = [];
    for (let t = 0; t < seconds; t += STEP) {
      mixer.update(STEP);
      model.root.updateMatrixWorld(true);
      const now = ball();
      expect(now.y).toBeGreaterThan(-0.01);
      // A foot counts as bearing when its ball is below 3.5 cm at both ends of the step. Going
      // back lowers z, so the speed comes out positive.
      if (Math.max(now.y, before.y) < 0.035) speeds.push((before.z - now.z) / STEP);
      before = now;
    }
    speeds.sort((a, b) => a - b);
    // At 120 steps a second this asks for at least ten samples, so that the median does not hang
    // on one or two.
    expect(speeds.length * STEP).toBeGreaterThan(0.08);
    // The median shrugs off the moments of setting down and lifting. It may differ from the gait's
    // speed by 5 per cent.
    expect(speeds[Math.floor(speeds.length / 2)]! / speed).toBeCloseTo(1, 1);
  },
);

test("the knees of the dying give way, the trunk folds over them, and the head falls last", () => {
  const model = hero(null);
  // One second of standing first, so that the height of the hips below is that of a settled pose.
  run(model, newAnimState(), 1);
  const state = newAnimState();
  const at = (name: string): Vector3 => place(bone(model, name));
  const stood = at("pelvis").y;
  const landed: Record<string, number> = {};
  for (let i = 1; i <= 90; i++) {
    // Counts the seconds since death, up to 1.5.
    state.dead = i / 60;
    animateRig(model, state, 1 / 60);
    model.root.updateMatrixWorld(true);
    const [hips, chest] = [at("pelvis"), at("spine_03")];
    // The chest must be ahead of the hips until these have sunk to 40 per cent of their standing
    // height; after that the trunk may lie as it likes.
    if (hips.y > 0.4 * stood) expect(chest.z - hips.z, `trunk at ${state.dead}`).toBeGreaterThan(0);
    // Overwritten for as long as the part is above 30 cm, so what remains is the last moment
    // before it came down for good. A part that was not once so high has no entry, and the list
    // below would lack it.
    for (const name of ["pelvis", "spine_03", "Head", "hand_l"]) if (at(name).y > 0.3) landed[name] = state.dead;
    for (const side of ["l", "r"]) expect(at(`ball_${side}`).y, "toes").toBeGreaterThan(-0.02);
  }
  // Sorting is stable and the names were entered in this same order, so parts that land in the
  // same frame pass as well.
  expect(Object.keys(landed).toSorted((a, b) => landed[a]! - landed[b]!)).toEqual([
    "pelvis",
    "spine_03",
    "Head",
    "hand_l",
  ]);
});

test("riders stay in the saddle", () => {
  for (const name of ["Ride_Idle", "Ride_Walk", "Ride_Gallop"]) {
    const { values } = clips[name]!.tracks.find((one) => one.name === "pelvis.position")!;
    // Places lie in the track as x, y, z by turns; starting at 1 in steps of 3 picks the heights.
    for (let i = 1; i < values.length; i += 3) {
      expect(values[i], name).toBeGreaterThan(0.25);
      expect(values[i], name).toBeLessThan(0.3);
    }
  }
});

test.each([1, 1.6, 2.1, 3, 3.6, 4.3, 5, 6.2, 7])("no foot slides at %s m/s", (pace) => {
  const { slides, steps, lowest } = watchFeet(hero(null), pace);
  expect(slides).toBeLessThan(16);
  expect(steps).toBeLessThan(5.2);
  expect(lowest).toBeGreaterThan(-2);
});

test.each([2.1, 4, 6.2])("whoever strikes at %s m/s does not stop walking", (pace) => {
  // A blow may disturb the feet somewhat: the limit is 25, against 16 for those who just walk.
  expect(watchFeet(hero("sword"), pace, true).slides).toBeLessThan(25);
});

test("a walk becomes a run, and a run a walk, without a jump of the legs", () => {
  const model = hero(null);
  const state = newAnimState({ moving: true });
  // Measured in the root's own space, the foot's speed leaves out the way the body itself travels.
  const foot = (): Vector3 => model.root.worldToLocal(place(bone(model, "foot_l")));
  const seen = new Set<string>();
  let before: Vector3 | null = null;
  for (let i = 0; i < 120 * 4; i++) {
    // The pace climbs from 2.6 m/s to 6.2 in the first two seconds and falls back in the next two:
    // at i = 120 it is 6.2 - 1.8 = 4.4.
    const pace = 6.2 - 1.8 * Math.abs(i / 120 - 2);
    state.speedK = pace / 6.2;
    // The root has to travel at the pace that the state tells, as it would in play.
    model.root.position.z += pace / 120;
    animateRig(model, state, 1 / 120);
    model.root.updateMatrixWorld(true);
    seen.add((model.inner as RigHuman).cur!.getClip().name);
    const now = foot();
    // A swinging foot outruns the body, but a jump between two poses within 1/120 s would go far
    // beyond three times the pace.
    if (before) expect(120 * now.distanceTo(before), `m/s of a foot at ${pace}`).toBeLessThan(3 * pace);
    before = now;
  }
  // A set keeps the order of first sight. The walk at the end adds nothing new, so this shows that
  // the walk came first and that no third clip was played.
  expect([...seen]).toEqual(["Walk_Loop", "Jog_Fwd_Loop"]);
});

test("whoever wades steps as slowly as he gets ahead", () => {
  const model = hero(null);
  const state = newAnimState({ moving: true, speedK: 0.6 });
  for (let i = 0; i < 60; i++) {
    // The state claims 0.6, which is 3.7 m/s if 1 stands for 6.2 as in the test above, but the
    // body covers 1.9. The clip's rate has to follow the way really covered.
    model.root.position.z += 1.9 / 30;
    animateRig(model, state, 1 / 30);
  }
  expect((model.inner as RigHuman).cur!.timeScale).toBeCloseTo(1.9 / GAITS.Walk_Loop.speed, 1);
});

describe("blades", () => {
  test.each(["Sword_Regular_B", "Sword_Regular_C", "Sword_Attack"])("the edge leads in %s", (forceClip) => {
    const model = hero("sword");
    const [sword] = model.held;
    const state = newAnimState({ attack: 0, attackDur: 0.6, forceClip });
    // Four frames with the blow at its start get the clip going; before that there would be no
    // current action to set by hand.
    run(model, state, 4 / 30);
    state.attack = 0.1;
    const { cur } = model.inner as RigHuman;
    expect(cur!.getClip().name).toBe(forceClip);
    const samples = Array.from({ length: 61 }, (_, k) => {
      // The time is set by hand, and the tiny step after it poses the body there without moving on
      // noticeably. The factor 0.999 keeps the last sample short of the clip's end.
      cur!.time = (k / 60) * 0.999 * cur!.getClip().duration;
      animateRig(model, state, 0.0001);
      model.root.updateMatrixWorld(true);
      const turn = sword!.getWorldQuaternion(new Quaternion());
      return {
        point: sword!.localToWorld(new Vector3(0, 0.6, 0)),
        edge: new Vector3(1, 0, 0).applyQuaternion(turn),
      };
    });
    // 61 samples make 60 moves. Since the first sample is cut off, index i here is the sample
    // before: each move runs from it to the present one and is paired with the edge at its end.
    const moves = samples.slice(1).map(({ point, edge }, i) => ({ edge, move: point.clone().sub(samples[i]!.point) }));
    const longest = Math.max(...moves.map(({ move }) => move.length()));
    // Slow moves say little about the cut, so those up to half the longest are left out.
    const fast = moves.filter(({ move }) => move.length() > longest / 2);
    const sum = (of: (one: (typeof fast)[number]) => number): number => fast.reduce((all, one) => all + of(one), 0);
    // A mean of cosines weighted by length: 1 if the edge points where the blade goes, 0 if the
    // flat leads, below 0 if the back does. 0.6 is about 53 degrees off.
    expect(sum(({ edge, move }) => edge.dot(move)) / sum(({ move }) => move.length())).toBeGreaterThan(0.6);
    // The blow counts while the blade is fastest.
    const when = moves.findIndex(({ move }) => move.length() === longest) / 60;
    // Counted in shares of the clip, the fastest move has to be one of those with index 20 to 29:
    // 20 / 60 is 0.333, while 30 / 60 is already too late.
    expect(when).toBeGreaterThan(0.33);
    expect(when).toBeLessThan(0.5);
  });
});

test("the pick swings with both hands as far as wrists and elbows allow, and strikes low ahead", () => {
  const model = hero("pickaxe");
  const [pick] = model.held;
  const state = newAnimState({ work: "mine", workDur: 1.5, workT: 0, t: 0 });
  for (let i = 0; i < 30; i++) {
    state.workT! += 1 / 30;
    animateRig(model, state, 1 / 30);
  }
  const { cur } = model.inner as RigHuman;
  // Shows the body at a chosen second of the swing; the step is too short to carry the clip on.
  const at = (time: number): void => {
    cur!.time = time;
    animateRig(model, state, 0.0001);
    model.root.updateMatrixWorld(true);
  };
  const fromHandle = (side: string): number => {
    const { x, z } = pick!.worldToLocal(place(bone(model, `hand_${side}`)));
    // In the pick's own space the handle runs along y, so x and z alone give the distance from its
    // axis, wherever along it the hand grips.
    return Math.hypot(x, z);
  };
  for (const part of [0.1, 0.4, 0.63, 0.9]) {
    at(1.5 * part);
    // Both wrists must be about equally far from the handle; a hand that has let go would differ
    // by more than 3.5 cm.
    expect(Math.abs(fromHandle("l") - fromHandle("r"))).toBeLessThan(0.035);
  }
  for (let i = 0; i < 15; i++) {
    at(i / 10);
    for (const side of ["l", "r"]) {
      const [upper, lower, hand] = ["upperarm", "lowerarm", "hand"].map((name) => bone(model, `${name}_${side}`));
      const forearm = place(hand!).sub(place(lower!));
      const along = new Vector3(0, 1, 0).applyQuaternion(hand!.getWorldQuaternion(new Quaternion()));
      // 57.3 turns radians into degrees. A straight wrist gives 0, since the hand's y axis then
      // goes on in the line of the forearm.
      expect(57.3 * forearm.angleTo(along), `wrist ${side} at ${i / 10}`).toBeLessThan(62);
      // Measured between the directions from the elbow to the wrist and to the shoulder: a
      // stretched arm gives 180, and a small angle means an arm folded too tightly.
      expect(57.3 * forearm.angleTo(place(upper!).sub(place(lower!))), `elbow ${side}`).toBeGreaterThan(40);
    }
  }
  at(0.95);
  // A point 70 cm along the handle and 30 cm out from it, seen from the root: at the blow it must
  // be lower than 75 cm and more than 60 cm ahead.
  const { y, z } = model.root.worldToLocal(pick!.localToWorld(new Vector3(0.3, 0.7, 0)));
  expect(y).toBeLessThan(0.75);
  expect(z).toBeGreaterThan(0.6);
});

test("a fist closes round the hilt, and a bow is drawn upright to the cheek", () => {
  const swordsman = hero("sword");
  run(swordsman, newAnimState(), 0.5);
  const { x, z } = swordsman.held[0]!.worldToLocal(place(bone(swordsman, "middle_03_r")));
  // The hilt lies along y as well, so this is how far the middle finger is from its axis.
  expect(Math.hypot(x, z)).toBeLessThan(0.05);

  const archer = hero("bow");
  const state = newAnimState({ attack: 0, attackDur: 0.6 });
  run(archer, state, 1 / 30);
  state.attack = 0.1;
  const { cur } = archer.inner as RigHuman;
  // The bow is judged at 40 per cent of the clip, set by hand after one frame has started it.
  cur!.time = 0.4 * cur!.getClip().duration;
  animateRig(archer, state, 0.0001);
  archer.root.updateMatrixWorld(true);
  const up = new Vector3(0, 1, 0).applyQuaternion(archer.held[0]!.getWorldQuaternion(new Quaternion()));
  // The height of the bow's own upward axis is the cosine of its tilt: 0.9 allows about 26
  // degrees.
  expect(up.y).toBeGreaterThan(0.9);
  expect(place(bone(archer, "hand_r")).distanceTo(place(bone(archer, "Head")))).toBeLessThan(0.3);
});
