/** The island's ground. Local means metres from the island's centre. */
import { apart, asked, heightOf, here, measureOf, paint, splatOf, tint, tintTowards } from "../../base/ground";
import { lerp, segmentDist, smoothstep } from "../../base/numbers";
import type { GroundKind, RegionTerrain } from "../../world/terrain/types";
import { ISLAND, ISLAND_LAYOUT, ISLAND_REGION, ilhaSiteList, inIlha } from "../rules/layout";
import type { IslandSiteEntry } from "../rules/types";

/**
 * These places are in the island's local metres. The painters and `ilhaGround` work from world
 * metres and take `ISLAND.x` and `ISLAND.z` off before they compare.
 */
const { shore, casa, morro, lagoa, pier, caminhos } = ISLAND_LAYOUT;

const distTo = (x: number, z: number, place: { readonly x: number; readonly z: number }): number => {
  const dx = x - place.x;
  const dz = z - place.z;
  return Math.sqrt(dx * dx + dz * dz);
};

/** Where the beach meets the grass, in the shore's measure. */
export const BEACH_LINE = 0.84;

/**
 * Whole multiples of the angle let the coast close on itself where `atan2` jumps from π to -π. The
 * weights add up to 1, so the result stays between -1 and 1 and moves the shore line by at most 7
 * percent.
 */
const shoreWobble = (angle: number): number =>
  0.5 * Math.sin(3 * angle + 1.3) + 0.3 * Math.sin(5 * angle + 0.7) + 0.2 * Math.sin(9 * angle + 2.1);

/** A gentle undulation. */
const ilhaWave = (x: number, z: number): number =>
  (Math.sin(0.21 * x + 1.7) * Math.cos(0.17 * z - 0.4) + Math.sin(0.07 * x - 0.09 * z + 2.2)) * 0.5;

/** 0 in the middle, 1 on the shore line, above 1 at sea. Local. */
export const shoreMetric = measureOf(() => {
  const { x, z } = asked;
  const ex = x / shore.a;
  // The two sides of z = 0 have depths of their own. At z = 0 this term is 0 for both, so they
  // join without a seam.
  const ez = z / (z < 0 ? shore.bn : shore.bs);
  asked.answer = Math.sqrt(ex * ex + ez * ez) / (1 + 0.07 * shoreWobble(Math.atan2(z, x)));
});

/** Distance to the path from the house to the pier. Local. */
export const pierPathDist = (x: number, z: number): number => segmentDist(x, z, casa.x, 5, pier.a.x, pier.a.z);

/** Distance to the nearest of the other paths. Local. */
export function ilhaPathDist(x: number, z: number): number {
  // With no paths the answer stays Infinity, and the callers' `<` tests then find no path.
  let nearest = Infinity;
  for (const path of caminhos) {
    const d = segmentDist(x, z, path[0], path[1], path[2], path[3]);
    if (d < nearest) nearest = d;
  }
  return nearest;
}

/**
 * Built once for level 3, the highest, so paint and ground kind do not change when the island
 * rises a level.
 */
const SITES: readonly IslandSiteEntry[] = ilhaSiteList(3);

/** The site that holds a local point, locked or not. */
export function siteAt(x: number, z: number): IslandSiteEntry | null {
  for (const site of SITES) {
    if (Math.abs(x - site.x) <= site.lado / 2 && Math.abs(z - site.z) <= site.lado / 2) return site;
  }
  return null;
}

/** Local metres in, height out. */
export const ilhaHeight = heightOf(layIsland, bankPier);

function layIsland(): void {
  const m = shoreMetric(here.x, here.z);
  // At m = 1 this gives 0.15, the height at which `shapeLand` begins, so sea bed and beach meet.
  // The bottom of -6.5 is reached at about m = 1.28.
  if (m > 1) here.h = Math.max(-6.5, 0.15 - (m - 1) * 24);
  else shapeLand();
}

/**
 * Relies on `layIsland` having just asked `shoreMetric`: the measure is read from the shared
 * `asked`, so another measure asked in between would bend the land.
 */
const shapeLand = apart(() => {
  const { x, z } = here;
  const m = asked.answer; // the shore's measure of this point
  if (m > BEACH_LINE) here.h = lerp(0.15, 1.05, smoothstep(1, BEACH_LINE, m));
  else here.h = lerp(1.05, 1.7 + 0.22 * ilhaWave(x, z), smoothstep(BEACH_LINE, 0.74, m));
  // The second fade ends the hill at m = 0.97, so it cannot lift the shore line. Order matters
  // from here on: the pond cuts into what the hill raised, and the yard is levelled last.
  here.h += morro.h * smoothstep(1.3, 0.15, distTo(x, z, morro) / morro.r) * smoothstep(0.97, 0.8, m);
  if (distTo(x, z, lagoa) < 1.5 * lagoa.r) digPond();
  here.h = lerp(here.h, 1.75, smoothstep(12, 7, distTo(x, z, casa)));
});

const digPond = apart(() => {
  const { x, z } = here;
  // 0 at 1.5 radii, where the caller's test stops, so the bank starts without a step; 1 from 0.55
  // radii inward.
  const w = smoothstep(1.5, 0.55, distTo(x, z, lagoa) / lagoa.r);
  here.h = lerp(here.h, -1.9 + 0.2 * ilhaWave(2 * x, 2 * z), w);
});

