import { LAWLESS } from "../../world/rules/law";
import type { Interactable, World } from "../../world/types";
import type { Project } from "./projection";
import { gateLabel } from "./short-names";

/** A gate drawn on a map, with its place on the canvas. */
export interface GateMark {
  /** Area behind the gate. */
  to: string;
  portal: boolean;
  x: number;
  y: number;
  /** It lies beyond the minimap's rim and was pinned there. */
  edge: boolean;
  name: string;
  /** Middle of the name, and half its width. */
  label: { x: number; y: number; half: number };
}

export interface GateOptions {
  /** Radius of the arch, px. */
  size?: number;
  /** Pins far gates to this circle. */
  rim?: { cx: number; cy: number; r: number };
  /** Full names. */
  full?: boolean;
  /** Labels above the arches, where they fit. */
  above?: boolean;
  /** A plate behind each label. */
  plate?: boolean;
  /** Size of the canvas. */
  W?: number;
  H?: number;
  font?: string;
  /** What is written there already: left, right and middle height of each line. */
  taken?: readonly (readonly number[])[];
}

export type GateInteractable = Interactable & { gate: string };

type Ctx = CanvasRenderingContext2D;

export const MAP_FACE = 'Alegreya, "Palatino Linotype", Palatino, Georgia, serif';

const LOOKS = {
  red: { rim: "#e0503a", label: "#ffab98", plate: "#c8402f" },
  portal: { rim: "#7ec8ff", label: "#bfe4ff", plate: "#5aa6dc" },
  gold: { rim: "#e2bc6a", label: "#f3e2b6", plate: "#c9a25a" },
};
const DARK = "#140f0a";

const isOpen = ({ when }: Interactable): boolean => !when || when();

/** The gates of the world that are offered now, within what the filter accepts. */
export const gateInteractables = (
  world: Pick<World, "interactables">,
  filter: (x: number, z: number) => boolean = () => true,
): GateInteractable[] =>
  world.interactables.filter((it): it is GateInteractable => !!it.gate && isOpen(it) && filter(it.x, it.z));

export function drawGateArch(ctx: Ctx, x: number, y: number, o: number, red: boolean, portal: boolean): void {
  const trace = (radius: number, top: number): void => {
    ctx.beginPath();
    ctx.moveTo(x - radius, y + 0.8 * o);
    ctx.lineTo(x - radius, top);
    ctx.arc(x, top, radius, Math.PI, 0);
    ctx.lineTo(x + radius, y + 0.8 * o);
    ctx.closePath();
  };
  trace(o, y - 0.1 * o);
  ctx.fillStyle = "#2e2117";
  ctx.fill();
  ctx.strokeStyle = DARK;
  ctx.lineWidth = 3;
  ctx.stroke();
  ctx.strokeStyle = LOOKS[portal ? "portal" : red ? "red" : "gold"].rim;
  ctx.lineWidth = 1.5;
  ctx.stroke();
  trace(0.55 * o, y);
  ctx.fillStyle = portal ? "#1c4a6e" : "#000";
  ctx.fill();
}

/** Where a gate stands on the canvas: far ones are pinned to the rim. `angle` is set only for those. */
export function placeGate(
  [x, y]: readonly [number, number],
  rim: GateOptions["rim"],
): { x: number; y: number; angle: number | null } {
  if (!rim || Math.hypot(x - rim.cx, y - rim.cy) <= rim.r) return { x, y, angle: null };
  const angle = Math.atan2(y - rim.cy, x - rim.cx);
  return { x: rim.cx + Math.cos(angle) * rim.r, y: rim.cy + Math.sin(angle) * rim.r, angle };
}

/** Height of a label: above or below its arch, whichever the map has room for. */
function labelY(y: number, s: number, angle: number | null, { above, plate, H }: GateOptions): number {
  if (above) return y - 2.4 * s > (plate ? 1.6 * s : 0) ? y - 2.3 * s : y + 1.95 * s;
  const low = (angle !== null && Math.sin(angle) > 0.35) || (H !== undefined && y + 3 * s > H);
  return low ? y - 2 * s : y + 1.95 * s;
}

function labelX(x: number, width: number, { rim, W, plate }: GateOptions): number {
  const half = width / 2 + (plate ? 15 : 3); // a plate stands within the map's frame
  const min = rim ? rim.cx - 0.97 * rim.r + half : half;
  const max = rim ? rim.cx + 0.97 * rim.r - half : W === undefined ? Number.POSITIVE_INFINITY : W - half;
  return Math.max(min, Math.min(max, x));
}

/**
 * A label that would cover what stands there already goes to the other side of its arch, or else a line farther out.
 * `line` is the height that each needs.
 */
