import { Color, type ColorRepresentation } from "three";
import { smoothstep } from "../../base/numbers";
import { nativeRandom } from "../../base/random";
import type { Effects } from "./effects";
import { glowColor } from "./glow";
import { GroundPiece } from "./ground";
import { PICTURE, SHAPE } from "./ground-swarm";
import { fxOperations } from "./operations";
import { writeFour } from "./swarm";
import type { CastCircle, DecalKind, FxOwner, ShockOptions } from "./types";

/** What lies on the ground: marks, rings that run outward or warn of a blow, and the circle under a caster. */
export type GroundMarkOps = typeof groundMarkOps;

const MOST_DECALS = 14;
const DECAL_OPACITY = 0.95;
/** What of a ring's gain is used: brighter ones would all be white. */
const SHOCK_GAIN = 0.45;

class RuneCircle implements CastCircle {
  piece = new GroundPiece();
  owner: FxOwner;
  color: Color;
  t = 0;
  dur?: number;
  ending = -1;

  constructor(owner: FxOwner, color: ColorRepresentation, dur?: number) {
    this.owner = owner;
    this.color = glowColor(color, 1.2);
    this.dur = dur;
  }

  /** Lets the circle swell and fade. */
  end(): void {
    if (this.ending < 0) this.ending = 0;
  }
}

export const groundMarkOps = fxOperations({
  /** Leaves a mark of 2 × `size` metres on the ground. */
  decal(x: number, z: number, size: number, kind: DecalKind = "scorch", dur = 6): void {
    if (!this.marks) return;
    const piece = this.pool.decal.pop() ?? new GroundPiece();
    piece.lay(this.world, x, this.world.heightAt(x, z), z, size, 0.06).yaw = nativeRandom() * 6.28;
    this.decals.push({ piece, kind, t: 0, dur });
    if (this.decals.length > MOST_DECALS) this.killDecal(0);
  },

  killDecal(index: number): void {
    const [gone] = this.decals.splice(index, 1);
    if (gone) this.pool.decal.push(gone.piece);
  },

  /** A ring that runs outward over the ground. */
  shock(x: number, y: number, z: number, radius: number, color: ColorRepresentation, options: ShockOptions = {}): void {
    const { hdr = 2.4, width = 0.22, dur = 0.45 } = options;
    const piece = this.pool.shock.pop() ?? new GroundPiece();
    piece.lay(this.world, x, y, z, radius, 0.12);
    const thin = Math.min(width, radius > 5 ? 0.12 : 1);
    this.flashes.push({
      kind: "ring",
      piece,
      color: glowColor(color, hdr * SHOCK_GAIN),
      width: thin,
      t: 0,
      dur,
    });
  },

  /**
   * Warns of a blow: the ring fills within `dur` seconds, then `onDone` strikes. It follows its owner, if it has one.
   */
  groundRing(
    x: number,
    y: number,
    z: number,
    radius: number,
    color: ColorRepresentation,
    dur: number,
    onDone?: () => void,
    owner?: FxOwner,
  ): void {
    const piece = new GroundPiece().lay(this.world, x, y, z, radius, 0.08);
    this.rings.push({ piece, color: glowColor(color, 1), t: 0, dur, onDone, owner });
  },

  /** Signs that turn under a caster's feet until `end` is called on them. */
  castCircle(owner: FxOwner, color: ColorRepresentation, dur?: number): CastCircle | null {
    if (!this.marks) return null;
    const circle = new RuneCircle(owner, color, dur);
    this.circles.push(circle);
    placeCircle(this, circle, 0);
    return circle;
  },
});

/** How large a caster's circle may swell, metres round him. */
const CIRCLE = 1.7;

/** Answers which share of its ground the circle covers. */
function placeCircle(fx: Effects, { piece, owner, t }: CastCircle, swell: number): number {
  const at = owner?.pos;
  if (at) piece.lay(fx.world, at.x, Math.max(at.y, fx.world.heightAt(at.x, at.z)), at.z, CIRCLE, 0.07);
  piece.yaw = 0.9 * t;
  return (1.25 / CIRCLE) * (0.6 + 0.4 * Math.min(1, t / 0.25)) * (1 + swell);
}

/** Writes one piece into the swarm of the ground. */
function write(
  { ground, rises }: Effects,
  piece: GroundPiece,
  { r, g, b }: Color,
  alpha: number,
  shape: number,
  detail: number,
  width = 0,
): void {
  rises.put(ground.count, piece);
  const at = ground.next();
  writeFour(ground.data, at, piece.x, piece.y, piece.z, piece.size);
  writeFour(ground.data, at + 4, r, g, b, alpha);
  writeFour(ground.data, at + 8, shape, detail, width, piece.yaw);
}

const WHITE = new Color(1, 1, 1);

/** Seconds after a death in which its pool grows: before, the body still stands on clean ground. */
const POOL_BEGINS = 0.5;
const POOL_FULL = 2.5;

export function updateDecals(fx: Effects, dt: number): void {
  for (let i = fx.decals.length - 1; i >= 0; i--) {
    const decal = fx.decals[i]!;
    decal.t += dt;
    if (decal.t >= decal.dur) fx.killDecal(i);
    else {
      const share = decal.kind === "blood" ? smoothstep(POOL_BEGINS, POOL_FULL, decal.t) : 1;
      const alpha = DECAL_OPACITY * Math.min(1, (decal.dur - decal.t) / 1.5);
      if (share > 0) write(fx, decal.piece, WHITE, alpha, SHAPE.mark, PICTURE[decal.kind], share);
    }
  }
}

export function updateCircles(fx: Effects, dt: number): void {
  for (let i = fx.circles.length - 1; i >= 0; i--) {
    const circle = fx.circles[i]!;
    const ending = circle.ending >= 0;
    circle.t += dt;
    if (ending) circle.ending += dt;
    const fade = ending ? Math.max(0, 1 - circle.ending / 0.3) : 1;
    if (fade <= 0 || circle.t > (circle.dur || 8) + 1) {
      fx.circles.splice(i, 1);
      continue;
    }
    const share = placeCircle(fx, circle, ending ? circle.ending : 0);
    const alpha = 0.95 * Math.min(1, circle.t / 0.25) * fade;
    write(fx, circle.piece, circle.color, alpha, SHAPE.sign, PICTURE.runes, share);
  }
}

export function updateRings(fx: Effects, dt: number): void {
  for (let i = fx.rings.length - 1; i >= 0; i--) {
    const warning = fx.rings[i]!;
    const { piece, color, dur, onDone, owner } = warning;
    warning.t += dt;
    const k = dur > 0 ? Math.min(1, warning.t / dur) : 1;
    if (k >= 1) {
      fx.rings.splice(i, 1);
      onDone?.();
      continue;
    }
    if (owner?.pos) piece.lay(fx.world, owner.pos.x, owner.pos.y, owner.pos.z, piece.size, 0.08);
    write(fx, piece, color, 0.8 + 0.2 * Math.sin(22 * warning.t), SHAPE.warning, k);
  }
}

/** The rings that run outward. */
export function showShock(fx: Effects, piece: GroundPiece, color: Color, width: number, s: number): void {
  write(fx, piece, color, 1, SHAPE.shock, Math.sqrt(s), width);
}

/** The glowing rim of burning ground. */
export function showEmbers(fx: Effects, piece: GroundPiece, color: Color, alpha: number, seconds: number): void {
  write(fx, piece, color, alpha, SHAPE.embers, seconds % 100);
}
