/** How the woods tell where their ways lead. */
import { assemble } from "../../../render/geometry/assembly";
import { cylinder, sphere } from "../../../render/geometry/round-shapes";
import { beamGeometry, boxGeometry } from "../../../render/geometry/shapes";
import { BRENHAS_PLACES, BRENHAS_ROADS } from "../../terrain/regions/brenhas";
import { rockGeometry } from "../../vegetation/rocks";
import { laySigns, type SignedWay, signpost } from "../../way-signs";
import type { Site } from "../site";

const { nest, circle, lair, camp, pond, bend } = BRENHAS_PLACES;

/** Somebody hangs from a fork of dead boughs, well wrapped. */
const wrapped = assemble((parts) => {
  parts.put(cylinder(0.03, 0.06, 1.5, 5), "bark outdoors", -0.26, 0.6, 0, 0, 1, 1, 1, 0, -0.36);
  parts.put(cylinder(0.025, 0.055, 1.35, 5), "bark outdoors", 0.27, 0.55, 0.05, 0, 1, 1, 1, 0.06, 0.42);
  parts.put(cylinder(0.012, 0.012, 0.3, 4), "sac", 0, 1, 0.07);
  parts.put(sphere(0.13, 9, 7), "sac", 0, 0.66, 0.08, 0, 1, 1.9, 1, 0, 0.08);
});
/**
 * Five flat stones 0.15 apart in height, shrinking from 0.3 to 0.12 in width. Sine and cosine of
 * the same angle shift each one 0.03 off the axis, so the pile looks stacked by hand, and the top
 * one is moss.
 */
const cairn = assemble((parts) => {
  for (let k = 0; k < 5; k++)
    parts.put(
      rockGeometry(2 + k, 1),
      k === 4 ? "moss" : "menhir",
      0.03 * Math.sin(4 * k),
      0.08 + 0.15 * k,
      0.03 * Math.cos(4 * k),
      2 * k,
      0.3 - 0.045 * k,
      0.13,
      0.27 - 0.04 * k,
    );
});
/**
 * The stone carries both candles: their feet are at 0.14, and each flame sits 0.05 above its own
 * wax.
 */
const candle = assemble((parts) => {
  parts.put(rockGeometry(7, 1), "menhir", 0, 0.06, 0, 0, 0.3, 0.14, 0.26);
  for (const [x, z, high] of [
    [0, 0, 0.24],
    [0.13, 0.06, 0.16],
  ] as const) {
    parts.put(cylinder(0.04, 0.05, high, 7), "tallow", x, 0.14 + high / 2, z);
    parts.put(sphere(0.045, 6, 5), "candleflame", x, 0.19 + high, z, 0, 0.7, 1.5, 0.7);
  }
});
const hungBones = assemble((parts) => {
  parts.put(cylinder(0.035, 0.05, 2.1, 5), "darkwood", 0, 1, 0, 0, 1, 1, 1, 0.1, 0.12);
  parts.put(beamGeometry(0.9, 0.05, 0.05), "darkwood", -0.2, 1.9, 0.18);
  // The crossbar reaches from -0.65 to 0.25, so all three bones hang below it. The tilt grows with
  // the distance from zero, which keeps them from being parallel.
  for (const x of [-0.55, -0.2, 0.12])
    parts.put(cylinder(0.02, 0.03, 0.42, 5), "bone", x, 1.55, 0.18, 0, 1, 1, 1, 0, 0.2 * x);
  parts.put(sphere(0.12, 8, 6), "bone", -0.13, 2.12, 0.13, 0, 1, 1, 1.25);
});
const snare = assemble((parts) => {
  parts.put(cylinder(0.03, 0.05, 1.3, 5), "bark outdoors", 0, 0.5, 0, 0, 1, 1, 1, 0, 0.7);
  // An open cylinder of 2 cm height gives a loop without lids. It hangs at the low end of the bent
  // stick.
  parts.put(cylinder(0.2, 0.2, 0.02, 10, { open: true }), "clothTan", -0.75, 0.14, 0, 0, 1, 1, 1, 0.3);
  parts.put(cylinder(0.16, 0.18, 0.4, 8), "darkwood", 0.5, 0.18, 0.5);
  parts.put(boxGeometry(0.22, 0.05, 0.05), "bone", 0.5, 0.3, 0.67, 0, 1, 1, 1, 0, 0.5);
});
const charred = assemble((parts) => {
  // A rock pressed to a tenth of its width makes the burnt patch from which both stumps rise.
  parts.put(rockGeometry(9, 1), "pitch", 0, -0.02, 0, 0, 0.9, 0.09, 0.7);
  parts.put(cylinder(0.03, 0.07, 0.7, 5), "pitch", 0.3, 0.28, 0.1, 0, 1, 1, 1, 0.3, 0.2);
  parts.put(cylinder(0.02, 0.05, 0.5, 5), "pitch", -0.25, 0.2, 0.2, 0, 1, 1, 1, -0.2, -0.3);
});
/**
 * Corners are local metres, from a fork to a place. The last corner is an offset from the place,
 * so it follows when the place moves, while the first two are fixed numbers and must be adjusted
 * by hand. Where `size` or `spacing` is left out, laySigns decides.
 */
const WAYS: readonly SignedWay[] = [
  {
    way: [
      [-30, -70],
      [-100, -54],
      [nest.x + 10, nest.z - 2],
    ],
    signs: [{ thing: wrapped, size: [0.45, 1.9] }],
    reach: 60,
    spacing: 5,
  },
  {
    way: [
      [-30, -70],
      [-52, -92],
      [circle.x + 8, circle.z + 9],
    ],
    signs: [{ thing: cairn, size: [0.8, 1.5] }, { thing: cairn, size: [0.8, 1.4] }, { thing: candle }],
    reach: 45,
    spacing: 4.5,
  },
  {
    way: [
      [90, -20],
      [108, -70],
      [lair.x - 4, lair.z + 18],
    ],
    signs: [{ thing: hungBones }],
    reach: 60,
  },
  {
    way: [
      [-40, 70],
      [-95, 82],
      [camp.x + 14, camp.z - 2],
    ],
    signs: [{ thing: snare }],
    reach: 55,
    spacing: 8,
  },
  {
    way: [
      [90, -20],
      [104, 16],
      [pond.x - 18, pond.z - 2],
    ],
    signs: [{ thing: charred, size: [0.8, 1.5] }],
    reach: 50,
  },
];

export function buildSigns(region: Site): void {
  for (const way of WAYS) laySigns(region, region.sight(), way);
  // Two of the forks repeat the first corners in WAYS, (-30, -70) and (90, -20), where two ways
  // each begin. Change them in both places, or the signpost will stand away from its ways.
  for (const fork of [bend, { x: -30, z: -70 }, { x: 90, z: -20 }]) signpost(region, fork, BRENHAS_ROADS);
}
