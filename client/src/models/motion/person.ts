import type { Object3D } from "three";
import { clamp, clamp01, lerp, TAU } from "../../base/numbers";
import type { AnimState, Model, Proportions } from "../types";
import { isBow, isCrossbow, isPole } from "../weapons/tables";
import { drawBow, shoot } from "./archery";
import { waveCape } from "./cape";
import { ease } from "./ease";
import { cast, react, strike } from "./fight-poses";
import { gait, type Leg, makeLeg, type Stance, standOn, stepFoot } from "./legs";
import { applyPose, flow, keyPose, lean, restPose } from "./pose";
import { rise } from "./quadruped";
import { turnShield } from "./shield";
import { work, workOf } from "./work-poses";

/** Length of a human leg. Longer ones step more slowly. */
const HUMAN_LEG = 0.88;
/** Half of the widest angle between the legs. */
const SPREAD = 0.62;

/** The pose and stance of this frame. Rewritten for every body. */
const pose = restPose();
const upright = restPose();
/** For bodies that know no proportions. */
const PLAIN: Proportions = { bulk: 1, legL: 1, armL: 1, headS: 1 };
const stance: Stance = { size: 1, bulk: 1, drop: 0, left: makeLeg(), right: makeLeg() };

/** The lit torch stays beside the head, whatever the rest of the body does. */
const TORCH_ARM = keyPose({ armL: -0.3, outL: 0.5, turnL: 0, elbowL: -1.2, wristL: 0 });
const isTorch = (object: Object3D): boolean => object.userData.torch === true;

/** People and everything else on two legs with hands. */
export function animatePerson(model: Model, state: AnimState, dt: number): void {
  lean(pose, upright);
  const { legL, bulk } = model.P ?? PLAIN;
  stance.size = legL;
  stance.bulk = bulk;
  walk(model, state, dt);
  const doing = act(model, state);
  if (model.held.some(isTorch)) lean(pose, TORCH_ARM);
  if (state.mounted) sit(model, state);
  else if (doing === "dodge") roll(model);
  else stand();
  if (state.dead > 0) slump(model, state);
  flow(model, pose, state.mounted ? "ride" : doing, dt);
  applyPose(model, pose);
  if (isBow(model.weaponKind)) drawBow(model, state);
  turnShield(model, doing === "block", dt);
  fall(model, state);
  waveCape(model, state, pose.spine);
}

const HANGING = keyPose({ armL: 0, elbowL: -0.3, armR: 0, elbowR: -0.3, chestYaw: 0, chestRoll: 0 });

/** Legs, trunk and swinging arms of a body that stands or goes its way. */
function walk(model: Model, state: AnimState, dt: number): void {
  step(model, dt);
  stride(model, state);
  rest(model, state);
  // The horse walks, not he.
  if (state.mounted) lean(pose, HANGING);
  hunch(model, state);
}

/** A body on its way: the weight goes from leg to leg, and the shoulders turn against the hips. */
function stride(model: Model, state: AnimState): void {
  const { w, ph = 0 } = model;
  const { haste } = gait;
  const h = Math.sin(ph) * w;
  // 1 over the left leg, -1 over the right one.
  const over = Math.cos(ph) * w;
  // Whoever sets out throws himself forward, and whoever stops leans back.
  const start = 4 * w * (1 - w) * (state.moving ? 1 : -1);

  pose.aside = 0.02 * over * (1 - 0.6 * haste);
  pose.hipsRoll = 0.06 * over;
  pose.hipsYaw = lerp(0.12, 0.2, haste) * h;
  pose.spine = lerp(0.05, 0.24, haste) * w + 0.1 * start;
  pose.chestRoll = -0.08 * over;
  pose.chestYaw = lerp(-0.26, -0.42, haste) * h;
  pose.headPitch = -0.75 * pose.spine;
  pose.headYaw = lerp(0.14, 0.22, haste) * h;
  pose.headRoll = 0.02 * over;

  // Forearms swing after the upper arms.
  const late = Math.sin(ph - 0.5);
  const bent = lerp(0.25, 1.25, haste);
  pose.armL = lerp(-0.42, -0.75, haste) * h;
  pose.armR = -pose.armL;
  pose.elbowL = -(bent + 0.4 * Math.max(0, late)) * w;
  pose.elbowR = -(bent + 0.4 * Math.max(0, -late)) * w;
  pose.outL = pose.outR = 0.1 + 0.25 * (stance.bulk - 1) + 0.06 * haste * w;
}

