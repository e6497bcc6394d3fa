import { turnBetween } from "../../base/numbers";
import { havenAt } from "../../world/rules/law";
import { MAX_SLOPE, SEA_LEVEL } from "../../world/terrain/bands";
import type { GroundPoint, World } from "../../world/types";
import { wadesTo } from "../rules/creature-rules";
import type { Creature } from "../types";
import { wayFor } from "./finding-ways";
import { footfall } from "./voice";

/** How a creature gets along: over the ground, round bodies, and never into the town or a safe post. */

/** Metres; a creature looks at least this far ahead, or the short steps of fast frames would climb any cliff. */
const SLOPE_WAY = 0.25;
const STUCK_SECONDS = 2.5;
const PLAYER_RADIUS = 0.45;
/** How fast a body makes room, m/s: a long one would jump aside otherwise. */
const ASIDE = 6;
/** Radians from one creature's way out of a heap to the next one's. */
const OWN_WAY = 2.4;
/** Near enough to its prey to need no push from behind. */
const PACKED = 3;
/** Who goes home turns by so much at a time before an obstacle, and by so much back to it in each step; radians. */
const TURN = Math.PI / 9;
const TURN_BACK = 5 * TURN;
const LEFT = [1];
const RIGHT = [-1];
const BOTH = [1, -1];

/**
 * The creature at turn: how far the player is, and where it wants to go in this frame: a unit direction, metres a
 * second, metres. One record serves all. The numbers lie here because each fraction that is handed to a function may
 * become an object for the engine.
 */
export const intent = {
  far: Number.NaN,
  on: false,
  dx: Number.NaN,
  dz: Number.NaN,
  speed: Number.NaN,
  length: Number.NaN,
};

/** Wants to walk to a point, at a part of its speed; away from the point when that is negative. */
export function headFor(creature: Creature, goal: GroundPoint, pace = 1): void {
  const { pos, def } = creature;
  const point = pace > 0 ? wayFor(creature, goal) : goal;
  const dx = point.x - pos.x;
  const dz = point.z - pos.z;
  const d = Math.sqrt(dx * dx + dz * dz) * Math.sign(pace);
  intent.on = Math.abs(d) > 1e-6;
  if (!intent.on) return;
  intent.dx = dx / d;
  intent.dz = dz / d;
  intent.speed = def.speed * Math.abs(pace);
}

/** Takes the step that the creature wants, or as much of it as the ground allows. */
export function walk(creature: Creature, dt: number): void {
  const { anim, pos, isPet, state } = creature;
  anim.moving = intent.on;
  if (!intent.on) return;
  anim.speedK = intent.speed / 4;
  if (state !== "chase") creature.rotTo = Math.atan2(intent.dx, intent.dz);
  intent.length = intent.speed * dt;
  if (!isPet && state === "return") {
    anim.moving = goHome(creature);
    return;
  }
  const barred = !isPet && entersHaven(pos);
  const whole = !barred && canStep(creature, isPet);
  if (whole) takeStep(pos);
  if (whole && isPet) creature.game.world.grid.resolve(pos, 0.35);
  const stepped = whole || (!barred && slide(creature));

  // Whoever hardly gets along the water's edge does not run on the spot.
  if (state === "idle" && (!stepped || intent.length < 0.2 * intent.speed * dt)) creature.wander = null;
  if (state !== "chase" || isPet) return;
  if (stepped) stride(creature);
  creature.stuckT = whole ? 0 : creature.stuckT + dt;
  if (creature.stuckT <= STUCK_SECONDS) return;
  creature.stuckT = 0;
  creature.state = "return";
  creature.target = null;
}

/** Hunters are heard: the longer their legs, the longer the way from step to step. */
function stride(creature: Creature): void {
  creature.stepWay += intent.length;
  if (creature.stepWay < 0.35 + 0.3 * (creature.figure?.height || 1.6)) return;
  creature.stepWay = 0;
  footfall(creature);
}

const _ahead = { x: Number.NaN, z: Number.NaN };

/** The point so many metres along the step. */
function ahead(pos: GroundPoint, way: number): GroundPoint {
  _ahead.x = pos.x + intent.dx * way;
  _ahead.z = pos.z + intent.dz * way;
  return _ahead;
}

