/** The shapes of the valley's trees. Every draw counts: the forest after them continues the same sequence. */
import { type BufferGeometry, Euler, Matrix4, Vector3 } from "three";
import { TAU } from "../../base/numbers";
import type { Rng } from "../../base/random";
import { bulkOf, noteBulk } from "../../render/geometry/bulk";
import { mergeGeos } from "../../render/geometry/merge";
import { tubeGeometry } from "../../render/geometry/shapes";
import { type LeafLight, leafCluster, QuadList } from "./leaves";

export interface TreeShape {
  wood: BufferGeometry;
  /** Absent on dead trees. */
  leaves?: BufferGeometry;
  height: number;
}

const at = (x: number, y: number, z: number): Vector3 => new Vector3(x, y, z);

const merged = (tubes: BufferGeometry[]): BufferGeometry => {
  const wood = mergeGeos(tubes);
  if (!wood) throw new Error("the parts of a trunk do not fit together");
  return wood;
};

/** A root that leaves its trunk above the ground, and sinks. */
function rootTube(angle: number, size: number): BufferGeometry {
  const spot = (far: number, y: number): Vector3 =>
    at(size * far * Math.cos(angle), size * y, size * far * Math.sin(angle));
  return tubeGeometry(
    [spot(0.08, 0.85), spot(0.3, 0.34), spot(0.62, 0.06), spot(1.05, -0.3)],
    0.24 * size,
    0.05 * size,
    4,
  );
}

export function makeOakTree(rng: Rng): TreeShape {
  const h = 3 + 1.3 * rng();
  const trunk: Vector3[] = [];
  let x = 0;
  let z = 0;
  for (let k = 0; k < 6; k++) {
    trunk.push(at(x, (h * k) / 5, z));
    x += (rng() - 0.5) * 0.25;
    z += (rng() - 0.5) * 0.25;
  }
  const tubes = [tubeGeometry(trunk, 0.34, 0.13, 8, 0.6)];
  for (let k = 0; k < 4; k++) tubes.push(rootTube((TAU * k) / 4 + rng(), 1));

  const crowns: Vector3[] = [];
  const branches = 5 + Math.floor(2 * rng());
  for (let k = 0; k < branches; k++) {
    const start = trunk[2 + Math.floor(3 * rng())]!;
    const a = (TAU * k) / branches + 0.6 * rng();
    const length = 1.3 + 1.1 * rng();
    const rise = 0.55 + 0.5 * rng();
    const end = at(start.x + length * Math.cos(a), start.y + rise * length, start.z + length * Math.sin(a));
    const middle = start.clone().lerp(end, 0.5);
    middle.y += 0.25;
    tubes.push(tubeGeometry([start, middle, end], 0.12, 0.035, 5));
    crowns.push(end);
  }
  const top = trunk[5]!.clone();

  const leaves = new QuadList();
  // One crown: the leaves of each bough lie over its end and over those of the next, and the highest close it.
  for (const end of crowns) {
    end.lerp(top, 0.24).y += 0.25;
    leafCluster(end, 1 + 0.25 * rng(), 8, 1.45, rng, at(0.5 * end.x, end.y - 0.8, 0.5 * end.z), leaves);
  }
  top.y += 0.45;
  leafCluster(top, 1.2 + 0.25 * rng(), 8, 1.7, rng, at(top.x, top.y - 1, top.z), leaves);
  return whole({ wood: merged(tubes), leaves: leaves.toGeometry(), height: h + 2 });
}

/** Metres that are left of a tree that hides somebody: in a lower stump one would see the ground. */
const STUMP = 1;

/** Tells a tree's wood and leaves what both together can hide. */
function whole(tree: TreeShape): TreeShape {
  const shapes = [tree.wood, ...(tree.leaves ? [tree.leaves] : [])];
  const bulk = bulkOf(
    shapes.map((shape) => [shape]),
    STUMP,
  );
  for (const shape of shapes) noteBulk(shape, bulk);
  return tree;
}

const _place = new Matrix4();
const _step = new Matrix4();
const _euler = new Euler();

export function makePineTree(rng: Rng): TreeShape {
  const h = 6.5 + 2.5 * rng();
  const trunk = tubeGeometry([at(0, -0.2, 0), at(0, h / 2, 0), at(0, h + 0.3, 0)], 0.3, 0.04, 7);
  const wood = merged([trunk, ...[0, 1, 2, 3].map((k) => rootTube(0.3 + (TAU * k) / 4, 0.8 + 0.1 * (k % 3)))]);
  const light: LeafLight = (corner, out) => {
    out.set(corner.x, corner.y - 0.45 * h, corner.z).normalize();
    out.y = Math.max(out.y, 0) * 0.3 + 0.6;
    out.normalize();
  };
  const needles = new QuadList();
  for (let k = 0; k < 9; k++) {
    const n = k / 8;
    const length = 2.5 * (1 - n) + 0.55;
    const branches = Math.max(4, Math.floor(9 - 4 * n + 0.5));
    for (let j = 0; j < branches; j++) {
      const tilt = Math.PI / 2 + (rng() - 0.5) * 0.3;
      const droop = -(0.35 + 0.15 * n + 0.15 * rng());
      const yaw = (TAU * j) / branches + 0.5 * rng() + k;
      _place.makeTranslation(length / 2, 0, 0);
      _place.premultiply(_step.makeRotationX(tilt));
      _place.premultiply(_step.makeRotationZ(droop));
      _place.premultiply(_step.makeRotationY(yaw));
      _place.premultiply(_step.makeTranslation(0, h * (0.16 + 0.84 * n), 0));
      needles.add(length, 0.55 * length, _place, light);
    }
  }
  for (let k = 0; k < 3; k++) {
    _place.makeRotationFromEuler(_euler.set(0, (k * Math.PI) / 3, 0)).setPosition(0, h + 0.4, 0);
    needles.add(0.5, 1.4, _place, light);
  }
  return whole({ wood, leaves: needles.toGeometry(), height: h + 1 });
}

export function makeDeadTree(rng: Rng): TreeShape {
  const tubes: BufferGeometry[] = [];
  const grow = (start: Vector3, towards: Vector3, length: number, radius: number, level: number): void => {
    const points = [start];
    const direction = towards.clone();
    for (let k = 0; k < 3; k++) {
      direction.x += (rng() - 0.5) * 0.6;
      direction.y += (rng() - 0.3) * 0.3;
      direction.z += (rng() - 0.5) * 0.6;
      direction.normalize();
      points.push(points[k]!.clone().addScaledVector(direction, length / 3));
    }
    tubes.push(tubeGeometry(points, radius, 0.45 * radius, level === 0 ? 7 : 5));
    const children = level === 0 ? 4 : level === 1 ? 2 : 0;
    for (let k = 0; k < children; k++) {
      const from = points[1 + Math.floor(3 * rng())]!;
      const turned = direction.clone();
      turned.x += (rng() - 0.5) * 1.6;
      turned.y += 0.2 + 0.5 * rng();
      turned.z += (rng() - 0.5) * 1.6;
      grow(from, turned.normalize(), 0.55 * length, 0.45 * radius, level + 1);
    }
  };
  grow(at(0, -0.2, 0), at(0, 1, 0), 4.5 + 1.5 * rng(), 0.3, 0);
  for (let k = 0; k < 5; k++) tubes.push(rootTube((TAU * k) / 5, 0.85 + 0.12 * (k % 3)));
  return whole({ wood: merged(tubes), height: 6 });
}
