import { clamp01, lerp, TAU } from "../../base/numbers";
import { QUAD_SHAPES } from "../beasts/quad-shapes";
import { hockSlack, shankLength } from "../beasts/quad-skeleton";
import { restAt } from "../people/skeleton";
import type { AnimState, Model } from "../types";
import { easeInOutQuad as ease } from "./ease";
import { foot, leg, solveBeastLeg, stepFoot } from "./legs";

/** Ground speed at `speedK` 1, in m/s, and of whoever carries a rider. */
const PACE = 4;
const MOUNT_PACE = 5.6;
/** A wolf's leg. Longer ones step more slowly. */
const WOLF_LEG = 0.5;

interface LegPlan {
  u: string;
  l: string;
  hind: boolean;
  side: -1 | 1;
  /** Where in the cycle it touches down, walking and running. */
  walk: number;
  run: number;
}

const LEGS: readonly LegPlan[] = [
  { u: "flu", l: "fll", hind: false, side: -1, walk: 0.25, run: 0 },
  { u: "fru", l: "frl", hind: false, side: 1, walk: 0.75, run: 0.42 },
  { u: "blu", l: "bll", hind: true, side: -1, walk: 0, run: 0.55 },
  { u: "bru", l: "brl", hind: true, side: 1, walk: 0.5, run: 0.97 },
];

export function animateQuad(model: Model, state: AnimState, dt: number): void {
  const { bones, w } = model;
  const { body, neck, head, tail } = bones;
  if (!body || !neck || !head || !tail) return;
  const t = state.t ?? 0;
  const speed = Math.max(0.05, state.speedK ?? 1);
  const scale = model.root.scale.y || 1;
  const bodyY = model.base.bodyY ?? 0.5;
  const shape = QUAD_SHAPES[model.sub ?? ""];
  const half = (bodyY - 0.06) / 2;
  const legLength = 2 * half * scale;
  const cadence = 11 * (speed < 1 ? Math.sqrt(speed) : speed) * Math.min(1, WOLF_LEG / legLength);
  const phase = (model.ph ?? 0) + dt * cadence;
  model.ph = phase;

  const cycle = ((state.tack ? MOUNT_PACE : PACE) * speed * TAU) / cadence / scale;
  const widest = 4 * half * Math.sin(0.62);
  const duty = Math.min(0.66, widest / cycle);
  const stride = cycle * duty;
  const haste = clamp01((0.5 - duty) / 0.18);
  const strike = state.attack >= 0 ? Math.sin(Math.PI * state.attack) : 0;

  // The body sinks into a long stride, and rocks from the hind legs to the front ones in a run.
  const sink = w * half * 2 * (1 - Math.sqrt(1 - (0.3 * (stride / (2 * half))) ** 2));
  const bounce = w * half * (0.04 + 0.1 * haste) * Math.sin(phase * (haste > 0.5 ? 1 : 2));
  const breath = 0.006 * Math.sin(1.7 * t) * (1 - w);
  const lift = -sink + bounce + breath;
  const pitch = w * (0.02 + 0.09 * haste) * Math.sin(phase + 0.9);
  body.position.y = bodyY + lift;
  body.position.z = restAt(body, 2) + 0.25 * strike * (shape ? 1 : 0.3);
  body.rotation.set(pitch, 0, 0);
  model.bob = lift * scale;

  for (const plan of LEGS) {
    const upper = bones[plan.u];
    const lower = bones[plan.l];
    if (!upper || !lower) continue;
    const touch = lerp(plan.walk, plan.run, haste);
    const u = (((phase / TAU + touch) % 1) + 1) % 1;
    stepFoot(u, duty, stride, haste);
    const shank = shape ? shankLength(shape, plan.hind) : half;
    // The pitch of the trunk raises one pair of hips and lowers the other.
    const away = plan.hind ? -1 : 1;
    const hipLift = lift - pitch * away * half * 0.8;
    const stand = plan.hind ? -0.02 : 0.02;
    const up = foot.up * w * half * 1.6;
    const lowerLeg = shape && plan.hind ? shank + hockSlack(shape) : shank;
    solveBeastLeg(half, lowerLeg, half + shank + hipLift - up, lerp(stand, foot.fore, w), plan.hind);
    const rear = plan.hind ? 0 : -0.65 * strike;
    const out = plan.side * (shape?.sprawl ?? 0);
    upper.rotation.set(leg.thigh - pitch + rear, 0, out);
    lower.rotation.set(leg.knee - 0.4 * rear, 0, -out);
  }

  neck.rotation.set(0.03 * Math.sin(1.5 * t) - pitch * 0.8 - 0.5 * strike + 0.12 * w * haste, 0, 0);
  head.rotation.set(-0.03 * Math.sin(1.5 * t) + 0.6 * strike - 0.08 * w * haste, 0.15 * (1 - w) * Math.sin(0.7 * t), 0);
  tail.rotation.set(0.05 * Math.sin(3 * t) - 0.35 * w * haste, 0.3 * Math.sin(t * (state.moving ? 6 : 2.2)), 0);
  fallOnSide(model, state, (shape?.bodyR ?? 0.14) * 0.9, bodyY);
}

/** Rolls a dead body on its side, on the place where it stood. */
export function fallOnSide(model: Model, state: AnimState, halfWidth: number, bodyY: number): void {
  const { mesh } = model;
  if (state.dead > 0) {
    const f = ease(Math.min(1, 2.5 * state.dead));
    mesh.rotation.z = (f * Math.PI) / 2;
    mesh.position.set(f * bodyY, f * halfWidth, 0);
    model._fallen = true;
  } else if (model._fallen) {
    mesh.rotation.z = 0;
    mesh.position.set(0, 0, 0);
    model._fallen = false;
  }
}
