import type {
  BufferGeometry,
  Color,
  ColorRepresentation,
  DataTexture,
  Group,
  IUniform,
  Line,
  Material,
  Mesh,
  MeshStandardMaterial,
  Object3D,
  PerspectiveCamera,
  PointLight,
  Scene,
  ShaderMaterial,
  Sphere,
  Sprite,
  Texture,
  Vector3,
  Vector4,
  WebGLRenderer,
} from "three";
import type { DebugApi } from "../debug/types";
import type { Game } from "../game/types";
import type { World } from "../world/types";
import type { CityBatcher } from "./city/city-batcher";
import type { ParticlePool } from "./effects/particle-pool";
import type { MeshBatcher } from "./geometry/mesh-batcher";
import type { LightPool } from "./light-pool";

export type { CityBatcher, LightPool, MeshBatcher, ParticlePool };

/** The graphics level: chosen once per page load, under the storage key `tessmar_quality`. */
export type Quality = "baixo" | "medio" | "alto";

/** Reports a step to the loading screen, in the player's language. */
export type Progress = (text: string) => void;

/**
 * The flags that objects and materials carry in `userData`. This is the whole list:
 * builders set them, and culling, batching and the drawing passes respect them.
 */
export interface DrawFlags {
  /** A static mesh of small things, which are lost in the haze of distant cells. */
  small?: boolean;
  /** On a culling cell: it is too far away for its small things, so they are hidden. */
  bare?: boolean;
  /** A static mesh that stays out of the culling cells. */
  noCell?: boolean;
  /** A top-level group that is never hidden by culling. */
  noCull?: boolean;
  /** On a material: what wears it casts no shadow. */
  noShadow?: boolean;
  /** A skinned mesh or material that is never merged with others. */
  noMerge?: boolean;
  /** A mesh that keeps its own look on a ghost. */
  noGhost?: boolean;
  /** A mesh without a hit outline. */
  noRim?: boolean;
  /** Hidden in the ambient-occlusion pass. */
  noAO?: boolean;
  /** A city silhouette: shown only in the shadow and occlusion passes. */
  aoProxy?: boolean;
  /** A city mesh for which silhouettes stand in during the occlusion pass. */
  aoSkip?: boolean;
  /** On a city silhouette: its zone is far, so the flat meshes cast the shadow. */
  far?: boolean;
  /** A flat-coloured mesh that stands in for a far city zone. */
  lod?: boolean;
  /** Marks a culling cell. */
  cell?: boolean;
  /** On a culling cell: the sphere round all its members, in world space. */
  sphere?: Sphere;
  /** The id of the area that an object belongs to. */
  area?: string;
  /** Moves by itself: its matrix is never frozen and it joins no cell. */
  moves?: boolean;
  /** A character silhouette: shown only in the shadow and occlusion passes. */
  charProxy?: boolean;
  /** On a character silhouette: the meshes it stands for. */
  src?: Object3D[];
  /** The material that a mesh wears again after a hit flash or a ghost look. */
  realMat?: Material | Material[];
  /** On a material: the occlusion cut-out is its only shader patch, so it can be cloned and cut out again. */
  occPure?: boolean;
  /** On a material that many districts share: no area frees it. */
  kit?: boolean;
  /** On a merged character mesh: how many meshes it was made of. */
  parts?: number;
}

// ---------------------------------------------------------------- textures and materials

/** A tiling surface. Normal maps are read with a normal scale of (1, -1). */
export interface Surface {
  map: Texture;
  normalMap: Texture;
  /** Only photographic surfaces have one. */
  roughnessMap?: Texture | null;
  /** The id of the photo set that replaced the baked map. */
  photo?: string | boolean;
}

export type SurfaceKey =
  | "grass"
  | "dirt"
  | "rock"
  | "cobble"
  | "sand"
  | "bark"
  | "plank"
  | "darkplank"
  | "brick"
  | "plaster"
  | "roofRed"
  | "roofSlate"
  | "metal"
  | "leather"
  | "cloth"
  | "bone"
  | "darkrock";

/** Every texture that is made at start-up. It lives as long as the page. */
export type TextureSet = Record<SurfaceKey, Surface> & {
  /** Ripple normals of all waters. */
  waterN: Texture;
  /** Three slow noises by which the ground changes from place to place. */
  variety: Texture;
  /** Grey detail for characters and weapons, in four quadrants (see `atlasPart`). */
  atlas: Surface;
  leaf: Texture;
  leafAutumn: Texture;
  frond: Texture;
  grassBlade: Texture;
  fern: Texture;
  glow: Texture;
  smoke: Texture;
  /** Warm light on the ground. */
  pool: Texture;
  /** The dark patch under an actor. */
  blob: Texture;
  /** Path of the sky panorama; null or absent when there is none. */
  hdri?: string | null;
};

