import { type BufferGeometry, Color, type ColorRepresentation } from "three";
import { type Table, table } from "../../base/table";
import type { FaceParams } from "../kit/head";
import type { Vec3 } from "../kit/loft";
import { CLOTH, type Sculpt, SKIN, shade } from "./sculpt";

const FACES: Table<FaceParams> = table({
  human: {},
  orc: { jaw: 0.97, wide: 0.88, brow: 0.15, nose: 0.26, cheek: 0.07, chin: 0.05 },
  boss: { jaw: 0.97, wide: 0.88, brow: 0.15, nose: 0.26, cheek: 0.07, chin: 0.05 },
  goblin: { jaw: 0.62, wide: 0.86, brow: 0.1, nose: 0.42, noseLen: 1.5, chin: 0.03 },
  zombie: { jaw: 0.7, brow: 0.09, cheek: 0.02, socket: 0.11 },
});

/** What lids, brows and the corners of the mouth say. Angles in radians, lengths in head units. */
interface Expression {
  /** How far the upper lid covers the eye: 0 wide open, 1 shut. */
  lid: number;
  /** The inner end of lid and brow sinks: anger above 0, sorrow below. */
  frown: number;
  /** Height of the mouth's corners above its middle. */
  smile: number;
  /** Thickness of the brows. */
  brow: number;
}

