/** The steppe's places: wheat, raiders, the lake, the hill of spears. */
import { TAU } from "../../../base/numbers";
import { type Assembly, assemble, setDown } from "../../../render/geometry/assembly";
import { boxes } from "../../../render/geometry/round-shapes";
import { gableRoofGeometry, triangleGeometry } from "../../../render/geometry/shapes";
import { stock } from "../../../render/geometry/stock";
import { campCrate, campFire, raidersChest } from "../../camp-pieces";
import { gateway, stoneArch } from "../../gates";
import type { PostSite } from "../../post-pieces";
import { VARGA, VARGA_PLACES, vargaRoadDist } from "../../terrain/regions/varga";
import { townBarrel } from "../../town/props";
import { placeGroundCover } from "../../vegetation/place-cover";
import { placeSheaves } from "../../vegetation/wheat";
import { hay } from "../set-shapes";
import { BONES } from "./mound";
import { inPlot, PLOTS, SHEAF_TURNS, scatterReeds, scatterWheat } from "./scatter";
import type { Steppe } from "./site";
import { yurt } from "./yurt";

const { PI } = Math;
const { gate, trigal, camp, lago, atama } = VARGA_PLACES;

export function buildWestGate(steppe: Steppe): void {
  const site = steppe.place("portao", gate);
  const { x, y, z, batcher, world } = site;
  // The stone arch stands in when kitPiece answers with something falsy; the poles and walls below
  // are added in either case.
  if (!steppe.kitPiece("palicada_portal", x, y - 0.05, z, PI / 2)) stoneArch(batcher, site, "x", "gatestone");
  for (const side of [-1, 1]) {
    const [px, pz] = [x + 1, z + 5.4 * side];
    batcher.put(stock.cylinder(0.08, 0.1, 6, 6), "darkwood", px, site.heightAt(px, pz) + 3, pz);
    batcher.put(stock.box(0.9, 2.2, 0.03, 1), "clothRed", px, site.heightAt(px, pz) + 4.6, pz, PI / 2);
    world.grid.add(px, pz, 0.25, "post");
    // The walls lie 3.6 to each side with a radius of 0.9, so 5.4 metres stay open in the middle,
    // whichever gate was drawn.
    world.grid.add(x, z + 3.6 * side, 0.9, "wall");
  }
  world.interactables.push({ ...gateway("ash_sul", { x, z, r: 3.6 }, "Voltar a Cinzaterra"), gate: "ash" });
}

// ---------------------------------------------------------------- wheat

export function buildWheat(steppe: Steppe): void {
  const { grp, M, quality, rng, world, at } = steppe.region;
  const site = steppe.place("trigal", trigal);
  for (const plot of PLOTS) {
    const { w, d } = plot;
    // Each run is in the plot's own metres; inPlot and at carry it into the world. The side at d /
    // 2 is split at 2 and -2, which leaves a way in four metres wide.
    const corners = [
      [-w / 2, -d / 2, w / 2, -d / 2],
      [w / 2, -d / 2, w / 2, d / 2],
      [w / 2, d / 2, 2, d / 2],
      [-2, d / 2, -w / 2, d / 2],
      [-w / 2, d / 2, -w / 2, -d / 2],
    ] as const;
    for (const [u0, v0, u1, v1] of corners) fence(site, at(inPlot(plot, u0, v0)), at(inPlot(plot, u1, v1)));
  }
  const { tufts, sheaves } = scatterWheat();
  placeGroundCover(steppe.meadow, M, tufts, quality, rng);
  fieldBarn(steppe);
  placeSheaves(grp, M, sheaves, SHEAF_TURNS, steppe.high);
  world.nodes.push(...sheaves);
}

