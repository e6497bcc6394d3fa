import { fbm } from "../../../base/noise";
import { makeRng } from "../../../base/random";
import type { Quality } from "../../../render/types";
import { crowded, herbNode, within } from "../../gathering-spots";
import { BRENHAS, BRENHAS_PLACES, brenhasHeight, brenhasRoadDist } from "../../terrain/regions/brenhas";
import { distTo, makeTrack, pointIn, trackDist } from "../../terrain/regions/shared";
import type { GroundPoint, ResourceNode, TreeRecord, WorldPoint } from "../../types";

const TREE_SEED = 740865;
const HERB_SEED = 740866;
export const HERB_TURNS = 740867;
const TRUNK_SEED = 740868;
const GROWTH_SEED = 740869;

const { post, gate, camp, circle, lair, nest, pond, grove } = BRENHAS_PLACES;

/** Places that the forest leaves free, and how far round them. */
const KEPT: readonly (readonly [GroundPoint, number])[] = [
  [post, 28],
  [gate, 16],
  [camp, 17],
  [circle, 16],
  [lair, 18],
  [nest, 12],
  [pond, 1.15 * pond.r],
];

/** Whether a local point belongs to a place or a road, or lies within `pad` metres of one. */
export const blocked = (x: number, z: number, pad = 0): boolean =>
  KEPT.some(([place, r]) => distTo(x, z, place) < r + pad) || brenhasRoadDist(x, z) < 3.5 + pad;

const world = pointIn(BRENHAS);

/** North of it the rim is too steep for whoever would fell a tree there. */
const GROVE_END = -198.5;

/** Low values are the forest's clearings. */
export const thicket = (x: number, z: number): number => fbm(0.03 * x + 5, 0.03 * z - 2, 2);

export interface WoodsTree {
  tree: TreeRecord;
  wood: string;
  /** Of the Freixal Antigo. */
  grove: boolean;
}

const inGrove = (x: number, z: number): boolean => distTo(x, z, grove) < grove.r + 12;

export function scatterWoods(quality: Quality): WoodsTree[] {
  const rng = makeRng(TREE_SEED);
  const trees: WoodsTree[] = [];
  const places: GroundPoint[] = [];
  const plant = (type: "oak" | "pine", v: number, x: number, z: number, s: number, r: number, wood: string): void => {
    places.push({ x, z });
    const tree: TreeRecord = { type, v, ...world(x, brenhasHeight(x, z) - 0.15, z), s, r };
    trees.push({ tree, wood, grove: inGrove(x, z) });
  };
  const dry = (x: number, z: number): boolean => {
    const h = brenhasHeight(x, z);
    return h >= 0.5 && h <= 24;
  };

  for (let tries = 0; tries < 800 && trees.length < 18; tries++) {
    const a = 6.28 * rng();
    const d = Math.sqrt(rng()) * (grove.r + 8);
    const s = 1.2 + 0.45 * rng();
    const turn = rng();
    const [x, z] = [grove.x + d * Math.cos(a), Math.max(GROVE_END, grove.z + d * Math.sin(a))];
    if (crowded(places, x, z, 4.6) || blocked(x, z, 3) || !dry(x, z)) continue;
    plant("oak", tries % 2, x, z, s, 6.28 * turn, "freixo");
  }
  const wanted = quality === "baixo" ? 150 : 230;
  for (let tries = 0; tries < 9000 && trees.length < wanted; tries++) {
    const x = within(rng, 196);
    const z = within(rng, 196);
    const [u1, u2, u3] = [rng(), rng(), rng()];
    const old = inGrove(x, z);
    if (crowded(places, x, z, 4.2) || blocked(x, z, 3) || (!old && thicket(x, z) < 0.4) || !dry(x, z)) continue;
    const pine = !old && u1 < 0.28;
    const s = (old ? 1.15 : 0.85) + 0.55 * u2;
    plant(pine ? "pine" : "oak", pine ? 0 : tries % 2, x, z, s, 6.28 * u3, old || u2 < 0.32 ? "freixo" : "carvalho");
  }
  return trees;
}

const HERB_FIELDS: readonly (readonly [number, number])[] = [
  [-40, 70],
  [70, -75],
  [-115, -95],
  [100, 110],
  [-175, 15],
  [5, -125],
];

export function scatterWoodsHerbs(trees: readonly GroundPoint[]): ResourceNode[] {
  const rng = makeRng(HERB_SEED);
  const herbs: ResourceNode[] = [];
  for (let tries = 0; tries < 4000 && herbs.length < 32; tries++) {
    const [cx, cz] = HERB_FIELDS[tries % HERB_FIELDS.length]!;
    const a = 6.28 * rng();
    const d = 15 * Math.sqrt(rng());
    const kind = rng() < 0.55 ? "herb_blue" : "herb_red";
    const [x, z] = [cx + d * Math.cos(a), cz + d * Math.sin(a)];
    const h = brenhasHeight(x, z);
    const at = world(x, h, z);
    if (h < 0.6 || h > 18 || blocked(x, z, 1) || crowded(trees, at.x, at.z, 2)) continue;
    herbs.push(herbNode(kind, at));
  }
  return herbs;
}

