import { Vector3 } from "three";
import { feature } from "../../base/feature";
import { clamp } from "../../base/numbers";
import { DENIED, GAIN, QUIET, REFUSAL } from "../../base/text-colors";
import { PVP } from "../../data/index";
import type { Game } from "../../game/types";
import type { BandageState, CombatTarget, Creature } from "../types";

/** Bandages, on oneself and on animals. */

const REACH = 3;
/** Skill that cures poison, and with which the dead can be woken. */
const CURES = 60;
const WAKES = 80;

const _head = new Vector3();

/** The first animal beside the player that needs care: the living before the dead, whom only masters can wake. */
function hurtPet(game: Game): Creature | null {
  const near = game.pets.filter((pet) => !pet.mounted && pet.pos.distanceTo(game.pos) <= REACH);
  const wakes = game.skill("veterinaria") >= WAKES && game.skill("conhecimento") >= WAKES;
  return (
    near.find((pet) => pet.alive && pet.hp < pet.maxHp) ?? (wakes ? near.find((pet) => !pet.alive) : undefined) ?? null
  );
}

export const bandageOps = feature({
  bandage: null as BandageState | null,

  useBandage(target?: CombatTarget | null): void {
    const { state, status, ui } = this;
    if (!this.me.alive) return;
    if (this.bandage) {
      ui.log("Você já está aplicando uma bandagem.", QUIET);
      return;
    }
    if (this.countItem("bandagem") < 1) {
      ui.log("Sem bandagens.", DENIED);
      return;
    }
    const well = state.hp >= this.maxHp && !status.poison;
    const pet = target?.isPet ? (target as Creature) : well ? hurtPet(this) : null;
    if (pet && pet.pos.distanceTo(this.pos) > REACH) {
      ui.log("O animal está longe demais.", REFUSAL);
      return;
    }
    this.removeItem("bandagem", 1);
    if (!pet && state.hp < this.maxHp * 0.8) this.tutEvent("heal", { bandage: true });
    const dur = pet ? 2.2 : clamp(8 - this.stat("dex") / 20, 2.5, 8);
    this.bandage = { t: 0, dur, pet, skill: pet ? "veterinaria" : "cura", slip: 0 };
    ui.log(pet ? `Você começa a tratar ${pet.name}.` : "Você começa a aplicar a bandagem.", GAIN);
  },

  bandageTick(dt: number): void {
    const { bandage } = this;
    if (!bandage) return;
    bandage.t += dt;
    if (bandage.t < bandage.dur) return;
    this.bandage = null;
    finish(this, bandage);
  },
});

function finish(game: Game, { pet, skill, slip = 0 }: BandageState): void {
  const { ui } = game;
  const value = game.skill(skill);
  const lore = game.skill(pet ? "conhecimento" : "anatomia");
  game.gainSkill(skill, Math.max(30, value));
  if (Math.random() > clamp(0.5 + value / 150 - 0.2 * slip, 0.1, 0.98)) {
    ui.log("A bandagem não ajudou.", REFUSAL);
    return;
  }
  const care = (0.8 + Math.random() * 0.4) * Math.max(0.3, 1 - 0.25 * slip);
  const heal = Math.round((value / 5 + lore / 6 + 6) * care);
  if (pet && !pet.alive) {
    if (value >= WAKES && lore >= WAKES && Math.random() < 0.5) game.revivePet(pet);
    else ui.log("Não foi possível reanimar o animal.", REFUSAL);
    return;
  }
  if (pet) healPet(game, pet, heal, value >= CURES);
  else healSelf(game, heal, value >= CURES);
  game.sound.play("heal");
}

function healPet(game: Game, pet: Creature, heal: number, cures: boolean): void {
  pet.hp = Math.min(pet.maxHp, pet.hp + heal);
  if (cures) pet.status.poison = null;
  game.ui.floatText(pet.headPos(_head), `+${heal}`, "#5dff7a");
}

/** Poison is cured first, and then no wound is closed. */
function healSelf(game: Game, heal: number, cures: boolean): void {
  const { state, status, ui } = game;
  if (status.poison && cures) {
    status.poison = null;
    ui.log("Você curou o veneno.", "#9aff6a");
    return;
  }
  const gain = Math.max(0, Math.min(Math.round(heal * (game.inPvP() ? PVP.band : 1)), game.maxHp - state.hp));
  state.hp += gain;
  ui.floatText(game.headPos(), `+${Math.round(gain)}`, "#5dff7a");
}
