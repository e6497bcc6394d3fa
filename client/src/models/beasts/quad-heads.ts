/*
 * Builds the head of a four-legged animal, in one of several kinds. addQuadHead picks a maker by
 * the shape's headKind, and the maker lofts skull, muzzle or jaws from rings, then adds eyes,
 * ears, nose or teeth through `put`, under the name "head". Places and sizes are mostly shares of
 * two measures: headR, called b, for the skull, and headLen, called m, for the muzzle. Rings in a
 * list run from the back of the head to its front, and a change of either measure must keep them
 * in that order.
 */
import type { Ring } from "../kit/loft";
import type { Shapes } from "../kit/shapes";
import { ALONG, type Look, type Put, slice } from "./beast";
import type { Palette, QuadShape } from "./quad-shapes";

/** What the makers of heads and extras work with. */
export interface QuadSculpt {
  put: Put;
  g: Shapes;
  shape: QuadShape;
  /**
   * Makers read it by position: 0 is the main coat, 1 the second colour of manes, wool, cheeks and
   * feathers, 2 the one of ears, muzzle patches and spines. A sheep's face takes 2 instead of 0.
   */
  palette: Palette;
}

/**
 * Spread this first and put changes after it, since the later key wins; glowing eyes depend on
 * that.
 */
const BLACK: Look = { q: 0, color: 0x0a0806, rough: 0.35 };
export const HORN: Look = { q: 0, color: 0xd8c8a0, rough: 0.55 };
/** Long heads hang: their rings lean back. */
const HANGING = [0, 1, 0.35] as const;

type HeadMaker = (s: QuadSculpt) => void;

/** Rings as (height, depth; half-width, half-height). */
const rings = (list: readonly (readonly [y: number, z: number, rx: number, rz: number])[]): Ring[] =>
  list.map(([y, z, rx, rz]) => slice(z, rx, rz, y));

/**
 * One eye on each side at the same height and depth. A colour in the shape replaces the black and
 * makes the eye glow; without one, or with colour 0, it stays black and dull.
 */
function eyes(s: QuadSculpt, x: number, y: number, z: number, r: number): void {
  const { shape, put, g } = s;
  for (const side of [-1, 1]) {
    put("head", g.ball(r, 8, 6), {
      ...BLACK,
      pos: [side * x, y, z],
      ...(shape.eyes ? { color: shape.eyes, emis: 0.5 } : {}),
    });
  }
}

/** Upright ears, cupped forward. */
function ears(s: QuadSculpt, x: number, y: number, z: number, out: number, wide = 0.4): void {
  const { shape, put, g, palette } = s;
  // `out` is the outward tilt in radians, its sign turned for each side so that both ears lean
  // away from the middle: 0.22 is nearly upright, 1.35 nearly level.
  for (const side of [-1, 1]) {
    put("head", g.cone(wide * shape.ears, shape.ears * 1.15, 6), {
      color: shape.wool ? palette[0] : palette[2],
      pos: [side * x, y, z],
      rot: [-0.2, 0, -side * out],
      scale: [1, 1, 0.55],
    });
  }
}

/**
 * Horses, cattle, sheep and their like. The back rings hang on the radius and the front ones on
 * the length, so a longer head grows in the face and not in the skull. The third ring at 0.45 m
 * has to stay before the second at 0.2 b, which needs m above about 0.44 b.
 */
const long: HeadMaker = (s) => {
  const { put, g, shape, palette } = s;
  const b = shape.headR;
  const m = shape.headLen;
  const coat = { color: palette[shape.wool === "sheep" ? 2 : 0] };
  // Any kind of horns makes a cow's head: a muzzle wider by a quarter, and ears that stick out
  // sideways.
  const cow = shape.horns !== undefined;
  const muzzle = cow ? 1.25 : 1;
  const skull: Ring[] = [
    { ...slice(-0.6 * b, 0.8 * b, 0.8 * b, 0.04), n: 2.3 },
    { ...slice(0.2 * b, 0.95 * b, b, 0), n: 2.3, b: 0.35 },
    { ...slice(0.45 * m, 0.66 * b * (cow ? 1.12 : 1), 0.64 * b, -0.25 * m), n: 2.3 },
    { ...slice(0.78 * m, 0.54 * b * muzzle, 0.48 * b, -0.45 * m), n: 2.3, b: 0.15 },
    { ...slice(0.92 * m, 0.44 * b * muzzle, 0.38 * b, -0.52 * m), n: 2.3 },
  ];
  put("head", g.loft(skull, { seg: 14, front: HANGING, round: true }), coat);
  if (!shape.mane) {
    // A muzzle of its own colour.
    const patch: Ring[] = [
      { ...slice(0.66 * m, 0.58 * b * muzzle, 0.53 * b, -0.39 * m), n: 2.3 },
      { ...slice(0.93 * m, 0.47 * b * muzzle, 0.4 * b, -0.52 * m), n: 2.3 },
    ];
    // Lies over the skull as a sleeve. Its back ring is about flush with the skull there, and its
    // front ring is wider, 0.47 against 0.44 b, so that the patch shows and not the coat beneath.
    put("head", g.loft(patch, { seg: 12, front: HANGING, round: true }), { color: palette[2] });
  }
  // Nostrils sit just before the skull's last ring, 0.955 against 0.92 m, and move apart with a
  // wider muzzle.
  for (const side of [-1, 1])
    put("head", g.ball(0.09 * b, 6, 5), { ...BLACK, pos: [side * 0.24 * b * muzzle, -0.46 * m, 0.955 * m] });
  eyes(s, 0.78 * b, 0.22 * b, 0.42 * b, 0.13 * b);
  if (cow || shape.wool === "sheep") ears(s, 1.15 * b, 0.55 * b, -0.02, 1.35);
  else ears(s, 0.55 * b, 0.95 * b + 0.3 * shape.ears, -0.02, 0.22);
};

