/** A player's house: log cabin, half-timbered house or tower, with a plate, a chest by the door and a lamp. */
import {
  type BufferGeometry,
  DoubleSide,
  Group,
  Matrix4,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  PlaneGeometry,
  Vector3,
} from "three";
import { CityBatcher, unregisterCityParts } from "../../render/city/city-batcher";
import { eachMesh } from "../../render/geometry/meshes";
import { cylinder } from "../../render/geometry/round-shapes";
import { boxGeometry } from "../../render/geometry/shapes";
import { flameBillboard } from "../../render/materials/flame";
import type { AddShape } from "../town/site";
import type { Collider, GroundPoint, World } from "../types";
import { BODIES } from "./bodies";
import { HOUSE_TYPES, type HouseKind } from "./house-types";
import { housePlate } from "./plate";

/**
 * Keep this as long as the house stands: `removeHouse` needs its group, colliders and grid to undo
 * the work.
 */
export interface HouseBuild {
  group: Group;
  /** The body's obstacles, then the chest's. */
  cols: Collider[];
  chest: GroundPoint;
  /** Before the front wall. */
  door: GroundPoint;
  /** Radius of the footprint. */
  r: number;
  /**
   * The grid that holds `cols`; they must be taken out of this same one.
   */
  grid: World["grid"];
  /** Mouths of its chimneys, in the world. */
  smoke: { x: number; y: number; z: number }[];
}

export interface HouseOptions {
  type: HouseKind;
  x: number;
  z: number;
  /** The door looks along +z turned by it. */
  ry: number;
  owner: string;
}

