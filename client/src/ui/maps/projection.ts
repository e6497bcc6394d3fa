import { VALLEY_HALF } from "../../world/terrain/bands";

/** Where a world point lies on a square map: x grows to the right and z downward, north is up. */
export type Project = (x: number, z: number) => readonly [x: number, y: number];

/** A square of the world: its centre and half its side, in metres. */
export interface MapSquare {
  cx: number;
  cz: number;
  half: number;
}

/** The valley's part of the world, as its map shows it. */
export const VALLEY_SQUARE: MapSquare = { cx: 0, cz: 0, half: VALLEY_HALF };

export const projection =
  ({ cx, cz, half }: MapSquare, size: number): Project =>
  (x, z) => [(((x - cx) / half + 1) / 2) * size, (((z - cz) / half + 1) / 2) * size];

export const insideSquare = ({ cx, cz, half }: MapSquare, x: number, z: number): boolean =>
  Math.abs(x - cx) < half && Math.abs(z - cz) < half;
