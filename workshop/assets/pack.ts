import { mkdirSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { type Document, Logger, type Material, type Texture } from "@gltf-transform/core";
import { EXTTextureWebP } from "@gltf-transform/extensions";
import { prune } from "@gltf-transform/functions";
import sharp from "sharp";
import { compact, modelIO } from "./compact";
import { fitPictures } from "./dots";
import { type DumpMaterial, readDump } from "./dump";
import type { Share } from "./models";
import { retouch } from "./retouch";
import { slim } from "./slim";

/** How finely pictures are kept, from 0 to 100. */
export interface Fineness {
  colour: number;
  relief: number;
  surface: number;
}

export const FULL: Fineness = { colour: 82, relief: 84, surface: 60 };
export const LIGHT: Fineness = { colour: 72, relief: 72, surface: 45 };

/** A baked picture as a texture. Relief stays JPEG: WebP halves its colours, and smooth rocks would get steps. */
async function texture(document: Document, name: string, file: string, fineness: Fineness) {
  const relief = name === "relief";
  const picture = sharp(file).removeAlpha();
  const quality = fineness[relief ? "relief" : name === "surface" ? "surface" : "colour"];
  const bytes = relief
    ? await picture.jpeg({ quality, chromaSubsampling: "4:4:4", mozjpeg: true }).toBuffer()
    : await picture.webp({ quality, effort: 6, smartSubsample: true }).toBuffer();
  return document
    .createTexture(name)
    .setMimeType(relief ? "image/jpeg" : "image/webp")
    .setImage(new Uint8Array(bytes));
}

async function cutoutTexture(document: Document, file: string, fineness: Fineness) {
  const bytes = await sharp(file).webp({ quality: fineness.colour, alphaQuality: 90, effort: 6 }).toBuffer();
  return document.createTexture("leaves").setMimeType("image/webp").setImage(new Uint8Array(bytes));
}

/** Materials that wear the same atlas share its textures. */
const known = new WeakMap<Document, Map<string, Promise<Texture>>>();

function shared(document: Document, name: string, file: string, fineness: Fineness): Promise<Texture> {
  const textures = known.get(document) ?? new Map<string, Promise<Texture>>();
  known.set(document, textures);
  const made = textures.get(file) ?? texture(document, name, file, fineness);
  textures.set(file, made);
  return made;
}

/** Gives a material its pictures. */
export async function dress(
  document: Document,
  material: Material,
  made: DumpMaterial,
  fineness: Fineness,
): Promise<void> {
  material
    .setRoughnessFactor(made.rough ?? 1)
    .setMetallicFactor(made.metal ?? (made.surface ? 1 : 0))
    .setBaseColorFactor([...(made.tint ?? [1, 1, 1]), 1])
    .setDoubleSided(!!made.twosided);
  if (made.colour && made.cutout) {
    material.setAlphaMode("MASK").setAlphaCutoff(0.5).setDoubleSided(true);
    material.setBaseColorTexture(await cutoutTexture(document, made.colour, fineness));
  } else if (made.colour) {
    material.setBaseColorTexture(await shared(document, "colour", made.colour, fineness));
  }
  if (made.relief) material.setNormalTexture(await shared(document, "relief", made.relief, fineness));
  if (made.surface) material.setMetallicRoughnessTexture(await shared(document, "surface", made.surface, fineness));
  if (made.glow) {
    material.setEmissiveFactor([1, 1, 1]).setEmissiveTexture(await shared(document, "glow", made.glow, fineness));
  }
}

/**
 * Writes a model file. Scenery keeps plain floats, each attribute by itself: pieces are moved and merged in the game,
 * and packed numbers would be clamped there. Bodies are packed, and the game's loader widens them.
 */
export async function writeModel(document: Document, path: string): Promise<number> {
  if (document.getRoot().listSkins().length) await compact(document);
  await fitPictures(document, path);
  const bytes = slim(await (await modelIO()).writeBinary(document));
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(path, bytes);
  return bytes.length;
}

/** Turns a dump into a scenery file that holds a share of its pieces. */
export async function packScenery(folder: string, path: string, fineness: Fineness, share: Share): Promise<number> {
  const { document, book, materials } = readDump(join(folder, share.dump ?? ""));
  const { pieces } = share;
  for (const [name, material] of materials) {
    const made = book.materials[name]!;
    // Without pictures a middle grey, for the day on which the other file is missing.
    await dress(document, material, share.bare ? { tint: [0.2, 0.19, 0.18] } : made, fineness);
  }
  document.createExtension(EXTTextureWebP).setRequired(true);
  if (pieces) {
    for (const node of document.getRoot().listScenes()[0]!.listChildren())
      if (!pieces.includes(node.getName())) node.dispose();
  }
  document.setLogger(new Logger(Logger.Verbosity.WARN));
  await document.transform(prune({ keepAttributes: true, keepLeaves: true, keepExtras: true }));
  const file = path.slice(0, -".glb".length).split("/").slice(-2).join("/");
  await retouch(document, file);
  return writeModel(document, path);
}
