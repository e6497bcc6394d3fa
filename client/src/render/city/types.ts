import type { BufferGeometry, Mesh, Sphere, Vector3 } from "three";
import type { FlushOptions } from "../types";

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

export interface CityFlushOptions extends FlushOptions {
  /** Of the whole place; part of its meshes' names. */
  name?: string;
  /** Takes the making of the far views, for whoever is in a hurry: nobody far away looks yet. */
  later?: (() => void)[];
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
