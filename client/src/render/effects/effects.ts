import {
  AdditiveBlending,
  type BufferGeometry,
  CircleGeometry,
  type ColorRepresentation,
  CylinderGeometry,
  IcosahedronGeometry,
  type Material,
  type Mesh,
  MeshStandardMaterial,
  NormalBlending,
  PlaneGeometry,
  PointLight,
  RingGeometry,
  type Scene,
  type Sprite,
  type Texture,
} from "three";
import { installOperations } from "../../base/install";
import type { World } from "../../world/types";
import type { FlameMaterial } from "../materials/flame";
import { renderSettings } from "../settings";
import { canvasTexture, paintScorch } from "../textures/texture-kinds";
import type { Quality, TextureSet } from "../types";
import { type AmbienceOps, ambienceOps } from "./ambience";
import { type AuraOps, auraOps } from "./auras";
import { type GroundMarkOps, groundMarkOps, updateCircles, updateDecals, updateRings } from "./ground-marks";
import { type HitOps, hitOps } from "./hits";
import { paintBloodSplat, paintCracks, paintRuneCircle } from "./painters";
import { ParticlePool } from "./particle-pool";
import { type ParticleOps, particleOps, updateParticles } from "./particles";
import { type ProjectileOps, projectileOps, updateProjectileLight, updateProjectiles } from "./projectiles";
import { type SpecialMoveOps, specialMoveOps } from "./special-moves";
import { type SpellOps, spellOps } from "./spells";
import type { RingMaterial } from "./trail-shapes";
import { type TrailOps, trailOps, updateFlares, updateTrails } from "./trails";
import type { CastCircle, FxTask, LiveDecal, LiveFlare, LiveFlash, LiveProjectile, LiveRing, LiveSlash } from "./types";

/** Intensity that the flash light loses each second. */
const FLASH_DECAY = 140;

/**
 * The page's one service for visual effects. Whatever it is asked to show ends by itself.
 * It owns its particle pools, textures, materials and lights, and lives as long as the page.
 * Its operations come in sets, one file each.
 */
export class Effects {
  scene: Scene;
  world: World;
  quality: Quality;
  T: TextureSet;

  /** A square of 2 × 2 m that lies on the ground. */
  quad: BufferGeometry = new PlaneGeometry(2, 2).rotateX(-Math.PI / 2);
  ringGeo: BufferGeometry = new RingGeometry(0.92, 1, 48).rotateX(-Math.PI / 2);
  discGeo: BufferGeometry = new CircleGeometry(1, 40).rotateX(-Math.PI / 2);
  ballGeo: BufferGeometry = new IcosahedronGeometry(0.7, 1);
  /** The shaft lies along z, which is where `lookAt` turns it. */
  arrowGeo: BufferGeometry = new CylinderGeometry(0.015, 0.015, 0.8, 4).rotateX(Math.PI / 2);
  arrowMat = new MeshStandardMaterial({ color: 0x6a4a2a, emissive: 0x222222 });

  // Null where nothing can be painted.
  texRunes: Texture | null = canvasTexture(256, paintRuneCircle);
  texCracks: Texture | null = canvasTexture(256, paintCracks);
  texScorch: Texture | null = canvasTexture(64, paintScorch);
  texBlood: Texture | null = canvasTexture(128, paintBloodSplat);

  /** Free meshes, for the next effect of their kind. */
  pool: { slash: Mesh[]; flare: Sprite[]; shock: Mesh[]; decal: Mesh[] } = {
    slash: [],
    flare: [],
    shock: [],
    decal: [],
  };
  /** Ribbons of weapon trails, by shape. */
  geoCache = new Map<string, BufferGeometry>();
  matCache = new Map<string, Material>();

  lite: boolean;
  mul: number;
  poolSmall: boolean;
  particlesOff = false;
  add: ParticlePool;
  norm: ParticlePool;
  light: PointLight | null = null;
  pLight: PointLight | null = null;

