/** The sea, ponds and pools of the regions: one plane at height 0 that knows the ground below it. */
import { BufferGeometry, Color, type ColorRepresentation, Float32BufferAttribute, Mesh, PlaneGeometry } from "three";
import { fbm } from "../base/noise";
import { makeRng } from "../base/random";
import { bakeWaterDepth } from "../render/materials/water";
import type { MaterialSet, WaterMaterial } from "../render/types";
import type { RegionFrame } from "./terrain/types";
import type { Circle, GroundPoint } from "./types";

/** What the water itself paints on its surface. */
const MARKS = { foam: 1, lilies: 2 } as const;

/** Local metres. Foam lies round a thing of this radius. */
export interface WaterMark extends Circle {
  kind: keyof typeof MARKS;
}

export interface WaterPlane {
  /** Metres along x and z. */
  width: number;
  depth: number;
  /** Middle of the plane, local metres. */
  x?: number;
  z?: number;
  /** Squares along x and z: the waves move their corners. */
  segments: readonly [number, number];
  deep: ColorRepresentation;
  shallow: ColorRepresentation;
  /** Strength of the waves that run up the shore, 0 to 1. */
  surf?: number;
  marks?: readonly WaterMark[];
  /** Lilies grow in its bays. */
  alive?: boolean;
}

/** How far foam spreads round a thing, metres. */
const FOAM = 1.1;

/** Metres between two places where something may live in a lake. */
const HOMES = 6.5;
const LIFE_SEED = 7331;

/**
 * Lilies in a lake's bays. `heightAt` and the marks are in the same metres, round the middle of a
 * square with sides of `size`.
 */
export function lakeLife(
  heightAt: (x: number, z: number) => number,
  { x: cx, z: cz }: GroundPoint,
  size: number,
): WaterMark[] {
  const rng = makeRng(LIFE_SEED);
  const marks: WaterMark[] = [];
  for (let dz = -size / 2; dz < size / 2; dz += HOMES)
    for (let dx = -size / 2; dx < size / 2; dx += HOMES) {
      const [x, z, r] = [cx + dx + HOMES * rng(), cz + dz + HOMES * rng(), rng()];
      const depth = -heightAt(x, z);
      const bay = fbm(0.05 * x + 3, 0.05 * z - 8, 2);
      if (depth > 0.25 && depth < 1.5 && bay > 0.46) marks.push({ kind: "lilies", x, z, r: 1.5 + 1.7 * r });
    }
  return marks;
}

/** The plane, and over it a square for each mark: all of it is drawn at once. */
export function surfaceOf(plane: PlaneGeometry, marks: readonly WaterMark[], x: number, z: number): BufferGeometry {
  if (!marks.length) return plane;
  const position = [...plane.getAttribute("position").array];
  const index = [...plane.index!.array];
  const mark = Array.from({ length: (position.length / 3) * 4 }, () => 0);
  for (const { kind, r, ...at } of marks) {
    const first = position.length / 3;
    const half = kind === "foam" ? r + FOAM : r;
    for (const [u, v] of [
      [-half, -half],
      [-half, half],
      [half, half],
      [half, -half],
    ] as const) {
      position.push(at.x - x + u, 0, at.z - z + v);
      mark.push(u, v, MARKS[kind], r);
    }
    index.push(first, first + 1, first + 2, first, first + 2, first + 3);
  }
  plane.dispose();
  const out = new BufferGeometry();
  out.setAttribute("position", new Float32BufferAttribute(position, 3));
  out.setAttribute("mark", new Float32BufferAttribute(mark, 4));
  return out.setIndex(index);
}

/** Pixels on each side of the baked ground: a pond needs fewer than a sea. */
const depthSize = (metres: number): number => Math.min(256, Math.ceil(1.6 * metres));

/** `heightAt` takes local metres. The mesh is not added to anything; its ground goes with its material. */
export function makeWaterPlane(
  materials: MaterialSet,
  { cx, cz }: Pick<RegionFrame, "cx" | "cz">,
  heightAt: (lx: number, lz: number) => number,
  { width, depth, x = 0, z = 0, segments, deep, shallow, surf = 0, marks = [], alive = false }: WaterPlane,
): Mesh<BufferGeometry, WaterMaterial> {
  const life = alive ? lakeLife(heightAt, { x, z }, Math.max(width, depth)) : [];
  const plane = new PlaneGeometry(width, depth, ...segments).rotateX(-Math.PI / 2);
  const geometry = surfaceOf(plane, [...marks, ...life], x, z);
  const material = materials.water.clone();
  material.uniforms.uDeep.value = new Color(deep);
  material.uniforms.uShallow.value = new Color(shallow);
  material.uniforms.uRefl.value = 1;
  material.uniforms.uSurf.value = surf;
  const [wx, wz] = [cx + x, cz + z];
  const ground = (px: number, pz: number): number => heightAt(px - cx, pz - cz);
  bakeWaterDepth(
    material,
    ground,
    wx - width / 2,
    wz - depth / 2,
    width,
    depth,
    0,
    1,
    depthSize(Math.max(width, depth)),
  );
  const mesh = new Mesh(geometry, material);
  mesh.position.set(wx, 0, wz);
  mesh.renderOrder = 1; // after the ground that shines through
  return mesh;
}
