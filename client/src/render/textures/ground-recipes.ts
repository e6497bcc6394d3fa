import { lerp, smoothstep, TAU } from "../../base/numbers";
import type { Recipe, Texel } from "./bake";
import { type Dab, GroundSheet, type Shape } from "./ground-sheet";

/**
 * What the ground is painted with: clear small forms with an outline and three tones, and nothing finer than the camera
 * sees. Heights fill the range from 0 to 1: where two grounds meet, the higher one stands out of the lower.
 */

type Rgb = readonly [number, number, number];

const put = (out: Texel | Dab, [r, g, b]: Rgb, shade: number, h: number): void => {
  out.r = r * shade;
  out.g = g * shade;
  out.b = b * shade;
  out.h = h;
};

const mixed = (a: Rgb, b: Rgb, w: number): Rgb => [lerp(a[0], b[0], w), lerp(a[1], b[1], w), lerp(a[2], b[2], w)];

/** Turns soft noise into three tones with short passages between them, as a broad brush leaves them. */
const brush = (x: number): number => 0.5 * smoothstep(0.4, 0.46, x) + 0.5 * smoothstep(0.54, 0.6, x);

/** A worn stone: longer than wide, with a flat light back and a shoulder. */
const pebble =
  (dark: Rgb, light: Rgb, height: number): Shape =>
  (dab, x, y, chance) => {
    const across = y / (0.58 + 0.34 * chance(6));
    const a = Math.atan2(across, x);
    const d = Math.sqrt(x * x + across * across);
    const round = 0.84 + 0.07 * Math.sin(2 * a + TAU * chance(1)) + 0.08 * Math.sin(3 * a + TAU * chance(2));
    const inside = round - d;
    const back = smoothstep(0.12, 0.3, inside + 0.14 * Math.sin(a + TAU * chance(4)));
    dab.inside = 0.7 * inside;
    put(dab, mixed(dark, light, chance(3)), 0.86 + 0.18 * back, height + 0.2 * back);
  };

/** A chip of rock with straight edges and one lighter facet. */
const chip =
  (dark: Rgb, light: Rgb, height: number): Shape =>
  (dab, x, y, chance) => {
    let inside = 1;
    for (let k = 0; k < 5; k++) {
      const a = (TAU * (k + 0.7 * chance(k))) / 5;
      inside = Math.min(inside, 0.62 + 0.25 * chance(k + 5) - x * Math.cos(a) - y * Math.sin(a));
    }
    const facet = x * Math.cos(TAU * chance(11)) + y * Math.sin(TAU * chance(11)) > 0.08 ? 1.1 : 0.9;
    dab.inside = inside;
    put(dab, mixed(dark, light, chance(12)), facet, height + 0.2 * Math.min(1, 2 * inside));
  };

const leaf =
  (colours: readonly Rgb[], height: number): Shape =>
  (dab, x, y, chance) => {
    const width = 0.62 * (1 - x * x) * (1 - 0.25 * x);
    dab.inside = Math.abs(x) > 1 ? -1 : 0.55 * (width - Math.abs(y));
    const vein = Math.abs(y) < 0.12 ? 0.8 : 1;
    put(dab, colours[Math.floor(chance(1) * colours.length)]!, vein * (y > 0 ? 1.06 : 0.92), height);
  };

/** A twig or a root: bent, and thinner toward one end. */
const stick =
  (dark: Rgb, light: Rgb, height: number, bend: number): Shape =>
  (dab, x, y, chance) => {
    const off = y - bend * Math.sin(2.6 * x + TAU * chance(1)) * (0.4 + chance(2));
    const thick = 0.16 * (1.25 - 0.75 * x) * (0.8 + 0.4 * chance(3));
    dab.inside = Math.abs(x) > 1 ? -1 : 0.3 * (thick - Math.abs(off));
    put(dab, mixed(dark, light, chance(4)), off < -0.2 * thick ? 1.14 : 0.88, height);
  };

/** A cushion of moss: flat and ragged, with light lumps on its crown. */
const cushion =
  (shade: Rgb, crown: Rgb): Shape =>
  (dab, x, y, chance) => {
    const across = y / (0.6 + 0.35 * chance(7));
    const a = Math.atan2(across, x);
    const d = Math.sqrt(x * x + across * across);
    const ragged =
      0.76 +
      0.1 * Math.sin(3 * a + TAU * chance(6)) +
      0.08 * Math.sin(7 * a + TAU * chance(1)) +
      0.05 * Math.sin(13 * a + TAU * chance(2));
    const lumps = Math.sin(7 * x + 3 * across + TAU * chance(3)) * Math.sin(8 * across - 2 * x + TAU * chance(4));
    const top = smoothstep(0, 0.4, ragged - d) * (0.6 + 0.4 * smoothstep(-0.3, 0.3, lumps));
    dab.inside = 0.8 * (ragged - d);
    put(dab, mixed(shade, crown, top), 0.9 + 0.18 * chance(5), 0.5 + 0.4 * top);
  };

