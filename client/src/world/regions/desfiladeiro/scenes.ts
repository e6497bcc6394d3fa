/** Who has dug, died and hoped in the canyon, and what the river has balanced there. */
import type { BufferGeometry } from "three";
import { makeRng } from "../../../base/random";
import { type Bed, strata } from "../../../render/geometry/strata";
import { vault } from "../masonry";
import type { Tone, Upright } from "../near-things";
import type { Scene } from "../set-pieces";
import {
  bareTree,
  beastSkull,
  bough,
  chunk,
  cloth,
  loose,
  needles,
  panel,
  planks,
  post,
  put,
  ropeRing,
  thatch,
  thorn,
  together,
  wheel,
} from "../set-shapes";
import { beastBones } from "../skeleton";
import { landmark, type UprightKind } from "../threes";
import { BEDS } from "./boulders";

/**
 * Makes the canyon's small set pieces out of simple shapes and groups them into scenes. An Upright
 * lists pieces, each a geometry with the name of its tone; names such as "dry" or "teal" are keys
 * of this table, whose numbers may exceed 1 to brighten. The fixed Uprights are built once when
 * the module loads and shared by the scenes that use them, so a change to one shows wherever it
 * stands. canyonScenes then sets them out together with the stone stacks handed to it, by offsets
 * east and south and, where given, a size.
 */
export const CANYON_TONES: { readonly [name: string]: Tone } = {
  "contact shade": { side: [0.13, 0.065, 0.05], top: [0.13, 0.065, 0.05], drift: true },
  "red rock": { side: [0.74, 0.38, 0.26], top: [1.1, 0.66, 0.46] },
  "pale rock": { side: [1.1, 0.76, 0.54], top: [1.45, 1.06, 0.78] },
  root: { side: [0.42, 0.27, 0.2], top: [0.62, 0.4, 0.3] },
  dry: { side: [0.72, 0.54, 0.42], top: [1.3, 1.02, 0.8] },
  bone: { side: [1.35, 1.2, 0.98], top: [1.9, 1.75, 1.5] },
  teal: { side: [0.24, 0.78, 0.72], top: [0.34, 1, 0.92] },
  iron: { side: [0.3, 0.24, 0.22], top: [0.62, 0.5, 0.44] },
  hemp: { side: [1.05, 0.84, 0.56], top: [1.35, 1.1, 0.76] },
  crystal: { side: [0.42, 1.5, 1.12], top: [0.7, 2.2, 1.7] },
  wall: { side: [1.3, 0.76, 0.52], top: [1.5, 0.94, 0.66] },
  clay: { side: [0.9, 0.42, 0.26], top: [1.2, 0.62, 0.4] },
  canvas: { side: [1.15, 0.92, 0.68], top: [1.5, 1.24, 0.96] },
  pit: { side: [0.05, 0.03, 0.03], top: [0.05, 0.03, 0.03] },
};

/** Flat stones on one another, each a little aside: half the lowest one's width, how high all of them reach, how many. */
function pile(seed: number, wide: number, high: number, rows: number): BufferGeometry {
  const rng = makeRng(seed);
  // The seed also picks the colour to start from: seed 41 begins with pale, then ochre, dark and
  // red, and round again.
  const tones = [BEDS.red, BEDS.pale, BEDS.ochre, BEDS.dark];
  const beds = Array.from({ length: rows }, (_, k): Bed => {
    const slid = [0.22 * wide * (rng() - 0.5), 0.16 * wide * (rng() - 0.5)] as const;
    // Stones narrow upward by up to 70 percent. With wide 0.72 and six rows, the top one is about
    // 0.3 before the random factor of 0.9 to 1.12.
    const r = wide * (1 - (0.7 * k) / rows) * (0.9 + 0.22 * rng());
    // The extra 0.15 makes up for the part below ground, where strata starts. For high 1.35 and
    // six rows a stone averages 0.25, and the pile ends near 1.35.
    return { high: ((0.8 + 0.4 * rng()) * (high + 0.15)) / rows, r, color: tones[(k + seed) % 4]!, slid };
  });
  return strata(beds, { seed, sides: 6, from: -0.15, worn: 0.4, broken: 0.4 });
}

/** A stone by itself. People walk over a low one. */
const rock = (seed: number, wide: number, high: number): Upright => ({
  ...loose(seed % 4 === 1 ? "pale rock" : "red rock", seed, wide, high),
  reach: high > 0.6 ? 0.8 * wide : 0,
});

/**
 * The small reach blocks only the trunk; people pass under the branches.
 */
const deadThorn: Upright = { ...bareTree(thorn(5, 2.5), "dry"), reach: 0.35 };

