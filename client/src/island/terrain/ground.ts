/** The island's ground. Local means metres from the island's centre. */
import { lerp, segmentDist, smoothstep } from "../../base/numbers";
import type { GroundKind, RegionTerrain, SplatSample } from "../../world/types";
import { ISLAND, ISLAND_LAYOUT, ISLAND_REGION, ilhaSiteList, inIlha } from "../rules/layout";
import type { IslandSiteEntry } from "../types";

const { shore, casa, morro, lagoa, pier, caminhos } = ISLAND_LAYOUT;

const distTo = (x: number, z: number, place: { readonly x: number; readonly z: number }): number => {
  const dx = x - place.x;
  const dz = z - place.z;
  return Math.sqrt(dx * dx + dz * dz);
};

/** Where the beach meets the grass, in the shore's measure. */
export const BEACH_LINE = 0.84;

const shoreWobble = (angle: number): number =>
  0.5 * Math.sin(3 * angle + 1.3) + 0.3 * Math.sin(5 * angle + 0.7) + 0.2 * Math.sin(9 * angle + 2.1);

/** A gentle undulation. */
const ilhaWave = (x: number, z: number): number =>
  (Math.sin(0.21 * x + 1.7) * Math.cos(0.17 * z - 0.4) + Math.sin(0.07 * x - 0.09 * z + 2.2)) * 0.5;

/** 0 in the middle, 1 on the shore line, above 1 at sea. Local. */
export function shoreMetric(x: number, z: number): number {
  const ex = x / shore.a;
  const ez = z / (z < 0 ? shore.bn : shore.bs);
  return Math.sqrt(ex * ex + ez * ez) / (1 + 0.07 * shoreWobble(Math.atan2(z, x)));
}

/** Distance to the path from the house to the pier. Local. */
export const pierPathDist = (x: number, z: number): number => segmentDist(x, z, casa.x, 5, pier.a.x, pier.a.z);

/** Distance to the nearest of the other paths. Local. */
export function ilhaPathDist(x: number, z: number): number {
  let nearest = Infinity;
  for (const path of caminhos) {
    const d = segmentDist(x, z, path[0], path[1], path[2], path[3]);
    if (d < nearest) nearest = d;
  }
  return nearest;
}

const SITES: readonly IslandSiteEntry[] = ilhaSiteList(3);

/** The site that holds a local point, locked or not. */
export function siteAt(x: number, z: number): IslandSiteEntry | null {
  for (const site of SITES) {
    if (Math.abs(x - site.x) <= site.lado / 2 && Math.abs(z - site.z) <= site.lado / 2) return site;
  }
  return null;
}

function shoreHeight(x: number, z: number, m: number): number {
  if (m > 1) return Math.max(-6.5, 0.15 - (m - 1) * 24);
  if (m > BEACH_LINE) return lerp(0.15, 1.05, smoothstep(1, BEACH_LINE, m));
  return lerp(1.05, 1.7 + 0.22 * ilhaWave(x, z), smoothstep(BEACH_LINE, 0.74, m));
}

/** Local metres in, height out. */
export function ilhaHeight(x: number, z: number): number {
  const m = shoreMetric(x, z);
  let h = shoreHeight(x, z, m);
  const toHill = distTo(x, z, morro) / morro.r;
  if (toHill < 1.3 && m < 0.97) h += morro.h * smoothstep(1.3, 0.15, toHill) * smoothstep(0.97, 0.8, m);
  const toPond = distTo(x, z, lagoa) / lagoa.r;
  if (toPond < 1.5) h = lerp(h, -1.9 + 0.2 * ilhaWave(2 * x, 2 * z), smoothstep(1.5, 0.55, toPond));
  const toHouse = distTo(x, z, casa);
  if (toHouse < 12) h = lerp(h, 1.75, smoothstep(12, 7, toHouse));
  if (z > 33) {
    // The causeway under the pier, from 3 m inland.
    const toPier = segmentDist(x, z, pier.a.x, pier.a.z - 3, pier.b.x, pier.b.z);
    if (toPier < 2.4) h = Math.max(h, 0.5 - 1.8 * smoothstep(1.2, 2.4, toPier));
  }
  return h;
}

