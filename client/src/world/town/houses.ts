/** The nine half-timbered houses of the town. */
import { type BufferGeometry, ExtrudeGeometry, Shape, Vector3 } from "three";
import { boxes } from "../../render/geometry/round-shapes";
import { boxGeometry, gableRoofGeometry, scaleUv } from "../../render/geometry/shapes";
import { townBarrel, townCrates } from "./props";
import type { AddShape, TownSite } from "./site";

/** x, z, width, depth in metres. Doors look toward the town's well. */
export const TOWN_HOUSES: [number, number, number, number][] = [
  [-20, -16, 7, 6],
  [-8, -25, 6.5, 6],
  [9, -24, 7, 5.5],
  [22, -14, 6, 6],
  [-24, 11, 7, 6],
  [24, 8, 6.5, 6],
  [-17, 22, 7, 6],
  [8, 26, 6.5, 5.5],
  [-27, -4, 6, 5.5],
];

/** Top of the walls: the eaves' height. */
const EAVES = 3.7;
const OVERHANG = 0.45;

/**
 * The wall under a gable, up to the roof's underside. A plain triangle would leave a slit beside the eaves,
 * since the roof reaches beyond the wall. Faces +z.
 */
function gableWall(depth: number, rise: number): BufferGeometry {
  const half = depth / 2;
  const atWall = (rise * OVERHANG) / (half + OVERHANG) - 0.03;
  const outline = new Shape();
  outline.moveTo(-half, 0);
  outline.lineTo(half, 0);
  outline.lineTo(half, atWall);
  outline.lineTo(0, rise - 0.03);
  outline.lineTo(-half, atWall);
  outline.closePath();
  const wall = new ExtrudeGeometry(outline, { depth: 0.1, bevelEnabled: false }).translate(0, 0, -0.1);
  return scaleUv(wall, 1 / 2.5);
}

/** Boards along a gable's two slopes, under the tiles. Faces +z. */
function bargeboards(depth: number, rise: number): BufferGeometry[] {
  const r = depth / 2 + OVERHANG;
  const length = Math.hypot(r, rise);
  const tilt = Math.atan2(rise, r);
  return [-1, 1].map((side) =>
    boxGeometry(length, 0.24, 0.07)
      .rotateZ(-side * tilt)
      .translate((side * r) / 2, rise / 2 - 0.1, 0),
  );
}

const { PI } = Math;

/** Made once: each house has the same door, windows and chimney top. */
export const frontShapes = () => ({
  door: boxGeometry(1.2, 2.1, 0.14, 1.2),
  hinges: boxes(1, [0.95, 0.07, 0.04, -0.1, 0.65, 0], [0.95, 0.07, 0.04, -0.1, -0.6, 0], [0.07, 0.2, 0.1, 0.45, 0, 0]),
  lintel: boxGeometry(1.5, 0.22, 0.2),
  step: boxGeometry(1.6, 0.25, 0.9),
  panes: boxGeometry(0.75, 0.95, 0.26),
  casement: boxes(
    1,
    [0.08, 1.05, 0.2, -0.4, 0, -0.04],
    [0.08, 1.05, 0.2, 0.4, 0, -0.04],
    [0.72, 0.08, 0.2, 0, 0.49, -0.04],
    [0.05, 0.95, 0.05, 0, 0, 0],
    [0.72, 0.05, 0.04, 0, 0.1, 0],
  ),
  shutter: boxGeometry(0.38, 1, 0.05),
  sill: boxGeometry(0.95, 0.1, 0.22),
  sidePanes: boxGeometry(0.06, 0.8, 0.65),
  sideCasement: boxes(
    1,
    [0.08, 0.9, 0.07, 0, 0, -0.35],
    [0.08, 0.9, 0.07, 0, 0, 0.35],
    [0.12, 0.08, 0.8, 0, -0.44, 0],
    [0.12, 0.08, 0.8, 0, 0.44, 0],
    [0.05, 0.8, 0.04, 0, 0, 0],
  ),
  chimneyTop: boxes(1, [0.92, 0.14, 0.92, 0, 0, 0], [0.5, 0.1, 0.5, 0, 0.1, 0]),
});

