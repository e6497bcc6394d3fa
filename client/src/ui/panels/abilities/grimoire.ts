/*
 * Builds the spellbook panel as an HTML string and binds its taps. The head shows skill, mana and
 * the reagents carried; under it come the tabs of the eight circles, a line about the chosen
 * circle and one card for each of its spells. The cards carry their spell id in a data attribute,
 * which is how a tap finds the spell to cast. Names go through escaping before they enter the
 * markup.
 */
import { colorHex, decimal, escapeHtml } from "../../../base/text";
import { CIRCLE_MANA, CIRCLE_NAMES, SPELLS, spellTier, TIERS } from "../../../data";
import { nameOfItem } from "../../../data/names";
import type { SpellDef } from "../../../data/types";
import type { Game } from "../../../game/types";
import { hudFeature } from "../../hud/feature";
import { data, onData } from "../../markup";

const NO_BOOK =
  "Você não tem um grimório. A Maga Selene vende grimórios, reagentes e pergaminhos (perto da mesa de alquimia).";

/**
 * Fixed order of the reagent row. A reagent stays in it at a count of 0, only marked, so the row
 * does not jump as stocks change.
 */
const REAGENT_ORDER = [
  ...["perola_negra", "musgo_sangue", "alho", "ginseng"],
  ...["mandragora", "erva_moura", "seda_aranha", "cinza_sulfurosa"],
];

/** Spell ids by circle, in the catalogue's order. */
const CIRCLES: readonly string[][] = Array.from({ length: 8 }, (_, i) =>
  Object.keys(SPELLS).filter((id) => SPELLS[id]?.c === i + 1),
);

/**
 * A tier without an entry falls back to white.
 */
const tierHex = (tier: number): string => colorHex(TIERS[tier]?.color ?? 0xffffff);

const reagentName = (id: string): string => escapeHtml(nameOfItem(id));

/** The spellbook: a tap casts, a drag puts a spell on the hotbar. */
export const grimoirePanelOps = hudFeature({
  htmlBook(): string {
    const { game } = this;
    if (!game) return "";
    if (!game.hasBook()) return `<p class="muted">${NO_BOOK}</p>`;
    // Counts what the player knows of one circle; the tab shows this number.
    const known = (ids: readonly string[]): number => ids.filter((id) => game.knows(id)).length;
    const tabs = CIRCLES.map(
      (ids, i) =>
        [
          String(i + 1),
          `${i + 1}º`,
          `<i class="tdot" style="background:${tierHex(spellTier(i + 1))}"></i>`,
          String(known(ids)),
        ] as const,
    );
    // The first known spell in the catalogue's order gives the tab proposed at the start: if it is
    // of circle 3, that is "3". Without a known spell it is "1".
    const first = Object.keys(SPELLS).find((id) => game.knows(id));
    // Tab ids are strings counted from 1, while `CIRCLES` counts from 0; hence the `circle - 1`
    // below.
    const circle = Number(this.subTab(tabs, String(SPELLS[first ?? ""]?.c ?? 1)));
    const reagents = REAGENT_ORDER.map((id) => {
      const count = game.countItem(id);
      return (
        `<button type="button" class="reg${count ? "" : " no"}"${data("ajopen", `it:${id}`)} ` +
        `title="${reagentName(id)}: toque para ver onde achar">${this.icon(id, "micon")}<b>${count}</b></button>`
      );
    });
    return (
      `<div class="abhead bkhead"><div>Magia <b>${decimal(game.skill("magia"))}</b> · ` +
      `Mana <b>${Math.round(game.state.mana)}/${game.maxMana}</b></div><div class="regs">${reagents.join("")}</div></div>` +
      `<p class="hint">Toque numa magia para conjurar; segure um botão de atalho para colocá-la nele. Aprenda novas magias lendo pergaminhos. Avaliar Int. ${decimal(game.skill("avaliar"))}.</p>` +
      `${this.tabsHtml(tabs, String(circle), "circ")}${circleLine(game, circle)}` +
      `<div class="cards">${(CIRCLES[circle - 1] ?? []).map((id) => this.spellCardHtml(game, id)).join("")}</div>`
    );
  },

  // The id must be in `SPELLS`, since the cast hides a missing entry and reading its reagents
  // would then throw. The ids from `CIRCLES` meet this.
  spellCardHtml(game: Game, id: string): string {
    const spell = SPELLS[id] as SpellDef;
    const known = game.knows(id);
    // Not knowing a spell outweighs lacking its reagents, so a card carries at most one of the two
    // marks.
    const look = known ? (game.hasRegs(id) ? "" : " noregs") : " unk";
    const regs = Object.entries(spell.regs).map(([reg, n]) => {
      // Marks each reagent by itself: 1 carried where 2 are needed is short, though other reagents
      // may suffice.
      const short = game.countItem(reg) < n ? " no" : "";
      return `<i class="creg${short}" title="${reagentName(reg)}">${this.icon(reg, "micon")}</i>`;
    });
    const name = escapeHtml(spell.name);
    // An unknown spell keeps the attribute but with an empty value, which `bindBook` takes as
    // nothing to cast.
    return (
      `<div class="card mg${look}"${data("spell", known ? id : "")} style="--sc:${colorHex(spell.color)}">` +
      `<span class="cic">${this.spellIcon(id)}</span><div class="ctext"><div class="cname"><b>${name}</b>` +
      `<small>${known ? `${CIRCLE_MANA[spell.c]} de mana` : "não aprendida"}</small></div>` +
      `<div class="cd">${escapeHtml(this.spellText(spell))}</div><div class="cregs">${regs.join("")}</div></div>` +
      `<div class="cside"><button type="button" class="cinfo"${data("ajopen", `mg:${id}`)} ` +
      `title="Detalhes: reagentes, onde achar e como aprender" aria-label="Detalhes de ${name}">?</button></div></div>`
    );
  },

  bindBook(panel: HTMLElement): void {
    onData(panel, "spell", (id) => {
      // A drag onto the hotbar can end in a click on the card, which must not cast as well.
      if (!id || this.justDragged) return;
      this.closePanel();
      this.game?.castSpell(id);
    });
  },
});

function circleLine(game: Game, circle: number): string {
  const tier = spellTier(circle);
  // The circle's first spell speaks for the whole circle in the chance shown.
  const first = CIRCLES[circle - 1]?.[0] ?? "";
  // The chance comes as a share of one: 0.734 is shown as 73%.
  const chance = Math.round(100 * game.castChance(first));
  // A book below the circle's tier only marks the note about the tier needed; the line itself is
  // still shown.
  const low = game.bookTier() < tier ? ` class="no"` : "";
  return (
    `<p class="bkcircle">${CIRCLE_NAMES[circle]} círculo · <b style="color:${tierHex(tier)}">T${tier}</b>` +
    `<span${low}> (grimório T${tier}+)</span> · mana ${CIRCLE_MANA[circle]} · chance ${chance}%</p>`
  );
}
