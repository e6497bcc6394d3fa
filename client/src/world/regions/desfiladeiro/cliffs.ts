/** The face of the canyon's walls: buttresses of its beds, shoulder to shoulder. The ground behind them is too coarse for one. */
import { makeRng } from "../../../base/random";
import { FLATTENED } from "../../../render/geometry/bulk";
import { type Bed, strata } from "../../../render/geometry/strata";
import { crowded } from "../../gathering-spots";
import { canyonDistance, DESFILADEIRO, DESFILADEIRO_PLACES, seenFromBehind } from "../../terrain/regions/desfiladeiro";
import { distTo } from "../../terrain/regions/shared";
import type { GroundPoint } from "../../types";
import type { Pieces, Placed, Upright } from "../near-things";
import { loose } from "../set-shapes";
import { BEDS } from "./boulders";

const SEED = 77123;
/** How deep their foot reaches, and how far they are sunk: on a slope the ground before them lies lower. */
const [ROOT, SUNK] = [5, 1.5];

/** The same beds run through the whole wall: their heights from the foot up, and how far each juts out. */
const ROWS = [
  ["dark", 1.3, 1],
  ["ochre", 0.2, 1.05],
  ["red", 1, 0.93],
  ["pale", 0.42, 1.02],
  ["dark", 0.62, 0.86],
  ["red", 0.8, 0.9],
  ["pale", 0.3, 1],
  ["red", 1.15, 0.84],
  ["pale", 0.46, 0.94],
] as const;

/** So many beds may be left of a block: on top lies a hard one. Soft stone is gone with the first rain. */
const LEFT = [2, 4, 7, 9] as const;

/** As the canyon's floor. */
const SAND = [1.06, 0.58, 0.4] as const;

/** Blocks into which the wall has cracked: along it, behind its face, half their width, and how many steps lower they are. */
const BLOCKS = [
  [-1.25, 0.15, 1.25, 1],
  [0.1, 0.7, 1.5, 0],
  [1.45, 0, 1.1, 1],
  [0.35, -0.95, 0.8, 2],
  [-1.9, -0.6, 0.6, 3],
] as const;

/**
 * Flat stones on the back of a block so high and wide: it would be a blank table. Where the wall gives way they are pressed
 * flat with it, and are still stones.
 */
function rubbleOn(high: number, r: number, seed: number): Pieces {
  const turn = 2.4 * seed;
  return (
    [
      [0.27, 0.42, 0, "red"],
      [0.17, 0.6, 0.75, "ochre"],
      [0.1, 0.25, 1.2, "red"],
      [0.14, 0.52, 3.6, "ochre"],
    ] as const
  ).map(([size, out, aside, color], k) => {
    const stone = strata([{ high: 0.1 + 0.4 * size * r, r: size * r, color: BEDS[color] }], {
      ...{ seed: seed + k, sides: 5, from: -0.1, worn: 0.4, broken: 0.3, plain: true },
    });
    const [far, angle] = [out * r, turn + aside];
    return [stone.translate(far * Math.cos(angle), high, far * Math.sin(angle)), "stone"] as const;
  });
}

/** A piece of the wall some 5 m long: blocks of unlike height that share its beds. Its face looks toward −z. */
function buttress(steps: number, seed: number, near: boolean, sunk = SUNK): Upright {
  const rng = makeRng(seed);
  const flip = seed % 2 ? 1 : -1;
  const blocks = BLOCKS.flatMap(([along, behind, wide, lower], block) => {
    const left = LEFT[steps - lower - Math.round(0.7 * rng())] ?? 0;
    const [x, z] = [flip * along + 0.4 * (rng() - 0.5), behind + 0.5 * (rng() - 0.5)];
    const size = wide * (0.9 + 0.25 * rng());
    const beds = ROWS.slice(0, left).map(([bed, high, r], k): Bed => {
      const slid = [0.16 * (rng() - 0.5), 0.16 * (rng() - 0.5)] as const;
      return {
        high: k ? high : high + ROOT,
        r: size * r * (0.94 + 0.12 * rng()),
        color: BEDS[bed],
        ...(k && { slid }),
      };
    });
    // Two backs at one height would run into each other.
    const back = beds.at(-1);
    if (back) back.high += 0.08 * ((3 * block) % 5);
    const shape = { sides: 4 + Math.round(rng()), facing: 0.5 * rng() - 1.8, worn: 0.12, broken: 0.34 };
    const how = { ...shape, sand: SAND, seed: seed + Math.round(99 * along), from: -ROOT, spread: 0.12 };
    return beds.length ? [{ x, z, beds, how }] : [];
  });
  const stones = (plain: boolean) =>
    blocks.map(({ x, z, beds, how }) => [strata(beds, { ...how, plain }).translate(x, 0, z), "stone"] as const);
  const backs = blocks.slice(0, 3).flatMap(({ x, z, beds }, k) => {
    const high = beds.reduce((sum, bed) => sum + bed.high, -ROOT);
    return rubbleOn(high, beds.at(-1)!.r, seed + k).map(([shape, tone]) => [shape.translate(x, 0, z), tone] as const);
  });
  return {
    pieces: [...stones(!near), ...backs],
    far: stones(true),
    solid: [-1.3, 0, 1.3].map((x) => [x, 0, 1.5] as const),
    ...{ reach: 2, sunk },
    // It mostly stands behind him or beside him. At a corner of the wall it may hide him, and gives way as a whole.
    bulk: { wide: 1.35, high: 7, middle: 2.4, rest: FLATTENED },
  };
}

