import { clamp } from "../../base/numbers";
import { GAIT_PACE, GAIT_SECONDS } from "./names";

/**
 * Between a walk and a run lies a trot, for which there is no clip. Whoever goes faster than he walks, and slower than he
 * runs, mixes both: his steps grow longer instead of quicker, and no foot slides.
 */

export type Gait = keyof typeof GAIT_SECONDS;

/** From the slowest on. A gear is a place in this list, and its fraction mixes two of them. */
export const GEARS = ["Stroll_Loop", "Walk_Loop", "Jog_Fwd_Loop", "Sprint_Loop"] as const satisfies Gait[];

/** The ground that two steps cover, in metres. */
const GROUND = GEARS.map((gait) => GAIT_PACE[gait] * GAIT_SECONDS[gait]);

/** Two steps of a gait take no less and no more than these seconds: beyond, it is mixed with its neighbour. */
const BEAT: { readonly [G in Gait]: readonly [quick: number, slow: number] } = {
  Stroll_Loop: [0.7, 1.4],
  Walk_Loop: [0.6, 1],
  Jog_Fwd_Loop: [0.4, 0.6],
  Sprint_Loop: [0.36, 0.71],
};

/** Gears that are shifted in a second. */
const SHIFT = 6;

/** The gait that belongs to a state's `speedK`. */
export const gaitFor = (speedK = 1): Gait =>
  speedK > 1.35 ? "Sprint_Loop" : speedK > 0.75 ? "Jog_Fwd_Loop" : "Walk_Loop";

export const isGait = (clip: string): clip is Gait => (GEARS as readonly string[]).includes(clip);

/** The gear for a pace in m/s: that of the gait which is asked for, or on the way to the next one. */
export function gearFor(gait: Gait, pace: number, heavy = 1): number {
  const own = GEARS.indexOf(gait);
  const [quick, slow] = BEAT[gait];
  const ground = GROUND[own]!;
  const more = clamp(ground, (pace * quick) / heavy, (pace * slow) / heavy) - ground;
  const next = GROUND[own + Math.sign(more)];
  return next === undefined || !more ? own : own + Math.sign(more) * Math.min(1, more / (next - ground));
}

/** Shifts from the last frame's gear, if there was one, toward the wanted one. */
export function shiftGear(last: number | null, gait: Gait, pace: number, dt: number, heavy = 1): number {
  const wanted = gearFor(gait, pace, heavy);
  if (last === null) return wanted;
  const own = GEARS.indexOf(gait);
  const shifted = clamp(wanted, last - SHIFT * dt, last + SHIFT * dt);
  return clamp(shifted, Math.max(0, own - 1), Math.min(GEARS.length - 1, own + 1));
}

/** The ground that two steps cover in a gear. */
export function groundOf(gear: number): number {
  const low = Math.floor(gear);
  return GROUND[low]! + (gear - low) * ((GROUND[low + 1] ?? 0) - GROUND[low]!);
}

/**
 * How fast a gait plays in a gear, so that feet keep to the ground. Heavy ones (less than 1) may step slower, and never
 * hurry; so may whoever strolls.
 */
export const gaitSpeed = (gait: Gait, gear: number, pace: number, heavy = 1): number =>
  clamp((GAIT_SECONDS[gait] * pace) / groundOf(gear), gear < 1 ? 0.35 : 0.7 * heavy, 1.4 * heavy);

/** The same for the dead, who know one gait only. */
export const shambleSpeed = (pace: number, haste: number): number =>
  clamp(pace / GAIT_PACE.Zombie_Walk_Fwd_Loop, 0.6, 1.75 * haste);
