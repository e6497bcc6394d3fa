/** The square: the well with its sweep, five stalls, carts, lamps and what is for sale. */
import { type BufferGeometry, PlaneGeometry } from "three";
import { TAU } from "../../../../base/numbers";
import { boxes, cylinder, sphere } from "../../../../render/geometry/round-shapes";
import { boxGeometry, scaleUv } from "../../../../render/geometry/shapes";
import { stock } from "../../../../render/geometry/stock";
import { VARGA_CITY } from "../../../terrain/regions/varga-city";
import { townBarrel, townCrates } from "../../../town/props";
import type { Steppe } from "../site";

/**
 * Dresses the city square around its centre, which lies at 0, 0 in city coordinates. Drawn pieces
 * hang on a frame made from such a point, while colliders, sacks, light and the barrels take the
 * point after inCity has converted it. A stall's place in the list of angles also picks its awning
 * and its wares, so those lists must keep the same order and length. The cartwheel is shared with
 * the wagon of the trades.
 */
const { PI } = Math;

export function buildMarket(steppe: Steppe): void {
  well(steppe);
  // The angles are stored in degrees and turned to radians here. The index goes along because it
  // selects cloth and goods; a sixth angle would find no entry in either list and the call for its
  // wares would throw.
  for (const [i, degrees] of VARGA_CITY.stalls.entries()) stall(steppe, (degrees * PI) / 180, i);
  cart(steppe, 5.2, -10.2, 0.45);
  cart(steppe, -14.5, -10.5, -0.9);
  goods(steppe);
  // A quarter turn apart, starting at 45 degrees, so the lamps stand on the diagonals of the
  // square.
  for (let k = 0; k < 4; k++) lamppost(steppe, PI / 4 + (k * PI) / 2);
  for (const [x, z] of [
    [-6, 13],
    [7, -14],
    [14, -9],
    [-15, -8],
  ] as const) {
    const at = steppe.inCity({ x, z });
    townBarrel(steppe, at.x, at.z);
    townBarrel(steppe, at.x + 0.95, at.z + 0.35);
    townCrates(steppe, at.x - 0.7, at.z + 1, 1);
  }
}

function well(steppe: Steppe): void {
  const frame = steppe.frame({ x: 0, z: 0 });
  // Twelve of these close a ring of radius 1.95: its circumference is about 12.25, and a twelfth
  // of that is 1.02, the length of one stone. Change the radius or the number and this length must
  // follow.
  const stone = boxGeometry(1.02, 0.46, 0.42);
  for (let course = 0; course < 2; course++)
    for (let k = 0; k < 12; k++) {
      // The upper course is shifted by half a stone, 15 degrees, so its joints fall over the
      // middle of the stones below.
      const a = ((k + 0.5 * course) / 12) * TAU;
      const tilt = ((k % 3) - 1) * 0.02;
      steppe.add(
        frame,
        stone,
        "stoneWarm",
        1.95 * Math.cos(a),
        0.23 + 0.46 * course,
        1.95 * Math.sin(a),
        tilt,
        PI / 2 - a,
      );
    }
  for (let k = 0; k < 10; k++) {
    // Ten cap slabs of 1.3 on a circumference of about 12.44 overlap by some 0.06 each, which
    // hides the joints. They rest at 0.91, just inside the top of the second course at 0.92.
    const a = ((k + 0.25) / 10) * TAU;
    steppe.add(frame, stock.box(1.3, 0.16, 0.62), "stone", 1.98 * Math.cos(a), 0.99, 1.98 * Math.sin(a), 0, PI / 2 - a);
  }
  // The water's radius of 1.7 keeps it within the inner faces of the stones, which lie at 1.95 -
  // 0.21 = 1.74.
  steppe.detail(frame, stock.cylinder(1.7, 1.7, 0.02, 16), "cistern", 0, 0.55, 0);
  // A forked post, and the long sweep that lifts the bucket.
  steppe.add(frame, stock.beam(0.22, 3.6, 0.22), "darkwood", 2.6, 1.8, 0.4);
  // Tilted 0.36 from the level, the pole runs from about (-1.54, 5.0) down to (4.54, 2.7). The
  // post at x 2.6, the stone at 4.3 and the rope with its bucket at -1.4 are placed along that
  // line, so a new angle or length means moving them too.
  const sweep = cylinder(0.05, 0.1, 6.5, 7).rotateZ(PI / 2 - 0.36);
  steppe.add(frame, sweep, "wood", 1.5, 3.85, 0.4);
  steppe.detail(frame, stock.box(0.5, 0.42, 0.5, 1), "stone", 4.3, 2.75, 0.4, 0.2);
  steppe.detail(frame, stock.cylinder(0.02, 0.02, 2.5, 4), "clothTan", -1.4, 3.6, 0.4);
  steppe.detail(frame, stock.cylinder(0.2, 0.16, 0.35, 10), "darkwood", -1.4, 2.2, 0.4);
  const { x, z } = steppe.inCity({ x: 0, z: 0 });
  steppe.collide(x, z, 2.1, "well");
}

