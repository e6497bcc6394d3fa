import type { Object3D } from "three";
import type { PlayerTarget, WorldEvents } from "../combat/types";
import type { DebugApi } from "../debug/types";
import type { HumanoidModel } from "../models/types";
import type { Bodies, GameOptions } from "./types";

/**
 * What the running game is given, and what its constructor makes; all other fields stand with their features. All are
 * plain. Scripts and checks write them from outside: nobody hides one behind a getter, and nobody keeps a reference to
 * a record that may be swapped. Seconds on the game clock unless said otherwise.
 */
export interface GameFields extends Required<GameOptions> {
  bodies: Bodies;
  model: HumanoidModel;
  /** The player as others aim at him. */
  me: PlayerTarget;
  /** Under the target. */
  ring: Object3D;
  events: WorldEvents;
  /** Chance that a spawning creature is the marked variant. */
  markChance: number;
  debugMode: boolean;
  dbg: DebugApi | null;
}
