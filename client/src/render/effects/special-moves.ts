import { fxOperations } from "./operations";
import { SPECIAL_MOVES, unknownMove } from "./special-move-table";
import { Strike } from "./strike";
import type { Point, SpecialFxOptions } from "./types";

export type SpecialMoveOps = typeof specialMoveOps;

export const specialMoveOps = fxOperations({
  /** What a weapon's special move shows, round the attacker at `position` who looks along `yaw`. */
  specialFx(id: string, position: Point, yaw: number, options: SpecialFxOptions = {}): void {
    const play = SPECIAL_MOVES[id] ?? unknownMove;
    play(this, new Strike(this, position, yaw, options));
  },
});
