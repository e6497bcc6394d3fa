import type { MeshStandardMaterial } from "three";
import { felledBark } from "../../render/materials/felled";
import { cutTrunk } from "../../render/materials/occlusion-cutout";
import type { MaterialSet } from "../../render/types";
import { shaded } from "../areas/twins";

/**
 * Red, green and blue factors by which nature's materials differ from the plain ones. The ground brightens its
 * textures and is warm: a boulder in the plain material would be black beside the rock that it lies on, and ferns
 * and pines would be blue beside the grass.
 */
const TONES = {
  stone: [1.65, 1.65, 1.65],
  bark: [1.8, 1.75, 1.7],
  leaf: [1.15, 0.8, 0.82],
  leafAutumn: [1.75, 1.1, 0.6],
  needle: [1.5, 0.86, 0.66],
  fern: [0.95, 0.68, 0.6],
  grass: [0.66, 0.52, 0.56],
} as const;

/** A material as it looks on what grows or lies in the open. Made once for each set of materials. */
export function outdoors(materials: MaterialSet, key: keyof typeof TONES): MeshStandardMaterial {
  const name = `${key} outdoors`;
  const made = materials[name] as MeshStandardMaterial | undefined;
  if (made) return made;
  const [r, g, b] = TONES[key];
  const twin = shaded(materials[key], name, r, g, b);
  if (key === "bark") felledBark(cutTrunk(twin, name));
  materials[name] = twin;
  return twin;
}
