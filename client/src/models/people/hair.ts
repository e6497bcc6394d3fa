import { type BufferGeometry, Color } from "three";
import { lerp, smoothstep } from "../../base/numbers";
import { gaussFalloff } from "../kit/head";
import type { Ring } from "../kit/loft";
import type { HeadFrame } from "./face";
import { blend, type Sculpt, shade } from "./sculpt";

/** How a style falls. Lengths in head units, measured from the middle of the head. */
interface HairStyle {
  /** Height of the hairline over the brow and at the nape. */
  front?: number;
  back?: number;
  /** Thickness of the cap over the skull; 1.07 lies on it. */
  puff?: number;
  /** How far down the hair hangs behind and beside the head. */
  fall?: number;
  /** How wide it is at its end, against the head. */
  end?: number;
  /** How far it covers the side of the face: 0 behind the ears. */
  frame?: number;
  tail?: "tail" | "braid";
  /** Shaved: a shadow of hair. */
  shaved?: boolean;
  /** A tuft swept up from the brow. */
  tuft?: boolean;
}

const SHORT: HairStyle = { back: -0.62, tuft: true };

/** The styles of character creation. Any other name is the plain short cut. */
const STYLES: { readonly [style: string]: HairStyle | undefined } = {
  __proto__: null as never,
  short: SHORT,
  lateral: { puff: 1.12, front: 0.44, back: -0.68, tuft: true },
  buzzed: { puff: 1.02, front: 0.52, back: -0.3, shaved: true },
  buzzedf: { puff: 1.02, front: 0.5, back: -0.3, shaved: true },
  rente: { puff: 1.035, front: 0.5, back: -0.38, shaved: true },
  afro: { puff: 1.36, front: 0.42, back: -0.5 },
  medio: { fall: 1.15, end: 0.96, frame: 0.28 },
  chanel: { puff: 1.12, fall: 0.95, end: 1.12, frame: 0.42, front: 0.36 },
  reto: { fall: 1.5, end: 1.02, frame: 0.36 },
  long: { fall: 2.6, end: 0.95, frame: 0.34 },
  rabo: { back: -0.6, tail: "tail" },
  buns: { back: -0.6, tail: "tail" },
  tranca: { back: -0.66, tail: "braid" },
};

const BARE: readonly unknown[] = ["mohawk", "bald", "none"];

/** Whether hair or a helmet lies over the whole skull. */
export const hidesSkull = (s: Sculpt): boolean => !!s.helm || !BARE.includes(s.opts.hairStyle);

/** Townswomen come with the same plain cut as the men beside them; it is seen as one of these. */
const WOMEN: readonly string[] = ["tranca", "medio", "rabo", "long", "reto"];

export function addHair(s: Sculpt, h: HeadFrame): void {
  const name = s.opts.hairStyle;
  if (name === "mohawk") {
    addCrest(s, h);
    return;
  }
  if (s.helm || !hidesSkull(s)) return;
  const plain = s.female && s.opts.hero === undefined && name === "short";
  const style = STYLES[(plain ? WOMEN[new Color(s.hair).getHex() % WOMEN.length] : name) ?? ""] ?? SHORT;
  addCap(s, h, style);
  if (style.fall) addFall(s, h, style);
  if (style.tail) addTail(s, h, style.tail);
}

