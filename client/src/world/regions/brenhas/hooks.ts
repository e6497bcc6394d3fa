/** The woods' own shape: hooks and hanging roots. Boughs reach over the ways, and one walks past arches of root. */
import { BRENHAS, brenhasRoadDist } from "../../terrain/regions/brenhas";
import type { Site } from "../site";
import { type Placed, raiseUprights, type Upright, type UprightLook } from "../threes";
import { hook, rootArch } from "../uprights";
import { GIRTH, type Trunk } from "./scatter";

const LOOK: UprightLook = {
  name: "woods hooks",
  tones: { bark: { side: [0.42, 0.29, 0.21], top: [0.42, 0.52, 0.24] } },
};

const dice = (x: number, z: number): number => {
  const value = 0.37 * x + 0.71 * z;
  return value - Math.floor(value);
};

/** Metres from the middle of a way within which most of the old trunks have bent toward its light. */
const LIGHT = 10;

/** Which of the trunks that nobody fells have not grown straight. The same on all devices. */
export function isBent({ x, z }: Trunk): boolean {
  const far = brenhasRoadDist(x - BRENHAS.cx, z);
  return dice(x, z) < (far < LIGHT ? 0.75 : 0.5);
}

/** The direction from a local point to the nearest way. */
function toWay(x: number, z: number): number {
  const here = brenhasRoadDist(x, z);
  return Math.atan2(here - brenhasRoadDist(x + 0.5, z), here - brenhasRoadDist(x, z + 0.5));
}

export function bendTrunks(site: Site, trunks: readonly Trunk[]): void {
  const high = [3, 7, 12].map(
    (seed, k): Upright => ({ pieces: [[hook(5.2 + 0.7 * k, 0.38, seed), "bark"]], reach: 0 }),
  );
  const arch: Upright = {
    pieces: [
      [rootArch(3.6, 2.2, 0.22), "bark"],
      [hook(3.4, 0.3, 17), "bark"],
    ],
    reach: 0,
  };
  const placed = trunks.map(({ x, z, r, s }): Placed => {
    site.world.grid.add(x, z, GIRTH * s, "tree");
    const [lx, turn] = [x - BRENHAS.cx, dice(z, x)];
    const byWay = brenhasRoadDist(lx, z) < LIGHT;
    const form = turn < 0.2 ? arch : high[Math.floor(29 * turn) % high.length]!;
    return { x, z, r: byWay ? toWay(lx, z) + 0.8 * (turn - 0.5) : r, s: 0.8 + 0.3 * s, form };
  });
  raiseUprights(site, LOOK, placed);
}
