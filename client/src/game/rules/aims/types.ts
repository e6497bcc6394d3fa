/** What the player's aims read of the running game. */
import type { GroundPoint } from "../../../base/points";
import type { GatheringSpot } from "../../../world/rules/types";
import type { CharacterState, QuestLog } from "../types";

export interface Surroundings {
  readonly pos: GroundPoint;
  readonly creatures: readonly {
    readonly type: string;
    readonly pos: GroundPoint;
    readonly alive: boolean;
    readonly isPet?: boolean;
    readonly decor?: boolean;
    readonly aggressive?: boolean;
  }[];
  readonly npcs: readonly { readonly vendor?: string | null; readonly pos: GroundPoint }[];
  readonly world: { readonly nodes: readonly GatheringSpot[] };
}

export interface Adventurer extends Surroundings {
  readonly state: CharacterState;
  readonly maxHp: number;
  readonly pets: readonly { readonly def: { readonly mount?: unknown } }[];
  quests(): QuestLog;
}
