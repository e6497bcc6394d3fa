/*
 * Takes the skeleton and the motion of the spider and the crab from their bodies made in code. A
 * bare model gives the bones at rest, which landedSkeleton rebuilds under new names and
 * landedJoints turns into points. For the clips, take runs the game's own animation on such a
 * model step by step and notes the bones after each step. Both ways pass names through renamed, so
 * that tracks and skeleton agree.
 */
import { Bone, Group, type Matrix4, type Quaternion, type SkinnedMesh, Vector3 } from "three";
import { newAnimState } from "../../../client/src/models/anim-state";
import { CRAB_LEG } from "../../../client/src/models/beasts/crab";
import { SPIDER_LEG } from "../../../client/src/models/beasts/spider";
import { animate, makeMonsterModel } from "../../../client/src/models/models";
import { initBareModels } from "../../../client/src/models/testing";
import type { AnimState, Model } from "../../../client/src/models/types";
import type { Tracks } from "../bodies/clips/document";
import type { Joints } from "./skeleton";

/** Animals on many legs keep the bones and the motion of their bodies made in code. */

/** Bones of a side are numbered there from the right to the left one. */
const PAIRS: Readonly<Record<string, number>> = { h: 4, k: 4, l: 3 };
const PARTS: Readonly<Record<string, string>> = { h: "hip", k: "knee", l: "leg" };

/**
 * Sides change over: clL becomes claw_r, and the lower numbers go to the right. With three pairs
 * of legs, l4 gives 4 % 3 = 1 and is not below 3, so it becomes leg_1_l; h2 becomes hip_2_r. Other
 * names stay as they are.
 */
function renamed(name: string): string {
  if (name === "clL") return "claw_r";
  if (name === "clR") return "claw_l";
  const [, part = "", number = ""] = /^([hkl])(\d)$/.exec(name) ?? [];
  if (!part) return name;
  const pairs = PAIRS[part]!;
  return `${PARTS[part]}_${Number(number) % pairs}_${Number(number) < pairs ? "r" : "l"}`;
}

const bonesOf = (model: Model): Bone[] => (model.mesh as SkinnedMesh).skeleton.bones;

function bareModel(key: string): Model {
  initBareModels();
  return makeMonsterModel(key);
}

/** The same bones at rest, by our names. */
export function landedSkeleton(key: string): { root: Group; bones: Record<string, Bone> } {
  const root = new Group();
  const bones: Record<string, Bone> = {};
  for (const source of bonesOf(bareModel(key))) {
    const bone = new Bone();
    bone.name = renamed(source.name);
    // Taken from the stored rest and not from the bone's present pose, which an animation may have
    // moved.
    (source.userData["rest"] as Matrix4).decompose(bone.position, bone.quaternion, bone.scale);
    // Parents must come before their children in the list, for a bone whose parent is not yet
    // noted is hung on the root.
    (bones[renamed(source.parent?.name ?? "")] ?? root).add(bone);
    bones[bone.name] = bone;
  }
  root.updateMatrixWorld(true);
  return { root, bones };
}

/** Where the bones of the left side begin, and where its feet stand. */
export function landedJoints(key: string): Joints {
  const { bones } = landedSkeleton(key);
  const joints: Record<string, [number, number, number]> = {};
  for (const [name, bone] of Object.entries(bones)) {
    if (name.endsWith("_r")) continue;
    joints[name.replace(/_l$/, "")] = bone.getWorldPosition(new Vector3()).toArray();
    const [, part, pair] = /^(knee|leg)_(\d)_l$/.exec(name) ?? [];
    if (!part) continue;
    // The foot is no bone, so its place is reckoned in the space of the last one. Crab legs fan
    // out around the middle pair: pair 0 is turned by +fan, pair 1 not at all, pair 2 by -fan.
    const foot =
      part === "knee"
        ? new Vector3(SPIDER_LEG.shin[0], SPIDER_LEG.shin[1], 0)
        : new Vector3(CRAB_LEG.out, -0.32, 0).applyAxisAngle(new Vector3(0, 1, 0), -CRAB_LEG.fan * (Number(pair) - 1));
    joints[`foot_${pair}`] = bone.localToWorld(foot).toArray();
  }
  return joints;
}

interface Frame {
  turns: Quaternion[];
  places: Vector3[];
}

interface Take {
  seconds: number;
  frames: number;
  state: (at: number) => Partial<AnimState>;
  /** Seconds in which the end of a loop flows into its beginning. */
  blend?: number;
}

