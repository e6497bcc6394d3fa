import { Color, type ColorRepresentation, Mesh, MeshBasicMaterial, Sprite, SRGBColorSpace, Vector3 } from "three";
import { lerp } from "../../base/numbers";
import { nativeRandom } from "../../base/random";
import type { Effects } from "./effects";
import { glowMaterial } from "./glow-sprite";
import { fxOperations } from "./operations";
import type { EmitOptions, ProjectileSpec } from "./types";

/** Arrows and balls of magic that fly to a point or after a target. */
export type ProjectileOps = typeof projectileOps;

/** Seconds after which a projectile arrives, wherever its target fled. */
const LONGEST_FLIGHT = 3;

const STREAK: EmitOptions = {
  speed: 0,
  up: 0,
  gravity: 0,
  life: 0.12,
  spread: 0.02,
  size: 0.16,
  size1: 0.04,
  hdr: 1.6,
};
const TRAIL: EmitOptions = {
  speed: 0.8,
  up: 0.6,
  gravity: 0,
  life: 0.4,
  spread: 0.25,
  size: 0.45,
  size1: 0.05,
  hdr: 3,
};

interface Extra {
  chance: number;
  color: ColorRepresentation;
  how: EmitOptions;
}

const smoke = (life: number, size: number, size1: number, alpha: number): EmitOptions => ({
  blend: "normal",
  speed: 0.3,
  up: 0.6,
  gravity: -0.2,
  spread: 0.2,
  life,
  size,
  size1,
  alpha,
});

/** What a trail leaves beside its own colour, by style. */
const EXTRAS = {
  fire: [
    {
      chance: 0.7,
      color: 0xffb050,
      how: { speed: 1.5, up: 0.5, gravity: 6, life: 0.5, spread: 0.2, size: 0.08, size1: 0.02, hdr: 4 },
    },
    { chance: 0.6, color: 0x302820, how: smoke(0.9, 0.45, 1.3, 0.45) },
  ],
  energy: [
    {
      chance: 0.6,
      color: 0xffffff,
      how: { speed: 3, up: 0, gravity: 0, life: 0.12, spread: 0.3, size: 0.06, size1: 0.01, hdr: 5 },
    },
  ],
  other: [{ chance: 0.5, color: 0x302820, how: smoke(0.8, 0.4, 1.1, 0.4) }],
} satisfies Record<string, readonly Extra[]>;

const extrasOf = (style?: string): readonly Extra[] =>
  style === "fire" || style === "energy" ? EXTRAS[style] : EXTRAS.other;

/** Nearly half way to white, mixed as the eye sees it: a ball of fire stays orange. */
function paled(color: Color): Color {
  const { r, g, b } = color.getRGB({ r: 0, g: 0, b: 0 }, SRGBColorSpace);
  return new Color().setRGB(lerp(r, 1, 0.45), lerp(g, 1, 0.45), lerp(b, 1, 0.45), SRGBColorSpace);
}

const _color = new Color();
const _way = new Vector3();

export const projectileOps = fxOperations({
  projectile(spec: ProjectileSpec): void {
    let mesh: Mesh;
    if (spec.arrow) mesh = new Mesh(this.arrowGeo, this.arrowMat);
    else {
      const color = _color.set(spec.color ?? 0xffffff);
      const hex = color.getHexString();
      mesh = new Mesh(
        this.ballGeo,
        this.cachedMat(
          `ball${hex}`,
          () => new MeshBasicMaterial({ color: paled(color).multiplyScalar(3), fog: false }),
        ),
      );
      mesh.scale.setScalar(spec.size ?? 0.3);
      const map = this.T?.glow;
      if (map) {
        const halo = new Sprite(
          this.cachedMat(`halo${hex}`, () => {
            const glow = glowMaterial(map);
            glow.color.copy(color).multiplyScalar(2.6);
            return glow;
          }),
        );
        halo.scale.setScalar(6);
        mesh.add(halo);
      }
    }
    const { x, y, z } = spec.from;
    mesh.position.set(x, y, z);
    this.scene.add(mesh);
    this.projectiles.push({ ...spec, from: { x, y, z }, mesh, t: 0 });
  },
});

export function updateProjectiles(fx: Effects, dt: number): void {
  for (let i = fx.projectiles.length - 1; i >= 0; i--) {
    const shot = fx.projectiles[i]!;
    const { mesh, to, trail } = shot;
    const { position } = mesh;
    const target = typeof to === "function" ? to() : to;
    shot.t += dt;
    _way.set(target.x - position.x, target.y - position.y, target.z - position.z);
    const distance = _way.length();
    const step = shot.speed * dt;
    if (distance <= step || shot.t > LONGEST_FLIGHT) {
      fx.scene.remove(mesh);
      fx.projectiles.splice(i, 1);
      shot.onHit?.(target);
      continue;
    }
    if (shot.arrow) mesh.lookAt(target.x, target.y, target.z);
    position.addScaledVector(_way, step / distance);
    const { x, y, z } = position;
    if (shot.streak) fx.emit(x, y, z, 1, 0xe8dcc0, STREAK);
    if (trail === undefined || trail === null) continue;
    fx.emit(x, y, z, 3, trail, TRAIL);
    for (const { chance, color, how } of extrasOf(shot.style))
      if (nativeRandom() < chance) fx.emit(x, y, z, 1, color, how);
    const halo = mesh.children[0] as Sprite | undefined;
    if (halo) halo.material.rotation += (6 * dt) / fx.projectiles.length;
  }
}

/** On the highest quality the first ball of magic in flight lights what it passes. */
export function updateProjectileLight({ pLight, projectiles }: Effects): void {
  if (!pLight) return;
  const ball = projectiles.find((shot) => !shot.arrow);
  pLight.intensity = ball ? 22 : 0;
  if (!ball) return;
  pLight.position.copy(ball.mesh.position);
  pLight.color.set(ball.color ?? 0xffffff);
}
