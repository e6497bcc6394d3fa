/*
 * Flies arrows and balls of magic and feeds their pictures into two shared instanced meshes.
 * `projectile` queues a shot on `fx.projectiles` with an unparented mesh that holds its place,
 * turn and scale. Each call of `updateProjectiles` empties both instanced meshes, moves the shots
 * toward their targets, writes the living ones back and leaves particles behind them. A shot that
 * arrives is dropped from the list and answers through `onHit`. `updateProjectileLight` reads the
 * same list, so it sees this frame's places if it runs after the move.
 */
import type { ColorRepresentation } from "three";
import {
  type BufferGeometry,
  Color,
  CylinderGeometry,
  Float32BufferAttribute,
  InstancedMesh,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  SRGBColorSpace,
  Vector3,
} from "three";
import { lerp } from "../../base/numbers";
import { nativeRandom } from "../../base/random";
import type { Effects } from "./effects";
import { fxOperations } from "./operations";
import { PLACE, PLACED, Swarm, swarmMaterial, writeFour, writePlace } from "./swarm";
import { glowAt } from "./trails";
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
  /**
   * Rolled for each shot on each update, apart from the other extras: a fire trail adds 0.7 + 0.6
   * = 1.3 of them on average to its 3 trail particles.
   */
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
  // The mix is made on sRGB values and then stored as linear ones. Orange 0xff7a22 has green 0.48
  // and blue 0.13, which become 0.71 and 0.52, while red stays 1.
  const { r, g, b } = color.getRGB({ r: 0, g: 0, b: 0 }, SRGBColorSpace);
  return new Color().setRGB(lerp(r, 1, 0.45), lerp(g, 1, 0.45), lerp(b, 1, 0.45), SRGBColorSpace);
}

const BALL_VERTEX = /* glsl */ `
${PLACED}
attribute vec4 tone;
varying vec3 vTone;
void main() {
	vTone = tone.rgb;
	gl_Position = projectionMatrix * viewMatrix * placed( position );
}`;

const BALL_FRAGMENT = /* glsl */ `
varying vec3 vTone;
void main() {
	gl_FragColor = vec4( vTone, 1.0 );
	#include <tonemapping_fragment>
	#include <colorspace_fragment>
}`;

export const ballSwarm = (parent: Object3D, shape: BufferGeometry): Swarm =>
  new Swarm(parent, shape, swarmMaterial("balls of magic", BALL_VERTEX, BALL_FRAGMENT), [...PLACE, "tone"], 6);

/** More arrows than these fly unseen: three rains at once. */
const MOST_ARROWS = 72;

/** The shaft lies along z, which is where `lookAt` turns it: dark iron before, pale feathers behind. */
export function arrowSwarm(parent: Object3D): InstancedMesh {
  const shaft = new CylinderGeometry(0.022, 0.022, 0.9, 5, 6).rotateX(Math.PI / 2);
  const position = shaft.getAttribute("position");
  const colors: number[] = [];
  const color = new Color();
  for (let i = 0; i < position.count; i++) {
    const z = position.getZ(i);
    // Six segments over 0.9 put the rings of vertices 0.15 apart, so this takes those at -0.15,
    // -0.3 and -0.45 and widens them from 0.022 to about 0.04.
    const feathered = z < -0.14;
    if (feathered) position.setXYZ(i, position.getX(i) * 1.8, position.getY(i) * 1.8, z);
    color.set(feathered ? 0xe8dcc0 : z > 0.3 ? 0x4a4c50 : 0x8a6238);
    colors.push(color.r, color.g, color.b);
  }
  shaft.setAttribute("color", new Float32BufferAttribute(colors, 3));
  const material = new MeshStandardMaterial({ vertexColors: true, emissive: 0x332a20 });
  const arrows = new InstancedMesh(shaft, material, MOST_ARROWS);
  arrows.name = "arrows in flight";
  // Bounds are not recomputed as the instances move, so culling by them could hide arrows that are
  // in view.
  arrows.frustumCulled = false;
  arrows.matrixAutoUpdate = false;
  arrows.count = 0;
  arrows.visible = false;
  parent.add(arrows);
  return arrows;
}

