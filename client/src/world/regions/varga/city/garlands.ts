/** What hangs and lies about the square: ropes with pennants and lanterns, and carpets before the stalls. */
import { Vector3 } from "three";
import { lerp, TAU } from "../../../../base/numbers";
import { assemble, setDown } from "../../../../render/geometry/assembly";
import { triangleGeometry, tubeGeometry } from "../../../../render/geometry/shapes";
import { stock } from "../../../../render/geometry/stock";
import { CARPET_SPOTS } from "../../../terrain/regions/varga-city";
import type { Steppe } from "../site";

const { PI } = Math;

/** The mast stands at the well, within its obstacle. */
const MAST = { x: -2.1, z: -0.9, high: 6 };
/** Where the lamps stand, and the height of their arms. */
const LAMPS = { away: 15.2, high: 3.3 };
const SAG = 1.1;

const COLOURS = ["clothRed", "clothTan", "clothBlue", "clothTan"] as const;
const pennant = triangleGeometry(0.5, 0.62).rotateX(PI);

/** It hangs on a cord: seen from above, the rope would else run across it. */
const lantern = assemble((parts) => {
  parts.put(stock.cylinder(0.015, 0.015, 0.62, 3), "clothTan", 0, -0.3, 0);
  parts.put(stock.cylinder(0.13, 0.16, 0.36, 6), "glassWarm", 0, -0.9, 0);
  parts.put(stock.cone(0.22, 0.16, 6), "iron", 0, -0.64, 0);
  parts.put(stock.cylinder(0.17, 0.17, 0.05, 6), "iron", 0, -1.1, 0);
});

const carpet = (cloth: string, hem: string) =>
  assemble((parts) => {
    parts.put(stock.box(2.9, 0.03, 1.7, 1.4), hem, 0, 0.025, 0);
    parts.put(stock.box(2.5, 0.03, 1.3, 1.2), cloth, 0, 0.04, 0);
    for (const x of [-0.75, 0, 0.75]) parts.put(stock.box(0.42, 0.03, 0.42, 1), hem, x, 0.052, 0, PI / 4);
    for (let k = 0; k < 9; k++)
      for (const side of [-1, 1])
        parts.put(stock.box(0.14, 0.02, 0.04, 1), "clothTan", side * 1.5, 0.02, 0.18 * (k - 4));
  });
const CARPETS = [carpet("clothRed", "clothBlue"), carpet("clothBlue", "clothTan"), carpet("clothRed", "clothTan")];

export function buildGarlands(steppe: Steppe): void {
  const foot = steppe.frame(MAST);
  steppe.add(foot, stock.cylinder(0.07, 0.12, MAST.high, 7), "darkwood", 0, MAST.high / 2, 0);
  steppe.detail(foot, stock.cone(0.16, 0.4, 6), "gold", 0, MAST.high + 0.2, 0);
  for (let k = 0; k < 4; k++) rope(steppe, PI / 4 + (k * TAU) / 4);
  for (const [i, spot] of CARPET_SPOTS.entries()) {
    const yaw = Math.atan2(-Math.cos(spot.a), -Math.sin(spot.a));
    setDown(steppe.small, CARPETS[i % CARPETS.length]!, steppe.inCity(spot), yaw);
  }
}

/** From the mast to the lamp that stands at this angle. */
function rope(steppe: Steppe, a: number): void {
  const to = steppe.inCity({ x: LAMPS.away * Math.cos(a), z: LAMPS.away * Math.sin(a) });
  const from = steppe.inCity(MAST); // last: the rope belongs to the square
  const at = (t: number): Vector3 =>
    new Vector3(
      lerp(from.x, to.x, t),
      lerp(from.y + MAST.high - 0.2, to.y + LAMPS.high, t) - 4 * SAG * t * (1 - t),
      lerp(from.z, to.z, t),
    );
  const line = tubeGeometry([0, 0.25, 0.5, 0.75, 1].map(at), 0.025, 0.025, 3);
  steppe.small.put(line, "clothTan", 0, 0, 0);
  const along = Math.atan2(from.z - to.z, to.x - from.x);
  for (let k = 1; k < 20; k++) {
    const { x, y, z } = at(k / 20);
    if (k % 7 !== 0) {
      steppe.small.put(pennant, COLOURS[k % COLOURS.length]!, x, y, z, along);
      continue;
    }
    setDown(steppe.small, lantern, { x, y, z });
    steppe.addPool(x, z, 3.2);
    steppe.addLight(x, y - 0.9, z, 0xffb060, 3, 9);
  }
}
