/*
 * Builds the markup of the skills panel and wires its buttons. The tab that subTab reports picks
 * one group, whose skills become cards; a detail card stands above them when cardInfo names a
 * skill. Values, caps and locks are read from the game at each rendering, so the markup keeps no
 * state of its own. bindSkills then turns clicks on the cards into setLock or useSkill.
 */
import { decimal, escapeHtml } from "../../../base/text";
import {
  ACTIVE_SKILLS,
  ITEMS,
  SKILL_DESC,
  SKILL_MAX,
  SKILL_RANKS,
  SKILL_TRAIN,
  SKILLS,
  STAT_LABEL,
  STAT_MAX,
} from "../../../data";
import type { SkillDef } from "../../../data/types";
import type { Game } from "../../../game/types";
import { hudFeature } from "../../hud/feature";
import { ICONS, type IconKey } from "../../icons/icon-set";
import { data, onData } from "../../markup";

/**
 * Keys must match the group names in SKILLS letter for letter; a group without an entry gets the
 * star in htmlSkills.
 */
const GROUP_ICONS: { readonly [group: string]: IconKey | undefined } = {
  Combate: "sword",
  Magia: "book",
  Animais: "paw",
  Furtividade: "moon",
  Coleta: "pick",
  Produção: "anvil",
};

const HINT = `Cada skill vai até 100 (Grão-Mestre); Pergaminhos de Poder elevam até 120. Não há teto total: com tempo, um personagem domina todas. Atributos: treino até ${STAT_MAX}; com joias/manto (+10) e Grão-Mestre (+1 por skill em 100, até +5), até 140; magias e poções por cima, uma de cada vez. ▲ sobe · ● travada.`;

/** Skill ids by group, both in the catalogue's order. */
const GROUPS = new Map<string, string[]>();
for (const [id, { group }] of Object.entries(SKILLS) as [string, SkillDef][])
  GROUPS.set(group, [...(GROUPS.get(group) ?? []), id]);

/**
 * The first rank whose threshold the value reaches wins, so SKILL_RANKS has to run from the
 * highest threshold down; in rising order a low rank would match first. A value below every
 * threshold is Iniciante.
 */
const rankOf = (value: number): string => SKILL_RANKS.find(([from]) => value >= from)?.[1] ?? "Iniciante";

const isLocked = ({ state }: Game, id: string): boolean => state.locks[id] === "lock";

/** The value and the cap of a skill. */
const standing = ({ state }: Game, id: string): { value: number; cap: number } => ({
  value: state.skills[id] ?? 0,
  cap: state.skillMax[id] ?? SKILL_MAX,
});

