/*
 * Cuts a body's draw calls by joining skinned meshes that agree on rest pose and look into one
 * mesh on one skeleton. `mergeSkinnedMeshes` sorts the meshes into bone groups, then into buckets
 * of one look, and swaps a bucket for a merged mesh whose joints are renumbered to the group's
 * bones. The shapes come from a cache kept for the whole module, so a second body of the same
 * parts reuses them. Shapes, also those of morphing meshes that stay unmerged, then go on to the
 * silhouettes, while `shapeWith` uses the same grouping and cache to make a shape for a body's
 * existing skeleton.
 */
import {
  type Bone,
  type BufferAttribute,
  type BufferGeometry,
  type Color,
  type Material,
  Matrix4,
  type MeshStandardMaterial,
  type Object3D,
  Skeleton,
  SkinnedMesh,
  Uint16BufferAttribute,
} from "three";
import { mergeGeometries } from "three/examples/jsm/utils/BufferGeometryUtils.js";
import { flagsOf } from "../flags";
import { perf, skinMerge } from "../perf-state";
import { addCharacterSilhouettes, type SilhouettePart } from "./silhouette";

/**
 * A body arrives as many skinned meshes, each with a skeleton of its own. What shares its rest pose and its material
 * becomes one mesh here, once for each new look.
 */

/** Meshes whose bones rest alike, so that one skeleton serves them all. */
export interface BoneGroup {
  bones: Bone[];
  /**
   * Runs parallel to `bones`: entry i is the rest inverse of bone i.
   */
  inverses: Matrix4[];
  /**
   * The index of a bone in both lists, which is also the joint number written into regrouped
   * shapes.
   */
  at: Map<Bone, number>;
  meshes: SkinnedMesh[];
}

/**
 * Null is kept as well, for parts that could not be merged, so that a failed merge is not tried
 * again.
 */
const merged = new Map<string, BufferGeometry | null>();

/** Bodies made from the same parts share the result, so the key tells the parts and how they hang on the bones. */
const keyOf = (meshes: readonly SkinnedMesh[], { at }: BoneGroup): string =>
  meshes
    .map(({ geometry, skeleton, bindMatrix }) => {
      const bones = skeleton.bones.map((bone) => at.get(bone) ?? 0).join(".");
      return `${geometry.id}:${bones}:${bindMatrix.elements.map((n) => n.toFixed(4)).join()}`;
    })
    .join("|");

/**
 * The tolerance grows with the value: 0.0001 at 0, but 0.01 at 99.
 */
function restsAlike(a: Matrix4, b: Matrix4): boolean {
  return a.elements.every((value, i) => Math.abs(value - b.elements[i]!) <= 1e-4 * (1 + Math.abs(value)));
}

const agrees = ({ at, inverses }: BoneGroup, { skeleton }: SkinnedMesh): boolean =>
  skeleton.bones.every((bone, i) => {
    // A bone new to the group cannot disagree, so a mesh that shares no bones with it fits, too.
    const known = at.get(bone);
    return known === undefined || restsAlike(inverses[known]!, skeleton.boneInverses[i]!);
  });

function join(groups: BoneGroup[], mesh: SkinnedMesh): void {
  let group = groups.find((one) => agrees(one, mesh));
  if (!group) {
    group = { bones: [], inverses: [], at: new Map(), meshes: [] };
    groups.push(group);
  }
  const { bones, inverses, at, meshes } = group;
  mesh.skeleton.bones.forEach((bone, i) => {
    // The first mesh to bring a bone sets its rest inverse; later ones within tolerance use it.
    if (at.has(bone)) return;
    at.set(bone, bones.length);
    bones.push(bone);
    inverses.push(mesh.skeleton.boneInverses[i]!.clone());
  });
  meshes.push(mesh);
}

export function groupByRest(meshes: readonly SkinnedMesh[]): BoneGroup[] {
  const groups: BoneGroup[] = [];
  for (const mesh of meshes) join(groups, mesh);
  return groups;
}

