import type { BufferGeometry } from "three";
import { smoothstep } from "../../base/numbers";
import type { BodyRing } from "../kit/loft";
import { CLOTH, LEATHER, type Look, type Sculpt, shade } from "./sculpt";
import { SIDE, type Side } from "./skeleton";
import { scaled } from "./trunk";

/** A limb along its bone; the rings' first numbers are metres below it, `long` stretches them. */
const hanging = (s: Sculpt, rings: readonly BodyRing[], long: number, seg = 11, end = false) =>
  s.shapes.limb(long, rings, { seg, caps: [false, end], round: true });

/** Rings whose offset `x` leans outward on either side. */
const leaning = ({ P }: Sculpt, rings: readonly BodyRing[], side: Side): BodyRing[] =>
  rings.map(([t, rx, rz, { x = 0, ...shape } = {}]) => [t, rx, rz, { ...shape, x: x * SIDE[side] * P.bulk }]);

/** From the hip over the knee to the ankle. */
const LEG: readonly BodyRing[] = [
  [-0.05, 0.05, 0.06, { x: -0.02 }],
  [0.02, 0.066, 0.08, { x: -0.016 }],
  [0.12, 0.073, 0.085, { x: -0.008 }],
  [0.25, 0.068, 0.079, { f: 0.12 }],
  [0.37, 0.059, 0.066, { f: 0.05 }],
  [0.43, 0.054, 0.06, { f: 0.14 }],
  [0.48, 0.051, 0.058, { f: 0.14 }],
  [0.54, 0.05, 0.057, { b: 0.2 }],
  [0.61, 0.051, 0.059, { b: 0.38 }],
  [0.7, 0.044, 0.05, { b: 0.25 }],
  [0.81, 0.034, 0.039],
  [0.89, 0.035, 0.041],
];

export function addLeg(s: Sculpt, side: Side): void {
  const { P, kind } = s;
  const b = P.bulk * (s.female ? 0.95 : 1);
  const barefoot = kind === "goblin" || kind === "zombie";
  const knee = `kn${side}`;
  const bend = { [knee]: (_x: number, y: number) => smoothstep(-0.41, -0.49, y / P.legL) };
  const trousers: Look = { q: CLOTH, color: s.pants };
  const leg = `leg${side}`;
  const rings = leaning(s, scaled(LEG, b), side);
  if (barefoot) {
    s.put(leg, hanging(s, rings.slice(0, 7), P.legL), { ...trousers, bend });
    s.put(leg, hanging(s, scaled(rings.slice(6), 0.97), P.legL), { ...s.bare, bend });
  } else s.put(leg, hanging(s, rings.slice(1, 9), P.legL), { ...trousers, bend });
  addFoot(s, side, b, barefoot);
}

const BOOT: readonly BodyRing[] = [
  [0.105, 0.055, 0.062, { b: 0.2 }],
  [0.1, 0.064, 0.072, { b: 0.22 }],
  [0.15, 0.062, 0.07, { b: 0.22 }],
  [0.156, 0.057, 0.065, { b: 0.24 }],
  [0.23, 0.053, 0.061, { b: 0.2 }],
  [0.36, 0.042, 0.047],
  [0.445, 0.044, 0.052],
];

/** Sections of a foot from heel to toes: place along it, half-width, half-height. */
const FOOT = [
  [-0.06, 0.03, 0.03],
  [-0.045, 0.038, 0.042],
  [0, 0.042, 0.048],
  [0.07, 0.046, 0.037],
  [0.13, 0.049, 0.028],
  [0.175, 0.042, 0.023],
  [0.2, 0.024, 0.015],
] as const;

