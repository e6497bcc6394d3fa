/** The shapes of the valley's trees. Every draw counts: the forest after them continues the same sequence. */
import { type BufferGeometry, Vector3 } from "three";
import { TAU } from "../../base/numbers";
import { makeRng, type Rng } from "../../base/random";
import { BARE, bulkOf, noteBulk } from "../../render/geometry/bulk";
import { mergeGeos } from "../../render/geometry/merge";
import { tubeGeometry } from "../../render/geometry/shapes";
import type { TreeRecord } from "../types";
import { innerLeaves, type LeafLight, leafMass, QuadList } from "./leaves";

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
  return tubeGeometry([spot(0.08, 0.85), spot(0.4, 0.24), spot(1.05, -0.3)], 0.24 * size, 0.05 * size, 4);
}

/** Draws of the shared source before an oak's number of boughs is known, for each bough, and for its top. */
const [TRUNK_DRAWS, BOUGH_DRAWS, TOP_DRAWS] = [17, 69, 65];

/** East, up and south of a point, from a tree's foot. */
type Spot = readonly [number, number, number];

interface Crown {
  /** Where its leaves hang: middle and half width. The first three carry the others. None is as large as the next. */
  masses: readonly (readonly [...Spot, number])[];
  /** Where its dead boughs end. */
  dead: readonly Spot[];
  height: number;
}

/**
 * Oaks as wide as high, slender ones, and some that the wind has bent. The camera looks down from the south, so their
 * limbs reach out to both sides, and only what is high hangs before the trunk.
 */
const CROWNS: readonly Crown[] = [
  {
    masses: [
      [-1.95, 3.65, -0.3, 1.05],
      [1.95, 4, -0.45, 1.15],
      [0.1, 5.1, -0.4, 1.3],
      [-0.9, 4.4, -1.4, 1.05],
      [1.1, 4.5, -1.5, 0.95],
      [-1.05, 4.9, 0.3, 0.85],
    ],
    dead: [[2.7, 2.75, 0.35]],
    height: 6.2,
  },
  {
    masses: [
      [-0.85, 3.75, -0.3, 0.95],
      [0.9, 4.35, -0.45, 1.05],
      [-0.35, 5.3, -0.5, 1.15],
      [0.4, 6.2, -0.6, 0.9],
      [0.1, 4.6, -1.3, 1],
    ],
    dead: [
      [1.8, 3.1, 0.2],
      [-1.65, 5, 0.1],
    ],
    height: 7.1,
  },
  {
    masses: [
      [1.05, 4.2, -0.2, 1.05],
      [2.4, 3.85, -0.5, 0.95],
      [-0.35, 4.75, -0.7, 0.95],
      [1.5, 4.95, -1.3, 1],
      [2.6, 4.5, -1.1, 0.75],
    ],
    dead: [
      [-1.9, 3.9, 0.1],
      [-1.25, 5.35, -0.5],
    ],
    height: 5.9,
  },
];

/** An oak's shape is its own: of the shared source it only takes as many draws as ever. */
export function makeOakTree(shared: Rng, form: number): TreeShape {
  const rng = makeRng(1 + Math.floor(1e6 * shared()));
  for (let k = 1; k < TRUNK_DRAWS; k++) shared();
  for (let k = BOUGH_DRAWS * (5 + Math.floor(2 * shared())) + TOP_DRAWS; k > 0; k--) shared();

  const { masses, dead, height } = CROWNS[form]!;
  const around = (spread: number): number => spread * (rng() - 0.5);
  const fork = at(around(0.3), 1.75 + around(0.4), around(0.2));
  const tubes = [tubeGeometry([at(0, -0.2, 0), at(around(0.2), 0.8, around(0.1)), fork], 0.36, 0.24, 8, 0.6)];
  for (let k = 0; k < 4; k++) tubes.push(rootTube((TAU * k) / 4 + rng(), 1));
  const leaves = new QuadList();
  const side = rng() < 0.5 ? -1 : 1;
  let before: Vector3 | undefined;
  for (const [k, [x, y, z, r]] of masses.entries()) {
    const middle = at(side * x + around(0.4), y + around(0.4), z + around(0.3));
    const thick = k < 3 ? 0.17 : 0.09;
    const knee = fork.clone().lerp(middle, 0.5);
    knee.y -= 0.15;
    tubes.push(tubeGeometry(k < 2 ? [fork, knee, middle] : [fork, middle], thick, 0.4 * thick, k < 3 ? 5 : 4));
    leafMass(middle, r * (0.9 + 0.25 * rng()), rng, leaves, height);
    if (before) innerLeaves(before, middle, leaves);
    before = middle;
  }
  for (const [x, y, z] of dead) {
    const end = at(side * x, y, z);
    const knee = fork.clone().lerp(end, 0.6);
    knee.y += 0.3;
    const twig = at(side * (x - 0.3 * Math.sign(x)), y + 0.75, z - 0.2);
    tubes.push(tubeGeometry([fork, knee, end], 0.12, 0.025, 4), tubeGeometry([knee, twig], 0.06, 0.015, 3));
  }
  return whole({ wood: merged(tubes), leaves: leaves.toGeometry(), height }, OAK_REACH);
}

