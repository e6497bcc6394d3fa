/** Wood and canvas of an outpost: a watchtower, a tent, and goods. */

import { cone, cylinder } from "../render/geometry/round-shapes";
import { beamGeometry, boxGeometry, triangleGeometry } from "../render/geometry/shapes";
import { fromKit, type PostSite } from "./post-pieces";
import { bulge, crate } from "./town/props";

const { PI } = Math;

/** Four legs, a railed floor and a slate roof, about 10 m high. */
export function watchtower(site: PostSite, dx: number, dz: number): void {
  const { world, batcher, y } = site;
  const [x, z] = [site.x + dx, site.z + dz];
  world.grid.add(x, z, 1.9, "wall", true);
  if (fromKit(site, "torre_vigia", x, y, z, -PI / 4)) return;

  for (const sx of [-1.3, 1.3])
    for (const sz of [-1.3, 1.3]) batcher.put(beamGeometry(0.3, 7, 0.3), "darkwood", x + sx, y + 3.2, z + sz);
  // Crossed braces on all four sides.
  for (let side = 0; side < 4; side++) {
    const a = (side * PI) / 2;
    const [px, pz] = [x + 1.32 * Math.sin(a), z + 1.32 * Math.cos(a)];
    for (const tilt of [-0.86, 0.86])
      batcher.put(beamGeometry(0.12, 3.5, 0.08), "darkwood", px, y + 1.5, pz, a, 1, 1, 1, 0, tilt);
    batcher.put(beamGeometry(2.6, 0.16, 0.16), "darkwood", px, y + 2.9, pz, a);
    batcher.put(beamGeometry(2.9, 0.16, 0.16), "darkwood", px, y + 6, pz, a);
    const [rx, rz] = [x + 1.62 * Math.sin(a), z + 1.62 * Math.cos(a)];
    for (const rail of [6.65, 7.1]) batcher.put(beamGeometry(3.4, 0.14, 0.1), "wood", rx, y + rail, rz, a);
    for (const post of [-1.55, 0, 1.55])
      batcher.put(beamGeometry(0.14, 0.9, 0.14), "wood", rx + post * Math.cos(a), y + 6.7, rz - post * Math.sin(a));
    const [cx, cz] = [x + 1.5 * Math.sin(a + PI / 4) * Math.SQRT2, z + 1.5 * Math.cos(a + PI / 4) * Math.SQRT2];
    batcher.put(beamGeometry(0.16, 1.6, 0.16), "darkwood", cx, y + 7, cz);
  }
  batcher.put(boxGeometry(3.4, 0.2, 3.4), "wood", x, y + 6.2, z);
  batcher.put(cone(2.6, 1.6, 4), "roofSlate", x, y + 8.5, z, PI / 4);
}

/** A round tent whose poles cross at the top. Its door looks at the middle of the post. */
export function tent(site: PostSite, dx: number, dz: number): void {
  const { world, batcher } = site;
  const [x, z] = [site.x + dx, site.z + dz];
  const y = site.heightAt(x, z);
  const yaw = Math.atan2(-dx, -dz);
  world.grid.add(x, z, 2.4, "wall");
  if (fromKit(site, "tenda", x, y, z, yaw)) return;

  const canvas = yaw + PI / 6;
  batcher.put(cone(3, 3.2, 6, 1.1), "clothTan", x, y + 1.55, z, canvas);
  const slope = Math.atan2(3, 3.2);
  for (let k = 0; k < 6; k++) {
    const a = canvas + (k * PI) / 3;
    // A seam on each edge, a hem below, and a rope to a peg.
    const seam = boxGeometry(0.16, 4.4, 0.06, 1).rotateX(-slope).translate(0, 1.57, 1.52);
    batcher.put(seam, "leather", x, y, z, a);
    const hem = boxGeometry(3, 0.34, 0.05, 1).rotateX(-0.68).translate(0, 0.12, 2.53);
    if (k > 0) batcher.put(hem, "leather", x, y, z, a + PI / 6);
    const rope = boxGeometry(0.04, 0.04, 1.5, 1).rotateX(0.62).translate(0, 0.42, 3.1);
    batcher.put(rope, "clothTan", x, y, z, a);
    batcher.put(cylinder(0.03, 0.05, 0.3, 5), "darkwood", x + 3.72 * Math.sin(a), y + 0.08, z + 3.72 * Math.cos(a));
  }
  // The flap looks at the fire; the poles stick out above.
  const flap = triangleGeometry(1.7, 2.4, 1).rotateX(-0.68).translate(0, 0, 2.66);
  batcher.put(flap, "leather", x, y - 0.02, z, yaw);
  for (let k = 0; k < 3; k++) {
    const pole = cylinder(0.05, 0.06, 1.1, 5).translate(0, 0.35, 0).rotateZ(0.35);
    batcher.put(pole, "darkwood", x, y + 3.05, z, yaw + (k * PI) / 1.5);
  }
}

/** Two crates and a barrel, as the caravans leave them. */
export function supplies({ world, batcher, heightAt, ...post }: PostSite, dx: number, dz: number): void {
  const [x, z] = [post.x + dx, post.z + dz];
  const y = heightAt(x, z);
  batcher.put(crate(0.95), "wood", x - 0.45, y + 0.46, z, 0.25);
  batcher.put(crate(0.7), "wood", x - 0.38, y + 1.28, z + 0.05, 0.8);
  const barrel = bulge(cylinder(0.38, 0.38, 0.95, 12, { rings: 4, tile: 1.3 }), 0.4, 0.95);
  batcher.put(barrel, "wood", x + 0.55, y + 0.47, z + 0.1);
  for (const h of [0.2, 0.75]) batcher.put(cylinder(0.43, 0.43, 0.06, 12), "iron", x + 0.55, y + h, z + 0.1);
  world.grid.add(x, z, 0.9, "prop");
}
