import { escapeHtml } from "../../../base/text";
import { duraCur, duraMax, hasDura, ITEMS, itemName, itemTier } from "../../../data";
import type { ItemStack } from "../../../data/types";
import type { Hud } from "../../hud/hud";
import { type ControlData, data } from "../../markup";
import { cardReader } from "../bag/inventory";
import { itemFacts } from "../bag/item-card";

/**
 * Choosing goods from a bag that moves meanwhile: potions are drunk, loot comes in. A choice remembers the stack itself;
 * its place is looked up when something is drawn or sent.
 */

/** Stack to quantity. */
export type Choice = Map<ItemStack, number>;

/** What of a choice still lies in the bag, as many of it as there are. Scripts may have put anything in its place. */
export function stillThere(choice: unknown, bag: readonly ItemStack[]): Choice {
  const kept: Choice = new Map();
  if (choice instanceof Map)
    for (const [stack, qty] of choice as Choice)
      if (bag.includes(stack)) kept.set(stack, Math.min(Math.max(1, Math.trunc(qty) || 1), stack.qty || 1));
  return kept;
}

/** As a server is asked: by place in the bag. */
export const chosenPlaces = (choice: Choice, bag: readonly ItemStack[]): { i: number; qty: number }[] =>
  [...choice].map(([stack, qty]) => ({ i: bag.indexOf(stack), qty })).filter(({ i }) => i >= 0);

/** How many of a stack; all without a question when there is one. Null when the player thinks better of it. */
export function askQuantity({ qty = 1 }: ItemStack): number | null {
  if (qty <= 1) return 1;
  const answer = prompt(`Quantas? (1–${qty})`, String(qty));
  return answer === null ? null : Math.min(qty, Math.max(1, Math.floor(Number(answer)) || 1));
}

/** Takes a tapped stack into a choice or out of it; false when nothing changed. */
export function toggleStack(choice: Choice, stack: ItemStack | undefined, most: number, ask = askQuantity): boolean {
  if (!stack) return false;
  if (choice.delete(stack)) return true;
  if (choice.size >= most) return false;
  const qty = ask(stack);
  if (qty !== null) choice.set(stack, qty);
  return qty !== null;
}

export const nameOf = (stack: ItemStack): string => escapeHtml(ITEMS[stack.id] ? itemName(stack) : stack.id);
const times = ({ qty = 1 }: ItemStack): string => (qty > 1 ? ` ×${qty}` : "");

interface CellOptions {
  control: keyof ControlData & ("ti" | "csel" | "mi" | "cotake" | "codep" | "gi");
  /** Why an entry cannot be chosen. */
  refusal?: (stack: ItemStack) => string | null;
  chosen?: (stack: ItemStack) => boolean;
  /** Quantity of the choice, when it is not all. */
  part?: (stack: ItemStack) => number | undefined;
  /** Follows the name in the tooltip. */
  hint?: string;
  empty: string;
}

/** A bag as a grid of cells, each to be tapped. */
export function bagCells(
  hud: Hud,
  list: readonly ItemStack[],
  { control, refusal, chosen, part, hint = "", empty }: CellOptions,
): string {
  if (!list.length) return `<p class="muted">${escapeHtml(empty)}</p>`;
  const cells = list.map((stack, i) => {
    const why = refusal?.(stack);
    const on = chosen?.(stack) ?? false;
    const held = stack.qty ?? 1;
    const count = (on && part?.(stack)) || held;
    const number = held > 1 ? `<b class="qty">${count === held ? held : `${count}/${held}`}</b>` : "";
    const classes = `islot t${itemTier(stack)}${stack.exc ? " exc" : ""}${why ? " cblock" : ""}${on ? " sel" : ""}`;
    const title = why ? escapeHtml(why) : `${nameOf(stack)}${escapeHtml(hint)}`;
    return (
      `<button type="button" class="${classes}"${why ? ` aria-disabled="true"` : data(control, i)} title="${title}">` +
      `${hud.icon(stack)}${hud.tierTag(stack)}${number}</button>`
    );
  });
  return `<div class="grid">${cells.join("")}</div>`;
}

const plain = (markup: string): string => markup.replace(/<[^>]*>/g, "");

/** One line for goods that change hands: what they are worth can be seen before one agrees. */
export function goodsLine(hud: Hud, stack: ItemStack, changed = false): string {
  const { game } = hud;
  const worn =
    hasDura(stack) && duraCur(stack) < duraMax(stack)
      ? ` <small class="no">${Math.round(duraCur(stack))}/${Math.round(duraMax(stack))}</small>`
      : "";
  const facts = game ? itemFacts(stack, cardReader(game)).map(plain).join(" · ") : "";
  return (
    `<div class="vrow goods${stack.exc ? " excl" : ""}${changed ? " changed" : ""}" title="${facts}">` +
    `${hud.iconT(stack)}<span>${nameOf(stack)}${times(stack)}${worn}</span></div>`
  );
}

/** A field for gold from the bag. */
export const goldField = (id: string, value: number, most: number): string =>
  `<label class="tfield"><span>Ouro</span><input type="number" id="${id}" inputmode="numeric" min="0" max="${most}" value="${value}"></label>`;

/** A whole sum of at most so much; 0 for anything else. */
export const goldFrom = (value: string | undefined, most: number): number =>
  Math.min(most, Math.max(0, Math.floor(Number(value)) || 0));

/** Ends the sentence that says why a feature of the server cannot be used. */
export function whyOffline(hud: Hud, missing: string): string {
  const net = hud.game?.net;
  if (net?.connected && net.account) return missing;
  return net?.connected
    ? "Entre numa conta no servidor (Configurações → Conta no servidor)."
    : "Conecte-se a um servidor e entre numa conta (Configurações → Multijogador).";
}
