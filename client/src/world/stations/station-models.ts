/**
 * The seven crafting stations: one table that draws them wherever they stand.
 * Metres in the station's own frame; +z is the side where one works.
 */
import {
  type BufferGeometry,
  CircleGeometry,
  Color,
  type Matrix4,
  MeshStandardMaterial,
  PlaneGeometry,
  Vector3,
} from "three";
import { TAU } from "../../base/numbers";
import { tableOf } from "../../base/table";
import { flagsOf } from "../../render/flags";
import { mergeGeos } from "../../render/geometry/merge";
import { boxes, cone, cylinder, lean, sphere, turned } from "../../render/geometry/round-shapes";
import { boxGeometry } from "../../render/geometry/shapes";
import type { WorldPoint } from "../types";
import { rockGeometry } from "../vegetation/rocks";

/** What a station's model asks of whoever places it. */
export interface StationBuildApi {
  /** Adds a shape under a material key, placed by frame × position · turn · scale. */
  add(
    frame: Matrix4,
    geometry: BufferGeometry,
    materialKey: string,
    x: number,
    y: number,
    z: number,
    rotX?: number,
    rotY?: number,
    rotZ?: number,
    scale?: readonly [number, number, number],
  ): void;
  /** A flame at a world point. */
  addFire(
    x: number,
    y: number,
    z: number,
    scale: number,
    options?: { color?: number; int?: number; smoke?: boolean },
  ): void;
  /** A glow on the ground; a caller may ignore it. */
  addPool(x: number, z: number, radius: number, key?: string): void;
  addLight(x: number, y: number, z: number, color: number, intensity: number, distance: number): void;
  rng(): number;
  onCauldron?: (point: WorldPoint) => void;
  onChimney?: (point: WorldPoint) => void;
}

export interface StationModel {
  /** Radius of the footprint: the station's obstacle. One reaches it from 2.2 m further. */
  r: number;
  /** Draws the station at a ground point, the origin of its frame. */
  build(frame: Matrix4, x: number, y: number, z: number, api: StationBuildApi): void;
}

/** How far beyond its footprint a station can be used. */
export const STATION_REACH = 2.2;

const { PI } = Math;

const _point = new Vector3();
const inWorld = (frame: Matrix4, x: number, y: number, z: number): WorldPoint => {
  const { x: wx, y: wy, z: wz } = _point.set(x, y, z).applyMatrix4(frame);
  return { x: wx, y: wy, z: wz };
};

/** The brew in the alchemist's cauldron. Whoever draws an alchemy table adds it to the materials. */
export function glowGreenMaterial(): MeshStandardMaterial {
  const material = new MeshStandardMaterial({
    name: "glowGreen",
    color: 0x0a2a08,
    emissive: new Color(0x5dff5a),
    emissiveIntensity: 2.5,
  });
  material.normalScale.set(1, -1); // as all others have it, so that a town draws it with its other lights
  flagsOf(material).noShadow = true;
  return material;
}

function forge(frame: Matrix4, _x: number, _y: number, _z: number, api: StationBuildApi): void {
  // The hearth is a real hollow, 0.45 m deep, so that the fire glows from within.
  const body = boxes(
    1.5,
    [0.7, 2.2, 2.2, -0.95, 1.1, 0],
    [0.7, 2.2, 2.2, 0.95, 1.1, 0],
    [1.2, 0.5, 2.2, 0, 0.25, 0],
    [1.2, 0.9, 2.2, 0, 1.75, 0],
    [1.2, 0.8, 1.75, 0, 0.9, -0.225],
  );
  api.add(frame, body, "brick", 0, 0, 0);
  // It ends in a collar round a dark flue.
  const chimney = turned(
    8,
    1.5,
    [0.8, -1.5],
    [0.56, 1.3],
    [0.68, 1.32],
    [0.68, 1.5],
    [0.4, 1.5],
    [0.36, 0.7],
    [0, 0.7],
  );
  api.add(frame, chimney, "brick", 0, 3.6, -0.2);
  api.add(frame, boxes(1, [1.16, 0.16, 0.5, 0, 0, 0], [0.8, 0.12, 0.3, 0.06, 0.12, -0.04]), "ember", 0, 0.58, 0.84);
  api.add(frame, boxGeometry(1.6, 0.25, 0.4, 1), "stone", 0, 1.42, 1.15);
  api.add(frame, boxGeometry(0.8, 0.5, 1.2, 1), "leather", 1.7, 0.9, 0.2, 0, 0, 0.3);

  const mouth = inWorld(frame, 0, 0.55, 1.25);
  api.addFire(mouth.x, mouth.y, mouth.z, 0.7, { int: 2 });
  api.addPool(mouth.x, mouth.z, 4.5);
  const glow = inWorld(frame, 0, 1.6, 2.2);
  api.addLight(glow.x, glow.y, glow.z, 0xff7a2a, 6, 12);
  api.onChimney?.(inWorld(frame, 0, 5.2, -0.2));
}

