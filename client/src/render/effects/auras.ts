import type { ColorRepresentation, Object3D } from "three";
import { nativeRandom } from "../../base/random";
import type { Effects } from "./effects";
import { fxOperations } from "./operations";
import type { EmitOptions, FxEntity } from "./types";

/** What shows on a body that bleeds, burns, freezes or rages. */
export type AuraOps = typeof auraOps;

/** Seconds between two puffs of an aura. */
const TICK = 0.1;

interface Aura {
  n: number;
  color: ColorRepresentation;
  /** Height above the feet: a share of the body's height, plus metres. */
  part?: number;
  plus?: number;
  how: EmitOptions;
  /** Shown in only so many of the ticks. */
  chance?: number;
  /** Sideways jitter of the point itself, metres. */
  jitter?: number;
  /** Points that circle the body: their number, radius and speed in radians per second. */
  orbit?: { points: number; step: number; radius: number; speed: number };
}

/** By status, in the order in which several are drawn. */
const AURAS: readonly (readonly [status: string, ...auras: Aura[]])[] = [
  [
    "bleed",
    {
      n: 3,
      color: 0x8a0a06,
      part: 0.6,
      jitter: 0.4,
      how: {
        blend: "normal",
        speed: 0.8,
        up: 0.3,
        gravity: 9,
        life: 0.7,
        spread: 0.3,
        size: 0.24,
        size1: 0.14,
        hdr: 1,
        alpha: 0.95,
      },
    },
  ],
  [
    "poison",
    {
      n: 2,
      color: 0x6aff3a,
      part: 0.5,
      how: {
        speed: 0.4,
        up: 0.9,
        gravity: -0.3,
        life: 0.9,
        spread: 0.7,
        size: 0.16,
        size1: 0.3,
        hdr: 1.6,
        alpha: 0.7,
        fadeIn: true,
      },
    },
  ],
  [
    "burn",
    {
      n: 2,
      color: 0xff7a2a,
      part: 0.4,
      how: { speed: 0.5, up: 2, gravity: -0.5, life: 0.5, spread: 0.6, size: 0.2, size1: 0.02, hdr: 3 },
    },
  ],
  [
    "stun",
    {
      n: 2,
      color: 0xffe27a,
      part: 1,
      plus: 0.3,
      orbit: { points: 3, step: 2.09, radius: 0.5, speed: 5 },
      how: { speed: 0.1, up: 0, gravity: 0, life: 0.32, spread: 0.02, size: 0.26, size1: 0.06, hdr: 4.5 },
    },
  ],
  [
    "para",
    {
      n: 5,
      color: 0x9ad8ff,
      part: 0.5,
      how: { speed: 2.5, up: 0, gravity: 0, life: 0.22, spread: 1, size: 0.17, size1: 0.02, hdr: 5 },
    },
    {
      n: 1,
      color: 0xc8e8ff,
      plus: 0.1,
      chance: 0.8,
      how: { speed: 0.1, up: 0.1, gravity: 0, life: 0.8, spread: 1, size: 0.5, size1: 0.8, hdr: 1.2, alpha: 0.5 },
    },
  ],
  [
    "mortal",
    {
      n: 1,
      color: 0x2a0406,
      part: 0.7,
      how: {
        blend: "normal",
        speed: 0.3,
        up: 0.6,
        gravity: -0.2,
        life: 1,
        spread: 0.5,
        size: 0.4,
        size1: 0.9,
        alpha: 0.5,
        fadeIn: true,
      },
    },
  ],
  [
    "slow",
    {
      n: 1,
      color: 0x8ab8ff,
      plus: 0.15,
      how: { speed: 0.2, up: 0.05, gravity: 0, life: 0.9, spread: 0.9, size: 0.45, size1: 0.7, hdr: 0.9, alpha: 0.35 },
    },
  ],
  [
    "disarm",
    {
      // Splinters of steel that fall from the paws.
      n: 3,
      color: 0xd0d0d0,
      part: 0.6,
      how: { speed: 1.8, up: 1.2, gravity: 9, life: 0.5, spread: 0.4, size: 0.13, size1: 0.05, hdr: 2.4 },
    },
  ],
  [
    "furia",
    {
      n: 5,
      color: 0xff3a1a,
      part: 0.3,
      how: { speed: 0.5, up: 2.4, gravity: -0.4, life: 0.6, spread: 0.9, size: 0.28, size1: 0.02, hdr: 4 },
    },
    {
      n: 1,
      color: 0xff2a10,
      plus: 0.1,
      how: { speed: 0.2, up: 0.1, gravity: 0, life: 0.5, spread: 0.6, size: 1.1, size1: 1.4, hdr: 0.9, alpha: 0.5 },
    },
  ],
  [
    "riposte",
    {
      n: 1,
      color: 0xbfe4ff,
      plus: 1.1,
      orbit: { points: 4, step: 1.57, radius: 0.75, speed: 4 },
      how: { speed: 0, up: 0, gravity: 0, life: 0.2, spread: 0, size: 0.2, size1: 0.04, hdr: 3 },
    },
  ],
];

/** What the auras read of a body, and the two fields they keep on it. */
type Body = FxEntity & {
  model?: { root?: Object3D | null; height?: number } | null;
  /** Seconds gathered toward the next tick. */
  _sfx?: number;
  /** Seconds that the circling points have run. */
  _sfT?: number;
};

function isActive({ status, vstat }: Body, name: string): boolean {
  const own = status?.[name];
  const left = typeof own === "object" && own !== null ? own.t : own;
  return (typeof left === "number" && left > 0) || (vstat?.[name] ?? 0) > 0;
}

function puff(fx: Effects, { pos, _sfT = 0 }: Body, height: number, aura: Aura): void {
  const { n, color, part = 0, plus = 0, how, chance = 1, jitter = 0, orbit } = aura;
  if (chance < 1 && nativeRandom() >= chance) return;
  const y = pos.y + part * height + plus;
  if (!orbit) {
    const dx = jitter ? (nativeRandom() - 0.5) * jitter : 0;
    const dz = jitter ? (nativeRandom() - 0.5) * jitter : 0;
    fx.emit(pos.x + dx, y, pos.z + dz, n, color, how);
    return;
  }
  for (let k = 0; k < orbit.points; k++) {
    const angle = orbit.speed * _sfT + orbit.step * k;
    fx.emit(pos.x + Math.cos(angle) * orbit.radius, y, pos.z + Math.sin(angle) * orbit.radius, n, color, how);
  }
}

export const auraOps = fxOperations({
  /** Every frame, for the player and each living creature. A hidden body shows nothing, and its marks wait. */
  statusFx(entity: FxEntity, dt: number): void {
    const body = entity as Body;
    const { model, vstat } = body;
    if (!model?.root?.visible) return;
    for (const name in vstat) {
      const left = (vstat[name] ?? 0) - dt;
      if (left > 0) vstat[name] = left;
      else delete vstat[name];
    }
    body._sfx = (body._sfx ?? 0) + dt;
    if (body._sfx < TICK) return;
    body._sfT = (body._sfT ?? 0) + body._sfx;
    body._sfx = 0;
    for (const entry of AURAS) {
      if (!isActive(body, entry[0])) continue;
      for (const aura of entry.slice(1) as Aura[]) puff(this, body, model.height ?? 1.8, aura);
    }
  },
});