/** A body that stands breathes, looks about, and rests now on one leg and now on the other. */
function rest(model: Model, state: AnimState): void {
  const idle = 1 - model.w;
  const t = state.t ?? 0;
  const breath = Math.sin(1.8 * t) * idle;
  const over = clamp(1.8 * Math.sin(0.45 * t), -1, 1) * idle;
  stance.drop = lerp(0.02, stance.drop, model.w) + 0.003 * breath;
  pose.aside += 0.03 * over;
  pose.hipsRoll += 0.05 * over;
  pose.chestRoll -= 0.06 * over;
  pose.hipsYaw -= 0.06 * idle;
  pose.spine += 0.012 * breath;
  pose.chestPitch = 0.018 * breath;
  pose.chestYaw += 0.05 * idle;
  pose.headPitch -= 0.01 * breath;
  pose.headYaw += 0.22 * clamp(1.5 * Math.sin(0.43 * t + 1), -1, 1) * idle;
  pose.headRoll -= 0.02 * over;
  pose.armL += 0.04 * idle;
  pose.armR += 0.04 * idle;
  pose.elbowL -= 0.2 * idle;
  pose.elbowR -= 0.2 * idle;
  pose.outL += 0.012 * breath;
  pose.outR += 0.012 * breath;
  pose.splayL = pose.splayR = 0.05 * idle;
}

/** Sets the feet on their way, and the hips as deep as they need. */
function step(model: Model, dt: number): void {
  const { w } = model;
  const { size, left, right } = stance;
  const zombie = model.sub === "zombie";
  const { speed } = gait;
  const scale = model.root.scale.y || 1;
  // Below a run people take quicker, shorter steps than their speed alone would give: their feet stay on the ground.
  const rate = 9.5 * (speed < 1 ? Math.sqrt(speed) : speed) * Math.min(1, 1 / (size * scale)) * (zombie ? 0.6 : 1);
  const phase = (model.ph ?? 0) + dt * rate;
  model.ph = phase;

  // Metres of ground that pass under the body in one full cycle, in its own measure.
  const cycle = (gait.pace * TAU) / rate / scale;
  const widest = 2 * HUMAN_LEG * size * Math.sin(SPREAD);
  gait.duty = Math.min(0.62, widest / cycle);
  gait.haste = zombie ? 0 : clamp01((0.55 - gait.duty) / 0.25);
  // A runner leaves the ground before his leg is stretched.
  gait.duty *= lerp(1, 0.82, gait.haste);
  gait.stride = cycle * gait.duty;

  // The left foot touches down when the phase passes -90°, the right one half a cycle later.
  gait.step = phase / TAU + 0.25;
  stepFoot(left);
  gait.step += 0.5;
  stepFoot(right);
  left.fore = lerp(0.05, left.fore, w);
  left.up *= w;
  left.toes *= w;
  right.fore = lerp(-0.05, right.fore, w);
  right.up *= w;
  right.toes *= w;

  // Walking, the hips ride on the straight standing leg; running, they sink while it carries them.
  stance.drop = 0;
  sinkTo(left);
  sinkTo(right);
  const reach = 0.4 * Math.min(gait.stride / size, 1.1);
  const run =
    0.03 + size * (HUMAN_LEG - Math.sqrt(HUMAN_LEG * HUMAN_LEG - reach * reach)) - 0.045 * Math.cos(2 * phase);
  stance.drop = lerp(stance.drop, run, gait.haste);
}