/** What the character can do, and how far it goes. */
export const skillsPanelOps = hudFeature({
  htmlSkills(): string {
    const { game } = this;
    if (!game) return "";
    const sum = (ids: readonly string[]): number => ids.reduce((n, id) => n + game.skill(id), 0);
    const tabs = [...GROUPS].map(
      ([group, ids]) => [group, group, ICONS[GROUP_ICONS[group] ?? "star"], String(Math.round(sum(ids)))] as const,
    );
    const group = this.subTab(tabs) ?? "";
    const [str, dex, int] = (["str", "dex", "int"] as const).map((stat) => Math.floor(game.stat(stat)));
    const details = (["str", "dex", "int"] as const).map((stat) => `<span>${escapeHtml(this.statDetail(stat))}</span>`);
    return (
      `<div class="abhead"><div><i>${escapeHtml(game.title())}</i> · Total <b>${decimal(game.skillTotal())}</b>` +
      ` · FOR <b>${str}</b> DES <b>${dex}</b> INT <b>${int}</b></div><div class="abstats">${details.join("")}</div></div>` +
      `<p class="hint">${HINT}</p>${trainRate(game)}${this.cardInfoHtml()}${this.tabsHtml(tabs, group)}` +
      `<div class="cards">${(GROUPS.get(group) ?? []).map((id) => this.skillCardHtml(game, id)).join("")}</div>`
    );
  },

  skillCardHtml(game: Game, id: string): string {
    const { value, cap } = standing(game, id);
    const [text, icon] = SKILL_DESC[id] ?? ["", "star"];
    const locked = isLocked(game, id);
    // The use mark serves twice: bindSkills listens for its click, and dragSource in the drag code
    // finds the skill by it. A skill outside ACTIVE_SKILLS can therefore be neither used nor
    // dragged from here.
    const use = ACTIVE_SKILLS.includes(id)
      ? `<button type="button" class="btn cuse"${data("use", id)}>Usar</button>`
      : "";
    // The bar is measured against the skill's own cap and not against 100: 60 of 120 fills 50.0%.
    // Math.min keeps a value above its cap from overrunning the bar. The gm look starts at 100
    // whatever the cap.
    return (
      `<div class="card sk${value >= 100 ? " gm" : ""}"><span class="cic">${this.artIcon(`skill_${id}`, icon)}</span>` +
      `<div class="ctext"><div class="cname"><b>${escapeHtml(SKILLS[id]?.name)}</b><small>${rankOf(value)}</small></div>` +
      `<div class="cd">${escapeHtml(text)}</div>` +
      `<div class="cbar"><i style="width:${Math.min(100, (value / cap) * 100).toFixed(1)}%"></i><span>${decimal(value)} / ${cap}</span></div></div>` +
      `<div class="cside"><button type="button" class="cinfo"${data("info", `sk:${id}`)} title="Mais informações" aria-label="Mais informações">?</button>` +
      `<button type="button" class="lock ${locked ? "lock" : "up"}"${data("sk", id)} title="${locked ? "Travada: não sobe" : "Sobe com o uso"}">${locked ? "●" : "▲"}</button></div>${use}</div>`
    );
  },

  /** The card of one skill in full, above the others. */
  cardInfoHtml(): string {
    const { game, cardInfo } = this;
    // Only a cardInfo with the prefix sk: is answered here, so sk:domar gives domar. An id that
    // SKILLS does not know ends in empty markup below.
    const id = cardInfo?.startsWith("sk:") ? cardInfo.slice(3) : "";
    const skill = SKILLS[id];
    if (!game || !skill) return "";
    const { value, cap } = standing(game, id);
    const [text, icon] = SKILL_DESC[id] ?? ["", "star"];
    // A cap above SKILL_MAX has been raised already, so the number itself is shown. Otherwise the
    // catalogue decides: an item named poder_ plus the id means that the skill can still be
    // raised, and without one the limit reads 100.
    const limit =
      cap > SKILL_MAX
        ? `${cap} (Pergaminho de Poder)`
        : ITEMS[`poder_${id}`]
          ? "100 · Pergaminho de Poder leva até 120"
          : "100";
    const rows: [string, string][] = [
      ["Como treinar", SKILL_TRAIN[id] ?? "—"],
      ["Atributo que sobe junto", STAT_LABEL[skill.stat]],
      ["Grupo", skill.group],
      ["Título", skill.title],
      ["Limite", limit],
      ["Estado", isLocked(game, id) ? "Travada (não sobe)" : "Subindo com o uso"],
    ];
    if (ACTIVE_SKILLS.includes(id)) rows.push(["Ativa", 'Tem botão "Usar"']);
    return (
      `<div class="cdetail"><button type="button" class="cdclose" title="Fechar" aria-label="Fechar">${ICONS.close}</button>` +
      `<div class="cdhead"><span class="cic">${this.artIcon(`skill_${id}`, icon)}</span><div><b>${escapeHtml(skill.name)}</b>` +
      `<small>${rankOf(value)} · ${decimal(value)} / ${cap}</small><div class="cd">${escapeHtml(text)}</div></div></div>` +
      `<dl>${rows.map(([name, is]) => `<dt>${name}</dt><dd>${escapeHtml(is)}</dd>`).join("")}</dl></div>`
    );
  },

  bindSkills(panel: HTMLElement): void {
    const { game } = this;
    if (!game) return;
    // The lock is read again at the click and not taken from the markup, so the request is the
    // opposite of what holds at that moment.
    onData(panel, "sk", (id) => game.setLock(id, isLocked(game, id) ? "up" : "lock"));
    onData(panel, "use", (id) => {
      // A drag that began on this button can end in a click too, which must not use the skill.
      if (this.justDragged) return;
      this.closePanel();
      game.useSkill(id);
    });
  },
});

/** Said only where training is faster or slower than usual. */
function trainRate(game: Game): string {
  const skills = game.trainRate("skillRate");
  const stats = game.trainRate("statRate");
  if (skills === 1 && stats === 1) return "";
  const where = game.net?.connected && game.netCfg ? "servidor de testes" : "teste offline (/rate 1 volta ao normal)";
  // Stats are named only where they differ: rates 3 and 3 give ×3, rates 3 and 2 give ×3
  // (atributos ×2).
  const both = stats === skills ? "" : ` (atributos ×${stats})`;
  return `<p id="trainrate" class="hint gold">Ritmo de treino ×${skills}${both} · ${where}</p>`;
}
