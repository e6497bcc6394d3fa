import { Vector3 } from "three";
import { lerp } from "../../base/numbers";
import { bandGeometry } from "../kit/band";
import type { BodyRing, RingShape } from "../kit/loft";
import { CLOTH, LEATHER, METAL, type Sculpt, shade } from "./sculpt";
import { SIDE, SIDES, type Side } from "./skeleton";

/** The trunk from waist to collar; armour is worn over its first six rings. */
const CHEST: readonly BodyRing[] = [
  [0, 0.142, 0.1, { f: 0.1 }],
  [0.2, 0.16, 0.11, { f: 0.25 }],
  [0.45, 0.182, 0.118, { f: 0.32, b: 0.12 }],
  [0.68, 0.192, 0.114, { b: 0.18 }],
  [0.85, 0.188, 0.1, { b: 0.1 }],
  [0.95, 0.145, 0.082],
  [0.985, 0.072, 0.062],
];

/** A woman's trunk: narrower at waist and shoulders, fuller at the breast. */
const FEMALE_CHEST: readonly BodyRing[] = [
  [0, 0.122, 0.09, { f: 0.08 }],
  [0.2, 0.136, 0.1, { f: 0.3 }],
  [0.45, 0.158, 0.108, { f: 0.62, b: 0.08 }],
  [0.68, 0.168, 0.104, { f: 0.2, b: 0.14 }],
  [0.85, 0.168, 0.092],
  [0.95, 0.128, 0.075],
  [0.985, 0.062, 0.056],
];

export const MAIL = { q: METAL, color: 0x8a8f96, metal: 0.85, rough: 0.55 } as const;

export const scaled = (rings: readonly BodyRing[], k: number, extra: RingShape = {}): BodyRing[] =>
  rings.map(([t, rx, rz, shape]) => [t, rx * k, rz * k, { ...shape, ...extra }]);

/** Rings of the chest as armour wears them: `k` times as wide as the body, up to the shoulders. */
export const chestRings = (s: Sculpt, k = 1, extra?: RingShape): BodyRing[] =>
  scaled((s.female ? FEMALE_CHEST : CHEST).slice(0, 6), k * s.P.bulk, extra);

export function addTrunk(s: Sculpt): void {
  const { shapes, put, P, female } = s;
  const b = P.bulk;
  const hip = female ? 1.04 : 1;
  const waist = female ? 0.87 : 1;
  const tunic = s.kind === "human" || s.kind === "zombie";
  const pelvis: BodyRing[] = [
    [0, 0.125 * hip, 0.095],
    // Anything fuller would come through the skirt behind.
    [0.25, 0.155 * hip, 0.112, { b: tunic ? 0.02 : 0.3 }],
    [0.6, 0.15 * hip, 0.105],
    [1, 0.136 * waist, 0.1 * waist],
  ];
  // Under a tunic the gap between the thighs shows cloth.
  const trunks = s.chest === "chain" ? MAIL : ({ q: CLOTH, color: tunic ? shade(s.cloth, 0.6) : s.pants } as const);
  put("hips", shapes.torso(-0.15, 0.13, scaled(pelvis, b), { seg: 16, round: true }), trunks);
  const belly: BodyRing[] = [
    [0, 0.137 * waist, 0.1 * waist],
    [0.5, 0.132 * waist, 0.096 * waist, { f: 0.12 }],
    [1, 0.142 * waist, 0.102 * waist],
  ];
  const bare = { seg: 16, caps: [false, false] } as const;
  if (s.chest !== "metal")
    put("spine", shapes.torso(-0.02, 0.23, scaled(belly, b), bare), { q: CLOTH, color: s.cloth });
  // Under armour only the shoulders are ever seen.
  const chest = scaled((female ? FEMALE_CHEST : CHEST).slice(s.chest ? 3 : 0), b);
  put("chest", shapes.torso(0, 0.335, chest, { seg: 16, caps: [!s.chest, false] }), { q: CLOTH, color: s.cloth });

  const neck = s.female ? 0.86 * b : b;
  const collar: BodyRing[] = [
    [0, 0.13 * neck, 0.098 * neck],
    [0.5, 0.108 * neck, 0.09 * neck],
    [1, 0.088 * neck, 0.083 * neck],
  ];
  const edge = { q: CLOTH, color: shade(s.cloth, 0.45) } as const;
  put("chest", shapes.torso(0.3, 0.358, collar, { seg: 14, caps: [false, true] }), edge);
  if (shapes.detail >= 1 && !s.chest) addTrim(s);
  const girdle: BodyRing[] = [
    [0, 0.142 * b * waist, 0.106 * b * waist],
    [1, 0.14 * b * waist, 0.104 * b * waist],
  ];
  if (s.opts.hide) return;
  put("hips", shapes.torso(0.07, 0.125, girdle, bare), { q: LEATHER, color: s.darkLeather });
  put("hips", shapes.box(0.055, 0.05, 0.02), {
    pos: [0, 0.1, 0.11 * b * waist],
    q: METAL,
    color: 0xc9a24a,
    metal: 1,
    rough: 0.35,
  });
  if (tunic) for (const side of SIDES) addSkirt(s, side, hip);
  if (s.kind === "goblin") {
    put("hips", shapes.box(0.2, 0.22, 0.02), { pos: [0, -0.08, 0.1], q: LEATHER, color: s.leather });
  }
}

