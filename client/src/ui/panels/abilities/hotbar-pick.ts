/*
 * Builds the panel that offers what one hotbar button can hold, and stores the choice. Each offer
 * is a button that carries its complete hotbar entry as JSON in a data attribute. A tap reads that
 * entry back and hands it to the game with the button's number, so the binding needs no knowledge
 * of the lists.
 */
import { escapeHtml } from "../../../base/text";
import { ACTIVE_SKILLS, SKILLS, SPECIALS, SPELLS } from "../../../data";
import { nameOfItem } from "../../../data/names";
import type { Game, HotbarEntry } from "../../../game/types";
import { hudFeature } from "../../hud/feature";
import type { Hud } from "../../hud/hud";
import { SKILL_ICONS } from "../../icons/action-icons";
import { ICONS, specialIcon } from "../../icons/icon-set";
import { hudPicture } from "../../icons/pictures";
import { data, onData } from "../../markup";

/**
 * The position is the slot number asked of the game, so the order matters beyond the wording.
 */
const SLOT_NAMES = ["primário", "secundário", "mestre, skill 90"];

/** Offered whether carried or not: the button waits for them. */
const GOODS = [
  ...["bandagem", "pocao_vida", "pocao_vida_maior", "pocao_mana", "pocao_cura"],
  ...["peixe_assado", "carne_assada", "ensopado", "pao"],
];

/**
 * `data` escapes the JSON, whose quotes would otherwise end the attribute; the browser undoes this
 * on reading. The icon goes in as ready markup, only the label is escaped.
 */
const choice = (icon: string, label: string, entry: HotbarEntry): string =>
  `<button type="button" class="hpick"${data("entry", JSON.stringify(entry))}><i>${icon}</i><span>${escapeHtml(label)}</span></button>`;

/**
 * The keys must match the tab ids in `htmlHotbarPick`; a tab without a list shows an empty panel.
 */
const LISTS: { readonly [tab: string]: ((hud: Hud, game: Game) => string[]) | undefined } = {
  golpes: (hud, game) =>
    SLOT_NAMES.flatMap((slot, i) => {
      const id = game.specialFor(i);
      // An empty slot offers nothing: `flatMap` drops the empty list.
      if (!id) return [];
      const picture = `golpe_${id}`;
      const icon = hud.uiR?.art?.has(picture) ? hud.artIcon(picture, "sword") : specialIcon(id);
      // The entry keeps the slot's number and not the id of the special that fills it now.
      return [choice(icon, `${SPECIALS[id]?.name} (${slot})`, { t: "special", i })];
    }),
  magias: (hud, { state }) =>
    state.spells.length
      ? state.spells.map((id) => choice(hud.spellIcon(id), SPELLS[id]?.name ?? id, { t: "spell", id }))
      : [`<p class="muted">Nenhuma magia no grimório.</p>`],
  itens: (hud) => GOODS.map((id) => choice(hud.icon(id, "micon"), nameOfItem(id), { t: "item", id })),
  skills: (hud) => [
    ...ACTIVE_SKILLS.map((id) =>
      choice(hud.artIcon(`skill_${id}`, SKILL_ICONS[id] ?? "star"), SKILLS[id]?.name ?? id, { t: "skill", id }),
    ),
    choice(hudPicture("assets/ui/hud/menu_pets.webp", "paw"), "Painel de animais", { t: "pets" }),
  ],
};

/** All that can lie on one button of the hotbar. */
export const hotbarPickOps = hudFeature({
  htmlHotbarPick(): string {
    const { game } = this;
    if (!game) return "";
    const tabs = [
      ["golpes", "Golpes", ICONS.sword],
      ["magias", "Magias", ICONS.book, String(game.state.spells.length)],
      ["itens", "Itens", ICONS.potion],
      ["skills", "Skills", ICONS.star],
    ] as const;
    // The result may be undefined; an empty tab name then finds no list.
    const tab = this.subTab(tabs) ?? "";
    return `${this.tabsHtml(tabs, tab)}<div class="hpicks">${(LISTS[tab]?.(this, game) ?? []).join("")}</div>`;
  },

  bindHotbarPick(panel: HTMLElement): void {
    onData(panel, "entry", (entry) => {
      // `panelArg` is the number of the hotbar button being filled, read before the panel closes.
      // The parsed entry is not checked and relies on `choice` having written it.
      this.game?.setHotbar(Number(this.panelArg), JSON.parse(entry) as HotbarEntry);
      this.closePanel();
    });
  },
});
