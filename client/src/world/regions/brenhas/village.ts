/** Vila do Musgo: the only warm place of the woods. */
import { assemble, setDown } from "../../../render/geometry/assembly";
import type { MeshBatcher } from "../../../render/geometry/mesh-batcher";
import { cylinder, sphere } from "../../../render/geometry/round-shapes";
import { beamGeometry, boxGeometry } from "../../../render/geometry/shapes";
import { cask, hides, lantern, stiltHut } from "../../camp-pieces";
import { groundGlow } from "../../fire-light";
import { fenceRing, type PostSite, postAnvil, postCampfire, postForge, postShrine } from "../../post-pieces";
import { BRENHAS, BRENHAS_PLACES } from "../../terrain/regions/brenhas";
import { rockGeometry } from "../../vegetation/rocks";
import type { Site } from "../site";

const { PI } = Math;

/** What nobody tells apart in this shade is made of the same: each material is drawn by itself, and its shadow too. */
const SAME: { readonly [key: string]: string | undefined } = {
  leather: "hide",
  clothTan: "hide",
  wood: "darkwood",
  stone: "menhir",
  darkbrick: "darkstone",
};

/**
 * Changes the batcher it is given and returns that same object, so everybody who holds it gets the
 * swap. No target in SAME is itself a key, so one lookup is enough and wrapping twice changes
 * nothing more.
 */
function fewMaterials(batcher: MeshBatcher): MeshBatcher {
  const { add } = batcher;
  // `add` was taken off its object, so it needs call to get its `this` back. Keys without an entry
  // pass through as they are.
  batcher.add = (geometry, key, matrix) => add.call(batcher, geometry, SAME[key] ?? key, matrix);
  return batcher;
}

export function buildVillage(region: Site): void {
  const { post } = BRENHAS_PLACES;
  // The batcher is wrapped before the post is made, so whatever is built through the site uses the
  // reduced set.
  const site = region.post(post, "village", fewMaterials(region.sight()));
  const { world, x, y, z } = site;
  // Open to the gate in the south and to the woods in the north.
  fenceRing(site, post.r, { model: "cerca_estacas", open: [-PI / 2, PI / 2], gap: 0.13 });
  for (const [dx, dz] of [
    [10, -10],
    [-12, 9],
    [-13, -3],
  ] as const) {
    // Turns the hut toward the centre. For (10, -10) this is -45 degrees, whose direction is
    // (-0.71, 0.71).
    const yaw = Math.atan2(-dx, -dz);
    stiltHut(site, dx, dz, yaw, { look: { wall: "darkwood" }, scale: 0.95 });
    // The light is laid only where the kit has no hut model of its own.
    if (!site.kit?.["cabana_palafita"]) windowLight(site, dx, dz, yaw);
  }
  // A shallow copy without a kit: the four pieces below can't find a model in it, but still write
  // to the same batcher and world.
  const plain: PostSite = { ...site, kit: null };
  postForge(plain);
  postAnvil(plain);
  postCampfire(plain);
  postShrine(plain, -9, -11);
  hides(site, 9, 2);
  hides(site, -7, 5);
  for (const a of [0.4, 2.3, 4.1]) {
    // Three seats in a circle of 2.4 around (-4, -4). Each log is laid along x and then turned by
    // PI / 2 - a, which sets it square to the line from the middle.
    const [dx, dz] = [-4 + 2.4 * Math.cos(a), -4 + 2.4 * Math.sin(a)];
    const log = cylinder(0.28, 0.3, 1.6, 8).rotateZ(PI / 2);
    site.batcher.put(log, "bark outdoors", x + dx, y + 0.25, z + dz, PI / 2 - a);
  }
  for (const [dx, dz] of [
    [-2, 3],
    [2, -8],
    [3, 24],
    [-3, -24],
    [13, 6],
  ] as const)
    lantern(site, dx, dz);
  cask(site, 4.2, 11.4);
  cask(site, -9.6, -6.4);
  herbRack(site);
  for (let k = 0; k < 26; k++) mossStone(site, k);
  // The entry reaches 2 m beyond the fence. A world without a list of posts is skipped.
  world.posts?.push({ region: BRENHAS.key, x, y, z, r: post.r + 2 });
}

/** Warm light before a hut's door. */
function windowLight({ batcher, x, z, drawn, heightAt }: PostSite, dx: number, dz: number, yaw: number): void {
  // The spot lies 3.4 from the hut's centre in the direction it faces. The hut at (10, -10) gets
  // its light near (7.6, -7.6).
  const [px, pz] = [x + dx + 3.4 * Math.sin(yaw), z + dz + 3.4 * Math.cos(yaw)];
  batcher.put(groundGlow(px, pz, 2.6, drawn ?? heightAt), "pool", 0, 0, 0);
}

/** Stepping stones from opening to opening, half sunk in moss. */
function mossStone({ batcher, heightAt, x, z }: PostSite, k: number): void {
  // The 26 stones run from 21 to -20.5 along z. A slow sway of 0.9 and a step of 0.45 to alternate
  // sides keep them within 1.35 of the middle line.
  const dz = 21 - 1.66 * k;
  const dx = 0.9 * Math.sin(0.9 * k) + (k % 2 ? 0.45 : -0.45);
  const y = heightAt(x + dx, z + dz);
  batcher.put(STONE, "menhir", x + dx, y + 0.02, z + dz, 2 * k, 0.52, 0.16, 0.42);
}
/**
 * One geometry for the whole path; the yaw of 2 * k hides the repetition.
 */
const STONE = rockGeometry(4.4, 1);

const rack = assemble((parts) => {
  for (const x of [-1, 1]) parts.put(beamGeometry(0.09, 1.9, 0.09), "darkwood", x, 0.9, 0);
  for (const y of [1.2, 1.75]) parts.put(beamGeometry(2.3, 0.06, 0.06), "wood", 0, y, 0);
  // Bundles that hang head down.
  for (let k = 0; k < 9; k++) {
    // Odd bundles hang under the rail at 1.75 and even ones under the rail at 1.2. Half a bundle
    // is 0.18, so their tops end at 1.68 and 1.13, just below the wood.
    const [x, y] = [-0.88 + 0.22 * k, k % 2 ? 1.5 : 0.95];
    parts.put(cylinder(0.03, 0.1, 0.36, 6), k % 3 ? "moss" : "clothTan", x, y, 0.02, k, 1, 1, 1, 0.08 * ((k % 3) - 1));
  }
  parts.put(boxGeometry(1.3, 0.3, 0.5, 1), "wood", 0.1, 0.15, 0.4);
  for (let k = 0; k < 4; k++) parts.put(sphere(0.12, 7, 5), k % 2 ? "clothTan" : "moss", -0.35 + 0.28 * k, 0.34, 0.4);
});

/** Where the herbalist dries what the woods give. */
function herbRack(site: PostSite): void {
  const [x, z] = [site.x + 5.4, site.z - 9.2];
  setDown(site.batcher, rack, { x, y: site.heightAt(x, z), z }, -0.5);
  site.world.grid.add(x, z, 0.9, "wall");
}
