import { BufferGeometry, Color, Line, Mesh, type Object3D, PlaneGeometry, Sprite } from "three";
import { flameMaterial } from "../materials/flame";
import { glowMaterial } from "./glow-sprite";
import { markMaterials } from "./ground-marks";
import { boltMaterial, strokeMaterial } from "./lightning";
import { ribbonMaterial, ringMaterial, slashRibbonGeometry } from "./trail-shapes";
import type { Effects } from "./types";

/** One object for each shader of the effects, so that the first blow of a fight compiles nothing. */
export function effectSamples({ T }: Pick<Effects, "T">): Object3D[] {
  const plane = new PlaneGeometry(1, 1);
  const ribbon = slashRibbonGeometry(0.5, 1, 1, 1); // without normals, which makes another shader
  const white = new Color();
  return [
    ...[ringMaterial(), flameMaterial(), ...markMaterials(T.glow)].map((material) => new Mesh(plane, material)),
    ...[ribbonMaterial(), boltMaterial(white, 0.1)].map((material) => new Mesh(ribbon, material)),
    new Sprite(glowMaterial(T.glow)),
    new Line(new BufferGeometry().setFromPoints([]), strokeMaterial(white, 1)),
  ];
}
