/** Bank, mill, smithy, barn, wagon, fire and shrine: where the city works. */
import { Group, Mesh, PlaneGeometry } from "three";
import { TAU } from "../../../../base/numbers";
import { flagsOf } from "../../../../render/flags";
import { mergeGeos } from "../../../../render/geometry/merge";
import { boxes, cylinder, turned } from "../../../../render/geometry/round-shapes";
import {
  beamGeometry,
  boxGeometry,
  gableRoofGeometry,
  scaleUv,
  triangleGeometry,
} from "../../../../render/geometry/shapes";
import { stock } from "../../../../render/geometry/stock";
import { STATION_REACH } from "../../../stations/station-models";
import { inVarga } from "../../../terrain/regions/varga";
import { VARGA_CITY } from "../../../terrain/regions/varga-city";
import { townBarrel, townCrates } from "../../../town/props";
import type { GroundPoint } from "../../../types";
import { rockGeometry } from "../../../vegetation/rocks";
import { thatchedSlope } from "../../set-shapes";
import type { Steppe } from "../site";
import { layThatch } from "./houses";
import { wheel } from "./market";

/**
 * Builds the places where the city's work is done, each from its entry in VARGA_CITY. Frames carry
 * the visible parts, while inCity yields the point for colliders, smoke, light and stations. Most
 * of these frames have no yaw, and there an offset inside the frame can be repeated on the
 * converted point; the two sets of numbers must then change together. The bank also raises its
 * counter and the stable its corral. The mill's sails stay apart from the rest as a group that a
 * tick turns.
 */
const { PI } = Math;
const { bank, counter, mill, forge, anvil, barn, corral, wagon, fire, shrine } = VARGA_CITY;

/** A place where one works, with its obstacle. */
function station(steppe: Steppe, id: string, place: GroundPoint, radius: number) {
  const at = steppe.inCity(place);
  // The range starts at the edge of the obstacle: whoever is stopped by the collider still has
  // STATION_REACH to spare. With a radius of 1.1 the station answers within 1.1 + STATION_REACH.
  steppe.region.world.stations.push({ id, x: at.x, z: at.z, r: radius + STATION_REACH });
  steppe.collide(at.x, at.z, radius, "station");
  return at;
}

