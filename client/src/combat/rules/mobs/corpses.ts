import { groundDist } from "../../../base/distance";
import { finite } from "../../../base/numbers";
import { SKIN } from "../../../data/index";
import type { ItemStack } from "../../../data/types";
import type { Killer, MobCorpse, MobPlayer, Refusal } from "./types";
import type { MobWorld } from "./world";

/** Metres within which one takes and skins. */
export const LOOT_RANGE = 4.5;

const TOO_FAR = "Longe demais do corpo.";

export const canLoot = (world: MobWorld, corpse: MobCorpse, player: Killer): boolean =>
  world.now() > corpse.rightsUntil ||
  corpse.killer === player.id ||
  (corpse.party != null && corpse.party === player.party);

const near = (corpse: MobCorpse, player: MobPlayer): boolean => groundDist(corpse, player) <= LOOT_RANGE;

/** Whether nothing is left to skin. */
export const isSkinned = (corpse: MobCorpse): boolean => corpse.skinned || !SKIN[corpse.type];

export function skin(world: MobWorld, id: number, player: MobPlayer): Refusal | { ok: true; items: ItemStack[] } {
  const corpse = world.corpses.get(id);
  if (!corpse || corpse.type === "chest") return { err: "Nada para esfolar." };
  if (!near(corpse, player)) return { err: TOO_FAR };
  if (!canLoot(world, corpse, player)) return { err: "Esse corpo ainda pertence a quem matou." };
  if (isSkinned(corpse)) return { err: "Esse corpo não tem mais o que esfolar." };
  corpse.skinned = true;
  const items = Object.entries(SKIN[corpse.type] ?? {}).map(([item, qty]) => ({ id: item, qty }));
  corpse.items.push(...items.map((stack) => ({ ...stack })));
  return { ok: true, items };
}

export function loot(
  world: MobWorld,
  id: number,
  player: MobPlayer,
  what: unknown = "all",
): Refusal | { items: ItemStack[]; gold: number; gone?: true } {
  const corpse = world.corpses.get(id);
  if (!corpse) return { err: "Corpo não encontrado." };
  if (!near(corpse, player)) return { err: TOO_FAR };
  if (!canLoot(world, corpse, player)) return { err: "Esse saque ainda pertence a quem matou." };
  let items: ItemStack[] = [];
  let gold = 0;
  if (what === "all" || what === "gold") {
    gold = corpse.gold;
    corpse.gold = 0;
    if (what === "all") items = corpse.items.splice(0);
  } else {
    const index = Math.trunc(finite(what, -1));
    if (!corpse.items[index]) return { err: "Item não está mais no corpo." };
    items = corpse.items.splice(index, 1);
  }
  if (corpse.items.length || corpse.gold > 0 || !isSkinned(corpse)) return { items, gold };
  dropCorpse(world, corpse);
  return { items, gold, gone: true };
}

export function dropCorpse(world: MobWorld, corpse: MobCorpse): void {
  world.corpses.delete(corpse.id);
  const mob = corpse.mob === null ? undefined : world.mobs.get(corpse.mob);
  if (mob?.corpse === corpse.id) mob.corpse = null;
}