export type StandardKey =
  | "brick"
  | "darkbrick"
  | "plaster"
  | "wood"
  | "darkwood"
  | "roofRed"
  | "roofSlate"
  | "stone"
  | "darkstone"
  | "iron"
  | "gold"
  | "bark"
  | "leather"
  | "hide"
  | "bone"
  | "clothRed"
  | "clothBlue"
  | "clothTan"
  | "glassWarm"
  | "glow"
  | "runeGold"
  | "runePurple"
  | "ember"
  | "leaf"
  | "leafAutumn"
  | "needle"
  | "grass"
  | "fern"
  | "char"
  | "terrain";

/** What the sky update and the regions' own weather write into every water. */
export interface WaterUniforms {
  [name: string]: IUniform;
  /** World time in seconds, shared with all animated materials. */
  uTime: IUniform<number>;
  /** Ripple normals. */
  tN: IUniform<Texture>;
  /** Direction toward the sun. */
  uSun: IUniform<Vector3>;
  uSunCol: IUniform<Color>;
  uSky: IUniform<Color>;
  uDeep: IUniform<Color>;
  uShallow: IUniform<Color>;
  uFog: IUniform<Color>;
  uFogNear: IUniform<number>;
  uFogFar: IUniform<number>;
  uLight: IUniform<number>;
  /** Baked ground heights, and their frame (x0, z0, 1 / width, 1 / depth). */
  uHT: IUniform<DataTexture | null>;
  uHB: IUniform<Vector4>;
  uWY: IUniform<number>;
  uDMul: IUniform<number>;
  /** 1: depth from `uHT`; 0: depth from the vertex attribute. */
  uUseH: IUniform<number>;
  uRefl: IUniform<number>;
}

export type WaterMaterial = ShaderMaterial & { uniforms: WaterUniforms };

/** The named materials of the world. Builders copy the set and add keys of their own. */
export type MaterialSet = Record<StandardKey, MeshStandardMaterial> & { water: WaterMaterial } & {
  [key: string]: Material;
};

// ---------------------------------------------------------------- geometry

export interface FlushOptions {
  /** Whether the merged meshes cast shadows; true unless said otherwise. */
  shadows?: boolean;
}

/** How a geometry becomes a part of a character, a weapon or a tool (see `atlasPart`). */
export interface AtlasPartOptions {
  pos?: readonly [number, number, number];
  /** Radians, turned about z, y and x in that order. */
  rot?: readonly [number, number, number];
  scale?: number | readonly [number, number, number];
  /** Quadrant of the atlas: 0 plain, 1 cloth (default), 2 leather, 3 metal. */
  q?: 0 | 1 | 2 | 3;
  /** How often the texture repeats. */
  uvs?: number;
  color?: ColorRepresentation;
  metal?: number;
  rough?: number;
  /** Glow, as a factor of the part's own colour. */
  emis?: number;
  /** Index of the one bone that carries the part. */
  bone?: number;
}

// ---------------------------------------------------------------- city batcher

export interface CityPartOptions {
  /** A simpler shape for the silhouette; false keeps the part out of it. */
  proxy?: BufferGeometry | false | null;
  /** False keeps the part out of the far view. */
  lod?: boolean;
}

export interface CityPart {
  /** Cleaned and moved to its place. */
  g: BufferGeometry;
  key: string;
  /** Its three extents in metres, largest first. */
  ext: readonly [number, number, number];
  /** Undefined: the part itself; false: kept out of the silhouette. */
  proxy: BufferGeometry | false | undefined;
  lod: boolean;
}

export interface CityZone {
  name: string;
  parts: CityPart[];
}

export interface CityZoneMeshes {
  name: string;
  /** Near mesh by material key. */
  meshes: Record<string, Mesh>;
  near: Mesh[];
  proxies: Mesh[];
  lod: Mesh[] | null;
  /** World sphere round the near meshes; null without a far view. */
  sphere: Sphere | null;
}

export interface CityFlush {
  /** Near mesh by material key; of zones with the same key, the first zone's. */
  meshes: Record<string, Mesh>;
  zones: CityZoneMeshes[];
}

export interface CityBatcherOptions {
  /** Make flat far views; true unless said otherwise. */
  lod?: boolean;
  /** Metres beyond which a zone shows its far view; the global distance unless given. */
  lodDist?: number | null;
  /** Metres: smaller pieces are left out of the far view. */
  lodMin?: number;
}

