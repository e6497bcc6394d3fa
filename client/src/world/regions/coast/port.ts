/** Porto de Salmoura: huts on stilts behind a fence, and a long pier into the sea. */
import { type Assembly, assemble, setDown } from "../../../render/geometry/assembly";
import { cylinder } from "../../../render/geometry/round-shapes";
import { beamGeometry, boxGeometry } from "../../../render/geometry/shapes";
import { boat, cask, hides, lantern, stiltHut } from "../../camp-pieces";
import { fenceRing, fromKit, type PostSite, postAnvil, postCampfire, postForge, postShrine } from "../../post-pieces";
import { COAST, COAST_PLACES, coastlineX } from "../../terrain/regions/coast";
import type { Site } from "../site";

const { post, pierEnd } = COAST_PLACES;
const { PI } = Math;

export function buildPort(region: Site): void {
  const site = region.post(post, "port", region.sight());
  const { world, x, y, z } = site;
  // Open toward the land in the east and toward the pier in the west.
  fenceRing(site, post.r, { model: "cerca_estacas", gap: 0.13 });
  stiltHut(site, 9, -11, Math.atan2(-9, 11));
  for (const [south, fromWater] of [
    [20, 4],
    [33, 6],
  ] as const)
    stiltHut(site, coastlineX(post.z + south) + fromWater - post.x, south, PI / 2 + 0.25);

  postForge({ ...site, kit: null });
  postAnvil({ ...site, kit: null });
  postCampfire({ ...site, kit: null });
  postShrine({ ...site, kit: null });
  hides(site, -8, 9);
  hides(site, -12, 7);
  for (const [dx, dz] of [
    [-15, -3],
    [-15.9, -2.1],
    [-14.8, -1.7],
    [-14, 2.6],
  ] as const)
    cask(site, dx, dz);
  nets(site);
  world.posts?.push({ region: COAST.key, x, y, z, r: post.r + 2 });

  const pier = region.post(post, "port", region.sight());
  buildPier(pier);
  lantern(site, -2, 3);
  lantern(site, 4, -2);
  for (const [dx, dz] of [
    [-24, 3],
    [-62, 1.1],
    [-97, -1.1],
  ] as const)
    lantern(pier, dx, dz);
  boat(pier, -44, 4.4, 0.12, { ashore: true });
  boat(pier, -70, -4.6, -0.2);
}

/** Four metres of planks, no two laid alike, on two stringers. The top lies on y = 0. */
const deck = (form: number): Assembly =>
  assemble((parts) => {
    for (let k = 0; k < 8; k++) {
      const loose = Math.sin(9.7 * k + 4 * form);
      const plank = beamGeometry(0.45, 0.08, 2.5 + 0.22 * loose);
      parts.put(plank, "wood", -1.75 + 0.5 * k, -0.04 - 0.012 * Math.abs(loose), 0.08 * loose, 0.03 * loose);
    }
    for (const side of [-0.85, 0.85]) parts.put(beamGeometry(4.05, 0.2, 0.18), "darkwood", 0, -0.18, side);
  });
const DECKS = [0, 1, 2].map(deck);

/** Two piles with a beam between them and a rope round one. */
const piles: Assembly = assemble((parts) => {
  for (const side of [-1.6, 1.6]) {
    parts.put(cylinder(0.14, 0.18, 3.4, 7), "darkwood", 0, -0.55, side, side);
    parts.put(cylinder(0.17, 0.17, 0.16, 8), "clothTan", 0, 0.62, side);
  }
  parts.put(beamGeometry(0.2, 0.2, 3.3), "darkwood", 0, -0.32, 0);
});

/** Metres from what one walks on to the top of the planks. */
const ABOVE_GROUND = 0.05;

function buildPier(site: PostSite): void {
  const end = COAST.cx + pierEnd.x;
  for (let x = site.x - 20, k = 0; x > end; x -= 4, k++) {
    const y = Math.max(0.35, site.heightAt(x, site.z));
    if (!fromKit(site, "passarela", x, y - 0.12, site.z, PI / 2))
      setDown(site.batcher, DECKS[k % DECKS.length]!, { x, y: y + ABOVE_GROUND, z: site.z });
  }
  for (let x = site.x - 26, k = 0; x > end; x -= 8, k++)
    setDown(site.batcher, piles, { x, y: 0.45, z: site.z }, k % 2 ? PI : 0);
}

/** Nets hang over rails to dry, with red floats. */
function nets(site: PostSite): void {
  const { batcher } = site;
  for (const [dx, dz, yaw] of [
    [-17.2, -7.6, 0.5],
    [-16.4, 8.8, -0.6],
  ] as const) {
    const [x, z] = [site.x + dx, site.z + dz];
    const y = site.heightAt(x, z);
    setDown(batcher, netRail, { x, y, z }, yaw);
    site.world.grid.add(x, z, 0.9, "wall");
  }
}

const netRail: Assembly = assemble((parts) => {
  for (const x of [-1.5, 0, 1.5]) parts.put(beamGeometry(0.1, 1.5, 0.1), "darkwood", x, 0.7, 0, 0, 1, 1, 1, 0.06 * x);
  parts.put(cylinder(0.05, 0.05, 3.4, 6), "darkwood", 0, 1.42, 0, 0, 1, 1, 1, 0, PI / 2);
  // Net: strands that cross, heavier where they gather on the ground.
  for (let k = 0; k < 11; k++) {
    const x = -1.4 + 0.28 * k;
    const strand = boxGeometry(0.03, 1.28, 0.02, 1);
    parts.put(strand, "clothTan", x, 0.78, 0.12, 0, 1, 1, 1, 0.16, 0.22);
    parts.put(strand, "clothTan", x, 0.78, 0.13, 0, 1, 1, 1, 0.16, -0.22);
  }
  for (const [x, size] of [
    [-1.3, 0.1],
    [-0.4, 0.13],
    [0.35, 0.11],
    [1.2, 0.12],
  ] as const)
    parts.put(cylinder(0.6 * size, size, 1.4 * size, 8), "clothRed", x, 0.15, 0.3, x, 1, 1, 1, 0.8);
});
