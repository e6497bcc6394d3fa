/*
 * Plays out a spell that a creature casts, from the gathering sparks to the harm done.
 * creatureCast shows the gesture at once, then picks one of three ways to arrive: lightning after
 * a delay, a curse after a shorter one, or a projectile. Whichever way is taken ends in befall,
 * which checks that both sides still live and then splits between the player and other victims.
 * The player's branch reads and trains the resistencia skill, and a reflecting shield there can
 * turn the damage back on the caster.
 */
import { Vector3 } from "three";
import { feature } from "../../base/feature";
import { randBetween } from "../../base/random";
import { SPELLS } from "../../data/index";
import type { SpellDef } from "../../data/types";
import type { Game } from "../../game/types";
import { chestOf } from "../aim";
import { amountOf } from "../rules/magic";
import type { CombatTarget, Creature } from "../types";

/** Spells that creatures cast. The order of the draws is part of the rule. */

/** What a creature casts whose spell nobody knows. */
const FALLBACK = "bola_de_fogo";

/** What a spell puts into somebody's blood. */
const SPELL_VENOM = { t: 10, dps: 4 };

const LILAC = "#c8b0ff";
const GATHER = { speed: 1.2, up: 1, gravity: -0.3, life: 0.6, spread: 0.5, size: 0.25, size1: 0.04 };
const HIT = { speed: 3, up: 1.5, gravity: 2, life: 0.6, spread: 0.6, size: 0.3, size1: 0.03 };

const _over = new Vector3();

export const creatureSpellOps = feature({
  creatureCast(caster: Creature, victim: CombatTarget, id: string = FALLBACK): void {
    const spell = SPELLS[id] ?? SPELLS.bola_de_fogo;
    const { fx, sound } = this;
    const { pos } = caster;
    // A missing or zero model height counts as 2, so the sparks then gather 1.6 above the feet.
    const y = pos.y + 0.8 * (caster.model.height || 2);
    caster.anim.cast = 0.6;
    fx.emit(pos.x, y, pos.z, 12, spell.color, GATHER);
    sound.play("cast", { at: pos, vol: 0.7, rate: 0.9 });

    // Reads the position when called, not when the spell began, so the burst appears where the
    // victim stands by then.
    const meet = (): void => {
      const at = victim.pos;
      fx.emit(at.x, at.y + 1, at.z, 25, spell.color, HIT);
    };
    if (spell.fx === "lightning") {
      this.later(0.5, () => {
        // The victim may have died during the half second, and then neither bolt nor thunder is
        // played.
        if (!victim.alive) return;
        const at = victim.pos;
        fx.lightning(at.x, at.y, at.z);
        sound.play("thunder", { at });
        befall(this, caster, victim, spell);
      });
    } else if (spell.kind === "poison" || spell.kind === "paralyze") {
      this.later(0.45, () => {
        if (!victim.alive) return;
        meet();
        sound.play("curse", { at: victim.pos, vol: 0.8 });
        befall(this, caster, victim, spell);
      });
    } else {
      fx.projectile({
        from: { x: pos.x, y, z: pos.z },
        to: chestOf(victim.pos),
        speed: 20,
        size: 0.35,
        color: spell.color,
        trail: spell.color,
        style: spell.fx === "fireball" ? "fire" : "energy",
        onHit: () => {
          meet();
          sound.play("boom", { at: victim.pos, vol: 0.7, rate: 1.15 });
          befall(this, caster, victim, spell);
        },
      });
    }
  },
});

function befall(game: Game, caster: Creature, victim: CombatTarget, spell: SpellDef): void {
  // Time has passed since the cast, so both sides are checked again: a caster who died or vanished
  // meanwhile does no harm, even if the projectile still arrives.
  if (!victim.alive || !caster.alive || caster.gone) return;
  // The player's states live on the game and go through their own rules. Other victims get the
  // state written directly, with a fresh copy of the venom so that each counts its own acc.
  if (victim.isPlayer) befallPlayer(game, caster, spell);
  else if (spell.kind === "poison") victim.status.poison = { ...SPELL_VENOM, acc: 0, src: caster };
  else if (spell.kind === "paralyze") victim.status.para = 3;
  else victim.takeDamage?.(strength(caster, spell), caster, { kind: "fire" });
}

/**
 * A random amount from the spell's range, raised by level: a roll of 20 from a caster of level 75
 * gives 20 * 1.5 = 30.
 */
const strength = ({ def }: Creature, spell: SpellDef): number =>
  randBetween(...amountOf(spell)) * (1 + def.level / 150);

function befallPlayer(game: Game, caster: Creature, spell: SpellDef): void {
  const { status, ui } = game;
  const resistance = game.skill("resistencia");
  const train = (): void => game.gainSkill("resistencia", Math.min(caster.def.level, resistance + 20));
  const resisted = (): void => ui.floatText(game.headPos(), "resistiu", LILAC);

  if (spell.kind === "poison") {
    game.envenom(caster, SPELL_VENOM);
  } else if (spell.kind === "paralyze") {
    // A skill of 75 resists half the time, and from 150 on the paralysis never takes hold.
    if (Math.random() < resistance / 150) resisted();
    else {
      status.para = 3;
      ui.log(`${caster.name} paralisou você!`, LILAC);
    }
    train();
  } else {
    // Drawn before the shield is looked at, so a reflected spell uses up this draw too. The return
    // below then skips both the training and the draw for halving.
    const damage = strength(caster, spell);
    if ((status.reflect ?? 0) > 0) {
      status.reflect = 0;
      ui.log("Seu reflexo mágico devolveu o feitiço!", "#6aa8ff");
      caster.takeDamage(damage, game.me, { kind: "magic" });
      return;
    }
    train();
    // Resisting halves damage instead of cancelling it: at skill 100 this happens half the time,
    // and 25 becomes 12.5, rounded to 13.
    const halved = Math.random() < resistance / 200;
    if (halved) resisted();
    game.damagePlayer(Math.round(halved ? damage / 2 : damage), caster);
  }
}
