/**
 * The walls, roofs and fronts of the three houses. From where one plays, the ground floor is seen best: what tells a home
 * and its level stands there, beside the door.
 */
import { type BufferGeometry, PlaneGeometry } from "three";
import { cone, cylinder, sphere } from "../../render/geometry/round-shapes";
import { boxGeometry, gableRoofGeometry, scaleUv, triangleGeometry } from "../../render/geometry/shapes";
import type { AddShape } from "../town/site";
import type { HouseKind } from "./house-types";

const { PI } = Math;

/** Where a body ends: its chimney's mouth, house metres. */
type Body = (put: AddShape, w: number, d: number) => readonly [x: number, y: number, z: number] | null;

/** A place on a wall: house metres, and where the wall looks, 0 being the front. */
interface OnWall {
  x: number;
  y: number;
  z: number;
  /**
   * Radians about the upright axis; PI / 2 makes the wall look along +x.
   */
  turn?: number;
}

/** A lit window with frame, bars and sill. `x` and `y` are those of its middle. */
function litWindow(put: AddShape, { x, y, z, turn = 0 }: OnWall, w: number, h: number, frame: string): void {
  // Offsets are told as seen on the wall: `aside` along it, `out` away from it. At a turn of 0,
  // `out` adds to z alone; at PI / 2 it adds to x, and `aside` takes from z.
  const add = (shape: BufferGeometry, key: string, aside: number, up: number, out: number): void =>
    put(
      shape,
      key,
      x + aside * Math.cos(turn) + out * Math.sin(turn),
      y + up,
      z - aside * Math.sin(turn) + out * Math.cos(turn),
      0,
      turn,
    );
  add(boxGeometry(w, h, 0.06), "glassWarm", 0, 0, 0);
  for (const side of [-1, 1]) add(boxGeometry(0.1, h + 0.1, 0.12), frame, side * (w / 2 + 0.03), 0, 0.03);
  add(boxGeometry(0.045, h, 0.08), frame, 0, 0, 0.02);
  add(boxGeometry(w, 0.045, 0.08), frame, 0, 0.12 * h, 0.02);
  add(boxGeometry(w + 0.2, 0.1, 0.14), frame, 0, h / 2 + 0.04, 0.04);
  add(boxGeometry(w + 0.3, 0.09, 0.26), frame, 0, -h / 2 - 0.05, 0.08);
}

/** A small lantern on the wall. */
function wallLantern(put: AddShape, x: number, y: number, z: number): void {
  put(boxGeometry(0.17, 0.24, 0.17), "glassWarm", x, y, z);
  // A four-sided cone has its corners on the axes; an eighth of a turn sets its edges parallel to
  // the box below.
  put(cone(0.17, 0.14, 4), "iron", x, y + 0.19, z, 0, PI / 4);
  put(boxGeometry(0.2, 0.04, 0.2), "iron", x, y - 0.14, z);
  put(boxGeometry(0.05, 0.05, 0.3), "iron", x, y + 0.26, z - 0.12);
}

function cabin(put: AddShape, w: number, d: number): ReturnType<Body> {
  const along = cylinder(0.17, 0.17, w + 0.5, 8).rotateZ(PI / 2);
  const across = cylinder(0.17, 0.17, d + 0.5, 8).rotateX(PI / 2);
  // Logs 0.34 thick lie 0.32 apart, so each sinks a little into the next and leaves no gap. Those
  // of the side walls lie half a step higher, which makes them cross at the corners; the topmost
  // ends at 3.27 + 0.17 = 3.44, just above the eaves.
  for (let k = 0; k < 9; k++) {
    const y = 0.55 + 0.32 * k;
    for (const side of [-1, 1]) {
      put(along, "bark", 0, y, (side * d) / 2);
      put(across, "bark", (side * w) / 2, y + 0.16, 0);
    }
  }
  const eaves = 3.43;
  // A quarter turn lays the ridge along the width. The triangles then close the two ends above the
  // side walls, each turned to look outward.
  put(gableRoofGeometry(d, w, 1.9, 0.6, 2.2), "roofRed", 0, eaves, 0, 0, PI / 2);
  for (const side of [-1, 1]) put(triangleGeometry(d, 1.9, 2.5), "wood", (side * w) / 2, eaves, 0, 0, (side * PI) / 2);
  put(boxGeometry(0.8, 3.6, 0.8, 1.5), "brick", -0.3 * w, eaves + 0.8, -0.2 * d);
  put(boxGeometry(1.2, 2, 0.14, 1.2), "darkwood", 0, 1.35, d / 2 + 0.2);
  // New wood round the door, and what it was cut from beside it.
  for (const side of [-1, 1]) put(boxGeometry(0.16, 2.1, 0.2), "wood", 0.68 * side, 1.4, d / 2 + 0.2);
  put(boxGeometry(1.7, 0.18, 0.24), "wood", 0, 2.45, d / 2 + 0.22);
  litWindow(put, { x: 0.3 * w, y: 1.5, z: d / 2 + 0.2 }, 0.85, 0.75, "wood");
  wallLantern(put, -1.05, 1.75, d / 2 + 0.42);
  const log = cylinder(0.11, 0.12, 0.5, 6).rotateX(PI / 2);
  // Rows of 6, 5 and 4 logs. Each row starts half a log farther along and rises by 0.2, less than
  // a log's thickness, so that it rests in the hollows of the row below.
  for (let row = 0; row < 3; row++)
    for (let k = 0; k < 6 - row; k++)
      put(log, k % 3 ? "wood" : "bark", 0.12 * row + 0.24 * k - 2.75, 0.46 + 0.2 * row, d / 2 + 0.42);
  put(boxGeometry(1.5, 0.14, 0.7), "stone", 0, 0.28, d / 2 + 0.75);
  // The chimney's top is at eaves + 0.8 + 1.8 = eaves + 2.6; smoke starts 0.1 above it.
  return [-0.3 * w, eaves + 2.7, -0.2 * d];
}

