import { colorHex, escapeHtml } from "../../../base/text";
import { ITEMS, ROMAN, TIERS } from "../../../data";

/** What contracts and stories show alike. */

/** The numeral of a danger, in the colour of its tier. */
export function dangerBadge(tier: number): string {
  const def = TIERS[tier];
  if (!def) return "";
  const numeral = ROMAN[tier];
  return ` <i class="qtier" style="--tc:${colorHex(def.color)}" title="Perigo ${numeral}">${numeral}</i>`;
}

interface Pay {
  gold: number;
  fame: number;
  item?: readonly [id: string, qty: number];
}

function rewardText({ gold, fame, item }: Pay): string {
  const goods = item ? ` · ${item[1]}× ${escapeHtml(ITEMS[item[0]]?.name ?? item[0])}` : "";
  return `${gold} ouro · +${fame} fama${goods}`;
}

/** "Onde: Acampamento Orc, 220 m a sudeste", or nothing. */
export const whereLine = (where: { txt: string } | null): string =>
  where ? `<small class="qwhere">Onde: ${escapeHtml(where.txt)}</small>` : "";

/** One thing that pays. All parts are markup. */
export function aimRow(picture: string, title: string, lines: readonly string[], buttons: string): string {
  return `<div class="vrow aim">${picture}<span><b>${title}</b>${lines.join("")}</span><div class="aimbtns">${buttons}</div></div>`;
}

export const small = (text: string): string => (text ? `<small>${text}</small>` : "");
export const payLine = (pay: Pay): string => `<small class="pay">${rewardText(pay)}</small>`;
