/** What wheels have made of the steppe's roads: two ruts, thin grass between them, and stones that they threw aside. */
import type { BufferGeometry } from "three";
import { TAU } from "../../../base/numbers";
import { makeRng } from "../../../base/random";
import { painted } from "../../../render/geometry/surface";
import { VARGA, VARGA_ROADS } from "../../terrain/regions/varga";
import type { Placed, Upright } from "../near-things";
import { loose } from "../set-shapes";

/** Metres of a piece. The next begins where it ends, with the same line and the same grain. */
const LONG = 7;

/** Across the road: metres from its middle, colours as factors on the earth's, and how much it hides. */
const ACROSS = [
  [-0.98, 1.1, 0.95, 0.8, 0],
  [-0.88, 0.8, 0.66, 0.54, 0.7],
  [-0.74, 0.72, 0.58, 0.47, 0.75],
  [-0.66, 1.5, 1.3, 1.05, 0.5],
  [-0.5, 1.2, 1.2, 0.9, 0],
  [-0.16, 1.15, 1.5, 0.85, 0.65],
  [0.16, 1.15, 1.5, 0.85, 0.6],
  [0.5, 1.2, 1.2, 0.9, 0],
  [0.66, 0.72, 0.58, 0.47, 0.7],
  [0.8, 0.8, 0.66, 0.54, 0.75],
  [0.88, 1.5, 1.3, 1.05, 0.5],
  [1.02, 1.1, 0.95, 0.8, 0],
] as const;
const STEPS = 9;

/** `ends` is the side on which nothing follows, −1 or 1: there it fades. */
function strip(seed: number, ends = 0): BufferGeometry {
  const rng = makeRng(seed);
  const position: number[] = [];
  const normal: number[] = [];
  const uv: number[] = [];
  const color: number[] = [];
  const index: number[] = [];
  const row = ACROSS.length;
  for (let i = 0; i <= STEPS; i++) {
    const x = LONG * (i / STEPS - 0.5);
    const aside = 0.09 * Math.sin((TAU * x) / LONG);
    const chance = 0.6 + 0.4 * rng();
    const faded = (i === 0 && ends < 0) || (i === STEPS && ends > 0);
    const worn = faded ? 0 : i % STEPS ? chance : 0.8;
    ACROSS.forEach(([z, r, g, b, hides], k) => {
      const ragged = hides ? 0 : 0.14 * (rng() - 0.5);
      position.push(x, 0.04, z + aside + ragged);
      normal.push(0, 1, 0);
      uv.push((3 * x) / LONG, (3 * z) / LONG);
      color.push(r, g, b, hides * worn);
      if (!i || !k) return;
      const [a, c] = [(i - 1) * row + k - 1, i * row + k - 1];
      index.push(a, a + 1, c, a + 1, c + 1, c);
    });
  }
  return painted(position, normal, uv, color, index);
}

/** World metres. One steps over all of it. */
export function ruts(): Placed[] {
  const rng = makeRng(31397);
  const piece = (seed: number, ends = 0): Upright => ({ pieces: [[strip(seed, ends), "earth"]], reach: 0 });
  const worn = [3, 8, 14].map((seed) => piece(seed));
  const [first, last] = [piece(5, -1), piece(6, 1)];
  const stones = [41, 42, 43, 44].map((seed, k) => loose("granite", seed, 0.24 + 0.07 * k, 0.2 + 0.05 * k));
  const placed: Placed[] = [];
  VARGA_ROADS.forEach(([x0, z0, x1, z1], road) => {
    // The second is the city's paved street.
    if (road === 1) return;
    const whole = Math.hypot(x1 - x0, z1 - z0);
    const [c, s] = [(x1 - x0) / whole, (z1 - z0) / whole];
    // Where the road loses itself in the grass, wheels do as well.
    const far = road < 4 ? whole : whole - 5;
    const at = (along: number, aside: number) => ({
      x: VARGA.cx + x0 + along * c - aside * s,
      z: z0 + along * s + aside * c,
    });
    // Whole pieces from end to end, so that one road's ruts begin where the other's end.
    const long = far / Math.round(far / LONG);
    for (let along = long / 2; along < far; along += long) {
      const form = along < long ? first : along > far - long ? last : worn[placed.length % worn.length]!;
      placed.push({ ...at(along, 0), r: Math.atan2(-s, c), s: long / LONG, form });
      const side = rng() < 0.5 ? -1 : 1;
      for (let k = Math.floor(4 * rng()); k > 0; k--) {
        const spot = at(along + 0.75 * k, side * (2.3 + 0.5 * rng()));
        placed.push({ ...spot, r: 6 * rng(), s: 0.8 + 0.5 * rng(), form: stones[k % stones.length]! });
      }
    }
  });
  return placed;
}
