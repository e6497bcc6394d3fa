/** Small houses of country people, seen from above: most of one is its roof. */
import type { Upright } from "./near-things";
import { blocks, bough, chunk, planks, put, thatchedSlope, together } from "./set-shapes";

export interface Cottage {
  /** Metres from end to end, and from front to back. The door looks to the south. */
  wide: number;
  deep: number;
  /** Height of the walls. */
  wall: number;
  /** Names of the tones. */
  tones: { wall: string; frame: string; roof: string; ridge: string; door: string };
  /** A barn has a gate in place of door and window, and no chimney. */
  barn?: true;
  /** Its walls are plastered between the frame's timbers, and no boards. */
  plastered?: true;
}

/** How steep a roof is, in radians, and how far it reaches over the walls, metres. */
const PITCH = 0.78;
const EAVES = 0.36;

export function cottage({ wide, deep, wall, tones, barn, plastered }: Cottage): Upright {
  const walls = plastered ? blocks : planks;
  const slope = (deep / 2 + EAVES) / Math.cos(PITCH);
  const top = wall + (deep / 2) * Math.tan(PITCH);
  const over = wide + 2 * EAVES;
  /** Under the bundles lie boards: from afar they are all that one sees. A verge at each end hides the bundles' sides. */
  const boards = [1, -1].map((side) =>
    put(
      planks(
        [over, 0.14, slope, 0, 0, 0],
        ...[-1, 1].map((end) => [0.16, 0.5, slope, (end * over) / 2, 0.14, 0] as const),
      ),
      ...([0, top - (slope / 2) * Math.sin(PITCH), (side * slope * Math.cos(PITCH)) / 2] as const),
      [side * PITCH, 0, 0],
    ),
  );
  const bundles = [0, Math.PI].map((turn) =>
    put(thatchedSlope(7 + turn, over, slope, PITCH), 0, top + 0.1, 0, [0, turn, 0]),
  );
  /** The wall under the roof's ends, in boards that get shorter to the sides. */
  const gables = [-1, 1].flatMap((end) =>
    [0, 1, 2, 3].map((k) => {
      const high = (top - wall) / 4;
      return walls([0.12, high, deep * (1 - (k + 0.6) / 4), end * (wide / 2 - 0.06), wall + (k + 0.5) * high, 0]);
    }),
  );
  const [x, z] = [wide / 2, deep / 2];
  const corners = [-x, x].flatMap((px) => [-z, z].map((pz) => planks([0.2, wall + 0.5, 0.2, px, wall / 2 - 0.2, pz])));
  const doorway = barn ? 0 : -0.2 * wide;
  const frame = together(
    ...corners,
    planks(
      [wide + 0.1, 0.17, 0.1, 0, wall - 0.08, z + 0.02],
      [wide + 0.1, 0.2, 0.1, 0, 0.16, z + 0.02],
      [0.15, wall, 0.1, 0.08 * wide, wall / 2, z + 0.02],
      [0.15, wall, 0.1, doorway - 0.55, wall / 2, z + 0.04],
      [0.15, wall, 0.1, doorway + 0.55, wall / 2, z + 0.04],
    ),
    ...[-1, 1].flatMap((end) => {
      // Its upper edges lie in the wall: from above they would be pale lines.
      const face = end * (x - 0.035);
      return [
        planks(
          [0.1, 0.17, deep + 0.1, face, wall, 0],
          [0.1, wall, 0.15, face, wall / 2, 0],
          [0.1, 0.12, 0.4 * deep, face, wall + 0.55 * (top - wall), 0],
        ),
        ...[-1, 1].map((side) =>
          put(planks([0.08, 0.13, 0.5 * deep, 0, 0, 0]), face, 0.5 * wall, (side * deep) / 4, [side * 0.85, 0, 0]),
        ),
      ];
    }),
  );
  /** A hatch under the roof at each end. */
  const hatches = planks(...[-1, 1].map((end) => [0.1, 0.52, 0.56, end * (x - 0.03), wall + 0.38, 0] as const));
  const window: Upright["pieces"] = [
    [planks([0.62, 0.6, 0.05, 0.3 * wide, 0.58 * wall, z + 0.03]), "pane"],
    [
      planks(
        [0.07, 0.74, 0.1, 0.3 * wide, 0.58 * wall, z + 0.04],
        [0.84, 0.09, 0.16, 0.3 * wide, 0.58 * wall - 0.36, z + 0.06],
        [0.36, 0.74, 0.06, 0.3 * wide - 0.55, 0.58 * wall, z + 0.06],
        [0.36, 0.74, 0.06, 0.3 * wide + 0.55, 0.58 * wall, z + 0.06],
      ),
      tones.door,
    ],
    [
      together(
        blocks([0.62, top + 0.4 - 0.2, 0.62, 0.27 * wide, (top + 0.6) / 2, -0.3 * z]),
        ...[0, 1, 2, 3].map((k) =>
          put(
            chunk(40 + k, 0.28, 0.3),
            0.27 * wide + 0.2 * (k % 2 ? 1 : -1),
            top + 0.4,
            -0.3 * z + (k > 1 ? 0.2 : -0.2),
          ),
        ),
      ),
      "stone",
    ],
  ];
  const whole = (fine: boolean): Upright["pieces"] => [
    [together(walls([wide - 0.05, wall + 0.7, deep - 0.05, 0, wall / 2 - 0.35, 0]), ...gables), tones.wall],
    [together(...boards.map((one) => one.clone()), ...(fine ? bundles : [])), tones.roof],
    [
      bough(
        [
          [-x - 0.5, top + 0.16, 0],
          [0, top + 0.1, 0],
          [x + 0.5, top + 0.17, 0],
        ],
        0.17,
        0.17,
        6,
      ),
      tones.ridge,
    ],
    [together(planks([barn ? 1.9 : 0.95, 0.86 * wall, 0.08, doorway, 0.43 * wall, z + 0.03]), hatches), tones.door],
    ...(fine ? [[frame, tones.frame] as const] : []),
    ...(barn ? [] : window),
  ];
  const row = Math.ceil(wide / deep) + 1;
  return {
    pieces: whole(true),
    far: whole(false),
    reach: z,
    solid: Array.from({ length: row }, (_, k) => [(k / (row - 1) - 0.5) * (wide - deep + 0.5), 0, z + 0.15] as const),
    built: true,
    rare: true,
  };
}
