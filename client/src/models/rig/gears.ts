import { clamp } from "../../base/numbers";
import type { AnimState } from "../types";
import { GAIT_PACE, GAIT_SECONDS } from "./names";

/**
 * Between a walk and a run lies a trot, for which there is no clip. Whoever goes faster than he walks, and slower than he
 * runs, mixes both: his steps grow longer instead of quicker, and no foot slides.
 */

export type Gait = keyof typeof GAIT_SECONDS;

/** From the slowest on. A gear is a place in this list, and its fraction mixes two of them. */
export const GEARS = ["Stroll_Loop", "Walk_Loop", "Jog_Fwd_Loop", "Sprint_Loop"] as const satisfies Gait[];

/** By gear: the seconds of two steps as the clip has them, and the ground that they cover, in metres. */
const SECONDS = GEARS.map((gait) => GAIT_SECONDS[gait]);
const GROUND = GEARS.map((gait) => GAIT_PACE[gait] * GAIT_SECONDS[gait]);

/** Two steps of a gait take no less and no more than these seconds: beyond, it is mixed with its neighbour. */
const BEAT = [
  { quick: 0.7, slow: 1.4 },
  { quick: 0.6, slow: 1 },
  { quick: 0.4, slow: 0.6 },
  { quick: 0.36, slow: 0.71 },
] as const;

/** Gears that are shifted in a second. */
const SHIFT = 6;

/** The gait that belongs to a state. */
export const gaitFor = ({ speedK = 1 }: AnimState): Gait =>
  speedK > 1.35 ? "Sprint_Loop" : speedK > 0.75 ? "Jog_Fwd_Loop" : "Walk_Loop";

export const isGait = (clip: string): clip is Gait => (GEARS as readonly string[]).includes(clip);

/** How somebody goes over the ground. */
export interface Way {
  /** True speed in m/s, as a body of natural size would have it. */
  pace: number;
  back: boolean;
}

/** What legs remember from frame to frame. */
export interface Legs {
  /** Between which gaits they are; less than 0 while they do something else. */
  gear: number;
  /** The ground that two steps cover now, in metres. */
  ground: number;
}

/** Legs that do something else and must step all the same do it as in a walk. */
export const WALK: Readonly<Legs> = { gear: 1, ground: GROUND[1]! };

/** Shifts toward the gait that is asked for, or to where between it and the next one the pace lies. */
export function shiftGear(legs: Legs, gait: Gait, { pace }: Way, dt: number, heavy = 1): void {
  const own = GEARS.indexOf(gait);
  const last = GEARS.length - 1;
  const ground = GROUND[own]!;
  const { quick, slow } = BEAT[own]!;
  const more = clamp(ground, (pace * quick) / heavy, (pace * slow) / heavy) - ground;
  const next = clamp(own + Math.sign(more), 0, last);
  let gear = own + (next === own ? 0 : (next - own) * Math.min(1, more / (GROUND[next]! - ground)));
  if (legs.gear >= 0) {
    gear = clamp(gear, legs.gear - SHIFT * dt, legs.gear + SHIFT * dt);
    gear = clamp(gear, Math.max(0, own - 1), Math.min(last, own + 1));
  }
  const low = Math.floor(gear);
  legs.gear = gear;
  legs.ground = GROUND[low]! + (gear - low) * (GROUND[Math.min(low + 1, last)]! - GROUND[low]!);
}

/**
 * Lets a gait play as fast as the legs need it, so that feet keep to the ground. Heavy ones (less than 1) may step slower,
 * and never hurry; so may whoever strolls.
 */
export function keepPace(
  played: { speed: number },
  gait: Gait,
  { gear, ground }: Legs,
  { pace }: Way,
  heavy = 1,
): void {
  const slowest = gear < 1 ? 0.35 : 0.7 * heavy;
  played.speed = clamp((SECONDS[GEARS.indexOf(gait)]! * pace) / ground, slowest, 1.4 * heavy);
}

/** The same for the dead, who know one gait only. */
export function shamble(played: { speed: number }, { pace }: Way, haste: number): void {
  played.speed = clamp(pace / GAIT_PACE.Zombie_Walk_Fwd_Loop, 0.6, 1.75 * haste);
}