/** An oak shows its trunk to the camera, which stands in the south: it turns but a little to either side. */
export const facing = ({ type, r }: { type?: TreeRecord["type"]; r: number }): number =>
  type === "pine" || type === "dead" ? r : 0.18 * (r - Math.PI);

/** Metres that are left of a tree that hides somebody: in a lower stump one would see the ground. */
const STUMP = 1;

/** An oak's masses of leaves hide somebody this far from its trunk, although there is air between them. */
const OAK_REACH = 3.3;

/** Tells a tree's wood and leaves what both together can hide, at `least` so far round its trunk. */
function whole(tree: TreeShape, least = 0): TreeShape {
  const shapes = [tree.wood, ...(tree.leaves ? [tree.leaves] : [])];
  const bulk = bulkOf(
    shapes.map((shape) => [shape]),
    STUMP,
    tree.leaves ? undefined : BARE,
  );
  bulk.wide = Math.max(bulk.wide, least);
  for (const shape of shapes) noteBulk(shape, bulk);
  return tree;
}

/** Draws of the shared source for a spruce. */
const SPRUCE_DRAWS = 196;

/** Boughs of a spruce's tiers, from the lowest. */
const TIERS = [8, 8, 7, 7, 6, 5, 4] as const;

/** A spruce's shape is its own, like an oak's: tiers of drooping boughs, each a roof over the trunk and the next tier. */
export function makePineTree(shared: Rng): TreeShape {
  const h = 6 + 2 * shared();
  const rng = makeRng(1 + Math.floor(1e6 * shared()));
  for (let k = 2; k < SPRUCE_DRAWS; k++) shared();

  const trunk = tubeGeometry([at(0, -0.2, 0), at(0, h / 2, 0), at(0, 0.95 * h, 0)], 0.3, 0.03, 7);
  const wood = merged([trunk, ...[0, 1, 2, 3].map((k) => rootTube(0.3 + (TAU * k) / 4, 0.8 + 0.1 * (k % 3)))]);
  const light: LeafLight = (corner, out) => {
    out.set(corner.x, 0, corner.z).normalize().multiplyScalar(0.45);
    out.y = 0.8;
    out.normalize();
  };
  const boughs = new QuadList();
  const rise = (0.8 * h) / TIERS.length;
  for (const [k, count] of TIERS.entries()) {
    const up = k / TIERS.length;
    const reach = 1.65 * (1 - up) ** 0.85 + 0.35;
    for (let j = 0; j < count; j++) {
      const yaw = (TAU * (j + 0.45 * (rng() - 0.5))) / count + 2.4 * k;
      const long = reach * (0.84 + 0.3 * rng());
      const top = h * (0.28 + 0.8 * up) + 0.3 * (rng() - 0.5) * rise;
      // From the trunk, where the tier above begins, down to the tip.
      const line = [
        [0, top + 0.5 * rise],
        [0.5 * long, top - 0.16 * long],
        [long, top - 0.52 * long],
      ] as const;
      boughs.strip(line, yaw, (TAU * 0.62 * reach) / count + 0.35, light);
    }
  }
  return whole({ wood, leaves: boughs.toGeometry(), height: h });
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
