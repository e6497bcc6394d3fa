/** Houses of warm stone and plaster under thick thatch. All look at the square. */
import { Vector3 } from "three";
import { gableRoofGeometry, triangleGeometry } from "../../../../render/geometry/shapes";
import { stock } from "../../../../render/geometry/stock";
import { type CityHouse, VARGA_CITY } from "../../../terrain/regions/varga-city";
import { townBarrel, townCrates } from "../../../town/props";
import { thatchedSlope } from "../../set-shapes";
import type { Steppe } from "../site";

const { PI } = Math;

export function buildHouses(steppe: Steppe): void {
  const { world } = steppe.region;
  // The place in the list decides thatch, chimney, crates, cloth and lit windows, so a new order
  // of houses changes how they look.
  world.vargaHouses = VARGA_CITY.houses.map((house, i) => buildVargaHouse(steppe, house, i));
}

/** Answers its place in the world and its size. */
export function buildVargaHouse(steppe: Steppe, { x, z, w, d, stone }: CityHouse, index: number) {
  // Turns the house's +z towards the origin of the city. At x = 0, z = -20 the yaw is 0 and +z
  // points straight there; `front` puts the door on that side.
  const frame = steppe.frame({ x, z }, Math.atan2(-x, -z));
  const stoneHigh = stone ? 3 : 1.5;
  const plasterHigh = stone ? 0 : 1.9;
  // Walls end at 3 m for stone, and at 1.5 + 1.9 = 3.4 m for plaster on a stone base. Everything
  // on the roof is measured from here.
  const top = stoneHigh + plasterHigh;
  const thatch = index % 4 === 3 ? "thatchOld" : "thatch";

  // The box is 0.3 taller than the wall and begins 0.3 below the ground, so no gap shows under it
  // on a slope.
  steppe.add(frame, stock.box(w + 0.35, stoneHigh + 0.3, d + 0.35), "stoneWarm", 0, (stoneHigh + 0.3) / 2 - 0.3, 0);
  if (stone) quoins(steppe, frame, w, d, stoneHigh);
  else timber(steppe, frame, w, d, stoneHigh, plasterHigh);

  const rise = 2.3 + 0.16 * w;
  // The roof is made with the depth as its span, then turned a quarter so that its ridge runs
  // along the width.
  steppe.add(frame, gableRoofGeometry(d, w, rise, 0.75, 1.6, 0.32), thatch, 0, top, 0, 0, PI / 2);
  layThatch(steppe, frame, { w, d, rise, top, over: 0.75, thatch, seed: index });
  for (const side of [-1, 1])
    steppe.add(
      frame,
      triangleGeometry(d, rise - 0.1),
      stone ? "stoneWarm" : "wood",
      (side * w) / 2,
      top,
      0,
      0,
      (side * PI) / 2,
    );
  // The ridge is tied down; its poles cross at both ends.
  steppe.detail(frame, stock.cylinder(0.16, 0.16, w + 1.6, 6), "darkwood", 0, top + rise + 0.1, 0, 0, 0, PI / 2);
  // Pairs stand 1.3 m apart from one gable on. As their number is rounded, the last may pass the
  // other gable by up to 0.65 m, which is still on the ridge pole: that juts out 0.8 m at each
  // end.
  for (let k = 0; k <= Math.round(w / 1.3); k++)
    for (const lean of [-0.75, 0.75])
      steppe.detail(
        frame,
        stock.cylinder(0.045, 0.045, 1.3, 5),
        "darkwood",
        -w / 2 + 1.3 * k,
        top + rise + 0.05,
        0.3 * Math.sign(lean),
        lean,
      );

  // Two houses in three have a chimney, left or right of the middle by turns of the index.
  if (index % 3 !== 2) {
    const cx = (index % 2 ? 0.3 : -0.3) * w;
    // Begins 0.3 below the top of the walls, inside the roof, and ends 1.2 above the ridge.
    steppe.add(frame, stock.box(0.8, rise + 1.5, 0.8), "stone", cx, top - 0.3 + (rise + 1.5) / 2, -0.18 * d);
    steppe.detail(frame, stock.box(1, 0.14, 1), "stone", cx, top + rise + 1.1, -0.18 * d);
    // The point lies 0.1 above the chimney's end, and the frame's matrix carries it out of the
    // house's own metres.
    steppe.onChimney(new Vector3(cx, top + rise + 1.3, -0.18 * d).applyMatrix4(frame));
  }
  // Windows of a plaster house sit at 1.5 + 0.95 = 2.45, the middle of the plaster.
  front(steppe, frame, { w, d, high: stone ? 1.7 : stoneHigh + 0.95, index });

  const { x: wx, z: wz } = steppe.inCity({ x, z });
  const beside = (dx: number, dz: number) => new Vector3(dx, 0, dz).applyMatrix4(frame);
  const barrel = beside(w / 2 + 0.55, d / 2 + 0.35);
  townBarrel(steppe, barrel.x, barrel.z);
  if (index % 2 === 0) {
    const crates = beside(-w / 2 - 0.6, d / 2 + 0.2);
    townCrates(steppe, crates.x, crates.z, index);
  }
  // One circle round the middle stands for the whole house, whichever way it is turned: 8 by 6 m
  // gives a radius of 4.7, so the outermost corners reach past it.
  steppe.collide(wx, wz, Math.max(w, d) * 0.55 + 0.3, "house");
  return { x: wx, z: wz, w, d };
}

