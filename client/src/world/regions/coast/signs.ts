/** How the coast tells where its ways lead. */
import { assemble } from "../../../render/geometry/assembly";
import { cone, cylinder, sphere } from "../../../render/geometry/round-shapes";
import { beamGeometry, boxGeometry } from "../../../render/geometry/shapes";
import { COAST_PLACES, COAST_ROADS, coastlineX } from "../../terrain/regions/coast";
import { rockGeometry } from "../../vegetation/rocks";
import { laySigns, type SignedWay, signpost } from "../../way-signs";
import type { Site } from "../site";
import { shell } from "./sights";

const { wreck, nest, farol, camp, vein, cave, bend, post, gate } = COAST_PLACES;
const { PI } = Math;

/**
 * After the material, put takes x, y, z, the turn about the upright axis, three scales and then
 * the tilts about x and z. The scales must be written out as 1, 1, 1 wherever a tilt follows.
 */
const planks = assemble((parts) => {
  parts.put(beamGeometry(1.5, 0.06, 0.24), "wood", 0, 0.05, 0);
  parts.put(beamGeometry(0.9, 0.06, 0.2), "darkwood", 0.3, 0.09, 0.25, 0.6, 1, 1, 1, 0, 0.07);
});
const rope = assemble((parts) => {
  // Each ring is 0.03 narrower and 0.055 higher than the one below. As a ring is 0.06 thick, they
  // overlap by 0.005 and no gap shows; the shift of 0.02 makes the coil look laid by hand.
  for (let k = 0; k < 4; k++)
    parts.put(cylinder(0.3 - 0.03 * k, 0.32 - 0.03 * k, 0.06, 10), "clothTan", 0.02 * k, 0.03 + 0.055 * k, 0);
  parts.put(beamGeometry(0.9, 0.05, 0.05), "clothTan", 0.62, 0.03, 0.18, 0.3);
});
const barrel = assemble((parts) => {
  // The tilt of π/2 lays the cylinder along z, so the hoops below are spread over z. Its middle is
  // at 0.28 with a radius of 0.34: it sits 0.06 deep in the sand.
  parts.put(cylinder(0.34, 0.34, 0.85, 11, { rings: 2 }), "wood", 0, 0.28, 0, 0, 1, 1, 1, PI / 2);
  for (const z of [-0.28, 0.28]) parts.put(cylinder(0.36, 0.36, 0.06, 11), "iron", 0, 0.28, z, 0, 1, 1, 1, PI / 2);
});
/** Old posts on which fishermen dry their floats: the first that one sees of the coast. */
const floats = assemble((parts) => {
  parts.put(cylinder(0.05, 0.08, 1.9, 6), "wood", 0, 0.85, 0, 0, 1, 1, 1, 0.1, 0.07);
  parts.put(beamGeometry(1.1, 0.05, 0.05), "wood", 0.1, 1.62, 0.16, 0.3);
  for (const [x, y, r] of [
    [-0.36, 1.22, 0.15],
    [0.12, 1.05, 0.17],
    [0.5, 1.28, 0.13],
  ] as const) {
    // The string runs from the beam at 1.62 down to y, so its middle is the mean of both. For y =
    // 1.22 it is 0.4 long about 1.42. The float's middle lies 0.6 r under y, here at 1.13, so its
    // top at 1.28 swallows the string's end.
    parts.put(cylinder(0.012, 0.012, 1.62 - y, 4), "clothTan", x, (1.62 + y) / 2, 0.2);
    parts.put(sphere(r, 10, 7), "clothRed", x, y - r * 0.6, 0.2);
  }
  parts.put(sphere(0.16, 10, 7), "clothRed", 0.75, 0.1, -0.35);
  parts.put(cylinder(0.02, 0.02, 0.8, 4), "clothTan", 0.4, 0.03, -0.2, 0.5, 1, 1, 1, PI / 2);
});
const driftwood = assemble((parts) => {
  parts.put(cylinder(0.07, 0.13, 2.2, 7), "wood", 0, 0.09, 0, 0, 1, 1, 1, 0, PI / 2 - 0.05);
  parts.put(cylinder(0.03, 0.06, 0.9, 5), "wood", 0.4, 0.22, 0.24, 0.8, 1, 1, 1, 0, PI / 2 - 0.5);
  parts.put(shell(), "shellbone", -0.6, 0, 0.5, 1, 0.5, 0.5, 0.5, 0.3);
});
const shells = assemble((parts) => {
  parts.put(shell(), "shellbone", 0, 0, 0, 0, 0.6, 0.6, 0.6, 0.3);
  parts.put(shell(), "shellbone", 0.5, 0, 0.25, 2, 0.35, 0.35, 0.35, -0.4);
});
const block = assemble((parts) => {
  parts.put(boxGeometry(0.8, 0.42, 0.55), "ruin", 0, 0.1, 0, 0, 1, 1, 1, 0.12, 0.1);
  parts.put(boxGeometry(0.34, 0.26, 0.3), "ruin", 0.6, 0.08, 0.3, 1, 1, 1, 1, 0.3);
});
const redRag = assemble((parts) => {
  parts.put(cylinder(0.025, 0.04, 1.5, 5), "darkwood", 0, 0.7, 0, 0, 1, 1, 1, 0.12, 0.08);
  parts.put(boxGeometry(0.5, 0.26, 0.015, 1), "clothRed", 0.26, 1.25, 0.12, 0.2);
  parts.put(boxGeometry(0.22, 0.14, 0.015, 1), "clothRed", 0.58, 1.2, 0.02, 0.7);
});
const greenStone = assemble((parts) => {
  // The same rock twice: the green one is smaller but sits 0.05 higher and a little aside, so it
  // comes through on top and leaves dark stone showing below.
  parts.put(rockGeometry(5.1, 1), "basalt", 0, 0.1, 0, 0, 0.42, 0.3, 0.36);
  parts.put(rockGeometry(5.1, 1), "verdigris", 0.03, 0.15, 0.03, 0.3, 0.36, 0.28, 0.3);
});
const wetStones = assemble((parts) => {
  for (let k = 0; k < 4; k++)
    parts.put(
      rockGeometry(8.1 + k, 1),
      "basalt",
      0.4 * Math.cos(1.9 * k),
      0.06,
      0.4 * Math.sin(1.9 * k),
      k,
      0.26 - 0.03 * k,
    );
});
const oldLantern = assemble((parts) => {
  parts.put(cylinder(0.04, 0.05, 1.4, 5), "darkwood", 0, 0.65, 0, 0, 1, 1, 1, 0.2, -0.1);
  parts.put(cylinder(0.09, 0.11, 0.24, 6), "glassWarm", -0.06, 1.2, 0.32);
  parts.put(cone(0.14, 0.1, 6), "iron", -0.06, 1.37, 0.32);
  parts.put(sphere(0.03, 5, 4), "iron", -0.06, 1.45, 0.32);
});

