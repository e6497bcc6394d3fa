/**
 * What greets the owner at his pier and leads him to his door: one sees neither the house from the pier nor the pier
 * from the house. It grows with the house, stops nobody, and offers nothing.
 */
import type { BufferGeometry } from "three";
import { makeRng } from "../../../base/random";
import { ISLAND_LAYOUT } from "../../../island/rules/layout";
import { ilhaHeight } from "../../../island/terrain/ground";
import { type Assembly, assemble, setDown } from "../../../render/geometry/assembly";
import { cone, cylinder, sphere } from "../../../render/geometry/round-shapes";
import { boxGeometry } from "../../../render/geometry/shapes";
import { groundGlow } from "../../fire-light";
import { bushGeometry } from "../../vegetation/leaves";
import { rockGeometry } from "../../vegetation/rocks";
import type { Site } from "../site";
import { putLamp } from "./pier";

const { pier } = ISLAND_LAYOUT;

const driftwood = assemble((parts) => {
  parts.put(cylinder(0.1, 0.17, 2.3, 7), "darkwood", 0, 0.95, 0, 0, 1, 1, 1, 0.08, -0.06);
  parts.put(cylinder(0.04, 0.08, 0.7, 5), "darkwood", 0.1, 1.7, 0.1, 0, 1, 1, 1, 0.5, -0.7);
  for (let k = 0; k < 3; k++) parts.put(cylinder(0.15, 0.15, 0.05, 9), "clothTan", -0.03, 1.1 + 0.07 * k, 0.02, k);
});
const net = assemble((parts) => {
  for (const x of [-1.1, 1.1]) parts.put(cylinder(0.05, 0.07, 1.7, 6), "darkwood", x, 0.8, 0);
  parts.put(cylinder(0.03, 0.03, 2.5, 5), "wood", 0, 1.5, 0, 0, 1, 1, 1, 0, Math.PI / 2);
  for (let k = 0; k < 8; k++)
    parts.put(
      boxGeometry(0.025, 0.95 + 0.2 * Math.sin(k), 0.02, 1),
      "clothTan",
      0.27 * k - 0.95,
      1,
      0.03,
      0,
      1,
      1,
      1,
      0,
      0.12 * Math.sin(2 * k),
    );
  for (let k = 0; k < 4; k++)
    parts.put(boxGeometry(2, 0.02, 0.02, 1), "clothTan", 0, 0.62 + 0.24 * k, 0.03, 0, 1, 1, 1, 0, 0.03);
});
const stump = assemble((parts) => {
  parts.put(cylinder(0.3, 0.38, 0.5, 9), "darkwood", 0, 0.22, 0);
  parts.put(cylinder(0.025, 0.03, 0.7, 5), "wood", 0.05, 0.75, 0, 0, 1, 1, 1, 0.5);
  parts.put(boxGeometry(0.05, 0.16, 0.22, 1), "iron", 0.05, 0.5, -0.12, 0, 1, 1, 1, 0.5);
  for (let k = 0; k < 4; k++)
    parts.put(
      cylinder(0.07, 0.08, 0.5, 5),
      "wood",
      0.7,
      0.08 + 0.05 * (k % 2),
      0.14 * k - 0.2,
      0.2 * k,
      1,
      1,
      1,
      Math.PI / 2,
    );
});
const bench = assemble((parts) => {
  parts.put(boxGeometry(1.8, 0.1, 0.45), "wood", 0, 0.48, 0);
  for (const x of [-0.7, 0.7]) parts.put(boxGeometry(0.22, 0.46, 0.4), "stone", x, 0.2, 0);
});
const flowers = assemble((parts) => {
  parts.put(boxGeometry(1.9, 0.16, 0.6), "soil", 0, 0.05, 0);
  for (const z of [-0.32, 0.32]) parts.put(boxGeometry(2, 0.2, 0.08), "stone", 0, 0.07, z);
  for (let k = 0; k < 9; k++) {
    const [x, z] = [0.21 * k - 0.84, 0.14 * Math.sin(4 * k)];
    parts.put(cone(0.1, 0.3, 5), "thatch", x, 0.24, z);
    parts.put(sphere(0.07, 6, 4), k % 3 ? "clothRed" : "plaster", x, 0.43, z);
  }
});
const pennant = assemble((parts) => {
  parts.put(boxGeometry(0.7, 2.6, 0.7), "stone", 0, 1.2, 0);
  parts.put(boxGeometry(0.9, 0.2, 0.9), "stone", 0, 2.55, 0);
  parts.put(cylinder(0.04, 0.05, 1.8, 6), "darkwood", 0, 3.5, 0);
  parts.put(boxGeometry(0.06, 1.3, 0.7), "clothRed", 0, 3.6, 0.38);
});
const hedge = assemble((parts) => {
  parts.put(bushGeometry(0.5).scale(0.52, 0.62, 0.52), "leaf", 0, 0.2, 0);
  parts.put(boxGeometry(0.7, 0.24, 0.7), "stone", 0, 0.08, 0);
});