/** Who is inside already may still leave: a horse that was set free in the square. */
function entersHaven(pos: GroundPoint): boolean {
  const next = ahead(pos, intent.length);
  const haven = havenAt(next.x, next.z);
  if (!haven) return false;
  const { x, z } = haven;
  return !havenAt(pos.x, pos.z) || Math.hypot(next.x - x, next.z - z) <= Math.hypot(pos.x - x, pos.z - z);
}

function takeStep(pos: GroundPoint): void {
  pos.x += intent.dx * intent.length;
  pos.z += intent.dz * intent.length;
}

/** Half the width of whoever walks along a palisade, m. */
const GIRTH = 0.35;

/** Rock, or what people raised to keep others out. */
const isWall = ({ wallAt, grid }: World, x: number, z: number): boolean => !!wallAt?.(x, z) || grid.barred(x, z, GIRTH);

/** Whether ground, water and walls allow the step. */
function canStep({ game, pos, type, isPet, state }: Creature, climber: boolean): boolean {
  const { world } = game;
  const way = Math.max(SLOPE_WAY, intent.length);
  const { x, z } = ahead(pos, way);
  const height = world.heightAt(x, z);
  if (height <= SEA_LEVEL - wadesTo(type)) return false;
  // Who was pushed into rock may get out of it.
  if (isWall(world, x, z) && !isWall(world, pos.x, pos.z)) return false;
  // Closed doors stop everybody but those who go home: nobody is shut out for ever.
  if (!isPet && state !== "return" && world.doors?.length && world.grid.any(x, z, 0.2, "door")) return false;
  return climber || height - pos.y <= MAX_SLOPE * way;
}

/**
 * A step homeward, round whatever lies between: it keeps a lake, a wall or the town on one side until the way is free.
 * Answers whether it got along.
 */
function goHome(creature: Creature): boolean {
  const { dx, dz } = intent;
  const { detour } = creature;
  const sides = detour > 0 ? LEFT : detour < 0 ? RIGHT : BOTH;
  const first = Math.max(0, Math.abs(detour) - TURN_BACK);
  for (let turned = first; turned < first + 2 * Math.PI; turned += TURN) {
    for (const side of sides) {
      const cos = Math.cos(turned * side);
      const sin = Math.sin(turned * side);
      intent.dx = dx * cos - dz * sin;
      intent.dz = dx * sin + dz * cos;
      if (entersHaven(creature.pos) || !canStep(creature, true)) continue;
      creature.detour = turned * side;
      creature.rotTo = Math.atan2(intent.dx, intent.dz);
      takeStep(creature.pos);
      return true;
    }
  }
  creature.detour = 0;
  return false;
}

/** Along an obstacle: east or west alone, else north or south alone. */
function slide(creature: Creature): boolean {
  const { dx, dz, length } = intent;
  return slideAlong(creature, dx * length, 0) || slideAlong(creature, 0, dz * length);
}

function slideAlong(creature: Creature, x: number, z: number): boolean {
  intent.dx = Math.sign(x);
  intent.dz = Math.sign(z);
  intent.length = Math.abs(x + z);
  if (intent.length <= 1e-6 || (!creature.isPet && entersHaven(creature.pos)) || !canStep(creature, creature.isPet))
    return false;
  takeStep(creature.pos);
  if (creature.isPet) creature.game.world.grid.resolve(creature.pos, 0.35);
  return true;
}

/** Two bodies: the unit direction from one to the other, and how near they may come. Numbers lie here as in `intent`. */
const pair = { dx: Number.NaN, dz: Number.NaN, touch: Number.NaN };

/**
 * Adds how far a body reaches toward the other: half its length ahead, half its width aside. The player's animals crowd
 * together on the way, or a column of them would lose him in narrow passages.
 */
function reachOut({ rotY, body, side, isPet, anim }: Creature): void {
  if (body === side || (isPet && anim.moving)) {
    pair.touch += side;
    return;
  }
  const sin = Math.sin(rotY);
  const cos = Math.cos(rotY);
  const ahead = (pair.dx * sin + pair.dz * cos) / body;
  const aside = (pair.dx * cos - pair.dz * sin) / side;
  pair.touch += 1 / Math.sqrt(ahead * ahead + aside * aside);
}

/**
 * Steps half out of every body that it overlaps; the other one does its half in its own turn. But never onto its prey:
 * a pack spreads round the player and does not shove him across the field.
 */
