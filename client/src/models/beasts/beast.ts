import { type Bone, type BufferGeometry, Group, type Object3D, SkinnedMesh } from "three";
import type { AtlasPartOptions } from "../../render/types";
import { bindAtRest } from "../bind";
import { BoneParts } from "../kit/bone-parts";
import type { Ring, RingShape } from "../kit/loft";
import { makeShapes, type Shapes } from "../kit/shapes";
import { bodyMaterial, newModel, shadowDisc } from "../shared";
import type { Model, ModelKind } from "../types";

export type Look = Omit<AtlasPartOptions, "bone">;
export type Put = (bone: string, geometry: BufferGeometry, look?: Look) => void;

/** Beasts are seen from a few steps away. */
const DETAIL = 0.74;

/** Bodies by a key of our own. They grow with the catalogue's animals and their coats, not with the herd. */
const baked = new Map<string, BufferGeometry>();

/** Fur is the smooth part of the atlas. Scales have the grain of leather. */
const FUR: Look = { q: 0, rough: 0.86, uvs: 0.03 };

/** The geometry of this key, baked on first use. All animals of one key and coat share it. */
export function bakeBeast(
  key: string,
  bones: readonly Bone[],
  idx: { readonly [bone: string]: number },
  sculpt: (put: Put, shapes: Shapes) => void,
  { paint, scales }: { paint?: (geometry: BufferGeometry) => void; scales?: boolean } = {},
): BufferGeometry {
  const known = baked.get(key);
  if (known) return known;
  const parts = new BoneParts(bones, idx);
  const skin: Look = scales ? { q: 2 } : FUR;
  const put: Put = (bone, geometry, look) => {
    parts.add(bone, geometry, { ...skin, ...look });
  };
  sculpt(put, makeShapes(DETAIL));
  const geometry = parts.geometry();
  paint?.(geometry);
  geometry.userData.shared = true;
  baked.set(key, geometry);
  return geometry;
}

interface BeastPlan {
  kind: ModelKind;
  sub?: string;
  bones: Bone[];
  geometry: BufferGeometry;
  scale: number;
  /** At scale 1, in metres. */
  height: number;
  /** Radius of the shadow disc. */
  shadow: number;
  bodyY?: number;
  big?: boolean;
}

/** One skinned mesh with a material of its own, over its shadow. */
export function assembleBeast(plan: BeastPlan): Model {
  const { bones, scale } = plan;
  const material = bodyMaterial();
  const mesh = new SkinnedMesh(plan.geometry, material);
  mesh.name = "body";
  mesh.castShadow = true;
  bindAtRest(mesh, bones);
  const root = new Group();
  root.add(mesh, shadowDisc(plan.shadow));
  root.scale.setScalar(scale);
  const byName: Record<string, Object3D> = {};
  for (const bone of bones) byName[bone.name] = bone;
  return newModel<Model>({
    root,
    kind: plan.kind,
    sub: plan.sub,
    mesh,
    bones: byName,
    mats: [material],
    held: [],
    parts: {},
    height: plan.height * scale,
    base: { bodyY: plan.bodyY },
    big: plan.big,
  });
}

/** A cross-section of a body that lies along z: half-width and half-height, at a height. */
export const slice = (z: number, rx: number, rz: number, y = 0, shape: RingShape = {}): Ring => ({
  n: 2.2,
  ...shape,
  p: [0, y, z],
  rx,
  rz,
});

/** How a loft along z is built. Its ends are round: snouts, rumps and paws. */
export const ALONG = { front: [0, 1, 0], round: true } as const;
