/** What one finds on the coast: the broken lighthouse, the wreck, the nest, the raiders and the way into the cave. */
import type { BufferGeometry } from "three";
import { clamp, smoothstep, TAU } from "../../../base/numbers";
import { hullGeometry } from "../../../render/geometry/hull";
import { cylinder, sphere, turned } from "../../../render/geometry/round-shapes";
import { beamGeometry, boxGeometry } from "../../../render/geometry/shapes";
import { flameBillboard } from "../../../render/materials/flame";
import { cask, raidersCamp } from "../../camp-pieces";
import { fireLight, groundGlow } from "../../fire-light";
import { gateway } from "../../gates";
import { gateArch, type PostSite } from "../../post-pieces";
import { COAST_PLACES } from "../../terrain/regions/coast";
import { basalt } from "../basalt";
import type { Site } from "../site";
import { boulders } from "./sea-stone";

const { gate, camp, farol, wreck, nest, reef } = COAST_PLACES;
const { PI } = Math;

/** The gate to the valley stands 4 m east of its place. */
export function buildValleyGate(region: Site): void {
  const site = region.post({ x: gate.x + 4, z: gate.z }, "port", region.sight());
  gateArch(site, "x");
  const circle = { x: site.x, z: site.z, r: 3.6 };
  site.world.interactables.push(gateway("vale", circle, "Voltar ao Vale de Aurora", undefined, "costa"));
}

export const buildRaiders = (region: Site): void => raidersCamp(region.post(camp, "", region.sight()), "coast", 0.6);

/** How far the tower's wall has fallen at an angle, 0 being east and π/2 south: one looks into it from the south. */
const fallen = (a: number): number =>
  1.1 * Math.sin(3 * a + 0.6) +
  0.6 * Math.sin(7 * a) -
  0.35 * Math.sin(13 * a) -
  3.4 * clamp(Math.sin(a - 0.25), 0, 1) ** 2;

/** Wall outside and inside, and the floor between: nobody looks through it. */
function towerGeometry(): BufferGeometry {
  const outline = [
    [4.25, -0.6],
    [4.1, 0.5],
    [3.6, 1],
    [3.42, 1.05],
    [3.2, 3.4],
    [3.05, 5.6],
    [2.92, 7.9],
    [2.3, 7.9],
    [2.45, 5.6],
    [2.6, 3.4],
    [2.75, 1.3],
    [0.05, 1.3],
  ] as const;
  const tower = turned(28, 2.2, ...outline);
  const position = tower.getAttribute("position");
  for (let i = 0; i < position.count; i++) {
    const [x, y, z] = [position.getX(i), position.getY(i), position.getZ(i)];
    if (y > 1.35) position.setY(i, y + fallen(Math.atan2(z, x)) * smoothstep(1.4, 7.9, y));
  }
  tower.computeVertexNormals();
  return tower;
}

export function buildLighthouse(region: Site): void {
  const { rng } = region;
  const site = region.post(farol, "", region.sight());
  const { x, y, z, batcher, world } = site;
  batcher.put(towerGeometry(), "ruin", x, y, z);
  batcher.put(boxGeometry(1.3, 2.2, 0.5), "darkstone", x + 3.1, y + 2, z + 1.3, 0.4 + PI / 2);
  for (let k = 0; k < 9; k++) {
    const a = 6.28 * rng();
    const r = 5 + 4 * rng();
    const [px, pz] = [x + r * Math.cos(a), z + r * Math.sin(a)];
    const block = boxGeometry(0.6 + 0.8 * rng(), 0.4 + 0.4 * rng(), 0.5 + 0.6 * rng());
    batcher.put(block, "ruin", px, site.heightAt(px, pz) + 0.2, pz, 3 * rng(), 1, 1, 1, 0.4 * rng(), 0.4 * rng());
  }
  // What fell inward, and the cage of the lamp on top of it.
  for (let k = 0; k < 12; k++) {
    const [px, pz] = [x + 1.7 * Math.cos(2.4 * k) * Math.sqrt(k / 12), z + 1.7 * Math.sin(2.4 * k) * Math.sqrt(k / 12)];
    const size = 0.35 + 0.06 * (k % 4);
    batcher.put(boxGeometry(1.3 * size, size, size), "ruin", px, y + 1.5 + 0.05 * (12 - k), pz, k, 1, 1, 1, 0.3, 0.2);
  }
  for (let k = 0; k < 6; k++)
    batcher.put(
      cylinder(0.03, 0.03, 1.1, 5),
      "iron",
      x + 0.4 * Math.cos(k),
      y + 2.3,
      z + 0.4 * Math.sin(k),
      0,
      1,
      1,
      1,
      0.35,
    );
  for (const h of [1.85, 2.75])
    batcher.put(cylinder(0.45, 0.45, 0.06, 10, { open: true }), "iron", x, y + h, z - 0.1, 0, 1, 1, 1, 0.35);
  world.grid.add(x, z, 3.9, "wall", true);

  fallenCrown(site);
}

