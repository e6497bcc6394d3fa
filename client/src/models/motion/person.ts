import type { Object3D } from "three";
import { clamp, clamp01, lerp, TAU } from "../../base/numbers";
import type { AnimState, Model } from "../types";
import { isBow, isCrossbow, isPole } from "../weapons/tables";
import { waveCape } from "./cape";
import { easeInOutQuad as ease } from "./ease";
import { cast, react, shoot, strike } from "./fight-poses";
import { foot, leg, solveLeg, stepFoot } from "./legs";
import { applyPose, approach, flow, lean, type Pose, restPose, type Stance } from "./pose";
import { turnShield } from "./shield";
import { work, workOf } from "./work-poses";

/** Ground speed at `speedK` 1, in m/s: players run faster than everybody else. */
const PLAYER_PACE = 6.2;
const PACE = 4;
/** Length of a human leg. Longer ones step more slowly. */
const HUMAN_LEG = 0.88;
/** Half of the widest angle between the legs. */
const SPREAD = 0.62;

/** The pose and stance of this frame. Rewritten for every body. */
const pose: Pose = restPose();
const rest: Readonly<Pose> = restPose();
const stance: Stance = { drop: 0, foreL: 0, upL: 0, toesL: 0, foreR: 0, upR: 0, toesR: 0 };

/** The lit torch stays beside the head, whatever the rest of the body does. */
const TORCH_ARM: Partial<Pose> = { armL: -0.3, outL: 0.5, turnL: 0, elbowL: -1.2, wristL: 0 };
const isTorch = (object: Object3D): boolean => object.userData.torch === true;

/** People and everything else on two legs with hands. */
export function animatePerson(model: Model, state: AnimState, dt: number): void {
  approach(pose, rest, 1);
  const size = model.P?.legL ?? 1;
  walk(model, state, dt, size);
  const doing = act(model, state);
  if (model.held.some(isTorch)) lean(pose, TORCH_ARM);
  if (state.mounted) sit(model, state);
  else standOn(size);
  if (state.dead > 0) slump(model, state.dead);
  flow(model, pose, state.mounted ? "ride" : doing, dt);
  applyPose(model, pose);
  turnShield(model, doing === "block", dt);
  fall(model, state);
  waveCape(model, state, pose.spine);
}

/** Legs, trunk and swinging arms of a body that stands or goes its way. */
function walk(model: Model, state: AnimState, dt: number, size: number): void {
  const { w } = model;
  const t = state.t ?? 0;
  const zombie = model.sub === "zombie";
  const speed = Math.max(0.05, state.speedK ?? 1);
  const scale = model.root.scale.y || 1;
  const legLength = HUMAN_LEG * size * scale;
  // Below a run people take quicker, shorter steps than their speed alone would give: their feet stay on the ground.
  const rate = 9.5 * (speed < 1 ? Math.sqrt(speed) : speed) * Math.min(1, HUMAN_LEG / legLength) * (zombie ? 0.6 : 1);
  const phase = (model.ph ?? 0) + dt * rate;
  model.ph = phase;

  // Metres of ground that pass under the body in one full cycle, in its own measure.
  const pace = (model.opts?.hero || model.hero ? PLAYER_PACE : PACE) * speed;
  const cycle = (pace * TAU) / rate / scale;
  const widest = 2 * HUMAN_LEG * size * Math.sin(SPREAD);
  const duty = Math.min(0.62, widest / cycle);
  const stride = cycle * duty;
  const haste = zombie ? 0 : clamp01((0.55 - duty) / 0.25);
  const h = Math.sin(phase);
  const breath = Math.sin(1.8 * t);

  // The left foot touches down when the phase passes -90°, the right one half a cycle later.
  const u = phase / TAU + 0.25;
  stepFoot(u - Math.floor(u), duty, stride, haste);
  stance.foreL = lerp(0.05, foot.fore, w);
  stance.upL = foot.up * w;
  stance.toesL = foot.pitch * w;
  stepFoot(u + 0.5 - Math.floor(u + 0.5), duty, stride, haste);
  stance.foreR = lerp(-0.05, foot.fore, w);
  stance.upR = foot.up * w;
  stance.toesR = foot.pitch * w;
  // Walking, the hips ride on the straight standing leg; running, they sink while it carries them.
  const reach = 0.4 * Math.min(stride / size, 1.1);
  const run = 0.03 + size * (HUMAN_LEG - Math.sqrt(HUMAN_LEG ** 2 - reach ** 2)) - 0.045 * Math.cos(2 * phase);
  const walking = Math.max(legDrop(stance.foreL, stance.upL, size), legDrop(stance.foreR, stance.upR, size));
  stance.drop = lerp(0.014 + 0.004 * breath, lerp(walking, run, haste), w);
  pose.splayL = pose.splayR = 0.05 * (1 - w);

  pose.hipsYaw = 0.12 * h * w - 0.06 * (1 - w);
  pose.spine = lerp(0.012 * breath, lerp(0.05, 0.2, haste), w);
  pose.chestPitch = 0.015 * breath;
  pose.chestYaw = -0.26 * h * w + 0.05 * (1 - w);
  pose.headPitch = -0.75 * pose.spine;
  pose.headYaw = 0.14 * h * w + 0.09 * Math.sin(0.43 * t) * (1 - w);

  const swing = lerp(0.42, 0.7, haste);
  const bent = lerp(0.25, 1.2, haste);
  pose.outL = pose.outR = 0.1 + 0.25 * ((model.P?.bulk ?? 1) - 1) + 0.05 * haste * w;
  pose.armL = -swing * h * w + 0.04 * (1 - w);
  pose.armR = swing * h * w + 0.04 * (1 - w);
  pose.elbowL = -(bent + 0.35 * Math.max(0, h)) * w - 0.2 * (1 - w);
  pose.elbowR = -(bent + 0.35 * Math.max(0, -h)) * w - 0.2 * (1 - w);
  hunch(model, t);
}