const SAME = [
  ...["type", "map", "normalMap", "roughnessMap", "metalnessMap", "emissiveMap", "aoMap", "alphaMap"],
  ...["emissiveIntensity", "roughness", "metalness", "transparent", "alphaTest", "side", "opacity"],
  ...["envMapIntensity", "vertexColors", "onBeforeCompile"],
] as const;

const colourOf = (material: Material, key: "color" | "emissive"): number =>
  ((material as MeshStandardMaterial)[key] as Color | undefined)?.getHex() ?? -1;

/** Whether two meshes may wear the one's material. */
export function materialsMergeable(a: Material, b: Material): boolean {
  if (a === b) return true;
  if (flagsOf(a).noMerge || flagsOf(b).noMerge) return false;
  const [one, other] = [a, b] as unknown as [Record<string, unknown>, Record<string, unknown>];
  return (
    SAME.every((key) => (one[key] ?? null) === (other[key] ?? null)) &&
    colourOf(a, "color") === colourOf(b, "color") &&
    colourOf(a, "emissive") === colourOf(b, "emissive")
  );
}

const looksAlike = (a: SkinnedMesh, b: SkinnedMesh): boolean =>
  a.castShadow === b.castShadow &&
  a.receiveShadow === b.receiveShadow &&
  a.renderOrder === b.renderOrder &&
  materialsMergeable(a.material as Material, b.material as Material);

/** A copy of a mesh's shape whose joints are numbered as in its group. */
function regrouped({ geometry, skeleton, bindMatrix }: SkinnedMesh, { at }: BoneGroup): BufferGeometry {
  const copy = geometry.clone();
  const joints = copy.getAttribute("skinIndex");
  const numbers = new Uint16Array(joints.count * 4);
  // A joint number means a place in the mesh's own skeleton: if joint 2 is a bone that stands at 9
  // in the group, 2 becomes 9.
  for (let i = 0; i < joints.count; i++)
    for (let k = 0; k < 4; k++) numbers[4 * i + k] = at.get(skeleton.bones[joints.getComponent(i, k)]!) ?? 0;
  copy.setAttribute("skinIndex", new Uint16BufferAttribute(numbers, 4));
  // With the bind matrix baked in, shapes bound differently can share one mesh, which is then
  // bound with identity.
  return copy.applyMatrix4(bindMatrix);
}

function mergedGeometry(meshes: readonly SkinnedMesh[], group: BoneGroup): BufferGeometry | null {
  const key = keyOf(meshes, group);
  let geometry = merged.get(key);
  if (geometry !== undefined) return geometry;
  const copies = meshes.map((mesh) => regrouped(mesh, group));
  const [first] = copies;
  // `mergeGeometries` gives null when attributes differ, so one that some copy lacks, or has in
  // another size or array type, is dropped from all.
  const common = Object.keys(first!.attributes).filter((name) =>
    copies.every(({ attributes }) => {
      const [a, b] = [attributes[name], first!.attributes[name]] as [BufferAttribute | undefined, BufferAttribute];
      return a?.itemSize === b.itemSize && a.array.constructor === b.array.constructor;
    }),
  );
  for (const copy of copies)
    for (const name of Object.keys(copy.attributes)) if (!common.includes(name)) copy.deleteAttribute(name);
  geometry = copies.length === 1 ? first! : mergeGeometries(copies);
  merged.set(key, geometry);
  return geometry;
}

/** A body's shape with some pieces on it, for its own skeleton. Null when the pieces hang on other bones. */
export function shapeWith(body: SkinnedMesh, pieces: readonly SkinnedMesh[]): BufferGeometry | null {
  if (!skinMerge.merge) return null;
  const all = [body, ...pieces];
  // The body goes first, so its bones keep their numbers and the shape fits its skeleton. On a
  // body of 50 bones, pieces with 3 of their own make 53, and the answer is null.
  const [group, other] = groupByRest(all);
  return !group || other || group.bones.length !== body.skeleton.bones.length ? null : mergedGeometry(all, group);
}

