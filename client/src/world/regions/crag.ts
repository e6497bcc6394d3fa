/** Rock that the frost has split, for lands under snow: broad at its foot, in ledges, and white wherever it looks up. */
import type { BufferGeometry } from "three";
import { TAU } from "../../base/numbers";
import { makeRng, type Rng } from "../../base/random";
import { blanket } from "../../render/geometry/blanket";
import { bulkOf, FLATTENED } from "../../render/geometry/bulk";
import { type Cut, hewn } from "../../render/geometry/hewn";
import type { Pieces, Upright } from "./near-things";
import { lying } from "./on-the-ground";

/** A ledge: where it stands, how wide and how high. */
export type Ledge = readonly [x: number, z: number, r: number, high: number];

export interface Crag {
  seed: number;
  ledges: readonly Ledge[];
  /** Metres of snow on each back. */
  snow: number;
  /** The tones of stone and snow. */
  stone: string;
  cap: string;
  /** Metres round it that stop a walker. */
  reach: number;
}

/** All backs rise toward the west: the sun lies on their snow, and the broken ends are blue. */
const [RISE, WEST] = [0.3, Math.PI - 0.5];

/** From what is lower the wind has taken the snow on the side that one sees: metres. */
const LOW = 0.7;

/** One piece of rock, whole as it broke: its cuts, round its own foot. */
interface Block {
  x: number;
  z: number;
  r: number;
  cuts: readonly Cut[];
}

/** A piece that is broader at its foot than above, with its corners broken off at heights of their own. */
function blockOf(rng: Rng, x: number, z: number, r: number, high: number): Block {
  const sides = 6 + Math.floor(2.5 * rng());
  const [leans, lean] = [TAU * rng(), 0.16 * rng()];
  const walls = Array.from({ length: sides }, (_, k): Cut => {
    const a = 0.5 * Math.PI + (TAU * (k + 0.7 * (rng() - 0.5))) / sides;
    const batter = Math.min(0.6, ((0.22 + 0.34 * rng()) * r) / high);
    return [Math.cos(a), Math.max(0.12, batter - lean * Math.cos(a - leans)), Math.sin(a), r * (0.82 + 0.3 * rng())];
  });
  const broken = Array.from({ length: 3 }, (_, k): Cut => {
    const a = TAU * ((k + rng()) / 3);
    const flat = 0.55 + 0.9 * rng();
    return [Math.cos(a), flat, Math.sin(a), r * (0.55 + 0.2 * rng()) + flat * high * (0.66 + 0.26 * rng())];
  });
  // Beyond a crest it falls again: a level back would be a table.
  const fall = WEST + 1.6 * (rng() - 0.5);
  const [nx, nz] = [0.14 * (rng() - 0.5) - RISE * Math.cos(WEST), 0.14 * (rng() - 0.5) - RISE * Math.sin(WEST)];
  const backs: Cut[] = [
    [nx, 1, nz, high],
    [0.46 * Math.cos(fall), 1, 0.46 * Math.sin(fall), high + 0.12 * r * rng()],
  ];
  return { x, z, r, cuts: [...walls, ...broken, ...backs] };
}

/** A ledge has lower ones of its own, where pieces of it have gone. */
function blocksOf(rng: Rng, [x, z, r, high]: Ledge): Block[] {
  const main = blockOf(rng, x, z, r, high);
  const benches = r < 0.5 || high < 0.5 ? 0 : high > 1 ? 2 : 1;
  const first = TAU * rng();
  return [
    main,
    ...Array.from({ length: benches }, (_, k) => k).flatMap((k) => {
      const a = first + (2.1 + rng()) * k;
      const out = r * (0.62 + 0.25 * rng());
      const low = high * (k ? 0.25 + 0.15 * rng() : 0.5 + 0.2 * rng());
      const bench = blockOf(rng, x + out * Math.cos(a), z + out * Math.sin(a), r * (0.56 + 0.12 * rng()), low);
      // A lower one would be a plate of snow.
      return low > 0.46 ? bench : [];
    }),
  ];
}

/** How high what is cut so is at a place, if it is higher than `least`: else anything lower. */
export function topOfCuts(cuts: readonly Cut[], x: number, z: number, least: number): number {
  let top = Infinity;
  for (let k = 0; k < cuts.length && top > least; k++) {
    const cut = cuts[k]!;
    if (cut[1] > 0) top = Math.min(top, (cut[3] - cut[0] * x - cut[2] * z) / cut[1]);
  }
  return top;
}

const topOf = ({ cuts, x: x0, z: z0 }: Block, x: number, z: number, least: number): number =>
  topOfCuts(cuts, x - x0, z - z0, least);

/** Leaves out what of a block lies wholly within another. */
function bared(shape: BufferGeometry, others: readonly Block[]): BufferGeometry {
  const position = shape.getAttribute("position");
  const index = [...shape.index!.array];
  const within = (other: Block, i: number): boolean => {
    const y = position.getY(i) + 0.01;
    return topOf(other, position.getX(i), position.getZ(i), y) > y;
  };
  return shape.setIndex(
    index.filter((_, i) => {
      const corners = index.slice(i - (i % 3), i - (i % 3) + 3);
      return !others.some((other) => corners.every((corner) => within(other, corner)));
    }),
  );
}

