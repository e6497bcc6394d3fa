/** Flat stones on the square: rings round the well, and a way of flagstones to each gate. */
import { BufferGeometry, Float32BufferAttribute, Matrix4 } from "three";
import { TAU } from "../../base/numbers";
import { makeRng } from "../../base/random";
import { placement } from "../../render/geometry/mesh-batcher";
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
      // Two slabs side by side; feet have carried off one here and there.
      for (const [from, to] of [
        [-WAY_WIDTH / 2, split],
        [split, WAY_WIDTH / 2],
      ] as const) {
        const off = (from + to) / 2 + 0.06 * (rng() - 0.5);
        const turn = -road + 0.07 * (rng() - 0.5);
        if (rng() < 0.07) continue;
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

/** Height of a slab's top over the ground, and how far its edges are rounded off. */
const TOP = 0.04;
const EDGE = 0.045;

/** A slab without underside: its top and four slanted edges, one metre long and wide. */
function slabGeometry({ length, width }: Slab): BufferGeometry {
  const [l, w] = [length / 2, width / 2];
  const ring = (a: number, b: number, y: number) => [-a, y, -b, a, y, -b, a, y, b, -a, y, b];
  const position = [...ring(l - EDGE, w - EDGE, TOP), ...ring(l, w, -0.02)];
  const side = [-0.6, 0.35, -0.6, 0.6, 0.35, -0.6, 0.6, 0.35, 0.6, -0.6, 0.35, 0.6];
  const out = new BufferGeometry();
  out.setAttribute("position", new Float32BufferAttribute(position, 3));
  out.setAttribute("normal", new Float32BufferAttribute([0, 1, 0, 0, 1, 0, 0, 1, 0, 0, 1, 0, ...side], 3));
  const uv = position.flatMap((value, i) => (i % 3 === 1 ? [] : [value / 2]));
  out.setAttribute("uv", new Float32BufferAttribute(uv, 2));
  const faces = [0, 3, 1, 1, 3, 2];
  for (let i = 0; i < 4; i++) {
    const next = (i + 1) % 4;
    faces.push(i, next, 4 + i, next, 4 + next, 4 + i);
  }
  return out.setIndex(faces);
}

const _place = new Matrix4();

/** Comes after everything else: no slab lies under a stall or a lamp. */
export function paving(site: TownSite): void {
  const { AREAS, ROAD_ANGLES } = site.options;
  for (const [i, slab] of pavingSlabs(AREAS.town, ROAD_ANGLES).entries()) {
    const { x, z, turn } = slab;
    if (site.world.grid.any(x, z, 0.3)) continue;
    // Each looks at another piece of the rock's picture.
    const shape = slabGeometry(slab);
    const uv = shape.getAttribute("uv");
    for (let k = 0; k < uv.count; k++) uv.setXY(k, uv.getX(k) + 0.37 * i, uv.getY(k) + 0.21 * i);
    site.batcher.add(shape, "flagstone", placement(_place, x, site.ground(x, z), z, turn, 1, 1, 1, 0, 0), {
      proxy: false,
      lod: false,
    });
  }
}
