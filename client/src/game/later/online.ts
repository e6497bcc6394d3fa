import type { NetMessage } from "../../net/types";
import type { ResourceNode } from "../../world/types";
import { feature } from "../feature";
import { notYet } from "./not-yet";

export type OnlineOps = typeof onlineOps;
/** Until people play together: everybody is offline. */
export const onlineOps = feature({
  onNet(_message: NetMessage): void {},
  netOffline(): void {},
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
    notYet(this);
  },
});