/** Points along the tide line, `up` metres from the water. */
const beach = (from: number, to: number, up: number): (readonly [number, number])[] =>
  Array.from({ length: 8 }, (_, k) => {
    // Dividing by 7 puts the eight points on both ends, from at k = 0 and to at k = 7. It works in
    // either direction along z.
    const z = from + ((to - from) * k) / 7;
    return [coastlineX(z) + up, z] as const;
  });

/**
 * Points are local [x, z] in metres. Ends tied to a place follow when it moves, but the plain
 * numbers between them don't and need moving by hand. Listing wetStones twice gives them two of
 * the three entries, with sizes of their own.
 */
const WAYS: readonly SignedWay[] = [
  {
    way: [
      [bend.x + 8, bend.z],
      [gate.x - 5, gate.z],
    ],
    signs: [{ thing: floats }, { thing: driftwood }, { thing: rope }],
    reach: 60,
    spacing: 5,
    aside: 2.7,
  },
  {
    way: beach(post.z + 42, wreck.z - 8, 5),
    signs: [{ thing: planks }, { thing: rope }, { thing: barrel }],
    reach: 60,
  },
  { way: beach(-52, nest.z + 10, 4.5), signs: [{ thing: shells, size: [0.5, 1.9] }], reach: 50, spacing: 4.5 },
  {
    way: [
      [-6, -88],
      [-20, -116],
      [farol.x + 8, farol.z + 8],
    ],
    signs: [{ thing: block, size: [0.7, 1.3] }],
    reach: 55,
  },
  {
    way: [
      [90, 70],
      [104, 100],
      [camp.x - 4, camp.z - 12],
    ],
    signs: [{ thing: redRag }],
    reach: 55,
    spacing: 9,
  },
  {
    way: [
      [94, -66],
      [112, -96],
      [vein.x - 5, vein.z + 8],
    ],
    signs: [{ thing: greenStone, size: [0.7, 1.6] }],
    reach: 55,
  },
  {
    way: [
      [70, -92],
      [cave.x, cave.z + 12],
      [cave.x, cave.z + 6],
    ],
    signs: [{ thing: wetStones }, { thing: wetStones, size: [1, 1.5] }, { thing: oldLantern }],
    reach: 55,
    aside: 2.6,
  },
];

export function buildSigns(region: Site): void {
  for (const way of WAYS) laySigns(region, region.sight(), way);
  // The second fork is also where the way to the cave begins in WAYS, so both must move together.
  for (const fork of [bend, { x: 70, z: -92 }]) signpost(region, fork, COAST_ROADS);
}
