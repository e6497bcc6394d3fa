/** Animals of the farms that rest or feed where they are. */
import type { BufferGeometry } from "three";
import { turned } from "../../render/geometry/round-shapes";
import type { Upright } from "../regions/near-things";
import { put, smooth, together } from "../regions/set-shapes";
import { limb } from "./farm-things";

/** A ewe that lies in the grass and chews. */
const wool = (sides: number): BufferGeometry =>
  smooth(
    together(
      limb([-0.62, 0.24, 0, -0.5, 0.33, 0, 0.05, 0.38, 0, 0.42, 0.36, 0, 0.54, 0.34, 0], 0.16, 0.24, sides),
      put(
        turned(sides, 1, [0.34, 0], [0.42, 0.2], [0.36, 0.42], [0.18, 0.56], [0.01, 0.6]).scale(1.45, 1, 0.9),
        ...([-0.06, 0.02, 0] as const),
      ),
      limb([0.5, 0.42, 0, 0.62, 0.62, 0.02, 0.66, 0.7, 0.03], 0.17, 0.13, 6),
    ),
  );
const face = together(
  limb([0.62, 0.66, 0.02, 0.74, 0.68, 0.05, 0.92, 0.58, 0.09, 0.95, 0.56, 0.1], 0.1, 0.06, 6),
  limb([0.66, 0.72, -0.06, 0.64, 0.7, -0.24], 0.045, 0.02, 4),
  limb([0.68, 0.72, 0.1, 0.68, 0.7, 0.26], 0.045, 0.02, 4),
  limb([0.42, 0.08, 0.26, 0.72, 0.06, 0.3], 0.05, 0.045, 4),
);
export const sheep: Upright = {
  pieces: [
    [wool(11), "fleece"],
    [face, "muzzle"],
  ],
  far: [
    [wool(6), "fleece"],
    [face, "muzzle"],
  ],
  reach: 0.5,
};

/** Where a hen stands, where she looks, and her size. */
type Hen = readonly [x: number, z: number, turn: number, size: number];
const placed = (shape: BufferGeometry, [x, z, turn, size]: Hen): BufferGeometry =>
  put(shape, x, 0, z, [0, turn, 0], size);

/** A round body, a tail that stands up, and a small head. */
const hen = (where: Hen): BufferGeometry =>
  placed(
    smooth(
      together(
        turned(8, 1, [0.03, 0.08], [0.12, 0.14], [0.15, 0.23], [0.11, 0.32], [0.01, 0.36]).scale(1.4, 1, 1),
        put(turned(5, 1, [0.1, 0], [0.08, 0.16], [0.01, 0.24]).scale(1, 1, 0.45), -0.13, 0.24, 0, [0, 0, 0.75]),
        put(turned(6, 1, [0.09, 0], [0.06, 0.14], [0.065, 0.2], [0.005, 0.26]), 0.13, 0.24, 0, [0, 0, -0.3]),
      ),
    ),
    where,
  );
const comb = (where: Hen): BufferGeometry =>
  placed(
    together(
      put(turned(4, 1, [0.06, 0], [0.045, 0.06], [0.005, 0.08]).scale(1, 1, 0.4), 0.2, 0.46, 0),
      put(turned(4, 1, [0.03, 0], [0.004, 0.09]), 0.24, 0.4, 0, [0, 0, -1.7]),
    ),
    where,
  );
const BROWN: readonly Hen[] = [
  [-0.75, 0.1, 0.6, 1.25],
  [0.5, 0.5, 2.6, 1.2],
];
const WHITE: readonly Hen[] = [
  [0.1, -0.4, -1.2, 1.2],
  [-0.35, 0.85, 1.1, 1.15],
];
const COCK: Hen = [1.15, -0.3, 3.5, 1.5];

/** Hens and their cock, busy with some corn. */
export const hens: Upright = {
  pieces: [
    [together(...BROWN.map(hen)), "hen"],
    [together(...WHITE.map(hen)), "dove"],
    [hen(COCK), "crow"],
    [together(...[...BROWN, ...WHITE, COCK].map(comb)), "rag"],
  ],
  reach: 0,
};
