import { lerp, TAU } from "../../base/numbers";
import type { Recipe } from "./bake";
import { FieldMaker } from "./fields";
import { latticeHash, tiledFbm } from "./noise";

/** One thing on the painted ground: what a shape writes for a point of it. */
export interface Dab {
  /** Distance to its outline, in its own half lengths: positive inside. */
  inside: number;
  r: number;
  g: number;
  b: number;
  /** From 0, the deepest joint, to 1. */
  h: number;
}

/** Paints a point of a thing: `x` along it and `y` across, from −1 to 1 each. `chance` gives numbers of its own, 0 to 1. */
export type Shape = (dab: Dab, x: number, y: number, chance: (k: number) => number) => void;

export interface Strewing {
  count: number;
  seed: number;
  /** Half lengths, in shares of the texture. */
  from: number;
  to: number;
  /** Half the width as a share of half the length. */
  slim?: number;
  shape: Shape;
  /** How much darker the ground is right beside it. */
  foot?: number;
  /** Grows only where slow noise of so many cells is above this. */
  where?: readonly [cells: number, above: number];
  /** All lie along this direction, more or less; radians, and how much less. */
  along?: readonly [angle: number, spread: number];
}

/** Width of the dark edge round things, in pixels of a texture of 512. */
const FOOT = 2.2;

/**
 * A ground painted by hand: a wash of colour first, and then one thing after the other on it, each with an outline.
 * Whatever is cut by an edge of the texture goes on at the opposite one.
 */
export class GroundSheet {
  readonly size: number;
  /** Red, green, blue and height of each pixel. */
  private readonly pixels: Float32Array;

  constructor(size: number, wash: Recipe) {
    this.size = size;
    this.pixels = new Float32Array(4 * size * size);
    const fields = new FieldMaker(size);
    const paint = wash(fields);
    const texel = { r: 0, g: 0, b: 0, h: 0 };
    for (let j = 0, p = 0; j < size; j++) {
      fields.moveTo(j);
      for (let i = 0; i < size; i++, p += 4) {
        paint(texel, i, j, i / size, j / size);
        this.pixels[p] = texel.r;
        this.pixels[p + 1] = texel.g;
        this.pixels[p + 2] = texel.b;
        this.pixels[p + 3] = texel.h;
      }
    }
  }

  strew({ count, seed, from, to, slim = 1, shape, foot = 0, where, along }: Strewing): this {
    let id = 0;
    const chance = (k: number): number => latticeHash(id, k, seed);
    for (; id < count; id++) {
      const u = chance(90);
      const v = chance(91);
      if (where && tiledFbm(u, v, where[0], 2, seed) < where[1]) continue;
      const angle = along ? along[0] + along[1] * (chance(92) - 0.5) : TAU * chance(92);
      this.lay(u, v, angle, lerp(from, to, chance(93) ** 2), slim, foot, shape, chance);
    }
    return this;
  }

  /** Hands out the picture as a recipe's painter. */
  painter(): ReturnType<Recipe> {
    const { size, pixels } = this;
    return (out, i, j) => {
      const p = 4 * (j * size + i);
      out.r = pixels[p]!;
      out.g = pixels[p + 1]!;
      out.b = pixels[p + 2]!;
      out.h = pixels[p + 3]!;
    };
  }

  private lay(
    u: number,
    v: number,
    angle: number,
    half: number,
    slim: number,
    foot: number,
    shape: Shape,
    chance: (k: number) => number,
  ): void {
    const { size, pixels } = this;
    const length = half * size;
    const edge = (FOOT * size) / 512;
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    const wide = length * (Math.abs(cos) + slim * Math.abs(sin)) + edge + 1;
    const high = length * (Math.abs(sin) + slim * Math.abs(cos)) + edge + 1;
    const cx = u * size;
    const cy = v * size;
    const dab: Dab = { inside: 0, r: 0, g: 0, b: 0, h: 0 };
    for (let j = Math.ceil(cy - high); j <= cy + high; j++) {
      const row = ((j % size) + size) % size;
      for (let i = Math.ceil(cx - wide); i <= cx + wide; i++) {
        const x = ((i - cx) * cos + (j - cy) * sin) / length;
        const y = ((j - cy) * cos - (i - cx) * sin) / (length * slim);
        shape(dab, x, y, chance);
        const inside = dab.inside * length;
        if (inside <= -edge) continue;
        const p = 4 * (row * size + (((i % size) + size) % size));
        if (foot > 0 && inside < 0.5) {
          const dark = 1 - foot * Math.min(1, 1 + inside / edge);
          for (let k = 0; k < 3; k++) pixels[p + k]! *= dark;
          pixels[p + 3]! *= dark;
        }
        const cover = Math.min(1, inside + 0.5);
        if (cover <= 0) continue;
        pixels[p] = lerp(pixels[p]!, dab.r, cover);
        pixels[p + 1] = lerp(pixels[p + 1]!, dab.g, cover);
        pixels[p + 2] = lerp(pixels[p + 2]!, dab.b, cover);
        pixels[p + 3] = lerp(pixels[p + 3]!, dab.h, cover);
      }
    }
  }
}
