import { groundDist } from "../../../base/distance";
import { bodyRadius, countHolds } from "../creature-rules";
import { dropCorpse } from "./corpses";
import { gather, type People } from "./people";
import { SpatialHash } from "./spatial-hash";
import { act, STILL, type Step } from "./states";
import type { Mob, MobPlayer } from "./types";
import type { MobWorld } from "./world";

/** One step of all creatures. A large world with few players costs little: who is far from everybody rests. */

const IDLE_SKIP_R = 70;
/** Nobody comes back to life before a player's eyes. */
const RESPAWN_FAR = 25;
const EVENT_GONE_S = 7;
const STUCK_S = 2.5;
/** Cells for bodies that may touch. */
const CROWD_CELL = 4;

export function tick(world: MobWorld, dt: number, players: readonly MobPlayer[]): void {
  const now = world.now();
  for (const corpse of world.corpses.values()) if (now > corpse.until) dropCorpse(world, corpse);
  const people = gather(world, players);
  const awake: Mob[] = [];
  for (const mob of world.mobs.values()) {
    if (mob.st === "dead") lieDead(world, mob, dt, now, people);
    else if (!rests(mob, people)) {
      live(world, mob, dt, people);
      if (isAlive(mob)) awake.push(mob);
    } else {
      countAttacks(mob, dt);
      mob.moving = false;
    }
  }
  keepApart(world, awake);
  world.nearby = null;
}

/** Asked again after a rule may have killed it. */
const isAlive = (mob: Mob): boolean => mob.st !== "dead";

function lieDead(world: MobWorld, mob: Mob, dt: number, now: number, people: People): void {
  mob.dead += dt;
  if (mob.ev !== undefined) {
    // It stays as long as there is something to loot.
    if (mob.dead > EVENT_GONE_S && mob.corpse === null) world.mobs.delete(mob.id);
    return;
  }
  if (now <= mob.respawnAt || mob.corpse !== null || people.all.any(mob.hx, mob.hz, RESPAWN_FAR)) return;
  const { x, z } = world.spawnPoint(mob.zone);
  world.reroll(mob);
  mob.x = mob.hx = x;
  mob.z = mob.hz = z;
  mob.hp = mob.mhp = mob.def.hp;
  mob.st = "idle";
  mob.tgt = null;
  mob.dead = 0;
  mob.hits = new Map();
  mob.aggressive = !mob.def.passive;
  mob.status = {};
  mob.busyT = 0;
  world.events.push({ t: "mspawn", id: mob.id });
}

const running = (left: number | undefined): boolean => (left ?? 0) > 0;

function rests(mob: Mob, people: People): boolean {
  const { status } = mob;
  return (
    mob.st === "idle" &&
    !mob.march &&
    mob.tgt === null &&
    mob.hp >= mob.mhp &&
    !running(status.para) &&
    !running(status.stun) &&
    !running(status.mortal) &&
    !running(status.stunImm) &&
    !status.bleed &&
    !status.poison &&
    !people.all.any(mob.x, mob.z, IDLE_SKIP_R)
  );
}

function countAttacks(mob: Mob, dt: number, frozen = false): void {
  if (!frozen) mob.atkCD -= dt;
  mob.slamCD -= dt;
  mob.breathCD -= dt;
  mob.castCD -= dt;
  mob.busyT -= dt;
}

function live(world: MobWorld, mob: Mob, dt: number, people: People): void {
  const { status, def } = mob;
  const frozen = running(status.para) || running(status.stun);
  countAttacks(mob, dt, frozen);
  mob.moving = false;
  countHolds(mob.status, dt);
  if (!burn(world, mob, dt)) return;
  const held = running(status.para) || running(status.stun);
  if (def.regen && !running(status.mortal)) mob.hp = Math.min(mob.mhp, mob.hp + def.regen * dt);
  const step = act(world, mob, dt, people, held);
  if (!held && step !== STILL) move(world, mob, dt, step);
}

/** False when it died of its wounds. */
function burn(world: MobWorld, mob: Mob, dt: number): boolean {
  for (const kind of ["bleed", "poison"] as const) {
    const dot = mob.status[kind];
    if (!dot) continue;
    dot.t -= dt;
    dot.acc += dt;
    if (dot.acc >= 1 - 1e-9) {
      dot.acc -= 1;
      mob.hp -= dot.dps;
      world.events.push({ t: "mdot", id: mob.id, dmg: dot.dps, k: kind, by: dot.src });
      if (mob.hp <= 0) {
        world.kill(mob, { id: dot.src, party: dot.party });
        return false;
      }
    }
    if (dot.t <= 0) delete mob.status[kind];
  }
  return true;
}

/** The whole step, or along an obstacle: east or west alone, else north or south alone. */
function move(world: MobWorld, mob: Mob, dt: number, { dx, dz, speed }: Step): void {
  const { x, z, type } = mob;
  const way = speed * dt;
  const can = (toX: number, toZ: number): boolean => world.okGround(toX, toZ, type) && world.climbOk(mob, toX, toZ);
  const whole = can(x + dx * way, z + dz * way);
  if (whole) {
    mob.x += dx * way;
    mob.z += dz * way;
  } else if (dx !== 0 && can(x + dx * way, z)) mob.x += dx * way;
  else if (dz !== 0 && can(x, z + dz * way)) mob.z += dz * way;
  else if (mob.st === "idle") mob.wander = null;
  if (mob.x !== x || mob.z !== z) {
    mob.moving = true;
    mob.spd = speed;
    if (mob.st !== "chase") mob.r = Math.atan2(dx, dz);
  }
  if (whole) mob.stuckT = 0;
  else if (mob.st === "chase") mob.stuckT += dt;
  if (mob.stuckT <= STUCK_S) return;
  mob.stuckT = 0;
  mob.st = "return";
  mob.tgt = null;
}

/** Bodies that overlap step half out of each other, so that a pack stands round its prey and not in one point. */
function keepApart(world: MobWorld, awake: readonly Mob[]): void {
  if (awake.length < 2) return;
  const crowd = new SpatialHash(CROWD_CELL, awake);
  for (const mob of awake) {
    const radius = bodyRadius(mob.def);
    crowd.each(mob.x, mob.z, CROWD_CELL, (other) => {
      if (other.id <= mob.id) return;
      const touch = radius + bodyRadius(other.def);
      const d = groundDist(mob, other);
      if (d >= touch) return;
      // Two in one point part along a line of their own.
      const dx = d > 0.001 ? (mob.x - other.x) / d : Math.cos(mob.id);
      const dz = d > 0.001 ? (mob.z - other.z) / d : Math.sin(mob.id);
      const push = (touch - d) / 2;
      nudge(world, mob, dx * push, dz * push);
      nudge(world, other, -dx * push, -dz * push);
    });
  }
}

function nudge(world: MobWorld, mob: Mob, dx: number, dz: number): void {
  if (running(mob.status.para) || running(mob.status.stun)) return;
  const x = mob.x + dx;
  const z = mob.z + dz;
  if (!world.okGround(x, z, mob.type) || !world.climbOk(mob, x, z)) return;
  mob.x = x;
  mob.z = z;
}
