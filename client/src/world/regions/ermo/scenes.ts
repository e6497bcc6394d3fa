/** An army came into the waste once. What stands of it is broken. */
import type { BufferGeometry } from "three";
import { blanket } from "../../../render/geometry/blanket";
import { type Cut, hewn, skirt } from "../../../render/geometry/hewn";
import { turned } from "../../../render/geometry/round-shapes";
import { carved } from "../carved";
import { crag, topOfCuts } from "../crag";
import { camp, crystals, WARM_TONES, wayLantern } from "../frozen-things";
import type { Pieces, Tone, Upright } from "../near-things";
import type { Scene } from "../set-pieces";
import { beastSkull, blocks, bough, cloth, planks, post, put, ropeRing, together, wheel } from "../set-shapes";
import { beastBones } from "../skeleton";
import { landmark, type UprightKind } from "../threes";

/**
 * Builds the standing things of the waste and arranges them into small scenes. A thing is an
 * Upright: shapes paired with tone names that WASTE_TONES colours, plus values such as `reach`.
 * Snow is added as separate pieces, either a cap whose height function follows the stone beneath
 * or a bank heaped about the foot, so a changed stone needs its snow changed too. Most things are
 * built once when the module loads and shared between scenes; wasteScenes adds the trunks and
 * slates that its caller supplies.
 */
const RIME = [1.6, 1.9, 2.5] as const;

/**
 * The spread comes first so that the entries below win over warm tones of the same name; moved to
 * the end, it would undo them. "stone", which `drifted` asks for, has no entry here and has to
 * come from the spread. The tones marked `drift` have equal side and top colours, and each `bend`
 * is a rising pair between 0 and 1. Colours may exceed 1, as in the glow and the snow.
 */
export const WASTE_TONES: { readonly [name: string]: Tone } = {
  ...WARM_TONES,
  glow: { side: [2.3, 1.15, 0.5], top: [2.3, 1.15, 0.5], drift: true },
  white: { side: [0.7, 0.98, 1.55], top: [1.6, 1.9, 2.45], bend: [0.1, 0.85] },
  timber: { side: [0.2, 0.17, 0.16], top: [1.1, 1.3, 1.75], bend: [0.6, 0.95] },
  ice: { side: [0.6, 1.25, 1.75], top: [1.3, 1.95, 2.5] },
  rock: { side: [0.3, 0.34, 0.43], top: [1.1, 1.35, 1.8], bend: [0.45, 1] },
  bone: { side: [0.85, 0.86, 0.86], top: [1.5, 1.62, 1.9] },
  print: { side: [0.5, 0.46, 0.48], top: [0.5, 0.46, 0.48], drift: true },
  ruin: { side: [0.42, 0.46, 0.57], top: [0.95, 1.1, 1.4], bend: [0.4, 0.95] },
  black: { side: [0.16, 0.155, 0.17], top: [0.62, 0.7, 0.92], bend: [0.5, 0.9] },
  torn: { side: [0.36, 0.06, 0.07], top: [0.5, 0.1, 0.1] },
  steel: { side: [0.36, 0.44, 0.6], top: [1.1, 1.3, 1.75], bend: [0.4, 0.95] },
  skull: { side: [1, 1.02, 1.05], top: [1.6, 1.75, 2.1] },
  rune: { side: [1.7, 1.35, 3.4], top: [1.9, 1.5, 3.6] },
  rime: { side: [1.1, 1.32, 1.8], top: RIME },
  "snow cap": { side: [0.95, 1.4, 2.3], top: [2.2, 2.6, 3.2], bend: [0.2, 0.85], snowed: true },
  bank: { side: [1.14, 1.54, 2.27], top: [1.14, 1.54, 2.27], drift: true, snowed: true },
};

/** A low rock that the snow has nearly covered. One steps over what is lower than a knee. */
export const drifted = (seed: number, r: number, high: number): Upright =>
  crag({
    seed,
    ledges: [[0, 0, r, 1.35 * high]],
    snow: 0.14,
    stone: "stone",
    cap: "snow cap",
    reach: high > 0.36 ? 0.8 * r : 0,
  });

/** Snow that the wind has heaped against a foot of that half-width. */
const heaped = (r: number, seed: number): Pieces[number] => [
  skirt({ x: r, z: 0.7 * r, wide: 0.8, high: 0.22, seed, shade: 0.8, snow: true }),
  "bank",
];

