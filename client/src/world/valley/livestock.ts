/** Animals of the farms that rest or feed where they are. */
import { BufferAttribute, type BufferGeometry } from "three";
import { sphere, turned } from "../../render/geometry/round-shapes";
import type { Upright } from "../regions/near-things";
import { put, smooth, together } from "../regions/set-shapes";
import { limb } from "./farm-things";

type Point = readonly [x: number, y: number, z: number];

/** A long mass of wool in curls, light above them and dark between them: its middle, and half its size each way. */
function wool(around: number, up: number, [x, y, z]: Point, [wide, high, deep]: Point): BufferGeometry {
  const body = sphere(1, around, up);
  const { position, uv } = body.attributes;
  const color = new Float32Array(3 * position!.count);
  for (let i = 0; i < position!.count; i++) {
    // Every other corner is a curl.
    const [column, row] = [i % (around + 1), Math.floor(i / (around + 1))];
    const curl = (column + row) % 2 ? 0.5 + 0.5 * Math.sin(5 * (column % around) + 3 * row) : -1;
    const out = 1 + 0.025 * curl;
    position!.setXYZ(i, position!.getX(i) * out, position!.getY(i) * out, position!.getZ(i) * out);
    uv!.setXY(i, 1.5 * uv!.getX(i), uv!.getY(i));
    color.fill(0.94 + 0.13 * curl, 3 * i, 3 * i + 3);
  }
  body
    .setAttribute("color", new BufferAttribute(color, 3))
    .rotateZ(Math.PI / 2)
    .scale(wide, high, deep);
  body.computeVertexNormals();
  return body.translate(x, y, z);
}

/** A ewe that stands along her own +x: where her neck ends, her nose, and how far she has turned her head toward +z. */
function ewe(nape: Point, nose: Point, turn: number): Upright {
  const [[x, y], [u, v]] = [nape, nose];
  const looking = (head: BufferGeometry): BufferGeometry => head.translate(-x, 0, 0).rotateY(-turn).translate(x, 0, 0);
  const fleece = (around: number, up: number): BufferGeometry =>
    together(
      wool(around, up, [-0.06, 0.76, 0], [0.56, 0.34, 0.35]),
      wool(8, 5, [0.5 * (x + 0.26), 0.5 * (y + 0.76), 0], [0.33, 0.26, 0.26]),
      looking(wool(6, 4, [x - 0.03, y + 0.08, 0], [0.13, 0.1, 0.12])),
      wool(5, 3, [-0.62, 0.74, 0], [0.09, 0.15, 0.08]),
    );
  const head = together(
    limb([x - 0.04, y, 0, x + 0.08, y + 0.01, 0, 0.3 * x + 0.7 * u, 0.3 * y + 0.7 * v, 0, u, v, 0], 0.15, 0.09, 8),
    put(sphere(0.095, 8, 5), u, v, 0),
    ...[-1, 1].map((side) =>
      limb([x + 0.05, y + 0.04, 0.1 * side, x, y + 0.02, 0.26 * side, x - 0.02, y - 0.06, 0.38 * side], 0.06, 0.02, 4),
    ),
  );
  // Her legs stand out far enough to be seen from above.
  const skin = together(
    looking(head),
    ...[-0.42, 0.3].flatMap((at) =>
      [-1, 1].map((side) =>
        limb([at, 0.62, 0.2 * side, at + 0.03, 0.3, 0.27 * side, at, -0.05, 0.29 * side], 0.085, 0.055, 5),
      ),
    ),
  );
  return {
    pieces: [
      [fleece(18, 10), "fleece"],
      [skin, "muzzle"],
    ],
    far: [
      [fleece(8, 5), "fleece"],
      [skin, "muzzle"],
    ],
    reach: 0.5,
  };
}
/** One looks up, the other one feeds. Wherever they stand, the camera sees their faces. */
export const sheep = ewe([0.68, 1.02, 0], [1.04, 0.84, 0], 0.85);
export const grazing = ewe([0.76, 0.54, 0], [1.02, 0.16, 0], -0.7);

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
