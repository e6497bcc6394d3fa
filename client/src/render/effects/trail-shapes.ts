import { BufferAttribute, BufferGeometry, PlaneGeometry } from "three";

/** The shapes that the swarms of glows are made of. */

/** A strip that its shader bends into an arc: `aT` runs from 0 to 1 along it, `aW` from its inner edge to its outer one. */
export function ribbonGeometry(segments = 28): BufferGeometry {
  const corners = 2 * (segments + 1);
  const along = new Float32Array(corners);
  const across = new Float32Array(corners);
  const index: number[] = [];
  for (let c = 0; c <= segments; c++) {
    along.fill(c / segments, 2 * c, 2 * c + 2);
    across[2 * c + 1] = 1;
    if (c < segments) index.push(2 * c, 2 * c + 1, 2 * c + 2, 2 * c + 1, 2 * c + 3, 2 * c + 2);
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute("aT", new BufferAttribute(along, 1));
  geometry.setAttribute("aW", new BufferAttribute(across, 1));
  geometry.setIndex(index);
  return geometry;
}

export const squareGeometry = (): BufferGeometry => new PlaneGeometry(1, 1);