/**
 * The cloth's upper row follows the crossbar, rising from 2.2 to 2.28, and sits about 0.1 in front
 * of it so that the two do not cut into each other. Its lower row jumps between 0.95 and 1.5,
 * which makes the ragged hem. Raise the bar and the upper row must rise with it.
 */
const blackPost: Upright = {
  pieces: [
    [
      together(
        put(post(2.5, 0.09, 0.05), 0, 0, 0),
        bough(
          [
            [-0.35, 2.2, 0],
            [0.75, 2.3, 0.03],
          ],
          0.04,
          0.03,
          4,
        ),
      ),
      "black",
    ],
    [
      cloth(
        [
          [-0.22, 2.2, 0.08],
          [0.1, 2.22, 0.1],
          [0.4, 2.26, 0.1],
          [0.7, 2.28, 0.08],
        ],
        [
          [-0.3, 1.5, 0.12],
          [0.02, 1.05, 0.18],
          [0.34, 1.42, 0.16],
          [0.74, 0.95, 0.14],
        ],
      ),
      "torn",
    ],
    heaped(0.1, 63),
  ],
  built: true,
  // A banner hides nobody: cut off, it would leave a stump and rags in the air.
  bulk: { wide: 0, high: 2.5, middle: 1.2, rest: 1 },
  reach: 0.25,
};

/**
 * The blade starts 0.2 below the ground whatever its length, so a leaning sword still has its
 * point buried. With `high` at 1.55 it runs from -0.2 to 1.35, where the guard sits, and the grip
 * reaches 1.65. A fifth of `lean` also twists the sword, so that a row of them does not look
 * stamped.
 */
const sword = (x: number, z: number, lean: number, high: number) =>
  put(
    together(
      planks(
        [0.09, high, 0.035, 0, 0.5 * high - 0.2, 0],
        [0.42, 0.06, 0.07, 0, high - 0.2, 0],
        [0.05, 0.28, 0.05, 0, high - 0.04, 0],
      ),
    ),
    ...([x, 0, z] as const),
    [-0.08, 0.2 * lean, lean],
  );
/** They planted their blades when they knew that nobody would come. */
const swords: Upright = {
  pieces: [[together(sword(0, -0.1, 0.08, 1.55), sword(-0.7, 0.3, -0.22, 1.3), sword(0.65, 0.35, 0.3, 1.25)), "steel"]],
  built: true,
  reach: 0.75,
};

/** A fluted shaft that broke off in one piece, as steeply as `slant`. */
function shaft(from: number, to: number, slant: number) {
  // The profile closes at both ends near the axis and has a second rim 0.005 above `to`. That
  // gives the break vertices of its own, so its texture can differ from the side's. The 28 is
  // twice the 14 flutes cut below; keep that ratio if the number of flutes changes.
  const shape = turned(28, 2, [0.001, from], [0.46, from], [0.44, to], [0.435, to + 0.005], [0.001, to + 0.005]);
  const { position, uv } = shape.attributes;
  for (let i = 0; i < position!.count; i++) {
    const [x, y, z] = [position!.getX(i), position!.getY(i), position!.getZ(i)];
    // Runs from 0.87 in a groove to 1 on a ridge, so a radius of 0.46 shrinks to about 0.40 at the
    // deepest.
    const flute = 1 - 0.13 * (0.5 + 0.5 * Math.cos(14 * Math.atan2(z, x)));
    // Tilts the rim and the break by the already fluted x, so they stay in one plane: with `to`
    // 2.5 and slant 0.75, x 0.44 rises to 2.83 and x -0.44 sinks to 2.17. Positions are kept as
    // 32-bit floats, so `to` should be a number they hold exactly, like 2.5 or 0.5; 2.6 would be
    // stored slightly lower and its rim would miss the test.
    position!.setXYZ(i, x * flute, y >= to ? y + slant * x * flute : y, z * flute);
    // The stone's grain runs straight across the break.
    if (y > to) uv!.setXY(i, x / 2, z / 2);
  }
  // The vertices have moved since the round shape was made, so its old normals would light the
  // flutes and the slanted break as a smooth upright cylinder.
  shape.computeVertexNormals();
  return shape;
}

