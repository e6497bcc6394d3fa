import { clamp, TAU } from "../../../base/numbers";
import { table } from "../../../base/table";
import { ofLands } from "../../../data/lands/lands";
import type { SketchName } from "../../../data/lands/types";
import type { MapScale, PlacedNode, WorldLayout } from "./layout";

/** Small drawings that tell what grows and stands in a known land: dark ink with one light edge. */

type Ctx = CanvasRenderingContext2D;
/** Draws within one unit to each side of the origin, its foot at y = 1. */
type Sketch = (pen: Pen) => void;

interface Pen {
  /** A dark line, with its light twin beside it. */
  line(...points: number[]): void;
  /** A dark shape with a light upper left edge. */
  shape(...points: number[]): void;
  round(x: number, y: number, r: number): void;
}

const DARK = "rgba(18,10,4,.95)";
const LIGHT = "rgba(244,222,170,.6)";

function penOf(ctx: Ctx, s: number): Pen {
  const path = (points: number[], shift: number): void => {
    ctx.beginPath();
    for (let i = 0; i < points.length; i += 2) ctx.lineTo(points[i]! * s + shift, points[i + 1]! * s + shift);
  };
  const ink = (draw: (shift: number) => void): void => {
    ctx.strokeStyle = LIGHT;
    ctx.lineWidth = 0.9;
    draw(-0.9);
    ctx.strokeStyle = DARK;
    ctx.lineWidth = 1.3;
    draw(0);
  };
  return {
    line: (...points) =>
      ink((shift) => {
        path(points, shift);
        ctx.stroke();
      }),
    shape: (...points) => {
      ink((shift) => {
        path(points, shift);
        ctx.closePath();
        ctx.stroke();
      });
      ctx.fillStyle = "rgba(22,13,6,.35)";
      ctx.fill();
    },
    round: (x, y, r) => {
      ink((shift) => {
        ctx.beginPath();
        ctx.arc(x * s + shift, y * s + shift, r * s, 0, TAU);
        ctx.stroke();
      });
      ctx.fillStyle = "rgba(22,13,6,.35)";
      ctx.fill();
    },
  };
}

const SKETCHES = {
  tree(pen) {
    pen.line(0, 0.2, 0, 1);
    pen.round(0, -0.3, 0.62);
  },
  field(pen) {
    for (const y of [0.1, 0.5, 0.9]) pen.line(-1, y, -0.3, y - 0.2, 0.4, y, 1, y - 0.2);
  },
  lighthouse(pen) {
    pen.shape(-0.35, 1, -0.22, -0.4, 0.22, -0.4, 0.35, 1);
    pen.shape(-0.3, -0.4, 0, -1, 0.3, -0.4);
    pen.line(0.5, -0.6, 1, -0.8);
    pen.line(-0.5, -0.6, -1, -0.8);
  },
  waves(pen) {
    for (const y of [-0.2, 0.4]) pen.line(-1, y, -0.7, y - 0.3, -0.35, y, 0, y - 0.3, 0.35, y, 0.7, y - 0.3, 1, y);
  },
  pine(pen) {
    pen.line(0, 0.6, 0, 1);
    pen.shape(-0.5, 0.6, 0, -1, 0.5, 0.6);
  },
  cone(pen) {
    pen.shape(-1, 1, -0.3, -0.3, 0.3, -0.3, 1, 1);
    pen.line(0, -0.45, 0.2, -0.7, 0, -0.9, 0.25, -1.2);
  },
  cracks(pen) {
    pen.line(-1, 0.2, -0.4, 0, -0.1, 0.5, 0.5, 0.2, 1, 0.6);
    pen.line(-0.1, 0.5, -0.2, 1);
  },
  grass(pen) {
    pen.line(-0.5, 1, -0.8, 0);
    pen.line(0, 1, 0, -0.3);
    pen.line(0.5, 1, 0.8, 0);
  },
  tent(pen) {
    pen.shape(-1, 1, 0, -0.6, 1, 1);
    pen.line(0, -0.6, 0.15, 1);
  },
  horse(pen) {
    pen.line(-0.7, 1, -0.7, 0, 0.4, 0, 0.7, -0.8, 1.05, -0.5);
    pen.line(0.4, 0, 0.4, 1);
    pen.line(-0.7, 0, -1, 0.5);
  },
  reeds(pen) {
    for (const x of [-0.5, 0, 0.5]) {
      pen.line(x, 1, x * 1.2, -0.5);
      pen.line(x * 1.2, -0.5, x * 1.25, -0.9);
    }
  },
  deadTree(pen) {
    pen.line(0, 1, 0, -0.9);
    pen.line(0, 0.2, -0.7, -0.5);
    pen.line(0, -0.1, 0.7, -0.7);
  },
  water(pen) {
    pen.line(-0.9, 0, 0.5, 0);
    pen.line(-0.4, 0.5, 0.9, 0.5);
  },
  mesa(pen) {
    pen.shape(-1, 1, -0.6, -0.4, 0.6, -0.4, 1, 1);
    pen.line(-0.8, 0.3, 0.8, 0.3);
  },
  peak(pen) {
    pen.shape(-1, 1, 0, -1, 1, 1);
    pen.line(0, -1, 0.15, -0.2, -0.1, 0.2, 0.1, 1);
  },
  pillar(pen) {
    pen.shape(-0.3, 1, -0.3, -0.6, 0, -0.3, 0.3, -0.8, 0.3, 1);
  },
  wind(pen) {
    pen.line(-1, -0.3, 0.5, -0.3, 0.8, -0.6, 0.5, -0.8);
    pen.line(-0.7, 0.3, 0.9, 0.3);
  },
} satisfies Record<SketchName, Sketch>;

