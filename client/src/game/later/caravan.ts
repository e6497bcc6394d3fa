/*
 * Actions that a player starts here end in the one-line hint, while the tick and spawning hooks do
 * nothing, so calling them has no effect.
 */
import { feature } from "../../base/feature";
import type { Npc } from "../types";
import { notYet } from "./not-yet";

/** Until the caravans drive and the crypt's grate opens. */
export const caravanOps = feature({
  travelTick(_dt: number): void {},
  travelOpen(_post: string): void {
    notYet(this);
  },
  spawnTravelNPCs(_make: (...args: never[]) => Npc, _area: string): void {},
  ossarioUse(): boolean {
    notYet(this);
    return false;
  },
  ossApplySrv(): void {},
  boneKeyGet(_from?: string): boolean {
    return false;
  },
});