type FrontShapes = ReturnType<typeof frontShapes>;

export function townHouse(site: TownSite, index: number, shapes: FrontShapes): void {
  const [x, z, w, d] = TOWN_HOUSES[index]!;
  const frame = site.frameFacing(x, z);
  const add: AddShape = (...part) => site.add(frame, ...part);

  add(boxGeometry(w + 0.3, 1.1, d + 0.3), "brick", 0, 0.5, 0);
  add(boxGeometry(w, 2.6, d, 2.5), "plaster", 0, 2.4, 0);
  timberFrame(add, w, d);
  room(add, w, d, index % 2 ? -1 : 1);

  const rise = 1.7 + 0.12 * w;
  roof(add, w, d, rise, index % 3 === 1 ? "roofSlate" : "roofRed");
  const chimneyX = (index % 2 ? 0.28 : -0.28) * w;
  const chimneyZ = -0.15 * d;
  const top = EAVES + rise + 1.2;
  add(boxGeometry(0.75, rise + 1.4, 0.75, 1.5), "brick", chimneyX, top - (rise + 1.4) / 2, chimneyZ);
  add(shapes.chimneyTop, "brick", chimneyX, top, chimneyZ);
  add(boxGeometry(1, 2.6, 0.8, 1.5), "brick", chimneyX, 2.36, chimneyZ);
  add(boxGeometry(0.6, 0.5, 0.1), "glassWarm", chimneyX, 1.4, chimneyZ + 0.39);

  front(add, w, d, shapes);
  for (const side of [-1, 1]) sideWindow(add, side, w, shapes);

  const at = (lx: number, ly: number, lz: number): Vector3 => new Vector3(lx, ly, lz).applyMatrix4(frame);
  site.onChimney(at(chimneyX, EAVES + rise + 1.3, chimneyZ));
  const barrel = at(w / 2 + 0.6, 0, d / 2 + 0.3);
  townBarrel(site, barrel.x, barrel.z);
  if (index % 3 === 0) {
    // Beside the barrel as the house sees it. In world directions, one house would have them in its corner.
    const crates = at(w / 2 + 1, 0, d / 2 + 1.4);
    townCrates(site, crates.x, crates.z, index);
  }
  site.collide(x, z, Math.max(w, d) * 0.55 + 0.3, "house");
}

/** What one sees when the roof opens before the hero: a floor, table and stools, a bed, a chest and the fire. */
function room(add: AddShape, w: number, d: number, side: number): void {
  const floor = 1.06;
  const [wide, deep] = [w - 0.3, d - 0.3];
  add(boxes(1.2, [wide, 0.06, deep, 0, 0, 0]), "wood", 0, floor, 0);
  // All is low: what rises higher goes with the walls.
  const table = boxes(1, [1.5, 0.07, 0.8, 0, 0.44, 0], [0.1, 0.42, 0.7, -0.6, 0.21, 0], [0.1, 0.42, 0.7, 0.6, 0.21, 0]);
  const stools = boxes(1, [0.4, 0.26, 0.34, -0.4, 0.13, 0.75], [0.4, 0.26, 0.34, 0.4, 0.13, -0.75]);
  const chest = boxes(1, [0.95, 0.36, 0.55, 0, 0.18, 0], [1, 0.07, 0.6, 0, 0.38, 0]);
  const [tableAt, bedAt] = [-side * 0.2 * w, side * (wide / 2 - 0.6)];
  add(table, "darkwood", tableAt, floor, 0.14 * d);
  add(stools, "darkwood", tableAt, floor, 0.14 * d);
  add(chest, "darkwood", bedAt - side * 1.2, floor, deep / 2 - 0.35);
  add(boxes(1, [1.1, 0.26, 2, 0, 0.13, 0], [1.1, 0.46, 0.1, 0, 0.23, 1]), "darkwood", bedAt, floor, deep / 2 - 1.1);
  add(
    boxes(1, [0.96, 0.12, 1.84, 0, 0.31, 0], [0.7, 0.1, 0.36, 0, 0.42, 0.7]),
    "clothTan",
    bedAt,
    floor,
    deep / 2 - 1.1,
  );
  add(boxes(1, [1.06, 0.16, 1.3, 0, 0.32, -0.3]), "clothRed", bedAt, floor, deep / 2 - 1.1);
}

