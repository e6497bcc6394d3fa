/** Round shapes whose texture keeps its size in metres, like the kit's own boxes. All stand upright round their middle. */
import { type BufferGeometry, ConeGeometry, CylinderGeometry, LatheGeometry, SphereGeometry, Vector2 } from "three";
import { TAU } from "../../base/numbers";
import { mergeGeos } from "./merge";
import { boxGeometry } from "./shapes";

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

/** A body of revolution from its outline, bottom first: pairs of radius and height. An outline may lead back inside. */
export function turned(
  sides: number,
  tile: number,
  ...outline: readonly (readonly [r: number, y: number])[]
): BufferGeometry {
  const out = new LatheGeometry(
    outline.map(([r, y]) => new Vector2(r, y)),
    sides,
  );
  const uv = out.getAttribute("uv");
  const round = timesRound(Math.max(...outline.map(([r]) => r)), tile);
  let length = 0;
  const along = outline.map(([r, y], i) => {
    const [r0, y0] = outline[i - 1] ?? [r, y];
    length += Math.hypot(r - r0, y - y0);
    return length;
  });
  for (let i = 0; i < uv.count; i++) uv.setXY(i, uv.getX(i) * round, along[i % outline.length]! / tile);
  return out;
}

export const sphere = (radius: number, around: number, up: number): BufferGeometry =>
  new SphereGeometry(radius, around, up);

/** Metres: width, height, depth, and where the middle lies. */
export type Box = readonly [w: number, h: number, d: number, x: number, y: number, z: number];

/** Several boxes as one shape. */
export function boxes(tile: number, ...list: readonly Box[]): BufferGeometry {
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
