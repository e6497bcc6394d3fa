import { isRecord } from "../client/src/base/loose";
import type { ItemStack } from "../client/src/data/types";
import { countOf, goodsKey } from "../client/src/net/rules/goods";
import { applyResult, type Belongings } from "../client/src/net/rules/transfer";
import type { Hero, Result } from "./types";

/**
 * What a character owns: the last record that its client sent, with the results that no save has confirmed. The record
 * is its player's word. The server vouches for what players exchange, not for what they have.
 */

export const RECORD_MAX = 200_000;

/** What the character truly owns now. Nobody but this file changes it. */
export function truth(hero: Hero): Belongings & { [field: string]: unknown } {
  if (!hero.known) {
    hero.known = JSON.parse(hero.text) as NonNullable<Hero["known"]>;
    for (const result of hero.open) applyResult(hero.known, result.t, result);
  }
  return hero.known;
}

/** The bag as its client counts it: indexes of requests are about this one. */
export function clientBag(hero: Hero): ItemStack[] {
  const { inv } = hero.open.length ? (JSON.parse(hero.text) as Belongings) : truth(hero);
  return Array.isArray(inv) ? inv : [];
}

export const goldOf = (hero: Hero): number => {
  const { gold } = truth(hero);
  return typeof gold === "number" && gold > 0 ? gold : 0;
};

/** Whether all these goods are still in the bag. */
export function holds(hero: Hero, items: readonly ItemStack[], gold = 0): boolean {
  if (gold > goldOf(hero)) return false;
  const { inv } = truth(hero);
  const held = new Map<string, number>();
  for (const stack of Array.isArray(inv) ? inv : [])
    if (isRecord(stack)) held.set(goodsKey(stack), (held.get(goodsKey(stack)) ?? 0) + countOf(stack));
  for (const stack of items) {
    const key = goodsKey(stack);
    const left = (held.get(key) ?? 0) - countOf(stack);
    if (left < 0) return false;
    held.set(key, left);
  }
  return true;
}

/** Decides about a character's goods. Its client learns of it once the decision is safe. */
export function decide(hero: Hero, message: Omit<Result, "rev">): Result {
  const result: Result = { ...message, t: String(message.t), rev: ++hero.rev };
  hero.open.push(result);
  if (hero.known) applyResult(hero.known, result.t, result);
  return result;
}

const revOf = (record: { srvRev?: unknown }): number =>
  Number.isSafeInteger(record.srvRev) ? Math.min(Math.max(0, Number(record.srvRev)), 1e12) : 0;

/** Takes a client's record in; answers why not, when it cannot be. */
export function keepRecord(hero: Hero, text: string, record: { srvRev?: unknown }): string | null {
  const rev = revOf(record);
  if (rev < hero.saved) return "Este aparelho tem uma cópia antiga do personagem: entre na conta de novo.";
  hero.text = text;
  hero.saved = rev;
  hero.rev = Math.max(hero.rev, rev);
  hero.open = hero.open.filter((result) => result.rev > rev);
  hero.known = undefined;
  return null;
}
