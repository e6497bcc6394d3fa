/** Standing water on ground that lies too high for the swamp's own: black, still, and no deeper than a boot. */
import { TAU } from "../../../base/numbers";
import { makeRng } from "../../../base/random";
import { within } from "../../gathering-spots";
import { distTo } from "../../terrain/regions/shared";
import { SWAMP_PLACES, swampHeight } from "../../terrain/regions/swamp";
import type { Circle } from "../../types";
import type { Placed } from "../near-things";
import { layPools } from "../puddles";
import type { Site } from "../site";
import { AFLOAT } from "./scenes";

const SEED = 23047;

const { post, crypt, lair, gate, exit } = SWAMP_PLACES;

/** Local metres. Those that the places need; whatever the swamp has besides comes from chance. */
const PLACED: readonly Circle[] = [
  { x: post.x + 9, z: post.z - 8, r: 5 },
  { x: post.x - 9, z: post.z + 9, r: 3.6 },
  { x: post.x + 6, z: post.z + 13, r: 3.2 },
  { x: 100, z: 32, r: 6.5 },
  { x: 93, z: 43, r: 4.2 },
  { x: 107, z: 47, r: 3.8 },
  { x: crypt.x, z: crypt.z - 1, r: 6 },
  { x: crypt.x + 8, z: crypt.z + 7, r: 3.4 },
  { x: lair.x - 5, z: lair.z - 8, r: 5 },
  { x: lair.x + 10, z: lair.z + 4, r: 4 },
  { x: gate.x + 12, z: -5, r: 3.6 },
  { x: gate.x + 17, z: 6, r: 4.4 },
  { x: exit.x - 15, z: exit.z + 6, r: 4 },
];

const slope = (x: number, z: number, r: number): number => {
  const heights = [0, 1, 2, 3].map((k) =>
    swampHeight(x + r * Math.cos((k * TAU) / 4), z + r * Math.sin((k * TAU) / 4)),
  );
  return (Math.max(...heights) - Math.min(...heights)) / r;
};

function scatterPools(needed: readonly Circle[]): Circle[] {
  const rng = makeRng(SEED);
  const pools = [...PLACED, ...needed];
  for (let tries = 0; tries < 9000 && pools.length < 170; tries++) {
    const [x, z, r] = [within(rng, 142), within(rng, 142), 1.4 + 3.8 * rng() ** 1.5];
    const h = swampHeight(x, z);
    if (h < 0.1 || h > 3 || slope(x, z, r) > 0.16) continue;
    if (pools.some((other) => distTo(x, z, other) < r + other.r + 0.8)) continue;
    pools.push({ x, z, r });
  }
  return pools;
}

/** What lies in water has some wherever chance has set it down, unless the swamp's own is there. */
export function buildPools(site: Site, things: readonly Placed[]): void {
  const afloat = things.flatMap(({ x, z, s, form }) =>
    AFLOAT.has(form) && site.drawn(x, z) > 0.05 ? [{ x: x - site.frame.cx, z: z + 0.3, r: 3.1 * s }] : [],
  );
  layPools(site, scatterPools(afloat), 0x1d1c14, 0x4c4229);
}
