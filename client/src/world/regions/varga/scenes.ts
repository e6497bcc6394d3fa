/** What the clans of the steppe leave standing behind them: low, wide, with flags. */
import type { BufferGeometry } from "three";
import { TAU } from "../../../base/numbers";
import { drystone, wellWall } from "../masonry";
import type { Tone, Upright } from "../near-things";
import type { Scene } from "../set-pieces";
import {
  bareTree,
  beastSkull,
  bough,
  cloth,
  loose,
  planks,
  post,
  put,
  ropeRing,
  smooth,
  stretched,
  thatch,
  thorn,
  together,
  wheel,
} from "../set-shapes";

/**
 * The second entry of each piece below is a key of this table, and the string index type lets a
 * misspelt key pass the compiler here. Ten of the twelve tones are named by those pieces; "contact
 * shade" and "earth" are not, and they are also the two that carry `drift` and have the same
 * colour at the side and on top. The others are lighter on top than at the side. Several numbers
 * exceed 1, such as 1.5 for bone and felt, so they are not plain colours that end at 1.
 */
export const STEPPE_TONES: { readonly [name: string]: Tone } = {
  "contact shade": { side: [0.1, 0.08, 0.05], top: [0.1, 0.08, 0.05], drift: true },
  granite: { side: [0.9, 0.82, 0.67], top: [1.1, 1.02, 0.84] },
  pole: { side: [0.74, 0.57, 0.4], top: [1.3, 1.04, 0.74] },
  // Sun and rain have faded it.
  red: { side: [0.8, 0.16, 0.11], top: [0.92, 0.19, 0.13] },
  sky: { side: [0.3, 0.56, 0.82], top: [0.38, 0.68, 0.95] },
  bone: { side: [1.05, 0.95, 0.76], top: [1.5, 1.38, 1.12] },
  hide: { side: [0.62, 0.4, 0.24], top: [0.86, 0.58, 0.36] },
  felt: { side: [1.15, 1.06, 0.88], top: [1.5, 1.4, 1.18] },
  straw: { side: [1.15, 0.9, 0.45], top: [1.45, 1.18, 0.6] },
  dark: { side: [0.14, 0.15, 0.17], top: [0.2, 0.27, 0.3] },
  earth: { side: [0.42, 0.33, 0.2], top: [0.42, 0.33, 0.2], drift: true },
  steel: { side: [0.5, 0.5, 0.52], top: [0.95, 0.95, 0.98] },
};

/**
 * Holds the tone fixed, so that a change to granite reaches each loose stone at once. The width
 * comes before the height: 0.5 and 2.1 give a pillar about four times as high as wide, 1.1 and
 * 0.95 a squat block.
 */
const rock = (seed: number, wide: number, high: number): Upright => loose("granite", seed, wide, high);

/**
 * Each piece has one tone, so the two strips of cloth must stay separate pieces. A cloth takes its
 * upper edge first and then its lower one: both hang from about 1.4, below the skull at 1.7, and
 * the lower edges are shifted to opposite sides, as if wind had parted them. The skull sits 0.05
 * above the post's length of 1.65. `reach` is not the outline: the blue strip ends at x 0.46, well
 * beyond 0.25.
 */
const skullPost: Upright = {
  pieces: [
    [put(post(1.65, 0.08, 0.04), 0, 0, 0), "pole"],
    [put(beastSkull(), 0.05, 1.7, 0.1, [-0.25, 0, 0.05], 0.72), "bone"],
    [
      cloth(
        [
          [-0.02, 1.4, 0.12],
          [0.14, 1.4, 0.12],
        ],
        [
          [-0.2, 0.8, 0.18],
          [0.02, 0.62, 0.18],
        ],
      ),
      "red",
    ],
    [
      cloth(
        [
          [0.08, 1.38, 0.1],
          [0.18, 1.36, 0.08],
        ],
        [
          [0.34, 0.95, 0.15],
          [0.46, 0.84, 0.12],
        ],
      ),
      "sky",
    ],
  ],
  reach: 0.25,
};

