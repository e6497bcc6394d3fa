/** What farmers, shepherds and fishermen have set up about the valley. Each can be told from above at once. */
import { BufferGeometry, Float32BufferAttribute } from "three";
import { makeRng } from "../../base/random";
import { rowingHull } from "../regions/coast/hulls";
import { wellWall } from "../regions/masonry";
import type { Upright } from "../regions/near-things";
import {
  blocks,
  bough,
  boulder,
  cloth,
  hay,
  leafage,
  planks,
  post,
  put,
  ropeRing,
  smooth,
  thatch,
  together,
  wheel,
} from "../regions/set-shapes";
import { brokenEnd, shelves, limb as stem } from "../regions/wood-shapes";

/**
 * Builds the geometry of the valley's farm, yard and waterside things once, while the module
 * loads. Coordinates go from flat number lists through `limb` and `sheet`, or from the shared
 * shape makers, into merged geometries; each is paired with a tone name in an `Upright`. Some
 * forms also carry a `far` list, either filtered from the near pieces or put together by hand, and
 * it reuses the same geometry objects where it can. Since the constants run from top to bottom, a
 * helper or shared shape must stand above its first user. `limb` and `bird` also serve other
 * modules.
 */
type Point = readonly [x: number, y: number, z: number];

/** Points from a plain list of numbers, three for each. */
const points = (flat: readonly number[]): Point[] =>
  Array.from({ length: flat.length / 3 }, (_, i) => [flat[3 * i]!, flat[3 * i + 1]!, flat[3 * i + 2]!]);

/**
 * Three numbers make one point, so 12 numbers give a limb of four points. Numbers left over at the
 * end are dropped without an error, because the fraction in the array's length is cut off. Without
 * `thin` the limb gets the same measure for both ends.
 */
export const limb = (flat: readonly number[], thick: number, thin = thick, sides = 5): BufferGeometry =>
  bough(points(flat), thick, thin, sides);
/**
 * Takes the upper edge and the lower edge as two flat lists. Each call in this module gives both
 * edges the same number of points, so that every upper point has its partner below.
 */
const sheet = (above: readonly number[], below: readonly number[]): BufferGeometry =>
  cloth(points(above), points(below));

/** From afar it goes without its small parts. */
const withoutFar = (form: Upright, ...tones: readonly string[]): Upright => ({
  ...form,
  far: form.pieces.filter(([, tone]) => !tones.includes(tone)),
});

/** A bird at rest, a quarter of a metre long, looking to its own +x. */
export const bird = (x: number, y: number, z: number, turn: number, size = 1): BufferGeometry =>
  put(
    together(
      limb([-0.2, 0.08, 0, -0.1, 0.09, 0, 0.07, 0.13, 0, 0.14, 0.14, 0], 0.03, 0.085, 6),
      limb([0.1, 0.14, 0, 0.15, 0.24, 0, 0.2, 0.25, 0], 0.06, 0.045),
      limb([0.2, 0.25, 0, 0.29, 0.23, 0], 0.02, 0.004, 4),
    ),
    ...([x, y, z] as const),
    [0, turn, 0],
    size,
  );

// ---------------------------------------------------------------- field and garden

/** An old coat on a pole, as large as a man, and the crows have got used to it. */
export const scarecrow = withoutFar(
  {
    pieces: [
      [
        together(put(post(1.7, 0.055, 0.02), 0, 0, 0), limb([-0.86, 1.4, 0, 0, 1.43, 0, 0.86, 1.38, 0], 0.03, 0.03, 5)),
        "wood",
      ],
      [
        together(
          thatch(9, [0.27, 0.8], [0.24, 0.95], [0.16, 1.14], [0.19, 1.4], [0.1, 1.52], [0.04, 1.55]),
          limb([-0.14, 1.4, 0, -0.4, 1.4, 0.02, -0.66, 1.33, 0.03], 0.09, 0.1, 6),
          limb([0.14, 1.4, 0, 0.4, 1.38, 0.02, 0.64, 1.28, 0.04], 0.09, 0.1, 6),
        ),
        "coat",
      ],
      [
        together(
          limb([-0.64, 1.34, 0.03, -0.84, 1.26, 0.05], 0.06, 0.015, 4),
          limb([0.62, 1.29, 0.04, 0.8, 1.18, 0.07], 0.06, 0.015, 4),
          thatch(9, [0.2, 0.66], [0.24, 0.82]),
          put(
            thatch(12, [0.29, 0], [0.14, 0.04], [0.12, 0.17], [0.07, 0.24], [0.01, 0.25]),
            0.02,
            1.79,
            0,
            [0.2, 0, 0.1],
          ),
        ),
        "straw",
      ],
      [thatch(8, [0.06, 1.5], [0.13, 1.58], [0.14, 1.7], [0.08, 1.82]), "linen"],
      [
        together(
          thatch(9, [0.13, 1.46], [0.16, 1.51], [0.09, 1.56]),
          sheet([0, 1.5, 0.14, 0.13, 1.49, 0.12], [0.03, 1.2, 0.26, 0.18, 1.23, 0.23]),
        ),
        "rag",
      ],
      [together(bird(-0.5, 1.5, 0.02, 0.5)), "crow"],
    ],
    reach: 0.3,
  },
  "crow",
);

