/** Shapes of what stands about in the lands and has been broken or worn. Few triangles: their outline tells all. */
import { type BufferGeometry, Float32BufferAttribute, Vector3 } from "three";
import { surface } from "../../render/geometry/surface";

const at = (x: number, y: number, z: number): Vector3 => new Vector3(x, y, z);

/** Metres of stone that one repeat of the picture covers. */
const TILE = 2.2;

/** Flat faces from triangles of points; the picture lies on each from the side that it faces most. */
export function faceted(triangles: readonly Vector3[]): BufferGeometry {
  const shape = surface(
    triangles.flatMap(({ x, y, z }) => [x, y, z]),
    triangles.flatMap(() => [0, 0]),
    triangles.map((_, i) => i),
  );
  shape.computeVertexNormals();
  const normal = shape.getAttribute("normal");
  const uv = triangles.flatMap(({ x, y, z }, i) => {
    const [nx, ny, nz] = [Math.abs(normal.getX(i)), Math.abs(normal.getY(i)), Math.abs(normal.getZ(i))];
    const fromAbove = ny >= nx && ny >= nz;
    return [(fromAbove || nz >= nx ? x : z) / TILE, (fromAbove ? z : y) / TILE];
  });
  return shape.setAttribute("uv", new Float32BufferAttribute(uv, 2));
}

type Outline = readonly (readonly [x: number, y: number])[];

/** Faces between an outline, counter-clockwise and seen whole from its first point, and its like behind it. */
function between(outline: Outline, front: (x: number, y: number) => Vector3, back: typeof front): BufferGeometry {
  const triangles: Vector3[] = [];
  for (let i = 1; i + 1 < outline.length; i++) {
    const [a, b, c] = [outline[0]!, outline[i]!, outline[i + 1]!];
    triangles.push(front(...a), front(...b), front(...c), back(...a), back(...c), back(...b));
  }
  outline.forEach((a, i) => {
    const b = outline[(i + 1) % outline.length]!;
    triangles.push(front(...a), back(...a), front(...b), front(...b), back(...a), back(...b));
  });
  return faceted(triangles);
}

const topOf = (outline: Outline): number => Math.max(...outline.map(([, y]) => y));

/** A slab with that outline in the plane z = 0, thinner above than below. */
export function slab(outline: Outline, thick: number, thin: number): BufferGeometry {
  const top = topOf(outline);
  const half = (y: number): number => 0.5 * (thick + (thin - thick) * Math.max(0, y / top));
  return between(
    outline,
    (x, y) => at(x, y, half(y)),
    (x, y) => at(x, y, -half(y)),
  );
}
