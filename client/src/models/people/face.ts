import { type BufferGeometry, Color, type ColorRepresentation } from "three";
import { lerp, smoothstep } from "../../base/numbers";
import { type Table, table } from "../../base/table";
import { depthProbe } from "../kit/depth-probe";
import { type FaceParams, gaussFalloff } from "../kit/head";
import type { Ring, Vec3 } from "../kit/loft";
import { hidesSkull } from "./hair";
import { CLOTH, type Sculpt, SKIN, shade } from "./sculpt";

const MAN: FaceParams = { jaw: 0.84, wide: 0.77, nose: 0.08, cheek: 0.045, chin: 0.13, socket: 0.09, brow: 0.1 };
const WOMAN: FaceParams = { jaw: 0.68, wide: 0.76, nose: 0.05, cheek: 0.06, chin: 0.09, socket: 0.07, brow: 0.04 };
const BRUTE: FaceParams = { jaw: 1.02, wide: 0.84, nose: 0.08, cheek: 0.08, chin: 0.1, socket: 0.1, brow: 0.2 };

const FACES: Table<FaceParams> = table({
  human: MAN,
  orc: BRUTE,
  boss: BRUTE,
  goblin: { jaw: 0.6, wide: 0.86, brow: 0.14, nose: 0.1, noseLen: 1.2, cheek: 0.08, chin: 0.1, socket: 0.1 },
  zombie: { jaw: 0.74, wide: 0.76, brow: 0.12, nose: 0.04, cheek: 0.09, chin: 0.1, socket: 0.17 },
});

/** What a face says at rest. Angles in radians, lengths in head units. */
interface Expression {
  /** How far the upper lid covers the eye: 0 wide open, 1 shut. */
  lid: number;
  /** The inner end of lid and brow sinks: anger above 0, sorrow below. */
  frown: number;
  /** Height of the mouth's corners above its middle. */
  smile: number;
  /** Half the width of the mouth. */
  mouth: number;
  /** Thickness of the brows. */
  brow: number;
  eye: number;
  /** Length, half-width and depth of the nose. */
  nose: readonly [length: number, wide: number, deep: number];
}

const MILD: Expression = {
  lid: 0.32,
  frown: 0.07,
  smile: 0.02,
  mouth: 0.21,
  brow: 1,
  eye: 0.135,
  nose: [0.46, 0.095, 0.2],
};
const GRIM: Expression = {
  lid: 0.4,
  frown: 0.36,
  smile: -0.06,
  mouth: 0.3,
  brow: 1.5,
  eye: 0.125,
  nose: [0.36, 0.18, 0.2],
};

const EXPRESSIONS: Table<Expression> = table({
  human: MILD,
  orc: GRIM,
  boss: { ...GRIM, frown: 0.45 },
  goblin: { lid: 0.3, frown: 0.4, smile: 0.1, mouth: 0.32, brow: 1.1, eye: 0.165, nose: [0.62, 0.11, 0.42] },
  zombie: { lid: 0.15, frown: -0.18, smile: -0.035, mouth: 0.22, brow: 0.5, eye: 0.14, nose: [0.34, 0.08, 0.1] },
});

/** The measures of one head, shared by everything that sits on it. */
export interface HeadFrame {
  face: FaceParams;
  /** The head unit, and the half-width, which is larger on broad heads. */
  v: number;
  D: number;
  /** Height of the head's centre above its bone. */
  Hc: number;
  /** Depth of the face at a point, in the bone's space. */
  zs: (x: number, y: number) => number;
}

/**
 * Leaves out the part of a skull that lies well under hair or a helmet: a third of the head's triangles. Helmets reach
 * `deeper` than hair.
 */
function openSkull(head: BufferGeometry, { v, Hc }: HeadFrame, deeper: number): void {
  const position = head.getAttribute("position");
  const hidden = (i: number): boolean => {
    const angle = Math.abs(Math.atan2(position.getX(i), position.getZ(i)));
    const y = (position.getY(i) - Hc) / (1.12 * v) + deeper;
    return y > lerp(lerp(0.64, 0.12, smoothstep(0.75, 1.3, angle)), -0.16, smoothstep(1.5, 2.3, angle));
  };
  const index = [...(head.index?.array ?? [])];
  head.setIndex(
    index.filter((_, i) => {
      const first = i - (i % 3);
      return ![0, 1, 2].every((corner) => hidden(index[first + corner] as number));
    }),
  );
}

