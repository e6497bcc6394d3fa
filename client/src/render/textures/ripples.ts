/** The picture of the water's surface, which all waters lay over themselves several times, turned and moving. */
import { TAU } from "../../base/numbers";
import { type BakedSurface, bakePixels, type Recipe } from "./bake";
import { bentFbm } from "./noise";

/** Waves that fit the picture: how many crests lie along each axis, and how high they are. Most run the same way. */
const WAVES = [
  [3, 1, 1],
  [4, 0, 0.8],
  [5, 1, 0.7],
  [5, -2, 0.45],
  [7, 1, 0.5],
  [8, 3, 0.34],
  [9, -1, 0.36],
  [11, 4, 0.24],
  [12, -4, 0.2],
  [13, 1, 0.24],
] as const;

/** Wide troughs and narrow crests. Red is a calm noise for clouds and foam, green the height. */
const waves: Recipe = (make) => {
  const bend = make.fbm(3, 3, 172);
  return (out, i, _j, u, v) => {
    let h = 0;
    for (const [k, [across, along, high]] of WAVES.entries()) {
      const rise = 0.5 + 0.5 * Math.sin(TAU * (across * u + along * v) + 2.4 * k + (3 + 0.5 * across) * bend[i]!);
      h += high * rise * rise * rise;
    }
    out.r = 0.5 + 1.5 * (bentFbm(u, v, 4, 4, 171) - 0.5);
    out.g = 0.32 * h;
    out.b = 0;
    out.h = 0.3 * h;
  };
};

/** The waves' slopes in the first two channels, as in any relief; then their height, and the calm noise. */
export function bakeRipples(size: number): BakedSurface {
  const baked = bakePixels(size, waves, 6);
  const { map, normalMap } = baked;
  for (let p = 0; p < map.length; p += 4) {
    normalMap[p + 2] = map[p + 1]!;
    normalMap[p + 3] = map[p]!;
  }
  return baked;
}
