/** The valley's own shape: round and timbered. What farmers, shepherds and weather have left about the meadows. */
import type { BufferGeometry } from "three";
import { turned } from "../../render/geometry/round-shapes";
import { cottage } from "../regions/cottage";
import { PANE, type Upright, type UprightLook } from "../regions/near-things";
import type { Scene } from "../regions/set-pieces";
import { bough, hay, loose, type Point, planks, post, put, thatch, together } from "../regions/set-shapes";
import { rockGeometry } from "../vegetation/rocks";
import { cabbages, hayCart, hut, lanternPost, scarecrow, shrine, thrownOak, washing, well } from "./farm-things";
import { burntHouse, crossedGrave, gallows, loneCross, slabGrave } from "./grim-things";
import { grazing, hens, sheep } from "./livestock";

/**
 * A piece pairs a shape with the name of a tone, and those names are the keys here, also for the
 * animals, the farm things and the cottages. To rename a key, change each piece that names it, and
 * the default tone of rock as well. Values are not held to 1: flame goes up to 3.9. Where side and
 * top are equal, as in cut, hollow and lamp, faces get no difference from the way they point.
 */
export const VALLEY_LOOK: UprightLook = {
  name: "valley things",
  tones: {
    stone: { side: [0.62, 0.6, 0.54], top: [0.88, 0.86, 0.76] },
    mossy: { side: [0.46, 0.45, 0.4], top: [0.52, 0.58, 0.3], bend: [0.5, 0.95] },
    wood: { side: [0.74, 0.55, 0.37], top: [1.2, 0.92, 0.62] },
    bark: { side: [0.48, 0.37, 0.27], top: [0.8, 0.64, 0.46] },
    stump: { side: [0.42, 0.33, 0.25], top: [0.62, 0.44, 0.27], bend: [0.7, 0.95] },
    cut: { side: [0.95, 0.68, 0.4], top: [0.95, 0.68, 0.4] },
    straw: { side: [0.98, 0.66, 0.24], top: [1.4, 1, 0.38] },
    leaf: { side: [0.3, 0.46, 0.13], top: [0.4, 0.6, 0.17] },
    iron: { side: [0.2, 0.2, 0.22], top: [0.5, 0.5, 0.54] },
    blade: { side: [0.95, 1, 1.08], top: [1.5, 1.55, 1.62] },
    rag: { side: [0.75, 0.2, 0.13], top: [0.95, 0.3, 0.2] },
    linen: { side: [1.3, 1.16, 0.9], top: [1.5, 1.36, 1.1] },
    hollow: { side: [0.04, 0.035, 0.03], top: [0.04, 0.035, 0.03] },
    coat: { side: [0.3, 0.42, 0.5], top: [0.44, 0.6, 0.68] },
    crow: { side: [0.09, 0.09, 0.12], top: [0.2, 0.21, 0.28] },
    dove: { side: [1.5, 1.5, 1.52], top: [2.3, 2.28, 2.2] },
    plume: { side: [0.66, 0.74, 0.84], top: [1.05, 1.16, 1.3] },
    beak: { side: [1.3, 0.8, 0.22], top: [1.7, 1.1, 0.34] },
    soil: { side: [0.38, 0.27, 0.18], top: [0.5, 0.36, 0.24], drift: true },
    shroud: { side: [0.85, 0.74, 0.56], top: [1.2, 1.06, 0.82] },
    charred: { side: [0.22, 0.17, 0.135], top: [0.4, 0.33, 0.27] },
    ash: { side: [0.2, 0.17, 0.14], top: [0.25, 0.215, 0.18], drift: true },
    "sooty stone": { side: [0.62, 0.54, 0.45], top: [0.92, 0.82, 0.68] },
    "soil bank": { side: [0.36, 0.25, 0.16], top: [0.55, 0.39, 0.26] },
    cabbage: { side: [0.24, 0.4, 0.2], top: [0.38, 0.6, 0.28], drift: true },
    tile: { side: [0.62, 0.26, 0.18], top: [0.98, 0.42, 0.29] },
    gilt: { side: [1.4, 0.95, 0.35], top: [2, 1.45, 0.6] },
    flame: { side: [3.9, 2.1, 0.5], top: [3.9, 2.3, 0.6] },
    pane: PANE,
    "contact shade": { side: [0.05, 0.06, 0.03], top: [0.05, 0.06, 0.03], drift: true },
    lamp: { side: [3.3, 1.9, 0.6], top: [3.3, 1.9, 0.6] },
    limewash: { side: [1.2, 1.06, 0.82], top: [1.3, 1.16, 0.92] },
    boards: { side: [0.6, 0.45, 0.32], top: [0.8, 0.62, 0.44] },
    thatch: { side: [0.7, 0.54, 0.3], top: [1.02, 0.8, 0.46] },
    fleece: { side: [0.92, 0.84, 0.7], top: [1.5, 1.38, 1.16], bend: [0, 0.9] },
    muzzle: { side: [0.15, 0.12, 0.11], top: [0.26, 0.21, 0.19] },
    hen: { side: [0.85, 0.42, 0.2], top: [1.15, 0.6, 0.3] },
    hut: { side: [0.36, 0.52, 0.42], top: [0.5, 0.7, 0.58] },
    roof: { side: [0.6, 0.48, 0.34], top: [0.92, 0.72, 0.48] },
    boat: { side: [0.5, 0.34, 0.23], top: [0.82, 0.58, 0.4] },
    net: { side: [0.55, 0.48, 0.34], top: [0.8, 0.7, 0.5] },
    reed: { side: [0.5, 0.62, 0.22], top: [0.62, 0.76, 0.28] },
    cattail: { side: [0.42, 0.24, 0.12], top: [0.55, 0.32, 0.16] },
    "white cloth": { side: [1.65, 1.58, 1.42], top: [2, 1.92, 1.75] },
    "blue cloth": { side: [0.3, 0.46, 0.78], top: [0.42, 0.62, 1] },
  },
};

