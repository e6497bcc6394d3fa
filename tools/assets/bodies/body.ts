import { spawnSync } from "node:child_process";
import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Document, Node } from "@gltf-transform/core";
import { EXTTextureWebP } from "@gltf-transform/extensions";
import { MeshoptSimplifier } from "meshoptimizer";
import sharp from "sharp";
import type { Object3D } from "three";
import { smoothstep } from "../../../client/src/base/numbers";
import { UsageError } from "../../options";
import { type DumpBook, readDump } from "../dump";
import type { BodyJob } from "../models";
import { dress, type Fineness, writeModel } from "../pack";
import { humanSkeleton, PROPORTIONS } from "./skeletons";

/** Bodies are shaped by functions: Python with numpy is enough. */
export function runPython(script: string, ...args: string[]): void {
  const path = `tools/assets/blender/bodies/${script}.py`;
  const { status, error, stderr } = spawnSync("python3", [path, ...args], { encoding: "utf8" });
  if (error) throw new UsageError('Bodies need Python 3 with numpy on the PATH ("python3").');
  if (status) throw new UsageError(`${script} failed:\n${stderr}`);
}

/** How much a crooked normal counts beside a misplaced corner: faces and fingers keep their triangles. */
const NORMAL_WEIGHT = 0.02;

/**
 * Light copies of heroes would lose their noses: a face counts as if it were this much larger. It begins at the neck,
 * at these metres of whoever stands.
 */
const FACE = { grown: 5, from: 1.54, to: 1.64 };

/** Nose and lips are small: a crooked normal counts this much more there than elsewhere, within so many metres. */
const PROFILE = { at: [0, 1.652, 0.1], reach: 0.028, more: 4 } as const;

function profileFirst(normals: Float32Array, places: Float32Array): Float32Array {
  const weighed = normals.slice();
  for (let i = 0; i < normals.length; i += 3) {
    const away = Math.hypot(...PROFILE.at.map((at, axis) => places[i + axis]! - at)) / PROFILE.reach;
    const k = 1 + PROFILE.more * Math.exp(-away * away);
    for (let axis = 0; axis < 3; axis++) weighed[i + axis]! *= k;
  }
  return weighed;
}

/** The same for hands that nothing else of the arm helps to shape: from here to there along it. */
const HAND = { from: 0.66, to: 0.74, at: [1.45, -0.035] } as const;

/** Corners as the count of triangles takes them. Hair covers the back of the head. */
function faceGrown(places: Float32Array, hands: number): Float32Array {
  const grown = places.slice();
  for (let i = 0; i < grown.length; i += 3) {
    const [x = 0, y = 0, z = 0] = places.subarray(i, i + 3);
    const front = 0.25 + 0.75 * smoothstep(0, 0.07, z);
    const k = 1 + (FACE.grown - 1) * front * smoothstep(FACE.from, FACE.to, y);
    if (x < HAND.from) grown.set([x * k, FACE.from + (y - FACE.from) * k, z * k], i);
    else {
      const hand = 1 + (hands - 1) * smoothstep(HAND.from, HAND.to, x);
      const [high, deep] = HAND.at;
      grown.set([HAND.from + (x - HAND.from) * hand, high + (y - high) * hand, deep + (z - deep) * hand], i);
    }
  }
  return grown;
}

/** Leaves so many triangles of a fine mesh, and writes them beside it. */
export function simplify(path: string, triangles: number, detail: string, portrait = false, hands = 1): void {
  const bytes = readFileSync(path);
  const buffer = bytes.buffer.slice(bytes.byteOffset, bytes.byteOffset + bytes.length);
  const [points, faces] = new Uint32Array(buffer, 0, 2) as unknown as [number, number];
  const places = new Float32Array(buffer, 8, points * 3);
  const normals = new Float32Array(buffer, 8 + points * 12, points * 3);
  const indices = new Uint32Array(buffer, 8 + points * 24, faces * 3);
  const weights = [NORMAL_WEIGHT, NORMAL_WEIGHT, NORMAL_WEIGHT];
  const [few] = MeshoptSimplifier.simplifyWithAttributes(
    indices,
    ...(portrait
      ? ([faceGrown(places, hands), 3, profileFirst(normals, places)] as const)
      : ([places, 3, normals] as const)),
    ...([3, weights, null, triangles * 3, 1] as const),
  );
  writeFileSync(`${path}.${detail}`, few);
}

