/** Stones that somebody set upright, and sometimes carved. */
import type { BufferGeometry } from "three";
import { type Cut, hewn } from "../../render/geometry/hewn";
import { mergeGeos } from "../../render/geometry/merge";
import { boxes, cylinder, sphere } from "../../render/geometry/round-shapes";

/** How far a standing stone's broad sides are from its middle, at its foot and at its head. */
const MENHIR_SIDE = [0.42, 0.32] as const;

/** What a standing stone has broken along: a broad foot, a slanting head, and corners that the frost has taken. */
function menhirCuts(high: number, k: number, more = 0): Cut[] {
  const [turn, slant] = [0.08 * Math.sin(2.3 * k), 0.3 * Math.sin(1.7 * k + 1)];
  const narrower = 0.2 / high;
  const thinner = (MENHIR_SIDE[0] - MENHIR_SIDE[1]) / high;
  const chip = (x: number, y: number, z: number, deep: number): Cut => [
    ...([x, y, z] as const),
    0.38 * Math.abs(x) + y * high + 0.32 * Math.abs(z) - deep + more,
  ];
  return [
    [1, narrower, turn, 0.58 + more],
    [-1, narrower, turn, 0.6 + more],
    [0, thinner, 1, MENHIR_SIDE[0] + more],
    [0, thinner, -1, MENHIR_SIDE[0] + more],
    [slant, 1, 0.12, high - 0.06 + more],
    chip(Math.sin(k) > 0 ? 1 : -1, 0.8, 0.5, 0.42),
    chip(Math.sin(k) > 0 ? -0.7 : 0.7, 0.3, 0.9, 0.26),
    chip(0.6, 0.4, -0.9, 0.3),
  ];
}

/** A standing stone: no side like another. */
export const menhir = (high: number, k: number): BufferGeometry =>
  hewn([...menhirCuts(high, k), [0, -1, 0, 0]], { edge: 0.05, seed: 3 });

/** Lays a sign on the face of such a stone. */
export const onMenhir = (sign: BufferGeometry, high: number): BufferGeometry =>
  sign
    .deleteAttribute("color")
    .rotateX((MENHIR_SIDE[1] - MENHIR_SIDE[0]) / high)
    .translate(0, 0, MENHIR_SIDE[0]);

/** The moss on the head of the same stone. */
export const menhirMoss = (high: number, k: number): BufferGeometry =>
  hewn([...menhirCuts(high, k, 0.03), [0.5 * Math.cos(k), -1, 0.4, 0.34 - high]], { plain: true, seed: 4 });

/** A warrior of stone, worn by wind, who looks toward +z with a cup in his hands. `high` is about his crown. */
export function stoneWarrior(high: number, k: number): BufferGeometry {
  const neck = 0.76 * high;
  const face = neck + 0.3;
  return mergeGeos([
    menhir(neck, k).deleteAttribute("color"),
    sphere(0.31, 10, 8).scale(0.95, 1.2, 0.86).translate(0, face, 0),
    boxes(
      1,
      ...([
        [0.44, 0.07, 0.12, 0, face + 0.1, 0.2],
        [0.09, 0.22, 0.12, 0, face - 0.02, 0.25],
        [0.32, 0.05, 0.1, 0, face - 0.15, 0.22],
        [0.74, 0.13, 0.16, 0, 0.6 * neck, 0.34],
        [0.13, 0.5, 0.2, -0.42, 0.74 * neck, 0.2],
        [0.13, 0.5, 0.2, 0.42, 0.74 * neck, 0.2],
        [1.08, 0.12, 0.74, 0, 0.38 * neck, 0],
      ] as const),
    ),
    cylinder(0.1, 0.07, 0.2, 8).translate(0, 0.6 * neck + 0.14, 0.4),
  ])!;
}