/** How fine the land is searched for where they stand, metres. */
const STEP = 2.2;

const { gate, covil } = DESFILADEIRO_PLACES;

/** Points so far behind the foot of a wall, with room between them. Local metres. */
function* alongWalls(behind: number, apart: number): Iterable<GroundPoint> {
  const half = DESFILADEIRO.half - 6;
  const found: GroundPoint[] = [];
  for (let z = -half; z < half; z += STEP)
    for (let x = -half; x < half; x += STEP) {
      if (Math.abs(canyonDistance(x, z) - behind) > STEP / 2 || crowded(found, x, z, apart)) continue;
      // The gate, and the mouth of the den.
      if (distTo(x, z, gate) < 10 || distTo(x, z, { x: covil.x - 2, z: covil.z - 14 }) < 9) continue;
      const point = { x, z };
      found.push(point);
      yield point;
    }
}

/** How far behind the wall's foot a row of them stands, how far they stand apart, and how many steps each has. */
const TIERS = [
  [4, 3.3, [3, 3, 2, 3]],
  [10.2, 3.9, [3, 3, 3]],
  [16.2, 4.4, [3, 2, 3]],
] as const;

export function cliffs(): readonly Placed[] {
  const rng = makeRng(SEED);
  const stand = ({ x, z }: GroundPoint, forms: readonly Upright[], r = 6.28 * rng()): Placed => {
    const form = forms[Math.floor(forms.length * rng())]!;
    return { x: x + DESFILADEIRO.cx, z, r, s: 0.85 + 0.35 * rng(), form };
  };
  const fallen = [0.5, 0.35, 0.25].map((size, k) => ({
    ...loose("red rock", SEED + k, size, 0.8 * size),
    ...{ reach: 0, sunk: 0 },
  }));
  const low = [2, 1, 2].map((steps, k) => buttress(steps, SEED + 40 + k, true, 0.7));
  const onLedges = [1.3, 0.9, 0.7, 0.6].map((size, k) => ({
    ...loose(k % 2 ? "pale rock" : "red rock", SEED + 50 + k, size, 0.75 * size),
    ...{ reach: 0, sunk: 0 },
  }));
  return [
    ...TIERS.flatMap(([behind, apart, counts], tier) => {
      const forms = counts.map((steps, k) => buttress(steps, SEED + 9 * tier + k, !tier));
      return [...alongWalls(behind, apart)].flatMap((point) => {
        const { x, z } = point;
        const eastward = canyonDistance(x + 0.5, z) - canyonDistance(x - 0.5, z);
        const southward = canyonDistance(x, z + 0.5) - canyonDistance(x, z - 0.5);
        const r = Math.atan2(eastward, southward) + 0.3 * (rng() - 0.5);
        // In the south nothing may stand between the camera and whoever is at the wall's foot.
        const hidden = seenFromBehind(x, z);
        if (hidden > 0.5) return [];
        return stand(point, hidden > 0.2 ? low : forms, r);
      });
    }),
    // What lies on the low ledges there.
    ...[...alongWalls(5.5, 3)].flatMap((point) =>
      seenFromBehind(point.x, point.z) > 0.5 ? stand(point, onLedges) : [],
    ),
    // What has fallen from them.
    ...[...alongWalls(3.7, 5)].flatMap(({ x, z }) =>
      fallen.map((_, k) => stand({ x: x + 0.8 * Math.cos(2 * k + x), z: z + 0.8 * Math.sin(2 * k + x) }, fallen)),
    ),
  ];
}