/**
 * The legs of each trestle cross at about 1.06 m, and the drum lies at 1.38 in the fork above. The
 * rope rings are turned a quarter round to wrap it, and the loose end drops to 0.7, just inside
 * the bucket's rim at 0.72. The bucket's outline runs up the outside and back down inside, which
 * makes it hollow. The shaft is no real hole: a dark flat disc at 0.3, below the wall's top,
 * stands for it, so the bucket must hang higher than that.
 */
const windlass: Upright = {
  rare: true,
  pieces: [
    [
      together(
        ...[-0.85, 0.85].flatMap((x) => [
          bough(
            [
              [x, -0.2, -0.5],
              [x, 0.75, -0.1],
              [x, 1.55, 0.16],
            ],
            0.07,
            0.06,
            5,
          ),
          bough(
            [
              [x, -0.2, 0.5],
              [x, 0.75, 0.1],
              [x, 1.55, -0.16],
            ],
            0.07,
            0.06,
            5,
          ),
        ]),
        bough(
          [
            [-1.1, 1.38, 0],
            [0, 1.38, 0],
            [1.15, 1.38, 0],
            [1.16, 1.38, 0],
          ],
          0.12,
          0.12,
          7,
        ),
        bough(
          [
            [1.15, 1.38, 0],
            [1.2, 1.1, 0.25],
            [1.45, 1.1, 0.25],
          ],
          0.035,
          0.035,
          4,
        ),
      ),
      "dry",
    ],
    [
      together(
        ...[-0.18, -0.06, 0.06, 0.18].map((x) => put(ropeRing(0.145, 0.035), x, 1.38, 0, [0, 0, 1.57])),
        bough(
          [
            [0.05, 1.3, 0.13],
            [0.05, 0.7, 0.13],
          ],
          0.022,
          0.022,
          3,
        ),
      ),
      "hemp",
    ],
    [put(thatch(8, [0.14, 0], [0.2, 0.3], [0.16, 0.3], [0.01, 0.12]), 0.05, 0.42, 0.13), "iron"],
    [
      vault(
        5,
        [
          [0.78, -0.15],
          [0.8, 0.24],
          [0.76, 0.58],
        ],
        () => true,
        0.24,
      ),
      "wall",
    ],
    [thatch(9, [0.6, 0.3], [0.3, 0.3], [0.01, 0.3]), "pit"],
  ],
  built: true,
  reach: 0.95,
};

/**
 * The cloths' upper corners follow the slope of the crossbar and lie 0.06 or more in front of it,
 * beyond its 0.04 radius, so the bar does not cut through. Move them along with the bar. Their
 * lower corners are uneven to look torn.
 */
const skullPost: Upright = {
  pieces: [
    [
      together(
        put(post(1.75, 0.08, 0.03), 0, 0, 0),
        bough(
          [
            [-0.45, 1.25, 0],
            [0.5, 1.32, 0],
          ],
          0.04,
          0.035,
          4,
        ),
      ),
      "dry",
    ],
    [put(beastSkull("ram"), 0.05, 1.75, 0.14, [-0.25, 0.1, 0.05], 1.05), "bone"],
    [
      cloth(
        [
          [-0.42, 1.27, 0.06],
          [-0.2, 1.29, 0.08],
        ],
        [
          [-0.5, 0.78, 0.1],
          [-0.3, 0.62, 0.12],
        ],
      ),
      "teal",
    ],
    [
      cloth(
        [
          [0.26, 1.31, 0.06],
          [0.46, 1.32, 0.06],
        ],
        [
          [0.3, 0.9, 0.1],
          [0.56, 0.7, 0.08],
        ],
      ),
      "teal",
    ],
  ],
  reach: 0.3,
};

/**
 * The box has no board at its +x end and tips that way by 0.42 rad, so the teal lumps lie spilled
 * from x = 1 on. The crystals repeat the same turn and follow the tilted floor: from x = -0.25 to
 * 0.4 they drop from 0.74 to 0.46, as the slope does. A new tilt therefore means new heights for
 * crystals and wheels.
 */
const oreCart: Upright = {
  rare: true,
  pieces: [
    [
      put(
        planks(
          [1.5, 0.08, 0.95, 0, 0, 0],
          [1.5, 0.55, 0.07, 0, 0.3, 0.46],
          [1.5, 0.55, 0.07, 0, 0.3, -0.46],
          [0.07, 0.55, 0.95, -0.72, 0.3, 0],
        ),
        ...([0, 0.62, 0] as const),
        [0, 0.1, -0.42],
      ),
      "dry",
    ],
    [
      together(put(wheel(0.3, 4), -0.45, 0.22, 0.56, [0, 0.1, 0]), put(wheel(0.3, 4), 0.5, -0.06, 0.56, [0, 0.1, 0])),
      "iron",
    ],
    [
      together(
        ...[0, 1, 2, 3, 4].map((k) => put(chunk(20 + k, 0.24, 0.24), 1.0 + 0.26 * (k % 3), 0.02, 0.5 * (k / 2 - 1))),
      ),
      "teal",
    ],
    [
      together(
        put(needles(31, 5, 1.2), -0.25, 0.74, 0, [0, 0.1, -0.42], 0.62),
        put(needles(37, 4, 0.9), 0.4, 0.46, 0.05, [0, 0.1, -0.42], 0.55),
      ),
      "crystal",
    ],
  ],
  built: true,
  reach: 0.8,
};

