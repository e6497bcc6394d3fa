import { combatFeature } from "../feature";
import { Creature } from "./creature";

export const creatureOps = combatFeature({
  newCreature(type, options) {
    return new Creature(this, type, options);
  },
});
