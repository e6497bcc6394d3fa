import { escapeHtml } from "../../../base/text";
import { nameOfItem } from "../../../data/names";

/** What the island's panels have in common. */

export interface Row {
  /** Markup of a picture. */
  picture?: string;
  name: string;
  /** Markup under the name. */
  detail: string;
  button?: string;
  /** Why the button does nothing. */
  refusal?: string | null;
  blocked?: boolean;
}

export const row = ({ picture = "", name, detail, button = "", refusal, blocked }: Row): string =>
  `<div class="vrow${blocked ? " blocked" : ""}">${picture}<span><b>${escapeHtml(name)}</b><small>${detail}</small>` +
  `${refusal ? `<small class="why">${escapeHtml(refusal)}</small>` : ""}</span>${button}</div>`;

/** `control` is a data attribute, as `data` writes it. */
export const button = (text: string, control: string, enabled = true): string =>
  `<button type="button" class="btn"${control}${enabled ? "" : " disabled"}>${escapeHtml(text)}</button>`;

export const note = (markup: string, warns = false): string => `<p class="cnote${warns ? " warn" : ""}">${markup}</p>`;
export const small = (markup: string): string => `<p class="muted small">${markup}</p>`;

/** "40x Minério de Ferro · 10x Tábua", each green or red. With `counted` also how many there are. */
export const materials = (
  needs: { readonly [item: string]: number },
  count: (item: string) => number,
  counted = false,
): string =>
  Object.entries(needs)
    .map(([id, n]) => {
      const has = count(id);
      const share = counted ? ` (${Math.min(n, has)}/${n})` : "";
      return `<span class="${has >= n ? "ok" : "bad"}">${n}x ${escapeHtml(nameOfItem(id))}${share}</span>`;
    })
    .join(" · ");