/** The hair on the skull. It ends on the skin, in a line from the brow over the temples to the nape. */
function addCap(s: Sculpt, { face, v, D, Hc }: HeadFrame, style: HairStyle): void {
  const { front = 0.5, back = -0.55, puff = 1.07, shaved = false, tuft = false } = style;
  const thick = puff - 0.98;
  // The hairline lies in the skin; a coarse one would be cut into teeth by it.
  const rim = s.shapes.detail >= 1 ? -0.012 : 0.018;
  const cap = s.shapes.patch(face, {
    around: Math.PI,
    // With fewer the temples of villagers would be ragged.
    columns: s.shapes.detail >= 1 ? 25 : 32,
    rows: 8,
    top: () => 1,
    bottom: (angle) => {
      const a = Math.abs(angle);
      // Brow, temple, sideburn, behind the ear, nape.
      if (a < 0.75) return front + 0.055 * Math.sin(a * 3.4);
      if (a < 1.3) return lerp(front + 0.05, -0.02, smoothstep(0.75, 1.3, a));
      return lerp(-0.02, back, smoothstep(1.5, 2.3, a));
    },
    out: (angle, y, t) => {
      if (shaved) return 0.022;
      // A quiff, swept to one side.
      const quiff = tuft
        ? 0.17 * Math.min(1, 6 * (1 - y)) * gaussFalloff((angle - 0.2) ** 2 + 3 * (y - 0.62) ** 2, 0.45)
        : 0;
      const lock = (0.16 * thick + 0.16 * quiff) * Math.sin(angle * 9 + 2.5 * y) * Math.min(1, 2 * (1 - y));
      return (thick + quiff + lock) * Math.min(1, 0.12 + 3.2 * (1 - t)) + (t === 1 ? rim : 0);
    },
  });
  s.put("head", cap.scale(D, 1.12 * v, 1.05 * v).translate(0, Hc, 0.015), {
    ...s.locks,
    color: shaved ? blend(s.hair, s.skin, 0.35) : s.hair,
  });
}

/** One curtain round the back of the head: its front is drawn in behind the face and into the neck. */
function addFall(s: Sculpt, { face, v, D, Hc }: HeadFrame, style: HairStyle): void {
  const { fall = 0.6, end = 0.8, frame = 0, puff = 1.07 } = style;
  const W = (face.wide ?? 0.8) * D * (puff + 0.04);
  const rings: Ring[] = [];
  const steps = Math.max(3, Math.round((fall > 1.6 ? 6 : fall > 0.8 ? 4 : 3) * Math.min(1, 0.25 + s.shapes.detail)));
  for (let i = 0; i <= steps; i++) {
    const t = i / steps;
    const y = 0.42 - t * (fall + 0.42);
    // Below the nape it lies on the back, which stands behind the head.
    const behind = -0.42 - 0.42 * Math.max(0, Math.min(1, (-y - 0.9) / 1.1)) + frame * (y > -1.1 ? 1 : 0.4);
    const thick = 0.66 - 0.4 * Math.max(0, Math.min(1, (-y - 0.5) / 1.4));
    const wide = 1 + (end - 1) * t * t;
    // It grows out of the cap, and long hair narrows to its end.
    const tip = i === 0 ? 0.8 : i === steps && fall > 1.2 ? 0.82 : 1;
    rings.push({ p: [0, Hc + y * v, behind * v], rx: W * wide * tip, rz: thick * v * tip, f: -0.92, n: 2.3 });
  }
  s.put("head", s.shapes.loft(rings, { seg: 16, round: true }), {
    ...s.locks,
    paint: (color, x, y) => color.multiplyScalar(0.92 + 0.14 * Math.sin(x * 210) * Math.min(1, (Hc - y) / v + 1)),
  });
}

function addCrest(s: Sculpt, { v, Hc }: HeadFrame): void {
  for (let i = 0; i < 5; i++) {
    const a = 0.95 - 0.5 * i;
    s.put("head", s.shapes.cone(0.2 * v, 0.75 * v, 5), {
      ...s.locks,
      pos: [0, Hc + (1.02 * Math.cos(a) + 0.3) * v, (1.1 * Math.sin(a) - 0.05) * v],
      rot: [a * 0.75 - 0.25, 0, 0],
      scale: [0.5, 1, 1.5],
    });
  }
}

function addTail(s: Sculpt, { v, Hc }: HeadFrame, kind: "tail" | "braid"): void {
  if (kind === "tail") {
    const rings: Ring[] = [
      { p: [0, Hc + 0.42 * v, -0.9 * v], rx: 0.14 * v, rz: 0.14 * v },
      { p: [0, Hc + 0.38 * v, -1.25 * v], rx: 0.24 * v, rz: 0.2 * v },
      { p: [0, Hc - 0.4 * v, -1.42 * v], rx: 0.24 * v, rz: 0.2 * v },
      { p: [0, Hc - 1.5 * v, -1.22 * v], rx: 0.05 * v, rz: 0.05 * v },
    ];
    s.put("head", s.shapes.loft(rings, { seg: 8, round: true }), s.locks);
    s.put("head", s.shapes.torus(0.15 * v, 0.05 * v, 5, 8), {
      q: 2,
      color: s.darkLeather,
      pos: [0, Hc + 0.42 * v, -0.98 * v],
    });
    return;
  }
  for (let i = 0; i < 6; i++) {
    const size = 0.25 - 0.02 * i;
    s.put("head", s.shapes.ball(size * v, 7, 5), {
      ...s.locks,
      color: shade(s.hair, i % 2 ? 0.85 : 1),
      pos: [(i % 2 ? 0.05 : -0.05) * v, Hc - (0.5 + 0.36 * i) * v, -(0.92 + 0.02 * i) * v],
      scale: [1, 1, 0.8],
    });
  }
}