/** Travellers add a stone, and walk round it. */
const ovoo: Upright = {
  pieces: [
    [drystone(11, 0.95, 0.95), "granite"],
    [
      together(
        bough(
          [
            [0, 0.7, 0],
            [0.02, 1.5, 0],
            [0.1, 2.2, 0],
          ],
          0.045,
          0.03,
          4,
        ),
        bough(
          [
            [0.1, 0.6, 0],
            [0.35, 1.2, 0],
            [0.55, 1.7, 0.05],
          ],
          0.03,
          0.02,
          4,
        ),
      ),
      "pole",
    ],
    [
      cloth(
        [
          [0.1, 2.15, 0.03],
          [0.45, 2.06, 0.1],
          [0.85, 2.14, 0.06],
        ],
        [
          [0.08, 1.82, 0.03],
          [0.42, 1.74, 0.12],
          [0.74, 1.92, 0.07],
        ],
      ),
      "sky",
    ],
    [
      cloth(
        [
          [0.54, 1.66, 0.08],
          [0.86, 1.6, 0.12],
        ],
        [
          [0.48, 1.44, 0.08],
          [0.78, 1.36, 0.12],
        ],
      ),
      "red",
    ],
  ],
  reach: 0.85,
};

/**
 * A wreck, tipped forward onto its pole. The box is built level and then turned by 0.28, which
 * lowers the side where the pole starts; the pole falls from 0.36 to 0.06 at x −2.2 and is written
 * in final places, outside that turn. If the tilt changes, the pole's first point has to follow.
 * One wheel stands nearly upright, while the other lies beside it, turned by −1.25 of the 1.57
 * that would lay it flat. `reach` covers the box, but not the pole or the loose wheel.
 */
const chariot: Upright = {
  rare: true,
  pieces: [
    [
      together(
        put(
          planks([1.15, 0.08, 0.95, 0, 0, 0], [0.08, 0.6, 0.95, 0.55, 0.32, 0], [1.1, 0.42, 0.06, 0, 0.24, -0.46]),
          0,
          0.5,
          0,
          [0, 0.1, 0.28],
        ),
        bough(
          [
            [-0.4, 0.36, 0],
            [-1.3, 0.14, 0.15],
            [-2.2, 0.06, 0.2],
          ],
          0.06,
          0.045,
          5,
        ),
      ),
      "pole",
    ],
    [
      together(
        put(wheel(0.66), 0.1, 0, 0.62, [-0.08, 0.1, 0]),
        put(wheel(0.66, 8, 5), 1.35, -0.05, 0.55, [-1.25, 0.5, 0]),
      ),
      "hide",
    ],
    [
      cloth(
        [
          [0.42, 1.35, -0.4],
          [0.62, 1.38, 0],
          [0.5, 1.3, 0.42],
        ],
        [
          [0.72, 0.8, -0.3],
          [0.92, 0.72, 0.05],
          [0.76, 0.78, 0.4],
        ],
      ),
      "red",
    ],
  ],
  reach: 0.9,
};

/** Half the width and the height of the frame that a hide is tied into, and where its middle is. */
const FRAME = { wide: 0.92, high: 0.76, middle: [0, 1.06, 0] } as const;

