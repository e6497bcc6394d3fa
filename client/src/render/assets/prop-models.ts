import {
  type BufferGeometry,
  type Group,
  type Material,
  Matrix4,
  type Mesh,
  type MeshStandardMaterial,
  type Object3D,
} from "three";
import { skipHeavyModels } from "../asset-package";
import { mergeGeos, plainPart } from "../geometry/merge";
import { eachMesh } from "../geometry/meshes";
import type { Progress, PropModel, PropModels, Quality, TownProps } from "../types";
import { hasModelFile, loadModelFile } from "./model-files";
import { WEAPON_MODELS, type WeaponModel } from "./weapon-models";

const MODELS = "assets/models/";

/** In this order the rocks' material is chosen. */
const ROCKS = ["rock_moss_set_01", "rock_moss_set_02"] as const;

const materialOf = (mesh: Mesh): Material => (Array.isArray(mesh.material) ? mesh.material[0]! : mesh.material);

/** The meshes of a model, each as one geometry in the model's own space. */
function piecesOf(root: Object3D): PropModel[] {
  root.updateMatrixWorld(true);
  const toModel = new Matrix4().copy(root.matrixWorld).invert();
  const _place = new Matrix4();
  const pieces: PropModel[] = [];
  eachMesh(root, (mesh) => {
    const geo = plainPart(mesh.geometry, _place.multiplyMatrices(toModel, mesh.matrixWorld));
    if (!geo.getAttribute("normal")) geo.computeVertexNormals();
    pieces.push({ geo, mat: materialOf(mesh) });
  });
  return pieces;
}

/** A whole model as one geometry, in the material of its first mesh. */
export function flattenModel(root: Object3D): PropModel {
  const pieces = piecesOf(root);
  const geo = mergeGeos(pieces.map((piece) => piece.geo));
  if (!geo) throw new Error("the model holds no mesh");
  return { geo, mat: pieces[0]!.mat };
}

/** Stands a geometry on the origin. With a size, half of its larger side on the ground measures just that. */
export function normaliseProp(geometry: BufferGeometry, size?: number): BufferGeometry {
  geometry.computeBoundingBox();
  const { min, max } = geometry.boundingBox!;
  geometry.translate(-(min.x + max.x) / 2, -min.y, -(min.z + max.z) / 2);
  const half = Math.max(max.x - min.x, max.z - min.z) / 2;
  if (size && half > 0) geometry.scale(size / half, size / half, size / half);
  geometry.computeBoundingBox();
  geometry.computeBoundingSphere();
  return geometry;
}

function variant(material: Material, changes: Partial<MeshStandardMaterial>): Material {
  const twin = Object.assign(material.clone(), changes);
  const { map } = twin as MeshStandardMaterial;
  if (map) map.anisotropy = 4;
  return twin;
}

export const propMaterial = (material: Material, roughness = 1): Material =>
  variant(material, { roughness, metalness: 0, envMapIntensity: 0.7 });

/** The ground that a rock covers, in m²: crumbs of a scan are left out. */
const SMALLEST_ROCK = 0.05;

function rocksOf(scene: Group): PropModel[] {
  const rocks = piecesOf(scene).filter(({ geo }) => {
    geo.computeBoundingBox();
    const { min, max } = geo.boundingBox!;
    return (max.x - min.x) * (max.z - min.z) >= SMALLEST_ROCK;
  });
  // They stand a little in the ground.
  for (const { geo } of rocks) normaliseProp(geo, 1).translate(0, -0.12, 0);
  return rocks;
}

/** A weapon's model with its grip at the origin, in its size. */
export function fitWeapon(scene: Object3D, { grip, scale, turn }: WeaponModel): PropModel {
  const { geo, mat } = flattenModel(scene);
  geo.translate(0, -grip, 0);
  if (turn) geo.rotateY(turn);
  geo.scale(scale, scale, scale);
  geo.computeBoundingSphere();
  // Crystals outshine the day: their halo tells a mage from afar.
  return { geo, mat: variant(mat, { envMapIntensity: 1.1, emissiveIntensity: 4 }) };
}

/** By the `model` of the item catalogue. They live as long as the page. */
export const weaponModels: PropModels["weapons"] = Object.create(null);

/** Fills `weaponModels`, also where there are no props. The first title can do without: nobody is armed yet. */
export async function loadWeapons(quality: Quality): Promise<void> {
  if (skipHeavyModels(quality)) return;
  await Promise.all(
    Object.entries(WEAPON_MODELS).map(async ([file, weapon]) => {
      try {
        const model = await loadModelFile(`assets/${weapon.folder}/${file}.glb`);
        if (model) weaponModels[weapon.model] = fitWeapon(model.scene, weapon);
      } catch (error) {
        console.warn("arma escaneada indisponível:", file, error);
      }
    }),
  );
}

const sceneOf = async (name: string): Promise<Group | undefined> =>
  (await loadModelFile(`${MODELS}${name}.glb`))?.scene;

/** Shapes what came from a file; undefined where that cannot be done. */
function shaped<T>(name: string, scene: Group | undefined, shape: (scene: Group) => T): T | undefined {
  try {
    return scene && shape(scene);
  } catch (error) {
    console.warn("modelo indisponível:", name, error);
  }
}

function propOf(scene: Group, roughness: number): PropModel {
  const { geo, mat } = flattenModel(scene);
  return { geo: normaliseProp(geo), mat: propMaterial(mat, roughness) };
}

const TOWN_PROPS = ["wine_barrel_01", "wooden_crate_01"] as const;

/** Whether `loadTownProps` will ask for files. */
export const townPropsCome = (quality: Quality): boolean =>
  !skipHeavyModels(quality) && TOWN_PROPS.some((name) => hasModelFile(`${MODELS}${name}.glb`));

/** Loads the scanned props that stand in towns. */
export async function loadTownProps(quality: Quality, progress?: Progress): Promise<TownProps> {
  const props: TownProps = {};
  if (!townPropsCome(quality)) return props;
  let done = 0;
  await Promise.all(
    TOWN_PROPS.map(async (name) => {
      const prop = shaped(name, await sceneOf(name), (scene) => propOf(scene, 0.9));
      if (prop) props[name] = prop;
      progress?.(`Carregando modelos… ${Math.round((++done / TOWN_PROPS.length) * 100)}%`);
    }),
  );
  return props;
}

/** Loads the scanned rocks and the stump of the wild. Null without rocks: every builder then shapes its own. */
export async function loadPropModels(
  quality: Quality,
  town: TownProps | Promise<TownProps> = {},
): Promise<PropModels | null> {
  if (skipHeavyModels(quality)) return null;
  const [stump, ...stones] = await Promise.all(["tree_stump_01", ...ROCKS].map(sceneOf));
  const pieces = ROCKS.flatMap((name, i) => shaped(name, stones[i], rocksOf) ?? []);
  const [first] = pieces;
  if (!first) return null;
  const rocks = pieces.map(({ geo }) => geo).sort((a, b) => top(b) - top(a));
  const tree_stump_01 = shaped("tree_stump_01", stump, (scene) => propOf(scene, 1));
  return {
    rocks,
    rockMat: propMaterial(first.mat),
    ...(await town),
    ...(tree_stump_01 && { tree_stump_01 }),
    weapons: weaponModels,
  };
}

const top = (geometry: BufferGeometry): number => geometry.boundingBox?.max?.y ?? 0;
