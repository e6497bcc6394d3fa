/**
 * What stands, floats and grows in the sea, so that whoever looks at it has something to look at: rocks, what is left of
 * ships, and fishermen's gear. All of it lies where nobody wades, so it is in nobody's way.
 */
import { type BufferGeometry, Float32BufferAttribute } from "three";
import { lerp, smoothstep } from "../../../base/numbers";
import { makeRng } from "../../../base/random";
import { COAST, COAST_PLACES, coastlineX, coastSeabed, REEF_ROCKS } from "../../terrain/regions/coast";
import { distTo } from "../../terrain/regions/shared";
import type { Circle, GroundPoint } from "../../types";
import { rockGeometry } from "../../vegetation/rocks";
import type { WaterMark } from "../../water";
import type { Placed, Tone, Upright } from "../near-things";
import { bough, boulder, cloth, planks, put, ropeRing, together } from "../set-shapes";
import { upturnedBoat } from "./hulls";

export const SEA_TONES: { readonly [name: string]: Tone } = {
  wet: { side: [0.34, 0.36, 0.4], top: [0.82, 0.84, 0.84], bend: [0.2, 0.85] },
  drift: { side: [0.6, 0.54, 0.46], top: [1.25, 1.16, 1] },
  soaked: { side: [0.3, 0.25, 0.2], top: [0.62, 0.52, 0.42] },
  canvas: { side: [1.1, 1.02, 0.86], top: [1.5, 1.4, 1.2] },
  cord: { side: [1, 0.84, 0.58], top: [1.4, 1.18, 0.82] },
  red: { side: [1.3, 0.28, 0.17], top: [1.7, 0.46, 0.28] },
  white: { side: [1.7, 1.7, 1.68], top: [2.5, 2.5, 2.45] },
  grey: { side: [1.3, 1.36, 1.45], top: [1.9, 1.98, 2.1] },
};

/** Red, green and blue of weeds and of what birds leave, as factors on the rock's colour. */
const LAYERS = [
  [0.75, 2.3],
  [1.05, 2.25],
  [0.4, 2.1],
] as const;

/** A gull at rest, looking to its own +x. */
function gull(x: number, y: number, z: number, turn: number): Upright["pieces"] {
  const at = [x, y, z] as const;
  const body = together(
    bough(
      [
        [-0.3, 0.12, 0],
        [-0.04, 0.13, 0],
        [0.2, 0.17, 0],
      ],
      0.07,
      0.14,
      7,
    ),
    bough(
      [
        [0.12, 0.16, 0],
        [0.22, 0.3, 0],
        [0.26, 0.36, 0],
        [0.33, 0.37, 0],
      ],
      0.085,
      0.07,
      6,
    ),
  );
  const back = bough(
    [
      [-0.34, 0.17, 0],
      [-0.12, 0.21, 0],
      [0.08, 0.2, 0],
    ],
    0.07,
    0.12,
    7,
  );
  return [
    [put(body, ...at, [0, turn, 0]), "white"],
    [put(back, ...at, [0, turn, 0]), "grey"],
    [
      put(
        bough(
          [
            [-0.5, 0.16, 0],
            [-0.4, 0.18, 0],
            [-0.3, 0.19, 0],
          ],
          0.02,
          0.06,
          5,
        ),
        ...at,
        [0, turn, 0],
      ),
      "soaked",
    ],
    [
      put(
        bough(
          [
            [0.36, 0.37, 0],
            [0.48, 0.33, 0],
          ],
          0.032,
          0.012,
          4,
        ),
        ...at,
        [0, turn, 0],
      ),
      "red",
    ],
  ];
}

interface Afloat {
  form: Upright;
  /** Foam round it: metres east and south of its middle, and a radius. */
  foam?: readonly (readonly [east: number, south: number, r: number])[];
}

const still = (pieces: Upright["pieces"]): Upright => ({ pieces, reach: 0, toward: 0, afloat: true });

