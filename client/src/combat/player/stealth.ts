import { clamp } from "../../base/numbers";
import type { Game } from "../../game/types";
import { search } from "../creature/states";
import { feature } from "../feature";
import type { Creature } from "../types";

/** Hiding, sneaking, and the skills that are used with a button. */

const wildWithin = (game: Game, radius: number, hunting: boolean): boolean =>
  game.creatures.some(
    (creature) =>
      creature.alive &&
      !creature.isPet &&
      (!hunting || creature.target === game.me) &&
      creature.pos.distanceTo(game.pos) <= radius,
  );

/** [level above which it holds, word]. */
const WITS = [
  [80, "genial"],
  [50, "esperto"],
  [25, "mediano"],
] as const;

const USES: { readonly [skill: string]: ((game: Game) => void) | undefined } = {
  esconder: (game) => game.tryHide(),
  domar: (game) =>
    game.startTaming(chosen(game) ?? game.nearestCreature(6, (creature) => !!creature.def.tame && !creature.isPet)),
  conhecimento: (game) => game.animalLore(chosen(game) ?? game.nearestCreature(8)),
  meditacao: meditate,
  avaliar: judge,
};

export type StealthOps = typeof stealthOps;
export const stealthOps = feature({
  setHidden(on: boolean, reason?: string): void {
    if (on === this.hidden) return;
    this.hidden = on;
    this.applyGhostMats(on || !!this.state.ghost || (this.status.invis ?? 0) > 0);
    if (!on) {
      if (reason !== "quiet") this.ui.log("Você foi revelado!", "#ffb070");
      return;
    }
    for (const creature of this.creatures) {
      if (creature.target !== this.me) continue;
      creature.target = null;
      if (creature.alive && !creature.isPet) search(creature);
    }
  },

  tryHide(): void {
    if (this.hidden || !this.me.alive) return;
    const threatened = wildWithin(this, 4, true);
    const skill = this.skill("esconder");
    const chance = clamp(skill / 100 - (threatened ? 0.35 : 0), 0.02, 0.98);
    if (threatened) this.gainSkill("esconder", skill + 10, 2);
    else this.gainSkill("esconder", 30);
    if (Math.random() < chance) {
      this.setHidden(true);
      this.ui.log("Você se escondeu nas sombras.", "#a0a0c0");
    } else this.ui.log("Você não conseguiu se esconder.", "#ff9f70");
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
    if (Math.random() >= clamp(0.2 + skill / 110, 0, 0.98)) this.setHidden(false);
  },

  useSkill(id: string): void {
    if (Object.hasOwn(USES, id)) USES[id]?.(this);
  },
});

const chosen = ({ target }: Game): Creature | null => (target && !target.isRemote ? (target as Creature) : null);

function meditate(game: Game): void {
  if (game.metalArmor()) {
    game.ui.log("Sua armadura de metal atrapalha a concentração.", "#ffb070");
    return;
  }
  game.meditating = true;
  game.ui.log("Você entra em transe meditativo.", "#7fa7ff");
  game.gainSkill("meditacao", 50);
}

function judge(game: Game): void {
  const { target, ui } = game;
  if (!target) {
    ui.log("Escolha um alvo.", "#ffb070");
    return;
  }
  const { level } = target.def;
  const resist = "resist" in target.def ? target.def.resist : 0;
  game.gainSkill("avaliar", level);
  const wit = WITS.find(([above]) => level > above)?.[1] ?? "simplório";
  ui.log(`${target.name} parece ${wit}${resist ? ` · resistência mágica ${resist}` : ""}.`, "#c8b0ff");
}