/** World metres. Noise frays the edges of paths and yard. */
export function ilhaSplat(wx: number, wz: number, h: number, out: SplatSample, coarse: number, fine: number): void {
  const x = wx - ISLAND.x;
  const z = wz - ISLAND.z;
  let grass = 1.15 + 0.3 * fine;
  let dirt = 0.12 + 0.6 * smoothstep(0.62, 0.8, coarse);
  let rock = 0;
  let paving = 0;
  let sand = 0;
  let r = 0.86;
  let g = 0.94;
  let b = 0.8;
  if (h < 1.05) {
    const k = smoothstep(1.05, 0.35, h);
    sand = 2.2 * k;
    grass *= 1 - k;
    dirt *= 1 - k;
    r = lerp(r, 0.78, k);
    g = lerp(g, 0.76, k);
    b = lerp(b, 0.72, k);
  }
  const toHill = distTo(x, z, morro) / morro.r;
  if (toHill < 1.1) {
    const k = smoothstep(1.1, 0.5, toHill);
    rock += k * (0.6 + 0.9 * coarse);
    dirt += 0.5 * k;
    grass *= 1 - 0.55 * k;
  }
  const toPierPath = pierPathDist(x, z);
  if (toPierPath < 2.2 && h > 0.6) {
    const k = smoothstep(2.2, 0.8, toPierPath + 0.8 * (fine - 0.5));
    dirt += 2.2 * k;
    grass *= 1 - k;
  }
  const toPath = ilhaPathDist(x, z);
  if (toPath < 1.8 && h > 0.6) {
    const k = smoothstep(1.8, 0.6, toPath + 0.7 * (fine - 0.5));
    dirt += 1.9 * k;
    grass *= 1 - 0.9 * k;
  }
  const toHouse = distTo(x, z, casa);
  if (toHouse < 8.5) {
    const k = smoothstep(8.5, 6.5, toHouse + 1.5 * (fine - 0.5));
    paving += 1.8 * k;
    grass *= 1 - k;
    dirt *= 1 - 0.6 * k;
  }
  const site = siteAt(x, z);
  if (site?.tipo === "plant") {
    dirt += 2.6; // tilled earth
    grass *= 0.08;
    r = 0.62;
    g = 0.52;
    b = 0.42;
  } else if (site?.tipo === "curral") {
    dirt += 1.3;
    grass *= 0.45;
  } else if (site) {
    paving += 0.8;
    dirt += 0.6;
    grass *= 0.3;
  }
  const toPond = distTo(x, z, lagoa) / lagoa.r;
  if (toPond < 1.6 && h > -0.2) {
    const k = smoothstep(1.6, 1, toPond);
    dirt += 1.4 * k;
    grass *= 1 - 0.5 * k;
    r = lerp(r, 0.6, k);
    g = lerp(g, 0.6, k);
    b = lerp(b, 0.5, k);
  }
  const light = 0.86 + 0.2 * fine;
  out.a[0] = grass;
  out.a[1] = dirt;
  out.a[2] = rock;
  out.a[3] = paving;
  out.s = sand;
  out.t[0] = r * light;
  out.t[1] = g * light;
  out.t[2] = b * light;
}

/** World metres. */
export function ilhaGround(wx: number, wz: number, h: number): GroundKind {
  const x = wx - ISLAND.x;
  const z = wz - ISLAND.z;
  if (h < -0.05) return "water";
  if (segmentDist(x, z, pier.a.x, pier.a.z, pier.b.x, pier.b.z) < 1.4 || distTo(x, z, casa) < 7.5) return "stone";
  if (h < 1) return "sand";
  if (pierPathDist(x, z) < 1.4 || ilhaPathDist(x, z) < 1.1 || siteAt(x, z)) return "dirt";
  return distTo(x, z, morro) < 0.7 * morro.r ? "gravel" : "grass";
}

export const ilhaTerrain: RegionTerrain = {
  key: ISLAND_REGION.key,
  cx: ISLAND_REGION.cx,
  inBand: inIlha,
  height: ilhaHeight,
  ground: ilhaGround,
  splat: ilhaSplat,
};