/** A rock that the sea has worn: wet and dark where waves reach, weeds above, and white where birds sit. */
function stone(seed: number, wide: number, high: number, x: number, z: number, deep = 0.85 * wide): BufferGeometry {
  const rock = rockGeometry(seed, wide > 0.7 ? 3 : 2).scale(wide, (high + 0.5) / 0.72, deep);
  const { position, normal } = rock.attributes;
  const color: number[] = [];
  for (let i = 0; i < position!.count; i++) {
    const y = position!.getY(i) - 0.5;
    const up = normal!.getY(i);
    const ragged = 0.09 * Math.sin(7 * position!.getX(i) + 5 * position!.getZ(i));
    const weeds = 0.8 * smoothstep(0.5, 0.3, y + ragged) * smoothstep(0.05, 0.2, y + ragged) * smoothstep(0.2, 0.6, up);
    const white =
      0.8 * smoothstep(0.6, 0.95, y / high + ragged) * smoothstep(0.55, 0.85, up) * smoothstep(0.5, 1, high);
    const wet = lerp(0.55, 1, smoothstep(0, 0.3, y + ragged));
    for (const [weed, lime] of LAYERS) color.push(lerp(lerp(wet, weed, weeds), lime, white));
  }
  rock.setAttribute("color", new Float32BufferAttribute(color, 3));
  return rock.rotateY(seed).translate(x, -0.5, z);
}

/** A rock with its small ones; a gull has the best place. */
const skerry: Afloat = {
  form: still([
    [
      together(stone(21, 1.5, 1.35, 0, -0.3, 1.15), stone(22, 0.85, 0.7, -1.75, 0.35), stone(23, 0.6, 0.35, 1.5, 0.95)),
      "wet",
    ],
    ...gull(0.1, 1.3, -0.2, 2.7),
  ]),
  foam: [
    [0, -0.3, 1.35],
    [-1.75, 0.35, 0.75],
    [1.5, 0.95, 0.5],
  ],
};

/** Flat ledges that the waves wash over. */
const ledges: Afloat = {
  form: still([
    [together(stone(31, 1.7, 0.32, -0.9, -0.4, 1.1), stone(32, 1.2, 0.22, 1.2, 0.5, 0.8)), "wet"],
    [together(stone(33, 0.7, 0.8, -0.3, -0.9), stone(34, 0.4, 0.35, 2.3, -0.35)), "wet"],
    ...gull(-1.5, 0.3, 0, 0.4),
    ...gull(0.9, 0.2, 0.5, 2.2),
  ]),
  foam: [
    [-0.9, -0.4, 1.45],
    [1.2, 0.5, 1],
    [2.3, -0.35, 0.35],
  ],
};

/** A tooth of rock, and a lower one that leans on it. */
const tooth: Afloat = {
  form: still([
    [together(stone(41, 0.95, 2.7, 0.2, -0.5), stone(42, 0.8, 1.5, -0.85, 0.1), stone(43, 0.5, 0.4, 1.35, 0.7)), "wet"],
    ...gull(-0.85, 1.45, 0.1, 3.4),
  ]),
  foam: [
    [0.2, -0.5, 0.9],
    [-0.85, 0.1, 0.75],
    [1.35, 0.7, 0.4],
  ],
};

