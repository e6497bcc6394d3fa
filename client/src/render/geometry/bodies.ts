/**
 * Finds the buildings among the pieces that they are put together of: before the player a whole one gives way, with its
 * roof, signs and beams, and not what of it happens to be in the line of sight.
 */
import { BufferAttribute, type BufferGeometry, type TypedArray } from "three";
import { bulkBytes } from "./bulk";

/** A piece, or all that stands together with it: metres in the world. */
interface Body {
  x: number;
  z: number;
  /** Half its length and half its width, and which way it is long. */
  long: number;
  wide: number;
  yaw: number;
  low: number;
  high: number;
  /** How high the lowest of its large pieces reaches: some houses have a floor on it. */
  floor: number;
}

/** Half of what a wall or a roof measures at least, metres. */
const [LONG, WIDE] = [0.9, 0.28];
/** Whatever is longer belongs to the ground. */
const LONGEST = 14;
/** What is lower hides nobody. */
const LOW = 2.5;
/** How far a roof reaches over its walls. */
const EAVES = 1.1;
/** Half the width of what has a room in it. Of a mere wall a lower one is left. */
const ROOM = 0.6;
/** Metres that are left of a building that gives way: above the ground, or above a raised floor. */
const [WALLS, PARAPET] = [1.1, 0.6];

function measure(shape: BufferGeometry): Body {
  const { array, count } = shape.getAttribute("position");
  let [x, z, xx, zz, xz, low, high] = [0, 0, 0, 0, 0, Infinity, -Infinity];
  const [x0, z0] = [array[0]!, array[2]!];
  for (let i = 0; i < 3 * count; i += 3) {
    const [dx, dz] = [array[i]! - x0, array[i + 2]! - z0];
    x += dx / count;
    z += dz / count;
    xx += (dx * dx) / count;
    zz += (dz * dz) / count;
    xz += (dx * dz) / count;
    low = Math.min(low, array[i + 1]!);
    high = Math.max(high, array[i + 1]!);
  }
  [xx, zz, xz] = [xx - x * x, zz - z * z, xz - x * z];
  const [middle, off] = [(xx + zz) / 2, Math.hypot((xx - zz) / 2, xz)];
  const half = (spread: number): number => Math.sqrt(Math.max(0, spread));
  const yaw = Math.atan2(xz, (xx - zz) / 2) / 2;
  return { x: x + x0, z: z + z0, long: half(middle + off), wide: half(middle - off), yaw, low, high, floor: high };
}

/** An attribute that has the same first four numbers for every corner. */
function alike(out: TypedArray, four: ArrayLike<number>, normalized = false): BufferAttribute {
  for (let i = 0; i < out.length; i++) out[i] = four[i % 4]!;
  return new BufferAttribute(out, 4, normalized);
}

const away = (a: Body, b: Body): number => Math.hypot(a.x - b.x, a.z - b.z) / (a.long + 0.4);

/** Tells all corners of the pieces, which lie in the world already, to which building they belong. */
export function noteBodies(pieces: readonly BufferGeometry[]): void {
  const measures = pieces.map(measure);
  const bodies: Body[] = [];
  const large = measures.filter(({ long, wide }) => long > LONG && wide > WIDE && long < LONGEST);
  large.sort((a, b) => b.long * b.wide - a.long * a.wide);
  for (const piece of large) {
    // A house stands on a paved yard, and is no part of it.
    const whole = bodies.find((body) => body.long < 1.9 * piece.long && away(body, piece) < 0.7);
    if (whole) {
      whole.low = Math.min(whole.low, piece.low);
      whole.high = Math.max(whole.high, piece.high);
      whole.floor = Math.min(whole.floor, piece.high);
    } else bodies.push({ ...piece });
  }
  const hiding = bodies.filter(({ low, high }) => high - low > LOW);
  const wholes = measures.map((piece) => {
    let nearest: Body | null = null;
    for (const body of hiding)
      if (piece.long < 1.9 * body.long && away(body, piece) < (nearest ? away(nearest, piece) : 1.35)) nearest = body;
    return nearest;
  });
  // Merlons hide as much as the wall that they stand on; a chimney doesn't.
  wholes.forEach((body, i) => {
    if (body && measures[i]!.long > 0.4 * body.long) body.high = Math.max(body.high, measures[i]!.high);
  });
  pieces.forEach((shape, i) => {
    const piece = measures[i]!;
    const nearest = wholes[i];
    const { x, z, low, high, long, wide, yaw, floor }: Body = nearest ?? piece;
    const tall = nearest ? high - low : 0;
    const rest = floor - low < WALLS + 0.1 ? floor - low + PARAPET : WALLS;
    const bulk = bulkBytes({ wide: EAVES * long, high: tall, middle: tall / 2, rest });
    const turn = [127 * Math.cos(yaw), 127 * Math.sin(yaw), (127 * wide) / long, wide < ROOM ? -127 : 0].map(
      Math.round,
    );
    const count = shape.getAttribute("position").count;
    shape.setAttribute("foot", alike(new Float32Array(4 * count), [x, low, z, 1]));
    shape.setAttribute("bulk", alike(new Uint8Array(4 * count), bulk, true));
    shape.setAttribute("turn", alike(new Int8Array(4 * count), turn, true));
  });
}

/** Tells a plainer shape, which stands for a piece, what the piece belongs to. */
export function sameBody(shape: BufferGeometry, piece: BufferGeometry): BufferGeometry {
  for (const name of ["foot", "bulk", "turn"]) {
    const { array, normalized } = piece.getAttribute(name) as BufferAttribute;
    const out = new (array.constructor as Float32ArrayConstructor)(4 * shape.getAttribute("position").count);
    shape.setAttribute(name, alike(out, array, normalized));
  }
  return shape;
}