/** Lowers the hips until the foot that bears the body reaches the ground. Behind, it stands on its ball. */
function sinkTo({ fore, bears }: Leg): void {
  const length = HUMAN_LEG * stance.size;
  const reach = 0.985 * length;
  const heel = fore < 0 ? Math.min(0.09, -0.25 * fore) : 0;
  const drop = length - Math.sqrt(Math.max(0.1, reach * reach - fore * fore)) - heel;
  stance.drop = Math.max(stance.drop, drop * bears);
}

/** Arms held out before the body. */
const GROPING = keyPose({ armL: -1.35, armR: -1.4, elbowL: -0.15, elbowR: -0.2, wristL: 0.6, wristR: 0.5 });

/** What sets the bearing of some kinds apart. */
function hunch(model: Model, state: AnimState): void {
  const t = state.t ?? 0;
  if (model.sub === "zombie") {
    pose.spine += 0.3;
    pose.headPitch -= 0.2;
    pose.headRoll = 0.22 + 0.05 * Math.sin(0.9 * t);
    lean(pose, GROPING);
    pose.armL += 0.08 * Math.sin(2.3 * t);
    pose.armR += 0.08 * Math.cos(2.1 * t);
  } else if ((model.P ?? PLAIN).armL > 1.3) {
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
      shoot(pose, stance, model, state, isBow(weaponKind));
      return "shoot";
    }
    strike(pose, stance, model, state);
    return "strike";
  }
  const task = workOf(model, state);
  if (task) {
    work(pose, stance, task, state);
    return task;
  }
  if ((state.cast ?? 0) > 0) {
    cast(pose, state, isPole(weaponKind));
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
  const aim = isPole(weaponKind) ? -Math.PI / 2 : 0.62;
  pose.wristR = Math.max(-1.2, Math.min(1.2, aim - pose.armR - pose.elbowR - pose.spine));
  if (isPole(weaponKind)) pose.outR += 0.1;
}

/** Bends the legs so that the feet stand where the stance wants them. */
function stand(): void {
  const { left, right, size } = stance;
  pose.lift = -stance.drop;
  // Hips that roll, sway and turn take the legs with them; the feet stay on their own tracks.
  const sway = pose.hipsRoll + pose.aside / (HUMAN_LEG * size);
  const twist = pose.hipsYaw / (HUMAN_LEG * size);
  const tilt = 0.1 * stance.bulk * pose.hipsRoll;
  pose.splayL -= sway + twist * left.fore;
  pose.splayR += sway + twist * right.fore;
  left.up -= tilt;
  right.up += tilt;
  standOn(stance, left);
  pose.legL = left.thigh;
  pose.kneeL = left.knee;
  pose.footL = left.foot;
  standOn(stance, right);
  pose.legR = right.thigh;
  pose.kneeR = right.knee;
  pose.footR = right.foot;
}

const ASTRIDE = keyPose({
  legL: -1.1,
  legR: -1.1,
  splayL: 0.7,
  splayR: 0.7,
  kneeL: 1.3,
  kneeR: 1.3,
  footL: -0.3,
  footR: -0.3,
  aside: 0,
  hipsYaw: 0,
  hipsRoll: 0,
});
const REIN_L = keyPose({ armL: -0.1, outL: 0.24, turnL: -0.7, elbowL: -1.35 });
const REIN_R = keyPose({ armR: -0.1, outR: 0.24, turnR: -0.7, elbowR: -1.35 });