/** What the kit has models of, and what stands there without. Nobody fells it. */
export interface WoodsGrowth extends WorldPoint {
  model: string;
  r: number;
  s: number;
  /** Metres round it that stop a walker; 0 for what one steps over. */
  reach: number;
  tag: "tree" | "rock";
  /** Weak devices leave it out. */
  dear: boolean;
}

/** Old trees, logs, stumps and mossy rocks. `trees` are those that one can fell, all of them. */
export function scatterWoodsGrowth(trees: readonly GroundPoint[]): WoodsGrowth[] {
  const rng = makeRng(GROWTH_SEED);
  const found: WoodsGrowth[] = [];
  const grow = (
    [wanted, low]: readonly [usual: number, low: number],
    half: number,
    take: (x: number, z: number, h: number, tries: number) => Omit<WoodsGrowth, "dear" | "x" | "z"> | null,
  ): void => {
    for (let tries = 0, n = 0; tries < 6000 && n < wanted; tries++) {
      const [x, z] = [within(rng, half), within(rng, half)];
      const one = onFreeWay(x, z) ? null : take(x, z, brenhasHeight(x, z), tries);
      if (one) found.push({ ...one, ...world(x, one.y, z), dear: n++ >= low });
    }
  };
  grow([150, 85], 200, (x, z, h, tries) => {
    const wx = BRENHAS.cx + x;
    if (h < 0.4 || h > 26 || blocked(x, z, 2) || thicket(x, z) < 0.36) return null;
    if (crowded(trees, wx, z, 3.2) || crowded(found, wx, z, 4)) return null;
    const s = 1.1 + 0.6 * rng();
    const model = `arvore_pantano_${"abc"[tries % 3]}`;
    return { model, y: h - 0.1, s, r: 6.28 * rng(), reach: 0.5 * s, tag: "tree" };
  });
  grow([46, 24], 190, (x, z, h) => {
    if (h < 0.4 || blocked(x, z, 1) || crowded(trees, BRENHAS.cx + x, z, 3)) return null;
    const log = rng() < 0.55;
    const [model, reach] = log ? (["tronco_caido", 0.9] as const) : (["toco", 0.6] as const);
    return { model, y: h, r: 6.28 * rng(), s: 0.9 + 0.5 * rng(), reach, tag: "rock" };
  });
  grow([70, 36], 200, (x, z, h) => {
    if (h < 0.2 || blocked(x, z)) return null;
    const size = 0.5 + 2.2 * rng() * rng();
    const [model, s, reach] =
      rng() < 0.4 ? (["rocha_musgo_b", 1.3 * size, size] as const) : (["rocha_musgo_a", size, 0.75 * size] as const);
    return { model, y: h - 0.15, s, r: 6.28 * rng(), reach: size > 0.8 ? reach : 0, tag: "rock" };
  });
  return found;
}

/** Ways on which nothing may stand but what the map has: x0, z0, x1, z1, local metres. */
const FREE_WAYS = makeTrack([
  [-175, 40, -216, 40],
  [116, 40, 124, 40],
  [-40, 60, -34, 64],
]);

export const onFreeWay = (x: number, z: number, pad = 0): boolean => trackDist(FREE_WAYS, x, z) < 2 + pad;

/** Radius of a trunk of size 1, metres. */
export const GIRTH = 0.42;

export interface Trunk extends WorldPoint {
  r: number;
  s: number;
}

/** Least metres between two trunks: a bear passes. */
const TRUNKS_APART = 4;
const TRUNKS = 3200;

/**
 * Old trunks that nobody fells, wherever the forest is closed. Their number is the same at every quality, since they
 * stand in everybody's way. `free` says where nothing smaller needs the ground.
 */
export function scatterTrunks(taken: readonly GroundPoint[], free = (_x: number, _z: number) => true): Trunk[] {
  const rng = makeRng(TRUNK_SEED);
  const cells = new Map<string, GroundPoint[]>();
  const cellOf = (v: number): number => Math.floor(v / TRUNKS_APART);
  const put = (point: GroundPoint): void => {
    const key = `${cellOf(point.x)},${cellOf(point.z)}`;
    const cell = cells.get(key);
    if (cell) cell.push(point);
    else cells.set(key, [point]);
  };
  const near = (x: number, z: number): boolean => {
    for (let i = -1; i <= 1; i++)
      for (let j = -1; j <= 1; j++)
        for (const other of cells.get(`${cellOf(x) + i},${cellOf(z) + j}`) ?? [])
          if (Math.hypot(other.x - x, other.z - z) < TRUNKS_APART) return true;
    return false;
  };
  taken.forEach(put);
  const trunks: Trunk[] = [];
  for (let tries = 0; tries < 24000 && trunks.length < TRUNKS; tries++) {
    const x = within(rng, 205);
    const z = within(rng, 205);
    const [s, r] = [0.75 + 0.7 * rng(), 6.28 * rng()];
    const wx = BRENHAS.cx + x;
    if (thicket(x, z) < 0.4 || inGrove(x, z) || near(wx, z) || blocked(x, z, 1.2) || onFreeWay(x, z)) continue;
    const h = brenhasHeight(x, z);
    if (h < 0.5 || h > 26 || !free(wx, z)) continue;
    const trunk = { ...world(x, h - 0.2, z), r, s };
    put(trunk);
    trunks.push(trunk);
  }
  return trunks;
}
