import { escapeHtml } from "../../base/text";
import { SPECIALS } from "../../data";
import type { Game } from "../../game/types";
import { ICONS, type IconKey, specialIcon } from "../icons/icon-set";
import { hudFeature } from "./feature";

interface StatusEntry {
  title: string;
  icon: string;
  className?: string;
}

/** "4m" from a minute on, else "30s"; rounded up. */
const shortTime = (seconds: number): string =>
  seconds >= 60 ? `${Math.ceil(seconds / 60)}m` : `${Math.ceil(seconds)}s`;

/** The row of small signs under the character's bars. */
export const statusRowOps = hudFeature({
  drawStatusRow(game: Game): void {
    const entries = this.statusEntries(game);
    const key = entries.map((entry) => entry.title).join("|");
    if (key === this._fxKey) return;
    this._fxKey = key;
    this.el.statusfx.innerHTML = entries
      .map(
        ({ title, icon, className }) =>
          `<i${className ? ` class="${className}"` : ""} title="${escapeHtml(title)}">${icon}</i>`,
      )
      .join("");
  },

  statusEntries(game: Game): StatusEntry[] {
    const { status, state, o } = game;
    const entries: StatusEntry[] = [];
    const add = (on: unknown, icon: IconKey, title: string, className?: "bad"): void => {
      if (on) entries.push({ title, icon: ICONS[icon], ...(className && { className }) });
    };
    const left = (seconds: number | undefined): boolean => (seconds ?? 0) > 0;
    add(game.hidden, "moon", `escondid${o}`);
    add(left(status.invis), "eye", "invisível");
    add(game.mount, "paw", `montad${o}`);
    add(status.poison, "flask", `envenenad${o}`, "bad");
    add(left(status.para), "hand", `paralisad${o}`, "bad");
    add(left(status.protect), "shieldI", "proteção");
    add(left(status.reactive), "shieldI", "armadura reativa");
    add(left(status.reflect), "shieldI", "reflexo");
    add(game.meditating, "ankh", "meditando");
    for (const buff of status.buffs) add(true, buff.amt > 0 ? "star" : "moon", buff.name);
    const meal = state.refeicao;
    if (meal) {
      entries.push({
        title: `Refeição: ${game.mealLabel(meal)}`,
        icon: `${this.icon(meal.id, "mealic")}<b>T${meal.tier} · ${shortTime(meal.t)}</b>`,
        className: "meal",
      });
    }
    add(game.overweight() > 0, "bag", `sobrecarregad${o}`, "bad");
    add(game.young && game.net?.connected, "shieldI", `Protegid${o}`);
    if (game.armed) {
      const picture = `golpe_${game.armed}`;
      const painted = this.uiR?.art?.has(picture);
      entries.push({
        title: SPECIALS[game.armed]?.name ?? game.armed,
        icon: painted ? `<img src="assets/icones/${picture}.webp" alt="" draggable="false">` : specialIcon(game.armed),
        ...(painted && { className: "sp-armed" }),
      });
    }
    return entries;
  },
});