/** Metres between two rows, and from the bed's middle to its ends. */
const ROW = 0.62;
/**
 * Both are half lengths, so the bed covers 4.2 by 2.5 metres. The outer cabbages stand at x 1.65
 * and z 0.62, still well inside, where the soil has nearly its full height. A wider `ROW` would
 * push the outer rows towards the fading rim.
 */
const [BED_LONG, BED_WIDE] = [2.1, 1.25] as const;

/** Dug earth in ridges, which thins out into the grass round it. */
function gardenBed(): BufferGeometry {
  // Many more steps across the ridges than along them: 0.125 metres in z gives about five points
  // to each ridge, while 0.84 metres in x is enough for a shape that hardly changes that way. It
  // makes 6 by 21, so 126 vertices.
  const [columns, rows] = [5, 20];
  // One generator serves the whole bed, and each vertex takes its numbers in turn: x, height, z,
  // light, then alpha. One more draw anywhere shifts all that come after it.
  const rng = makeRng(19);
  // Four lists that grow side by side. The first three get one entry for each vertex in the same
  // order, which is what the numbers in `index` count on.
  const [position, uv, color, index]: [number[], number[], number[], number[]] = [[], [], [], []];
  for (let j = 0; j <= rows; j++)
    for (let i = 0; i <= columns; i++) {
      // Both run from -1 at one border to 1 at the other, so the rim can be reckoned without
      // knowing the bed's size.
      const [u, v] = [(2 * i) / columns - 1, (2 * j) / rows - 1];
      const z = BED_WIDE * v;
      // The cosine goes round once in each `ROW`, with its crest at z = 0 and at each multiple of
      // 0.62. That is where `inRows` sets its plants. Halfway between, at 0.31, `ridge` is 0.
      const ridge = 0.5 + 0.5 * Math.cos((6.283 * z) / ROW);
      // 0 on the border and 1 over the inner part. Across the rows the steps of `v` are 0.1, so
      // the rim climbs 0, 0.45, 0.9 and then stays at 1. Along them only the two end columns are
      // at 0, as the next ones at u = 0.6 already reach 1.8 and are capped.
      const rim = Math.min(1, 4.5 * (1 - Math.abs(u)), 4.5 * (1 - Math.abs(v)));
      // On the border the height is 0.03 whatever the random numbers are, since `rim` takes away
      // both ridge and grain. A full crest comes to 0.18 and a little grain, which is why the
      // cabbages can start at 0.17.
      position.push(BED_LONG * u + 0.08 * rng(), 0.03 + rim * (0.15 * ridge + 0.03 * rng()), z + 0.03 * rng());
      uv.push(1.2 * u, 0.8 * v);
      const light = 0.62 + 0.5 * ridge + 0.12 * rng();
      // The fourth number is the alpha. It follows `rim` down to 0, so the outermost vertices fade
      // out completely and the bed shows no straight edge.
      color.push(light, light, light, Math.min(1, rim * (0.8 + 0.6 * rng())));
      // The first row and the first column have no neighbour before them, so they close no cell.
      // Their vertices have been pushed by now, and later cells refer to them.
      if (!i || !j) continue;
      // `b` is the vertex just pushed and `a` the one in the same column a row before. For i = 1
      // and j = 1 they are 7 and 1, which gives the triangles 0, 6, 1 and 1, 6, 7. This order
      // makes both look upwards; turned round, the bed would face the ground.
      const b = j * (columns + 1) + i;
      const a = b - columns - 1;
      index.push(a - 1, b - 1, a, a, b - 1, b);
    }
  const bed = new BufferGeometry();
  bed.setAttribute("position", new Float32BufferAttribute(position, 3));
  bed.setAttribute("uv", new Float32BufferAttribute(uv, 2));
  // Four numbers to a vertex, unlike the usual three. With an item size of 3 the alpha would be
  // read as the next vertex's red.
  bed.setAttribute("color", new Float32BufferAttribute(color, 4));
  bed.setIndex(index);
  // Needs the positions and the index to be in place. Because neighbouring cells share their
  // vertices, the normals are averaged and the ridges look round.
  bed.computeVertexNormals();
  return bed;
}