function stoneHouse(put: AddShape, w: number, d: number): ReturnType<Body> {
  const eaves = 4.55;
  // Brick reaches from 0.35, the top of the base that `buildHouse` lays, to 1.75; the plaster goes
  // on from there to 4.55, the eaves. Whoever changes one height must move the other parts with
  // it.
  put(boxGeometry(w, 1.4, d), "brick", 0, 1.05, 0);
  put(boxGeometry(w, 2.8, d, 2.5), "plaster", 0, 3.15, 0);
  for (const side of [-1, 1]) {
    for (const x of [-w / 2, w / 2]) put(boxGeometry(0.26, 2.9, 0.26), "darkwood", x, 3.15, (side * d) / 2);
    // The lower beam spans 1.74 to 1.96 and hides the seam between brick and plaster at 1.75.
    for (const y of [1.85, eaves - 0.06])
      put(boxGeometry(w + 0.12, 0.22, 0.24), "darkwood", 0, y, side * (d / 2 + 0.02));
    for (let k = 1; k < 4; k++)
      put(boxGeometry(0.18, 2.8, 0.16), "darkwood", -w / 2 + (k * w) / 4, 3.15, side * (d / 2 + 0.02));
    put(triangleGeometry(d, 2.6, 2.5), "plaster", (side * w) / 2, eaves, 0, 0, (side * PI) / 2);
  }
  put(gableRoofGeometry(d, w, 2.6, 0.55, 2.2), "roofSlate", 0, eaves, 0, 0, PI / 2);
  put(boxGeometry(0.9, 4.2, 0.9, 1.5), "brick", 0.3 * w, eaves + 1.2, -0.2 * d);
  put(boxGeometry(1.4, 2.2, 0.16, 1.2), "wood", 0, 1.45, d / 2 + 0.2);
  for (const side of [-1, 1]) {
    // With a width of 8 the panes' middles are at 2.56 on either side, between the timber at 2 and
    // the corner post at 4.
    put(boxGeometry(0.85, 1, 0.06), "glassWarm", 0.32 * w * side, 3.15, d / 2 + 0.12);
    // Beside the porch, so that no post stands before the light.
    const x = 0.4 * w * side;
    litWindow(put, { x, y: 1.2, z: d / 2 + 0.05 }, 0.9, 0.8, "darkwood");
    put(boxGeometry(1.1, 0.2, 0.3), "wood", x, 0.62, d / 2 + 0.24);
    // Five tufts, 0.2 apart, fill the box from x - 0.4 to x + 0.4; the two red ones stand 0.05
    // farther out.
    for (let k = 0; k < 5; k++)
      put(sphere(0.11, 6, 4), k % 2 ? "clothRed" : "leaf", x + 0.2 * k - 0.4, 0.76, d / 2 + 0.25 + 0.05 * (k % 2));
    put(boxGeometry(0.16, 2.3, 0.22), "darkwood", 0.78 * side, 1.5, d / 2 + 0.2);
  }
  put(boxGeometry(1.8, 0.2, 0.26), "darkwood", 0, 2.6, d / 2 + 0.2);
  wallLantern(put, 1.12, 1.85, d / 2 + 0.28);
  // The porch lies on the ground: one walks over it as over everything else.
  put(boxGeometry(0.6 * w, 0.3, 1.8), "stone", 0, -0.06, d / 2 + 1);
  // The posts end at 2.9, where the porch roof begins.
  for (const x of [-0.28 * w, 0.28 * w]) put(boxGeometry(0.16, 3, 0.16), "darkwood", x, 1.4, d / 2 + 1.8);
  put(gableRoofGeometry(1.9, 0.62 * w, 0.7, 0.1, 1.5), "roofSlate", 0, 2.9, d / 2 + 1, 0, PI / 2);
  return [0.3 * w, eaves + 3.4, -0.2 * d];
}