function freeY(
  ty: number,
  tx: number,
  width: number,
  y: number,
  s: number,
  line: number,
  taken: readonly (readonly number[])[],
): number {
  const other = ty < y ? y + 1.95 * s : y - 2 * s;
  const out = ty < y ? -line : line;
  const free = (at: number): boolean =>
    !taken.some(
      ([left = 0, right = 0, mid = 0]) =>
        tx - width / 2 < right && tx + width / 2 > left && Math.abs(at - mid) < line - 0.01,
    );
  return [ty, other, ty + out, other - out, ty + 2 * out].find(free) ?? ty + out;
}

/** The tip that points from a pinned arch to its far gate. */
function drawPointer(ctx: Ctx, x: number, y: number, s: number, angle: number, color: string): void {
  ctx.save();
  ctx.translate(x, y);
  ctx.rotate(angle);
  ctx.beginPath();
  ctx.moveTo(1.75 * s, 0);
  ctx.lineTo(s, -0.62 * s);
  ctx.lineTo(s, 0.62 * s);
  ctx.closePath();
  ctx.fillStyle = color;
  ctx.fill();
  ctx.strokeStyle = DARK;
  ctx.lineWidth = 1.2;
  ctx.stroke();
  ctx.restore();
}

/** How much wider than its name a plate is, px. */
const PLATE_MARGIN = 12;
/** A plate is as high as the canvas's font asks for. */
const plateHeight = ({ font }: Ctx): number => Number(/(\d+)px/.exec(font)?.[1] ?? 6) + 8;

/** The ground of a name, round a middle point. */
function drawPlate(ctx: Ctx, x: number, y: number, textWidth: number, rim: string): void {
  const width = textWidth + PLATE_MARGIN;
  const height = plateHeight(ctx);
  ctx.beginPath();
  if (ctx.roundRect) ctx.roundRect(x - width / 2, y - height / 2, width, height, 4);
  else ctx.rect(x - width / 2, y - height / 2, width, height);
  ctx.fillStyle = "rgba(16,13,10,.92)";
  ctx.fill();
  ctx.strokeStyle = rim;
  ctx.lineWidth = 1.5;
  ctx.stroke();
}

/** Paints gates with their names, and tells where each one came to stand. */
export function drawGateMarkers(
  ctx: Ctx,
  gates: readonly GateInteractable[],
  project: Project,
  options: GateOptions = {},
): GateMark[] {
  const s = options.size ?? 6;
  const marks: GateMark[] = [];
  /** Left, right and middle height of the labels so far. */
  const taken = [...(options.taken ?? [])];
  /** Names are written last: no arch of a neighbour may cover them. */
  const names: (() => void)[] = [];
  ctx.save();
  ctx.textAlign = "center";
  ctx.textBaseline = "middle";
  ctx.font = options.font ?? `700 ${Math.round(s * 1.35)}px ${MAP_FACE}`;
  const line = options.plate ? plateHeight(ctx) + 2 : 1.65 * s;
  const places = gates.map(({ x, z }) => placeGate(project(x, z), options.rim));
  for (const [i, { gate, portal = false }] of gates.entries()) {
    const { x, y, angle } = places[i]!;
    const red = LAWLESS.has(gate) && !portal;
    const look = LOOKS[portal ? "portal" : red ? "red" : "gold"];
    if (angle !== null) drawPointer(ctx, x, y, s, angle, red ? LOOKS.red.rim : LOOKS.gold.rim);
    drawGateArch(ctx, x, y, angle === null ? s : 0.8 * s, red, portal);

    const name = portal ? (options.full ? "Portal para o Vale" : "Portal") : gateLabel(gate, options.full);
    const { width } = ctx.measureText(name);
    const tx = labelX(x, width, options);
    const room = width + (options.plate ? PLATE_MARGIN + 2 : 0);
    // A plate would hide the arches behind it.
    const arches = options.plate ? places.flatMap((at, k) => (k === i ? [] : [[at.x - s, at.x + s, at.y]])) : [];
    const ty = freeY(labelY(y, s, angle, options), tx, room, y, s, line, [...taken, ...arches]);
    taken.push([tx - room / 2, tx + room / 2, ty]);
    names.push(() => {
      if (options.plate) drawPlate(ctx, tx, ty, width, look.plate);
      ctx.lineJoin = "round";
      ctx.strokeStyle = DARK;
      ctx.lineWidth = 3;
      ctx.strokeText(name, tx, ty);
      ctx.fillStyle = look.label;
      ctx.fillText(name, tx, ty);
    });
    marks.push({ to: gate, portal, x, y, edge: angle !== null, name, label: { x: tx, y: ty, half: room / 2 } });
  }
  for (const write of names) write();
  ctx.restore();
  return marks;
}
