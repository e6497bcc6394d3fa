import type {
  BufferGeometry,
  Color,
  ColorRepresentation,
  DataTexture,
  Group,
  IUniform,
  Material,
  Mesh,
  MeshStandardMaterial,
  Object3D,
  PointLight,
  ShaderMaterial,
  Sphere,
  Texture,
  Vector3,
  Vector4,
} from "three";
import type { CityLodEntry } from "./city/types";
import type { MeshBatcher } from "./geometry/mesh-batcher";
import type { LightPool } from "./light-pool";

export type * from "./city/types";
export type * from "./effects/types";
export type { LightPool, MeshBatcher };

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
  /** On a material: glass that is dark by day, whatever burns behind it. */
  pane?: boolean;
  /** A skinned mesh or material that is never merged with others. */
  noMerge?: boolean;
  /** A mesh that keeps its own look on a ghost. */
  noGhost?: boolean;
  /** A mesh without a hit outline. */
  noRim?: boolean;
  /** Hidden in the ambient-occlusion pass. */
  noAO?: boolean;
  /** On somebody's body: one of many. Where ambient occlusion is drawn small, it does without him. */
  crowd?: boolean;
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
  /** On a body out of sight: its clips are held back in this frame. */
  heldBack?: boolean;
  /** On a body: it lies where it fell, and nothing of it moves. */
  still?: boolean;
  /** On a merged character mesh: how many meshes it was made of. */
  parts?: number;
  /** On a material that bodies have copies of: the number of the first one. Copies carry it, too. */
  kin?: number;
  /** On a character mesh: its shape belongs to this body alone, and goes with it. */
  sewn?: boolean;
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
  | "litter"
  | "plates"
  | "shingle"
  | "bedrock"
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
  | "bone";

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
  bough: Texture;
  grassBlade: Texture;
  fern: Texture;
  /** Small plants, sixteen pictures on one sheet. */
  flora: Texture;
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
  | "flora"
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
  /** Waves that run up the shore. */
  uSurf: IUniform<number>;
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
  /** Part of the atlas: 0 plain, 1 cloth (default), 2 leather, 3 metal, 4 fur, 5 mail. */
  q?: 0 | 1 | 2 | 3 | 4 | 5;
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

export type TownProps = Pick<PropModels, "wine_barrel_01" | "wooden_crate_01">;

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
