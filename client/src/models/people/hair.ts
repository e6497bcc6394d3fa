import type { BodyRing, Ring } from "../kit/loft";
import type { HeadFrame } from "./face";
import { blend, CLOTH, type Sculpt, shade } from "./sculpt";

/** How a style falls. Lengths in head units, measured from the middle of the head downward. */
interface HairStyle {
  /** Height of the hairline over the brow and at the nape. */
  front?: number;
  back?: number;
  /** Thickness of the cap over the skull; 1.07 lies on it. */
  puff?: number;
  /** How far the hair falls behind, and how wide it is down there. */
  fall?: number;
  fallWidth?: number;
  /** Locks beside the face. */
  locks?: number;
  tail?: "tail" | "braid";
  /** Shaved: a shadow of hair. */
  shaved?: boolean;
}

const SHORT: HairStyle = { fall: 0.7, fallWidth: 0.62 };

/** The styles of character creation. Any other name is the plain short cut. */
const STYLES: { readonly [style: string]: HairStyle | undefined } = {
  __proto__: null as never,
  short: SHORT,
  lateral: { puff: 1.1, front: 0.46, fall: 0.45, fallWidth: 0.6 },
  buzzed: { puff: 1.03, front: 0.52, back: -0.3, shaved: true },
  buzzedf: { puff: 1.03, front: 0.52, back: -0.3, shaved: true },
  rente: { puff: 1.035, front: 0.5, back: -0.35, shaved: true },
  afro: { puff: 1.38, front: 0.4, back: -0.5 },
  medio: { fall: 1.15, fallWidth: 0.86, locks: 0.75 },
  chanel: { puff: 1.12, fall: 1, fallWidth: 0.98, locks: 0.85 },
  reto: { fall: 1.3, fallWidth: 0.92, locks: 1 },
  long: { fall: 2.3, fallWidth: 0.98, locks: 1.35 },
  rabo: { fall: 0.35, fallWidth: 0.6, tail: "tail" },
  buns: { fall: 0.35, fallWidth: 0.6, tail: "tail" },
  tranca: { fall: 0.45, fallWidth: 0.66, tail: "braid" },
};

export function addHair(s: Sculpt, h: HeadFrame): void {
  const name = s.opts.hairStyle;
  const { v, D, Hc } = h;
  const hair = { q: CLOTH, color: s.hair } as const;
  if (name === "mohawk") {
    s.put("head", s.shapes.box(0.25 * v, 0.5 * v, 1.7 * v), { ...hair, pos: [0, 2.05 * v, -0.1 * v] });
    return;
  }
  if (name === "bald" || name === "none" || s.helm) return;
  const style = (name && STYLES[name]) || SHORT;
  const { front = 0.5, back = -0.55, puff = 1.07 } = style;
  const cap = s.shapes.cap(h.face, 1, 0.72 * Math.PI, { front, back });
  s.put("head", cap, {
    ...hair,
    color: style.shaved ? blend(s.hair, s.skin, 0.35) : s.hair,
    scale: [puff * D, 1.1648 * v * (puff / 1.07), 1.1235 * v * (puff / 1.07)],
    pos: [0, Hc + 0.04 * v, 0.015 - 0.02 * v],
  });
  if (style.fall) addFall(s, h, style.fall, style.fallWidth ?? 0.7);
  if (style.locks) addLocks(s, h, style.locks);
  if (style.tail) addTail(s, h, style.tail);
}

/** Hair down the back of the head, and over the shoulders when it is long. */
function addFall(s: Sculpt, { v, D, Hc }: HeadFrame, length: number, width: number): void {
  const rings: Ring[] = [
    { p: [0, Hc + 0.1 * v, -0.58 * v], rx: 0.86 * D, rz: 0.34 * v },
    { p: [0, Hc - 0.35 * Math.min(1, length) * v, -0.62 * v], rx: 0.9 * Math.max(width, 0.86) * D, rz: 0.36 * v },
    { p: [0, Hc - length * v, -0.64 * v], rx: width * D, rz: 0.28 * v },
  ];
  if (length > 1.6) rings.push({ p: [0, Hc - (length + 0.25) * v, -0.7 * v], rx: width * 0.6 * D, rz: 0.12 * v });
  s.put(
    "head",
    s.shapes.loft(
      rings.map((ring) => ({ ...ring, f: -0.5 })),
      { seg: 12 },
    ),
    { q: CLOTH, color: shade(s.hair, 0.92) },
  );
}

