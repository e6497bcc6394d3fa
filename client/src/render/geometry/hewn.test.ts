/** Hewn stone is closed: no face is missing, and none looks inward. */
import { Vector3 } from "three";
import { expect, it } from "vitest";
import { makeRng } from "../../base/random";
import { type Cut, hewn } from "./hewn";

function randomCuts(seed: number): Cut[] {
  const rng = makeRng(seed);
  const box: Cut[] = [
    [1, 0, 0, 0.8],
    [-1, 0, 0, 0.7],
    [0, 1, 0, 1.6],
    [0, -1, 0, 0.4],
    [0, 0, 1, 0.4],
    [0, 0, -1, 0.4],
  ];
  const chips = Array.from({ length: 9 }, (): Cut => [rng() - 0.5, rng() - 0.3, rng() - 0.5, 0.3 + 0.5 * rng()]);
  return [...box, ...chips];
}

it("is closed and looks outward, wherever it is cut", () => {
  for (let seed = 1; seed < 60; seed++) {
    const whole = randomCuts(seed);
    const gap = 0.04 * Math.hypot(1, 0.2, 0.3);
    const halves: Cut[][] = [
      [...whole, [1, 0.2, 0.3, 0.1 - gap]],
      [...whole, [-1, -0.2, -0.3, -0.1 - gap]],
    ];
    for (const [i, cuts] of [whole, ...halves, whole, whole].entries()) {
      const shape = hewn(cuts, { seed, edge: [0.05, 0.05, 0.05, 0.09, 0.16][i]! });
      const [position, index] = [shape.getAttribute("position"), shape.index!];
      const at = (i: number) => new Vector3().fromBufferAttribute(position, index.getX(i));
      // What flows out of a closed body through its faces is nothing, and three times its volume for a flow that spreads.
      const leak = new Vector3();
      let volume = 0;
      for (let i = 0; i < index.count; i += 3) {
        const [a, b, c] = [at(i), at(i + 1), at(i + 2)];
        const area = b.clone().sub(a).cross(c.clone().sub(a));
        leak.add(area);
        volume += area.dot(a) / 6;
      }
      expect([seed, leak.length().toFixed(3)]).toEqual([seed, "0.000"]);
      expect(volume).toBeGreaterThan(0.01);
    }
  }
});