export function buildBank(steppe: Steppe): void {
  const { w, d } = bank;
  const frame = steppe.frame(bank);
  steppe.add(frame, stock.box(w + 0.4, 0.5, d + 0.4), "stone", 0, 0.2, 0);
  steppe.add(frame, stock.box(w, 5.6, d), "stoneWarm", 0, 2.8, 0);
  for (const sx of [-1, 1])
    for (const sz of [-1, 1]) steppe.add(frame, stock.box(0.6, 6, 0.6), "stone", (sx * w) / 2, 3, (sz * d) / 2);
  steppe.detail(frame, stock.beam(w + 0.3, 0.3, d + 0.3), "darkwood", 0, 2.9, 0);
  // Depth goes in before width and the quarter turn puts it right again, so the ridge runs along
  // the bank's width.
  steppe.add(frame, gableRoofGeometry(d, w, 3.2, 0.6, 2, 0.2), "roofSlate", 0, 5.6, 0, 0, PI / 2);
  for (const side of [-1, 1])
    steppe.add(frame, triangleGeometry(d, 3.1), "stoneWarm", (side * w) / 2, 5.6, 0, 0, (side * PI) / 2);
  // The ridge of the roof lies at 5.6 + 3.2 = 8.8, and this beam covers it from 8.74 to 8.98.
  steppe.detail(frame, stock.box(w + 1.2, 0.24, 0.3), "darkstone", 0, 8.86, 0);
  // The plane of the front wall. Doors, bands, windows and banners are set off from it by growing
  // distances, so that no two faces share a plane.
  const face = d / 2;
  steppe.detail(frame, stock.box(1.6, 2.5, 0.16, 1.4), "darkwood", 0, 1.25, face + 0.1);
  for (const y of [0.6, 1.9]) steppe.detail(frame, stock.box(1.5, 0.12, 0.05), "iron", 0, y, face + 0.2);
  steppe.detail(frame, stock.box(2.2, 0.3, 0.4), "stone", 0, 2.65, face + 0.12);
  for (const x of [-3.2, 3.2])
    for (const [y, key] of [
      [1.6, "darkwood"],
      [4.2, "glassWarm"],
    ] as const) {
      steppe.detail(frame, stock.box(0.7, 0.9, 0.1), key, x, y, face + 0.03);
      // The bars cross both windows, the dark one below and the lit one above, since both pass
      // through the same loop.
      for (const dx of [-0.22, 0, 0.22])
        steppe.detail(frame, stock.box(0.06, 0.92, 0.06), "iron", x + dx, y, face + 0.11);
      steppe.detail(frame, stock.box(0.95, 0.14, 0.25), "stone", x, y - 0.52, face + 0.06);
    }
  for (const x of [-4.2, 4.2]) {
    steppe.detail(frame, stock.box(0.9, 3.4, 0.03, 1), "clothBlue", x, 3.6, face + 0.34);
    steppe.detail(frame, stock.cylinder(0.22, 0.22, 0.03, 14), "gold", x, 4.2, face + 0.37, PI / 2);
    steppe.detail(frame, stock.beam(1.1, 0.09, 0.09), "darkwood", x, 5.32, face + 0.34);
  }
  steppe.add(frame, stock.box(0.9, 2.6, 0.9), "stone", 2.8, 7.6, -1.5);
  const at = steppe.inCity(bank);
  // The stack ends at 7.6 + 1.3 = 8.9, so the smoke starts 0.3 above it. The x and z repeat the
  // stack's place in the frame.
  steppe.onChimney({ x: at.x + 2.8, y: at.y + 9.2, z: at.z - 1.5 });
  // One circle stands in for the rectangular house and grows with its longer side: for a side of
  // 10 it would be 5.5 + 0.3 = 5.8.
  steppe.collide(at.x, at.z, Math.max(w, d) * 0.55 + 0.3, "house");
  buildCounter(steppe);
}

function buildCounter(steppe: Steppe): void {
  const frame = steppe.frame(counter);
  steppe.add(frame, stock.box(3.2, 1.1, 0.9, 1.3), "darkwood", 0, 0.55, 0);
  steppe.add(frame, stock.box(3.4, 0.1, 1), "wood", 0, 1.12, 0);
  for (const x of [-1.2, 0, 1.2]) steppe.detail(frame, stock.box(0.1, 1, 0.05), "iron", x, 0.55, 0.46);
  steppe.add(frame, stock.box(1, 0.75, 0.65), "iron", -1, 1.55, -0.1);
  steppe.detail(frame, stock.box(0.2, 0.22, 0.05), "gold", -1, 1.6, 0.24);
  // Each coin lies its own thickness higher and 0.12 further along, like a pile that has slid.
  for (let k = 0; k < 3; k++)
    steppe.detail(frame, stock.cylinder(0.14, 0.14, 0.05, 10), "gold", 0.5 + 0.12 * k, 1.19 + 0.05 * k, 0.1);
  // The scales on which he weighs.
  steppe.detail(frame, stock.cylinder(0.03, 0.05, 0.6, 6), "gold", 1.15, 1.46, -0.1);
  steppe.detail(frame, stock.box(0.6, 0.03, 0.03), "gold", 1.15, 1.74, -0.1);
  for (const x of [0.87, 1.43]) steppe.detail(frame, stock.cylinder(0.1, 0.06, 0.05, 9), "gold", x, 1.5, -0.1);
  for (const x of [-1.6, 1.6]) steppe.add(frame, stock.beam(0.16, 3, 0.16), "darkwood", x, 1.5, -0.4);
  steppe.add(frame, gableRoofGeometry(1.6, 3.6, 0.9, 0.2, 1.5), "thatch", 0, 3, -0.4, 0, PI / 2);
  const at = steppe.inCity(counter);
  steppe.collide(at.x, at.z, 1.6, "bank");
}

