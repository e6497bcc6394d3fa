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
const STAND = 0.85;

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
  _from.set(node.x - 5 * ux, world.heightAt(pos.x, pos.z) + 0.45, node.z - 5 * uz);
  _ray.set(_from, _dir.set(ux, 0, uz));
  _ray.far = 5;
  const hit = _ray.intersectObject(_rock, false)[0];
  if (!hit) return null;
  const move = 5 - hit.distance + STAND - far;
  if (Math.abs(move) < 0.12) return null;
  const back = clamp(move, -0.9, 0.9);
  const spot = { x: pos.x - ux * back, z: pos.z - uz * back };
  const height = world.heightAt(spot.x, spot.z);
  return Math.abs(height - world.heightAt(pos.x, pos.z)) > 0.6 || height < SEA_LEVEL ? null : spot;
}
