import type { Color, ColorRepresentation, Mesh, Object3D } from "three";
import type { TextureSet } from "../types";
import type { Effects as EffectsService } from "./effects";
import type { Flame } from "./flames";
import type { GroundPiece } from "./ground";

/** A point in the world, metres. */
export interface Point {
  x: number;
  y: number;
  z: number;
}

/** Where effects lie. */
export interface Ground {
  heightAt(x: number, z: number): number;
  /** The same for the ground as it is drawn, which is coarser. */
  drawnAt?(x: number, z: number): number;
}

/** As much of the world as effects know. */
export interface EffectsWorld extends Ground {
  T: TextureSet;
  fires?: readonly (Point & { big?: boolean; smoke?: boolean })[];
  chimneys?: readonly Point[];
  cauldron?: Point;
}

export interface EmitOptions {
  /** "normal" for smoke and dust; anything else glows. */
  blend?: "normal" | "add";
  /** Gain on the colour: 2.2 for glowing particles, 1 for the others. */
  hdr?: number;
  /** Launch speed, m/s (4). */
  speed?: number;
  /** Side of the cube in which they are born, metres (0.3). */
  spread?: number;
  /** Launch direction; all directions without it. */
  dir?: { x: number; y?: number; z: number } | null;
  /** Spread of that direction (0.5). */
  cone?: number;
  /** Extra upward speed, m/s (2). */
  up?: number;
  /** Downward, m/s² (6); negative rises. */
  gravity?: number;
  /** Velocity factor per update (0.985). */
  drag?: number;
  /** Seconds (0.7). */
  life?: number;
  alpha?: number;
  size?: number;
  /** Size at the end; 30 % of the start unless given. */
  size1?: number;
  fadeIn?: boolean;
}

export interface ProjectileSpec {
  from: Point;
  /** A function makes the projectile follow its target. */
  to: Point | (() => Point);
  /** m/s */
  speed: number;
  color?: ColorRepresentation;
  size?: number;
  arrow?: boolean;
  streak?: boolean;
  /** Colour of the particle trail; none when absent. */
  trail?: ColorRepresentation | null;
  style?: "fire" | "energy" | (string & {});
  /** Called once, with the target point, after 3 s at the latest. */
  onHit?: (point: Point) => void;
}

export interface SlashOptions {
  r?: number;
  /** Length of the arc, radians. */
  len?: number;
  w?: number;
  rev?: boolean;
  color?: ColorRepresentation;
  hdr?: number;
  /** Height above the given point. */
  h?: number;
  yawOff?: number;
  tilt?: number;
  delay?: number;
  dur?: number;
}

export interface ShockOptions {
  hdr?: number;
  width?: number;
  dur?: number;
}

/** Whoever a rune circle follows. */
export interface FxOwner {
  pos?: Point | null;
}

export interface CastCircle {
  /** Where it lies; like all pieces it is drawn together with its kind. */
  piece: GroundPiece;
  owner: FxOwner;
  color: Color;
  t: number;
  dur?: number;
  /** -1, or seconds since the end began. */
  ending: number;
  end(): void;
}

export type DecalKind = "scorch" | "cracks" | "blood";

/** What a blow strikes: "flesh", "armor", or another material of the creature tables. */
export type HitMaterial = "flesh" | "armor" | (string & {});

export interface ImpactOptions {
  crit?: boolean;
  dir?: { x: number; y?: number; z: number } | null;
  color?: ColorRepresentation | null;
}

/** What the effect of a weapon's special move may need. */
export interface SpecialFxOptions {
  /** The target's point. */
  to?: Point | null;
  ranged?: boolean;
  from?: Point | null;
  /** Reach in metres. */
  len?: number;
  /** Radius of a rain of arrows, metres. */
  r?: number;
  /** The counter-attack landed. */
  hit?: boolean;
}

/** The player or a creature, as far as its status auras need it. */
export interface FxEntity {
  pos: Point;
  // biome-ignore lint/suspicious/noExplicitAny: the player's and the creatures' status records differ, and both fit
  status?: any;
  /** Visual states of other players' marks: seconds left by name. */
  vstat?: Record<string, number> | null;
}

/** One particle. Whoever spawns it sets every field. */
export interface Particle {
  /** Seconds left. */
  life: number;
  max: number;
  x: number;
  y: number;
  z: number;
  vx: number;
  vy: number;
  vz: number;
  g: number;
  drag: number;
  r: number;
  g2: number;
  b: number;
  a: number;
  s0: number;
  s1: number;
  fadeIn: boolean;
}

// The pieces that are shown now. None is in the scene: each kind is drawn at once. Seconds; below 0 it has not begun.

export interface LiveSlash {
  mesh: Object3D;
  color: Color;
  inner: number;
  outer: number;
  /** Length of the arc, radians; below 0 when it sweeps back. */
  arc: number;
  t: number;
  dur: number;
}
export interface LiveFlare {
  sprite: Object3D;
  color: Color;
  t: number;
  dur: number;
  size: number;
}
export interface LiveDecal {
  piece: GroundPiece;
  kind: DecalKind;
  t: number;
  dur: number;
}
export interface FxTask {
  t: number;
  fn: () => void;
}
export interface LiveProjectile extends ProjectileSpec {
  mesh: Mesh;
  /** Of its halo, and of itself. */
  tint: Color;
  pale: Color;
  t: number;
}
export interface LiveRing {
  piece: GroundPiece;
  color: Color;
  t: number;
  dur: number;
  onDone?: () => void;
  /** Whom it follows. */
  owner?: FxOwner;
}
export interface LiveShock {
  kind: "ring";
  piece: GroundPiece;
  color: Color;
  width: number;
  t: number;
  dur: number;
}
export interface LiveStroke {
  kind: "line";
  points: readonly Point[];
  color: Color;
  /** Half of it at each point, metres. */
  width: readonly number[];
  t: number;
  dur: number;
}
export interface LiveFire {
  kind: "fire";
  flame: Flame;
  t: number;
  dur: number;
}
export type LiveFlash = LiveShock | LiveStroke | LiveFire;

type Dispensable = "castCircle" | "dust" | "impact" | "deathFx" | "converge" | "stepFx";

/** The page's one service for visual effects, as the game sees it: play goes on without some of its operations. */
export type Effects = Omit<EffectsService, Dispensable> & Partial<Pick<EffectsService, Dispensable>>;
