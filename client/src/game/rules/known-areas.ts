const MOST = 64;
const LONGEST = 32;

const isKey = (entry: unknown): entry is string => typeof entry === "string" && entry.length <= LONGEST;

/** The areas that a record says its character has reached. A sound list comes back as it is. */
export function knownAreas(list: unknown): string[] {
  if (!Array.isArray(list)) return [];
  if (list.length <= MOST && list.every(isKey)) return list;
  return [...new Set(list.filter(isKey))].slice(0, MOST);
}
