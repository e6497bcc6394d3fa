import { isRecord, wholeFrom } from "../../../base/loose";
import { finite } from "../../../base/numbers";
import type { EventSave, HonorRecord } from "../types";

/** What a stored character remembers of the world events. */

export function cleanHonor(stored: unknown): HonorRecord | undefined {
  if (!isRecord(stored)) return undefined;
  return { bosses: wholeFrom(stored.bosses, 0), champs: wholeFrom(stored.champs, 0) };
}

/** Undefined when a timer is missing: the events then begin as for a new character. */
export function cleanEvents(stored: unknown): EventSave | undefined {
  if (!isRecord(stored)) return undefined;
  const timers = { invIn: finite(stored.invIn, -1), penIn: finite(stored.penIn, -1), ritCd: finite(stored.ritCd, -1) };
  return Object.values(timers).every((seconds) => seconds >= 0) ? timers : undefined;
}