export function buildMill(steppe: Steppe): void {
  const frame = steppe.frame(mill);
  // Pairs of radius and height, from the foot upwards. The first lies 0.3 below the ground, so the
  // wall leaves no gap where the ground falls away.
  const wall = turned(14, 2.2, [4.25, -0.3], [4.2, 0.6], [3.65, 5], [3.3, 9.4]);
  steppe.add(frame, wall, "stoneWarm", 0, 0, 0);
  steppe.add(frame, stock.cylinder(3.6, 3.6, 0.35, 14), "darkwood", 0, 9.4, 0);
  steppe.add(frame, stock.cone(4.1, 3.6, 14, 1.6), "thatch", 0, 11.3, 0);
  steppe.detail(frame, stock.cone(0.5, 0.8, 8), "thatchOld", 0, 13.1, 0);
  steppe.detail(frame, stock.box(1.3, 2.2, 0.3, 1.3), "darkwood", 0, 1.1, 4.05);
  steppe.detail(frame, stock.box(1.7, 0.28, 0.5), "stone", 0, 2.35, 4.05);
  steppe.detail(frame, stock.box(0.8, 0.9, 0.2), "glassWarm", 0, 5.5, 3.68);
  // The axle reaches from z 2.8 to 5.0 at height 10. The sails are hung at 5.05 on the same
  // height, so they seem to sit on its end.
  steppe.add(frame, stock.cylinder(0.4, 0.4, 2.2, 9), "darkwood", 0, 10, 3.9, PI / 2);
  // Two stones that wore out lean on the wall.
  for (const [x, tilt] of [
    [-2.2, 0.3],
    [-3, 0.42],
  ] as const)
    steppe.detail(
      frame,
      stock.cylinder(0.75, 0.75, 0.2, 14),
      "stone",
      x,
      0.7,
      3.6 + 0.3 * Math.abs(x + 2.2),
      PI / 2 - tilt,
    );
  const { x, y, z } = steppe.inCity(mill);
  for (let k = 0; k < 3; k++) steppe.sack(x + 2.6 + 0.5 * k, z + 4.2 + 0.4 * (k % 2));
  steppe.collide(x, z, 4.4, "house");
  // Entered by hand, because station() would put the work place in the middle of the tower
  // together with its obstacle. At 5.4 it lies outside the house circle of 4.4, on the side of the
  // door.
  steppe.region.world.stations.push({ id: "moinho", x, z: z + 5.4, r: 2.6 });
  sails(steppe, { x, y: y + 10, z: z + 5.05 });
}

/** Radians a second, and how far off one still sees them turn. */
const TURN = 0.35;
const SEEN = 90;

