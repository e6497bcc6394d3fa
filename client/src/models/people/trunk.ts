import { Vector3 } from "three";
import { lerp, smoothstep } from "../../base/numbers";
import { bandGeometry } from "../kit/band";
import type { PieceOptions, Share } from "../kit/bone-parts";
import type { BodyRing, RingShape } from "../kit/loft";
import { CLOTH, LEATHER, type Look, METAL, RINGS, type Sculpt, shade } from "./sculpt";

/** The trunk in its tunic, from the belt to the neck: heights in metres above the chest bone. */
const MAN: readonly BodyRing[] = [
  [-0.25, 0.139, 0.102],
  [-0.19, 0.133, 0.098],
  [-0.11, 0.131, 0.097, { f: 0.05 }],
  [-0.02, 0.144, 0.102, { f: 0.07 }],
  [0.07, 0.164, 0.109, { f: 0.16, b: 0.06 }],
  [0.145, 0.181, 0.114, { f: 0.25, b: 0.14, n: 2.4 }],
  [0.21, 0.193, 0.112, { f: 0.1, b: 0.2, n: 2.7 }],
  [0.255, 0.202, 0.1, { b: 0.14, n: 2.8 }],
  [0.282, 0.186, 0.084, { b: 0.08, n: 2.6 }],
  [0.306, 0.137, 0.077, { b: 0.04 }],
  [0.331, 0.088, 0.071],
];

/** Narrower at waist and shoulders, fuller at the breast. */
const WOMAN: readonly BodyRing[] = [
  [-0.25, 0.131, 0.099],
  [-0.19, 0.117, 0.089],
  [-0.11, 0.112, 0.085, { f: 0.04 }],
  [-0.02, 0.123, 0.092, { f: 0.1 }],
  [0.07, 0.141, 0.1, { f: 0.42 }],
  [0.125, 0.153, 0.104, { f: 0.6, b: 0.08 }],
  [0.19, 0.17, 0.101, { f: 0.28, b: 0.14, n: 2.4 }],
  [0.25, 0.19, 0.09, { b: 0.1, n: 2.8 }],
  [0.278, 0.178, 0.076, { b: 0.04, n: 2.6 }],
  [0.302, 0.122, 0.068],
  [0.327, 0.076, 0.063],
];

export const MAIL = { q: RINGS, color: 0x6a7078, metal: 0.7, rough: 0.45 } as const;

export const scaled = (rings: readonly BodyRing[], k: number, extra: RingShape = {}): BodyRing[] =>
  rings.map(([t, rx, rz, shape]) => [t, rx * k, rz * k, { ...shape, ...extra }]);

/** Waist and hips follow the spine, the breast does not. Whatever is worn on the trunk bends like the trunk. */
export const TRUNK_BEND: NonNullable<PieceOptions["bend"]> = {
  spine: (_x, y) => smoothstep(0.04, -0.1, y) - smoothstep(-0.13, -0.25, y),
  hips: (_x, y) => smoothstep(-0.13, -0.25, y),
};

/** Rings of the trunk between two heights, `k` times as wide as the body: what armour is made of. */
export function trunkRings(s: Sculpt, from: number, to: number, k = 1, extra?: RingShape): BodyRing[] {
  const rings = (s.female ? WOMAN : MAN).filter(([y]) => y > from - 0.001 && y < to + 0.001);
  return scaled(s.shapes.thin(rings, rings.length - 10), k * s.P.bulk, extra);
}

/** Rings whose first number is a height in metres. */
export const upright = (s: Sculpt, rings: readonly BodyRing[], seg: number, end = false) =>
  s.shapes.torso(0, 1, rings, { seg, caps: [false, end] });