/** How deep the hips must be for a standing foot to reach the ground. A foot behind stands on its ball. */
function legDrop(fore: number, up: number, size: number): number {
  if (up > 0.01) return 0;
  const reach = 0.985 * HUMAN_LEG * size;
  const heel = fore < 0 ? Math.min(0.09, -0.25 * fore) : 0;
  return HUMAN_LEG * size - Math.sqrt(Math.max(0.1, reach * reach - fore * fore)) - heel;
}

/** Arms held out before the body. */
const GROPING: Partial<Pose> = { armL: -1.35, armR: -1.4, elbowL: -0.15, elbowR: -0.2, wristL: 0.6, wristR: 0.5 };

/** What sets the bearing of some kinds apart. */
function hunch(model: Model, t: number): void {
  if (model.sub === "zombie") {
    pose.spine += 0.3;
    pose.headPitch -= 0.2;
    pose.headRoll = 0.22 + 0.05 * Math.sin(0.9 * t);
    lean(pose, GROPING);
    pose.armL += 0.08 * Math.sin(2.3 * t);
    pose.armR += 0.08 * Math.cos(2.1 * t);
  } else if ((model.P?.armL ?? 1) > 1.3) {
    // Trolls, golems and their kin hang forward between their arms.
    pose.spine += 0.16;
    pose.headPitch -= 0.12;
    pose.outL += 0.05;
    pose.outR += 0.05;
  } else if (model.sub === "goblin") {
    pose.spine += 0.25;
    pose.headPitch -= 0.2;
    stance.drop += 0.03;
  }
}

/** Lets hands and trunk do what the state asks for; answers what that is. */
function act(model: Model, state: AnimState): string {
  const { weaponKind } = model;
  carry(model);
  if (state.attack >= 0) {
    if (isBow(weaponKind) || isCrossbow(weaponKind)) {
      shoot(pose, state.attack, isBow(weaponKind));
      return "shoot";
    }
    strike(pose, stance, state.attack, 1 - model.w);
    return "strike";
  }
  const task = workOf(model, state);
  if (task) {
    work(pose, stance, task, state);
    return task;
  }
  if ((state.cast ?? 0) > 0) {
    cast(pose, state.t ?? 0, isPole(weaponKind));
    return "cast";
  }
  return react(pose, stance, model, state) ?? "go";
}

