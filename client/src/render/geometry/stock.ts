/**
 * Timber from stock: a town is built of hundreds of beams, boards and posts in a few sizes, and each size is made once.
 * Batches take copies. Whoever wants to turn or stretch a shape itself makes his own.
 */
import type { BufferGeometry } from "three";
import { cone, cylinder } from "./round-shapes";
import { beamGeometry, boxGeometry } from "./shapes";

const made = new Map<string, BufferGeometry>();

const fromStock =
  <Sizes extends unknown[]>(name: string, make: (...sizes: Sizes) => BufferGeometry) =>
  (...sizes: Sizes): BufferGeometry => {
    const key = `${name} ${sizes.map((size) => (typeof size === "object" ? JSON.stringify(size) : size))}`;
    const shape = made.get(key) ?? make(...sizes);
    made.set(key, shape);
    return shape;
  };

export const stock = {
  beam: fromStock("beam", beamGeometry),
  box: fromStock("box", boxGeometry),
  cylinder: fromStock("cylinder", cylinder),
  cone: fromStock("cone", cone),
  /** What has been built needs it no more. */
  clear: (): void => made.clear(),
};
