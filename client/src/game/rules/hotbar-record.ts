import { isRecord, type Loose } from "../../base/loose";
import { ITEMS, SKILLS, SPELLS, STYLE_NAMES } from "../../data/index";
import type { Equipment } from "../../data/types";
import { combatStyle } from "./gear";
import type { Hotbar, HotbarEntry } from "./types";

/** The hotbars of a record, by combat style. An old record's single one becomes that of the weapon in hand. */
export function cleanHotbars(raw: unknown, single: unknown, weapon: Equipment["weapon"]): Record<string, Hotbar> {
  const stored: Loose = isRecord(raw) ? raw : {};
  const bars: Record<string, Hotbar> = {};
  for (const style of Object.keys(STYLE_NAMES)) {
    const bar = stored[style];
    if (Array.isArray(bar)) bars[style] = cleanHotbar(bar);
  }
  if (Array.isArray(single)) bars[combatStyle(weapon)] ??= cleanHotbar(single);
  return bars;
}

const cleanHotbar = (list: readonly unknown[]): Hotbar => list.slice(0, 12).map(cleanSlot);

function cleanSlot(raw: unknown): HotbarEntry | null {
  if (!isRecord(raw)) return null;
  if (raw.t === "special") return raw.i === 0 || raw.i === 1 || raw.i === 2 ? { t: "special", i: raw.i } : null;
  if (raw.t === "pets") return { t: "pets" };
  const id = typeof raw.id === "string" ? raw.id : "";
  if (raw.t === "spell") return SPELLS[id] ? { t: "spell", id } : null;
  if (raw.t === "item") return ITEMS[id] ? { t: "item", id } : null;
  if (raw.t === "skill") return SKILLS[id] ? { t: "skill", id } : null;
  return null;
}
