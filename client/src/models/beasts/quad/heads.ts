/*
 * Dresses the head of a standing four-legged animal: eyes first, then whichever of ears, nose,
 * lips and jaw its outline lists, and last the parts peculiar to its kind of head, looked up in a
 * table. Everything is measured in the space of the standing animal, and the sculpt's functions
 * carry it over to the bones. What should move with the mouth hangs on the jaw bone, the rest on
 * the head bone. The builders for dragon, eagle, cat and crocodile use literal coordinates, so
 * they do not follow a changed outline.
 */
import { tubeGeometry } from "../../../render/geometry/shapes";
import { shade } from "../../people/sculpt";
import type { Look } from "../beast";
import { cut } from "../flesh";
import type { QuadSculpt } from "./sculpt";
import type { QuadShape } from "./shapes";

type Point = readonly [x: number, y: number, z: number];
export const points = (list: readonly Point[]) => list.map(([x, y, z]) => ({ x, y, z }));

const BLACK: Look = { q: 0, color: 0x0a0806, rough: 0.3 };
const TOOTH: Look = { q: 0, color: 0xf0ead8, rough: 0.4 };
export const HORN: Look = { q: 0, color: 0xd8c8a0, rough: 0.55 };

/** Eyes in dark sockets, ears, nose and lips. */
export function addQuadHead(s: QuadSculpt): void {
  const { outline, shape } = s;
  addEyes(s);
  if (outline.ear) addEars(s, outline.ear);
  if (outline.nose) {
    const [y, z, half] = outline.nose;
    // Depth along z: with a headKind the nose is a nearly round button, without one it is pressed
    // to 0.3 of its radius.
    const flat = shape.headKind ? 0.8 : 0.3;
    s.pin("head", s.g.ball(half, 7, 4), { ...BLACK, pos: [0, y, z], scale: [1.1, 0.85, flat] });
  }
  if (outline.lips) {
    // Each entry becomes a strip 12 mm high, 6 mm to either side of y, with x as half its width.
    const lips = outline.lips.map(([x, y, z]) => cut([z, y + 0.006], [z, y - 0.006], x, 0));
    s.solid("head", lips, 8, BLACK);
  }
  if (outline.jaw) addJaw(s, outline.jaw);
  // Dogs and round heads have no entry, so the optional call passes over them.
  if (shape.headKind) HEADS[shape.headKind]?.(s);
}

/** A jaw that opens, with fangs that stand inside the upper lip while it is shut. */
function addJaw(s: QuadSculpt, jaw: NonNullable<QuadSculpt["outline"]["jaw"]>): void {
  const cuts = jaw.map(([zu, yu, zl, yl, half]) => cut([zu, yu], [zl, yl], half, 0));
  s.flesh("jaw", ["jaw"], cuts, 8, { color: s.palette[0] });
  // Dragons and crocodiles have teeth of their own.
  if (s.shape.scales) return;
  // The last slice but one sets size and place of the fangs, so a jaw needs at least two slices.
  // One 0.05 high gives a size of 0.045: the lower fangs are that long, the upper ones 1.2 times
  // as much, 0.054.
  const [z, y, , low, half] = jaw[jaw.length - 2]!;
  const size = 0.9 * (y - low);
  for (const side of [-1, 1]) {
    const x = side * 0.72 * half;
    s.pin("jaw", s.g.cone(0.25 * size, size, 4), { ...TOOTH, pos: [x, y + 0.3 * size, z - 0.2 * size] });
    // Pinned to the head, so it stays up when the jaw drops. It stands 15% further out than the
    // lower fang and 0.45 * size ahead of it, which keeps the two apart.
    s.pin("head", s.g.cone(0.3 * size, 1.2 * size, 4), {
      ...TOOTH,
      pos: [1.15 * x, y - 0.25 * size, z + 0.25 * size],
      rot: [Math.PI, 0, 0],
    });
  }
}