/** The causeway under the pier, from 3 m inland. */
function bankPier(): void {
  const toPier = segmentDist(here.x, here.z, pier.a.x, pier.a.z - 3, pier.b.x, pier.b.z);
  // The crest is 0.5 up to 1.2 m from the line and falls to -1.3 at 2.4 m. Taking the maximum
  // leaves higher land as it is.
  if (toPier < 2.4) here.h = Math.max(here.h, 0.5 - 1.8 * smoothstep(1.2, 2.4, toPier));
}

/** World metres. Noise frays the edges of paths and yard. */
export const ilhaSplat = splatOf(paintLand, paintPaths, paintSites);

function paintLand(): void {
  const { h, coarse, fine } = here;
  const x = here.x - ISLAND.x;
  const z = here.z - ISLAND.z;
  // Sand starts to show at 1.05, the height the beach reaches at `BEACH_LINE`, and is full at
  // 0.35.
  const shoreSand = smoothstep(1.05, 0.35, h);
  const bare = smoothstep(1.1, 0.5, distTo(x, z, morro) / morro.r);
  // Plain assignments, while the later painters add and multiply: this one has to run first.
  paint.grass = (1.15 + 0.3 * fine) * (1 - shoreSand) * (1 - 0.55 * bare);
  paint.dirt = (0.12 + 0.6 * smoothstep(0.62, 0.8, coarse)) * (1 - shoreSand) + 0.5 * bare;
  paint.rock = bare * (0.6 + 0.9 * coarse);
  paint.sand = 2.2 * shoreSand;
  paint.light = 0.86 + 0.2 * fine;
  tint(0.86, 0.94, 0.8);
  tintTowards(0.78, 0.76, 0.72, shoreSand);
}

function paintPaths(): void {
  const { h, fine } = here;
  // Leaves the lower beach and the causeway, whose crest is 0.5, without a painted path.
  if (h <= 0.6) return;
  const x = here.x - ISLAND.x;
  const z = here.z - ISLAND.z;
  const toPier = pierPathDist(x, z);
  if (toPier < 2.2) {
    // At a `fine` of 0.5 the noise adds nothing: 1.5 m from the path k is then 0.5, which adds 1.1
    // dirt and halves the grass.
    const k = smoothstep(2.2, 0.8, toPier + 0.8 * (fine - 0.5));
    paint.dirt += 2.2 * k;
    paint.grass *= 1 - k;
  }
  const toPath = ilhaPathDist(x, z);
  if (toPath < 1.8) {
    const k = smoothstep(1.8, 0.6, toPath + 0.7 * (fine - 0.5));
    paint.dirt += 1.9 * k;
    paint.grass *= 1 - 0.9 * k;
  }
}

/** The yard, the sites and the pond's bank. */
function paintSites(): void {
  const { h, fine } = here;
  const x = here.x - ISLAND.x;
  const z = here.z - ISLAND.z;
  const toHouse = distTo(x, z, casa);
  if (toHouse < 8.5) {
    const k = smoothstep(8.5, 6.5, toHouse + 1.5 * (fine - 0.5));
    paint.paving += 1.8 * k;
    paint.grass *= 1 - k;
    paint.dirt *= 1 - 0.6 * k;
  }
  const site = siteAt(x, z);
  if (site?.tipo === "plant") {
    paint.dirt += 2.6; // tilled earth
    paint.grass *= 0.08;
    tint(0.62, 0.52, 0.42);
  } else if (site?.tipo === "curral") {
    paint.dirt += 1.3;
    paint.grass *= 0.45;
  } else if (site) {
    // Only a station's site is left for this branch.
    paint.paving += 0.8;
    paint.dirt += 0.6;
    paint.grass *= 0.3;
  }
  const toPond = distTo(x, z, lagoa) / lagoa.r;
  // Distance counts in pond radii here. The height test keeps the bank's earth off the deeper bed.
  if (toPond < 1.6 && h > -0.2) {
    const k = smoothstep(1.6, 1, toPond);
    paint.dirt += 1.4 * k;
    paint.grass *= 1 - 0.5 * k;
    tintTowards(0.6, 0.6, 0.5, k);
  }
}

/** World metres. */
export function ilhaGround(wx: number, wz: number, h: number): GroundKind {
  const x = wx - ISLAND.x;
  const z = wz - ISLAND.z;
  // The first match wins. Sand is tested before dirt, so a path that crosses ground lower than 1
  // counts as sand.
  if (h < -0.05) return "water";
  // 7.5 m is the middle of the yard's painted fade from 8.5 to 6.5. The causeway is still about
  // 0.37 high 1.4 m from the pier, so the water test does not catch it.
  if (segmentDist(x, z, pier.a.x, pier.a.z, pier.b.x, pier.b.z) < 1.4 || distTo(x, z, casa) < 7.5) return "stone";
  if (h < 1) return "sand";
  if (pierPathDist(x, z) < 1.4 || ilhaPathDist(x, z) < 1.1 || siteAt(x, z)) return "dirt";
  return distTo(x, z, morro) < 0.7 * morro.r ? "gravel" : "grass";
}

/**
 * The members differ in their frame: `height` takes local metres, `planked`, `ground` and `splat`
 * world metres.
 */
export const ilhaTerrain: RegionTerrain = {
  key: ISLAND_REGION.key,
  cx: ISLAND_REGION.cx,
  inBand: inIlha,
  height: ilhaHeight,
  grows: "meadow",
  planked: (x, z) => segmentDist(x - ISLAND.x, z - ISLAND.z, pier.a.x, pier.a.z, pier.b.x, pier.b.z) < 1.6,
  ground: ilhaGround,
  splat: ilhaSplat,
};