/** Strips of an awning, `from` the first of two colours that take turns. */
const strips = (from: number): BufferGeometry =>
  together(
    ...[0, 2, 4].map((k) => {
      // Six columns of 0.44, of which one call makes every second. With from = 0 and k = 2 the
      // strip runs from -0.42 to 0.02, and the call with from = 1 starts its next strip at 0.02,
      // so the colours meet without a gap.
      const [x0, x1] = [-1.3 + 0.44 * (k + from), -1.3 + 0.44 * (k + from + 1)];
      // Greatest in the middle, 0.16, and nothing at x = ±1.3, near the posts. The back edge takes
      // only 0.4 of it, so the cloth hangs deeper in front.
      const sag = (x: number): number => 0.16 * (1 - (x / 1.3) ** 2);
      // First the roof, then the flap that falls 0.26 from the same front edge. The flap narrows
      // by 0.04 on each side, which parts the strips at the bottom.
      return together(
        panel(
          [
            [x0, 1.95 - 0.4 * sag(x0), -0.75],
            [x1, 1.95 - 0.4 * sag(x1), -0.75],
          ],
          [
            [x0, 1.5 - sag(x0), 0.75],
            [x1, 1.5 - sag(x1), 0.75],
          ],
        ),
        panel(
          [
            [x0, 1.5 - sag(x0), 0.75],
            [x1, 1.5 - sag(x1), 0.75],
          ],
          [
            [x0 + 0.04, 1.24 - sag(x0), 0.8],
            [x1 - 0.04, 1.24 - sag(x1), 0.8],
          ],
        ),
      );
    }),
  );

/**
 * The outline climbs to the rim at 0.6 and then turns in to 0.56, which closes the mouth a little
 * below it. The foot is at y = 0, so jars on the table are raised by 0.64 afterwards, just under
 * the board's top at 0.655, to leave no gap.
 */
const jar = (x: number, z: number, size: number): BufferGeometry =>
  put(thatch(9, [0.12, 0], [0.24, 0.2], [0.2, 0.42], [0.1, 0.52], [0.13, 0.6], [0.01, 0.56]), x, 0, z, [0, 0, 0], size);

/** Shade, and water for whoever comes back from the mine. */
const awning: Upright = {
  rare: true,
  pieces: [
    [
      together(
        ...[-1.25, 1.25].flatMap((x) => [
          put(post(1.95, 0.06, 0.02 * x), x, 0, -0.75),
          put(post(1.48, 0.055, -0.02 * x), x, 0, 0.75),
        ]),
        // A table with goods, and a crate beside it, as far out as the camera sees.
        planks(
          [1.5, 0.07, 0.6, -0.35, 0.62, 0.95],
          [0.08, 0.62, 0.5, -1, 0.3, 0.95],
          [0.08, 0.62, 0.5, 0.3, 0.3, 0.95],
          [0.5, 0.42, 0.45, -1.35, 0.2, 1.35],
        ),
      ),
      "dry",
    ],
    [strips(0), "canvas"],
    [strips(1), "teal"],
    [
      together(
        jar(0.75, 1.1, 1),
        jar(1.2, 1.2, 0.8),
        jar(-0.85, 0.98, 0.55).translate(0, 0.64, 0),
        jar(-0.5, 1.02, 0.42).translate(0, 0.64, 0),
      ),
      "clay",
    ],
    [put(chunk(71, 0.2, 0.16), 0.02, 0.66, 1), "teal"],
  ],
  built: true,
  reach: 1.15,
  clear: 1.7,
};

/**
 * The pole starts at 1 m, inside the pile, so no foot shows. The line runs down to 0.1 m above the
 * ground, 1.6 m to the side, while reach covers only the stones: people can walk through the line.
 */
