/*
 * Answers for the network in a game that is played alone: hooks do nothing, and questions report
 * no features, no party members and no block between players. Because `netHas` is false, gathering
 * sends nothing and times its nodes' return by the local clock. Only commands between players and
 * the consign panel reach the interface.
 */
import { feature, lasting } from "../../base/feature";
import type { Creature } from "../../combat/types";
import type { NetMessage, RemotePlayer } from "../../net/types";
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
  remotes: lasting(() => new Map<string | number, RemotePlayer>()),
  netFeat: lasting(() => new Set<string>()),
  young: lasting(() => false),
  consign: lasting((): unknown => null),
  remoteHouses: lasting(() => new Map<string | number, unknown>()),
  mobsDivivi: lasting(() => false),
  offlineWild: lasting(() => null as Creature[] | null),
  srvDepKeys: lasting(() => null as Set<string> | null),
  party: lasting((): unknown => null),
  trade: lasting((): unknown => null),
  company: lasting(() => null as { tag?: string; [field: string]: unknown } | null),

  onNet(_message: NetMessage): void {},
  netOffline(): void {},
  /** Answers whether the line was a command between players. */
  partyCommand(line: string): boolean {
    // The first character is dropped and the rest cut at the first space: `/P oi` gives `p`. A
    // space right after the slash gives an empty word, which is no command.
    const word = line.slice(1).split(/\s/, 1)[0]?.toLowerCase() ?? "";
    if (!SOCIAL_COMMANDS.has(word)) return false;
    this.ui.log("Esse comando precisa do servidor.", "#ff9f70");
    // True means that the line was recognised, not that it was carried out.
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
