import type { GroundPoint } from "../../base/points";
import { AREAS, ROAD_ANGLES } from "../terrain/valley";

/** Ways on foot that the town's wall bars: they lead through its gates, or round it. */

const { x: cx, z: cz, r: wall } = AREAS.town;
/** Half of what the wall takes, with the shoulders of who walks along it, and half of what a gate leaves, m. */
const THICK = 1.35;
const OPEN = 2.2;
/** How far within and without its gate a way turns, and how far out it goes round the towers, m. */
const THRESHOLD = 4;
const ROUND = 6;
const CORNERS = 12;
/** A corner that can be spared costs this much, m: who stands at one has to see the next. */
const TURN = 0.5;

const onRing = (angle: number, r: number): GroundPoint => ({
  x: cx + r * Math.cos(angle),
  z: cz + r * Math.sin(angle),
});

/** Where ways turn. */
const corners: readonly GroundPoint[] = [
  ...[...new Set(ROAD_ANGLES)].flatMap((a) => [onRing(a, wall - THRESHOLD), onRing(a, wall + THRESHOLD)]),
  ...Array.from({ length: CORNERS }, (_, i) => onRing((i / CORNERS) * 2 * Math.PI, wall + ROUND)),
];

const INNER = (wall - THICK) ** 2;
const OUTER = (wall + THICK) ** 2;

function inWall(x: number, z: number): boolean {
  const far = x * x + z * z;
  if (far < INNER || far > OUTER) return false;
  return !ROAD_ANGLES.some((a) => {
    const [ux, uz] = [Math.cos(a), Math.sin(a)];
    return x * ux + z * uz > 0 && Math.abs(x * uz - z * ux) < OPEN;
  });
}

/** Metres from one point straight to another, or infinity where the wall stands between them. */
function straight(from: GroundPoint, to: GroundPoint): number {
  const [dx, dz] = [to.x - from.x, to.z - from.z];
  const far = Math.hypot(dx, dz);
  const steps = Math.ceil(far);
  for (let i = 1; i < steps; i++)
    if (inWall(from.x + (dx * i) / steps - cx, from.z + (dz * i) / steps - cz)) return Number.POSITIVE_INFINITY;
  return far;
}

/** Metres between any two corners by the shortest way, worked out when somebody first needs one. */
let known: number[][] | null = null;

function measured(): number[][] {
  const far = corners.map((a) => corners.map((b) => (a === b ? 0 : straight(a, b) + TURN)));
  for (const via of far.keys())
    for (const row of far) for (const to of far.keys()) row[to] = Math.min(row[to]!, row[via]! + far[via]![to]!);
  return far;
}

/** The last question and its answer: whoever walks asks in every frame, and a way holds for some steps. */
const last = {
  fromX: Number.NaN,
  fromZ: Number.NaN,
  toX: Number.NaN,
  toZ: Number.NaN,
  turn: null as GroundPoint | null,
};
/** So far one walks by the same answer, m. */
const HOLDS = 0.25;

/** Where to walk first to reach a point of the valley: the point itself, unless the wall stands in the way. */
export function roundTheWall(to: GroundPoint, from: GroundPoint): GroundPoint {
  const same = to.x === last.toX && to.z === last.toZ;
  if (!same || !(Math.abs(from.x - last.fromX) < HOLDS && Math.abs(from.z - last.fromZ) < HOLDS)) {
    last.fromX = from.x;
    last.fromZ = from.z;
    last.toX = to.x;
    last.toZ = to.z;
    last.turn = firstTurn(to, from);
  }
  return last.turn ?? to;
}

/** The corner to which one walks first; null where the way is free. */
function firstTurn(to: GroundPoint, from: GroundPoint): GroundPoint | null {
  if (straight(from, to) < Number.POSITIVE_INFINITY) return null;
  known ??= measured();
  const toGoal = corners.map((corner) => straight(corner, to));
  let best: GroundPoint | null = null;
  let least = Number.POSITIVE_INFINITY;
  for (const [i, corner] of corners.entries()) {
    const first = straight(from, corner);
    for (const [j, rest] of toGoal.entries()) {
      const far = first + known[i]![j]! + rest;
      if (far >= least) continue;
      least = far;
      best = corner;
    }
  }
  return best;
}
