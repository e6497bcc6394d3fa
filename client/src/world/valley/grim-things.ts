/** What war, plague and the lord's justice have left in the valley. */
import type { BufferGeometry } from "three";
import { TAU } from "../../base/numbers";
import { makeRng } from "../../base/random";
import { wall } from "../regions/masonry";
import type { Upright } from "../regions/near-things";
import { lying } from "../regions/on-the-ground";
import { boulder, chunk, cloth, graveHeap, planks, post, put, ropeRing, thatch, together } from "../regions/set-shapes";
import { bird, limb } from "./farm-things";

/** Two have been hanged, and one rope waits. Nobody has taken the ladder away. */
export const gallows: Upright = (() => {
  const [beam, high] = [3, 0.11];
  /** Wrapped in sackcloth from head to foot, and turned a little on the rope. */
  const hanged = (x: number, size: number, turn: number) => {
    const neck = beam - 0.62;
    const body = together(
      thatch(8, [0.1, -1.52], [0.17, -1.3], [0.19, -0.75], [0.25, -0.3], [0.2, -0.1], [0.06, 0]).scale(1, 1, 0.72),
      put(boulder(5, 0.15, 0.27, 0.16, 8, true), 0.05, -0.02, 0.05, [0.35, 0, -0.4]),
    );
    return put(body, x, neck, 0.02, [0, turn, 0.03], size);
  };
  const noose = 0.62;
  return {
    rare: true,
    // Cut off, it would be two stakes and half a ladder.
    needles: true,
    pieces: [
      [
        together(
          put(post(beam, 0.12, 0.015), -1.45, 0, 0),
          put(post(beam, 0.12, -0.02), 1.45, 0, 0),
          put(planks([3.7, 0.2, 0.2, 0, 0, 0]), 0, beam, 0, [0, 0, 0.02]),
          limb([-1.42, 2.2, 0, -0.85, beam - 0.05, 0], 0.06, 0.06, 5),
          limb([1.4, 2.2, 0, 0.85, beam, 0], 0.06, 0.06, 5),
          ...[0.95, 1.35].map((x) => limb([x, -0.1, 1.15, x - 0.05, beam + 0.25, 0.14], 0.045, 0.04, 5)),
          ...[0.5, 0.95, 1.4, 1.85, 2.3, 2.75].map((y) => {
            const z = 1.15 - (y / beam) * 0.95;
            return limb([0.88, y, z, 1.4, y, z], 0.03, 0.03, 4);
          }),
        ),
        "wood",
      ],
      [
        together(
          ...[-0.85, -0.1].map((x) => limb([x, beam + high, 0, x, beam - 0.6, 0.02], 0.022, 0.022, 4)),
          limb([noose, beam + high, 0, noose, beam - 0.5, 0], 0.022, 0.022, 4),
          put(ropeRing(0.14, 0.024), noose, beam - 0.64, 0, [1.571, 0, 0]),
        ),
        "linen",
      ],
      [together(hanged(-0.85, 1, 0.4), hanged(-0.1, 0.9, -0.5)), "shroud"],
      [together(bird(-1.3, beam + high, 0, 0.3, 1.2), bird(0.25, beam + high, 0, 2.8, 1.1)), "crow"],
    ],
    reach: 0.3,
    solid: [-1.45, 0, 1.45].map((along) => [along, 0, 0.3]),
  };
})();

/** A cross of two timbers, and a strip of the cloak he wore. */
export const crossedGrave: Upright = {
  pieces: [
    [graveHeap(3), "stone"],
    [
      together(
        put(post(1.75, 0.085, 0.06), 0, 0, -0.75),
        put(planks([1.02, 0.15, 0.1, 0, 0, 0]), 0.08, 1.28, -0.66, [0, 0, 0.1]),
      ),
      "wood",
    ],
    [
      cloth(
        [
          [0.18, 1.38, -0.59],
          [0.4, 1.4, -0.59],
        ],
        [
          [0.2, 0.66, -0.46],
          [0.48, 0.78, -0.48],
        ],
        { torn: 0.5 },
      ),
      "rag",
    ],
  ],
  reach: 0.5,
};

