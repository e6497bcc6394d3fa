/** How the swamp tells where its ways lead, and what floats between them. */
import { assemble, setDown } from "../../../render/geometry/assembly";
import { cylinder, sphere } from "../../../render/geometry/round-shapes";
import { beamGeometry } from "../../../render/geometry/shapes";
import { lantern } from "../../camp-pieces";
import { makeTrack, type Segment } from "../../terrain/regions/shared";
import { SWAMP_PLACES } from "../../terrain/regions/swamp";
import { rockGeometry } from "../../vegetation/rocks";
import { laySigns, type SignedWay } from "../../way-signs";
import type { Site } from "../site";

/**
 * The destructured places are in the same local metres as the numbers below, so fixed corners and
 * named places can stand in one way.
 */
const { post, exit, desf, crypt, gate } = SWAMP_PLACES;

const stake = assemble((parts) => {
  // With half of its 1.5 m on each side of 0.55, the foot goes about 0.2 m below the origin, and
  // the stake still meets ground that falls away a little.
  parts.put(cylinder(0.06, 0.09, 1.5, 6), "rot", 0, 0.55, 0, 0, 1, 1, 1, 0.08, -0.06);
  parts.put(cylinder(0.1, 0.1, 0.14, 7), "clothTan", 0.03, 1.02, 0.05);
  // A quarter turn less 0.35 lays this thin rod almost flat: it drops from about 0.98 m at the
  // stake, just under the cloth, to about 0.46 m some 1.4 m to the side.
  parts.put(cylinder(0.022, 0.022, 1.5, 4), "clothTan", 0.7, 0.72, 0, 0, 1, 1, 1, 0, Math.PI / 2 - 0.35);
});
const candleStub = assemble((parts) => {
  parts.put(cylinder(0.15, 0.22, 0.7, 9), "rot", 0, 0.25, 0, 0, 1, 1, 1, 0.05, 0.04);
  parts.put(cylinder(0.05, 0.06, 0.2, 7), "clothTan", 0.02, 0.68, 0.02);
  // The sphere is pinched to 0.7 and stretched to 1.6, so the flame reaches 0.064 m up and down
  // from 0.83. Its lower tip is at 0.766, inside the candle that ends at 0.78, which leaves no gap
  // between them.
  parts.put(sphere(0.04, 6, 5), "glow", 0.02, 0.83, 0.02, 0, 0.7, 1.6, 0.7);
});
/**
 * The material "red dust" is made in swamp.ts; the name must be the same in both places.
 */
const redStone = assemble((parts) => {
  parts.put(rockGeometry(8, 1), "red dust", 0, 0.08, 0, 0, 0.5, 0.3, 0.42);
  parts.put(rockGeometry(3, 1), "red dust", 0.5, 0.03, 0.25, 1, 0.22, 0.14, 0.2);
});
const reedBundle = assemble((parts) => {
  parts.put(cylinder(0.03, 0.06, 1.7, 5), "rot", 0, 0.75, 0, 0, 1, 1, 1, 0.1);
  // The five reeds differ only in place and tilt: k = 0 stands at -0.08 with a tilt of -0.28, k =
  // 2 is in the middle and upright that way, k = 4 mirrors the first.
  for (let k = 0; k < 5; k++)
    parts.put(cylinder(0.014, 0.02, 0.7, 4), "reed", 0.04 * k - 0.08, 1.35, 0.1, 0, 1, 1, 1, 0.1, 0.14 * k - 0.28);
});
const graveSlab = assemble((parts) => {
  parts.put(rockGeometry(11, 1), "darkstone", 0, 0.25, 0, 0, 0.5, 0.7, 0.25, -0.3, 0.12);
});

/**
 * Read twice: `buildSwampSigns` lays the signs along each way, and `signedWays` turns the same
 * points into segments, one fewer than there are points. A corner moved here moves both the signs
 * and the track.
 */
