/** What the storm has not covered yet: it tells who went where. */
import { assemble } from "../../../render/geometry/assembly";
import { cylinder, sphere } from "../../../render/geometry/round-shapes";
import { boxGeometry } from "../../../render/geometry/shapes";
import { ERMO_PLACES } from "../../terrain/regions/ermo";
import { laySigns, type SignedWay } from "../../way-signs";
import { crystalGeometry } from "../ice/crystals";
import type { Site } from "../site";

/**
 * Builds five small markers and sets them along the ways that lead through the waste, so that each
 * route can be told by what stands beside it. The markers are assembled once when the module
 * loads. WAYS joins them to lines of local points taken largely from ERMO_PLACES, and
 * buildWasteSigns hands those lines to laySigns one after another.
 */
const { gate, post, bend, sep, camp, chapel, throne, vein, lake } = ERMO_PLACES;
const { PI } = Math;

const tornPole = assemble((parts) => {
  // After the tone come the position, a turn, three scales and then the tilts. The pole is 2 long
  // about a centre at 0.75, so its foot goes some 0.25 into the ground.
  parts.put(cylinder(0.04, 0.06, 2, 6), "darkwood", 0, 0.75, 0, 0, 1, 1, 1, 0.14, 0.08);
  parts.put(boxGeometry(0.55, 0.34, 0.02, 1), "clothTan", 0.3, 1.5, 0.1, 0.3, 1, 1, 1, 0, -0.15);
  parts.put(boxGeometry(0.3, 0.16, 0.02, 1), "clothTan", 0.62, 1.36, 0.05, 0.6, 1, 1, 1, 0, -0.4);
  parts.put(sphere(0.3, 8, 5), "snow", 0, -0.02, 0, 0, 1.3, 0.45, 1);
});
const arrows = assemble((parts) => {
  for (let k = 0; k < 3; k++) {
    const lean = 0.35 + 0.2 * k;
    parts.put(cylinder(0.012, 0.012, 0.75, 4), "wood", 0.3 * k - 0.3, 0.3, 0.15 * (k % 2), k, 1, 1, 1, lean);
    // The feather has to sit at the upper end of its tilted shaft, so it uses the same `k` and
    // `lean`. For k = 1 the lean is 0.55, which moves it by 0.3 * 0.84 * 0.55 = 0.14 in x and 0.09
    // in z. Taking `lean` for its own sine is near enough at these angles.
    parts.put(
      boxGeometry(0.09, 0.14, 0.01, 1),
      "bone",
      0.3 * k - 0.3 + 0.3 * Math.sin(k) * lean,
      0.6,
      0.15 * (k % 2) + 0.3 * Math.cos(k) * lean,
      k,
      1,
      1,
      1,
      lean,
    );
  }
});
/**
 * Parts tilt about their own centres, so equal tilts alone would not keep the beams joined. The
 * offsets of the crossbeam and its snow make up for that and must change with the tilt.
 */
const cross = assemble((parts) => {
  parts.put(boxGeometry(0.12, 1.5, 0.1, 1), "darkwood", 0, 0.55, 0, 0, 1, 1, 1, 0.2, 0.16);
  parts.put(boxGeometry(0.75, 0.12, 0.09, 1), "darkwood", -0.12, 0.92, 0.13, 0, 1, 1, 1, 0.2, 0.16);
  parts.put(boxGeometry(0.7, 0.07, 0.11, 1), "snow", -0.13, 1, 0.14, 0, 1, 1, 1, 0.2, 0.16);
  parts.put(sphere(0.4, 8, 5), "snow", 0.1, -0.05, 0.3, 0, 1, 0.4, 1.6);
});
/** Somebody who stood here when the cold came, with his spear still up. */
const frozenGuard = assemble((parts) => {
  for (const side of [-1, 1]) {
    parts.put(cylinder(0.1, 0.12, 0.85, 7), "frozen", 0.14 * side, 0.4, 0);
    // The sideways tilt takes the sign of `side` to mirror the arms, while the forward tilt is the
    // same for both.
    parts.put(cylinder(0.06, 0.07, 0.65, 6), "frozen", 0.33 * side, 1.15, 0.08, 0, 1, 1, 1, -0.3, 0.12 * side);
  }
  parts.put(cylinder(0.26, 0.19, 0.72, 8), "frozen", 0, 1.18, 0);
  parts.put(sphere(0.15, 9, 7), "frozen", 0, 1.72, 0.02, 0, 1, 1.15, 1);
  parts.put(sphere(0.17, 9, 5), "snow", 0, 1.84, 0, 0, 1, 0.5, 1);
  parts.put(cylinder(0.02, 0.025, 2.4, 5), "darkwood", 0.42, 1.15, 0.22);
  // The tip starts at 2.33, just inside the shaft that ends at 2.35, and shares its x and z.
  parts.put(cylinder(0.001, 0.05, 0.26, 4), "iron", 0.42, 2.46, 0.22);
  parts.put(sphere(0.42, 8, 5), "snow", 0, -0.02, 0, 0, 1.2, 0.5, 1);
});
const splinter = assemble((parts) => {
  parts.put(crystalGeometry(4, 4).scale(0.4, 0.4, 0.4), "crystal", 0, 0, 0);
  // A quarter turn lays this shard flat beside the standing crystals.
  parts.put(cylinder(0.01, 0.05, 0.35, 5), "crystal", 0.4, 0.04, 0.2, 0.6, 1, 1, 1, PI / 2);
});

/**
 * Ends that touch a place are mostly set off by its radius or a few metres, which keeps markers
 * out of it: the first way stops 3 m before the post and the second starts 3 m beyond. Where a way
 * lists a `size`, the pair is a lower and an upper bound.
 */
const WAYS: readonly SignedWay[] = [
  {
    way: [
      [gate.x + 6, 0],
      [post.x - post.r - 3, post.z],
    ],
    ...{ signs: [{ thing: tornPole }], reach: 45, spacing: 7 },
  },
  {
    way: [
      [post.x + post.r + 3, post.z],
      [bend.x, bend.z],
      [sep.x - 8, sep.z + 5],
    ],
    ...{ signs: [{ thing: tornPole }], reach: 330, spacing: 12, aside: 2.6 },
  },
  {
    way: [
      [bend.x, bend.z],
      [camp.x, camp.z - camp.r],
    ],
    ...{ signs: [{ thing: arrows }], reach: 130, spacing: 9 },
  },
  {
    way: [
      [0, -28],
      [chapel.x, chapel.z + 9],
    ],
    ...{ signs: [{ thing: cross }], reach: 130, spacing: 10 },
  },
  {
    way: [
      [96, -80],
      [throne.x - throne.r, throne.z],
    ],
    ...{ signs: [{ thing: frozenGuard }], reach: 115, spacing: 12 },
  },
  {
    way: [
      [-60, 2],
      [vein.x + 6, vein.z + 11],
    ],
    ...{ signs: [{ thing: splinter, size: [0.6, 1.5] }], reach: 130, spacing: 9 },
  },
  {
    way: [
      [-18, -18],
      [lake.x - 12, lake.z + lake.r + 2],
    ],
    ...{ signs: [{ thing: splinter, size: [0.5, 0.8] }, { thing: tornPole }], reach: 60, spacing: 8 },
  },
];

export function buildWasteSigns(region: Site): void {
  for (const way of WAYS) laySigns(region, region.sight(), way);
}
