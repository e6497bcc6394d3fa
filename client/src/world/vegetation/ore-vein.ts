/** The crystals that show which metal lies in a rock: they grow out of one crack, large in its middle and small at its ends. */
import { type BufferGeometry, ConeGeometry, CylinderGeometry, Matrix4, Quaternion, Vector3 } from "three";
import type { Rng } from "../../base/random";
import { mergeGeos } from "../../render/geometry/merge";

const SIDES = 5;
const UP = new Vector3(0, 1, 0);
const SIZE = new Vector3(1, 1, 1);

/** Cracks over the top of a rock: where they cross it, how far they reach to both sides, and how many crystals they hold. */
const CRACKS = [
  { turn: 0.5, aside: 0.12, reach: 0.95, crystals: 9, size: 1 },
  { turn: 2.1, aside: -0.55, reach: 0.5, crystals: 4, size: 0.6 },
] as const;

/** A column with a point that is cut slantwise, its foot at the origin. */
function crystal(r: number, high: number, rng: Rng): BufferGeometry {
  const column = new CylinderGeometry(0.9 * r, 0.72 * r, 0.68 * high, SIDES, 1, true).translate(0, 0.34 * high, 0);
  const point = new ConeGeometry(0.9 * r, 0.32 * high, SIDES, 1, true).translate(0, 0.84 * high, 0);
  const [dx, dz] = [0.8 * r * (rng() - 0.5), 0.8 * r * (rng() - 0.5)];
  const position = point.getAttribute("position");
  for (let i = 0; i < position.count; i++)
    if (position.getY(i) > 0.95 * high)
      position.setXYZ(i, position.getX(i) + dx, position.getY(i), position.getZ(i) + dz);
  const out = mergeGeos([column, point])!.toNonIndexed();
  out.computeVertexNormals();
  return out;
}

/** The corner of a rock that lies nearest in a direction from the middle of its foot. */
function cornerToward(rock: BufferGeometry, way: Vector3, out: Vector3): Vector3 {
  const position = rock.getAttribute("position");
  const corner = new Vector3();
  let best = -1;
  for (let i = 0; i < position.count; i++) {
    const near = corner.fromBufferAttribute(position, i).dot(way) / corner.length();
    if (near <= best) continue;
    best = near;
    out.copy(corner);
  }
  return out;
}

export function oreVein(rock: BufferGeometry, rng: Rng): BufferGeometry {
  const shapes: BufferGeometry[] = [];
  const [way, foot, lean, turn, place] = [new Vector3(), new Vector3(), new Vector3(), new Quaternion(), new Matrix4()];
  for (const { turn: along, aside, reach, crystals, size } of CRACKS) {
    const [c, s] = [Math.cos(along), Math.sin(along)];
    for (let k = 0; k < crystals; k++) {
      const t = (2 * (k + 0.3 + 0.4 * rng())) / crystals - 1;
      const off = aside + 0.22 * (rng() - 0.5);
      way.set(reach * t * c - off * s, 0.85, reach * t * s + off * c).normalize();
      cornerToward(rock, way, foot);
      // They spread like a hand from the middle of their crack.
      lean.set(way.x + 0.5 * t * c + 0.5 * (rng() - 0.5), way.y, way.z + 0.5 * t * s + 0.5 * (rng() - 0.5)).normalize();
      const large = size * (1.1 - 0.75 * Math.abs(t)) * (0.75 + 0.5 * rng());
      const shape = crystal(0.15 * large + 0.02, 0.5 * large + 0.1, rng);
      turn.setFromUnitVectors(UP, lean);
      shapes.push(shape.applyMatrix4(place.compose(foot.addScaledVector(lean, -0.07), turn, SIZE)));
    }
  }
  return mergeGeos(shapes)!;
}
