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
import { cone, cylinder } from "../../render/geometry/round-shapes";
import { boxGeometry, gableRoofGeometry, scaleUv, triangleGeometry } from "../../render/geometry/shapes";
import { flameBillboard } from "../../render/materials/flame";
import type { AddShape } from "../town/site";
import type { Collider, GroundPoint, World } from "../types";
import { HOUSE_TYPES, type HouseKind } from "./house-types";
import { housePlate } from "./plate";

export interface HouseBuild {
  group: Group;
  /** The body's obstacles, then the chest's. */
  cols: Collider[];
  chest: GroundPoint;
  /** Before the front wall. */
  door: GroundPoint;
  /** Radius of the footprint. */
  r: number;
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

const { PI } = Math;

/** Where a body ends: its chimney's mouth, house metres. */
type Body = (put: AddShape, w: number, d: number) => readonly [x: number, y: number, z: number] | null;

function cabin(put: AddShape, w: number, d: number): ReturnType<Body> {
  const along = cylinder(0.17, 0.17, w + 0.5, 8).rotateZ(PI / 2);
  const across = cylinder(0.17, 0.17, d + 0.5, 8).rotateX(PI / 2);
  for (let k = 0; k < 9; k++) {
    const y = 0.55 + 0.32 * k;
    for (const side of [-1, 1]) {
      put(along, "bark", 0, y, (side * d) / 2);
      put(across, "bark", (side * w) / 2, y + 0.16, 0);
    }
  }
  const eaves = 3.43;
  put(gableRoofGeometry(d, w, 1.9, 0.6, 2.2), "roofRed", 0, eaves, 0, 0, PI / 2);
  for (const side of [-1, 1]) put(triangleGeometry(d, 1.9, 2.5), "wood", (side * w) / 2, eaves, 0, 0, (side * PI) / 2);
  put(boxGeometry(0.8, 3.6, 0.8, 1.5), "brick", -0.3 * w, eaves + 0.8, -0.2 * d);
  put(boxGeometry(1.2, 2, 0.14, 1.2), "darkwood", 0, 1.35, d / 2 + 0.2);
  put(boxGeometry(0.7, 0.6, 0.06), "glassWarm", 0.3 * w, 1.9, d / 2 + 0.2);
  for (const dx of [-0.42, 0.42]) put(boxGeometry(0.1, 0.8, 0.1), "darkwood", 0.3 * w + dx, 1.9, d / 2 + 0.2);
  put(boxGeometry(1, 0.1, 0.16), "darkwood", 0.3 * w, 1.52, d / 2 + 0.24);
  put(boxGeometry(1.5, 0.14, 0.7), "stone", 0, 0.28, d / 2 + 0.75);
  return [-0.3 * w, eaves + 2.7, -0.2 * d];
}

function stoneHouse(put: AddShape, w: number, d: number): ReturnType<Body> {
  const eaves = 4.55;
  put(boxGeometry(w, 1.4, d), "brick", 0, 1.05, 0);
  put(boxGeometry(w, 2.8, d, 2.5), "plaster", 0, 3.15, 0);
  for (const side of [-1, 1]) {
    for (const x of [-w / 2, w / 2]) put(boxGeometry(0.26, 2.9, 0.26), "darkwood", x, 3.15, (side * d) / 2);
    for (const y of [1.85, eaves - 0.06])
      put(boxGeometry(w + 0.12, 0.22, 0.24), "darkwood", 0, y, side * (d / 2 + 0.02));
    for (let k = 1; k < 4; k++)
      put(boxGeometry(0.18, 2.8, 0.16), "darkwood", -w / 2 + (k * w) / 4, 3.15, side * (d / 2 + 0.02));
    put(triangleGeometry(d, 2.6, 2.5), "plaster", (side * w) / 2, eaves, 0, 0, (side * PI) / 2);
  }
  put(gableRoofGeometry(d, w, 2.6, 0.55, 2.2), "roofSlate", 0, eaves, 0, 0, PI / 2);
  put(boxGeometry(0.9, 4.2, 0.9, 1.5), "brick", 0.3 * w, eaves + 1.2, -0.2 * d);
  put(boxGeometry(1.4, 2.2, 0.16, 1.2), "wood", 0, 1.45, d / 2 + 0.2);
  for (const x of [-0.32 * w, 0.32 * w]) {
    put(boxGeometry(0.85, 1, 0.06), "glassWarm", x, 3.15, d / 2 + 0.12);
    put(boxGeometry(0.85, 0.7, 0.06), "glassWarm", x, 1.1, d / 2 + 0.05);
    put(boxGeometry(1.05, 0.1, 0.2), "darkwood", x, 0.72, d / 2 + 0.08);
  }
  // The porch lies on the ground: one walks over it as over everything else.
  put(boxGeometry(0.6 * w, 0.3, 1.8), "stone", 0, -0.06, d / 2 + 1);
  for (const x of [-0.28 * w, 0.28 * w]) put(boxGeometry(0.16, 3, 0.16), "darkwood", x, 1.4, d / 2 + 1.8);
  put(gableRoofGeometry(1.9, 0.62 * w, 0.7, 0.1, 1.5), "roofSlate", 0, 2.9, d / 2 + 1, 0, PI / 2);
  return [0.3 * w, eaves + 3.4, -0.2 * d];
}

function tower(put: AddShape): ReturnType<Body> {
  put(scaleUv(cylinder(3.4, 3.6, 10, 16, { open: true }), 1), "brick", 0, 5.35, 0);
  put(cylinder(3.8, 3.8, 0.5, 16), "stone", 0, 10.35, 0);
  for (let k = 0; k < 12; k++) {
    const a = (k / 12) * 2 * PI;
    put(boxGeometry(0.8, 0.7, 0.6), "brick", 3.6 * Math.sin(a), 10.95, 3.6 * Math.cos(a), 0, a);
  }
  put(cone(3.7, 4.2, 16), "roofSlate", 0, 12.95, 0);
  put(boxGeometry(1.4, 2.5, 0.3, 1.2), "darkwood", 0, 1.6, 3.55);
  put(boxGeometry(1.8, 0.35, 0.5), "stone", 0, 3, 3.5);
  for (let k = 0; k < 4; k++) {
    const a = (k * PI) / 2 + PI / 4;
    const y = 3 + 1.8 * k;
    const r = 3.6 - 0.02 * (y - 0.35) + 0.05;
    put(boxGeometry(0.5, 1, 0.1), "glassWarm", r * Math.sin(a), y, r * Math.cos(a), 0, a);
    put(boxGeometry(0.8, 0.14, 0.24), "stone", r * Math.sin(a), y - 0.6, r * Math.cos(a), 0, a);
  }
  put(cylinder(0.06, 0.06, 2.4, 6), "darkwood", 0, 16.15, 0);
  const flag = new PlaneGeometry(1.2, 0.7);
  for (const turn of [0, PI]) put(flag, "clothRed", 0.6, 16.95, 0, 0, turn);
  return null;
}

const BODIES: Record<HouseKind, Body> = { cabana: cabin, casa: stoneHouse, torre: tower };

/** `world` may be the recording view of an area: the house's obstacles then leave with it. */
export function buildHouse(
  parent: Object3D,
  { M, heightAt, grid }: Pick<World, "M" | "heightAt" | "grid">,
  { type, x, z, ry, owner }: HouseOptions,
): HouseBuild {
  const { w, d } = HOUSE_TYPES[type];
  const corners = [-1, 1].flatMap((sx) => [-1, 1].map((sz) => heightAt(x + (sx * w) / 2, z + (sz * d) / 2)));
  const base = Math.max(heightAt(x, z), ...corners) - 0.05;
  const frame = new Matrix4().makeRotationY(ry).setPosition(x, base, z);
  const out = (px: number, py: number, pz: number): Vector3 => new Vector3(px, py, pz).applyMatrix4(frame);

  const batcher = new CityBatcher();
  const [turn, place] = [new Matrix4(), new Matrix4()];
  const put: AddShape = (shape, key, px, py, pz, rotX = 0, rotY = 0, rotZ = 0) => {
    place.makeTranslation(px, py, pz);
    for (const [angle, spin] of [
      [rotY, turn.makeRotationY],
      [rotX, turn.makeRotationX],
      [rotZ, turn.makeRotationZ],
    ] as const)
      if (angle) place.multiply(spin.call(turn, angle));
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
  const [cx, cz] = round ? [2.55, 4.5] : [w / 2 - 0.2, d / 2 + 1.2];
  put(boxGeometry(1, 0.6, 0.65), "darkwood", cx, foot + 0.3, cz);
  put(boxGeometry(1.04, 0.12, 0.7), "iron", cx, foot + 0.64, cz);
  const [px, pz] = [-w / 2 - 0.2, d / 2 + 1.4];
  put(cylinder(0.06, 0.06, 2, 6), "darkwood", px, 1, pz);

  const group = new Group();
  parent.add(group);
  batcher.flush(group, M, { name: `casa:${owner}` });

  const plate = new Mesh(
    new PlaneGeometry(1.4, 0.52),
    new MeshStandardMaterial({ map: housePlate(owner || "Casa"), roughness: 0.9, side: DoubleSide }),
  );
  plate.position.copy(out(px, 1.75, pz + 0.08));
  plate.rotation.y = ry;
  plate.castShadow = true;
  group.add(plate);
  const lamp = flameBillboard(0.25, undefined, 1.6);
  lamp.position.copy(out(w / 2 + 0.3, 2.2, d / 2 + 0.4));
  group.add(lamp);

  const cols: Collider[] = [];
  if (round) cols.push(grid.add(x, z, 4, "house"));
  else
    for (const share of [-1, 0, 1]) {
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

export function removeHouse(parent: Object3D, built: HouseBuild | null | undefined): void {
  if (!built) return;
  const { group, cols, grid } = built;
  parent.remove(group);
  unregisterCityParts(group);
  eachMesh(group, (mesh: Mesh<BufferGeometry, MeshStandardMaterial>) => {
    mesh.geometry.dispose();
    const { map } = mesh.material;
    if (!(map as { isCanvasTexture?: boolean } | null)?.isCanvasTexture) return;
    map!.dispose();
    mesh.material.dispose();
  });
  for (const collider of cols) {
    collider.on = false;
    grid.remove?.(collider);
  }
}
