/** The solids of which the models of items are put together. */
import {
  BoxGeometry,
  type BufferGeometry,
  ConeGeometry,
  CylinderGeometry,
  IcosahedronGeometry,
  PlaneGeometry,
  SphereGeometry,
  TorusGeometry,
} from "three";
import type { ItemDef } from "../../../data/types";
import { atlasPart } from "../../../render/geometry/atlas-part";
import type { AtlasPartOptions } from "../../../render/types";

export type Part = BufferGeometry;
type Place = Pick<AtlasPartOptions, "pos" | "rot" | "scale">;
/**
 * How a part is coloured and shaded, kept apart from where it is placed so that one look can be
 * shared by many parts.
 */
export type Look = Omit<AtlasPartOptions, "pos" | "rot" | "scale">;
/** Parts of one item. `id` tells entries apart that share a shape. */
export type Shape = (item: ItemDef, id: string) => Part[];

export const SKIN = 0;
export const CLOTH = 1;
export const LEATHER = 2;
export const METAL = 3;

export const put = (geometry: BufferGeometry, look: Look, place: Place = {}): Part =>
  atlasPart(geometry, { ...look, ...place });
export const shiny = (color: number, emis = 0): Look => ({ q: METAL, color, metal: 1, rough: 0.28, emis });
/**
 * `make` may return one part or several, since the result is flattened by one level. A count of 0
 * gives no parts, which shapes use to leave a detail out.
 */
export const times = (count: number, make: (k: number) => Part | Part[]): Part[] =>
  Array.from({ length: count }, (_, k) => make(k)).flat();
export const SIDES = [-1, 1] as const;

export const ball = (r: number, w = 10, h = 8): BufferGeometry => new SphereGeometry(r, w, h);
/**
 * `cut` is the share kept, measured from the top pole down: 0.5 leaves the upper half, 1 the whole
 * ball.
 */
export const cap = (r: number, w: number, h: number, cut: number): BufferGeometry =>
  new SphereGeometry(r, w, h, 0, Math.PI * 2, 0, cut * Math.PI);
export const box = (w: number, h: number, d: number): BufferGeometry => new BoxGeometry(w, h, d);
/**
 * `open` leaves off the two end discs.
 */
export const rod = (top: number, low: number, h: number, sides: number, open = false): BufferGeometry =>
  new CylinderGeometry(top, low, h, sides, 1, open);
export const cone = (r: number, h: number, sides: number): BufferGeometry => new ConeGeometry(r, h, sides);
export const ring = (r: number, tube: number, around: number, along: number): BufferGeometry =>
  new TorusGeometry(r, tube, around, along);
export const gem = (r: number): BufferGeometry => new IcosahedronGeometry(r, 0);

/** A cloth or sheet whose corners are moved. */
export function sheet(
  w: number,
  h: number,
  across: number,
  along: number,
  bend: (x: number, y: number) => number,
): Part {
  const plane = new PlaneGeometry(w, h, across, along);
  const position = plane.getAttribute("position");
  // The plane stands upright around its centre, so `bend` receives x from -w/2 to w/2 and y from
  // -h/2 to h/2, and its result is the depth.
  for (let i = 0; i < position.count; i++) position.setZ(i, bend(position.getX(i), position.getY(i)));
  // The plane's own normals all point straight ahead; without this the bends would be shaded as if
  // flat.
  plane.computeVertexNormals();
  return plane;
}

/**
 * In radians this is 90 degrees.
 */
export const HALF_TURN = Math.PI / 2;
/** Along x, toward the eye, and flat on the ground. */
export const ALONG = [0, 0, HALF_TURN] as const;
/**
 * A rod's axis runs along y and is brought to z by this, toward the viewer. A ring already faces
 * z, so the same turn lays it flat.
 */
export const FACING = [HALF_TURN, 0, 0] as const;
