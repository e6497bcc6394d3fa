/*
 * Uses up scrolls from the inventory. An index leads to a stack, the stack's item type picks one
 * of two helpers, and each helper runs through its refusals before it changes anything. The scroll
 * is removed only once the cap has risen or the spell has been added, so a refused scroll stays in
 * the bag. Casting straight from a scroll is handed on to `castSpell`.
 */
import { feature } from "../../base/feature";
import { DENIED, QUIET, REFUSAL } from "../../base/text-colors";
import { ITEMS, SKILL_MAX, SKILLS, SPELLS, spellTier } from "../../data/index";
import type { Game } from "../../game/types";

/** Scrolls: spells to learn or to cast at once, and those that raise a skill's cap. */

/** Highest cap that scrolls reach, and what one of them adds. */
const HIGHEST = 120;
const STEP = 5;

export const scrollOps = feature({
  learnScroll(index: number): void {
    const stack = this.state.inv[index];
    const item = ITEMS[stack?.id ?? ""];
    if (!stack || !item || !this.me.alive) return;
    if (item.type === "power") raiseCap(this, stack.id, item.skill ?? "");
    else if (item.type === "scroll") learn(this, stack.id, item.spell ?? "");
  },

  // Nothing is removed here: only the spell and the flag `true` are passed on.
  castScroll(index: number): void {
    const item = ITEMS[this.state.inv[index]?.id ?? ""];
    if (item?.type === "scroll" && item.spell) this.castSpell(item.spell, true);
  },
});

function raiseCap(game: Game, scroll: string, skill: string): void {
  const def = SKILLS[skill];
  if (!def) return;
  const { skillMax } = game.state;
  const cap = skillMax[skill] ?? SKILL_MAX;
  // A skill without an entry of its own starts from SKILL_MAX. At 115 a scroll still works and
  // gives 120; the next one is refused and kept.
  if (cap >= HIGHEST) {
    game.ui.log("Essa skill já está no limite máximo (120).", REFUSAL);
    return;
  }
  skillMax[skill] = cap + STEP;
  game.removeItem(scroll, 1);
  game.ui.toast(`${def.name}: limite ${cap + STEP}!`);
  game.sound.play("skill");
}

function learn(game: Game, scroll: string, id: string): void {
  const spell = SPELLS[id];
  if (!spell) return;
  const { ui, state } = game;
  const tier = spellTier(spell.c);
  // The order decides which message is seen: no book, then a known spell, then too low a book. A
  // book of tier 3 takes spells up to and including tier 3.
  if (!game.hasBook()) ui.log("Você precisa de um grimório para guardar o feitiço.", DENIED);
  else if (game.knows(id)) ui.log("Seu grimório já contém essa magia.", QUIET);
  else if (game.bookTier() < tier)
    ui.log(`${spell.name} é magia T${tier}: precisa de um grimório T${tier} ou melhor.`, REFUSAL);
  else {
    state.spells.push(id);
    game.removeItem(scroll, 1);
    ui.log(`A magia ${spell.name} foi adicionada ao seu grimório.`, "#c8b0ff");
    game.sound.play("craft");
    ui.refresh();
  }
}
