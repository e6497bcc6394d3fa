import { readStored, writeStored } from "../../base/storage";
import { QUEST_MAX_ACTIVE } from "../../data";
import type { Game } from "../../game/game";

export { roleOfVendor } from "../../game/rules/npc-table";

/** The services that people offer, in the order of their signs. */
export const NPC_ROLES: { readonly [role: string]: string | undefined } = {
  mercador: "Mercador",
  banco: "Banco e correio",
  consignacao: "Consignação",
  viagem: "Viagem rápida",
  ferreiro: "Ferreiro e reparo",
  estabulo: "Estábulo",
  contratos: "Contratos e histórias",
  arcano: "Magia e reagentes",
  arquiteto: "Casas",
  santuario: "Santuário",
  barqueiro: "Barco da ilha",
};

export const hasRole = (role: string | null | undefined): role is string => !!role && Object.hasOwn(NPC_ROLES, role);

const KEY = "tessmar_npcicones";

/** Read once: the signs are drawn every frame, also where nothing can be stored. */
let enabled: boolean | null = null;

export function npcIconsEnabled(): boolean {
  enabled ??= readStored(KEY) !== "0";
  return enabled;
}

export function setNpcIconsEnabled(on: boolean): void {
  enabled = on;
  writeStored(KEY, on ? "1" : "0");
}

/** Whether somebody waits for the player at the contract board: with a reward, an offer or a story. */
export function contractsWait(game: Game): boolean {
  const log = game.state.quests;
  if (!log) return false;
  if (log.active.some((entry) => game.questReady(entry))) return true;
  if (log.active.length < QUEST_MAX_ACTIVE && log.offers.length) return true;
  return !game.chainCur() && game.chainOffers().length > 0;
}
