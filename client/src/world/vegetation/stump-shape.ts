/** What is left of a felled tree that has a model of its own. */
import { BufferGeometry, Float32BufferAttribute } from "three";
import { FELLED } from "../../render/materials/felled";

/** Metres above the ground at which it is cut. */
const CUT = 0.55;
/** Whoever lays the tree down makes it lower: this undoes it. */
const STRETCH = 1 / FELLED.high;
/** Metres from the middle: roots beside the trunk are cut too, but have no face of their own. */
const TRUNK = 0.7;

/** Position, normal and texture place of a corner. */
type Corner = readonly number[];

/** The point between two corners at the height of the cut. */
function meet(a: Corner, b: Corner): Corner {
  const t = (CUT - a[1]!) / (b[1]! - a[1]!);
  return a.map((value, i) => value + t * (b[i]! - value));
}

const stumps = new WeakMap<BufferGeometry, BufferGeometry>();
const trees = new WeakMap<BufferGeometry, BufferGeometry>();

/** A tree's stump, made once for each model; a stump's is itself. */
export function stumpOf(shape: BufferGeometry): BufferGeometry {
  if (trees.has(shape)) return shape;
  let stump = stumps.get(shape);
  if (!stump) {
    stump = cutDown(shape);
    stumps.set(shape, stump);
    trees.set(stump, shape);
  }
  return stump;
}

/** The tree that a stump belongs to; a tree's is itself. */
export const wholeTree = (shape: BufferGeometry): BufferGeometry => trees.get(shape) ?? shape;

/** The tree's own foot up to the cut, with a face on top. */
function cutDown(tree: BufferGeometry): BufferGeometry {
  const { position, normal, uv } = tree.attributes;
  const out = { position: [] as number[], normal: [] as number[], uv: [] as number[] };
  const add = ([x = 0, y = 0, z = 0, nx = 0, ny = 0, nz = 0, u = 0, v = 0]: Corner): void => {
    out.position.push(x, y * STRETCH, z);
    out.normal.push(nx, ny / STRETCH, nz);
    out.uv.push(u, v);
  };
  const corner = (i: number): Corner => [
    ...[position!.getX(i), position!.getY(i), position!.getZ(i)],
    ...(normal ? [normal.getX(i), normal.getY(i), normal.getZ(i)] : [0, 1, 0]),
    ...(uv ? [uv.getX(i), uv.getY(i)] : [0, 0]),
  ];
  const rim: Corner[] = [];
  const count = tree.index?.count ?? position!.count;
  for (let i = 0; i + 2 < count; i += 3) {
    const face = [0, 1, 2].map((k) => corner(tree.index ? tree.index.getX(i + k) : i + k));
    const kept: Corner[] = [];
    const cut: Corner[] = [];
    face.forEach((a, k) => {
      const b = face[(k + 1) % 3]!;
      if (a[1]! <= CUT) kept.push(a);
      if (a[1]! <= CUT === b[1]! <= CUT) return;
      const point = meet(a, b);
      kept.push(point);
      cut.push(point);
    });
    for (let k = 1; k + 1 < kept.length; k++) for (const one of [kept[0]!, kept[k]!, kept[k + 1]!]) add(one);
    if (cut.length === 2 && cut.every(([x = 0, , z = 0]) => Math.hypot(x, z) < TRUNK)) rim.push(...cut);
  }
  const middle = [0, 2].map((axis) => rim.reduce((sum, point) => sum + point[axis]!, 0) / (rim.length || 1));
  const [x = 0, z = 0] = middle;
  for (let i = 0; i + 1 < rim.length; i += 2) {
    const [a, b] = [rim[i]!, rim[i + 1]!];
    const turn = (a[2]! - z) * (b[0]! - x) - (a[0]! - x) * (b[2]! - z);
    const up = (point: Corner): Corner => [...point.slice(0, 3), 0, 1, 0, ...point.slice(6)];
    add(up([x, CUT, z, 0, 1, 0, ...a.slice(6)]));
    add(up(turn > 0 ? a : b));
    add(up(turn > 0 ? b : a));
  }
  const stump = new BufferGeometry();
  stump.setAttribute("position", new Float32BufferAttribute(out.position, 3));
  stump.setAttribute("normal", new Float32BufferAttribute(out.normal, 3));
  stump.setAttribute("uv", new Float32BufferAttribute(out.uv, 2));
  return stump;
}
