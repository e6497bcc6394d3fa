import { spawnSync } from "node:child_process";
import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Document, Node } from "@gltf-transform/core";
import { EXTTextureWebP } from "@gltf-transform/extensions";
import { MeshoptSimplifier } from "meshoptimizer";
import sharp from "sharp";
import type { Object3D } from "three";
import { UsageError } from "../../../tools/lib/options";
import { type DumpBook, readDump } from "../dump";
import type { BodyJob } from "../models";
import { dress, type Fineness, writeModel } from "../pack";
import { frontFirst, fullFaceFirst, lightFaceFirst, type SeenFirst } from "./seen-first";
import { humanSkeleton, PROPORTIONS } from "./skeletons";

/** Bodies are shaped by functions: Python with numpy is enough. */
export function runPython(script: string, ...args: string[]): void {
  const path = `workshop/assets/blender/bodies/${script}.py`;
  const { status, error, stderr } = spawnSync("python3", [path, ...args], { encoding: "utf8" });
  if (error) throw new UsageError('Bodies need Python 3 with numpy on the PATH ("python3").');
  if (status) throw new UsageError(`${script} failed:\n${stderr}`);
}

/** How much a crooked normal counts beside a misplaced corner: faces and fingers keep their triangles. */
const NORMAL_WEIGHT = 0.02;

/** Twice a light copy's triangles are more than a full file's skin needs: hair and capes have the rest. */
const FULL_SHARE = 0.88;

/** How finely pictures with faces are kept: they are small, and blots in them are seen. */
const FACE_COLOUR = 90;

/** Leaves so many triangles of a fine mesh, and writes them beside it: most of them where players look, if told how. */
export function simplify(path: string, triangles: number, detail: string, seen: SeenFirst = {}): void {
  const bytes = readFileSync(path);
  const buffer = bytes.buffer.slice(bytes.byteOffset, bytes.byteOffset + bytes.length);
  const [points, faces] = new Uint32Array(buffer, 0, 2) as unknown as [number, number];
  const places = new Float32Array(buffer, 8, points * 3);
  const normals = new Float32Array(buffer, 8 + points * 12, points * 3);
  const indices = new Uint32Array(buffer, 8 + points * 24, faces * 3);
  const weights = [NORMAL_WEIGHT, NORMAL_WEIGHT, NORMAL_WEIGHT];
  const [grown, leaning] = [seen.places?.(places) ?? places, seen.normals?.(normals, places) ?? normals];
  const [few] = MeshoptSimplifier.simplifyWithAttributes(
    ...([indices, grown, 3, leaning, 3, weights, seen.kept?.(places) ?? null, triangles * 3, 1, seen.flags] as const),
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
    const path = join(folder, name);
    const left = (count / 2) * Number(detail);
    const light = detail !== "1";
    const caped = light ? job.caped : undefined;
    if (job.portrait && name === "skin")
      simplify(
        path,
        Math.round(left * job.portrait * (light ? 1 : FULL_SHARE)),
        detail,
        light ? lightFaceFirst(job.hands) : fullFaceFirst,
      );
    else simplify(path, Math.round(left * (caped ?? 1)), detail, caped ? frontFirst : undefined);
  }
  runPython(script, "paint", folder, sex, detail);
  const { document, book, materials } = readDump(join(folder, `dump-${detail}`));
  const kept = job.portrait ? { ...fineness, colour: Math.max(fineness.colour, FACE_COLOUR) } : fineness;
  for (const [name, material] of materials) await dress(document, material, book.materials[name]!, kept);
  document.createExtension(EXTTextureWebP).setRequired(true);
  addSkin(document, book, humanSkeleton(PROPORTIONS[job.sex], job.rounded));
  return writeModel(document, path);
}
