import { combatFeature } from "../feature";
import { LiveCreature } from "./creature";

export const creatureOps = combatFeature({
  newCreature(type, options) {
    return new LiveCreature(this, type, options);
  },
});
