/** Loaded people, tried on their skeleton without any file: what they play, hold, wear and leave behind. */
import {
  AnimationClip,
  BoxGeometry,
  BufferAttribute,
  Matrix4,
  MeshStandardMaterial,
  Quaternion,
  QuaternionKeyframeTrack,
  Skeleton,
  SkinnedMesh,
  Vector3,
  VectorKeyframeTrack,
} from "three";
import { afterAll, beforeAll, describe, expect, test } from "vitest";
import { newAnimState } from "../../../client/src/models/anim-state";
import { setHeld } from "../../../client/src/models/models";
import { type ClipContext, chooseClip, newClipMemory, workKind } from "../../../client/src/models/rig/choose-clip";
import { endireita, rotOnlyClip } from "../../../client/src/models/rig/clip-ops";
import { twoBoneIk } from "../../../client/src/models/rig/ik";
import { prepareClips, type RigLib, setRigLib } from "../../../client/src/models/rig/library";
import { animateRig, makeRigAdapter } from "../../../client/src/models/rig/rig";
import type { RigHuman } from "../../../client/src/models/rig/types";
import { initBareModels } from "../../../client/src/models/testing";
import type { AnimState, ModelOpts } from "../../../client/src/models/types";
import { fitSkinnedBounds } from "../../../client/src/render/skinned/bounds";
import { mergedShapes } from "../../../client/src/render/skinned/merge";
import { humanSkeleton } from "./skeletons";

/** A mesh of boxes, one on each bone. */
function boxesOn(name: string, bones: readonly string[], region = 0): SkinnedMesh[] {
  // Each box gets a skeleton of its own and hangs under its root; partOf later brings boxes
  // together on one.
  return bones.map((bone) => {
    const { root, bones: all } = humanSkeleton();
    const list = Object.values(all);
    // The box is built where its bone stands at rest, because a bound mesh keeps its shape in the
    // coordinates of the rest pose.
    const at = all[bone]!.getWorldPosition(new Vector3());
    const shape = new BoxGeometry(0.1, 0.1, 0.1).translate(at.x, at.y, at.z);
    const { count } = shape.getAttribute("position");
    // Repeats a value for each corner: a box has 24 corners, so four numbers per corner make 96.
    const fill = (size: number, value: readonly number[]) =>
      Array.from({ length: count }, () => value)
        .flat()
        .slice(0, count * size);
    // Each corner follows one bone with full weight. The index is the bone's place in list, so the
    // skeleton bound below must use the same order.
    shape.setAttribute(
      "skinIndex",
      new BufferAttribute(new Uint16Array(fill(4, [list.indexOf(all[bone]!), 0, 0, 0])), 4),
    );
    shape.setAttribute("skinWeight", new BufferAttribute(new Float32Array(fill(4, [1, 0, 0, 0])), 4));
    shape.setAttribute("_casa", new BufferAttribute(new Float32Array(fill(1, [region])), 1));
    const mesh = new SkinnedMesh(shape, new MeshStandardMaterial({ name }));
    // Several boxes of one name get the bone added, so that they can be told apart.
    mesh.name = bones.length > 1 ? `${name}_${bone}` : name;
    root.add(mesh);
    mesh.bind(new Skeleton(list), new Matrix4());
    return mesh;
  });
}

/**
 * Moves the meshes under the root of the first and binds them to its skeleton. Their bone indices
 * stay valid because boxesOn takes the order from humanSkeleton for each of them. The first mesh
 * must already have a parent.
 */
const partOf = (...meshes: SkinnedMesh[]) => {
  const [first, ...rest] = meshes;
  const scene = first!.parent!;
  for (const mesh of rest) {
    scene.add(mesh);
    mesh.bind(first!.skeleton, new Matrix4());
  }
  return scene;
};

/** A clip that holds the rest pose, fingers included. */
function stillClip(name: string, seconds: number): AnimationClip {
  // Two equal keys per bone, at the start and at the end, give the clip its length without any
  // motion. Whatever moves in a test therefore comes from the rig and not from the clip.
  const { bones } = humanSkeleton();
  const tracks = Object.values(bones).map((bone) => {
    const q = bone.quaternion.toArray();
    return new QuaternionKeyframeTrack(`${bone.name}.quaternion`, [0, seconds], [...q, ...q]);
  });
  // The pelvis also gets a track for its place, the one position track that rotOnlyClip is
  // expected to keep.
  const at = bones["pelvis"]!.position.toArray();
  return new AnimationClip(name, seconds, [
    ...tracks,
    new VectorKeyframeTrack("pelvis.position", [0, seconds], [...at, ...at]),
  ]);
}

