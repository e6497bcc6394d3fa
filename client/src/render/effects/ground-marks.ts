import { AdditiveBlending, Color, type ColorRepresentation, Mesh, MeshBasicMaterial, type Texture } from "three";
import { nativeRandom } from "../../base/random";
import type { Effects } from "./effects";
import { lieOnGround } from "./ground";
import { fxOperations } from "./operations";
import type { CastCircle, DecalKind, FxOwner } from "./types";

/** What lies on the ground: decals, the rings that warn of a blow, and the circle under a caster. */
export type GroundMarkOps = typeof groundMarkOps;

const MOST_DECALS = 14;
const DECAL_OPACITY = 0.95;
/** Draws a mark before the ground although the ground's mesh is coarser than its heights. */
const ABOVE_GROUND = { polygonOffset: true, polygonOffsetFactor: -2, polygonOffsetUnits: -2 };
const GLOWING = { transparent: true, depthWrite: false, blending: AdditiveBlending, fog: false, ...ABOVE_GROUND };

const decalMaterial = (map: Texture): MeshBasicMaterial =>
  new MeshBasicMaterial({ map, transparent: true, depthWrite: false, ...ABOVE_GROUND });

/** One material of each kind that lies on the ground, for the warm-up of shaders. */
export const markMaterials = (map: Texture): MeshBasicMaterial[] => [
  decalMaterial(map),
  new MeshBasicMaterial({ map, ...GLOWING }),
  new MeshBasicMaterial(GLOWING),
];

const _color = new Color();

class RuneCircle implements CastCircle {
  mesh: Mesh;
  owner: FxOwner;
  t = 0;
  dur?: number;
  ending = -1;

  constructor(mesh: Mesh, owner: FxOwner, dur?: number) {
    this.mesh = mesh;
    this.owner = owner;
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
    const map: Texture | null = kind === "cracks" ? this.texCracks : kind === "blood" ? this.texBlood : this.texScorch;
    if (!map || !this.world?.heightAt) return;
    const mesh =
      (this.pool.decal.pop() as Mesh<typeof this.quad, MeshBasicMaterial>) ?? new Mesh(this.quad, decalMaterial(map));
    mesh.material.map = map;
    mesh.material.opacity = DECAL_OPACITY;
    mesh.position.set(x, this.world.heightAt(x, z) + 0.06, z);
    lieOnGround(mesh, this.world, x, z, size * 0.7, nativeRandom() * 6.28);
    mesh.scale.setScalar(size);
    mesh.renderOrder = 2;
    this.scene.add(mesh);
    this.decals.push({ mesh, t: 0, dur });
    if (this.decals.length > MOST_DECALS) this.killDecal(0);
  },

  killDecal(index: number): void {
    const [gone] = this.decals.splice(index, 1);
    if (!gone) return;
    this.scene.remove(gone.mesh);
    this.pool.decal.push(gone.mesh);
  },

  /** Warns of a blow: the ring fills within `dur` seconds, then `onDone` strikes. It follows its owner, if it has one. */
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
    _color.set(color);
    const disc = new Mesh(this.discGeo, new MeshBasicMaterial({ color: _color, opacity: 0.3, ...GLOWING }));
    _color.multiplyScalar(2);
    const ring = new Mesh(this.ringGeo, new MeshBasicMaterial({ color: _color, opacity: 0.8, ...GLOWING }));
    for (const mesh of [ring, disc]) {
      mesh.position.set(x, y + 0.08, z);
      lieOnGround(mesh, this.world, x, z, radius * 0.7);
      mesh.renderOrder = 3;
    }
    ring.scale.setScalar(radius);
    disc.scale.setScalar(0.01);
    this.scene.add(ring, disc);
    this.rings.push({ ring, disc, r: radius, t: 0, dur, onDone, owner });
  },

  /** Signs that turn under a caster's feet until `end` is called on them. */
  castCircle(owner: FxOwner, color: ColorRepresentation, dur?: number): CastCircle | null {
    if (!this.texRunes) return null;
    _color.set(color).multiplyScalar(2.2);
    const material = new MeshBasicMaterial({ map: this.texRunes, color: _color, ...GLOWING, opacity: 0 });
    const circle = new RuneCircle(new Mesh(this.quad, material), owner, dur);
    circle.mesh.renderOrder = 3;
    this.scene.add(circle.mesh);
    this.circles.push(circle);
    placeCircle(this, circle, 0);
    return circle;
  },
});

export function updateDecals(fx: Effects, dt: number): void {
  for (let i = fx.decals.length - 1; i >= 0; i--) {
    const decal = fx.decals[i]!;
    decal.t += dt;
    if (decal.t >= decal.dur) fx.killDecal(i);
    else (decal.mesh.material as MeshBasicMaterial).opacity = DECAL_OPACITY * Math.min(1, (decal.dur - decal.t) / 1.5);
  }
}

function placeCircle(fx: Effects, { mesh, owner, t }: CastCircle, swell: number): void {
  const at = owner?.pos;
  const grown = Math.min(1, t / 0.25);
  mesh.scale.setScalar(1.25 * (0.6 + 0.4 * grown) * (1 + swell));
  if (!at) return;
  const ground = fx.world?.heightAt ? fx.world.heightAt(at.x, at.z) : at.y;
  mesh.position.set(at.x, Math.max(at.y, ground) + 0.07, at.z);
  const onGround = at.y < ground + 0.3; // not on a bridge or a pier
  lieOnGround(mesh, onGround ? fx.world : null, at.x, at.z, 0.9, 0.9 * t);
}

export function updateCircles(fx: Effects, dt: number): void {
  for (let i = fx.circles.length - 1; i >= 0; i--) {
    const circle = fx.circles[i]!;
    const ending = circle.ending >= 0;
    circle.t += dt;
    if (ending) circle.ending += dt;
    const fade = ending ? Math.max(0, 1 - circle.ending / 0.3) : 1;
    placeCircle(fx, circle, ending ? circle.ending : 0);
    const material = circle.mesh.material as MeshBasicMaterial;
    material.opacity = 0.85 * Math.min(1, circle.t / 0.25) * fade;
    if (fade > 0 && circle.t <= (circle.dur || 8) + 1) continue;
    fx.scene.remove(circle.mesh);
    material.dispose();
    fx.circles.splice(i, 1);
  }
}

export function updateRings(fx: Effects, dt: number): void {
  for (let i = fx.rings.length - 1; i >= 0; i--) {
    const warning = fx.rings[i]!;
    const { ring, disc, r, dur, onDone, owner } = warning;
    warning.t += dt;
    if (owner?.pos)
      for (const mesh of [ring, disc]) {
        const { x, y, z } = owner.pos;
        mesh.position.set(x, y + 0.08, z);
        lieOnGround(mesh, fx.world, x, z, r * 0.7);
      }
    const k = dur > 0 ? Math.min(1, warning.t / dur) : 1;
    disc.scale.setScalar(Math.max(0.01, r * k));
    (ring.material as MeshBasicMaterial).opacity = 0.55 + 0.25 * Math.sin(22 * warning.t);
    if (k < 1) continue;
    for (const mesh of [ring, disc]) {
      fx.scene.remove(mesh);
      (mesh.material as MeshBasicMaterial).dispose();
    }
    fx.rings.splice(i, 1);
    onDone?.();
  }
}
