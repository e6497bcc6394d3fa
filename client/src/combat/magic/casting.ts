import { Vector3 } from "three";
import { feature } from "../../base/feature";
import { clamp01 } from "../../base/numbers";
import { nativeRandom } from "../../base/random";
import { DENIED, FAILURE, QUIET, REFUSAL } from "../../base/text-colors";
import { CIRCLE_MANA, SPELLS, spellTier } from "../../data/index";
import { nameOfItem } from "../../data/names";
import type { Range, SpellDef } from "../../data/types";
import type { Game } from "../../game/types";
import type { CastCircle } from "../../render/types";
import { isBehindWall } from "../creature/finding-ways";
import {
  type Caster,
  castChanceOf,
  castSeconds,
  difficultyOf,
  healingOf,
  powerOf,
  QUAKE,
  resistChance,
  spellStrength,
} from "../rules/magic";
import type { CastState, CombatTarget, SpellButtonState } from "../types";
import { carryOut } from "./kinds";

/** From the first word of a spell to its end. Nothing is spent before that. */

/** Seconds between the end of a cast and the next. */
export const CAST_COOLDOWN = 1;
/** The pose outlasts the cast: the spell leaves the hands as they are thrown forward. */
const THROW = 0.2;

/** The level of whoever has none. */
const MIDDLING = 50;

const RISING = { speed: 0.6, up: 1.8, gravity: -0.5, life: 0.9, spread: 0.9, size: 0.18, size1: 0.04 };
const PUFF = {
  blend: "normal",
  speed: 1,
  up: 0.8,
  gravity: -0.2,
  life: 0.9,
  spread: 0.5,
  size: 0.4,
  size1: 0.9,
  alpha: 0.5,
} as const;

const _over = new Vector3();

const manaOf = ({ c }: SpellDef): number => CIRCLE_MANA[c] ?? 0;

const scrollOf = (id: string): string => `perg_${id}`;

function casterOf(game: Game): Caster {
  return {
    magic: game.skill("magia"),
    evaluate: game.skill("avaliar"),
    int: game.stat("int"),
    staff: game.weaponDef().magic ?? 0,
    ride: game.rideBonus()?.spell ?? 0,
  };
}

/** One record for all buttons, filled anew at every question. */
const button: SpellButtonState = { ok: false, regs: false, mana: 0 };

export const castingOps = feature({
  cast: null as CastState | null,
  castCD: 0,
  /** The signs under the caster's feet. */
  castFx: null as CastCircle | null,

  /** Tier of the best spellbook; 0 without one. */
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
    const regs = SPELLS[spell]?.regs;
    for (const id in regs) if (this.countItem(id) < (regs[id] ?? 0)) return false;
    return true;
  },

  castChance(spell: string, fromScroll = false): number {
    const def = SPELLS[spell];
    return def ? castChanceOf(def.c, this.skill("magia"), this.weaponDef().magic ?? 0, fromScroll) : 0;
  },

  /** The record is reused at the next call: read it at once. */
  spellState(spell: string): SpellButtonState {
    const def = SPELLS[spell];
    button.regs = this.hasRegs(spell);
    button.mana = def ? manaOf(def) : 0;
    button.ok = !!def && !this.state.ghost && this.state.mana >= button.mana && button.regs && !this.cast;
    return button;
  },

  castSpell(id: string, fromScroll = false): void {
    const spell = SPELLS[id];
    if (!spell || !this.me.alive || this.cast || this.castCD > 0) return;
    const { ui, pos } = this;
    if ((this.status.para ?? 0) > 0) {
      ui.log(`Você está paralisad${this.o}!`, "#c8b0ff");
      return;
    }
    if (!fromScroll && !canRead(this, id, spell)) return;
    if (this.state.mana < manaOf(spell)) {
      this.hint("Sem mana", "#7fa7ff", 1);
      return;
    }
    const target = AIM[spell.target](this, spell);
    if (target === REFUSE) return;

    this.cancelAction();
    this.breakHide();
    const dur = castSeconds(spell.c, this.skill("magia"));
    this.cast = { id, t: 0, dur, target, fromScroll };
    this.anim.cast = dur + THROW;
    this.castFx?.end();
    this.castFx = this.fx.castCircle?.(this, spell.color, dur) ?? null;
    this.sound.play("cast", { rate: 1.12 - 0.04 * spell.c });
    this.fx.emit(pos.x, pos.y + 0.2, pos.z, 10, spell.color, RISING);
    if (target && !target.isPlayer) this.faceTo(target.pos);
  },

  /** Ends the cast as a failure: half the mana is gone, the reagents are not. */
  fizzle(message?: string): void {
    const spell = SPELLS[this.cast?.id ?? ""];
    if (!this.cast || !spell) return;
    this.state.mana = Math.max(0, this.state.mana - Math.ceil(manaOf(spell) / 2));
    this.cast = null;
    this.anim.cast = 0;
    this.ui.log(message ?? "O feitiço falhou.", FAILURE);
    this.sound.play("fizzle");
    const { x, y, z } = this.pos;
    this.fx.emit(x, y + 1.6, z, 12, 0x6a6a70, PUFF);
  },

  castTick(dt: number): void {
    this.castCD = Math.max(0, this.castCD - dt);
    const { cast, pos, rotY } = this;
    const spell = SPELLS[cast?.id ?? ""];
    if (!cast || !spell) {
      this.castFx?.end();
      this.castFx = null;
      return;
    }
    cast.t += dt;
    this.ui.setProgress(clamp01(cast.t / cast.dur), spell.name);
    if (nativeRandom() < 20 * dt) {
      const [x, z] = [pos.x + 0.35 * Math.sin(rotY), pos.z + 0.35 * Math.cos(rotY)];
      this.fx.converge?.(x, pos.y + 1.35, z, 1, spell.color);
    }
    if (cast.t >= cast.dur) finish(this, cast, spell);
  },

  /** Factor on all that the player's spells do. */
  spellPower(): number {
    return powerOf(casterOf(this));
  },

  /**
   * The least and the most that a spell of damage or healing does in this player's hands, before a foe's resistance; null
   * for all others. What works on the mind also asks how strong a foe is: one of middling level stands for him.
   */
  spellRange(spell: SpellDef): Range | null {
    if (!Array.isArray(spell.amt)) return null;
    const ends = [0, 1].map((end) => {
      if (spell.kind === "heal") return healingOf(spell, this.skill("magia"), this.skill("avaliar"), () => end);
      const damage = spellStrength(spell, casterOf(this), this.spellPower(), MIDDLING, () => end);
      return Math.max(1, Math.round(damage * (spell.self ? QUAKE : 1)));
    });
    return ends as unknown as Range;
  },

  /** Damage of a spell on one target, after its resistance. */
  spellDamage(spell: SpellDef, target: CombatTarget): number {
    const level = target.def.level ?? MIDDLING;
    let damage = spellStrength(spell, casterOf(this), this.spellPower(), level);
    const { resist } = target.def;
    if (resist && Math.random() < resistChance(resist)) {
      damage /= 2;
      const { x, y, z } = target.pos;
      this.ui.floatText(_over.set(x, y + 0.5, z), "resistiu", "#c8b0ff");
    }
    this.gainSkill("avaliar", level);
    return Math.max(1, damage);
  },

  applySpell(id: string, target: CombatTarget | null): void {
    carryOut(this, id, target);
  },
});

