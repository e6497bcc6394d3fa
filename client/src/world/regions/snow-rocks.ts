/** Rocks under snow, for the peaks and the waste. They are drawn with whatever else stands near the hero. */
import type { Object3D } from "three";
import { type Bed, snowOn, strata } from "../../render/geometry/strata";
import { fewer } from "../gathering-spots";
import type { BoulderRecord, GroundPoint } from "../types";
import type { Pieces, Placed, Upright } from "./near-things";
import type { Site } from "./site";

export type SnowRockShape = "rocha_neve_a" | "rocha_neve_b" | "rocha_neve_c" | "monte_neve";

export interface SnowRock extends BoulderRecord {
  shape: SnowRockShape;
}

/** People walk over the others. */
const REACH: { readonly [shape in SnowRockShape]?: number } = { rocha_neve_a: 0.8, rocha_neve_b: 0.64 };

/** A larger one would be a white table, and hide whoever stands behind it. */
const LARGEST = 1.8;

/** Half-widths at size 1. */
const WIDE: Readonly<Record<SnowRockShape, number>> = {
  rocha_neve_a: 0.75,
  rocha_neve_b: 0.75,
  rocha_neve_c: 0.45,
  monte_neve: 0.65,
};

const STONE = [1, 1, 1] as const;
const DARK = [0.78, 0.8, 0.86] as const;

/** A rock of two beds with a cushion on its back; without beds, snow alone. A land's tones name its stone and snow. */
function snowy(seed: number, beds: readonly Bed[], snow: number): Upright {
  const pieces = (plain: boolean): Pieces => {
    const how = { seed, sides: plain ? 5 : 6, from: -0.3, worn: 0.7, dusted: true, plain };
    const cushion = [snowOn(beds, how, snow), "snow cap"] as const;
    return beds.length > 1 ? [[strata(beds, how), "snowed stone"], cushion] : [cushion];
  };
  return { pieces: pieces(false), far: pieces(true), reach: 0 };
}

const rocks = (): Upright[] => [
  snowy(3, [bed(0.95, 1.04, STONE), bed(0.22, 0.9, DARK, 0.08), bed(0.34, 0.7, STONE, 0.1)], 0.16),
  snowy(8, [bed(0.7, 1.05, DARK), bed(0.55, 0.78, STONE, -0.14)], 0.14),
  snowy(14, [bed(0.88, 1, STONE), bed(0.16, 0.94, DARK, 0.05), bed(0.42, 0.62, DARK, -0.12)], 0.16),
  snowy(21, [bed(0.62, 1.08, STONE), bed(0.3, 0.84, DARK, 0.12), bed(0.36, 0.6, STONE, 0.08)], 0.14),
];
const mounds = (): Upright[] =>
  [5, 11, 17].map((seed) => snowy(seed, [bed(0.36, 1, DARK), bed(0.14, 0.9, STONE, 0.06)], 0.32));

const bed = (high: number, r: number, color: Bed["color"], slid = 0): Bed => ({
  ...{ high, r, color },
  slid: [slid, 0.6 * slid],
});

const dropped = new WeakMap<Object3D, { all: readonly Placed[]; shown: readonly Placed[] }>();

/** Sets down the rocks' obstacles, on weak devices those of the first `low`. */
export function dropSnowRocks({ world, grp, quality }: Site, rocksToDrop: readonly SnowRock[], low: number): void {
  const [stones, heaps] = [rocks(), mounds()];
  const all = rocksToDrop.map(({ x, z, s, r, shape }, k): Placed => {
    const forms = shape === "monte_neve" ? heaps : stones;
    return { x, z, r, s: WIDE[shape] * Math.min(LARGEST, s), form: forms[k % forms.length]! };
  });
  const shown = fewer(all, quality, low);
  shown.forEach(({ x, z, s }, k) => {
    const { shape } = rocksToDrop[k]!;
    const reach = (REACH[shape] ?? 0) * (s / WIDE[shape]);
    if (reach > 0.5) world.grid.add(x, z, reach, "rock");
  });
  dropped.set(grp, { all, shown });
}

/** For whoever draws the land's things. */
export const snowRocksIn = ({ grp }: Site): readonly Placed[] => dropped.get(grp)?.shown ?? [];

/** Where nothing else may stand, on every device alike. */
export const snowRockPlaces = ({ grp }: Site): readonly GroundPoint[] =>
  (dropped.get(grp)?.all ?? []).flatMap(({ x, z, s }) => (s > 0.5 ? { x, z } : []));