/**
 * Takes no width or depth: its measures are fixed, and the 7.2 in `HOUSE_TYPES` is twice the
 * radius at its foot.
 */
function tower(put: AddShape): ReturnType<Body> {
  // The wall is a tube without ends; the base closes it below and the stone disc above. It narrows
  // by 0.2 over 10 metres, which is the 0.02 a metre in the radii below.
  put(scaleUv(cylinder(3.4, 3.6, 10, 16, { open: true }), 1), "brick", 0, 5.35, 0);
  put(cylinder(3.8, 3.8, 0.5, 16), "stone", 0, 10.35, 0);
  for (let k = 0; k < 12; k++) {
    const a = (k / 12) * 2 * PI;
    put(boxGeometry(0.8, 0.7, 0.6), "brick", 3.6 * Math.sin(a), 10.95, 3.6 * Math.cos(a), 0, a);
  }
  put(cone(3.7, 4.2, 16), "roofSlate", 0, 12.95, 0);
  put(boxGeometry(1.4, 2.5, 0.3, 1.2), "darkwood", 0, 1.6, 3.55);
  // A portal of stone, red cloth and lights on both sides of it.
  put(boxGeometry(2.3, 0.35, 0.6), "stone", 0, 3, 3.55);
  put(boxGeometry(2.2, 0.16, 1), "stone", 0, 0.28, 4.1);
  for (const side of [-1, 1]) {
    put(boxGeometry(0.32, 2.5, 0.5), "stone", 0.9 * side, 1.6, 3.55);
    // Finds a place on the leaning round wall at angle `a` from the front, `out` metres before it.
    // For the cloth at y = 1.75 the radius is 3.6 - 0.02 * 1.4 + 0.08 = 3.652. The angle is also
    // the turn, so what hangs there looks straight outward.
    const hung = (a: number, y: number, out: number): OnWall => {
      const r = 3.6 - 0.02 * (y - 0.35) + out;
      return { x: r * Math.sin(a), y, z: r * Math.cos(a), turn: a };
    };
    const cloth = hung(0.42 * side, 1.75, 0.08);
    put(boxGeometry(0.56, 1.9, 0.05), "clothRed", cloth.x, cloth.y, cloth.z, 0, cloth.turn);
    put(cylinder(0.04, 0.04, 0.8, 6).rotateZ(PI / 2), "iron", cloth.x, 2.72, cloth.z, 0, cloth.turn);
    litWindow(put, hung(0.78 * side, 1.45, 0.04), 0.6, 1.1, "stone");
  }
  // The windows climb like a winding stair: a quarter turn and 1.8 metres from one to the next, at
  // heights 3, 4.8, 6.6 and 8.4.
  for (let k = 0; k < 4; k++) {
    const a = (k * PI) / 2 + PI / 4;
    const y = 3 + 1.8 * k;
    const r = 3.6 - 0.02 * (y - 0.35) + 0.05;
    put(boxGeometry(0.5, 1, 0.1), "glassWarm", r * Math.sin(a), y, r * Math.cos(a), 0, a);
    put(boxGeometry(0.8, 0.14, 0.24), "stone", r * Math.sin(a), y - 0.6, r * Math.cos(a), 0, a);
  }
  put(cylinder(0.06, 0.06, 2.4, 6), "darkwood", 0, 16.15, 0);
  const flag = new PlaneGeometry(1.2, 0.7);
  // A plane faces one way only, so a second one, turned half round in the same place, gives the
  // flag a front on both sides. Its middle is half its width from the pole.
  for (const turn of [0, PI]) put(flag, "clothRed", 0.6, 16.95, 0, 0, turn);
  // Without a chimney there is no mouth, and `buildHouse` then lists no smoke.
  return null;
}

export const BODIES: Record<HouseKind, Body> = { cabana: cabin, casa: stoneHouse, torre: tower };
