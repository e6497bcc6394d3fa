/** What the cold has kept, and what keeps it off: for the scenes of the peaks and of the waste. */
import type { BufferGeometry } from "three";
import { lerp, TAU } from "../../base/numbers";
import { blanket } from "../../render/geometry/blanket";
import { skirt } from "../../render/geometry/hewn";
import { sphere, turned } from "../../render/geometry/round-shapes";
import { campfire, OWN } from "./flames";
import type { Pieces, Tone, Upright } from "./near-things";
import { firelight, footprints, joined, lying, rut } from "./on-the-ground";
import type { Scene } from "./set-pieces";
import {
  beastSkull,
  blocks,
  bough,
  boulder,
  chunk,
  cloth,
  hanging,
  needles,
  type Point,
  panel,
  planks,
  post,
  put,
  sewnStar,
  together,
} from "./set-shapes";

/** What is as bright in one land as in the other. Each has its own white, fir, timber, ice, rock, bone, steel and print. */
export const WARM_TONES: { readonly [name: string]: Tone } = {
  fire: OWN,
  lamp: { side: [3.8, 2.1, 0.7], top: [3.9, 2.4, 0.9] },
  glow: { side: [2.9, 1.5, 0.75], top: [2.9, 1.5, 0.75], drift: true },
  hide: { side: [0.6, 0.38, 0.24], top: [0.92, 0.6, 0.38], bend: [0.2, 0.8] },
  pelt: { side: [0.42, 0.25, 0.16], top: [0.66, 0.41, 0.26], bend: [0.2, 0.8] },
  red: { side: [0.95, 0.16, 0.13], top: [1.2, 0.26, 0.2] },
  ochre: { side: [1.5, 0.95, 0.36], top: [1.7, 1.1, 0.45] },
  blue: { side: [0.2, 0.42, 0.85], top: [0.28, 0.55, 1.05] },
  board: { side: [0.42, 0.28, 0.18], top: [0.95, 0.68, 0.46], bend: [0.3, 0.9] },
  "dark wood": { side: [0.3, 0.22, 0.17], top: [0.5, 0.37, 0.28] },
  dark: { side: [0.1, 0.1, 0.13], top: [0.12, 0.12, 0.16] },
};

/** Snow and hides have no grain: read from so far away, the stone's picture is its mean colour. */
function smooth(...shapes: BufferGeometry[]): BufferGeometry {
  const shape = together(...shapes);
  const { position, uv } = shape.attributes;
  for (let i = 0; i < position!.count; i++) uv!.setXY(i, 900 * position!.getX(i), 900 * position!.getZ(i));
  return shape;
}

/** A log or a roll that lies from west to east, closed at both ends. */
const log = (r: number, long: number, sides = 9): BufferGeometry =>
  turned(sides, 2, [0.001, -0.5 * long], [r, -0.5 * long], [0.96 * r, 0.5 * long], [0.001, 0.5 * long]).rotateZ(
    0.5 * Math.PI,
  );

/** Snow on a roof: nearly as square as what it lies on, and round at its rim. Half-widths. */
function pillow(wide: number, high: number, deep: number): BufferGeometry {
  const shape = sphere(1, 20, 8);
  const { position } = shape.attributes;
  const square = (t: number): number => Math.sign(t) * Math.abs(t) ** 0.45;
  for (let i = 0; i < position!.count; i++)
    position!.setXYZ(i, wide * square(position!.getX(i)), high * position!.getY(i), deep * square(position!.getZ(i)));
  shape.computeVertexNormals();
  return shape;
}

/** Snow that the wind has heaped against a thing's foot, which is so wide and so deep. Half-widths. */
const bank = (x: number, z: number, seed: number): Pieces[number] => [
  skirt({ x, z, wide: 0.7, high: 0.17, seed, shade: 0.85, snow: true }),
  "bank",
];

const ball = (r: number, x: number, y: number, z: number, squash = 1): BufferGeometry =>
  sphere(r, 9, 6).scale(1, squash, 1).translate(x, y, z);

