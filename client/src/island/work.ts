import { groundDist } from "../base/distance";
import { feature } from "../base/feature";
import { REFUSAL } from "../base/text-colors";

/** Farm work that takes a moment. One at a time, beside whatever else the player does. */

export interface FarmWork {
  /** Seconds done, and needed. */
  t: number;
  dur: number;
  label: string;
  done: () => void;
  /** The pose. */
  kind: "herb" | "skin";
  /** Where the player stood at its start. */
  x: number;
  z: number;
}

/** Whoever moves farther than this from his work leaves it. Metres. */
const STAYS = 1.2;
/** Seconds between two looks at the farm's clock. */
const FARM_STEP = 2;

/** Panels that tell times and counts. */
const FARM_PANELS: ReadonlySet<string | null> = new Set(["cova", "curral", "lote"]);

export const farmWorkOps = feature({
  ilhaAcao: null as FarmWork | null,
  ilhaFarmT: 0,

  /** `done` looks again at what it needs: the world may have changed meanwhile. */
  ilhaComecar(label: string, dur: number, done: () => void, kind: FarmWork["kind"] = "herb"): boolean {
    if (this.ilhaAcao) {
      this.ui.log("Termine o que está fazendo.", REFUSAL);
      return false;
    }
    this.leaveMount();
    this.cancelAction();
    this.ilhaAcao = { t: 0, dur, label, done, kind, x: this.pos.x, z: this.pos.z };
    return true;
  },

  ilhaParar(): void {
    if (!this.ilhaAcao) return;
    this.ilhaAcao = null;
    this.ui.setProgress(null);
  },

  ilhaFarmTick(dt: number): void {
    const work = this.ilhaAcao;
    if (work) {
      const moved = groundDist(work, this.pos) > STAYS;
      if (moved || this.state.ghost || this.inCombatNow()) {
        this.ilhaParar();
        if (moved) this.ui.log("Interrompido: não ande enquanto trabalha.", REFUSAL);
      } else {
        work.t += dt;
        this.ui.setProgress(Math.min(1, work.t / work.dur), work.label);
        this.anim.craftT = 0.3;
        this.anim.craftKind = work.kind;
        if (work.t >= work.dur) {
          // Cleared first: what follows may begin the next work.
          this.ilhaParar();
          work.done();
        }
      }
    }
    if (!this.state.ilha || !this.world.areas?.isMounted("ilha")) return;
    this.ilhaFarmT += dt;
    if (this.ilhaFarmT < FARM_STEP) return;
    this.ilhaFarmT = 0;
    if (this.ilhaFarmAdvance()) this.ilhaAnimSync();
    else for (const creature of this.creatures) if (creature.ilha) this.ilhaAnimLook(creature);
    this.ilhaFieldLook();
    if (FARM_PANELS.has(this.ui.panelMode)) this.ui.refresh();
  },
});
