/** The forest of the Brenhas: few trees that one can fell, and many old trunks whose crowns nobody sees. */
import {
  type BufferGeometry,
  Color,
  FrontSide,
  type InstancedMesh,
  type MeshStandardMaterial,
  type Object3D,
  Vector3,
} from "three";
import { TAU } from "../../../base/numbers";
import { makeRng } from "../../../base/random";
import { citySilhouetteMaterial } from "../../../render/city/city-materials";
import { flagsOf } from "../../../render/flags";
import { mergeGeos } from "../../../render/geometry/merge";
import { tubeGeometry } from "../../../render/geometry/shapes";
import { occlusionCutout } from "../../../render/materials/occlusion-cutout";
import { cityLod } from "../../../render/perf-state";
import type { MaterialSet } from "../../../render/types";
import { placeClone } from "../../areas/kits";
import { dulled, shaded, wearTwins } from "../../areas/twins";
import { treeNode } from "../../gathering-spots";
import { BRENHAS, BRENHAS_PLACES, brenhasHeight } from "../../terrain/regions/brenhas";
import type { BoulderRecord } from "../../types";
import { finishInstanced, groupByCell, makeInstanced, repeatShape, setInstance } from "../../vegetation/instancing";
import { outdoors } from "../../vegetation/outdoors";
import { placeGroundCover } from "../../vegetation/place-cover";
import { placeHerbs } from "../../vegetation/place-herbs";
import { placeOreRocks } from "../../vegetation/place-rocks";
import { plantTrees } from "../../vegetation/plant-trees";
import { makeWaterPlane } from "../../water";
import { fallenLog, stump } from "../fallen-wood";
import type { Site } from "../site";
import { growHooks, isBent } from "./hooks";
import {
  GIRTH,
  HERB_TURNS,
  scatterFerns,
  scatterTrunks,
  scatterWoods,
  scatterWoodsGrowth,
  scatterWoodsHerbs,
  type Trunk,
  type WoodsGrowth,
} from "./scatter";

const { pond } = BRENHAS_PLACES;

/** Rust bark, moss, and for the Freixal pale trunks with yellow leaves. */
export function woodsMaterials(materials: MaterialSet): MaterialSet {
  const own: MaterialSet = { ...materials };
  const twin = (name: string, from: string, r: number, g: number, b: number): MeshStandardMaterial => {
    const material = shaded((own[from] ?? materials[from]) as MeshStandardMaterial, `${name} woods`, r, g, b);
    own[name] = material;
    return material;
  };
  for (const key of ["stone", "bark", "leaf", "needle", "fern", "leafAutumn"] as const) outdoors(materials, key);
  twin("trunk", "bark outdoors", 0.95, 0.72, 0.58);
  twin("pale bark", "bark outdoors", 2.3, 2.3, 2.1);
  twin("golden leaf", "leafAutumn outdoors", 1.25, 1.5, 1.1);
  twin("bark outdoors", "bark outdoors", 0.9, 0.72, 0.62);
  twin("moss", "stone outdoors", 0.34, 0.46, 0.2);
  occlusionCutout(twin("menhir", "stone outdoors", 0.62, 0.68, 0.64), "menhir");
  twin("stone outdoors", "stone outdoors", 0.5, 0.56, 0.46);
  twin("roofSlate", "roofSlate", 0.75, 0.95, 0.5);
  return own;
}

/** Multiplies the colours of the instanced meshes that were added to a group since it had `from` children. */
export function darkenInstances(group: Object3D, from: number, factor: number): void {
  const color = new Color();
  for (const child of group.children.slice(from)) {
    const mesh = child as InstancedMesh;
    if (!mesh.isInstancedMesh) continue;
    for (let i = 0; i < mesh.count; i++) {
      if (mesh.instanceColor) mesh.getColorAt(i, color);
      else color.setScalar(1);
      mesh.setColorAt(i, color.multiplyScalar(factor));
    }
    mesh.instanceColor!.needsUpdate = true;
  }
}