/** A fir's boughs keep the snow off: round its foot lies a hollow in blue shade, with a rim that the sun reaches. */
export const FIR_HOLLOW: Upright = {
  pieces: [
    [
      Object.assign(
        lying(
          (
            [
              [0, 0, 0.62, 0.9],
              [0.9, 0, 0.68, 0.8],
              [1.4, 0.04, 0.84, 0.6],
              [1.7, 0.1, 1.1, 0.5],
              [2.2, 0, 1, 0],
            ] as const
          ).map(([out, up, light, strength]) =>
            Array.from({ length: 11 }, (_, k) => {
              const a = (-TAU * k) / 10;
              const far = out * (1 + 0.13 * Math.sin(3 * a) + 0.08 * Math.sin(5 * a));
              const paint = [light ** 1.4, light, light ** 0.6, strength] as const;
              return [[far * Math.cos(a), 0.03 + up, far * Math.sin(a)], paint] as const;
            }),
          ),
        ),
        { name: "skirt" },
      ),
      "bank",
    ],
  ],
  ...{ reach: 0, bulk: { wide: 0, high: 0, middle: 0, rest: 1 } },
};

/** A young fir as the kit has it; where that is missing, a plain one. */
export const fir = (kind: "a" | "b" | "c", high: number): Upright => ({
  pieces: [
    [post(0.36 * high, 0.045 * high, 0, 5), "timber"],
    [turned(7, 2, [0.3 * high, 0.25 * high], [0.01, high]), "fir"],
  ],
  kit: { name: "ice", model: `pinheiro_neve_${kind}`, size: high / 7.8, foot: FIR_HOLLOW },
  ...{ needles: true, reach: 0.24 * high },
});

/** A tent of hides over a ridge pole, open to the south: sewn in three lengths, pegged down, and under snow. */
export const tent = (): Pieces => {
  const [high, wide, long] = [1.75, 1.2, 1.25];
  /** A point of one slope: from the ridge down, and from the back to the door. */
  const slope = (s: number, t: number, z: number): Point => {
    // Between its pegs the hem is drawn up, and the hides sag between the poles.
    const hem = t === 1 ? 0.12 * Math.abs(Math.sin(1.5 * Math.PI * (z / long + 1))) : 0;
    return [
      s * (wide * t ** 1.15 + 0.02 - 0.5 * hem),
      lerp(high, 0.02, t) - 0.13 * Math.sin(Math.PI * t) - 0.05 * (1 - (z / long) ** 2) * (1 - t) + hem,
      z * (1 + 0.08 * t),
    ];
  };
  const side = (s: number, from: number, to: number): BufferGeometry[] =>
    [0, 0.4, 0.75].map((t, i, all) => {
      const at = [0, 0.25, 0.5, 0.75, 1].map((k) => long * lerp(from, to, k));
      return panel(
        at.map((z) => slope(s, t, z)),
        at.map((z) => slope(s, all[i + 1] ?? 1, z)),
      );
    });
  const both = (from: number, to: number): BufferGeometry => smooth(...side(1, from, to), ...side(-1, from, to));
  const seam = (z: number): BufferGeometry[] =>
    [1, -1].map((s) =>
      bough(
        [0, 0.3, 0.65, 1].map((t): Point => {
          const [x, y] = slope(s, t, long * z);
          return [x + 0.02 * s, y + 0.025, long * z];
        }),
        0.028,
        0.028,
        4,
      ),
    );
  const pole = (s: number, z: number): BufferGeometry =>
    bough(
      [
        [s * (wide + 0.02), -0.1, z],
        [-s * 0.26, high + 0.42, z],
      ],
      0.055,
      0.04,
      5,
    );
  const rope = (s: number, z: number): BufferGeometry =>
    bough(
      [
        [s * 0.1, high, z],
        [s * (wide + 0.5), 0.22, 1.2 * z],
      ],
      0.018,
      0.018,
      3,
    );
  /** It leans away from the pull, in snow that was trodden firm. */
  const peg = (s: number, z: number): BufferGeometry =>
    bough(
      [
        [s * (wide + 0.38), -0.12, 1.17 * z],
        [s * (wide + 0.53), 0.32, 1.21 * z],
      ],
      0.045,
      0.04,
      5,
    );
  const drift = (s: number): BufferGeometry =>
    put(pillow(0.42, 0.1, 0.86 * long), s * 0.36, high - 0.5, -0.08, [0, 0, -s * 0.98]);
  return [
    [both(-1, -0.3), "hide"],
    [both(-0.3, 0.35), "pelt"],
    [both(0.35, 1), "hide"],
    [
      smooth(
        panel(
          [
            [-0.02, high - 0.04, -long],
            [0.02, high - 0.04, -long],
          ],
          [
            [-wide, 0, -long],
            [wide, 0, -long],
          ],
        ),
        // One half of the door is tied back.
        panel(
          [
            [0.03, high - 0.08, long],
            [0.16, high - 0.3, long + 0.03],
          ],
          [
            [0.5, 0.02, long + 0.1],
            [1.2, 0.02, long + 0.04],
          ],
        ),
      ),
      "pelt",
    ],
    [
      together(
        panel(
          [
            [-0.02, high - 0.12, 0.72 * long],
            [0.02, high - 0.12, 0.72 * long],
          ],
          [
            [-wide + 0.06, 0, 0.72 * long],
            [wide - 0.06, 0, 0.72 * long],
          ],
        ),
        ...seam(-0.3),
        ...seam(0.35),
        ...[1, -1].flatMap((s) => [rope(s, long), rope(s, -long)]),
      ),
      "dark",
    ],
    [
      together(
        ...[1.04 * long, -1.04 * long].flatMap((z) => [pole(1, z), pole(-1, z)]),
        ...[long, -long].flatMap((z) => [peg(1, z), peg(-1, z)]),
        bough(
          [
            [0, high + 0.03, -long - 0.3],
            [0, high + 0.03, long + 0.3],
          ],
          0.05,
          0.05,
          5,
        ),
      ),
      "timber",
    ],
    [smooth(drift(1), drift(-1), pillow(0.2, 0.12, 0.9 * long).translate(0, high + 0.02, -0.05)), "white"],
  ];
};