/** Snow on something built. */
const capOn = (high: (x: number, z: number) => number, half: number, seed: number, cell = 0.17) =>
  blanket({ high, half, cell, thick: 0.55 * cell, seed });

/** Two steps and a ring. */
const plinth = () =>
  together(
    blocks([1.5, 0.5, 1.5, 0, 0.02, 0], [1.2, 0.2, 1.2, 0, 0.36, 0]),
    turned(14, 2, [0.5, 0.44], [0.61, 0.52], [0.61, 0.6], [0.5, 0.68], [0.42, 0.7]),
  );

/**
 * The shaft starts at 0.6, inside the plinth that ends at 0.7, so no gap shows between them. The
 * cap on the break repeats its slope as 2.5 + 0.72x, close to the shaft's 0.75; change the height
 * or slant of one and the other must follow. The tied band has a radius of 0.47 to 0.5, just
 * outside the stone.
 */
const column: Upright = {
  pieces: [
    [together(plinth(), shaft(0.6, 2.5, 0.75)), "ruin"],
    [
      capOn(
        (x, z) => {
          // The larger of the two distances fits the square steps, with half-widths of 0.6 and
          // 0.75. At (0.7, 0) the snow stands at 0.46 - 0.06 = 0.40; the -1 leaves the round base
          // and the ground outside the steps bare.
          const square = Math.max(Math.abs(x), Math.abs(z));
          // It lies on both steps as one slope.
          return Math.hypot(x, z) < 0.6 || square > 0.75 ? -1 : 0.46 - 0.6 * Math.max(0, square - 0.6);
        },
        0.8,
        3,
        0.1,
      ),
      "snow cap",
    ],
    [capOn((x, z) => (Math.hypot(x, z) < 0.41 ? 2.5 + 0.72 * x : -1), 0.5, 5), "snow cap"],
    heaped(0.75, 65),
    [
      // Whoever came last tied a cloth to it.
      together(
        turned(14, 2, [0.47, 1.62], [0.5, 1.66], [0.5, 1.84], [0.47, 1.88]),
        cloth(
          [
            [0.1, 1.84, 0.5],
            [0.36, 1.84, 0.42],
          ],
          [
            [0.16, 0.92, 0.68],
            [0.5, 1.1, 0.56],
          ],
        ),
      ),
      "torn",
    ],
  ],
  built: true,
  reach: 0.75,
};
/** Its upper end lies beside it, with the head that once bore a roof. */
const drum: Upright = {
  pieces: [
    [
      put(
        together(
          shaft(-0.75, 0.5, 0.35).rotateZ(Math.PI),
          turned(14, 2, [0.44, 0.7], [0.52, 0.78], [0.72, 0.98]),
          blocks([1.25, 0.24, 1.25, 0, 1.08, 0]),
        ),
        ...([0, 0.4, 0] as const),
        [0, 0.3, 1.45],
      ),
      "ruin",
    ],
    [
      capOn(
        (x, z) => (x < 0.42 && x > -0.62 && Math.abs(z) < 0.36 ? 0.39 - 0.12 * x + Math.sqrt(0.19 - z * z) : -1),
        0.75,
        7,
      ).rotateY(0.3),
      "snow cap",
    ],
    [capOn((x, z) => (x < -0.99 && x > -1.24 && Math.abs(z) < 0.62 ? 1.15 : -1), 1.3, 9).rotateY(0.3), "snow cap"],
    heaped(0.6, 67),
  ],
  reach: 0.6,
};

/**
 * The hanging rod, rings and bars share one axis at x 0.42, z 0.05, with the skull close to it, so
 * they have to be moved together. The rod comes down from the crossbar at 2.4 to 1.95, just above
 * the smallest ring.
 */
