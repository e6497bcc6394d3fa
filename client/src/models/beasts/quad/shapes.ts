import { type Table, table } from "../../../base/table";

/**
 * The measures of a four-legged animal, in metres at scale 1. The first five set the skeleton:
 * legs, length, half the distance between the legs, and the offsets (up, forward) of neck and head bone.
 * Trunk, neck and head are drawn in its outline.
 */
export interface QuadShape {
  legH: number;
  len: number;
  w: number;
  neck: readonly [up: number, fore: number];
  head: readonly [up: number, fore: number];
  /** Where the lower jaw hangs on the head. */
  jaw?: readonly [up: number, fore: number];

  /** Half the width of the trunk, by which the animal lies when it falls. */
  bodyR: number;
  /** Radius of upper and lower leg. */
  legR: readonly [upper: number, lower: number];
  /** How much stronger shoulders and haunches are than the leg below them. */
  brawn?: number;
  /** Thicker shins than those measures say: a bear's are columns of fur. */
  stout?: number;
  tail: number;
  ears: number;

  headKind?: "dog" | "round" | "cat" | "dragon" | "eagle" | "croc" | "toad";
  /** A mane and forelock; "fire" makes them flames. */
  mane?: "hair" | "fire";
  feet: "hoof" | "fire" | "paw" | "claw";
  /** Scales instead of fur. */
  scales?: boolean;
  antlers?: boolean;
  horns?: "cow" | "buffalo";
  /** Depth of the curls of its wool. */
  wool?: number;
  tusks?: boolean;
  bristles?: boolean;
  /** Long fur over neck and shoulders. */
  ruff?: "collar" | "hump" | "cape";
  udder?: boolean;
  /** Plates along the back and tail. */
  plates?: boolean;
  wings?: boolean;
  spines?: boolean;
  /** Bushy, hairy, thin, scaly, or a tuft at the end. */
  tailKind?: "brush" | "hair" | "thin" | "scale" | "tuft";
  /** Glowing eyes. */
  eyes?: number;
  /** How much longer the hind legs are than the way to the ground, as a share of the leg: they stand bent. */
  crouch?: number;
  /** Legs that stand out sideways, as on a crocodile or a toad: radians. */
  sprawl?: number;
}

export const QUAD_SHAPES: Table<QuadShape> = table<QuadShape>(
  Object.entries({
    horse: {
      legH: 0.95,
      len: 1.75,
      w: 0.19,
      neck: [0.18, 0.28],
      head: [0.5, 0.26],
      bodyR: 0.34,
      legR: [0.1, 0.06],
      brawn: 1.3,
      tail: 0.75,
      ears: 0.12,
      mane: "hair",
      feet: "hoof",
      tailKind: "hair",
    },
    nightmare: {
      legH: 1,
      len: 1.85,
      w: 0.2,
      neck: [0.2, 0.3],
      head: [0.52, 0.28],
      bodyR: 0.36,
      legR: [0.105, 0.065],
      brawn: 1.3,
      tail: 0.85,
      ears: 0.12,
      mane: "fire",
      feet: "fire",
      tailKind: "hair",
      eyes: 0xff3a10,
    },
    deer: {
      legH: 0.85,
      len: 1.25,
      w: 0.14,
      neck: [0.16, 0.2],
      head: [0.38, 0.16],
      bodyR: 0.24,
      legR: [0.055, 0.035],
      brawn: 1.35,
      tail: 0.15,
      ears: 0.14,
      feet: "hoof",
      antlers: true,
    },
    llama: {
      legH: 0.8,
      len: 1.2,
      w: 0.15,
      neck: [0.25, 0.12],
      head: [0.55, 0.06],
      bodyR: 0.28,
      legR: [0.06, 0.04],
      brawn: 1.2,
      tail: 0.2,
      ears: 0.16,
      feet: "hoof",
      wool: 0.035,
    },
    bear: {
      legH: 0.55,
      len: 1.45,
      w: 0.24,
      neck: [0.08, 0.2],
      head: [0.1, 0.22],
      jaw: [-0.13, 0.174],
      bodyR: 0.4,
      legR: [0.13, 0.1],
      brawn: 1.3,
      stout: 1.45,
      tail: 0.08,
      ears: 0.07,
      headKind: "round",
      ruff: "hump",
      feet: "paw",
    },
    boar: {
      legH: 0.42,
      len: 1.35,
      w: 0.17,
      neck: [0.06, 0.12],
      head: [0.18, 0.06],
      bodyR: 0.3,
      legR: [0.08, 0.045],
      brawn: 1.4,
      tail: 0.25,
      ears: 0.08,
      feet: "hoof",
      tailKind: "tuft",
      tusks: true,
      bristles: true,
    },
    wolf: {
      legH: 0.5,
      len: 1.15,
      w: 0.12,
      neck: [0.1, 0.16],
      head: [0.1, 0.16],
      jaw: [-0.065, 0.108],
      bodyR: 0.18,
      legR: [0.06, 0.035],
      brawn: 1.15,
      tail: 0.45,
      ears: 0.1,
      headKind: "dog",
      feet: "paw",
      tailKind: "brush",
      ruff: "collar",
      eyes: 0xffc020,
    },
    panther: {
      legH: 0.5,
      len: 1.35,
      w: 0.13,
      neck: [0.06, 0.15],
      head: [0.1, 0.16],
      jaw: [-0.075, 0.072],
      bodyR: 0.2,
      legR: [0.07, 0.045],
      brawn: 1.2,
      tail: 0.85,
      ears: 0.065,
      headKind: "cat",
      feet: "paw",
      tailKind: "thin",
      eyes: 0xffd23a,
    },
    dragon: {
      legH: 1.15,
      len: 2.7,
      w: 0.38,
      neck: [0.4, 0.5],
      head: [0.95, 0.6],
      jaw: [-0.19, 0.02],
      bodyR: 0.5,
      legR: [0.2, 0.14],
      brawn: 1.35,
      tail: 2.6,
      ears: 0,
      headKind: "dragon",
      scales: true,
      feet: "claw",
      wings: true,
      spines: true,
      tailKind: "scale",
      eyes: 0xffb020,
    },
    buffalo: {
      legH: 0.8,
      len: 1.75,
      w: 0.22,
      neck: [0.04, 0.28],
      head: [0.02, 0.28],
      bodyR: 0.4,
      legR: [0.12, 0.07],
      brawn: 1.3,
      tail: 0.6,
      ears: 0.12,
      feet: "hoof",
      horns: "buffalo",
      ruff: "cape",
      tailKind: "tuft",
    },
    vaca: {
      legH: 0.74,
      len: 1.7,
      w: 0.2,
      neck: [0.1, 0.28],
      head: [0.1, 0.26],
      bodyR: 0.36,
      legR: [0.1, 0.055],
      brawn: 1.35,
      tail: 0.65,
      ears: 0.13,
      feet: "hoof",
      horns: "cow",
      udder: true,
      tailKind: "tuft",
    },
    ovelha: {
      legH: 0.42,
      len: 0.9,
      w: 0.12,
      neck: [0.12, 0.14],
      head: [0.12, 0.1],
      bodyR: 0.24,
      legR: [0.05, 0.032],
      brawn: 1,
      tail: 0.1,
      ears: 0.11,
      feet: "hoof",
      wool: 0.05,
    },
    griffin: {
      legH: 0.88,
      len: 1.7,
      w: 0.2,
      neck: [0.26, 0.24],
      head: [0.3, 0.18],
      jaw: [-0.15, 0.1],
      bodyR: 0.3,
      legR: [0.11, 0.06],
      brawn: 1.3,
      tail: 0.9,
      ears: 0.14,
      headKind: "eagle",
      feet: "claw",
      wings: true,
      tailKind: "tuft",
      eyes: 0xffc040,
    },
    jacare: {
      legH: 0.24,
      len: 2.4,
      w: 0.26,
      neck: [0.02, 0.2],
      head: [0, 0.22],
      jaw: [-0.08, 0.05],
      bodyR: 0.26,
      legR: [0.08, 0.055],
      brawn: 1.2,
      tail: 1.7,
      ears: 0,
      headKind: "croc",
      scales: true,
      feet: "claw",
      plates: true,
      tailKind: "scale",
      sprawl: 0.55,
      eyes: 0xe0c040,
    },
    sapo: {
      legH: 0.42,
      len: 1.2,
      w: 0.3,
      neck: [0.06, 0.14],
      head: [0.06, 0.16],
      bodyR: 0.36,
      legR: [0.12, 0.08],
      brawn: 1.3,
      tail: 0,
      ears: 0,
      headKind: "toad",
      crouch: 0.55,
      scales: true,
      feet: "claw",
      sprawl: 0.6,
      eyes: 0xf0b030,
    },
  } satisfies { [key: string]: QuadShape }),
);

