/** Where plants gather: drifts along the wind, none as large as the next, and quiet ground between them. */
import { hash2d, valueNoise } from "../../base/noise";

/** Metres from one patch to the next, on average. From anywhere, the next one is less than six metres away. */
const APART = 8;
const SEED = 4177;

/** What a place has to do with the patch whose middle is nearest, measured in that patch's own size. */
export interface Community {
  /** 1 in the middle of a patch, 0 at its rim, down to −1 on quiet ground. */
  heart: number;
  /** 0 to 1: tells one patch from another, whatever grows in it. */
  kind: number;
}

/** Middle, size and kind of the nine patches that may reach a square of the grid. */
const _near = new Float64Array(9 * 4);
let _i = Number.NaN;
let _j = Number.NaN;

function patchesRound(i: number, j: number): void {
  if (i === _i && j === _j) return;
  [_i, _j] = [i, j];
  for (let n = 0; n < 9; n++) {
    const a = i - 1 + (n % 3);
    const b = j - 1 + Math.floor(n / 3);
    _near[4 * n] = (a + 0.18 + 0.64 * hash2d(a + SEED, b)) * APART;
    _near[4 * n + 1] = (b + 0.18 + 0.64 * hash2d(a, b + SEED)) * APART;
    _near[4 * n + 2] = 1.4 + 1.5 * hash2d(a - SEED, b);
    _near[4 * n + 3] = hash2d(a, b - SEED);
  }
}

/** Writes what grows together at a point. */
export function communityAt(x: number, z: number, out: Community): void {
  patchesRound(Math.floor(x / APART), Math.floor(z / APART));
  // No patch is a circle.
  const ragged = 0.75 + 0.5 * valueNoise(0.8 * x, 0.8 * z + 53);
  out.heart = -1;
  for (let n = 0; n < 36; n += 4) {
    const [dx, dz] = [x - _near[n]!, z - _near[n + 1]!];
    const away = Math.hypot(0.72 * (0.93 * dx + 0.36 * dz), 1.3 * (0.93 * dz - 0.36 * dx)) * ragged;
    const heart = 1 - away / _near[n + 2]!;
    if (heart <= out.heart) continue;
    out.heart = heart;
    out.kind = _near[n + 3]!;
  }
}