export function addHead(s: Sculpt): HeadFrame {
  const { shapes, put, P, kind } = s;
  const b = P.bulk;
  const v = 0.115 * P.headS * (s.female ? 0.96 : 1);
  const D = s.orcish ? v * 1.08 : v;
  const Hc = 1.08 * v;
  const face = s.female && kind === "human" ? WOMAN : (FACES[kind] ?? MAN);
  const slim = s.female ? 0.8 : 1;
  put(
    "neck",
    shapes.torso(
      -0.07,
      0.13,
      [
        [0, 0.105 * b, 0.075 * b],
        [0.25, 0.07 * b * slim, 0.064 * b * slim],
        [0.5, 0.054 * b * slim, 0.058 * b * slim],
        [1, 0.051 * b * slim, 0.055 * b * slim],
      ],
      { seg: 12, caps: [false, false] },
    ),
    {
      ...s.bare,
      // The chin's shadow.
      paint: (color, _x, y) => color.multiplyScalar(1 - 0.35 * smoothstep(0.02, 0.1, y)),
    },
  );
  const head = shapes
    .head(face)
    .scale(D, 1.12 * v, 1.05 * v)
    .translate(0, Hc, 0.015);
  const frame: HeadFrame = { face, v, D, Hc, zs: depthProbe(head) };
  if (hidesSkull(s)) openSkull(head, frame, s.helm ? 0.1 : 0);
  put("head", head, { ...s.bare, paint: complexion(s, frame) });
  addEyes(s, frame);
  addNose(s, frame);
  addMouth(s, frame);
  if (!s.helm) addEars(s, frame);
  return frame;
}

const moodOf = (s: Sculpt): Expression => {
  const mood = EXPRESSIONS[s.kind] ?? MILD;
  return s.female && s.kind === "human"
    ? { ...mood, lid: 0.16, frown: 0.02, brow: 0.6, eye: 0.165, nose: [0.38, 0.1, 0.16] }
    : mood;
};

/** Warm cheeks, shaded sockets and jaw: a face reads from ten steps away by these, not by its shape. */
function complexion(s: Sculpt, { v, D, Hc }: HeadFrame): NonNullable<Sculpt["bare"]["paint"]> {
  const living = s.kind !== "zombie";
  const stubble = s.kind === "human" && !s.female;
  const blush = new Color(living ? 0xc0503a : 0x4a5a40);
  const beard = new Color(s.hair);
  const fur = s.opts.hide === "fur" ? new Color(s.cloth) : null;
  return (color, px, py, pz) => {
    const x = px / D;
    const y = (py - Hc) / (1.12 * v);
    // Only the face is bare.
    if (fur) color.lerp(fur, Math.max(1 - smoothstep(0.3, 0.5, pz / v), smoothstep(0.45, 0.65, y)));
    if (pz < 0) return;
    const cheek = gaussFalloff((Math.abs(x) - 0.42) ** 2 + (y + 0.16) ** 2, 0.17);
    const socket = gaussFalloff((Math.abs(x) - 0.28) ** 2 + (y - 0.13) ** 2, 0.13);
    const jaw = smoothstep(-0.62, -1, y);
    color.lerp(blush, 0.2 * cheek);
    if (stubble) color.lerp(beard, 0.13 * smoothstep(-0.28, -0.6, y));
    color.multiplyScalar(1 - (living ? 0.28 : 0.5) * socket - 0.3 * jaw);
  };
}

/** How light a colour is to the eye, 0 to 1. */
const luminance = (color: ColorRepresentation): number => {
  const { r, g, b } = new Color(color);
  return 0.21 * r + 0.72 * g + 0.07 * b;
};

