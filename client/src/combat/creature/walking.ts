import { MAX_SLOPE, SEA_LEVEL } from "../../world/terrain/bands";
import { AREAS } from "../../world/terrain/valley";
import type { GroundPoint } from "../../world/types";
import type { Creature } from "../types";

/** How a creature gets along: over the ground, round bodies, and never into the town. */

/** Metres; a creature looks at least this far ahead, or the short steps of fast frames would climb any cliff. */
const SLOPE_WAY = 0.25;
const STUCK_SECONDS = 2.5;
const PLAYER_RADIUS = 0.45;
/** Bodies farther apart than this on either axis never touch. */
const CLOSE = 2.5;
/** Near enough to its prey to need no push from behind. */
const PACKED = 3;

/**
 * The creature at turn: how far the player is, and where it wants to go in this frame. One record serves all.
 * Fractions lie here because each one handed to a function may become an object for the engine.
 */
export const intent = { far: Number.NaN, on: false, dx: Number.NaN, dz: Number.NaN, speed: Number.NaN };

/** Wants to walk to a point, at a part of its speed; away from the point when that is negative. */
export function headFor({ pos, def }: Creature, point: GroundPoint, pace = 1): void {
  const dx = point.x - pos.x;
  const dz = point.z - pos.z;
  const d = Math.sqrt(dx * dx + dz * dz) * Math.sign(pace);
  intent.on = Math.abs(d) > 1e-6;
  if (!intent.on) return;
  intent.dx = dx / d;
  intent.dz = dz / d;
  intent.speed = def.speed * Math.abs(pace);
}

export const insideTown = (x: number, z: number): boolean => {
  const { town } = AREAS;
  return (x - town.x) ** 2 + (z - town.z) ** 2 < town.r * town.r;
};

/** Takes the step that the creature wants, or as much of it as the ground allows. */
export function walk(creature: Creature, dt: number): void {
  const { anim, pos, isPet, state } = creature;
  anim.moving = intent.on;
  if (!intent.on) return;
  const { dx, dz, speed } = intent;
  const length = speed * dt;
  const climber = isPet || state === "return";
  const barred = !isPet && insideTown(pos.x + dx * length, pos.z + dz * length);
  const whole = !barred && canStep(creature, dx, dz, length, climber);
  let stepped = whole;
  if (whole) {
    pos.x += dx * length;
    pos.z += dz * length;
    if (isPet) creature.game.world.grid.resolve(pos, 0.35);
  } else if (!climber && !barred) stepped = slide(creature, dx * length, dz * length);

  if (!stepped && state === "idle") creature.wander = null;
  if (state === "chase" && !isPet) {
    creature.stuckT = whole ? 0 : creature.stuckT + dt;
    if (creature.stuckT > STUCK_SECONDS) {
      creature.stuckT = 0;
      creature.state = "return";
      creature.target = null;
    }
  }
  if (state !== "chase") creature.rotTo = Math.atan2(dx, dz);
  anim.speedK = speed / 4;
}

/** Whether ground, water and walls let it take a step along a unit direction. */
function canStep({ game, pos, type }: Creature, dx: number, dz: number, length: number, climber: boolean): boolean {
  const { world } = game;
  const way = Math.max(SLOPE_WAY, length);
  const x = pos.x + dx * way;
  const z = pos.z + dz * way;
  const height = world.heightAt(x, z);
  if (height <= SEA_LEVEL - (type === "caranguejo" ? 0.8 : 0.4) || world.wallAt?.(x, z)) return false;
  return climber || height - pos.y <= MAX_SLOPE * way;
}

/** Along an obstacle: east or west alone, else north or south alone. */
function slide(creature: Creature, dx: number, dz: number): boolean {
  const { pos } = creature;
  if (
    Math.abs(dx) > 1e-6 &&
    !insideTown(pos.x + dx, pos.z) &&
    canStep(creature, Math.sign(dx), 0, Math.abs(dx), false)
  ) {
    pos.x += dx;
    return true;
  }
  if (
    Math.abs(dz) > 1e-6 &&
    !insideTown(pos.x, pos.z + dz) &&
    canStep(creature, 0, Math.sign(dz), Math.abs(dz), false)
  ) {
    pos.z += dz;
    return true;
  }
  return false;
}

/**
 * Steps half out of every body that it overlaps; the other one does its half in its own turn. But never onto its prey:
 * a pack spreads round the player and does not shove him across the field.
 */
export function keepApart({ pos, radius, state, target }: Creature, all: readonly Creature[]): void {
  const prey = state === "chase" && target ? target.pos : null;
  for (const other of all) {
    const dx = pos.x - other.pos.x;
    if (dx > CLOSE || dx < -CLOSE) continue;
    const dz = pos.z - other.pos.z;
    if (dz > CLOSE || dz < -CLOSE || other.pos === pos || !other.alive || other.mounted) continue;
    const d = Math.sqrt(dx * dx + dz * dz);
    const touch = radius + other.radius;
    if (d >= touch || d <= 0.001) continue;
    const push = (touch - d) / 2 / d;
    pos.x += dx * push;
    pos.z += dz * push;
    if (!prey) continue;
    const tx = prey.x - pos.x;
    const tz = prey.z - pos.z;
    const away = Math.sqrt(tx * tx + tz * tz);
    const closer = ((dx * tx + dz * tz) * push) / away;
    if (away > PACKED || !(closer > 0)) continue;
    pos.x -= (tx / away) * closer;
    pos.z -= (tz / away) * closer;
  }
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
  pos.x += (dx / d) * overlap;
  pos.z += (dz / d) * overlap;
}

/** Turns toward the heading that it wants, along the shorter way. */
export function turn(creature: Creature, dt: number): void {
  const angle = creature.rotTo - creature.rotY;
  if (Number.isNaN(angle)) return;
  creature.rotY += Math.atan2(Math.sin(angle), Math.cos(angle)) * Math.min(1, dt * 10);
}
