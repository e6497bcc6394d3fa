import { feature } from "../../base/feature";
import { randBetween } from "../../base/random";
import { REFUSAL } from "../../base/text-colors";
import { ITEMS } from "../../data/index";
import type { Range } from "../../data/types";
import { isBehindWall } from "../creature/finding-ways";
import type { HitOptions } from "../types";

const BLAST: HitOptions = { kind: "fire", color: "#ff8a3a" };
const FLIGHT = 0.35;

/** Throwing potions. */
export const bombOps = feature({
  throwCD: 0,

  throwBomb(index: number): void {
    const { ui, state } = this;
    const stack = state.inv[index];
    const item = ITEMS[stack?.id ?? ""];
    if (!stack || !item || !this.me.alive) return;
    if (this.throwCD > 0) {
      ui.log("Aguarde para arremessar de novo.", REFUSAL);
      return;
    }
    const range = item.range ?? 8;
    this.turnToAttacker();
    const chosen = this.target;
    const near =
      chosen?.alive && !chosen.isPet && chosen.pos.distanceTo(this.pos) <= range && !isBehindWall(chosen, this.pos);
    const target = near ? chosen : this.nearestEnemy(range);
    if (!target) {
      ui.log("Nenhum alvo ao alcance para arremessar.", REFUSAL);
      return;
    }
    if (this.riskAt(target.pos) === "protegida") {
      ui.log("Não aqui: é uma área protegida.", REFUSAL);
      return;
    }
    this.throwCD = 2;
    this.removeItem(stack.id, 1);
    this.faceTo(target.pos);
    this.anim.attack = 0;
    this.sound.play("swing");

    const { x, y, z } = target.pos;
    const damage = (item.dmg ?? [0, 0]) as Range;
    const factor = 1 + Math.max(0, this.skill("alquimia") - 60) / 100;
    const radius = item.radius ?? 3;
    this.later(FLIGHT, () => {
      this.fx.shock(x, y + 0.2, z, radius, 0xff8a3a);
      this.fx.emit(x, y + 0.5, z, 40, 0xff8a3a, { speed: 6, up: 3, life: 0.6, spread: 1 });
      this.sound.play("boom", { at: { x, z } });
      this.camShake = Math.max(this.camShake, 0.2);
      for (const creature of this.enemiesNear({ x, z }, radius))
        this.hurtCreature(creature, randBetween(...damage) * factor, BLAST);
      this.markCombat();
    });
  },
});