const flaggedCairn: Upright = {
  pieces: [
    [pile(41, 0.72, 1.35, 6), "stone"],
    [
      bough(
        [
          [0, 1, 0],
          [0.05, 1.7, 0],
          [0.12, 2.35, 0],
        ],
        0.04,
        0.03,
        4,
      ),
      "dry",
    ],
    [
      bough(
        [
          [0.12, 2.3, 0],
          [-0.7, 1.45, 0.3],
          [-1.6, 0.1, 0.7],
        ],
        0.014,
        0.014,
        3,
      ),
      "hemp",
    ],
    [
      together(
        ...[0.2, 0.42, 0.64].map((t) => {
          // A straight approximation of the line above, with t from its top to its foot. At t =
          // 0.42 it gives (-0.59, 1.44, 0.27), close to the line's middle point, so the cloths
          // touch it. If the line moves, these numbers must follow.
          const [x, y, z] = [0.12 - 1.7 * t, 2.28 - 2 * t, 0.65 * t];
          return cloth(
            [
              [x, y, z],
              [x - 0.24, y - 0.28, z + 0.09],
            ],
            [
              [x + 0.02, y - 0.34, z],
              [x - 0.2, y - 0.6, z + 0.09],
            ],
          );
        }),
      ),
      "teal",
    ],
  ],
  built: true,
  reach: 0.7,
};

/** The largest stone of a heap: its seed, half its width, and its height. */
const HEAPS = [
  [63, 1.2, 1.7],
  [102, 1.6, 1.5],
  [107, 1, 2.1],
  [112, 1.45, 1.75],
  [118, 1.25, 1.55],
  [121, 1.1, 1.9],
] as const;

/**
 * Needs stacks as the first kind, with at least three tall, two leaning and two fallen ones; the
 * assertions hide a missing one from the compiler. Six scenes are laid by hand and six come from
 * HEAPS.
 */
export const canyonScenes = ([stacks]: readonly UprightKind[]): readonly Scene[] => [
  // What the river left standing, with the thorns that live in its shade.
  [
    [landmark(stacks!.tall[0]!), 0.2, -2, 1.3],
    [stacks!.tall[2]!, -2.9, -1, 0.95],
    [stacks!.leaning[0]!, 2.8, -0.8, 1.1],
    [stacks!.fallen[1]!, -0.8, 0.9],
    [rock(67, 0.7, 0.5), 1.8, 1.3],
  ],
  [
    [landmark(deadThorn), 0.2, -1.7, 1.4],
    [deadThorn, -2.5, -0.6, 1.05, 2],
    [stacks!.leaning[1]!, 2.6, -1.2, 1.1],
    [rock(69, 0.8, 0.9), -0.8, 0.3],
    [rock(71, 0.5, 0.4), 1.2, 1],
  ],
  // The mine, and where its people rest.
  [
    [windlass, -0.9, -1.5, 1.15],
    [oreCart, 2.3, -0.6, 1.1, 0.3],
    [stacks!.leaning[0]!, -3.7, -1.5],
    [rock(73, 0.6, 0.6), -2.6, 0.9],
    [rock(75, 0.4, 0.45), 0.6, 1.1],
  ],
  [
    [awning, -0.6, -1.5, 1.2],
    [flaggedCairn, 2.6, -1.6, 1.15],
    [rock(77, 0.7, 0.6), 2.3, 0.7],
    [rock(79, 0.45, 0.5), -2.9, 0.6],
    [deadThorn, -3.6, -1.6, 1.05, 1],
  ],
  [
    [deadThorn, 0.4, -0.5],
    [rock(53, 0.85, 1.1), -0.9, 0.1],
    [rock(55, 0.35, 0.41), 0.8, 0.9],
  ],
  [
    [landmark(beastBones()), 0, -1.6, 0.95, 0.25],
    [skullPost, 3.9, -1.5, 1.1],
    [stacks!.leaning[1]!, -4.1, -1.3, 1.05],
    [rock(59, 0.6, 0.71), 1.6, 0.7],
    [rock(61, 0.4, 0.51), -1.2, 0.8],
  ],
  // What has rolled down from the walls: no two heaps are alike.
  ...HEAPS.map(([seed, wide, high], k): Scene => {
    // The smallest stone wanders round the heap with k, and the middle one takes the other side: k
    // = 0 puts them at 1.5 and -1.4, k = 1 at -0.76 and 0.8.
    const [east, south] = [1.5 * Math.cos(2.1 * k), 0.5 + 0.6 * Math.sin(1.3 * k)];
    // rock takes its tone from seed % 4. Adding 20 keeps that remainder, so the second stone
    // matches the largest, while 41 shifts it by one. At a height of 0.4 the third never blocks
    // anyone.
    return [
      [rock(seed, wide, high), 0, -0.5],
      [rock(seed + 20, 0.55 + 0.1 * (k % 3), 0.5 + 0.12 * (k % 4)), -1.1 * Math.sign(east) - 0.3, 0.4],
      [rock(seed + 41, 0.35 + 0.06 * k, 0.4), east, south],
    ];
  }),
];