const AWNINGS = ["clothRed", "clothTan", "clothBlue", "clothTan", "clothRed"] as const;

/** A length of an awning round an x: all of it sags between the poles, and hangs in folds. */
function canopy(middle: number, wide: number): BufferGeometry {
  // The strip is moved to its middle before it is bent, so x is measured across the whole stall
  // and a narrow stripe follows the same curve as the full cloth. Segments grow with the width: 17
  // for 3.7, 3 for 0.5. The rotation leaves the back edge about 0.39 above the middle and the
  // front edge as far below.
  const cloth = scaleUv(new PlaneGeometry(wide, 2.5, Math.ceil(4.4 * wide), 3), 0.7 * wide, 1.8)
    .translate(middle, 0, 0)
    .rotateX(-PI / 2 + 0.32);
  const position = cloth.getAttribute("position");
  for (let i = 0; i < position.count; i++) {
    const [x, y] = [position.getX(i), position.getY(i)];
    // The sag is 0.16 at x 0 and nothing at x 1.85, half the full width. The folds repeat every
    // 1.04, the same distance as between the stripes.
    position.setY(i, y - 0.16 * (1 - (x / 1.85) ** 2) + 0.035 * Math.sin(6.04 * x));
  }
  // The heights have just changed, so the normals of the flat plane would light the cloth wrongly.
  cloth.computeVertexNormals();
  return cloth;
}

