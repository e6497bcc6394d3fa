let fetched: Promise<void> | null = null;

/**
 * Brings the program that builds all lands beyond the valley, and enters them in the registry of areas. The title does
 * without: it comes while the player chooses his character. Rejects when a part is missing; the next call tries again.
 */
export function fetchLands(): Promise<void> {
  fetched ??= import("./builders").then(({ openRegions }) => openRegions());
  fetched.catch(() => {
    fetched = null;
  });
  return fetched;
}
