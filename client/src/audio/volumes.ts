import { clamp01, finite } from "../base/numbers";
import { readStored, writeStored } from "../base/storage";
import type { Volumes } from "./types";

const KEY = "tessmar_vol";

/** The two volumes of the settings, 0 to 1. What is missing or no number gets its default. */
export function readVolumes(): Volumes {
  let stored: Partial<Record<keyof Volumes, unknown>> | null = null;
  try {
    stored = JSON.parse(readStored(KEY) ?? "null");
  } catch {
    // Not a record: the defaults hold.
  }
  return { music: clamp01(finite(stored?.music, 0.55)), sfx: clamp01(finite(stored?.sfx, 0.8)) };
}

/** A failed write leaves them in effect for this page only. */
export const storeVolumes = ({ music, sfx }: Volumes): boolean => writeStored(KEY, JSON.stringify({ music, sfx }));
