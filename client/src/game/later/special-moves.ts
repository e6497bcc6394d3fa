import { feature } from "../../base/feature";
import type { Blow, CombatTarget, SpecialState } from "../../combat/types";
import type { GroundPoint } from "../types";
import { notYet } from "./not-yet";

/** Until weapons have their special moves: no slot holds one. They belong to `combat/`, beside the `strike` they repeat. */
export const specialMoveOps = feature({
  specialFor(_slot: number): string | null {
    return null;
  },
  specialState(_slot: number): SpecialState | null {
    return null;
  },
  specialCD(_id: string): number {
    return 0;
  },
  armSpecial(_slot: number): void {
    notYet(this);
  },
  spCDTick(_dt: number): void {},
  chargeTick(_dt: number): void {},
  /** Shows a move, here and to others. */
  specialShow(_id: string, _to?: GroundPoint | null, _extra?: Record<string, unknown>): void {},
  /** Lets the armed move change a blow that has landed. */
  specialHit(_id: string, _target: CombatTarget, _blow: Blow): void {},
  riposte(_creature: unknown): void {},
});
