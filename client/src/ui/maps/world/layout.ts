import { clamp } from "../../../base/numbers";
import { BASE_AREA } from "../../../world/rules/areas";
import { gateTo } from "../../../world/rules/gate-table";
import type { MundiNode, WorldGraph } from "../../../world/rules/world-graph";
import { VALLEY_HALF } from "../../../world/terrain/bands";
import { REGIONS } from "../../../world/terrain/frames";
import type { GroundPoint } from "../../../world/types";
import { type Measure, placeTexts, type TextBlock } from "./labels";

/** Where everything on the world map stands, in CSS pixels. Painting, taps and tests read the same record. */

/** A place inside a region keeps this far from its rim. */
const INNER = 0.92;

/** The sizes that follow from the canvas. */
export interface MapScale {
  W: number;
  H: number;
  /** Half sizes of a region, and half the width of a dungeon's door. */
  rx: number;
  ry: number;
  door: number;
  /** Letters of a region's and of a dungeon's name. */
  name: number;
  small: number;
  /** Regions too narrow for whole names. */
  compact: boolean;
}

export interface PlacedNode {
  node: MundiNode;
  known: boolean;
  x: number;
  y: number;
  label: TextBlock;
}

/** One end of a road; (dx, dy) is the unit direction in which it leaves. */
export interface RoadEnd {
  x: number;
  y: number;
  dx: number;
  dy: number;
  /** It stands at a real gate. */
  gate: boolean;
}

export interface PlacedRoad {
  a: string;
  b: string;
  gate: boolean;
  A: RoadEnd;
  B: RoadEnd;
  /** Both areas are known. */
  known: boolean;
}

export interface MapHit {
  id: string;
  x: number;
  y: number;
  rx: number;
  ry: number;
  masm: boolean;
}

export interface WorldLayout {
  scale: MapScale;
  nodes: PlacedNode[];
  by: Map<string, PlacedNode>;
  roads: PlacedRoad[];
  hits: MapHit[];
}

/** Half the side of an area, metres; 0 when it has no frame. */
const halfOf = (area: string): number => (area === BASE_AREA ? VALLEY_HALF : (REGIONS[area]?.half ?? 0));

/** A point of an area, metres from its middle, inside the area's blob. */
function inBlob({ x, y }: { x: number; y: number }, { rx, ry }: MapScale, half: number, point: GroundPoint) {
  const u = point.x / half;
  const v = point.z / half;
  const far = Math.hypot(u, v);
  const shrink = far > INNER ? INNER / far : 1;
  return { x: x + u * shrink * rx, y: y + v * shrink * ry, reach: Math.min(far, INNER) };
}

const toward = (from: { x: number; y: number }, to: { x: number; y: number }): [dx: number, dy: number] => {
  const far = Math.hypot(to.x - from.x, to.y - from.y) || 1;
  return [(to.x - from.x) / far, (to.y - from.y) / far];
};

function roadEnd(from: PlacedNode, to: PlacedNode, scale: MapScale): RoadEnd {
  const [dx, dy] = toward(from, to);
  const { id, masm } = from.node;
  const gate = masm ? undefined : gateTo(id, to.node.id);
  const half = halfOf(id);
  if (!gate || !half) {
    const out = masm ? 0 : 0.8;
    return { x: from.x + out * scale.rx * dx, y: from.y + out * scale.ry * dy, dx, dy, gate: false };
  }
  const { x, y, reach } = inBlob(from, scale, half, gate);
  const [outX, outY] = reach > 0.3 ? toward(from, { x, y }) : [dx, dy];
  return { x, y, dx: outX, dy: outY, gate: true };
}

