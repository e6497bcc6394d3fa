import { posKey } from "../client/src/island/rules/layout";
import type { Handlers, Line } from "./types";
import type { GameServer } from "./world";

/** Trees and rocks that everybody cuts at. Those at rest are the same for all. */

const REACH = 6;
/** The largest node of any area has no more charges. */
const MOST = 12;
const NEAR = 120;

export interface Node {
  charges: number;
  /** When it is whole again; it counts from the last cut. */
  fullAt: number;
}

export const nodeHandlers: Handlers = {
  gather(world, line, { x, z, m }) {
    const { player } = line;
    if (!player || !world.near(player, { x, z }, REACH)) return;
    const key = posKey(x, z);
    const node = world.nodes.get(key) ?? { charges: Math.min(m, MOST), fullAt: 0 };
    if (node.charges <= 0) return;
    node.charges--;
    node.fullAt = world.now() + 60 + world.rnd() * 60;
    world.nodes.set(key, node);
    if (node.charges <= 0) world.tellNear({ x, z }, NEAR, { t: "node", k: key, c: 0 });
  },
};

export function tellNodes(world: GameServer, line: Line): void {
  const empty = [...world.nodes].filter(([, { charges }]) => charges <= 0);
  world.say(line, { t: "nodes", l: empty.map(([key, { fullAt }]) => [key, Math.ceil(fullAt - world.now())]) });
}

/** Lets nodes grow back; answers whether anybody must hear of it. */
export function growNodes(world: GameServer): boolean {
  let news = false;
  for (const [key, node] of world.nodes) {
    if (node.fullAt > world.now()) continue;
    news ||= node.charges <= 0;
    world.nodes.delete(key);
  }
  return news;
}
