import { type BufferGeometry, Color, type ColorRepresentation, Mesh, Sprite } from "three";
import type { Effects } from "./effects";
import { glowMaterial } from "./glow-sprite";
import { lieOnGround } from "./ground";
import { fxOperations } from "./operations";
import {
  type RibbonMaterial,
  type RingMaterial,
  ribbonMaterial,
  ringMaterial,
  slashRibbonGeometry,
} from "./trail-shapes";
import type { ShockOptions, SlashOptions } from "./types";

/** Weapon trails, shock rings and flares: short glows whose meshes are used again and again. */
export type TrailOps = typeof trailOps;

const PALE_STEEL = 0xfff0d0;
const _color = new Color();

function ribbonFor(
  cache: Map<string, BufferGeometry>,
  r: number,
  w: number,
  len: number,
  rev: boolean,
): BufferGeometry {
  const key = `${r},${w},${len},${rev}`;
  let geometry = cache.get(key);
  if (!geometry) {
    geometry = slashRibbonGeometry(Math.max(0.05, r - w), r, len);
    if (rev) {
      const along = geometry.getAttribute("aT");
      for (let i = 0; i < along.count; i++) along.setX(i, 1 - along.getX(i));
    }
    cache.set(key, geometry);
  }
  return geometry;
}

export const trailOps = fxOperations({
  /** The trail of a weapon that sweeps before somebody who looks along `yaw`. */
  slash(x: number, y: number, z: number, yaw: number, options: SlashOptions = {}): void {
    const { r = 1.6, len = 2.2, w = 0.55, rev = false, color = PALE_STEEL, hdr = 2.6, h = 1.1 } = options;
    const { yawOff = 0, tilt = 0, delay = 0, dur = 0.24 } = options;
    const geometry = ribbonFor(this.geoCache, r, w, len, rev);
    const mesh =
      (this.pool.slash.pop() as Mesh<BufferGeometry, RibbonMaterial>) ?? new Mesh(geometry, ribbonMaterial());
    mesh.geometry = geometry;
    const { uColor, uHead, uFade } = mesh.material.uniforms;
    uColor.value.set(color).multiplyScalar(hdr);
    uHead.value = 0;
    uFade.value = 1;
    mesh.position.set(x, y + h, z);
    mesh.rotation.set(0, yaw + yawOff, tilt, "YXZ");
    mesh.renderOrder = 7;
    mesh.visible = !delay;
    mesh.frustumCulled = false;
    this.scene.add(mesh);
    this.slashes.push({ mesh, t: -delay, dur });
    if (!delay) this.flashLight(x + Math.sin(yaw) * 0.7 * r, y + 1.2, z + Math.cos(yaw) * 0.7 * r, color, 12);
  },

  /** A ring that runs outward over the ground. */
  shock(x: number, y: number, z: number, radius: number, color: ColorRepresentation, options: ShockOptions = {}): void {
    const { hdr = 2.4, width = 0.22, dur = 0.45 } = options;
    const mesh = (this.pool.shock.pop() as Mesh<BufferGeometry, RingMaterial>) ?? new Mesh(this.quad, ringMaterial());
    const { uColor, uK, uWidth } = mesh.material.uniforms;
    uColor.value.set(color).multiplyScalar(hdr);
    uK.value = 0;
    uWidth.value = Math.min(width, radius > 5 ? 0.12 : 1);
    mesh.position.set(x, y + 0.12 + (radius > 4 ? 0.3 : 0), z);
    lieOnGround(mesh, this.world, x, z, radius * 0.7);
    mesh.scale.setScalar(radius);
    mesh.renderOrder = 5;
    this.scene.add(mesh);
    this.flashes.push({ mesh, t: 0, dur, kind: "ring" });
  },

  /** A glow that flares up and is gone. */
  flare(x: number, y: number, z: number, color: ColorRepresentation, size = 1.4, dur = 0.18): void {
    const map = this.T?.glow;
    if (!map) return;
    const sprite = this.pool.flare.pop() ?? new Sprite(glowMaterial(map));
    sprite.material.color.copy(_color.set(color)).multiplyScalar(2);
    sprite.material.opacity = 1;
    sprite.position.set(x, y, z);
    sprite.scale.setScalar(0.3 * size);
    sprite.renderOrder = 8;
    this.scene.add(sprite);
    this.sprites.push({ sprite, t: 0, dur, size });
  },
});

export function updateTrails(fx: Effects, dt: number): void {
  for (let i = fx.slashes.length - 1; i >= 0; i--) {
    const trail = fx.slashes[i]!;
    trail.t += dt;
    const s = trail.t / trail.dur;
    if (s < 0) continue;
    trail.mesh.visible = true;
    if (s >= 1) {
      fx.scene.remove(trail.mesh);
      fx.pool.slash.push(trail.mesh);
      fx.slashes.splice(i, 1);
      continue;
    }
    const { uHead, uFade } = (trail.mesh.material as RibbonMaterial).uniforms;
    uHead.value = 1.75 * s; // past the end, so that the tail leaves too
    uFade.value = 1 - Math.max(0, (s - 0.55) / 0.45);
  }
}

export function updateFlares(fx: Effects, dt: number): void {
  for (let i = fx.sprites.length - 1; i >= 0; i--) {
    const flare = fx.sprites[i]!;
    flare.t += dt;
    const s = flare.t / flare.dur;
    if (s >= 1) {
      fx.scene.remove(flare.sprite);
      fx.pool.flare.push(flare.sprite);
      fx.sprites.splice(i, 1);
      continue;
    }
    flare.sprite.scale.setScalar(flare.size * (0.3 + 0.7 * Math.sqrt(s)));
    flare.sprite.material.opacity = 1 - s;
  }
}
