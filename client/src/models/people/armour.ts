/*
 * Sculpts shoulder plates, breast armour and a cloth collar, and hangs each piece on a bone of the
 * body through the sculpt's put. Breast pieces start from the trunk's own rings, widened by a
 * factor so that they lie outside the body, and straps and trim are laid on that same widened
 * surface by a depth probe. What is worn comes from the sculpt's options and its chest kind, which
 * also sets how wide the collar must be.
 */
import { Vector3 } from "three";
import { smoothstep } from "../../base/numbers";
import { bandGeometry } from "../kit/band";
import { depthProbe } from "../kit/depth-probe";
import { gaussFalloff } from "../kit/head";
import type { BodyRing } from "../kit/loft";
import { LEATHER, type Look, METAL, type Sculpt, SKIN, shade } from "./sculpt";
import { SIDE, SIDES } from "./skeleton";
import { addBaldric, MAIL, SKIRT_BEND, scaled, TRUNK_BEND, trunkRings, upright } from "./trunk";

/** A shoulder plate from its top to its rolled edge: radius and height. */
const PLATE = [
  [0.001, 0.078],
  [0.042, 0.068],
  [0.074, 0.04],
  [0.09, 0.004],
  [0.096, -0.012],
  [0.091, -0.018],
] as const;

/** Of the plates below it only the edge is seen. */
const LOWER_PLATE = [
  [0.078, 0.036],
  [0.096, -0.012],
  [0.091, -0.018],
] as const;

/** Overlapping plates: the uppermost is strapped to the trunk, the others follow the arm. */
export function addPauldrons(s: Sculpt): void {
  const kind = s.opts.pauldron;
  if (!kind) return;
  const b = s.P.bulk * (s.female ? 0.88 : 1);
  const fine = s.shapes.detail >= 1;
  const layers = kind === "metal" && fine ? 3 : 2;
  for (const side of SIDES) {
    const out = SIDE[side];
    for (let k = 0; k < layers; k++) {
      const look: Look =
        kind === "metal"
          ? { q: METAL, color: shade(s.metal, 1 - 0.1 * k), metal: 0.95, rough: 0.32 }
          : { q: LEATHER, color: shade(s.leather, 1.1 - 0.15 * k), rough: 0.7 };
      const profile = k ? LOWER_PLATE : s.shapes.thin(PLATE, 1, 4);
      const size = b * (1 - 0.06 * k);
      // The plates hang on the shoulder bone but give the chest a weight of 0.6, 0.35 and 0.1 from
      // the top one down, so the lower ones swing more freely with the arm.
      s.put(`sh${side}`, s.shapes.lathe([...profile].reverse(), 14), {
        ...look,
        // The lower plates lie under the upper ones.
        pos: [out * (0.002 + 0.008 * k) * b, (0.004 - 0.032 * k) * b, 0],
        rot: [0, 0, -out * (0.3 + 0.16 * k)],
        scale: [size * 0.96, size * 0.98, size * 1.02],
        bend: { chest: () => 0.6 - 0.25 * k },
        // The dark edge moves down with the plate, from -0.01 to -0.05 to -0.09. Dividing by the
        // bulk keeps it in the same place on a broad body.
        paint: (color, _x, y) => color.multiplyScalar(y / b < -0.01 - 0.04 * k ? 0.8 : 1),
      });
    }
    if (!s.opts.spikes) continue;
    // The spikes run from back to front and fan out: the outer two tip backward and forward by
    // 0.3, and each leans further outward than the one before.
    for (let i = 0; i < 3; i++) {
      s.put(`sh${side}`, s.shapes.cone(0.026 * b, 0.15 * b, 6), {
        pos: [out * (0.012 + 0.02 * i) * b, (0.115 - 0.014 * i) * b, (i - 1) * 0.045 * b],
        rot: [0.3 * (i - 1), 0, -out * (0.25 + 0.25 * i)],
        q: METAL,
        color: 0xcfcfcf,
        bend: { chest: () => 0.6 },
      });
    }
  }
}

