import { groundDist } from "../../base/distance";
import { feature } from "../../base/feature";
import type { Game } from "../../game/types";
import type { Point } from "../../render/types";
import type { Creature } from "../types";

/** A run at somebody, which ends in a blow. */

/** Metres a second, and the seconds after which it is over wherever it led. */
const SPEED = 24;
const LONGEST = 0.5;
/** Room between the runner and the body that he runs at. */
const ROOM = 1.1;

export const chargeOps = feature({
  charge: null as { t: Creature; from: Point; time: number } | null,

  chargeTick(dt: number): void {
    const { charge, pos } = this;
    if (!charge) return;
    const { t: target } = charge;
    charge.time += dt;
    const stop = ROOM + Math.max(target.radius, target.body);
    const d = groundDist(pos, target.pos);
    if (target.alive && !target.gone && d > stop && charge.time < LONGEST) {
      const step = Math.min(d - stop, SPEED * dt);
      const { x, z } = pos;
      this.tryMove(((target.pos.x - x) / d) * step, ((target.pos.z - z) / d) * step);
      this.faceTo(target.pos);
      // Something is in the way: it ends here.
      if (groundDist(pos, { x, z }) < step / 4) charge.time = 1;
      return;
    }
    this.charge = null;
    arrive(this, target, charge.from, d <= stop + 1);
  },
});

function arrive(game: Game, target: Creature, from: Point, reached: boolean): void {
  game.anim.attack = 0;
  game.anim.attackDur = 0.45;
  game.anim.forceClip = "Sword_Attack";
  game.swingCD = Math.max(game.swingCD, 0.5);
  game.specialShow("investida", target.pos, { from });
  game.sound.play("crit", { vol: 0.7 });
  game.camShake = Math.max(game.camShake, 0.25);
  if (!reached || !target.alive || target.gone) return;
  game.stunCreature(target, 1);
  game.hurtCreature(target, game.specialDmg(target, 1.3));
  if (target.alive) game.provoke(target);
}