/** The mast of a ship that went down on an even keel, more or less. */
const mast: Afloat = {
  form: still([
    [
      together(
        bough(
          [
            [-0.75, -1, 0.2],
            [0.1, 1.6, 0],
            [0.75, 3.7, -0.15],
          ],
          0.16,
          0.08,
          7,
        ),
        bough(
          [
            [-1.15, 2.7, 0.15],
            [0.45, 2.75, 0],
            [2, 2.5, -0.1],
          ],
          0.07,
          0.05,
          5,
        ),
      ),
      "drift",
    ],
    [
      cloth(
        [
          [-1, 2.68, 0.2],
          [-0.4, 2.72, 0.2],
          [0.2, 2.72, 0.18],
          [0.75, 2.7, 0.14],
        ],
        [
          [-0.9, 1.2, 0.5],
          [-0.45, 0.75, 0.6],
          [0.1, 1.35, 0.5],
          [0.6, 1.9, 0.35],
        ],
      ),
      "canvas",
    ],
    [
      together(
        put(planks([1.9, 0.09, 0.34, 0, 0, 0]), 1.9, 0.03, 1.2, [0.04, 0.5, 0.03]),
        put(planks([1.2, 0.09, 0.3, 0, 0, 0]), -1.9, 0.02, 0.3, [0, -0.8, -0.05]),
      ),
      "soaked",
    ],
  ]),
  foam: [[-0.45, 0.12, 0.2]],
};

/** Ribs of a hull, with what floats away from it. */
const hulk: Afloat = {
  form: still([
    [
      together(
        ...[-1.7, -0.85, 0, 0.85, 1.7].flatMap((x, k) =>
          [-1, 1].map((side) => {
            const high = 1.35 - 0.13 * Math.abs(k - 1) - (side > 0 ? 0.35 + 0.2 * (k % 2) : 0);
            return bough(
              [
                [x, -0.5, 0.5 * side],
                [x + 0.05, 0.35, 0.95 * side],
                [x + 0.14, high, 0.82 * side],
              ],
              0.1,
              0.055,
              5,
            );
          }),
        ),
        bough(
          [
            [1.6, -0.4, 0],
            [2.5, 0.5, 0],
            [2.75, 1.75, 0],
          ],
          0.14,
          0.09,
          6,
        ),
        put(planks([2.9, 0.24, 0.06, 0, 0, 0]), -0.3, 0.5, -1.02, [0.1, 0.02, 0.03]),
        put(planks([1.8, 0.22, 0.06, 0, 0, 0]), 0.3, 0.85, -0.98, [0.15, 0, -0.02]),
      ),
      "drift",
    ],
    [put(planks([1.5, 0.08, 0.32, 0, 0, 0]), -2.6, 0.02, 1.2, [0.03, 0.7, 0.05]), "soaked"],
    ...gull(2.72, 1.72, 0, 3.1),
  ]),
  foam: [-1.7, -0.85, 0, 0.85, 1.7].flatMap((x) => [-0.75, 0.75].map((z) => [x, z, 0.1] as const)),
};

const floatShape = (x: number, z: number, r = 0.17) => put(boulder(5, r, 1.5 * r, r), x, -0.3 * r, z);

/** A net hangs between two marks, held up by its floats. */
const net: Afloat = {
  form: still([
    [
      together(
        ...Array.from({ length: 11 }, (_, k) =>
          floatShape(0.62 * (k - 5), 0.9 * Math.sin(0.52 * k) - 0.5, k % 5 ? 0.13 : 0.2),
        ),
      ),
      "red",
    ],
    [
      bough(
        Array.from({ length: 12 }, (_, k) => [0.62 * (k - 5.5), 0.02, 0.9 * Math.sin(0.52 * (k - 0.5)) - 0.5] as const),
        0.025,
        0.025,
        3,
      ),
      "cord",
    ],
    [
      together(
        bough(
          [
            [-3.3, -0.3, -0.5],
            [-3.2, 1.9, -0.6],
          ],
          0.045,
          0.035,
          5,
        ),
        bough(
          [
            [3.3, -0.3, -1],
            [3.45, 1.7, -1.05],
          ],
          0.045,
          0.035,
          5,
        ),
      ),
      "drift",
    ],
    [
      together(
        cloth(
          [
            [-3.18, 1.85, -0.58],
            [-2.8, 1.8, -0.5],
            [-2.45, 1.84, -0.55],
          ],
          [
            [-3.2, 1.4, -0.56],
            [-2.85, 1.42, -0.48],
            [-2.6, 1.6, -0.5],
          ],
        ),
        cloth(
          [
            [3.45, 1.65, -1.03],
            [3.85, 1.6, -0.95],
            [4.2, 1.66, -1],
          ],
          [
            [3.42, 1.22, -1],
            [3.8, 1.24, -0.92],
            [4.05, 1.4, -0.95],
          ],
        ),
      ),
      "red",
    ],
  ]),
};