/**
 * Seconds per clip. The table fills the library and also answers, in the tests of the choice,
 * which clips exist and how long they are.
 */
const CLIPS: Readonly<Record<string, number>> = {
  ...{ Idle_Loop: 2, Sword_Idle: 2, Walk_Loop: 0.7, Jog_Fwd_Loop: 0.56, Sprint_Loop: 0.5, Death01: 1.5 },
  ...{ Punch_Jab: 0.8, Punch_Cross: 0.8, Sword_Regular_A: 0.9, Sword_Regular_B: 0.9, Sword_Regular_C: 0.9 },
  ...{ Sword_Attack: 1, Spell_Simple_Shoot: 1, OverhandThrow: 1, Roll: 0.7, Hit_Chest: 0.5, Hit_Head: 0.5 },
  ...{ Mining_Loop: 1.5, Interact: 1, Consume: 1.4, Sword_Block: 0.6 },
};

beforeAll(() => {
  initBareModels();
  const record = () => Object.create(null);
  const lib: RigLib = {
    parts: record(),
    clips: record(),
    clipsRot: record(),
    clipsRotBase: record(),
    animals: record(),
  };
  for (const [name, seconds] of Object.entries(CLIPS)) lib.clips[name] = stillClip(name, seconds);
  // Skin is marked with region 1 and the clothes with 0.
  const skin = boxesOn("MpfbBody", ["spine_02"], 1);
  const shirt = boxesOn("Roupa_camisa", ["spine_03"]);
  const shoes = boxesOn("Roupa_sapatos", ["foot_l"]);
  lib.parts["base_male_mpfb"] = partOf(...skin, ...shirt, ...shoes);
  lib.parts["conj_fullplate_m_mpfb"] = partOf(
    ...boxesOn("armor_chest", ["spine_02"]),
    ...boxesOn("armor_legs", ["thigh_l"]),
  );
  // Comes after the clips are in, since it works on what the library holds, and before a hero is
  // made from it.
  prepareClips(lib);
  setRigLib(lib);
});
afterAll(() => setRigLib(null));

const hero = () => makeRigAdapter({ kind: "human", hero: true, sex: "male" })!;

