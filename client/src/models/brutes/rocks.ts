import { type BufferGeometry, IcosahedronGeometry, LatheGeometry, Vector2 } from "three";
import { makeRng } from "../../base/random";

/** A boulder of radius 1: flat faces, and no corner where a ball would have it. */
export function boulder(seed: number, detail: 0 | 1 = 1): BufferGeometry {
  const rock = new IcosahedronGeometry(1, detail);
  const position = rock.getAttribute("position");
  for (let i = 0; i < position.count; i++) {
    const [x, y, z] = [position.getX(i), position.getY(i), position.getZ(i)];
    // The same corner of two faces gets the same push.
    const corner = Math.round(40 * x) * 73 + Math.round(40 * y) * 179 + Math.round(40 * z) * 283;
    const k = 0.82 + 0.3 * makeRng(seed * 1000 + corner)();
    position.setXYZ(i, k * x, k * y, k * z);
  }
  rock.computeVertexNormals();
  return rock;
}

const CRYSTAL = [new Vector2(0.45, -1), new Vector2(0.95, 0.2), new Vector2(0, 1)];

/** A crystal along +y, from -1 to 1, of radius 1: blunt below, pointed above. */
export function crystal(sides = 5): BufferGeometry {
  const shard = new LatheGeometry(CRYSTAL, sides).toNonIndexed();
  shard.computeVertexNormals();
  return shard;
}
