import { type BufferGeometry, DoubleSide, type Matrix4, Mesh, MeshBasicMaterial, Raycaster, Vector3 } from "three";
import { clamp, lerp } from "../../base/numbers";
import { pickReach } from "../../models/rig/pick-reach";
import { MAX_SLOPE, SEA_LEVEL } from "../../world/terrain/bands";
import type { GroundPoint, ResourceNode } from "../../world/types";
import type { Game } from "../game";

/** One mesh and one ray for all rocks and trunks. */
const _rock = new Mesh(undefined, new MeshBasicMaterial({ side: DoubleSide }));
_rock.matrixAutoUpdate = false;
const _ray = new Raycaster();
const _from = new Vector3();
const _dir = new Vector3();

/** Heights above the feet at which the pick can come down, metres. */
const HEIGHTS = [0.2, 0.32, 0.45, 0.57, 0.69, 0.81, 0.93] as const;
/** It comes down here unless another height is better by more than a tenth of what they differ. */
const USUAL = 0.45;

const strange = (height: number): number => 0.1 * Math.abs(height - USUAL);

/** How far the rock reaches from its middle towards the player, at a height in the world; 0 when no ray meets it. */
export function widthAt(node: GroundPoint, ux: number, uz: number, y: number): number {
  _ray.set(_from.set(node.x - 5 * ux, y, node.z - 5 * uz), _dir.set(ux, 0, uz));
  _ray.far = 5;
  const hit = _ray.intersectObject(_rock, false)[0];
  return hit ? 5 - hit.distance : 0;
}

/** The pick's other point is so much higher. Where the rock hangs over, one stands up to so much further off for it. */
const HEAD = 0.4;
const SPARES = 0.12;

/** How far the rock reaches towards the player where the pick comes down, without burying its head. */
function surface(node: ResourceNode, ux: number, uz: number, y: number): number {
  const width = widthAt(node, ux, uz, y);
  return width && clamp(widthAt(node, ux, uz, y + HEAD), width, width + SPARES);
}

/** Lays the one rock where a shape stands in the world. Answers false when nothing is known of it. */
export function lay(shape: BufferGeometry | undefined, matrix: Matrix4 | undefined): boolean {
  if (!shape || !matrix) return false;
  _rock.geometry = shape;
  _rock.matrix.copy(matrix);
  _rock.matrixWorld.copy(matrix);
  return true;
}

const take = ({ rockGeo, matrix }: Partial<ResourceNode>): boolean => lay(rockGeo, matrix);

/** How far from the rock's middle one stands on such ground for the pick to meet its widest part; 0 when none is in reach. */
function distance(node: ResourceNode, ux: number, uz: number, ground: number): number {
  let far = 0;
  let widest = 0;
  for (const height of HEIGHTS) {
    const reach = surface(node, ux, uz, ground + height);
    if (reach - strange(height) <= widest) continue;
    widest = reach - strange(height);
    far = reach + pickReach(height);
  }
  return far;
}

/** The blow that comes nearest to the rock's surface: how high above the feet, and how far it misses, in metres. */
const _blow = { height: USUAL as number, misses: Number.POSITIVE_INFINITY };

function aim(world: Game["world"], node: ResourceNode, from: GroundPoint): typeof _blow {
  const dx = node.x - from.x;
  const dz = node.z - from.z;
  const far = Math.hypot(dx, dz) || 1;
  const ground = world.heightAt(from.x, from.z);
  let least = Number.POSITIVE_INFINITY;
  _blow.misses = Number.POSITIVE_INFINITY;
  for (const height of HEIGHTS) {
    const reach = surface(node, dx / far, dz / far, ground + height);
    const misses = Math.abs(far - reach - pickReach(height));
    if (!reach || misses + strange(height) >= least) continue;
    least = misses + strange(height);
    _blow.height = height;
    _blow.misses = misses;
  }
  return _blow;
}

/** A blow that misses by more meets air. */
const NEAR = 0.15;

/**
 * Where a slope hides the rock from straight ahead one tries other sides of it, so many radians round: the nearest first.
 * Nobody is led further than so many metres.
 */
const ASIDE = [0.4, 0.8, 1.2, 1.6, 2, 2.4, 2.8].flatMap((turn) => [turn, -turn]);
const FARTHEST = 4;
/** So much nearer or further off he may stand than now. */
const MOST = 1.4;
/** Straight ahead one steps up or down no more than this. */
const STEP = 0.6;

