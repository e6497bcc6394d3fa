import { Color, type InstancedMesh, Matrix4, type Object3D } from "three";
import type { Rng } from "../../base/random";
import { runThrough, type Steps } from "../../base/steps";
import type { MaterialSet, Quality } from "../../render/types";
import { heightAt } from "../terrain/space";
import type { WorldPoint } from "../types";
import { finishInstanced, groupByCell, LEAFY_CELL, makeInstanced, setInstance } from "./instancing";
import { bushGeometry, grassGeometry } from "./leaves";
import { outdoors } from "./outdoors";
import { fernGeometry, marramGeometry, standingWheatGeometry } from "./sheet-plants";

export interface CoverRecord extends WorldPoint {
  type: "grass" | "wheat" | "marram" | "fern" | "bush";
  s: number;
  r: number;
  color: Color;
}

const OLIVE = new Color(2.4, 1.2, 1.3);
const BUSH_DRAWS = 112;

const _matrix = new Matrix4();

/** Lays a plant's foot on the slope, while its blades stay upright. */
function followGround(mesh: InstancedMesh, i: number, x: number, z: number): void {
  const reach = 0.8;
  const gx = (heightAt(x + reach, z) - heightAt(x - reach, z)) / (2 * reach);
  const gz = (heightAt(x, z + reach) - heightAt(x, z - reach)) / (2 * reach);
  mesh.getMatrixAt(i, _matrix);
  const { elements: m } = _matrix;
  m[1] = gx * m[0] + gz * m[2];
  m[9] = gx * m[8] + gz * m[10];
  mesh.setMatrixAt(i, _matrix);
}

/** Grass, ferns and bushes. How many there are is the caller's choice, at every quality. */
export function placeGroundCover(
  parent: Object3D,
  materials: MaterialSet,
  covers: readonly CoverRecord[],
  _quality: Quality,
  rng: Rng,
  cell = LEAFY_CELL,
): void {
  runThrough(growGroundCover(parent, materials, covers, rng, cell));
}

/** The same, one cell of one kind after the other. */
export function* growGroundCover(
  parent: Object3D,
  materials: MaterialSet,
  covers: readonly CoverRecord[],
  rng: Rng,
  cell = LEAFY_CELL,
): Steps {
  // What comes after this would stand elsewhere if a bush's shape took no draws.
  for (let i = 0; i < BUSH_DRAWS; i++) rng();
  const kinds = [
    { type: "grass", shape: grassGeometry(1.1, 0.75), material: outdoors(materials, "grass"), sink: 0.05 },
    { type: "wheat", shape: standingWheatGeometry(), material: materials.flora, sink: 0.05 },
    { type: "marram", shape: marramGeometry(), material: materials.flora, sink: 0.05 },
    { type: "fern", shape: fernGeometry(1.5), material: materials.flora, sink: 0.05 },
    { type: "bush", shape: bushGeometry(), material: outdoors(materials, "leaf"), sink: 0 },
  ] as const;
  for (const { type, shape, material, sink } of kinds) {
    const alike = covers.filter((cover) => cover.type === type);
    for (const group of groupByCell(alike, cell)) {
      const mesh = makeInstanced(shape, material, group.length, type === "bush");
      mesh.name = type;
      for (const { x, y, z, r, s, color } of group) {
        // Leaves of a crown are too green for what grows low.
        if (type === "bush") color.multiply(OLIVE);
        const high = type === "grass" || type === "wheat" ? s * (0.8 + 0.5 * rng()) : type === "bush" ? 0.8 * s : s;
        const { i } = setInstance(mesh, x, y - sink, z, r, s, high, color);
        if (type !== "bush") followGround(mesh, i, x, z);
      }
      finishInstanced(parent, mesh);
      yield;
    }
  }
}