/** Lets the body live, and notes every bone. What turns the body as a whole goes to its first bone. */
function take(key: string, { seconds, frames, state, blend = 0 }: Take): Tracks {
  const model = bareModel(key);
  const bones = bonesOf(model);
  const step = seconds / frames;
  const now = newAnimState({ speedK: 1, t: 0 });
  const live = (at: number, dt: number): void => animate(model, Object.assign(now, state(at)), dt);
  // Time stands at 0 while the steps still run, so that whatever eases toward its state has
  // settled before the first note.
  for (let i = 0; i < 120; i++) live(0, step);
  // For the idle loop, 0.8 s at steps of 0.2 s makes 4 further notes beyond the end.
  const more = Math.round(blend / step);
  const noted: Frame[] = [];
  for (let i = 0; i <= frames + more; i++) {
    live(i * step, i ? step : 0);
    const { mesh } = model;
    noted.push({
      turns: bones.map((bone, k) => (k ? bone : mesh).quaternion.clone()),
      places: bones.map((bone, k) => (k ? bone : mesh).position.clone()),
    });
  }
  const closed = noted.slice(0, frames + 1).map((frame, i): Frame => {
    if (i >= more) return frame;
    // Note 0 is replaced wholly by note 20, the loop's last, so end and beginning are the same.
    // Notes 1 to 3 then go over to their own pose by quarters, and from note 4 on nothing is
    // mixed.
    const after = noted[i + frames]!;
    return {
      turns: frame.turns.map((turn, k) => after.turns[k]!.clone().slerp(turn, i / more)),
      places: frame.places.map((place, k) => after.places[k]!.clone().lerp(place, i / more)),
    };
  });
  const tracks: Tracks = { times: closed.map((_, i) => i * step), turns: {}, places: {} };
  const rest = landedSkeleton(key).bones;
  bones.forEach((bone, k) => {
    const name = renamed(bone.name);
    const turns = closed.map((frame) => frame.turns[k]!);
    const places = closed.map((frame) => frame.places[k]!);
    const { quaternion, position } = rest[name]!;
    // Measured against the rest and not against the first note, so a bone held still in a bent
    // pose keeps its track. One that stays within 0.004 radians of its rest gets none.
    if (turns.some((turn) => turn.angleTo(quaternion) > 0.004)) Object.assign(tracks.turns, { [name]: turns });
    if (places.some((place) => place.distanceTo(position) > 0.001)) Object.assign(tracks.places, { [name]: places });
  });
  return tracks;
}

/** Metres a second, and how long a step then lasts: see `scuttle`. */
const GAITS: Readonly<Record<string, Readonly<Record<"walk" | "run", readonly [pace: number, seconds: number]>>>> = {
  spider: { walk: [2.4, 0.4848], run: [5, 0.2909] },
  crab: { walk: [1.6, 0.3341], run: [4, 0.1909] },
};

export function landedClips(key: string): { clips: Record<string, Tracks>; pace: Record<string, number> } {
  const { walk, run } = GAITS[key]!;
  // Twelve steps span just one stride, so the loop needs no blend. The spider's walk of 2.4 gives
  // a speedK of 0.6, its run of 5 gives 1.25.
  const gait = ([pace, seconds]: readonly [number, number]): Tracks =>
    take(key, { seconds, frames: 12, state: () => ({ moving: true, speedK: pace / 4, t: 0 }) });
  const blow = (at: number, seconds: number): number => (at < seconds ? at / seconds : -1);
  return {
    pace: { walk: walk[0], run: run[0] },
    clips: {
      Idle_Loop: take(key, { seconds: 4, frames: 20, blend: 0.8, state: (t) => ({ t }) }),
      Walk_Loop: gait(walk),
      Run_Loop: gait(run),
      // The blow counts at .55 of it: after .33 s.
      Attack: take(key, { seconds: 0.8, frames: 16, state: (at) => ({ attack: blow(at, 0.6), t: 0 }) }),
      Hit: take(key, {
        seconds: 0.4,
        frames: 8,
        // Borrows the beginning of the blow as a flinch: it rises from 0 to 0.2 at 0.2 s and is
        // back at 0 after 0.4 s.
        state: (at) => ({ attack: 0.2 * Math.sin((Math.PI * at) / 0.4), t: 0 }),
      }),
      Death: take(key, { seconds: 1.2, frames: 18, state: (at) => ({ dead: at, t: 0 }) }),
    },
  };
}
