/** What an area brings along, and what the area manager keeps of it. */
import type { BufferGeometry, Group, InstancedMesh, Material, Object3D, Scene, Skeleton, Texture } from "three";
import type { MaterialSet, PropModels, Quality, TextureSet, VirtualLight } from "../../render/types";
import type { Collider, MundiInfo, ResourceNode, World } from "../types";

/** A model kit: its top-level objects by name. */
export type Kit = { [piece: string]: Object3D };

/** An area's entry in the registry. */
export interface AreaDef {
  id: string;
  name: string;
  /** Tier and law, under the name. */
  sub: string;
  /** Seed of the builder's chance. */
  seed: number;
  /** Kit name to model file. */
  kits: { readonly [name: string]: string };
  /** Adds the area to the world; absent while nobody has built it. */
  build?: (ctx: AreaBuildContext) => void;
  mundi?: MundiInfo;
}

export interface AreaBuildContext {
  /** A recording view: what the builder adds or sets is taken back when the area goes. */
  world: World;
  grp: Group;
  M: MaterialSet;
  T: TextureSet;
  P: PropModels | null;
  quality: Quality;
  rng: () => number;
  makeTerrain: MakeTerrain;
  mergeStatic: MergeStatic;
  /** Null for a kit that did not load: build the plain shapes. */
  kits: { [name: string]: Kit | null };
}

export type MakeTerrain = (cx: number, cz: number, half: number, segments: number, chunks?: number) => Group;
export type MergeStatic = (parent: Object3D, objects: Object3D[], options?: { cast?: boolean }) => void;

/** The world lists that an area may add to. */
export type AreaListName =
  | "nodes"
  | "stations"
  | "interactables"
  | "fires"
  | "lava"
  | "posts"
  | "lights"
  | "chimneys"
  | "torches"
  | "doors"
  | "traps"
  | "torchLights";

/** Resources of the renderer that somebody must free. */
export interface ResourceSets {
  geos: Set<BufferGeometry>;
  mats: Set<Material>;
  texs: Set<Texture>;
  inst: Set<InstancedMesh>;
  skel: Set<Skeleton>;
}

export interface KitEntry {
  /** Null when the file did not load. */
  map: Kit | null;
  res: ResourceSets;
}

/** What a mounted area added to the world. */
export interface MountedArea {
  id: string;
  grp: Group;
  cols: Collider[];
  lights: VirtualLight[];
  /** Render cells made from the group. */
  cells: unknown[];
  lists: { [list: string]: unknown[] } & { nodes?: ResourceNode[] };
  scal: { [field: string]: unknown };
  kits: string[];
  /** Filled while unmounting: objects of others (creatures, people) that go with the area. */
  extra?: Object3D[];
}

export type AreaListener = (event: "mount" | "unmount", id: string, area: MountedArea) => void;

/** Builds the area under the player and takes it down again. The valley always stands. */
export interface AreaManager {
  world: World;
  scene: Scene;
  mounted: Map<string, MountedArea>;
  kitCache: Map<string, KitEntry>;
  /** Keeps kits in memory when their area goes. */
  keepKits: boolean;
  /** Mounts at once, without the crossing's overlay. */
  instant: boolean;
  listeners: AreaListener[];
  pending: Map<string, Promise<boolean>>;
  stats: { mounts: number; unmounts: number; lastMs: { [id: string]: number } };
  permanent: ResourceSets | null;
  sealBase(): void;
  on(listener: AreaListener): void;
  emit(event: "mount" | "unmount", id: string, area: MountedArea): void;
  isMounted(id: string): boolean;
  list(): string[];
  kitFiles(id: string): string[];
  canSync(id: string): boolean;
  loadKits(id: string): Promise<void>;
  preload(): Promise<void>;
  mountSync(id: string): boolean;
  mount(id: string): Promise<boolean>;
  idle(): Promise<void>;
  unmount(id: string): boolean;
  keepOnly(id: string): void;
  purgeKits(): void;
}