function addEyes({ outline, shape, palette, pin, g }: QuadSculpt): void {
  const [x, y, z, r] = outline.eye;
  const hunter = shape.eyes !== undefined || shape.headKind === "round";
  /** Of toads and crocodiles: they stand on the head, open all round. */
  const bulging = shape.headKind === "toad" || shape.headKind === "croc";
  const ahead = hunter ? 0.35 : 0.1;
  const cat = shape.headKind === "cat";
  // How far the eyeball sinks towards the midline, in radii: the smaller the share, the more it
  // stands out at the side.
  const inset = cat ? 0.5 : hunter ? 0.2 : 0.55;
  const look = shape.eyes ? { color: shape.eyes, emis: 0.35 } : { color: 0x1a100a, rough: 0.1 };
  for (const side of [-1, 1]) {
    const rot = [0, side * 0.5, 0] as const;
    pin("head", g.ball(r, 7, 4), {
      ...BLACK,
      ...look,
      pos: [side * (x - inset * r), y, z + ahead * r],
      rot,
      scale: [0.95, 0.75, 1.05],
    });
    // A dark upright pupil, for glowing eyes only. Its offset from the eyeball is the same
    // whatever the inset, 0.53 r outwards and 0.5 r forward: a cat's ball lies at x - 0.5 r and
    // its pupil at x + 0.03 r.
    if (shape.eyes) {
      pin("head", g.box(0.4 * r, 0.85 * r, 0.4 * r), {
        ...BLACK,
        pos: [side * (x + (0.53 - inset) * r), y, z + (ahead + 0.5) * r],
        rot: [0, side * 0.8, 0],
      });
    }
    if (bulging) continue;
    // A dark rim makes an almond of it.
    pin("head", g.ball(1.3 * r, 7, 4), {
      ...BLACK,
      rough: 0.55,
      pos: [side * (x - 0.85 * r), y, z - 0.1 * r],
      rot,
      scale: [0.9, 0.8, 1.3],
    });
    if (!hunter) continue;
    // The brow hangs over it, lowest at the nose: that is what makes it a threat.
    pin("head", g.ball(1.4 * r, 7, 4), {
      color: shade(palette[shape.headKind === "eagle" ? 1 : 0], 0.6),
      pos: [side * (x - (cat ? 0.8 : 0.55) * r), y + (cat ? 0.85 : 1) * r, z + 0.1 * r],
      rot: [0.3, side * 0.35, side * 0.5],
      scale: [1.3, cat ? 0.3 : 0.4, 1.35],
    });
  }
}

/** Leaves with a dark hollow in front. */
function addEars({ pin, g, shape, palette }: QuadSculpt, [x, y, z, out, back]: readonly number[]): void {
  const long = shape.ears;
  const wide = shape.headKind === "round" ? 0.75 : shape.headKind === "cat" ? 0.62 : 0.36;
  for (const side of [-1, 1]) {
    const turn = [back!, 0, -side * out!] as const;
    // Moves the middle of the ear 0.45 of its length from the root along its outward lean, so the
    // root stays put when that angle changes. The tilt backwards is left out of this sum.
    const pos = [side * (x! + 0.45 * long * Math.sin(out!)), y! + 0.45 * long * Math.cos(out!), z!] as const;
    // True for round heads alone, at 0.75. Their inner ball reaches 0.17 + 0.21 = 0.38 of the ear
    // length forward and the outer one 0.31, so the hollow shows in front.
    if (wide > 0.7) {
      pin("head", g.ball(0.62 * long, 9, 6), { color: palette[0], pos, scale: [1, 1.1, 0.5] });
      pin("head", g.ball(0.42 * long, 8, 5), {
        color: palette[2],
        pos: [pos[0], pos[1], pos[2] + 0.17 * long],
        scale: [1, 1.1, 0.5],
      });
      continue;
    }
    pin("head", g.cone(wide * long, 1.25 * long, 7), { color: palette[0], pos, rot: turn, scale: [1, 1, 0.6] });
    pin("head", g.cone(0.68 * wide * long, 0.95 * long, 6), {
      color: palette[2],
      pos: [pos[0], pos[1] - 0.05 * long, pos[2] + 0.13 * long],
      rot: turn,
      scale: [1, 1, 0.5],
    });
  }
}

/** Teeth along a jaw, on both sides: from and to, and how many. They point down, or up from a lower jaw. */
function addTeeth(s: QuadSculpt, from: Point, to: Point, count: number, size: number, up = false): void {
  const bone = up ? "jaw" : "head";
  for (const side of [-1, 1]) {
    for (let i = 0; i < count; i++) {
      // Runs from 0 to 1 with both ends included, so count must be at least 2. Six teeth stand at
      // 0, 0.2, 0.4, 0.6, 0.8 and 1.
      const t = i / (count - 1);
      const [x, y, z] = from.map((n, axis) => n + (to[axis]! - n) * t) as unknown as Point;
      // Every second tooth is shorter, which breaks up the row: a size of 0.085 gives 0.085 and
      // 0.0595 in turn.
      const long = size * (i % 2 ? 0.7 : 1);
      s.pin(bone, s.g.cone(0.26 * size, long, 4), {
        ...TOOTH,
        pos: [side * x, y + (up ? 0.35 : -0.35) * long, z],
        rot: [up ? 0 : Math.PI, 0, 0],
      });
    }
  }
}