/**
 * `i` is both the seed of the leaves and the turn in radians, so plants differ though their shape
 * is the same. `inRows` numbers them from 3 to 20 and leaves out three of its eighteen places, one
 * in each row, so the rows don't look too regular.
 */
const cabbage = (x: number, z: number, i: number, count: number): BufferGeometry => {
  const leaf = { seed: i, count, reach: [0.19, 0.11, 0.19], middle: [0, 0.04, 0], size: 0.2 } as const;
  // The height is fixed and comes from the crest of `gardenBed`: 0.17 against 0.18 there, so the
  // plant begins just inside the soil. Change the ridge's height and this must go with it.
  return put(together(leafage(leaf), thatch(5, [0.15, 0.05], [0.01, 0.2])), x, 0.17, z, [0, i, 0]);
};
/** Rows of cabbages. They and their bed follow the ground. */
const inRows = (leaves: number): BufferGeometry =>
  together(
    ...[-1, 0, 1].flatMap((row) =>
      [-1.5, -0.85, -0.2, 0.45, 1.1, 1.65].flatMap((x, i) =>
        (3 * row + i + 3) % 7 === 3 ? [] : [cabbage(x, ROW * row, 6 * row + i + 9, leaves)],
      ),
    ),
  );
/**
 * Built once and given to both lists below, so near and far use the very same geometry. Whoever
 * changes it in place changes both.
 */
const bed = gardenBed();
/**
 * From afar the plants keep their places, seeds and turns and have five leaves in place of seven,
 * so nothing jumps when one list takes over from the other.
 */
export const cabbages: Upright = {
  pieces: [
    [bed, "soil"],
    [inRows(7), "cabbage"],
  ],
  far: [
    [bed, "soil"],
    [inRows(5), "cabbage"],
  ],
  reach: 0,
};

/** A cart with hay on it, and the fork still in the load. */
export const hayCart = withoutFar(
  {
    pieces: [
      [
        together(
          planks([2.3, 0.09, 1.05, 0, 0.72, 0], [2.3, 0.1, 0.07, 0, 1.05, 0.56], [2.3, 0.1, 0.07, 0, 1.05, -0.56]),
          ...[-1.05, -0.35, 0.35, 1.05].map((x) =>
            put(planks([0.07, 0.5, 0.06, 0, 0, 0]), x, 0.95, 0.57, [0.12, 0, 0]),
          ),
          limb([-1.1, 0.72, 0.4, -1.9, 0.45, 0.38, -2.5, 0.08, 0.36], 0.055, 0.04),
          limb([-1.1, 0.72, -0.4, -1.9, 0.45, -0.38, -2.5, 0.08, -0.36], 0.055, 0.04),
        ),
        "wood",
      ],
      [put(wheel(0.56), 0.2, 0.03, 0.72, [0, 0, 0]), "bark"],
      [
        together(
          put(
            hay(11, 190, [0.9, 0], [1.02, 0.2], [0.92, 0.5], [0.62, 0.8], [0.28, 0.98], [0.02, 1.04]).scale(
              1.2,
              0.95,
              0.68,
            ),
            0,
            0.78,
            0,
          ),
        ),
        "straw",
      ],
      [
        together(
          limb([0.45, 1.45, 0.1, 0.8, 2.1, 0.2, 1.0, 2.5, 0.26], 0.03, 0.028),
          limb([0.45, 1.45, 0.1, 0.36, 1.3, 0.16], 0.02, 0.008, 4),
        ),
        "cut",
      ],
    ],
    reach: 0.75,
    solid: [-0.8, 0, 0.8].map((along) => [along, 0, 0.68]),
  },
  "cut",
);

// ---------------------------------------------------------------- house and yard

/** A well under its little roof. */
const wellWhole: Upright = {
  pieces: [
    [wellWall(60, 0.84, 0.66), "stone"],
    [thatch(10, [0.6, 0.3], [0.01, 0.31]), "hollow"],
    [
      together(
        put(post(2.05, 0.075), -0.86, 0, 0),
        put(post(2.05, 0.075), 0.86, 0, 0),
        limb([-0.95, 1.32, 0, 1.08, 1.32, 0], 0.075, 0.075, 6),
        limb([1.08, 1.32, 0, 1.1, 1.08, 0.1, 1.26, 1.06, 0.12], 0.03, 0.03, 4),
        put(planks([2.2, 0.08, 0.1, 0, 0, 0]), 0, 2.42, 0),
      ),
      "wood",
    ],
    [
      together(
        ...[1, -1].flatMap((side) =>
          [0, 1].flatMap((row) =>
            Array.from({ length: 7 - row }, (_, i) =>
              put(
                blocks([0.29, 0.045, 0.36, 0, 0, 0]),
                0.3 * (i - (6 - row) / 2),
                2.35 - 0.17 * row - 0.012 * ((3 * i + row) % 3),
                side * (0.16 + 0.25 * row),
                [side * (0.6 + 0.05 * ((i + row) % 2)), 0.03 * ((i % 3) - 1), 0],
              ),
            ),
          ),
        ),
      ),
      "tile",
    ],
    [limb([0.05, 1.3, 0.05, 0.05, 0.95, 0.06], 0.018, 0.018, 4), "linen"],
    [together(put(thatch(8, [0.13, 0], [0.17, 0.26], [0.13, 0.25], [0.02, 0.2]), 0.05, 0.7, 0.06)), "cut"],
  ],
  reach: 0.95,
};
/**
 * A plain ring of nine sides that takes the place of the built wall from afar. It has the wall's
 * 0.84 near the top and starts at -0.1, so no gap shows where the ground is uneven.
 */