/** A boulder that has lain there since the ice; a small one is a mere stone. */
const rock = (seed: number, wide: number, high: number, tone = "mossy"): Upright =>
  high < 0.5
    ? loose(tone, seed, wide, high)
    : { pieces: [[rockGeometry(seed, 2).scale(wide, high / 0.7, 0.85 * wide), tone]], reach: 0.8 * wide };

/** One of the valley's own trees, still small. Here is only the room that it takes: nothing stands under its crown. */
export const tree: Upright = {
  pieces: [[turned(7, 1, [1.2, 0], [1.2, 1.5], [1.5, 2], [1.5, 2.6], [0.9, 3.2], [0.01, 3.4]), "leaf"]],
  reach: 0.35,
};

/** A rail from one post to the next: it lies against both, and ends a hand beyond them. */
const rail = ([x0, z0]: Spot, [x1, z1]: Spot, y: number, droop = 0): BufferGeometry => {
  // The shift goes by the sign on each axis, not along the rail, so a rail that runs nearly along
  // x is also pushed 0.08 sideways, to one side at its start and to the other at its end. From
  // [-0.35, 1.25] to [-1.25, 1.3] it starts at [-0.27, 1.17] and stops at [-1.33, 1.38]. An axis
  // on which both posts agree gets no shift, since the sign of 0 is 0.
  const [dx, dz] = [0.08 * Math.sign(x1 - x0), 0.08 * Math.sign(z1 - z0)];
  // Only the middle point is lowered by the droop. The far end lies 0.02 higher than the near one,
  // so where two rails meet at a post, the one that ends there lies a little above the one that
  // begins.
  return bough(
    [
      [x0 - dx, y, z0 - dz],
      [0.5 * (x0 + x1), y - droop, 0.5 * (z0 + z1)],
      [x1 + dx, y + 0.02, z1 + dz],
    ],
    0.055,
    0.05,
    5,
  );
};
/**
 * Both numbers lie on the ground, the second one being z and not a height; rail takes its height
 * apart from them.
 */
type Spot = readonly [x: number, z: number];

