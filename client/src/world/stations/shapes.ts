/** Round shapes whose texture keeps its size in metres, like the kit's own boxes. All stand upright round their middle. */
import { type BufferGeometry, ConeGeometry, CylinderGeometry, SphereGeometry } from "three";
import { TAU } from "../../base/numbers";
import { mergeGeos } from "../../render/geometry/merge";
import { boxGeometry } from "../../render/geometry/shapes";

/** How often a texture of `tile` metres goes round: a whole number, so that no seam shows. */
const timesRound = (radius: number, tile: number): number => Math.max(1, Math.round((TAU * radius) / tile));

export interface RoundOptions {
  /** Without its two discs. */
  open?: boolean;
  /** Metres that one repeat of the texture covers (2). */
  tile?: number;
  /** Rings of faces between bottom and top (1). */
  rings?: number;
}

/** A cylinder, or a cone without its tip. */
export function cylinder(
  top: number,
  bottom: number,
  height: number,
  sides: number,
  { open = false, tile = 2, rings = 1 }: RoundOptions = {},
): BufferGeometry {
  const out = new CylinderGeometry(top, bottom, height, sides, rings, open);
  const uv = out.getAttribute("uv");
  const mantle = (sides + 1) * (rings + 1);
  const radius = Math.max(top, bottom);
  const round = timesRound(radius, tile);
  for (let i = 0; i < uv.count; i++) {
    if (i < mantle) uv.setXY(i, uv.getX(i) * round, (uv.getY(i) * height) / tile);
    else uv.setXY(i, (uv.getX(i) * 2 * radius) / tile, (uv.getY(i) * 2 * radius) / tile);
  }
  return out;
}

/** A cone without its bottom disc. On a roof the thick ends of the tiles lie downhill. */
export function cone(radius: number, height: number, sides: number, tile = 2): BufferGeometry {
  const out = new ConeGeometry(radius, height, sides, 1, true);
  const uv = out.getAttribute("uv");
  const slope = Math.hypot(radius, height);
  const round = timesRound(radius, tile);
  for (let i = 0; i < uv.count; i++) uv.setXY(i, uv.getX(i) * round, (-uv.getY(i) * slope) / tile);
  return out;
}

export const sphere = (radius: number, around: number, up: number): BufferGeometry =>
  new SphereGeometry(radius, around, up);

/** Several boxes as one shape. Metres: width, height, depth, and where the middle lies. */
export function boxes(
  tile: number,
  ...list: readonly (readonly [w: number, h: number, d: number, x: number, y: number, z: number])[]
): BufferGeometry {
  const parts = list.map(([w, h, d, x, y, z]) => boxGeometry(w, h, d, tile).translate(x, y, z));
  return mergeGeos(parts)!;
}

/**
 * Turns about x and z that lean an upright piece by `tilt` toward `heading`, 0 being +z and π/2 being +x.
 * A turn about y alone would only spin it round its own axis.
 */
export function lean(tilt: number, heading: number): readonly [rotX: number, rotY: 0, rotZ: number] {
  const side = Math.sin(tilt) * Math.sin(heading);
  return [Math.atan2(Math.sin(tilt) * Math.cos(heading), Math.cos(tilt)), 0, -Math.asin(side)];
}
