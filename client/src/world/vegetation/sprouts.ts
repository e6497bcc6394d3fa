/** Puts small plants together from a few triangles, lit from above like the ground on which they stand. */
import { BufferGeometry, Float32BufferAttribute } from "three";
import { latticeHash } from "../../render/textures/noise";

/** A brightness, or a colour of its own: red, green and blue. */
export type Paint = number | readonly [number, number, number];
export type Corner = readonly [x: number, y: number, z: number];

const channel = (paint: Paint, i: number): number => (typeof paint === "number" ? paint : paint[i]!);
const mixed = (a: Paint, b: Paint, t: number): Paint => {
  const at = (i: number): number => channel(a, i) + t * (channel(b, i) - channel(a, i));
  return [at(0), at(1), at(2)];
};

/** Two triangles of half a leaf: how far along its rib and out from it, in its own length. Widest below the middle. */
const HALF_LEAF = [
  [0, 0],
  [0.3, 0.34],
  [0.68, 0.25],
  [0, 0],
  [0.68, 0.25],
  [1, 0],
] as const;

/** Numbers from 0 to 1 that are the same at each start. */
export const chance = (k: number, of: number): number => latticeHash(k, of, 7);

/** A direction on the ground. The angles of neighbours lie far apart. */
export const spread = (k: number, turn = 0): [number, number] => [Math.cos(2.4 * k + turn), Math.sin(2.4 * k + turn)];

export class Sprouts {
  private readonly position: number[] = [];
  private readonly light: number[] = [];
  private readonly parts: number[] = [];
  private part: Corner = [0, 0, 0];
  private count = 0;

  /**
   * What follows is a plant of its own, rooted here: on each copy of the shape it has another size and another place.
   * A `rare` one is missing on half of them.
   */
  plant(x: number, z: number, rare = false): this {
    this.part = [x, z, (rare ? 1 : 0) + 0.13 + 0.8 * ((0.618 * ++this.count) % 1)];
    return this;
  }

  corner(x: number, y: number, z: number, paint: Paint): void {
    this.position.push(x, y, z);
    this.light.push(channel(paint, 0), channel(paint, 1), channel(paint, 2));
    this.parts.push(...this.part);
  }

  triangle(a: Corner, b: Corner, c: Corner, foot: Paint, tip = foot): void {
    this.corner(...a, foot);
    this.corner(...b, foot);
    this.corner(...c, tip);
  }

  /** A leaf with its point at `tip`, its widest place half-way and `side` wide to both sides. */
  leaf(foot: Corner, tip: Corner, side: readonly [number, number], dark: Paint, bright: Paint): void {
    const mid = [(foot[0] + tip[0]) / 2, foot[1] + 0.62 * (tip[1] - foot[1]), (foot[2] + tip[2]) / 2] as const;
    for (const turn of [1, -1]) {
      this.corner(...foot, dark);
      this.corner(mid[0] + turn * side[0], mid[1], mid[2] + turn * side[1], mixed(dark, bright, 0.5));
      this.corner(...tip, bright);
    }
  }

  /** A fallen leaf from its stalk along `long`, folded on its rib: one half faces the light, the other lies in shade. */
  fallen(x: number, z: number, long: readonly [number, number], curl: number, light: number): void {
    const [dx, dz] = long;
    for (const half of [1, -1]) {
      const shade = light * (half > 0 ? 1.12 : 0.68);
      for (const [along, out] of HALF_LEAF)
        this.corner(x + along * dx - half * out * dz, 0.045 + curl * along, z + along * dz + half * out * dx, shade);
    }
  }

  toGeometry(): BufferGeometry {
    const out = new BufferGeometry();
    out.setAttribute("position", new Float32BufferAttribute(this.position, 3));
    out.setAttribute("color", new Float32BufferAttribute(this.light, 3));
    out.setAttribute("part", new Float32BufferAttribute(this.parts, 3));
    const up = this.position.map((_, i) => (i % 3 === 1 ? 1 : 0));
    return out.setAttribute("normal", new Float32BufferAttribute(up, 3));
  }
}
