/*
 * Reads the player's real book, known spells and reagents, but refuses all casting. `spellState`
 * gives `ok: false` whatever he owns, the cast and learn actions show the hint, and the ticks do
 * nothing.
 */
import { feature, fresh } from "../../base/feature";
import type { CastState, FireField, SpellButtonState } from "../../combat/types";
import { CIRCLE_MANA, SPELLS } from "../../data/index";
import { notYet } from "./not-yet";

/** Until spells can be cast: the book is real, the casting is not. */
export const spellOps = feature({
  cast: null as CastState | null,
  castCD: 0,
  fields: fresh((): FireField[] => []),

  bookTier(): number {
    return this.toolTier("magia");
  },
  hasBook(): boolean {
    return this.bookTier() > 0;
  },
  knows(spell: string): boolean {
    return this.state.spells.includes(spell);
  },
  hasRegs(spell: string): boolean {
    // An unknown spell, or one without reagents, gives an empty list, and `every` on an empty list
    // is true.
    const regs = SPELLS[spell]?.regs ?? {};
    return Object.entries(regs).every(([id, n]) => this.countItem(id) >= n);
  },
  castChance(_spell: string, _fromScroll = false): number {
    return 0;
  },
  spellState(spell: string): SpellButtonState {
    // An unknown spell is priced from entry 1 of `CIRCLE_MANA`, and a missing entry there gives 0
    // mana.
    return { ok: false, regs: this.hasRegs(spell), mana: CIRCLE_MANA[SPELLS[spell]?.c ?? 1] ?? 0 };
  },
  castSpell(_spell: string, _fromScroll = false): void {
    notYet(this);
  },
  castScroll(_index: number): void {
    notYet(this);
  },
  learnScroll(_index: number): void {
    notYet(this);
  },
  fizzle(_message?: string): void {
    this.cast = null;
  },
  castTick(_dt: number): void {},
  fieldsTick(_dt: number): void {},
  /** The spells of creatures, too, are still to come. */
  creatureCast(_creature: unknown, _target: unknown, _spell: string): void {},
});
