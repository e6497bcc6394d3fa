/** Items that look like another one in a colour of their own: tiers of a tool, kinds of wood, hide and fish. */

import type { Table } from "../../base/table";
import { table } from "../../base/table";
import { ITEMS, itemTier, MATS, TIERS } from "../../data";

export interface IconVariant {
  base: string;
  /** Null leaves the model as it is. */
  color: number | null;
  /** Share of the way to the colour. */
  k: number;
}

const TOOL_TIER = /^(picareta|machado|vara|tesoura|martelo_ferreiro|grimorio|serrote)_\d$/;
const OF_MATERIAL = /^(tora|tabua|couro)_/;
const SHARES: Table<number> = table({ tora: 0.6, tabua: 0.75, couro: 0.75 });

const FISH_COLORS: Table<number> = table({
  truta: 0xc0a8b8,
  robalo_salmoura: 0x7a8a90,
  esturjao: 0x5a6470,
  peixe_abissal: 0x3a3a9a,
});
const SMALL_FISH: ReadonlySet<string> = new Set(["truta", "robalo_salmoura"]);

export function iconVariant(id: string): IconVariant | null {
  const item = ITEMS[id];
  if (!item) return null;
  const tool = TOOL_TIER.exec(id)?.[1];
  if (tool)
    return { base: tool, color: tool === "grimorio" ? (TIERS[itemTier({ id })]?.color ?? null) : null, k: 0.45 };
  const kind = OF_MATERIAL.exec(id)?.[1];
  if (kind) return { base: kind, color: MATS[item.mat ?? ""]?.color ?? null, k: SHARES[kind] ?? 0 };
  const fish = FISH_COLORS[id];
  return fish === undefined ? null : { base: SMALL_FISH.has(id) ? "peixe" : "peixe_grande", color: fish, k: 0.8 };
}
