import { nowSeconds } from "../../base/clock";
import { feature, lasting } from "../../base/feature";
import { nativeRandom } from "../../base/random";
import { posKey } from "../../island/rules/layout";
import type { ResourceNode } from "../../world/types";
import { handle, type ServerHandlers } from "../handlers";
import type { NetMessage } from "../types";

/** Trees and rocks at which everybody cuts: what one has emptied is empty for all until the server fills it. */

/** The list of empty nodes is about those near the player, metres on either axis. */
const LISTED = 80;

export const nodeOps = feature({
  /** Places of the nodes that the server reports empty; null when it has said nothing. */
  srvDepKeys: lasting(() => null as Set<string> | null),

  nodeDeplete(node: ResourceNode): void {
    node.charges = 0;
    node.srvDep = true;
    node.respawn = Number.POSITIVE_INFINITY;
    this.world.setNodeState(node, false);
    if (this.action?.node !== node) return;
    this.cancelAction();
    this.ui.log("O recurso se esgotou.", "#999999");
  },

  nodeRestore(node: ResourceNode): void {
    node.srvDep = false;
    node.charges = node.max;
    node.respawn = 0;
    this.world.setNodeState(node, true);
  },

  nodeByKey(key: string): ResourceNode | null {
    const { world } = this;
    // It goes with every land that comes or leaves.
    world.nodeMap ??= new Map(world.nodes.map((node) => [posKey(node.x, node.z), node]));
    return world.nodeMap.get(key) ?? null;
  },

  /** Without a server every node fills by the device's own clock again. */
  forgetNodes(): void {
    this.srvDepKeys = null;
    for (const node of this.world.nodes) {
      if (!node.srvDep) continue;
      node.srvDep = false;
      if (node.charges <= 0) node.respawn = nowSeconds() + 20 + nativeRandom() * 40;
    }
  },

  onNodeMsg(message: NetMessage): void {
    handle(HANDLERS, this, message);
  },
});

const HANDLERS: ServerHandlers = {
  node(game, { k, c }) {
    const empty = c <= 0;
    game.srvDepKeys ??= new Set();
    if (empty) game.srvDepKeys.add(k);
    else game.srvDepKeys.delete(k);
    const node = game.nodeByKey(k);
    if (!node || node.ilha) return;
    if (!empty) {
      if (!node.srvDep) node.charges = Math.min(node.max, c);
    } else if (!node.srvDep || node.charges > 0) game.nodeDeplete(node);
  },

  nodes(game, { l }) {
    const keys = new Set(l.map((entry) => String(Array.isArray(entry) ? entry[0] : entry)));
    game.srvDepKeys = keys;
    const { pos, world } = game;
    for (const node of world.nodes) {
      if (node.ilha) continue;
      const listed = keys.size > 0 && keys.has(posKey(node.x, node.z));
      if (listed) {
        if (!node.srvDep || node.charges > 0) game.nodeDeplete(node);
      } else if (node.srvDep && Math.abs(node.x - pos.x) <= LISTED && Math.abs(node.z - pos.z) <= LISTED)
        game.nodeRestore(node);
    }
  },
};