/** A fold's posts, from its gate round to its gate. */
const FOLD: readonly Spot[] = [
  [-0.35, 1.25],
  [-1.25, 1.3],
  [-2.15, 1.2],
  [-2.2, 0],
  [-2.1, -1.2],
  [-0.75, -1.25],
  [0.7, -1.2],
  [2.1, -1.25],
  [2.2, 0],
  [2.1, 1.2],
  [1, 1.25],
];
/** Where a ewe and her lamb are kept until it is strong: rails all round, a gate that stands open, a trough and hay. */
const fold: Upright = {
  built: true,
  pieces: [
    [
      together(
        ...FOLD.map(([x, z], k) => {
          // The first and the last post flank the gate, 1.35 apart. The rails below run from each
          // post to the one after it and do not close the ring, which leaves this gap open. A post
          // added at either end of FOLD therefore becomes a gatepost and moves the gate.
          const gatepost = k === 0 || k === FOLD.length - 1;
          // Height and the last value come from the index rather than from chance, so the fold
          // looks the same each time: posts 1, 2 and 3 are 1.2, 1.28 and 1.12 high, and then the
          // pattern repeats. Gateposts keep to 1.5 but still take the varying last value.
          return put(
            post(gatepost ? 1.5 : 1.12 + 0.08 * (k % 3), gatepost ? 0.1 : 0.08, 0.03 * ((k % 3) - 1)),
            x,
            0,
            z,
          );
        }),
        ...FOLD.slice(1).flatMap((to, k) => [rail(FOLD[k]!, to, 0.46, 0.02), rail(FOLD[k]!, to, 0.88, 0.03 * (k % 2))]),
        planks(
          [1.05, 0.08, 0.42, -1, 0.2, -0.6],
          [1.05, 0.26, 0.07, -1, 0.34, -0.4],
          [1.05, 0.26, 0.07, -1, 0.34, -0.8],
          [0.07, 0.26, 0.4, -0.48, 0.34, -0.6],
          [0.07, 0.26, 0.4, -1.52, 0.34, -0.6],
        ),
      ),
      "wood",
    ],
    [
      put(
        planks(
          ...([0.3, 0.6, 0.9] as const).map((y) => [1.2, 0.09, 0.05, 0.66, y, 0] as const),
          [0.08, 0.9, 0.07, 0.1, 0.6, 0.03],
          [0.08, 0.9, 0.07, 1.22, 0.6, 0.03],
        ),
        ...([-0.3, 0, 1.3] as const),
        [0, -0.75, 0],
      ),
      "cut",
    ],
    [hay(5, 60, [0.72, -0.05], [0.6, 0.22], [0.34, 0.45], [0.02, 0.56]).translate(1.1, 0, -0.4), "straw"],
    ...sheep.pieces.map(([shape, tone]) => [put(shape.clone(), -1.1, 0, 0.45, [0, 0.25, 0], 0.95), tone] as const),
    ...grazing.pieces.map(([shape, tone]) => [put(shape.clone(), 0.75, 0, 0.6, [0, 2.7, 0], 0.62), tone] as const),
  ],
  reach: 0.6,
  solid: FOLD.slice(1).flatMap(([x, z], k) => {
    // The slice drops the first post, so k here counts the post before [x, z]: for k = 0 the pair
    // is FOLD[1] and FOLD[0]. Without the slice each post would be paired with itself.
    const [u, w] = FOLD[k]!;
    // Each stretch of fence gives two entries, one on its later post and one halfway back, because
    // posts up to 1.45 apart would leave holes between them. Nothing is set between the last post
    // and the first. There the nearest entries end at x = -0.8 + 0.36 = -0.44 and x = 1 - 0.34 =
    // 0.66, so about 1.1 stays free to walk through; larger radii would narrow the gate.
    return [
      [x, z, 0.34],
      [0.5 * (x + u), 0.5 * (z + w), 0.36],
    ] as const;
  }),
};

/** Three straw hives on a bench, each under a hood of long straw. */
const HIVES = [-0.82, 0, 0.8] as const;
/**
 * Bodies, hoods and entrances are separate pieces because their tones differ, and all three read
 * HIVES, so a hive moved there moves whole. A hood begins 0.34 above the foot of its hive and is
 * wider than it, while the entrance sits only 0.06 above the foot and stays uncovered. The outer
 * hoods lean 0.08 to opposite sides and the middle one stands straight. The rare copy in
 * valleyScenes shares these shapes with the orchard's hives, so changing a shape in place would
 * change both.
 */