const cage: Upright = {
  rare: true,
  pieces: [
    [
      together(
        put(post(2.55, 0.1, -0.04), -0.55, 0, -0.1),
        bough(
          [
            [-0.68, 2.35, -0.1],
            [0, 2.45, 0],
            [0.55, 2.4, 0.05],
          ],
          0.06,
          0.045,
          5,
        ),
        bough(
          [
            [0.42, 2.4, 0.05],
            [0.42, 1.95, 0.05],
          ],
          0.014,
          0.014,
          3,
        ),
        ...[0.7, 1.2, 1.85].map((y) => put(ropeRing(y > 1.8 ? 0.12 : 0.3, 0.022), 0.42, y, 0.05)),
        ...Array.from({ length: 7 }, (_, k) => {
          // Seven steps of 0.9 make 6.3, nearly a full turn of 6.28, so the gap between the last
          // bar and the first looks like the others. Another number of bars needs another step.
          const [c, s] = [Math.cos(0.9 * k), Math.sin(0.9 * k)];
          // Bulges slightly at 1.3, then draws in to 0.1 at 1.86, within the top ring of 0.12.
          return bough(
            [
              [0.42 + 0.3 * c, 0.7, 0.05 + 0.3 * s],
              [0.42 + 0.31 * c, 1.3, 0.05 + 0.31 * s],
              [0.42 + 0.1 * c, 1.86, 0.05 + 0.1 * s],
            ],
            0.016,
            0.016,
            3,
          );
        }),
      ),
      "black",
    ],
    [put(beastSkull(), 0.42, 0.9, 0.08, [-0.3, 0.2, 0], 0.5), "skull"],
  ],
  reach: 0.4,
};

/**
 * The beam climbs from 0.75 at the back to 1.3 at the front, and the skull sits over that front
 * end at x 1.8. It takes the "steel" tone, unlike the caged one, so it reads as a metal head. Both
 * wheels stand on the same side of the beam.
 */
const ram: Upright = {
  rare: true,
  pieces: [
    [
      together(
        put(wheel(0.68, 8, 3), -0.55, 0, 0.55, [-0.12, 0.1, 0]),
        put(wheel(0.68), 0.95, 0, 0.5, [-0.14, -0.1, 0]),
        bough(
          [
            [-1.7, 0.75, 0],
            [0, 0.95, 0],
            [1.75, 1.3, 0],
            [1.76, 1.3, 0],
          ],
          0.2,
          0.22,
          7,
        ),
        bough(
          [
            [-0.5, 0.6, 0.4],
            [-0.3, 1.5, 0.1],
            [-0.2, 2, -0.1],
          ],
          0.06,
          0.04,
          4,
        ),
      ),
      "black",
    ],
    [put(beastSkull(), 1.8, 1.25, 0.1, [-0.2, 0.9, 0], 1.1), "steel"],
  ],
  reach: 1,
};

/**
 * The three short strokes begin on or beside the long upright one, so they join it as branches.
 * `edge` and `fill` come from the same strokes and are coloured separately.
 */
const sign = carved([
  [0.02, 0.56, -0.01, 1.86, 0.05],
  [0, 1.36, -0.36, 1.72, 0.042],
  [0, 1.36, 0.34, 1.76, 0.045],
  [0.01, 0.74, 0.32, 1.02, 0.038],
]);
/**
 * Lays a carving on the stone's front, which is the first cut of RUNE_STONE: 0.26 out, with a
 * slope of 0.02. At height 1.36 both the tilt and the cut give a depth of about 0.233. Alter that
 * cut and these two numbers must follow, or the rune sinks into the stone or floats before it.
 */
const onFace = (shape: BufferGeometry): BufferGeometry => put(shape, 0, 0, 0.26, [-0.02, 0, 0]);

/**
 * Each row is a direction and how far out the stone is cut along it. hewn shapes the stone from
 * these rows and topOfCuts finds the height of its snow, so one list keeps both in step. The two
 * rows that end in 2.5 and 2.6 slope opposite ways and form the ridge.
 */
const RUNE_STONE: readonly Cut[] = [
  [0, 0.02, 1, 0.26],
  [0.1, 0.05, -1, 0.28],
  [1, 0.1, 0.1, 0.62],
  [-1, 0.06, 0.1, 0.6],
  [0, -1, 0, 0.4],
  [0.5, 1, 0.1, 2.5],
  [-0.8, 1, -0.1, 2.6],
  [1, 0.6, 0.3, 1.75],
];