/** The tower's crown lies where one arrives. In it the lamp still burns: cold, and for nobody. */
function fallenCrown({ x, z, batcher, heightAt, world, group }: PostSite): void {
  const middle = { x: x + 1.5, z: z + 7.2 };
  for (let k = 0; k < 9; k++) {
    const a = 0.35 + 0.56 * k;
    const [px, pz] = [middle.x + 2.3 * Math.cos(a), middle.z + 1.9 * Math.sin(a)];
    if (k === 2 || k === 3) continue; // here one steps in
    const high = 0.55 + 0.5 * ((k * 7) % 3);
    const y = heightAt(px, pz) + high / 2 - 0.12;
    batcher.put(
      boxGeometry(1.25, high, 0.62),
      "ruin",
      px,
      y,
      pz,
      PI / 2 - a,
      1,
      1,
      1,
      0.08 * Math.sin(3 * k),
      0.1 * Math.cos(5 * k),
    );
  }
  const y = heightAt(middle.x, middle.z);
  for (let k = 0; k < 7; k++) {
    const a = (TAU * k) / 7;
    const bar = cylinder(0.03, 0.03, 1.2, 5);
    batcher.put(bar, "iron", middle.x + 0.5 * Math.cos(a), y + 0.55, middle.z + 0.5 * Math.sin(a), 0, 1, 1, 1, 0.25);
  }
  for (const up of [0.02, 1.1])
    batcher.put(
      cylinder(0.56, 0.56, 0.08, 12),
      "iron",
      middle.x,
      y + up,
      middle.z + 0.25 * (up - 0.5),
      0,
      1,
      1,
      1,
      0.25,
    );
  for (let k = 0; k < 10; k++) {
    const a = 2.4 * k;
    const r = 0.7 + 0.12 * k;
    const shard = boxGeometry(0.16, 0.02, 0.1, 1);
    batcher.put(shard, "coldglass", middle.x + r * Math.cos(a), y + 0.06, middle.z + r * Math.sin(a), k, 1, 1, 1, 0.3);
  }
  const wisp = flameBillboard(0.5, [0.06, 0.42, 0.62], 1.2);
  wisp.position.set(middle.x, y + 0.3, middle.z);
  group.add(wisp);
  batcher.put(groundGlow(middle.x, middle.z, 4.6, heightAt), "coldglow", 0, 0, 0);
  world.grid.add(middle.x, middle.z, 0.6, "prop");
  fireLight(world, { x: middle.x, y: y + 1.7, z: middle.z }, 0x7ac8ff, 5, 13);
}

/** The stern still holds; of the bow the ribs are left. The keel lies along z, turned a little. */
export function buildWreck(region: Site): void {
  const site = region.post(wreck, "", region.sight());
  const { x, z, batcher, world } = site;
  const y = Math.max(-0.4, site.y);
  const yaw = 0.3;
  /** A point `along` the keel and `side` metres beside it. */
  const at = (along: number, side: number) => ({
    x: x + along * Math.sin(yaw) + side * Math.cos(yaw),
    z: z + along * Math.cos(yaw) - side * Math.sin(yaw),
  });
  const put = (
    shape: BufferGeometry,
    key: string,
    along: number,
    side: number,
    up: number,
    tiltX = 0,
    tiltZ = 0,
  ): void => {
    const p = at(along, side);
    batcher.put(shape, key, p.x, y + up, p.z, yaw, 1, 1, 1, tiltX, tiltZ);
  };
  const hull = hullGeometry(13.4, 4.8, 2.5, 0.02, 0.5).rotateY(PI / 2);
  put(hull, "darkwood", 0, 0, -0.15, 0.08, 0.16);
  put(boxGeometry(0.42, 0.42, 13), "darkwood", 0, 0, 0.1, 0.08);
  for (let k = -5; k <= 5; k++) {
    for (const side of [-1, 1]) {
      const high = 2.7 - 0.14 * Math.abs(k) - (k > 2 && side > 0 ? 0.9 : 0);
      const rib = beamGeometry(0.2, high, 0.26);
      if (k < 1) put(rib, "darkwood", 1.15 * k, 1.75 * side, 1.05, 0, -0.2 * side);
      else put(rib, "darkwood", 1.15 * k, (1.5 - 0.12 * k) * side, 0.95 - (2.7 - high) / 2, 0, -0.42 * side);
    }
  }
  // Strakes that held on to the bow's ribs, thwarts, the mast over the side with what is left of its sail.
  for (const [along, side, up, long] of [
    [2.9, 1.35, 0.55, 3.4],
    [3.5, 1.55, 1.15, 2.2],
    [2.6, -1.4, 0.6, 2.8],
  ] as const)
    put(beamGeometry(0.07, 0.34, long), "wood", along, side, up, 0, -0.4 * Math.sign(side));
  for (const along of [-4, -2.4]) put(boxGeometry(3.6, 0.09, 0.5), "wood", along, 0, 1.5, 0, 0.16);
  const mast = cylinder(0.11, 0.17, 8.4, 7).rotateZ(PI / 2 - 0.2);
  put(mast, "wood", 0.9, 4, 1);
  put(cylinder(0.06, 0.08, 3.8, 6).rotateX(PI / 2), "wood", 1.1, 6.4, 0.75, 0.1);
  for (const [k, long] of [1.5, 2.3, 1.1, 1.8].entries()) {
    const rag = boxGeometry(0.86, 0.02, long, 1.1);
    put(rag, "clothTan", 0.3 + 0.2 * k, 4.9 + 0.84 * k, 0.42 - 0.09 * k, 0.12 * (k % 2 ? 1 : -1), -0.1);
  }
  for (const [along, r] of [
    [0, 2.2],
    [-4.5, 1.8],
    [4.5, 1.8],
  ] as const) {
    const p = at(along, 0);
    world.grid.add(p.x, p.z, r, "wall");
  }
  cask(site, 5.6, 3.8);
  cask(site, 6.5, 3.1);
}

