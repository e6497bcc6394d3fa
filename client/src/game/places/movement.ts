import { feature } from "../../base/feature";
import { clamp } from "../../base/numbers";
import { rimHolds, VALLEY_EDGE } from "../../world/rules/rim";
import { MAX_SLOPE, SEA_LEVEL } from "../../world/terrain/bands";
import { floorPlan } from "../../world/terrain/dungeons/free-way";
import { regionAt } from "../../world/terrain/frames";
import type { GroundPoint, World } from "../../world/types";
import type { Game } from "../game";
import { inSight } from "./in-sight";

/** Longest piece in which a way is tested, metres. */
const SUB_STEP = 0.35;
/** The living wade no deeper. */
const WADE = SEA_LEVEL - 1.2;
/** Climbing slows from this grade on. */
const EASY_GRADE = 0.36;
const GHOST_VIEW = 14;
/** Whoever gets less far than this part of his step is held up, and steps aside by that part of it. */
const HELD_UP = 0.3;
const ASIDE = 0.5;
/** Another obstacle within this distance makes a corner, metres. */
const CORNER = 0.3;

export const movementOps = feature({
  /** Moves the player by as much of (dx, dz) as ground, water, walls and obstacles allow. */
  tryMove(dx: number, dz: number): void {
    const length = Math.sqrt(dx * dx + dz * dz);
    if (!(length > 0)) return;
    const parts = Math.ceil(length / SUB_STEP - 1e-9);
    for (let i = 0; i < parts; i++) step(this, dx / parts, dz / parts, false);
  },

  /** Keeps the player out of the bodies of creatures. */
  bodyBlock(): void {
    const mine = this.mount ? 0.8 : 0.35;
    const { pos } = this;
    for (const creature of this.creatures) {
      const dx = pos.x - creature.pos.x;
      const dz = pos.z - creature.pos.z;
      if (dx > 5 || dx < -5 || dz > 5 || dz < -5) continue;
      if (!creature.alive || creature.isPet || creature.mounted || !inSight(creature)) continue;
      const s = Math.sin(creature.rotY);
      const c = Math.cos(creature.rotY);
      const front = dx * s + dz * c;
      const side = dx * c - dz * s;
      const a = (creature.body || creature.radius) + mine;
      const b = (creature.radius || 0.45) + mine;
      const k = (front / a) ** 2 + (side / b) ** 2;
      if (k >= 1) continue;
      const out = k < 1e-6 ? 0 : 1 / Math.sqrt(k);
      const f = out ? front * out : a;
      const q = side * out;
      this.tryMove(creature.pos.x + f * s + q * c - pos.x, creature.pos.z + f * c - q * s - pos.z);
    }
  },
});

const girth = (game: Game): number => (game.mount ? 0.7 : 0.4);

/**
 * After a step (dx, dz) from a point: whoever walked straight into a tree or the well would stand there for ever.
 * He slips round it. Where two obstacles meet, the corner holds him.
 */
export function slipPast(game: Game, fromX: number, fromZ: number, dx: number, dz: number): void {
  const { pos, world, state } = game;
  const length = Math.sqrt(dx * dx + dz * dz);
  if (state.ghost || (pos.x - fromX) * dx + (pos.z - fromZ) * dz > HELD_UP * length * length) return;
  const obstacle = world.grid.only(fromX + dx, fromZ + dz, girth(game) + CORNER);
  if (!obstacle) return;
  // Along its edge, the way on which he already slides.
  const ex = obstacle.z - pos.z;
  const ez = pos.x - obstacle.x;
  const aside = ((ex * dx + ez * dz < 0 ? -ASIDE : ASIDE) * length) / Math.sqrt(ex * ex + ez * ez);
  game.tryMove(ex * aside, ez * aside);
}

/** One short step. `slowed` marks a step already shortened by the climb. */
function step(game: Game, dx: number, dz: number, slowed: boolean): void {
  const { pos, world } = game;
  const ghost = !!game.state.ghost;
  let nx = pos.x + dx;
  let nz = pos.z + dz;

  if (!ghost) {
    const height = world.heightAt(nx, nz);
    if (height < WADE) {
      if (world.heightAt(nx, pos.z) >= WADE) step(game, dx, 0, slowed);
      else if (world.heightAt(pos.x, nz) >= WADE) step(game, 0, dz, slowed);
      return;
    }
    const length = Math.sqrt(dx * dx + dz * dz);
    const rise = height - world.heightAt(pos.x, pos.z);
    if (tooSteep(world, pos, { x: nx, z: nz }, length, rise)) {
      if (climbable(game, dx, 0)) step(game, dx, 0, false);
      else if (climbable(game, 0, dz)) step(game, 0, dz, false);
      return;
    }
    const grade = rise / Math.max(length, 1e-6);
    if (grade > EASY_GRADE && !slowed) {
      const k = 1 - 0.35 * Math.min(1, (grade - EASY_GRADE) / (MAX_SLOPE - EASY_GRADE));
      step(game, dx * k, dz * k, true);
      return;
    }
  }

  const region = regionAt(pos.x);
  const floor = floorPlan(region);
  const sky = !floor || region?.key === "desfiladeiro";
  if (floor) {
    // Under the open sky ghosts cross the walls, and whoever got onto one comes down.
    const open = (x: number, z: number): boolean =>
      floor(x, z) || (sky && (ghost || world.heightAt(x, z) < world.heightAt(pos.x, pos.z)));
    if (!open(nx, nz)) {
      if (open(nx, pos.z)) nz = pos.z;
      else if (open(pos.x, nz)) nx = pos.x;
      else return;
    }
  }

  const { x, z } = pos;
  if (region) {
    const { cx, cz, half } = region;
    // No rim holds a ghost: he stops where he would see the ground end, or wherever he fell.
    const end = ghost && sky ? Math.max(half - GHOST_VIEW, Math.abs(x - cx), Math.abs(z - cz)) : half;
    pos.x = clamp(nx, cx - end, cx + end);
    pos.z = clamp(nz, cz - end, cz + end);
  } else {
    pos.x = clamp(nx, -VALLEY_EDGE, VALLEY_EDGE);
    pos.z = clamp(nz, -VALLEY_EDGE, VALLEY_EDGE);
  }
  if (ghost) return;
  nx = pos.x;
  nz = pos.z;
  world.grid.resolve(pos, girth(game));
  // No rock pushes anybody into water out of which he would not find.
  if ((pos.x === nx && pos.z === nz) || world.heightAt(pos.x, pos.z) >= WADE) return;
  pos.x = x;
  pos.z = z;
}

/** Up to this height whoever waded into deep water under a cliff gets out of it again. */
const SHALLOWS = SEA_LEVEL + 0.2;

/** Whether a step is too steep, by so many metres up and along. */
function tooSteep(world: World, from: GroundPoint, to: GroundPoint, length: number, rise: number): boolean {
  if (rise > length * MAX_SLOPE) return true;
  return rise > 0 && world.heightAt(to.x, to.z) > SHALLOWS && rimHolds(world.heightAt, from, to);
}

function climbable({ pos, world }: Game, dx: number, dz: number): boolean {
  const length = Math.abs(dx + dz);
  if (length <= 1e-4) return false;
  const to = { x: pos.x + dx, z: pos.z + dz };
  return !tooSteep(world, pos, to, length, world.heightAt(to.x, to.z) - world.heightAt(pos.x, pos.z));
}
