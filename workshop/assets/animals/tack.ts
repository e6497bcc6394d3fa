type Point = readonly [x: number, y: number, z: number];

/** What an animal with a master wears, in metres. */
export interface Tack {
  /** The middle of the seat, how large the saddle is, and how far down its cloth hangs. */
  at: number;
  wide: number;
  low: number;
  dye: string;
  /** Where the girth ends, for birds: it would run on down their legs. */
  girth?: number;
  /** How thick the wool is on which it lies. */
  over?: number;
  /** Straps round the body: a point of each, the way along which it is thin, half its width, and how far it reaches. */
  bands?: readonly (readonly [Point, Point, number, number])[];
  reins?: readonly (readonly Point[])[];
  rings?: readonly Point[];
  triangles: number;
}

const HORSE: Tack = {
  at: 0,
  wide: 1,
  low: 0.86,
  dye: "#8a2c22",
  bands: [
    [[0, 1.5, 1.29], [0, -0.42, 0.9], 0.016, 0.16],
    [[0, 1.72, 1.07], [0, -0.25, 0.97], 0.015, 0.24],
    [[0, 1.0, 0.6], [0, 0.93, 0.36], 0.02, 0.6],
  ],
  rings: [[0.062, 1.4, 1.335]],
  reins: [
    [
      [0.066, 1.4, 1.335],
      [0.075, 1.5, 1.235],
      [0.09, 1.62, 1.12],
      [0.088, 1.78, 1.05],
    ],
    [
      [0.068, 1.39, 1.33],
      [0.13, 1.24, 1.05],
      [0.19, 1.27, 0.74],
      [0.17, 1.44, 0.42],
      [0.05, 1.5, 0.23],
    ],
  ],
  triangles: 960,
};

export const TACKS: Readonly<Record<string, Tack | undefined>> = {
  horse: HORSE,
  warhorse: { ...HORSE, dye: "#4a2430" },
  nightmare: { ...HORSE, dye: "#3a3148" },
  buffalo: {
    at: -0.12,
    wide: 1.05,
    low: 0.78,
    dye: "#8a6426",
    bands: [[[0, 0.78, 1.27], [0, -0.55, 0.83], 0.018, 0.24]],
    triangles: 900,
  },
  llama: {
    at: 0,
    wide: 0.82,
    low: 0.82,
    over: 0.026,
    dye: "#256b74",
    bands: [
      [[0, 1.69, 0.7], [0, -0.2, 0.98], 0.011, 0.1],
      [[0, 1.72, 0.585], [0, -0.1, 0.99], 0.011, 0.13],
    ],
    triangles: 900,
  },
  ema: { at: -0.04, wide: 0.78, low: 0.92, over: 0.03, girth: 0.9, dye: "#8a5a24", triangles: 800 },
  griffin: {
    at: 0.12,
    wide: 0.92,
    low: 0.8,
    dye: "#34488c",
    bands: [[[0, 1.05, 0.62], [0, 0.9, 0.42], 0.022, 0.6]],
    triangles: 900,
  },
};
