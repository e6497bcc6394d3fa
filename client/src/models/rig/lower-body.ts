import { type AnimationClip, type KeyframeTrack, Quaternion, Vector3 } from "three";
import { boneOf } from "./clip-ops";
import { type Gait, GEARS, groundOf, isGait, shiftGear } from "./gears";
import type { RigHuman, RigMemory } from "./types";

/** Hips and legs that go on with their own clip while the arms are busy with another: riders', and those of walkers. */

const LOWER = /^(pelvis|(thigh|calf|foot|ball)_[lr])$/;

type Sampler = { evaluate(time: number): ArrayLike<number> };
interface Channel {
  bone: string;
  turns: boolean;
  sample: Sampler;
}
const channels = new WeakMap<AnimationClip, readonly Channel[]>();

const channelOf = (track: KeyframeTrack): Channel => ({
  bone: boneOf(track),
  turns: track.name.endsWith(".quaternion"),
  sample: (track as unknown as { createInterpolant(): Sampler }).createInterpolant(),
});

function channelsOf(clip: AnimationClip): readonly Channel[] {
  let list = channels.get(clip);
  if (!list) {
    list = clip.tracks
      .filter((track) => LOWER.test(boneOf(track)) && !track.name.endsWith(".scale"))
      .map((track) => channelOf(track));
    channels.set(clip, list);
  }
  return list;
}

const _turn = new Quaternion();
const _place = new Vector3();

/** Brings hips and legs nearer to a moment of a clip. */
export function poseLegs({ bones }: RigHuman, clip: AnimationClip, time: number, weight: number): void {
  for (const { bone: name, turns, sample } of channelsOf(clip)) {
    const bone = bones[name];
    if (!bone) continue;
    const value = sample.evaluate(time) as number[];
    if (turns) bone.quaternion.slerp(_turn.fromArray(value), weight);
    else bone.position.lerp(_place.fromArray(value), weight);
  }
}

/** How fast walking legs take over from a blow's. */
const TAKES = 14;

/**
 * Whoever strikes or casts on his way keeps walking, and who takes his place before a rock steps there: `gait` is what he
 * would play otherwise, and null when he stands. The clip's own legs would glide over the ground. Backward, `pace` is less
 * than 0.
 */
export function walkOn(body: RigHuman, memory: RigMemory, gait: Gait | null, pace: number, dt: number): void {
  const { cur } = body;
  if (!cur) return;
  const { name, duration } = cur.getClip();
  if (isGait(name)) {
    memory.step = cur.time / duration;
    // Until then the blow before it still fades.
    if (cur.getEffectiveWeight() > 0.999) memory.strides = 0;
  } else {
    memory.strides += ((gait ? 1 : 0) - memory.strides) * Math.min(1, TAKES * dt);
    if (gait) memory.clip.gear = shiftGear(memory.clip.gear, gait, Math.abs(pace), dt);
    memory.step = (1 + memory.step + (dt * pace) / groundOf(memory.clip.gear ?? 1)) % 1;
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