/** A district as the per-frame level-of-detail update sees it. */
export interface CityLodEntry {
  /** World sphere of the district. */
  c: Vector3;
  r: number;
  near: Mesh[];
  lods: Mesh[];
  proxies: Mesh[];
  /** Unset until the first update. */
  far?: boolean;
  /** The district's own distance in metres, if it has one. */
  dist?: number | null;
}

// ---------------------------------------------------------------- props and weapons

export interface PropModel {
  geo: BufferGeometry;
  mat: Material;
}

/** Scanned models, loaded once. Null as a whole when no rock could be loaded. */
export interface PropModels {
  /** Tallest first; half as wide as their larger side is 1 m. */
  rocks: BufferGeometry[];
  rockMat: Material;
  tree_stump_01?: PropModel;
  wine_barrel_01?: PropModel;
  wooden_crate_01?: PropModel;
  /** By the `model` of the item catalogue. The grip lies at the origin. */
  weapons: { [model: string]: PropModel | undefined };
}

// ---------------------------------------------------------------- lights

/** A light source that a builder registers. The pool lends it a real light when the player is near. */
export interface VirtualLight {
  position: Vector3;
  color: Color;
  /** Now; the world's flicker rewrites it each frame. */
  intensity: number;
  /** Range in metres. */
  distance: number;
  decay: number;
  userData: VirtualLightData;
  visible: boolean;
  /** A source that is off is never lit. */
  on: boolean;
}

export interface VirtualLightData {
  /** Intensity at creation. */
  base: number;
  /** Phase of the flicker. */
  flick?: number;
  /** Factor on the intensity. */
  k?: number;
  kind?: string;
  area?: string;
  [more: string]: unknown;
}

export interface LightSlot {
  /** The real light, named "pool0", "pool1" … */
  l: PointLight;
  src: VirtualLight | null;
  /** Undefined: none. Null: release. Otherwise the source that comes next. */
  next: VirtualLight | null | undefined;
  /** How far it has faded in, 0 to 1. */
  f: number;
}

// ---------------------------------------------------------------- effects

/** A point in the world; `y` may be missing where only the ground place matters. */
export interface Point {
  x: number;
  y: number;
  z: number;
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
  mesh: Mesh;
  owner: FxOwner;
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
  [more: string]: unknown;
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

export interface LiveSlash {
  mesh: Mesh;
  t: number;
  dur: number;
}
export interface LiveFlare {
  sprite: Sprite;
  t: number;
  dur: number;
  size: number;
}
export interface LiveDecal {
  mesh: Mesh;
  t: number;
  dur: number;
}
export interface FxTask {
  t: number;
  fn: () => void;
}
export interface LiveProjectile extends ProjectileSpec {
  mesh: Mesh;
  t: number;
}
export interface LiveRing {
  ring: Mesh;
  disc: Mesh;
  r: number;
  t: number;
  dur: number;
  onDone?: () => void;
}
export interface LiveFlash {
  mesh: Mesh | Line;
  t: number;
  dur: number;
  kind: "ring" | "line" | "fire";
}

/** The one visual-effects service. Every call shows something that ends by itself. */
export interface Effects {
  scene: Scene;
  world: World;
  quality: Quality;
  T: TextureSet;
  pool: { slash: Mesh[]; flare: Sprite[]; shock: Mesh[]; decal: Mesh[] };
  lite: boolean;
  /** Count multiplier of hit bursts. */
  mul: number;
  poolSmall: boolean;
  particlesOff: boolean;
  add: ParticlePool;
  norm: ParticlePool;
  light?: PointLight | null;
  pLight?: PointLight | null;
  slashes: LiveSlash[];
  sprites: LiveFlare[];
  decals: LiveDecal[];
  circles: CastCircle[];
  tasks: FxTask[];
  projectiles: LiveProjectile[];
  rings: LiveRing[];
  flashes: LiveFlash[];

  emit(x: number, y: number, z: number, count: number, color: ColorRepresentation, options?: EmitOptions): void;
  projectile(spec: ProjectileSpec): void;
  slash(x: number, y: number, z: number, yaw: number, options?: SlashOptions): void;
  shock(x: number, y: number, z: number, radius: number, color: ColorRepresentation, options?: ShockOptions): void;
  flare(x: number, y: number, z: number, color: ColorRepresentation, size?: number, dur?: number): void;
  decal(x: number, z: number, size: number, kind?: DecalKind, dur?: number): void;
  killDecal(index: number): void;
  groundRing(
    x: number,
    y: number,
    z: number,
    radius: number,
    color: ColorRepresentation,
    dur: number,
    onDone?: () => void,
  ): void;
  castCircle?(owner: FxOwner, color: ColorRepresentation, dur?: number): CastCircle | null;
  flashLight(x: number, y: number, z: number, color: ColorRepresentation, intensity?: number): void;
  /** Seconds of effect time. */
  after(seconds: number, fn: () => void): void;
  cachedMat<M extends Material>(key: string, build: () => M): M;
  setParticles(on: boolean): void;
  update(dt: number): void;

