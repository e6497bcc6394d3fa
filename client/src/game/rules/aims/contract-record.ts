/*
 * Rebuilds a quest log from whatever a save holds, so that a missing or mistyped field falls back
 * to an empty list or a zero.
 */
import { isRecord, type Loose, wholeFrom } from "../../../base/loose";
import { finite } from "../../../base/numbers";
import { QUESTS } from "../../../data/index";
import type { QuestLog } from "../types";

/** The town's contracts as a stored character holds them: only those that still exist. */
export function cleanQuests(raw: unknown): QuestLog {
  const stored: Loose = isRecord(raw) ? raw : {};
  const active = Array.isArray(stored.active) ? stored.active : [];
  const offers = Array.isArray(stored.offers) ? stored.offers : [];
  // An active entry keeps its other stored fields; only `got` is normalised.
  return {
    active: active
      .filter((entry) => isRecord(entry) && typeof entry.id === "string" && !!QUESTS[entry.id])
      .map((entry) => ({ ...entry, got: wholeFrom(entry.got, 0) })),
    offers: offers.filter((id) => typeof id === "string" && !!QUESTS[id]),
    refreshT: finite(stored.refreshT, 0),
    done: wholeFrom(stored.done, 0),
  };
}
