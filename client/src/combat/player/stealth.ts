/*
 * Lets the player hide by a chance draw and ends his hiding again. tryHide draws against his
 * skill, stealthStep draws anew as he walks, and breakHide ends hiding and invisibility together.
 * They change `hidden` through setHidden, which also sets the ghost materials and the creatures'
 * targets.
 */
import { feature } from "../../base/feature";
import { clamp } from "../../base/numbers";
import { FAILURE, REFUSAL } from "../../base/text-colors";
import type { Game } from "../../game/types";
import { search } from "../creature/states";

/** Hiding, and sneaking about. */

const wildWithin = (game: Game, radius: number, hunting: boolean): boolean =>
  game.creatures.some(
    (creature) =>
      creature.alive &&
      !creature.isPet &&
      (!hunting || creature.target === game.me) &&
      creature.pos.distanceTo(game.pos) <= radius,
  );

export const stealthOps = feature({
  hidden: false,

  setHidden(on: boolean, reason?: string): void {
    if (on === this.hidden) return;
    this.hidden = on;
    this.applyGhostMats(on || !!this.state.ghost || (this.status.invis ?? 0) > 0);
    if (!on) {
      if (reason !== "quiet") this.ui.log(`Você foi revelad${this.o}!`, REFUSAL);
      return;
    }
    for (const creature of this.creatures) {
      if (creature.target !== this.me) continue;
      // The target is dropped for dead creatures and pets too, but just the living wild ones begin
      // a search.
      creature.target = null;
      if (creature.alive && !creature.isPet) search(creature);
    }
  },

  tryHide(): void {
    if (this.hidden || !this.me.alive) return;
    const threatened = wildWithin(this, 4, true);
    const skill = this.skill("esconder");
    // At skill 50 the chance is 0.5, or 0.15 with a hunter within 4 m; at skill 20 the hunter
    // brings it down to the floor of 0.02.
    const chance = clamp(skill / 100 - (threatened ? 0.35 : 0), 0.02, 0.98);
    if (threatened) this.gainSkill("esconder", skill + 10, 2);
    else this.gainSkill("esconder", 30);
    if (Math.random() < chance) {
      this.setHidden(true);
      this.ui.log("Você se escondeu nas sombras.", "#a0a0c0");
    } else this.ui.log("Você não conseguiu se esconder.", FAILURE);
  },

  breakHide(): void {
    if (this.hidden) this.setHidden(false);
    if (!((this.status.invis ?? 0) > 0)) return;
    this.status.invis = 0;
    this.applyGhostMats(!!this.state.ghost);
  },

  /** After every two metres walked in hiding. */
  stealthStep(): void {
    if (!this.hidden) return;
    const skill = this.skill("furtividade");
    if (this.skill("esconder") < 30 && skill < 1) {
      this.setHidden(false);
      return;
    }
    this.gainSkill("furtividade", wildWithin(this, 14, false) ? skill + 10 : 40);
    // Skill 55 stays hidden with a chance of 0.7; from about 86 on the cap of 0.98 holds.
    if (Math.random() >= clamp(0.2 + skill / 110, 0, 0.98)) this.setHidden(false);
  },
});
