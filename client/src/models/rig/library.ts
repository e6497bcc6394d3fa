import {
  type AnimationClip,
  type BufferGeometry,
  type Mesh,
  type MeshStandardMaterial,
  type Object3D,
  type Texture,
  TextureLoader,
  Vector3,
} from "three";
import type { GLTF } from "three/examples/jsm/loaders/GLTFLoader.js";
import { clone as cloneSkinned } from "three/examples/jsm/utils/SkeletonUtils.js";
import { arriving } from "../../base/download";
import { shipped } from "../../base/shipped";
import { readStored } from "../../base/storage";
import { lightAssetPath, skipHeavyModels } from "../../render/asset-package";
import { hasModelFile, loadModelFile } from "../../render/assets/model-files";
import type { Progress, Quality } from "../../render/types";
import type { ModelOpts } from "../types";
import { type ClipSet, corrigePostura, endireita, rotOnlyClip, scalePelvis } from "./clip-ops";
import { ClipPlayer } from "./clip-player";
import {
  ANIMAL_BASE,
  ANIMAL_RIGS,
  ARMOR_BASE,
  ARMOR_PARTS,
  BEARING,
  type Bearing,
  CHAR_BASE,
  CHAR_PARTS,
  CLIP_FILES,
  HERO_ARMOR,
  HERO_PARTS,
  type HeroPosture,
  MONSTER_BASE,
  MONSTER_RIGS,
  OWN_PROPORTIONS,
  POSTURA,
  POSTURA_HEROI,
} from "./names";
import { loadArmorTextures } from "./shells";

/** Where beards and scalps darken a hero's skin, and where a shirt takes the dye: men's, and women's. */
export interface Masks {
  pelos: { m: Texture | null; f: Texture | null };
  roupa: Texture | null;
  roupaF?: Texture | null;
}

export interface LoadedAnimal {
  scene: Object3D;
  clips: AnimationClip[];
}

/** All loaded bodies and motions. Filled once, before anybody sees it, and never freed. */
export interface RigLib {
  parts: Record<string, Object3D | undefined>;
  clips: ClipSet;
  /** The same clips as turns of the bones alone. */
  clipsRot: ClipSet;
  /** For each body with proportions or a bearing of its own. */
  clipsRotBase: Record<string, ClipSet | undefined>;
  animals: Record<string, LoadedAnimal | undefined>;
  mascaras?: Masks;
}

const emptyRecord = <T>(): Record<string, T> => Object.create(null) as Record<string, T>;

let library: RigLib | null = null;

export const rigLib = (): RigLib | null => library;
export const rigReady = (): boolean => library !== null;

/** For tests. */
export const setRigLib = (lib: RigLib | null): void => {
  library = lib;
};

/** Heroes on the older bodies, for comparison: `?antigo`, or the stored switch. */
export function heroiAntigo(): boolean {
  try {
    return new URLSearchParams(location.search).has("antigo") || readStored("tessmar_heroi_antigo") === "1";
  } catch {
    return false;
  }
}

export const animalRig = (kind: string): boolean => {
  const def = ANIMAL_RIGS[kind];
  return !!def && !!library?.animals[def.file];
};

/** Whether the body these options call for is a loaded monster. Robes and glows are made in code alone. */
export function rigMonster({ kind = "", robe, emisAll, P }: ModelOpts): boolean {
  const def = MONSTER_RIGS[kind];
  return !!def && !!library?.parts[def.file] && !robe && !emisAll && !P;
}

interface Wanted {
  path: string;
  keep(model: GLTF): void;
}

function wear(scene: Object3D, envMapIntensity: number, anisotropy?: number): void {
  scene.traverse((object) => {
    const mesh = object as Mesh<BufferGeometry, MeshStandardMaterial>;
    if (!mesh.isMesh) return;
    Object.assign(mesh, { castShadow: true, receiveShadow: true, frustumCulled: false });
    mesh.geometry.userData["shared"] = true;
    mesh.material.envMapIntensity = envMapIntensity;
    if (anisotropy && mesh.material.map) mesh.material.map.anisotropy = anisotropy;
  });
}

/** The files of a library that this copy of the game brings along. */
function wanted(lib: RigLib, antigo: boolean): Wanted[] {
  const part =
    (base: string, env: number, anisotropy?: number) =>
    (name: string): Wanted => ({
      path: `${base}${name}.glb`,
      keep({ scene }) {
        wear(scene, env, anisotropy);
        lib.parts[name] = scene;
      },
    });
  const animals = new Set(Object.values(ANIMAL_RIGS).map((def) => def!.file));
  return [
    ...[...CHAR_PARTS, ...(antigo ? [] : HERO_PARTS)].map(part(CHAR_BASE, 0.8)),
    ...[...ARMOR_PARTS, ...(antigo ? [] : HERO_ARMOR)].map(part(ARMOR_BASE, 1.4, 4)),
    ...Object.values(MONSTER_RIGS).map((def) => part(MONSTER_BASE, 1.4, 4)(def!.file)),
    ...[...animals].map((file) => ({
      path: `${ANIMAL_BASE}${file}.glb`,
      keep({ scene, animations }: GLTF) {
        lib.animals[file] = { scene, clips: animations };
      },
    })),
  ].filter(({ path }) => hasModelFile(path));
}

