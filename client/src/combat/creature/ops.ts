import { feature } from "../../base/feature";
import type { CreatureOptions } from "../types";
import { Creature } from "./creature";

export const creatureOps = feature({
  /** Makes a creature. It is in no list yet. */
  newCreature(type: string, options?: CreatureOptions): Creature {
    return new Creature(this, type, options);
  },
});
