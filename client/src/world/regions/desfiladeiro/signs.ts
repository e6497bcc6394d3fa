/** What tells the way in the canyon: no place is seen before the last bend. */
import { assemble } from "../../../render/geometry/assembly";
import { cylinder, sphere } from "../../../render/geometry/round-shapes";
import { beamGeometry, boxGeometry } from "../../../render/geometry/shapes";
import { CANYON_BRANCHES, CANYON_PATH, DESFILADEIRO_PLACES } from "../../terrain/regions/desfiladeiro";
import { pathSegments } from "../../terrain/regions/shared";
import { rockGeometry } from "../../vegetation/rocks";
import { laySigns, type SignedWay, signpost } from "../../way-signs";
import type { Site } from "../site";
import { poleSkull } from "./pole-skull";

/**
 * Marks the ways of the canyon with small things beside the track and a signpost at each fork. The
 * things are assembled once when the module loads, and buildCanyonSigns hands them to laySigns
 * with the way they belong to. SIGNS and CANYON_BRANCHES are joined by index alone, so their order
 * must agree.
 */
const { veio } = DESFILADEIRO_PLACES;
const { PI } = Math;

const rags = assemble((parts) => {
  parts.put(cylinder(0.03, 0.05, 1.5, 5), "darkwood", 0, 0.65, 0, 0, 1, 1, 1, 0.12, 0.05);
  for (let k = 0; k < 3; k++)
    parts.put(
      boxGeometry(0.12, 0.5 - 0.08 * k, 0.02, 1),
      "clothRed",
      0.1 * k - 0.08,
      1.1,
      0.08,
      0.3 * k,
      1,
      1,
      1,
      0.1,
      0.2 * k,
    );
});
const spentFire = assemble((parts) => {
  parts.put(cylinder(0.5, 0.55, 0.03, 10), "darkstone", 0, 0.01, 0);
  for (let k = 0; k < 5; k++)
    parts.put(rockGeometry(3, 1), "red rock", 0.55 * Math.cos(1.3 * k), 0.05, 0.55 * Math.sin(1.3 * k), k, 0.16);
  parts.put(cylinder(0.04, 0.06, 0.8, 5), "bark outdoors", 0, 0.08, 0, 0.6, 1, 1, 1, PI / 2);
});
/**
 * The shaft is laid along z, so the knobs at ±0.45 sit on the ends of its 0.9 m length.
 */
const bone = assemble((parts) => {
  parts.put(cylinder(0.04, 0.05, 0.9, 6), "bone", 0, 0.05, 0, 0, 1, 1, 1, PI / 2);
  for (const z of [-0.45, 0.45]) parts.put(sphere(0.08, 6, 5), "bone", 0, 0.06, z, 0, 1.3, 0.9, 0.9);
  parts.put(cylinder(0.02, 0.03, 0.5, 5), "bone", 0.3, 0.04, 0.1, 0.9, 1, 1, 1, PI / 2);
});
/**
 * The pole's top is at 1.8, and the skull at 1.85 sits right on it.
 */
const skull = assemble((parts) => {
  parts.put(beamGeometry(0.1, 1.9, 0.1), "darkwood", 0, 0.85, 0, 0, 1, 1, 1, 0.06);
  poleSkull(parts, 1.85, 0.06, 0.9);
  parts.put(boxGeometry(0.3, 0.35, 0.02, 1), "clothRed", 0, 1.5, 0.1);
});
const shield = assemble((parts) => {
  parts.put(cylinder(0.45, 0.45, 0.06, 12), "wood", 0, 0.25, 0, 0, 1, 1, 1, 1.1, 0.2);
  parts.put(sphere(0.12, 8, 5), "iron", 0, 0.29, 0.05);
  parts.put(cylinder(0.02, 0.025, 1.1, 5), "wood", 0.5, 0.12, 0, 0.5, 1, 1, 1, 0, 1.3);
});
const greenStone = assemble((parts) => {
  parts.put(rockGeometry(6, 1), "green vein", 0, 0.08, 0, 0, 0.34, 0.28, 0.3);
  parts.put(rockGeometry(2, 1), "red rock", 0.34, 0.03, 0.12, 1, 0.2, 0.14, 0.2);
  for (let k = 0; k < 3; k++)
    parts.put(rockGeometry(9 + k, 1), "green vein", 0.5 * Math.cos(2 * k), 0.02, 0.45 * Math.sin(2 * k), k, 0.13);
});

/**
 * One row for each branch, in the order of CANYON_BRANCHES. A new branch needs a row here, or
 * laySigns gets undefined.
 */
const SIGNS: readonly SignedWay["signs"][] = [
  [{ thing: rags }, { thing: rags }, { thing: spentFire }],
  [{ thing: bone, size: [0.7, 2] }],
  [{ thing: skull, size: [0.9, 1.2] }],
  [{ thing: shield }, { thing: bone, size: [0.8, 1.3] }],
];

export function buildCanyonSigns(region: Site): void {
  CANYON_BRANCHES.forEach((way, k) => {
    laySigns(region, region.sight(), { way, signs: SIGNS[k]!, reach: 75, spacing: 6 });
  });
  // Takes the third and second last points of the main path and replaces its end with a spot 6 m
  // west of the vein, so the green stones lead off to the ore.
  const toVein = [...CANYON_PATH.slice(-3, -1), [veio.x - 6, veio.z]] as const;
  laySigns(region, region.sight(), {
    way: toVein,
    signs: [{ thing: greenStone, size: [0.7, 1.6] }],
    reach: 65,
    spacing: 9,
  });
  // Signposts get the segments of all roads, not just those of the branch that starts there.
  const roads = [CANYON_PATH, ...CANYON_BRANCHES].flatMap(pathSegments);
  // A branch begins at its fork, so its first point is the post's place; an empty branch gets
  // none.
  for (const [fork] of CANYON_BRANCHES) if (fork) signpost(region, { x: fork[0], z: fork[1] }, roads);
}