/** Whiskers from ear to ear, under the mouth. `grow` is their thickness, `long` how far they hang below the chin. */
function beardGeometry(s: Sculpt, { face, v, D, Hc }: HeadFrame, grow: number, long: number): BufferGeometry {
  // Where rows and columns are few, the chin would come through a thin edge.
  const [lip, edge] = s.shapes.detail >= 1 ? [-0.64, 0.1] : [-0.61, 1];
  const beard = s.shapes.patch(face, {
    around: 1.62,
    columns: 20,
    rows: 6,
    // Under the lower lip, round the mouth to the moustache, and over the cheek to the ear.
    top: (angle) => {
      const a = Math.abs(angle);
      if (a < 0.45) return lerp(lip, -0.46, smoothstep(0.06, 0.28, a));
      return lerp(-0.46, 0.06, smoothstep(0.45, 1.5, a));
    },
    bottom: () => -0.995,
    out: (angle, _y, t) => {
      const side = 1 - smoothstep(1.1, 1.62, Math.abs(angle));
      return grow * Math.min(1, edge + 3 * t) * (0.25 + 0.75 * side) * (1 + 0.12 * Math.sin(angle * 12));
    },
  });
  const position = beard.getAttribute("position");
  for (let i = 0; i < position.count; i++) {
    const z = position.getZ(i);
    const y = position.getY(i);
    const hang = long * smoothstep(-0.6, -0.95, y) * smoothstep(-0.1, 0.45, z);
    position.setXYZ(i, position.getX(i) * (1 - 0.6 * hang), y - hang, z);
  }
  beard.computeVertexNormals();
  return beard.scale(D, 1.12 * v, 1.05 * v).translate(0, Hc, 0.015);
}

/** A beard per kind: stubble grown long, a full one, a tuft on the chin. */
export function addBeard(s: Sculpt, h: HeadFrame): void {
  const kind = s.opts.beard === true ? "full" : s.opts.beard;
  if (!kind || s.female || s.helm === "metal") return;
  const { v, Hc, zs } = h;
  const color = blend(s.hair, 0x6a4a30, 0.2);
  const thin = kind === "rala";
  const whiskers = { ...s.locks, color: thin ? blend(color, s.skin, 0.3) : color };
  if (kind !== "goatee") {
    s.put("head", beardGeometry(s, h, thin ? 0.02 : 0.11, thin ? 0 : 0.34), whiskers);
  } else {
    const z = zs(0, Hc - 0.8 * v);
    const tuft: Ring[] = [
      { p: [0, Hc - 0.74 * v, z - 0.03 * v], rx: 0.15 * v, rz: 0.08 * v },
      { p: [0, Hc - 0.92 * v, z], rx: 0.21 * v, rz: 0.14 * v },
      { p: [0, Hc - 1.3 * v, z - 0.02 * v], rx: 0.05 * v, rz: 0.05 * v },
    ];
    s.put("head", s.shapes.loft(tuft, { seg: 8, round: true }), whiskers);
  }
  if (s.shapes.detail < 1) return;
  // The moustache, from the nose past the corners of the mouth.
  const moustache = [-1, -0.4, 0.4, 1].map((at) => {
    const x = at * 0.27 * v;
    const y = Hc - (0.5 + 0.13 * at * at) * v;
    const wide = Math.abs(at) === 1 ? 0.018 : 0.045;
    return { p: [x, y, zs(x, y) + 0.005 * v] as const, rx: wide * v, rz: 0.045 * v, n: 2 };
  });
  s.put("head", s.shapes.loft(moustache, { seg: 6, front: [0, 0, 1], round: true }), whiskers);
}