/** It leans away from the camera, which so looks down on the hide. */
const hideFrame: Upright = (() => {
  // Hide and wood take their measure from the same numbers, so that the cords end at the wood. The
  // posts stand at x ±0.92 and the bars at 1.06 ± 0.76, which is 0.30 and 1.82. The posts' length
  // of 2.05, the bars' half length of 1.12 and the stays' ends are fixed numbers, and have to be
  // looked at again when FRAME changes.
  const { wide, high, middle } = FRAME;
  // Hide and cords come apart because they get different tones.
  const { hide, cords } = stretched(wide, high, middle);
  // Frame, hide and cords all go through this one turn, or the hide would leave its frame. They
  // are built upright, turned about the ground line and then moved 0.25 forward. A point at height
  // 1.82 thus comes to rest about 1.68 high and 0.46 behind the middle.
  const leaning = (shape: BufferGeometry): BufferGeometry => put(shape, 0, 0, 0.25, [-0.4, 0, 0]);
  // Runs 0.2 past the posts on both sides and rises by 0.04 from left to right, so that it looks
  // tied by hand.
  const bar = (y: number): BufferGeometry =>
    bough(
      [
        [-1.12, y, 0],
        [1.12, y + 0.04, 0],
      ],
      0.05,
      0.045,
      5,
    );
  // The third number takes its sign from `x`, so the two posts mirror each other.
  const side = (x: number): BufferGeometry => put(post(2.05, 0.07, -0.02 * x), x, 0, 0);
  // Written in its final place, so it must not go through `leaning`. Its top at height 1.6 and z
  // −0.42 lies on the plane of the leaning posts: 1.74 along the post gives 1.6 up and 0.25 − 0.68
  // = −0.43. With another lean the stays would no longer touch the frame. The foot goes 0.1 into
  // the ground and a tenth further out, from x 0.92 to 1.01.
  const stay = (x: number): BufferGeometry =>
    bough(
      [
        [x, 1.6, -0.42],
        [1.1 * x, -0.1, -1.1],
      ],
      0.05,
      0.045,
      5,
    );
  // The parts are joined upright and leant once, as a whole, so their joints stay closed.
  const frame = leaning(together(side(-wide), side(wide), bar(middle[1] - high), bar(middle[1] + high)));
  // The stays join the wood only here, after the lean, because they share its tone and not its
  // turn.
  return {
    pieces: [
      [together(frame, stay(-wide), stay(wide)), "pole"],
      [leaning(hide), "hide"],
      [leaning(cords), "felt"],
    ],
    reach: 0.95,
  };
})();

/**
 * The three shafts cross at height 1.45, within 0.02 of the middle, and their feet go 0.05 into
 * the ground. Each steel head starts 0.02 below the end of its shaft, so that no gap shows, and
 * narrows from 0.07 to 0.005. The red shield and its boss have the same turn of 1.2 but are
 * separate pieces for the sake of their tones. The boss lies 0.04 higher and 0.06 further forward,
 * which lifts it off the shield; move both together.
 */
const spears: Upright = {
  pieces: [
    [
      together(
        bough(
          [
            [-0.55, -0.05, 0.35],
            [0, 1.45, 0],
            [0.22, 2.05, -0.14],
          ],
          0.035,
          0.03,
          4,
        ),
        bough(
          [
            [0.6, -0.05, 0.3],
            [0.02, 1.45, 0],
            [-0.18, 2, -0.1],
          ],
          0.035,
          0.03,
          4,
        ),
        bough(
          [
            [0, -0.05, -0.6],
            [0.01, 1.45, 0],
            [0.02, 2.1, 0.26],
          ],
          0.035,
          0.03,
          4,
        ),
      ),
      "pole",
    ],
    [
      together(
        bough(
          [
            [0.22, 2.03, -0.14],
            [0.27, 2.17, -0.17],
            [0.34, 2.38, -0.22],
          ],
          0.07,
          0.005,
          4,
        ),
        bough(
          [
            [-0.18, 1.98, -0.1],
            [-0.23, 2.12, -0.13],
            [-0.3, 2.33, -0.17],
          ],
          0.07,
          0.005,
          4,
        ),
        bough(
          [
            [0.02, 2.08, 0.25],
            [0.02, 2.22, 0.31],
            [0.03, 2.42, 0.4],
          ],
          0.07,
          0.005,
          4,
        ),
        put(thatch(8, [0.16, 0], [0.06, 0.1], [0.01, 0.12]), 0.02, 0.66, 0.46, [1.2, 0, 0]),
      ),
      "steel",
    ],
    [smooth(put(thatch(12, [0.5, 0], [0.44, 0.05], [0.01, 0.09]), 0.02, 0.62, 0.4, [1.2, 0, 0])), "red"],
  ],
  reach: 0.6,
};

/** Bent by the wind, each in its own way. */
const thorns = [
  [9, 2.1, 0.4],
  [4, 2.3, 0.3],
  [15, 2.4, 0.25],
  [22, 1.9, 0.5],
  [31, 2.6, 0.12],
].map(([seed, high, wind]): Upright => ({ ...bareTree(thorn(seed!, high!, wind), "pole"), reach: 0.35 }));

