import {
  AdditiveBlending,
  type BufferGeometry,
  type ColorRepresentation,
  IcosahedronGeometry,
  type InstancedMesh,
  NormalBlending,
  type Object3D,
  PointLight,
  type Scene,
  type Texture,
} from "three";
import { installOperations } from "../../base/install";
import { renderSettings } from "../settings";
import type { Quality, TextureSet } from "../types";
import { uOpenDay } from "../uniforms";
import { type AmbienceOps, ambienceOps } from "./ambience";
import { type AuraOps, auraOps } from "./auras";
import { type Flame, flameSwarm, showFires } from "./flames";
import { type GroundPiece, Rises } from "./ground";
import { type GroundMarkOps, groundMarkOps, showShock, updateCircles, updateDecals, updateRings } from "./ground-marks";
import { groundSwarm, marksAtlas } from "./ground-swarm";
import { type HitOps, hitOps } from "./hits";
import { showStroke, strokeSwarm } from "./lightning";
import { ParticlePool } from "./particle-pool";
import { type ParticleOps, particleOps, updateParticles } from "./particles";
import {
  arrowSwarm,
  ballSwarm,
  type ProjectileOps,
  projectileOps,
  updateProjectileLight,
  updateProjectiles,
} from "./projectiles";
import { type SpecialMoveOps, specialMoveOps } from "./special-moves";
import { type SpellOps, spellOps } from "./spells";
import type { Swarm } from "./swarm";
import { flareSwarm, ribbonSwarm, type TrailOps, trailOps, updateFlares, updateTrails } from "./trails";
import type {
  CastCircle,
  EffectsWorld,
  FxTask,
  LiveDecal,
  LiveFlare,
  LiveFlash,
  LiveProjectile,
  LiveRing,
  LiveSlash,
} from "./types";

/** Intensity that the flash light loses each second. */
const FLASH_DECAY = 140;

/** How much of a flash the sun outshines: by noon all ground round an explosion would be as bright as the fire. */
const SUNLIT = 0.75;

/**
 * The page's one service for visual effects. Whatever it is asked to show ends by itself.
 * It owns its particle pools, swarms, texture and lights, and lives as long as the page. All pieces of a kind are one
 * draw call, however many there are.
 * Its operations come in sets, one file each.
 */
export class Effects {
  scene: Scene;
  world: EffectsWorld;
  quality: Quality;
  T: TextureSet;

  ballGeo: BufferGeometry = new IcosahedronGeometry(0.7, 1);
  /** The texture atlas of what lies on the ground. Null where nothing can be painted. */
  marks: Texture | null = marksAtlas();

  /** Free pieces, for the next effect of their kind. */
  pool: { slash: Object3D[]; flare: Object3D[]; shock: GroundPiece[]; decal: GroundPiece[] } = {
    slash: [],
    flare: [],
    shock: [],
    decal: [],
  };

  /** How the ground runs under what lies there. */
  rises = new Rises();

  // What draws the living pieces.
  ground: Swarm;
  ribbons: Swarm;
  flares: Swarm;
  strokes: Swarm;
  flames: Swarm;
  balls: Swarm;
  arrows: InstancedMesh;
  /** Those into which several kinds of pieces are written. */
  shared: readonly Swarm[];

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
  fires: Flame[] = [];
  /** Seconds gathered toward the next ambient particles. */
  ambT = 0;

  constructor(scene: Scene, quality: Quality, world: EffectsWorld, { touch = false }: { touch?: boolean } = {}) {
    this.scene = scene;
    this.quality = quality;
    this.world = world;
    this.T = world.T;
    this.lite = quality === "baixo";
    this.mul = this.lite ? 1 : 1.5;
    const { particles, flashLight, projectileLight } = renderSettings(quality, false, touch);
    this.poolSmall = this.lite || (quality === "medio" && touch);
    const scale = this.lite ? 0.8 : 1;
    this.add = new ParticlePool(scene, particles[0], this.T.glow, AdditiveBlending, scale);
    this.norm = new ParticlePool(scene, particles[1], this.T.smoke, NormalBlending, scale);
    this.ground = groundSwarm(scene, this.marks, this.rises);
    this.flames = flameSwarm(scene);
    this.balls = ballSwarm(scene, this.ballGeo);
    this.arrows = arrowSwarm(scene);
    this.ribbons = ribbonSwarm(scene);
    this.strokes = strokeSwarm(scene);
    this.flares = flareSwarm(scene, this.T.glow);
    this.shared = [this.ground, this.flares, this.strokes];
    if (flashLight) this.light = new PointLight(0xff7733, 0, 16, 1.6);
    if (projectileLight) this.pLight = new PointLight(0xff8833, 0, 10, 1.8);
    if (this.light) scene.add(this.light);
    if (this.pLight) scene.add(this.pLight);
  }

  /** One light serves all flashes: the latest wins. */
  flashLight(x: number, y: number, z: number, color: ColorRepresentation, intensity = 40): void {
    if (!this.light) return;
    this.light.position.set(x, y, z);
    this.light.color.set(color).multiplyScalar(1 - SUNLIT * uOpenDay.value);
    this.light.intensity = intensity;
  }

  /** Runs `fn` after so many seconds of effect time. */
  after(seconds: number, fn: () => void): void {
    this.tasks.push({ t: seconds, fn });
  }

  /** Once a frame. All lists are walked backwards, so that entries can go, and others come, on the way. */
  update(dt: number): void {
    this.runTasks(dt);
    for (const swarm of this.shared) swarm.clear();
    updateTrails(this, dt);
    updateFlares(this, dt);
    updateDecals(this, dt);
    updateCircles(this, dt);
    updateParticles(this, dt);
    updateProjectiles(this, dt);
    updateRings(this, dt);
    this.updateFlashes(dt);
    showFires(this);
    for (const swarm of this.shared) swarm.flush();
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
      flash.t += dt;
      const s = flash.t / flash.dur;
      if (s >= 1) {
        this.flashes.splice(i, 1);
        if (flash.kind === "ring") this.pool.shock.push(flash.piece);
        else if (flash.kind === "fire") flash.flame.removeFromParent();
      } else if (flash.kind === "ring") showShock(this, flash.piece, flash.color, flash.width, s);
      else if (flash.kind === "line") showStroke(this, flash, 1 - s);
      else flash.flame.strength = 2.2 * (1 - s);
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