/** The bones at rest as nodes of a document, by name. */
function bonesOf(document: Document, root: Object3D): Map<string, Node> {
  const nodes = new Map<string, Node>();
  const add = (bone: Object3D): Node => {
    const node = document.createNode(bone.name);
    node.setTranslation(bone.position.toArray()).setRotation(bone.quaternion.toArray());
    nodes.set(bone.name, node);
    for (const child of bone.children) node.addChild(add(child));
    return node;
  };
  const scene = document.getRoot().listScenes()[0]!;
  for (const bone of root.children) scene.addChild(add(bone));
  return nodes;
}

/** Hangs every mesh of a dump on a skeleton; answers the bones' nodes. */
export function addSkin(
  document: Document,
  { bones: names }: DumpBook,
  { root, bones }: { root: Object3D; bones: Readonly<Record<string, Object3D>> },
): Map<string, Node> {
  const meshes = document.getRoot().listNodes();
  const nodes = bonesOf(document, root);
  const inverses = names!.flatMap((name) => bones[name]!.matrixWorld.clone().invert().toArray());
  const skin = document.createSkin("bones").setSkeleton(nodes.get("root")!);
  const buffer = document.getRoot().listBuffers()[0]!;
  skin.setInverseBindMatrices(
    document.createAccessor("inverses").setBuffer(buffer).setType("MAT4").setArray(Float32Array.from(inverses)),
  );
  for (const name of names!) skin.addJoint(nodes.get(name)!);
  for (const node of meshes) if (node.getMesh()) node.setSkin(skin);
  return nodes;
}

/** Makes a body's forms once; `packBody` then paints and packs them as finely as asked. */
export const shapeBody = ({ script, sex }: BodyJob, folder: string): void => runPython(script, "shape", folder, sex);

/** Edges of masks. Both are soft, so that few dots are enough; light copies have half of them. */
const HAIR_MASK = 384;
const DYE_MASK = 512;

/**
 * Masks are looked up by the coordinates of the pictures they belong to. Dye reaches a little further than the cloth
 * does: a dark rim is not seen, a white one is. Coarse cloth lies elsewhere in its picture than fine cloth, here and there:
 * light copies have a mask of their own.
 */
export async function packMasks({ masks = {} }: BodyJob, folder: string, out: string): Promise<void> {
  for (const [file, picture] of Object.entries(masks)) {
    for (const [place, share] of [
      [out, 1],
      [`${out}/leve`, 0.5],
    ] as const) {
      const isCloth = picture.startsWith("cloth");
      const mask = sharp(join(folder, isCloth ? `${picture}-${share}.png` : `${picture}.png`));
      if (isCloth)
        mask
          .resize(DYE_MASK * share)
          .greyscale()
          .blur(0.75)
          .linear(...(share === 1 ? ([5, 0] as const) : ([3.5, -20] as const)));
      else mask.resize(HAIR_MASK * share);
      await mask.webp({ quality: 70 }).toFile(`${place}/${file}.webp`);
    }
  }
}

export async function packBody(
  job: BodyJob,
  folder: string,
  path: string,
  detail: string,
  fineness: Fineness,
): Promise<number> {
  const { script, sex, triangles } = job;
  await MeshoptSimplifier.ready;
  for (const [name, count] of Object.entries(triangles)) {
    const portrait = name === "skin" && detail !== "1" ? job.portrait : undefined;
    simplify(
      join(folder, name),
      Math.round((count / 2) * Number(detail) * (portrait ?? 1)),
      detail,
      !!portrait,
      job.hands,
    );
  }
  runPython(script, "paint", folder, sex, detail);
  const { document, book, materials } = readDump(join(folder, `dump-${detail}`));
  for (const [name, material] of materials) await dress(document, material, book.materials[name]!, fineness);
  document.createExtension(EXTTextureWebP).setRequired(true);
  addSkin(document, book, humanSkeleton(PROPORTIONS[job.sex], job.rounded));
  return writeModel(document, path);
}
