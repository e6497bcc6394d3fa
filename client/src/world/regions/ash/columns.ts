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

/** The crust on the melt. */
const CRUST: Shade = [0.15, 0.125, 0.13];
/** Metres above the melt up to which it lights the columns round it. */
const SHINE = 0.55;

/** From dull red to nearly white, as it grows hotter. */
const glow = (heat: number): Shade => [3.7, lerp(0.5, 2.5, heat * heat), lerp(0.16, 1, heat ** 3)];

const key = (i: number, j: number): number => 100 * i + j;

/**
 * How far a corner lies from where it would be if all columns were alike: the same for all that meet there. Corners lie on
 * a grid of half a column across and a quarter of `r` along; places between two of its lines would be told apart by chance.
 */
const astray = (x: number, z: number, r: number, seed: number): number => {
  const [i, j] = [Math.round((4 * x) / (Math.sqrt(3) * r)), Math.round((4 * z) / r)];
  const t = Math.sin(12.9898 * i + 78.233 * j + seed) * 43758.5453;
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
      const low = heat ? 1 : 0.84 + 0.32 * a;
      const top = whole * (whole < 0.5 ? low : b < 0.16 ? 0.3 + 0.3 * a : 0.72 + 0.5 * a * a);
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
    // At its rim the melt has cooled.
    const molten = hot > 0.3 && top < 0.5 && beside.every(([ni, nj]) => stand.has(key(ni, nj)));
    const at = (k: number, y: number, share = 1): Spot => {
      const a = (TAU * (k - 0.5)) / 6;
      const [cx, cz] = [r * Math.cos(a), r * Math.sin(a)];
      const off = (n: number): number => astray(x + cx, z + cz, r, seed + n);
      const [dx, dz] = [share * (cx + 0.5 * r * off(0)), share * (cz + 0.5 * r * off(1))];
      const up = Math.max(0, y);
      // No column is quite straight, and they lean together.
      return [
        (x + dx) * (1 - 0.05 * up) + 0.08 * up * off(2),
        y + (up && !molten ? tilt[0] * dx + tilt[1] * dz : 0),
        z + dz + 0.08 * up * off(3),
      ];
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
        const warm = smoothstep(1.1, 0.3, away) * smoothstep(SHINE, 0.12, corner[1]);
        return mix(stone, glow(0.45 * warm), 0.75 * warm);
      };
      const from = Math.max(-ROOT, other - 0.3 * r);
      if (from < shoulder) {
        const middle = heat && toHeat > 0.02 && shoulder > SHINE + 0.1 && from < SHINE ? SHINE : 0;
        if (middle) {
          faces.face([at(k, from), at(k, middle), at(k + 1, middle), at(k + 1, from)], lit);
          faces.face([at(k, middle), at(k, shoulder), at(k + 1, shoulder), at(k + 1, middle)], lit);
        } else faces.face([at(k, from), at(k, shoulder), at(k + 1, shoulder), at(k + 1, from)], lit);
      }
      if (plain || molten) return;
      const worn = times(EDGE, tone * (0.9 + 0.2 * light));
      faces.face([at(k, shoulder), at(k, top, 0.84), at(k + 1, top, 0.84), at(k + 1, shoulder)], worn);
    });
    const rim = Array.from({ length: 6 }, (_, k) => at(5 - k, top, plain || molten ? 1 : 0.84));
    if (!molten) {
      faces.face(rim, times(TOP, tone));
      continue;
    }
    // A plate of crust drifts on it, and one sees the melt between two of them.
    const plate = rim.map((_, k) => at(5 - k, top + 0.03, 0.64 + 0.2 * ((0.618 * (k + 3 * i + 5 * j)) % 1)));
    for (let k = 0; k < 6; k++) {
      const next = (k + 1) % 6;
      faces.face([rim[k]!, rim[next]!, plate[next]!, plate[k]!], (_, n) => glow(n < 2 ? 0.3 + 0.6 * hot : 0.05));
    }
    faces.face(plate, times(CRUST, tone));
  }
  return faces.done();
}