export function buildPond({ grp, M, quality }: Site): void {
  const size = 3.4 * pond.r;
  const n = quality === "baixo" ? 22 : 34;
  const water = { width: size, depth: size, ...{ x: pond.x, z: pond.z }, segments: [n, n] as const };
  grp.add(makeWaterPlane(M, BRENHAS, brenhasHeight, { ...water, deep: 0x080c08, shallow: 0x24301e }));
}

/** Few trees stand on much ground: larger pieces than elsewhere save calls. */
const TREE_PIECE = 72;
const BUSH_PIECE = 120;

export function buildForest(site: Site): void {
  const { world, grp, M, quality, rng } = site;
  const woods = scatterWoods(quality);
  // Whatever keeps its distance from trees does so from all of them, also where weak devices leave some out.
  const every = (quality === "baixo" ? scatterWoods("medio") : woods).map(({ tree }) => tree);
  const first = grp.children.length;
  const wild = woods.filter(({ grove }) => !grove);
  plantTrees(
    grp,
    M,
    wild.map(({ tree }) => tree),
    rng,
    TREE_PIECE,
  );
  darkenInstances(grp, first, 0.62);
  // The one bright place of the woods.
  const bright = { ...M, "bark outdoors": M["pale bark"]!, "leaf outdoors": M["golden leaf"]! } as MaterialSet;
  const ashes = woods.filter(({ grove }) => grove);
  plantTrees(
    grp,
    bright,
    ashes.map(({ tree }) => tree),
    rng,
    TREE_PIECE,
  );
  for (const { tree, wood, grove } of woods) {
    world.grid.add(tree.x, tree.z, 0.42 * tree.s, "tree");
    world.nodes.push({ ...treeNode(tree, wood), ...(grove && { poi: "freixal" }) });
  }

  const herbs = scatterWoodsHerbs(every);
  placeHerbs(grp, M, herbs, makeRng(HERB_TURNS));
  world.nodes.push(...herbs);
  const covers = scatterFerns(rng, quality);
  const isBush = ({ type }: { type: string }): boolean => type === "bush";
  placeGroundCover(
    grp,
    M,
    covers.filter((one) => !isBush(one)),
    quality,
    rng,
  );
  placeGroundCover(grp, M, covers.filter(isBush), quality, rng, BUSH_PIECE);
  const growth = scatterWoodsGrowth(every);
  const old = placeGrowth(
    site,
    growth.filter(({ dear }) => !dear || quality !== "baixo"),
  );
  const trunks = [...old, ...scatterTrunks([...every, ...herbs, ...growth])];
  raiseTrunks(
    site,
    trunks.filter((trunk) => !isBent(trunk)),
  );
  growHooks(site, trunks.filter(isBent), [...every, ...herbs, ...growth, ...trunks]);
}

const HEIGHT = 13;

/** A trunk without a crown: it leaves the picture at its upper edge. */
function trunkGeometry(seed: number): BufferGeometry {
  const rng = makeRng(seed);
  const at = (x: number, y: number, z: number) => new Vector3(x, y, z);
  const [bx, bz] = [rng() - 0.5, rng() - 0.5];
  const line = [at(0, -0.2, 0), at(0.25 * bx, 3.5, 0.25 * bz), at(0.1 * bx, 8, 0.5 * bz), at(bx, HEIGHT, bz)];
  const tubes = [tubeGeometry(line, GIRTH, 0.2, 6, 0.5)];
  for (let k = 0; k < 5; k++) {
    const a = (TAU * k) / 5 + rng();
    const [c, s] = [Math.cos(a), Math.sin(a)];
    const long = 0.7 + 0.7 * rng();
    const root = [
      at(0.1 * c, 0.75, 0.1 * s),
      at(0.55 * long * c, 0.16, 0.55 * long * s),
      at(long * c, -0.12, long * s),
    ];
    tubes.push(tubeGeometry(root, 0.2, 0.05, 3));
  }
  // Snags: what is left of branches that had no light.
  for (let k = 0; k < 3; k++) {
    const [a, y] = [TAU * rng(), 2.4 + 1.5 * k + rng()];
    const long = 0.7 + 1.1 * rng();
    tubes.push(tubeGeometry([at(0, y, 0), at(long * Math.cos(a), y + 0.3, long * Math.sin(a))], 0.08, 0.015, 3));
  }
  return mergeGeos(tubes)!;
}