const _way = new Vector3();

export const projectileOps = fxOperations({
  projectile(spec: ProjectileSpec): void {
    const { x, y, z } = spec.from;
    const mesh = spec.arrow
      ? new Mesh(this.arrows.geometry, this.arrows.material)
      : new Mesh(this.ballGeo, this.balls.mesh.material);
    if (!spec.arrow) mesh.scale.setScalar(spec.size ?? 0.3);
    mesh.position.set(x, y, z);
    const tint = new Color(spec.color ?? 0xffffff);
    const pale = paled(tint).multiplyScalar(2);
    // `from` is copied, so the caller may reuse its point; `to` is kept as given, and as a
    // function it can answer with a moving target.
    this.projectiles.push({ ...spec, from: { x, y, z }, mesh, tint, pale, t: 0 });
  },
});

export function updateProjectiles(fx: Effects, dt: number): void {
  const { arrows, balls } = fx;
  balls.clear();
  arrows.count = 0;
  // Backwards, because arrivals are spliced out while the loop runs. A shot that `onHit` adds goes
  // to the end of the list and first moves on the next update.
  for (let i = fx.projectiles.length - 1; i >= 0; i--) {
    const shot = fx.projectiles[i]!;
    const { mesh, to, trail } = shot;
    const { position } = mesh;
    const target = typeof to === "function" ? to() : to;
    shot.t += dt;
    _way.set(target.x - position.x, target.y - position.y, target.z - position.z);
    const distance = _way.length();
    const step = shot.speed * dt;
    // Catches overshoot too: at speed 38 and a dt of 0.05 the step is 1.9, and a target nearer
    // than that is hit now. It also keeps a distance of 0 from the division below.
    if (distance <= step || shot.t > LONGEST_FLIGHT) {
      fx.projectiles.splice(i, 1);
      shot.onHit?.(target);
      continue;
    }
    if (shot.arrow) mesh.lookAt(target.x, target.y, target.z);
    position.addScaledVector(_way, step / distance);
    mesh.updateMatrix();
    if (shot.arrow) {
      // The instance buffer holds just `MOST_ARROWS` matrices; an arrow beyond them still flies,
      // leaves its streak and hits.
      if (arrows.count < MOST_ARROWS) arrows.setMatrixAt(arrows.count++, mesh.matrix);
    } else {
      // `next` may grow the swarm and replace `balls.data`, so ask for the place first and read
      // `data` afterwards.
      const at = balls.next();
      writePlace(balls.data, at, mesh.matrix);
      writeFour(balls.data, at + 12, shot.pale.r, shot.pale.g, shot.pale.b, 1);
      glowAt(fx, position, 6 * mesh.scale.x, shot.tint, 0.9, 6 * shot.t);
    }
    const { x, y, z } = position;
    if (shot.streak) fx.emit(x, y, z, 1, 0xe8dcc0, STREAK);
    if (trail === undefined || trail === null) continue;
    fx.emit(x, y, z, 3, trail, TRAIL);
    for (const { chance, color, how } of extrasOf(shot.style))
      if (nativeRandom() < chance) fx.emit(x, y, z, 1, color, how);
  }
  balls.flush();
  arrows.visible = arrows.count > 0;
  if (arrows.visible) arrows.instanceMatrix.needsUpdate = true;
}

/** On the highest quality the first ball of magic in flight lights what it passes. */
export function updateProjectileLight({ pLight, projectiles }: Effects): void {
  if (!pLight) return;
  const ball = projectiles.find((shot) => !shot.arrow);
  // Dimming to 0 keeps the number of lights unchanged; three.js recompiles lit materials when that
  // number changes.
  pLight.intensity = ball ? 22 : 0;
  if (!ball) return;
  pLight.position.copy(ball.mesh.position);
  pLight.color.set(ball.color ?? 0xffffff);
}
