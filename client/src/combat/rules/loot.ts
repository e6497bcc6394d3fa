import { type Rng, randInt } from "../../base/random";
import { ITEMS, powerPool, REAGENTS, rollGearMat, SPELLS } from "../../data/index";
import type { CreatureDef, ItemStack } from "../../data/types";

/** What lies on a dead creature. The order of the draws is part of the rule. */

export const LOOT_REAGENTS: readonly string[] = Object.keys(REAGENTS);

const pick = (rnd: Rng, list: readonly string[]): string => list[randInt(0, list.length - 1, rnd)] ?? "";

/** Every scroll of power there is, in the order of the catalogue. */
export const powerScrollIds = (): string[] => Object.keys(ITEMS).filter((id) => id.startsWith("poder_"));

const ordinaryWeapons = Object.keys(ITEMS).filter((id) => {
  const item = ITEMS[id];
  return item?.type === "weapon" && !item.rare && !item.tool && id !== "punhos";
});

export function rollLoot(
  def: Pick<CreatureDef, "loot" | "gold" | "level" | "boss" | "tierCap">,
  rnd: Rng = Math.random,
): { items: ItemStack[]; gold: number } {
  const items: ItemStack[] = [];
  for (const [token, chance, min = 1, max = 1] of def.loot ?? []) {
    if (rnd() > chance) continue;
    let qty = randInt(min, max, rnd);
    let id = token;
    if (token === "@reagent") id = pick(rnd, LOOT_REAGENTS);
    else if (token.startsWith("@")) {
      id = resolveToken(token, rnd);
      qty = 1;
    }
    const item = ITEMS[id];
    if (!item) continue;
    if (item.stack) items.push({ id, qty });
    else
      for (let i = 0; i < qty; i++) {
        const mat = rollGearMat(id, def.level, !!def.boss, rnd, def.tierCap);
        items.push(mat ? { id, qty: 1, mat } : { id, qty: 1 });
      }
  }
  const [least, most] = def.gold ?? [0, 0];
  return { items, gold: randInt(least, most, rnd) };
}

function resolveToken(token: string, rnd: Rng): string {
  if (token === "@weapon") return pick(rnd, ordinaryWeapons);
  if (token === "@power") return pick(rnd, powerPool("combate"));
  const spells = spellsOf(token);
  return spells.length ? `perg_${pick(rnd, spells)}` : "";
}

/** The spells of a range of circles: "@scroll2-5". */
export function spellsOf(token: string): string[] {
  const [, from, to] = /^@scroll(\d+)-(\d+)$/.exec(token) ?? [];
  return Object.keys(SPELLS).filter((id) => SPELLS[id]!.c >= Number(from) && SPELLS[id]!.c <= Number(to));
}