/** Skull, stop and a narrow muzzle: wolves. */
const dog: HeadMaker = (s) => {
  const { put, g, shape, palette } = s;
  const b = shape.headR;
  const m = shape.headLen;
  // The last ring lies at 0.7 b + m, so the muzzle's length counts from within the skull. It must
  // stay before the ring at 0.85 b, so m has to exceed 0.15 b.
  const skull = rings([
    [0.02, -0.8 * b, 0.75 * b, 0.75 * b],
    [0.04 * b, 0, 1.02 * b, 0.92 * b],
    [-0.1 * b, 0.65 * b, 0.7 * b, 0.66 * b],
    [-0.26 * b, 0.85 * b, 0.46 * b, 0.46 * b],
    [-0.32 * b, 0.7 * b + m, 0.32 * b, 0.32 * b],
  ]);
  put("head", g.loft(skull, { seg: 14, ...ALONG }), { color: palette[0] });
  // A lower, flatter loft in the second colour. It starts and ends within the skull's length and
  // shows where it comes out below.
  const cheeks = rings([
    [-0.35 * b, -0.6 * b, 0.7 * b, 0.5 * b],
    [-0.38 * b, 0.1 * b, 0.98 * b, 0.55 * b],
    [-0.42 * b, 0.75 * b, 0.5 * b, 0.34 * b],
    [-0.5 * b, 0.6 * b + m, 0.26 * b, 0.16 * b],
  ]);
  put("head", g.loft(cheeks, { seg: 10, ...ALONG }), { color: palette[1] });
  put("head", g.ball(0.17 * b, 7, 5), { ...BLACK, pos: [0, -0.16 * b, 0.74 * b + m] });
  eyes(s, 0.5 * b, 0.2 * b, 0.72 * b, 0.12 * b);
  ears(s, 0.58 * b, 0.95 * b + 0.25 * shape.ears, -0.15 * b, 0.2, 0.45);
};

/** Broad skulls with a short muzzle: bears and big cats. */
const round =
  (cat: boolean): HeadMaker =>
  (s) => {
    // `cat` changes nothing but the muzzle's colour: the coat's for a cat, the third of the
    // palette otherwise. The form is the same for both.
    const { put, g, shape, palette } = s;
    const b = shape.headR;
    const m = shape.headLen;
    const skull = rings([
      [0.03, -0.75 * b, 0.75 * b, 0.7 * b],
      [0, -0.1 * b, b, 0.9 * b],
      [-0.18 * b, 0.7 * b, 0.62 * b, 0.52 * b],
      [-0.24 * b, 0.8 * b + 0.55 * m, 0.42 * b, 0.34 * b],
    ]);
    put("head", g.loft(skull, { seg: 14, ...ALONG }), { color: palette[0] });
    put("head", g.ball(0.17 * b, 8, 6), { ...BLACK, color: 0x0a0a0a, pos: [0, -0.12 * b, 0.82 * b + 0.56 * m] });
    const muzzle = rings([
      [-0.42 * b, 0.2 * b, 0.5 * b, 0.2 * b],
      [-0.42 * b, 0.75 * b + 0.45 * m, 0.36 * b, 0.16 * b],
    ]);
    put("head", g.loft(muzzle, { seg: 10, ...ALONG }), { color: cat ? palette[0] : palette[2] });
    eyes(s, 0.42 * b, 0.16 * b, 0.74 * b, 0.1 * b);
    // The ears are flattened balls with `ears` itself as radius; only their places follow the size
    // of the skull.
    for (const side of [-1, 1]) {
      put("head", g.ball(shape.ears, 8, 6), {
        color: palette[2],
        pos: [side * 0.66 * b, 0.82 * b, -0.1 * b],
        scale: [1, 1.1, 0.5],
      });
    }
  };

