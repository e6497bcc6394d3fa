import type { Color, Object3D } from "three";
import type { Rng } from "../../base/random";
import type { MaterialSet, Quality } from "../../render/types";
import type { WorldPoint } from "../types";
import { finishInstanced, groupByCell, makeInstanced, setInstance, VEG_CELL } from "./instancing";
import { bushGeometry, crossedQuads } from "./leaves";

export interface CoverRecord extends WorldPoint {
  type: "grass" | "fern" | "bush";
  s: number;
  r: number;
  color: Color;
}

/** Grass, ferns and bushes. How many there are is the caller's choice, at every quality. */
export function placeGroundCover(
  parent: Object3D,
  materials: MaterialSet,
  covers: readonly CoverRecord[],
  _quality: Quality,
  rng: Rng,
  cell = VEG_CELL,
): void {
  const bush = bushGeometry(rng);
  const kinds = [
    { type: "grass", shape: crossedQuads(1.1, 0.75, 3), material: materials.grass, sink: 0.05 },
    { type: "fern", shape: crossedQuads(1.4, 1, 3), material: materials.fern, sink: 0.05 },
    { type: "bush", shape: bush, material: materials.leaf, sink: 0 },
  ] as const;
  for (const { type, shape, material, sink } of kinds) {
    const alike = covers.filter((cover) => cover.type === type);
    for (const group of groupByCell(alike, cell)) {
      const mesh = makeInstanced(shape, material, group.length, type === "bush");
      for (const { x, y, z, r, s, color } of group) {
        const high = type === "grass" ? s * (0.8 + 0.5 * rng()) : type === "bush" ? 0.8 * s : s;
        setInstance(mesh, x, y - sink, z, r, s, high, color);
      }
      finishInstanced(parent, mesh);
    }
  }
}