/** The coat, the second colour (mane, wool, belly, tail) and the accent (hooves, muzzle, ears, spines). */
export type Palette = readonly [main: number, second: number, accent: number];

export const COAT_PALETTES: Table<readonly Palette[]> = table<readonly Palette[]>(
  Object.entries({
    horse: [
      [0x9a6440, 0x2a1a10, 0x4a2e1c],
      [0x4a3a32, 0x1a1410, 0x2a221e],
      [0xe0d8cc, 0x9a9288, 0xa89e94],
      [0xb86a32, 0x6a3a1a, 0x6a3a1e],
    ],
    nightmare: [[0x15100e, 0xff4a10, 0x0a0806]],
    deer: [[0x9a6a3a, 0xe8dcc8, 0x3a2414]],
    llama: [
      [0xe8dcc0, 0xd0c0a0, 0x6a5a48],
      [0x8a6a4a, 0xc8b090, 0x3a2a1a],
    ],
    dragon: [
      [0xc23a26, 0xf0c060, 0x6a1a10],
      [0x3a8a46, 0xe0d080, 0x1e4a24],
    ],
    bear: [[0x86583a, 0x4a3020, 0x3a2416]],
    boar: [[0x3a3430, 0x2a2420, 0x1a1612]],
    wolf: [
      [0x8a8178, 0xb0a898, 0x4a4440],
      [0x6a625a, 0x9a9288, 0x3a3430],
    ],
    // Charred, with embers in the pale parts.
    lobo_cinzas: [[0x4a423e, 0x8a4a2c, 0x1a1614]],
    draco_cinza: [[0x8a827c, 0xd86a2c, 0x3a3432]],
    panther: [[0x2a2a30, 0x18181c, 0x3a3a40]],
    buffalo: [[0x4a3526, 0x2a1c14, 0x1c1410]],
    vaca: [
      [0xe6ddce, 0x4a3024, 0x8a6a58],
      [0xdcd6cc, 0x26221f, 0x7a6660],
    ],
    ovelha: [[0xc0b399, 0xccc0a8, 0x2c2622]],
    griffin: [[0xb07a3e, 0xe8dcc0, 0x5a3a1e]],
    jacare: [[0x4e5a36, 0xb0a878, 0x2e3820]],
    sapo: [[0x5e6a32, 0xc8bc84, 0x3a4420]],
  } satisfies { [key: string]: Palette[] }),
);
