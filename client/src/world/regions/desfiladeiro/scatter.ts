/** Where the canyon's ores, boulders and dead trees lie. Plain records in world metres. */
import { fbm, richVeinAt } from "../../../base/noise";
import { makeRng, type Rng } from "../../../base/random";
import { RED_RICH } from "../../../data";
import type { Quality } from "../../../render/types";
import { crowded, fewer, oreNode, within } from "../../gathering-spots";
import {
  canyonDistance,
  canyonPathDist,
  DESFILADEIRO,
  DESFILADEIRO_PLACES,
  desfiladeiroHeight,
} from "../../terrain/regions/desfiladeiro";
import { distTo, makeEven } from "../../terrain/regions/shared";
import type { BoulderRecord, GroundPoint, ResourceNode, TreeRecord, WorldPoint } from "../../types";

const ORE_SEED = 14573313;

const { gate, post, camp, arraial, arena, veio } = DESFILADEIRO_PLACES;

const KEPT: readonly (readonly [GroundPoint, number])[] = [
  [post, 26],
  [gate, 12],
  [camp, 16],
  [arraial, 20],
  [arena, arena.r - 4],
];

/** Whether a local point belongs to a place or the track, or lies within `pad` metres of one. */
export const blocked = (x: number, z: number, pad = 0): boolean =>
  KEPT.some(([place, r]) => distTo(x, z, place) < r + pad) || canyonPathDist(x, z) < 3.5 + pad;

/** Whether the ground round a local point is nearly level: nothing grows out of a wall. */
export const even = makeEven(desfiladeiroHeight, 215);

const world = (x: number, z: number, up: number): WorldPoint => ({
  x: DESFILADEIRO.cx + x,
  y: desfiladeiroHeight(x, z) + up,
  z,
});

const RICH = [
  [-5, -4],
  [4, -6],
  [6, 3],
  [-4, 5],
  [0, 9],
] as const;

export function scatterCanyonOres(): ResourceNode[] {
  const rng = makeRng(ORE_SEED);
  const places: GroundPoint[] = RICH.map(([dx, dz]) => ({ x: veio.x + dx, z: veio.z + dz }));
  const ores = places.map(({ x, z }) => ({ ...oreNode("verita", world(x, z, 0.15), true), poi: "veio" }));
  for (let tries = 0; tries < 8000 && ores.length < 50; tries++) {
    const [x, z, w] = [within(rng, 205), within(rng, 205), rng()];
    const toWall = canyonDistance(x, z);
    if (toWall < -7 || toWall > -1.5 || blocked(x, z, 1) || crowded(places, x, z, 6)) continue;
    places.push({ x, z });
    const at = world(x, z, 0.15);
    ores.push(oreNode(w < 0.65 ? "verita" : "bronze", at, richVeinAt(at.x, at.z, RED_RICH)) as (typeof ores)[number]);
  }
  return ores;
}

/** Boulders at the foot of the walls and on their terraces, the same with models and without. */
export function scatterCanyonBoulders(rng: Rng, ores: readonly GroundPoint[]): readonly BoulderRecord[] {
  const boulders: BoulderRecord[] = [];
  for (let tries = 0; tries < 9000 && boulders.length < 200; tries++) {
    const [x, z] = [within(rng, 212), within(rng, 212)];
    const toWall = canyonDistance(x, z);
    if (toWall < -10 || toWall > 7 || blocked(x, z) || crowded(ores, DESFILADEIRO.cx + x, z, 3)) continue;
    const s = toWall > 0 ? 1.4 + 2.2 * rng() : 0.5 + 2.4 * rng() * rng();
    boulders.push({ ...world(x, z, 0), s, r: 6.28 * rng() });
  }
  return boulders.filter(({ x, z, s }) => even(x - DESFILADEIRO.cx, z, 0.7 * s, 0.4));
}

export function scatterCanyonTrees(rng: Rng, quality: Quality): readonly TreeRecord[] {
  const trees: TreeRecord[] = [];
  for (let tries = 0; tries < 3000 && trees.length < 22; tries++) {
    const [x, z] = [within(rng, 200), within(rng, 200)];
    if (canyonDistance(x, z) > -3 || blocked(x, z, 2)) continue;
    const r = 6.28 * rng();
    trees.push({ type: "dead", v: trees.length % 3, ...world(x, z, -0.1), r, s: 0.8 + 0.4 * rng(), decor: true });
  }
  return fewer(trees, quality, 12);
}

/**
 * Where heather once stood, which now grows with the small plants. What is placed after it hangs on how often chance was
 * asked.
 */
export function passHeather(rng: Rng, quality: Quality): void {
  let left = quality === "baixo" ? 120 : 300;
  for (let tries = 0; tries < 5000 && left > 0; tries++) {
    const [x, z] = [within(rng, 205), within(rng, 205)];
    if (canyonDistance(x, z) > -2 || blocked(x, z) || fbm(0.05 * x - 7, 0.05 * z + 3, 2) < 0.5) continue;
    for (let k = 0; k < 3; k++) rng();
    left--;
  }
}
