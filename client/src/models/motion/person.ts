import { clamp01, lerp, TAU } from "../../base/numbers";
import type { AnimState, Model } from "../types";
import { isBow, isCrossbow, isPole } from "../weapons/tables";
import { easeInOutQuad as ease } from "./ease";
import { foot, leg, solveLeg, stepFoot } from "./legs";
import { applyPose, flow, type Pose, restPose } from "./pose";

/** Ground speed at `speedK` 1, in m/s: players run faster than everybody else. */
const PLAYER_PACE = 6.2;
const PACE = 4;
/** Length of a human leg. Longer ones step more slowly. */
const HUMAN_LEG = 0.88;
/** Half of the widest angle between the legs. */
const SPREAD = 0.62;

/** The pose of this frame. Rewritten for every body. */
const pose: Pose = restPose();
const rest: Readonly<Pose> = restPose();

export function animatePerson(model: Model, state: AnimState, dt: number): void {
  Object.assign(pose, rest);
  const w = model.w;
  const zombie = model.sub === "zombie";
  const speed = Math.max(0.05, state.speedK ?? 1);
  const size = model.P?.legL ?? 1;
  const scale = model.root.scale.y || 1;
  const legLength = HUMAN_LEG * size * scale;
  // Below a run people take quicker, shorter steps than their speed alone would give.
  const cadence =
    9.5 * (speed < 1 ? Math.sqrt(speed) : speed) * Math.min(1, HUMAN_LEG / legLength) * (zombie ? 0.6 : 1);
  const phase = (model.ph ?? 0) + dt * cadence;
  model.ph = phase;

  walk(model, state, phase, cadence, speed, size, scale, w);
  let doing = "stand";
  if (state.attack >= 0) {
    doing = "strike";
    strike(model, state, w);
  }
  if (state.mounted) doing = `ride${doing}`;
  flow(model, pose, doing, dt);
  applyPose(model, pose);
}

function walk(
  model: Model,
  state: AnimState,
  phase: number,
  cadence: number,
  speed: number,
  size: number,
  scale: number,
  w: number,
): void {
  const t = state.t ?? 0;
  const h = Math.sin(phase);
  const pace = (model.opts?.hero || model.hero ? PLAYER_PACE : PACE) * speed;
  // Metres of ground that pass under the body in one full cycle, in its own measure.
  const cycle = (pace * TAU) / cadence / scale;
  const widest = 2 * HUMAN_LEG * size * Math.sin(SPREAD);
  const duty = Math.min(0.62, widest / cycle);
  const stride = cycle * duty;
  const haste = clamp01((0.55 - duty) / 0.25);
  const sink = w * (0.02 + size * (HUMAN_LEG - Math.sqrt(HUMAN_LEG ** 2 - (0.42 * Math.min(stride / size, 1.1)) ** 2)));
  const bounce = w * lerp(0.018, 0.05, haste) * Math.cos(2 * phase) * (haste > 0.5 ? 1 : -1);
  const breath = Math.sin(1.8 * t);
  const drop = sink - bounce + (1 - w) * (0.012 + 0.004 * breath);
  pose.lift = -drop;

  for (const side of [0, 1]) {
    // The left foot touches down when the phase passes -90°.
    const u = ((((phase + Math.PI / 2) / TAU + side / 2) % 1) + 1) % 1;
    stepFoot(u, duty, stride, haste);
    const stand = side ? -0.05 : 0.04;
    solveLeg(size, drop, lerp(stand, foot.fore, w), foot.up * w, foot.pitch * w);
    if (side) {
      pose.legR = leg.thigh;
      pose.kneeR = leg.knee;
      pose.footR = leg.foot;
    } else {
      pose.legL = leg.thigh;
      pose.kneeL = leg.knee;
      pose.footL = leg.foot;
    }
  }
  pose.splayL = pose.splayR = 0.05 * (1 - w);
  pose.hipsYaw = 0.12 * h * w;
  pose.spine = lerp(0.015 * breath, lerp(0.06, 0.2, haste), w);
  pose.chestPitch = 0.015 * breath;
  pose.chestYaw = -0.28 * h * w;
  pose.headPitch = -0.8 * pose.spine;
  pose.headYaw = 0.16 * h * w;

  const bulk = model.P?.bulk ?? 1;
  const swing = lerp(0.42, 0.75, haste);
  const out = 0.1 + 0.25 * (bulk - 1);
  pose.armL = -swing * h * w + 0.05 * (1 - w);
  pose.armR = swing * h * w + 0.05 * (1 - w);
  pose.elbowL = -(lerp(0.25, 1.25, haste) + 0.3 * Math.max(0, h)) * w - 0.16 * (1 - w);
  pose.elbowR = -(lerp(0.25, 1.25, haste) + 0.3 * Math.max(0, -h)) * w - 0.16 * (1 - w);
  pose.outL = pose.outR = out;
}

function strike(model: Model, state: AnimState, w: number): void {
  const p = state.attack;
  void ease;
  void isBow;
  void isCrossbow;
  void isPole;
  void model;
  void w;
  void p;
}
