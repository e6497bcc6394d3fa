import { isRecord, numberFrom } from "../../base/loose";
import { escapeHtml, grouped } from "../../base/text";
import { HONOR_CATEGORIES, HONOR_TOP, type HonorLists } from "../rules/events/honor";
import type { EventView } from "../types";
import { minutesCeil } from "./texts";

/** The body of the honour board's panel. */

export interface HonorBoard {
  lists: HonorLists;
  /** Seconds since the lists were made. */
  ago: number;
  online: boolean;
}

/** Lists as a server may send them: ten entries each, whatever they hold. */
export function cleanLists(raw: unknown): HonorLists {
  const lists = isRecord(raw) ? raw : {};
  const clean = HONOR_CATEGORIES.map(([category]) => {
    const list = lists[category];
    const entries = (Array.isArray(list) ? list.slice(0, HONOR_TOP) : []).filter(isRecord);
    return [category, entries.map(({ name, v }) => ({ name: String(name ?? ""), v: numberFrom(v, 0) }))] as const;
  });
  return Object.fromEntries(clean) as HonorLists;
}

export function honorMarkup({ lists, ago, online }: HonorBoard, view: EventView | null, self: string): string {
  const hint = online
    ? `Os 10 melhores de cada lista. Atualizado a cada 10 min (há ${minutesCeil(ago)} min).`
    : "Offline: o quadro mostra só o seu personagem. Conecte-se a um servidor para ver todos.";
  const blocks = HONOR_CATEGORIES.map(([category, title]) => {
    const items = lists[category].map(
      ({ name, v }) =>
        `<li${name === self ? ` class="me"` : ""}><span>${escapeHtml(name)}</span> <small>${grouped(v)}</small></li>`,
    );
    return `<div class="hlist"><b>${title}</b><ol>${items.join("") || "<li><small>—</small></li>"}</ol></div>`;
  });
  const news = view ? `<div class="hint">${eventLine(view)}</div>` : "";
  return `<div class="hint">${hint}</div><div class="honor">${blocks.join("")}</div>${news}`;
}

function eventLine({ inv }: EventView): string {
  if (inv.st === "on") return `Invasão Orc em curso: onda ${inv.wave}/${inv.of}, ${minutesCeil(inv.endsIn)} min.`;
  if (inv.st === "warn") return `Tambores no Acampamento Orc: invasão em ${minutesCeil(inv.startsIn)} min.`;
  if (inv.penaltyIn > 0)
    return `Preços da vila +10% por ${minutesCeil(inv.penaltyIn)} min (a invasão não foi contida).`;
  return "";
}
