import { creatureOps } from "./creature/ops";
import { attackOps } from "./player/attack";
import { attributeOps } from "./player/attributes";
import { bandageOps } from "./player/bandage";
import { bombOps } from "./player/bomb";
import { buffOps } from "./player/buffs";
import { durabilityOps } from "./player/durability";
import { stealthOps } from "./player/stealth";
import { strikeOps } from "./player/strikes";
import { targetOps } from "./player/targets";
import { timerOps } from "./player/timers";
import { woundOps } from "./player/wounds";

/** All fighting, for the game to be built with. */
export const combatSets: readonly object[] = [
  attributeOps,
  targetOps,
  attackOps,
  strikeOps,
  woundOps,
  bombOps,
  durabilityOps,
  bandageOps,
  buffOps,
  timerOps,
  stealthOps,
  creatureOps,
];