/** One shape for each piece of forest: few calls, and no two pieces alike. Their shadows go by larger pieces. */
const PIECE = 40;
const SHADOW_PIECE = 80;

function raiseTrunks({ world, grp, M, quality }: Site, trunks: readonly Trunk[]): void {
  const shapes = [3, 5, 8].map(trunkGeometry);
  const color = new Color();
  const bark = M["trunk"]!;
  const silhouettes = cityLod.on && quality !== "baixo";
  groupByCell(trunks, PIECE).forEach((group, k) => {
    const mesh = makeInstanced(shapes[k % shapes.length]!, bark, group.length, quality !== "baixo" && !silhouettes);
    for (const { x, y, z, r, s } of group) {
      const shade = 0.75 + 0.35 * ((x * 0.37) % 1) ** 2;
      setInstance(mesh, x, y, z, r, s, 1, color.setRGB(shade, shade * (0.94 + 0.1 * s), shade));
      world.grid.add(x, z, GIRTH * s, "tree");
    }
    finishInstanced(grp, mesh);
  });
  if (!silhouettes) return;
  // A plain pole casts the same shadow as a trunk with its roots and snags.
  const pole = tubeGeometry([new Vector3(0, -0.2, 0), new Vector3(0, HEIGHT, 0)], GIRTH, 0.2, 5);
  for (const group of groupByCell(trunks, SHADOW_PIECE)) {
    const mesh = makeInstanced(pole, citySilhouetteMaterial(FrontSide), group.length);
    for (const { x, y, z, r, s } of group) setInstance(mesh, x, y, z, r, s, 1);
    finishInstanced(grp, mesh);
    mesh.visible = false;
    mesh.receiveShadow = false;
    flagsOf(mesh).aoProxy = true;
    cityLod.proxies.add(mesh);
  }
}

const STONE_SHAPES = 740870;

/**
 * Old trees, logs, stumps and mossy rocks from the kit, or plain ones at the same places. Answers the trees of which there
 * is no model: they become trunks.
 */
function placeGrowth({ world, grp, M, P, kits, copies }: Site, growth: readonly WoodsGrowth[]): Trunk[] {
  const trunks: Trunk[] = [];
  const made: Object3D[] = [];
  const stones: BoulderRecord[] = [];
  const wood: WoodsGrowth[] = [];
  for (const one of growth) {
    const { model, x, y, z, r, s, reach, tag } = one;
    const piece = kits["forest"]?.[model];
    if (!piece && tag === "tree") {
      trunks.push({ x, y, z, r, s: reach / GIRTH });
      continue;
    }
    if (reach) world.grid.add(x, z, reach, tag);
    if (piece) made.push(placeClone(piece, x, y, z, r, s));
    else if (model.startsWith("rocha")) stones.push({ x, y, z, r, s: 0.8 * s });
    else wood.push(one);
  }
  brenhasKitTint(made, [1.13, 1.45, 1.3], 0.95);
  copies.push(...made);
  placeOreRocks(grp, M, [], stones, makeRng(STONE_SHAPES), P, TREE_PIECE);
  // Trees were thick here: so are the logs.
  const shapes = { tronco_caido: fallenLog().scale(1, 1.5, 1.5), toco: stump() };
  for (const [model, shape] of Object.entries(shapes)) {
    const alike = wood.filter((one) => one.model === model);
    repeatShape(grp, shape, M["trunk"]!, alike, { cell: BUSH_PIECE, cast: true });
  }
  return trunks;
}

/** Gives kit models the woods' own shade of their materials, which opens before the player. */
export function brenhasKitTint(
  objects: readonly Object3D[],
  tint: readonly [number, number, number],
  roughness?: number,
): void {
  wearTwins(objects, (source) => {
    const twin = dulled(source, `brenhas_${source.name || "kit"}`, tint);
    if (roughness !== undefined) twin.roughness = roughness;
    // Theirs opens already.
    return twin;
  });
}
