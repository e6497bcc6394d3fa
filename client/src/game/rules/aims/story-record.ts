import { above0, isRecord, type Loose, wholeFrom } from "../../../base/loose";
import { clamp } from "../../../base/numbers";
import type { ChainState } from "../types";
import { CHAINS, stepCount } from "./stories";

/** What a stored character remembers of the stories: only those that are still told. */
export function cleanChains(stored: unknown): ChainState {
  const state: ChainState = { cur: null, done: {}, cd: {} };
  if (!isRecord(stored)) return state;
  const cur = stored.cur;
  const chain = isRecord(cur) && typeof cur.id === "string" ? CHAINS[cur.id] : undefined;
  if (isRecord(cur) && chain) {
    const step = clamp(wholeFrom(cur.step, 0), 0, chain.steps.length - 1);
    state.cur = { id: cur.id as string, step, n: clamp(wholeFrom(cur.n, 0), 0, stepCount(chain.steps[step]!)) };
  }
  const done: Loose = isRecord(stored.done) ? stored.done : {};
  const cd: Loose = isRecord(stored.cd) ? stored.cd : {};
  for (const id of Object.keys(CHAINS)) {
    const times = wholeFrom(done[id], 0);
    if (times > 0) state.done[id] = times;
    const until = cd[id];
    if (above0(until)) state.cd[id] = until;
  }
  return state;
}
