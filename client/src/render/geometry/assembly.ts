/** Things made of pieces in several materials, built once and set down often. */
import type { BufferGeometry } from "three";
import { mergeGeos } from "./merge";
import { MeshBatcher } from "./mesh-batcher";

/** One shape for each material, round the thing's own origin. */
export type Assembly = Iterable<readonly [shape: BufferGeometry, material: string]>;

/**
 * `build` puts the pieces into a batcher as if the thing stood on the origin, looking toward +z. It runs when the thing is
 * first set down: the title screen need not wait for the furniture of lands that nobody has entered.
 */
export function assemble(build: (parts: MeshBatcher) => void): Assembly {
  let made: [shape: BufferGeometry, material: string][] | null = null;
  const make = (): NonNullable<typeof made> => {
    const parts = new MeshBatcher();
    build(parts);
    return [...parts.groups].map(([material, shapes]) => [mergeGeos(shapes)!, material]);
  };
  return {
    [Symbol.iterator]() {
      made ??= make();
      return made[Symbol.iterator]();
    },
  };
}

/** Angles in radians, turned about z, y and x in that order. */
export function setDown(
  batcher: Pick<MeshBatcher, "put">,
  thing: Assembly,
  { x, y, z }: { x: number; y: number; z: number },
  yaw = 0,
  scale = 1,
  rotX = 0,
  rotZ = 0,
): void {
  for (const [shape, material] of thing) batcher.put(shape, material, x, y, z, yaw, scale, scale, scale, rotX, rotZ);
}

/** A point of the thing's own frame, where the thing stands at (x, z) turned by `yaw`. */
export const besideIt = (x: number, z: number, yaw: number, dx: number, dz: number): { x: number; z: number } => ({
  x: x + dx * Math.cos(yaw) + dz * Math.sin(yaw),
  z: z - dx * Math.sin(yaw) + dz * Math.cos(yaw),
});
