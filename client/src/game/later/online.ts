import { feature } from "../../base/feature";
import type { NetMessage } from "../../net/types";
import type { ResourceNode } from "../../world/types";

/** Chat commands between players. They never reach the debug commands. */
const SOCIAL_COMMANDS = new Set(
  (
    "convidar grupo aceitar recusar trocar sair expulsar p g w m msg pm sussurrar r responder enviar correio " +
    "c companhia cia caceitar crecusar"
  ).split(" "),
);

/** Until people play together: everybody is offline. */
export const onlineOps = feature({
  onNet(_message: NetMessage): void {},
  netOffline(): void {},
  /** Answers whether the line was a command between players. */
  partyCommand(line: string): boolean {
    const word = line.slice(1).split(/\s/, 1)[0]?.toLowerCase() ?? "";
    if (!SOCIAL_COMMANDS.has(word)) return false;
    this.ui.log("Esse comando precisa do servidor.", "#ff9f70");
    return true;
  },
  netHas(_feature: string): boolean {
    return false;
  },
  netFx(_fields: Record<string, unknown>): void {},
  netSendState(): void {},
  youngGuard(): void {},
  leaveMobsDivivi(): void {},
  stashLocalWild(): void {},
  nodeDeplete(_node: ResourceNode): void {},
  isPartyMember(_id: unknown): boolean {
    return false;
  },
  pvpBlock(_player: unknown): string | null {
    return null;
  },
  pvpWarn(_text: string): void {},
  consignOpen(): void {
    this.ui.openPanel("consign");
  },
});