/** Posts and two rails. Nobody walks through. */
function fence(
  { batcher, heightAt, world }: PostSite,
  from: { x: number; z: number },
  to: { x: number; z: number },
): void {
  const [dx, dz] = [to.x - from.x, to.z - from.z];
  const length = Math.hypot(dx, dz);
  // Bays come out near 2.6 metres: a run of 20 gives 7.69, rounded to 8 bays of 2.5. At least one,
  // or a run shorter than 1.3 would divide by zero.
  const bays = Math.max(1, Math.round(length / 2.6));
  const yaw = Math.atan2(dx, dz);
  for (let k = 0; k <= bays; k++) {
    const [x, z] = [from.x + (dx * k) / bays, from.z + (dz * k) / bays];
    const y = heightAt(x, z);
    // Turn and lean come from k, so the posts look uneven yet take nothing from rng.
    batcher.put(stock.cylinder(0.07, 0.09, 1.2, 5), "darkwood", x, y + 0.5, z, k, 1, 1, 1, 0.05 * Math.sin(3 * k));
    if (k === bays) break;
    const [nx, nz] = [x + dx / bays, z + dz / bays];
    // The rails follow the slope: a rise of 0.25 over a bay of 2.5 gives about 0.1 radians. Yaw
    // lays the beam's length, its z, along the run, and the negative sign below lifts the far end.
    const climb = Math.atan2(heightAt(nx, nz) - y, length / bays);
    const [mx, mz] = [(x + nx) / 2, (z + nz) / 2];
    // A road runs through the fields: there the fence has a gap.
    if (vargaRoadDist(mx - VARGA.cx, mz) < 2.9) continue;
    for (const high of [0.45, 0.95])
      batcher.put(
        stock.beam(0.07, 0.09, length / bays + 0.12),
        "wood",
        mx,
        (y + heightAt(nx, nz)) / 2 + high,
        mz,
        yaw,
        1,
        1,
        1,
        -climb,
      );
    // Reached only by bays that got rails, so the gap at a road stays open. In a bay of 2.5 metres
    // the four marks lie 0.625 apart, each 0.3 in radius, which leaves less than three centimetres
    // between them.
    for (let i = 0; i < 4; i++) world.grid.add(x + ((nx - x) * i) / 4, z + ((nz - z) * i) / 4, 0.3, "fence");
  }
}

/**
 * FIELD_BARN and HAYSTACK are constants further down, so this may run only once the module has
 * loaded. The barn stands at the site's y, while each haystack asks for the ground under itself.
 */
function fieldBarn(steppe: Steppe): void {
  const site = steppe.place("trigal", { x: trigal.x + 2, z: trigal.z - 24 });
  const { x, y, z, batcher, world, heightAt } = site;
  setDown(batcher, FIELD_BARN, { x, y, z }, 0.15);
  world.grid.add(x, z, 5.2, "house");
  for (const [dx, dz] of [
    [-8, -4],
    [-11, 2],
    [9, -6],
  ] as const) {
    const yaw = 6 * steppe.rng();
    setDown(batcher, HAYSTACK, { x: x + dx, y: heightAt(x + dx, z + dz), z: z + dz }, yaw);
    world.grid.add(x + dx, z + dz, 1.4, "rock");
  }
  steppe.sack(x + 4.5, z + 4);
  steppe.sack(x + 5.4, z + 4.6);
  townBarrel(steppe, x - 5.5, z + 3.6);
}

