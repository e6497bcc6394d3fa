import { nowSeconds } from "../../base/clock";
import { groundDist } from "../../base/distance";
import { feature, fresh } from "../../base/feature";
import { PVP } from "../../data/index";
import type { Creature } from "../types";

/** Who is near enough to fight, and whether the player fights. */

/** Seconds after a blow during which the player counts as fighting. */
const COMBAT_SECONDS = 6;

const isWild = (creature: Creature): boolean => !creature.isPet;

export const targetOps = feature({
  /** Page-clock second of the last blow by or against the player. */
  lastCombat: -99,
  /** Seconds until the player counts as out of the fight. */
  inCombatT: 0,
  /** Player id to the game-clock second of his last blow on us. */
  aggressors: fresh(() => new Map<string | number, number>()),

  nearestCreature(radius: number, filter?: (creature: Creature) => boolean): Creature | null {
    let best: Creature | null = null;
    let near = radius;
    for (const creature of this.creatures) {
      if (!creature.alive || creature.mounted || creature.decor) continue;
      const d = creature.pos.distanceTo(this.pos);
      if (d >= near || (filter && !filter(creature))) continue;
      near = d;
      best = creature;
    }
    return best;
  },

  /** Those that threaten the player come before the peaceful ones. */
  nearestEnemy(radius: number): Creature | null {
    const threat = (creature: Creature): boolean =>
      !creature.isPet && (creature.aggressive || creature.target === this.me || creature === this.target);
    return this.nearestCreature(radius, threat) ?? this.nearestCreature(radius, isWild);
  },

  enemiesNear(point: { x: number; z: number }, radius: number): Creature[] {
    return this.creatures.filter(
      (creature) => creature.alive && !creature.isPet && !creature.decor && groundDist(creature.pos, point) < radius,
    );
  },

  /** The player counts as fighting for some seconds. */
  markCombat(): void {
    this.lastCombat = nowSeconds();
    this.inCombatT = COMBAT_SECONDS;
  },

  /** Whether another player struck within so many seconds of play. */
  inPvP(window = PVP.bandWin): boolean {
    for (const at of this.aggressors.values()) if (at > this.clock - window) return true;
    return false;
  },
});
