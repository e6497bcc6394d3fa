import { Vector3 } from "three";
import { TAU } from "../../base/numbers";
import type { Model } from "../types";

/*
 * How this folder counts without leaving garbage. The engine makes an object of every fraction that goes into or comes
 * out of a larger function, and hundreds of bodies are posed in every frame. So fractions stay in records that are made
 * once: whoever has a share, a stride or an angle to hand over writes it into the record that both sides know (a pose's
 * `weight`, the `stance`, the `gait`), and calls without it. Only one-line helpers take and return fractions: they are
 * always inlined. Nor is a fraction asked for with `?.` and `??`: what may be undefined is an object.
 * `npm run bench:models` prints the bytes that each pose leaves behind.
 */

/**
 * One pose of a person. Angles in radians: a pitch below 0 lifts a limb forward, an `out` above 0 spreads it from the
 * body, an elbow bends below 0 and a knee above 0. Lengths in model metres.
 */
export interface Pose {
  /** Hips above (or below) their rest height, in front of it, and to the left of it. */
  lift: number;
  fore: number;
  aside: number;
  hipsPitch: number;
  hipsYaw: number;
  /** Rolls raise the left side. */
  hipsRoll: number;
  spine: number;
  chestPitch: number;
  chestYaw: number;
  chestRoll: number;
  headPitch: number;
  headYaw: number;
  headRoll: number;
  armL: number;
  outL: number;
  turnL: number;
  elbowL: number;
  wristL: number;
  armR: number;
  outR: number;
  turnR: number;
  elbowR: number;
  wristR: number;
  legL: number;
  splayL: number;
  kneeL: number;
  footL: number;
  legR: number;
  splayR: number;
  kneeR: number;
  footR: number;
}

/** A pose to take over, wholly or in part. */
export interface KeyPose extends Pose {
  /** How much of it `lean` takes over, 0 to 1. */
  weight: number;
}

/** Marks a channel that a key pose leaves as it is: no angle and no length ever comes near. */
const FREE = 99;

/** All poses come from here: the engine knows one shape of record, and writes fractions into it in place. */
const fill = (all: number): KeyPose => ({
  weight: 1,
  lift: all,
  fore: all,
  aside: all,
  hipsPitch: all,
  hipsYaw: all,
  hipsRoll: all,
  spine: all,
  chestPitch: all,
  chestYaw: all,
  chestRoll: all,
  headPitch: all,
  headYaw: all,
  headRoll: all,
  armL: all,
  outL: all,
  turnL: all,
  elbowL: all,
  wristL: all,
  armR: all,
  outR: all,
  turnR: all,
  elbowR: all,
  wristR: all,
  legL: all,
  splayL: all,
  kneeL: all,
  footL: all,
  legR: all,
  splayR: all,
  kneeR: all,
  footR: all,
});

/** Every channel at rest. */
export const restPose = (): KeyPose => fill(0);

/** A pose that says something about some channels only. */
export const keyPose = (channels: Partial<Pose>): KeyPose => Object.assign(fill(FREE), channels);

const toward = (at: number, to: number, k: number): number => (to < 9 ? at + (to - at) * k : at);

/** Moves a pose toward a key pose, by its weight. Channel by channel: a loop over names would box each number. */
export function lean(p: Pose, to: Readonly<KeyPose>): void {
  const k = to.weight;
  p.lift = toward(p.lift, to.lift, k);
  p.fore = toward(p.fore, to.fore, k);
  p.aside = toward(p.aside, to.aside, k);
  p.hipsPitch = toward(p.hipsPitch, to.hipsPitch, k);
  p.hipsYaw = toward(p.hipsYaw, to.hipsYaw, k);
  p.hipsRoll = toward(p.hipsRoll, to.hipsRoll, k);
  p.spine = toward(p.spine, to.spine, k);
  p.chestPitch = toward(p.chestPitch, to.chestPitch, k);
  p.chestYaw = toward(p.chestYaw, to.chestYaw, k);
  p.chestRoll = toward(p.chestRoll, to.chestRoll, k);
  p.headPitch = toward(p.headPitch, to.headPitch, k);
  p.headYaw = toward(p.headYaw, to.headYaw, k);
  p.headRoll = toward(p.headRoll, to.headRoll, k);
  p.armL = toward(p.armL, to.armL, k);
  p.outL = toward(p.outL, to.outL, k);
  p.turnL = toward(p.turnL, to.turnL, k);
  p.elbowL = toward(p.elbowL, to.elbowL, k);
  p.wristL = toward(p.wristL, to.wristL, k);
  p.armR = toward(p.armR, to.armR, k);
  p.outR = toward(p.outR, to.outR, k);
  p.turnR = toward(p.turnR, to.turnR, k);
  p.elbowR = toward(p.elbowR, to.elbowR, k);
  p.wristR = toward(p.wristR, to.wristR, k);
  p.legL = toward(p.legL, to.legL, k);
  p.splayL = toward(p.splayL, to.splayL, k);
  p.kneeL = toward(p.kneeL, to.kneeL, k);
  p.footL = toward(p.footL, to.footL, k);
  p.legR = toward(p.legR, to.legR, k);
  p.splayR = toward(p.splayR, to.splayR, k);
  p.kneeR = toward(p.kneeR, to.kneeR, k);
  p.footR = toward(p.footR, to.footR, k);
}

