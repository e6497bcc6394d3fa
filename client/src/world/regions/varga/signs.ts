/** How the steppe tells where its ways lead. */
import { assemble } from "../../../render/geometry/assembly";
import { stock } from "../../../render/geometry/stock";
import { VARGA_PLACES, VARGA_ROADS } from "../../terrain/regions/varga";
import { rockGeometry } from "../../vegetation/rocks";
import { laySigns, type SignedWay, signpost } from "../../way-signs";
import type { Steppe } from "./site";

/**
 * Ways that end at one of these places follow it when it moves; points given as plain numbers stay
 * where they are.
 */
const { camp, kurgan, atama, lago, pedras, capao, cross } = VARGA_PLACES;
const { PI } = Math;

/**
 * A tall stone, slightly tilted, with a smaller one low at its foot.
 */
const standing = assemble((parts) => {
  parts.put(rockGeometry(4, 1), "khanstone", 0, 0.4, 0, 0, 0.34, 0.8, 0.28, 0.08, 0.06);
  parts.put(rockGeometry(7, 1), "khanstone", 0.3, 0.05, 0.16, 1, 0.3, 0.2, 0.26);
});
/**
 * The shaft is 2.3 long with its middle at height 1, so its foot is in the ground.
 */
const spear = assemble((parts) => {
  parts.put(stock.cylinder(0.035, 0.05, 2.3, 5), "darkwood", 0, 1, 0, 0, 1, 1, 1, 0.22, 0.1);
  // Has the shaft's tilt of 0.22 and 0.1, and its place is worked out from that: about 1.3 along
  // the shaft from its middle. Change the tilt and the tip comes off.
  parts.put(stock.cone(0.08, 0.36, 4), "iron", -0.12, 2.26, 0.27, 0, 1, 1, 1, 0.22, 0.1);
  parts.put(stock.box(0.34, 0.2, 0.012, 1), "clothRed", 0.06, 1.9, 0.2, 0.4);
});
const pebbles = assemble((parts) => {
  // No chance is used: six stones run from x −0.8 to 0.8, swing sideways by at most 0.16 and
  // shrink from 0.2 to 0.11.
  for (let k = 0; k < 6; k++)
    parts.put(
      rockGeometry(3 + k, 1),
      "khanstone",
      0.32 * k - 0.8,
      0.05,
      0.16 * Math.sin(2.3 * k),
      k,
      0.2 - 0.018 * k,
      0.13,
      0.16,
    );
});
/**
 * Upright cylinders laid down by nearly a quarter turn; the branch keeps 0.4 of it and so rises
 * from the trunk.
 */
const deadwood = assemble((parts) => {
  parts.put(stock.cylinder(0.08, 0.14, 1.6, 7), "bark outdoors", 0, 0.1, 0, 0, 1, 1, 1, 0, PI / 2 - 0.05);
  parts.put(stock.cylinder(0.03, 0.06, 0.8, 5), "bark outdoors", 0.3, 0.2, 0.3, 0.7, 1, 1, 1, 0, PI / 2 - 0.4);
});

const WAYS: readonly SignedWay[] = [
  {
    way: [
      [96, 70],
      [126, 106],
      [camp.x - 8, camp.z - 14],
    ],
    signs: [{ thing: pebbles }],
    reach: 60,
    spacing: 6,
  },
  {
    way: [
      [cross.x, cross.z],
      [-42, -128],
    ],
    signs: [{ thing: standing, size: [0.7, 1.5] }],
    reach: 60,
    spacing: 8,
  },
  {
    way: [
      [44, 52],
      [-22, 146],
    ],
    signs: [{ thing: spear, size: [0.9, 1.2] }],
    reach: 60,
    spacing: 7,
  },
  {
    way: [
      [cross.x, cross.z],
      [96, -78],
    ],
    signs: [{ thing: pebbles, size: [0.7, 1.5] }],
    reach: 55,
    spacing: 5,
    aside: 1.4,
  },
  {
    way: [
      [cross.x, cross.z],
      [pedras.x - 16, pedras.z - 2],
    ],
    signs: [{ thing: pebbles, size: [0.7, 1.8] }],
    reach: 60,
  },
  {
    way: [
      [-180, -40],
      [capao.x + 2, capao.z + 18],
    ],
    signs: [{ thing: deadwood }],
    reach: 50,
    spacing: 8,
  },
  {
    way: [
      [60, -100],
      [lago.x - 24, lago.z + 2],
    ],
    signs: [{ thing: pebbles }],
    reach: 30,
  },
  {
    way: [
      [-80, -120],
      [kurgan.x - 24, kurgan.z + 6],
    ],
    signs: [{ thing: standing }],
    reach: 20,
  },
  {
    way: [
      [-60, 130],
      [atama.x - 20, atama.z - 4],
    ],
    signs: [{ thing: spear }],
    reach: 30,
  },
];

export function buildSigns({ region }: Steppe): void {
  for (const way of WAYS) laySigns(region, region.sight(), way);
  // The second fork repeats the start of the spears' way to [-22, 146]; move both together.
  // Signposts read the roads and not WAYS, so a new way gives them nothing.
  for (const fork of [cross, { x: 44, z: 52 }]) signpost(region, fork, VARGA_ROADS);
}