/** Loads bodies and motions; null when there are none, and everybody is then made in code. */
export async function loadRig(quality: Quality, progress?: Progress): Promise<RigLib | null> {
  const [first, ...more] = CLIP_FILES.map((name) => `${CHAR_BASE}${name}.glb`);
  if (skipHeavyModels(quality) || !hasModelFile(first!)) return null;
  const antigo = heroiAntigo();
  const lib: RigLib = {
    ...{ parts: emptyRecord(), clips: emptyRecord(), clipsRot: emptyRecord(), clipsRotBase: emptyRecord() },
    animals: emptyRecord(),
  };
  const files = wanted(lib, antigo);
  let done = 0;
  const count = (): void => {
    done++;
    progress?.(`Carregando personagens… ${Math.round((100 * done) / (files.length + 1))}%`);
  };
  const [basic, ...others] = await Promise.all([
    loadModelFile(first!).then((model) => {
      if (model) count();
      return model;
    }),
    ...more.map((path) => (hasModelFile(path) ? loadModelFile(path) : null)),
    ...files.map(async ({ path, keep }) => {
      const model = await loadModelFile(path);
      if (!model) return null;
      keep(model);
      count();
      return null;
    }),
  ]);
  if (!basic) return null;
  for (const model of [basic, ...others]) for (const clip of model?.animations ?? []) lib.clips[clip.name] = clip;
  prepareClips(lib);
  if (!antigo) lib.mascaras = await loadMasks();
  await loadArmorTextures().catch((error) => console.error("texturas de armadura", error));
  library = lib;
  return lib;
}

/** All sets of clips, before anybody plays one. */
export function prepareClips(lib: RigLib): void {
  for (const [name, clip] of Object.entries(lib.clips)) {
    const posture = POSTURA[name];
    if (clip && posture) lib.clips[name] = corrigePostura(clip, posture);
  }
  for (const [name, clip] of Object.entries(lib.clips)) if (clip) lib.clipsRot[name] = rotOnlyClip(clip);
  for (const base of OWN_PROPORTIONS) if (lib.parts[base]) baseClips(lib, base);
  for (const [base, bearing] of Object.entries(BEARING))
    if (lib.parts[base]) lib.clipsRotBase[base] = carried(lib.clips, bearing!);
}

/** Clips in which somebody stands or goes. */
const IS_CARRIED = /^(Idle|Sword_Idle|Stroll|Walk|Jog|Sprint)/;

/** The same clips for a monster that carries itself in its own way. It straightens up to strike, and lies flat. */
function carried(clips: ClipSet, { hips, giros }: Bearing): ClipSet {
  const set: ClipSet = Object.assign(emptyRecord(), clips);
  for (const [name, clip] of Object.entries(clips))
    if (clip && IS_CARRIED.test(name)) set[name] = scalePelvis(corrigePostura(clip, giros), hips);
  return set;
}

/** The clips of a body with proportions of its own: it stands upright, on its feet. */
export function baseClips(lib: RigLib, base: string): ClipSet {
  const known = lib.clipsRotBase[base];
  if (known) return known;
  const set: ClipSet = emptyRecord();
  const { _todos, clipes } = POSTURA_HEROI;
  for (const [name, clip] of Object.entries(lib.clipsRot)) {
    const own: HeroPosture = clipes[name] ?? {};
    if (clip) set[name] = endireita(clip, { ...own, giros: { ..._todos, ...own.giros } }, lib.clipsRot);
  }
  const factor = fatorQuadril(lib, base, set["Idle_Loop"]);
  if (Math.abs(factor - 1) >= 0.005)
    for (const [name, clip] of Object.entries(set)) if (clip) set[name] = scalePelvis(clip, factor);
  lib.clipsRotBase[base] = set;
  return set;
}

const _place = new Vector3();
const heightOf = (object: Object3D): number => object.getWorldPosition(_place).y;

/** By how much a body's pelvis must ride higher than the clip says, for its feet to stand as they do at rest. */
export function fatorQuadril(lib: RigLib, base: string, clip = lib.clipsRot["Idle_Loop"]): number {
  const part = lib.parts[base];
  if (!part || !clip) return 1;
  const body = cloneSkinned(part);
  const [pelvis, left, right] = ["pelvis", "ball_l", "ball_r"].map((name) => body.getObjectByName(name));
  if (!pelvis?.parent || !left || !right) return 1;
  body.updateMatrixWorld(true);
  const feet = (): number => Math.min(heightOf(left), heightOf(right));
  const rest = feet();
  const root = heightOf(pelvis.parent);
  const player = new ClipPlayer(body);
  player.clipAction(clip).begin(false, 1);
  player.update(0);
  body.updateMatrixWorld(true);
  const high = heightOf(pelvis) - root;
  const lift = rest - feet();
  return high > 0.1 && Number.isFinite(lift) ? (high + lift) / high : 1;
}

async function loadMask(file: string): Promise<Texture | null> {
  const full = `${CHAR_BASE}${file}`;
  const path = [lightAssetPath(full), full].find((copy) => shipped.has(copy));
  if (!path) return null;
  try {
    const texture = await arriving(new TextureLoader().loadAsync(path));
    texture.flipY = false;
    return texture;
  } catch (error) {
    console.warn("máscara", file, error);
    return null;
  }
}

export async function loadMasks(): Promise<Masks> {
  const files = ["pelos_m_mpfb.webp", "pelos_f_mpfb.webp", "roupa_tinge_mpfb.webp", "roupa_tinge_f_mpfb.webp"];
  const [m = null, f = null, roupa = null, roupaF = null] = await Promise.all(files.map(loadMask));
  return { pelos: { m, f }, roupa, roupaF };
}