/** What a hero wears over the tunic: a baldric and a pouch. */
function addTrim(s: Sculpt): void {
  const b = s.P.bulk;
  addBaldric(s, s.female ? 0.87 : 1);
  s.put("hips", s.shapes.box(0.08, 0.085, 0.05), {
    pos: [0.12 * b, 0.055, 0.095 * b],
    rot: [0, 0.75, 0],
    q: LEATHER,
    color: s.leather,
  });
}

/** A strap over the right shoulder down to the left hip, close on the tunic, in front and behind. */
export function addBaldric(s: Sculpt, waist: number, half = 0.022): void {
  const b = s.P.bulk;
  const rings = s.female ? FEMALE_CHEST : CHEST;
  const points: Vector3[] = [];
  const outward: Vector3[] = [];
  const steps = s.shapes.detail >= 1 ? 9 : 7;
  const shoulder = s.female ? 0.085 : 0.105;
  for (const face of [1, -1]) {
    for (let i = 0; i <= steps; i++) {
      const t = face > 0 ? i / steps : 1 - i / steps;
      const x = lerp(0.138 * waist, -shoulder, t);
      const y = lerp(-0.035, 0.316, t);
      const { rx, rz, f, back } = girthAt(rings, y / 0.335, waist);
      const aside = Math.min(0.998, Math.abs(x) / rx);
      const depth = (1 - aside ** 2.2) ** (1 / 2.2);
      const bulge = 1 + (face > 0 ? f : back) * depth * depth;
      // Near the shoulder the tunic slopes, and the strap with it.
      const slope = 1.4 * Math.max(0, t - 0.72);
      const out = new Vector3(x / rx ** 2, slope / rz, (face * depth) / rz).normalize();
      outward.push(out);
      points.push(new Vector3(x * b, y, face * rz * depth * bulge * b).addScaledVector(out, 0.011));
    }
    if (face > 0) {
      outward.push(new Vector3(-0.35, 1, 0).normalize());
      points.push(new Vector3(-shoulder * b, 0.345, 0));
    }
  }
  s.put("chest", bandGeometry(points, outward, half), { q: LEATHER, color: s.leather });
}

/** The measures of a trunk at a height along its rings. */
function girthAt(rings: readonly BodyRing[], t: number, waist: number) {
  const low = { rx: 0.138 * waist, rz: 0.1 * waist, f: 0.12, back: 0 };
  if (t <= 0) return low;
  for (let i = 1; i < rings.length; i++) {
    const [high, rx, rz, shape = {}] = rings[i] as BodyRing;
    const [from, rx0, rz0, shape0 = {}] = rings[i - 1] as BodyRing;
    if (t > high) continue;
    const k = (t - from) / (high - from);
    return {
      rx: lerp(rx0, rx, k),
      rz: lerp(rz0, rz, k),
      f: lerp(shape0.f ?? 0, shape.f ?? 0, k),
      back: lerp(shape0.b ?? 0, shape.b ?? 0, k),
    };
  }
  return low;
}

