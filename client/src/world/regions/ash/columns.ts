/** Basalt as it cooled: six-sided columns, close together, each broken off at its own height. In the clefts it still glows. */
import type { BufferGeometry } from "three";
import { lerp, smoothstep, TAU } from "../../../base/numbers";
import { makeRng } from "../../../base/random";
import { FlatFaces, type Shade, type Spot } from "../flat-faces";

export interface Columns {
  seed: number;
  /** From the middle of a column to a corner. */
  r: number;
  /** Rows and files of columns. */
  wide: number;
  deep: number;
  /** How high one reaches whose middle lies there; 0 where there is none. */
  high(x: number, z: number): number;
  /** Where it is hot: the middle of a cleft, and how far its light reaches. */
  heat?: readonly [x: number, z: number, reach: number];
  /** Seen from far away: without worn edges. */
  plain?: boolean;
}

/** How deep they reach into the ground: on a slope they stand as high as on the level. */
const ROOT = 1.2;

const SIDE: Shade = [0.29, 0.28, 0.31];
const EDGE: Shade = [0.41, 0.395, 0.42];
const TOP: Shade = [0.315, 0.305, 0.33];

const mix = (a: Shade, b: Shade, t: number): Shade => [lerp(a[0], b[0], t), lerp(a[1], b[1], t), lerp(a[2], b[2], t)];
const times = (a: Shade, by: number): Shade => [a[0] * by, a[1] * by, a[2] * by];

/** From dull red to nearly white, as it grows hotter. */
const glow = (heat: number): Shade => [3.7, lerp(0.5, 2.5, heat * heat), lerp(0.16, 1, heat ** 3)];

const key = (i: number, j: number): number => 100 * i + j;

/** How far a corner lies from where it would be if all columns were alike: the same for all that meet there. */
const astray = (x: number, z: number, seed: number): number => {
  const t = Math.sin(12.9898 * Math.round(50 * x) + 78.233 * Math.round(50 * z) + seed) * 43758.5453;
  return t - Math.floor(t) - 0.5;
};

export function columns({ seed, r, wide, deep, high, heat, plain }: Columns): BufferGeometry {
  const rng = makeRng(seed);
  const across = Math.sqrt(3) * r;
  const stand = new Map<number, { x: number; z: number; top: number; tone: number; tilt: readonly [number, number] }>();
  for (let j = 0; j < deep; j++)
    for (let i = 0; i < wide; i++) {
      const x = across * (i + 0.5 * (j % 2) - 0.5 * (wide - 0.5));
      const z = 1.5 * r * (j - 0.5 * (deep - 1));
      const [a, b, c, d] = [rng(), rng(), rng(), rng()];
      // Some broke off low, and few stand high above the others.
      const whole = high(x, z);
      const top = whole * (whole < 0.5 ? 0.84 + 0.32 * a : b < 0.16 ? 0.3 + 0.3 * a : 0.72 + 0.5 * a * a);
      if (top > 0.02)
        stand.set(key(i, j), { x, z, top, tone: 0.8 + 0.38 * b, tilt: [0.3 * (c - 0.5), 0.3 * (d - 0.5)] });
    }
  const faces = new FlatFaces();
  for (const [id, { x, z, top, tone, tilt }] of stand) {
    const [i, j] = [Math.floor(id / 100), id % 100];
    const odd = j % 2;
    /** Its neighbours, in the order of its sides. */
    const beside = [
      [i + 1, j],
      [i + odd, j + 1],
      [i - 1 + odd, j + 1],
      [i - 1, j],
      [i - 1 + odd, j - 1],
      [i + odd, j - 1],
    ] as const;
    const hot = heat ? Math.max(0, 1 - Math.hypot(x - heat[0], z - heat[1]) / heat[2]) : 0;
    const molten = hot > 0.4 && top < 0.5;
    const at = (k: number, y: number, share = 1): Spot => {
      const a = (TAU * (k - 0.5)) / 6;
      const [cx, cz] = [r * Math.cos(a), r * Math.sin(a)];
      const [dx, dz] = [
        share * (cx + 0.5 * r * astray(x + cx, z + cz, seed)),
        share * (cz + 0.5 * r * astray(x + cx, z + cz, seed + 1)),
      ];
      return [x + dx, y + (y > 0 ? tilt[0] * dx + tilt[1] * dz : 0), z + dz];
    };
    const shoulder = plain ? top : top - 0.16 * r;
    beside.forEach(([ni, nj], k) => {
      const other = stand.get(key(ni, nj))?.top ?? 0;
      const a = (TAU * k) / 6;
      // What looks into the cleft shines back, most of all low down.
      const toHeat = heat ? Math.cos(a) * (heat[0] - x) + Math.sin(a) * (heat[1] - z) : 0;
      const light = 0.84 + 0.3 * ((0.618 * (k + 7 * i + 3 * j)) % 1);
      const lit = (corner: Spot): Shade => {
        const stone = times(SIDE, tone * light);
        if (!heat || toHeat < 0.02) return stone;
        const away = Math.hypot(corner[0] - heat[0], corner[2] - heat[1]) / heat[2];
        const warm = smoothstep(1.05, 0.2, away) * smoothstep(0.75 * heat[2] + 0.5, 0.1, corner[1]);
        return warm > 0.02 ? mix(stone, glow(1.15 * warm), smoothstep(0.1, 0.75, warm)) : stone;
      };
      const from = Math.max(-ROOT, other - 0.3 * r);
      if (from < shoulder) {
        const middle = heat && toHeat > 0.02 && shoulder > 1 && from < 0.5 ? 0.7 : 0;
        if (middle) {
          faces.face([at(k, from), at(k, middle), at(k + 1, middle), at(k + 1, from)], lit);
          faces.face([at(k, middle), at(k, shoulder), at(k + 1, shoulder), at(k + 1, middle)], lit);
        } else faces.face([at(k, from), at(k, shoulder), at(k + 1, shoulder), at(k + 1, from)], lit);
      }
      if (plain) return;
      const worn = molten ? glow(0.1) : times(EDGE, tone * (0.9 + 0.2 * light));
      faces.face([at(k, shoulder), at(k, top, 0.84), at(k + 1, top, 0.84), at(k + 1, shoulder)], worn);
    });
    const rim = Array.from({ length: 6 }, (_, k) => at(5 - k, top, plain ? 1 : 0.84));
    if (molten)
      for (let k = 0; k < 6; k++)
        faces.face([[x, top - 0.08, z], rim[k]!, rim[(k + 1) % 6]!], (_, n) => glow(n ? 0.25 * hot : 0.5 + 0.5 * hot));
    else faces.face(rim, times(TOP, tone));
  }
  return faces.done();
}