/** A blade of grass that lies or leans: dark at its foot, light at its point. */
const blade =
  (foot: Rgb, tip: Rgb, dry: Rgb): Shape =>
  (dab, x, y, chance) => {
    const off = y - 0.55 * (x * x - 0.5) * (chance(1) - 0.5) * 2;
    const width = 0.5 * (1 - x) ** 0.6 * smoothstep(-1.1, -0.4, x);
    dab.inside = Math.abs(x) > 1 ? -1 : 0.25 * (width - Math.abs(off));
    const along = 0.5 + 0.5 * x;
    const colour = mixed(foot, chance(2) > 0.86 ? dry : tip, along * (0.55 + 0.45 * chance(3)));
    put(dab, colour, 1, 0.3 + 0.65 * along);
  };

/** Turf: thousands of short blades in three greens over dark soil. */
export const grass: Recipe = ({ size }) =>
  new GroundSheet(size, (make) => {
    const soil = make.fbm(14, 3, 11);
    return (out, i) => put(out, [0.215, 0.26, 0.081], 0.88 + 0.2 * brush(soil[i]!), 0.12 + 0.15 * soil[i]!);
  })
    .strew({
      ...{ count: 4200, seed: 12, from: 0.011, to: 0.024, slim: 0.3 },
      shape: blade([0.22, 0.286, 0.081], [0.307, 0.381, 0.119], [0.383, 0.381, 0.14]),
    })
    .strew({
      ...{ count: 2000, seed: 13, from: 0.013, to: 0.028, slim: 0.26, where: [9, 0.5] },
      shape: blade([0.232, 0.305, 0.086], [0.348, 0.425, 0.135], [0.429, 0.419, 0.162]),
    })
    .painter();

/** Trodden earth: soft patches, hardly apart in tone, and stones that stick in it. */
export const earth: Recipe = ({ size }) =>
  new GroundSheet(size, (make) => {
    const soil = make.fbm(7, 4, 21);
    const clods = make.fbm(26, 2, 22);
    return (out, i) => {
      const tone = smoothstep(0.3, 0.7, soil[i]!);
      const clod = smoothstep(0.3, 0.7, clods[i]!);
      put(
        out,
        mixed([0.355, 0.268, 0.192], [0.375, 0.285, 0.207], tone),
        0.975 + 0.05 * clod,
        0.4 + 0.1 * tone + 0.1 * clod,
      );
    };
  })
    .strew({
      ...{ count: 80, seed: 25, from: 0.004, to: 0.013, foot: 0.16 },
      shape: pebble([0.33, 0.265, 0.195], [0.39, 0.325, 0.25], 0.55),
    })
    .strew({
      ...{ count: 120, seed: 26, from: 0.01, to: 0.02, slim: 0.14 },
      shape: stick([0.3, 0.23, 0.15], [0.44, 0.36, 0.23], 0.6, 0.2),
    })
    .painter();

const LEAVES: readonly Rgb[] = [
  [0.27, 0.19, 0.115],
  [0.31, 0.215, 0.12],
  [0.24, 0.175, 0.115],
  [0.32, 0.24, 0.125],
  [0.375, 0.275, 0.14],
];

/** A forest's floor: dark humus, drifts of leaves as large as a hand, a few roots, and moss in cushions. */
export const litter: Recipe = ({ size }) =>
  new GroundSheet(size, (make) => {
    const soil = make.fbm(8, 4, 201);
    const clods = make.fbm(30, 2, 203);
    return (out, i) => {
      const tone = brush(soil[i]!);
      const colour = mixed([0.2, 0.162, 0.112], [0.236, 0.19, 0.128], tone);
      put(out, colour, 0.93 + 0.12 * brush(clods[i]!), 0.12 + 0.22 * tone + 0.1 * clods[i]!);
    };
  })
    .strew({
      ...{ count: 560, seed: 204, from: 0.009, to: 0.017, slim: 0.75, foot: 0.2, where: [6, 0.46] },
      shape: leaf(LEAVES.slice(0, 4), 0.45),
    })
    .strew({
      ...{ count: 12, seed: 205, from: 0.09, to: 0.18, slim: 0.15, foot: 0.34 },
      shape: stick([0.22, 0.175, 0.125], [0.32, 0.255, 0.175], 0.75, 0.42),
    })
    .strew({
      ...{ count: 130, seed: 206, from: 0.02, to: 0.05, foot: 0.26, where: [4, 0.54] },
      shape: cushion([0.15, 0.19, 0.07], [0.225, 0.285, 0.105]),
    })
    .strew({ count: 130, seed: 208, from: 0.009, to: 0.016, slim: 0.75, foot: 0.2, shape: leaf(LEAVES, 0.85) })
    .painter();