const FIELD_BARN = assemble((parts) => {
  parts.put(stock.box(9.3, 0.6, 6.3), "stoneWarm", 0, 0.1, 0);
  parts.put(stock.box(9, 3.4, 6, 1.6), "wood", 0, 1.7, 0);
  parts.put(gableRoofGeometry(6, 9, 2.6, 0.7, 1.6, 0.3), "thatchOld", 0, 3.4, 0, PI / 2);
  for (const side of [-1, 1]) parts.put(triangleGeometry(6, 2.5), "wood", 4.5 * side, 3.4, 0, (side * PI) / 2);
  // Wall, door and braces step outwards so that their faces do not flicker through each other: the
  // wall ends at z = 3, the door at 3.12, the braces at 3.17.
  parts.put(stock.box(2.4, 2.6, 0.14, 1.4), "darkwood", 0, 1.3, 3.05);
  for (const tilt of [-0.82, 0.82]) parts.put(stock.beam(0.16, 3.2, 0.06), "wood", 0, 1.3, 3.14, 0, 1, 1, 1, 0, tilt);
  for (const x of [-4.5, 4.5]) parts.put(stock.beam(0.26, 3.5, 0.26), "darkwood", x, 1.7, 3);
});
const HAYSTACK = assemble((parts) => {
  parts.put(
    hay(3, 200, [1.3, -0.05], [1.5, 0.6], [1.4, 1.25], [0.9, 1.95], [0.4, 2.45], [0.04, 2.7]),
    "thatch",
    0,
    0,
    0,
  );
  parts.put(stock.cylinder(0.05, 0.06, 3.2, 5), "darkwood", 0, 1.5, 0, 0, 1, 1, 1, 0.04);
});

// ---------------------------------------------------------------- raiders

const YURT = yurt(2.6);

/**
 * The foot is at y = 0, so whoever sets it down gives the height of the ground. The tip begins
 * 0.03 below the shaft's end, which leaves no slit.
 */
const spear = (long: number): Assembly =>
  assemble((parts) => {
    parts.put(stock.cylinder(0.045, 0.06, long, 6), "darkwood", 0, long / 2, 0);
    parts.put(stock.cone(0.09, 0.42, 4), "iron", 0, long + 0.18, 0);
    parts.put(stock.box(0.3, 0.16, 0.012, 1), "clothRed", 0.16, long - 0.14, 0, 0.2);
  });
const SPEAR = spear(2.4);

export function buildRaiders(steppe: Steppe): void {
  const site = steppe.place("acampamento", camp);
  const { x, z, batcher, world, heightAt } = site;
  for (let k = 0; k < 3; k++) {
    const a = (k / 3) * 6.28 + 0.7;
    const [px, pz] = [x + 8 * Math.cos(a), z + 8 * Math.sin(a)];
    // This yaw turns the yurt's own +z to (-cos a, -sin a), straight at the camp's middle. A
    // change to a must reach both the place and the yaw.
    setDown(batcher, YURT, { x: px, y: heightAt(px, pz), z: pz }, 1.5 * PI - a);
    world.grid.add(px, pz, 2.8, "wall");
  }
  campFire(site, 0, 0, { scale: 0.75 });
  for (let k = 0; k < 5; k++) {
    const [px, pz] = [x - 5 + 0.9 * k, z + 5.5];
    setDown(batcher, SPEAR, { x: px, y: heightAt(px, pz) - 0.2, z: pz }, k, 1, k % 2 ? 0.12 : -0.12);
  }
  campCrate(site, 3.8, -1.6);
  campCrate(site, 4.4, -0.4, 0.8);
  campCrate(site, -3.4, 3.2, 0.9);
  raidersChest(site, -3.4, -3.4, 0.5, "varga");
}

// ---------------------------------------------------------------- lake

