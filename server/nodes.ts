import type { GroundPoint } from "../client/src/base/points";
import { posKey } from "../client/src/island/rules/layout";
import type { Handlers, Player } from "./types";
import type { GameServer } from "./world";

/** Trees and rocks that everybody cuts at. Those at rest are the same for all. */

const REACH = 6;
/** The largest node of any area has no more charges. */
const MOST = 12;
/** Metres round a player within which he knows what is empty: more than those in which his game fills the rest. */
const NEAR = 120;

export interface Node extends GroundPoint {
  charges: number;
  /** When it is whole again; it counts from the last cut. */
  fullAt: number;
}

export const nodeHandlers: Handlers = {
  gather(world, line, { x, z, m }) {
    const { player } = line;
    if (!player || !world.near(player, { x, z }, REACH)) return;
    const key = posKey(x, z);
    const node = world.nodes.get(key) ?? { x, z, charges: Math.min(m, MOST), fullAt: 0 };
    if (node.charges <= 0) return;
    node.charges--;
    node.fullAt = world.now() + 60 + world.rnd() * 60;
    world.nodes.set(key, node);
    if (node.charges <= 0) world.tellNear({ x, z }, NEAR, { t: "node", k: key, c: 0 });
  },
};

export function tellNodes(world: GameServer, player: Player): void {
  const l: [string, number][] = [];
  for (const [key, node] of world.nodes)
    if (node.charges <= 0 && world.near(player, node, NEAR)) l.push([key, Math.ceil(node.fullAt - world.now())]);
  world.tell(player, { t: "nodes", l });
}

/** Lets nodes grow back. */
export function growNodes(world: GameServer): void {
  for (const [key, { fullAt }] of world.nodes) if (fullAt <= world.now()) world.nodes.delete(key);
}