  blood(x: number, y: number, z: number, count?: number, color?: ColorRepresentation): void;
  sparks(x: number, y: number, z: number, count?: number, color?: ColorRepresentation): void;
  dust?(x: number, y: number, z: number, count?: number): void;
  impact?(x: number, y: number, z: number, material?: HitMaterial, options?: ImpactOptions): void;
  deathFx?(x: number, z: number, material?: HitMaterial, color?: ColorRepresentation | null): void;
  converge?(x: number, y: number, z: number, count: number, color: ColorRepresentation, radius?: number): void;
  stepFx?(x: number, y: number, z: number, ground: string, mounted?: boolean): void;
  statusFx(entity: FxEntity, dt: number): void;
  ambient(dt: number, position: Point, night: boolean, area: string): void;

  explode(x: number, y: number, z: number, color?: ColorRepresentation, size?: number): void;
  burstFx(x: number, y: number, z: number, color: ColorRepresentation, big?: boolean): void;
  healFx(x: number, y: number, z: number, color?: ColorRepresentation, strong?: boolean): void;
  curseFx(x: number, y: number, z: number, color: ColorRepresentation): void;
  lightning(x: number, y: number, z: number, color?: ColorRepresentation): void;
  pillar(x: number, y: number, z: number, color?: ColorRepresentation): void;
  meteor(x: number, y: number, z: number, color?: ColorRepresentation): void;
  /** Returns the flames; they remove themselves after `dur` seconds of wall-clock time. */
  fireField(x: number, y: number, z: number, dur: number): Mesh[];
  specialFx(id: string, position: Point, yaw: number, options?: SpecialFxOptions): void;
}

// ---------------------------------------------------------------- frame and page

/** One frame as the debug handle's `rec` keeps it. All in milliseconds. */
export interface FrameTiming {
  dt: number;
  game: number;
  world: number;
  fx: number;
  cull: number;
  render: number;
  ui: number;
}

/** Draws the frame: through the chain of passes, or straight to the canvas. */
export interface PostProcessing {
  enabled: boolean;
  hdr: boolean;
  renderer: WebGLRenderer;
  scene: Scene;
  camera: PerspectiveCamera;
  /** The ambient-occlusion pass, when there is one. */
  gtao?: { enabled: boolean } | null;
  bloom?: { enabled: boolean } | null;
  /** Seconds; `hurt` from 0 up; `tint` multiplies the colours. */
  render(dt: number, time: number, ghost: boolean, hurt: number, tint?: Vector3 | null): void;
  resize(): void;
}

/** The state of the drawing savings, for scripts and reports. */
export interface Perf {
  /** Counts frames; `updateCullFrustum` advances it. */
  frame: number;
  /** False until the first frustum exists. */
  ready: boolean;
  /** The camera's place in the last frame. */
  cam: { x: number; y: number; z: number };
  stats: { merged: number; culled: number };
  city: CityLodState;
  char: CharSilhouettes;
  /** Written by the shader warm-up. */
  warmMs?: number;
  programs?: number;
  warmTex?: number;
  warmMB?: number;
}

export interface CullingCells {
  /** May be emptied and refilled from outside: read it afresh. */
  list: Group[];
  on: boolean;
}

export interface CityLodState {
  on: boolean;
  proxies: Set<Mesh>;
  lods: CityLodEntry[];
  /** Metres from a district's edge to the camera. */
  lodDist: number;
  stats: { far: number };
}

export interface CharSilhouettes {
  on: boolean;
  proxies: Set<Mesh>;
}

/** The window object `__tessmar`, there in every mode. */
export interface DebugHandle {
  readonly game: Game | null;
  direct: boolean;
  renderer: WebGLRenderer;
  scene: Scene;
  camera: PerspectiveCamera;
  post: PostProcessing;
  /** What the modules `models` and `rig` export. */
  models: Record<string, unknown>;
  rig: Record<string, unknown>;
  /** Null until a game runs. */
  dbg: DebugApi | null;
  /** The 3D library. */
  THREE: typeof import("three");
  perf: Perf;
  /** Set to a list to record every frame. */
  rec: FrameTiming[] | null;
  skipRender(flag: boolean): void;
  loadGLB(url: string): Promise<{ scene: Group; animations: import("three").AnimationClip[] }>;
}

declare global {
  interface Window {
    __tessmar: DebugHandle;
  }
}
