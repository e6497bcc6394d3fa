import { feature } from "../../base/feature";
import { bardaOk, bardaStats, carryMax, ITEMS, pieceArmor } from "../../data/index";
import type { CreatureDef, StatKey } from "../../data/types";
import type { Game } from "../../game/types";
import {
  ARMOR_SLOTS,
  carriedWeight,
  dexPenaltyOf,
  gmBonusOf,
  hitChance,
  parryChanceOf,
  sumStat,
} from "../rules/formulas";
import type { StatParts } from "../types";

/** What the player is worth now. Nothing is stored: gear, meals, curses and the saddle count at once. */

const noParts = (): StatParts => ({
  base: 0,
  itemsRaw: 0,
  items: 0,
  gm: 0,
  perm: 0,
  buff: 0,
  debuff: 0,
  pen: 0,
  total: 0,
});
const _parts = noParts();

function partsOf(game: Game, key: StatKey, out: StatParts): StatParts {
  const { stats, equip } = game.state;
  const pen = key === "dex" ? game.dexPenalty() : 0;
  return sumStat(out, key, stats[key] || 0, equip, game.gmBonus(key), game.status.buffs, pen);
}

const METAL_CHEST = 0.07;
const PLATE_CHEST = 0.15;
const METAL_HELM = 0.03;

export const attributeOps = feature({
  stat(key: StatKey): number {
    return partsOf(this, key, _parts).total;
  },

  statParts(key: StatKey): StatParts {
    return partsOf(this, key, noParts());
  },

  gmBonus(key: StatKey): number {
    return gmBonusOf(this.state.skills, key);
  },

  get maxHp(): number {
    return Math.round(50 + this.stat("str"));
  },

  get maxMana(): number {
    return Math.round(20 + this.stat("int") + (this.rideBonus()?.mana ?? 0));
  },

  get maxStam(): number {
    return Math.round(50 + this.stat("dex"));
  },

  rideBonus(): CreatureDef["rideBonus"] | null {
    const { mount } = this;
    return mount && mount.alive !== false ? (mount.def.rideBonus ?? null) : null;
  },

  dexPenalty(): number {
    return dexPenaltyOf(this.state.equip);
  },

  /** Any metal but the shield: it hinders meditation. */
  metalArmor(): boolean {
    const { equip } = this.state;
    for (const slot of ARMOR_SLOTS) if (slot !== "shield" && ITEMS[equip[slot]?.id ?? ""]?.metal) return true;
    return false;
  },

  /** Chance that metal spoils a spell of the higher circles. */
  metalSpellPen(): number {
    const { chest, helm } = this.state.equip;
    const body = chest?.id === "peitoral" ? PLATE_CHEST : ITEMS[chest?.id ?? ""]?.metal ? METAL_CHEST : 0;
    return body + (ITEMS[helm?.id ?? ""]?.metal ? METAL_HELM : 0);
  },

  skill(id: string): number {
    return this.state.skills[id] ?? 0;
  },

  weight(): number {
    return carriedWeight(this.state.inv, this.state.equip);
  },

  maxWeight(): number {
    return carryMax(this.stat("str")) + (this.packNow || 0) + this.mealFx("carga");
  },

  /** Weight above the limit; negative below it. */
  overweight(): number {
    return this.weight() - this.maxWeight();
  },

  armor(): number {
    const { equip } = this.state;
    let sum = 0;
    for (const slot of ARMOR_SLOTS) {
      const piece = equip[slot];
      if (piece) sum += pieceArmor(piece);
    }
    if ((this.status.protect ?? 0) > 0) sum += 6;
    const barding = this.mount?.barda;
    if (barding && bardaOk(barding)) sum += bardaStats(barding).rider;
    return Math.round(sum);
  },

  hitChance(attack: number, defence: number): number {
    return hitChance(attack, defence);
  },

  parryChance(): number {
    return parryChanceOf(this.skill("defesa"), this.skill("luta"), this.weaponDef(), this.state.equip.shield);
  },
});
