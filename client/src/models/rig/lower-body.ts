import { type AnimationClip, Quaternion, Vector3 } from "three";
import type { ClipContext } from "./choose-clip";
import { asked, read, TIME, type Track, tracksOf, value } from "./clip-tracks";
import { type Gait, GEARS, groundOf, isGait, shiftGear } from "./gears";
import type { RigHuman, RigMemory } from "./types";

/** Hips and legs that go on with their own clip while the arms are busy with another: riders', and those of walkers. */

const LOWER = /^(pelvis|(thigh|calf|foot|ball)_[lr])$/;

/** The tracks of hips and legs, and the key that each was read at last. */
interface Legs {
  tracks: readonly Track[];
  keys: Uint16Array;
}
const known = new WeakMap<AnimationClip, Legs>();

function legsOf(clip: AnimationClip): Legs {
  let legs = known.get(clip);
  if (!legs) {
    const tracks = tracksOf(clip).filter(({ bone }) => LOWER.test(bone));
    legs = { tracks, keys: new Uint16Array(tracks.length) };
    known.set(clip, legs);
  }
  return legs;
}

const _turn = new Quaternion();
const _place = new Vector3();

/** Brings hips and legs nearer to a moment of a clip. */
export function poseLegs({ bones }: RigHuman, clip: AnimationClip, time: number, weight: number): void {
  const { tracks, keys } = legsOf(clip);
  asked[TIME] = time;
  for (let i = 0; i < tracks.length; i++) {
    const bone = bones[tracks[i]!.bone];
    if (!bone) continue;
    keys[i] = read(tracks[i]!, keys[i]!);
    if (tracks[i]!.turns) bone.quaternion.slerp(_turn.fromArray(value), weight);
    else bone.position.lerp(_place.fromArray(value), weight);
  }
}

/** How somebody goes over the ground: m/s, for a body of natural size, and whether backward. */
type Way = Pick<ClipContext, "pace" | "back">;

/** How fast walking legs take over from a blow's. */
const TAKES = 14;

/**
 * Whoever strikes or casts on his way keeps walking, and who takes his place before a rock steps there: `gait` is what he
 * would play otherwise, and null when he stands. The clip's own legs would glide over the ground.
 */
export function walkOn(body: RigHuman, memory: RigMemory, gait: Gait | null, { pace, back }: Way, dt: number): void {
  const { cur } = body;
  if (!cur) return;
  const { name, duration } = cur.getClip();
  if (isGait(name)) {
    memory.step = cur.time / duration;
    // Until then the blow before it still fades.
    if (cur.seen >= 1) memory.strides = 0;
  } else {
    memory.strides += ((gait ? 1 : 0) - memory.strides) * Math.min(1, TAKES * dt);
    if (gait) memory.clip.gear = shiftGear(memory.clip.gear, gait, pace, dt);
    const passed = (dt * pace) / groundOf(memory.clip.gear ?? 1);
    memory.step = (1 + memory.step + (back ? -passed : passed)) % 1;
  }
  if (memory.strides < 0.01) return;
  const gear = memory.clip.gear ?? 1;
  const low = Math.floor(gear);
  step(body, low, memory.step, memory.strides);
  if (gear > low) step(body, low + 1, memory.step, (gear - low) * memory.strides);
}

function step(body: RigHuman, gear: number, part: number, weight: number): void {
  const clip = body.actions[GEARS[gear]!]?.getClip();
  if (clip) poseLegs(body, clip, part * clip.duration, weight);
}
