import { feature } from "../../base/feature";
import { RIPOSTE_CD } from "../../data/index";
import type { Creature } from "../types";
import { guard } from "./instant";

/** Seconds from the blow that was warded off to its answer. */
const ANSWER = 0.12;

export const counterAttackOps = feature({
  /** The guard is up, and a blow falls on it. */
  riposte(creature: Creature): void {
    this.spCD["contra_ataque"] = Math.max(this.spCD["contra_ataque"] ?? 0, RIPOSTE_CD);
    this.status.riposte = 0;
    guard(this);
    this.faceTo(creature.pos);
    this.ui.floatText(this.headPos(), "contra-ataque!", "#bfe4ff");
    this.later(ANSWER, () => {
      if (!creature.alive || creature.gone || !this.me.alive) return;
      this.anim.attack = 0;
      this.anim.attackDur = 0.4;
      this.specialShow("contra_ataque", creature.pos, { hit: true });
      this.sound.play("crit", { vol: 0.6 });
      this.stunCreature(creature, 0.8);
      this.hurtCreature(creature, this.specialDmg(creature, 1.5));
    });
  },
});