const wellRing = thatch(9, [0.86, -0.1], [0.84, 0.52], [0.55, 0.55]);
/**
 * `far` drops the near wall because `wellRing` stands in for it; keeping both would draw one
 * inside the other. Rope and bucket go as well, while the dark inside, the timber and the tiles
 * stay.
 */
export const well: Upright = {
  rare: true,
  ...wellWhole,
  far: [[wellRing, "stone"], ...wellWhole.pieces.filter(([, tone]) => !["stone", "linen", "cut"].includes(tone))],
};

/**
 * Height of the rope at `x`, a parabola that sags between the posts: 1.85 at x = 1.75 on either
 * side and 1.69 in the middle. The rope and the cloths both ask here, so the washing stays on the
 * line when the sag is changed.
 */
const line = (x: number): number => 1.85 - 0.16 * (1 - (x / 1.75) ** 2);
/**
 * `x0` and `x1` are the ends on the rope, `long` is the drop and `blow` how far the wind pushes
 * the lower edge towards +z.
 */
const washed = (x0: number, x1: number, long: number, blow: number): BufferGeometry => {
  const at = [0, 0.33, 0.66, 1].map((t) => x0 + (x1 - x0) * t);
  // The upper edge follows the rope, and the lower one is the same four stops let down and blown
  // out. For the rag, the first stop at x = -0.5 hangs from about 1.70, ends at 0.85 and stands
  // out to z = 0.355. The small terms with `i` make the hem uneven.
  return smooth(
    sheet(
      at.flatMap((x) => [x, line(x), 0.03]),
      at.flatMap((x, i) => [x + 0.04, line(x) - long + 0.04 * (i % 2), 0.1 + blow * (0.85 + 0.15 * Math.sin(2.2 * i))]),
    ),
  );
};
/** Washing that dries in the wind. */
export const washing: Upright = {
  pieces: [
    [together(put(post(2, 0.075, -0.03), -1.75, 0, 0), put(post(2, 0.075, 0.03), 1.75, 0, 0)), "wood"],
    [
      limb([-1.8, 1.86, 0, -0.9, line(-0.9), 0, 0, line(0), 0, 0.9, line(0.9), 0, 1.8, 1.86, 0], 0.018, 0.018, 4),
      "linen",
    ],
    [together(washed(-1.5, -0.62, 1.15, 0.42), washed(0.98, 1.46, 0.62, 0.2)), "white cloth"],
    [washed(-0.5, 0.1, 0.85, 0.3), "rag"],
    [washed(0.2, 0.88, 1.05, 0.36), "blue cloth"],
    [put(thatch(10, [0.26, 0], [0.34, 0.26], [0.27, 0.25], [0.02, 0.2]), -0.5, 0, 0.75), "straw"],
    [put(boulder(8, 0.22, 0.16, 0.2, 5, true), -0.5, 0.2, 0.75), "white cloth"],
  ],
  // Cut off, it would be two stakes.
  needles: true,
  reach: 0.3,
  solid: [-1.75, -0.9, 0, 0.9, 1.75].map((along) => [along, 0, 0.25]),
};

/** A shrine by the way, with candles that somebody lights anew each evening. */
const candle = (x: number, high: number) =>
  limb([x, 0.56, 0.36, x, 0.56 + high, 0.36, x, 0.565 + high, 0.36], 0.045, 0.02, 6);
/**
 * Starts at 0.57 + `high`, five millimetres over the candle's tip at 0.565 + `high`. For the first
 * candle that is 0.72 over 0.715. Both use the same x and z, so a candle that is moved in one must
 * be moved in the other.
 */
const flame = (x: number, high: number) =>
  put(thatch(5, [0.015, 0], [0.045, 0.05], [0.025, 0.12], [0.004, 0.19]), x, 0.57 + high, 0.36);
/**
 * For each candle its x and its height. Wax and flames are both made from this list, so a new
 * entry gets both.
 */
