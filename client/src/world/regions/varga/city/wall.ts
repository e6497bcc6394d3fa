/** The palisade of the city, with a tower on either side of both gates. */
import { smoothstep, TAU } from "../../../../base/numbers";
import { cylinder } from "../../../../render/geometry/round-shapes";
import { stock } from "../../../../render/geometry/stock";
import { VARGA_PLACES } from "../../../terrain/regions/varga";
import { VARGA_CITY } from "../../../terrain/regions/varga-city";
import type { Steppe } from "../site";

/**
 * Sets the palisade segment by segment round a ring and leaves out those that fall in the gates at
 * angles 0 and PI. For segments, portals and towers a kit piece is tried first, and simple shapes
 * are built when none comes back. Colliders are placed before that choice, so the way is blocked
 * alike in both cases. Pieces go to the batcher in world coordinates, without a frame.
 */
const { PI } = Math;
const R = VARGA_CITY.wall;
/** Length of a segment, and half the angle that a gate leaves open. */
const SEGMENT = 3.45;
const GAP = 0.095;

/** A point of the wall's ring. It belongs to the district just inside. */
function onRing(steppe: Steppe, a: number, r: number) {
  const [x, z] = [r * Math.cos(a), r * Math.sin(a)];
  // The result is dropped; the call is made for its effect, on a point at 0.8 of the radius, and
  // must come before the pieces that belong there.
  steppe.inCity({ x: 0.8 * x, z: 0.8 * z });
  return steppe.region.at(VARGA_PLACES.post, x, z);
}

const STAKE = cylinder(0.3, 0.34, 4.2, 7, { open: true });

export function buildWall(steppe: Steppe): void {
  // Rounding gives a whole number of segments, so the ring closes without a leftover. A radius of
  // 45 would give 81.95, hence 82.
  const count = Math.round((TAU * R) / SEGMENT);
  for (let k = 0; k < count; k++) {
    const a = (k / count) * TAU;
    // The angle to the nearest gate. The third term catches segments just before the full turn: at
    // 6.25 it gives 0.03, which is inside the gap at 0.
    const off = Math.min(a, Math.abs(a - PI), TAU - a);
    if (off < GAP) continue;
    const { x, y, z } = onRing(steppe, a, R);
    // Neighbours lie about 3.45 apart, so circles of 1.75 just overlap and leave no gap to slip
    // through.
    steppe.collide(x, z, 1.75, "wall", true);
    // In the south the wall stands between the camera and whoever walks behind it.
    const tall = 1 - 0.5 * smoothstep(0.2, 0.6, Math.sin(a));
    // The height shrinks from 1 to 0.5 as the sine goes from 0.2 to 0.6; at 0.4 it is 0.75. It
    // applies to the kit piece, while the stakes below have their own heights.
    if (steppe.kitPiece("palicada", x, y - 0.1, z, PI / 2 - a, tall)) continue;
    for (let i = -2; i <= 2; i++) {
      const b = a + 0.0135 * i;
      // Just the difference from the segment's middle is added, so its five stakes share one
      // converted point and one ground height.
      const [sx, sz] = [x + R * (Math.cos(b) - Math.cos(a)), z + R * (Math.sin(b) - Math.sin(a))];
      const high = 1 + 0.05 * ((k + i + 4) % 3);
      steppe.batcher.put(STAKE, "stake", sx, y + 1.7, sz, i, 1, high);
      // The tip sits on the scaled stake: half its length is 2.1 times high, and 0.4 is half the
      // cone. With high 1.05 its centre comes to 4.305 above the ground.
      steppe.batcher.put(stock.cone(0.32, 0.8, 7), "stake", sx, y + 1.7 + 2.1 * high + 0.4, sz, i, 1, 1, 1, 0, 0, {
        proxy: false,
      });
    }
    // The rails run 0.42 further in, behind the stakes, and are 0.1 longer than a segment so that
    // they meet their neighbours.
    const inner = onRing(steppe, a, R - 0.42);
    for (const high of [1.1, 2.9])
      steppe.batcher.put(
        stock.beam(SEGMENT + 0.1, 0.2, 0.14),
        "darkwood",
        inner.x,
        inner.y + high,
        inner.z,
        PI / 2 - a,
        1,
        1,
        1,
        0,
        0,
        { proxy: false },
      );
  }
  for (const a of [0, PI]) gate(steppe, a);
}

