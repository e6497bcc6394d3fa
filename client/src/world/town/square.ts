/** What stands on the square and along the streets: well, lamps, stations, stall, shrine, bank, corral. */
import { type BufferGeometry, CylinderGeometry, Mesh, PlaneGeometry, TorusGeometry } from "three";
import { TAU } from "../../base/numbers";
import { type Box, boxes, cone, cylinder, sphere } from "../../render/geometry/round-shapes";
import { boxGeometry, gableRoofGeometry, triangleGeometry } from "../../render/geometry/shapes";
import type { MaterialSet } from "../../render/types";
import { STATION_MODELS, STATION_REACH } from "../stations/station-models";
import type { WorldPoint } from "../types";
import type { TownSite } from "./site";

const { PI } = Math;

/**
 * The ground height is read once, at the middle, and each part is set by its own centre above it:
 * the 0.9 m wall at y + 0.45 has its foot on the ground.
 */
export function well(site: TownSite): void {
  const { x, z } = site.options.AREAS.town;
  const y = site.ground(x, z);
  const { batcher } = site;
  batcher.put(cylinder(1.5, 1.65, 0.9, 16, { open: true }), "brick", x, y + 0.45, z);
  // The lining. Mirroring in x reverses the winding of its triangles, so its front faces look
  // toward the axis and the shaft is not see-through from above.
  batcher.put(cylinder(1.32, 1.32, 0.9, 16, { open: true }).scale(-1, 1, 1), "brick", x, y + 0.45, z);
  batcher.put(new TorusGeometry(1.55, 0.18, 6, 18).rotateX(PI / 2), "stone", x, y + 0.92, z);
  // With a radius of 1.45 the disc ends between the lining (1.32) and the outer wall (about 1.6 at
  // this height), which hides its edge.
  batcher.put(new CylinderGeometry(1.45, 1.45, 0.02, 16), "stillWater", x, y + 0.3, z);
  for (const side of [-1.25, 1.25]) batcher.put(boxGeometry(0.2, 2.6, 0.2, 1), "darkwood", x + side, y + 1.6, z);
  batcher.put(gableRoofGeometry(2.2, 3.4, 1, 0.2, 1.5), "roofRed", x, y + 2.9, z);
  // The last argument lays the cylinder down, so that its 2.6 m reach from post to post.
  batcher.put(cylinder(0.1, 0.1, 2.6, 6, { tile: 1 }), "wood", x, y + 2.2, z, 0, 1, 1, 1, 0, PI / 2);
  // Just wider than the stone rim, which ends at 1.55 + 0.18 = 1.73.
  site.collide(x, z, 1.8, "well");
}

/** Two of the eight stand a little beside their place, out of the merchant's stall and of a barrel. */
const LAMP_ANGLES = Array.from({ length: 8 }, (_, k) => (k === 0 ? 0.45 : k === 6 ? 5.3 : (k / 8) * TAU + 0.2));

/** Bars and a floor round the glass: without them two bright sides run into one shapeless patch. */
const lanternFrame = (): BufferGeometry =>
  boxes(
    1,
    [0.36, 0.05, 0.36, 0, -0.2, 0],
    ...[-1, 1].flatMap((a) => [-1, 1].map((b): Box => [0.045, 0.4, 0.045, 0.145 * a, 0, 0.145 * b])),
  );

/**
 * The five shapes are made once and placed at each of the angles, 14 m from the town's middle.
 * Only the position follows the angle: the arm points to +x on every lamp.
 */
