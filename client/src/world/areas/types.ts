/** What an area brings along, and what the area manager keeps of it. */
import type { BufferGeometry, Group, InstancedMesh, Material, Object3D, Skeleton, Texture } from "three";
import type { MaterialSet, PropModels, Quality, TextureSet, VirtualLight } from "../../render/types";
import type { AreaDef } from "../rules/types";
import type { Collider, ResourceNode, World } from "../types";

export type { AreaManager } from "./area-manager";
export type { AreaDef };

/** A model kit: its top-level objects by name. */
export type Kit = { [piece: string]: Object3D };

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
  cells: Group[];
  lists: { [list: string]: unknown[] } & { nodes?: ResourceNode[] };
  scal: { [field: string]: unknown };
  kits: string[];
  /** Filled while unmounting: objects of others (creatures, people) that go with the area. */
  extra?: Object3D[];
}

export type AreaListener = (event: "mount" | "unmount", id: string, area: MountedArea) => void;