/** Broken plates: dried mud, or rock that heat has split. Dust and chips fill the joints. */
export const plates: Recipe = ({ size }) =>
  new GroundSheet(size, (make) => {
    const large = make.cells(8, 211, 0.95);
    const small = make.cells(21, 212, 0.9);
    const worn = make.fbm(24, 3, 213);
    const dust = make.fbm(4, 4, 214);
    const tone = make.fbm(9, 3, 215);
    return (out, i) => {
      const fret = 0.3 * (worn[i]! - 0.5);
      const gap = large.f2[i]! - large.f1[i]! + fret * 0.22;
      // Every third plate is split once more.
      const split = large.id[i]! > 0.62 ? small.f2[i]! - small.f1[i]! + fret : 1;
      const joint = Math.max(smoothstep(0.055, 0.02, gap), 0.75 * smoothstep(0.09, 0.035, split));
      const rim = Math.max(smoothstep(0.16, 0.08, gap), 0.6 * smoothstep(0.2, 0.11, split)) * (1 - joint);
      const buried = smoothstep(0.56, 0.62, dust[i]! + 0.16 * (worn[i]! - 0.5));
      const plate = 0.93 + 0.12 * large.id[i]! + 0.07 * brush(tone[i]!) + 0.1 * rim - 0.28 * joint;
      const sand = 0.98 + 0.06 * brush(worn[i]!);
      const colour = mixed([0.36, 0.335, 0.31], [0.378, 0.347, 0.31], buried);
      put(out, colour, lerp(plate, sand, buried), lerp(0.72 + 0.12 * rim - 0.62 * joint, 0.52, buried));
    };
  })
    .strew({
      ...{ count: 420, seed: 216, from: 0.004, to: 0.013, foot: 0.2, where: [5, 0.5] },
      shape: chip([0.315, 0.293, 0.275], [0.405, 0.378, 0.347], 0.6),
    })
    .painter();

/** Shingle, cinders, scree: stones of all sizes, packed closely in some places and sunk into grit in others. */
export const shingle: Recipe = ({ size }) =>
  new GroundSheet(size, (make) => {
    const grit = make.fbm(30, 2, 221);
    const soil = make.fbm(7, 3, 222);
    return (out, i) =>
      put(out, [0.386, 0.356, 0.319], 0.92 + 0.08 * brush(soil[i]!) + 0.08 * brush(grit[i]!), 0.2 + 0.2 * grit[i]!);
  })
    .strew({
      ...{ count: 2600, seed: 223, from: 0.006, to: 0.012, foot: 0.16, where: [5, 0.45] },
      shape: pebble([0.364, 0.336, 0.308], [0.448, 0.42, 0.375], 0.45),
    })
    .strew({
      ...{ count: 520, seed: 224, from: 0.01, to: 0.028, foot: 0.2, where: [5, 0.42] },
      shape: pebble([0.37, 0.347, 0.325], [0.482, 0.448, 0.398], 0.65),
    })
    .painter();

/** Pale and fine. In a few places wind has laid it in faint ripples, which run out and begin anew. */
export const sand: Recipe = ({ size }) =>
  new GroundSheet(size, (make) => {
    const bend = make.fbm(4, 3, 53);
    const where = make.fbm(5, 3, 54);
    const soft = make.fbm(8, 3, 51);
    return (out, i, _j, _u, v) => {
      const phase = 29 * v + 2.6 * bend[i]!;
      const w = phase - Math.floor(phase);
      const wave = w < 0.7 ? w / 0.7 : (1 - w) / 0.3;
      const strong = smoothstep(0.5, 0.66, where[i]!);
      const lee = smoothstep(0.68, 0.74, w) * smoothstep(1, 0.86, w);
      const shade = 0.985 + 0.06 * brush(soft[i]!) + strong * (0.04 * (wave - 0.5) - 0.05 * lee);
      put(out, [0.52, 0.47, 0.385], shade, 0.4 + strong * 0.14 * (wave - 0.4) + 0.1 * soft[i]!);
    };
  })
    .strew({
      ...{ count: 60, seed: 55, from: 0.004, to: 0.008, foot: 0.16, where: [4, 0.55] },
      shape: pebble([0.47, 0.42, 0.34], [0.62, 0.57, 0.47], 0.7),
    })
    .painter();