/** Four arms that turn by themselves, as long as somebody is near. */
function sails(steppe: Steppe, { x, y, z }: { x: number; y: number; z: number }): void {
  const { world, grp, M } = steppe.region;
  const wood = [];
  const cloth = [];
  for (let k = 0; k < 4; k++) {
    const a = (k * PI) / 2;
    // A beam is centred on its origin. Lifting it by half its length puts its foot on the axle, so
    // the rotation swings it out as an arm.
    wood.push(beamGeometry(0.22, 7.4, 0.18).translate(0, 3.7, 0).rotateZ(a));
    for (let slat = 0; slat < 4; slat++)
      wood.push(
        boxGeometry(1.8, 0.07, 0.07)
          .translate(1, 2.2 + 1.45 * slat, 0.1)
          .rotateZ(a),
      );
    // Four segments along the height give the cloth vertices that can bulge; a single one would
    // leave it flat between its ends.
    const sail = scaleUv(new PlaneGeometry(1.7, 5.4, 1, 4), 1.4, 4.4).translate(1, 4.4, 0.05);
    const position = sail.getAttribute("position");
    // The bulge is read from the height along the arm, so it must come before rotateZ. After the
    // turn, y would mean something else for each sail.
    for (let i = 0; i < position.count; i++)
      position.setZ(i, position.getZ(i) + 0.14 * Math.sin(2.2 * position.getY(i)));
    cloth.push(sail.rotateZ(a));
  }
  wood.push(cylinder(0.5, 0.55, 0.5, 10).rotateX(PI / 2));
  const turning = new Group();
  turning.name = "varga:moinho:velas";
  turning.position.set(x, y, z);
  for (const [parts, key] of [
    [wood, "darkwood"],
    [cloth, "clothTan"],
  ] as const) {
    // Everything of one material becomes one mesh, so four arms, their slats and the hub cost two
    // meshes in all.
    const mesh = new Mesh(mergeGeos(parts)!, M[key]);
    mesh.castShadow = steppe.high;
    mesh.receiveShadow = true;
    flagsOf(mesh).moves = true;
    turning.add(mesh);
  }
  flagsOf(turning).moves = true;
  grp.add(turning);
  world.vargaSails = turning;
  // Without a tick list the sails simply stand still.
  world.ticks?.push((dt) => {
    const player = world.game?.pos;
    // The cheap tests come first, and the distance is measured on the ground, without height. A
    // skipped tick leaves the angle as it was, so the sails go on from there without a jump.
    if (!player || !inVarga(player.x) || Math.hypot(player.x - x, player.z - z) > SEEN) return;
    turning.rotation.z += TURN * dt;
    // The matrix is rebuilt by hand, so the turn shows even if automatic updates are off; the
    // forced call then carries it to both meshes. At 0.35 radians a second one round takes about
    // 18 seconds.
    turning.updateMatrix();
    turning.updateMatrixWorld(true);
  });
}

export function buildSmithy(steppe: Steppe): void {
  const { x, y, z } = station(steppe, "forja", forge, 1.1);
  // Its chimney must look out of the roof.
  const copy = steppe.kitPiece("forja", x, y - 0.05, z, -PI / 2, 1.18);
  const flue = copy?.getObjectByName("fogo");
  // Elements 12 to 14 of a matrix hold its translation, so the smoke rises from the node's place
  // in the world, which must be up to date by now. Without that node a fixed height over the forge
  // serves: 1.3 for the kit piece, 1.4 for the hearth built below.
  const smoke = flue
    ? { x: flue.matrixWorld.elements[12], y: flue.matrixWorld.elements[13], z: flue.matrixWorld.elements[14] }
    : { x, y: y + (copy ? 1.3 : 1.4), z };
  steppe.region.world.fires.push({ ...smoke, flame: null, smoke: true, big: false });
  const frame = steppe.frame(forge);
  if (!copy) {
    // Back, base, top and two cheeks leave a mouth open towards negative x. The embers lie on the
    // base there, and the light is moved to the same side.
    const hearth = boxes(
      2,
      [0.55, 1.6, 2, 0.72, 0.8, 0],
      [0.9, 0.45, 2, -0.1, 0.25, 0],
      [0.9, 0.55, 2, -0.1, 1.35, 0],
      [0.9, 0.7, 0.5, -0.1, 0.8, -0.75],
      [0.9, 0.7, 0.5, -0.1, 0.8, 0.75],
    );
    steppe.add(frame, hearth, "stone", 0, 0, 0);
    steppe.detail(frame, stock.box(0.7, 0.12, 0.95, 1), "ember", -0.18, 0.52, 0);
    // The profile climbs the outside to 3.85, then turns inwards and down to 3, which makes the
    // top of the chimney look hollow.
    steppe.add(
      frame,
      turned(8, 2, [0.62, 1.5], [0.44, 3.6], [0.56, 3.65], [0.56, 3.85], [0.3, 3.85], [0.26, 3]),
      "darkbrick",
      0.35,
      0,
      0,
    );
  }
  // The game's own anvil, also where the posts' file has one: its dark block stands out before the forge.
  station(steppe, "bigorna", anvil, 0.7);
  const at = steppe.frame(anvil, 0.3);
  steppe.add(at, stock.cylinder(0.3, 0.36, 0.7, 10), "bark", 0, 0.35, 0);
  const block = boxes(1, [0.7, 0.16, 0.32, 0, 0.98, 0], [0.36, 0.22, 0.24, 0, 0.82, 0], [0.56, 0.1, 0.34, 0, 0.72, 0]);
  steppe.add(at, block, "iron", 0, 0, 0);
  // Turned on its side, the cone points along x. Its base at 0.32 sits inside the block, which
  // ends at 0.35, and the tip reaches 0.74.
  steppe.add(at, stock.cone(0.13, 0.42, 8, 1), "iron", 0.53, 0.98, 0, 0, 0, -PI / 2);
  const roof = steppe.frame({ x: forge.x - 1.5, z: forge.z + 1.5 });
  for (const sx of [-3, 3])
    for (const sz of [-3, 3]) steppe.add(roof, stock.beam(0.24, 3.2, 0.24), "darkwood", sx, 1.6, sz);
  steppe.add(roof, stock.box(7.2, 0.3, 7.2, 1.6), "thatch", 0, 3.4, 0, 0.12);
  steppe.detail(roof, thatchedSlope(5, 7.5, 7.3, 0.12, 0.6), "thatch", 0, 3.97, -3.6);
  // The 1.5 in both directions repeats the offset of the roof's frame, so move the two together.
  for (const sx of [-3, 3]) steppe.collide(x - 1.5 + sx, z + 1.5 - 3, 0.2, "post");
  const yard = steppe.inCity(forge);
  townBarrel(steppe, yard.x + 3.5, yard.z - 2);
  townBarrel(steppe, yard.x + 3.9, yard.z - 0.9);
  townCrates(steppe, yard.x + 3.2, yard.z + 1.4, 1);
  steppe.addPool(x - 1, z, 4);
  steppe.addLight(x - 1, y + 1.6, z, 0xff7a2a, 5, 11);
}