/** Joins the visible skinned meshes of a body. Answers how many it saved. */
export function mergeSkinnedMeshes(root: Object3D): number {
  if (!skinMerge.merge) return 0;
  root.updateWorldMatrix(true, true);
  const single: SkinnedMesh[] = [];
  const morphing: SkinnedMesh[] = [];
  root.traverse((object) => {
    const mesh = object as SkinnedMesh;
    if (!mesh.isSkinnedMesh || !mesh.visible || flagsOf(mesh).noMerge || flagsOf(mesh).charProxy) return;
    if (!mesh.geometry.index || !mesh.geometry.getAttribute("skinIndex")) return;
    // Morphing meshes stay in the scene as they are and only lend their shape to the silhouettes.
    (Object.keys(mesh.geometry.morphAttributes).length ? morphing : single).push(mesh);
  });
  if (single.length < 2) return 0;

  const groups = groupByRest(single);
  const parts: SilhouettePart[] = [];
  const skeletons: Skeleton[] = [];
  let saved = 0;
  let offset = 0;
  for (const group of groups) {
    const skeleton = new Skeleton(group.bones, group.inverses);
    skeletons.push(skeleton);
    const buckets: SkinnedMesh[][] = [];
    for (const mesh of group.meshes) {
      const bucket = buckets.find(([first]) => looksAlike(first!, mesh));
      if (bucket) bucket.push(mesh);
      else buckets.push([mesh]);
    }
    for (const bucket of buckets) {
      const geometry = mergedGeometry(bucket, group);
      // Parts that cannot be merged stay on the body unchanged.
      if (!geometry) continue;
      const mesh = mergedMesh(bucket, geometry);
      root.add(mesh);
      // Given a matrix, `bind` keeps the rest inverses; without one it would work them out anew
      // from the present pose.
      mesh.bind(skeleton, new Matrix4());
      for (const part of bucket) part.removeFromParent();
      saved += bucket.length - 1;
      parts.push({ mesh, geometry, offset });
    }
    for (const mesh of morphing)
      if (mesh.skeleton.bones.every((bone) => group.at.has(bone)) && agrees(group, mesh)) {
        const key = `m${keyOf([mesh], group)}`;
        const geometry = merged.get(key) ?? regrouped(mesh, group);
        merged.set(key, geometry);
        parts.push({ mesh, geometry, offset });
      }
    // Only after the group's parts are listed: groups of 40 and 12 bones get offsets 0 and 40 in
    // the joined skeleton.
    offset += group.bones.length;
  }
  // One skeleton over all groups, built only on request. Bones follow group order, as the offsets
  // expect, and a bone may occur twice with different rest inverses.
  addCharacterSilhouettes(root, parts, () =>
    skeletons.length === 1
      ? skeletons[0]!
      : new Skeleton(
          groups.flatMap(({ bones }) => bones),
          groups.flatMap(({ inverses }) => inverses),
        ),
  );
  perf.stats.merged += saved;
  return saved;
}

function mergedMesh(bucket: readonly SkinnedMesh[], geometry: BufferGeometry): SkinnedMesh {
  const [first] = bucket;
  const mesh = new SkinnedMesh(geometry, first!.material as Material);
  mesh.name = bucket.map(({ name }) => name).join("+");
  const { castShadow, receiveShadow, renderOrder } = first!;
  Object.assign(mesh, { castShadow, receiveShadow, renderOrder });
  mesh.userData["parts"] = bucket.length;
  // The shape belongs to everybody who looks alike.
  mesh.userData["shared"] = true;
  // One part with `noGhost` decides for the whole mesh.
  if (bucket.some((part) => flagsOf(part).noGhost)) mesh.userData["noGhost"] = true;
  return mesh;
}

/** For tests: how many shapes are kept. */
export const mergedShapes = (): number => merged.size;