function anvil(frame: Matrix4, _x: number, _y: number, _z: number, api: StationBuildApi): void {
  api.add(frame, cylinder(0.45, 0.55, 0.75, 10, { tile: 1 }), "bark", 0, 0.37, 0);
  api.add(frame, boxGeometry(1, 0.28, 0.42, 1), "iron", 0, 0.95, 0);
  api.add(frame, boxGeometry(0.5, 0.25, 0.32, 1), "iron", 0, 0.75, 0);
  api.add(frame, cone(0.14, 0.5, 8, 1), "iron", 0.7, 0.98, 0, 0, 0, -PI / 2);
  // The hammer stands on its head, as the smith left it.
  api.add(frame, boxGeometry(0.06, 0.5, 0.06, 1), "darkwood", -0.25, 1.4, 0.05, 0.3, 0, 0.4);
  api.add(frame, boxGeometry(0.22, 0.12, 0.12, 1), "iron", -0.15, 1.15, -0.02, 0, 0.3, 0);
}

function bench(frame: Matrix4, _x: number, _y: number, _z: number, api: StationBuildApi): void {
  api.add(frame, boxGeometry(2.6, 0.16, 1.1, 1.2), "wood", 0, 1, 0);
  for (const x of [-1.15, 1.15])
    for (const z of [-0.45, 0.45]) api.add(frame, boxGeometry(0.14, 1, 0.14, 1), "darkwood", x, 0.5, z);
  api.add(frame, boxGeometry(0.9, 0.08, 0.35, 1), "wood", -0.4, 1.12, 0.1);
  api.add(frame, boxGeometry(0.5, 0.04, 0.12, 1), "iron", 0.6, 1.1, 0.25, 0, 0.6, 0);
  for (let i = 0; i < 5; i++) {
    const upper = i > 2 ? 1 : 0;
    const log = cylinder(0.2, 0.22, 1.7, 9, { tile: 1 });
    api.add(frame, log, "bark", 2.1, 0.22 + 0.38 * upper, -0.45 + (i % 3) * 0.44 + 0.22 * upper, 0, 0, PI / 2);
  }
}

/** A heap of coals: a flat disc would be a hard bright ellipse under the flame. */
export function coals(radius: number): BufferGeometry {
  const heap: BufferGeometry[] = [];
  for (let k = 0; k < 9; k++) {
    const away = radius * (k ? 0.45 + 0.2 * (k % 3) : 0);
    const size = radius * (0.42 - 0.05 * (k % 3));
    const lump = rockGeometry(2 * k, 0)
      .rotateY(1.7 * k)
      .scale(size, 0.7 * size, size);
    heap.push(lump.translate(away * Math.cos(2.4 * k), 0.25 * (radius - away), away * Math.sin(2.4 * k)));
  }
  return mergeGeos(heap)!;
}

function campfire(frame: Matrix4, x: number, y: number, z: number, api: StationBuildApi): void {
  const stone = rockGeometry(3.3, 1);
  for (let k = 0; k < 9; k++) {
    const a = (k / 9) * TAU;
    const turn = api.rng();
    const spin = 3 * api.rng();
    api.add(frame, stone, "stone", Math.cos(a) * 0.95, 0.1, Math.sin(a) * 0.95, turn, spin, 0, [0.28, 0.28, 0.28]);
  }
  const log = cylinder(0.08, 0.1, 1.2, 6, { tile: 1 });
  for (let k = 0; k < 4; k++) api.add(frame, log, "bark", 0, 0.3, 0, ...lean(1.1, (k * PI) / 2 + 0.3));
  api.add(frame, coals(0.46), "ember", 0, 0.02, 0);
  for (const side of [-0.9, 0.9]) api.add(frame, boxGeometry(0.06, 1.3, 0.06, 1), "iron", side, 0.65, 0);
  api.add(frame, boxGeometry(1.9, 0.05, 0.05, 1), "iron", 0, 1.25, 0);
  // Two seats, at a corner: the way past the fire stays free.
  const seat = cylinder(0.22, 0.22, 2.2, 8, { tile: 1 });
  api.add(frame, seat, "bark", 2.4, 0.2, 0, PI / 2, PI / 2, 0);
  api.add(frame, seat, "bark", 0.5, 0.2, -2.3, 0, 0, PI / 2);

  api.addFire(x, y, z, 1);
  api.addPool(x, z, 6);
  api.addLight(x, y + 1.6, z, 0xff8a3a, 6, 13);
}

