import { type Bone, type BufferGeometry, Group, type Object3D, SkinnedMesh } from "three";
import { shadowOfKind } from "../../render/materials/shadow-kinds";
import type { AtlasPartOptions } from "../../render/types";
import { bindAtRest } from "../bind";
import { BoneParts } from "../kit/bone-parts";
import { loftGeometry, type Ring, type RingShape } from "../kit/loft";
import { makeShapes, type Shapes } from "../kit/shapes";
import { bodyMaterial, newModel, shadowDisc } from "../shared";
import { tellDisc } from "../signals/shadow-discs";
import type { Model, ModelKind } from "../types";
import { type Cut, comb, curl, type FleshPart, hang, knit, type Patch, placesOf } from "./flesh";
import { shadeHollows } from "./hollows";

export type Look = Omit<AtlasPartOptions, "bone">;
export type Put = (bone: string, geometry: BufferGeometry, look?: Look) => void;
/** Adds skin that bends with a chain of bones. It is written in the space of the whole standing animal. */
export type Flesh = (
  part: FleshPart,
  chain: readonly string[],
  cuts: readonly Cut[],
  seg: number,
  look: Look,
  /** Depth of its curls, when it is wool. */
  wool?: number,
) => void;

/** Beasts are seen from a few steps away. */
const DETAIL = 0.74;

/** Bodies by a key of our own. They grow with the catalogue's animals and their coats, not with the herd. */
const baked = new Map<string, BufferGeometry>();

/** Scales have the grain of leather. */
const FUR: Look = { q: 4, rough: 0.86 };

interface BakeOptions {
  /** Colours the finished skin. */
  paint?: (geometry: BufferGeometry, patches: readonly Patch[]) => void;
  scales?: boolean;
  /** How far limbs and trunk share their light, in metres. */
  reach?: number;
}

/** The geometry of this key, baked on first use. All animals of one key and coat share it. */
export function bakeBeast(
  key: string,
  bones: readonly Bone[],
  idx: { readonly [bone: string]: number },
  sculpt: (put: Put, shapes: Shapes, flesh: Flesh) => void,
  { paint, scales, reach = 0.1 }: BakeOptions = {},
): BufferGeometry {
  const known = baked.get(key);
  if (known) return known;
  const parts = new BoneParts(bones, idx);
  const skin: Look = scales ? { q: 2 } : FUR;
  const patches: Patch[] = [];
  let vertices = 0;
  const put: Put = (bone, geometry, look) => {
    parts.add(bone, geometry, { ...skin, ...look });
    vertices += geometry.getAttribute("position").count;
  };
  const flesh: Flesh = (part, chain, cuts, seg, look, wool) => {
    // A leg ends inside trunk and paw, and fur lies on both: nobody sees their ends.
    const ends = part !== "fur" && (part !== "leg" || chain.length === 1);
    const geometry = loftGeometry(cuts, { seg, round: true, caps: [ends, ends] });
    comb(geometry, cuts);
    if (wool) curl(geometry, cuts, wool);
    const k = placesOf(geometry, cuts);
    patches.push({ part, start: vertices, count: k.length, chain: chain.map((bone) => idx[bone] as number), k });
    put("root", geometry, look);
  };
  sculpt(put, makeShapes(DETAIL), flesh);
  const geometry = parts.geometry();
  hang(geometry, patches);
  knit(geometry, patches, reach);
  paint?.(geometry, patches);
  shadeHollows(geometry);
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
  const mesh = shadowOfKind(new SkinnedMesh(plan.geometry, material));
  mesh.name = "body";
  mesh.castShadow = true;
  bindAtRest(mesh, bones);
  const root = new Group();
  root.add(mesh, tellDisc(shadowDisc(plan.shadow)));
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
