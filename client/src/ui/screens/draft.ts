import { isRecord } from "../../base/loose";
import type { FormDraft } from "./creation";

/** What stood on the title when the page started anew for other graphics. It waits for this tab alone, and only once. */
export interface TitleDraft {
  form: FormDraft;
  /** The making of a new hero was open, not the list. */
  creating: boolean;
  server: string;
  /** How far the page was scrolled, px. */
  top: number;
}

const KEY = "tessmar_rascunho";

/** Where nothing can be stored, the title begins as always. */
export function keepDraft(draft: TitleDraft): void {
  try {
    sessionStorage.setItem(KEY, JSON.stringify(draft));
  } catch {
    // A full or forbidden store.
  }
}

export function takeDraft(): TitleDraft | null {
  try {
    const text = sessionStorage.getItem(KEY);
    sessionStorage.removeItem(KEY);
    const draft: unknown = JSON.parse(text ?? "null");
    return isRecord(draft) ? (draft as unknown as TitleDraft) : null;
  } catch {
    return null;
  }
}