/** An iron bowl with a thick rim, open at the top. Its middle is that of a ball of radius 0.6. */
function cauldron(): BufferGeometry {
  const outline: [number, number][] = [];
  for (let k = 0; k <= 6; k++) {
    const a = PI - (k / 6) * 0.65 * PI;
    outline.push([0.6 * Math.sin(a), 0.6 * Math.cos(a)]);
  }
  return turned(12, 2, ...outline, [0.6, 0.29], [0.59, 0.35], [0.5, 0.34], [0.48, 0.1]);
}

function alchemy(frame: Matrix4, _x: number, _y: number, _z: number, api: StationBuildApi): void {
  api.add(frame, boxGeometry(2, 0.12, 1, 1), "darkwood", 0, 0.95, 0);
  for (const side of [-0.85, 0.85]) api.add(frame, boxGeometry(0.14, 0.95, 0.9, 1), "darkwood", side, 0.47, 0);
  const liquids = ["runeGold", "runePurple", "glassWarm"];
  for (let k = 0; k < 5; k++) {
    const bottle = cylinder(0.07, 0.11, 0.3, 8);
    api.add(frame, bottle, liquids[k % 3]!, -0.7 + 0.32 * k, 1.16, (k % 2) * 0.2 - 0.1);
  }
  api.add(frame, cauldron(), "iron", 1.8, 0.62, 0);
  api.add(frame, new CircleGeometry(0.49, 14), "glowGreen", 1.8, 0.82, 0, -PI / 2);
  api.add(frame, cylinder(0.36, 0.44, 0.1, 10), "ember", 1.8, 0.04, 0);
  api.onCauldron?.(inWorld(frame, 1.8, 1, 0));
}

function loom(frame: Matrix4, _x: number, _y: number, _z: number, api: StationBuildApi): void {
  for (const side of [-0.9, 0.9]) api.add(frame, boxGeometry(0.16, 1.9, 0.16, 1), "darkwood", side, 0.95, 0);
  api.add(frame, boxGeometry(2, 0.14, 0.16, 1), "darkwood", 0, 1.85, 0);
  api.add(frame, boxGeometry(2, 0.14, 0.9, 1), "wood", 0, 0.75, 0.3);
  api.add(frame, new PlaneGeometry(1.6, 1), "clothRed", 0, 1.25, 0.05);
  for (let k = 0; k < 3; k++) {
    const bolt = cylinder(0.12, 0.12, 0.5, 8, { tile: 1 });
    api.add(frame, bolt, k === 1 ? "clothBlue" : "clothTan", -0.6 + 0.6 * k, 0.94, 0.55, 0, 0, PI / 2);
  }
}

function desk(frame: Matrix4, _x: number, _y: number, _z: number, api: StationBuildApi): void {
  api.add(frame, boxGeometry(1.4, 0.1, 0.8, 1), "darkwood", 0, 1, 0, -0.25);
  for (const side of [-0.6, 0.6]) api.add(frame, boxGeometry(0.1, 1, 0.7, 1), "darkwood", side, 0.5, 0);
  api.add(frame, new PlaneGeometry(0.5, 0.35), "clothTan", -0.2, 1.07, 0, -PI / 2 - 0.25);
  api.add(frame, cylinder(0.05, 0.05, 0.1, 8), "darkstone", 0.4, 1.1, 0.1);
  api.add(frame, cone(0.015, 0.3, 4), "clothTan", 0.4, 1.28, 0.1, 0, 0, 0.4);
  api.add(frame, sphere(0.1, 8, 6), "runePurple", -0.5, 1.09, -0.2);
}

/** By the ids of the station catalogue. */
export const STATION_MODELS = tableOf<StationModel>()({
  forja: { r: 1.3, build: forge },
  bigorna: { r: 0.8, build: anvil },
  bancada: { r: 1.3, build: bench },
  fogueira: { r: 1.1, build: campfire },
  alquimia: { r: 1.2, build: alchemy },
  tear: { r: 1.2, build: loom },
  escriba: { r: 1, build: desk },
});
