/** Piers of planks with a boat: on the island, and at the village's quay. */

import type { Object3D } from "three";
import { groundDist } from "../../../base/distance";
import { makeRng } from "../../../base/random";
import { ISLAND_QUAYS } from "../../../island/rules/layout";
import { assemble, besideIt, setDown } from "../../../render/geometry/assembly";
import { hullFloorGeometry, hullGeometry } from "../../../render/geometry/hull";
import { MeshBatcher } from "../../../render/geometry/mesh-batcher";
import { cone, cylinder } from "../../../render/geometry/round-shapes";
import { beamGeometry, boxGeometry } from "../../../render/geometry/shapes";
import { flameBillboard } from "../../../render/materials/flame";
import { fireGlow, fireLight } from "../../fire-light";
import type { GroundPoint, World } from "../../types";

/**
 * Puts wooden piers, boats and lamps into a batcher that merges their parts for drawing. The boat
 * and the lamp post are assembled once, when the module loads, and set down by moor and putLamp as
 * often as needed; pier lays its boards, beams and piles along a line between two points. These
 * three leave the flush to whoever owns the batcher. buildAuroraPier runs them for the village
 * with its own batcher, adds the sign, the flame and its light, flushes, and last records the quay
 * in the world.
 */
type Batcher = Pick<MeshBatcher, "put">;

/** 4.2 m, its bow toward +x. */
const ferry = assemble((parts) => {
  parts.put(hullGeometry(4.6, 1.8, 0.85), "darkwood", 0, 0, 0);
  parts.put(hullFloorGeometry(4.6, 1.8, 0.85, 0.28), "wood", 0, 0, 0);
  for (const side of [-1, 1]) parts.put(beamGeometry(3, 0.07, 0.06), "wood", 0, 0.68, 0.86 * side);
  for (const x of [-1, 0.4]) parts.put(boxGeometry(0.3, 0.07, 1.5, 1), "wood", x, 0.46, 0);
  // Two poles, one on each side. A cylinder is made upright, so the last argument tips it by 1.53,
  // just short of a quarter turn (1.571), and it lies nearly flat along the boat.
  for (const side of [-0.4, 0.35])
    parts.put(cylinder(0.03, 0.035, 2.6, 5), "wood", -0.1, 0.62, side, 0.05, 1, 1, 1, 0, 1.53);
  parts.put(cylinder(0.2, 0.22, 0.1, 9), "clothTan", -1.6, 0.5, 0.1);
});

const lampPost = assemble((parts) => {
  parts.put(cylinder(0.07, 0.09, 2.7, 6), "darkwood", 0, 1.35, 0);
  parts.put(boxGeometry(0.26, 0.3, 0.26), "glassWarm", 0, 2.5, 0);
  for (const x of [-0.14, 0.14])
    for (const z of [-0.14, 0.14]) parts.put(boxGeometry(0.035, 0.34, 0.035), "iron", x, 2.5, z);
  parts.put(cone(0.24, 0.18, 4), "iron", 0, 2.75, 0, Math.PI / 4);
});

/**
 * y is the foot of the post. This gives the wood, glass and iron but no light: the caller adds the
 * flame, 2.5 above the foot, where the glass sits.
 */
export const putLamp = (batcher: Batcher, x: number, y: number, z: number): void =>
  setDown(batcher, lampPost, { x, y, z });

/** Swims a hand deep. */
export function moor(batcher: Batcher, { grid }: Pick<World, "grid">, { x, z }: GroundPoint, yaw: number): void {
  setDown(batcher, ferry, { x, y: -0.18, z }, yaw);
  grid.add(x, z, 1.1, "wall");
}

export interface PierOptions {
  from: GroundPoint;
  to: GroundPoint;
  /** Height of the deck at a world point. */
  deck(x: number, z: number): number;
  /**
   * Asked once for each row of planks, then twice for each pile, so a longer pier also changes how
   * its piles look. A seeded source gives the same pier each time.
   */
  rng(): number;
}

