import { DoubleSide, Mesh, MeshBasicMaterial, Raycaster, Vector3 } from "three";
import { clamp } from "../../base/numbers";
import { SEA_LEVEL } from "../../world/terrain/bands";
import type { GroundPoint, ResourceNode } from "../../world/types";
import type { Game } from "../game";

/** One mesh and one ray for all rocks. */
const _rock = new Mesh(undefined, new MeshBasicMaterial({ side: DoubleSide }));
_rock.matrixAutoUpdate = false;
const _ray = new Raycaster();
const _from = new Vector3();
const _dir = new Vector3();

/** How far before the rock's surface one stands, metres. */
const STAND = 0.95;

/** Heights above the ground between which the pick comes down. Many rocks are wider there than at their foot. */
const HEIGHTS = [0.45, 0.75, 1.05] as const;

/** How far the rock reaches from its middle towards the player, there; 0 when no ray meets it. */
function surface(node: ResourceNode, ux: number, uz: number, ground: number): number {
  _dir.set(ux, 0, uz);
  let far = 0;
  for (const height of HEIGHTS) {
    _ray.set(_from.set(node.x - 5 * ux, ground + height, node.z - 5 * uz), _dir);
    _ray.far = 5;
    const hit = _ray.intersectObject(_rock, false)[0];
    if (hit) far = Math.max(far, 5 - hit.distance);
  }
  return far;
}

/** Where to stand so that the pick meets the rock; null when the player stands well, or nothing is known of it. */
export function rockSpot(game: Game, node: ResourceNode): GroundPoint | null {
  if (!node.rockGeo || !node.matrix || !game.model.rig) return null;
  const { pos, world } = game;
  const dx = node.x - pos.x;
  const dz = node.z - pos.z;
  const far = Math.hypot(dx, dz);
  if (far < 0.2) return null;
  const ux = dx / far;
  const uz = dz / far;
  _rock.geometry = node.rockGeo;
  _rock.matrix.copy(node.matrix);
  _rock.matrixWorld.copy(node.matrix);
  const reach = surface(node, ux, uz, world.heightAt(pos.x, pos.z));
  if (!reach) return null;
  const move = reach + STAND - far;
  if (Math.abs(move) < 0.12) return null;
  const back = clamp(move, -0.9, 0.9);
  const spot = { x: pos.x - ux * back, z: pos.z - uz * back };
  const height = world.heightAt(spot.x, spot.z);
  return Math.abs(height - world.heightAt(pos.x, pos.z)) > 0.6 || height < SEA_LEVEL ? null : spot;
}
