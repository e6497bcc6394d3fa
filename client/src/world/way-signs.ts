/**
 * What tells the way on the ground: nobody sees a place from afar. Small things lie along the last metres before it, and
 * at every fork stands a post with arms.
 */
import { makeRng } from "../base/random";
import { type Assembly, assemble, besideIt, setDown } from "../render/geometry/assembly";
import { cylinder } from "../render/geometry/round-shapes";
import { beamGeometry, boxGeometry, triangleGeometry } from "../render/geometry/shapes";
import type { MeshBatcher } from "../render/types";
import type { Site } from "./regions/site";
import type { Segment } from "./terrain/regions/shared";
import type { GroundPoint } from "./types";

/** One kind of sign. It lies in a turn of its own; its size grows from the first number to the second toward the place. */
export interface Sign {
  readonly thing: Assembly;
  readonly size?: readonly [far: number, near: number];
}

export interface SignedWay {
  /** From afar to the place, local metres. */
  readonly way: readonly (readonly [x: number, z: number])[];
  /** Taken in turn. */
  readonly signs: readonly Sign[];
  /** How far before the place they begin, and metres between two. */
  readonly reach?: number;
  readonly spacing?: number;
  /** Metres beside the middle of the way. */
  readonly aside?: number;
}

/** Whoever walks there passes over them: they have no obstacle, and keep out of those that stand already. */
export function laySigns(
  { at, world, drawn }: Pick<Site, "at" | "world" | "drawn">,
  batcher: Pick<MeshBatcher, "put">,
  { way, signs, reach = 50, spacing = 5.5, aside = 1.9 }: SignedWay,
): void {
  const rng = makeRng(Math.round(Math.abs(way[0]![0] * 31 + way[0]![1] * 17)) + way.length);
  let left = reach;
  let next = spacing * 0.6;
  for (let i = way.length - 1, k = 0; i > 0 && left > 0; i--) {
    const [x1, z1] = way[i]!;
    const [x0, z0] = way[i - 1]!;
    const length = Math.hypot(x1 - x0, z1 - z0);
    const [ux, uz] = [(x0 - x1) / length, (z0 - z1) / length];
    for (; next < Math.min(length, left); next += spacing * (0.8 + 0.4 * rng()), k++) {
      const side = (k % 2 ? 1 : -1) * aside * (0.75 + 0.6 * rng());
      const yaw = 6.28 * rng();
      const { x, z } = at({ x: x1 + ux * next - uz * side, z: z1 + uz * next + ux * side });
      if (world.grid.any(x, z, 0.45)) continue;
      const { thing, size: [far, near] = [1, 1] } = signs[k % signs.length]!;
      const toPlace = 1 - (reach - left + next) / reach;
      setDown(batcher, thing, { x, y: drawn(x, z), z }, yaw, far + (near - far) * toPlace);
    }
    next -= length;
    left -= length;
  }
}

const arm: Assembly = assemble((parts) => {
  parts.put(beamGeometry(0.05, 0.26, 1.15), "wood", 0, 0, 0.62);
  parts.put(triangleGeometry(0.3, 0.3, 1).rotateZ(Math.PI / 2), "wood", 0, 0, 1.34, Math.PI / 2);
  parts.put(triangleGeometry(0.3, 0.3, 1).rotateZ(-Math.PI / 2), "wood", 0, 0, 1.34, -Math.PI / 2);
});

const pole: Assembly = assemble((parts) => {
  parts.put(cylinder(0.09, 0.13, 3.1, 7), "darkwood", 0, 1.45, 0, 0, 1, 1, 1, 0.02, -0.03);
  parts.put(cylinder(0.02, 0.15, 0.2, 7), "darkwood", -0.04, 3.1, 0.03);
  for (let k = 0; k < 4; k++)
    parts.put(
      boxGeometry(0.34, 0.24, 0.28, 1),
      "darkstone",
      0.26 * Math.cos(1.7 * k),
      0.05,
      0.26 * Math.sin(1.7 * k),
      k,
    );
});

/** Yaws of the roads that leave a fork. */
const roadsFrom = (roads: readonly Segment[], { x, z }: GroundPoint): number[] =>
  roads.flatMap(([x0, z0, x1, z1]) => {
    if (Math.hypot(x0 - x, z0 - z) < 1) return [Math.atan2(x1 - x0, z1 - z0)];
    return Math.hypot(x1 - x, z1 - z) < 1 ? [Math.atan2(x0 - x1, z0 - z1)] : [];
  });

/** A post in the widest corner of a fork, with an arm along every road. `fork` in local metres. */
export function signpost(
  site: Pick<Site, "at" | "world" | "batcher">,
  fork: GroundPoint,
  roads: readonly Segment[],
): void {
  const ways = roadsFrom(roads, fork).sort((a, b) => a - b);
  if (!ways.length) return;
  let [corner, widest] = [0, 0];
  ways.forEach((yaw, i) => {
    const gap = (ways[i + 1] ?? ways[0]! + 2 * Math.PI) - yaw;
    if (gap > widest) [corner, widest] = [yaw + gap / 2, gap];
  });
  const { x, z } = besideIt(fork.x, fork.z, corner, 0, 3.4);
  const at = site.at({ x, z });
  setDown(site.batcher, pole, at);
  ways.forEach((yaw, i) => {
    setDown(site.batcher, arm, { ...at, y: at.y + 2.75 - 0.32 * i }, yaw);
  });
  site.world.grid.add(at.x, at.z, 0.3, "post");
}
