/*
 * Keeps what the island's nodes and pond have left in the island's record, so that it outlasts a
 * remount. ilhaNodeUsed writes a node's charges into `ilha.nos`, and ilhaOnMount puts them back on
 * the nodes of a mounted area. The pond counts its catches in `ilha.peixe`. Rests are stored as
 * wall-clock end times and compared when somebody asks; no timer runs here. spawnIlhaNPCs stands
 * apart and places the boatmen.
 */
import { nowSeconds } from "../base/clock";
import { feature } from "../base/feature";
import type { Game } from "../game/types";
import type { ModelOpts } from "../models/types";
import type { MountedArea } from "../world/areas/types";
import type { ResourceNode } from "../world/types";
import { ISLAND, ISLAND_LAYOUT, ISLAND_QUAYS, posKey } from "./rules/layout";

/** What the island's veins, bushes and pond still give, by the wall clock; and who rows the boat. */

const REST = ISLAND.noRespawnH * 3_600_000;
const POND_SHORE = 1.5;

const BOATMAN: ModelOpts = {
  ...{ kind: "human", beard: true, cloth: 0x2e3a40, hair: 0x6a5a48, mantle: 0x4a4a3a, cape: 0x1e262a },
};

export const islandGatheringOps = feature({
  /** The record has the last word on what its nodes still hold. */
  ilhaOnMount({ lists }: MountedArea): void {
    const { ilha } = this.state;
    if (!ilha) return;
    const now = this.srvNow();
    for (const node of lists.nodes ?? []) {
      if (!node.ilha) continue;
      const key = posKey(node.x, node.z);
      const used = ilha.nos[key];
      // An entry whose rest is over goes away, and a node without an entry is full. An entry with
      // `t` 0 is partly used and does not refill by waiting.
      if (used?.t && now >= used.t) delete ilha.nos[key];
      const left = ilha.nos[key];
      node.charges = left ? Math.min(node.max, left.c) : node.max;
      // From wall-clock milliseconds to the seconds of nowSeconds(): a rest with 90,000 ms to go
      // ends at nowSeconds() + 90.
      node.respawn = left?.t ? nowSeconds() + (left.t - now) / 1000 : 0;
      this.world.setNodeState(node, node.charges > 0);
    }
    this.ilhaFarmMount();
  },

  ilhaNodeUsed(node: ResourceNode): void {
    const { ilha } = this.state;
    if (!ilha || !node.ilha) return;
    const key = posKey(node.x, node.z);
    // A full node needs no entry; the rest begins only when the last charge is gone.
    if (node.charges >= node.max) delete ilha.nos[key];
    else ilha.nos[key] = { c: Math.max(0, node.charges), t: node.charges > 0 ? 0 : this.srvNow() + REST };
  },

  /** Only the pond of the highest level can be fished. */
  ilhaFishOk(x: number, z: number): boolean {
    const { lagoa } = ISLAND_LAYOUT;
    const far = Math.hypot(x - ISLAND.x - lagoa.x, z - ISLAND.z - lagoa.z);
    return (this.state.ilha?.nivel ?? 0) >= 3 && far < lagoa.r + POND_SHORE;
  },

  ilhaFishLeft(): number {
    const { ilha } = this.state;
    if (!ilha) return 0;
    ilha.peixe ??= { n: 0, t: 0 };
    // An ended rest is cleared here and not in ilhaFishCaught, so ask this before a catch is
    // counted.
    if (ilha.peixe.t && this.srvNow() >= ilha.peixe.t) ilha.peixe = { n: 0, t: 0 };
    return Math.max(0, ISLAND.peixeMax - ilha.peixe.n);
  },

  ilhaFishCaught(): void {
    const { ilha } = this.state;
    if (!ilha) return;
    ilha.peixe ??= { n: 0, t: 0 };
    ilha.peixe.n++;
    if (ilha.peixe.n < ISLAND.peixeMax) return;
    ilha.peixe.t = this.srvNow() + REST;
    this.cancelAction();
    this.ui.log("A lagoa não dá mais peixe por agora: ela descansa 6 h.", "#c0c0c0");
  },

  /** The boatmen of an area: one at each quay, and one on the island. */
  spawnIlhaNPCs(make: Game["mkNPC"], area: string): void {
    // The quay `vila` lies in the area `vale`; the other quays are matched by their own key.
    for (const [quay, { npc }] of Object.entries(ISLAND_QUAYS))
      if ((quay === "vila" ? "vale" : quay) === area)
        make(npc.name, npc.x, npc.z, npc.ry, BOATMAN, null, null, "barco").cais = quay;
    if (area !== "ilha") return;
    const { x, z, ry } = ISLAND_LAYOUT.barqueiro;
    const look = { ...BOATMAN, hair: 0x8a8070 };
    make("Barqueiro da Ilha", ISLAND.x + x, ISLAND.z + z, ry, look, null, null, "barco").cais = "ilha";
  },
});
