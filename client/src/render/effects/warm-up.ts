import type { Object3D } from "three";
import { Mesh } from "three";
import { flameMaterial } from "../materials/flame";
import type { Effects } from "./types";

/** One object for each shader of the effects, so that the first blow of a fight compiles nothing. */
export function effectSamples(fx: Effects): Object3D[] {
  const { ground, ribbons, flares, strokes, flames, balls, arrows } = fx;
  const swarms = [ground, ribbons, flares, strokes, flames, balls].map(({ mesh }) => mesh);
  // Copies: what stands in the scene is hidden while nothing is shown.
  const samples = swarms.map(({ geometry, material }) => new Mesh(geometry, material));
  return [...samples, arrows.clone(), new Mesh(ground.mesh.geometry, flameMaterial())];
}