/** The long side of the barn runs along z; its doors look at the corral. */
export function buildStable(steppe: Steppe): void {
  // The quarter turn lays the width along z and points the side with the doors towards positive x.
  const frame = steppe.frame(barn, PI / 2);
  const { w, d } = barn;
  // The walls reach from 0.3 below the ground up to 2.2, exactly where the roof begins.
  steppe.add(frame, stock.box(w, 2.5, d), "stoneWarm", 0, 0.95, 0);
  steppe.add(frame, gableRoofGeometry(d, w, 2.8, 0.8, 1.6, 0.32), "thatchOld", 0, 2.2, 0, 0, PI / 2);
  // Rise, top and overhang repeat the roof above; if they differ, the straw parts from the slope
  // it covers.
  layThatch(steppe, frame, { w, d, rise: 2.8, top: 2.2, over: 0.8, thatch: "thatchOld", seed: 31 });
  for (const side of [-1, 1])
    steppe.add(frame, triangleGeometry(d, 2.7), "wood", (side * w) / 2, 2.2, 0, 0, (side * PI) / 2);
  for (const x of [-3, 0, 3]) {
    steppe.detail(frame, stock.box(1.9, 1.9, 0.14, 1.2), "darkwood", x, 0.98, d / 2 + 0.05);
    for (const tilt of [-0.75, 0.75])
      steppe.detail(frame, stock.beam(0.14, 2.3, 0.05), "wood", x, 0.98, d / 2 + 0.14, 0, 0, tilt);
  }
  const { x, z } = steppe.inCity(barn);
  // Two circles along z follow the long building better than one big one, which would block the
  // ground before its doors.
  for (const dz of [-3, 3]) steppe.collide(x, z + dz, 3.9, "house");
  // Hay behind the barn.
  const bale = boxGeometry(0.9, 0.8, 1.3, 1);
  // Four bales lie on the ground, half their height above it. The third goes into a second layer
  // at 1.2 and is pulled back by 0.8, so that it rests partly on the second.
  for (let k = 0; k < 5; k++) {
    const yaw = 0.3 * steppe.rng();
    const pz = z - 3.2 + 1.6 * k;
    steppe.batcher.put(
      bale,
      "thatch",
      x - 4.6,
      steppe.ground(x - 4.6, pz) + (k === 2 ? 1.2 : 0.4),
      k === 2 ? pz - 0.8 : pz,
      yaw,
    );
  }
  for (const dz of [-2, 0, 2]) steppe.collide(x - 4.6, z + dz, 1, "prop");
  buildCorral(steppe);
}