/** A man in harness who knelt down in the storm, his hands on his sword. */
export function frozenKnight(): Upright {
  const limb = (r: number, thin: number, ...points: Point[]): BufferGeometry => bough(points, r, thin, 6);
  const body = together(
    turned(9, 2, [0.3, 0.42], [0.27, 0.62], [0.36, 0.98], [0.33, 1.14], [0.14, 1.24], [0.1, 1.3]),
    // The front knee is up, the other on the ground.
    limb(0.14, 0.12, [0.15, 0.52, 0], [0.24, 0.6, 0.48], [0.25, 0.56, 0.52]),
    limb(0.11, 0.1, [0.25, 0.58, 0.5], [0.25, 0, 0.44], [0.25, -0.02, 0.46]),
    limb(0.14, 0.12, [-0.16, 0.5, 0], [-0.25, 0.1, 0.26], [-0.25, 0.08, -0.4]),
    limb(0.1, 0.08, [0.38, 1.08, 0], [0.43, 0.82, 0.3], [0.06, 0.92, 0.6]),
    limb(0.1, 0.08, [-0.38, 1.08, 0], [-0.44, 0.82, 0.3], [-0.06, 0.88, 0.6]),
    ball(0.17, 0.39, 1.12, 0, 0.85),
    ball(0.17, -0.39, 1.12, 0, 0.85),
  );
  const helm = put(
    turned(8, 2, [0.15, 0], [0.185, 0.12], [0.18, 0.26], [0.11, 0.38], [0.01, 0.42]),
    ...([0, 1.27, 0.08] as const),
    [0.35, 0, 0],
  );
  const sword = planks(
    [0.1, 1.02, 0.035, 0, 0.36, 0.62],
    [0.5, 0.07, 0.08, 0, 0.86, 0.62],
    [0.06, 0.26, 0.06, 0, 1, 0.62],
    [0.12, 0.1, 0.1, 0, 1.15, 0.62],
  );
  const cape = cloth(
    [
      [-0.34, 1.2, -0.12],
      [0, 1.26, -0.16],
      [0.34, 1.2, -0.12],
    ],
    [
      [-0.62, 0.1, -0.5],
      [-0.05, 0.08, -0.85],
      [0.55, 0.1, -0.55],
    ],
  );
  return {
    rare: true,
    pieces: [
      [together(body, helm), "steel"],
      [sword, "steel"],
      [
        put(
          planks([0.2, 0.035, 0.03, 0, 0.2, 0.175], [0.03, 0.15, 0.03, 0, 0.11, 0.185]),
          ...([0, 1.27, 0.08] as const),
          [0.35, 0, 0],
        ),
        "dark",
      ],
      [cape, "red"],
      bank(0.5, 0.55, 3),
      [smooth(ball(0.13, 0.37, 1.24, -0.04, 0.35), ball(0.13, -0.37, 1.24, -0.04, 0.35)), "white"],
    ],
    reach: 0.7,
  };
}