/** How things rest in the hands. */
function carry(model: Model): void {
  const { weaponKind } = model;
  if (model.sub === "zombie") return;
  if (!weaponKind || isBow(weaponKind)) return;
  pose.armR = 0.6 * pose.armR - 0.15;
  pose.elbowR = Math.max(Math.min(pose.elbowR, -0.45), -0.9);
  // Long shafts stand upright, blades point at the ground ahead, whatever the arm does.
  const aim = isPole(weaponKind) ? -Math.PI / 2 : 0.3;
  pose.wristR = clamp(aim - pose.armR - pose.elbowR - pose.spine, -1.2, 1.2);
  if (isPole(weaponKind)) pose.outR += 0.1;
}

/** Bends the legs so that the feet stand where the stance wants them. */
function standOn(size: number): void {
  pose.lift = -stance.drop;
  solveLeg(size, stance.drop, stance.foreL, stance.upL, stance.toesL);
  pose.legL = leg.thigh;
  pose.kneeL = leg.knee;
  pose.footL = leg.foot;
  solveLeg(size, stance.drop, stance.foreR, stance.upR, stance.toesR);
  pose.legR = leg.thigh;
  pose.kneeR = leg.knee;
  pose.footR = leg.foot;
}

const ASTRIDE: Partial<Pose> = {
  legL: -1.1,
  legR: -1.1,
  splayL: 0.7,
  splayR: 0.7,
  kneeL: 1.3,
  kneeR: 1.3,
  footL: -0.3,
  footR: -0.3,
  hipsYaw: 0,
};
const REIN_L: Partial<Pose> = { armL: -0.1, outL: 0.24, turnL: -0.7, elbowL: -1.35 };
const REIN_R: Partial<Pose> = { armR: -0.1, outR: 0.24, turnR: -0.7, elbowR: -1.35 };

/** In the saddle, with the reins in whatever hand is free. */
function sit(model: Model, state: AnimState): void {
  lean(pose, ASTRIDE);
  pose.lift = -0.7 * (model.base.hipsY ?? 1);
  const busy = state.attack >= 0 || (state.cast ?? 0) > 0;
  if (busy) return;
  pose.chestYaw = 0;
  pose.spine = 0.12 + 0.15 * model.w;
  if (!model.held.some(isTorch)) lean(pose, REIN_L);
  if (!model.weaponKind || isBow(model.weaponKind)) lean(pose, REIN_R);
}

/** On its back, one knee drawn up, the arms thrown wide. */
const LYING: Partial<Pose> = {
  lift: 0,
  legL: -0.35,
  kneeL: 0.6,
  footL: -0.1,
  legR: 0,
  kneeR: 0.02,
  footR: 0.4,
  splayL: 0.12,
  splayR: 0.14,
  spine: 0,
  chestPitch: 0,
  chestYaw: 0,
  hipsYaw: 0,
  armL: 0,
  outL: 0.85,
  elbowL: -0.25,
  armR: 0,
  outR: 0.8,
  elbowR: -0.1,
  headPitch: 0,
  headYaw: 0.5,
  headRoll: 0,
  turnL: 0,
  turnR: 0,
};

/** The limbs of a dead body. */
function slump(model: Model, dead: number): void {
  const f = ease(Math.min(1, 2.2 * dead));
  lean(pose, LYING, f);
  // What the hands still hold lies on the ground, and does not stand in the air.
  const { weaponKind } = model;
  const bow = isBow(weaponKind);
  pose.wristR = lerp(pose.wristR, weaponKind && !bow && !isCrossbow(weaponKind) ? 1.5 : 0, f);
  pose.wristL = lerp(pose.wristL, bow ? -1.5 : model.held.some(isTorch) ? 1.5 : 0, f);
}

/** Tips a dead body over backward, and keeps it on the place where it stood. */
function fall(model: Model, state: AnimState): void {
  const { mesh } = model;
  if (state.dead > 0) {
    const f = ease(Math.min(1, 2.2 * state.dead));
    mesh.rotation.x = (-f * Math.PI) / 2;
    mesh.position.set(0, 0.13 * f * (model.P?.bulk ?? 1), 0.9 * f);
    model._fallen = true;
  } else if (model._fallen) {
    mesh.rotation.x = 0;
    mesh.position.set(0, 0, 0);
    model._fallen = false;
  }
}
