/** Rock that the frost has split, for lands under snow: broad at its foot, in ledges, and white wherever it looks up. */
import type { BufferGeometry } from "three";
import { TAU } from "../../base/numbers";
import { makeRng, type Rng } from "../../base/random";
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

/** Walls that lean inward. The first looks at the camera: on a corner the stone would seem to stand on its point. */
function wallsOf(rng: Rng, r: number, high: number): Cut[] {
  const sides = 5 + Math.floor(2 * rng());
  return Array.from({ length: sides }, (_, k) => {
    const a = 0.5 * Math.PI + (TAU * (k + 0.4 * (rng() - 0.5))) / sides;
    const batter = Math.min(0.9, ((0.2 + 0.3 * rng()) * r) / high);
    return [Math.cos(a), batter, Math.sin(a), r * (0.84 + 0.3 * rng())];
  });
}

/** Snow that the wind has blown against a ledge, and over it where a slope hides it. It melts into the ground. */
function drift(rng: Rng, walls: readonly Cut[], [x, z, r]: Ledge, layer: number): BufferGeometry {
  const sides = 16;
  const ring = Array.from({ length: sides }, (_, k) => {
    const [c, s] = [Math.cos((-TAU * k) / sides), Math.sin((-TAU * k) / sides)];
    const exits = walls.map(([nx, , nz, far]) => far / Math.max(0.001, nx * c + nz * s));
    return { c, s, foot: Math.min(1.5 * r, ...exits), wide: (0.3 + 0.4 * r) * (0.7 + 0.6 * rng()) };
  });
  const shape = lying(
    (
      [
        [-1, 0.7, 0.9],
        [0, 0.7, 0.9],
        [0.22, 0.86, 0.5],
        [1, 1, 0],
      ] as const
    ).map(([out, light, strength]) =>
      [...ring, ring[0]!].map(({ c, s, foot, wide }) => {
        const far = out < 0 ? 0 : foot + out * wide;
        return [
          [x + far * c, 0.03 + 0.02 * layer, z + far * s],
          [light ** 1.6, light ** 1.2, light ** 0.8, strength],
        ] as const;
      }),
    ),
  );
  // By this name it is known that the thing needs no shade of its own.
  shape.name = "skirt";
  return shape;
}

function piecesOf({ seed, ledges, snow, stone, cap }: Crag, plain: boolean): Pieces {
  const rng = makeRng(seed);
  return ledges.flatMap((ledge, k): Pieces => {
    const [x, z, r, high] = ledge;
    const walls = wallsOf(rng, r, high);
    const [nx, nz] = [0.12 * (rng() - 0.5) - RISE * Math.cos(WEST), 0.12 * (rng() - 0.5) - RISE * Math.sin(WEST)];
    // Beyond a crest it falls again: a level back would be a table.
    const fall = WEST + 1.6 * (rng() - 0.5);
    const crest = high + 0.14 * r * rng();
    const [a, swept] = [TAU * rng(), r * (0.55 + 0.3 * rng())];
    const thick = Math.min(snow, 0.2 * r);
    const [bare, laden] = [0, thick].map((more): Cut[] => [
      [nx, 1, nz, high + more],
      [0.42 * Math.cos(fall), 1, 0.42 * Math.sin(fall), crest + more],
    ]) as [Cut[], Cut[]];
    const rock = hewn([...walls, ...bare, [0, -1, 0, 0.8]], {
      ...{ seed: seed + k, edge: 0.04, worn: 0.2, plain, buried: -0.5 },
    });
    const cover = hewn(
      [
        ...walls.map(([wx, wy, wz, far]): Cut => [wx, wy, wz, far + 0.25 * thick]),
        ...laden,
        [-nx, -1, -nz, 0.1 - high],
        // One corner of it the wind has swept bare.
        [Math.cos(a), 0.5, Math.sin(a), swept + 0.5 * high],
      ],
      { seed: seed + k, edge: 0.55 * thick, worn: 0, plain },
    );
    const standing = [
      [rock.translate(x, 0, z), stone],
      [cover.translate(x, 0, z), cap],
    ] as const;
    return plain ? standing : [...standing, [drift(rng, walls, ledge, k), "bank"]];
  });
}

/** All are turned alike, as one range is. What gives way is pressed flat under its snow: cut off, it would be hollow. */
export function crag(how: Crag): Upright {
  const pieces = piecesOf(how, false);
  const standing = pieces.flatMap(([shape]) => (shape.name === "skirt" ? [] : [[shape] as const]));
  return {
    ...{ pieces, far: piecesOf(how, true), bulk: { ...bulkOf(standing, FLATTENED), rest: FLATTENED } },
    ...{ reach: how.reach, toward: 0 },
  };
}