export function buildShore(steppe: Steppe): void {
  const { M, quality, rng } = steppe.region;
  // scatterReeds is an argument and so draws from rng before placeGroundCover gets it. More or
  // fewer draws there shift whatever takes from the same rng afterwards.
  placeGroundCover(steppe.meadow, M, scatterReeds(rng), quality, rng);
  const site = steppe.place("lago", { x: lago.x - 27, z: lago.z + 6 });
  const { x, y, z, batcher, world } = site;
  const trough = boxes(
    2,
    [3.2, 0.25, 0.9, 0, 0.1, 0],
    [3.2, 0.6, 0.16, 0, 0.3, 0.37],
    [3.2, 0.6, 0.16, 0, 0.3, -0.37],
    [0.2, 0.6, 0.9, 1.5, 0.3, 0],
    [0.2, 0.6, 0.9, -1.5, 0.3, 0],
  );
  batcher.put(trough, "stoneWarm", x, y, z, 0.4);
  // The water is 2.9 by 0.6 in a hollow of 2.8 by 0.58, so its edges end inside the stone. It lies
  // 0.14 below the rim and needs the trough's yaw of 0.4 to fit.
  batcher.put(stock.box(2.9, 0.02, 0.6), "cistern", x, y + 0.46, z, 0.4);
  world.grid.add(x, z, 1.4, "rock");
  for (const [dx, dz, yaw] of [
    [4, 5, 0.6],
    [7, 8.5, 2.1],
  ] as const)
    setDown(batcher, BONES, { x: x + dx, y: site.heightAt(x + dx, z + dz), z: z + dz }, yaw, 1.2);
}

// ---------------------------------------------------------------- hill

const CHIEFS_YURT = yurt(3.6);
const TALL_SPEAR = assemble((parts) => {
  parts.put(stock.cylinder(0.06, 0.08, 4.2, 6), "darkwood", 0, 2.1, 0);
  parts.put(stock.cone(0.12, 0.6, 4), "iron", 0, 4.45, 0);
  // A horse's tail, as many as the chief has won.
  parts.put(stock.cone(0.16, 0.95, 8), "hide", 0, 3.55, 0, 0, 1, 1, 1, PI);
  parts.put(stock.cylinder(0.1, 0.1, 0.1, 8), "clothRed", 0, 4.06, 0);
});

export function buildHill(steppe: Steppe): void {
  const site = steppe.place("atama", atama);
  const { x, z, batcher, world, heightAt } = site;
  const home = { x: x + 9, z: z - 6 };
  setDown(batcher, CHIEFS_YURT, { ...home, y: heightAt(home.x, home.z) }, 0.6);
  world.grid.add(home.x, home.z, 3.8, "wall");
  for (let k = 0; k < 10; k++) {
    const a = (k / 10) * 6.28;
    // Leaves the ring open towards -z: the sine is about -0.95 for k = 7 and 8, which are skipped,
    // and -0.59 for 6 and 9, which stay. Eight spears remain of ten.
    if (Math.abs(Math.sin(a) + 1) < 0.25) continue;
    const [px, pz] = [x + 18 * Math.cos(a), z + 18 * Math.sin(a)];
    setDown(batcher, TALL_SPEAR, { x: px, y: heightAt(px, pz), z: pz }, 0, 1, 0.08 * Math.cos(a), 0.08 * Math.sin(a));
    world.grid.add(px, pz, 0.3, "post");
  }
  for (const dx of [-4, 4]) {
    const [px, pz] = [x + dx, z + 6];
    // Read once for pole, cloth and knob, so that they stay together on a slope. The cloth starts
    // 0.05 from the pole's axis, inside the wood, and the knob overlaps the top by as much.
    const foot = heightAt(px, pz);
    batcher.put(stock.cylinder(0.1, 0.12, 7, 7), "darkwood", px, foot + 3.5, pz);
    batcher.put(stock.box(1.1, 3, 0.03, 1), "clothRed", px + 0.6, foot + 5.2, pz);
    batcher.put(stock.cone(0.14, 0.5, 6), "gold", px, foot + 7.2, pz);
    world.grid.add(px, pz, 0.3, "post");
  }
  for (let k = 0; k < 10; k++) {
    const a = TAU * steppe.rng();
    // Between 3 and 12 metres out, so inside the ring of spears at 18. The bones get no entry in
    // the grid and block nobody.
    const d = 3 + 9 * steppe.rng();
    const [px, pz] = [x + d * Math.cos(a), z + d * Math.sin(a)];
    setDown(batcher, BONES, { x: px, y: heightAt(px, pz), z: pz }, 2 * k, 0.9);
  }
  campFire(site, -2, 1, { scale: 1, smoke: true });
}