const _body = { x: 0, z: 0 };
/** Obstacles may push him so far from his place. */
const PUSHED = 0.1;

/** Nobody is led into the water, nor into an obstacle. */
export function standsFirm(world: Game["world"], { x, z }: GroundPoint): boolean {
  _body.x = x;
  _body.z = z;
  world.grid.resolve(_body, 0.4);
  return world.heightAt(x, z) >= SEA_LEVEL && Math.hypot(_body.x - x, _body.z - z) < PUSHED;
}

/** Whether the way to a place is nowhere too steep to climb. */
function canClimb(world: Game["world"], from: GroundPoint, to: GroundPoint, way: number): boolean {
  const pieces = Math.ceil(way / 0.4);
  let before = world.heightAt(from.x, from.z);
  for (let i = 1; i <= pieces; i++) {
    const height = world.heightAt(lerp(from.x, to.x, i / pieces), lerp(from.z, to.z, i / pieces));
    if (height - before > (MAX_SLOPE * way) / pieces) return false;
    before = height;
  }
  return true;
}

/** The place from which one who looks along (ux, uz) meets the rock; null without one. He moves no further than `most`. */
function placeFor(game: Game, node: ResourceNode, ux: number, uz: number, most: number): GroundPoint | null {
  const { pos, world } = game;
  const far = Math.hypot(node.x - pos.x, node.z - pos.z);
  let height = world.heightAt(node.x - ux * far, node.z - uz * far);
  let spot: GroundPoint | null = null;
  // On a slope, another place has another height, and the rock another width there.
  for (let i = 0; i < 3; i++) {
    const wanted = distance(node, ux, uz, height);
    if (!wanted) break;
    const stands = clamp(wanted, far - most, far + most);
    spot = { x: node.x - ux * stands, z: node.z - uz * stands };
    height = world.heightAt(spot.x, spot.z);
  }
  return spot;
}

/** Where to stand so that the pick meets the rock; null when the player stands well, or nothing is known of it. */
export function rockSpot(game: Game, node: ResourceNode): GroundPoint | null {
  if (!game.model.rig || !take(node)) return null;
  const { pos, world } = game;
  const dx = node.x - pos.x;
  const dz = node.z - pos.z;
  const far = Math.hypot(dx, dz);
  if (far < 0.2) return null;
  const ahead = placeFor(game, node, dx / far, dz / far, MOST);
  const moves = ahead && Math.hypot(ahead.x - pos.x, ahead.z - pos.z) >= 0.12 && standsFirm(world, ahead);
  const climbs = moves ? Math.abs(world.heightAt(ahead.x, ahead.z) - world.heightAt(pos.x, pos.z)) : 0;
  const straight = moves && climbs <= STEP ? ahead : null;
  if (aim(world, node, straight ?? pos).misses < NEAR) return straight;
  for (const turn of ASIDE) {
    const [s, c] = [Math.sin(turn), Math.cos(turn)];
    const spot = placeFor(game, node, (dx * c - dz * s) / far, (dx * s + dz * c) / far, MOST);
    if (!spot) continue;
    const way = Math.hypot(spot.x - pos.x, spot.z - pos.z);
    if (way > FARTHEST || aim(world, node, spot).misses >= NEAR) continue;
    if (standsFirm(world, spot) && canClimb(world, pos, spot, way)) return spot;
  }
  return straight;
}

/** How high above the feet the pick meets the bank on which a rock lies out of reach, or comes nearest to it. */
function bankHeight(world: Game["world"], node: GroundPoint, from: GroundPoint): number {
  const far = Math.hypot(node.x - from.x, node.z - from.z) || 1;
  const ground = world.heightAt(from.x, from.z);
  let least = Number.POSITIVE_INFINITY;
  let best: number = USUAL;
  for (const height of HEIGHTS) {
    const ahead = pickReach(height) / far;
    const bank = world.heightAt(lerp(from.x, node.x, ahead), lerp(from.z, node.z, ahead)) - ground;
    if (Math.abs(bank - height) >= least) continue;
    least = Math.abs(bank - height);
    best = height;
  }
  return best;
}

/** How high above the feet of somebody at a place the pick meets the rock; null when nothing is known of it. */
export function blowHeight(game: Game, node: Partial<ResourceNode> & GroundPoint, from: GroundPoint): number | null {
  if (!take(node)) return null;
  const { height, misses } = aim(game.world, node as ResourceNode, from);
  return misses < Number.POSITIVE_INFINITY ? height : bankHeight(game.world, node, from);
}