function gate(steppe: Steppe, a: number): void {
  // 1 at the gate at angle 0 and -1 at the other, so that adding a multiple of it always leads
  // outwards.
  const way = Math.cos(a);
  const { x, y, z } = onRing(steppe, a, R);
  for (const side of [-1, 1]) {
    tower(steppe, steppe.region.at(VARGA_PLACES.post, 45 * way, 8.9 * side), a + 0.6 * side);
    const pole = { x: x + 1.2 * way, z: z + 5.2 * side };
    const foot = steppe.ground(pole.x, pole.z);
    steppe.batcher.put(stock.cylinder(0.08, 0.1, 7.5, 6), "darkwood", pole.x, foot + 3.7, pole.z);
    steppe.batcher.put(stock.box(1, 2.6, 0.04, 1), "clothRed", pole.x, foot + 5.6, pole.z + 0.02, PI / 2);
    steppe.batcher.put(stock.cone(0.12, 0.4, 6), "gold", pole.x, foot + 7.6, pole.z);
    steppe.collide(pole.x, pole.z, 0.25, "post");
    // Circles of 0.6 at 4.6 on either side leave a passage 8 wide. They precede the return below,
    // since the kit portal needs them too.
    steppe.collide(x, z + 4.6 * side, 0.6, "wall");
  }
  if (steppe.kitPiece("palicada_portal", x, y - 0.05, z, a + PI / 2)) return;
  for (const side of [-4.4, 4.4]) steppe.batcher.put(stock.beam(0.6, 5.5, 0.6), "darkwood", x, y + 2.6, z + side);
  steppe.batcher.put(stock.beam(0.5, 0.5, 9.4), "gatewood", x, y + 5.2, z);
  // Horns of a steppe ox over the way.
  for (const side of [-1, 1])
    steppe.batcher.put(stock.cone(0.13, 1.3, 7), "bone", x, y + 5.75, z + 0.6 * side, 0, 1, 1, 1, 0.95 * side);
}

function tower(steppe: Steppe, { x, y, z }: { x: number; y: number; z: number }, yaw: number): void {
  steppe.collide(x, z, 1.9, "wall", true);
  // The yaw serves the kit piece; the tower built below stands square to the axes.
  if (steppe.kitPiece("torre_vigia", x, y - 0.05, z, yaw)) return;
  for (const sx of [-1.3, 1.3])
    for (const sz of [-1.3, 1.3]) steppe.batcher.put(stock.beam(0.3, 7, 0.3), "darkwood", x + sx, y + 3.3, z + sz);
  for (let side = 0; side < 4; side++) {
    // Quarter turns, whose sine and cosine lead to the middle of each face, where braces and rails
    // are set.
    const b = (side * PI) / 2;
    const [px, pz] = [x + 1.32 * Math.sin(b), z + 1.32 * Math.cos(b)];
    for (const tilt of [-0.86, 0.86])
      steppe.batcher.put(stock.beam(0.12, 3.6, 0.08), "darkwood", px, y + 2.4, pz, b, 1, 1, 1, 0, tilt, {
        proxy: false,
      });
    for (const rail of [6.7, 7.15])
      steppe.batcher.put(
        stock.beam(3.3, 0.13, 0.1),
        "wood",
        x + 1.62 * Math.sin(b),
        y + rail,
        z + 1.62 * Math.cos(b),
        b,
        1,
        1,
        1,
        0,
        0,
        { proxy: false },
      );
  }
  steppe.batcher.put(stock.box(3.4, 0.25, 3.4), "wood", x, y + 6.2, z);
  // A cone with four sides is a pyramid. The eighth of a turn brings its edges parallel to the
  // platform.
  steppe.batcher.put(stock.cone(2.6, 1.8, 4), "thatch", x, y + 8.7, z, PI / 4);
  for (const sx of [-1.4, 1.4])
    for (const sz of [-1.4, 1.4])
      steppe.batcher.put(stock.beam(0.16, 1.7, 0.16), "darkwood", x + sx, y + 7.1, z + sz, 0, 1, 1, 1, 0, 0, {
        proxy: false,
      });
}
