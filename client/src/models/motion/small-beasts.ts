import type { Object3D } from "three";
import { lerp, TAU } from "../../base/numbers";
import { SERPENT_LINKS } from "../beasts/serpent";
import { restAt } from "../people/skeleton";
import type { AnimState, Model } from "../types";
import { ease, type Weighted } from "./ease";
import { gait, hinge, makeLeg, solveLeg, stepFoot } from "./legs";
import { layOnSide, lunge, sinkDown } from "./quadruped";

/** Thigh and shin of a bird, and how far forward and back they lean at rest. */
const BIRD = { thigh: 0.4866, shin: 0.457, thighLean: 0.165, shinLean: 0.176, hip: 0.05, sole: 0.063, bodyY: 1.05 };
const THIGHS = ["thL", "thR"] as const;
const SHINS = ["shL", "shR"] as const;
const FEET = ["ftL", "ftR"] as const;

/** How long a foot of the rhea stays on the ground, at most. */
const BIRD_REACH = 1.05;
const SIDE_ON = { halfWidth: 0.3 };

const leg = makeLeg();
leg.upper = BIRD.thigh;
leg.lower = BIRD.shin;

/** Two-legged birds. */
export function animateRaptor(model: Model, state: AnimState, dt: number): void {
  const { bones: b, w } = model;
  const body = b["body"];
  if (!body) return;
  const scale = model.root.scale.y || 1;
  // A hen patters: small birds take many steps.
  const rate = 10 * gait.speed * Math.min(2.2, Math.max(1, 0.55 / scale));
  const phase = (model.ph ?? 0) + dt * rate;
  model.ph = phase;
  const cycle = (gait.pace * TAU) / rate / scale;
  gait.duty = Math.min(0.6, BIRD_REACH / cycle);
  gait.stride = cycle * gait.duty;
  gait.haste = 0.8;
  const lift = w * (0.05 * Math.cos(2 * phase) - 0.12) - 0.02 * (1 - w);
  gait.lift = lift;
  body.position.y = BIRD.bodyY + lift;
  model.bob = lift * scale;
  gait.step = phase / TAU;
  for (let side = 0; side < 2; side++) {
    stepBird(model, side);
    gait.step += 0.5;
  }
  peck(model, state);
  sinkDown(state);
  layOnSide(model, state, SIDE_ON);
}

function stepBird({ bones: b, w }: Model, side: number): void {
  stepFoot(leg);
  leg.fore = (leg.fore - 0.04) * w;
  leg.drop = BIRD.bodyY + gait.lift - BIRD.hip - BIRD.sole - leg.up * w;
  solveLeg(leg, true);
  const thigh = leg.thigh + BIRD.thighLean - 0.1 * w;
  const shin = leg.knee - BIRD.thighLean - BIRD.shinLean;
  hinge(b[THIGHS[side] as string], thigh);
  hinge(b[SHINS[side] as string], shin);
  hinge(b[FEET[side] as string], -thigh - shin - 0.1 * w + 0.9 * leg.toes * w);
}

function peck({ bones: b, w, ph = 0 }: Model, state: AnimState): void {
  const t = state.t ?? 0;
  lunge(state);
  const s = gait.strike;
  hinge(b["body"], 0.1 * w);
  hinge(b["neck"], 0.05 * Math.sin(1.4 * t) - 0.1 * w - 0.3 * gait.ready + 0.9 * s);
  b["head"]?.rotation.set(0.1 * w * Math.sin(2 * ph) + 0.4 * s, 0.25 * (1 - w) * Math.sin(0.9 * t), 0);
  b["tail"]?.rotation.set(-0.1 * w, 0.12 * Math.sin(2.5 * t), 0);
  b["tail2"]?.rotation.set(0, 0.18 * Math.sin(2.5 * t - 0.6), 0);
}

export function animateVortex(model: Model, state: AnimState, dt: number): void {
  const { spin, root } = model;
  if (spin) for (let i = 0; i < spin.length; i++) (spin[i] as Object3D).rotation.y += dt * (6 + 3 * i);
  // It was built at a scale of its own, and dies down from there.
  root.scale.setScalar((root.userData.builtScale ?? 1) * Math.min(1, Math.max(0.01, 1 - state.dead)));
}

const LINKS = Array.from({ length: SERPENT_LINKS }, (_, i) => `s${i}`);

const limp: Weighted = { weight: 0 };

/** The body follows in waves; the neck strikes. */
export function animateSerpent(model: Model, state: AnimState, dt: number): void {
  const { bones: b, w } = model;
  const t = state.t ?? 0;
  const phase = (model.ph ?? 0) + 5.5 * dt * gait.speed;
  model.ph = phase;
  lunge(state);
  const s = gait.strike;
  limp.weight = 1.6 * state.dead;
  ease(limp);
  const slack = limp.weight;
  const alive = 1 - slack;
  // Coiled at rest, stretched into a wave when it moves.
  let heading = 0;
  for (let i = 1; i < SERPENT_LINKS; i++) {
    const wave = 0.75 * Math.sin(phase - i * 0.85);
    const coil = 0.62 * Math.sin(i * 0.8 + 0.5) + 0.02 * Math.sin(1.1 * t + i);
    const next = lerp(coil, wave, w) * (0.4 + 0.6 * Math.min(1, i / 3));
    b[LINKS[i] as string]?.rotation.set(0, next - heading, 0);
    heading = next;
  }
  const { neck, head, s0: first } = b;
  if (!neck || !head || !first) return;
  const sway = 0.12 * Math.sin(1.3 * t) * alive;
  first.position.z = restAt(first, 2) + 0.45 * s - 0.2 * gait.ready;
  // Dead, the neck falls sideways and the head comes to lie on the ground.
  neck.rotation.set((0.05 * Math.sin(1.7 * t) + 0.7 * s - 0.35 * gait.ready) * alive, sway, slack * 1.5);
  neck.position.y = -0.05 * slack;
  head.rotation.set(-0.45 * s * alive - 0.04 * Math.sin(1.7 * t) * alive, -sway, 0);
}