/** A trapper's cabin of logs. Snow lies half a metre deep on its roof, and somebody has lit a lamp. */
export const cabin = (): Upright => {
  const [w, d, eaves, ridge] = [1.8, 1.45, 1.72, 2.74];
  const [over, before] = [0.34, 0.42];
  const roofAt = (z: number): number => ridge - (Math.abs(z) * (ridge - eaves)) / d;
  const beam = (x: number, y: number, z: number, long: number, turn = 0): BufferGeometry =>
    put(log(0.145, long, 7), x, y, z, [0, turn, 0]);
  const walls = together(
    ...[0, 1, 2, 3, 4, 5, 6].flatMap((k) => [
      beam(0, 0.1 + 0.26 * k, d, 2 * w + 0.42),
      beam(0, 0.1 + 0.26 * k, -d, 2 * w + 0.42),
    ]),
    // Under the eaves no end may look out of the roof.
    ...[0, 1, 2, 3, 4, 5].flatMap((k) =>
      [-w, w].map((x) => beam(x, 0.23 + 0.26 * k, 0, 2 * d + (k > 3 ? 0.1 : 0.42), 0.5 * Math.PI)),
    ),
  );
  const gable = (x: number): BufferGeometry =>
    panel(
      [
        [x, ridge - 0.06, -0.01],
        [x, ridge - 0.06, 0.01],
      ],
      [
        [x, eaves, -d],
        [x, eaves, d],
      ],
    );
  const slope = (side: number): BufferGeometry =>
    panel(
      [-1, 1].map((x): Point => [x * (w + over), ridge, 0]),
      [-1, 1].map((x): Point => [x * (w + over), roofAt(d + before), side * (d + before)]),
    );
  const front = d + 0.15;
  const roof = (x: number, z: number): number =>
    Math.abs(x) < w + over && Math.abs(z) < d + before ? roofAt(z) + 0.02 : 0;
  return {
    rare: true,
    built: true,
    pieces: [
      [walls, "log wall"],
      [
        together(
          gable(-w),
          gable(w),
          slope(1),
          slope(-1),
          planks([0.86, 1.42, 0.08, -0.72, 0.72, front], [0.72, 0.62, 0.06, 0.72, 1.02, front]),
          // Where the roof gives way one looks at the floor, a bed and a table.
          planks(...[-1, 0, 1].map((k) => [2 * w, 0.3, 0.9, 0, 0.22, 0.92 * k] as const)),
          planks([0.9, 0.06, 0.7, 0.7, 0.72, 0.3], [0.1, 0.6, 0.1, 0.7, 0.4, 0.3], [0.9, 0.4, 1.9, -1.15, 0.3, -0.3]),
        ),
        "board",
      ],
      [
        planks(
          ...([-0.26, 0, 0.26] as const).map((x) => [0.03, 1.3, 0.04, x - 0.72, 0.7, front + 0.04] as const),
          ...([0.62, 0.82] as const).map((y) => [0.74, 0.07, 0.05, -0.72, 1.6 * y - 0.7, front + 0.05] as const),
        ),
        "dark wood",
      ],
      [planks(...([0.56, 0.88] as const).map((x) => [0.25, 0.44, 0.04, x, 1.02, front + 0.04] as const)), "lamp"],
      // A chimney, and a ladder that leans on the eaves.
      [blocks([0.66, 1.7, 0.66, -0.95, 2.7, -0.4], [0.8, 0.16, 0.8, -0.95, 3.5, -0.4]), "rock"],
      [planks([0.4, 0.03, 0.4, -0.95, 3.6, -0.4]), "dark"],
      [
        together(
          ...[0.98, 1.42].map((x) =>
            bough(
              [
                [x, -0.1, front + 1],
                [x, 2.5, front - 0.05],
              ],
              0.05,
              0.045,
              5,
            ),
          ),
          planks(
            ...[0, 1, 2, 3, 4, 5].map((k) => [0.5, 0.06, 0.06, 1.2, 0.3 + 0.38 * k, front + 0.85 - 0.154 * k] as const),
          ),
        ),
        "dark wood",
      ],
      [blanket({ high: roof, half: w + over, cell: 0.25, thick: 0.34, seed: 4 }), "white"],
      [planks([0.86, 0.14, 1.4, -1.15, 0.54, -0.05]), "red"],
      bank(1.7, 1.4, 5),
      [
        footprints([
          [-0.7, 0, d + 0.7],
          [-0.4, 0, d + 2],
          [0.6, 0, d + 3.4],
          [0.8, 0, d + 5],
        ]),
        "print",
      ],
    ],
    bulk: { wide: 1.9, high: 3, middle: 1.5, rest: 1 },
    reach: 1.9,
    clear: 2.3,
  };
};

