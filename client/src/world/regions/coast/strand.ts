/** What lies where the waves end: whoever wades in the surf looks at it. */
import { makeRng } from "../../../base/random";
import { COAST, coastlineX } from "../../terrain/regions/coast";
import { type Placed, standInTheWay, type Upright } from "../near-things";
import type { Site } from "../site";
import { upturnedBoat } from "./hulls";
import { driftwood } from "./scenes";
import { boulders } from "./sea-stone";
import { WORN } from "./worn";

/**
 * A generator of its own keeps the strand the same each time, whatever else draws from the
 * region's.
 */
const SEED = 41151;

/** Each with its size. Neighbours are unlike each other. */
const FORMS: readonly (readonly [form: Upright, size: number])[] = [
  [boulders(1.2, 0.06, [5, 1.3, 1.7, 0, 0], [9, 0.6, 0.65, -1.4, 0.7], [16, 0.4, 0.35, -0.7, 1.3]), 1.05],
  [driftwood, 1.25],
  [boulders(1.2, 0, [12, 1.4, 1.2, 0, 0], [3, 0.7, 1.5, 1.2, -0.9], [21, 0.5, 0.4, 1.5, 0.5]), 1],
  [upturnedBoat, 1.05],
  [boulders(1, 0.1, [17, 1.15, 2, 0, 0], [8, 0.9, 0.7, 1.2, 0.7], [5, 0.4, 0.4, -1.1, 0.8]), 1],
  [driftwood, 1],
];

export function layStrand({ world, near }: Site): void {
  const rng = makeRng(SEED);
  const placed: Placed[] = [];
  // Steps of 8.5 to 11.5 m give some 31 to 42 spots.
  for (let k = 0, z = -176; z < 176; k++, z += 8.5 + 3 * rng()) {
    const x = coastlineX(z) + 0.9 * rng();
    const [r, [form, size]] = [rng() - 0.5, FORMS[k % FORMS.length]!];
    // WORN is asked in local x; only the placed thing gets COAST.cx added. The size is drawn only
    // for free spots, so a change to WORN also shifts everything further along z.
    if (WORN.free(x, z, 0.3)) placed.push({ x: COAST.cx + x, z, r, s: size * (0.9 + 0.2 * rng()), form });
  }
  standInTheWay(world.grid, placed);
  near.push(...placed);
}
