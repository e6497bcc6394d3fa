/** Animals of the farms that rest or feed where they are. */
import type { BufferGeometry } from "three";
import { turned } from "../../render/geometry/round-shapes";
import type { Upright } from "../regions/near-things";
import { put, smooth, together } from "../regions/set-shapes";
import { limb } from "./farm-things";

/** A tuft of wool: where its middle lies, and how thick it is. */
type Tuft = readonly [x: number, y: number, z: number, r: number];

/** The camera sees no underside. */
const tuft = ([x, y, z, r]: Tuft): BufferGeometry =>
  put(turned(6, 1, [0.72, -0.66], [1, 0], [0.72, 0.68], [0.01, 0.98]), x, y, z, [0, 7 * x + 5 * z, 0], r);
const wool = (tufts: readonly Tuft[]): BufferGeometry => smooth(together(...tufts.map(tuft)));

/** Back and flanks of a ewe that looks to her own +x. */
const FLEECE: readonly Tuft[] = [
  [-0.34, 0.72, 0.02, 0.34],
  [-0.06, 0.75, -0.02, 0.36],
  [0.22, 0.73, 0.02, 0.34],
  [-0.36, 0.63, 0.12, 0.31],
  [-0.1, 0.61, 0.15, 0.33],
  [0.17, 0.62, 0.13, 0.32],
  [-0.26, 0.63, -0.14, 0.33],
  [0.1, 0.63, -0.15, 0.33],
  [0.4, 0.7, 0, 0.27],
  [-0.5, 0.66, -0.01, 0.26],
];
const FROM_AFAR: readonly Tuft[] = [
  [-0.34, 0.66, 0, 0.37],
  [0.02, 0.69, 0, 0.39],
  [0.34, 0.66, 0, 0.34],
];

/** Her head, from the neck to the nose, with an ear to each side; and her legs. */
function skin(nape: readonly [x: number, y: number], nose: readonly [x: number, y: number]): BufferGeometry {
  const [[x, y], [u, v]] = [nape, nose];
  return together(
    limb([x - 0.12, y - 0.04, 0, x, y, 0, 0.35 * x + 0.65 * u, 0.35 * y + 0.65 * v, 0, u, v, 0], 0.13, 0.07, 6),
    ...[-1, 1].map((side) => limb([x, y, 0.06 * side, x - 0.05, y + 0.02, 0.3 * side], 0.06, 0.025, 4)),
    ...[-0.38, 0.3].flatMap((at) =>
      [-0.17, 0.17].map((side) => limb([at, 0.45, side, at + 0.02, -0.05, side], 0.06, 0.05, 4)),
    ),
  );
}
const ewe = (head: BufferGeometry, poll: Tuft): Upright => ({
  pieces: [
    [wool([...FLEECE, poll]), "fleece"],
    [head, "muzzle"],
  ],
  far: [
    [wool(FROM_AFAR), "fleece"],
    [head, "muzzle"],
  ],
  reach: 0.5,
});
/** One looks up, the other one feeds. */
export const sheep = ewe(skin([0.68, 0.94], [1, 0.78]), [0.6, 1, 0, 0.13]);
export const grazing = ewe(skin([0.76, 0.5], [0.98, 0.14]), [0.66, 0.58, 0, 0.15]);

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