export function lamps(site: TownSite): void {
  const pole = cylinder(0.07, 0.1, 3.2, 6);
  const arm = boxGeometry(0.9, 0.08, 0.08);
  const glass = boxGeometry(0.28, 0.4, 0.28);
  const lantern = lanternFrame();
  const hat = cone(0.34, 0.24, 4);
  const { batcher } = site;
  for (const a of LAMP_ANGLES) {
    const { x, y, z } = site.round(site.options.AREAS.town, 14, a);
    batcher.put(pole, "iron", x, y + 1.6, z);
    // The arm runs from x - 0.1 to x + 0.8, so it starts inside the pole and carries the lantern
    // at x + 0.75.
    batcher.put(arm, "iron", x + 0.35, y + 3.1, z);
    batcher.put(glass, "glassWarm", x + 0.75, y + 2.8, z);
    batcher.put(lantern, "iron", x + 0.75, y + 2.8, z);
    // An eighth of a turn sets the sides of the four-sided hat parallel to those of the square
    // lantern.
    batcher.put(hat, "iron", x + 0.75, y + 3.13, z, PI / 4);
    // The light on the ground lies under the lantern, while the obstacle stays at the pole.
    site.addPool(x + 0.75, z, 3.4);
    site.collide(x, z, 0.25, "post");
  }
}

/**
 * `r` is the station's own radius in metres; the reach of a hand is added only when the station is
 * listed.
 */
type Place = readonly [id: string, x: number, z: number, r: number];

/** Radius of the shrine's lowest step. */
const SHRINE_STEPS = 2.7;

/** In the order in which the world lists them. */
const STATIONS: readonly Place[] = [
  ["forja", -10, -8, STATION_MODELS.forja.r],
  ["bigorna", -6, -5.5, STATION_MODELS.bigorna.r],
  ["bancada", 9, -8, STATION_MODELS.bancada.r],
  ["fogueira", 6, 9, STATION_MODELS.fogueira.r],
  ["alquimia", -9, 9, STATION_MODELS.alquimia.r],
  ["vendedor", 14, 2, 1.7],
  ["santuario", -14, 2, 1.5],
  ["tear", 18, 12, STATION_MODELS.tear.r],
  ["escriba", -16, 7, STATION_MODELS.escriba.r],
];

/**
 * Each row is built, listed for the player's use and made an obstacle under its id. An id without
 * a branch of its own here needs an entry in `STATION_MODELS`, or the build call fails.
 */
export function stations(site: TownSite, materials: MaterialSet): void {
  for (const [id, x, z, r] of STATIONS) {
    if (id === "vendedor") vendorStall(site, x, z);
    else if (id === "santuario") townShrine(site, x, z, materials);
    else STATION_MODELS[id]!.build(site.frameFacing(x, z), x, site.ground(x, z), z, site);
    // The radius of use must exceed that of the obstacle. The shrine is listed with 1.5 + 2.2 =
    // 3.7 but blocks 2.7, which leaves a band one metre wide to stand in.
    site.world.stations.push({ id, x, z, r: r + STATION_REACH });
    // Nobody wades through the steps of the shrine: it is reached from their edge.
    site.collide(x, z, id === "santuario" ? SHRINE_STEPS : r, id);
  }
}

/**
 * Offsets are in the stall's own frame: x along the counter, +z toward the customers.
 */
function vendorStall(site: TownSite, x: number, z: number): void {
  const frame = site.frameFacing(x, z);
  site.add(frame, boxGeometry(3.2, 1, 1.1, 1.2), "wood", 0, 0.5, 0);
  // The posts end under the awning, which leans toward the customers.
  for (const px of [-1.5, 1.5]) {
    site.add(frame, boxGeometry(0.14, 2.7, 0.14, 1), "darkwood", px, 1.35, 0.6);
    site.add(frame, boxGeometry(0.14, 3.26, 0.14, 1), "darkwood", px, 1.63, -1.2);
  }
  // Nine strips of cloth, each with a flap that hangs down in front.
  for (let k = 0; k < 9; k++) {
    const key = k % 2 ? "clothTan" : "clothRed";
    // Centres run from -1.6 to 1.6, so the awning is 3.6 m wide and overhangs the 3.2 m counter by
    // 0.2 at each end. Even strips are red, hence both outer ones.
    const px = -1.6 + 0.4 * k;
    // Tilted 0.3 rad from level, the cloth falls from about y 3.3 at the back to 2.6 at z 1.05,
    // where the flaps hang. The posts' heights follow from this slope.
    site.add(frame, new PlaneGeometry(0.4, 2.4), key, px, 2.95, -0.1, -PI / 2 + 0.3);
    const flap = triangleGeometry(0.4, 0.34, 1);
    site.add(frame, flap, key, px, 2.6, 1.05, 0, 0, PI);
  }
  // The counter's top is at 1.0 and the goods' undersides at 1.18 - 0.175 = 1.005, so the two
  // faces do not coincide.
  for (const [k, key] of ["clothBlue", "clothTan", "leather", "wood"].entries())
    site.add(frame, boxGeometry(0.4, 0.35, 0.35, 0.5), key, -1.1 + 0.72 * k, 1.18, 0.1);
  site.add(frame, sphere(0.4, 10, 8), "clothTan", 1.9, 0.34, 0.6, 0, 0, 0, [1, 0.9, 1]);
}

