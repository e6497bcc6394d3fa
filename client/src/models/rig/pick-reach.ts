import { clamp, lerp } from "../../base/numbers";

/** Where the pick comes down before a person's feet, in metres, as low, as usual and as high as it can. */
const LOW = { up: 0.19, far: 0.9 } as const;
const LEVEL = { up: 0.45, far: 0.92 } as const;
const HIGH = { up: 0.93, far: 1.04 } as const;

/** How much higher, up to 1, or lower, down to −1, than usual a blow goes that shall hit at this height. */
export const aimAt = (up: number): number =>
  up < LEVEL.up
    ? -clamp((LEVEL.up - up) / (LEVEL.up - LOW.up), 0, 1)
    : clamp((up - LEVEL.up) / (HIGH.up - LEVEL.up), 0, 1);

/** How far ahead it comes down there. */
export function pickReach(up: number): number {
  const aim = aimAt(up);
  return lerp(LEVEL.far, aim < 0 ? LOW.far : HIGH.far, Math.abs(aim));
}
