/** Every land outside the valley. Their order is part of the world: areas and zones stand in it. */

import type { Table } from "../../base/table";
import { ash } from "./ash";
import { brenhas } from "./brenhas";
import { coast } from "./coast";
import { covas } from "./covas";
import { criptas } from "./criptas";
import { desfiladeiro } from "./desfiladeiro";
import { ermo } from "./ermo";
import { forja } from "./forja";
import { grutas } from "./grutas";
import { ice } from "./ice";
import { ilha } from "./ilha";
import { sepulcro } from "./sepulcro";
import { swamp } from "./swamp";
import type { Land } from "./types";
import { varga } from "./varga";

export const LANDS = {
  ash,
  dungeon: criptas,
  swamp,
  ice,
  coast,
  brenhas,
  desfiladeiro,
  varga,
  ilha,
  grutas,
  covas,
  ermo,
  sepulcro,
  forja,
} satisfies { [key: string]: Land };

export type LandKey = keyof typeof LANDS;

/** The lands that have something of their own under a field. */
export type LandWith<Field extends keyof Land> = {
  [key in LandKey]: (typeof LANDS)[key][Field] extends null ? never : key;
}[LandKey];

/** A table in which these entries surely are. */
export type Named<K extends string, T> = { readonly [key in K]: T } & Table<T>;

/**
 * What all lands say of one thing, for a table by their keys. Who has nothing to say (`null`) is not in it. `first`
 * names those that come before the others where a table's order counts.
 */
export function ofLands<T>(
  pick: (land: Land, key: LandKey) => T | null,
  first: readonly LandKey[] = [],
): [string, T][] {
  const rows: [string, T][] = [];
  for (const key of new Set([...first, ...(Object.keys(LANDS) as LandKey[])])) {
    const told = pick(LANDS[key], key);
    if (told !== null) rows.push([key, told]);
  }
  return rows;
}
