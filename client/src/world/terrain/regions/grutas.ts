/** Grutas da Maré: six dark chambers and their tunnels, with pools of sea water. The rock around them is high ground. */
import { fbm } from "../../../base/noise";
import { lerp, smoothstep } from "../../../base/numbers";
import type { Circle, RegionFrame, SplatSample } from "../../types";
import { distTo, makeTrack, trackDist, writeTint, writeWeights } from "./shared";

export const GRUTAS: RegionFrame = { key: "grutas", name: "Grutas da Maré", cx: -7000, cz: 0, half: 72, tier: 2 };

/** The cave's band lies west of this x. */
export const GRUTAS_MAX_X = -6500;

/** Local metres. */
export const GRUTAS_CHAMBERS = {
  /** Entry: shrine, exit, daylight. */
  E: { x: -48, z: 48, r: 8 },
  A: { x: -22, z: 22, r: 12 },
  B: { x: 28, z: 40, r: 10 },
  C: { x: -5, z: -18, r: 13 },
  /** The hall of the Mãe-das-Marés. */
  D: { x: 34, z: -36, r: 16 },
  F: { x: -46, z: -30, r: 9 },
};

export const GRUTAS_TUNNELS = ["EA", "AB", "AC", "CF", "CD"] as const;

export const GRUTAS_POOLS: readonly Circle[] = [
  { x: -9, z: -24, r: 4.5 },
  { x: 42, z: -44, r: 6 },
  { x: -50, z: -34, r: 3 },
];

const chambers: readonly Circle[] = Object.values(GRUTAS_CHAMBERS);

const tunnels = makeTrack(
  GRUTAS_TUNNELS.map((ends) => {
    const [from, to] = [...ends].map((name) => GRUTAS_CHAMBERS[name as keyof typeof GRUTAS_CHAMBERS]);
    return from && to ? [from.x, from.z, to.x, to.z] : [0, 0, 1, 0];
  }),
);

/** Distance to the cave's wall, local metres: negative inside. */
export function grutasField(x: number, z: number): number {
  let d = trackDist(tunnels, x, z) - 3.3 * (0.9 + 0.35 * fbm(0.08 * x + 5, 0.08 * z, 2));
  for (const chamber of chambers) {
    const toCentre = distTo(x, z, chamber);
    // The walls bulge by 12 % at most: farther chambers cannot be the nearest.
    if (toCentre - 1.12 * chamber.r >= d) continue;
    const lobes = 1 + 0.12 * Math.sin(3 * Math.atan2(z - chamber.z, x - chamber.x) + chamber.x);
    d = Math.min(d, toCentre - chamber.r * lobes);
  }
  return d;
}

/** Whether a world point lies inside the cave. Nobody steps out of it, not even a ghost. */
export const insideGrutas = (x: number, z: number): boolean => grutasField(x - GRUTAS.cx, z - GRUTAS.cz) < -0.25;

/** Floor and rock, local metres in, height out. */
export function grutasHeight(x: number, z: number): number {
  let h = 0.6 + 0.5 * (fbm(0.15 * x + 1, 0.15 * z - 2, 2) - 0.5);
  for (const pool of GRUTAS_POOLS) {
    const q = distTo(x, z, pool) / pool.r;
    if (q < 1) h = lerp(h, -0.75, smoothstep(1, 0.45, q));
  }
  const rock = smoothstep(-0.4, 1.8, grutasField(x, z));
  return rock > 0 ? h + rock * (3.1 + 1.2 * fbm(0.12 * x, 0.12 * z, 2)) : h;
}

export function grutasSplat(_x: number, _z: number, h: number, out: SplatSample, coarse: number, fine: number): void {
  const wet = 1.4 * smoothstep(0.15, -0.5, h);
  const light = 0.9 + 0.2 * fine;
  if (h > 1.4) {
    writeWeights(out, 0, 0.2, 2.2, 0, wet);
    writeTint(out, 0.2 * light, 0.215 * light, 0.23 * light);
  } else {
    writeWeights(out, 0, 0.6 + 0.4 * fine, 1.1 + 0.6 * coarse, 0, wet);
    writeTint(out, 0.27 * light, 0.3 * light, 0.31 * light);
  }
}
