/** Animals of the farms that rest or feed where they are. */
import type { BufferGeometry } from "three";
import { turned } from "../../render/geometry/round-shapes";
import type { Upright } from "../regions/near-things";
import { put, smooth, together } from "../regions/set-shapes";
import { limb } from "./farm-things";

/** A ewe that lies in the grass and chews. */
const curl = (x: number, y: number, z: number, r: number): BufferGeometry =>
  put(turned(6, 1, [0.8, -0.3], [1, 0.2], [0.72, 0.72], [0.01, 0.95]), x, y, z, [0, 3 * x, 0], r);
const wool = together(
  limb([-0.62, 0.24, 0, -0.5, 0.3, 0, 0.05, 0.32, 0, 0.42, 0.32, 0, 0.54, 0.3, 0], 0.18, 0.26, 7),
  ...[-0.48, -0.16, 0.16, 0.42].flatMap((x, i) => [
    curl(x, 0.4 + 0.03 * (i % 2), 0.02, 0.24),
    curl(x + 0.1, 0.24, 0.25, 0.22),
    curl(x + 0.06, 0.24, -0.25, 0.22),
  ]),
  curl(0.58, 0.52, 0.02, 0.17),
);
const shorn = limb([-0.7, 0.24, 0, -0.5, 0.3, 0, 0.05, 0.34, 0, 0.42, 0.34, 0, 0.62, 0.5, 0], 0.2, 0.34, 6);
const face = together(
  limb([0.62, 0.66, 0.02, 0.74, 0.68, 0.05, 0.92, 0.58, 0.09, 0.95, 0.56, 0.1], 0.1, 0.06, 6),
  limb([0.66, 0.72, -0.06, 0.64, 0.7, -0.24], 0.045, 0.02, 4),
  limb([0.68, 0.72, 0.1, 0.68, 0.7, 0.26], 0.045, 0.02, 4),
  limb([0.42, 0.08, 0.26, 0.72, 0.06, 0.3], 0.05, 0.045, 4),
);
export const sheep: Upright = {
  pieces: [
    [smooth(wool), "fleece"],
    [face, "muzzle"],
  ],
  far: [
    [smooth(shorn), "fleece"],
    [face, "muzzle"],
  ],
  reach: 0.5,
};

/** Hens and their cock, busy with some corn. */
const hen = (x: number, z: number, turn: number, size: number): BufferGeometry =>
  put(
    together(
      limb([-0.3, 0.36, 0, -0.2, 0.28, 0, 0, 0.22, 0, 0.14, 0.26, 0], 0.05, 0.13, 6),
      limb([0.1, 0.28, 0, 0.2, 0.4, 0, 0.24, 0.46, 0], 0.09, 0.055, 5),
      limb([0, 0.14, 0.04, 0.01, 0, 0.05], 0.02, 0.02, 3),
    ),
    ...([x, 0.02, z] as const),
    [0, turn, 0],
    size,
  );
const comb = (x: number, z: number, turn: number): BufferGeometry =>
  put(limb([0.2, 0.52, 0, 0.3, 0.5, 0], 0.05, 0.03, 4), x, 0.02, z, [0, turn, 0], 1.3);
export const hens: Upright = {
  pieces: [
    [together(hen(-0.7, 0.1, 0.6, 1.15), hen(0.45, 0.45, 2.6, 1.1)), "hen"],
    [together(hen(0.1, -0.3, -1.2, 1.1), hen(-0.25, 0.75, 1.7, 1.05)), "dove"],
    [hen(0.95, -0.25, 3.5, 1.3), "crow"],
    [together(comb(0.95, -0.25, 3.5), comb(-0.7, 0.1, 0.6)), "rag"],
  ],
  reach: 0,
};