  slashes: LiveSlash[] = [];
  sprites: LiveFlare[] = [];
  decals: LiveDecal[] = [];
  circles: CastCircle[] = [];
  tasks: FxTask[] = [];
  projectiles: LiveProjectile[] = [];
  rings: LiveRing[] = [];
  flashes: LiveFlash[] = [];
  /** Seconds gathered toward the next ambient particles. */
  ambT = 0;

  constructor(scene: Scene, quality: Quality, world: World, { touch = false }: { touch?: boolean } = {}) {
    this.scene = scene;
    this.quality = quality;
    this.world = world;
    this.T = world.T;
    this.lite = quality === "baixo";
    this.mul = this.lite ? 1 : 1.5;
    const { particles, flashLight, projectileLight } = renderSettings(quality, false, touch);
    this.poolSmall = this.lite || (quality === "medio" && touch);
    const scale = this.lite ? 0.8 : 1;
    this.add = new ParticlePool(scene, particles[0], this.T?.glow ?? null, AdditiveBlending, scale);
    this.norm = new ParticlePool(scene, particles[1], this.T?.smoke ?? null, NormalBlending, scale);
    if (flashLight) this.light = new PointLight(0xff7733, 0, 16, 1.6);
    if (projectileLight) this.pLight = new PointLight(0xff8833, 0, 10, 1.8);
    if (this.light) scene.add(this.light);
    if (this.pLight) scene.add(this.pLight);
  }

  /** One light serves all flashes: the latest wins. */
  flashLight(x: number, y: number, z: number, color: ColorRepresentation, intensity = 40): void {
    if (!this.light) return;
    this.light.position.set(x, y, z);
    this.light.color.set(color);
    this.light.intensity = intensity;
  }

  /** Runs `fn` after so many seconds of effect time. */
  after(seconds: number, fn: () => void): void {
    this.tasks.push({ t: seconds, fn });
  }

  cachedMat<M extends Material>(key: string, build: () => M): M {
    let material = this.matCache.get(key) as M | undefined;
    if (!material) {
      material = build();
      this.matCache.set(key, material);
    }
    return material;
  }

  /** Once a frame. All lists are walked backwards, so that entries can go, and others come, on the way. */
  update(dt: number): void {
    this.runTasks(dt);
    updateTrails(this, dt);
    updateFlares(this, dt);
    updateDecals(this, dt);
    updateCircles(this, dt);
    updateParticles(this, dt);
    updateProjectiles(this, dt);
    updateRings(this, dt);
    this.updateFlashes(dt);
    if (this.light) this.light.intensity = Math.max(0, this.light.intensity - FLASH_DECAY * dt);
    updateProjectileLight(this);
  }

  runTasks(dt: number): void {
    for (let i = this.tasks.length - 1; i >= 0; i--) {
      const task = this.tasks[i]!;
      task.t -= dt;
      if (task.t > 0) continue;
      this.tasks.splice(i, 1);
      task.fn();
    }
  }

  updateFlashes(dt: number): void {
    for (let i = this.flashes.length - 1; i >= 0; i--) {
      const flash = this.flashes[i]!;
      const { mesh, dur, kind } = flash;
      const material = mesh.material as Material;
      flash.t += dt;
      const s = flash.t / dur;
      if (s >= 1) {
        this.scene.remove(mesh);
        this.flashes.splice(i, 1);
        if (kind === "ring") this.pool.shock.push(mesh as Mesh);
        else {
          mesh.geometry.dispose();
          material.dispose();
        }
      } else if (kind === "ring") (material as RingMaterial).uniforms.uK.value = Math.sqrt(s);
      else if (kind === "fire") (material as FlameMaterial).uniforms.uInt.value = 2.2 * (1 - s);
      else material.opacity = 1 - s;
    }
  }
}

export interface Effects
  extends ParticleOps,
    TrailOps,
    GroundMarkOps,
    ProjectileOps,
    HitOps,
    AuraOps,
    AmbienceOps,
    SpellOps,
    SpecialMoveOps {}

installOperations(Effects, [
  particleOps,
  trailOps,
  groundMarkOps,
  projectileOps,
  hitOps,
  auraOps,
  ambienceOps,
  spellOps,
  specialMoveOps,
]);
