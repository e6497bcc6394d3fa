/** Places in metres: y up, +x east, +z south. */

export interface GroundPoint {
  x: number;
  z: number;
}

export interface WorldPoint extends GroundPoint {
  y: number;
}

/** A circle on the ground. */
export interface Circle extends GroundPoint {
  r: number;
}
