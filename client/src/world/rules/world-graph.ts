/** The world as the map draws it: areas, and the roads between them. */
import { table } from "../../base/table";
import { CARAVAN_POST_KEYS, CARAVAN_POSTS } from "../../data/caravan-posts";
import { REGIONS } from "../terrain/frames";
import { AREA_DEFS, BASE_AREA, VALE_DEF } from "./areas";
import { LAWLESS } from "./law";
import type { MundiInfo } from "./types";
import { MUNDI } from "./world-map";

export interface MundiPost {
  key: string;
  name: string;
  /** A town rather than a post. */
  city: boolean;
  /** Its caravan master. */
  mestre: string | null;
}

export interface MundiNode {
  id: string;
  name: string;
  /** "3", or "1–2". */
  tier: string;
  /** The map's own units; y grows southward. */
  x: number;
  y: number;
  /** Lawless. */
  red: boolean;
  /** A dungeon. */
  masm: boolean;
  recursos: string;
  perigos: string;
  posts: MundiPost[];
  liga: readonly string[];
}

export interface MundiEdge {
  a: string;
  b: string;
  /** A road with a gate at each end; false for a trail down to a dungeon. */
  gate: boolean;
}

export interface WorldGraph {
  nodes: MundiNode[];
  edges: MundiEdge[];
  by: { [id: string]: MundiNode };
}

type MappedArea = { id: string; name: string; sub: string; mundi?: MundiInfo };

/** The tier that a crossing's subtitle names: "Tier 4 e 5 · …" is "4–5". */
function tierInText(sub: string): string | null {
  const [, first, last] = /Tier (\d+)(?:\s*[ea–-]\s*(\d+))?/.exec(sub) ?? [];
  return first ? (last ? `${first}–${last}` : first) : null;
}

/** Whether a safe post belongs to an area: by its key, or by the name of its region. */
export const postInArea = (post: string, area: string, areaName: string | undefined): boolean =>
  (post === "vila" ? BASE_AREA : post) === area || CARAVAN_POSTS[post]?.region === areaName;

function nodeOf({ id, name, sub }: MappedArea, info: MundiInfo): MundiNode {
  const frame = REGIONS[id];
  return {
    id,
    name,
    tier: info.tier ?? frame?.tier?.toString() ?? tierInText(sub) ?? "?",
    x: info.x,
    y: info.y,
    red: info.red ?? (LAWLESS.has(id) || /vermelha/i.test(sub)),
    masm: info.masmorra ?? (!!frame?.masm || /masmorra/i.test(sub)),
    recursos: info.recursos ?? "",
    perigos: info.perigos ?? "",
    posts: CARAVAN_POST_KEYS.filter((key) => postInArea(key, id, name)).map((key) => ({
      key,
      name: CARAVAN_POSTS[key]!.name,
      city: key === "vila",
      mestre: CARAVAN_POSTS[key]!.npc?.name ?? null,
    })),
    liga: info.liga ?? [],
  };
}

/** Made anew from the registry at each call: areas may be registered while the game runs. */
export function worldGraph(): WorldGraph {
  const nodes: MundiNode[] = [];
  for (const area of [VALE_DEF, ...Object.values(AREA_DEFS)] as MappedArea[]) {
    const info = area.mundi ?? MUNDI[area.id];
    if (info && Number.isFinite(info.x) && Number.isFinite(info.y)) nodes.push(nodeOf(area, info));
  }
  const by = table(nodes.map((node) => [node.id, node] as const));
  const edges: MundiEdge[] = [];
  const met = new Set<string>();
  for (const node of nodes)
    for (const other of node.liga) {
      const neighbour = by[other];
      const pair = [node.id, other].sort().join(" ");
      if (!neighbour || neighbour === node || met.has(pair)) continue;
      met.add(pair);
      edges.push({ a: node.id, b: other, gate: !node.masm && !neighbour.masm });
    }
  return { nodes, edges, by };
}
