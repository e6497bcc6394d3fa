import { feature, fresh } from "../../base/feature";
import { QUIET, REFUSAL } from "../../base/text-colors";
import { INST_GCD, SKILLS, SPECIAL_REQ, SPECIALS } from "../../data/index";
import type { SpecialFxOptions } from "../../render/types";
import type { GroundPoint } from "../../world/types";
import type { SpecialState } from "../types";

/** The three moves of the wielded weapon: their buttons, their cooldowns, and how they are shown. */

/** One record for each button, filled anew at every question: the hotbar asks in every frame. */
const shown: SpecialState[] = SPECIAL_REQ.map((req) => ({
  id: "",
  def: SPECIALS.esmagador,
  ok: false,
  armed: false,
  req,
  locked: false,
  cd: 0,
  active: false,
}));

const round = (metres: number): number => Math.round(metres * 100) / 100;

export const armingOps = feature({
  /** Seconds left of special moves' own cooldowns, and of the one they share. */
  spCD: fresh((): Record<string, number> => ({})),
  instGCD: 0,
  /** The special move that waits for the next hit. */
  armed: null as string | null,

  specialFor(slot: number): string | null {
    return this.weaponDef().specials?.[slot] ?? null;
  },

  /** The record is reused at the next call for the same slot: read it at once. */
  specialState(slot: number): SpecialState | null {
    const id = this.specialFor(slot);
    const def = id === null ? undefined : SPECIALS[id];
    const state = shown[slot];
    if (id === null || !def || !state) return null;
    const { furia = 0, riposte = 0 } = this.status;
    state.id = id;
    state.def = def;
    state.cd = this.specialCD(id);
    state.active = (id === "furia" && furia > 0) || (id === "contra_ataque" && riposte > 0);
    state.locked = this.skill(this.weaponSkillKey()) < state.req;
    state.armed = this.armed === id;
    state.ok = !state.locked && this.state.mana >= def.mana && state.cd <= 0 && !state.active;
    return state;
  },

  specialCD(id: string): number {
    return Math.max(this.spCD[id] ?? 0, SPECIALS[id]?.inst ? this.instGCD : 0);
  },

  spCDTick(dt: number): void {
    this.instGCD = Math.max(0, this.instGCD - dt);
    for (const id in this.spCD) {
      const left = (this.spCD[id] ?? 0) - dt;
      if (left > 0) this.spCD[id] = left;
      else delete this.spCD[id];
    }
  },

  /** The button of a move: readies it for the next hit, or carries it out at once. */
  armSpecial(slot: number): void {
    const state = this.specialState(slot);
    if (!state || !this.me.alive) return;
    const { id, def, cd } = state;
    const { name } = def;
    if (state.locked) {
      const skill = SKILLS[this.weaponSkillKey()]?.name ?? "";
      this.ui.log(`Requer ${state.req} em ${skill} para usar ${name}.`, REFUSAL);
    } else if (state.armed) {
      this.armed = null;
      this.ui.log(`Golpe cancelado: ${name}.`, QUIET);
    } else if (state.active) this.ui.log(`${name} já está em efeito.`, QUIET);
    else if (cd > 0) this.ui.log(`${name}: aguarde ${Math.ceil(cd)} s.`, QUIET);
    else if (this.state.mana < def.mana) this.hint("Sem mana", "#7fa7ff", 1);
    else {
      this.sound.play("click");
      if (!def.inst) {
        this.armed = id;
        this.ui.log(`Golpe preparado: ${name}. Vale no próximo ataque.`, "#ffd27a");
      } else if (this.resolveInstant(id)) {
        this.instGCD = INST_GCD;
        if (def.cd) this.spCD[id] = def.cd;
      }
    }
  },

  /** Shows a move, here and to others. */
  specialShow(id: string, to: (GroundPoint & { y?: number }) | null = null, extra: SpecialFxOptions = {}): void {
    const { pos } = this;
    const aim = to && { x: to.x, y: to.y ?? this.world.heightAt(to.x, to.z), z: to.z };
    this.fx.specialFx(id, pos, this.rotY, { to: aim, ranged: !!this.weaponDef().ranged, ...extra });
    this.netFx({
      k: "spx",
      s: id,
      x: round(pos.x),
      z: round(pos.z),
      ...(to && { tx: round(to.x), tz: round(to.z) }),
      ...(extra.hit && { y: 1 }),
    });
  },
});