const WAYS: readonly SignedWay[] = [
  // The causeway, all the way to the peaks.
  {
    way: [
      [exit.x, exit.z],
      [29, -10],
      [post.x + post.r + 3, post.z],
    ],
    ...{ signs: [{ thing: stake }], reach: 250, spacing: 9, aside: 2.4 },
  },
  {
    way: [
      [29, -10],
      [50, -2],
      [81, 33],
      [98, 44],
    ],
    ...{ signs: [{ thing: candleStub, size: [0.8, 1.4] }], reach: 70 },
  },
  {
    way: [
      [98, 48],
      [117, 60],
      [137, 75],
      [desf.x - 4, desf.z],
    ],
    ...{ signs: [{ thing: redStone, size: [0.6, 1.7] }], reach: 60 },
  },
  {
    way: [
      [44, 10],
      [57, 29],
      [63, 71],
    ],
    ...{ signs: [{ thing: reedBundle }], reach: 65 },
  },
  {
    way: [
      [post.x, post.z - post.r - 2],
      [crypt.x, crypt.z + 8],
    ],
    ...{ signs: [{ thing: graveSlab, size: [0.8, 1.2] }], reach: 90, spacing: 7 },
  },
];

/** What is low would drown in a pool. */
export const signedWays = makeTrack(
  WAYS.flatMap(({ way }) => way.slice(1).map(([x, z], k): Segment => [...way[k]!, x, z])),
);

/** Lanterns where the causeway bends: who runs for his life runs from light to light. */
const LANTERNS = [
  [gate.x + 9, 3.2],
  [-60, -8],
  [-15, -13],
  [29, -14],
  [86, -20],
  [137, -24],
] as const;

export function buildSwampSigns(region: Site): void {
  for (const way of WAYS) laySigns(region, region.sight(), way);
  for (const [x, z] of LANTERNS) {
    // `region.post` answers the world point that the test on the next line needs, so it has to
    // come first.
    const site = region.post({ x, z }, "swampPost", region.sight());
    // Where an obstacle lies within 0.4 m the lantern is left out. Its offsets are zero, as `site`
    // is already the spot itself.
    if (!region.world.grid.any(site.x, site.z, 0.4)) lantern(site, 0, 0, 0);
  }
}

/** Gas that rises from the mud: a bubble of light here and there, and nobody near it. */
export function buildWisps(region: Site): void {
  const batcher = region.sight();
  // A turn of 2.4 radians per step and a distance that grows with the root of k spread the wisps
  // evenly, without random numbers: the first is 26 m from the middle of the spiral, the last
  // about 133 m.
  for (let k = 0; k < 26; k++) {
    const a = 2.4 * k;
    const far = 26 * Math.sqrt(k + 1);
    const at = region.at({ x: far * Math.cos(a) + 10, z: far * Math.sin(a) + 5 });
    // Only ground more than 0.2 m below zero gets a wisp; over any higher ground the step is
    // skipped, so fewer than 26 may appear.
    if (at.y > -0.2 || Math.abs(far * Math.cos(a) + 10) > 145 || Math.abs(far * Math.sin(a) + 5) > 145) continue;
    // The height is fixed at 0.35 and does not follow the sunken ground in `at.y`. Sizes run from
    // 0.7 to just under 1.2: k = 3 gives 0.7 + 0.5 * 0.11 = 0.755.
    setDown(batcher, WISP, { x: at.x, y: 0.35, z: at.z }, a, 0.7 + 0.5 * ((0.37 * k) % 1));
  }
}

/**
 * It may stand below `buildWisps`, which reads it only when called, after the module has run.
 */
const WISP = assemble((parts) => {
  parts.put(sphere(0.07, 7, 6), "wisp", 0, 0.25, 0);
  parts.put(sphere(0.04, 6, 5), "wisp", 0.22, 0.5, 0.1);
  parts.put(beamGeometry(0.02, 0.02, 0.02), "wisp", -0.15, 0.1, 0.08);
});
