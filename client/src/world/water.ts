/** The sea, ponds and pools of the regions: one plane at height 0 that knows the ground below it. */
import { Color, type ColorRepresentation, Mesh, PlaneGeometry } from "three";
import { bakeWaterDepth } from "../render/materials/water";
import type { MaterialSet, WaterMaterial } from "../render/types";
import type { RegionFrame } from "./terrain/types";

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
  /** How many times deeper than it is the water looks: shallow swamps are black all the same. */
  murk?: number;
  /** Strength of the waves that run up the shore, 0 to 1. */
  surf?: number;
}

/** Pixels on each side of the baked ground: a pond needs fewer than a sea. */
const depthSize = (metres: number): number => Math.min(192, Math.ceil(1.6 * metres));

/** `heightAt` takes local metres. The mesh is not added to anything; its ground goes with its material. */
export function makeWaterPlane(
  materials: MaterialSet,
  { cx, cz }: Pick<RegionFrame, "cx" | "cz">,
  heightAt: (lx: number, lz: number) => number,
  { width, depth, x = 0, z = 0, segments, deep, shallow, murk = 1, surf = 0 }: WaterPlane,
): Mesh<PlaneGeometry, WaterMaterial> {
  const geometry = new PlaneGeometry(width, depth, ...segments).rotateX(-Math.PI / 2);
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
    murk,
    depthSize(Math.max(width, depth)),
  );
  const mesh = new Mesh(geometry, material);
  mesh.position.set(wx, 0, wz);
  mesh.renderOrder = 1; // after the ground that shines through
  return mesh;
}