export function addTrunk(s: Sculpt): void {
  const b = s.P.bulk;
  const weave: Look = { q: CLOTH, color: s.cloth };
  // Under armour only the shoulders are ever seen.
  const from = s.chest === "metal" ? 0.27 : s.chest ? 0.14 : -1;
  const hooded = s.opts.mantle !== undefined;
  s.put("chest", upright(s, trunkRings(s, from, hooded ? 0.29 : 1), 22), {
    ...weave,
    bend: TRUNK_BEND,
    paint: (color, x, y, z) => {
      // Cloth drawn together by the belt, and the shade under arms and breast.
      const pull = smoothstep(-0.02, -0.2, y) * Math.cos(11 * Math.atan2(z, x));
      const side = smoothstep(0.08, 0.17, Math.abs(x) / b) * smoothstep(0.24, 0.1, y);
      color.multiplyScalar(1 + 0.1 * pull - 0.22 * side);
      // She wears a laced bodice over it.
      if (s.female) color.multiplyScalar(lerp(0.5, 1, smoothstep(0.06, 0.075, y)));
    },
  });
  if (!hooded) addCollar(s, weave);
  if (s.shapes.detail >= 1 && !s.chest) addBaldric(s);
  addBelt(s);
}

function addCollar(s: Sculpt, weave: Look): void {
  const k = (s.female ? 0.87 : 1) * s.P.bulk;
  const collar: BodyRing[] = [
    [0.322, 0.096 * k, 0.079 * k],
    [0.338, 0.09 * k, 0.078 * k],
    [0.345, 0.081 * k, 0.071 * k],
    [0.333, 0.062 * k, 0.056 * k],
  ];
  s.put("chest", upright(s, s.shapes.thin(collar, 1), 22), { ...weave, color: s.trim });
}

function addBelt(s: Sculpt): void {
  const { put, shapes } = s;
  const k = (s.female ? 0.95 : 1) * s.P.bulk;
  const belt: BodyRing[] = [
    [0.068, 0.142 * k, 0.107 * k],
    [0.074, 0.152 * k, 0.116 * k],
    [0.12, 0.149 * k, 0.113 * k],
    [0.126, 0.138 * k, 0.103 * k],
  ];
  put("hips", upright(s, s.shapes.thin(belt, 0, 3), 22), { q: LEATHER, color: s.darkLeather });
  const brass = { q: METAL, color: 0xc9a24a, metal: 1, rough: 0.35 } as const;
  if (shapes.detail < 1) {
    put("hips", shapes.box(0.05, 0.05, 0.016), { ...brass, pos: [0, 0.097, 0.115 * k] });
    return;
  }
  put("hips", shapes.torus(0.026, 0.006, 4, 8), { ...brass, pos: [0, 0.097, 0.121 * k], scale: [1.1, 1, 1] });
  // The end of the belt hangs down beside the buckle; a pouch sits on the hip.
  const tongue = [0.1, 0.05, -0.01, -0.06].map((y, i) => new Vector3(-0.03 - 0.004 * i, y, 0.12 * k + 0.009 * i));
  put(
    "hips",
    bandGeometry(
      tongue,
      tongue.map(() => new Vector3(0, 0.15, 1).normalize()),
      0.013,
    ),
    { q: LEATHER, color: s.darkLeather },
  );
  const pouch: BodyRing[] = [
    [0.105, 0.03, 0.018],
    [0.09, 0.042, 0.026],
    [0.04, 0.046, 0.032],
    [0.015, 0.03, 0.02],
  ];
  put("hips", shapes.torso(0, 1, pouch, { seg: 8, round: true }), {
    pos: [0.118 * k, 0, 0.098 * k],
    rot: [0, 0.75, 0],
    q: LEATHER,
    color: s.leather,
  });
}

/** A strap over the right shoulder down to the left hip, close on the tunic, in front and behind. */
export function addBaldric(s: Sculpt, half = 0.022): void {
  const b = s.P.bulk;
  const points: Vector3[] = [];
  const outward: Vector3[] = [];
  const steps = s.shapes.detail >= 1 ? 10 : 7;
  const shoulder = s.female ? 0.1 : 0.115;
  const hip = s.female ? 0.1 : 0.118;
  for (const face of [1, -1]) {
    for (let i = 0; i <= steps; i++) {
      const t = face > 0 ? i / steps : 1 - i / steps;
      const x = lerp(hip, -shoulder, t);
      const y = lerp(-0.2, 0.3, t);
      const { rx, rz, f, back } = girthAt(s.female ? WOMAN : MAN, y);
      const aside = Math.min(0.998, Math.abs(x) / rx);
      const depth = (1 - aside ** 2.2) ** (1 / 2.2);
      const bulge = 1 + (face > 0 ? f : back) * depth * depth;
      // Near the shoulder the tunic slopes, and the strap with it.
      const slope = 1.4 * Math.max(0, t - 0.78);
      const out = new Vector3(x / rx ** 2, slope / rz, (face * depth) / rz).normalize();
      outward.push(out);
      points.push(new Vector3(x * b, y, face * rz * depth * bulge * b).addScaledVector(out, 0.013));
    }
    if (face > 0) {
      outward.push(new Vector3(-0.35, 1, 0).normalize());
      points.push(new Vector3(-shoulder * b, 0.326, 0));
    }
  }
  s.put("chest", bandGeometry(points, outward, half), { q: LEATHER, color: s.leather, bend: TRUNK_BEND });
}