/** `world` may be the recording view of an area: the house's obstacles then leave with it. */
export function buildHouse(
  parent: Object3D,
  { M, heightAt, grid }: Pick<World, "M" | "heightAt" | "grid">,
  { type, x, z, ry, owner }: HouseOptions,
): HouseBuild {
  const { w, d } = HOUSE_TYPES[type];
  const corners = [-1, 1].flatMap((sx) => [-1, 1].map((sz) => heightAt(x + (sx * w) / 2, z + (sz * d) / 2)));
  // The highest sample sets the level, so a slope falls away under the base instead of rising
  // through the floor. If the highest is 1.2, `base` is 1.15 and the stone slab, 0.7 thick about
  // that height, reaches from 0.8 to 1.5.
  const base = Math.max(heightAt(x, z), ...corners) - 0.05;
  // Turns house metres into world metres: first the turn by `ry`, then the move to the site.
  const frame = new Matrix4().makeRotationY(ry).setPosition(x, base, z);
  const out = (px: number, py: number, pz: number): Vector3 => new Vector3(px, py, pz).applyMatrix4(frame);

  const batcher = new CityBatcher();
  const [turn, place] = [new Matrix4(), new Matrix4()];
  // Reuses two matrices for all shapes. Since each spin is multiplied on the right, a shape turns
  // about z first, then x, then y, and is moved to its place last.
  const put: AddShape = (shape, key, px, py, pz, rotX = 0, rotY = 0, rotZ = 0) => {
    place.makeTranslation(px, py, pz);
    for (const [angle, spin] of [
      [rotY, turn.makeRotationY],
      [rotX, turn.makeRotationX],
      [rotZ, turn.makeRotationZ],
    ] as const)
      if (angle) place.multiply(spin.call(turn, angle));
    // The house's own frame goes in front, so it acts after the shape's placing within the house.
    batcher.add(shape, key, place.premultiply(frame));
  };

  const round = type === "torre";
  if (round) put(cylinder(4, 4.15, 0.7, 20), "stone", 0, 0, 0);
  else put(boxGeometry(w + 1.2, 0.7, d + 1.2), "stone", 0, 0, 0);
  const mouth = BODIES[type](put, w, d);

  const chest = round ? out(2.55, 0, 4.5) : out(w / 2 - 0.2, 0, d / 2 + 1.2);
  const door = round ? out(0, 0, 5) : out(0, 0, d / 2 + 1.6);
  // The chest stands on the ground before the house, wherever that lies.
  const foot = heightAt(chest.x, chest.z) - base;
  // The same spot as `chest`, but in house metres, because `put` applies the frame itself. Change
  // both together, or the chest and its collider part.
  const [cx, cz] = round ? [2.55, 4.5] : [w / 2 - 0.2, d / 2 + 1.2];
  // `foot` is the ground's height relative to `base`: where the ground lies 0.4 below it, the
  // box's middle comes to -0.4 + 0.3 = -0.1 and its underside rests on the ground.
  put(boxGeometry(1, 0.6, 0.65), "darkwood", cx, foot + 0.3, cz);
  put(boxGeometry(1.04, 0.12, 0.7), "iron", cx, foot + 0.64, cz);
  put(boxGeometry(0.92, 0.1, 0.58), "wood", cx, foot + 0.68, cz);
  for (const side of [-0.28, 0.28]) put(boxGeometry(0.08, 0.12, 0.72), "iron", cx + side, foot + 0.69, cz);
  const [px, pz] = [-w / 2 - 0.2, d / 2 + 1.4];
  put(cylinder(0.06, 0.06, 2, 6), "darkwood", px, 1, pz);
  // The lamp hangs from the corner; before a tower it stands on a post.
  const [lx, lz] = [w / 2 + 0.3, d / 2 + 0.4];
  if (round) put(cylinder(0.05, 0.07, 2.5, 6), "darkwood", lx, 0.85, lz);
  else put(boxGeometry(0.07, 0.07, 0.9), "darkwood", lx - 0.12, 2.62, lz - 0.25, 0, 0.6);
  put(cylinder(0.13, 0.09, 0.08, 6), "iron", lx, 2.06, lz);

  const group = new Group();
  parent.add(group);
  // All calls of `put` come before this, since the flush hands what they gathered to the group.
  batcher.flush(group, M, { name: `casa:${owner}` });

  // The plate carries its owner's name, so it has a texture and a material of its own, which
  // `removeHouse` disposes.
  const plate = new Mesh(
    new PlaneGeometry(1.4, 0.52),
    new MeshStandardMaterial({ map: housePlate(owner || "Casa"), roughness: 0.9, side: DoubleSide }),
  );
  plate.position.copy(out(px, 1.75, pz + 0.08));
  plate.rotation.y = ry;
  plate.castShadow = true;
  group.add(plate);
  const lamp = flameBillboard(0.25, undefined, 1.6);
  lamp.position.copy(out(lx, 2.2, lz));
  group.add(lamp);

  const cols: Collider[] = [];
  if (round) cols.push(grid.add(x, z, 4, "house"));
  else
    for (const share of [-1, 0, 1]) {
      // Three circles in a row stand in for the oblong. For the cabana, 6 by 5, they lie at -2, 0
      // and 2 along the width, each with a radius of 2.5 + 0.3 = 2.8.
      const at = out((share * w) / 3, 0, 0);
      cols.push(grid.add(at.x, at.z, Math.max(d / 2, w / 4.5) + 0.3, "house"));
    }
  cols.push(grid.add(chest.x, chest.z, 0.5, "chest"));
  const top = mouth && out(...mouth);
  return {
    ...{ group, cols, grid, r: 0.55 * Math.max(w, d) + 0.4 },
    ...{ chest: { x: chest.x, z: chest.z }, door: { x: door.x, z: door.z } },
    smoke: top ? [{ x: top.x, y: top.y, z: top.z }] : [],
  };
}

/**
 * Accepts null or undefined and then does nothing, so a caller need not know whether a house
 * stands.
 */
export function removeHouse(parent: Object3D, built: HouseBuild | null | undefined): void {
  if (!built) return;
  const { group, cols, grid } = built;
  parent.remove(group);
  unregisterCityParts(group);
  eachMesh(group, (mesh: Mesh<BufferGeometry, MeshStandardMaterial>) => {
    mesh.geometry.dispose();
    const { map } = mesh.material;
    // Geometries are all disposed, but materials only where the map is a canvas texture, as on the
    // plate. The walls' materials come from the world's `M` and must outlive the house.
    if (!(map as { isCanvasTexture?: boolean } | null)?.isCanvasTexture) return;
    map!.dispose();
    mesh.material.dispose();
  });
  for (const collider of cols) {
    // Switched off as well as taken out, so that whoever still holds the collider can tell it no
    // longer counts.
    collider.on = false;
    grid.remove(collider);
  }
}