/** Seconds in which one pose flows into the next. */
const BLEND = 0.12;

/**
 * Lets the pose flow out of the one shown before, whenever the body starts to do something else. Changes `pose` in
 * place. The first pose of a body shows at once.
 */
export function flow(model: Model, pose: KeyPose, doing: string, dt: number): void {
  let memory = model._pose;
  if (!memory) {
    memory = { shown: restPose(), from: restPose(), doing, t: 1, since: 0, blows: 0 };
    model._pose = memory;
  }
  const { shown, from } = memory;
  if (memory.doing !== doing) {
    lean(from, shown);
    // Whole somersaults are over and done with.
    from.hipsPitch -= TAU * Math.round(from.hipsPitch / TAU);
    memory.doing = doing;
    memory.t = 0;
    memory.since = 0;
    if (doing === "strike") memory.blows++;
  }
  memory.since += dt;
  memory.t = Math.min(1, memory.t + dt / BLEND);
  from.weight = 1 - memory.t * memory.t * (3 - 2 * memory.t);
  if (from.weight > 0) lean(pose, from);
  lean(shown, pose);
}

/** The angles of each joint about x, y and z. */
const JOINTS = {
  hips: new Vector3(),
  spine: new Vector3(),
  chest: new Vector3(),
  head: new Vector3(),
  shL: new Vector3(),
  elL: new Vector3(),
  haL: new Vector3(),
  shR: new Vector3(),
  elR: new Vector3(),
  haR: new Vector3(),
  legL: new Vector3(),
  knL: new Vector3(),
  ftL: new Vector3(),
  legR: new Vector3(),
  knR: new Vector3(),
  ftR: new Vector3(),
};
const JOINT_NAMES = Object.keys(JOINTS) as (keyof typeof JOINTS)[];

/** Writes the pose on the bones. */
export function applyPose({ bones, base }: Model, p: Pose): void {
  const { hips } = bones;
  if (!hips) return;
  hips.position.y = (base.hipsY ?? 0) + p.lift;
  hips.position.z = p.fore;
  hips.position.x = p.aside;
  const to = JOINTS;
  to.hips.x = p.hipsPitch;
  to.hips.y = p.hipsYaw;
  to.hips.z = p.hipsRoll;
  to.spine.x = p.spine;
  to.chest.x = p.chestPitch;
  to.chest.y = p.chestYaw;
  to.chest.z = p.chestRoll;
  to.head.x = p.headPitch;
  to.head.y = p.headYaw;
  to.head.z = p.headRoll;
  to.shL.x = p.armL;
  to.shL.y = p.turnL;
  to.shL.z = p.outL;
  to.elL.x = p.elbowL;
  to.haL.x = p.wristL;
  to.shR.x = p.armR;
  to.shR.y = -p.turnR;
  to.shR.z = -p.outR;
  to.elR.x = p.elbowR;
  to.haR.x = p.wristR;
  to.legL.x = p.legL;
  to.legL.z = p.splayL;
  to.knL.x = p.kneeL;
  to.ftL.x = p.footL;
  to.legR.x = p.legR;
  to.legR.z = -p.splayR;
  to.knR.x = p.kneeR;
  to.ftR.x = p.footR;
  for (let i = 0; i < JOINT_NAMES.length; i++) {
    const name = JOINT_NAMES[i] as keyof typeof JOINTS;
    bones[name]?.rotation.setFromVector3(to[name]);
  }
}