/** Whether book, learning and reagents allow the spell; says what is missing. */
function canRead(game: Game, id: string, spell: SpellDef): boolean {
  const tier = spellTier(spell.c);
  const book = game.bookTier();
  const no: [text: string, color: string] | null = !book
    ? ["Você precisa de um grimório.", DENIED]
    : !game.knows(id)
      ? ["Essa magia não está no seu grimório.", DENIED]
      : book < tier
        ? [`${spell.name} é magia T${tier}: seu grimório é T${book}.`, REFUSAL]
        : !game.hasRegs(id)
          ? [`Reagentes insuficientes: ${reagentNames(spell)}`, DENIED]
          : null;
  if (no) game.ui.log(...no);
  return !no;
}

const reagentNames = ({ regs }: SpellDef): string => Object.keys(regs).map(nameOfItem).join(", ");

/** The answer of an aim that was forbidden or found nobody, and has said so. */
const REFUSE = Symbol("refused");
type Aim = CombatTarget | null | typeof REFUSE;

const AIM: Readonly<Record<SpellDef["target"], (game: Game, spell: SpellDef) => Aim>> = {
  enemy(game, { kind }) {
    game.turnToAttacker();
    const { target, pos } = game;
    const kept = target?.alive && !target.isPet && target.pos.distanceTo(pos) < 20 && !isBehindWall(target, pos);
    const foe = kept ? target : game.nearestEnemy(18);
    if (foe?.isRemote) {
      if (game.isPartyMember(foe.id)) {
        game.ui.log(`${foe.name} é do seu grupo: magia de ataque não vale nele.`, REFUSAL);
        return REFUSE;
      }
      const refusal = game.pvpBlock(foe);
      if (refusal) {
        game.pvpWarn(refusal);
        return REFUSE;
      }
    }
    if (foe || kind === "field") return foe;
    if (kind === "debuff") return game.me;
    game.ui.log("Nenhum alvo ao alcance.", REFUSAL);
    return REFUSE;
  },

  ally(game) {
    const { target, pos } = game;
    if (!target?.alive) return game.me;
    const friend = target.isRemote && game.isPartyMember(target.id) && target.pos.distanceTo(pos) < 20;
    return target.isPet || friend ? target : game.me;
  },

  pet(game) {
    const dead = game.pets.find((pet) => !pet.alive && pet.pos.distanceTo(game.pos) <= 6);
    if (dead) return dead;
    game.ui.log("Nenhum animal morto por perto.", REFUSAL);
    return REFUSE;
  },

  self: (game) => game.me,
};

/** The last word is spoken. The order of the draws is part of the rule. */
function finish(game: Game, cast: CastState, spell: SpellDef): void {
  const { id, target, fromScroll = false } = cast;
  const scroll = scrollOf(id);
  game.castCD = CAST_COOLDOWN;
  game.gainSkill("magia", difficultyOf(spell.c) + 20);
  game.magoDica(spell.c);
  if (Math.random() > game.castChance(id, fromScroll)) {
    game.fizzle();
    return;
  }
  if (spell.c >= 3 && Math.random() < game.metalSpellPen()) {
    game.fizzle("A armadura de metal atrapalhou a magia!");
    return;
  }
  // What was thrown away or spent meanwhile cannot feed the spell.
  const fed = game.state.mana >= manaOf(spell) && (fromScroll ? game.countItem(scroll) > 0 : game.hasRegs(id));
  if (!fed) {
    game.fizzle();
    return;
  }
  game.cast = null;
  game.ui.setProgress(null);
  game.state.mana -= manaOf(spell);
  if (fromScroll) game.removeItem(scroll, 1);
  else for (const [reagent, n] of Object.entries(spell.regs)) game.removeItem(reagent, n);
  if (target && !target.isPlayer && !target.alive && spell.kind !== "res") {
    game.ui.log("O alvo não está mais lá.", QUIET);
    return;
  }
  const { x, z } = game.pos;
  const at = target && { tx: target.pos.x, tz: target.pos.z };
  game.applySpell(id, target);
  game.netFx({ k: "sp", s: id, x, z, ...at });
}
