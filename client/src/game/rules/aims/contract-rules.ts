import type { Rng } from "../../../base/random";
import { counted, o, plural, um } from "../../../data/grammar";
import { ITEMS, itemTier, QUEST_OFFERS, QUESTS, questTierOf } from "../../../data/index";
import { nameOfCreature, nameOfItem } from "../../../data/names";
import type { ItemStack, QuestDef } from "../../../data/types";
import type { SpawnZone } from "../../../world/rules/types";
import { takeFrom } from "../bag";
import type { CharacterState } from "../types";

/** What a contract asks, counts and takes. */

const COMBAT = ["espadas", "macas", "esgrima", "arquearia", "luta", "magia", "domar"];
const CRAFT = ["ferraria", "carpintaria", "arcoaria", "alfaiataria"];

const KINDS = ["kill", "deliver", "craft"] as const;

/** The tier of contracts that somebody gets to see. */
export function contractTier(
  kind: QuestDef["kind"],
  { skills, fame }: Pick<CharacterState, "skills" | "fame">,
  guided: boolean,
): number {
  if (guided && kind !== "craft") return 1;
  const best = Math.max(...(kind === "craft" ? CRAFT : COMBAT).map((id) => skills[id] ?? 0));
  return questTierOf(best, fame ?? 0, kind);
}

/** One of each kind, then whatever comes. */
export function drawOffers(eligible: readonly string[], rnd: Rng = Math.random): string[] {
  const offers = new Set<string>();
  const drawOne = (ids: readonly string[]): void => {
    const id = ids[Math.floor(rnd() * ids.length)];
    if (id !== undefined) offers.add(id);
  };
  for (const kind of KINDS) drawOne(eligible.filter((id) => QUESTS[id]?.kind === kind));
  const wanted = Math.min(QUEST_OFFERS, eligible.length);
  for (let tries = 50; tries > 0 && offers.size < wanted; tries--) drawOne(eligible);
  return [...offers];
}

/** Whether a hunt leads somewhere: its creatures live in an area that can be entered, or nobody knows where. */
export function canBeHunted({ targets }: QuestDef, zones: readonly SpawnZone[], isOpen: (zone: SpawnZone) => boolean) {
  const homes = zones.filter(({ type }) => targets?.includes(type));
  return !homes.length || homes.some(isOpen);
}

/** "6 Esqueletos ou Zumbis", "um Troll das Montanhas". Chiefs stand by their own names: "Grul, o Quebra-Ossos". */
export function preyText(n: number, types: readonly string[] = []): string {
  const names = types.map(nameOfCreature);
  if (n > 1) return `${n} ${names.map(plural).join(" ou ")}`;
  return names.map((name) => (name.includes(",") ? name : `${um(name)} ${name}`)).join(" ou ");
}

/** The least tier of a craft order's pieces. */
export const orderTier = ({ mt = 1 }: QuestDef): string => `T${mt}+`;

/** "10 Peixes", "3 Espadas Largas T1+ feitas por artesão". */
export function goodsText(n: number, quest: QuestDef): string {
  const name = nameOfItem(quest.item_id ?? "");
  const goods = counted(n, name);
  if (quest.kind !== "craft") return goods;
  const article = o(name);
  return `${goods} ${orderTier(quest)} feit${n === 1 ? article : `${article[0]}s`} por artesão`;
}

/** Goods of a vendor do not count: buying to deliver would pay. */
const gathered = (entry: ItemStack): boolean => !entry.loja;

export const deliverCount = (bag: readonly ItemStack[], id: string): number =>
  bag.reduce((n, entry) => n + (entry.id === id && gathered(entry) ? (entry.qty ?? 1) : 0), 0);

/** The pieces that a craft order takes: made by a player, of its tier or better. */
export const orderPieces = (bag: readonly ItemStack[], { item_id, mt = 1 }: QuestDef): ItemStack[] =>
  bag.filter((entry) => entry.id === item_id && !!entry.by && !entry.bl && itemTier(entry) >= mt);

/** How much of a contract is done; `kills` are its own. */
export function contractProgress(quest: QuestDef, bag: readonly ItemStack[], kills: number): number {
  const have = {
    kill: () => kills,
    deliver: () => deliverCount(bag, quest.item_id ?? ""),
    craft: () => orderPieces(bag, quest).length,
  };
  return Math.min(quest.n, have[quest.kind]());
}

/** Takes what a contract asks out of a bag: of pieces the plainest first. */
export function handIn(quest: QuestDef, bag: ItemStack[]): void {
  if (quest.kind === "deliver") takeFrom(bag, quest.item_id ?? "", quest.n, gathered);
  if (quest.kind !== "craft") return;
  const worth = (piece: ItemStack): number => 2 * itemTier(piece) + (piece.exc ? 1 : 0);
  const taken = orderPieces(bag, quest)
    .sort((a, b) => worth(a) - worth(b))
    .slice(0, quest.n);
  for (const piece of taken) bag.splice(bag.indexOf(piece), 1);
}

/** ", 2x Poção de Cura", or nothing. */
export function prizeText(item: QuestDef["item"], before: string, times = "x"): string {
  return item ? `${before}${item[1]}${times} ${ITEMS[item[0]]?.name ?? item[0]}` : "";
}
