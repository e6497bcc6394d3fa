import { lerp, smoothstep, TAU } from "../../base/numbers";
import type { SurfaceKey } from "../types";
import type { Recipe, Texel } from "./bake";
import type { Cells } from "./fields";
import { earth, grass, litter, plates, sand, shingle } from "./ground-recipes";
import { bentFbm, latticeHash, ridge } from "./noise";

/** Red, green and blue, each 0 to 1. */
type Rgb = readonly [number, number, number];

const fraction = (x: number): number => x - Math.floor(x);

function paint(out: Texel, r: number, g: number, b: number, shade: number, h: number): void {
  out.r = r * shade;
  out.g = g * shade;
  out.b = b * shade;
  out.h = h;
}

/** Rough rock that nobody sees the edges of: the ground's own, and the walls of caves. */
const bedrock: Recipe = (make) => {
  const mass = make.fbm(4, 6, 31);
  const rough = make.fbm(12, 4, 35);
  const fine = make.fbm(96, 2, 34);
  const slabs = make.cells(5, 32, 0.95);
  const split = make.fbm(4, 3, 37);
  const moss = make.fbm(8, 4, 33);
  return (out, i, _j, _u, v) => {
    const big = mass[i]!;
    const r = rough[i]!;
    // Cracks begin and end; a net of them all over the ground would be all that one sees.
    const edge = slabs.f2[i]! - slabs.f1[i]! + 0.25 * Math.abs(r - 0.5);
    const crack = 0.8 * smoothstep(0.035, 0, edge) * smoothstep(0.52, 0.68, split[i]!);
    const slab = slabs.id[i]! * smoothstep(0, 0.12, edge);
    const strata = Math.sin(TAU * 6 * (v + 0.35 * big)) * 0.5 + 0.5;
    const m = 0.2 * smoothstep(0.62, 0.8, moss[i]!);
    const stone = 0.66 + 0.35 * big + 0.2 * r + 0.08 * strata + 0.1 * slab;
    // Lumps with sharp creases between them.
    const crag = Math.min(1, 5 * Math.abs(2 * r - 1));
    const shade = (0.74 + 0.36 * fine[i]! + 0.12 * crag) * (1 - 0.4 * crack);
    paint(
      out,
      lerp(0.42 * stone, 0.36, m),
      lerp(0.4 * stone, 0.4, m),
      lerp(0.38 * stone, 0.24, m),
      shade,
      0.7 * big + 0.3 * r + 0.22 * crag + 0.1 * slab + 0.1 * strata - 0.3 * crack + 0.12 * fine[i]!,
    );
  };
};

/** One of the planes that stone has broken along: how light it is painted, and how high it stands. It slants its own way. */
function brokenPlane({ f1, f2, id, x, y }: Cells, i: number): readonly [light: number, high: number] {
  const turn = 5 * TAU * id[i]!;
  const slant = x[i]! * Math.cos(turn) + y[i]! * Math.sin(turn);
  const inside = smoothstep(0, 0.065, f2[i]! - f1[i]!);
  // Its upper edge is worn pale, its foot lies in shade.
  const edge = (1 - inside) * Math.max(-0.5, -y[i]! / (0.1 + f1[i]!));
  return [0.6 * (id[i]! - 0.5) + 0.35 * slant + 0.7 * edge, slant * inside + 0.3 * id[i]!];
}

/** Stone as one paints it: large broken planes, smaller ones where more has chipped off, and a few cracks. */
const rock: Recipe = (make) => {
  const mass = make.fbm(3, 3, 31);
  const brush = make.fbm(14, 3, 181);
  const planes = make.cells(2, 32, 1);
  const chips = make.cells(5, 41, 1);
  const moss = make.fbm(8, 4, 33);
  return (out, i) => {
    const [big, stroke] = [mass[i]!, brush[i]!];
    const [light, high] = brokenPlane(planes, i);
    const [chipLight, chipHigh] = brokenPlane(chips, i);
    const chipped = 0.12 + 0.88 * smoothstep(0.48, 0.56, big + 0.2 * (stroke - 0.5));
    // Between two planes a crack is widest in its middle.
    const open = 0.03 * smoothstep(0.5, 0.6, big);
    const crack = smoothstep(open, 0.4 * open - 0.001, planes.f2[i]! - planes.f1[i]! + 0.03 * stroke);
    const m = 0.2 * smoothstep(0.62, 0.8, moss[i]!);
    const shade = 1.07 + 0.34 * light + 0.2 * chipped * chipLight + 0.2 * (big - 0.5) + 0.24 * (stroke - 0.5);
    paint(
      out,
      lerp(0.42, 0.36, m),
      0.4,
      lerp(0.38, 0.24, m),
      shade * (1 - 0.5 * crack),
      0.5 * high + 0.2 * chipped * chipHigh + 0.2 * big + 0.12 * stroke - 0.2 * crack,
    );
  };
};