const CANDLES = [
  [-0.34, 0.15],
  [-0.2, 0.24],
  [0.22, 0.2],
  [0.36, 0.1],
] as const;
/**
 * Stone, gilt and candles are left from afar. The flames go by their tone, so the candles remain
 * there unlit.
 */
export const shrine = withoutFar(
  {
    pieces: [
      [
        together(
          put(boulder(71, 0.85, 0.24, 0.72, 7), 0, 0, 0.08),
          put(boulder(73, 0.62, 0.42, 0.5, 6), 0, 0.16, 0.1),
          blocks(
            [0.2, 0.9, 0.5, -0.36, 0.98, -0.02],
            [0.2, 0.9, 0.5, 0.36, 0.98, -0.02],
            [0.6, 0.9, 0.14, 0, 0.98, -0.22],
          ),
          ...[1, -1].map((side) => put(blocks([0.78, 0.13, 0.76, 0, 0, 0]), side * 0.29, 1.6, 0, [0, 0, -side * 0.62])),
          blocks([0.09, 0.36, 0.09, 0, 2.0, 0], [0.26, 0.08, 0.09, 0, 2.05, 0]),
        ),
        "stone",
      ],
      [planks([0.52, 0.86, 0.02, 0, 0.98, -0.13]), "hollow"],
      [
        together(
          thatch(7, [0.15, 0.56], [0.12, 0.85], [0.08, 1.02], [0.02, 1.05]),
          put(thatch(6, [0.03, 0], [0.075, 0.06], [0.06, 0.13], [0.01, 0.16]), 0, 1.02, 0),
        ),
        "gilt",
      ],
      [together(...CANDLES.map(([x, high]) => candle(x, high))), "white cloth"],
      [together(...CANDLES.map(([x, high]) => flame(x, high))), "flame"],
      [leafage({ seed: 4, count: 26, reach: [0.2, 0.14, 0.14], middle: [-0.62, 0.26, 0.42], size: 0.11 }), "rag"],
      [leafage({ seed: 6, count: 22, reach: [0.24, 0.1, 0.16], middle: [-0.62, 0.16, 0.42], size: 0.16 }), "leaf"],
    ],
    reach: 0.7,
  },
  "flame",
  "rag",
  "leaf",
  "hollow",
);

/** A lantern that shows people home, over a bench. */
export const lanternPost: Upright = {
  pieces: [
    [
      together(
        put(post(2.45, 0.085, 0.01), 0, 0, 0),
        limb([0, 2.2, 0, 0.3, 2.34, 0.05, 0.62, 2.3, 0.1], 0.045, 0.035),
        limb([0.02, 1.75, 0, 0.36, 2.3, 0.05], 0.03, 0.03, 4),
        planks(
          [1.3, 0.09, 0.36, -0.85, 0.46, 0.05],
          [0.1, 0.5, 0.3, -1.35, 0.2, 0.05],
          [0.1, 0.5, 0.3, -0.35, 0.2, 0.05],
        ),
      ),
      "wood",
    ],
    [
      together(
        limb([0.6, 2.3, 0.1, 0.6, 2.14, 0.1], 0.012, 0.012, 3),
        put(thatch(6, [0.2, 0], [0.03, 0.14]), 0.6, 2.03, 0.1),
        put(thatch(6, [0.15, 0], [0.14, 0.05]), 0.6, 1.68, 0.1),
      ),
      "iron",
    ],
    [put(thatch(6, [0.12, 0], [0.14, 0.15], [0.12, 0.3]), 0.6, 1.73, 0.1), "lamp"],
  ],
  reach: 0.35,
  solid: [
    [0, 0, 0.35],
    [-0.9, 0, 0.35],
  ],
};

