import type { Model } from "../types";

/**
 * One pose of a person. Angles in radians: a pitch below 0 lifts a limb forward, an `out` above 0 spreads it from the
 * body, an elbow bends below 0 and a knee above 0. Lengths in model metres.
 */
export interface Pose {
  /** Hips above (or below) their rest height, and in front of it. */
  lift: number;
  fore: number;
  hipsPitch: number;
  hipsYaw: number;
  spine: number;
  chestPitch: number;
  chestYaw: number;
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

/** Where the feet of a standing or walking body are. The legs are bent to reach them once the pose is complete. */
export interface Stance {
  /** Hips below their rest height. */
  drop: number;
  /** Each foot in front of its hip, above the ground, and its toes' angle downward. */
  foreL: number;
  upL: number;
  toesL: number;
  foreR: number;
  upR: number;
  toesR: number;
}

/** Sets several channels at once, each a part `k` of the way from where it is. */
export function lean(pose: Pose, toward: Partial<Pose>, k = 1): void {
  for (const channel in toward) {
    const name = channel as keyof Pose;
    pose[name] += ((toward[name] as number) - pose[name]) * k;
  }
}

export const restPose = (): Pose => ({
  lift: 0,
  fore: 0,
  hipsPitch: 0,
  hipsYaw: 0,
  spine: 0,
  chestPitch: 0,
  chestYaw: 0,
  headPitch: 0,
  headYaw: 0,
  headRoll: 0,
  armL: 0,
  outL: 0,
  turnL: 0,
  elbowL: 0,
  wristL: 0,
  armR: 0,
  outR: 0,
  turnR: 0,
  elbowR: 0,
  wristR: 0,
  legL: 0,
  splayL: 0,
  kneeL: 0,
  footL: 0,
  legR: 0,
  splayR: 0,
  kneeR: 0,
  footR: 0,
});

/**
 * Moves a pose toward another, `k` of the way; 1 copies it. Channel by channel and by name: this runs for every body in
 * every frame, and a loop over the names would make an object of each number.
 */
export function approach(p: Pose, to: Readonly<Pose>, k: number): void {
  const keep = 1 - k;
  // A copy is exact, whatever was there before.
  const all = k === 1;
  p.lift = all ? to.lift : p.lift * keep + to.lift * k;
  p.fore = all ? to.fore : p.fore * keep + to.fore * k;
  p.hipsPitch = all ? to.hipsPitch : p.hipsPitch * keep + to.hipsPitch * k;
  p.hipsYaw = all ? to.hipsYaw : p.hipsYaw * keep + to.hipsYaw * k;
  p.spine = all ? to.spine : p.spine * keep + to.spine * k;
  p.chestPitch = all ? to.chestPitch : p.chestPitch * keep + to.chestPitch * k;
  p.chestYaw = all ? to.chestYaw : p.chestYaw * keep + to.chestYaw * k;
  p.headPitch = all ? to.headPitch : p.headPitch * keep + to.headPitch * k;
  p.headYaw = all ? to.headYaw : p.headYaw * keep + to.headYaw * k;
  p.headRoll = all ? to.headRoll : p.headRoll * keep + to.headRoll * k;
  p.armL = all ? to.armL : p.armL * keep + to.armL * k;
  p.outL = all ? to.outL : p.outL * keep + to.outL * k;
  p.turnL = all ? to.turnL : p.turnL * keep + to.turnL * k;
  p.elbowL = all ? to.elbowL : p.elbowL * keep + to.elbowL * k;
  p.wristL = all ? to.wristL : p.wristL * keep + to.wristL * k;
  p.armR = all ? to.armR : p.armR * keep + to.armR * k;
  p.outR = all ? to.outR : p.outR * keep + to.outR * k;
  p.turnR = all ? to.turnR : p.turnR * keep + to.turnR * k;
  p.elbowR = all ? to.elbowR : p.elbowR * keep + to.elbowR * k;
  p.wristR = all ? to.wristR : p.wristR * keep + to.wristR * k;
  p.legL = all ? to.legL : p.legL * keep + to.legL * k;
  p.splayL = all ? to.splayL : p.splayL * keep + to.splayL * k;
  p.kneeL = all ? to.kneeL : p.kneeL * keep + to.kneeL * k;
  p.footL = all ? to.footL : p.footL * keep + to.footL * k;
  p.legR = all ? to.legR : p.legR * keep + to.legR * k;
  p.splayR = all ? to.splayR : p.splayR * keep + to.splayR * k;
  p.kneeR = all ? to.kneeR : p.kneeR * keep + to.kneeR * k;
  p.footR = all ? to.footR : p.footR * keep + to.footR * k;
}

/** Seconds in which one pose flows into the next. */
const BLEND = 0.12;

/**
 * Lets the pose flow out of the one shown before, whenever the body starts to do something else. Changes `pose` in
 * place. The first pose of a body shows at once.
 */
export function flow(model: Model, pose: Pose, doing: string, dt: number): void {
  let memory = model._pose;
  if (!memory) {
    memory = { shown: restPose(), from: restPose(), doing, t: 1 };
    model._pose = memory;
  }
  if (memory.doing !== doing) {
    approach(memory.from, memory.shown, 1);
    memory.doing = doing;
    memory.t = 0;
  }
  memory.t = Math.min(1, memory.t + dt / BLEND);
  const k = memory.t * memory.t * (3 - 2 * memory.t);
  if (k < 1) approach(pose, memory.from, 1 - k);
  approach(memory.shown, pose, 1);
}

/** Writes the pose on the bones. */
export function applyPose(model: Model, p: Pose): void {
  const { bones, base } = model;
  const hips = bones["hips"];
  if (!hips) return;
  hips.position.y = (base.hipsY ?? 0) + p.lift;
  hips.position.z = p.fore;
  hips.rotation.set(p.hipsPitch, p.hipsYaw, 0);
  bones["spine"]?.rotation.set(p.spine, 0, 0);
  bones["chest"]?.rotation.set(p.chestPitch, p.chestYaw, 0);
  bones["head"]?.rotation.set(p.headPitch, p.headYaw, p.headRoll);
  bones["shL"]?.rotation.set(p.armL, p.turnL, p.outL);
  bones["shR"]?.rotation.set(p.armR, -p.turnR, -p.outR);
  bones["elL"]?.rotation.set(p.elbowL, 0, 0);
  bones["elR"]?.rotation.set(p.elbowR, 0, 0);
  bones["haL"]?.rotation.set(p.wristL, 0, 0);
  bones["haR"]?.rotation.set(p.wristR, 0, 0);
  bones["legL"]?.rotation.set(p.legL, 0, p.splayL);
  bones["legR"]?.rotation.set(p.legR, 0, -p.splayR);
  bones["knL"]?.rotation.set(p.kneeL, 0, 0);
  bones["knR"]?.rotation.set(p.kneeR, 0, 0);
  bones["ftL"]?.rotation.set(p.footL, 0, 0);
  bones["ftR"]?.rotation.set(p.footR, 0, 0);
}
