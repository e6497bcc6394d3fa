/*
 * Translates a hero's record into model options for its armour, and puts weapon and shield into
 * the hands of a model passed in. Both functions look pieces up in ITEMS, so an empty slot or an
 * id without an entry ends as no look or no held model. Tints come from `matTint` on the piece
 * itself.
 */
import { ITEMS } from "../../data";
import type { Equipment, GearSlot, ItemPiece } from "../../data/types";
import { matTint } from "../../game/rules/appearance";
import { setHeld } from "../../models/models";
import type { ArmorLook, Model, ModelOpts } from "../../models/types";
import type { Appearance, HeroLook } from "../types";

/** How a record's equipment shows on a body that is only looked at. */

const lookOf = (piece: ItemPiece | null | undefined): ArmorLook | null => ITEMS[piece?.id ?? ""]?.look ?? null;

export function rigOptionsFromEquip(state: Appearance, look: HeroLook): ModelOpts {
  const { equip } = state;
  const options: ModelOpts = { ...look(state.color, state.skin, state.name, state.look) };
  options.helm = lookOf(equip.helm) ?? false;
  options.chest = lookOf(equip.chest) ?? false;
  for (const slot of ["hands", "legs", "feet"] as const) options[slot] = lookOf(equip[slot]);
  for (const slot of ["helm", "chest", "hands", "legs", "feet"] as const satisfies readonly GearSlot[]) {
    const tint = matTint(equip[slot]);
    // Without a tint the key is left alone, so a colour supplied by `look` survives; the Mat key
    // is written either way.
    if (tint !== null) options[`${slot}Color`] = tint;
    options[`${slot}Mat`] = equip[slot]?.mat ?? null;
  }
  if (options.chest === "metal" || options.chest === "chain") options.pauldron = "metal";
  return options;
}

export function dressHeld(model: Model, { weapon, shield }: Equipment): void {
  const kind = (piece?: ItemPiece | null): string | null => ITEMS[piece?.id ?? ""]?.model ?? null;
  setHeld(model, kind(weapon), kind(shield), matTint(weapon), matTint(shield));
}
