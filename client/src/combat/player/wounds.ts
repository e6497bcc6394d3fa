import { hitDir } from "../../base/distance";
import { feature, lasting } from "../../base/feature";
import { REFUSAL } from "../../base/text-colors";
import { mobReach } from "../../data/index";
import type { Game } from "../../game/types";
import { sees } from "../creature/finding-ways";
import { armFactor, strikeDamage } from "../rules/creature-rules";
import { throughArmor, throughPlate } from "../rules/formulas";
import type { CombatTarget, Creature } from "../types";

/** The blows of creatures, and all that hurts the player. The order of the draws is part of the rule. */

export const woundOps = feature({
  /** Seconds left of the hurt look. */
  hurtT: 0,
  /** God mode: the player takes no damage. */
  __god: lasting(() => false),

  creatureStrike(creature: Creature, victim: CombatTarget): void {
    if (!victim?.alive) return;
    if (creature.pos.distanceTo(victim.pos) > mobReach(creature.def, victim.radius || 0.45) + 1.2) return;
    if (!sees(creature, victim.pos)) return;
    const damage = strikeDamage(creature.def, this.isNight()) * armFactor(creature);
    if (victim.isPlayer) strikePlayer(this, creature, damage);
    else strikeOther(this, creature, victim, damage);
  },

  /** What a creature's blow does once it has got through to the player, whether this client or the server reckoned it. */
  sufferBlow(creature: Creature, damage: number, venomous: boolean): void {
    const { poison } = creature.def;
    if ((this.status.reactive ?? 0) > 0) creature.takeDamage(damage * 0.3, this.me, { color: "#ffc860" });
    if (venomous && poison) this.envenom(creature, poison);
    this.damagePlayer(Math.max(1, Math.round(damage)), creature);
    this.mountHit(creature);
  },

  /** Venom takes the place of what was in his blood before. */
  envenom(by: Creature, { t, dps }: { t: number; dps: number }): void {
    this.status.poison = { t, dps, acc: 0 };
    this.ui.log(`${by.name} envenenou você!`, "#7aff5a");
  },

  /** Every loss of the player's health passes here; armour has been counted before. */
  damagePlayer(amount: number, source: CombatTarget | null = null): void {
    // Between two areas nothing can be dodged.
    if (!this.me.alive || this.crossing || this.__god || !Number.isFinite(amount)) return;
    const { state, ui, pos } = this;
    state.hp -= amount;
    this.markCombat();
    ui.floatText(this.headPos(), `-${amount}`, "#ff4d4d", amount > 15);
    ui.hurtFlash();
    this.flashModel();
    this.camShake = Math.max(this.camShake, 0.08);
    this.hurtT = 0.35;
    const metal = this.metalArmor();
    this.sound.play("hurt", { vol: source ? 1 : 0.6 });
    if (source) {
      if (metal) this.sound.play("hit_armor", { vol: 0.55 });
      const dir = hitDir(source.pos, pos);
      this.fx.impact?.(pos.x, pos.y + 1.2, pos.z, metal ? "armor" : "flesh", { crit: amount > 25, dir });
    } else this.fx.blood(pos.x, pos.y + 1.2, pos.z, 4);
    disturb(this);
    if (source && !source.isPlayer) rousePets(this, source);
    if (state.hp <= 0) this.die();
  },
});

function strikePlayer(game: Game, creature: Creature, struck: number): void {
  const { status, state, ui, sound, anim, pos } = game;
  if (game.dash) return;
  if ((status.riposte ?? 0) > 0) {
    game.riposte(creature);
    return;
  }
  const { level, poison } = creature.def;
  const skill = game.weaponSkillKey();
  game.gainSkill(skill, level, 0.4);
  game.markCombat();
  if (Math.random() > game.hitChance(level, game.skill(skill))) {
    ui.floatText(game.headPos(), "esquivou", "#bbbbbb");
    return;
  }
  game.gainSkill("defesa", level);
  game.wearArmorHit();

  let damage = struck;
  if (Math.random() < game.parryChance()) {
    const { shield } = state.equip;
    damage *= 0.3;
    anim.block = 0.5;
    sound.play(shield ? "block" : "parry");
    game.fx.sparks(pos.x, pos.y + 1.2, pos.z);
    ui.floatText(game.headPos(), skill === "luta" && !shield ? "esquivou" : "aparou", "#9fd3ff");
  }
  game.sufferBlow(creature, damage * throughPlate(game.armor()), !!poison && Math.random() < poison.chance);
}

function strikeOther(game: Game, creature: Creature, victim: CombatTarget, damage: number): void {
  const { level, poison } = creature.def;
  if (Math.random() > game.hitChance(level, victim.def.level)) return;
  victim.takeDamage?.(damage * throughArmor(victim.def.armor), creature);
  if (poison && Math.random() < poison.chance)
    victim.status.poison = { t: poison.t, dps: poison.dps, acc: 0, src: creature };
}

/** Pain breaks off most of what one was doing. */
function disturb(game: Game): void {
  const { status, bandage, ui } = game;
  game.cancelAction();
  if (bandage && Math.random() < 0.25) {
    bandage.slip = (bandage.slip ?? 0) + 1;
    ui.log("Seus dedos escorregam!", REFUSAL);
  }
  if (game.cast && !((status.protect ?? 0) > 0) && Math.random() < 0.5) game.fizzle("Você perdeu a concentração!");
  if (status.taming) {
    status.taming = null;
    ui.setProgress(null);
  }
  game.breakHide();
}

/** Idle pets turn on whoever strikes their master. */
function rousePets(game: Game, source: CombatTarget): void {
  for (const pet of game.pets)
    if (pet.alive && !pet.mounted && pet.command !== "ficar" && !pet.offDuty && !pet.target) pet.target = source;
}