function addEyes(s: Sculpt, { v, Hc, zs }: HeadFrame): void {
  const { shapes, put, opts } = s;
  const mood = moodOf(s);
  const eyeY = Hc + 0.13 * v;
  const r = mood.eye * v;
  for (const side of [-1, 1]) {
    const x = 0.295 * side * v * (s.orcish ? 1.08 : 1);
    const z = zs(x, eyeY) - 0.7 * r;
    const at: Vec3 = [x, eyeY, z];
    // Only the front of an eyeball is ever seen.
    const cap = (size: number, theta: number, around: number, high: number) =>
      shapes.dome(size, theta * Math.PI, around, high).rotateX(Math.PI / 2);
    const ball = cap(r, 0.5, 10, 4);
    if (opts.eyes) put("head", ball, { pos: at, q: SKIN, color: opts.eyeColor ?? 0x1a1410, rough: 0.25, emis: 0.55 });
    else {
      put("head", ball, { pos: at, q: SKIN, color: 0xe4dccb, rough: 0.25 });
      const iris: Vec3 = [x + side * 0.16 * r, eyeY - 0.04 * r, z + 0.44 * r];
      put("head", cap(0.64 * r, 0.42, 10, 3), { pos: iris, q: SKIN, color: 0x4a3018, rough: 0.12 });
      if (shapes.detail >= 1) {
        const pupil: Vec3 = [iris[0], iris[1], iris[2] + 0.43 * r];
        put("head", cap(0.28 * r, 0.4, 7, 2), { pos: pupil, q: SKIN, color: 0x0c0806, rough: 0.08 });
      }
    }
    // Lids are caps over the eye. The upper one is tilted by the mood, and its edge is a lash line.
    const open = (0.25 + 0.42 * mood.lid) * Math.PI;
    put("head", shapes.dome(r * 1.18, open, 12, 4), {
      ...s.bare,
      color: shade(s.skin, 0.72),
      pos: at,
      rot: [0.42, 0, side * mood.frown],
    });
    if (shapes.detail >= 1 || s.kind !== "human")
      put("head", shapes.dome(r * 1.13, 0.24 * Math.PI, 10, 3), {
        ...s.bare,
        color: shade(s.skin, 0.94),
        pos: at,
        rot: [Math.PI - 0.25, 0, 0],
      });
    addBrow(s, { v, zs, x, y: eyeY + (0.17 + 0.35 * (mood.eye - 0.135)) * v, side });
  }
}

interface BrowPlace {
  v: number;
  zs: HeadFrame["zs"];
  x: number;
  y: number;
  side: number;
}

function addBrow(s: Sculpt, { v, zs, x, y, side }: BrowPlace): void {
  const mood = moodOf(s);
  const point = (out: number, up: number, rx: number): Ring => {
    const px = x + out * side * v;
    const py = y + up * v;
    return { p: [px, py, zs(px, py) + 0.012 * v], rx: rx * v * mood.brow, rz: 0.028 * v, n: 2 };
  };
  const rings = [
    point(-0.17, -0.22 * mood.frown, 0.03),
    point(-0.02, 0.035, 0.036),
    point(0.13, 0.03 + 0.08 * mood.frown, 0.026),
    point(0.23, -0.03 + 0.12 * mood.frown, 0.01),
  ];
  const color = luminance(s.hair) > 0.3 ? shade(s.hair, 0.55) : s.hair;
  s.put("head", s.shapes.loft(rings, { seg: 6, front: [0, 0, 1], caps: [false, false] }), { q: CLOTH, color });
}

function addNose(s: Sculpt, { v, Hc, zs }: HeadFrame): void {
  const [length, wide, deep] = moodOf(s).nose;
  const top = Hc + 0.12 * v;
  const ring = (t: number, rx: number, out: number): Ring => {
    const y = top - t * length * v;
    return {
      p: [0, y, zs(0, y) - 0.05 * v + out * deep * v * 0.5],
      rx: rx * v,
      rz: (0.05 + out * deep * 0.5) * v,
      n: 2,
    };
  };
  const rings = [
    ring(0, 0.07, -0.3),
    ring(0.4, 0.07, 0.4),
    ring(0.76, wide * 0.85, 0.88),
    ring(0.93, wide, 0.86),
    ring(1.06, wide * 0.8, 0.4),
  ];
  s.put("head", s.shapes.loft(rings, { seg: 9, round: true, caps: [false, true] }), {
    ...s.bare,
    paint: (color, _x, y) => {
      // The tip is warm, the underside dark.
      const t = (top - y) / (length * v);
      color.multiplyScalar(1.04 - 0.35 * smoothstep(0.9, 1.08, t));
    },
  });
}

