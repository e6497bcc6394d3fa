/** The face of the canyon's walls: buttresses of its beds, shoulder to shoulder. The ground behind them is too coarse for one. */
import { makeRng } from "../../../base/random";
import { type Foot, skirt } from "../../../render/geometry/hewn";
import { type Bed, strata } from "../../../render/geometry/strata";
import { crowded } from "../../gathering-spots";
import { canyonDistance, DESFILADEIRO, DESFILADEIRO_PLACES } from "../../terrain/regions/desfiladeiro";
import { distTo } from "../../terrain/regions/shared";
import type { GroundPoint } from "../../types";
import type { Placed, Upright } from "../near-things";
import { loose } from "../set-shapes";
import { BEDS } from "./boulders";

const SEED = 77123;
/** How deep they stand in the ground. */
const ROOT = 0.25;

/** The same beds run through the whole wall: their heights from the foot up, and how far each juts out. */
const ROWS = [
  ["dark", 1.15, 1],
  ["ochre", 0.26, 1.04],
  ["red", 0.95, 0.92],
  ["pale", 0.34, 1],
  ["dark", 0.9, 0.84],
  ["pale", 0.3, 0.92],
  ["red", 1.05, 0.76],
  ["pale", 0.4, 0.86],
] as const;

/** What is left of so many beds, some 2 m to each side and more along the wall, and a remnant of the next one. */
function buttress(count: number, seed: number): Upright {
  const rng = makeRng(seed);
  const beds = ROWS.slice(0, count).map(([bed, high, r], k): Bed => {
    const slid = [0.2 * (rng() - 0.5), 0.2 * (rng() - 0.5)] as const;
    return { high: k ? high : high + ROOT, r: 1.9 * r * (0.9 + 0.2 * rng()), color: BEDS[bed], ...(k && { slid }) };
  });
  const aside = 6.28 * rng();
  beds.push({
    high: 0.3 + 0.4 * rng(),
    r: 1 + 0.4 * rng(),
    color: BEDS.ochre,
    slid: [0.6 * Math.cos(aside), 0.6 * Math.sin(aside)],
  });
  const foot: Foot = { x: 1.9, z: 1.9, wide: 1, high: 0.16, seed, shade: 0.85 };
  const how = { seed, from: -ROOT, spread: 0.16, worn: 0, sides: 5 + (seed % 3) };
  const long = 1.1 + 0.3 * rng();
  const stone = (plain: boolean) => strata(beds, { ...how, plain }).scale(long, 1, 0.95);
  return {
    pieces: [
      [stone(false), "stone"],
      [skirt(foot), "sand"],
    ],
    far: [[stone(true), "stone"]],
    solid: [-0.5, 0.5].map((x) => [x, 0, 1.9] as const),
    reach: 2,
    // Before the hero it gives way as a whole: what were left of it stands higher than he does.
    needles: true,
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

/** How many beds are left. In the south a wall stands between the camera and whoever is at its foot. */
const [NORTH, BESIDE, SOUTH] = [
  [6, 8, 6, 4],
  [4, 6, 4],
  [3, 4, 3],
] as const;

export function cliffs(): readonly Placed[] {
  const rng = makeRng(SEED);
  const stand = ({ x, z }: GroundPoint, forms: readonly Upright[], r = 6.28 * rng()): Placed => {
    const form = forms[Math.floor(forms.length * rng())]!;
    return { x: x + DESFILADEIRO.cx, z, r, s: 0.75 + 0.4 * rng(), form };
  };
  const [north, beside, south] = [NORTH, BESIDE, SOUTH].map((counts, i) =>
    counts.map((count, k) => buttress(count, SEED + 9 * i + k)),
  ) as [Upright[], Upright[], Upright[]];
  const fallen = [0.5, 0.35, 0.25].map((size, k) => ({ ...loose("red rock", SEED + k, size, 0.8 * size), reach: 0 }));
  return [
    ...[...alongWalls(4.8, 3.1)].map((point) => {
      const { x, z } = point;
      const eastward = canyonDistance(x + 0.5, z) - canyonDistance(x - 0.5, z);
      const southward = canyonDistance(x, z + 0.5) - canyonDistance(x, z - 0.5);
      const forms = southward > 0.25 ? south : southward < -0.6 ? north : beside;
      return stand(point, forms, Math.atan2(eastward, southward) + 0.5 * (rng() - 0.5));
    }),
    // What has fallen from them.
    ...[...alongWalls(1, 5)].flatMap(({ x, z }) =>
      fallen.map((_, k) => stand({ x: x + 0.9 * Math.cos(2 * k + x), z: z + 0.9 * Math.sin(2 * k + x) }, fallen)),
    ),
  ];
}