/** Half of the tunic's skirt, carried by the thigh inside it: no leg comes through at a step or in the saddle. */
function addSkirt(s: Sculpt, side: Side, hip: number): void {
  const b = s.P.bulk;
  const toMiddle = -SIDE[side] * b;
  const rings: BodyRing[] = [
    [0, 0.1 * hip, 0.11, { x: toMiddle * 0.042 }],
    [0.5, 0.118 * hip, 0.13, { x: toMiddle * 0.02 }],
    [1, 0.128 * hip, 0.146, { x: toMiddle * 0.006 }],
  ];
  s.put(`leg${side}`, s.shapes.torso(0.11, -0.22, scaled(rings, b, { n: 2.9 }), { seg: 12 }), {
    // A mail shirt is as long as the tunic under it.
    ...(s.chest === "chain" ? MAIL : { q: CLOTH, color: shade(s.cloth, 0.85) }),
    // Darker toward the hem, with a lighter border.
    paint: (color, _x, y) => color.multiplyScalar(0.72 + 1.1 * Math.max(0, y + 0.2)),
  });
}

export function addLeg(s: Sculpt, side: Side): void {
  const { shapes, put, P, kind } = s;
  const b = P.bulk * (s.female ? 0.95 : 1);
  const barefoot = kind === "goblin" || kind === "zombie" || !!s.opts.hide;
  const shinLook = barefoot ? s.coat : ({ q: CLOTH, color: s.pants } as const);
  const leg = `leg${side}`;
  const knee = `kn${side}`;
  const thigh: BodyRing[] = [
    [-0.06, 0.07, 0.075],
    [0, 0.088, 0.092],
    [0.15, 0.09, 0.094, { f: 0.15 }],
    [0.45, 0.076, 0.082, { f: 0.22 }],
    [0.8, 0.058, 0.062],
    [1, 0.052, 0.056],
  ];
  // A tunic's skirt hides the top of the thigh; on the others it shows when they bend.
  const open = kind === "human" || kind === "zombie";
  put(leg, shapes.limb(0.47 * P.legL, scaled(thigh, b), { seg: 12, caps: [!open, false], round: true }), {
    q: CLOTH,
    color: s.pants,
  });
  put(knee, shapes.dome(0.0555 * b, 0.6 * Math.PI, 12, 5), shinLook);
  const shin: BodyRing[] = [
    // Its open end lies inside the ball of the knee.
    [0, 0.049, 0.05],
    [0.12, 0.054, 0.06, { b: 0.35 }],
    [0.35, 0.05, 0.058, { b: 0.25 }],
    [0.75, 0.036, 0.04],
    [1, 0.033, 0.036],
  ];
  // Under the boot only the upper half of the shin is ever seen.
  const seen = barefoot ? shin : shin.slice(0, 3);
  put(knee, shapes.limb(0.44 * P.legL, scaled(seen, b), { seg: 12, caps: [false, false] }), shinLook);
  addFoot(s, side, b, barefoot);
}

function addBootStrap({ put, shapes, P, darkLeather }: Sculpt, side: Side, b: number): void {
  const strap: BodyRing[] = [
    [0, 0.0525 * b, 0.057 * b, { n: 2.4 }],
    [1, 0.051 * b, 0.0555 * b, { n: 2.4 }],
  ];
  put(`kn${side}`, shapes.limb(0.035, strap, { seg: 10, caps: [false, false] }), {
    pos: [0, -0.24 * P.legL, -0.001],
    q: LEATHER,
    color: darkLeather,
  });
}

function addFoot(s: Sculpt, side: Side, b: number, barefoot: boolean): void {
  const { shapes, put, P } = s;
  const knee = `kn${side}`;
  const foot = `ft${side}`;
  const boot = { q: LEATHER, color: s.leather } as const;
  if (!barefoot) {
    const shaft: BodyRing[] = [
      [0.3, 0.056, 0.064, { b: 0.25 }],
      [0.33, 0.055, 0.062, { b: 0.25 }],
      [0.62, 0.047, 0.052],
      [0.85, 0.043, 0.047],
      [1.02, 0.046, 0.05],
    ];
    put(knee, shapes.limb(0.44 * P.legL, scaled(shaft, b), { seg: 12, caps: [true, false] }), boot);
    if (shapes.detail >= 1) addBootStrap(s, side, b);
  }
  const sizes = [
    [-0.055, 0.04, 0.042],
    [0, 0.046, 0.046],
    [0.08, 0.05, 0.038],
    [0.15, 0.046, 0.028],
    [0.19, 0.03, 0.019],
  ] as const;
  const rings = sizes.map(([z, rx, rz]) => ({
    // All rings stand on one plane, .07 m under the ankle.
    p: [0, -0.069 + 0.75 * rz, z] as const,
    rx: rx * b,
    rz,
    n: 2.5,
    flat: 0.25,
  }));
  const skin = s.bare;
  put(foot, shapes.loft(rings, { seg: 12, front: [0, 1, 0], round: true }), barefoot ? skin : boot);
  if (!barefoot)
    put(foot, shapes.box(0.08 * b, 0.018, 0.215), { pos: [0, -0.061, 0.057], q: LEATHER, color: 0x1c140e });
}