/** Straps, bars and plaques that lie on a breastplate or a jerkin. */
export function inlayOn(s: Sculpt, k = 1, shape: NonNullable<BodyRing[3]> = {}) {
  // The factor and the shape must be those of the armour underneath, or the strips sink into it or
  // float above it.
  const surface = depthProbe(upright(s, trunkRings(s, -0.25, 0.29, k, shape), 22));
  // Points give only x and y; the depth comes from the probe, plus 0.009 to stay clear of the
  // surface. The facing turns sideways with x: straight ahead at 0, about (0.37, 0, 0.93) at 0.1.
  return (points: readonly (readonly [x: number, y: number])[], half: number) =>
    bandGeometry(
      points.map(([x, y]) => new Vector3(x, y, surface(x, y) + 0.009)),
      points.map(([x]) => new Vector3(4 * x, 0, 1).normalize()),
      half,
    );
}

const CHESTS: { readonly [look: string]: (s: Sculpt) => void } = {
  leather(s) {
    const shape = { n: 2.3 };
    s.put("chest", upright(s, trunkRings(s, -0.25, 0.29, 1.07, shape), 22), {
      q: LEATHER,
      color: 0x6a4428,
      bend: TRUNK_BEND,
      paint: (color, _x, y) => color.multiplyScalar(y < -0.1 || y > 0.27 ? 0.78 : 1),
    });
    const strap = inlayOn(s, 1.07, shape);
    const b = s.P.bulk;
    for (const out of [-1, 1]) {
      // The straps cross low on the belly, where the bracket is zero, at a height of about -0.11,
      // and end 0.125 from the middle at 0.26, for a bulk of 1.
      const line = trunkRings(s, -0.2, 0.26).map(([y]) => [out * (0.02 + 0.34 * (y + 0.05)) * b, y] as const);
      s.put("chest", strap(line, 0.012), { q: LEATHER, color: s.darkLeather, bend: TRUNK_BEND });
    }
  },

  chain(s) {
    s.put("chest", upright(s, trunkRings(s, -0.25, 0.29, 1.05), 22), { ...MAIL, bend: TRUNK_BEND });
  },

  metal(s) {
    const b = s.P.bulk;
    const c = s.opts.chestColor ?? s.metal;
    // The paint runs from 0.78 at the sides to 1.28 where z is 0.14 in the middle, which makes up
    // for the 0.8 in the base colour. The depth counts without its sign, so the back shines too.
    const plate = (k: number, rough = 0.28): Look => ({
      q: METAL,
      color: shade(c, 0.8 * k),
      metal: 0.95,
      rough,
      bend: TRUNK_BEND,
      // Rubbed bright where it stands out, dull where it turns away.
      paint: (color, x, _y, z) =>
        color.multiplyScalar(0.78 + (0.5 * Math.max(0, Math.abs(z) - 0.3 * Math.abs(x))) / 0.14),
    });
    const shape = { ridge: 0.16, n: 2.25 };
    // It reaches down to -0.03, past the top of the first hoop at 0, so no gap opens at the waist.
    s.put("chest", upright(s, trunkRings(s, -0.03, 0.31, 1.09, shape), 22), plate(1));
    const k = s.female ? 0.86 * b : b;
    // The first ring lies below the top of the breastplate, and the last turns inward and down to
    // give the collar a rim.
    const gorget: BodyRing[] = [
      [0.275, 0.172 * k, 0.103 * k],
      [0.305, 0.14 * k, 0.096 * k],
      [0.335, 0.104 * k, 0.088 * k],
      [0.352, 0.1 * k, 0.086 * k],
      [0.346, 0.09 * k, 0.077 * k],
    ];
    s.put("chest", upright(s, s.shapes.thin(gorget, 1, 4), 22), plate(0.8, 0.35));
    // Hoops round the waist, each over the next.
    const waist = s.female ? 0.855 * b : b;
    const hoops = s.shapes.detail >= 1 ? 3 : 2;
    for (let i = 0; i < hoops; i++) {
      // With three hoops the first spans 0 to -0.088 and the second starts at -0.075. The first is
      // 0.153 wide at its foot against 0.147 for the second's top, so it stays outside.
      const top = (-0.225 / hoops) * i;
      const lame: BodyRing[] = [
        [top - 0.225 / hoops - 0.013, (0.153 + 0.002 * i) * waist, 0.116 * waist, shape],
        [top, (0.146 + 0.001 * i) * waist, 0.109 * waist, shape],
      ];
      s.put("chest", upright(s, lame, 22), plate(0.92 - 0.05 * i, 0.3));
    }
    for (const side of SIDES) {
      // Height from the hips, half-width and distance forward. Going down, the plates move outward
      // and forward, leaving a gap in the middle.
      const tasset = [
        [0.07, 0.048, 0.125],
        [-0.05, 0.058, 0.152],
        [-0.15, 0.052, 0.176],
        [-0.19, 0.03, 0.182],
      ] as const;
      const rings = tasset.map(([y, rx, z]) => ({
        p: [SIDE[side] * (0.068 + 0.05 * (0.07 - y)) * b, y, z * b] as const,
        rx: rx * b,
        rz: 0.01,
        n: 3,
      }));
      s.put("hips", s.shapes.loft(rings, { seg: 8, caps: [false, true] }), { ...plate(0.95, 0.3), bend: SKIRT_BEND });
    }
    const inlay = inlayOn(s, 1.09, shape);
    const middle = trunkRings(s, 0.05, 0.26).map(([y]) => [0, y] as const);
    s.put("chest", inlay(middle, 0.012), { q: METAL, color: 0xc9a24a, metal: 1, rough: 0.3, bend: TRUNK_BEND });
    // Whatever is added below this line appears only with runes.
    if (!s.opts.runes) return;
    for (let i = 0; i < 3; i++) {
      const wide = (0.09 - 0.02 * i) * b;
      const y = 0.07 + 0.055 * i;
      const bar = [[-wide, y + 0.02] as const, [0, y] as const, [wide, y + 0.02] as const];
      s.put("chest", inlay(bar, 0.009), { q: METAL, color: 0xff5a1a, emis: 0.55, bend: TRUNK_BEND });
    }
  },
};