/** The measures of a trunk at a height. */
function girthAt(rings: readonly BodyRing[], y: number) {
  let i = 1;
  while (i < rings.length - 1 && y > (rings[i] as BodyRing)[0]) i++;
  const [high, rx, rz, shape = {}] = rings[i] as BodyRing;
  const [low, rx0, rz0, shape0 = {}] = rings[i - 1] as BodyRing;
  const k = (y - low) / (high - low);
  return {
    rx: lerp(rx0, rx, k),
    rz: lerp(rz0, rz, k),
    f: lerp(shape0.f ?? 0, shape.f ?? 0, k),
    back: lerp(shape0.b ?? 0, shape.b ?? 0, k),
  };
}

/** Both thighs carry the skirt, each its own half: no leg comes through at a step or in the saddle. */
export const SKIRT_BEND = {
  legL: (x, y) => smoothstep(0.05, -0.1, y) * smoothstep(-0.07, 0.07, x),
  legR: (x, y) => smoothstep(0.05, -0.1, y) * smoothstep(0.07, -0.07, x),
} satisfies { readonly [bone: string]: Share };

/** What hangs from the belt: the tunic's skirt, or a kilt of hide. `long` is measured from the hips, `torn` from the hem. */
export function addSkirt(s: Sculpt, long: number, look: Look, torn = 0): void {
  const b = s.P.bulk;
  const k = s.female ? 0.98 : 1;
  // A woman's tunic is a wide skirt from the hips on: from above it tells her before her face does.
  const flare = s.female ? 1.7 : 1;
  const fine = s.shapes.detail >= 1;
  const folds = fine ? 9 : 5;
  const ring = (t: number, out: number, deep: number): BodyRing => [
    0.1 - t * (long + 0.1),
    (0.136 + 0.058 * flare * out) * k * b,
    (0.101 + 0.062 * flare * out) * k * b,
    { folds: [folds, deep] },
  ];
  const hem = ring(1, 1, 0.08);
  const border = ring(0.88, 0.95, 0.075);
  const bordered = look.q === CLOTH && !torn;
  const rings = [ring(0, 0, 0), ring(0.18, 0.42, 0.015), ring(0.45, 0.72, 0.045), bordered ? border : hem];
  const seg = 36;
  const skirt = upright(s, rings, seg);
  if (bordered) s.put("hips", upright(s, [border, hem], seg), { q: CLOTH, color: s.trim, uvs: 0.2, bend: SKIRT_BEND });
  if (torn) {
    const position = skirt.getAttribute("position");
    const round = position.count / rings.length;
    for (let i = 0; i < round; i++) {
      const at = position.count - round + i;
      position.setY(at, hem[0] + torn * (((i % (round - 1)) * 5) % 7) * 0.17);
    }
  }
  s.put("hips", skirt, {
    ...look,
    bend: SKIRT_BEND,
    // Light on the folds, shade between them.
    paint: (color, x, y, z) => {
      const fold = Math.cos(folds * Math.atan2(z / 0.163, x / 0.19) + 0.8) * smoothstep(0.05, -0.15, y);
      color.multiplyScalar(0.84 + 0.2 * fold);
    },
  });
  // Whoever lies on his back shows no hole.
  const [y, rx, rz] = hem;
  const lining: BodyRing[] = [
    [y + torn + 0.03, 0.85 * rx, 0.85 * rz],
    [y + torn + 0.02, 0.85 * rx, 0.85 * rz],
  ];
  s.put("hips", upright(s, lining, 10, true), { ...look, color: shade(look.color ?? 0, 0.3), bend: SKIRT_BEND });
}