/** Stakes with wattle between them: the tide leads fish into it. */
const weir: Afloat = {
  form: still([
    [
      together(
        ...Array.from({ length: 9 }, (_, k) => {
          const [x, z] = [0.62 * (k - 4), -1.1 + 0.11 * (k - 4) ** 2];
          const high = 1.05 + 0.4 * Math.sin(5.3 * k);
          return bough(
            [
              [x, -0.6, z],
              [x + 0.05 * Math.sin(3 * k), high, z],
            ],
            0.075,
            0.055,
            5,
          );
        }),
      ),
      "drift",
    ],
    [
      together(
        ...[0.12, 0.32, 0.52].map((y, row) =>
          bough(
            Array.from(
              { length: 10 - 2 * row },
              (_, k) =>
                [
                  0.62 * (k - 4.25),
                  y + 0.03 * Math.sin(4 * k),
                  -1.1 + 0.11 * (k - 4.25) ** 2 + 0.08 * (k % 2 ? 1 : -1),
                ] as const,
            ),
            0.05,
            0.05,
            4,
          ),
        ),
      ),
      "soaked",
    ],
    ...gull(-2.48, 0.85, 0.66, 5),
  ]),
  foam: [
    [-2.4, 0.5, 0.12],
    [-1.2, -0.7, 0.15],
    [0.2, -1.1, 0.15],
    [1.4, -0.6, 0.14],
    [2.4, 0.6, 0.12],
  ],
};

/** A cask on a chain, where ships may anchor. */
const buoy: Afloat = {
  form: still([
    [
      put(
        bough(
          [
            [0, -0.4, 0],
            [0, 0.05, 0],
            [0, 0.5, 0],
            [0, 0.75, 0],
          ],
          0.42,
          0.34,
          10,
        ),
        0,
        0,
        0,
        [0.1, 0, 0.16],
      ),
      "red",
    ],
    [
      together(
        put(ropeRing(0.43, 0.045, 0.16), 0, 0, 0, [0.1, 0, 0.16]),
        put(ropeRing(0.4, 0.04, 0.56), 0, 0, 0, [0.1, 0, 0.16]),
      ),
      "cord",
    ],
    [
      put(
        together(
          bough(
            [
              [0, 0.7, 0],
              [0, 2.1, 0],
            ],
            0.045,
            0.035,
            5,
          ),
          bough(
            [
              [0, 0.72, 0],
              [0, 0.79, 0],
            ],
            0.345,
            0.01,
            10,
          ),
        ),
        ...([0, 0, 0] as const),
        [0.1, 0, 0.16],
      ),
      "drift",
    ],
    ...gull(-1.7, -0.08, 1, 0.6),
    ...gull(-2.5, -0.08, 0.3, 1.3),
  ]),
  foam: [[0, 0, 0.4]],
};

/** A tree that some river has brought, roots and all. */
const trunk: Afloat = {
  form: still([
    [
      together(
        bough(
          [
            [-2.3, -0.02, 0.4],
            [-0.8, 0.08, 0.1],
            [0.8, 0.12, -0.1],
            [1.8, 0.18, -0.35],
          ],
          0.13,
          0.27,
          7,
        ),
        ...[0.2, 1.4, 2.5, 3.9, 5.2].map((a) =>
          bough(
            [
              [1.7, 0.2, -0.33],
              [2.1, 0.2 + 0.5 * Math.sin(a), -0.45 + 0.5 * Math.cos(a)],
              [2.2, 0.2 + 0.85 * Math.sin(a), -0.5 + 0.95 * Math.cos(a)],
            ],
            0.11,
            0.025,
            4,
          ),
        ),
        bough(
          [
            [-0.9, 0.1, 0.1],
            [-1.2, 0.75, -0.1],
            [-1.7, 1.05, -0.2],
          ],
          0.08,
          0.025,
          4,
        ),
      ),
      "drift",
    ],
    ...gull(0.2, 0.2, 0, 3),
  ]),
  foam: [[1.9, -0.4, 0.35]],
};