export function addChestArmour(s: Sculpt): void {
  // A chest kind without an entry adds nothing, and the baldric is only for orcs with no chest
  // kind at all.
  if (s.chest) CHESTS[s.chest]?.(s);
  else if (s.orcish) addBaldric(s, 0.045);
}

/** A collar of thick cloth rolled round the neck: half-width, half-depth and height of its folds, from the hem inward. */
const COWL: readonly BodyRing[] = [
  [0.232, 0.2, 0.124],
  [0.252, 0.207, 0.137],
  [0.286, 0.186, 0.134],
  [0.296, 0.165, 0.117],
  [0.316, 0.167, 0.126],
  [0.338, 0.136, 0.113],
  [0.358, 0.122, 0.106],
  [0.352, 0.098, 0.088],
  [0.325, 0.086, 0.078],
];

export function addMantle(s: Sculpt, color: number): void {
  // It lies over whatever is worn on the breast.
  const k = s.P.bulk * (s.female ? 0.9 : 1) * (s.chest === "metal" ? 1.1 : s.chest ? 1.05 : 1);
  const cowl = upright(s, scaled(s.shapes.thin(COWL, 0, 2, 3, 4, 7), k), 18);
  const position = cowl.getAttribute("position");
  for (let i = 0; i < position.count; i++) {
    // It hangs deeper on the breast, and never quite even.
    const [x, y, z] = [position.getX(i), position.getY(i), position.getZ(i)];
    // The edges are given in reverse: the hang is full below 0.24 and gone above 0.36, so the neck
    // opening keeps its place. Five whole waves close without a step round the neck.
    const hang = smoothstep(0.36, 0.24, y) * (0.45 * Math.max(0, z) + 0.008 * Math.cos(5 * Math.atan2(z, x)));
    position.setY(i, y - hang);
    if (z > 0) position.setZ(i, z + 0.45 * hang);
  }
  // The vertices have moved, so the old normals would shade the cloth as if it did not hang.
  cowl.computeVertexNormals();
  s.put("chest", cowl, {
    // Felt: a weave would run round the neck in stripes.
    q: SKIN,
    uvs: 0.5,
    rough: 0.95,
    color,
    // Dark between the folds.
    paint: (tone, x, _y, z) => {
      // Depth counts 1.35 times, so a fold lies at much the same distance in front as at the side:
      // the groove is 0.165 wide and 0.117 deep, which gives 0.158. Both are near the darkest ring
      // at 0.162.
      const out = Math.hypot(x / k, (1.35 * z) / k);
      tone.multiplyScalar(0.95 - 0.4 * gaussFalloff((out - 0.162) ** 2, 0.006) - 0.5 * smoothstep(0.125, 0.1, out));
    },
  });
}