/** Planks, the beams below them, and pairs of piles. */
export function pier(batcher: Batcher, { from, to, deck, rng }: PierOptions): void {
  const long = groundDist(to, from);
  // Measured from +z toward +x: a pier running along +z has yaw 0, one along +x has a quarter
  // turn.
  const yaw = Math.atan2(to.x - from.x, to.z - from.z);
  const at = (along: number, aside = 0): GroundPoint => besideIt(from.x, from.z, yaw, aside, along);
  const planks = [0, 1, 2, 3].map((board) => beamGeometry(2.8, 0.1, 0.33, 2, board));
  const stringer = beamGeometry(0.16, 0.14, 2.1);
  const pile = cylinder(0.13, 0.16, 3, 6);
  // A row is three boards 0.35 apart, so rows follow each other at 1.05 without a wider gap. For a
  // length of 10 the last row is centred at 9.45.
  for (let d = 0; d < long + 0.4; d += 1.05) {
    const chance = rng();
    // Three side by side, none as long, as straight or as new as the next.
    for (let k = 0; k < 3; k++) {
      // One draw serves the whole row: steps of 0.618, wrapped at 1, keep the three values well
      // apart. A chance of 0.5 gives 0.5, 0.118 and 0.736, so shapes 2, 0 and 2, and only the
      // third is dark.
      const own = (chance + 0.618 * k) % 1;
      const { x, z } = at(d + 0.35 * (k - 1), 0.16 * (own - 0.5));
      const plank = planks[Math.floor(4 * own)]!;
      const wood = own > 0.72 ? "darkwood" : "wood";
      batcher.put(plank, wood, x, deck(x, z) + 0.02, z, yaw + 0.05 * (own - 0.5), 0.93 + 0.12 * own);
    }
  }
  // Beams are 2.1 long and set every 2, so neighbours overlap a little and show no gap.
  for (let d = 1; d < long; d += 2)
    for (const side of [-1.2, 1.2]) {
      const { x, z } = at(d, side);
      batcher.put(stringer, "darkwood", x, deck(x, z) - 0.1, z, yaw);
    }
  for (let d = 3; d <= long; d += 3.5)
    for (const side of [-1.55, 1.55]) {
      const { x, z } = at(d, side);
      // The height is fixed in the world and does not follow the deck; only the stretch of up to
      // 15 percent varies the tops.
      batcher.put(pile, "darkwood", x, -0.85, z, 6 * rng(), 1, 1 + 0.15 * rng(), 1);
    }
}

/** The village's quay on the Lago Espelhado, from which one sails to the island. */
export function buildAuroraPier(scene: Object3D, world: World): void {
  const { pier: line, barco } = ISLAND_QUAYS.vila;
  if (!line || !barco) return;
  const { a, b } = line;
  const batcher = new MeshBatcher();
  const { heightAt, M } = world;
  /** Above the highest ground that a plank covers. */
  const deck = (x: number, z: number): number =>
    Math.max(0.5, heightAt(x, z), ...[-1.4, 1.4].flatMap((dz) => [-0.5, 0.5].map((dx) => heightAt(x + dx, z + dz))));
  pier(batcher, { from: a, to: b, deck, rng: makeRng(51733) });
  moor(batcher, world, barco, Math.PI + 0.1);
  const sign = { x: a.x + 1.5, z: a.z + 2.4 };
  const y = heightAt(sign.x, sign.z);
  batcher.put(cylinder(0.07, 0.08, 1.9, 6), "darkwood", sign.x, y + 0.95, sign.z);
  batcher.put(boxGeometry(0.08, 0.5, 1.1), "wood", sign.x, y + 1.6, sign.z);
  const lamp = { x: a.x - 0.4, z: a.z + 1.9 };
  const foot = heightAt(lamp.x, lamp.z);
  putLamp(batcher, lamp.x, foot, lamp.z);
  const flame = flameBillboard(0.14, undefined, 1.4);
  flame.position.set(lamp.x, foot + 2.5, lamp.z);
  scene.add(flame);
  world.fires.push({ ...lamp, y: foot + 2.5, flame, big: false });
  fireGlow(world, scene, lamp, 4, heightAt);
  fireLight(world, { ...lamp, y: foot + 2.2 }, 0xffa860, 4, 11);
  for (const post of [sign, lamp]) world.grid.add(post.x, post.z, 0.25, "wall");
  // Everything put into the batcher has to be there by now. The flame went into the scene by
  // itself, since the list of fires keeps hold of it.
  batcher.flush(scene, M);
  world.caisAurora = { a, b, barco };
}