/** Where the dead return. Its two rings turn by themselves, so they stay out of the batch. */
function townShrine(site: TownSite, x: number, z: number, materials: MaterialSet): void {
  // The stone parts use offsets in this frame; the rings, the pool and the light further down take
  // world coordinates and need `y`.
  const frame = site.frameFacing(x, z);
  const y = site.ground(x, z);
  // The parts stack without gaps: the first step ends at about 0.35, the second at 0.7, the shaft
  // at 4.3 and its tip at 4.9.
  site.add(frame, cylinder(2.4, SHRINE_STEPS, 0.35, 16), "stone", 0, 0.17, 0);
  site.add(frame, cylinder(1.7, 1.9, 0.35, 16), "stone", 0, 0.52, 0);
  site.add(frame, cylinder(0.32, 0.5, 3.6, 8, { open: true }), "darkstone", 0, 2.5, 0);
  site.add(frame, cone(0.34, 0.6, 8), "darkstone", 0, 4.6, 0);
  for (let k = 0; k < 4; k++) {
    // Quarter turns from 45 degrees, so the pillars stand at the corners of a square, on the lower
    // step, whose top has a radius of 2.4.
    const a = (k * PI) / 2 + PI / 4;
    const [px, pz] = [1.9 * Math.cos(a), 1.9 * Math.sin(a)];
    site.add(frame, boxGeometry(0.4, 1.2, 0.4, 1), "stone", px, 0.95, pz);
    site.add(frame, sphere(0.16, 8, 6), "runeGold", px, 1.7, pz);
  }
  const ring = (radius: number, tube: number, sides: number): Mesh => {
    const mesh = new Mesh(new TorusGeometry(radius, tube, 6, sides), materials.runeGold);
    mesh.position.set(x, y + 3.2, z);
    site.scene.add(mesh);
    return mesh;
  };
  site.world.ankh = ring(0.75, 0.07, 28);
  site.world.ankh2 = ring(0.55, 0.05, 24);
  // A quarter turn sets the small ring across the large one. Its outer edge, 0.55 + 0.05 = 0.6,
  // stays within the large ring's inner edge of 0.68, so they can turn without touching.
  site.world.ankh2.rotation.x = PI / 2;
  site.addPool(x, z, 4);
  site.addLight(x, y + 3, z, 0xffd27a, 4, 10);
}

/** The banker's counter, under a roof that rests on two posts. */
export function bank(site: TownSite): void {
  // A fixed place in world metres. The strongbox and the coins below have world coordinates of
  // their own, so moving the bank means changing those too.
  const [x, z] = [-4, -16];
  const y = site.ground(x, z);
  const { batcher } = site;
  batcher.put(boxGeometry(3.2, 1.1, 0.9, 1.2), "darkwood", x, y + 0.55, z);
  batcher.put(boxGeometry(3.4, 0.1, 1, 1.2), "wood", x, y + 1.12, z);
  for (const side of [-1.6, 1.6]) batcher.put(boxGeometry(0.16, 3, 0.16, 1), "darkwood", x + side, y + 1.5, z - 0.4);
  const beams = boxes(1, [3.7, 0.16, 0.18, 0, 0, 0], [0.14, 0.14, 1.9, -1.6, 0.03, 0], [0.14, 0.14, 1.9, 1.6, 0.03, 0]);
  batcher.put(beams, "darkwood", x, y + 2.98, z - 0.4);
  // The quarter turn brings the roof's 3.6 m length along the counter.
  batcher.put(gableRoofGeometry(1.6, 3.6, 0.9, 0.2, 1.5), "roofSlate", x, y + 3, z - 0.4, PI / 2);
  // Half of the chest's 0.76 m is 0.38, so at 1.55 its wood rests on the counter board, whose top
  // is at 1.17.
  strongbox(site, -5, y + 1.55, -16.15);
  batcher.put(cylinder(0.15, 0.15, 0.06, 10), "gold", -3.4, y + 1.2, -15.9);
  batcher.put(cylinder(0.15, 0.15, 0.06, 10), "gold", -3.3, y + 1.26, -15.85);
  site.collide(x, z, 1.6, "bank");
}

