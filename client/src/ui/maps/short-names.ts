import { table } from "../../base/table";
import { ofLands } from "../../data/lands/lands";
import { AREA_DEFS } from "../../world/rules/areas";

/** Names of areas that fit beside a gate on a small map. */
export const REGION_SHORT_NAMES = table<string>([["vale", "Vale"], ...ofLands(({ map }) => map.short)]);

export function gateLabel(key: string, full = false): string {
  const short = REGION_SHORT_NAMES[key];
  const name = key === "vale" ? "Vale de Aurora" : AREA_DEFS[key]?.name;
  return (full ? (name ?? short) : (short ?? name)) ?? key;
}
