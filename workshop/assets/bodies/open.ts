/*
 * Opens shipped model files outside the browser and gathers them into a library such as the game's
 * models use. A file is read, stripped of textures and extensions, written again in memory and
 * parsed by the game's own loader. People come first, in a new library whose clips are prepared at
 * the end; animals are added to a library that the caller already has.
 */
import { existsSync } from "node:fs";
import { basename } from "node:path";
import type { GLTF } from "three/examples/jsm/loaders/GLTFLoader.js";
import { prepareClips, type RigLib } from "../../../client/src/models/rig/library";
import {
  ANIMAL_BASE,
  ANIMAL_RIGS,
  ARMOR_BASE,
  ARMOR_PARTS,
  CHAR_BASE,
  CHAR_PARTS,
  CLIP_FILES,
  HERO_ARMOR,
  HERO_PARTS,
  MONSTER_BASE,
  MONSTER_RIGS,
} from "../../../client/src/models/rig/names";
import { makeModelLoader } from "../../../client/src/render/assets/model-loader";
import { modelIO } from "../compact";

/** Opens a model as the game does, but for its pictures, which need a page. */
export async function openBare(path: string): Promise<GLTF> {
  const io = await modelIO();
  const document = await io.read(path);
  for (const texture of document.getRoot().listTextures()) texture.dispose();
  for (const extension of document.getRoot().listExtensionsUsed()) extension.dispose();
  const bytes = await io.writeBinary(document);
  // The copy gives the parser a buffer that holds exactly these bytes, even if the written array
  // is a view into a larger one.
  return (await makeModelLoader()).parseAsync(new Uint8Array(bytes).buffer, "");
}

const FILES: readonly string[] = [
  ...[...CHAR_PARTS, ...HERO_PARTS].map((name) => `${CHAR_BASE}${name}`),
  ...[...ARMOR_PARTS, ...HERO_ARMOR].map((name) => `${ARMOR_BASE}${name}`),
  ...Object.values(MONSTER_RIGS).map((def) => `${MONSTER_BASE}${def!.file}`),
];

/**
 * Light copies lie one folder deeper: assets/a/b becomes client/public/assets/leve/a/b.glb. The
 * path is relative to the working directory.
 */
const shippedAt = (file: string, light: boolean): string =>
  `client/public/${light ? file.replace("assets/", "assets/leve/") : file}.glb`;

/**
 * Everybody on two legs whom the game brings along, with clothes, armour and motions, for tests and measurements; from
 * full files or from light copies.
 */
export async function openPeople(light = false): Promise<RigLib> {
  // Records without a prototype, so that a name like constructor finds nothing.
  const record = () => Object.create(null);
  const lib: RigLib = {
    ...{ parts: record(), clips: record(), clipsRot: record(), clipsRotBase: record() },
    animals: record(),
  };
  for (const name of CLIP_FILES)
    for (const clip of (await openBare(`client/public/${CHAR_BASE}${name}.glb`)).animations)
      lib.clips[clip.name] = clip;
  for (const file of FILES) {
    const path = shippedAt(file, light);
    // A file that is not there leaves no entry. The key is the bare file name without its folder.
    if (existsSync(path)) lib.parts[basename(file)] = (await openBare(path)).scene;
  }
  prepareClips(lib);
  return lib;
}

/** Adds all animals to a library. */
export async function openAnimals(lib: RigLib, light = false): Promise<void> {
  // Kinds may share a file; the set opens it once.
  for (const file of new Set(Object.values(ANIMAL_RIGS).map((def) => def!.file))) {
    const path = shippedAt(`${ANIMAL_BASE}${file}`, light);
    if (!existsSync(path)) continue;
    const { scene, animations } = await openBare(path);
    lib.animals[file] = { scene, clips: animations };
  }
}
