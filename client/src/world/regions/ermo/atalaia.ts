/** The Atalaia Calada, and the gate back to the peaks. */
import { TAU } from "../../../base/numbers";
import { assemble, setDown } from "../../../render/geometry/assembly";
import { cone, cylinder } from "../../../render/geometry/round-shapes";
import { boxGeometry } from "../../../render/geometry/shapes";
import { flameBillboard } from "../../../render/materials/flame";
import { namedWorldPos, placeClone } from "../../areas/kits";
import { fireGlow, fireLight } from "../../fire-light";
import { gateway } from "../../gates";
import { type PostSite, portalStone, postAnvil, postForge, postShrine } from "../../post-pieces";
import { STATION_REACH } from "../../stations/station-models";
import { ERMO, ERMO_PLACES } from "../../terrain/regions/ermo";
import type { Site } from "../site";
import { ermoStoneWall, kitOf } from "./places";

const { gate, post } = ERMO_PLACES;
const { PI } = Math;

const tower = assemble((parts) => {
  parts.put(cylinder(2.6, 3, 9, 12), "pedraEsc", 0, 4.3, 0);
  parts.put(cylinder(3.1, 2.8, 0.5, 12), "pedra", 0, 9, 0);
  parts.put(cylinder(2.7, 2.7, 0.08, 12), "snow", 0, 9.28, 0);
  for (let k = 0; k < 8; k++) {
    const a = (k / 8) * TAU;
    parts.put(boxGeometry(0.8, 0.9, 0.5), "pedra", 2.8 * Math.cos(a), 9.7, 2.8 * Math.sin(a), PI / 2 - a);
  }
  for (const y of [3.4, 6.2]) parts.put(cylinder(2.95 - 0.045 * y, 3 - 0.045 * y, 0.3, 12), "pedra", 0, y, 0);
  const [sin, cos] = [Math.sin(0.78), Math.cos(0.78)];
  parts.put(boxGeometry(1.2, 2.2, 0.3), "darkwood", 2.88 * sin, 1.1, 2.88 * cos, 0.78);
  parts.put(boxGeometry(1.6, 0.35, 0.5), "pedra", 2.9 * sin, 2.4, 2.9 * cos, 0.78);
  parts.put(boxGeometry(0.3, 0.8, 0.2, 1), "glassWarm", 2.76 * sin, 5, 2.76 * cos, 0.78);
});

const bowl = assemble((parts) => {
  parts.put(cylinder(0.42, 0.3, 0.5, 10), "iron", 0, 1, 0);
  parts.put(cylinder(0.36, 0.36, 0.05, 10), "ember", 0, 1.24, 0);
  parts.put(cylinder(0.08, 0.12, 0.8, 7), "iron", 0, 0.4, 0);
  for (let k = 0; k < 3; k++)
    parts.put(boxGeometry(0.07, 0.06, 0.5, 1), "iron", 0.2 * Math.sin(2.1 * k), 0.05, 0.2 * Math.cos(2.1 * k), 2.1 * k);
});

/** A torch on a post of its own. `yaw` is where its light looks. */
function torch(site: PostSite, region: Site, dx: number, dz: number, yaw: number): void {
  const [x, z] = [site.x + dx, site.z + dz];
  const y = site.heightAt(x, z);
  site.batcher.put(boxGeometry(0.22, 2.4, 0.22), "darkwood", x, y + 1.2, z);
  const flame = flameBillboard(0.32);
  flame.position.set(x, y + 2.6, z);
  const model = kitOf(region, "crypt", "parede_reta")?.["tocha"];
  if (model) {
    const copy = placeClone(model, x, y + 2.2, z, yaw);
    site.copies.push(copy);
    flame.position.copy(namedWorldPos(copy, "chama") ?? flame.position);
  } else site.batcher.put(cone(0.16, 0.34, 7).rotateX(PI), "iron", x, y + 2.5, z);
  region.grp.add(flame);
  site.world.fires.push({ x, y: flame.position.y, z, flame, big: false });
  site.world.grid.add(x, z, 0.3, "wall");
  fireLight(site.world, { x, y: flame.position.y + 0.3, z }, 0xffa050, 5, 11);
  fireGlow(site.world, region.grp, { x, z }, 4.5, site.heightAt);
}

export function buildAtalaia(region: Site): void {
  const site = region.post(post, "", region.sight());
  const { world, batcher, heightAt, x, y, z } = site;
  for (let k = 0; k < 39; k++) {
    const a = (TAU * k) / 39;
    if (Math.abs(Math.sin(a)) < 0.13) continue;
    const [px, pz] = [x + post.r * Math.cos(a), z + post.r * Math.sin(a)];
    const [high, ground, yaw] = [1.5 + 0.12 * (k % 3), heightAt(px, pz), PI / 2 - a];
    batcher.put(boxGeometry(3.4, high, 0.9, 2), "pedraEsc", px, ground + high / 2 - 0.15, pz, yaw);
    batcher.put(boxGeometry(3.5, 0.18, 1.05, 2), "pedra", px, ground + high - 0.06, pz, yaw);
    if (k % 4) batcher.put(boxGeometry(3.2, 0.1, 0.85, 2), "snow", px, ground + high + 0.06, pz, yaw);
    world.grid.add(px, pz, 1.6, "wall", true);
  }
  const [tx, tz] = [x + 9, z - 9];
  setDown(batcher, tower, { x: tx, y: heightAt(tx, tz), z: tz });
  world.grid.add(tx, tz, 3.2, "wall", true);

  postForge(site, { stone: "pedraEsc" });
  postAnvil(site);
  postShrine(site, -10, -8, "pedra");
  portalStone(site, "pedraEsc");
  const [fx, fz] = [x - 4, z - 4];
  setDown(batcher, bowl, { x: fx, y, z: fz });
  const flame = flameBillboard(0.6);
  flame.position.set(fx, y + 1.2, fz);
  region.grp.add(flame);
  world.fires.push({ x: fx, y: y + 1.45, z: fz, flame, smoke: true, big: false });
  world.stations.push({ id: "fogueira", x: fx, z: fz, r: 0.7 + STATION_REACH });
  world.grid.add(fx, fz, 0.7, "station");
  fireLight(world, { x: fx, y: y + 2, z: fz }, 0xff8a3a, 6, 13);
  fireGlow(world, region.grp, { x: fx, z: fz }, 6, heightAt);

  for (const side of [-1, 1]) for (const dz of [-3.4, 3.4]) torch(site, region, 18.8 * side, dz, (-side * PI) / 2);
  world.posts?.push({ region: ERMO.key, x, y, z, r: post.r + 2 });
}

export function buildWasteGate(region: Site): void {
  const site = region.post(gate, "", region.sight());
  const { batcher, world, z, y } = site;
  const x = site.x + 4;
  for (const side of [-3.4, 3.4]) {
    batcher.put(boxGeometry(1.5, 5.6, 1.5), "pedraEsc", x, y + 2.6, z + side);
    batcher.put(boxGeometry(1.8, 0.4, 1.8), "pedra", x, y + 5.5, z + side);
    world.grid.add(x, z + side, 1, "wall");
  }
  batcher.put(boxGeometry(1.4, 1, 8.4), "gatestone", x, y + 6.1, z, 0, 1, 1, 1, 0, 0.04);
  for (const side of [-1, 1])
    ermoStoneWall(region, batcher, { x: gate.x + 4, z: 4.4 * side }, { x: gate.x + 2, z: 20 * side }, 2.6, 0.8);
  world.interactables.push({ ...gateway("ice_east", { x, z, r: 3.6 }, "Voltar aos Picos Gelados"), gate: "ice" });
}
