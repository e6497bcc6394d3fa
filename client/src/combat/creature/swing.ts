import type { Creature } from "../types";

/** Seconds of a plain blow. */
const SWING_SECONDS = 0.6;
/** How much of a swing has passed when it strikes. */
export const STRIKES_AT = 0.55;

/** How far a swing goes on within `dt` seconds. One that was announced strikes when its ring is full. */
export const swingStep = ({ slamming, windUp }: Creature, dt: number): number =>
  slamming ? (STRIKES_AT * dt) / windUp : dt / SWING_SECONDS;
