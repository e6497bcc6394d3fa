/** Cemitério Esquecido: graves, fence, candles, and the crypt with its glowing door. */
import { type BufferGeometry, ExtrudeGeometry, PlaneGeometry, Shape, Vector3 } from "three";
import { TAU } from "../../base/numbers";
import { type Box, boxes, cone, cylinder } from "../../render/geometry/round-shapes";
import { boxGeometry, gableRoofGeometry, scaleUv, triangleGeometry } from "../../render/geometry/shapes";
import { graveHeap } from "../regions/set-shapes";
import type { TownSite } from "./site";
import { angleBetween } from "./wall";

const { PI } = Math;

/** The fence opens toward the town. */
const GATE_ANGLE = 0.75 * PI;

/** Pale green, as linear light (0.3, 1, 0.5). */
const GRAVE_FLAME = 0x95ffbc;

/**
 * An upright slab 0.8 wide with a round top, its foot at y = 0: straight sides to 0.8, then a half
 * circle of radius 0.4, 1.2 in all before the bevel.
 */
function tombstoneShape(): BufferGeometry {
  const outline = new Shape();
  outline.moveTo(-0.4, 0);
  outline.lineTo(-0.4, 0.8);
  // Clockwise from PI to 0 leads over the top; the other way round the arc would cut down into the
  // slab.
  outline.absarc(0, 0.8, 0.4, PI, 0, true);
  outline.lineTo(0.4, 0);
  outline.closePath();
  const stone = new ExtrudeGeometry(outline, {
    depth: 0.18,
    curveSegments: 6,
    bevelEnabled: true,
    bevelSize: 0.03,
    bevelThickness: 0.03,
    bevelSegments: 1,
  });
  // Moved back by half its depth of 0.18, so that turning and tilting pivot about the middle of
  // the stone.
  return scaleUv(stone.translate(0, 0, -0.09), 0.5);
}

/**
 * Graves and candles draw from the same `site.rng`, so swapping them, or one draw more or less
 * among the graves, changes the numbers the candles get.
 */
export function graveyard(site: TownSite): void {
  graves(site);
  crypt(site);
  fence(site);
  candles(site);
}

/**
 * A grid of 8 by 7 plots, 6.5 m apart, each shifted by up to 0.9 m. Plots too near the crypt or
 * the fence stay empty.
 */
function graves(site: TownSite): void {
  const { x: gx, z: gz } = site.options.AREAS.graveyard;
  const { batcher } = site;
  const rng = () => site.rng();
  const headstone = tombstoneShape();
  const heaps = [3, 7, 12].map((seed) => graveHeap(seed, true));
  for (let k = 0; k < 56; k++) {
    const x = gx - 24 + (k % 8) * 6.5 + (rng() - 0.5) * 1.8;
    const z = gz - 21 + Math.floor(k / 8) * 6.5 + (rng() - 0.5) * 1.8;
    const d = Math.hypot(x - gx, z - gz);
    // Keeps the crypt's ground free and stays inside the fence at 31 m. Plot 0 lies about 32 m out
    // and is dropped; plot 27, about 4.7 m from the middle, falls to the crypt.
    if (d < 7 || d > 28) continue;
    const y = site.ground(x, z);
    // One draw picks the kind: below 0.6 a headstone, below 0.85 a cross, otherwise a pillar on a
    // block.
    const kind = rng();
    if (kind < 0.6) {
      const turn = 0.9 + (rng() - 0.5) * 0.5;
      const width = 0.9 + 0.4 * rng();
      const height = 0.9 + 0.5 * rng();
      const tiltX = (rng() - 0.5) * 0.25;
      const tiltZ = (rng() - 0.5) * 0.2;
      // Sunk by 5 cm so that a tilted stone shows less of a gap at its foot.
      batcher.put(headstone, "stone", x, y - 0.05, z, turn, width, height, 1, tiltX, tiltZ);
    } else if (kind < 0.85) {
      const tilt = (rng() - 0.5) * 0.2;
      batcher.put(boxGeometry(0.2, 1.5, 0.2, 1), "stone", x, y + 0.7, z, 0.9, 1, 1, 1, tilt);
      batcher.put(boxGeometry(0.8, 0.2, 0.2, 1), "stone", x, y + 1.1, z, 0.9, 1, 1, 1, tilt);
    } else {
      batcher.put(cylinder(0.15, 0.3, 2, 4, { tile: 1 }), "stone", x, y + 1, z, PI / 4);
      batcher.put(boxGeometry(0.7, 0.3, 0.7, 1), "stone", x, y + 0.15, z);
    }
    // The stones are heaped before the headstone, not under its middle.
    const [sx, sz] = [x + 0.72 * Math.sin(0.9), z + 0.72 * Math.cos(0.9)];
    // Takes the ground height at its own spot, which on a slope differs from that of the grave.
    batcher.put(heaps[k % heaps.length]!, "stone", sx, site.ground(sx, sz), sz, 0.9, 1, 1, 1, 0, 0, {
      proxy: false,
      lod: false,
    });
    // The same circle for all three kinds; the heap gets none.
    site.collide(x, z, 0.45, "tomb");
  }
}