function addLocks(s: Sculpt, { v, D, Hc }: HeadFrame, length: number): void {
  for (const side of [-1, 1]) {
    const lock: Ring[] = [
      { p: [side * 0.82 * D, Hc + 0.35 * v, 0.12 * v], rx: 0.12 * v, rz: 0.3 * v },
      { p: [side * 0.92 * D, Hc - 0.3 * v, 0.06 * v], rx: 0.12 * v, rz: 0.32 * v },
      { p: [side * 0.84 * D, Hc - length * v, 0.02 * v], rx: 0.08 * v, rz: 0.2 * v },
    ];
    s.put("head", s.shapes.loft(lock, { seg: 8 }), { q: CLOTH, color: s.hair });
  }
}

function addTail(s: Sculpt, { v, Hc }: HeadFrame, kind: "tail" | "braid"): void {
  const look = { q: CLOTH, color: s.hair } as const;
  if (kind === "tail") {
    const rings: Ring[] = [
      { p: [0, Hc + 0.45 * v, -0.95 * v], rx: 0.14 * v, rz: 0.14 * v },
      { p: [0, Hc + 0.35 * v, -1.3 * v], rx: 0.26 * v, rz: 0.22 * v },
      { p: [0, Hc - 0.5 * v, -1.42 * v], rx: 0.22 * v, rz: 0.2 * v },
      { p: [0, Hc - 1.4 * v, -1.2 * v], rx: 0.06 * v, rz: 0.06 * v },
    ];
    s.put("head", s.shapes.loft(rings, { seg: 8 }), look);
    return;
  }
  for (let i = 0; i < 6; i++) {
    const size = 0.24 - 0.02 * i;
    s.put("head", s.shapes.ball(size * v, 7, 5), {
      ...look,
      color: shade(s.hair, i % 2 ? 0.85 : 1),
      pos: [(i % 2 ? 0.04 : -0.04) * v, Hc - (0.55 + 0.36 * i) * v, -(0.98 - 0.03 * i) * v],
      scale: [1, 1, 0.8],
    });
  }
}

/** A beard per kind: stubble, a full one, a tuft on the chin. */
export function addBeard(s: Sculpt, h: HeadFrame): void {
  const kind = s.opts.beard === true ? "full" : s.opts.beard;
  if (!kind || s.kind === "skeleton") return;
  const { v, D, Hc, zs } = h;
  const color = blend(s.hair, 0x6a4a30, 0.35);
  const look = { q: CLOTH, color } as const;
  const jaw = (thick: number, low: number, top: number): BodyRing[] => [
    [0, 0.3 * D + thick * 0.4, 0.3 * v],
    [0.35, 0.56 * D + thick, 0.5 * v + thick],
    [0.75, 0.66 * D + thick, 0.62 * v + thick],
    [1, 0.7 * D + thick * 0.4, 0.62 * v + thick * 0.5 + low * top * 0],
  ];
  if (kind === "rala") {
    s.put("head", s.shapes.torso(Hc - 1.08 * v, Hc - 0.42 * v, jaw(0.02 * v, 0, 0), { seg: 14, caps: [true, false] }), {
      ...look,
      color: blend(color, s.skin, 0.45),
      pos: [0, 0, 0.015 + 0.12 * v],
    });
  } else if (kind === "goatee") {
    const z = zs(0, Hc - 0.8 * v);
    const tuft: Ring[] = [
      { p: [0, Hc - 0.66 * v, z - 0.02 * v], rx: 0.2 * v, rz: 0.1 * v },
      { p: [0, Hc - 0.95 * v, z + 0.01 * v], rx: 0.22 * v, rz: 0.16 * v },
      { p: [0, Hc - 1.32 * v, z], rx: 0.05 * v, rz: 0.05 * v },
    ];
    s.put("head", s.shapes.loft(tuft, { seg: 8 }), look);
  } else {
    s.put("head", s.shapes.bowl(0.62 * v, 0.5 * Math.PI, 12, 8), {
      ...look,
      pos: [0, Hc - 0.5 * v, zs(0, Hc - 0.7 * v) - 0.5 * v],
      scale: [(0.95 * D) / v, 1.15, 0.86],
    });
  }
  if (kind !== "rala") {
    // The moustache, from the nose to the corners of the mouth.
    const y = Hc - 0.4 * v;
    const hair = [-1, 0, 1].map((at) => {
      const x = at * 0.27 * v;
      const low = y - Math.abs(at) * 0.16 * v;
      return { p: [x, low, zs(x, low) + 0.005 * v] as const, rx: (at ? 0.03 : 0.05) * v, rz: 0.05 * v };
    });
    s.put("head", s.shapes.loft(hair, { seg: 6 }), look);
  }
}