function buildCorral(steppe: Steppe): void {
  const middle = steppe.inCity(corral);
  // The direction of the opening, towards negative x and negative z.
  const open = 1.25 * PI;
  for (let k = 0; k < 12; k++) {
    const a = (k / 12) * TAU;
    // Posts stand every 0.524 radians, and the two beside the opening lie 0.262 from its middle.
    // Both fall under 0.3 and are left out.
    if (Math.abs(a - open) >= 0.3) {
      const [x, z] = [middle.x + corral.r * Math.cos(a), middle.z + corral.r * Math.sin(a)];
      steppe.batcher.put(stock.cylinder(0.09, 0.11, 1.3, 6), "darkwood", x, steppe.ground(x, z) + 0.6, z);
      steppe.collide(x, z, 0.35, "wall");
    }
    const b = ((k + 0.5) / 12) * TAU;
    // The rails of a span are centred between its posts. The span in the opening is 0 away and is
    // dropped; its neighbours are 0.524 away and stay.
    if (Math.abs(b - open) < 0.4) continue;
    const [x, z] = [middle.x + corral.r * Math.cos(b), middle.z + corral.r * Math.sin(b)];
    // The rail has a fixed length of 2.65, which spans a twelfth of a circle at a radius of about
    // 5.1. A larger corral.r would need longer rails and more colliders along them.
    for (const high of [0.55, 1.05])
      steppe.batcher.put(stock.beam(2.65, 0.08, 0.09), "wood", x, steppe.ground(x, z) + high, z, PI / 2 - b);
    // Nobody slips between two posts.
    for (const along of [-0.65, 0, 0.65]) steppe.collide(x - along * Math.sin(b), z + along * Math.cos(b), 0.3, "wall");
  }
  const trough = boxes(
    1.4,
    [1.8, 0.08, 0.55, 0, 0.1, 0],
    [1.8, 0.4, 0.06, 0, 0.25, 0.25],
    [1.8, 0.4, 0.06, 0, 0.25, -0.25],
    [0.06, 0.4, 0.55, 0.88, 0.25, 0],
    [0.06, 0.4, 0.55, -0.88, 0.25, 0],
  );
  const [tx, tz] = [middle.x + 2, middle.z - 2];
  steppe.batcher.put(trough, "wood", tx, steppe.ground(tx, tz), tz, 0.5);
  // The water shares the trough's place and yaw and lies at 0.33, below the rim at 0.45.
  steppe.batcher.put(stock.box(1.7, 0.02, 0.46), "cistern", tx, steppe.ground(tx, tz) + 0.33, tz, 0.5, 1, 1, 1, 0, 0, {
    proxy: false,
  });
}

export function buildWagon(steppe: Steppe): void {
  const frame = steppe.frame(wagon, 0.25);
  steppe.add(frame, stock.box(1.8, 0.5, 3.6, 1.4), "wood", 0, 1, 0);
  for (const side of [-1, 1]) {
    steppe.add(frame, stock.box(0.08, 0.6, 3.6), "darkwood", 0.9 * side, 1.3, 0);
    for (const z of [-1.2, 1.2]) wheel(steppe, frame, side, 0.55, z, 0.55);
  }
  // An open tube laid along z; the bed and its side boards cover part of its lower half, so it
  // reads as an arched hood.
  const hood = cylinder(1, 1, 3.4, 14, { open: true, tile: 1.3 }).rotateX(PI / 2);
  steppe.add(frame, hood, "clothTan", 0, 1.5, 0);
  for (const z of [-1.7, -0.6, 0.6, 1.7])
    steppe.detail(frame, stock.cylinder(1.03, 1.03, 0.07, 14, { open: true }), "darkwood", 0, 1.5, z, PI / 2);
  steppe.detail(frame, stock.beam(0.1, 0.1, 2.4), "darkwood", 0, 0.9, 2.9);
  const { x, z } = steppe.inCity(wagon);
  for (let k = 0; k < 3; k++) steppe.sack(x + 1.6, z - 1 + 0.7 * k);
  steppe.collide(x, z, 2, "prop");
}

