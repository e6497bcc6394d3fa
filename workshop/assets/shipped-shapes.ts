import { existsSync } from "node:fs";
import sharp from "sharp";
import { type BufferGeometry, type MeshStandardMaterial, type SkinnedMesh, Vector3 } from "three";
import { isPale, paleCoat } from "../../client/src/combat/creature/tint";
import { MONSTERS } from "../../client/src/data/creatures/index";
import { makeMonsterModel } from "../../client/src/models/models";
import { type RigLib, setRigLib } from "../../client/src/models/rig/library";
import { ANIMAL_BASE, ANIMAL_RIGS } from "../../client/src/models/rig/names";
import { live } from "../../client/src/models/testing";
import { fitWeapon } from "../../client/src/render/assets/prop-models";
import { WEAPON_MODELS } from "../../client/src/render/assets/weapon-models";
import { openBare } from "./bodies/open";
import { modelIO } from "./compact";

/** Weapons and animals of the shipped files, as the game wears and poses them, for their pictures in the bag. */

/** Numbers for each corner of a triangle: position, normal, and place in the picture. */
export const SKIN_ROW = 8;

/** What a material wears: pictures as PNG, and what each is multiplied by. */
export interface Stuff {
  colour?: Buffer;
  relief?: Buffer;
  surface?: Buffer;
  glow?: Buffer;
  tint: number[];
  shine: number[];
  rough: number;
  metal: number;
  /** The share of its relief that shows. */
  depth: number;
}

/** The triangles of one material. */
export interface Skin {
  rows: number[];
  stuff: Stuff;
}

const _point = new Vector3();
const _tip = new Vector3();

/** All corners of a geometry; `place` moves a point near a corner to where that stands now. */
function cornersOf(geometry: BufferGeometry, place: (i: number, point: Vector3) => void = () => {}): number[] {
  const { position, normal, uv } = geometry.attributes;
  const rows: number[] = [];
  const count = geometry.index?.count ?? position!.count;
  for (let k = 0; k < count; k++) {
    const i = geometry.index?.getX(k) ?? k;
    _point.fromBufferAttribute(position!, i);
    _tip.fromBufferAttribute(normal!, i).multiplyScalar(0.01).add(_point);
    place(i, _point);
    place(i, _tip);
    _tip.sub(_point).normalize();
    rows.push(..._point, ..._tip, uv?.getX(i) ?? 0, uv?.getY(i) ?? 0);
  }
  return rows;
}

/** What the materials of a file wear, by their names. */
async function stuffsOf(path: string): Promise<Map<string, Stuff>> {
  const stuffs = new Map<string, Stuff>();
  const document = await (await modelIO()).read(path);
  for (const material of document.getRoot().listMaterials()) {
    const pictures = {
      colour: material.getBaseColorTexture(),
      relief: material.getNormalTexture(),
      surface: material.getMetallicRoughnessTexture(),
      glow: material.getEmissiveTexture(),
    };
    const stuff: Stuff = {
      tint: material.getBaseColorFactor().slice(0, 3),
      shine: material.getEmissiveFactor(),
      rough: material.getRoughnessFactor(),
      metal: material.getMetallicFactor(),
      depth: material.getNormalScale(),
    };
    for (const kind of ["colour", "relief", "surface", "glow"] as const) {
      const image = pictures[kind]?.getImage();
      if (image) stuff[kind] = await sharp(image).removeAlpha().png().toBuffer();
    }
    stuffs.set(material.getName(), stuff);
  }
  return stuffs;
}

/** A weapon as the hero holds it; null when only the game's code has it. */
export async function shippedWeapon(assets: string, model: string): Promise<Skin[] | null> {
  const [file, fit] = Object.entries(WEAPON_MODELS).find(([, weapon]) => weapon.model === model) ?? [];
  const path = `${assets}/${fit?.folder}/${file}.glb`;
  if (!fit || !existsSync(path)) return null;
  const { geo, mat } = fitWeapon((await openBare(path)).scene, fit);
  const stuff = (await stuffsOf(path)).get(mat.name);
  return stuff ? [{ rows: cornersOf(geo), stuff }] : null;
}

/** An animal that stands, in the coat of its kind; null when only the game's code has it. */
export async function shippedAnimal(assets: string, key: string, type: string): Promise<Skin[] | null> {
  const file = ANIMAL_RIGS[key]?.file;
  const path = `${assets}/${ANIMAL_BASE.replace(/^assets\//, "")}${file}.glb`;
  if (!file || !existsSync(path)) return null;
  const { scene, animations } = await openBare(path);
  const record = () => Object.create(null);
  const lib: RigLib = {
    ...{ parts: record(), clips: record(), clipsRot: record(), clipsRotBase: record() },
    animals: Object.assign(record(), { [file]: { scene, clips: animations } }),
  };
  setRigLib(lib);
  const model = makeMonsterModel(key, 1, type, 0);
  setRigLib(null);
  live(model, { eat: false }, 0.5);
  model.root.updateMatrixWorld(true);
  const stuffs = await stuffsOf(path);
  const { tint } = MONSTERS[type] ?? {};
  for (const stuff of stuffs.values()) if (tint) await dyeCoat(stuff, tint);
  const skins: Skin[] = [];
  model.root.traverse((object) => {
    const mesh = object as SkinnedMesh<BufferGeometry, MeshStandardMaterial>;
    const stuff = mesh.isSkinnedMesh && mesh.visible && stuffs.get(mesh.material.name);
    if (!stuff) return;
    mesh.skeleton.update();
    const place = (i: number, point: Vector3): void => {
      mesh.applyBoneTransform(i, point).applyMatrix4(mesh.matrixWorld);
    };
    skins.push({ rows: cornersOf(mesh.geometry, place), stuff });
  });
  return skins;
}

/** The coat of one species among its kind, as the game dyes it. */
async function dyeCoat(stuff: Stuff, tint: readonly [number, number, number]): Promise<void> {
  const top = Math.max(...tint);
  if (!isPale(tint) || !stuff.colour) {
    stuff.tint = stuff.tint.map((value, i) => value * tint[i]!);
    return;
  }
  const { data, info } = await sharp(stuff.colour).ensureAlpha().raw().toBuffer({ resolveWithObject: true });
  const light = paleCoat(new Uint8ClampedArray(data.buffer, data.byteOffset, data.length), top);
  const { width, height, channels } = info;
  stuff.colour = await sharp(data, { raw: { width, height, channels } }).removeAlpha().png().toBuffer();
  stuff.tint = tint.map((value) => (light * value) / top);
}
