/** Fires that somebody still feeds, for the scenes of all lands. They look south, where the camera is. */
import type { BufferGeometry } from "three";
import { clamp, lerp, smoothstep, TAU } from "../../base/numbers";
import { makeRng } from "../../base/random";
import { painted } from "../../render/geometry/surface";
import { embers } from "./ash/charred";
import type { Pieces, Tone } from "./near-things";
import { firelight, joined } from "./on-the-ground";
import { bough, chunk, put, together } from "./set-shapes";

type Point = readonly [x: number, y: number, z: number];

/** The tone of what brings all its colours itself. */
export const OWN: Tone = { side: [1, 1, 1], top: [1, 1, 1] };

/** From the tips inward: dark red, orange, yellow, and nearly white. */
const HEAT = [
  [0.5, 0.04, 0.01],
  [1.3, 0.17, 0.02],
  [2.3, 0.6, 0.05],
  [3, 1.35, 0.16],
  [3.3, 2, 0.45],
] as const;

const heated = (heat: number, k: 0 | 1 | 2): number => {
  const t = clamp(heat, 0, 1) * (HEAT.length - 1);
  const i = Math.min(HEAT.length - 2, Math.floor(t));
  return lerp(HEAT[i]![k], HEAT[i + 1]![k], t - i);
};

const [ROWS, COLUMNS] = [8, 4];

/** A tongue that curls as it rises: its foot, half its width, its height, and which way it winds. */
type Tongue = readonly [x: number, z: number, r: number, high: number, winds: number];

/** Flames are thin at their rim, and one sees through it. What lies behind stands first in the list. */
function burning(tongues: readonly Tongue[], top: number): BufferGeometry {
  const [position, normal, color, index]: [number[], number[], number[], number[]] = [[], [], [], []];
  for (const [x, z, r, high, winds] of tongues) {
    const first = position.length / 3;
    for (let i = 0; i <= ROWS; i++) {
      const t = i / ROWS;
      // Round below, drawn in, and long at its tip.
      const wide = r * (0.55 + 1.5 * t) * (1 - t) ** 1.1 * 1.45 + 0.004;
      const middle = x + winds * r * (0.9 * Math.sin(4.6 * t + 0.4) * t + 0.8 * t * t) - 0.5 * x * t;
      for (let k = 0; k <= COLUMNS; k++) {
        const u = (2 * k) / COLUMNS - 1;
        const y = high * t + 0.12 * r * (1 - u * u);
        position.push(middle + wide * u, y, z + 0.5 * wide * (1 - u * u));
        normal.push(0.4 * u, 0.55, 0.75);
        const foot = lerp(0.3, 1, smoothstep(0, 0.26, t));
        const heat = foot * (1 - 0.7 * u * u) * (1.1 - 0.45 * t - 0.75 * (y / top) ** 1.2);
        // Feet of things are darkened; a fire's is not.
        const lit = 1 / lerp(0.62, 1, smoothstep(-0.1, 1.1, y));
        for (const c of [0, 1, 2] as const) color.push(lit * heated(heat, c));
        // Their feet melt into the coals.
        color.push(Math.abs(u) === 1 || i === 0 || t === 1 ? 0 : i === 1 ? 0.7 : 1);
        if (!i || !k) continue;
        const b = first + i * (COLUMNS + 1) + k;
        const a = b - COLUMNS - 1;
        index.push(a - 1, a, b - 1, a, b, b - 1);
      }
    }
  }
  return alight(position, normal, color, index);
}

/** Read from so far away, the stone's picture is its mean colour. */
const alight = (position: number[], normal: number[], color: number[], index: number[]): BufferGeometry =>
  painted(
    position,
    normal,
    position.flatMap((x, i) => (i % 3 === 2 ? [] : [900 * x])),
    color,
    index,
  );

/** A spark, which rises slanting. */
const spark = (x: number, y: number, size: number): BufferGeometry =>
  alight(
    [x - size, y, 0, x, y - size, 0, x + 1.3 * size, y + 1.6 * size, 0],
    [0, 0.55, 0.75, 0, 0.55, 0.75, 0, 0.55, 0.75],
    [4, 2, 0.3, 1, 4, 1.4, 0.2, 1, 3.4, 0.7, 0.1, 1],
    [0, 1, 2],
  );

/** Several tongues of that height about a point, and sparks over them. */
export function flames(high: number, [x, y, z]: Point = [0, 0, 0], seed = 1): BufferGeometry {
  const rng = makeRng(seed);
  const r = 0.17 * high;
  const tongues: Tongue[] = [
    [-0.9 * r, -0.8 * r, 0.72 * r, 0.84 * high, -1.2],
    [1.1 * r, -0.7 * r, 0.7 * r, 0.7 * high, 1.3],
    [0.1 * r, -0.2 * r, 0.95 * r, high, 0.9],
    [-1.9 * r, 0.1 * r, 0.52 * r, 0.5 * high, -1.3],
    [1.95 * r, 0.2 * r, 0.5 * r, 0.42 * high, 1.2],
    [-0.75 * r, 0.7 * r, 0.62 * r, 0.5 * high, 1],
    [0.75 * r, 0.8 * r, 0.55 * r, 0.36 * high, -1],
  ];
  const sparks = Array.from({ length: 6 }, (_, k) =>
    spark(r * (5 * rng() - 1.6), high * (0.6 + 0.16 * k), 0.015 + 0.012 * rng()),
  );
  return joined([burning(tongues, high), ...sparks]).translate(x, y, z);
}

/** A camp's fire in its ring of stones, with the names of the land's tones for stone, burnt wood and light on the ground. */
export function campfire(stone: string, coal: string, glow: string): Pieces {
  const ring = Array.from({ length: 9 }, (_, k) => {
    const a = (TAU * k) / 9;
    return put(chunk(80 + k, 0.15, 0.24, 0.13), 0.54 * Math.cos(a), 0.12, 0.54 * Math.sin(a), [0, k, 0]);
  });
  const logs = [0.3, 1.6, 2.7, 4, 5.2].map((a) => {
    const [c, s] = [Math.cos(a), Math.sin(a)];
    return bough(
      [
        [0.46 * c, 0.16, 0.46 * s],
        [-0.06 * c, 0.5, -0.06 * s - 0.05],
      ],
      0.07,
      0.045,
      5,
    );
  });
  return [
    [together(...ring), stone],
    [together(...logs), coal],
    [embers(7, 0.4, 0.14).translate(0, 0.1, 0), "fire"],
    [flames(1.45, [0, 0.16, 0.08]), "fire"],
    [firelight(3.2), glow],
  ];
}
