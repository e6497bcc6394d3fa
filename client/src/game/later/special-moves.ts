import { feature, fresh } from "../../base/feature";
import type { Blow, CombatTarget, Creature, SpecialState } from "../../combat/types";
import type { GroundPoint } from "../types";
import { notYet } from "./not-yet";

/** Until weapons have their special moves: no slot holds one. They belong to `combat/`, beside the `strike` they repeat. */
export const specialMoveOps = feature({
  /** Seconds left of special moves' own cooldowns, and of the one they share. */
  spCD: fresh((): Record<string, number> => ({})),
  instGCD: 0,
  /** The special move that waits for the next hit. */
  armed: null as string | null,
  /** A charge at a creature. */
  charge: null as { t: Creature; from: GroundPoint; time: number } | null,
  /** Seconds left of a whirl, .45 at its start. */
  spinT: 0,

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
