import { feature } from "../../base/feature";
import { MONSTERS } from "../../data/index";
import type { Model } from "../../models/types";
import type { CreatureOptions } from "../types";
import { Creature, dressed, release } from "./creature";

export const creatureOps = feature({
  /** Makes a creature. It is in no list yet. */
  newCreature(type: string, options?: CreatureOptions): Creature {
    return new Creature(this, type, options);
  },

  /** The body alone, for whoever shows an animal that is no creature of this game. Null when there is no such type. */
  creatureBody(type: string): Model | null {
    const def = MONSTERS[type];
    return def ? dressed(this, type, def) : null;
  },

  freeCreatureBody(model: Model): void {
    model.root.removeFromParent();
    release(model);
  },
});