function stall(steppe: Steppe, a: number, index: number): void {
  const [x, z] = [11 * Math.cos(a), 11 * Math.sin(a)];
  // This yaw points the frame's positive z at the centre of the square, so the counter's front and
  // the hem face the well.
  const frame = steppe.frame({ x, z }, Math.atan2(-x, -z));
  steppe.batcher.zone("praca");
  steppe.add(frame, stock.box(3.2, 0.95, 1.1, 1.3), "wood", 0, 0.48, 0);
  steppe.add(frame, stock.box(3.4, 0.08, 1.25), "darkwood", 0, 0.98, 0);
  for (const sx of [-1.55, 1.55])
    for (const [sz, high] of [
      [-1.15, 2.8],
      [0.35, 2.5],
    ] as const)
      steppe.add(frame, stock.beam(0.14, high, 0.14), "darkwood", sx, high / 2, sz);
  // The awning sags between its poles, with a cut hem in front.
  steppe.add(frame, canopy(0, 3.7), AWNINGS[index]!, 0, 2.85, -0.15);
  // A tan awning takes red stripes and the others tan ones, so the stripes stand out. They lie
  // 0.02 above the cloth to keep the two surfaces from flickering into each other.
  const stripe = AWNINGS[index] === "clothTan" ? "clothRed" : "clothTan";
  for (const x of [-1.04, 0, 1.04]) steppe.detail(frame, canopy(x, 0.5), stripe, 0, 2.87, -0.15);
  // Flaps 0.46 wide at steps of 0.52 leave a slit of 0.06 between them. On a tan awning both
  // branches give tan, so its hem has one colour.
  for (let k = 0; k < 7; k++)
    steppe.detail(
      frame,
      stock.box(0.46, 0.34, 0.02, 1),
      k % 2 ? "clothTan" : AWNINGS[index]!,
      -1.55 + 0.52 * k,
      2.28,
      1.05,
    );

  const put = (
    shape: Parameters<Steppe["detail"]>[1],
    key: string,
    px: number,
    py: number,
    pz: number,
    tilt = 0,
    turn = 0,
  ): void => steppe.detail(frame, shape, key, px, py, pz, tilt, turn);
  // Functions rather than finished pieces, so the geometry is made just for the goods this stall
  // sells. Heights count from the top of the counter at 0.98 + 0.04 = 1.02.
  const wares: readonly (() => void)[] = [
    () => {
      for (let k = 0; k < 4; k++) put(sphere(0.26, 8, 6).scale(1, 1.25, 0.85), "wheat", -1.1 + 0.72 * k, 1.3, 0, 0, k);
    },
    () => {
      // Loaves, fresh from the oven.
      for (let k = 0; k < 8; k++)
        put(
          sphere(0.2, 8, 6).scale(1.5, 0.7, 0.85),
          "wheat",
          -1.2 + 0.78 * (k % 4),
          1.14,
          k < 4 ? -0.25 : 0.2,
          0,
          0.9 * k,
        );
    },
    () => {
      for (const [k, key] of ["clothBlue", "clothTan", "leather", "clothRed"].entries()) {
        put(stock.box(0.55, 0.14, 0.7, 1), key, -1.15 + 0.76 * k, 1.1, 0);
        // The upper bolt rests on the lower: 1.1 + 0.07 and 1.24 - 0.07 are both 1.17. The small
        // turn keeps the pile from looking like one block.
        put(stock.box(0.5, 0.14, 0.62, 1), key, -1.13 + 0.76 * k, 1.24, 0.02, 0, 0.12);
      }
    },
    () => {
      for (let k = 0; k < 5; k++) {
        const r = k % 2 ? 0.26 : 0.2;
        // Both heights derive from r, so big and small pots stand alike. With r 0.2 the belly is
        // centred at 1.26 and reaches from 1.01 to 1.51, and the neck starts at 1.49, inside it.
        put(sphere(r, 10, 7).scale(1, 1.25, 1), "clay", -1.2 + 0.6 * k, 1.02 + 1.2 * r, 0);
        put(stock.cylinder(0.5 * r, 0.6 * r, 0.12, 9), "clay", -1.2 + 0.6 * k, 1.06 + 2.45 * r, 0);
      }
    },
    () => {
      put(stock.box(1.3, 0.95, 0.06, 1.2), "darkwood", 0.6, 1.75, -0.3);
      // Offsets from the middle of the board, then width and height. The sheets lie 0.01 in front
      // of its face.
      for (const [dx, dy, w, h] of [
        [-0.3, 0.1, 0.42, 0.5],
        [0.2, 0.18, 0.4, 0.34],
        [0.22, -0.24, 0.34, 0.3],
      ] as const)
        put(stock.box(w, h, 0.02, 1), "clothTan", 0.6 + dx, 1.75 + dy, -0.25, 0, 0);
      put(stock.box(0.6, 0.4, 0.45), "iron", -0.8, 1.22, 0);
      put(stock.box(0.14, 0.14, 0.03), "gold", -0.8, 1.25, 0.24);
    },
  ];
  wares[index]!();
  const at = steppe.inCity({ x, z });
  steppe.collide(at.x, at.z, 1.6, "stall");
  // The stall with the board and the iron box leaves its converted position on the world, where
  // other code can find it. It follows the index, so reordering the stalls moves this point as
  // well.
  if (index === 4) steppe.region.world.vargaConsign = { x: at.x, z: at.z };
}

function cart(steppe: Steppe, x: number, z: number, yaw: number): void {
  const frame = steppe.frame({ x, z }, yaw);
  steppe.add(frame, stock.box(1.3, 0.12, 2), "wood", 0, 0.75, 0);
  for (const side of [-1, 1]) {
    steppe.add(frame, stock.box(0.07, 0.45, 2), "darkwood", 0.65 * side, 1, 0);
    // The hub's height equals the radius, 0.48, so the rim just touches the ground.
    wheel(steppe, frame, 0.75 * side, 0.48, 0.3, 0.48);
    steppe.detail(frame, stock.beam(0.06, 0.06, 1.6), "darkwood", 0.4 * side, 0.55, -1.6, -0.35);
  }
  for (let k = 0; k < 3; k++)
    steppe.detail(frame, sphere(0.3, 8, 6).scale(1, 1.25, 0.85), "wheat", 0.38 * (k - 1), 1.05, 0.2 * (k % 2), 0, k);
  const at = steppe.inCity({ x, z });
  steppe.collide(at.x, at.z, 1.2, "prop");
}

