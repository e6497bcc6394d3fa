/** A table looked up by ids from outside (a save, a message): without a prototype, "constructor" is no entry. */
export type Table<T> = { [id: string]: T };

/** Copies entries into an object without a prototype, in their order. */
export function table<K extends string, T>(entries: { readonly [id in K]: T }): { [id in K]: T } & Table<T>;
export function table<T>(entries: Iterable<readonly [string, T]>): Table<T>;
export function table<T>(entries: Table<T> | Iterable<readonly [string, T]>): Table<T> {
  const out: Table<T> = Object.create(null);
  const pairs = Symbol.iterator in entries ? entries : Object.entries(entries);
  for (const [id, entry] of pairs) out[id] = entry;
  return out;
}

/** `table`, with the type of its entries named: `tableOf<ItemDef>()({ espada: { … } })`. */
export const tableOf =
  <T>() =>
  <K extends string>(entries: { readonly [id in K]: T }): { [id in K]: T } & Table<T> =>
    table<K, T>(entries);