/** Rows of setts in a texture, and the fewest setts in a row. An even number of rows, so that joints never meet. */
const COURSES = 14;
const SETTS = 9;

/** Hewn setts in rows that wander a little. Joints are shallow and hardly darker than the stones: paving stays quiet. */
const cobble: Recipe = (make) => {
  const bend = make.fbm(3, 2, 41);
  const lean = make.fbm(4, 2, 44);
  const worn = make.fbm(40, 2, 45);
  const stain = make.fbm(16, 4, 42);
  const fine = make.fbm(64, 2, 43);
  /** Where the joint before a sett stands, in setts. */
  const joint = (sett: number, count: number, course: number) =>
    sett + 0.5 * (latticeHash(((sett % count) + count) % count, course, 46) - 0.5);
  return (out, i, _j, u, v) => {
    const along = COURSES * v + 0.5 * (bend[i]! - 0.5) + COURSES;
    const course = Math.floor(along) % COURSES;
    const w = fraction(along);
    const count = SETTS + Math.floor(3 * latticeHash(course, 1, 47));
    const x = count * (u + latticeHash(course, 2, 47)) + 0.3 * (lean[i]! - 0.5);
    let sett = Math.floor(x);
    if (x < joint(sett, count, course)) sett--;
    else if (x >= joint(sett + 1, count, course)) sett++;
    // Both distances in courses; a sett is about one and a half as long as it is wide.
    const side = (Math.min(x - joint(sett, count, course), joint(sett + 1, count, course) - x) * COURSES) / count;
    const end = Math.min(w, 1 - w);
    const corner = Math.max(0, 0.2 - side) ** 2 + Math.max(0, 0.2 - end) ** 2;
    const edge = 0.2 - Math.sqrt(corner) + 0.09 * (worn[i]! - 0.5);
    const stone = smoothstep(0.015, 0.075, edge);
    const id = latticeHash(((sett % count) + count) % count, course, 48);
    const tone = 0.232 + 0.045 * id + 0.06 * stain[i]!;
    paint(
      out,
      lerp(0.208, 1.02 * tone, stone),
      lerp(0.186, 0.97 * tone, stone),
      lerp(0.155, 0.9 * tone, stone),
      0.92 + 0.16 * fine[i]!,
      stone * (0.6 + 0.25 * smoothstep(0.05, 0.2, edge) + 0.12 * id) + 0.12 * stain[i]!,
    );
  };
};

const bark: Recipe = (make) => {
  const fibres = make.aniso(24, 3, 4, 61);
  const furrows = make.aniso(16, 2, 3, 62);
  const stain = make.fbm(8, 3, 63);
  return (out, i) => {
    const s = fibres[i]!;
    const f = smoothstep(0.75, 0.95, ridge(furrows[i]!));
    const n = stain[i]!;
    paint(out, 0.29 + 0.07 * n, 0.21 + 0.05 * n, 0.14 + 0.04 * n, (0.75 + 0.4 * s) * (1 - 0.3 * f), 0.6 * s - 0.6 * f);
  };
};

/** Seed of the boards' shifts: their ends lie where v + shift is a whole number. */
export const BOARD_SHIFT = 71;