/** In the saddle, with the reins in whatever hand is free. */
function sit(model: Model, state: AnimState): void {
  lean(pose, ASTRIDE);
  pose.lift = -0.7 * (model.base.hipsY ?? 1);
  // He goes with the horse's back.
  const rock = 0.06 * Math.sin(model.ph ?? 0) * model.w;
  const busy = state.attack >= 0 || (state.cast ?? 0) > 0;
  if (busy) return;
  pose.chestYaw = 0;
  pose.spine = 0.12 + 0.15 * model.w + rock;
  pose.headPitch = -0.1 * model.w - 0.7 * rock;
  if (!model.held.some(isTorch)) lean(pose, REIN_L);
  if (!model.weaponKind || isBow(model.weaponKind)) lean(pose, REIN_R);
}

/** Seconds of a roll. */
const ROLL = 0.45;
/** A body in a ball: its middle above the ground, and how far that is above and before the hips. */
const BALL = { height: 0.43, up: 0.09, fore: 0.35 };
const TUCKED = keyPose({
  legL: -2.1,
  legR: -2.25,
  kneeL: 2.2,
  kneeR: 2.3,
  footL: 0.3,
  footR: 0.3,
  splayL: 0.1,
  splayR: 0.1,
});

/** Head over heels in the direction of the leap, and up again on the feet. */
function roll(model: Model): void {
  const { size } = stance;
  const p = clamp01((model._pose?.doing === "dodge" ? model._pose.since : 0) / ROLL);
  const angle = (model._path?.back ? -TAU : TAU) * clamp01((p - 0.1) / 0.75);
  lean(pose, TUCKED);
  pose.hipsPitch = angle;
  const sin = Math.sin(angle);
  const cos = Math.cos(angle);
  pose.lift = (BALL.height - BALL.up * cos + BALL.fore * sin) * size - (model.base.hipsY ?? 1);
  pose.fore = (0.12 - BALL.up * sin - BALL.fore * cos) * size;
}

/** On its back, one knee drawn up. */
const LYING = keyPose({
  lift: 0,
  fore: 0,
  aside: 0,
  hipsYaw: 0,
  hipsRoll: 0,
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
  chestRoll: 0,
  headPitch: 0,
});
/** Arms thrown wide, the face turned away. They come to rest later than the trunk. */
const LIMP = keyPose({
  armL: 0,
  outL: 0.85,
  elbowL: -0.25,
  turnL: 0,
  armR: 0,
  outR: 0.8,
  elbowR: -0.1,
  turnR: 0,
  headYaw: 0.5,
  headRoll: 0,
});
/** On the way down the knees give, and the head falls forward. */
const BUCKLED = keyPose({
  lift: -0.2,
  legL: -0.75,
  kneeL: 1.35,
  footL: -0.2,
  legR: -0.5,
  kneeR: 1.15,
  footR: -0.2,
  spine: 0.35,
  chestPitch: 0.2,
  headPitch: 0.45,
});

/** The limbs of a dead body. */
function slump(model: Model, state: AnimState): void {
  LYING.weight = 2.2 * state.dead;
  ease(LYING);
  LIMP.weight = 1.5 * state.dead;
  ease(LIMP);
  const f = LYING.weight;
  lean(pose, LYING);
  lean(pose, LIMP);
  BUCKLED.weight = 3 * f * (1 - f);
  lean(pose, BUCKLED);
  // What the hands still hold lies on the ground, and does not stand in the air.
  const { weaponKind } = model;
  const bow = isBow(weaponKind);
  pose.wristR = lerp(pose.wristR, weaponKind && !bow && !isCrossbow(weaponKind) ? 1.7 : 0, f);
  pose.wristL = lerp(pose.wristL, bow ? -1.5 : model.held.some(isTorch) ? 1.5 : 0, f);
}

/** Tips a dead body over backward, and keeps it on the place where it stood. */
function fall(model: Model, state: AnimState): void {
  const { mesh } = model;
  if (state.dead > 0) {
    const f = LYING.weight;
    mesh.rotation.x = (-f * Math.PI) / 2;
    mesh.position.y = 0.13 * f * stance.bulk;
    mesh.position.z = 0.9 * f;
    model._fallen = true;
  } else if (model._fallen) rise(model);
}
