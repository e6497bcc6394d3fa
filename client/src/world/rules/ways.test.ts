/*
 * Asks wayTo for the next point to walk to, not for a whole route, within the valley, out of it
 * and between lands.
 */
import { expect, test } from "vitest";
import { wayTo } from "./ways";

const town = { x: 0, z: 6 };
const nest = { x: 1060, z: 30 };
const reliquary = { x: -1024, z: -18 };

// Goal comes before start, as in wayTo. Gates are offsets from their area's centre; the valley's
// is 0, 0, so its gate to ash stands at 0, 195 itself.
test.each([
  ["within an area straight on", { x: 110, z: 110 }, { x: 60, z: 20 }, { x: 110, z: 110 }],
  ["out of the town to its nearest gate", { x: -48, z: 45 }, town, { x: 0, z: 38 }],
  ["round the town's wall", { x: -30, z: -40 }, { x: -30, z: 40 }, { x: -37.87, z: 3.19 }],
  ["from the town to Cinzaterra by the pass, though it lies in the east", nest, town, { x: 0, z: 195 }],
  ["to the crypts by the pass, too", reliquary, town, { x: 0, z: 195 }],
  ["and on through Cinzaterra", reliquary, nest, { x: 1156, z: 30 }],
  ["and the swamp's mausoleum", reliquary, { x: 1900, z: 0 }, { x: 1928, z: -109 }],
  ["home from the crypts by the way one came", town, reliquary, { x: -1033, z: -41 }],
])("the way leads %s", (_, to, from, wanted) => {
  const way = wayTo(to, from)!;
  // Corners come from sines and cosines, hence closeTo, which compares to two decimals.
  expect([way.x, way.z]).toEqual([expect.closeTo(wanted.x), expect.closeTo(wanted.z)]);
});
