import { above0, isRecord } from "../base/loose";
import { MATS } from "./items/tiers";
import { cleanFilhote, cleanPetStack } from "./pets";
import type { ItemPiece } from "./types";

/** Reading an item that comes from a save or a message: its known fields, each with its kind and its bounds. */

const NAME_MAX = 16;
const ID_MAX = 40;
const FAR = 1e5;

const yes = (v: unknown): true | undefined => (v ? true : undefined);
const amount = (v: unknown): number | undefined => (v === 0 || (above0(v) && v <= 1e6) ? v : undefined);
const place = (v: unknown): number | undefined => (typeof v === "number" && Math.abs(v) <= FAR ? v : undefined);

const MARKS: { readonly [mark in keyof Omit<Required<ItemPiece>, "id" | "pet">]: (v: unknown) => unknown } = {
  qty: (v) => (Number.isSafeInteger(v) && Number(v) > 0 ? v : undefined),
  mat: (v) => (typeof v === "string" && MATS[v] ? v : undefined),
  exc: yes,
  by: (v) => (typeof v === "string" && v ? v.slice(0, NAME_MAX) : undefined),
  bl: yes,
  loja: (v) => (v ? 1 : undefined),
  dur: amount,
  durMax: amount,
  decoded: yes,
  x: place,
  z: place,
  burn: amount,
};

/** A sound copy, or null when it is no item at all. Whether its id is known is for the caller. */
export function readPiece(raw: unknown): ItemPiece | null {
  if (!isRecord(raw) || typeof raw.id !== "string" || !raw.id || raw.id.length > ID_MAX) return null;
  if (raw.id === "animal") return cleanPetStack(raw);
  if (raw.id === "filhote") return cleanFilhote(raw);
  const piece: { [mark: string]: unknown } = { id: raw.id };
  for (const mark in raw) {
    const value = Object.hasOwn(MARKS, mark) ? MARKS[mark as keyof typeof MARKS](raw[mark]) : undefined;
    if (value !== undefined) piece[mark] = value;
  }
  return piece as unknown as ItemPiece;
}
