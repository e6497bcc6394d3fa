import { DoubleSide, Mesh, MeshBasicMaterial, Raycaster, Vector3 } from "three";
import { clamp } from "../../base/numbers";
import { pickReach } from "../../models/rig/pick-reach";
import { MAX_SLOPE, SEA_LEVEL } from "../../world/terrain/bands";
import type { GroundPoint, ResourceNode } from "../../world/types";
import type { Game } from "../game";

/** One mesh and one ray for all rocks. */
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
function widthAt(node: ResourceNode, ux: number, uz: number, y: number): number {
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

/** Lays the one rock where a node's is. Answers false when nothing is known of it. */
function take({ rockGeo, matrix }: Partial<ResourceNode>): boolean {
  if (!rockGeo || !matrix) return false;
  _rock.geometry = rockGeo;
  _rock.matrix.copy(matrix);
  _rock.matrixWorld.copy(matrix);
  return true;
}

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

/** Steps aside that one tries, in radians round the rock, where a slope hides it from straight ahead; and how far they go. */
const ASIDE = [0.4, -0.4, 0.8, -0.8, 1.2, -1.2, 1.6, -1.6] as const;
const FARTHEST = 2.2;

/** Nobody is led up or down more than this, nor into the water. */
function canStand(world: Game["world"], from: GroundPoint, { x, z }: GroundPoint, climb: number): boolean {
  const height = world.heightAt(x, z);
  return Math.abs(height - world.heightAt(from.x, from.z)) <= climb && height >= SEA_LEVEL;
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
  const ahead = placeFor(game, node, dx / far, dz / far, 0.9);
  const moves = ahead && Math.hypot(ahead.x - pos.x, ahead.z - pos.z) >= 0.12 && canStand(world, pos, ahead, 0.6);
  const straight = moves ? ahead : null;
  if (aim(world, node, straight ?? pos).misses < NEAR) return straight;
  for (const turn of ASIDE) {
    const [s, c] = [Math.sin(turn), Math.cos(turn)];
    const spot = placeFor(game, node, (dx * c - dz * s) / far, (dx * s + dz * c) / far, 0.9);
    if (!spot) continue;
    const way = Math.hypot(spot.x - pos.x, spot.z - pos.z);
    // As steep as one can walk.
    if (way > FARTHEST || !canStand(world, pos, spot, MAX_SLOPE * way)) continue;
    if (aim(world, node, spot).misses < NEAR) return spot;
  }
  return straight;
}

/** How high above the feet of somebody at a place the pick meets the rock; null when nothing is known of it. */
export function blowHeight(game: Game, node: Partial<ResourceNode> & GroundPoint, from: GroundPoint): number | null {
  if (!take(node)) return null;
  const { height, misses } = aim(game.world, node as ResourceNode, from);
  return misses < Number.POSITIVE_INFINITY ? height : null;
}