describe("choosing a clip", () => {
  const context = (more: Partial<ClipContext> = {}): ClipContext => ({
    ...{
      sub: "human",
      weapon: null,
      shield: false,
      speed: 1,
      time: 0,
      pace: 5,
      back: false,
      work: null,
      // A fixed chance makes the choice among several clips the same in each run.
      chance: () => 0,
    },
    has: (clip) => clip in CLIPS,
    length: (clip) => CLIPS[clip] ?? 0,
    ...more,
  });
  // A new memory for each call, so that no row of the table depends on the one before.
  const first = (state: Partial<AnimState>, more: Partial<ClipContext> = {}) =>
    chooseClip(newAnimState(state), newClipMemory(), context(more), 1 / 30);

  // A row holds a title, the state, changes to the context, the expected clip and, where it
  // matters, its speed. Rows that set several states at once fix which one wins: a roll beats a
  // blow, and death beats both.
  test.each<[string, Partial<AnimState>, Partial<ClipContext>, string, number?]>([
    ["empty hands rest", {}, {}, "Idle_Loop"],
    ["a sword rests", {}, { weapon: "sword" }, "Sword_Idle"],
    ["an axe hangs", {}, { weapon: "waraxe" }, "Idle_Loop"],
    ["a slow step", { moving: true, speedK: 0.75 }, { pace: 2.1 }, "Walk_Loop", 1],
    ["a trot", { moving: true, speedK: 1.35 }, { pace: 6 }, "Jog_Fwd_Loop", 1.2],
    ["a run", { moving: true, speedK: 1.6 }, { pace: 12 }, "Sprint_Loop", 1.4],
    ["a push against a wall", { moving: true }, { pace: 1 }, "Jog_Fwd_Loop", 0.7],
    ["a golem never hurries", { moving: true, speedK: 1 }, { sub: "golem_basalto", pace: 9 }, "Jog_Fwd_Loop", 0.98],
    ["fists", { attack: 0 }, {}, "Punch_Jab"],
    ["a blow", { attack: 0 }, { weapon: "sword" }, "Sword_Regular_B"],
    ["a special move", { attack: 0, forceClip: "Sword_Attack" }, { weapon: "sword" }, "Sword_Attack"],
    ["the composite bow", { attack: 0 }, { weapon: "cbow" }, "Spell_Simple_Shoot"],
    ["a crossbow", { attack: 0 }, { weapon: "hcrossbow" }, "OverhandThrow"],
    ["a spell", { cast: 0.5 }, {}, "Spell_Simple_Shoot", 1.6],
    ["a roll before everything else", { dodge: true, attack: 0, moving: true }, {}, "Roll", 1.35],
    ["no flinch in a blow", { hurt: true, attack: 0.2 }, { weapon: "sword" }, "Sword_Regular_B"],
    ["no drink on the way", { drink: 1, moving: true, speedK: 0.5 }, {}, "Walk_Loop"],
    ["death", { dead: 0.5, attack: 0, dodge: true }, {}, "Death01", 1],
  ])("%s", (_, state, more, clip, speed) => {
    const choice = first(state, more);
    expect(choice.clip).toBe(clip);
    // Without an expected speed the row checks the clip alone.
    if (speed !== undefined) expect(choice.speed).toBeCloseTo(speed);
  });

  test("two blows differ, each lasts as it began, and a flinch ends with a step", () => {
    // One memory for all calls: it is what tells a new blow from one that goes on.
    const memory = newClipMemory();
    const next = (state: Partial<AnimState>) =>
      chooseClip(newAnimState(state), memory, context({ weapon: "sword" }), 1 / 30).clip;
    const [one, same] = [next({ attack: 0 }), next({ attack: 0.3 })];
    expect(same).toBe(one);
    // A call without an attack ends the blow; only then does the next attack count as a new one
    // and get another clip.
    next({});
    expect(next({ attack: 0 })).not.toBe(one);
    next({});
    // The flinch goes on after hurt is gone, but a step breaks it off.
    expect([next({ hurt: true }), next({}), next({ moving: true })]).toEqual([
      "Hit_Chest",
      "Hit_Chest",
      "Jog_Fwd_Loop",
    ]);
  });

  test("an announced blow is raised, held up, and falls when its time has come", () => {
    const memory = newClipMemory();
    let time = 0;
    let falls = 0;
    for (let left = 1.3; left > 0; left -= 1 / 30) {
      // Attack grows from 0 to 0.55 while the time left runs out: with 0.65 s left it is 0.275.
      const state = newAnimState({ attack: 0.55 * (1 - left / 1.3), windUp: left });
      const { clip, speed } = chooseClip(state, memory, context({ weapon: "sword", time }), 1 / 30);
      expect(clip).toBe("Sword_Attack");
      // Plays the clip as fast as the choice says, and the next call gets the time reached. So the
      // test sees how the speed reacts to the clip's own progress.
      time += speed / 30;
      // Keeps the clip time of the last frame with more than 0.7 s left. By then about 0.6 s have
      // passed; at speed 1 the clip would be past the 0.35 allowed below.
      if (left > 0.7) falls = time;
    }
    expect(falls).toBeLessThan(0.35); // still up after more than half of the time
    // At the end the clip must have come close to 0.55, the share of the attack that the
    // announcement leads up to.
    expect(time).toBeGreaterThan(0.45);
    expect(time).toBeLessThan(0.65);
  });

  test("hands gather a spell until it leaves them, and a short one is thrown at once", () => {
    // Length of the spell, the clip time it may not reach while more than 0.3 s are left, and the
    // time it must have reached with 0.2 s left. A 0 in the middle sets no limit.
    for (const [seconds, before, after] of [
      [1.7, 0.4, 0.42],
      [0.6, 0, 0.5],
    ] as const) {
      const memory = newClipMemory();
      let time = 0;
      let early = 0;
      for (let cast: number = seconds; cast > 0.2; cast -= 1 / 60) {
        time += chooseClip(newAnimState({ cast }), memory, context({ time }), 1 / 60).speed / 60;
        if (cast > 0.3) early = time;
      }
      if (before) expect(early).toBeLessThan(before);
      // The short spell has about 0.4 s to get to 0.5 in the clip, so it must play faster than at
      // speed 1.
      expect(time).toBeGreaterThanOrEqual(after);
    }
  });

  test("work is told by the state, by a craft, or by the tool", () => {
    // Knows the pickaxe alone and gives undefined for other tools; gathering with a sword then
    // falls back to herb.
    const by = (tool: string) => ({ pickaxe: "mine" })[tool];
    const kind = (state: Partial<AnimState>, tool = "") => workKind(newAnimState(state), tool, by);
    // Work named by the state wins over gathering, a craft stops when he walks, and the dead do no
    // work.
    expect([
      kind({ work: "dig", gather: true }),
      kind({ craftT: 1, craftKind: "smith" }),
      kind({ craftT: 1, craftKind: "smith", moving: true }),
      kind({ gather: true }, "pickaxe"),
      kind({ gather: true }, "sword"),
      kind({ gather: true, dead: 1 }),
    ]).toEqual(["dig", "smith", null, "mine", "herb", null]);
  });
});

