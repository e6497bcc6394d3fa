import type { Creature } from "../types";

/** Seconds of a plain blow. */
const SWING_SECONDS = 0.6;
/** How much of a swing has passed when it strikes. */
export const STRIKES_AT = 0.55;

/** Lets a swing go on. One that was announced strikes when its ring is full. */
export function goOnSwinging({ anim, slamming, windUp }: Creature, dt: number): void {
  anim.attack += slamming ? (STRIKES_AT * dt) / windUp : dt / SWING_SECONDS;
  anim.windUp = slamming ? Math.max(0, windUp * (1 - anim.attack / STRIKES_AT)) : 0;
}
