import { table } from "../../base/table";
import { AREA_DEFS } from "../../world/rules/areas";

/** Names of areas that fit beside a gate on a small map. */
export const REGION_SHORT_NAMES = table({
  vale: "Vale",
  ash: "Cinzaterra",
  dungeon: "Criptas",
  covas: "Covas",
  forja: "Forja",
  coast: "Costa",
  grutas: "Grutas",
  brenhas: "Brenhas",
  swamp: "Pântano",
  ice: "Picos",
  desfiladeiro: "Desfiladeiro",
  ermo: "Ermo",
  sepulcro: "Sepulcro",
  varga: "Varga",
});

export function gateLabel(key: string, full = false): string {
  const short = REGION_SHORT_NAMES[key];
  const name = key === "vale" ? "Vale de Aurora" : AREA_DEFS[key]?.name;
  return (full ? (name ?? short) : (short ?? name)) ?? key;
}
