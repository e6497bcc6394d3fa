import { Vector3 } from "three";
import { feature } from "../../base/feature";
import { randBetween } from "../../base/random";
import type { Game } from "../../game/types";
import { isBehindWall } from "../creature/finding-ways";
import { throughArmor } from "../rules/formulas";
import type { CombatTarget, Creature, HitOptions } from "../types";

/** What all special moves do to those whom they strike. */

const AREA_STRIKE: HitOptions = { aoe: true };

const _over = new Vector3();

/** No move reaches farther, m. */
const FARTHEST = 20;

/** Whom a move can strike: neither pets nor scenery, and nobody behind a wall. Other players are not among the creatures. */
export const foesOf = (game: Game): Creature[] =>
  game.enemiesNear(game.pos, FARTHEST).filter((creature) => !isBehindWall(creature, game.pos));

export const harmOps = feature({
  /** Damage of a move that needs no roll. `armor` is the share of the creature's armour that counts. */
  specialDmg(creature: CombatTarget, factor: number, armor = 1): number {
    const { level, armor: worn = 0 } = creature.def;
    this.gainSkill(this.weaponSkillKey(), level);
    this.gainSkill("taticas", level);
    return randBetween(...this.dmgRange()) * factor * throughArmor(worn * armor);
  },

  /** False when it is immune. A server's creature always takes it: the server knows better. */
  stunCreature(creature: CombatTarget, seconds: number): boolean {
    const { status, pos } = creature;
    if ((status.stunImm ?? 0) > 0 && (creature.net === null || creature.net === undefined)) {
      this.ui.floatText(_over.set(pos.x, pos.y + 2.2, pos.z), "imune", "#cccccc");
      return false;
    }
    status.stun = Math.max(status.stun ?? 0, seconds);
    return true;
  },

  /** Whoever was struck and minded nobody yet turns on the player. */
  provoke(creature: CombatTarget): void {
    if (creature.target || creature.isRemote) return;
    creature.target = this.me;
    creature.state = "chase";
    creature.aggressive = true;
  },
});

/** One of several who are struck at once. States go on before the blow: a server hears of them with it. */
export function sweep(game: Game, creature: CombatTarget, factor: number, armor = 1): void {
  game.hurtCreature(creature, game.specialDmg(creature, factor, armor), AREA_STRIKE);
  if (creature.alive) game.provoke(creature);
}
