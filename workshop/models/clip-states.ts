/*
 * Maps clip names to what the hands hold and to the animation state that brings the clip about. A
 * name without an entry, or an entry without `state`, leaves the choice of state to the reader of
 * the table.
 */
import type { AnimState } from "../../client/src/models/types";

interface Shown {
  held?: readonly [weapon: string | null, offhand?: string | null];
  state?: Partial<AnimState>;
}

/**
 * Both fields are needed together: `gather` says that somebody works, `work` says at what.
 */
const work = (kind: string): Shown => ({ state: { gather: true, work: kind } });
const SWORD: Shown = { held: ["sword"] };

/** What is in the hands, and states that do more than play a clip. */
export const SHOWN: Readonly<Record<string, Shown | undefined>> = {
  ...{ Sword_Idle: SWORD, Sword_Regular_A: SWORD, Sword_Regular_B: SWORD, Sword_Regular_C: SWORD, Sword_Attack: SWORD },
  ...{ Sword_Block: SWORD, Jog_Fwd_Loop: SWORD, Death01: SWORD },
  ...{ Idle_Shield_Loop: { held: ["sword", "woodshield"] }, Shield_OneShot: { held: ["sword", "woodshield"] } },
  ...{ Mining_Loop: work("mine"), Dig_Loop: work("dig"), TreeChopping_Loop: work("chop"), Skinning_Loop: work("skin") },
  ...{ Smith_Hammer_Loop: work("smith"), Cook_Stir_Loop: work("cook"), Fishing_Cast: work("fish") },
  Fishing_Idle_Loop: work("fish"),
  Gather_Herb_Loop: work("herb"),
  Ride_Idle: { held: ["sword"], state: { mounted: true } },
  Ride_Walk: { state: { mounted: true, moving: true } },
  Ride_Gallop: { state: { mounted: true, moving: true, gallop: true } },
};