export function addArm(s: Sculpt, side: Side): void {
  const { shapes, put, P, kind, orcish } = s;
  const b = P.bulk * (s.female ? 0.88 : 1);
  const out = SIDE[side];
  const skin = s.coat;
  const bareArm = kind === "goblin" || orcish;
  const sleeve = bareArm ? skin : ({ q: CLOTH, color: s.cloth } as const);
  const upper: BodyRing[] = [
    // A woman's shoulders slope lower.
    [s.female ? -0.07 : -0.16, 0.034, 0.04, { x: -0.022 * out }],
    [s.female ? -0.02 : -0.08, 0.054, 0.062, { x: -0.018 * out }],
    [0.1, 0.062, 0.068, { x: -0.012 * out }],
    [0.45, 0.051, 0.057, { f: 0.28, x: -0.004 * out }],
    [0.85, 0.043, 0.045],
    [1, 0.041, 0.043],
  ];
  // Under a pauldron the shoulder's top is never seen.
  const worn = s.opts.pauldron ? upper.slice(1) : upper;
  put(`sh${side}`, shapes.limb(0.3 * P.armL, scaled(worn, b), { seg: 12, caps: [true, false] }), sleeve);
  put(`el${side}`, shapes.dome(0.0485 * b, 0.68 * Math.PI, 12, 5), sleeve);
  const fore: BodyRing[] = [
    [0, 0.042, 0.045],
    [0.22, 0.049, 0.051, { b: 0.15 }],
    [0.62, 0.036, 0.038],
    [1, 0.029, 0.031],
  ];
  put(`el${side}`, shapes.limb(0.27 * P.armL, scaled(fore, b), { seg: 12, caps: [false, false] }), skin);
  if (kind !== "zombie" && !s.opts.hide) {
    const wrap: BodyRing[] = [
      [0.42, 0.049, 0.05],
      [0.7, 0.042, 0.044],
      [1.02, 0.04, 0.041],
    ];
    put(`el${side}`, shapes.limb(0.27 * P.armL, scaled(wrap, b), { seg: 12, caps: [true, false] }), {
      q: LEATHER,
      color: s.leather,
    });
  }

  // Fists of rock and ice are made with the rest of the rock.
  if (s.opts.hide && s.opts.hide !== "fire") return;
  const hand = kind === "human" ? ({ q: LEATHER, color: s.darkLeather } as const) : s.bare;
  // A loose fist whose palm faces the thigh: broad along z, where a grip runs, with the fingers curled inward.
  const fist = [
    [0, 0, 0.03, 0.022],
    [-0.04, -0.002, 0.04, 0.024],
    [-0.075, 0.004, 0.043, 0.029],
    [-0.105, 0.013, 0.039, 0.026],
    [-0.122, 0.018, 0.03, 0.017],
  ] as const;
  const rings = fist.map(([y, curl, wide, thick]) => ({
    p: [-out * curl, y, 0.005] as const,
    rx: wide * b,
    rz: thick * b,
    n: 2.8,
  }));
  put(`ha${side}`, shapes.loft(rings, { seg: 10, front: [-out, 0, 0], round: true, caps: [false, true] }), hand);
  const thumb = [
    [0.03, -0.03, 0.005, 0.013],
    [0.05, -0.062, 0.014, 0.014],
    [0.045, -0.092, 0.026, 0.01],
  ] as const;
  put(
    `ha${side}`,
    shapes.loft(
      thumb.map(([z, y, curl, r]) => ({ p: [-out * curl, y, z] as const, rx: r * b, rz: r * b })),
      { seg: 7, round: true, caps: [false, true] },
    ),
    hand,
  );
}
