import { ITEMS, MATS } from "../../data/index";
import type { Equipment, GearSlot, ItemPiece } from "../../data/types";

/** Small texts and keys that worn pieces are known by. */

/** The fighting style of a weapon: it chooses the hotbar. */
export function combatStyle(weapon?: ItemPiece | null): string {
  const item = weapon ? ITEMS[weapon.id] : undefined;
  return item?.magic ? "magia" : (item?.skill ?? "luta");
}

/** Tells a weapon from others of its kind in the bag; null for an empty hand. */
export const weaponKey = (weapon?: ItemPiece | null): string | null =>
  weapon ? `${weapon.id}|${weapon.mat ?? ""}|${weapon.exc ? 1 : 0}` : null;

const EQUIP_CODE_ORDER: readonly GearSlot[] = ["chest", "helm", "hands", "legs", "feet", "weapon", "shield", "back"];

/** Everything that shows on a body, as a short text for other players. */
export const encodeEquip = (equip: Equipment): string =>
  EQUIP_CODE_ORDER.map((slot) => {
    const piece = equip[slot];
    return piece ? piece.id + (piece.mat ? `:${piece.mat}` : "") : "";
  }).join("|");

/** What such a text names, without anything that does not exist. */
export function decodeEquip(text?: string | null): Equipment {
  const equip: Equipment = {};
  const parts = (text ?? "").split("|");
  EQUIP_CODE_ORDER.forEach((slot, i) => {
    const [id, mat] = (parts[i] ?? "").split(":");
    if (!id || !ITEMS[id]) return;
    equip[slot] = mat && MATS[mat] ? { id, mat } : { id };
  });
  return equip;
}