function addMouth(s: Sculpt, { v, Hc, zs }: HeadFrame): void {
  const { shapes, put, kind, orcish } = s;
  const mood = moodOf(s);
  const y0 = Hc - 0.53 * v;
  const half = mood.mouth * v;
  const living = kind === "human";
  const line = (up: number, thick: number, out: number): Ring[] =>
    [-1, -0.45, 0, 0.45, 1].map((at) => {
      // The lips meet in the corners.
      const y = y0 + up * (1 - 0.9 * at * at) * v + at * at * mood.smile * v;
      const fade = 1 - 0.78 * at * at;
      return {
        p: [at * half, y, zs(at * half, y) + (out - 0.012 * at * at) * v],
        rx: thick * fade * v,
        rz: 0.03 * v,
        n: 2,
      };
    });
  const lips = new Color(s.skin).multiply(new Color(s.female ? 0xd0655c : 0xd29a8c));
  const lip = { ...s.bare, color: living ? lips : shade(s.skin, 0.5), rough: 0.42 };
  // A dark line between two lips; monsters show the line alone.
  put("head", shapes.loft(line(0, 0.014, 0.012), { seg: 5, front: [0, 0, 1], caps: [false, false] }), {
    q: SKIN,
    color: new Color(s.skin).multiply(new Color(s.female ? 0x8a2c2c : 0x4a2420)),
  });
  // From a few steps away the line is all that is seen.
  if (living && shapes.detail >= 1) {
    put("head", shapes.loft(line(0.03, 0.034, -0.004), { seg: 6, front: [0, 0, 1], round: true }), lip);
    put("head", shapes.loft(line(-0.038, 0.046, -0.002), { seg: 6, front: [0, 0, 1], round: true }), lip);
  }
  const ivory = { q: SKIN, color: 0xe4dcc0 } as const;
  for (const side of [-1, 1]) {
    if (orcish) {
      const x = 0.26 * side * v;
      const tusk: Ring[] = [
        { p: [x, y0 - 0.06 * v, zs(x, y0 - 0.06 * v) - 0.02 * v], rx: 0.07 * v, rz: 0.07 * v },
        { p: [x * 1.12, y0 + 0.14 * v, zs(x, y0) + 0.07 * v], rx: 0.055 * v, rz: 0.055 * v },
        { p: [x * 1.2, y0 + 0.36 * v, zs(x, y0) + 0.06 * v], rx: 0.008 * v, rz: 0.008 * v },
      ];
      put("head", shapes.loft(tusk, { seg: 7, caps: [false, false] }), ivory);
    } else if (kind === "goblin") {
      for (const [out, size] of [
        [0.13, 1],
        [0.24, 0.75],
      ] as const) {
        const x = out * side * v;
        put("head", shapes.cone(0.04 * v, 0.15 * size * v, 5), {
          ...ivory,
          pos: [x, y0 - 0.05 * v, zs(x, y0) + 0.02 * v],
          rot: [Math.PI, 0, 0],
        });
      }
    }
  }
}

function addEars(s: Sculpt, { v, D, Hc }: HeadFrame): void {
  const { shapes, put } = s;
  for (const side of [-1, 1]) {
    if (s.kind === "goblin") {
      // Long, leaf-shaped, swept back.
      const ear: Ring[] = [
        { p: [side * 0.74 * v, Hc - 0.02 * v, -0.02 * v], rx: 0.16 * v, rz: 0.07 * v },
        { p: [side * 1.15 * v, Hc + 0.12 * v, -0.12 * v], rx: 0.25 * v, rz: 0.05 * v },
        { p: [side * 1.7 * v, Hc + 0.34 * v, -0.36 * v], rx: 0.14 * v, rz: 0.035 * v },
        { p: [side * 2.1 * v, Hc + 0.5 * v, -0.55 * v], rx: 0.01 * v, rz: 0.01 * v },
      ];
      put("head", shapes.loft(ear, { seg: 7 }), {
        ...s.bare,
        paint: (color, x) => color.multiplyScalar(0.75 + 0.12 * (Math.abs(x) / v)),
      });
      continue;
    }
    const pointed = s.orcish ? 1.35 : 1;
    put("head", shapes.ball(0.2 * v, 8, 5), {
      ...s.bare,
      color: shade(s.skin, 0.9),
      pos: [0.79 * side * D, Hc - 0.02 * v, -0.04 * v],
      rot: [0.15, 0, -0.12 * side],
      scale: [0.34, 1.05 * pointed, 0.7],
    });
  }
}