/** The wind comes from there: behind the rock it leaves a long tail of snow, and before it a hollow. */
const WIND = 0.55;
/** What is lower is in the ground. */
const SUNK = 0.14;
/** From the rock outward: share of the bank's width, of its height, of the rock's shade, and strength. */
const BANK = [
  [-1, 1, 1, 1],
  [0, 0.8, 0.8, 1],
  [0.2, 0.35, 0.2, 0.95],
  [0.5, 0.05, 0, 0.42],
  [1, 0, 0, 0],
] as const;

/** Snow that the wind has heaped round the rock's foot. It melts into the ground. */
function bankRound(rng: Rng, high: (x: number, z: number) => number, half: number, snow: number): BufferGeometry {
  const sides = 15;
  const ring = Array.from({ length: sides }, (_, k) => {
    const a = (-TAU * k) / sides;
    const [c, s] = [Math.cos(a), Math.sin(a)];
    let foot = half;
    while (foot > 0.1 && high(foot * c, foot * s) < SUNK) foot -= 0.06;
    const lee = 0.5 + 0.5 * Math.cos(a - WIND);
    const tall = Math.max(0, high(0.5 * foot * c, 0.5 * foot * s));
    return {
      ...{ c, s, foot, shade: 0.24 * Math.min(1, 0.8 * tall) },
      wide: (0.35 + 0.2 * half) * (0.6 + 0.3 * rng() + 0.6 * lee ** 3),
      // What is low the snow doesn't drown.
      heap: Math.min(0.16 + snow, 0.34 * tall) * (0.2 + 1.1 * rng() ** 2 + 0.6 * lee ** 2),
    };
  });
  const shape = lying(
    BANK.map(([out, up, dark, strength]) =>
      [...ring, ring[0]!].map(({ c, s, foot, wide, heap, shade }) => {
        const light = 1 - dark * shade;
        const far = out < 0 ? 0.55 * foot : foot + out * wide;
        return [
          [far * c, 0.03 + up * heap, far * s],
          [light ** 1.6, light ** 1.2, light ** 0.7, strength],
        ] as const;
      }),
    ),
  );
  shape.computeVertexNormals();
  const normal = shape.getAttribute("normal");
  // It hardly stands out from the snow round it.
  for (let i = 0; i < normal.count; i++) {
    const [nx, ny, nz] = [normal.getX(i), normal.getY(i) + 4, normal.getZ(i)];
    const long = Math.hypot(nx, ny, nz);
    normal.setXYZ(i, nx / long, ny / long, nz / long);
  }
  // By this name it is known that the thing needs no shade of its own.
  shape.name = "skirt";
  return shape;
}

function piecesOf({ seed, ledges, snow, stone, cap }: Crag, plain: boolean): Pieces {
  const rng = makeRng(seed);
  const blocks = ledges.flatMap((ledge) => blocksOf(rng, ledge));
  const high = (x: number, z: number): number => {
    let best = -1;
    for (const block of blocks) best = Math.max(best, topOf(block, x, z, best));
    return best;
  };
  const half = Math.max(...ledges.map(([x, z, r]) => Math.max(Math.abs(x), Math.abs(z)) + 1.25 * r));
  const rocks = blocks.map(({ x, z, cuts }, k) => {
    const rock = hewn([...cuts, [0, -1, 0, 0.8]], { seed: seed + k, edge: 0.05, worn: 0.25, plain, buried: -0.5 });
    const others = blocks.filter((_, other) => other !== k);
    return [bared(rock.translate(x, 0, z), others), stone] as const;
  });
  const caps = blocks.map((block, k) => {
    const { x: x0, z: z0, r } = block;
    const others = blocks.filter((other) => other !== block);
    // Where a higher piece stands on it, its snow ends.
    const bare = (x: number, z: number): number => {
      const top = topOf(block, x + x0, z + z0, -1);
      // A low one would be a white disc.
      if (top < LOW && z > r * (0.2 + 0.15 * Math.sin((4 * x) / r + seed))) return -1;
      return others.some((other) => topOf(other, x + x0, z + z0, top) > top + 0.5 * snow) ? -1 : top;
    };
    const shape = blanket({ high: bare, half: 1.3 * r, cell: (plain ? 0.7 : 0.36) * r, thick: snow, seed: seed + k });
    return [shape.translate(x0, 0, z0), cap] as const;
  });
  const standing = [...rocks, ...caps];
  return plain ? standing : [...standing, [bankRound(rng, high, half, snow), "bank"]];
}

/** What gives way is pressed flat under its snow: cut off, it would be hollow. */
export function crag(how: Crag): Upright {
  const pieces = piecesOf(how, false);
  const standing = pieces.flatMap(([shape]) => (shape.name === "skirt" ? [] : [[shape] as const]));
  return {
    ...{ pieces, far: piecesOf(how, true), bulk: { ...bulkOf(standing, FLATTENED), rest: FLATTENED } },
    reach: how.reach,
  };
}
