import { smoothstep, TAU } from "../../base/numbers";
import { type BakedSurface, normalFromHeight, paintPixels, type Recipe, type Texel } from "./bake";
import { ridge } from "./noise";

function grey(out: Texel, k: number, h: number): void {
  out.r = k;
  out.g = k;
  out.b = k;
  out.h = h;
}

/** Skin and everything smooth. */
const plain: Recipe = (make) => {
  const soft = make.fbm(10, 4, 201);
  const pores = make.fbm(60, 2, 202);
  return (out, i) => grey(out, 0.88 + 0.16 * soft[i]! + 0.05 * pores[i]!, 0.3 * pores[i]! + 0.1 * soft[i]!);
};

/** Strands that lie along the body, in locks. */
const fur: Recipe = (make) => {
  const strands = make.aniso(170, 44, 2, 213);
  const locks = make.aniso(64, 26, 3, 214);
  const soft = make.fbm(7, 3, 215);
  return (out, i) => {
    const lock = ridge(locks[i]!);
    const strand = strands[i]!;
    grey(out, 0.74 + 0.2 * strand + 0.16 * lock + 0.14 * soft[i]!, 0.2 * strand + 0.17 * lock);
  };
};

const cloth: Recipe = (make) => {
  const soft = make.fbm(8, 4, 203);
  const stain = make.fbm(5, 3, 204);
  // Wrinkles run along limbs and down skirts.
  const drape = make.aniso(11, 3, 3, 212);
  return (out, i, j) => {
    const weave = Math.sin((TAU * i) / 4) * Math.sin((TAU * j) / 4) * 0.5 + 0.5;
    const h = soft[i]!;
    const fold = drape[i]!;
    const light = 0.6 + 0.2 * h + 0.38 * fold + 0.05 * weave;
    grey(out, light * (1 - 0.16 * smoothstep(0.6, 0.8, stain[i]!)), 0.08 * weave + 0.12 * h + 1.1 * fold);
  };
};

const leather: Recipe = (make) => {
  const cells = make.cells(72, 205, 1);
  const soft = make.fbm(8, 4, 206);
  const folds = make.aniso(4, 24, 3, 207);
  return (out, i) => {
    const grain = smoothstep(0, 0.12, cells.f2[i]! - cells.f1[i]!);
    const crease = smoothstep(0.97, 1, ridge(folds[i]!));
    const d = soft[i]!;
    grey(out, (0.68 + 0.38 * d) * (0.85 + 0.15 * grain) * (1 - 0.3 * crease), 0.24 * grain + 0.25 * d - 0.25 * crease);
  };
};

const metal: Recipe = (make) => {
  const soft = make.fbm(8, 4, 208);
  const brushed = make.aniso(80, 6, 2, 209);
  const lines = make.aniso(3, 30, 3, 210);
  const rust = make.fbm(6, 4, 211);
  return (out, i) => {
    const c = soft[i]!;
    const b = brushed[i]!;
    const scratch = smoothstep(0.985, 1, ridge(lines[i]!));
    const stain = smoothstep(0.62, 0.8, rust[i]!);
    grey(out, (0.78 + 0.18 * c + 0.12 * b + 0.3 * scratch) * (1 - 0.35 * stain), 0.2 * b + 0.15 * c - 0.2 * stain);
  };
};

/** Rings round the body, each row half a ring beside the one below. */
const MAIL_RINGS = 44;

const mail: Recipe = (make) => {
  const soft = make.fbm(6, 3, 216);
  const ring = (x: number, y: number): number => {
    const r = Math.hypot(x - Math.round(x), 1.25 * (y - Math.round(y)));
    return smoothstep(0.2, 0.08, Math.abs(r - 0.38));
  };
  return (out, i, _j, u, v) => {
    const [x, y] = [MAIL_RINGS * u, MAIL_RINGS * v];
    const h = Math.max(ring(x, y), ring(x + 0.5, y + 0.5));
    grey(out, 0.42 + 0.62 * h * (0.8 + 0.35 * soft[i]!), 0.5 * h);
  };
};

/** Grey detail for characters and weapons; the colours come from their vertices. */
export function bakeAtlas(size: number): BakedSurface {
  const half = size / 2;
  const map = new Uint8Array(size * size * 4);
  const heights = new Float32Array(size * size);
  // At texture coordinates (0, 0), (0.5, 0), (0, 0.5) and (0.5, 0.5). Fur and mail have the upper halves of
  // the plain and the metal one.
  const upper = [paintPixels(half, fur), null, null, paintPixels(half, mail)];
  for (const [q, recipe] of [plain, cloth, leather, metal].entries()) {
    const part = paintPixels(half, recipe);
    for (let j = 0; j < half; j++) {
      const at = (j + (q >> 1) * half) * size + (q & 1) * half;
      const from = (2 * j >= half && upper[q]) || part;
      map.set(from.map.subarray(j * half * 4, (j + 1) * half * 4), at * 4);
      heights.set(from.heights.subarray(j * half, (j + 1) * half), at);
    }
  }
  return { size, map, normalMap: normalFromHeight(heights, size, (2.5 * size) / 256) };
}
