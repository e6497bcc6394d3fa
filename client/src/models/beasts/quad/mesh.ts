/*
 * Builds the whole animal into the sculpt it is given: trunk, legs, head, tail, then extras. The
 * trunk is lofted from the slices of the outline, the tail from a table of slices or, for scaly
 * tails, from slices worked out by the size of the body. Each slice carries a place in a chain of
 * bones, which lets one skin bend across several joints.
 */
import type { Ring } from "../../kit/loft";
import { slice } from "../beast";
import { type Cut, cut } from "../flesh";
import { addQuadExtras } from "./extras";
import { addQuadHead } from "./heads";
import { addLeg } from "./legs";
import type { QuadSculpt } from "./sculpt";

/** Segments around a trunk. */
const AROUND = 14;

/** The whole four-legged animal: one skin from the rump to the nose, four legs, and what makes it what it is. */
export function addQuadruped(s: QuadSculpt): void {
  const { outline, flesh, palette } = s;
  const trunk = outline.cuts.map(([zu, yu, zl, yl, half, k]) => cut([zu, yu], [zl, yl], half, k));
  // Plates take precedence over wool here. The wool depth goes along as the last argument of flesh
  // and is undefined for smooth coats.
  const around = s.shape.plates ? 12 : s.shape.wool ? 16 : AROUND;
  flesh("trunk", ["body", "neck", "head"], trunk, around, { color: palette[0] }, s.shape.wool);
  for (const leg of ["fl", "fr", "bl", "br"] as const) addLeg(s, leg);
  addQuadHead(s);
  addTail(s);
  addQuadExtras(s);
}

/** Slices of a tail: behind its root, above it, and its girth, in metres. */
type TailCut = readonly [back: number, up: number, r: number];

/**
 * Brush, hair and thin are in metres and used as they stand. Tuft is drawn 0.7 long and stub as
 * shares of the tail's length, so addTail scales both. The empty scale entry only completes the
 * record, since reptileTail supplies those slices.
 */
const TAILS: Record<NonNullable<QuadSculpt["shape"]["tailKind"]> | "stub", readonly TailCut[]> = {
  // A wolf's brush hangs, thick in the middle.
  brush: [
    [-0.05, 0.05, 0.035],
    [0.04, 0.03, 0.045],
    [0.13, -0.06, 0.062],
    [0.2, -0.18, 0.07],
    [0.25, -0.3, 0.055],
    [0.27, -0.38, 0.03],
    [0.27, -0.43, 0.006],
  ],
  hair: [
    [-0.06, 0.1, 0.04],
    [0.06, 0.08, 0.055],
    [0.14, -0.06, 0.085],
    [0.17, -0.3, 0.1],
    [0.17, -0.55, 0.075],
    [0.15, -0.75, 0.01],
  ],
  thin: [
    [-0.05, 0.04, 0.04],
    [0.07, 0.01, 0.036],
    [0.2, -0.1, 0.031],
    [0.34, -0.2, 0.029],
    [0.5, -0.22, 0.029],
    [0.64, -0.15, 0.03],
    [0.73, -0.03, 0.028],
    [0.76, 0.06, 0.01],
  ],
  scale: [],
  tuft: [
    [-0.05, 0.08, 0.045],
    [0.06, 0.05, 0.035],
    [0.1, -0.12, 0.022],
    [0.1, -0.4, 0.018],
    [0.1, -0.48, 0.045],
    [0.1, -0.58, 0.05],
    [0.1, -0.7, 0.005],
  ],
  stub: [
    [-0.03, 0.04, 0.35],
    [0.25, 0.1, 0.5],
    [0.6, -0.2, 0.42],
    [0.85, -0.7, 0.08],
  ],
};

function addTail({ flesh, shape, palette, jointOf }: QuadSculpt): void {
  const { tail, tailKind = "stub" } = shape;
  if (!tail) return;
  const root = jointOf("tail");
  // For brush, hair and thin, shape.tail decides only whether there is a tail. A boar's tuft of
  // 0.25 is scaled by 0.25 / 0.7, about 0.357, so its tip at -0.7 hangs 0.25 below the root.
  const size = tailKind === "stub" ? tail : tailKind === "tuft" ? tail / 0.7 : 1;
  const list = tailKind === "scale" ? reptileTail(shape.bodyR, tail, shape.headKind === "croc") : TAILS[tailKind];
  const cuts: Cut[] = list.map(([back, up, r], i) => {
    const ring: Ring = slice(root.z - back * size, r * size, r * size, root.y + up * size);
    // The first slice stays with the body and the second follows the tail bone by 0.7, so the skin
    // stays closed at the root when the tail swings.
    return { ...ring, k: i === 0 ? 0 : i === 1 ? 0.7 : 1 };
  });
  const fire = shape.mane === "fire";
  flesh("tail", ["body", "tail"], cuts, tailKind === "scale" ? 9 : 8, {
    color: fire ? 0xff5a10 : palette[tailKind === "hair" ? 1 : 0],
    emis: fire ? 0.35 : 0,
  });
}

/** As thick as the rump where it leaves it, and laid along the ground. */
function reptileTail(bodyR: number, long: number, croc: boolean): TailCut[] {
  // A dragon's tail starts at 0.5 * 0.6 = 0.3. With a length of 2.6 it is lowest at 0.64 of the
  // way, 0.36 * 2.6 = 0.936 down, and the tip rises again to about 0.805.
  const r = bodyR * (croc ? 0.72 : 0.6);
  const fall = croc ? 0.14 : 0.36;
  return [
    [-0.1, croc ? -0.06 : -0.03, r],
    [0.12 * long, -0.3 * fall * long, 0.82 * r],
    [0.28 * long, -0.62 * fall * long, 0.62 * r],
    [0.46 * long, -0.88 * fall * long, 0.44 * r],
    [0.64 * long, -fall * long, 0.3 * r],
    [0.82 * long, -0.98 * fall * long, 0.18 * r],
    [long, -0.86 * fall * long, 0.03 * r],
  ];
}