const beehives = {
  pieces: [
    [
      together(
        planks([2.6, 0.09, 0.72, 0, 0.4, 0]),
        ...[-1.1, 1.1].flatMap((x) => [-0.22, 0.22].map((z) => put(post(0.38, 0.07), x, 0, z))),
      ),
      "wood",
    ],
    [
      together(
        ...HIVES.map((x) =>
          put(thatch(10, [0.33, 0], [0.37, 0.14], [0.37, 0.28], [0.34, 0.42], [0.2, 0.6]), x, 0.44, 0),
        ),
      ),
      "thatch",
    ],
    [
      together(
        ...HIVES.map((x, k) =>
          put(
            hay(21 + k, 46, [0.45, 0.34], [0.33, 0.6], [0.15, 0.88], [0.06, 1], [0.1, 1.12], [0.01, 1.14]),
            x,
            0.44,
            0,
            [0, 0, 0.08 * (k - 1)],
          ),
        ),
      ),
      "straw",
    ],
    [planks(...HIVES.map((x) => [0.14, 0.09, 0.05, x, 0.5, 0.34] as const)), "hollow"],
  ] as const,
  reach: 1.05,
};
/**
 * One outline for both forms of the rick, given as pairs of radius and height, so that only the
 * number of stalks differs between them. It starts at -0.05 to sink the foot into the ground.
 */
const rick = (stalks: number) =>
  hay(3, stalks, [1.34, -0.05], [1.26, 0.4], [1.1, 0.95], [0.8, 1.5], [0.4, 2.05], [0.04, 2.4]);
/**
 * The far form has 70 stalks in place of 240 and leaves out the wooden parts. Of the pole, 2.75
 * high, 0.35 shows above the hay. The three boughs make a fork that leans on the rick: both prongs
 * start at [0.85, 1.8, 0.25], exactly where the handle ends, so move all three points together.
 * With no Upright type on the constant, "as const" is what keeps each shape and its tone a pair.
 */
const hayRick = {
  far: [[rick(70), "straw"]] as const,
  pieces: [
    [rick(240), "straw"],
    [
      together(
        put(post(2.75, 0.055, 0.01), 0, 0, 0),
        bough(
          [
            [1.5, -0.05, 0.5],
            [1.12, 1.0, 0.35],
            [0.85, 1.8, 0.25],
          ],
          0.035,
          0.03,
          5,
        ),
        bough(
          [
            [0.85, 1.8, 0.25],
            [0.86, 1.98, 0.33],
            [0.76, 2.2, 0.26],
          ],
          0.025,
          0.012,
          4,
        ),
        bough(
          [
            [0.85, 1.8, 0.25],
            [0.74, 1.95, 0.16],
            [0.68, 2.16, 0.12],
          ],
          0.025,
          0.012,
          4,
        ),
      ),
      "wood",
    ],
  ] as const,
  reach: 1.05,
};
/**
 * The cut face has a radius of 0.4 inside bark that narrows to 0.43, which leaves a thin rim, and
 * it rises from 0.68 to 0.71, just over the end of the trunk at 0.69, so that the bark does not
 * hide it. The axe head is centred at 0.86, where its handle begins. Tilted by 0.75, its lowest
 * corner comes down to about 0.65, below the cut, so the axe sticks in the wood.
 */
const stumpWithAxe = {
  pieces: [
    [
      together(
        bough(
          [
            [0, -0.2, 0],
            [0, 0.2, 0],
            [0, 0.68, 0],
            [0, 0.69, 0],
          ],
          0.55,
          0.43,
          9,
        ),
        ...[0.4, 1.3, 2.5, 3.4, 4.5, 5.5].map((a, k) => {
          // Reaches of 0.8, 0.96 and 1.12 in turn, two roots of each, so that neighbours differ in
          // length.
          const far = 0.8 + 0.16 * (k % 3);
          // Turns a distance from the trunk's middle and a height into a point in this root's
          // direction.
          const spot = (out: number, y: number): Point => [out * Math.cos(a), y, out * Math.sin(a)];
          // The root starts at 0.36, inside the trunk, which hides the joint, and ends at -0.3,
          // underground, which hides its tip. The third point scales with the reach and is at
          // least 0.75 * 0.8 = 0.6 out, so it stays beyond the fixed one at 0.5 and the root never
          // doubles back.
          return bough([spot(0.36, 0.42), spot(0.5, 0.1), spot(0.75 * far, -0.04), spot(far, -0.3)], 0.2, 0.1, 6);
        }),
      ),
      "bark",
    ],
    [put(thatch(9, [0.4, 0], [0.02, 0.03]), 0, 0.68, 0), "cut"],
    [
      bough(
        [
          [0.02, 0.86, 0.05],
          [0.42, 1.3, 0.05],
          [0.72, 1.52, 0.05],
        ],
        0.035,
        0.045,
        5,
      ),
      "wood",
    ],
    [put(planks([0.36, 0.24, 0.08, 0, 0, 0]), 0, 0.86, 0.05, [0, 0, 0.75]), "blade"],
  ] as const,
  reach: 0.5,
};
/**
 * Bark and cut faces are built in two passes over the same rows of 4, 3 and 2, since each tone
 * needs its own piece. Both work out the place of a log by the same sums, so a change to the
 * spacing or the rows must be made in both, or the faces slip off their logs.
 */