function mapScale(W: number, H: number, nodes: readonly Pick<MundiNode, "x" | "y">[]) {
  const xs = nodes.map(({ x }) => x);
  const ys = nodes.map(({ y }) => y);
  const [left, right, top, bottom] = [Math.min(...xs), Math.max(...xs), Math.min(...ys), Math.max(...ys)];
  const head = H > 260 ? 30 : 16;
  const room = H - head - 16;
  const sy = room / (bottom - top + 1.3);
  const sx = Math.min((W - 40) / (right - left + 1.2), 2.2 * sy);
  const ry = clamp(0.38 * sy, 18, 72);
  const rx = clamp(0.37 * sx, ry, 1.9 * ry);
  const name = clamp(0.33 * ry, 11, 17);
  const scale: MapScale = {
    ...{ W, H, rx, ry, name },
    door: clamp(0.42 * ry, 9, 22),
    small: Math.max(11, Math.round(0.78 * name)),
    compact: rx < 50,
  };
  const place = ({ x, y }: Pick<MundiNode, "x" | "y">) => ({
    x: W / 2 + (x - (left + right) / 2) * sx,
    y: head + room / 2 + 0.06 * sy + (y - (top + bottom) / 2) * sy,
  });
  return { scale, place };
}

/** `measure` answers the width of a text in a font: the layout itself needs no page. */
export function layoutWorld(
  { nodes, edges }: WorldGraph,
  isKnown: (area: string) => boolean,
  W: number,
  H: number,
  measure: Measure,
): WorldLayout {
  const { scale, place } = mapScale(W, H, nodes);
  const spots = nodes.map((node) => ({ node, known: isKnown(node.id), ...place(node) }));
  const labels = placeTexts(spots, scale, measure);
  const placed: PlacedNode[] = spots.map((spot, i) => ({ ...spot, label: labels[i]! }));
  const by = new Map(placed.map((one) => [one.node.id, one]));
  const roads = edges.map(({ a, b, gate }): PlacedRoad => {
    const from = by.get(a)!;
    const to = by.get(b)!;
    return {
      ...{ a, b, gate },
      A: roadEnd(from, to, scale),
      B: roadEnd(to, from, scale),
      known: from.known && to.known,
    };
  });
  const hits = placed.map(({ node: { id, masm }, x, y }): MapHit => {
    const round = Math.max(1.4 * scale.door, 16);
    return masm
      ? { id, x, y, rx: round, ry: round, masm }
      : { id, x, y, rx: 1.08 * scale.rx, ry: 1.02 * scale.ry, masm };
  });
  return { scale, nodes: placed, by, roads, hits };
}

/** Where the player stands on the map, when his area is on it. */
export function playerSpot(
  { by, scale }: WorldLayout,
  area: string,
  pos: GroundPoint,
): { id: string; x: number; y: number } | null {
  const home = by.get(area);
  if (!home) return null;
  const frame = REGIONS[area];
  const half = halfOf(area);
  if (!half) return { id: area, x: home.x, y: home.y };
  const local = { x: pos.x - (frame?.cx ?? 0), z: pos.z - (frame?.cz ?? 0) };
  if (!home.node.masm) {
    const { x, y } = inBlob(home, scale, half, local);
    return { id: area, x, y };
  }
  const part = (metres: number): number => clamp(metres / half, -1, 1) * 0.5 * scale.door;
  return { id: area, x: home.x + part(local.x), y: home.y + part(local.z) };
}

/** Fingers are wide: a door is also hit from this far, when nothing else is. */
const NEAR_DOOR = 22;

/** The area under a point: dungeons before the regions that hold them. */
export function hitArea(hits: readonly MapHit[], x: number, y: number): MapHit | null {
  const within = (hit: MapHit): boolean => ((x - hit.x) / hit.rx) ** 2 + ((y - hit.y) / hit.ry) ** 2 <= 1;
  const exact = hits.find((hit) => hit.masm && within(hit)) ?? hits.find((hit) => !hit.masm && within(hit));
  if (exact) return exact;
  let best: MapHit | null = null;
  let near = NEAR_DOOR;
  for (const hit of hits) {
    const far = Math.hypot(x - hit.x, y - hit.y);
    if (!hit.masm || far > near) continue;
    near = far;
    best = hit;
  }
  return best;
}
