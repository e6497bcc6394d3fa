/*
 * Shows and works the player's hotbar, which is kept in his state separately for each fighting
 * style. A slot holds an entry tagged with its kind, and that tag picks the function: from SHOW
 * for what the button displays, from PRESS for what it does. Both ways go through the hotbar
 * getter, so a change of weapon can change the whole bar.
 */
import { feature } from "../../base/feature";
import { DENIED } from "../../base/text-colors";
import { ITEMS, SKILLS, SPELLS, spellTier } from "../../data/index";
import type { Game } from "../game";
import { combatStyle } from "../rules/gear";
import { defaultHotbar } from "../rules/hotbar-defaults";
import type { Hotbar, HotbarEntry, HotbarState } from "../types";

type EntryOf<T extends HotbarEntry["t"]> = Extract<HotbarEntry, { t: T }>;
/**
 * Mapped over the tags, so a new kind of entry does not compile until it has a function here; the
 * same goes for Pressed.
 */
type Shown = { [T in HotbarEntry["t"]]: (game: Game, entry: EntryOf<T>) => HotbarState };
type Pressed = { [T in HotbarEntry["t"]]: (game: Game, entry: EntryOf<T>) => void };

/** What a button of each kind shows. */
const SHOW: Shown = {
  special(game, { i }) {
    const special = game.specialState(i);
    if (!special) return { kind: "special", label: "—", usable: false };
    const { id, def, ok, locked, armed, active } = special;
    return {
      kind: "special",
      id,
      label: def.name,
      usable: ok,
      cd: Math.max(0, special.cd),
      armed: armed || active,
      locked,
    };
  },
  spell(game, { id }) {
    const spell = SPELLS[id];
    if (!spell) return { kind: "spell", id, label: "?", usable: false };
    // A spell that is ready still shows as unusable when the player does not know it or his book
    // is of too low a tier.
    const usable = game.spellState(id).ok && game.knows(id) && game.bookTier() >= spellTier(spell.c);
    return {
      kind: "spell",
      id,
      label: spell.name,
      usable,
      circle: spell.c,
      color: spell.color,
      casting: game.cast?.id === id,
    };
  },
  item(game, { id }) {
    const count = game.countItem(id);
    return {
      kind: "item",
      id,
      label: ITEMS[id]?.name ?? "?",
      usable: count > 0,
      count,
      busy: id === "bandagem" && !!game.bandage,
    };
  },
  skill(game, { id }) {
    // Skills other than these three come out as false.
    const active =
      id === "esconder" ? game.hidden : id === "meditacao" ? game.meditating : id === "domar" && !!game.status.taming;
    return { kind: "skill", id, label: SKILLS[id]?.name ?? "?", usable: !game.state.ghost, active };
  },
  pets(game) {
    const count = game.pets.filter((pet) => pet.alive).length;
    return { kind: "pets", label: "Animais", usable: true, count };
  },
};

const PRESS: Pressed = {
  special: (game, { i }) => game.armSpecial(i),
  spell: (game, { id }) => game.castSpell(id),
  item(game, { id }) {
    // Takes the first entry with this id; -1 means none, while 0 is a proper place in the bag.
    const index = game.state.inv.findIndex((entry) => entry.id === id);
    if (index < 0) game.ui.log(`Sem ${ITEMS[id]?.name ?? "?"}.`, DENIED);
    else game.useItem(index);
  },
  skill: (game, { id }) => game.useSkill(id),
  pets: (game) => game.ui.openPanel("pets"),
};

export const hotbarOps = feature({
  /** The fighting style of the weapon in hand: each has a hotbar of its own. */
  styleKey(): string {
    return combatStyle(this.state.equip.weapon);
  },

  /** The current style's hotbar. The first look makes it, and from then on it is the player's. */
  get hotbar(): Hotbar {
    const style = this.styleKey();
    this.state.hotbars ??= {};
    const bars = this.state.hotbars;
    // Stored, not just returned, so that setHotbar writes into the player's own bar. Even a plain
    // read can therefore change the state.
    bars[style] ??= defaultHotbar(style, this.state);
    return bars[style];
  },

  setHotbar(slot: number, entry: HotbarEntry | null): void {
    this.hotbar[slot] = entry;
    this.ui.refresh();
    this.ui.buildHotbar?.();
  },

  hotbarState(slot: number): HotbarState | null {
    const entry = this.hotbar[slot];
    if (!entry) return null;
    // The compiler cannot tie the function to the entry's kind; the cast holds because the entry's
    // own tag has picked it.
    return (SHOW[entry.t] as (game: Game, entry: HotbarEntry) => HotbarState)(this, entry);
  },

  useHotbar(slot: number): void {
    const entry = this.hotbar[slot];
    // A dead player's buttons do nothing, though hotbarState still shows them.
    if (!entry || !this.me.alive) return;
    this.sound.resume();
    (PRESS[entry.t] as (game: Game, entry: HotbarEntry) => void)(this, entry);
  },
});
