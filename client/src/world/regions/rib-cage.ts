import { TorusGeometry } from "three";
import { assemble } from "../../render/geometry/assembly";
import { cylinder, sphere } from "../../render/geometry/round-shapes";

const { PI } = Math;

/** What is left of a large beast that died on its back: ribs that rise from the spine and close over nothing. */
export const ribCage = assemble((parts) => {
  for (let k = 0; k < 7; k++) {
    const round = 0.82 - 0.09 * Math.abs(k - 2.5);
    // From the spine on the ground outward, up, and in again.
    const rib = new TorusGeometry(round, 0.055, 4, 7, 2.5).rotateZ(-PI / 2);
    for (const side of [-1, 1])
      parts.put(rib, "bone", 0.48 * k - 1.5, round + 0.06, 0, (side * PI) / 2, 1, 1, 1, 0.05 * (k - 3) * side);
  }
  parts.put(cylinder(0.09, 0.13, 3.9, 6), "bone", 0.1, 0.1, 0, 0, 1, 1, 1, 0, PI / 2);
  parts.put(sphere(0.34, 9, 7), "bone", 2.25, 0.26, 0.1, 0.3, 1.5, 0.8, 0.9);
});
