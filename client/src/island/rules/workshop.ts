import { capital } from "../../base/text";
import { the } from "../../data/grammar";
import { ISLAND_STATION_REFUND, ISLAND_STATIONS } from "../../data/index";
import { nameOfItem } from "../../data/names";

/** "3x Tábua, 2x Lingote de Ferro" */
export const materialList = (items: { readonly [item: string]: number }): string =>
  Object.entries(items)
    .map(([id, n]) => `${n}x ${nameOfItem(id)}`)
    .join(", ");

export interface StationRequest {
  /** The island's level, its stations by site, and the site. */
  nivel: number;
  est: { readonly [site: string]: string };
  lote: string;
  gold: number;
  /** Units in the bag and the chest together. */
  contar: (item: string) => number;
}

/** Why a station cannot be erected; null when it can. */
export function checkStation(id: string, { nivel, est, lote, gold, contar }: StationRequest): string | null {
  const station = ISLAND_STATIONS[id];
  if (!station) return "Essa estação não se ergue na ilha.";
  const name = the(station.name);
  const level = station.nivel ?? 1;
  if (level > nivel) return `${capital(name)} pede uma ilha de nível ${level} (Casa de Pedra) ou maior.`;
  if (est[lote]) return "Este lote já tem uma estação: desmonte antes.";
  if (Object.values(est).includes(id)) return `A sua ilha já tem ${name}.`;
  if (Math.floor(gold) < station.gold) return `Ouro insuficiente: ${name} custa ${station.gold} de ouro.`;
  const missing = Object.entries(station.in)
    .map(([item, n]) => [item, n - contar(item)] as const)
    .filter(([, n]) => n > 0);
  return missing.length
    ? `Faltam materiais para ${name}: ${materialList(Object.fromEntries(missing))} (na mochila ou no baú da ilha).`
    : null;
}

/** What comes back when a station is taken down: half of each material, and none of the gold. */
export const stationRefund = (id: string): { [item: string]: number } =>
  Object.fromEntries(
    Object.entries(ISLAND_STATIONS[id]?.in ?? {}).map(([item, n]) => [item, Math.floor(n * ISLAND_STATION_REFUND)]),
  );