const EXPRESSIONS: Table<Expression> = table({
  human: { lid: 0.36, frown: 0.06, smile: 0.018, brow: 1 },
  orc: { lid: 0.42, frown: 0.34, smile: -0.05, brow: 1.4 },
  boss: { lid: 0.42, frown: 0.42, smile: -0.06, brow: 1.5 },
  goblin: { lid: 0.34, frown: 0.36, smile: 0.09, brow: 1.1 },
  zombie: { lid: 0.2, frown: -0.16, smile: -0.03, brow: 0.6 },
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

/** How far forward the surface lies at (x, y): the foremost triangle that covers the point. */
function depthProbe(geometry: BufferGeometry): HeadFrame["zs"] {
  const position = geometry.getAttribute("position");
  const index = geometry.index?.array ?? [];
  return (x, y) => {
    let best = 0;
    for (let i = 0; i < index.length; i += 3) {
      const a = index[i] as number;
      const b = index[i + 1] as number;
      const c = index[i + 2] as number;
      const ax = position.getX(a) - x;
      const bx = position.getX(b) - x;
      const cx = position.getX(c) - x;
      if ((ax > 0 && bx > 0 && cx > 0) || (ax < 0 && bx < 0 && cx < 0)) continue;
      const ay = position.getY(a) - y;
      const by = position.getY(b) - y;
      const cy = position.getY(c) - y;
      const u = bx * cy - cx * by;
      const v = cx * ay - ax * cy;
      const w = ax * by - bx * ay;
      if ((u < 0 || v < 0 || w < 0) && (u > 0 || v > 0 || w > 0)) continue;
      const area = u + v + w;
      if (area === 0) continue;
      const z = (u * position.getZ(a) + v * position.getZ(b) + w * position.getZ(c)) / area;
      if (z > best) best = z;
    }
    return best;
  };
}

export function addHead(s: Sculpt): HeadFrame {
  const { shapes, put, P, kind } = s;
  const b = P.bulk;
  const v = 0.115 * P.headS * (s.female ? 0.97 : 1);
  const D = s.orcish ? v * 1.08 : v;
  const Hc = 1.08 * v;
  let face = FACES[kind] ?? {};
  if (s.female) face = { ...face, jaw: 0.66, brow: 0.04, nose: 0.16, chin: 0.05 };
  const skin = { q: SKIN, color: s.skin } as const;
  put(
    "neck",
    shapes.torso(
      -0.06,
      0.12,
      [
        [0, 0.085 * b, 0.066 * b],
        [0.35, (s.female ? 0.045 : 0.054) * b, 0.056 * b],
        [1, (s.female ? 0.042 : 0.049) * b, 0.052 * b],
      ],
      { seg: 12, caps: [false, false] },
    ),
    skin,
  );
  const head = shapes
    .head(face)
    .scale(D, 1.12 * v, 1.05 * v)
    .translate(0, Hc, 0.015);
  put("head", head, skin);
  const frame: HeadFrame = { face, v, D, Hc, zs: depthProbe(head) };
  addFeatures(s, frame);
  return frame;
}

/** How dark a colour is to the eye, 0 to 1. */
const luminance = (color: ColorRepresentation): number => {
  const { r, g, b } = new Color(color);
  return 0.21 * r + 0.72 * g + 0.07 * b;
};

function addFeatures(s: Sculpt, frame: HeadFrame): void {
  const { shapes, put, kind, orcish, opts } = s;
  const { v, D, Hc, zs } = frame;
  const skin = { q: SKIN, color: s.skin } as const;
  const mood = EXPRESSIONS[kind] ?? (EXPRESSIONS["human"] as Expression);
  const wide = orcish ? 1.08 : 1;
  const eyeY = Hc + 0.1456 * v;

  for (const side of [-1, 1]) {
    const x = 0.3 * side * v * wide;
    const r = (kind === "goblin" ? 0.15 : 0.125) * v;
    const z = zs(x, eyeY) - 0.075 * v;
    const eye = shapes.ball(r, 10, 8);
    if (opts.eyes)
      put("head", eye, { pos: [x, eyeY, z], q: SKIN, color: opts.eyeColor ?? 0x1a1410, rough: 0.25, emis: 1.3 });
    else {
      put("head", eye, { pos: [x, eyeY, z], q: SKIN, color: 0xe6dfd0, rough: 0.25 });
      // Pupils look a little inward and sit on the front of the eye, under the lid's shade.
      put("head", shapes.ball(0.072 * v, 8, 6), {
        pos: [x - side * 0.012 * v, eyeY - 0.012 * v, z + r - 0.045 * v],
        q: SKIN,
        color: 0x1a120c,
        rough: 0.2,
      });
    }
    // The upper lid is a cap over the eye, tilted by the mood.
    const lid = (0.28 + 0.4 * mood.lid) * Math.PI;
    put("head", shapes.dome(r * 1.16, lid, 10, 5), {
      ...skin,
      color: shade(s.skin, 0.8),
      pos: [x, eyeY, z],
      rot: [0.35, 0, side * mood.frown],
    });
    // The lower one is thin: without it the eye stares.
    put("head", shapes.dome(r * 1.12, 0.26 * Math.PI, 10, 3), {
      ...skin,
      color: shade(s.skin, 0.88),
      pos: [x, eyeY, z],
      rot: [Math.PI - 0.15, 0, 0],
    });

    const browY = (share: number) => eyeY + v * (0.16 + share);
    const point = (out: number, up: number): Vec3 => {
      const px = x + out * side * v;
      return [px, browY(up), zs(px, browY(up)) + 0.008 * v];
    };
    const rings = [
      { p: point(-0.17, -0.25 * mood.frown), rx: 0.034 * v * mood.brow, rz: 0.03 * v },
      { p: point(0.02, 0.035), rx: 0.036 * v * mood.brow, rz: 0.032 * v },
      { p: point(0.2, 0.01 + 0.12 * mood.frown), rx: 0.016 * v * mood.brow, rz: 0.02 * v },
    ];
    if (s.female) for (const ring of rings) ring.rx *= 0.65;
    const dark = luminance(s.hair) > 0.35 ? shade(s.hair, 0.6) : s.hair;
    put("head", shapes.loft(rings, { seg: 6, front: [0, 0, 1] }), { q: CLOTH, color: dark });

    if (kind === "goblin") {
      put("head", shapes.cone(0.22 * v, 1.4 * v, 5), {
        ...skin,
        pos: [1.15 * side * v, Hc, -0.1 * v],
        rot: [0, 0, -1.25 * side],
        scale: [1, 1, 0.55],
      });
    } else {
      put("head", shapes.ball(0.2 * v, 8, 6), {
        ...skin,
        pos: [0.8 * side * D, Hc - 0.05 * v, -0.05 * v],
        scale: [0.35, 1.05, 0.75],
      });
    }
  }

  const mouth = Hc - 0.5264 * v;
  const half = (kind === "goblin" ? 0.3 : orcish ? 0.28 : 0.2) * v;
  const lips = [-1, 0, 1].map((at) => {
    const y = mouth + Math.abs(at) * mood.smile * v;
    return {
      p: [at * half, y, zs(at * half, y) - (at ? 0.02 : 0.012) * v] as const,
      rx: (at ? 0.028 : 0.05) * v,
      rz: 0.032 * v,
    };
  });
  const lipColor = new Color(s.skin).multiply(new Color(s.female ? 0xc0605c : 0xc07a70));
  put("head", shapes.loft(lips, { seg: 8, front: [0, 0, 1] }), { q: SKIN, color: lipColor, rough: 0.45 });

  const ivory = { q: SKIN, color: 0xeee6cc } as const;
  for (const side of [-1, 1]) {
    if (orcish) {
      put("head", shapes.cone(0.1 * v, 0.45 * v, 5), {
        ...ivory,
        pos: [0.3 * side * v, Hc - 0.42 * v, zs(0.3 * side * v, Hc - 0.55 * v) + 0.01 * v],
        rot: [0.2, 0, -0.15 * side],
      });
    } else if (kind === "goblin") {
      put("head", shapes.cone(0.05 * v, 0.18 * v, 4), {
        ...ivory,
        pos: [0.15 * side * v, Hc - 0.58 * v, zs(0.15 * side * v, Hc - 0.55 * v) + 0.01 * v],
        rot: [Math.PI, 0, 0],
      });
    }
  }
}