/** Its face is flat, so that whoever cut the rune could be read. */
const runeStone: Upright = {
  pieces: [
    [hewn(RUNE_STONE, { seed: 61, worn: 0.8, edge: 0.06, buried: -0.3 }), "ruin"],
    [onFace(sign.edge), "black"],
    [onFace(sign.fill), "rune"],
    [capOn((x, z) => topOfCuts(RUNE_STONE, x, z, -1), 0.7, 11), "snow cap"],
    heaped(0.6, 61),
  ],
  built: true,
  reach: 0.6,
  lean: 0.08,
};

/**
 * This `camp` is the function that builds a camp's things, not the place of that name in
 * ERMO_PLACES.
 */
const [tent, hearth, seat] = camp();
const [needles, splinters] = crystals();

/**
 * Expects the trunks first and the slates second, each with at least two tall and two leaning
 * shapes; the `!` marks silence the compiler but check nothing. A row holds the thing, its x and
 * z, then an optional scale and turn. In the ring, the stones at x -2.3 and 2.3 turn by 0.5 and
 * -0.5 to face inwards. The height given to `drifted` decides whether a rock has any reach: 0.4
 * with radius 0.6 gives 0.48, while 0.35 gives 0.
 */
export const wasteScenes = ([trunks, slates]: readonly UprightKind[]): readonly Scene[] => [
  // A wood that the storm snapped, a ring of stones about a rune, and crystals.
  [
    [landmark(trunks!.tall[0]!), 0.3, -2, 1.25],
    [trunks!.tall[1]!, -1.9, -1.2, 1.2],
    [trunks!.leaning[0]!, 2.3, -0.9, 1.2],
    [trunks!.leaning[1]!, 3.8, 0.8, 1.1],
    [drifted(31, 0.8, 0.5), 0.4, 1],
  ],
  [
    [landmark(runeStone), 0, -1.9, 1.45],
    [runeStone, -2.3, -1.1, 1.1, 0.5],
    [runeStone, 2.3, -1.1, 1.15, -0.5],
    [slates!.leaning[1]!, -3.7, 0.7, 0.9],
    [drifted(33, 0.7, 0.35), 3.4, 0.9],
  ],
  [
    [landmark(needles), 0.6, -1.7, 1.45],
    [splinters, -1.4, -1.1, 1.4],
    [drifted(39, 0.8, 0.45), -0.6, 1],
    [slates!.leaning[1]!, -3.5, -1.3, 1.2],
    [splinters, 3, -0.5],
  ],
  // A hall of which two columns stand, the hunters' fire, and where the army broke.
  [
    [landmark(column), -1.7, -1.9, 1.25],
    [column, 1.7, -1.9, 1],
    [drum, 0.3, 0.7, 1.15, 0.4],
    [slates!.leaning[0]!, 4.1, -1, 1.1],
    [drifted(49, 0.5, 0.3), -2.3, 0.7],
  ],
  [
    [landmark(tent![0]), -1.2, -1.6, 1.05, 0.6],
    [hearth![0], 1, 0.2],
    [seat![0], 2.4, -0.5],
    [trunks!.tall[0]!, 2.2, -2.6, 1.1],
    [slates!.leaning[0]!, -3.9, -1.1, 1.2],
  ],
  [
    [ram, 0, -1.4, 1.2],
    [blackPost, -3.1, -1.7, 1.2],
    [swords, 2.9, -0.2, 1.3],
    [drifted(35, 0.7, 0.45), -2.6, 0.9],
    [cage, 4.5, -1.9, 1.1],
  ],
  [
    [blackPost, 0.5, -0.8, 1.15],
    [swords, -0.9, 0.1, 1.25],
    [drifted(41, 0.55, 0.35), 1.3, 0.8],
  ],
  [
    [runeStone, 0.3, -0.6, 1.15],
    [drifted(37, 0.6, 0.35), -1.1, 0.4],
  ],
  [[beastBones(), 0, -0.2]],
  [
    [landmark(wayLantern()), 0.8, -0.3],
    [slates!.leaning[1]!, -1.1, -0.6, 1.1],
  ],
  [
    [needles, 0.5, -0.6, 1.2],
    [splinters, -0.9, 0.2, 1.2],
    [drifted(45, 0.6, 0.35), 1.6, 0.7],
  ],
  [
    [slates!.tall[1]!, 0.5, -0.5, 1.2],
    [trunks!.leaning[1]!, -1.4, -0.2],
    [drifted(43, 0.6, 0.4), -0.3, 0.9],
  ],
];
