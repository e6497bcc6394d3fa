import { Vector3 } from "three";
import { feature } from "../../base/feature";
import { randBetween } from "../../base/random";
import { MELEE_MANA, PVP, PVP_LUTA, SPECIALS } from "../../data/index";
import type { ItemPiece } from "../../data/types";
import type { Game } from "../../game/types";
import { chestOf } from "../aim";
import { isBehindWall } from "../creature/finding-ways";
import { CRIT, critChance, throughArmor } from "../rules/formulas";
import type { Blow, CombatTarget, HitOptions, SelectedTarget } from "../types";

/** How the player's blows land. The order of the draws is part of the rule. */

const GOLD = 0xffd27a;

const _over = new Vector3();

/** What a blow was begun with: a shot keeps it, whatever the hand holds when it lands. */
export interface Arm {
  piece: ItemPiece | null;
  skill: string;
  ranged: boolean;
  range: readonly [number, number];
  /** Damage that the ammunition adds. */
  bonus: number;
}

export function armOf(game: Game): Arm {
  const ranged = !!game.weaponDef().ranged;
  return {
    piece: game.state.equip.weapon ?? null,
    skill: game.weaponSkillKey(),
    ranged,
    range: game.dmgRange(),
    bonus: ranged ? game.ammoBonus || 0 : 0,
  };
}

/** The armed move that waits for a hit to land; instant ones never do. */
function armedMove(game: Game): string | null {
  const id = game.armed;
  return id && SPECIALS[id] && !SPECIALS[id].inst ? id : null;
}

const canPay = (game: Game, id: string): boolean => game.state.mana >= (SPECIALS[id]?.mana ?? 0);

export const strikeOps = feature({
  /** Seconds left of slow motion. */
  hitStop: 0,

  resolvePlayerHit(target: CombatTarget): void {
    if (!target?.alive || !this.me.alive) return;
    const arm = armOf(this);
    if (arm.ranged) shoot(this, target, arm);
    else strike(this, target, arm);
  },

  hurtCreature(target: CombatTarget, amount: number, options?: HitOptions): void {
    if (!target.alive || target.decor || isBehindWall(target, this.pos)) return;
    if (!this.target?.alive) this.target = target as SelectedTarget;
    if (options?.crit) this.camShake = 0.15;
    target.takeDamage?.(amount, this.me, options);
  },
});

/** Looses a shot that follows its target and strikes on arrival. */
function shoot(game: Game, target: CombatTarget, arm: Arm): void {
  const { pos, fx } = game;
  const from = { x: pos.x, y: pos.y + (game.mount ? 2.4 : 1.5), z: pos.z };
  const to = chestOf(target.pos);
  const onHit = (): void => strike(game, target, arm);
  const piercing = armedMove(game) === "tiro_perfurante" && canPay(game, "tiro_perfurante");
  if (piercing) game.specialShow("tiro_perfurante"); // the shot is seen now, the hit when it lands
  fx.projectile({ from, to, speed: piercing ? 60 : 42, arrow: true, size: 0.5, trail: piercing ? GOLD : null, onHit });
}

/**
 * One strike: the first of a blow, or a further one of a special move at a part of the damage.
 * Only the first gives mana and carries a special move.
 */
export function strike(game: Game, target: CombatTarget, arm: Arm, first = true, factor = 1): void {
  if (!target.alive || !game.me.alive) return;
  const { state, sound } = game;
  const { level } = target.def;
  const remote = !!target.isRemote;
  const move = first ? armedMove(game) : null;
  const chance = game.hitChance(game.skill(arm.skill), level) + (move === "tiro_movel" ? 0.1 : 0);
  game.gainSkill(arm.skill, level);
  game.gainSkill("taticas", level);
  if (Math.random() > chance) {
    game.ui.floatText(over(target), "errou", "#cccccc");
    sound.play("swing", { vol: 0.35, rate: 1.3 });
    return;
  }
  game.gainSkill("anatomia", level);
  if (!remote) {
    if (first && !arm.ranged) state.mana = Math.min(game.maxMana, state.mana + MELEE_MANA);
    if (Math.random() < 0.04 && state.equip.weapon === arm.piece) game.wearEquip("weapon", 1);
  }

  const blow: Blow = {
    damage: (randBetween(...arm.range) + arm.bonus) * factor,
    armor: target.def.armor,
  };
  const crit = Math.random() < critChance(game.skill("anatomia"));
  if (crit) {
    blow.damage *= CRIT;
    game.hitStop = 0.07;
  }
  if (move && canPay(game, move) && (!remote || worksOnPlayers(move, arm))) useMove(game, move, target, blow);
  blow.damage *= throughArmor(blow.armor) * (remote ? PVP.melee : 1);

  const options: HitOptions = { crit };
  if (blow.sp) options.sp = blow.sp;
  if (remote && arm.skill === "luta") options.lt = 1;
  game.hurtCreature(target, blow.damage, options);
}

const worksOnPlayers = (move: string, arm: Arm): boolean =>
  PVP.specials.includes(move) || (arm.skill === "luta" && PVP_LUTA.specials.includes(move));

function useMove(game: Game, move: string, target: CombatTarget, blow: Blow): void {
  const def = SPECIALS[move];
  if (!def) return;
  game.state.mana -= def.mana;
  game.armed = null;
  game.ui.floatText(_over.set(target.pos.x, target.pos.y + 0.4, target.pos.z), def.name, "#ffd27a");
  game.specialShow(move, target.pos);
  game.specialHit(move, target, blow);
}

const over = (target: CombatTarget): Vector3 =>
  target.headPos?.(_over) ?? _over.set(target.pos.x, target.pos.y + 2, target.pos.z);
