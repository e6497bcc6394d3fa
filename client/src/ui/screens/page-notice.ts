import { escapeHtml } from "../../base/text";
import { makeEl, query } from "../dom";

export interface PageNotice {
  text: string;
  /** What the one button says; without it the page is loaded anew. */
  button?: string;
  press?: () => void;
}

/**
 * Says over everything else what is the matter with the page itself, and offers the way out. One at a time; the answer
 * takes this one away.
 */
export function showPageNotice({
  text,
  button = "Recarregar",
  press = () => location.reload(),
}: PageNotice): () => void {
  query(".pnotice")?.remove();
  const notice = makeEl("div", "pnotice", `<p>${escapeHtml(text)}</p><button type="button">${button}</button>`);
  notice.setAttribute("role", "alert");
  const control = query<HTMLButtonElement>("button", notice);
  if (control) control.onclick = press;
  document.body.append(notice);
  return () => notice.remove();
}
