/** Puts a shape together from flat faces, each with a colour of its own. */
import { BufferGeometry, Float32BufferAttribute, Vector3 } from "three";

export type Spot = readonly [x: number, y: number, z: number];
export type Shade = readonly [r: number, g: number, b: number];

/** Metres of stone that one repeat of the picture covers. */
const TILE = 2.2;

const [_a, _b] = [new Vector3(), new Vector3()];

export class FlatFaces {
  private readonly position: number[] = [];
  private readonly normal: number[] = [];
  private readonly uv: number[] = [];
  private readonly color: number[] = [];
  private readonly index: number[] = [];

  /** Corners counter-clockwise, seen from outside. The shade is one for all, or asked for at each corner. */
  face(corners: readonly Spot[], shade: Shade | ((corner: Spot, i: number) => Shade)): void {
    const [p, q, r] = [corners[0]!, corners[1]!, corners[2]!];
    _a.set(q[0] - p[0], q[1] - p[1], q[2] - p[2]);
    _b.set(r[0] - p[0], r[1] - p[1], r[2] - p[2]);
    _a.cross(_b).normalize();
    const [ax, ay, az] = [Math.abs(_a.x), Math.abs(_a.y), Math.abs(_a.z)];
    const fromAbove = ay >= ax && ay >= az;
    const first = this.position.length / 3;
    corners.forEach((corner, i) => {
      const [x, y, z] = corner;
      this.position.push(x, y, z);
      this.normal.push(_a.x, _a.y, _a.z);
      this.uv.push((fromAbove || az >= ax ? x : z) / TILE, (fromAbove ? z : y) / TILE);
      this.color.push(...(typeof shade === "function" ? shade(corner, i) : shade));
    });
    for (let i = 1; i + 1 < corners.length; i++) this.index.push(first, first + i, first + i + 1);
  }

  done(): BufferGeometry {
    const shape = new BufferGeometry();
    shape.setAttribute("position", new Float32BufferAttribute(this.position, 3));
    shape.setAttribute("normal", new Float32BufferAttribute(this.normal, 3));
    shape.setAttribute("uv", new Float32BufferAttribute(this.uv, 2));
    shape.setAttribute("color", new Float32BufferAttribute(this.color, 3));
    return shape.setIndex(this.index);
  }
}
