import type { SoundName } from "../audio/types";
import type { CreatureDef, ItemDef, ItemPiece, MealEffect, StatKey } from "../data/types";
import type { Buff, CombatTarget, Creature, CreatureOptions, HitOptions, StatParts } from "./types";

/** What the sets of `combat/` put on the game. The sets are checked against it. */
export interface CombatOps {
  // Attributes and what follows from them
  stat(key: StatKey): number;
  statParts(key: StatKey): StatParts;
  gmBonus(key: StatKey): number;
  readonly maxHp: number;
  readonly maxMana: number;
  readonly maxStam: number;
  rideBonus(): CreatureDef["rideBonus"] | null;
  dexPenalty(): number;
  metalArmor(): boolean;
  metalSpellPen(): number;
  skill(id: string): number;
  weight(): number;
  maxWeight(): number;
  /** Weight above the limit; negative below it. */
  overweight(): number;
  armor(): number;
  hitChance(attack: number, defence: number): number;
  parryChance(): number;

  // Blows
  weaponDef(): ItemDef;
  weaponSkillKey(): string;
  swingDelay(): number;
  dmgMult(): number;
  dmgRange(): [number, number];
  swingSnd(): SoundName;
  /** The best carried ammunition of a kind, or null. */
  bestAmmo(base: string): string | null;
  attackTick(dt: number): void;
  resolvePlayerHit(target: CombatTarget): void;
  hurtCreature(target: CombatTarget, amount: number, options?: HitOptions): void;
  /** The player counts as fighting for some seconds. */
  markCombat(): void;
  inPvP(window?: number): boolean;
  nearestCreature(radius: number, filter?: (creature: Creature) => boolean): Creature | null;
  nearestEnemy(radius: number): Creature | null;
  enemiesNear(point: { x: number; z: number }, radius: number): Creature[];
  throwBomb(index: number): void;
  creatureStrike(creature: Creature, victim: CombatTarget): void;
  damagePlayer(amount: number, source?: CombatTarget | null): void;

  // Wear and repair
  wearEquip(slot: string, points?: number): void;
  wearArmorHit(): void;
  breakEquip(slot: string): void;
  repairItem(
    ref: { eq: string; inv?: undefined } | { inv: number; eq?: undefined },
    paid?: boolean,
    factor?: number,
    smith?: string,
  ): boolean;
  repairChance(stack: ItemPiece): number;

  // Bandages, buffs, meals, delayed actions
  useBandage(target?: CombatTarget | null): void;
  bandageTick(dt: number): void;
  addBuff(stat: Buff["stat"], amount: number, seconds: number, name: string): boolean;
  buffCheck(stat: Buff["stat"], amount: number, name: string): { win: StatKey[]; lose: [StatKey, number][] };
  buffMsg(name: string, lose: readonly (readonly [StatKey, number])[]): string;
  eatMeal(id: string): boolean;
  mealFx(key: "hp" | "mana" | "carga" | "vigor"): number;
  mealLabel(meal?: MealEffect | null): string;
  mealOk(food: ItemDef): boolean;
  /** Runs an action after so many seconds of play. */
  later(seconds: number, action: () => void): void;
  timersTick(dt: number): void;

  // Stealth and active skills
  setHidden(on: boolean, reason?: string): void;
  tryHide(): void;
  breakHide(): void;
  stealthStep(): void;
  useSkill(id: string): void;

  // Creatures
  /** Makes a creature. It is in no list yet. */
  newCreature(type: string, options?: CreatureOptions): Creature;
}
