import { type CreatureOps, creatureOps } from "./creature/ops";
import { type AttackOps, attackOps } from "./player/attack";
import { type AttributeOps, attributeOps } from "./player/attributes";
import { type BandageOps, bandageOps } from "./player/bandage";
import { type BombOps, bombOps } from "./player/bomb";
import { type BuffOps, buffOps } from "./player/buffs";
import { type DurabilityOps, durabilityOps } from "./player/durability";
import { type StealthOps, stealthOps } from "./player/stealth";
import { type StrikeOps, strikeOps } from "./player/strikes";
import { type TargetOps, targetOps } from "./player/targets";
import { type WoundOps, woundOps } from "./player/wounds";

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
  stealthOps,
  creatureOps,
];

export interface CombatOps
  extends AttributeOps,
    TargetOps,
    AttackOps,
    StrikeOps,
    WoundOps,
    BombOps,
    DurabilityOps,
    BandageOps,
    BuffOps,
    StealthOps,
    CreatureOps {}
