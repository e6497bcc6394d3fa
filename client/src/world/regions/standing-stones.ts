/** Stones that somebody set upright, and sometimes carved. */
import type { BufferGeometry } from "three";
import { mergeGeos } from "../../render/geometry/merge";
import { boxes, cylinder, sphere } from "../../render/geometry/round-shapes";
import { boxGeometry } from "../../render/geometry/shapes";

/** A standing stone: broad foot, narrower head, no side like another. */
export function menhir(high: number, k: number): BufferGeometry {
  const shape = boxGeometry(1.15, high, 0.75, 1.6);
  const position = shape.getAttribute("position");
  for (let i = 0; i < position.count; i++) {
    const [px, py, pz] = [position.getX(i), position.getY(i), position.getZ(i)];
    const top = py > 0;
    const k1 = top ? 0.68 + 0.12 * Math.sin(3 * k + px) : 1.08;
    const uneven = top ? 0.24 * Math.sin(2.3 * k + 2.6 * px) : 0;
    position.setXYZ(i, px * k1 + (top ? 0.12 * Math.sin(1.7 * k) : 0), py + high / 2 + uneven, pz * (top ? 0.8 : 1.05));
  }
  shape.computeVertexNormals();
  return shape;
}

/** A warrior of stone, worn by wind, who looks toward +z with a cup in his hands. `high` is about his crown. */
export function stoneWarrior(high: number, k: number): BufferGeometry {
  const neck = 0.76 * high;
  const face = neck + 0.3;
  return mergeGeos([
    menhir(neck, k),
    sphere(0.31, 10, 8).scale(0.95, 1.2, 0.86).translate(0, face, 0),
    boxes(
      1,
      ...([
        [0.44, 0.07, 0.12, 0, face + 0.1, 0.2],
        [0.09, 0.22, 0.12, 0, face - 0.02, 0.25],
        [0.32, 0.05, 0.1, 0, face - 0.15, 0.22],
        [0.74, 0.13, 0.16, 0, 0.6 * neck, 0.34],
        [0.13, 0.5, 0.2, -0.42, 0.74 * neck, 0.2],
        [0.13, 0.5, 0.2, 0.42, 0.74 * neck, 0.2],
        [1.08, 0.12, 0.74, 0, 0.38 * neck, 0],
      ] as const),
    ),
    cylinder(0.1, 0.07, 0.2, 8).translate(0, 0.6 * neck + 0.14, 0.4),
  ])!;
}