/**
 * Builds one shape for each of `count` evenly spread directions and joins them into one geometry,
 * so that the whole ring takes a single tone.
 */
const ring = (count: number, use: (c: number, s: number, k: number) => BufferGeometry, turn = 0): BufferGeometry =>
  together(
    ...Array.from({ length: count }, (_, k) => {
      // `k` stops at count − 1, so the last shape never falls upon the first. For the tent's nine
      // ropes the step is 0.70 and the turn 0.55, so the second and third hang at 1.25 and 1.95,
      // on either side of the door at 1.57. At their feet that is x 0.53 and −0.61, just clear of
      // the door posts, which end at ±0.49.
      const a = turn + (TAU * k) / count;
      // The callback gets a bare direction and multiplies it by a radius of its own at every
      // point. A rope can so run from 0.34 at the crown to 1.66 at the ground and stay in one
      // upright plane.
      return use(Math.cos(a), Math.sin(a), k);
    }),
  );

/** A herdsman's tent of felt, roped down against the wind. Its door looks south. */
const tent: Upright = {
  rare: true,
  pieces: [
    [
      smooth(
        thatch(14, [1.52, -0.2], [1.5, 1.12], [1.58, 1.14], [0.95, 1.72], [0.3, 2.06], [0.26, 2.08], [0.01, 2.05]),
      ),
      "felt",
    ],
    [
      together(
        thatch(14, [1.53, 0.86], [1.54, 0.88], [1.54, 1.08], [1.5, 1.1]),
        put(planks([0.74, 1.05, 0.07, 0, 0.5, 0]), 0, 0, 1.5),
        ropeRing(0.36, 0.07, 2.04),
      ),
      "red",
    ],
    [
      together(
        ring(
          9,
          (c, s) =>
            bough(
              [
                [0.34 * c, 2.08, 0.34 * s],
                [0.98 * c, 1.76, 0.98 * s],
                [1.62 * c, 1.14, 1.62 * s],
                [1.66 * c, 0.05, 1.66 * s],
              ],
              0.028,
              0.028,
              3,
            ),
          // None hangs before the door.
          0.2 + TAU / 18,
        ),
        put(
          planks([0.1, 1.15, 0.12, -0.44, 0.5, 0], [0.1, 1.15, 0.12, 0.44, 0.5, 0], [1, 0.1, 0.14, 0, 1.08, 0]),
          0,
          0,
          1.52,
        ),
      ),
      "hide",
    ],
  ],
  reach: 2.05,
};

/** Straw that is coiled up: its stalks run round the middle. */
function coiled(...courses: readonly (readonly [r: number, y: number])[]): BufferGeometry {
  // The courses are pairs of radius and height, strung together in the order given. The height
  // becomes the distance in front of the target's face: the straw ends at 0.13, and the red rings
  // rise to 0.15 and 0.16, so they stand out from it instead of flickering in the same plane.
  const disc = thatch(18, ...courses);
  // This is the geometry's own attribute and not a copy, so the loop below changes `disc` itself.
  const uv = disc.getAttribute("uv");
  // Squeezing u and stretching v turns the grain of the straw from outward to round the middle;
  // (1, 0.5) becomes (0.06, 1.5). Both values are read before either is written. A second pass
  // over the same geometry would scale it again, which is why each call makes a new disc.
  for (let i = 0; i < uv.count; i++) uv.setXY(i, 0.06 * uv.getX(i), 3 * uv.getY(i));
  // The turn and the height are the same for all discs, so straw and rings share one middle at
  // 1.02. A turn of 1.15 instead of 1.57 leaves the face looking a little upward. The arrows are
  // placed by hand in front of this face and do not follow if it moves.
  return put(disc, 0, 1.02, 0, [1.15, 0, 0]);
}