/** A shepherd's hut on wheels, with a bowed roof and a stove-pipe. */
export const hut = withoutFar(
  {
    rare: true,
    pieces: [
      [
        together(
          smooth(planks([2.5, 1.25, 1.36, 0, 1.25, 0])),
          ...[-1, 1].map((side) =>
            put(thatch(12, [0.52, 0], [0.02, 0.02]).scale(1, 1, 1.28), side * 1.22, 1.86, 0, [0, 0, -side * 1.571]),
          ),
        ),
        "hut",
      ],
      [
        together(
          ...[-2, -1, 0, 1, 2].map((k) => {
            // Five boards, 0.36 radians apart, from -0.72 to 0.72, with the middle one lying flat.
            const a = 0.36 * k;
            // The same angle places the board on the bow and tilts it along the curve. The middle
            // board lies at 2.41, the outer ones at about 2.17 and 0.70 to the side. Neighbours
            // are about 0.38 apart and 0.39 wide, so they just overlap; a larger step would open
            // gaps in the roof.
            return put(planks([2.9, 0.05, 0.39, 0, 0, 0]), 0, 1.45 + 0.96 * Math.cos(a), 1.06 * Math.sin(a), [a, 0, 0]);
          }),
        ),
        "roof",
      ],
      [
        together(
          planks(
            [2.62, 0.1, 1.46, 0, 0.6, 0],
            [0.07, 1.25, 0.05, -1.24, 1.25, 0.7],
            [0.07, 1.25, 0.05, 1.24, 1.25, 0.7],
          ),
          planks(
            [0.62, 1.1, 0.05, -0.5, 1.2, 0.7],
            [0.6, 0.08, 0.34, -0.5, 0.42, 0.92],
            [0.66, 0.08, 0.34, -0.5, 0.18, 1.2],
          ),
          ...[-0.8, -0.2].map((x) => put(planks([0.06, 0.16, 1.15, 0, 0, 0]), x, 0.26, 1.08, [0.72, 0, 0])),
          planks(
            [0.62, 0.07, 0.06, 0.55, 1.08, 0.72],
            [0.62, 0.07, 0.06, 0.55, 1.62, 0.72],
            [0.06, 0.6, 0.06, 0.26, 1.35, 0.72],
            [0.06, 0.6, 0.06, 0.84, 1.35, 0.72],
          ),
        ),
        "wood",
      ],
      [planks(...[-1.04, -0.08, 0.13, 1].map((x) => [0.02, 1.2, 0.02, x, 1.25, 0.68] as const)), "hollow"],
      [planks([0.52, 0.48, 0.03, 0.55, 1.35, 0.7]), "pane"],
      [together(put(wheel(0.36, 6), -1.05, 0, 0.82), put(wheel(0.36, 6), 1.05, 0, 0.82)), "bark"],
      [
        together(
          limb([0.8, 2.1, -0.3, 0.8, 2.95, -0.3], 0.09, 0.085, 7),
          put(thatch(7, [0.16, 0], [0.02, 0.13]), 0.8, 2.97, -0.3),
        ),
        "iron",
      ],
    ],
    reach: 0.85,
    solid: [-0.85, 0, 0.85].map((along) => [along, 0, 0.75]),
  },
  "hollow",
  "iron",
);

// ---------------------------------------------------------------- wood and water

/** An oak that a storm has thrown, with the earth still in its roots. */
const ROOTS = Array.from({ length: 15 }, (_, k) => {
  // Steps of 0.42 bring the fifteen roots nearly once round the trunk, and the sine upsets the
  // even spacing by at most 0.1.
  const a = 0.42 * k + 0.1 * Math.sin(9 * k);
  // The remainders scatter the lengths without a random generator: `far` lies between 0.85 and
  // 1.4, `back` between 0.15 and 0.55. Root 1 gets about 1.19 and 0.30.
  const [far, back] = [0.85 + 0.55 * ((k * 0.618) % 1), 0.15 + 0.4 * ((k * 0.37) % 1)];
  // A point on a wheel that stands across the trunk, with its hub at height 0.72. `out` is a share
  // of this root's own length, and `x` runs along the trunk.
  const spot = (out: number, x: number, turn = 0): Point => [
    x,
    0.72 + out * far * Math.sin(a + turn),
    out * far * Math.cos(a + turn),
  ];
  // Turns only the outer two points, by up to half a radian either way, so the root bends after
  // its middle.
  const bend = 0.5 * Math.sin(5 * k);
  // It begins at x = -1.35, inside the trunk that starts at -1.6, so the joint is hidden. From
  // there it spreads past the trunk's end, and the tip comes back by 0.15. Lower roots end under
  // the ground: root 11 reaches about -0.42.
  return stem(
    [spot(0.1, -1.35), spot(0.5, -1.62), spot(0.85, -1.6 - back, bend), spot(1.15, -1.45 - back, bend)],
    0.15,
    0.015,
    k,
    5,
    0,
  );
});
/**
 * Several numbers belong together. The broken end sits at the trunk's last point and has its
 * radius of 0.31. The flat lumps of soil are rolled by about 1.5 radians to stand on edge where
 * the roots spread.
 */