function roof(add: AddShape, w: number, d: number, rise: number, tiles: string): void {
  add(gableRoofGeometry(d, w, rise, OVERHANG, 2.2), tiles, 0, EAVES, 0, 0, PI / 2);
  const wall = gableWall(d, rise);
  const boards = bargeboards(d, rise);
  const timbers = boxes(2, [0.2, 0.86 * rise, 0.14, 0, 0.43 * rise, 0], [0.56 * d, 0.18, 0.16, 0, 0.42 * rise, 0]);
  for (const side of [1, -1]) {
    add(wall, "plaster", (side * w) / 2, EAVES, 0, 0, (side * PI) / 2);
    add(timbers, "darkwood", side * (w / 2 + 0.02), EAVES, 0, 0, (side * PI) / 2);
    for (const board of boards) add(board, "darkwood", side * (w / 2 + OVERHANG - 0.02), EAVES, 0, 0, (side * PI) / 2);
  }
  add(boxGeometry(w + 1.1, 0.22, 0.24), "darkwood", 0, EAVES + rise + 0.02, 0);
}

/** Posts, belts, studs and braces. No two boards end in the same plane where they cross. */
function timberFrame(add: AddShape, w: number, d: number): void {
  const face = d / 2;
  const post = boxGeometry(0.24, 2.7, 0.24);
  for (const px of [-w / 2, w / 2]) for (const pz of [-face, face]) add(post, "darkwood", px, 2.4, pz);
  const bays = Math.max(1, Math.round(w / 2.2));
  const bay = w / bays;
  const brace = 0.98 * Math.hypot(bay, 2.6);
  const tilt = Math.atan2(2.6, bay);
  const [along, across] = [boxGeometry(w + 0.12, 0.2, 0.22), boxGeometry(0.22, 0.18, d + 0.12)];
  const stud = boxGeometry(0.18, 2.6, 0.16);
  const board = boxGeometry(brace, 0.16, 0.12);
  for (const side of [-1, 1]) {
    for (const height of [1.18, 3.65]) {
      add(along, "darkwood", 0, height, side * (face + 0.02));
      add(across, "darkwood", side * (w / 2 + 0.02), height, 0);
    }
    for (let k = 1; k < bays; k++) add(stud, "darkwood", -w / 2 + k * bay, 2.4, side * (face + 0.03));
    for (const end of [-1, 1]) {
      add(board, "darkwood", end * (w / 2 - bay / 2), 2.4, side * (face + 0.035), 0, 0, -end * tilt);
    }
  }
}

/** Door, step, and two lit windows with their shutters. */
function front(add: AddShape, w: number, d: number, shapes: FrontShapes): void {
  const face = d / 2;
  add(shapes.door, "wood", 0, 1.05, face + 0.17);
  add(shapes.hinges, "iron", 0, 1.05, face + 0.25);
  add(shapes.lintel, "darkwood", 0, 2.2, face + 0.18);
  add(shapes.step, "stone", 0, 0.05, face + 0.6);
  for (const px of [-0.3 * w, 0.3 * w]) {
    // The panes stand out before the braces, which would cross them.
    add(shapes.panes, "glassWarm", px, 2.45, face + 0.02);
    add(shapes.casement, "darkwood", px, 2.45, face + 0.15);
    for (const side of [-1, 1]) add(shapes.shutter, "darkwood", px + side * 0.6, 2.45, face + 0.1, 0, -side * 0.3);
    add(shapes.sill, "darkwood", px, 1.93, face + 0.1);
  }
}

function sideWindow(add: AddShape, side: number, w: number, shapes: FrontShapes): void {
  add(shapes.sidePanes, "glassWarm", side * (w / 2 + 0.01), 2.45, 0);
  add(shapes.sideCasement, "darkwood", side * (w / 2 + 0.03), 2.45, 0);
}
