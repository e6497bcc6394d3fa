import { isRecord, type Loose, wholeFrom } from "../../../base/loose";
import { clamp, finite } from "../../../base/numbers";
import { START } from "../../../data/index";
import type { CharacterState, DiaryState, TutorialState } from "../types";

/** What a stored character remembers of the first-steps guide and of the goals diary. */

/** The step after the last: the guide is finished. */
export const TUT_DONE_STEP = 7;

/** The goals of the diary, in their order. */
export const DIARIO_GOAL_IDS = ["cavalo", "cinzaterra", "peca_t3", "chefe", "cabana", "gm"] as const;

/** The guide of a record that has none: whoever has lived a while does not need it. */
export function defaultTut(save: Partial<CharacterState> & { house?: unknown }): TutorialState {
  return isExperienced(save) ? { step: TUT_DONE_STEP, n: 0, t: 0, done: true, antigo: true } : { step: 1, n: 0, t: 0 };
}

function isExperienced(save: Partial<CharacterState> & { house?: unknown }): boolean {
  const bank = save.bank;
  const skills = Object.values(save.skills ?? {}).reduce((sum, value) => sum + finite(value, 0), 0);
  return (
    finite(save.playT, 0) >= 3600 ||
    finite(save.quests?.done, 0) >= 1 ||
    finite(save.fame, 0) >= 100 ||
    !!save.house ||
    !!save.ilha ||
    skills >= START.skillPoints + 40 ||
    finite(save.gold, 0) + finite(bank?.gold, 0) >= 1000 ||
    (Array.isArray(bank?.items) && bank.items.length > 0) ||
    (Array.isArray(save.pets) && save.pets.length > 0)
  );
}

export function cleanTut(stored: unknown, save: Partial<CharacterState> & { house?: unknown }): TutorialState {
  if (!isRecord(stored)) return defaultTut(save);
  const tut: TutorialState = {
    step: clamp(wholeFrom(stored.step, 1), 1, TUT_DONE_STEP),
    n: wholeFrom(stored.n, 0),
    t: Math.max(0, finite(stored.t, 0)),
  };
  if (tut.step === TUT_DONE_STEP || stored.done) {
    tut.step = TUT_DONE_STEP;
    tut.done = true;
  }
  if (stored.off) tut.off = true;
  if (stored.antigo) tut.antigo = true;
  return tut;
}

export function cleanDiario(stored: unknown): DiaryState {
  const diary: DiaryState = { got: {} };
  if (!isRecord(stored)) return diary;
  const got: Loose = isRecord(stored.got) ? stored.got : {};
  for (const id of DIARIO_GOAL_IDS) {
    const at = got[id];
    if (typeof at === "number" && at >= 0 && Number.isFinite(at)) diary.got[id] = Math.trunc(at);
  }
  if (stored.oculto) diary.oculto = true;
  return diary;
}
