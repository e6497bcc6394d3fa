import { feature } from "../../base/feature";
import { DENIED, REFUSAL } from "../../base/text-colors";
import { MURDERER } from "../rules/renown";
import type { Notoriety } from "../types";

const CRIME_SECONDS = 120;
const GUARD_SECONDS = 1.5;

export const lawOps = feature({
  /** Seconds until the town's guard strikes, or null. */
  guardT: null as number | null,
  /** Woken by the town's own shrine: the guards let the criminal go, once. */
  spared: false,

  notoriety(): Notoriety {
    if (this.state.murders >= MURDERER) return "r";
    return (this.status.criminal ?? 0) > 0 ? "g" : "b";
  },

  becomeCriminal(reason: string): void {
    const before = (this.status.criminal ?? 0) > 0;
    this.spared = false;
    this.status.criminal = CRIME_SECONDS;
    if (before) return;
    const what = this.o === "a" ? "uma CRIMINOSA" : "um CRIMINOSO";
    this.ui.log(`Você agora é ${what} (${reason}). Os guardas da vila vão caçar você por 2 minutos.`, "#c0c0c0");
    this.ui.toast(`Criminos${this.o}!`);
  },

  /** Who is woken in town has a crime behind him, but must get out alive: there is no other shrine in the valley. */
  spareWoken(): void {
    this.spared = this.notoriety() !== "b" && this.inTown();
    if (!this.spared) return;
    this.ui.log("Os guardas poupam quem acaba de ressuscitar. Saia da vila: se voltar, será o seu fim.", REFUSAL);
  },

  /** In town, criminals are called out and, soon after, executed. */
  guardCheck(dt: number): void {
    if (this.notoriety() === "b" || !this.me.alive || !this.inTown()) {
      this.guardT = null;
      if (this.me.alive) this.spared = false;
      return;
    }
    if (this.spared) return;
    if (this.guardT == null) {
      this.guardT = GUARD_SECONDS;
      const who = this.o === "a" ? "Uma criminosa" : "Um criminoso";
      this.ui.log(`"GUARDAS! ${who} na vila!"`, DENIED);
      return;
    }
    this.guardT -= dt;
    if (this.guardT > 0) return;
    this.guardT = null;

    const x = this.pos.x + 1.2;
    const z = this.pos.z + 1.2;
    const y = this.world.heightAt(x, z);
    const guard = this.npcs.find((npc) => npc.name === "Guarda");
    if (guard) {
      guard.pos.set(x, y, z);
      guard.rot = Math.atan2(this.pos.x - x, this.pos.z - z);
      guard.anim.attack = 0;
      guard.model.root.position.copy(guard.pos);
      guard.model.root.rotation.y = guard.rot;
    }
    this.fx.emit(x, y + 1, z, 60, 0x9fd3ff, { speed: 3, up: 3, life: 0.8 });
    this.fx.flashLight(x, this.pos.y + 2, z, 0x9fd3ff, 80);
    this.fx.lightning(x, y, z, 0xcfe8ff);
    this.sound.play("boom");
    this.camShake = 0.5;
    this.ui.log("Um guarda surge e executa você!", DENIED);
    this.damagePlayer(9999);
  },
});