function dragon(s: QuadSculpt): void {
  const { solid, palette, pin } = s;
  const gorge = [cut([1.95, 2.44], [1.95, 2.34], 0.14, 0), cut([2.42, 2.37], [2.42, 2.29], 0.06, 0)];
  solid("head", gorge, 7, { q: 0, color: 0x5a1410, rough: 0.4 });
  addTeeth(s, [0.135, 2.4, 2.17], [0.07, 2.46, 2.54], 6, 0.085);
  addTeeth(s, [0.1, 2.33, 2.28], [0.045, 2.27, 2.51], 4, 0.07, true);
  for (const side of [-1, 1]) {
    const horn = points([
      [side * 0.11, 2.83, 1.93],
      [side * 0.2, 2.98, 1.72],
      [side * 0.27, 3.02, 1.46],
      [side * 0.29, 3.13, 1.22],
    ]);
    pin("head", tubeGeometry(horn, 0.068, 0.008, 7), { ...HORN, color: 0xd8ccb0 });
    const cheek = points([
      [side * 0.18, 2.55, 1.92],
      [side * 0.29, 2.56, 1.78],
      [side * 0.34, 2.6, 1.64],
    ]);
    pin("head", tubeGeometry(cheek, 0.04, 0.005, 5), { ...HORN, color: 0xb0a488 });
    // A ridge over each eye draws the brows down.
    const brow = [
      cut([1.96, 2.87], [1.96, 2.79], 0.05, 0, side * 0.13),
      cut([2.12, 2.81], [2.12, 2.74], 0.045, 0, side * 0.15),
      cut([2.24, 2.72], [2.24, 2.69], 0.015, 0, side * 0.12),
    ];
    // The last argument of each cut moves the slice sideways from the midline, which gives each
    // eye a ridge of its own.
    solid("head", brow, 6, { q: 2, color: palette[2] });
    pin("head", s.g.ball(0.022, 6, 5), { ...BLACK, pos: [side * 0.06, 2.63, 2.56] });
  }
}

/** The hooked beak of an eagle. */
function eagle({ solid }: QuadSculpt): void {
  // The last slice makes the hook: its upper edge lies at z 1.33, behind the 1.34 before it, and
  // it drops to y 1.42, below the 1.455 where the lower beak ends.
  const beak = [
    cut([1.06, 1.7], [1.07, 1.5], 0.1, 0),
    cut([1.18, 1.69], [1.17, 1.5], 0.075, 0),
    cut([1.29, 1.63], [1.24, 1.49], 0.05, 0),
    cut([1.34, 1.53], [1.29, 1.46], 0.03, 0),
    cut([1.33, 1.43], [1.315, 1.42], 0.008, 0),
  ];
  solid("head", beak, 8, { q: 3, color: 0xd8a030, metal: 0, rough: 0.35 });
  const lower = [cut([1.05, 1.51], [1.05, 1.44], 0.075, 0), cut([1.22, 1.49], [1.21, 1.455], 0.035, 0)];
  solid("jaw", lower, 7, { q: 3, color: 0xb07820, metal: 0, rough: 0.4 });
}

/** Pads with whiskers beside the nose, and a chin: a bear's snout is one piece. */
function cat({ pin, g, palette }: QuadSculpt): void {
  const look = { color: shade(palette[2], 1.25) };
  for (const side of [-1, 1])
    pin("head", g.ball(0.04, 8, 5), { ...look, pos: [side * 0.034, 0.716, 0.863], scale: [1, 0.8, 1] });
  pin("jaw", g.ball(0.028, 7, 4), { ...look, pos: [0, 0.664, 0.853] });
}

function croc(s: QuadSculpt): void {
  addTeeth(s, [0.15, 0.275, 1.34], [0.098, 0.27, 1.88], 6, 0.055);
  // The lower row is set further in than the upper one, 0.066 against 0.098 at the front, so the
  // teeth do not meet.
  addTeeth(s, [0.098, 0.268, 1.44], [0.066, 0.262, 1.86], 4, 0.05, true);
  for (const side of [-1, 1]) {
    s.pin("head", s.g.ball(0.05, 8, 5), { color: s.palette[0], pos: [side * 0.088, 0.5, 1.18], scale: [1, 1, 1.3] });
    s.pin("head", s.g.ball(0.018, 6, 5), { ...BLACK, pos: [side * 0.045, 0.355, 1.9] });
  }
}

/** Eyes that stand on the head, with a slit across. */
function toad({ pin, g, outline, palette }: QuadSculpt): void {
  const [x, y, z, r] = outline.eye;
  for (const side of [-1, 1]) {
    // A mound in the colour of the coat behind each eye. Its front reaches z + r, while the
    // eyeball from addEyes reaches z + 1.4 r and so stays in view.
    pin("head", g.ball(1.35 * r, 10, 7), { color: palette[0], pos: [side * (x - 0.55 * r), y, z - 0.35 * r] });
  }
}

const HEADS: Partial<Record<NonNullable<QuadShape["headKind"]>, (s: QuadSculpt) => void>> = {
  dragon,
  eagle,
  cat,
  croc,
  toad,
};
