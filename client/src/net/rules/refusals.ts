import { ITEMS } from "../../data/index";
import type { ItemPiece } from "../../data/types";

/**
 * Why goods, names and sums are refused. The client asks before it sends anything, the server before it believes
 * anything: both by these functions, and the player reads the same sentence.
 */

const isAnimal = (stack: ItemPiece): boolean => stack.id === "animal" || stack.pet !== undefined;

/** Why a thing cannot be left for sale; null when it can. */
export function checkConsign(stack?: ItemPiece | null): string | null {
  if (!stack || !ITEMS[stack.id]) return "Item inválido.";
  if (stack.bl) return "Itens abençoados não vão à consignação.";
  if (stack.loja) return "Item comprado na loja para contrato não vai à consignação.";
  return isAnimal(stack) ? "Animais não vão à consignação." : null;
}

/** Why a thing cannot go by mail; null when it can. */
export function mailRefusal(stack?: ItemPiece | null): string | null {
  if (!stack || !ITEMS[stack.id]) return "Item inválido.";
  return isAnimal(stack) ? "Animais não vão pelo correio." : null;
}

/** The same for the chest of a company. */
export const chestRefusal = (stack?: ItemPiece | null): string | null =>
  mailRefusal(stack)?.replace("pelo correio", "para o cofre") ?? null;

export const MAIL = {
  /** Gold for each letter, and percent of the gold that it carries. */
  stamp: 10,
  fee: 5,
  /** Entries of the bag, and gold, in one letter. */
  items: 6,
  goldMax: 1_000_000,
};

export const mailPostage = (gold: number): number => MAIL.stamp + Math.ceil((Math.max(0, gold) * MAIL.fee) / 100);

/** Players in a group. */
export const PARTY_MOST = 5;

export const COMPANY = {
  create: 1000,
  max: 30,
  /** Entries and gold that the common chest holds, and lines that its register keeps. */
  chest: 60,
  goldMax: 10_000_000,
  log: 40,
  /** Milliseconds that an invitation stands. */
  inviteTtl: 60_000,
};

export const companyName = (name: unknown): string =>
  String(name ?? "")
    .replace(/\s+/g, " ")
    .trim();
export const validCompanyName = (name: string): boolean => /^\p{L}[\p{L}' ]{2,23}$/u.test(name);
export const companyTag = (tag: unknown): string =>
  String(tag ?? "")
    .trim()
    .toUpperCase();
export const validCompanyTag = (tag: string): boolean => /^[A-Z]{2,4}$/.test(tag);

/** Why a company cannot be founded; null when it can. */
export function foundingRefusal(name: string, tag: string, gold: number): string | null {
  if (!validCompanyName(name)) return "Nome inválido: de 3 a 24 letras (espaços e apóstrofo valem).";
  if (!validCompanyTag(tag)) return "Sigla inválida: de 2 a 4 letras, sem acento.";
  return gold < COMPANY.create ? `Fundar uma companhia custa ${COMPANY.create} de ouro (na mochila).` : null;
}