/** What is drawn in a land, in turn. */
const DRAWINGS = table<readonly SketchName[]>([
  ["vale", ["tree", "field", "tree", "tree", "field"]],
  ...ofLands(({ map }) => map.drawings),
]);
const ANY: readonly SketchName[] = ["grass"];

/** Places around a land, and how far out they lie: inside its rim where there is room, else on the sheet beside it. */
const SLOTS = 18;
const RINGS = [0.78, 1.24];
const MOST = 9;

export interface InkSpot {
  x: number;
  y: number;
  sketch: SketchName;
}

/** Size of the drawings, px to each side. */
const inkSize = ({ ry }: MapScale): number => clamp(0.2 * ry, 5, 11);

/**
 * Free places for a land's drawings. They keep off names, roads, posts and doors, and off the point by which the eye
 * (and a check) tells the land's colour.
 */
function inkSpots(land: PlacedNode, { nodes, roads, scale }: WorldLayout): InkSpot[] {
  const { rx, ry, W, H, door } = scale;
  const s = inkSize(scale);
  const kinds = DRAWINGS[land.node.id] ?? ANY;
  const spots: InkSpot[] = [];
  const free = (x: number, y: number): boolean => {
    const near = (px: number, py: number, far: number): boolean => Math.hypot(x - px, y - py) < far + s;
    return (
      x > 20 + s &&
      x < W - 20 - s &&
      y > 20 + s &&
      y < H - 20 - s &&
      !near(land.x + 0.66 * rx, land.y + 0.3 * ry, 5) &&
      !(land.node.posts.length > 0 && near(land.x, land.y + 0.55 * ry, 0.5 * ry)) &&
      !spots.some((other) => near(other.x, other.y, 1.4 * s)) &&
      !nodes.some(
        ({ node, label, ...spot }) =>
          (x + s > label.left && x - s < label.right && y + s > label.top - 1 && y - s < label.bottom + 1) ||
          (node.masm && near(spot.x, spot.y, 1.1 * door)) ||
          (!node.masm && node !== land.node && near(spot.x, spot.y, 1.15 * rx)),
      ) &&
      !roads.some(({ A, B }) =>
        [A, B].some((end) => near(end.x, end.y, 7) || near(end.x + 18 * end.dx, end.y + 18 * end.dy, 7)),
      )
    );
  };
  for (const ring of RINGS)
    for (let k = 0; k < SLOTS && spots.length < MOST; k++) {
      // Around the rim in leaps, so that few drawings spread.
      const angle = (((k * 7) % SLOTS) / SLOTS) * TAU - Math.PI / 2;
      const x = land.x + Math.cos(angle) * ring * rx;
      const y = land.y + Math.sin(angle) * ring * ry;
      if (free(x, y)) spots.push({ x, y, sketch: kinds[spots.length % kinds.length]! });
    }
  return spots;
}

export function drawInk(ctx: Ctx, land: PlacedNode, layout: WorldLayout): void {
  const s = inkSize(layout.scale);
  ctx.save();
  ctx.lineCap = ctx.lineJoin = "round";
  for (const { x, y, sketch } of inkSpots(land, layout)) {
    ctx.save();
    ctx.translate(x, y);
    SKETCHES[sketch](penOf(ctx, s));
    ctx.restore();
  }
  ctx.restore();
}
