/*
 * Holds the ground at fixed points of the world to known answers, so that a changed formula fails
 * on the rows it moved. A row's x and z go to `heightAt`, `areaAt` and `groundKind`, which let
 * `terrainAt` pick one terrain from x alone, and to `regionAt` and `riskAtPoint` for region and
 * law. The height is compared within a tolerance, the other four answers exactly. No state is
 * shared, so rows can stand in any order.
 */
import { expect, test } from "vitest";
import { riskAtPoint } from "../rules/law";
import type { LawZone } from "../types";
import { regionAt } from "./frames";
import { areaAt, groundKind, heightAt } from "./space";
import type { GroundKind } from "./types";

/**
 * Region is null where `regionAt` finds none, even if the area has a name: x = 4800 is still "ice"
 * ground but belongs to no region. Rows in pairs guard a border: x = 600 answers "forest" because
 * the valley's band includes its end, and 600.01 is already "ash".
 */
type Place = [x: number, z: number, h: number, area: string, region: string | null, ground: GroundKind, law: LawZone];

/** Fixed points of the world: whoever changes a ground formula moves houses, ore and graves. */
const PLACES: Place[] = [
  [0, 0, 1.3, "town", null, "stone", "protegida"],
  [0, 38, 1.784, "town", null, "dirt", "ordeira"],
  [-40, 60, 2.242, "meadow", null, "grass", "ordeira"],
  [12.5, -87.25, 3.691, "forest", null, "leaves", "ordeira"],
  [0, 191, 6.892, "mountains", null, "dirt", "ordeira"],
  [-130, 10, -3.731, "lake", null, "water", "ordeira"],
  [600, 20, 29.511, "forest", null, "gravel", "ordeira"],
  [600.01, 20, 45.71, "ash", "ash", "gravel", "ordeira"],
  [882, 29, 3.242, "ash", "ash", "gravel", "protegida"],
  [1040, 140, 7.81, "ash", "ash", "gravel", "ordeira"],
  [1045.5, -40.25, 1.33, "ash", "ash", "gravel", "ordeira"],
  [1883, 23, 1.289, "swamp", "swamp", "mud", "semlei"],
  [1930.5, 64.5, 1.341, "swamp", "swamp", "mud", "semlei"],
  [2500, 0, 24.27, "swamp", "swamp", "dirt", "semlei"],
  [3085, -70, 3.501, "icelair", "ice", "snow", "semlei"],
  [3040.5, 50.25, 11.58, "ice", "ice", "snow", "semlei"],
  [3900, 0, 0.6, "covas", "covas", "dirt", "ordeira"],
  [4800, 0, 0.6, "ice", null, "stone", "ordeira"],
  [5355, 15, 3.2, "desfiladeiro", "desfiladeiro", "sand", "protegida"],
  [5480, 45, 20.044, "desfiladeiro", "desfiladeiro", "gravel", "semlei"],
  [5575, -140, 2.225, "desfiladeiro", "desfiladeiro", "sand", "semlei"],
  [6000, 0, 0.6, "ice", null, "stone", "ordeira"],
  [6510, -78, -3.21, "ermo", "ermo", "water", "semlei"],
  [6600.5, -30.25, 11.087, "ermo", "ermo", "snow", "semlei"],
  [7500, 0, 0.6, "sepulcro", "sepulcro", "stone", "semlei"],
  [-1000, 0, 0.6, "dungeon", "dungeon", "stone", "semlei"],
  [-1100, 0, 0.6, "dungeon", "dungeon", "stone", "semlei"],
  [-1526, -30, -1.973, "ilha", "ilha", "water", "protegida"],
  [-1550, -33, 6.206, "ilha", "ilha", "gravel", "protegida"],
  [-1563, -14, 1.85, "ilha", "ilha", "dirt", "protegida"],
  [-2610, 0, 9.424, "varga", "varga", "stone", "protegida"],
  [-2450.5, -30.5, 8.707, "varga", "varga", "grass", "ordeira"],
  [-3860, 40, -2.063, "brenhas", "brenhas", "water", "ordeira"],
  [-4070.5, -60.25, 12.071, "brenhas", "brenhas", "leaves", "ordeira"],
  [-5000, 0, 0.6, "dungeon", "dungeon", "stone", "semlei"],
  [-5930.5, 100.25, 8.203, "coast", "coast", "grass", "ordeira"],
  [-5813, -10, 8.658, "coast", "coast", "dirt", "ordeira"],
  [-7009, -24, -0.75, "grutas", "grutas", "water", "ordeira"],
  [-6970, -32, 0.7068, "grutas", "grutas", "stone", "ordeira"],
];

test.each(PLACES)("the ground at %d, %d", (x, z, h, area, region, ground, law) => {
  // Three digits allow an error below 0.0005 m, so the table can hold rounded heights.
  expect(heightAt(x, z)).toBeCloseTo(h, 3);
  // One object, so that a failure shows the four answers together. `?? null` matters: `toEqual`
  // does not take undefined for the table's null.
  expect({
    area: areaAt(x, z),
    region: regionAt(x)?.key ?? null,
    ground: groundKind(x, z),
    law: riskAtPoint(x, z),
  }).toEqual({ area, region, ground, law });
});
