import { BufferAttribute, BufferGeometry } from "three";
import { TAU } from "../../../base/numbers";
import { makeRng } from "../../../base/random";
import type { Circle } from "../../types";

const SEED = 912;
/** Blades on a square metre. */
const DENSE = 40;

/** Straw strewn over the ground, thinner toward the rims of the circles. World metres. */
export function strewnStraw(circles: readonly Circle[], drawn: (x: number, z: number) => number): BufferGeometry {
  const rng = makeRng(SEED);
  const position: number[] = [];
  const normal: number[] = [];
  for (const { x, z, r } of circles)
    for (let k = Math.round(DENSE * Math.PI * r * r); k > 0; k--) {
      const [a, far, yaw, long] = [TAU * rng(), 1.25 * r * rng() ** 0.7, TAU * rng(), 0.13 + 0.14 * rng()];
      const [px, pz, up] = [x + far * Math.cos(a), z + far * Math.sin(a), 0.04 + 0.05 * rng()];
      const y = drawn(px, pz) + up;
      const [c, s] = [Math.cos(yaw), Math.sin(yaw)];
      // Each blade turns another side to the light.
      const lean = [rng() - 0.5, 0.55, rng() - 0.5] as const;
      for (let corner = 0; corner < 3; corner++) normal.push(...lean);
      // One corner far ahead, two beside each other.
      for (const [ahead, aside] of [
        [long, 0],
        [-long, -0.022],
        [-long, 0.022],
      ] as const)
        position.push(px + ahead * c + aside * s, y, pz - ahead * s + aside * c);
    }
  const count = position.length / 3;
  const straw = new BufferGeometry();
  straw.setAttribute("position", new BufferAttribute(new Float32Array(position), 3));
  straw.setAttribute("normal", new BufferAttribute(new Float32Array(normal), 3)).normalizeNormals();
  straw.setAttribute(
    "uv",
    new BufferAttribute(new Float32Array(position.flatMap((v, i) => (i % 3 === 1 ? [] : v))), 2),
  );
  return straw.setIndex(Array.from({ length: count }, (_, i) => i));
}