/** Boys learn to shoot at it from the saddle. */
const target: Upright = {
  pieces: [
    [
      together(
        put(post(1.9, 0.07, 0.12), -0.75, 0, -0.15),
        put(post(1.9, 0.07, -0.12), 0.75, 0, -0.15),
        bough(
          [
            [0, 1.5, -0.2],
            [0, 0.7, -0.75],
            [0, -0.1, -1.2],
          ],
          0.06,
          0.06,
          5,
        ),
      ),
      "pole",
    ],
    [coiled([0.8, -0.12], [0.86, 0.02], [0.8, 0.12], [0.4, 0.13], [0.01, 0.13]), "straw"],
    [
      together(
        coiled([0.62, 0.13], [0.6, 0.15], [0.48, 0.151], [0.46, 0.13]),
        coiled([0.18, 0.13], [0.17, 0.16], [0.01, 0.16]),
      ),
      "red",
    ],
    [
      together(
        ...[
          [0.12, 1.12],
          [-0.3, 0.86],
          [0.34, 0.74],
        ].map(([x, y], k) =>
          together(
            bough(
              [
                [x!, y!, 0.12],
                [x! + 0.05, y! + 0.2, 0.45],
                [x! + 0.1 - 0.06 * k, y! + 0.4, 0.78],
              ],
              0.018,
              0.018,
              3,
            ),
            put(planks([0.11, 0.02, 0.2, 0, 0, 0]), x! + 0.09 - 0.05 * k, y! + 0.37, 0.72, [-0.5, 0, 0]),
          ),
        ),
      ),
      "bone",
    ],
  ],
  reach: 0.85,
};

/** The only water for a day's ride. */
const well: Upright = {
  rare: true,
  pieces: [
    [wellWall(60, 1.02, 0.72), "granite"],
    [thatch(12, [0.74, 0.3], [0.73, 0.32], [0.01, 0.33]), "dark"],
    [
      together(
        put(post(1.9, 0.09, 0.03), -1.15, 0, 0),
        put(post(1.9, 0.09, -0.03), 1.15, 0, 0),
        bough(
          [
            [-1.4, 1.68, 0],
            [0, 1.7, 0],
            [1.45, 1.68, 0],
          ],
          0.1,
          0.1,
          7,
        ),
        put(thatch(9, [0.1, 0], [0.14, 0.2], [0.12, 0.2], [0.1, 0.12], [0.01, 0.12]), 0.1, 0.84, 0.12),
      ),
      "pole",
    ],
    [
      together(
        bough(
          [
            [0.1, 1.62, 0.08],
            [0.1, 1.4, 0.12],
            [0.1, 0.98, 0.12],
          ],
          0.02,
          0.02,
          4,
        ),
        ropeRing(0.13, 0.03).rotateZ(1.57).translate(0.02, 1.7, 0),
        ropeRing(0.13, 0.03).rotateZ(1.57).translate(0.1, 1.7, 0),
        ropeRing(0.13, 0.03).rotateZ(1.57).translate(0.18, 1.7, 0),
      ),
      "straw",
    ],
  ],
  reach: 1.3,
};

/**
 * Made once and shared: the scenes hold these same records, so another seed or size here changes
 * every scene that names them. Variety comes from the numbers beside each use.
 */
const [crag, slab, stone] = [rock(45, 1.35, 1.6), rock(39, 1.1, 0.95), rock(40, 0.5, 0.42)];
/**
 * The scenes reach these by index with an exclamation mark, so the compiler does not complain if
 * one is taken away, and the scene gets undefined. Three have to remain, in this order. The row of
 * six stones uses each of them twice, with different numbers, to hide the repetition.
 */
const menhirs = [rock(51, 0.5, 2.1), rock(52, 0.65, 1.9), rock(53, 0.42, 1.9)];