/** Along the way from the pier's root to the door, on both sides of it. */
function alongWay(site: Site, from: number, to: number, step: number, aside: number, thing: Assembly, turn = 0): void {
  let side = 1;
  for (let z = from; z > to; z -= step) {
    side = -side;
    const at = site.at({ x: aside * side, z });
    if (!site.world.grid.any(at.x, at.z, 0.5)) setDown(site.batcher, thing, at, turn * side);
  }
}

const slab = rockGeometry(6, 1);
/** A hundred of them pave the way, sunk so far that their lower half would be drawn for nobody. */
const paving = without(slab, 0);

/** Leaves out the faces that lie below a height with all their corners. */
function without(shape: BufferGeometry, below: number): BufferGeometry {
  const position = shape.getAttribute("position");
  const corners = Array.from(shape.index!.array);
  const kept = corners.filter((_, i) => {
    const first = i - (i % 3);
    return corners.slice(first, first + 3).some((corner) => position.getY(corner) > below);
  });
  return shape.clone().setIndex(kept);
}

/** What one walks on: stones apart, stones with an edge, or close paving. */
function path(site: Site, level: number): void {
  const rng = makeRng(4520 + level);
  const rows = level === 1 ? [0] : level === 2 ? [-0.45, 0.45] : [-0.75, 0, 0.75];
  for (let z = pier.a.z - 2; z > 6.5; z -= level === 1 ? 1.15 : 0.82)
    for (const x of rows) {
      const at = { x: x + 0.22 * (rng() - 0.5), z: z + 0.2 * (rng() - 0.5) };
      const { x: wx, z: wz } = site.at(at);
      site.batcher.put(paving, "stone", wx, site.drawn(wx, wz) - 0.05, wz, 6 * rng(), 0.4 + 0.06 * rng(), 0.14, 0.36);
    }
}

export function buildGreeting(site: Site, level: number): void {
  const { batcher } = site;
  const put = (thing: Assembly, x: number, z: number, yaw = 0): void => setDown(batcher, thing, site.at({ x, z }), yaw);
  const lamp = (x: number, z: number): void => {
    const at = site.at({ x, z });
    putLamp(batcher, at.x, ilhaHeight(x, z), at.z);
    batcher.put(groundGlow(at.x, at.z, 3, site.drawn), "pool", 0, 0, 0);
  };
  path(site, level);
  if (level === 1) {
    for (const side of [-2.3, 2.3]) put(driftwood, side, 33, side);
    put(net, -4.6, 31, 0.5);
    put(stump, 3.4, 13, 0.6);
    put(stump, -3.8, 26, 2);
  } else if (level === 2) {
    for (const side of [-1, 1]) {
      for (let z = 27; z < 36; z += 1.1) {
        const at = site.at({ x: 2.5 * side, z });
        batcher.put(slab, "stone", at.x, at.y + 0.1, at.z, z, 0.5, 0.34, 0.45);
      }
      lamp(2.4 * side, 26.4);
    }
    put(bench, -4, 30, Math.PI / 2);
    alongWay(site, 23, 8, 4.2, 2.5, flowers, Math.PI / 2);
    lamp(2.3, 15);
  } else {
    for (const side of [-2.6, 2.6]) put(pennant, side, 33);
    alongWay(site, 29, 7, 2.6, 2.3, hedge);
    for (const [x, z] of [
      [-2.4, 27.6],
      [2.4, 19.8],
      [-2.4, 12],
    ] as const)
      lamp(x, z);
  }
}
