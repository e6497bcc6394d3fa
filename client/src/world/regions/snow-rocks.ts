/** Rocks under snow, for the peaks and the waste. They are drawn with whatever else stands near the hero. */
import type { Object3D } from "three";
import { fewer } from "../gathering-spots";
import type { BoulderRecord, GroundPoint } from "../types";
import { crag, type Ledge } from "./crag";
import type { Placed, Upright } from "./near-things";
import type { Site } from "./site";

export type SnowRockShape = "rocha_neve_a" | "rocha_neve_b" | "rocha_neve_c" | "monte_neve";

export interface SnowRock extends BoulderRecord {
  shape: SnowRockShape;
}

/** People walk over the others. */
const REACH: { readonly [shape in SnowRockShape]?: number } = { rocha_neve_a: 0.8, rocha_neve_b: 0.64 };

/** A larger one would be a white table, and hide whoever stands behind it. */
const LARGEST = 1.8;

/** How much the ground may fall for each metre beside one. */
const STEEPEST = 0.38;
const AROUND = [
  [1, 0],
  [-1, 0],
  [0, 1],
  [0, -1],
] as const;

/** Half-widths at size 1. */
const WIDE: Readonly<Record<SnowRockShape, number>> = {
  rocha_neve_a: 0.75,
  rocha_neve_b: 0.75,
  rocha_neve_c: 0.45,
  monte_neve: 0.65,
};

/** At size 1 they are a metre wide on either side. */
const rock = (seed: number, snow: number, ...ledges: readonly Ledge[]): Upright =>
  crag({ seed, ledges, snow, stone: "snowed stone", cap: "snow cap", reach: 0 });

const rocks = (): Upright[] => [
  rock(3, 0.16, [-0.2, -0.1, 0.85, 0.95], [0.5, 0.3, 0.6, 0.45]),
  rock(8, 0.14, [0, 0, 0.95, 0.7]),
  rock(14, 0.16, [0.25, -0.15, 0.75, 1.1], [-0.4, 0.1, 0.7, 0.6]),
  rock(21, 0.14, [0.1, -0.2, 0.9, 0.6], [-0.3, 0.5, 0.5, 0.3]),
];
const lowRocks = (): Upright[] =>
  [5, 11, 17].map((seed) => rock(seed, 0.12, [-0.15, 0, 0.55, 0.55], [0.4, 0.2, 0.42, 0.36]));

const dropped = new WeakMap<Object3D, { all: readonly Placed[]; shown: readonly Placed[] }>();

/** Sets down the rocks' obstacles, on weak devices those of the first `low`. */
export function dropSnowRocks({ world, grp, quality }: Site, rocksToDrop: readonly SnowRock[], low: number): void {
  const [stones, lowStones] = [rocks(), lowRocks()];
  // Out of a steep slope its lower side would stand like a wall.
  const level = rocksToDrop.filter(({ x, z, s }) => {
    const far = 1 + 0.8 * Math.min(LARGEST, s);
    const lowest = Math.min(...AROUND.map(([east, south]) => world.heightAt(x + far * east, z + far * south)));
    return world.heightAt(x, z) - lowest < STEEPEST * far;
  });
  const all = level.map(({ x, z, s, r, shape }, k): Placed => {
    const forms = shape === "monte_neve" ? lowStones : stones;
    return { x, z, r, s: WIDE[shape] * Math.min(LARGEST, s), form: forms[k % forms.length]! };
  });
  const shown = fewer(all, quality, low);
  shown.forEach(({ x, z, s }, k) => {
    const { shape } = level[k]!;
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
