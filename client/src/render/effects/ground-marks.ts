import { Color, type ColorRepresentation, Object3D } from "three";
import { smoothstep } from "../../base/numbers";
import { nativeRandom } from "../../base/random";
import type { Effects } from "./effects";
import { glowColor } from "./glow";
import { lieOnGround } from "./ground";
import { PICTURE, SHAPE } from "./ground-swarm";
import { fxOperations } from "./operations";
import { writeFour, writePlace } from "./swarm";
import type { CastCircle, DecalKind, FxOwner, LiveDecal, ShockOptions } from "./types";

/** What lies on the ground: marks, rings that run outward or warn of a blow, and the circle under a caster. */
export type GroundMarkOps = typeof groundMarkOps;

const MOST_DECALS = 14;
const DECAL_OPACITY = 0.95;
/** What of a ring's gain is used: brighter ones would all be white. */
const SHOCK_GAIN = 0.45;

class RuneCircle implements CastCircle {
  mesh = new Object3D();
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

/** Lays a piece flat on the ground round a point. */
function lay(fx: Effects, piece: Object3D, x: number, y: number, z: number, size: number, yaw = 0): void {
  piece.position.set(x, y, z);
  lieOnGround(piece, fx.world, x, z, size * 0.7, yaw);
  piece.scale.setScalar(size);
  piece.updateMatrix();
}

export const groundMarkOps = fxOperations({
  /** Leaves a mark of 2 × `size` metres on the ground. */
  decal(x: number, z: number, size: number, kind: DecalKind = "scorch", dur = 6): void {
    if (!this.marks) return;
    const mesh = this.pool.decal.pop() ?? new Object3D();
    lay(this, mesh, x, this.world.heightAt(x, z) + 0.06, z, size, nativeRandom() * 6.28);
    this.decals.push({ mesh, size, kind, t: 0, dur });
    if (this.decals.length > MOST_DECALS) this.killDecal(0);
  },

  killDecal(index: number): void {
    const [gone] = this.decals.splice(index, 1);
    if (gone) this.pool.decal.push(gone.mesh);
  },

  /** A ring that runs outward over the ground. */
  shock(x: number, y: number, z: number, radius: number, color: ColorRepresentation, options: ShockOptions = {}): void {
    const { hdr = 2.4, width = 0.22, dur = 0.45 } = options;
    const mesh = this.pool.shock.pop() ?? new Object3D();
    lay(this, mesh, x, y + 0.12 + (radius > 4 ? 0.3 : 0), z, radius);
    const thin = Math.min(width, radius > 5 ? 0.12 : 1);
    this.flashes.push({
      kind: "ring",
      mesh,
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
    const ring = new Object3D();
    lay(this, ring, x, y + 0.08, z, radius);
    this.rings.push({ ring, color: glowColor(color, 1), r: radius, t: 0, dur, onDone, owner });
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

function placeCircle(fx: Effects, { mesh, owner, t }: CastCircle, swell: number): void {
  const at = owner?.pos;
  const size = 1.25 * (0.6 + 0.4 * Math.min(1, t / 0.25)) * (1 + swell);
  if (!at) return;
  const ground = fx.world.heightAt(at.x, at.z);
  mesh.position.set(at.x, Math.max(at.y, ground) + 0.07, at.z);
  const onGround = at.y < ground + 0.3; // not on a bridge or a pier
  lieOnGround(mesh, onGround ? fx.world : null, at.x, at.z, 0.9, 0.9 * t);
  mesh.scale.setScalar(size);
  mesh.updateMatrix();
}

/** Writes one piece into the swarm of the ground. */
function write(
  fx: Effects,
  { matrix }: Object3D,
  { r, g, b }: Color,
  alpha: number,
  shape: number,
  detail: number,
  width = 0,
): void {
  const { ground } = fx;
  const at = ground.next();
  writePlace(ground.data, at, matrix);
  writeFour(ground.data, at + 12, r, g, b, alpha);
  writeFour(ground.data, at + 16, shape, detail, width, 0);
}

const WHITE = new Color(1, 1, 1);

/** Seconds after a death in which its pool grows: before, the body still stands on clean ground. */
const POOL_BEGINS = 0.5;
const POOL_FULL = 2.5;

function spread({ mesh, size, t }: LiveDecal): void {
  const full = size * smoothstep(POOL_BEGINS, POOL_FULL, t);
  if (mesh.scale.x === full) return;
  mesh.scale.setScalar(full);
  mesh.updateMatrix();
}

export function updateDecals(fx: Effects, dt: number): void {
  for (let i = fx.decals.length - 1; i >= 0; i--) {
    const decal = fx.decals[i]!;
    decal.t += dt;
    if (decal.t >= decal.dur) fx.killDecal(i);
    else {
      if (decal.kind === "blood") spread(decal);
      const alpha = DECAL_OPACITY * Math.min(1, (decal.dur - decal.t) / 1.5);
      write(fx, decal.mesh, WHITE, alpha, SHAPE.mark, PICTURE[decal.kind]);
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
    placeCircle(fx, circle, ending ? circle.ending : 0);
    const alpha = 0.95 * Math.min(1, circle.t / 0.25) * fade;
    write(fx, circle.mesh, circle.color, alpha, SHAPE.sign, PICTURE.runes);
  }
}

export function updateRings(fx: Effects, dt: number): void {
  for (let i = fx.rings.length - 1; i >= 0; i--) {
    const warning = fx.rings[i]!;
    const { ring, color, r, dur, onDone, owner } = warning;
    warning.t += dt;
    const k = dur > 0 ? Math.min(1, warning.t / dur) : 1;
    if (k >= 1) {
      fx.rings.splice(i, 1);
      onDone?.();
      continue;
    }
    if (owner?.pos) lay(fx, ring, owner.pos.x, owner.pos.y + 0.08, owner.pos.z, r);
    write(fx, ring, color, 0.8 + 0.2 * Math.sin(22 * warning.t), SHAPE.warning, k);
  }
}

/** The rings that run outward. */
export function showShock(fx: Effects, mesh: Object3D, color: Color, width: number, s: number): void {
  write(fx, mesh, color, 1, SHAPE.shock, Math.sqrt(s), width);
}

/** The glowing rim of burning ground. */
export function showEmbers(fx: Effects, mesh: Object3D, color: Color, alpha: number, seconds: number): void {
  write(fx, mesh, color, alpha, SHAPE.embers, seconds % 100);
}
