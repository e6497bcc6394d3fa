import { table } from "../../base/table";
import { type LandKey, type Named, ofLands } from "../../data/lands/lands";
import { areaKeyAt } from "./areas";
import type { GatheringSpot } from "./types";

/**
 * What can be gathered where, also in areas that do not stand now: kind of node, colon, material. The world's own
 * nodes hold against this table; a check compares the two.
 */
export const RESOURCE_CENSUS = table<readonly string[]>([
  ["vale", ["herb_blue:", "herb_red:", "rock:cobre", "rock:ferro", "tree:carvalho", "tree:freixo", "tree:pinho"]],
  ...ofLands(({ grows }) => grows),
]) as Named<"vale" | LandKey, readonly string[]>;

/** Area → keys of what grows and lies there. */
export type ResourceCensus = { readonly [area: string]: readonly string[] | undefined };

type CensusNode = Pick<GatheringSpot, "kind" | "mat" | "wood" | "x">;

/** The keys of some nodes, each once and in the order of their letters. */
export const resourceKeys = (nodes: readonly CensusNode[]): string[] =>
  [...new Set(nodes.map(({ kind, mat, wood }) => `${kind}:${mat ?? wood ?? ""}`))].sort();

/** The same for every area that has nodes in the loaded world. */
export function liveResourceCensus({ nodes }: { readonly nodes: readonly CensusNode[] }): { [area: string]: string[] } {
  const byArea = new Map<string, CensusNode[]>();
  for (const node of nodes) {
    const area = areaKeyAt(node.x);
    const list = byArea.get(area);
    if (list) list.push(node);
    else byArea.set(area, [node]);
  }
  return Object.fromEntries([...byArea].map(([area, list]) => [area, resourceKeys(list)]));
}
