/** Flat stones on the square: rings round the well, and a way of flagstones to each gate. */
import { BufferGeometry, Float32BufferAttribute, Matrix4 } from "three";
import { smoothstep, TAU } from "../../base/numbers";
import { makeRng } from "../../base/random";
import type { GroundPoint } from "../types";
import type { TownSite } from "./site";

interface Slab extends GroundPoint {
  /** Metres, along the way and across it. */
  length: number;
  width: number;
  /** Radians about the vertical axis. */
  turn: number;
}

/** Inner radii of the rings, and their width, in metres. */
const RINGS = [1.95, 2.42, 2.89];
const RING_WIDTH = 0.44;
/** The ways begin where the rings end. */
const WAY_START = 3.7;
const WAY_WIDTH = 1.7;
const JOINT = 0.07;

/** What lies round a place whose roads leave at these angles, for a town of radius `r`. */
function pavingSlabs({ x, z, r }: GroundPoint & { r: number }, roads: readonly number[]): Slab[] {
  const rng = makeRng(4711);
  const slabs: Slab[] = [];
  for (const [k, inner] of RINGS.entries()) {
    const middle = inner + RING_WIDTH / 2;
    const count = Math.round((TAU * middle) / 0.55);
    for (let i = 0; i < count; i++) {
      const a = ((i + 0.5 * k + 0.12 * (rng() - 0.5)) / count) * TAU;
      const length = (TAU * middle) / count - JOINT;
      slabs.push({
        ...{ x: x + middle * Math.cos(a), z: z + middle * Math.sin(a) },
        ...{ length, width: RING_WIDTH - JOINT, turn: Math.PI / 2 - a + 0.05 * (rng() - 0.5) },
      });
    }
  }
  for (const road of new Set(roads)) {
    const [c, s] = [Math.cos(road), Math.sin(road)];
    for (let along = WAY_START; along < r + 1; ) {
      const length = 0.62 + 0.4 * rng();
      const split = WAY_WIDTH * (0.36 + 0.28 * rng()) - WAY_WIDTH / 2;
      const middle = along + length / 2;
      // Two slabs side by side. Feet have carried off one here and there, and toward the way's end most of them.
      const gone = 0.16 + 0.7 * smoothstep(r - 3, r + 1, along);
      for (const [from, to] of [
        [-WAY_WIDTH / 2, split],
        [split, WAY_WIDTH / 2],
      ] as const) {
        const off = (from + to) / 2 + 0.06 * (rng() - 0.5);
        const turn = -road + 0.07 * (rng() - 0.5);
        if (rng() < gone) continue;
        slabs.push({
          ...{ x: x + middle * c - off * s, z: z + middle * s + off * c },
          ...{ length: length - JOINT, width: to - from - JOINT, turn },
        });
      }
      along += length;
    }
  }
  return slabs;
}

/** Three kinds of stone, and how light each is: the cobbles round them are no darker. One draw call holds them all. */
export const FLAGSTONES: { readonly [material: string]: number } = {
  flagstone: 0.56,
  flagstoneWorn: 0.66,
  flagstoneDark: 0.49,
};

/** Height of a slab's top over the ground, and how far its edges are rounded off. */
const TOP = 0.035;
const EDGE = 0.06;

/** Corners of a slab, once for its top and once for its slanted edge: which side of the middle they lie on. */
const CORNERS = [
  [-1, -1],
  [1, -1],
  [1, 1],
  [-1, 1],
] as const;
const FACES = [
  0,
  3,
  1,
  1,
  3,
  2,
  ...CORNERS.flatMap((_, i) => [i, (i + 1) % 4, 4 + i, (i + 1) % 4, 4 + ((i + 1) % 4), 4 + i]),
];
/** Where the edges look: outward and a little up. */
const OUT = 0.6 / Math.hypot(0.6, 0.35, 0.6);
const UP = 0.35 / Math.hypot(0.6, 0.35, 0.6);

/** All slabs as one shape: top and four slanted edges each, without underside. */
function slabsGeometry(slabs: readonly (Slab & { number: number; y: number })[]): BufferGeometry {
  const position: number[] = [];
  const normal: number[] = [];
  const uv: number[] = [];
  const index: number[] = [];
  for (const { x, y, z, length, width, turn, number } of slabs) {
    const first = position.length / 3;
    const [c, s] = [Math.cos(turn), Math.sin(turn)];
    for (const [inset, height, out, up] of [
      [EDGE, TOP, 0, 1],
      [0, -0.02, OUT, UP],
    ] as const) {
      for (const [along, across] of CORNERS) {
        const px = along * (length / 2 - inset);
        const pz = across * (width / 2 - inset);
        position.push(x + c * px + s * pz, y + height, z - s * px + c * pz);
        normal.push(out * (c * along + s * across), up, out * (c * across - s * along));
        // Each looks at another piece of the picture, too small for its ripples.
        uv.push(px / 26 + 0.37 * number, pz / 26 + 0.21 * number);
      }
    }
    for (const corner of FACES) index.push(first + corner);
  }
  return new BufferGeometry()
    .setAttribute("position", new Float32BufferAttribute(position, 3))
    .setAttribute("normal", new Float32BufferAttribute(normal, 3))
    .setAttribute("uv", new Float32BufferAttribute(uv, 2))
    .setIndex(index);
}

const _place = new Matrix4();

/** Comes after everything else: no slab lies under a stall or a lamp. */
export function paving(site: TownSite): void {
  const { AREAS, ROAD_ANGLES } = site.options;
  const slabs = pavingSlabs(AREAS.town, ROAD_ANGLES)
    .map((slab, number) => ({ ...slab, number, y: site.ground(slab.x, slab.z) }))
    .filter(({ x, z }) => !site.world.grid.any(x, z, 0.3));
  const kinds = Object.keys(FLAGSTONES);
  for (const [k, kind] of kinds.entries()) {
    const alike = slabs.filter(({ number }) => Math.floor(2.618 * number) % kinds.length === k);
    site.batcher.add(slabsGeometry(alike), kind, _place, { proxy: false, lod: false });
  }
}
