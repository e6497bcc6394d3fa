/** Basalt that stands by itself on the heath: a few columns, or a whole bank of them. */
import type { Object3D } from "three";
import type { BoulderRecord } from "../../types";
import type { Placed, Upright } from "../near-things";
import type { Site } from "../site";
import { columns } from "./columns";

/** Half a boulder's width from its size, and how many columns it has across. */
const SIZES = {
  large: { wide: 1.6 / 2.6, across: 7 },
  middle: { wide: 1.2 / 1.6, across: 5 },
  small: { wide: 0.63, across: 3 },
} as const;

/** Half as wide as 1, and lowest toward the camera: a heap, a wall that has broken off, or a bank with one high end. */
function bank(seed: number, across: number): Upright {
  const [wide, deep, east] = (
    [
      [1, 1, 0],
      [1.05, 0.6, 0.1],
      [0.9, 0.8, -0.5],
      [0.7, 1, 0.2],
    ] as const
  )[seed % 4]!;
  const made = {
    ...{ seed, r: 1.15 / across, wide: across + 1, deep: across + 1 },
    high(x: number, z: number): number {
      const away = Math.hypot((x + 0.1) / wide, z / deep);
      const rise = Math.hypot((x - east) / wide, (z + 0.2) / deep);
      return away > 0.98 ? 0 : 0.2 + (0.75 - 0.35 * z) * Math.max(0, 1 - rise ** 1.5);
    },
  };
  return {
    pieces: [[columns(made), "basalt"]],
    far: [[columns({ ...made, plain: true }), "basalt"]],
    reach: 1,
    tread: { wide: 1, high: 0.8 },
    lean: 0.06,
  };
}

const dropped = new WeakMap<Object3D, readonly Placed[]>();

/** Sets down their obstacles. `bouldersIn` hands the boulders to whoever draws the heath's things. */
export function dropBoulders({ world, grp, rng, drawn }: Site, boulders: readonly BoulderRecord[]): void {
  const forms = Object.fromEntries(
    Object.entries(SIZES).map(([name, { across }]) => [name, [3, 8, 14, 21, 26].map((seed) => bank(seed, across))]),
  ) as Record<keyof typeof SIZES, Upright[]>;
  const placed = boulders.map(({ x, z, s, r }, k): Placed => {
    const size = s > 2.2 ? "large" : s > 1.4 && rng() < 0.35 ? "middle" : "small";
    const wide = SIZES[size].wide * s;
    if (wide > 0.8) world.grid.add(x, z, wide, "rock");
    // Toward the camera they stay low.
    return { x, z, r: 0.7 * Math.sin(r), s: wide, form: forms[size][k % 5]! };
  });
  // Of the small ones few are drawn: none on a steep slope, where nothing but its corners would look out of the ground.
  const shows = ({ x, z, s }: Placed, k: number): boolean =>
    s > 0.8 || (k % 3 === 0 && Math.abs(drawn(x, z - s) - drawn(x, z + s)) < 0.7 * s);
  dropped.set(grp, placed.filter(shows));
}

export const bouldersIn = ({ grp }: Site): readonly Placed[] => dropped.get(grp) ?? [];