const CLOTHS = ["red", "white", "ochre", "blue"] as const;

/** Flags that pray with every gust, on a line between two poles. */
export const prayerFlags = (): Upright => {
  const [left, right] = [-1.9, 1.9];
  const lineAt = (t: number): Point => [lerp(left, right, t), lerp(2.5, 2.2, t) - 1.9 * t * (1 - t), 0.5 * t * (1 - t)];
  const flags = Array.from({ length: 9 }, (_, k) => {
    const [from, to] = [lineAt(0.035 + 0.105 * k), lineAt(0.118 + 0.105 * k)];
    const drop = 0.5 + 0.07 * ((k * 5) % 3);
    const gust = 0.16 + 0.08 * ((k * 7) % 3);
    const hem = ([x, y, z]: Point, more: number): Point => [x + 0.06, y - drop + more, z + gust];
    return cloth([from, to], [hem(from, 0.04 * (k % 2)), hem(to, 0)]);
  });
  return {
    pieces: [
      [
        together(
          put(post(2.6, 0.085, -0.03), left, 0, 0),
          put(post(2.3, 0.08, 0.04), right, 0, 0),
          bough([0, 0.25, 0.5, 0.75, 1].map(lineAt), 0.018, 0.018, 3),
        ),
        "timber",
      ],
      ...CLOTHS.map((tone, i) => [together(...flags.filter((_, k) => k % 4 === i)), tone] as const),
      [
        together(
          ...[left, right].flatMap((x, i) =>
            [0, 1, 2, 3, 4].map((k) =>
              put(
                chunk(90 + 5 * i + k, 0.24, 0.26, 0.2),
                x + 0.26 * Math.cos(1.26 * k + i),
                0,
                0.26 * Math.sin(1.26 * k + i),
              ),
            ),
          ),
        ),
        "rock",
      ],
    ],
    reach: 0.3,
    solid: [
      [-1.9, 0, 0.35],
      [1.9, 0, 0.35],
    ],
  };
};