function addFoot(s: Sculpt, side: Side, b: number, barefoot: boolean): void {
  const { shapes, put, P } = s;
  const foot = `ft${side}`;
  const boot: Look = { q: LEATHER, color: s.leather };
  if (!barefoot) {
    put(`kn${side}`, hanging(s, scaled(shapes.thin(BOOT, 0, 4), b), P.legL), {
      ...boot,
      bend: { [foot]: (_x, y) => smoothstep(-0.37, -0.44, y / P.legL) },
      // The turned-down cuff shows the leather's inside.
      paint: (color, _x, y) => color.multiplyScalar(y / P.legL > -0.153 ? 1.35 : 1 - 0.15 * smoothstep(-0.3, -0.43, y)),
    });
  }
  const rings = shapes.thin(FOOT, 1, 4).map(([z, rx, rz]) => ({
    // All rings stand on one plane, .07 m under the ankle.
    p: [0, -0.069 + 0.75 * rz, z] as const,
    rx: rx * b,
    rz,
    n: 2.5,
    flat: 0.25,
  }));
  put(foot, shapes.loft(rings, { seg: 10, front: [0, 1, 0], round: true, caps: [true, true] }), {
    ...(barefoot ? s.bare : boot),
    // The sole is darker than the boot.
    paint: (color, _x, y) => color.multiplyScalar(barefoot || y > -0.055 ? 1 : 0.35),
  });
}

/** From the shoulder over the elbow: the first rings lie inside the trunk. `x` leans outward. */
const SLEEVE: readonly BodyRing[] = [
  [-0.014, 0.022, 0.034, { x: -0.07 }],
  [-0.004, 0.046, 0.056, { x: -0.044 }],
  [0.018, 0.06, 0.067, { x: -0.021 }],
  [0.05, 0.066, 0.071, { x: -0.007 }],
  [0.12, 0.059, 0.065, { f: 0.08 }],
  [0.19, 0.052, 0.058, { f: 0.14 }],
  [0.25, 0.046, 0.05],
  [0.3, 0.046, 0.05, { b: 0.1 }],
  [0.325, 0.048, 0.052],
];
const CUFF: readonly BodyRing[] = [
  [0.318, 0.053, 0.057],
  [0.346, 0.0525, 0.0565],
];

/** An arm that wears nothing shows its muscles. */
const BARE_ARM: readonly BodyRing[] = [
  [-0.036, 0.02, 0.03, { x: -0.045 }],
  [-0.026, 0.047, 0.055, { x: -0.026 }],
  [0.01, 0.067, 0.073, { x: -0.008 }],
  [0.07, 0.066, 0.07, { x: 0.002 }],
  [0.115, 0.053, 0.058],
  [0.18, 0.055, 0.065, { f: 0.18, b: 0.1 }],
  [0.26, 0.043, 0.046],
  [0.34, 0.047, 0.05],
];

const FOREARM: readonly BodyRing[] = [
  [0, 0.04, 0.043],
  [0.05, 0.045, 0.049, { b: 0.1 }],
  [0.1, 0.043, 0.047],
  [0.17, 0.034, 0.037],
  [0.25, 0.026, 0.03],
  [0.275, 0.025, 0.031],
];

const BRACER: readonly BodyRing[] = [
  [0.098, 0.044, 0.048],
  [0.106, 0.05, 0.054],
  [0.18, 0.041, 0.044],
  [0.24, 0.036, 0.039],
  [0.265, 0.039, 0.042],
];

/** Where the arm leaves the trunk both are lit alike: no groove shows between breast and shoulder. */
function growOut(arm: BufferGeometry, out: number): void {
  const position = arm.getAttribute("position");
  const normal = arm.getAttribute("normal");
  for (let i = 0; i < position.count; i++) {
    const inward = Math.max(0, -out * normal.getX(i)) * smoothstep(-0.13, -0.03, position.getY(i));
    const [x, y, z] = [normal.getX(i) + out * inward, normal.getY(i) + 0.3 * inward, normal.getZ(i)];
    const size = Math.hypot(x, y, z) || 1;
    normal.setXYZ(i, x / size, y / size, z / size);
  }
}

