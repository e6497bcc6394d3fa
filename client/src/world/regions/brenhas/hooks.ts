/** The woods' own shape: hooks and hanging roots. Boughs reach over the ways, and one walks past arches of root. */
import { BRENHAS, BRENHAS_ROADS, brenhasHeight, brenhasRoadDist } from "../../terrain/regions/brenhas";
import type { GroundPoint } from "../../types";
import type { Site } from "../site";
import { type Placed, standThrees, type ThreesPlan, type Upright, type UprightLook } from "../threes";
import { hook, rootArch } from "../wood-shapes";
import { blocked, GIRTH, onFreeWay, type Trunk } from "./scatter";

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

/** Hooks stand in threes where the forest is open, too: `trees` are all trunks and whatever one can gather. */
const glades = (trees: readonly GroundPoint[]): ThreesPlan => ({
  ...LOOK,
  ...{ seed: 740871, ways: BRENHAS_ROADS, half: 190, open: [17, 13], taken: () => trees },
  kinds: () => [
    {
      share: 1,
      tall: [5, 9, 14].map((seed, k) => bough(5 + 0.6 * k, seed, 0.45)),
      leaning: [{ pieces: [[rootArch(3.4, 2, 0.2), "bark"]], reach: 0 }],
      fallen: [bough(2.2, 21, 0.4), { pieces: [[rootArch(2.4, 0.9, 0.16), "bark"]], reach: 0 }],
    },
  ],
  free(x, z, pad) {
    const h = brenhasHeight(x, z);
    return h > 0.4 && h < 24 && !blocked(x, z, pad) && !onFreeWay(x, z);
  },
});

const bough = (high: number, seed: number, reach = 0): Upright => ({
  ...{ pieces: [[hook(high, 0.12 + 0.05 * high, seed), "bark"]], reach },
});

/** Draws the trunks that have bent, and sets up hooks and arches of root wherever none of them stands. */
export function growHooks(site: Site, trunks: readonly Trunk[], taken: readonly GroundPoint[]): void {
  const high = [3, 7, 12].map((seed, k) => bough(5.2 + 0.7 * k, seed));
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
  standThrees(site, glades(taken), placed);
}