/** A sledge that somebody had to leave, still packed. */
export const sledge = (): Upright => {
  const deck = 0.62;
  const [back, front] = [-1.35, 0.95];
  /** A runner, and the rail above it into which it bends back. */
  const runner = (z: number): BufferGeometry =>
    bough(
      [
        [back - 0.25, 0.22, z],
        [0.9, 0.22, z],
        [1.4, 0.32, z],
        [1.66, 0.6, z],
        [1.56, 0.9, z],
        [1.25, 0.9, z],
        [front, deck + 0.06, z],
        [back, deck + 0.06, z],
      ],
      0.075,
      0.065,
      6,
    );
  const across = (x: number, y: number, r = 0.055): BufferGeometry =>
    bough(
      [
        [x, y, -0.52],
        [x, y, 0.52],
      ],
      r,
      r,
      6,
    );
  const strap = (x: number): BufferGeometry =>
    bough(
      [
        [x, deck, 0.54],
        [x, deck + 0.34, 0.54],
        [x, deck + 0.64, 0.36],
        [x, deck + 0.7, 0],
        [x, deck + 0.64, -0.36],
        [x, deck, -0.54],
      ],
      0.035,
      0.035,
      4,
    );
  return {
    rare: true,
    built: true,
    pieces: [
      [
        together(
          runner(-0.5),
          runner(0.5),
          planks(...Array.from({ length: 7 }, (_, k) => [0.32, 0.08, 1.16, -1.18 + 0.335 * k, deck, 0] as const)),
          planks(...[-1.05, -0.1, 0.8].flatMap((x) => [-0.5, 0.5].map((z) => [0.1, 0.42, 0.1, x, 0.4, z] as const))),
          across(1.56, 0.9),
          // Where one pushes.
          ...[-0.5, 0.5].map((z) =>
            bough(
              [
                [back + 0.1, deck, z],
                [back - 0.28, 1.42, z],
              ],
              0.055,
              0.05,
              5,
            ),
          ),
          across(back - 0.28, 1.42),
          across(back - 0.08, 1, 0.04),
        ),
        "board",
      ],
      [smooth(pillow(0.82, 0.36, 0.46).translate(-0.4, deck + 0.3, 0)), "hide"],
      [
        together(
          strap(-0.85),
          strap(-0.05),
          // The rope by which it was drawn still lies before it.
          bough(
            [
              [1.6, 0.88, 0.3],
              [2.1, 0.2, 0.25],
              [2.7, 0.14, 0.5],
              [3.1, 0.14, 0.2],
            ],
            0.03,
            0.03,
            4,
          ),
        ),
        "dark",
      ],
      [put(log(0.2, 1.02, 12), ...([0.66, deck + 0.24, 0] as const), [0, 0.5 * Math.PI, 0]), "red"],
      [smooth(pillow(0.36, 0.12, 0.36).translate(-0.45, deck + 0.66, -0.02)), "white"],
      [
        joined([
          rut([
            [-1.4, 0, 0.48],
            [-2.6, 0, 0.4],
            [-4, 0, 0.05],
            [-5.4, 0, -0.6],
          ]),
          rut([
            [-1.4, 0, -0.48],
            [-2.6, 0, -0.56],
            [-4, 0, -0.9],
            [-5.2, 0, -1.5],
          ]),
          footprints([
            [1.8, 0, 0.1],
            [3.2, 0, 0.6],
            [4.8, 0, 0.5],
          ]),
        ]),
        "print",
      ],
    ],
    reach: 0.9,
    solid: [
      [-1, 0, 0.6],
      [0, 0, 0.6],
      [0.9, 0, 0.55],
    ],
    clear: 1.6,
  };
};

/** A lantern beside the way. Whoever lights it comes home. */
export const wayLantern = (): Upright => {
  const [x, y, z] = [0.62, 1.62, 0.06];
  return {
    pieces: [
      [
        together(
          post(2.65, 0.12, 0.02, 7),
          bough(
            [
              [-0.05, 2.2, 0],
              [0.35, 2.4, 0.02],
              [x, 2.34, z],
            ],
            0.06,
            0.045,
            5,
          ),
          bough(
            [
              [0.04, 1.85, 0],
              [0.34, 2.36, 0.02],
            ],
            0.04,
            0.035,
            4,
          ),
        ),
        "timber",
      ],
      [
        together(
          ...[0, 1, 2, 3].map((k) => {
            const [c, s] = [0.17 * Math.cos(1.571 * k + 0.785), 0.17 * Math.sin(1.571 * k + 0.785)];
            return bough(
              [
                [x + c, y, z + s],
                [x + c, y + 0.4, z + s],
              ],
              0.022,
              0.022,
              3,
            );
          }),
          turned(4, 2, [0.22, 0], [0.22, 0.05], [0.1, 0.06]).translate(x, y - 0.03, z),
          turned(4, 2, [0.28, 0.38], [0.1, 0.56], [0.03, 0.72]).translate(x, y, z),
        ),
        "dark",
      ],
      [turned(6, 2, [0.07, 0.03], [0.14, 0.12], [0.13, 0.3], [0.03, 0.38]).translate(x, y, z), "lamp"],
      [smooth(ball(0.17, 0.05, 2.72, 0, 0.6), ball(0.16, x, y + 0.6, z, 0.5)), "white"],
      [firelight(2.5, 0.7, 0.5), "glow"],
    ],
    reach: 0.3,
    clear: 1.1,
  };
};

