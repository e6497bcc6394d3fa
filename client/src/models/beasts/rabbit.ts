import type { Model } from "../types";
import { assembleBeast, bakeBeast, type Look } from "./beast";
import { QUAD_INDEX, quadSkeleton } from "./quad-skeleton";

const MEASURES = { legH: 0.14, len: 0.42, w: 0.07 };
const FUR: Look = { color: 0xb9a58a };

/** The small four-legged animal: a rabbit. */
export function makeSmallQuadModel(key: string, scale: number): Model {
  const bones = quadSkeleton(MEASURES);
  const geometry = bakeBeast(key, bones, QUAD_INDEX, (put, g) => {
    put("body", g.ball(0.16, 12, 9), { ...FUR, scale: [0.9, 0.95, 1.25], pos: [0, 0.01, -0.02] });
    put("chest", g.ball(0.11, 10, 8), FUR);
    put("head", g.ball(0.085, 12, 9), { ...FUR, scale: [0.9, 0.95, 1.15] });
    put("head", g.ball(0.04, 8, 6), { color: 0xe8ddcc, pos: [0, -0.025, 0.07] });
    put("head", g.ball(0.012, 6, 4), { q: 0, color: 0x8a5a50, pos: [0, -0.008, 0.108] });
    for (const side of [-1, 1]) {
      put("head", g.capsule(0.026, 0.15, 7), {
        ...FUR,
        pos: [side * 0.035, 0.14, -0.035],
        rot: [-0.3, 0, -side * 0.16],
        scale: [1, 1, 0.6],
      });
      put("head", g.ball(0.017, 6, 5), { q: 0, color: 0x0a0a0a, rough: 0.2, pos: [side * 0.062, 0.02, 0.05] });
      // Haunches: a rabbit sits on them.
      put("body", g.ball(0.09, 8, 6), { ...FUR, pos: [side * 0.09, -0.04, -0.11], scale: [0.7, 1, 1.1] });
    }
    put("tail", g.ball(0.05, 7, 5), { color: 0xe8ddcc, pos: [0, 0.02, -0.05] });
    for (const leg of ["fl", "fr", "bl", "br"]) {
      const hind = leg.startsWith("b");
      put(`${leg}u`, g.capsule(0.03, 0.05, 6), { ...FUR, pos: [0, -0.04, 0] });
      put(`${leg}l`, g.capsule(0.022, 0.05, 6), { ...FUR, pos: [0, -0.055, 0.01] });
      put(`${leg}l`, g.ball(0.024, 6, 5), {
        ...FUR,
        pos: [0, hind ? -0.094 : -0.104, hind ? 0.04 : 0.02],
        scale: [1, 0.7, hind ? 2.4 : 1.5],
      });
    }
  });
  return assembleBeast({
    kind: "quad",
    sub: key,
    bones,
    geometry,
    scale,
    height: MEASURES.legH + 0.5,
    shadow: 0.3,
    bodyY: 0.2,
  });
}