/** Where riders camp, train, drink and bury their dead, and where the wind has left something for them to look at. */
const places: readonly Scene[] = [
  // A family's camp.
  [
    [tent, -1.5, -2, 1.2],
    [tent, 3.2, -1.9, 0.95],
    [hideFrame, -5, 0, 1.2, 0.35],
    [chariot, 3.9, 1.6, 1.15, -0.3],
    [spears, 0.6, 0.9],
  ],
  // Boys learn to shoot here.
  [
    [thorns[1]!, -0.3, -2.4, 1.5],
    [target, -2.8, -1.7, 0.85, 0.25],
    [target, 2.3, -1.9, 0.8, -0.3],
    [spears, -4, 0.8, 1.05],
    [slab, 4.2, 0.2, 0.9],
  ],
  // The graves of a clan.
  [
    [menhirs[0]!, 0, -1.6, 1.4],
    [ovoo, 3.1, -0.9, 1.35],
    [menhirs[1]!, -2.7, -0.7, 0.9, 0.3],
    [skullPost, -4.2, 0.9, 1.2],
    [stone, 1.2, 1.1],
  ],
  // A well, where herds are watered.
  [
    [well, 0, -0.9, 1.2],
    [thorns[1]!, -3.2, -1.9, 1.4],
    [chariot, 3.4, -0.9, 1.2, -0.2],
    [spears, -2.6, 1.1, 1.05],
    [stone, 2, 1.3],
  ],
  // Hides dry in the wind.
  [
    [hideFrame, -2, -1.5, 1.35, 0.2],
    [hideFrame, 1.1, -1.8, 1.3, -0.05],
    [hideFrame, 4, -1.2, 1.25, -0.3],
    [chariot, -3.7, 1.4, 1.2, 0.4],
    [stone, 1.7, 1],
  ],
  // Thorns in the lee of old rocks.
  [
    [crag, 0, -1.6, 1.15],
    [slab, 2.2, -0.9],
    [thorns[2]!, -2.5, -1.3, 1.45, 2.9],
    [thorns[0]!, 4.1, -1.6, 1.2],
    [stone, -1.2, 0.7],
  ],
  // Stones in a row that nobody has counted twice alike.
  [
    [menhirs[0]!, -0.2, -1.7, 1.35],
    [menhirs[1]!, -2.3, -1.1, 1.05, 0.5],
    [menhirs[2]!, 1.9, -1.3, 1.15, 0.9],
    [menhirs[0]!, -4, 0.1, 0.85, 1.4],
    [menhirs[1]!, 3.7, -0.2, 0.9, 2],
    [menhirs[2]!, 0.4, 0.8, 0.7, 2.6],
  ],
  // A grove that leans as the wind does.
  [
    [thorns[1]!, 0, -1.8, 1.7],
    [thorns[3]!, -2.4, -0.9, 1.35],
    [thorns[4]!, 2.5, -1.2, 1.25],
    [slab, 4, 0.2, 0.8],
    [stone, -0.8, 0.6],
  ],
  // A cairn on the way to the pastures.
  [
    [ovoo, 0, -1.3, 1.6],
    [slab, -2.9, -1.1, 0.9],
    [menhirs[1]!, 2.6, -0.6, 0.95, 1],
    [thorns[3]!, 4.3, -1.8, 1.25],
    [stone, -1.7, 0.8, 0.9],
  ],
];

/** What else stands about on the steppe. */
export const steppeScenes = (): readonly Scene[] => [
  ...places,
  [
    [thorns[0]!, 0.4, -0.4, 1.45, 3],
    [slab, -1.2, 0.2],
    [stone, 0.1, 0.9],
  ],
  [
    [crag, 0, -0.5],
    [slab, 1.7, 0.2, 0.6],
    [stone, -1, 0.8],
  ],
  [
    [thorns[0]!, 0, -0.4, 1.45],
    [stone, 1.1, 0.4],
  ],
];

/** What stands about in the yards behind the city's houses. */
export const yardScenes = (): readonly Scene[] => [
  [
    [target, 0, -0.4, 0.85],
    [spears, -2, 0.7],
  ],
  [
    [tent, 0, -0.6, 0.95],
    [skullPost, 2.5, 0.5, 1.1],
  ],
  [
    [hideFrame, -0.8, -0.5, 1.15, 0.15],
    [hideFrame, 1.5, 0.5, 1.05, -0.2],
  ],
  [
    [chariot, 0, -0.2, 1.2],
    [rock(35, 0.5, 0.32), -1.9, 0.8],
  ],
];