const plank =
  (tint: Rgb): Recipe =>
  (make) => {
    const boards = [0, 1, 2, 3].map((board) => {
      const shift = latticeHash(board, 0, BOARD_SHIFT);
      const tone = 0.85 + 0.3 * latticeHash(board, 1, 73);
      return { shift, tone, fibres: make.aniso(8, 2, 4, 72 + board, shift) };
    });
    return (out, i, _j, u, v) => {
      const { shift, tone, fibres } = boards[Math.floor(4 * u)]!;
      const w = fraction(4 * u);
      const joint = Math.abs(2 * fraction(v + shift) - 1) > 0.98 ? 0 : 1;
      const gap = smoothstep(0, 0.04, w) * smoothstep(1, 0.96, w) * joint;
      const grain = Math.sin(40 * fibres[i]!) * 0.5 + 0.5;
      paint(
        out,
        tint[0],
        tint[1],
        tint[2],
        tone * (0.75 + 0.25 * grain) * (0.35 + 0.65 * gap),
        0.8 * gap + 0.1 * grain,
      );
    };
  };

const brick: Recipe = (make) => {
  const worn = make.fbm(32, 2, 83);
  const stain = make.fbm(12, 4, 84);
  const fine = make.fbm(64, 2, 85);
  return (out, i, _j, u, v) => {
    const course = Math.floor(8 * v);
    const w = fraction(8 * v);
    const x = (4 * u + 0.5 * (course % 2) + 0.3 * latticeHash(course, 3, 81)) % 4;
    const one = Math.floor(x);
    const f = x - one;
    const edge = Math.min(f, 1 - f, w, 1 - w);
    const g = smoothstep(0.02, 0.07, edge + 0.04 * (worn[i]! - 0.5));
    const a = stain[i]!;
    const shade = (0.8 + 0.35 * latticeHash(one, course, 82)) * (0.85 + 0.3 * a + 0.1 * fine[i]!);
    paint(
      out,
      lerp(0.14, 0.42 * shade, g),
      lerp(0.13, 0.4 * shade, g),
      lerp(0.12, 0.37 * shade, g),
      1,
      g * (0.6 + 0.4 * smoothstep(0, 0.15, edge)) + 0.15 * a,
    );
  };
};

const plaster: Recipe = (make) => {
  const soft = make.fbm(6, 5, 91);
  const fine = make.fbm(48, 2, 92);
  const stain = make.fbm(4, 3, 93);
  return (out, i, _j, _u, v) => {
    const grime = 0.35 * smoothstep(0.4, 0.9, v) + 0.25 * smoothstep(0.6, 0.8, stain[i]!);
    const shade = (0.85 + 0.2 * soft[i]! + 0.1 * fine[i]!) * (1 - grime);
    paint(out, 0.66, 0.6, 0.5, shade, 0.3 * soft[i]! + 0.3 * fine[i]!);
  };
};

const roof =
  (tint: Rgb): Recipe =>
  (make) => {
    const rough = make.fbm(24, 3, 102);
    const green = make.fbm(5, 3, 103);
    return (out, i, _j, u, v) => {
      const row = Math.floor(10 * v);
      const w = fraction(10 * v);
      const x = (6 * u + 0.5 * (row % 2)) % 6;
      const tile = Math.floor(x);
      const f = x - tile;
      const edge = smoothstep(0, 0.06, Math.min(f, 1 - f));
      const b = rough[i]!;
      const moss = smoothstep(0.6, 0.75, green[i]!) * (1 - w);
      const shade = (0.55 + 0.55 * w) * edge * (0.8 + 0.35 * latticeHash(tile, row, 101) + 0.15 * b);
      paint(
        out,
        lerp(tint[0], 0.22, moss),
        lerp(tint[1], 0.28, moss),
        lerp(tint[2], 0.12, moss),
        shade,
        0.8 * w * edge + 0.1 * b,
      );
    };
  };

const metal: Recipe = (make) => {
  const soft = make.fbm(8, 4, 111);
  const brushed = make.aniso(64, 4, 2, 112);
  return (out, i) => {
    const shade = 0.75 + 0.2 * soft[i]! + 0.1 * brushed[i]!;
    paint(out, 0.55, 0.56, 0.58, shade, 0.2 * brushed[i]! + 0.1 * soft[i]!);
  };
};