const splitLogs = {
  pieces: [
    [
      together(
        ...[4, 3, 2].flatMap((count, row) =>
          Array.from({ length: count }, (_, i) => {
            // Centres each row: four logs lie at -0.54, -0.18, 0.18 and 0.54, three at -0.36, 0
            // and 0.36, so that every log above the lowest row rests over a gap.
            const x = 0.36 * (i - (count - 1) / 2);
            // The lowest row is raised by a log's radius and so just touches the ground. With 0.3
            // up and 0.18 across, logs of neighbouring rows are about 0.35 apart, a little more
            // than two radii, and do not cut into each other.
            const y = 0.17 + 0.3 * row;
            // The log lies along z. Its cut face is set at z = 0.5 and turned by 1.57 to look
            // toward +z; the end at -0.5 gets none, so the pile should show its +z side.
            return bough(
              [
                [x, y, -0.5],
                [x, y, 0.49],
                [x, y, 0.5],
              ],
              0.17,
              0.16,
              7,
            );
          }),
        ),
        put(post(1.15, 0.06, 0.1), -0.8, 0, 0),
        put(post(1.1, 0.06, -0.1), 0.8, 0, 0),
      ),
      "bark",
    ],
    [
      together(
        ...[4, 3, 2].flatMap((count, row) =>
          Array.from({ length: count }, (_, i) =>
            put(
              thatch(7, [0.145, 0], [0.005, 0.01]),
              0.36 * (i - (count - 1) / 2),
              0.17 + 0.3 * row,
              0.5,
              [1.57, 0, 0],
            ),
          ),
        ),
      ),
      "cut",
    ],
  ] as const,
  reach: 0.8,
};

/**
 * Names for each part of a cottage a tone from VALLEY_LOOK. Farmhouse and barn share it, so a new
 * roof tone here changes both.
 */
const TIMBERED = { wall: "limewash", frame: "bark", roof: "thatch", ridge: "straw", door: "hut" };
/**
 * Built once, when the module loads, as are the other shapes held in constants here; the scenes
 * refer to it and do not build it again.
 */
const farmhouse = cottage({ wide: 4.6, deep: 3.2, wall: 1.9, tones: TIMBERED, plastered: true });
/**
 * The barn's own wall and door must come after the spread, or the shared ones would win. Frame,
 * roof and ridge stay as on the farmhouse.
 */
const barn = cottage({ wide: 5, deep: 3.4, wall: 2, tones: { ...TIMBERED, wall: "boards", door: "wood" }, barn: true });