test("clips are fitted to a body: turns alone, borrowed legs, own right arm", () => {
  const clip = stillClip("Walk_Loop", 1);
  // A place for the upper arm would force the arm lengths of another body on this one; it must be
  // gone after rotOnlyClip.
  clip.tracks.push(new VectorKeyframeTrack("upperarm_l.position", [0], [1, 0, 0]));
  const plain = rotOnlyClip(clip);
  expect(plain.tracks.filter(({ name }) => !name.endsWith(".quaternion")).map(({ name }) => name)).toEqual([
    "pelvis.position",
  ]);
  const idle = stillClip("Idle_Loop", 2);
  const straight = endireita(plain, { base: "Idle_Loop", proprio: /_r$/, giros: { Head: 90 } }, { Idle_Loop: idle });
  // The length is that of the base clip, 2 s, and not the 1 s of the walk.
  expect(straight.duration).toBe(2);
  expect(straight.tracks).toHaveLength(plain.tracks.length);
  const head = straight.tracks.find(({ name }) => name === "Head.quaternion")!;
  // The head rests without a turn in this skeleton, so the 90 degrees asked for are the whole
  // angle, a quarter of a circle.
  expect(new Quaternion().fromArray(head.values).angleTo(new Quaternion())).toBeCloseTo(Math.PI / 2);
  // The base clip is shared with other uses, so the turn must go into a copy of its track.
  expect(idle.tracks.find(({ name }) => name === "Head.quaternion")!.values[0]).toBeCloseTo(0);
});

test("an arm reaches a point, and stretches toward one that is too far", () => {
  const { bones } = humanSkeleton();
  const [upper, lower, hand] = [bones["upperarm_r"]!, bones["lowerarm_r"]!, bones["hand_r"]!];
  const place = (): Vector3 => hand.getWorldPosition(new Vector3());
  // Well within reach: upper and lower arm together measure 0.525.
  const near = new Vector3(-0.1, 1.2, 0.3);
  twoBoneIk(upper, lower, hand, { target: near, pole: new Vector3(-1, -1, 0), weight: 1 });
  expect(place().distanceTo(near)).toBeLessThan(0.005);
  // The pole lies at x = -1 and draws the elbow outward, past the hand at x = -0.1. Without it the
  // hand could arrive with the elbow on the wrong side.
  expect(lower.getWorldPosition(new Vector3()).x).toBeLessThan(-0.2);
  // Five metres ahead is out of reach, so the arm must end straight, with the hand 0.525 from the
  // shoulder and no stretched bones.
  twoBoneIk(upper, lower, hand, { target: new Vector3(-0.2, 1.45, 5), weight: 1 });
  expect(place().distanceTo(upper.getWorldPosition(new Vector3()))).toBeCloseTo(0.265 + 0.26, 2);
});

