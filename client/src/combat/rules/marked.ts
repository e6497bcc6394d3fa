import type { Rng } from "../../base/random";
import { table } from "../../base/table";
import { creatureTier, MONSTERS } from "../../data/index";
import type { CreatureDef, LootEntry, Range } from "../../data/types";

/** Now and then a common creature is a marked one: stronger, richer, glowing, and never anybody's pet. */

export const MARKED = { chance: 0.03, hp: 2, dmg: 1.3, gold: 3, glow: 0xc8862a } as const;

/** Chance of the essence in a marked creature's loot. */
export const AMAGO_CHANCE = 0.08;

export const isMarkable = (def?: CreatureDef | null): boolean =>
  !!def && !def.boss && !def.summoned && !def.passive && !def.mount && !def.pack;

/** Draws nothing when the answer is no in any case. */
export const rollMarked = (def: CreatureDef, chance: number = MARKED.chance, rnd: Rng = Math.random): boolean =>
  chance > 0 && isMarkable(def) && rnd() < chance;

/** The essence that a marked creature may leave, or null. */
export function amagoFor(def: CreatureDef): string | null {
  const tier = creatureTier(def);
  return tier >= 5 ? "amago_valorita" : tier >= 3 ? "amago_verita" : null;
}

const scaled = (range: Range, k: number, digits = 0): Range => {
  const unit = 10 ** digits;
  return [Math.round(range[0] * k * unit) / unit, Math.round(range[1] * k * unit) / unit];
};

const cache = table<CreatureDef>([]);

/** The marked form of a creature type: the same record at every call, or the plain one when it cannot be marked. */
export function markedDef(type: string): CreatureDef {
  const base = MONSTERS[type] as CreatureDef;
  if (!isMarkable(base)) return base;
  const amago = amagoFor(base);
  const essence: LootEntry[] = amago ? [[amago, AMAGO_CHANCE]] : [];
  cache[type] ??= {
    ...base,
    hp: Math.round(base.hp * MARKED.hp),
    dmg: scaled(base.dmg, MARKED.dmg, 1),
    gold: scaled(base.gold, MARKED.gold),
    ...(base.breath && { breath: { ...base.breath, dmg: scaled(base.breath.dmg, MARKED.dmg) } }),
    loot: [...base.loot, ...essence],
    tame: null,
    marked: true,
    markGlow: base.glow ?? MARKED.glow,
  };
  return cache[type];
}