export const thrownOak: Upright = {
  ...{ rare: true, sunk: 0.2 },
  pieces: [
    [
      together(
        stem(
          [
            [-1.6, 0.68, 0],
            [-0.8, 0.5, 0.04],
            [0.6, 0.38, -0.06],
            [2.1, 0.3, 0.04],
          ],
          ...([0.5, 0.31, 5, 12, 0.5] as const),
        ),
        stem(
          [
            [0.5, 0.5, 0],
            [0.95, 1.02, 0.16],
            [1.5, 1.3, 0.1],
            [1.9, 1.85, 0.2],
          ],
          ...([0.16, 0.03, 7, 6, 0.2] as const),
        ),
        stem(
          [
            [-0.2, 0.6, 0.2],
            [0.05, 0.85, 0.55],
            [0.3, 0.88, 0.85],
          ],
          ...([0.12, 0.06, 9, 6, 0.2] as const),
        ),
        ...ROOTS,
      ),
      "bark",
    ],
    [brokenEnd([2.08, 0.3, 0.04], 0.31, 1, 5), "cut"],
    [
      together(
        put(boulder(33, 0.74, 0.3, 0.72, 9), -1.5, 0.72, 0, [0, 0, 1.45]),
        put(boulder(35, 0.36, 0.3, 0.34, 7), -1.62, 1.05, 0.2, [0, 0.3, 1.5]),
      ),
      "soil bank",
    ],
    [put(shelves(0.46, 0.05, 3, 0, 5), -0.5, 0.1, 0.04), "boards"],
  ],
  reach: 0.6,
  solid: [
    [-1.6, 0, 0.8],
    [0, 0, 0.6],
    [1.2, 0, 0.4],
  ],
};

/** Blades that bend out of the water, with their brown heads: all of them are seen from the front. */
function reeds(seed: number, count: number, wide: number, high: number): Upright["pieces"] {
  // Each blade takes four numbers in a fixed order: height, lean, light and width. The heads take
  // none, so changing how many there are leaves the blades as they were.
  const rng = makeRng(seed);
  const [position, normal, color]: [number[], number[], number[]] = [[], [], []];
  const heads: BufferGeometry[] = [];
  for (let k = 0; k < count; k++) {
    // A turn of 2.4 radians from blade to blade keeps them from lining up in spokes, and the
    // square root spreads them evenly over the area; without it they would crowd in the middle.
    const [a, out] = [2.4 * k, wide * Math.sqrt((k + 0.5) / count)];
    const [x, z] = [out * Math.cos(a), 0.7 * out * Math.sin(a)];
    // The cosine makes blades lean away from the middle along x, and the random part adds up to
    // 0.175 either way.
    const [tall, lean] = [high * (0.6 + 0.45 * rng()), 0.35 * (rng() - 0.5) + 0.25 * Math.cos(a)];
    const light = 0.65 + 0.6 * rng();
    // At 0.55 of the height the blade has moved by only 0.3 of its lean, less than a straight one
    // would have. That is what bends it.
    const [w, mx, tx] = [0.035 + 0.02 * rng(), x + 0.3 * lean * tall, x + lean * tall];
    // Three triangles without an index, two for the lower part and one for the tip, so corners are
    // repeated. All go round the same way as seen from +z. The foot is at -0.3, below the water,
    // and the shade rises from 0.4 there to 1.3 at the tip.
    for (const [px, py, shade] of [
      [x - w, -0.3, 0.4],
      [x + w, -0.3, 0.4],
      [mx - w, 0.55 * tall, 0.9],
      [mx - w, 0.55 * tall, 0.9],
      [x + w, -0.3, 0.4],
      [mx + w, 0.55 * tall, 0.9],
      [mx - w, 0.55 * tall, 0.9],
      [mx + w, 0.55 * tall, 0.9],
      [tx, tall, 1.3],
    ] as const) {
      position.push(px, py, z + 0.12 * py);
      // One slanted normal for all corners, so the blades catch the light alike, however each of
      // them bends.
      normal.push(0, 0.85, 0.53);
      color.push(light * shade, light * shade, light * shade);
    }
    // Every fourth blade from the second on gets a stalk and a head: nine among 34, four among 16.
    // With fewer than two blades `heads` would stay empty and `together` would get nothing.
    if (k % 4 === 1)
      heads.push(
        limb([x, 0, z, x + 0.1 * lean, 0.95 * tall, z + 0.05], 0.012, 0.01, 3),
        limb([x + 0.1 * lean, 0.9 * tall, z + 0.05, x + 0.12 * lean, 1.12 * tall, z + 0.06], 0.045, 0.04, 5),
      );
  }
  const blades = new BufferGeometry();
  // The names of the three lists become the attribute names, so renaming a variable here would
  // take its attribute away from the geometry.
  for (const [name, list] of Object.entries({ position, normal, color }))
    blades.setAttribute(name, new Float32BufferAttribute(list, 3));
  return [
    [blades, "reed"],
    [together(...heads), "cattail"],
  ];
}
export const reedBed: Upright = { pieces: reeds(5, 34, 0.75, 1.35), reach: 0, toward: 0 };
/**
 * The heron clones these before it shifts them, since `translate` changes a geometry in place.
 */
const fewReeds = reeds(9, 16, 0.45, 1.1);

/** A rowing boat: its middle lies on the water. */
const ferry = rowingHull();
/**
 * Hull and woodwork are both lowered by 0.2, in place, and must move by the same amount. Oar, post
 * and rope are already given in lowered coordinates.
 */
