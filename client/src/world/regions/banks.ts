/** Earth and sand that the wind has heaped against palisades: without it they seem to hang over the ground. */
import { TAU } from "../../base/numbers";
import { skirt } from "../../render/geometry/hewn";
import type { Circle } from "../types";
import type { Placed, Upright } from "./near-things";

/** Round a ring of so many segments, but not in its openings: angles, 0 being east and π/2 south. World metres. */
export function banksRound({ x, z, r }: Circle, segments: number, tone: string, open: readonly number[]): Placed[] {
  const half = (Math.PI * r) / segments;
  const forms = [1, 2, 3].map(
    (seed): Upright => ({
      pieces: [[skirt({ x: half, z: 0.25, wide: 0.8, high: 0.3, seed, shade: 0.4 }), tone]],
      reach: 0,
    }),
  );
  return Array.from({ length: segments }, (_, k) => (k / segments) * TAU)
    .filter((a) => open.every((way) => Math.cos(a - way) < 0 || Math.abs(Math.sin(a - way)) > 0.13))
    .map((a, k) => ({
      ...{ x: x + r * Math.cos(a), z: z + r * Math.sin(a) },
      ...{ r: Math.PI / 2 - a, s: 1, form: forms[k % forms.length]! },
    }));
}