/** The upper arm, in cloth or bare: it grows out of the trunk and covers the elbow. */
export function addSleeve(s: Sculpt, side: Side, b: number, look: Look): void {
  const out = SIDE[side];
  const long = s.P.armL;
  const bend = {
    chest: (_x: number, y: number) => 0.85 * smoothstep(0, 0.06, y),
    [`el${side}`]: (_x: number, y: number) => smoothstep(-0.24, -0.34, y / long),
  };
  // Under a pauldron the shoulder's top is never seen.
  const hidden = !!s.opts.pauldron;
  const rings = (look.q === CLOTH ? s.shapes.thin(SLEEVE, 4, 7) : BARE_ARM).slice(hidden ? 1 : 0);
  const seg = hidden ? 11 : 16;
  const sleeve = hanging(s, leaning(s, scaled(rings, b), side), long, seg);
  growOut(sleeve, out);
  s.put(`sh${side}`, sleeve, {
    ...look,
    bend,
    paint: (color, x, y) => {
      // The side toward the body lies in shade.
      color.multiplyScalar(1 - 0.25 * smoothstep(0.01, -0.05, (x * out) / b) * smoothstep(0.02, -0.05, y));
    },
  });
  if (look.q === CLOTH)
    s.put(`sh${side}`, hanging(s, scaled(CUFF, b), long, seg), { q: CLOTH, color: s.trim, uvs: 0.2, bend });
}

export function addArm(s: Sculpt, side: Side): void {
  const { put, P, kind } = s;
  const b = P.bulk * (s.female ? 0.86 : 1);
  const long = P.armL;
  const elbow = `el${side}`;
  addSleeve(s, side, b, kind === "goblin" || s.orcish ? s.bare : { q: CLOTH, color: s.cloth });
  const bracer = kind !== "zombie";
  // What the bracer covers is never seen.
  put(elbow, hanging(s, scaled(FOREARM.slice(0, bracer ? 3 : 6), b), long), s.bare);
  if (bracer) {
    put(elbow, hanging(s, scaled(s.shapes.thin(BRACER, 0, 3), b), long), { q: LEATHER, color: s.leather });
  }
  addHand(s, side, b);
}

/** A hand closed round a grip that runs along z, .075 m below the wrist. The palm faces the thigh. */
function addHand(s: Sculpt, side: Side, b: number): void {
  const { shapes, put } = s;
  const out = SIDE[side];
  const hand = `ha${side}`;
  const look: Look = s.kind === "human" ? { q: LEATHER, color: s.darkLeather } : s.bare;
  const palm = [
    [0.012, 0, 0.027, 0.024],
    [-0.02, 0.002, 0.033, 0.023],
    [-0.055, 0.009, 0.042, 0.02],
    [-0.078, 0.012, 0.041, 0.017],
  ] as const;
  put(
    hand,
    shapes.loft(
      palm.map(([y, back, wide, thick]) => ({
        p: [out * back * b, y * b, 0.004] as const,
        rx: wide * b,
        rz: thick * b,
        n: 2.6,
      })),
      { seg: 10, front: [-out, 0, 0], round: true, caps: [false, true] },
    ),
    look,
  );
  // Knuckles, then round the grip and back to the palm.
  const curl = [
    [0.02, -0.062, 1.05],
    [0.02, -0.096, 1.05],
    [-0.008, -0.112, 1],
    [-0.026, -0.092, 0.85],
  ] as const;
  const fingers = shapes.detail >= 1 ? 4 : 1;
  for (let i = 0; i < fingers; i++) {
    const z = fingers > 1 ? 0.034 - 0.0205 * i : 0.003;
    const size = fingers > 1 ? [1, 1.04, 1, 0.84][i]! : 1;
    put(
      hand,
      shapes.loft(
        curl.map(([x, y, r]) => ({
          p: [out * x * b, (-0.062 + (y + 0.062) * size) * b, z * b] as const,
          rx: (fingers > 1 ? 0.0115 : 0.02) * r * b,
          rz: (fingers > 1 ? 0.0112 * size : 0.04) * r * b,
          n: 2.4,
        })),
        { seg: fingers > 1 ? 5 : 9, round: true, caps: [false, true] },
      ),
      { ...look, ...(fingers > 1 && look.color !== undefined && { color: shade(look.color, 1.12) }) },
    );
  }
  const thumb = [
    [0.002, -0.012, 0.026, 0.013],
    [-0.01, -0.045, 0.046, 0.0135],
    [-0.022, -0.075, 0.04, 0.012],
    [-0.03, -0.095, 0.026, 0.009],
  ] as const;
  put(
    hand,
    shapes.loft(
      shapes.thin(thumb, 2).map(([x, y, z, r]) => ({ p: [out * x * b, y * b, z * b] as const, rx: r * b, rz: r * b })),
      { seg: 6, round: true, caps: [false, true] },
    ),
    look,
  );
}
