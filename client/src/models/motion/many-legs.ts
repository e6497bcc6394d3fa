import type { Object3D } from "three";
import { clamp, lerp, TAU } from "../../base/numbers";
import { CRAB_LEG } from "../beasts/crab";
import { SPIDER_LEG, spiderFan } from "../beasts/spider";
import { restAt } from "../people/skeleton";
import type { AnimState, Model } from "../types";
import { gait, hinge, makeLeg, stepFoot } from "./legs";
import { lunge, rise as raise } from "./quadruped";

/** The foot that is placed now. */
const leg = makeLeg();

/**
 * Spiders and crabs take small quick steps, as many as their true speed asks for: every foot stays where it stands
 * while it carries. `longest` is how far the body passes over it at most.
 */
function scuttle(model: Model, dt: number, longest: number): void {
  gait.haste = 0;
  gait.duty = 0.55;
  gait.stride = longest * lerp(0.5, 1, Math.min(1, gait.speed));
  const cycle = (gait.stride / gait.duty) * (model.root.scale.y || 1);
  model.ph = (model.ph ?? 0) + (dt * TAU * gait.pace) / cycle;
}

/** Neighbours and opposite legs take turns, and each pair starts a little after the one in front of it. */
function stepLeg(model: Model, i: number, pairs: number): void {
  const pair = i % pairs;
  const turn = (pair + (i < pairs ? 0 : 1)) % 2;
  gait.step = (model.ph ?? 0) / TAU + 0.5 * turn - 0.07 * pair;
  stepFoot(leg);
  leg.fore = (leg.fore + 0.05 * gait.stride) * model.w;
  leg.up *= model.w;
}

/** How dead shells turn over: how often in a second, and how high they come to lie. */
interface Back {
  rate: number;
  rise: number;
}
const SPIDER_BACK: Back = { rate: 2, rise: 1 };
const CRAB_BACK: Back = { rate: 2.5, rise: 0.6 };

const HIPS = Array.from({ length: 8 }, (_, i) => `h${i}`);
const KNEES = Array.from({ length: 8 }, (_, i) => `k${i}`);

const [thighOut, thighUp] = SPIDER_LEG.thigh;
const [shinOut, shinUp] = SPIDER_LEG.shin;
/** Lengths of thigh and shin, and how they are inclined at rest. */
const THIGH = { long: Math.hypot(thighOut, thighUp), tilt: Math.atan2(thighUp, thighOut) };
const SHIN = { long: Math.hypot(shinOut, shinUp), tilt: Math.atan2(shinUp, shinOut) };

export function animateSpider(model: Model, state: AnimState, dt: number): void {
  const { bones: b, w } = model;
  const body = b["body"];
  if (!body) return;
  const t = state.t ?? 0;
  scuttle(model, dt, 0.8);
  lunge(state);
  const { ready, strike } = gait;
  // It draws back on its eight legs, and throws itself forward over them.
  gait.pitch = 0.15 * strike - 0.35 * ready;
  gait.lift = 0.03 * w * Math.sin((2 * (model.ph ?? 0)) % TAU) + 0.012 * Math.sin(1.3 * t) * (1 - w) - 0.05 * ready;
  body.position.y = restAt(body, 1) + gait.lift;
  body.position.z = restAt(body, 2) + 0.25 * strike - 0.1 * ready;
  body.rotation.x = gait.pitch;
  for (let i = 0; i < 8; i++) bendSpiderLeg(model, state, i);
  hinge(b["abd"], 0.06 * Math.sin(2 * t));
  hinge(b["head"], 0.5 * strike);
  turnOver(model, state, SPIDER_BACK);
}

/** Where a spider's leg points, and how steeply its two halves rise. */
const fold = { fan: 0, thigh: 0, shin: 0 };

/** The dying draw their legs in, closest while they roll over them; then all lie curled over the belly. */
function drawIn({ dead }: AnimState, i: number): void {
  const over = Math.min(1, SPIDER_BACK.rate * dead);
  fold.thigh = lerp(fold.thigh, -0.2 - 0.85 * Math.sin(Math.PI * over), Math.min(1, 2 * over));
  fold.shin = lerp(fold.shin, -2.55 + 0.05 * ((3 * i) % 8), Math.min(1, 3 * over));
}