/** A rim of felloes, spokes and a hub. */
export function wheel(
  steppe: Steppe,
  frame: Parameters<Steppe["add"]>[0],
  x: number,
  y: number,
  z: number,
  r: number,
): void {
  // The cylinder stands upright by default; the quarter turn lays its axis along x, the axle. It
  // is open at both ends, so the spokes show.
  steppe.add(frame, stock.cylinder(r, r, 0.1, 12, { open: true }), "darkwood", x, y, z, 0, 0, PI / 2);
  // Each bar spans the full diameter, so three of them at steps of 60 degrees give six spokes.
  for (let k = 0; k < 3; k++) steppe.detail(frame, stock.box(0.08, 2 * r, 0.09), "darkwood", x, y, z, (k * PI) / 3);
  steppe.detail(frame, stock.cylinder(0.1, 0.1, 0.2, 8), "iron", x, y, z, 0, 0, PI / 2);
}

function goods(steppe: Steppe): void {
  for (const [x, z] of [
    [-13.6, 9.6],
    [-14.6, 8.2],
    [13.6, 9.6],
    [14.6, 8.2],
    [2.2, 14.2],
    [-2.4, 14.4],
  ] as const) {
    const at = steppe.inCity({ x, z });
    steppe.sack(at.x, at.z);
    steppe.collide(at.x, at.z, 0.35, "prop");
  }
  for (const [x, z] of [
    [-12.4, 11.2],
    [12.6, 11.4],
    [-12.2, -9.9],
  ] as const) {
    const frame = steppe.frame({ x, z });
    steppe.add(frame, stock.cylinder(0.34, 0.27, 0.5, 10, { open: true }), "thatchOld", 0, 0.25, 0);
    steppe.detail(frame, stock.cone(0.31, 0.16, 10), "wheat", 0, 0.5, 0);
    const at = steppe.inCity({ x, z });
    steppe.collide(at.x, at.z, 0.35, "prop");
  }
  for (const side of [-1, 1]) {
    const place = { x: 4.6 * side, z: -7.6 };
    const frame = steppe.frame(place, 0.25 * side);
    // Seat and two legs are joined into one geometry, so the bench is placed as a single piece.
    // The legs reach 0.445 and the seat begins at 0.43, which leaves no gap.
    steppe.add(
      frame,
      boxes(1.6, [2, 0.1, 0.45, 0, 0.48, 0], [0.1, 0.45, 0.4, -0.8, 0.22, 0], [0.1, 0.45, 0.4, 0.8, 0.22, 0]),
      "wood",
      0,
      0,
      0,
    );
    const at = steppe.inCity(place);
    steppe.collide(at.x, at.z, 0.6, "prop");
  }
  const rail = steppe.frame({ x: -18.4, z: -4.2 });
  for (const dx of [-1.6, 0, 1.6]) steppe.add(rail, stock.beam(0.14, 1.1, 0.14), "darkwood", dx, 0.5, 0);
  steppe.add(rail, stock.beam(3.5, 0.1, 0.1), "darkwood", 0, 1, 0);
  const post = steppe.inCity({ x: -18.4, z: -4.2 });
  steppe.collide(post.x, post.z, 0.6, "post");
}

function lamppost(steppe: Steppe, a: number): void {
  const place = { x: 15.5 * Math.cos(a), z: 15.5 * Math.sin(a) };
  const frame = steppe.frame(place);
  steppe.add(frame, stock.cylinder(0.08, 0.12, 3.4, 6), "iron", 0, 1.7, 0);
  steppe.add(frame, stock.box(0.9, 0.08, 0.08), "iron", 0.35, 3.3, 0);
  steppe.detail(frame, stock.cylinder(0.15, 0.17, 0.42, 6), "glassWarm", 0.75, 3, 0);
  steppe.detail(frame, stock.cone(0.26, 0.2, 4), "iron", 0.75, 3.32, 0, 0, PI / 4);
  steppe.detail(frame, stock.cylinder(0.2, 0.2, 0.05, 6), "iron", 0.75, 2.77, 0);
  const { x, y, z } = steppe.inCity(place);
  // The frame has no yaw, so the lantern's 0.75 along x can be added straight to the converted
  // point. If the post were ever turned, the pool and the light would have to turn with it.
  steppe.addPool(x + 0.75, z, 3.4);
  steppe.addLight(x + 0.75, y + 3, z, 0xffb060, 3.5, 11);
  steppe.collide(x, z, 0.25, "post");
}
