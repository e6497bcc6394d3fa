import { caravanFare } from "../../data/caravan-fare";
import { CARAVAN_POSTS } from "../../data/caravan-posts";
import { the } from "../../data/grammar";
import { ITEMS } from "../../data/index";
import { ISLAND, ISLAND_DEEDS, ISLAND_QUAYS, ISLAND_TEXTS, islandLevel } from "./layout";
import type { IslandRecord } from "./types";

/**
 * Boat, port of registry, deeds and upgrades. Nothing here changes anything: a refusal is a sentence, and null means
 * that it is allowed. Times are wall-clock milliseconds.
 */

type Port = Pick<IslandRecord, "porto">;

/** From a quay to the island. The port of registry is free; elsewhere one pays the caravan's road to it. */
export const boatFareTo = (quay: string, island: Port | null | undefined, kg: number): number =>
  !island || quay === island.porto ? 0 : caravanFare(quay, island.porto, kg);

export const boatFareBack = (quay: string, island: Port | null | undefined, kg: number): number =>
  !island || quay === island.porto ? 0 : caravanFare(island.porto, quay, kg);

export const portName = (key: string): string =>
  ISLAND_QUAYS[key]?.name ?? CARAVAN_POSTS[key]?.name ?? ISLAND_QUAYS.vila.name;

export interface BoatTrip {
  ilha: Port | null | undefined;
  ghost: boolean;
  combat: boolean;
  gold: number;
  cost: number;
  /** Where the boat goes, when it leaves the island, and the posts that the player has reached. */
  to?: string;
  visits?: readonly string[];
}

export function checkBoat({ ilha, ghost, combat, gold, cost, to, visits }: BoatTrip): string | null {
  if (!ilha) return ISLAND_TEXTS.sem;
  if (ghost) return "Fantasmas não embarcam: procure um santuário antes.";
  if (combat) return "Você está em combate: o barco só sai depois da luta.";
  if (to !== undefined) {
    if (!ISLAND_QUAYS[to]) return "Esse cais não existe.";
    if (visits && to !== ilha.porto && !visits.includes(to))
      return `Você ainda não conhece o caminho até ${the(ISLAND_QUAYS[to].name)}: a primeira ida é a pé ou de montaria.`;
  }
  if (Math.floor(gold) < Math.floor(cost))
    return `Ouro insuficiente: a passagem custa ${Math.floor(cost)} de ouro (na mochila).`;
  return null;
}

const DAY = 86_400_000;

export function checkPortRegistry({
  ilha,
  at,
  now,
  gold,
}: {
  ilha: Pick<IslandRecord, "porto" | "regT"> | null | undefined;
  at: string;
  now: number;
  gold: number;
}): string | null {
  if (!ilha) return ISLAND_TEXTS.sem;
  if (!ISLAND_QUAYS[at]) return "Fale com o Barqueiro num cais.";
  if (at === ilha.porto) return "A sua ilha já está registrada neste porto.";
  const left = (ilha.regT ?? 0) + ISLAND.registroDias * DAY - now;
  if (left > 0) {
    const hours = Math.ceil(left / 3_600_000);
    const wait = left > DAY ? `faltam ${Math.ceil(left / DAY)} dias` : `${hours === 1 ? "falta" : "faltam"} ${hours} h`;
    return `O porto de registro só pode ser trocado uma vez a cada ${ISLAND.registroDias} dias (${wait}).`;
  }
  if (Math.floor(gold) < ISLAND.registroTroca)
    return `Ouro insuficiente: trocar o registro custa ${ISLAND.registroTroca} de ouro.`;
  return null;
}

/**
 * What the architect pays for a spare deed: its full price, for a while. Null for what she does not buy back: a deed
 * that would still raise the island's level, for one. `now` is the wall clock in milliseconds.
 */
export function deedBuyBack(
  deed: string,
  island: Pick<IslandRecord, "nivel"> | null | undefined,
  now: number,
  items: { readonly [id: string]: { readonly price: number } | undefined } = ITEMS,
): number | null {
  const level = ISLAND_DEEDS[deed];
  if (!level || !island || now > ISLAND.recompraAte) return null;
  return deed === "escritura_cabana" || island.nivel >= level ? (items[deed]?.price ?? null) : null;
}

/** What is missing of the materials for a level; `count` knows the bag and the chest. */
export function missingUpgrade(level: number, count: (item: string) => number): { [item: string]: number } {
  const needs = Object.entries(islandLevel(level).custo?.in ?? {});
  return Object.fromEntries(
    needs.map(([item, n]) => [item, n - count(item)] as const).filter(([, missing]) => missing > 0),
  );
}
