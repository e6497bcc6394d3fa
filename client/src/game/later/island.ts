/*
 * Player actions for the island end in the hint, and the hooks that area changes and gathering
 * call, such as `ilhaOnMount` and `ilhaNodeUsed`, do nothing. Questions about fishing there get
 * the answers no and nothing left.
 */
import { feature } from "../../base/feature";
import type { MountedArea } from "../../world/areas/types";
import type { ResourceNode } from "../../world/types";
import type { Npc } from "../types";
import { notYet } from "./not-yet";

/** Until the player's island rises. */
export const islandOps = feature({
  ilhaTick(_dt?: number): void {},
  ilhaFarmTick(_dt: number): void {},
  ilhaAviso(): void {},
  ilhaOpen(_quay: string): void {
    notYet(this);
  },
  buyFarm(_animal: string, _vendor: string): void {
    notYet(this);
  },
  ilhaUseDeed(_index: number): void {
    notYet(this);
  },
  ilhaSoltarFilhote(_pen: unknown, _index: number): void {
    notYet(this);
  },
  /** Places in the island's chest. */
  ilhaSlots(): number {
    return 40;
  },
  ilhaFishOk(_x: number, _z: number): boolean {
    return false;
  },
  ilhaFishLeft(): number {
    return 0;
  },
  ilhaFishCaught(): void {},
  // `useNode` has already lowered the node's charges when it calls this, and sets the respawn time
  // itself.
  ilhaNodeUsed(_node: ResourceNode): void {},
  ilhaOnMount(_area: MountedArea): void {},
  ilhaFarmUnmount(_area: MountedArea): void {},
  spawnIlhaNPCs(_make: (...args: never[]) => Npc, _area: string): void {},
  /** The wall clock in milliseconds, as the server sees it. */
  srvNow(): number {
    // `srvOff` is in milliseconds: with an offset of -2000, a device clock at 10000 reads 8000.
    return Date.now() + this.srvOff;
  },
});