type Frame = Parameters<Steppe["add"]>[0];

interface Thatch {
  /** Of the house below it; the ridge runs along its width, `rise` above its `top`. */
  w: number;
  d: number;
  rise: number;
  top: number;
  over: number;
  thatch: string;
  seed: number;
}

/** Bundles of straw in courses over both slopes of a roof: its eaves are ragged. */
export function layThatch(steppe: Steppe, frame: Frame, { w, d, rise, top, over, thatch, seed }: Thatch): void {
  // How far a slope runs outwards from the ridge, eaves included.
  const half = d / 2 + over;
  for (const side of [0, 1]) {
    // Each slope has its own seed: house 3 uses 6 and 7. Length and angle come from the right
    // triangle of run and rise: with d = 6 and a rise of 3.26, about 4.97 m at 0.72 radians.
    const slope = thatchedSlope(2 * seed + side, w + 2 * over, Math.hypot(half, rise), Math.atan2(rise, half), 0.55);
    steppe.detail(frame, slope, thatch, 0, top + rise + 0.12, 0, 0, side * PI);
  }
}

/**
 * The corner blocks stand out about 0.12 m from the wall, and reach 0.2 m above and below its
 * height.
 */
function quoins(steppe: Steppe, frame: Frame, w: number, d: number, high: number): void {
  for (const sx of [-1, 1])
    for (const sz of [-1, 1])
      steppe.detail(
        frame,
        stock.box(0.5, high + 0.4, 0.5),
        "stone",
        sx * (w / 2 + 0.05),
        high / 2,
        sz * (d / 2 + 0.05),
      );
}

function timber(steppe: Steppe, frame: Frame, w: number, d: number, base: number, high: number): void {
  const middle = base + high / 2;
  steppe.add(frame, stock.box(w, high, d, 2.5), "plasterVarga", 0, middle, 0);
  for (const sx of [-1, 1])
    for (const sz of [-1, 1])
      steppe.detail(frame, stock.beam(0.26, high + 0.1, 0.26), "darkwood", (sx * w) / 2, middle, (sz * d) / 2);
  for (const side of [-1, 1]) {
    steppe.detail(frame, stock.beam(w + 0.14, 0.22, 0.24), "darkwood", 0, base + high - 0.05, (side * d) / 2);
    steppe.detail(frame, stock.beam(0.24, 0.22, d + 0.14), "darkwood", (side * w) / 2, base + high - 0.05, 0);
    // At least two bays, so there is always a post between the corners. A width of 6 gives four
    // bays and posts at -1.5, 0 and 1.5; the loop leaves out both ends, where corner beams already
    // stand.
    const bays = Math.max(2, Math.round(w / 1.6));
    for (let k = 1; k < bays; k++)
      steppe.detail(
        frame,
        stock.beam(0.16, high, 0.14),
        "darkwood",
        -w / 2 + (k * w) / bays,
        middle,
        side * (d / 2 + 0.02),
      );
  }
}

function front(
  steppe: Steppe,
  frame: Frame,
  { w, d, high, index }: { w: number; d: number; high: number; index: number },
): void {
  // The stone wall is 0.175 thicker than this on each side, so door, lintel and windows are set
  // 0.2 or more in front of it; nearer, they would sink into the stone.
  const face = d / 2;
  steppe.detail(frame, stock.box(1.15, 2.05, 0.12, 1.2), "darkwood", 0, 1.02, face + 0.2);
  steppe.detail(frame, stock.beam(1.5, 0.24, 0.22), "darkwood", 0, 2.18, face + 0.2);
  steppe.detail(frame, stock.box(1.7, 0.22, 0.9), "stone", 0, 0.04, face + 0.6);
  // A strip of felt over the door, red or blue.
  steppe.detail(frame, stock.box(1.5, 0.03, 0.75, 1), index % 2 ? "clothBlue" : "clothRed", 0, 2.42, face + 0.55, 0.35);
  for (const side of [-1, 1]) {
    const x = 0.3 * w * side;
    // By index modulo 3, 0 lights the window at negative x, 2 the other one, and 1 leaves both
    // dark.
    const lit = (index + (side > 0 ? 1 : 0)) % 3 === 0;
    steppe.detail(frame, stock.box(0.62, 0.7, 0.06), lit ? "glassWarm" : "darkwood", x, high, face + 0.2);
    steppe.detail(frame, stock.beam(0.72, 0.12, 0.22), "darkwood", x, high - 0.42, face + 0.2);
    steppe.detail(frame, stock.box(0.36, 0.78, 0.05, 1), "darkwood", x - 0.55, high, face + 0.22, 0, 0.5);
  }
}
