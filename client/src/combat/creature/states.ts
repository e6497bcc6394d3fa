/*
 * Decides what a wild creature does in its present state: roam, flee, hunt, search or go home. A
 * rule moves nobody step by step; it leaves its wish in the shared `intent` through `headFor`, and
 * `walk` takes the step from there. Rules pass control on by writing `creature.state`: `notice`
 * and `search` lead to the chase, a lost chase or search leads home, and home leads back to idle.
 * A rule that wants no step leaves `intent` untouched, so `intent.on` must be cleared before it
 * runs.
 */
import { flatLength, within } from "../../base/distance";
import { clamp, TAU } from "../../base/numbers";
import { randBetween } from "../../base/random";
import { havenAt } from "../../world/rules/law";
import type { GroundPoint } from "../../world/types";
import { HOMING_S, leashOf, SEARCH_S, searchRadius, UNSEEN } from "../rules/creature-rules";
import type { CombatTarget, Creature, CreatureContext } from "../types";
import { sees } from "./finding-ways";
import { headFor, intent } from "./walking";

/** What a creature is about: one small rule for each state of the wild ones, and the commands of pets. */

/** A player who hides or is invisible cannot be found. */
export const playerUnseen = ({ game }: Creature): boolean => game.hidden || (game.status.invis ?? 0) > 0;

type Rule = (creature: Creature, dt: number, context: CreatureContext) => void;

export const WILD_STATES: { readonly [state: string]: Rule | undefined } = {
  idle(creature, dt, context) {
    const { def } = creature;
    creature.wanderT -= dt;
    // Past the last stop this is undefined, and the creature roams round the place it has reached.
    const stop = creature.march?.[creature.marchI];
    if (stop) march(creature, stop);
    else wander(creature);
    if (creature.aggressive && def.aggro > 0 && (!def.night || creature.game.isNight())) notice(creature, context);
  },

  flee(creature, dt) {
    creature.fleeT -= dt;
    const from = creature.fleeFrom ?? creature.game;
    // The negative pace turns the direction round and skips the search for a way: it runs straight
    // off, a tenth faster than its speed.
    headFor(creature, "pos" in from ? from.pos : from, -1.1);
    if (creature.fleeT <= 0) creature.state = "idle";
  },

  chase(creature, _dt, context) {
    const { target } = creature;
    // Only the end of the hunt is decided here. The leash is measured from home, not from where
    // the chase began.
    if (
      !target ||
      !within(creature.pos, creature.home, leashOf(creature.def)) ||
      (target.isPlayer && context.safe) ||
      (target.isPet && havenAt(target.pos.x, target.pos.z))
    )
      giveUp(creature);
  },

  search(creature, dt, context) {
    const { game, pos } = creature;
    creature.searchT -= dt;
    const found =
      game.me.alive &&
      !playerUnseen(creature) &&
      !context.safe &&
      pos.distanceTo(game.pos) < searchRadius(creature.def) &&
      sees(creature, game.pos);
    if (found) attack(creature, game.me);
    else if (creature.searchT <= 0 || !within(pos, creature.home, leashOf(creature.def))) giveUp(creature);
  },

  return(creature, dt) {
    const { home, maxHp } = creature;
    creature.homingT += dt;
    // Whoever takes too long is put down at home, but only while the player is too far off to see
    // it.
    if (creature.homingT > HOMING_S && intent.far > UNSEEN) creature.pos.copy(home);
    headFor(creature, home, 1.3);
    // A fifth of full health a second: with 200 at most, a step of 0.1 s gives back 4.
    creature.hp = Math.min(maxHp, creature.hp + maxHp * 0.2 * dt);
    if (!within(creature.pos, home, 1)) return;
    // `walk` can send a stuck hunter home without `giveUp`, so the clock must stand at zero
    // already.
    creature.homingT = 0;
    creature.detour = 0;
    creature.state = "idle";
    creature.hp = maxHp;
  },
};

function attack(creature: Creature, target: CombatTarget): void {
  creature.target = target;
  creature.state = "chase";
}

function giveUp(creature: Creature): void {
  creature.homingT = 0;
  creature.state = "return";
  creature.target = null;
}

/** The player hid: it looks for him where it lost him. */
export function search(creature: Creature): void {
  creature.state = "search";
  creature.searchT = SEARCH_S;
  creature.target = null;
}

/** Event creatures walk to their goal; their home goes with them. */
function march(creature: Creature, stop: GroundPoint): void {
  headFor(creature, stop, 0.7);
  if (within(creature.pos, stop, 2)) creature.marchI++;
  // Were home left behind, the leash would end any hunt far along the march.
  creature.home.copy(creature.pos);
  creature.wander = null;
  creature.wanderT = 1;
}

function wander(creature: Creature): void {
  const { home, pen } = creature;
  if (creature.wanderT <= 0) {
    if (pen) {
      creature.wanderT = randBetween(4, 10);
      const { cocho } = pen;
      const feeds = cocho && Math.random() < 0.3;
      // As near to the trough as the fence lets it come.
      creature.wander = feeds
        ? { x: clamp(cocho.x + randBetween(-0.6, 0.6), pen.x0, pen.x1), z: pen.z0 }
        : { x: randBetween(pen.x0, pen.x1), z: randBetween(pen.z0, pen.z1) };
    } else {
      creature.wanderT = randBetween(3, 8);
      const angle = randBetween(0, TAU);
      // An even draw of the distance, not of the area, keeps it mostly near home.
      const far = randBetween(0, 7);
      const x = home.x + Math.cos(angle) * far;
      const z = home.z + Math.sin(angle) * far;
      // It would come to rest inside a tent or a gravestone.
      creature.wander = creature.game.world.grid.any(x, z, creature.radius) ? null : { x, z };
    }
  }
  const goal = creature.wander;
  if (!goal) return;
  const { pos } = creature;
  if (flatLength(goal.x - pos.x, goal.z - pos.z) <= 0.5) {
    creature.wander = null;
    // A goal on the `z0` edge marks a visit to the trough, so it turns to face it.
    if (pen?.cocho && goal.z === pen.z0) creature.rotTo = Math.atan2(pen.cocho.x - pos.x, pen.cocho.z - pos.z);
  } else headFor(creature, goal, 0.35);
}

/** The nearest of player and pets within its sight; the player wins a tie. */
function notice(creature: Creature, context: CreatureContext): void {
  const { game, pos, def } = creature;
  let prey: CombatTarget | null = null;
  // Starts at the sight range and shrinks with each find: with 12, a player at 8 is taken, a pet
  // at 8 changes nothing, and one at 6 takes his place if seen.
  let near = def.aggro;
  if (game.me.alive && !context.safe && !playerUnseen(creature)) {
    const d = pos.distanceTo(game.pos);
    if (d < near && sees(creature, game.pos)) {
      near = d;
      prey = game.me;
    }
  }
  for (const pet of context.pets) {
    if (!pet.alive || pet.mounted || pet.offDuty) continue;
    const d = pos.distanceTo(pet.pos);
    if (d < near && sees(creature, pet.pos)) {
      near = d;
      prey = pet;
    }
  }
  if (!prey) return;
  attack(creature, prey);
  if (def.boss && prey.isPlayer) {
    game.sound.play("roar", { at: pos, range: 60 });
    game.ui.toast(`${def.name} percebeu você!`);
  } else creature.cry();
}
