/** Boats as their builders made them, and as the sea has left them: planks that lap over one another, on ribs. */
import { BufferGeometry, Float32BufferAttribute } from "three";
import { lerp } from "../../../base/numbers";
import type { Upright } from "../near-things";
import { bough, panel, planks, put, ropeRing, together } from "../set-shapes";

type Point = readonly [x: number, y: number, z: number];
/** Where the hull's skin lies: from stern (−1) to stem (1), and from the keel (0) to the rail (1). */
type Hull = (along: number, up: number, side: number) => Point;

interface Planking {
  side: 1 | -1;
  /** How many planks lie between keel and rail, and which of them are meant. */
  of: number;
  planks: readonly number[];
  /** Where a plank begins and ends. */
  from(plank: number): number;
  to(plank: number): number;
}

const PIECES = 7;

/** The planks of one side, seen from outside and from inside. Each throws a line of shade on the next. */
function planking(hull: Hull, { side, of, planks: meant, from, to }: Planking): BufferGeometry {
  const [position, normal, uv, color, index]: [number[], number[], number[], number[], number[]] = [[], [], [], [], []];
  // A boat that lies on its rail shows its other side.
  const outside = side * Math.sign(hull(0, 1, side)[1] - hull(0, 0, side)[1]);
  for (const plank of meant) {
    for (const inside of [false, true]) {
      const first = position.length / 3;
      for (let i = 0; i <= PIECES; i++) {
        const t = lerp(from(plank), to(plank), i / PIECES);
        const low = hull(t, plank / of, side);
        const high = hull(t, (plank + 1) / of, side);
        const [dy, dz] = [high[1] - low[1], high[2] - low[2]];
        const long = Math.hypot(dy, dz) || 1;
        // Away from the middle of the boat.
        const [ny, nz] = [(-outside * dz) / long, (outside * dy) / long];
        const way = inside ? -1 : 1;
        for (const [k, [x, y, z]] of [low, high].entries()) {
          const out = (k ? 0.035 : 0) - (inside ? 0.05 : 0);
          position.push(x, y + out * ny, z + out * nz);
          normal.push(0.12 * t * way, way * ny, way * nz);
          uv.push(0.5 * x, 0.35 * k + 0.4 * plank);
          const light = (inside ? 0.5 : 1) * (k ? 1.12 : 0.62) * (0.88 + 0.24 * Math.abs(Math.sin(5 * plank + side)));
          color.push(light, light, light);
        }
        if (i === PIECES) continue;
        const [a, b, c, d] = [0, 1, 2, 3].map((k) => first + 2 * i + k) as [number, number, number, number];
        if (outside > 0 === inside) index.push(a, b, c, c, b, d);
        else index.push(a, c, b, c, d, b);
      }
    }
  }
  const shape = new BufferGeometry();
  for (const [name, list] of Object.entries({ position, normal, uv, color }))
    shape.setAttribute(name, new Float32BufferAttribute(list, name === "uv" ? 2 : 3));
  return shape.setIndex(index);
}

const rib = (hull: Hull, at: number, side: number, to = 1, thick = 0.06): BufferGeometry =>
  bough(
    [0, 0.35, 0.7, 1].map((up) => {
      const [x, y, z] = hull(at, up * to, side);
      return [x, y - 0.02, 0.93 * z] as const;
    }),
    thick,
    0.8 * thick,
    4,
  );

/** Keel up, rail on the ground. */
const turnedOver: Hull = (t, up, side) => {
  const wide = 0.98 * (1 - Math.abs(t) ** 2.4) ** 0.75;
  const keel = 1.12 - 0.22 * t ** 4;
  const a = 0.5 * Math.PI * up;
  return [2.15 * t, lerp(0.16 + 0.3 * t ** 4, keel, Math.cos(a) ** 0.85), side * wide * Math.sin(a) ** 0.9];
};

const whole = { from: () => -1, to: () => 1 };

/** Afloat, and open to the rain. */
const rowed: Hull = (t, up, side) => {
  const wide = 0.7 * (1 - Math.abs(t) ** 2.6) ** 0.7;
  return [1.85 * t * (0.9 + 0.1 * up), lerp(0.02 + 0.24 * t ** 4, 0.52 + 0.26 * t * t, up), side * wide * up ** 0.45];
};

const RAIL = [-1, -0.85, -0.6, -0.3, 0, 0.3, 0.6, 0.85, 1] as const;

/** A rowing boat, 3.7 m long: its planks with a floor over the bilge, and its rails, ribs and thwarts. */
export function rowingHull(): { hull: BufferGeometry; wood: BufferGeometry } {
  const inside = (side: number, y: number): Point[] =>
    RAIL.map((t) => {
      const [x, , z] = rowed(0.94 * t, 0.62, side);
      return [x, y + 0.16 * t ** 4, 0.97 * z];
    });
  const boards = [-1, -0.5, 0, 0.5].map((from) => {
    const [a, b] = [inside(1, 0.25), inside(1, 0.25)].map((line, k) =>
      line.map(([x, y, z]): Point => [x, y, z * (from + (k ? 0.47 : 0))]),
    ) as [Point[], Point[]];
    return panel(a, b);
  });
  const thwart = (t: number): BufferGeometry => {
    const [x, , z] = rowed(t, 0.8, 1);
    return planks([0.27, 0.06, 2 * z, x, 0.46, 0]);
  };
  return {
    hull: together(
      ...([1, -1] as const).map((side) => planking(rowed, { ...whole, side, of: 3, planks: [0, 1, 2] })),
      ...boards,
    ),
    wood: together(
      ...[1, -1].map((side) =>
        bough(
          RAIL.map((t) => rowed(t, 1, side)),
          0.05,
          0.05,
          5,
        ),
      ),
      thwart(-0.42),
      thwart(0.3),
    ),
  };
}