export function keepApart(creature: Creature, all: readonly Creature[], dt: number): void {
  const { pos, span, state, target } = creature;
  const prey = state === "chase" && target ? target.pos : null;
  for (const other of all) {
    const box = span + other.span;
    const dx = pos.x - other.pos.x;
    if (dx >= box || dx <= -box) continue;
    const dz = pos.z - other.pos.z;
    if (dz >= box || dz <= -box || other.pos === pos || !other.alive || other.mounted) continue;
    const d = Math.sqrt(dx * dx + dz * dz);
    if (d >= box) continue;
    // On one point: each goes a way of its own.
    const heap = d <= 0.001;
    pair.dx = heap ? Math.cos(creature.id * OWN_WAY) : dx / d;
    pair.dz = heap ? Math.sin(creature.id * OWN_WAY) : dz / d;
    pair.touch = 0;
    reachOut(creature);
    reachOut(other);
    if (d >= pair.touch) continue;
    const push = Math.min((pair.touch - d) / 2, ASIDE * dt);
    shove(creature, pair.dx * push, pair.dz * push);
    if (!prey) continue;
    const tx = prey.x - pos.x;
    const tz = prey.z - pos.z;
    const away = Math.sqrt(tx * tx + tz * tz);
    const closer = ((pair.dx * tx + pair.dz * tz) * push) / away;
    if (away > PACKED || !(closer > 0)) continue;
    shove(creature, (-tx / away) * closer, (-tz / away) * closer);
  }
}

/** Moves somebody who is pushed, but not into rock: there he slips along the wall. */
function shove({ pos, game: { world } }: Creature, dx: number, dz: number): void {
  if (!isWall(world, pos.x + dx, pos.z + dz)) {
    pos.x += dx;
    pos.z += dz;
  } else if (!isWall(world, pos.x + dx, pos.z)) pos.x += dx;
  else if (!isWall(world, pos.x, pos.z + dz)) pos.z += dz;
}

/** How fast a body that came to rest in a trunk or a boulder slips out of it, m/s. */
const SLIPS = 2;
const _out = { x: Number.NaN, z: Number.NaN };

/**
 * Packs run through trunks and boulders, or they would hang on each; but nobody rests in one. Whoever has just moved
 * slips out, round his prey and never away from it. Nothing is asked for those who stand still.
 */
export function stepOut(creature: Creature, dt: number): void {
  const { pos, side, state, target, game } = creature;
  if (intent.on || pos.x !== creature.footX || pos.z !== creature.footZ) creature.resting = false;
  if (intent.on || creature.resting || creature.pen || creature.decor || creature.isPet) return;
  _out.x = pos.x;
  _out.z = pos.z;
  game.world.grid.resolve(_out, Math.min(side, 0.5));
  let dx = _out.x - pos.x;
  let dz = _out.z - pos.z;
  if (state === "chase" && target) {
    const tx = target.pos.x - pos.x;
    const tz = target.pos.z - pos.z;
    const away = Math.min(0, dx * tx + dz * tz) / (tx * tx + tz * tz || 1);
    dx -= away * tx;
    dz -= away * tz;
  }
  const far = Math.sqrt(dx * dx + dz * dz);
  creature.resting = far < 0.01;
  if (creature.resting) return;
  const push = Math.min(1, (SLIPS * dt) / far);
  shove(creature, dx * push, dz * push);
}

/** Gives way to a player on foot, by what they overlapped when its turn began. */
export function giveWay(creature: Creature): void {
  const { game, pos, radius } = creature;
  const overlap = radius + PLAYER_RADIUS - intent.far;
  if (overlap <= 0 || intent.far <= 0.001 || game.mount || !game.me.alive) return;
  const dx = pos.x - game.pos.x;
  const dz = pos.z - game.pos.z;
  const d = Math.sqrt(dx * dx + dz * dz);
  if (d <= 0.001) return;
  shove(creature, (dx / d) * overlap, (dz / d) * overlap);
}

/** Turns toward the heading that it wants, along the shorter way. */
export function turn(creature: Creature, dt: number): void {
  const angle = turnBetween(creature.rotY, creature.rotTo);
  if (!Number.isNaN(angle)) creature.rotY += angle * Math.min(1, dt * 10);
}