/** The edges of a flag in the storm, above and below. */
const CAIRN_FLAG = [
  [
    [0.08, 2.7, 0.02],
    [0.32, 2.6, 0.12],
    [0.58, 2.6, 0.02],
    [0.78, 2.46, 0.08],
  ],
  [
    [0.07, 2.08, 0.03],
    [0.3, 1.94, 0.18],
    [0.52, 1.98, 0.08],
    [0.66, 1.8, 0.14],
  ],
] as const;

/** Round stones on one another under a cap of snow, with a red flag that one sees from far away. */
export const flaggedCairn = (seed: number): Upright => {
  const rows = [
    [0.78, 0.02, 0.46],
    [0.6, 0.4, 0.4],
    [0.45, 0.74, 0.34],
    [0.3, 1.02, 0.28],
  ] as const;
  return {
    pieces: [
      [
        together(
          ...rows.map(([r, y, high], k) =>
            put(boulder(seed + k, r, high, 0.85 * r, 7), 0.05 * (k % 2), y, 0, [0, 2 * k, 0]),
          ),
        ),
        "rock",
      ],
      [
        bough(
          [
            [0, 1.1, 0],
            [0.03, 1.9, 0],
            [0.08, 2.75, 0],
          ],
          0.05,
          0.035,
          5,
        ),
        "timber",
      ],
      [cloth(...CAIRN_FLAG, { torn: 0.2 }), "red"],
      [sewnStar(hanging(...CAIRN_FLAG), 0.42, 0.42, 6, 0.17, 0.07), "white"],
      [smooth(ball(0.26, 0.05, 1.26, 0, 0.4)), "white"],
      bank(0.6, 0.55, seed),
    ],
    reach: 0.7,
  };
};

/** The skull of a beast that nobody living has seen, as high as a man. */
export const giantSkull = (): Upright => ({
  rare: true,
  pieces: [[put(beastSkull("aurochs", true), 0, 0.95, 0.1, [-0.3, 0.12, 0.08], 2.7), "bone"], bank(0.9, 0.55, 11)],
  reach: 0.85,
});

/** Where somebody waits out the night: a tent, a fire before it, a log to sit on, and the prints of who came. */
export const camp = (): Scene => [
  [{ pieces: tent(), reach: 1.15, clear: 1.9, built: true }, -0.9, -0.9, 1, 0.6],
  [{ pieces: campfire("rock", "dark", "glow"), reach: 0.5, clear: 1.7 }, 0.9, 0.7],
  [{ pieces: seat(), reach: 0 }, 2.1, 0.1],
];

/** A log on two billets, with its upper side hewn flat. */
const seat = (): Pieces => [
  [
    together(
      put(log(0.21, 1.5), 0, 0.4, 0, [0, 1.2, 0]),
      ...[-0.5, 0.5].map((t) => put(log(0.13, 0.6, 6), t * Math.cos(1.2), 0.13, -t * Math.sin(1.2), [0, 2.77, 0])),
    ),
    "dark wood",
  ],
  [put(planks([1.4, 0.06, 0.3, 0, 0, 0]), 0, 0.6, 0, [0, 1.2, 0]), "board"],
  [
    together(
      ...[-1, 1].map((end) =>
        put(
          turned(9, 2, [0.19, 0], [0.001, 0.01])
            .rotateZ(-0.5 * Math.PI * end)
            .translate(0.752 * end, 0, 0),
          0,
          0.4,
          0,
          [0, 1.2, 0],
        ),
      ),
    ),
    "board",
  ],
  [
    footprints([
      [-0.5, 0, 1.2],
      [0.6, 0, 2.2],
      [2.2, 0, 2.9],
      [4, 0, 3],
    ]),
    "print",
  ],
];

/** Crystals that have grown through the snow, and the small ones beside them. */
export const crystals = (): readonly [tall: Upright, small: Upright] => [
  { pieces: [[smooth(needles(3, 7, 2.3)), "ice"], bank(0.75, 0.65, 3)], reach: 0.75 },
  { pieces: [[smooth(needles(9, 4, 0.9)), "ice"], bank(0.35, 0.3, 9)], reach: 0 },
];