const NEST_ROCKS = [
  boulders(0, 0.06, [5, 1.15, 1.5, 0, 0], [9, 0.55, 0.6, 1.3, 0.6], [16, 0.4, 0.35, 0.7, 1.2]),
  boulders(0, 0, [12, 1.25, 1.05, 0, 0], [17, 0.7, 0.85, -1.2, 0.5]),
  boulders(0, 0.12, [21, 0.95, 1.7, 0, 0], [8, 0.8, 0.6, 0.4, 1.2]),
] as const;

/** A ring of boulders, open toward the sea, full of what the crab left of others. */
export function buildNest(region: Site): void {
  const { rng } = region;
  const site = region.post(nest, "", region.sight());
  const { batcher, world } = site;
  const r = nest.r - 2;
  for (let k = 0; k < 10; k++) {
    const a = (TAU * k) / 10;
    if (Math.cos(a) < -0.6) continue;
    const [x, z] = [site.x + r * Math.cos(a), site.z + r * Math.sin(a)];
    region.near.push({ x, z, r: 6.28 * rng(), s: 0.9 + 0.5 * rng(), form: NEST_ROCKS[k % NEST_ROCKS.length]! });
    world.grid.add(x, z, 0.9, "rock");
  }
  for (let k = 0; k < 12; k++) {
    const a = 6.28 * rng();
    const away = 7 * rng();
    const [x, z] = [site.x + away * Math.cos(a), site.z + away * Math.sin(a)];
    const bone = cylinder(0.045, 0.065, 0.5 + 0.4 * rng(), 6).rotateX(PI / 2);
    batcher.put(bone, "bone", x, site.heightAt(x, z) + 0.06, z, 6 * rng());
  }
  for (let k = 0; k < 7; k++) {
    const a = 0.9 * k + 0.4;
    const away = 3 + (k % 3) * 2.2;
    const [x, z] = [site.x + away * Math.cos(a), site.z + away * Math.sin(a)];
    batcher.put(
      shell(),
      "shellbone",
      x,
      site.heightAt(x, z) + 0.02,
      z,
      2 * k,
      0.7 + 0.25 * (k % 3),
      undefined,
      undefined,
      0.2,
    );
  }
}

/**
 * Where the hills fall into the sea one could wade along their foot, round the end of the land. Great rocks stand there.
 * Local metres.
 */
const SEA_STACKS = [
  { x: -113, z: -186, yaw: 1.1 },
  { x: -96, z: 186, yaw: 2.7 },
] as const;

export function buildSeaStacks(region: Site): void {
  const batcher = region.sight();
  for (const { x, z, yaw } of SEA_STACKS) {
    const at = region.at({ x, z });
    basalt(batcher, "a", [at.x, -1.4, at.z], yaw, 1.5);
    const upper = at.z + 3 * Math.sign(z);
    basalt(batcher, "a", [at.x + 0.4, 1.6, upper], yaw + 2, 1.4);
    for (const pz of [at.z, upper]) region.world.grid.add(at.x, pz, 2.6, "rock");
  }
}

/** Half of a broken carapace, hollow side up or down. */
export const shell = (): BufferGeometry =>
  turned(9, 1, [0.02, 0.34], [0.4, 0.26], [0.6, 0.06], [0.66, -0.05], [0.55, 0.04], [0.36, 0.2], [0.02, 0.27]);

/** They ride on the water on both sides of the spit. */
export function buildReefFloats(region: Site): void {
  const batcher = region.sight();
  for (let k = 0; k < 4; k++) {
    const { x, z } = region.at(reef, 14 + 4 * k, k % 2 ? 6.8 : -6.8);
    batcher.put(sphere(0.24, 10, 7), "clothRed", x, 0.12, z);
    batcher.put(cylinder(0.02, 0.02, 0.9, 5), "wood", x, 0.6, z, 0, 1, 1, 1, 0.1);
    batcher.put(boxGeometry(0.3, 0.2, 0.01, 1), "clothRed", x + 0.15, 0.92, z);
  }
}