/** Turns a leg toward its foot, and bends it over the knee until it reaches the ground. */
function bendSpiderLeg(model: Model, state: AnimState, i: number): void {
  const { body } = model.bones;
  const hip = model.bones[HIPS[i] as string];
  const knee = model.bones[KNEES[i] as string];
  if (!body || !hip || !knee) return;
  const side = i < 4 ? -1 : 1;
  const fan = spiderFan(i);
  const { pitch, ready } = gait;
  stepLeg(model, i, 4);
  // It threatens with its front legs before it bites.
  const threat = i % 4 === 0 ? ready : 0;
  const out = (thighOut + shinOut) * Math.cos(fan);
  const fore = hip.position.z - (thighOut + shinOut) * side * Math.sin(fan) + leg.fore + 0.2 * threat;
  const over = fore - (body.position.z - restAt(body, 2));
  const up = 2 * leg.up + 0.75 * threat - restAt(body, 1) - gait.lift;
  // The same place as the tilted body sees it.
  const z = over * Math.cos(pitch) - up * Math.sin(pitch) - hip.position.z;
  const y = up * Math.cos(pitch) + over * Math.sin(pitch);
  const reach = Math.sqrt(out * out + z * z);
  const far = clamp(Math.sqrt(reach * reach + y * y), 0.5, 0.99 * (THIGH.long + SHIN.long));
  const a = THIGH.long;
  const c = SHIN.long;
  fold.thigh = Math.atan2(y, reach) + Math.acos(clamp((a * a + far * far - c * c) / (2 * a * far), -1, 1));
  fold.shin = fold.thigh + Math.acos(clamp((a * a + c * c - far * far) / (2 * a * c), -1, 1)) - Math.PI;
  fold.fan = Math.atan2(-side * z, out);
  if (state.dead > 0) drawIn(state, i);
  foldLeg(hip, knee, side);
}

function foldLeg(hip: Object3D, knee: Object3D, side: number): void {
  hip.rotation.set(0, fold.fan, side * (fold.thigh - THIGH.tilt));
  knee.rotation.set(0, 0, side * (fold.shin - fold.thigh - SHIN.tilt + THIGH.tilt));
}

const CRAB_LEGS = Array.from({ length: 6 }, (_, i) => `l${i}`);

export function animateCrab(model: Model, state: AnimState, dt: number): void {
  const { body } = model.bones;
  if (!body) return;
  scuttle(model, dt, 0.42);
  gait.lift = 0.015 * model.w * Math.sin((2 * (model.ph ?? 0)) % TAU);
  body.position.y = restAt(body, 1) + gait.lift;
  for (let i = 0; i < 6; i++) swingCrabLeg(model, i);
  snap(model, state);
  turnOver(model, state, CRAB_BACK);
}

/** Raises the claws, and lets them fall on the enemy. */
function snap({ bones }: Model, state: AnimState): void {
  const t = state.t ?? 0;
  lunge(state);
  const raised = -0.3 - 0.9 * gait.ready + 0.35 * gait.strike;
  hinge(bones["clL"], raised + 0.05 * Math.sin(2 * t));
  hinge(bones["clR"], raised + 0.05 * Math.cos(2.2 * t));
}

/** Its legs are stiff, and swing like oars. To keep their feet in place they slide to and fro under the shell. */
function swingCrabLeg(model: Model, i: number): void {
  const bone = model.bones[CRAB_LEGS[i] as string];
  if (!bone) return;
  const side = i < 3 ? -1 : 1;
  const { out } = CRAB_LEG;
  const fan = CRAB_LEG.fan * ((i % 3) - 1);
  stepLeg(model, i, 3);
  const angle = Math.asin(clamp(Math.sin(fan) + leg.fore / out, -1, 1));
  bone.position.x = restAt(bone, 0) + side * out * (Math.cos(fan) - Math.cos(angle));
  bone.position.y = restAt(bone, 1) - gait.lift;
  bone.rotation.set(0, side * (fan - angle), (side * 1.6 * leg.up) / out);
}

/** Lays a dead shell on its back. */
function turnOver(model: Model, state: AnimState, { rate, rise }: Back): void {
  const { mesh } = model;
  if (state.dead > 0) {
    const f = Math.min(1, rate * state.dead);
    mesh.rotation.z = f * Math.PI;
    mesh.position.y = f * rise;
    model._fallen = true;
  } else if (model._fallen) raise(model);
}