/** Where somebody was found by the way: a cross alone, and a crow that waits for the next. */
export const loneCross: Upright = {
  pieces: [
    [
      together(
        put(post(2.3, 0.1, -0.05), 0, 0, 0),
        put(planks([1.2, 0.17, 0.12, 0, 0, 0]), -0.08, 1.72, 0.08, [0, 0, -0.09]),
      ),
      "bark",
    ],
    [together(put(chunk(4, 0.3, 0.3), -0.2, 0, 0.2), put(chunk(9, 0.24, 0.24), 0.26, 0, 0.14)), "stone"],
    [bird(0.3, 1.77, 0.08, 0.4, 1.1), "crow"],
  ],
  reach: 0.3,
};

/** A slab that has sunk to one side. */
export const slabGrave: Upright = {
  pieces: [[together(graveHeap(7), put(boulder(11, 0.42, 1.2, 0.16, 9), 0, 0, -0.8, [-0.1, 0, 0.13])), "stone"]],
  reach: 0.5,
};

/** Ashes on the ground, which thin out to a ragged edge. */
function ashes(wide: number, deep: number): BufferGeometry {
  const rng = makeRng(29);
  const sides = 22;
  return lying(
    [0, 0.2, 0.4, 0.6, 0.8, 1].map((out) => {
      const ring = Array.from({ length: sides }, (_, k) => {
        const far = out * (out > 0.7 ? 0.82 + 0.36 * rng() : 1);
        const turn = (-TAU * k) / sides;
        const light = 0.8 + 0.5 * rng();
        return [
          [wide * far * Math.cos(turn), 0.08, deep * far * Math.sin(turn)],
          [light, light, light, out < 1 ? 0.92 - 0.3 * out : 0],
        ] as const;
      });
      return [...ring, ring[0]!];
    }),
  );
}

/** A house that was burnt: its hearth still stands, between stumps of walls and charred beams. */
export const burntHouse: Upright = {
  rare: true,
  built: true,
  pieces: [
    [ashes(3.1, 2.2), "ash"],
    [
      together(
        put(wall(41, 4.4, [1.5, 1.25, 1.4, 0.95, 0.7, 0.9, 0.6, 0.35], 0.42), 0, 0, -1.5),
        put(wall(43, 2.8, [0.3, 0.6, 0.9, 0.8, 1.2, 1.5], 0.42), -2.1, 0, -0.1, [0, 1.571, 0]),
        put(wall(45, 1.5, [0.65, 0.4, 0.2], 0.42), -1.4, 0, 1.3),
        put(wall(47, 1.1, [2.7, 3, 2.7], 0.75), 0.5, 0, -1.35),
      ),
      "sooty stone",
    ],
    [
      together(
        put(post(2.3, 0.13, 0.03), 2.1, 0, -1.4),
        put(post(1.2, 0.13, -0.06), 2.15, 0, 1.2),
        limb([2.1, 1.9, -1.3, 1.5, 1.1, -0.2, 0.9, 0.1, 1], 0.12, 0.09, 6),
        limb([-1.9, 1.35, -1.2, -0.9, 0.75, -0.1, 0.1, 0.1, 0.9], 0.12, 0.08, 6),
        limb([-1.3, 0.12, 0.5, 0.1, 0.3, 0.2, 1.5, 0.14, -0.3], 0.11, 0.1, 6),
        limb([0.2, 0.24, 1.75, 1.3, 0.3, 1.45, 2.4, 0.26, 1.75], 0.13, 0.1, 6),
      ),
      "charred",
    ],
  ],
  reach: 0.5,
  solid: [
    ...[-2, -1.2, -0.4, 0.5, 1.3, 2.1].map((along) => [along, -1.5, 0.42] as const),
    ...[-0.7, 0.1, 0.9].map((deep) => [-2.1, deep, 0.4] as const),
    [2.15, 1.2, 0.25],
  ],
};