/**
 * Skull and jaw are two lofts, the jaw shorter (0.88 against 1 m) and set lower, so the upper
 * snout juts out over it.
 */
const dragon: HeadMaker = (s) => {
  const { put, g, shape, palette } = s;
  const b = shape.headR;
  const m = shape.headLen;
  const skull = rings([
    [0.05, -0.7 * b, 0.8 * b, 0.75 * b],
    [0.04, 0.1 * b, 1.05 * b, 0.85 * b],
    [-0.08 * m, 0.42 * m, 0.72 * b, 0.55 * b],
    [-0.17 * m, 0.75 * m, 0.52 * b, 0.36 * b],
    [-0.2 * m, m, 0.36 * b, 0.26 * b],
  ]);
  put("head", g.loft(skull, { seg: 14, ...ALONG }), { color: palette[0] });
  const jaw = rings([
    [-0.45 * b, -0.3 * b, 0.75 * b, 0.3 * b],
    [-0.34 * m, 0.4 * m, 0.6 * b, 0.18 * b],
    [-0.42 * m, 0.88 * m, 0.34 * b, 0.1 * b],
  ]);
  put("head", g.loft(jaw, { seg: 10, ...ALONG }), { color: palette[2] });
  // Teeth go left and right by turns while `at` moves on, so the two rows are staggered: four a
  // side, from 0.45 to 0.905 of the length. They draw together as the snout narrows, from 0.445 b
  // to about 0.31 b off the middle, and half a turn points them down.
  for (let i = 0; i < 8; i++) {
    const side = i % 2 ? 1 : -1;
    const at = 0.45 + 0.065 * i;
    put("head", g.cone(0.026, 0.1, 4), {
      q: 0,
      color: 0xf0ead8,
      pos: [side * (0.58 - 0.3 * at) * b, -0.3 * m * at - 0.1, m * at],
      rot: [Math.PI, 0, 0],
    });
  }
  eyes(s, 0.72 * b, 0.45 * b, 0.5 * b, 0.16 * b);
};

/** A hooked beak, a crest and feathered ears: the griffin. */
const eagle: HeadMaker = (s) => {
  const { put, g, shape, palette } = s;
  const b = shape.headR;
  const m = shape.headLen;
  const feathers = { q: 0, rough: 0.92, color: palette[1] } as const;
  const skull = rings([
    [-0.05, -0.8 * b, 0.85 * b, 0.85 * b],
    [0.02, 0, b, b],
    [-0.05 * b, 0.75 * b, 0.62 * b, 0.62 * b],
  ]);
  put("head", g.loft(skull, { seg: 14, ...ALONG }), feathers);
  // The hook comes from the last step: the ring moves only 0.1 m forward but sinks by 0.45 b.
  const beak = rings([
    [-0.05 * b, 0.55 * b, 0.5 * b, 0.52 * b],
    [-0.05 * b, 0.55 * b + 0.45 * m, 0.34 * b, 0.42 * b],
    [-0.3 * b, 0.55 * b + 0.85 * m, 0.17 * b, 0.28 * b],
    [-0.75 * b, 0.55 * b + 0.95 * m, 0.04 * b, 0.08 * b],
  ]);
  put("head", g.loft(beak, { seg: 8, ...ALONG }), { q: 3, color: 0xd8a030, metal: 0, rough: 0.4 });
  eyes(s, 0.68 * b, 0.22 * b, 0.45 * b, 0.13 * b);
  ears(s, 0.55 * b, 1.05 * b, -0.25 * b, 0.35, 0.35);
  // The crest runs down the back of the skull, from 0.75 b above its middle to 0.51 b below. Each
  // feather turns 0.18 further, so the lower ones point more steeply down.
  for (let i = 0; i < 4; i++) {
    put("head", g.cone(0.3 * b, 1.1 * b, 4), {
      ...feathers,
      pos: [0, (0.75 - 0.42 * i) * b, -(0.85 + 0.08 * i) * b],
      rot: [-1.9 - 0.18 * i, 0, 0],
      scale: [1, 1, 0.45],
    });
  }
};