/** Five arms that hold on to a wet rock. */
const starfish = (x: number, y: number, z: number, size: number): BufferGeometry =>
  together(
    ...[0, 1, 2, 3, 4].map((k) => {
      const [c, d] = [Math.cos(1.2566 * k + x), Math.sin(1.2566 * k + x)];
      return bough(
        [
          [x, y, z],
          [x + 0.5 * size * c, y + 0.02, z + 0.5 * size * d],
          [x + size * c, y - 0.05, z + size * d],
        ],
        0.32 * size,
        0.08 * size,
        4,
      );
    }),
  );

/** The reef's own rocks rise from ledges that lie bare at low tide. */
const REEF: readonly Afloat[] = [
  {
    form: still([
      [
        together(
          stone(51, 1.55, 2, 0.1, -0.8, 1.25),
          stone(52, 1.25, 1.15, -1.55, 0, 1),
          stone(53, 1.15, 0.75, 1.6, 0.1, 0.95),
          stone(54, 1.5, 0.32, -0.3, 1.05, 1),
          stone(55, 0.55, 0.4, 2.1, 1.25),
        ),
        "wet",
      ],
      [together(starfish(-0.55, 0.38, 1.25, 0.3), starfish(0.2, 0.36, 1.5, 0.2)), "red"],
      ...gull(0.1, 1.95, -0.8, 2.7),
      ...gull(1.5, 0.72, 0.1, 0.5),
    ]),
    foam: [
      [0, -0.5, 1.7],
      [-1.5, 0.1, 1.2],
      [1.6, 0.2, 1.1],
      [-0.3, 1.05, 1.2],
    ],
  },
  {
    form: still([
      [
        together(
          stone(61, 1.3, 1.5, -0.9, -0.6, 1.1),
          stone(62, 1.05, 2.5, 0.75, -0.7, 0.95),
          stone(63, 1.6, 0.34, 0.6, 0.85, 1.05),
          stone(64, 0.8, 0.55, -1.6, 0.75),
          stone(65, 0.45, 0.3, -0.55, 1.75),
        ),
        "wet",
      ],
      [together(starfish(0.75, 0.4, 1.15, 0.28), starfish(1.35, 0.34, 0.9, 0.18)), "red"],
      ...gull(-0.9, 1.66, -0.5, 3.6),
    ]),
    foam: [
      [-0.9, -0.5, 1.4],
      [0.8, -0.6, 1.1],
      [0.6, 0.85, 1.3],
      [-1.6, 0.75, 0.8],
    ],
  },
];

/** Stones by which one wades out to it. */
const SPIT: readonly Afloat[] = [
  {
    form: still([
      [together(stone(71, 1, 1, 0, 0), stone(72, 0.6, 0.5, 0.95, 0.5), stone(73, 0.35, 0.2, -0.9, 0.6)), "wet"],
    ]),
    foam: [[0, 0, 0.85]],
  },
  {
    form: still([
      [together(stone(74, 0.9, 0.6, 0, 0), stone(75, 0.55, 0.8, -0.7, -0.4), stone(76, 0.4, 0.24, 0.9, 0.5)), "wet"],
      [starfish(0.15, 0.62, 0.2, 0.2), "red"],
    ]),
    foam: [[0, 0, 0.85]],
  },
];

const ALL = [skerry, net, ledges, mast, weir, tooth, trunk, hulk, buoy] as const;