const leather: Recipe = (make) => {
  const grain = make.cells(40, 121, 1);
  const stain = make.fbm(8, 4, 122);
  return (out, i) => {
    const k = smoothstep(0, 0.12, grain.f2[i]! - grain.f1[i]!);
    const r = stain[i]!;
    paint(out, 0.32, 0.22, 0.14, (0.75 + 0.35 * r) * (0.85 + 0.15 * k), 0.5 * k + 0.2 * r);
  };
};

/** One thread over, one under; a period of the weave spans `pixels` pixels. */
const weave = (i: number, j: number, pixels: number): number =>
  Math.sin((TAU * i) / pixels) * Math.sin((TAU * j) / pixels) * 0.5 + 0.5;

const cloth: Recipe = (make) => {
  const stain = make.fbm(8, 4, 131);
  return (out, i, j) => {
    const w = weave(i, j, 4);
    paint(out, 1, 1, 1, 0.85 * (0.8 + 0.25 * stain[i]! + 0.08 * w), 0.4 * w + 0.2 * stain[i]!);
  };
};

const bone: Recipe = (make) => {
  const soft = make.fbm(6, 5, 151);
  const cracks = make.fbm(10, 3, 152);
  const stain = make.fbm(4, 3, 153);
  return (out, i) => {
    const s = soft[i]!;
    const k = smoothstep(0.94, 0.99, ridge(cracks[i]!));
    const n = smoothstep(0.5, 0.8, stain[i]!);
    const shade = (0.8 + 0.25 * s) * (1 - 0.5 * k);
    paint(out, lerp(0.82, 0.5, n), lerp(0.77, 0.43, n), lerp(0.66, 0.32, n), shade, 0.4 * s - 0.4 * k);
  };
};

/**
 * Three noises that vary the ground: red and green over wide patches, blue over small ones. Each fills the range from
 * 0 to 1.
 */
export const variety: Recipe = () => {
  const full = (x: number): number => 0.5 + 1.7 * (x - 0.5);
  return (out, _i, _j, u, v) =>
    paint(out, full(bentFbm(u, v, 5, 4, 181)), full(bentFbm(u, v, 7, 4, 182)), full(bentFbm(u, v, 26, 3, 183)), 1, 0);
};

export interface SurfaceRecipe {
  recipe: Recipe;
  /** Covers wide ground or many walls, and so gets the larger size. */
  large?: boolean;
  normalStrength: number;
  /** The map's alpha holds heights, by which grounds meet. */
  tall?: boolean;
}

/** In the order in which they are baked and reported. */
export const SURFACES: Record<SurfaceKey, SurfaceRecipe> = {
  grass: { recipe: grass, large: true, normalStrength: 1.2, tall: true },
  dirt: { recipe: earth, large: true, normalStrength: 1.6, tall: true },
  litter: { recipe: litter, large: true, normalStrength: 1.6, tall: true },
  plates: { recipe: plates, large: true, normalStrength: 1.6, tall: true },
  shingle: { recipe: shingle, large: true, normalStrength: 1.8, tall: true },
  bedrock: { recipe: bedrock, large: true, normalStrength: 4 },
  rock: { recipe: rock, large: true, normalStrength: 4 },
  cobble: { recipe: cobble, large: true, normalStrength: 2.4, tall: true },
  sand: { recipe: sand, large: true, normalStrength: 1.4, tall: true },
  bark: { recipe: bark, normalStrength: 5 },
  plank: { recipe: plank([0.4, 0.28, 0.17]), normalStrength: 3 },
  darkplank: { recipe: plank([0.33, 0.24, 0.165]), normalStrength: 3 },
  brick: { recipe: brick, large: true, normalStrength: 4 },
  plaster: { recipe: plaster, normalStrength: 1.5 },
  roofRed: { recipe: roof([0.36, 0.17, 0.12]), normalStrength: 4 },
  roofSlate: { recipe: roof([0.2, 0.22, 0.26]), normalStrength: 4 },
  metal: { recipe: metal, normalStrength: 1 },
  leather: { recipe: leather, normalStrength: 2.5 },
  cloth: { recipe: cloth, normalStrength: 1.5 },
  bone: { recipe: bone, normalStrength: 3 },
};
