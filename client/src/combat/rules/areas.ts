import type { GroundPoint } from "../../base/points";

/** Who is struck by a blow that has a shape on the ground: `bodies.filter(cone(…))`. Metres. */

/** Whatever can stand in the way of a blow. */
export interface Body {
  readonly pos: GroundPoint;
  /** 0.5 when absent. */
  readonly radius?: number;
}

export type Area = (body: Body) => boolean;

const girth = ({ radius }: Body): number => radius ?? 0.5;

/** All whose middle lies within the circle: whoever steps out of a ring on the ground is safe. */
export const ring =
  ({ x, z }: GroundPoint, r: number): Area =>
  ({ pos }) =>
    Math.hypot(pos.x - x, pos.z - z) <= r;

/** All that the circle touches. */
export const circle =
  ({ x, z }: GroundPoint, r: number): Area =>
  (body) =>
    Math.hypot(body.pos.x - x, body.pos.z - z) < r + girth(body);

/** All that a sweep before somebody touches, and whoever is closer than `close` on any side of him. */
export function cone(from: GroundPoint, yaw: number, r: number, cos: number, close: number): Area {
  const { x, z } = from;
  const sin = Math.sin(yaw);
  const cosYaw = Math.cos(yaw);
  return (body) => {
    const dx = body.pos.x - x;
    const dz = body.pos.z - z;
    const far = Math.hypot(dx, dz);
    return far < r + girth(body) && (far < close || (dx * sin + dz * cosYaw) / far > cos);
  };
}

export interface Line {
  /** Where along its direction it begins and ends; a body counts that reaches into its end. */
  from: number;
  to: number;
  /** Half its width. */
  width: number;
  /** Whether the end is where bodies must stand, not merely reach. */
  blunt?: boolean;
}

/** How far along a direction from a point a body stands. */
export const along = (from: GroundPoint, yaw: number, { pos }: Body): number =>
  (pos.x - from.x) * Math.sin(yaw) + (pos.z - from.z) * Math.cos(yaw);

/** All that a line along `yaw` runs through. */
export function line(start: GroundPoint, yaw: number, { from, to, width, blunt }: Line): Area {
  const { x, z } = start;
  const at = { x, z };
  return (body) => {
    const ahead = along(at, yaw, body);
    const side = (body.pos.x - x) * Math.cos(yaw) - (body.pos.z - z) * Math.sin(yaw);
    return ahead >= from && ahead <= to + (blunt ? 0 : girth(body)) && Math.abs(side) < width + girth(body);
  };
}
