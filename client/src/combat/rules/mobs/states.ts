import { groundDist, within } from "../../../base/distance";
import type { GroundPoint } from "../../../base/points";
import { mobReach } from "../../../data/index";
import { armFactor, HOMING_S, leashOf, SEARCH_S, searchRadius, UNSEEN } from "../creature-rules";
import { canBeSeen, type People } from "./people";
import { resolveMobStrike } from "./strike";
import type { Mob, MobPlayer, MobState } from "./types";
import type { MobWorld } from "./world";

/** What a creature is about: one small rule for each state. Each answers where it wants to go. */

/** A unit direction and metres a second. */
export interface Step {
  readonly dx: number;
  readonly dz: number;
  readonly speed: number;
}

export const STILL: Step = { dx: 0, dz: 0, speed: 0 };

interface Turn {
  world: MobWorld;
  mob: Mob;
  dt: number;
  people: People;
  /** The target, while it is one. */
  prey: MobPlayer | undefined;
  held: boolean;
}

/** Toward a point at a part of its speed; away from it when that is negative. */
function toward(mob: Mob, point: GroundPoint, pace = 1): Step {
  const d = groundDist(mob, point) * Math.sign(pace);
  if (Math.abs(d) < 1e-6) return STILL;
  return { dx: (point.x - mob.x) / d, dz: (point.z - mob.z) / d, speed: mob.def.speed * Math.abs(pace) };
}

const homeOf = (mob: Mob): GroundPoint => ({ x: mob.hx, z: mob.hz });
const strayed = (mob: Mob): boolean => !within(mob, homeOf(mob), leashOf(mob.def));

function hunt(mob: Mob, prey: MobPlayer): void {
  mob.tgt = prey.id;
  mob.st = "chase";
}

export function act(world: MobWorld, mob: Mob, dt: number, people: People, held: boolean): Step {
  const turn: Turn = { world, mob, dt, people, prey: keepTarget(mob, people), held };
  if (mob.st !== "return") mob.homingT = 0;
  let state = mob.st;
  let step = STATES[state]?.(turn) ?? STILL;
  // Whoever notices a prey, or gives one up, acts on it in the same step.
  while (mob.st !== state && (mob.st === "chase" || mob.st === "return")) {
    state = mob.st;
    step = STATES[state]?.(turn) ?? STILL;
  }
  return step;
}

/** Lets go of whom it cannot fight any more. It looks for a player who hid before its eyes. */
function keepTarget(mob: Mob, { byId, inTown }: People): MobPlayer | undefined {
  if (mob.tgt === null) return undefined;
  const prey = byId.get(mob.tgt);
  if (!prey) return undefined;
  const safe = inTown.has(prey);
  if (canBeSeen(prey) && !safe) return prey;
  if (prey.alive !== false && !safe && mob.st === "chase") {
    mob.lost = prey.id;
    mob.searchT = SEARCH_S;
    mob.st = "search";
  } else if (mob.st === "chase") mob.st = "return";
  mob.tgt = null;
  return undefined;
}

const STATES: { readonly [state in MobState]?: (turn: Turn) => Step } = {
  idle(turn) {
    const { mob, world, people } = turn;
    const marching = march(mob);
    const step = wander(turn, marching) ?? marching ?? STILL;
    const { aggro, night } = mob.def;
    if (!mob.aggressive || !(aggro > 0) || (night && !world.isNight())) return step;
    const prey = nearestPrey(world, mob, people);
    if (!prey) return step;
    hunt(mob, prey);
    turn.prey = prey;
    return step;
  },

  search({ mob, dt, people }) {
    mob.searchT -= dt;
    const lost = mob.lost === null ? undefined : people.byId.get(mob.lost);
    if (lost && canBeSeen(lost) && !people.inTown.has(lost) && within(mob, lost, searchRadius(mob.def)))
      hunt(mob, lost);
    else if (mob.searchT <= 0 || strayed(mob)) mob.st = "return";
    return STILL;
  },

  flee({ mob, dt, people }) {
    mob.fleeT -= dt;
    const from = mob.fleeFrom === null ? undefined : people.byId.get(mob.fleeFrom);
    const step = from ? toward(mob, from, -1.1) : STILL;
    if (mob.fleeT <= 0) mob.st = "idle";
    return step;
  },

  chase(turn) {
    const { world, mob, people, held } = turn;
    const prey = turn.prey ?? (mob.tgt === null ? undefined : people.byId.get(mob.tgt));
    if (!prey || strayed(mob)) {
      mob.st = "return";
      mob.tgt = null;
      return STILL;
    }
    mob.r = Math.atan2(prey.x - mob.x, prey.z - mob.z);
    const d = groundDist(mob, prey);
    if (!held && mob.busyT <= 0) useSpecial(turn, prey, d);
    if (held || mob.busyT > 0) return STILL;
    if (d > mobReach(mob.def) - 0.2) return toward(mob, world.way(mob, prey, false));
    if (mob.atkCD <= 0) strike(turn, prey);
    return STILL;
  },

  return({ world, mob, dt, people }) {
    const home = homeOf(mob);
    mob.homingT += dt;
    const seen = (point: GroundPoint): boolean => people.all.any(point.x, point.z, UNSEEN);
    // Water or rock may lie between.
    if (mob.homingT > HOMING_S && !seen(mob) && !seen(home)) Object.assign(mob, home);
    if (within(mob, home, 1)) {
      mob.st = "idle";
      mob.hp = mob.mhp;
      return STILL;
    }
    mob.hp = Math.min(mob.mhp, mob.hp + mob.mhp * 0.2 * dt);
    return toward(mob, world.way(mob, home, true), 1.3);
  },
};

