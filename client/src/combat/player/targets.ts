import { nowSeconds } from "../../base/clock";
import { groundDist } from "../../base/distance";
import { feature, fresh } from "../../base/feature";
import { PVP } from "../../data/index";
import { isBehindWall } from "../creature/finding-ways";
import type { Creature } from "../types";

/** Who is near enough to fight, and whether the player fights. */

/** Seconds after a blow during which the player counts as fighting. */
const COMBAT_SECONDS = 6;

/** How far away a creature is looked for that attacks the player, m. */
const ATTACKERS = 16;

/** Seconds for which a player who struck is a foe. */
const FEUD = 120;

export const targetOps = feature({
  /** Page-clock second of the last blow by or against the player. */
  lastCombat: -99,
  /** Seconds until the player counts as out of the fight. */
  inCombatT: 0,
  /** The player whom the last blow was meant for: he is more than selected. */
  rival: null as string | number | null,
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

  /** Those that threaten the player come before the peaceful ones. Nobody behind a wall counts. */
  nearestEnemy(radius: number, threatsOnly = false): Creature | null {
    const { pos } = this;
    const threat = (creature: Creature): boolean =>
      !creature.isPet &&
      (creature.aggressive || creature.target === this.me || creature === this.target) &&
      !isBehindWall(creature, pos);
    const near = this.nearestCreature(radius, threat);
    if (near || threatsOnly) return near;
    return this.nearestCreature(radius, (creature) => !creature.isPet && !isBehindWall(creature, pos));
  },

  /**
   * Whoever attacks while a creature is upon him means the creature, not an innocent player whom he merely selected,
   * perhaps to invite him. In red areas he keeps the target that he chose.
   */
  turnToAttacker(): void {
    const { target } = this;
    if (!target?.isRemote || target.n !== "b" || target.id === this.rival || this.riskAt() === "semlei") return;
    if (this.struckBy(target.id, FEUD)) return;
    this.target = this.nearestCreature(ATTACKERS, ({ isPet, target: prey }) => !isPet && prey === this.me) ?? target;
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

  /** Whether a certain player struck within so many seconds of play. */
  struckBy(id: string | number, window = COMBAT_SECONDS): boolean {
    return (this.aggressors.get(id) ?? Number.NEGATIVE_INFINITY) > this.clock - window;
  },

  /** Whether another player struck within so many seconds of play. */
  inPvP(window = PVP.bandWin): boolean {
    for (const at of this.aggressors.values()) if (at > this.clock - window) return true;
    return false;
  },
});
