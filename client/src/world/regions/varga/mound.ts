/** The Túmulo do Khan: he stands on his mound, a ring of rough stones round it, and white stones lead up. */
import { TAU } from "../../../base/numbers";
import { assemble, setDown } from "../../../render/geometry/assembly";
import { boxes, sphere } from "../../../render/geometry/round-shapes";
import { stock } from "../../../render/geometry/stock";
import { VARGA_PLACES } from "../../terrain/regions/varga";
import { rockGeometry } from "../../vegetation/rocks";
import { stoneWarrior } from "../standing-stones";
import type { Steppe } from "./site";

const { PI } = Math;
const { kurgan } = VARGA_PLACES;

/** The skull of a horse, and what lay beside it. */
export const BONES = assemble((parts) => {
  parts.put(sphere(0.22, 9, 6), "bone", 0, 0.12, 0, 0, 0.85, 0.75, 1.3);
  parts.put(stock.cone(0.15, 0.42, 7), "bone", 0, 0.09, 0.38, 0, 1, 1, 1, PI / 2);
  for (let k = 0; k < 4; k++)
    parts.put(
      stock.cylinder(0.03, 0.045, 0.7, 5),
      "bone",
      0.35 + 0.14 * k,
      0.06 + 0.02 * k,
      0.1 * k,
      k,
      1,
      1,
      1,
      PI / 2,
    );
});

/** Horse tails on a pole with a cross of cloth: the Khan's sign. */
const STANDARD = assemble((parts) => {
  parts.put(stock.cylinder(0.06, 0.09, 4.4, 7), "darkwood", 0, 2.2, 0);
  parts.put(stock.cone(0.1, 0.5, 5), "gold", 0, 4.6, 0);
  parts.put(stock.cylinder(0.34, 0.34, 0.08, 12), "darkwood", 0, 3.95, 0);
  for (let k = 0; k < 5; k++) {
    const a = (k / 5) * TAU;
    parts.put(stock.cone(0.11, 1, 6), "hide", 0.3 * Math.cos(a), 3.45, 0.3 * Math.sin(a), 0, 1, 1, 1, PI);
  }
  parts.put(stock.box(0.16, 1.5, 0.02, 1), "clothBlue", 0.2, 2.6, 0.12, 0.4);
  parts.put(stock.box(0.14, 1.1, 0.02, 1), "clothRed", -0.16, 2.75, 0.14, -0.5);
});

const STONES = [5, 8, 12].map((seed) => rockGeometry(seed, 1));
const HEAP = rockGeometry(3, 1);

export function buildMound(steppe: Steppe): void {
  const site = steppe.place("kurgan", kurgan);
  const { x, y, z, batcher, world, heightAt } = site;
  const put = (px: number, pz: number): { x: number; y: number; z: number } => ({ x: px, y: heightAt(px, pz), z: pz });

  // Somebody still ties cloth to him.
  batcher.put(stoneWarrior(2.6, 2), "khanstone", x, y - 0.15, z, 0, 1.5);
  batcher.put(stock.box(1.5, 0.26, 1.06, 1), "clothBlue", x, y + 2.1, z);
  batcher.put(boxes(1, [2.8, 0.3, 1.1, 0, 0.12, 0], [2.4, 0.16, 0.8, 0, 0.34, 0]), "khanstone", x, y, z + 1.7);
  batcher.put(stock.cylinder(0.24, 0.16, 0.14, 10), "gold", x + 0.3, y + 0.48, z + 1.7);
  setDown(batcher, BONES, { x: x - 0.6, y: y + 0.4, z: z + 1.7 }, 0.4, 0.8);
  world.grid.add(x, z, 0.8, "wall");
  for (const side of [-1, 1]) setDown(batcher, STANDARD, put(x + 0.7 * side, z - 0.35), side, 1, 0, 0.1 * side);

  for (let k = 0; k < 11; k++) {
    const a = (k / 11) * 6.28 + 0.15;
    const r = kurgan.r + 2;
    const at = put(x + r * Math.cos(a), z + r * Math.sin(a));
    const tilt = k % 4 === 1 ? 0.22 : 0.03 * ((k % 3) - 1);
    batcher.put(STONES[k % 3]!, "khanstone", at.x, at.y + 0.2, at.z, PI / 2 - a, 0.75, 2.2 + 0.35 * (k % 3), 0.6, tilt);
    world.grid.add(at.x, at.z, 0.7, "wall");
  }
  for (let k = 0; k < 8; k++) {
    const a = 6.28 * steppe.rng();
    const d = 12 + 6 * steppe.rng();
    setDown(batcher, BONES, put(x + d * Math.cos(a), z + d * Math.sin(a)), 3 * k);
  }
  // White stones on both sides of the way up, from the south.
  for (let d = 4; d < kurgan.r + 4; d += 1.15)
    for (const side of [-1, 1]) {
      const at = put(x + side * (0.9 + 0.045 * d) + 0.18 * Math.sin(5 * d), z + d);
      batcher.put(HEAP, "bone", at.x, at.y + 0.02, at.z, d, 0.19, 0.13, 0.17);
    }
  // A slab that fell from the grave's door.
  const slab = put(x + 11, z);
  batcher.put(stock.box(2.2, 1.4, 0.4), "khanstone", slab.x, slab.y + 0.35, slab.z, PI / 2, 1, 1, 1, 0.2 - PI / 2.6);
}
