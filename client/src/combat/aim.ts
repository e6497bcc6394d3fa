import type { Point } from "../render/types";

/** Metres above the feet at which shots and spells meet a body. */
const CHEST = 1;

/** Follows somebody with a shot: the place of his chest, in one record that is filled anew at every question. */
export function chestOf(feet: Point): () => Point {
  const chest = { x: 0, y: 0, z: 0 };
  return () => {
    chest.x = feet.x;
    chest.y = feet.y + CHEST;
    chest.z = feet.z;
    return chest;
  };
}
