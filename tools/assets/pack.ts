/*
 * Turns a dump folder into a binary glTF file for scenery. `packScenery` reads the dump, gives its
 * materials their factors and pictures, drops the pieces that were not asked for and prunes what
 * nothing uses any more. Pictures become compressed textures of the document, as finely as a
 * `Fineness` says, and `writeModel` writes the result and returns its size in bytes.
 */
import { mkdirSync, writeFileSync } from "node:fs";
import { dirname } from "node:path";
import { type Document, type Material, NodeIO, VertexLayout } from "@gltf-transform/core";
import { EXTTextureWebP } from "@gltf-transform/extensions";
import { prune } from "@gltf-transform/functions";
import sharp from "sharp";
import { type DumpMaterial, readDump } from "./dump";

/** How finely pictures are kept, from 0 to 100. */
export interface Fineness {
  /**
   * Also the quality of glow and of leaves.
   */
  colour: number;
  relief: number;
  surface: number;
}

export const FULL: Fineness = { colour: 82, relief: 84, surface: 60 };
export const LIGHT: Fineness = { colour: 72, relief: 72, surface: 45 };

/** A baked picture as a texture. Relief stays JPEG: WebP halves its colours, and smooth rocks would get steps. */
async function texture(document: Document, name: string, file: string, fineness: Fineness) {
  const relief = name === "relief";
  // Transparency is dropped here; cut-out leaves go through `cutoutTexture`, which keeps it.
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

async function dress(document: Document, material: Material, made: DumpMaterial, fineness: Fineness): Promise<void> {
  // In glTF these factors multiply the pictures. With a surface picture metalness therefore
  // defaults to 1, which leaves the picture as it is; without one it defaults to 0.
  material
    .setRoughnessFactor(made.rough ?? 1)
    .setMetallicFactor(made.metal ?? (made.surface ? 1 : 0))
    .setBaseColorFactor([...(made.tint ?? [1, 1, 1]), 1]);
  if (made.colour && made.cutout) {
    // Texels with an alpha under 0.5 are not drawn and the rest are solid, so leaves need no
    // sorting by depth.
    material.setAlphaMode("MASK").setAlphaCutoff(0.5).setDoubleSided(true);
    material.setBaseColorTexture(await cutoutTexture(document, made.colour, fineness));
  } else if (made.colour) {
    material.setBaseColorTexture(await texture(document, "colour", made.colour, fineness));
  }
  if (made.relief) material.setNormalTexture(await texture(document, "relief", made.relief, fineness));
  if (made.surface) material.setMetallicRoughnessTexture(await texture(document, "surface", made.surface, fineness));
  if (made.glow) {
    // The emissive factor is black by default in glTF and would blot out the picture.
    material.setEmissiveFactor([1, 1, 1]).setEmissiveTexture(await texture(document, "glow", made.glow, fineness));
  }
}

/**
 * Writes a model file. Numbers stay plain floats, each attribute by itself: pieces are moved and merged in the game,
 * and packed numbers would be clamped there.
 */
export async function writeModel(document: Document, path: string): Promise<number> {
  const io = new NodeIO().registerExtensions([EXTTextureWebP]).setVertexLayout(VertexLayout.SEPARATE);
  const bytes = await io.writeBinary(document);
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(path, bytes);
  return bytes.length;
}

/** Turns a dump into a scenery file that holds the named top-level pieces, or all of them. */
export async function packScenery(
  folder: string,
  path: string,
  fineness: Fineness,
  pieces?: readonly string[],
): Promise<number> {
  const { document, book, materials } = readDump(folder);
  for (const [name, material] of materials) await dress(document, material, book.materials[name]!, fineness);
  // Required, since the WebP pictures have no PNG or JPEG twin to fall back on.
  document.createExtension(EXTTextureWebP).setRequired(true);
  if (pieces) {
    for (const node of document.getRoot().listScenes()[0]!.listChildren())
      if (!pieces.includes(node.getName())) node.dispose();
  }
  // Must follow the removal: disposing of a node leaves its meshes, materials and pictures in the
  // document until they are pruned. The options keep unused attributes, empty nodes and extras.
  await document.transform(prune({ keepAttributes: true, keepLeaves: true, keepExtras: true }));
  return writeModel(document, path);
}