function crypt(site: TownSite): void {
  const { x, z } = site.options.AREAS.graveyard;
  // Positions passed with `frame` are local to the building, with the door toward +z.
  const frame = site.frameFacing(x, z);
  site.add(frame, boxGeometry(7, 0.6, 8), "stone", 0, 0.3, 0);
  site.add(frame, boxGeometry(5.5, 4.2, 6), "darkbrick", 0, 2.7, -0.6);
  for (let k = 0; k < 4; k++)
    site.add(frame, cylinder(0.28, 0.32, 3.8, 10, { open: true }), "stone", -2.1 + 1.4 * k, 2.5, 2.9);
  site.add(frame, boxGeometry(6, 0.45, 1.6), "stone", 0, 4.6, 2.5);
  site.add(frame, triangleGeometry(6, 1.6), "darkbrick", 0, 4.8, 3.3);
  // The ridge runs from front to back, so that the pediment closes the roof.
  site.add(frame, gableRoofGeometry(5.6, 7.6, 1.6, 0.25, 2), "roofSlate", 0, 4.8, 0);
  // Closes the back of the roof; half a turn makes it face outward.
  site.add(frame, triangleGeometry(5.6, 1.5), "darkbrick", 0, 4.8, -3.5, 0, PI);
  // The wall's front lies at -0.6 + 3 = 2.4. The pane, the door frame and the bars stand at 2.42,
  // 2.45 and 2.52, so that no two share a plane and flicker.
  site.add(frame, new PlaneGeometry(1.6, 2.8), "runePurple", 0, 2, 2.42);
  const doorway = boxes(2, [0.3, 3, 0.3, -0.95, 0, 0], [0.3, 3, 0.3, 0.95, 0, 0], [2.4, 0.35, 0.36, 0, 1.6, 0]);
  site.add(frame, doorway, "darkstone", 0, 2.05, 2.45);
  // This x is a bar's offset within the door, not the graveyard's centre.
  const bars: Box[] = [-0.5, 0, 0.5].map((x) => [0.06, 2.8, 0.05, x, 0, 0]);
  site.add(frame, boxes(1, ...bars, [1.6, 0.07, 0.06, 0, 0.7, 0], [1.6, 0.07, 0.06, 0, -0.7, 0]), "iron", 0, 2, 2.52);
  for (const side of [-2.6, 2.6]) site.add(frame, cone(0.25, 1.2, 4), "darkstone", side, 5.4, 3.2);
  site.collide(x, z, 4.2, "crypt");
  // 4.4 m out, just beyond the collision circle of 4.2, then turned into world metres for the pool
  // and the light.
  const door = new Vector3(0, 0, 4.4).applyMatrix4(frame);
  site.addPool(door.x, door.z, 5, "poolPurple");
  site.addLight(door.x, site.ground(door.x, door.z) + 2.5, door.z, 0x8a5cff, 6, 15);
}

function fence(site: TownSite): void {
  const yard = site.options.AREAS.graveyard;
  const { batcher } = site;
  const r = 31;
  // Posts stand 31 · 0.032, about 1 m, apart.
  for (let a = 0; a < TAU; a += 0.032) {
    if (angleBetween(a, GATE_ANGLE) < 0.1) continue;
    const { x, y, z } = site.round(yard, r, a);
    batcher.put(boxGeometry(0.06, 1.8, 0.06, 1), "iron", x, y + 0.85, z, -a);
    batcher.put(cone(0.07, 0.25, 4), "iron", x, y + 1.85, z);
  }
  for (let a = 0; a < TAU; a += 0.064) {
    // A wider gap than for the posts, because a rail reaches 1 m, about 0.032 rad, to either side
    // of its middle.
    if (angleBetween(a, GATE_ANGLE) < 0.12) continue;
    const { x, y, z } = site.round(yard, r, a);
    // The turn of PI / 2 - a lays the rail along the circle. At 2 m it just covers the 1.98 m to
    // the next one.
    for (const height of [0.4, 1.5]) batcher.put(boxGeometry(2, 0.06, 0.05, 1), "iron", x, y + height, z, PI / 2 - a);
  }
}

function candles(site: TownSite): void {
  const yard = site.options.AREAS.graveyard;
  for (let k = 0; k < 14; k++) {
    const a = TAU * site.rng();
    // Between 9 and 26 m from the middle: clear of the crypt and within the fence. Candles have no
    // collision, so they may stand close to a grave without blocking the way.
    const { x, y, z } = site.round(yard, 9 + 17 * site.rng(), a);
    site.batcher.put(cylinder(0.05, 0.06, 0.3, 6), "bone", x, y + 0.15, z);
    site.addPool(x, z, 1.3, "poolGreen");
    site.addFire(x, y + 0.3, z, 0.12, { color: GRAVE_FLAME, int: 2.5 });
  }
}