export function buildHearth(steppe: Steppe): void {
  const { x, y, z } = station(steppe, "fogueira", fire, 0.8);
  const frame = steppe.frame(fire);
  // One rock serves for all nine stones. Each gets another turn, so the repetition is hard to see.
  const stone = rockGeometry(2.7, 1);
  for (let k = 0; k < 9; k++) {
    const a = (k / 9) * TAU;
    steppe.add(frame, stone, "stone", 0.85 * Math.cos(a), 0.08, 0.85 * Math.sin(a), 0, k, 0, [0.26, 0.24, 0.24]);
  }
  for (const side of [-1, 1]) steppe.detail(frame, stock.beam(0.07, 1.4, 0.07), "iron", side, 0.7, 0);
  steppe.detail(frame, stock.cylinder(0.035, 0.035, 2.1, 6), "iron", 0, 1.35, 0, 0, 0, PI / 2);
  // The profile runs up the outside to the rim and back down the inside, which gives the pot a
  // hollow and a wall.
  steppe.detail(
    frame,
    turned(10, 1, [0.02, -0.2], [0.2, -0.16], [0.27, 0], [0.24, 0.2], [0.2, 0.2], [0.2, 0.02], [0.02, -0.08]),
    "iron",
    0.1,
    1,
    0,
  );
  for (const a of [0.5, 2.4, 4.2]) {
    // The log is laid along x first, so the yaw of PI / 2 - a can set it along the circle, with
    // its long side to the fire.
    const log = cylinder(0.28, 0.3, 1.8, 8).rotateZ(PI / 2);
    steppe.add(frame, log, "bark", 2.6 * Math.cos(a), 0.25, 2.6 * Math.sin(a), 0, PI / 2 - a);
  }
  steppe.addFire(x, y + 0.12, z, 0.9);
  steppe.addPool(x, z, 6);
  steppe.addLight(x, y + 1.6, z, 0xff8a3a, 5, 12);
}

export function buildShrine(steppe: Steppe): void {
  const { x, y, z } = station(steppe, "santuario", shrine, 1.2);
  const frame = steppe.frame(shrine);
  steppe.add(frame, stock.cylinder(2.6, 2.9, 0.35, 16), "stone", 0, 0.16, 0);
  for (let k = 0; k < 5; k++) {
    const a = (k / 5) * TAU + 0.3;
    // Odd stones are 3.0 high and even ones 2.2. As there are five, the last and the first are
    // neighbours of the same height. Their feet start at 0.2, inside the plinth that ends at about
    // 0.33.
    const high = 2.2 + 0.8 * (k % 2);
    steppe.add(
      frame,
      stock.box(0.55, high, 0.4),
      "darkstone",
      2.2 * Math.cos(a),
      high / 2 + 0.2,
      2.2 * Math.sin(a),
      0,
      -a,
    );
    steppe.detail(
      frame,
      stock.box(0.5, 0.14, 0.02, 1),
      k % 2 ? "clothBlue" : "clothRed",
      2.2 * Math.cos(a),
      high - 0.3,
      2.2 * Math.sin(a) + 0.24,
    );
  }
  steppe.add(frame, stock.box(1, 0.9, 0.7), "stoneWarm", 0, 0.75, 0);
  steppe.add(frame, stock.cylinder(0.4, 0.3, 0.2, 12), "iron", 0, 1.28, 0);
  // The bowl reaches from 1.18 to 1.38, so the flame starts inside it.
  steppe.addFire(x, y + 1.3, z, 0.35);
  steppe.addPool(x, z, 4);
  steppe.addLight(x, y + 2.2, z, 0xffd27a, 3, 9);
}
