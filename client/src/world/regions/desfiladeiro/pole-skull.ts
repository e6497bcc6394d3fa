/** The horned skull that the canyon's raiders and orcs put on their poles. */
import { sphere } from "../../../render/geometry/round-shapes";
import type { MeshBatcher } from "../../../render/types";
import { beastSkull } from "../set-shapes";

/** It looks toward +z, and is half a metre long at size 1. */
export function poleSkull(parts: Pick<MeshBatcher, "put">, y: number, z: number, size: number): void {
  parts.put(beastSkull(), "bone", 0, y, z, 0, size);
  for (const side of [-0.092, 0.092])
    parts.put(sphere(0.05, 7, 4), "void", side * size, y + 0.055 * size, z + 0.16 * size, 0, size, size, 0.4 * size);
}