/** What lakes have, too. */
export const LAKE_FORMS = [trunk, weir, skerry, buoy] as const;

/** Metres between two of them: the picture shows some nine to each side. */
const [ACROSS, ALONG] = [15.5, 8];
const SEED = 41201;
const REEF_TURNS = 41131;

const { post, pierEnd, reef, wreck } = COAST_PLACES;

/** Nobody wades so deep, and nothing else needs the water here. */
function openSea(x: number, z: number): boolean {
  if (coastSeabed(x, z) > -1.75 || coastSeabed(x + 2.5, z) > -1.4) return false;
  if (Math.abs(z - post.z) < 8.5 && x > pierEnd.x - 5) return false;
  return distTo(x, z, reef) > reef.r + 5 && distTo(x, z, wreck) > 13;
}

interface Sea {
  things: Placed[];
  /** World metres. Nobody walks here, but who is set down in the sea must not stand in a rock. */
  solid: Circle[];
  marks: WaterMark[];
}

/** Local metres. */
function setDown(sea: Sea, { form, foam = [] }: Afloat, x: number, z: number, size: number): void {
  sea.things.push({ x: COAST.cx + x, z, r: 0, s: size, form });
  for (const [east, south, r] of [...foam, ...(form.solid ?? [])])
    if (r > 0.3) sea.solid.push({ x: COAST.cx + x + size * east, z: z + size * south, r: size * r });
  for (const [east, south, r] of foam)
    sea.marks.push({ kind: "foam", x: x + size * east, z: z + size * south, r: size * r });
}

function fill(): Sea {
  const rng = makeRng(SEED);
  const sea: Sea = { things: [], solid: [], marks: [] };
  const places: (GroundPoint & { kind: number })[] = [];
  for (let row = 0, z = -172; z < 174; row++, z += ALONG) {
    for (let x = -148 + (row % 2) * 0.5 * ACROSS; x < coastlineX(z); x += ACROSS) {
      const [px, pz] = [x + 3 * (rng() - 0.5), z + 2.4 * (rng() - 0.5)];
      const [first, size] = [Math.floor(ALL.length * rng()), 0.92 + 0.24 * rng()];
      // Near the shore there is no room for all of them: whoever stands too far in moves out.
      const at = [0, -2.5, -5].map((out) => px + out).find((out) => openSea(out, pz));
      if (at === undefined || places.some((one) => distTo(at, pz, one) < 8)) continue;
      const near = new Set(places.filter((one) => distTo(at, pz, one) < 27).map(({ kind }) => kind));
      // A net is long, and its marks would stand in the surf.
      const fits = (k: number): boolean => !near.has(k) && (ALL[k] !== net || openSea(at + 5, pz));
      const kind = ALL.map((_, k) => (first + k) % ALL.length).find(fits) ?? first;
      places.push({ x: at, z: pz, kind });
      setDown(sea, ALL[kind]!, at, pz, size);
    }
  }
  return sea;
}

let made: Sea | null = null;

/** The same on every device. Things in world metres, marks in local ones. */
export const seaThings = (): Sea => {
  made ??= fill();
  return made;
};

/** The reef and the way there, where one wades: its rocks are steep, and stop whoever comes. */
export function reefThings(): Sea {
  const rng = makeRng(REEF_TURNS);
  const sea: Sea = { things: [], solid: [], marks: [] };
  for (const [k, { x, z, r }] of REEF_ROCKS.entries())
    setDown(sea, REEF[k % REEF.length]!, reef.x + x, reef.z + z, r / 2.7);
  setDown(sea, { form: { ...upturnedBoat, afloat: true } }, reef.x + 4.6, reef.z - 2.2, 1);
  for (let k = 0; k < 6; k++)
    setDown(sea, SPIT[k % SPIT.length]!, reef.x + 10 + 5 * k + 2 * rng(), reef.z + (k % 2 ? 4 : -4), 1 + 0.3 * rng());
  return sea;
}