/** Creatures of an event walk to their goal, and their home goes with them. Null when there is no way left. */
function march(mob: Mob): Step | null {
  const stop = mob.march?.[mob.mi];
  if (!stop) return null;
  mob.hx = mob.x;
  mob.hz = mob.z;
  if (!within(mob, stop, 2)) return toward(mob, stop, 0.7);
  mob.mi++;
  return STILL;
}

function wander({ mob, world, dt }: Turn, marching: Step | null): Step | null {
  mob.wanderT -= dt;
  if (marching) {
    mob.wanderT = 1;
    mob.wander = null;
    return null;
  }
  if (mob.wanderT <= 0) {
    mob.wanderT = world.rand(3, 8);
    const angle = world.rand(0, 6.28);
    const far = world.rand(0, 7);
    mob.wander = { x: mob.hx + Math.cos(angle) * far, z: mob.hz + Math.sin(angle) * far };
  }
  if (!mob.wander) return null;
  if (!within(mob, mob.wander, 0.5)) return toward(mob, mob.wander, 0.35);
  mob.wander = null;
  return null;
}

/** At the same distance, whoever came first. */
function nearestPrey(world: MobWorld, mob: Mob, { prey }: People): MobPlayer | null {
  let best: MobPlayer | null = null;
  let near = mob.def.aggro;
  prey.each(mob.x, mob.z, near, (player) => {
    const d = groundDist(mob, player);
    if ((d < near || (best && d === near && player.id < best.id)) && world.sees(mob, player)) {
      near = d;
      best = player;
    }
  });
  return best;
}

/** The first special attack that is ready: a boss's slam, a breath, a spell. */
function useSpecial({ world, mob }: Turn, prey: MobPlayer, d: number): void {
  const { id, def } = mob;
  if (def.boss && mob.slamCD <= 0 && d < 7) {
    mob.slamCD = 8;
    mob.busyT = 1.3;
    mob.atkN++;
    world.events.push({ t: "mslam", id, x: mob.x, z: mob.z });
  } else if (def.breath && mob.breathCD <= 0 && d > 2 && d < def.breath.range) {
    mob.breathCD = def.breath.cd;
    mob.busyT = 1.1;
    mob.atkN++;
    world.events.push({ t: "mbreath", id, to: prey.id, tx: prey.x, tz: prey.z });
  } else if (def.magic && mob.castCD <= 0 && d > 2.5 && d < 14) {
    mob.castCD = world.rand(4, 7);
    const spells = typeof def.magic === "string" ? [def.magic] : def.magic;
    const s = spells[Math.floor(world.rnd() * spells.length)];
    if (s) world.events.push({ t: "mcast", id, to: prey.id, s });
  }
}

function strike({ world, mob }: Turn, prey: MobPlayer): void {
  mob.atkCD = mob.def.atk;
  mob.atkN++;
  const result = resolveMobStrike(mob.def, prey, world.isNight(), world.rnd, armFactor(mob));
  world.events.push({ t: "mstrike", id: mob.id, to: prey.id, ...result });
}
