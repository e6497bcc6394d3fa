/** Porto de Salmoura: huts on stilts behind a fence, and a long pier into the sea. */
import { type Assembly, assemble, besideIt, setDown } from "../../../render/geometry/assembly";
import { cylinder, sphere } from "../../../render/geometry/round-shapes";
import { beamGeometry, boxGeometry, triangleGeometry } from "../../../render/geometry/shapes";
import { layWalkway } from "../../areas/kits";
import { boat, cask, hides, lantern, stiltHut } from "../../camp-pieces";
import { fenceRing, type PostSite, postAnvil, postCampfire, postForge, postShrine } from "../../post-pieces";
import { boardwalkZ, COAST, COAST_PLACES, coastlineX } from "../../terrain/regions/coast";
import type { WorldPoint } from "../../types";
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
  boardwalk(site);
  catchOfTheDay(site);
  world.posts?.push({ region: COAST.key, x, y, z, r: post.r + 2 });

  const pier = region.post(post, "port", region.sight());
  standOnPlanks(region, buildPier(pier));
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

/** Which of the texture's boards a plank shows: few are new and light. */
const boardOf = (k: number): number => [0, 2, 1, 3, 0, 1, 2, 0, 1, 2, 1][k % 11]!;

/** Four metres of planks, no two laid alike, on two stringers. The top lies on y = 0. */
const deck = (form: number): Assembly =>
  assemble((parts) => {
    for (let k = 0; k < 11; k++) {
      const loose = Math.sin(9.7 * k + 4 * form);
      const wide = 0.32 + 0.035 * Math.sin(5.3 * k + form);
      const plank = beamGeometry(wide, 0.08, 2.95 + 0.2 * loose, 2, boardOf(k + 4 * form));
      const turn = (loose > 0 ? PI : 0) + 0.025 * loose;
      parts.put(plank, "wood", -1.82 + 0.364 * k, -0.04 - 0.012 * Math.abs(loose), 0.08 * loose, turn);
    }
    // The outer boards hide the bank of stones on which it all rests.
    for (const side of [-1.42, 1.42]) parts.put(beamGeometry(4.05, 0.62, 0.1), "darkwood", 0, -0.4, side);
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
/** Where the planks begin, west of the port: in whole decks from here they reach as far as one can walk. */
const START = 19.4;
/** Height of the bank on which the pier rests: no plank lies lower, or sand would show through. */
const BANK = 0.45;

/** Where the pier's piles stand, local metres. */
export const PILES: readonly number[] = Array.from(
  { length: Math.ceil((post.x - 26 - pierEnd.x) / 8) },
  (_, k) => post.x - 26 - 8 * k,
);

/** Answers how high its planks lie at a place along it. */
function buildPier(site: PostSite): (x: number) => number {
  const end = COAST.cx + pierEnd.x;
  const { heightAt, drawn = heightAt, z } = site;
  const piece = site.kit?.["passarela"];
  const top = (x: number): number => Math.max(BANK, ...[-1.2, 0, 1.2].map((dz) => drawn(x, z + dz))) + ABOVE_GROUND;
  const joints: WorldPoint[] = [];
  for (let x = site.x - START; x > end - 2; x -= 4) joints.push({ x, y: top(x), z });
  joints.slice(1).forEach((to, k) => {
    const from = joints[k]!;
    const x = (from.x + to.x) / 2;
    // Where the sand bulges between two joints, both lie higher.
    const bulge = Math.max(0, top(x) - (from.y + to.y) / 2);
    from.y += bulge;
    to.y += bulge;
    if (!piece) setDown(site.batcher, DECKS[k % DECKS.length]!, { x, y: top(x), z });
  });
  if (piece) site.copies.push(...layWalkway(piece, joints));
  for (const [k, x] of PILES.entries())
    setDown(site.batcher, piles, { x: COAST.cx + x, y: 0.45, z: site.z }, k % 2 ? PI : 0);
  return top;
}

/** On the pier people are drawn on its planks, and not on the ground below. */
function standOnPlanks({ world: { drawnLand } }: Site, top: (x: number) => number): void {
  if (!drawnLand) return;
  const ground = drawnLand.heightAt;
  const [west, east] = [COAST.cx + pierEnd.x - 2, COAST.cx + post.x - START];
  drawnLand.heightAt = (x, z) =>
    Math.abs(z - COAST.cz - post.z) < 1.5 && x > west && x < east ? top(x) : ground(x, z);
}

/** Planks over the sand, from the road to the pier: the port's one street. */
function boardwalk({ batcher, heightAt, drawn = heightAt, x, z }: PostSite): void {
  for (let dx = 21.5, k = 0; dx > -21; dx -= 0.52, k++) {
    const loose = Math.sin(12.9 * k);
    // Some are missing, and the wind has buried others.
    if (loose > 0.93) continue;
    const [px, pz] = [x + dx, z + boardwalkZ(dx) + 0.12 * loose];
    const y = Math.max(drawn(px, pz - 0.8), drawn(px, pz + 0.8)) + 0.015;
    const plank = beamGeometry(0.44, 0.07, 2.2 + 0.35 * Math.sin(7.7 * k), 2, boardOf(k));
    batcher.put(plank, "wood", px, y, pz, 0.05 * loose, 1, 1, 1, 0, 0.02 * loose);
  }
}

const FISH = assemble((parts) => {
  parts.put(sphere(0.5, 8, 6), "fish", 0, 0, 0, 0, 0.62, 0.22, 0.17);
  parts.put(triangleGeometry(0.22, 0.2, 1), "fish", -0.42, 0, 0, 0, 1, 1, 1, 0, -PI / 2);
  parts.put(triangleGeometry(0.22, 0.2, 1), "fish", -0.42, 0, 0, PI, 1, 1, 1, 0, PI / 2);
});

/** Trays of fish in salt, ropes in coils and a heap of red floats. */
function catchOfTheDay(site: PostSite): void {
  const { batcher, heightAt } = site;
  const ground = (dx: number, dz: number) => {
    const [x, z] = [site.x + dx, site.z + dz];
    return { x, y: heightAt(x, z), z };
  };
  for (const [dx, dz, yaw] of [
    [-7.4, 4.9, 0.2],
    [-6.1, 5.3, -0.15],
    [5.6, -3.4, 0.5],
  ] as const) {
    const at = ground(dx, dz);
    setDown(batcher, TRAY, at, yaw);
    for (let k = 0; k < 5; k++) {
      const { x, z } = besideIt(at.x, at.z, yaw, 0.06 * (k % 2), -0.26 + 0.13 * k);
      setDown(batcher, FISH, { x, y: at.y + 0.33, z }, yaw + (k % 2 ? 0.1 : PI - 0.1));
    }
  }
  for (const [dx, dz, size] of [
    [-5.2, -1.9, 1],
    [-17.4, 2.2, 1.2],
    [13.5, 2, 0.9],
  ] as const)
    for (let k = 0; k < 4; k++) {
      const { x, y, z } = ground(dx, dz);
      const ring = cylinder(0.4 - 0.05 * k, 0.42 - 0.05 * k, 0.08, 11);
      batcher.put(ring, "clothTan", x + 0.02 * k, y + 0.04 + 0.075 * k, z, k, size);
    }
  for (let k = 0; k < 6; k++) {
    const { x, y, z } = ground(-15.4 + 0.28 * (k % 3), 5.2 + 0.26 * Math.floor(k / 3));
    batcher.put(sphere(0.15, 8, 6), "clothRed", x, y + 0.12 + 0.05 * (k % 2), z);
  }
}

const TRAY = assemble((parts) => {
  parts.put(boxGeometry(0.95, 0.26, 0.78, 1), "wood", 0, 0.13, 0);
  parts.put(boxGeometry(0.85, 0.02, 0.68, 1), "salt", 0, 0.27, 0);
});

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