describe("a hero", () => {
  test("is dressed anew without leaving anything behind, and keeps his sword", () => {
    const model = hero();
    setHeld(model, "sword", null);
    const [sword] = model.held;
    const visible = (): string => {
      const names: string[] = [];
      model.root.traverse((object) => {
        if ((object as SkinnedMesh).isSkinnedMesh && object.visible) names.push(object.name);
      });
      // Sorted, because dressing may add the meshes in another order without changing what is
      // seen.
      return names.sort().join(" ");
    };
    const bare = visible();
    expect(bare).toContain("Roupa_camisa");
    // The body part brings shoes along, but they must not show on this hero.
    expect(bare).not.toContain("sapatos");
    const dress = (chest: "metal" | null): void => {
      // The options are changed in place, and rebuild dresses the same model from them; the model
      // itself is not replaced.
      model.opts.chest = chest;
      model.opts.legs = chest;
      model.rebuild();
    };
    dress("metal");
    expect(visible()).toContain("armor_chest");
    expect(visible()).not.toContain("camisa");
    dress(null);
    // Counted after both outfits have been made once. Changing between them must then find the
    // merged shapes again and add none.
    const shapes = mergedShapes();
    // Even rounds put the metal on and odd ones take it off. The last is round 19, so he ends bare
    // and can be compared with the start.
    for (let i = 0; i < 20; i++) dress(i % 2 ? null : "metal");
    expect(mergedShapes()).toBe(shapes);
    expect(visible()).toBe(bare);
    // The same sword object must still hang in the right hand, not a new one.
    expect(sword?.parent).toBe(model.parts.handR);
  });

  test("is culled where he stands, wherever he was dressed", () => {
    const model = hero();
    // He is dressed at the origin and moved only afterwards, so a sphere that kept world places
    // from the dressing would lie about 72 m off.
    model.root.position.set(60, 0, -40);
    const meshes: SkinnedMesh[] = [];
    model.root.traverse((object) => {
      if ((object as SkinnedMesh).isSkinnedMesh) meshes.push(object as SkinnedMesh);
    });
    // Spheres are known by shape.
    for (const mesh of meshes) mesh.geometry = mesh.geometry.clone();
    fitSkinnedBounds(model.root);
    const [mesh] = meshes;
    // The sphere is kept in the coordinates of the mesh; its matrixWorld brings it to where he
    // stands.
    const { center, radius } = mesh!.boundingSphere!.clone().applyMatrix4(mesh!.matrixWorld);
    expect(Math.hypot(center.x - 60, center.z + 40)).toBeLessThan(0.5);
    expect(radius).toBeLessThan(4);
  });

  // Ordinary objects inherit names like constructor and toString, so a plain lookup by such a name
  // finds a function instead of nothing. The model must come out whole all the same.
  test.each([
    ["a hair style of nowhere", { hairStyle: "constructor" }],
    ["a cape below the first tier", { manto: -3 }],
    ["a metal of nowhere", { chest: "metal", chestMat: "constructor" }],
    ["a beard of nowhere", { beard: "toString" as "full" }],
  ])("stands in spite of %s", (_, more) => {
    const model = makeRigAdapter({ kind: "human", hero: true, sex: "male", ...more } as ModelOpts);
    expect(model?.inner).toBeTruthy();
    // Building once is not enough: dressing again and a frame of motion run through the same odd
    // options and must not throw.
    model!.rebuild();
    animateRig(model!, newAnimState(), 1 / 30);
  });

  test("swings the pick with both hands, and neither wrist nor elbow breaks", () => {
    const model = hero();
    setHeld(model, "pickaxe", null);
    const body = model.inner as RigHuman;
    const state = newAnimState({ work: "mine" });
    const at = (name: string): Vector3 => body.bones[name]!.getWorldPosition(new Vector3());
    // The smallest elbow angle seen, beginning with a straight arm, and the number of strikes.
    let [elbow, struck] = [180, 0];
    for (let i = 0; i < 150; i++) {
      animateRig(model, state, 1 / 30);
      model.root.updateMatrixWorld(true);
      if (model.workHit) struck++;
      // The flag is cleared here after it is read, so that a strike is counted once.
      model.workHit = false;
      // The first second lets the hands come to the pick. Strikes count from the start, elbows
      // only after it.
      if (i < 30) continue;
      for (const side of ["l", "r"]) {
        const [a, b, c] = [at(`upperarm_${side}`), at(`lowerarm_${side}`), at(`hand_${side}`)];
        const angle = (a.sub(b).angleTo(c.clone().sub(b)) * 180) / Math.PI;
        elbow = Math.min(elbow, angle);
      }
    }
    expect(elbow).toBeGreaterThan(40);
    // 150 frames are 5 s, and a loop of 1.5 s at its own speed fits into them three times.
    expect(struck).toBe(3);
    // Where the last strike landed: he stands at the origin, so it must be in front of him, low,
    // and near the middle.
    const { x, y, z } = model.workHitPos!;
    expect(Math.abs(x)).toBeLessThan(0.4);
    expect(y).toBeLessThan(0.75);
    expect(z).toBeGreaterThan(0.6);
  });

  test("held last frames do not add up", () => {
    const model = hero();
    setHeld(model, "sword", null);
    const body = model.inner as RigHuman;
    const state = newAnimState();
    const turn = (): Quaternion => body.bones["middle_02_r"]!.quaternion.clone();
    // Two seconds, enough for the fingers to close fully round the grip.
    for (let i = 0; i < 60; i++) animateRig(model, state, 1 / 30);
    const closed = turn();
    for (let i = 0; i < 60; i++) animateRig(model, state, 1 / 30);
    // After two more seconds the finger must stand as before. If the closing were laid on the pose
    // of the last frame instead of a fresh one, the turn would grow with each frame.
    expect(turn().angleTo(closed)).toBeLessThan(0.001);
    // The clip holds the fingers at rest, so the 65 degrees come from the grip alone. One decimal
    // allows 0.05 rad, or about 3 degrees.
    expect(closed.angleTo(body.restDedos["middle_02_r"]!)).toBeCloseTo((65 * Math.PI) / 180, 1);
  });
});