/** Where people live and work: what belongs together stands together, with a yard between. */
const places: readonly Scene[] = [
  // A farmhouse with its garden, its well and its washing.
  [
    [farmhouse, 0, -2.4],
    [cabbages, -3.6, 2.3],
    [well, 3.1, 1.4],
    [washing, 4.9, -2.2, 0.9, 0.3],
    [hens, 0.5, 1.3],
    [tree, -4.6, -1.6, 1.25],
  ],
  // A barn, and sheep on the grass before it.
  [
    [barn, -0.6, -2.6],
    [hayRick, 4.1, -2.4],
    [hayCart, 3.6, 1.2, 0.95, 0.3],
    [sheep, -1.7, 1.6],
    [grazing, 0.3, 2.6, 0.9, 2.4],
    [tree, -5, -0.4, 1.2],
  ],
  // An orchard with its hives.
  [
    [tree, 0.2, -1.6, 1.25],
    [tree, -3.9, -0.6, 1.1, 0.9],
    [tree, 3.9, -0.9, 1.15, -0.6],
    [beehives, -0.9, 1.9, 0.95],
    [grazing, 2.4, 1.9, 0.9, 2.6],
  ],
  // A field, and who watches it.
  [
    [scarecrow, 0.3, -0.4, 1.15],
    [cabbages, -2.2, -2],
    [cabbages, 2.3, -2],
    [cabbages, -2.2, 1.1],
    [cabbages, 2.3, 1.1],
    [tree, 5.6, -2.6, 1.1],
  ],
  // A shepherd beside his flock.
  [
    [hut, -0.6, -1.6, 1.1],
    [tree, 3.2, -2, 1.25],
    [sheep, 2.2, 0.9],
    [grazing, 0.4, 2.2, 0.95, 2.7],
    [sheep, 3.9, 2, 0.85, 1],
    [stumpWithAxe, -3.4, 0.6],
  ],
  // Where wood is cut for the winter.
  [
    [thrownOak, -0.6, -1.4, 1.15],
    [splitLogs, 3.7, -1, 1.1, -0.15],
    [splitLogs, 3.5, 1.1, 0.95, 0.1],
    [stumpWithAxe, 1.2, 1.5],
    [tree, -4.1, -2.2, 1.1],
  ],
  // A shrine between old trees, where the lane widens.
  [
    [tree, -2.3, -1.7, 1.35],
    [{ ...shrine, rare: true }, 0.2, -0.9, 1.2],
    [tree, 2.9, -1.9, 1.3],
    [lanternPost, 2.2, 1.3],
    [rock(25, 0.6, 0.46, "stone"), -1.9, 0.9],
  ],
  // Where a village buried its dead in the year of the plague.
  [
    [tree, -1.4, -2.3, 1.35],
    [tree, 3.4, -1.9, 1.15],
    [crossedGrave, 0.9, 0.1, 1.1, 0.1],
    [slabGrave, -1, 0.5, 1.05, -0.12],
    [crossedGrave, 2.9, 0.9, 0.95, 0.25],
    [slabGrave, -2.9, 1.1, 0.9, 0.2],
  ],
  // A farm that did not pay.
  [
    [burntHouse, -0.3, -1.4, 1.15],
    [crossedGrave, 3.9, 0.3, 1, 0.2],
    [tree, -4.7, -1.9, 1.2],
    [rock(25, 0.6, 0.46, "stone"), 2.1, 1.9],
    [tree, 5.4, -2.2, 1.1],
  ],
  // The lord's justice.
  [
    [gallows, 0, -1.3, 1.1],
    [slabGrave, -2.6, 0.9, 1, 0.2],
    [stumpWithAxe, 2.7, 1.1],
    [tree, -4.6, -1.9, 1.15],
    [rock(9, 0.44, 0.42, "stone"), 0.6, 1.9],
  ],
];

/** What grows or lies between them. Only trees come again and again, none as large as the next. */
export const valleyScenes = (): readonly Scene[] => [
  ...places,
  [
    [tree, 0.5, -0.9, 1.2],
    [rock(7, 0.95, 0.8), -1.2, 0.1],
    [rock(9, 0.44, 0.42, "stone"), 0.3, 1.1],
  ],
  [[tree, 0, -0.4, 1.15]],
  [
    [tree, -1.5, -0.6, 1.2],
    [tree, 1.6, -0.2, 1.05],
  ],
  [
    [{ ...rock(13, 1.3, 1.6), rare: true }, 0, -0.3],
    [rock(17, 0.5, 0.45, "stone"), 1.35, 0.6],
  ],
  [[tree, 0, 0, 0.72]],
  [[{ ...loneCross, rare: true }, 0, 0]],
  [
    [tree, -0.9, -0.3, 0.85],
    [tree, 0.9, 0.3, 0.68],
  ],
  [[{ ...thrownOak, rare: true }, 0, 0]],
  [[{ ...lanternPost, rare: true }, 0, 0]],
  [
    [{ ...shrine, rare: true }, 0, -0.3, 1.1],
    [slabGrave, -1.9, 0.6, 0.95, 0.2],
  ],
  [
    [{ ...crossedGrave, rare: true }, -0.8, 0, 1.1],
    [crossedGrave, 0.9, 0.2, 0.95, -0.2],
  ],
  [[{ ...hayCart, rare: true }, 0, 0]],
  [
    [{ ...well, rare: true }, 0.9, 0.3, 1.1],
    [tree, -1.9, -1.3, 1.2],
  ],
  [[{ ...beehives, rare: true }, 0, 0]],
  [
    [{ ...scarecrow, rare: true }, 0.2, -1.4, 1.1],
    [cabbages, 0, 0.5],
  ],
  [
    [{ ...splitLogs, rare: true }, 0.9, -0.5, 1.15, -0.12],
    [stumpWithAxe, -1, 0.5],
  ],
  [[{ ...fold, rare: true }, 0, -0.1, 1, 0.06]],
];