/** Somebody's boat for the winter. */
export const upturnedBoat: Upright = {
  built: true,
  pieces: [
    [
      together(
        planking(turnedOver, { ...whole, side: 1, of: 5, planks: [0, 1, 2, 3] }),
        planking(turnedOver, { ...whole, side: -1, of: 5, planks: [0, 1, 2, 3] }),
      ),
      "bleached",
    ],
    [
      together(
        planking(turnedOver, { ...whole, side: 1, of: 5, planks: [4] }),
        planking(turnedOver, { ...whole, side: -1, of: 5, planks: [4] }),
      ),
      "signal",
    ],
    [
      together(
        bough(
          [-1.04, -0.8, -0.3, 0.3, 0.8, 1.04].map((t) => {
            const [x, y] = turnedOver(Math.max(-1, Math.min(1, t)), 0, 1);
            return [x * (Math.abs(t) > 1 ? 1.03 : 1), Math.abs(t) > 1 ? 0.35 : y + 0.03, 0] as const;
          }),
          0.075,
          0.075,
          5,
        ),
        put(planks([1.5, 0.16, 0.16, 0, 0, 0]), -1.2, 0.1, 0.95, [0, 0.35, 0]),
      ),
      "tar",
    ],
    [
      together(
        bough(
          [
            [0.5, 0.02, 1.5],
            [1.15, 0.75, 0.85],
            [1.75, 1.5, 0.3],
          ],
          0.04,
          0.04,
          5,
        ),
        put(planks([0.2, 0.75, 0.045, 0, 0, 0]), 1.98, 1.78, 0.1, [-0.3, 0, -0.55]),
      ),
      "bleached",
    ],
  ],
  reach: 1.2,
  solid: [
    [-1.35, 0, 0.6],
    [0, 0, 1],
    [1.35, 0, 0.6],
  ],
};

/** Drawn up the beach, it lies on its side with the oars still in it. */
export const beachedBoat: Upright = (() => {
  const { hull, wood } = rowingHull();
  const laid = (shape: BufferGeometry): BufferGeometry => put(shape, 0, 0.16, 0, [0.34, 0, 0.03]);
  const oar = (z: number, turn: number): BufferGeometry =>
    put(together(planks([2.5, 0.05, 0.05, 0, 0, 0], [0.6, 0.03, 0.18, 1.4, 0, 0])), 0.25, 0.72, z, [0.3, turn, 0.05]);
  return {
    built: true,
    pieces: [
      [laid(hull), "planks"],
      [together(laid(wood), oar(0.1, 0.06), oar(0.28, -0.05)), "bleached"],
    ],
    reach: 1,
    solid: [
      [-1.1, 0, 0.6],
      [0, 0, 0.75],
      [1.1, 0, 0.6],
    ],
  };
})();

/** The fore part of a ship, as the tide left it: its stem looks over the dunes. */
const foreShip: Hull = (t, up, side) => {
  const u = (t + 1) / 2;
  const wide = 1.12 * (1 - u ** 2.3) ** 0.8;
  const rail = 1.25 + 0.95 * u ** 2.2;
  const a = 0.5 * Math.PI * up;
  return [
    3.1 * u - 1.5 + 0.25 * up * u,
    lerp(-0.15 + 0.35 * u ** 3, rail, up ** 1.25),
    side * (0.04 + wide * Math.sin(a) ** 0.7),
  ];
};

const torn = (plank: number): number => -0.95 + 0.3 * Math.abs(Math.sin(2.7 * plank + 0.6));
const tornBehind = (plank: number): number => -0.95 + 0.35 * Math.abs(Math.sin(1.9 * plank + 1.6));

export const shipsBow: Upright = {
  rare: true,
  pieces: [
    [
      together(
        planking(foreShip, { side: 1, of: 6, planks: [1, 2, 3, 4], from: torn, to: () => 1 }),
        planking(foreShip, { side: -1, of: 6, planks: [1, 2, 3, 4], from: tornBehind, to: () => 1 }),
      ),
      "planks",
    ],
    [
      together(
        planking(foreShip, { side: 1, of: 6, planks: [5], from: torn, to: () => 1 }),
        planking(foreShip, { side: -1, of: 6, planks: [5], from: tornBehind, to: () => 1 }),
      ),
      "signal",
    ],
    [
      together(
        // None stands alone: all hold planks.
        ...[-0.6, -0.3, 0, 0.3].flatMap((t) => [rib(foreShip, t, 1, 1, 0.075), rib(foreShip, t, -1, 1, 0.075)]),
        put(planks([0.16, 0.1, 1.9, 0, 0, 0]), 0.1, 1.05, 0),
      ),
      "bleached",
    ],
    [
      bough(
        [
          [-1.9, 0, 0],
          [0.6, 0.02, 0],
          [1.5, 0.5, 0],
          [1.85, 1.7, 0],
          [2.05, 2.7, 0],
          [1.8, 3.1, 0],
          [1.5, 2.95, 0],
          [1.55, 2.7, 0],
        ],
        0.15,
        0.08,
        6,
      ),
      "tar",
    ],
    [together(ropeRing(0.24, 0.05, 0, 0), ropeRing(0.24, 0.05, 0.1, 0)).translate(1.98, 2.25, 0), "hemp"],
  ],
  reach: 1.3,
  solid: [
    [-0.9, 0, 1],
    [0.3, 0, 1],
    [1.4, 0, 0.6],
  ],
  lean: 0.06,
};
