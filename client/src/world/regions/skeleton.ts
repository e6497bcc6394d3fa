/** What is left of a large beast: it sank on its belly, and earth closes round its ribs, its tail and its jaws. */
import type { BufferGeometry } from "three";
import { lerp } from "../../base/numbers";
import { assemble } from "../../render/geometry/assembly";
import { sphere } from "../../render/geometry/round-shapes";
import type { Upright } from "./near-things";
import { beastSkull, bough, type Point, smooth, together } from "./set-shapes";

/** Its backbone from the tail to the neck: it is highest over the shoulders. */
const BACK: readonly Point[] = [
  [-3.1, -0.6, 0.5],
  [-2.35, 0.2, 0.22],
  [-1.5, 0.86, 0.04],
  [-0.6, 1.26, -0.04],
  [0.35, 1.42, 0],
  [1.2, 1.14, 0.1],
  [1.85, 0.66, 0.22],
];

function onBack(t: number): Point {
  const k = Math.min(BACK.length - 2, Math.floor(t));
  const [a, b] = [BACK[k]!, BACK[k + 1]!];
  return [lerp(a[0], b[0], t - k), lerp(a[1], b[1], t - k), lerp(a[2], b[2], t - k)];
}

/** A rib leaves the backbone, bends round what was its chest, and ends in the ground; or it broke on its way. */
function rib(t: number, side: number, broken: boolean): BufferGeometry {
  const [x, y, z] = onBack(t);
  const wide = 0.62 + 0.42 * Math.sin(0.9 * t - 0.9);
  const line: readonly Point[] = [
    [x, y - 0.03, z],
    [x - 0.05, y + 0.02, z + 0.36 * wide * side],
    [x - 0.12, 0.84 * y, z + 0.78 * wide * side],
    [x - 0.18, 0.55 * y, z + wide * side],
    [x - 0.2, 0.22 * y, z + 0.98 * wide * side],
    [x - 0.16, -0.6, z + 0.66 * wide * side],
  ];
  return bough(broken ? line.slice(0, 4) : line, 0.085, broken ? 0.01 : 0.04, 5);
}

/** 5 m long, with its head in the east. `kind` names its horns. */
export const skeleton = (kind: Parameters<typeof beastSkull>[0]): BufferGeometry =>
  smooth(
    together(
      bough(BACK, 0.05, 0.1, 6),
      ...Array.from({ length: 15 }, (_, k) => {
        const [x, y, z] = onBack(1.2 + 0.34 * k);
        const size = 0.6 + 0.4 * Math.sin(0.2 * k);
        return together(
          sphere(0.15 * size, 6, 4).translate(x, y, z),
          bough(
            [
              [x, y, z],
              [x - 0.12, y + 0.34 * size, z],
            ],
            0.075 * size,
            0.02,
            4,
          ),
        );
      }),
      ...Array.from({ length: 8 }, (_, k) => [
        rib(1.7 + 0.42 * k, -1, k === 1),
        rib(1.7 + 0.42 * k, 1, k === 4),
      ]).flat(),
      beastSkull(kind).scale(1.7, 1.7, 1.7).rotateX(-1.05).rotateY(1.15).translate(2.2, 0.46, 0.37),
    ),
  );

/** It stands beside the way. One sees between its ribs whoever is behind them. */
export const beastBones = (kind: Parameters<typeof beastSkull>[0] = "ox"): Upright => ({
  // On a slope its jaws would be buried.
  ...{ rare: true, built: true },
  pieces: [[skeleton(kind), "bone"]],
  bulk: { wide: 0, high: 2, middle: 1, rest: 1 },
  reach: 1.2,
  solid: [
    [-1.5, 0, 0.6],
    [-0.5, 0, 0.95],
    [0.6, 0, 0.95],
    [1.5, 0.1, 0.7],
    [2.5, 0.4, 0.5],
  ],
});

/** The same where many lie about in a den. */
export const carcass = assemble((parts) => parts.put(skeleton("ox").scale(0.8, 0.8, 0.8), "bone", 0, 0, 0));