const croc: HeadMaker = (s) => {
  const { put, g, shape, palette } = s;
  const b = shape.headR;
  const m = shape.headLen;
  // The snout narrows to 0.52 b and swells again to 0.56 b just before its end. The ring at 0.35 m
  // has to lie before the one at 0.2 b, so this head needs m above about 0.57 b.
  const upper = rings([
    [0.02, -0.6 * b, 1.05 * b, 0.72 * b],
    [0.02, 0.2 * b, 1.15 * b, 0.7 * b],
    [-0.02, 0.35 * m, 0.72 * b, 0.38 * b],
    [-0.03, 0.75 * m, 0.52 * b, 0.27 * b],
    [-0.02, 0.94 * m, 0.56 * b, 0.3 * b],
    [-0.03, m, 0.36 * b, 0.16 * b],
  ]);
  put("head", g.loft(upper, { seg: 12, ...ALONG }), { color: palette[0] });
  const lower = rings([
    [-0.4 * b, -0.3 * b, b, 0.35 * b],
    [-0.42 * b, 0.4 * m, 0.66 * b, 0.2 * b],
    [-0.36 * b, 0.97 * m, 0.4 * b, 0.12 * b],
  ]);
  put("head", g.loft(lower, { seg: 10, ...ALONG }), { color: palette[1] });
  // Five teeth a side, staggered as the dragon's are, but all at one height because this snout is
  // almost level.
  for (let i = 0; i < 10; i++) {
    const side = i % 2 ? 1 : -1;
    const at = 0.35 + 0.06 * i;
    put("head", g.cone(0.016, 0.06, 4), {
      q: 0,
      color: 0xf0ead8,
      pos: [side * (0.74 - 0.26 * at) * b, -0.2 * b, m * at],
      rot: [Math.PI, 0, 0],
    });
  }
  for (const side of [-1, 1]) {
    put("head", g.ball(0.24 * b, 8, 6), { color: palette[2], pos: [side * 0.5 * b, 0.66 * b, 0.3 * b] });
    put("head", g.ball(0.07 * b, 6, 5), { ...BLACK, pos: [side * 0.2 * b, 0.26 * b, 0.96 * m] });
  }
  // Each eye sits in the knob made above. Their centres lie about 0.16 b apart, so an eye of 0.15
  // b comes out of the 0.24 b knob by some 0.07 b, forward and outward. Move both together.
  eyes(s, 0.58 * b, 0.72 * b, 0.42 * b, 0.15 * b);
};

/** A mouth as wide as the head, eyes on top, and a throat that breathes on the neck bone. */
const toad: HeadMaker = (s) => {
  const { put, g, shape, palette } = s;
  const b = shape.headR;
  const m = shape.headLen;
  const upper = rings([
    [0, -0.5 * b, 0.95 * b, 0.62 * b],
    [0.02, 0.1 * b, b, 0.62 * b],
    [-0.02, 0.62 * m, 0.86 * b, 0.42 * b],
    [-0.08, m, 0.42 * b, 0.14 * b],
  ]);
  put("head", g.loft(upper, { seg: 16, ...ALONG }), { color: palette[0] });
  // The lower jaw is a little wider (1.03 b) and longer (1.02 m) than the upper one, which leaves
  // a lip all round the mouth.
  const lower = rings([
    [-0.34 * b, -0.4 * b, 0.9 * b, 0.4 * b],
    [-0.3 * b, 0.2 * b, 1.03 * b, 0.34 * b],
    [-0.28 * b, 0.66 * m, 0.88 * b, 0.24 * b],
    [-0.24 * b, 1.02 * m, 0.4 * b, 0.1 * b],
  ]);
  put("head", g.loft(lower, { seg: 16, ...ALONG }), { color: palette[1] });
  // These eyes don't come from `eyes`, as they need a lid, a coloured ball and a pupil. They glow
  // faintly even when the shape names no colour.
  for (const side of [-1, 1]) {
    put("head", g.ball(0.25 * b, 10, 7), { color: palette[2], pos: [side * 0.56 * b, 0.5 * b, 0.22 * b] });
    put("head", g.ball(0.17 * b, 8, 6), {
      q: 0,
      color: shape.eyes ?? 0,
      emis: 0.15,
      rough: 0.2,
      pos: [side * 0.66 * b, 0.55 * b, 0.34 * b],
    });
    // A flat bar for a pupil. Its front reaches 0.52 b and the eyeball's 0.51 b, so it only just
    // stands out; a bigger eyeball would swallow it.
    put("head", g.box(0.2 * b, 0.05 * b, 0.06 * b), { ...BLACK, pos: [side * 0.7 * b, 0.55 * b, 0.49 * b] });
  }
};

/**
 * The record's type asks for an entry for every headKind, so a new kind doesn't compile until it
 * has a maker.
 */
const HEADS: Record<NonNullable<QuadShape["headKind"]>, HeadMaker> = {
  long,
  dog,
  round: round(false),
  cat: round(true),
  dragon,
  eagle,
  croc,
  toad,
};

/**
 * A shape without a headKind gets the long head.
 */
export const addQuadHead = (s: QuadSculpt): void => HEADS[s.shape.headKind ?? "long"](s);
