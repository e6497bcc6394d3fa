import { feature } from "../../base/feature";
import { duraMax, GEAR_TYPES, hasDura } from "../../data/index";
import { regionAt } from "../../world/terrain/frames";
import type { Game } from "../game";
import type { LawZone } from "../types";

/** Seconds of falling before the ghost rises. */
const FALL_SECONDS = 1.6;

export const deathOps = feature({
  /** Seconds left of the fall into death. */
  dyingT: 0,
  /** The law where the player died, until he is a ghost. */
  deathRisk: null as LawZone | null,

  /** The player's health is gone: he falls, and what he does ends. */
  die(): void {
    if (!this.me.alive) return;
    const risk = this.riskAt();
    this.deathRisk = risk;
    if (risk !== "protegida") wearAll(this);
    this.state.hp = 0;
    this.sound.play("death");
    if (this.state.refeicao) {
      this.state.refeicao = null;
      this.ui.log("Sua refeição se perdeu com a morte.", "#bbbbbb");
    }
    this.cancelAction();
    this.target = null;
    this.autoMove = null;
    this.input.attack = false;
    this.cast = null;
    this.bandage = null;
    this.status.taming = null;
    this.stow = null;
    this.hitPending = null;
    this.dash = null;
    this.charge = null;
    if (this.mount) this.dismount();
    this.anim.attack = -1;
    this.anim.dead = 0.01;
    this.dyingT = FALL_SECONDS;
    this.ui.toast("Você morreu!");
  },

  /** Enters or leaves the form of a ghost. `silent` leaves no corpse and says nothing. */
  setGhost(on: boolean, silent = false): void {
    const risk = this.deathRisk;
    this.deathRisk = null;
    // The flag comes first: the corpse is saved while it drops, and must not tell of somebody alive.
    this.state.ghost = on;
    if (on && !silent && risk === "semlei") this.dropCorpse(risk);
    this.applyGhostMats(on || this.hidden);
    this.ui.setGhost(on);
    this.anim.dead = 0;
    if (!on || silent) return;
    this.tellShrine();
    if (risk === "ordeira")
      this.ui.log("Fora da área vermelha: você não perdeu itens; só o equipamento se desgastou.", "#9fd3ff");
  },

  /** Tells a ghost where to go: when it rises, and when the player comes back to it later. */
  tellShrine(): void {
    const shrine = regionAt(this.pos.x)?.shrine ?? "ao Santuário da Aurora na vila";
    this.ui.log(`Você é um fantasma. Volte ${shrine} para ressuscitar.`, "#9fd3ff");
  },

  resurrect(): void {
    this.setGhost(false);
    this.status = { buffs: [] };
    this.state.hp = Math.round(this.maxHp * 0.5);
    this.state.mana = Math.round(this.maxMana * 0.5);
    this.state.stam = this.maxStam;
    this.sound.play("res");
    this.ui.toast(`Você foi ressuscitad${this.o}!`);
    const { x, y, z } = this.pos;
    this.fx.emit(x, y + 1, z, 60, 0xffe9a8, { speed: 2, up: 4, gravity: -1, life: 1.4, spread: 1 });
    this.fx.shock(x, y + 0.1, z, 4, 0xffe9a8);
    this.spareWoken();
    this.save();
  },
});

/** Death wears every piece by a tenth. */
function wearAll(game: Game): void {
  for (const slot of GEAR_TYPES) {
    const piece = game.state.equip[slot];
    if (piece && hasDura(piece)) game.wearEquip(slot, Math.ceil(duraMax(piece) * 0.1));
  }
}