export const rowingBoat: Upright = {
  pieces: [
    [ferry.hull.translate(0, -0.2, 0), "boat"],
    [
      together(
        ferry.wood.translate(0, -0.2, 0),
        limb([-1.3, 0.42, 0.12, 0.3, 0.36, 0.3, 1.3, 0.5, 0.42], 0.03, 0.03, 5),
        put(planks([0.45, 0.03, 0.15, 0, 0, 0]), 1.5, 0.52, 0.44, [0, -0.1, 0.1]),
      ),
      "cut",
    ],
    [together(put(post(1.35, 0.09, 0.05), 2.3, 0, -0.5), put(ropeRing(0.12, 0.03, 0.7), 2.32, 0, -0.5)), "wood"],
    [limb([2.3, 0.72, -0.5, 2.05, 0.45, -0.3, 1.72, 0.5, 0], 0.02, 0.02, 4), "linen"],
    [together(put(thatch(9, [0.22, 0], [0.28, 0.2], [0.2, 0.19], [0.02, 0.16]), -0.1, 0.1, 0.02)), "straw"],
  ],
  reach: 0.7,
  toward: 0.35,
};

/** A heron among the reeds, with one leg drawn up. */
export const heron: Upright = {
  pieces: [
    [
      together(
        limb([-0.52, 0.82, 0, -0.25, 0.95, 0, 0.08, 1.05, 0, 0.22, 1.08, 0], 0.05, 0.15, 8),
        limb([-0.44, 0.86, 0.06, -0.1, 1.04, 0.1, 0.12, 1.08, 0.06], 0.05, 0.1, 6),
      ),
      "plume",
    ],
    [
      together(
        limb([0.18, 1.06, 0, 0.36, 1.2, 0, 0.3, 1.42, 0, 0.36, 1.6, 0, 0.48, 1.65, 0], 0.085, 0.06, 6),
        limb([0.36, 1.64, 0, 0.5, 1.66, 0, 0.6, 1.64, 0], 0.05, 0.05, 6),
      ),
      "dove",
    ],
    [
      together(
        limb([0.42, 1.7, 0, 0.3, 1.72, 0, 0.1, 1.66, 0], 0.035, 0.008, 4),
        limb([-0.5, 0.82, 0, -0.72, 0.72, 0], 0.05, 0.01, 4),
      ),
      "crow",
    ],
    [
      together(
        limb([0.58, 1.64, 0, 0.92, 1.56, 0], 0.035, 0.006, 5),
        limb([0, 0.95, 0.03, 0.03, 0.45, 0.03, 0, -0.3, 0.03], 0.022, 0.02, 4),
        limb([0.05, 0.95, -0.04, 0.2, 0.62, -0.04, 0.02, 0.5, -0.04], 0.022, 0.016, 4),
      ),
      "beak",
    ],
    ...fewReeds.map(([shape, tone]) => [shape.clone().translate(-0.75, 0, -0.35), tone] as const),
  ],
  reach: 0.3,
  toward: -0.25,
};

/** Wicker traps that hang between stakes to dry, and a net over them. */
const trap = (x: number, turn: number): BufferGeometry =>
  put(thatch(9, [0.3, 0], [0.27, 0.25], [0.23, 0.5], [0.16, 0.78], [0.05, 0.98]), x, 0.34, 0.18, [1.1, turn, 0]);
/**
 * The net's upper edge keeps close to the crossbar, 1.44 against 1.42 at x = 0.1, and the bird
 * sits near the top of the tallest post. Move the bar or that post and these must follow.
 */
export const fishTraps: Upright = {
  pieces: [
    [
      together(
        put(post(1.75, 0.075, -0.05), -1.15, 0, 0),
        put(post(1.6, 0.075, 0.04), 0.1, 0, -0.1),
        put(post(1.85, 0.08, 0.06), 1.25, 0, 0),
        limb([-1.35, 1.5, 0, 0.1, 1.42, -0.05, 1.5, 1.55, 0], 0.05, 0.045),
      ),
      "wood",
    ],
    [together(trap(-0.55, 0.25), trap(0.62, -0.35)), "straw"],
    [
      sheet(
        [-1.1, 1.5, 0.06, -0.5, 1.47, 0.08, 0.1, 1.44, 0.06, 0.7, 1.5, 0.08],
        [-1.2, 0.95, 0.25, -0.5, 1.12, 0.32, 0.05, 0.9, 0.3, 0.85, 1.1, 0.26],
      ),
      "net",
    ],
    [bird(1.2, 1.82, 0, 2.6, 1.3), "dove"],
  ],
  afloat: true,
  reach: 0.45,
  toward: 0,
};