/** A chest 1.1 m wide in iron bands. Iron alone would be a black block. */
function strongbox(site: TownSite, x: number, y: number, z: number): void {
  // Four passes over the signs give the twelve edges of the chest, and each `a` adds one band
  // round its middle.
  const edges: Box[] = [];
  for (const a of [-1, 1]) {
    for (const b of [-1, 1]) {
      edges.push([0.09, 0.8, 0.09, 0.505 * a, 0, 0.305 * b]);
      // 0.92 is the gap between the uprights (2 × 0.505 - 0.09), so the bars meet without
      // overlapping.
      edges.push([0.92, 0.09, 0.08, 0, 0.355 * a, 0.305 * b]);
      // Here `b` chooses top or bottom; in the two bars before it chose front or back.
      edges.push([0.08, 0.09, 0.52, 0.505 * a, 0.355 * b, 0]);
    }
    edges.push([0.08, 0.79, 0.69, 0.22 * a, 0, 0]);
  }
  site.batcher.put(boxGeometry(1.06, 0.76, 0.66, 1), "wood", x, y, z);
  site.batcher.put(boxes(1, ...edges), "iron", x, y, z);
  site.batcher.put(boxGeometry(0.16, 0.2, 0.06, 1), "gold", x, y + 0.12, z + 0.35);
}

/** Half a ring of fence, open toward the houses' backs, with a trough. */
export function corral(site: TownSite): void {
  const { batcher } = site;
  // A point on the pen's circle, with the height of the ground there.
  const at = (a: number): WorldPoint => site.round({ x: 28.5, z: -4.5 }, 4.2, a);
  const post = cylinder(0.08, 0.1, 1.2, 6, { tile: 1 });
  const rail = boxGeometry(1.65, 0.08, 0.08, 1);
  // Nine posts bound eight gaps. The angles run from π/2 to 3π/2, from +z through -x to -z, which
  // leaves the +x side open.
  for (let k = 0; k <= 8; k++) {
    const { x, y, z } = at((k / 8) * PI + PI / 2);
    batcher.put(post, "darkwood", x, y + 0.6, z);
  }
  // Rails sit at the half steps, midway between two posts. Posts are 2 × 4.2 × sin(π/16) ≈ 1.64
  // apart, so a rail of 1.65 just spans the gap.
  for (let k = 0; k < 8; k++) {
    const a = ((k + 0.5) / 8) * PI + PI / 2;
    const { x, y, z } = at(a);
    for (const height of [0.5, 1]) batcher.put(rail, "wood", x, y + height, z, PI / 2 - a);
  }
  // A floor and four walls, so that it is hollow. The end walls, 0.36 wide, fit exactly between
  // the long ones.
  const trough = boxes(
    1,
    [1.6, 0.12, 0.5, 0, -0.14, 0],
    [1.6, 0.4, 0.07, 0, 0, 0.215],
    [1.6, 0.4, 0.07, 0, 0, -0.215],
    [0.07, 0.4, 0.36, 0.765, 0, 0],
    [0.07, 0.4, 0.36, -0.765, 0, 0],
  );
  batcher.put(trough, "wood", 26.5, site.ground(26.5, -7) + 0.2, -7.2);
}
