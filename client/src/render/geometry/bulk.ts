/** What of a thing can hide somebody: its shaders ask whether it stands between the camera and the player. */
import { BufferAttribute, type BufferGeometry, type Matrix4, Vector3 } from "three";

/** Metres round a thing's foot. */
export interface Bulk {
  /** Half its width, where it is thick enough to hide somebody; 0 for posts, racks and masts. */
  wide: number;
  high: number;
  /** The height of its middle. */
  middle: number;
  /** How much of it is left where it gives way. */
  rest: number;
}

/** What is as wide below as above, like a boulder, a hut or a haystack, is pressed flat to this height. */
export const FLATTENED = 1.2;

/** What hides somebody is above his belt, and below the camera. */
const [KNEE, BELT, EYE] = [0.3, 1.2, 9];
/** Share of its outline that a thing fills: a trunk all of it, a rack hardly any. */
const SOLID = 0.34;
/** The same for trees without leaves: their boughs alone hide a man. */
export const BARE = 0.02;
/** A thinner one hides half a man at most. */
const THIN = 0.34;
/** Trunks are no wider. */
const SLENDER = 0.9;

/** The largest values that fit into an attribute's bytes. */
const [WIDEST, HIGHEST] = [12.75, 25.5];
export const BULK_REST = 2.55;

/** How shaders read the attribute: metres, of which a geometry without it has none. */
export const BULK_SIZE = `vec4( ${WIDEST}, ${HIGHEST}, ${BULK_REST}, 1.0 )`;

const _corners = [new Vector3(), new Vector3(), new Vector3()] as const;
const _side = new Vector3();

/**
 * Weighs the surfaces of a thing's shapes, each as its matrix places it round the foot. `rest` is what a trunk leaves, and
 * unless it is 0 whatever is wide below leaves more. What fills less than the `least` share of its outline hides nobody.
 */
export function bulkOf(shapes: Iterable<readonly [BufferGeometry, Matrix4?]>, rest: number, least = SOLID): Bulk {
  let [area, out, up, high, below] = [0, 0, 0, 0, 0];
  const [a, b, c] = _corners;
  for (const [{ index, attributes }, matrix] of shapes) {
    const position = attributes["position"]!;
    const count = (index ?? position).count;
    for (let i = 0; i + 2 < count; i += 3) {
      _corners.forEach((corner, k) => {
        corner.fromBufferAttribute(position as BufferAttribute, index ? index.getX(i + k) : i + k);
        if (matrix) corner.applyMatrix4(matrix);
        high = Math.max(high, corner.y);
      });
      const y = (a.y + b.y + c.y) / 3;
      if (y < KNEE || y > EYE) continue;
      const piece = _side.subVectors(b, a).cross(c.sub(a)).length() / 2;
      c.add(a);
      // What is far out counts most: a crown is filled with leaves, and is still as wide as its rim.
      const aside = piece * (((a.x + b.x + c.x) / 3) ** 2 + ((a.z + b.z + c.z) / 3) ** 2) ** 2;
      if (y < BELT) {
        below += piece;
        continue;
      }
      area += piece;
      up += piece * y;
      out += aside;
    }
  }
  if (!area) return { wide: 0, high, middle: high / 2, rest };
  const wide = 1.35 * (out / area) ** 0.25;
  const middle = up / area;
  const tall = Math.min(high, EYE) - middle;
  // Seen from any side, a closed shape shows a quarter of its surface.
  const solid = area / 4 > least * Math.PI * wide * tall;
  if (!solid || wide < THIN) return { wide: 0, high, middle, rest };
  // Half of the mantle that it would have there, if it were as wide.
  const squat = rest > 0 && wide > SLENDER && below > Math.PI * wide * (BELT - KNEE);
  return { wide, high, middle, rest: squat ? FLATTENED : rest };
}

/** The same as bytes. */
export const bulkBytes = ({ wide, high, middle, rest }: Bulk): readonly [number, number, number, number] => [
  Math.round(255 * Math.min(1, wide / WIDEST)),
  Math.round(255 * Math.min(1, high / HIGHEST)),
  Math.round(255 * Math.min(1, rest / BULK_REST)),
  Math.round(255 * Math.min(1, middle / (high || 1))),
];

/** Tells every corner of a shape what it belongs to. */
export function noteBulk(shape: BufferGeometry, bulk: Bulk): void {
  const bytes = bulkBytes(bulk);
  const out = new Uint8Array(4 * shape.getAttribute("position").count);
  for (let i = 0; i < out.length; i += 4) out.set(bytes, i);
  shape.setAttribute("bulk", new BufferAttribute(out, 4, true));
}
