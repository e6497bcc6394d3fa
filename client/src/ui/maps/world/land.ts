/*
 * Paints the parts of the world map onto a 2D canvas: roads with their gates, lands with posts and
 * ink drawings, dungeon doors, names, and the glow round a selected area. Positions, sizes and
 * label blocks arrive ready from the layout, so nothing here moves or measures them. A land's
 * outline is rebuilt from a hash of its id whenever it is needed, so its fill, rim, red ring and
 * glow all agree without a stored path. Names are drawn by a separate call from the land, so the
 * caller can lay them over everything else.
 */
import { clamp, TAU } from "../../../base/numbers";
import { makeRng } from "../../../base/random";
import { drawInk } from "./ink";
import type { TextBlock } from "./labels";
import type { PlacedNode, PlacedRoad, WorldLayout } from "./layout";
import { drawCityGlyph, drawDungeonDoor, drawMasterGlyph, drawPostGlyph, drawRoadGate, outlinedText } from "./signs";

type Ctx = CanvasRenderingContext2D;
type Rgb = readonly [red: number, green: number, blue: number];

/** Opacity of what the player has not seen yet. */
export const FOG = 0.42;
export const DOOR_FOG = 0.45;

/** Colour of a known land by the whole part of its tier. */
export const TIER_MAP_COLOURS: { readonly [tier: number]: Rgb } = {
  1: [92, 100, 60],
  2: [70, 90, 72],
  3: [110, 78, 56],
  4: [56, 76, 52],
  5: [98, 112, 128],
};
const UNKNOWN: Rgb = [74, 66, 56];

const RED = "#d8432e";

/** FNV-1a over the text's 16-bit units. */
export function hashString(text: string): number {
  // Math.imul keeps each product in 32 bits, where a plain multiplication would lose low bits. The
  // final shift makes the result unsigned. Changing any of this reshapes every land.
  let hash = 2166136261;
  for (let i = 0; i < text.length; i++) hash = Math.imul(hash ^ text.charCodeAt(i), 16777619);
  return hash >>> 0;
}

/**
 * Channels are cut to whole numbers within 0 to 255: 128 at 1.3 gives 166.
 */
const shade = ([r, g, b]: Rgb, k: number): string =>
  `rgb(${[r, g, b].map((channel) => Math.trunc(clamp(channel * k, 0, 255))).join()})`;

/** The closed outline of a land; the same key gives the same shape at every scale. */
export function mundiBlobPath(ctx: Ctx, cx: number, cy: number, rx: number, ry: number, seed: number, scale = 1): void {
  const random = makeRng(seed);
  const points = Array.from({ length: 13 }, (_, k): [number, number] => {
    // Points stand about 0.48 radians apart and stray by at most 0.15, so they keep their order
    // round the centre. Each takes two random numbers, angle first, and the scale uses none; that
    // is why outlines at 1, 1.1 and 1.17 are concentric copies.
    const angle = (k / 13) * TAU + (random() - 0.5) * 0.3;
    const far = scale * (0.86 + 0.24 * random());
    return [cx + Math.cos(angle) * far * rx, cy + Math.sin(angle) * far * ry];
  });
  const [lastX, lastY] = points[12]!;
  ctx.beginPath();
  // The curve runs through the midpoints between neighbours, with the points themselves as
  // controls, so it has no corners. It must start midway between the last point and the first,
  // where the last curve ends.
  ctx.moveTo((lastX + points[0]![0]) / 2, (lastY + points[0]![1]) / 2);
  points.forEach(([x, y], k) => {
    const [nextX, nextY] = points[(k + 1) % 13]!;
    ctx.quadraticCurveTo(x, y, (x + nextX) / 2, (y + nextY) / 2);
  });
  ctx.closePath();
}

export function drawRoad(ctx: Ctx, { A, B, gate, known }: PlacedRoad): void {
  // The longer the road, the further it follows each end's direction before turning: ends 100 px
  // apart give 42.
  const bend = clamp(0.42 * Math.hypot(B.x - A.x, B.y - A.y), 14, 160);
  ctx.save();
  ctx.globalAlpha = known ? 1 : FOG;
  ctx.beginPath();
  ctx.moveTo(A.x, A.y);
  ctx.bezierCurveTo(A.x + A.dx * bend, A.y + A.dy * bend, B.x + B.dx * bend, B.y + B.dy * bend, B.x, B.y);
  // The dark bed is stroked before the dashes are set, so it stays solid beneath them.
  if (gate) {
    ctx.strokeStyle = "rgba(16,9,4,.8)";
    ctx.lineWidth = 6;
    ctx.stroke();
  }
  ctx.setLineDash(gate ? [8, 5] : [2, 4]);
  ctx.strokeStyle = gate ? "#c9a878" : "#9a7a54";
  ctx.lineWidth = gate ? 2.2 : 1.6;
  ctx.stroke();
  ctx.restore();
}

/** The gates at both ends of a road. */
export function drawRoadGates(ctx: Ctx, { a, b, gate, A, B }: PlacedRoad, { by, scale }: WorldLayout): void {
  for (const [id, end] of [
    [a, A],
    [b, B],
  ] as const) {
    if (!end.gate) continue;
    ctx.save();
    // An end whose land is not found counts as unknown.
    ctx.globalAlpha = by.get(id)?.known ? 1 : 0.5;
    drawRoadGate(ctx, end.x, end.y, Math.atan2(end.dy, end.dx), clamp(scale.ry * (gate ? 0.14 : 0.11), 4, 8));
    ctx.restore();
  }
}

const TEXT_COLOURS = { name: "#f0e2c0", fog: "#cdbfa4" };

function drawLabel(ctx: Ctx, { lines }: TextBlock, red: boolean): void {
  ctx.textAlign = "center";
  for (const { text, font, x, y, kind } of lines) {
    ctx.font = font;
    if (kind === "tier") outlinedText(ctx, text, x, y, red ? "#ff7a62" : "#e2b85c", 3);
    else outlinedText(ctx, text, x, y, TEXT_COLOURS[kind]);
  }
}

/** The light round the area that the player asks about. It lies over the finished map. */
export function drawSelected(ctx: Ctx, { node, x, y }: PlacedNode, { scale }: WorldLayout): void {
  ctx.save();
  if (node.masm) {
    ctx.beginPath();
    ctx.arc(x, y, 1.35 * scale.door, 0, TAU);
  } else mundiBlobPath(ctx, x, y, scale.rx, scale.ry, hashString(node.id), 1.17);
  ctx.shadowColor = "#ffcf6a";
  ctx.shadowBlur = 11;
  ctx.strokeStyle = "#ffe6a8";
  ctx.lineWidth = 2;
  ctx.stroke();
  ctx.restore();
}

/** A land with its posts and, once known, what it looks like. */
export function drawRegion(ctx: Ctx, land: PlacedNode, layout: WorldLayout, visited: readonly string[]): void {
  const { node, known, x, y } = land;
  const { rx, ry } = layout.scale;
  const seed = hashString(node.id);
  const outline = (scale = 1): void => mundiBlobPath(ctx, x, y, rx, ry, seed, scale);
  // A tier such as "4.5" takes the colour of 4; one without a colour of its own takes that of 1.
  const base = known ? (TIER_MAP_COLOURS[Number.parseInt(node.tier, 10)] ?? TIER_MAP_COLOURS[1]!) : UNKNOWN;
  ctx.save();
  ctx.globalAlpha = known ? 1 : FOG;
  outline();
  const fill = ctx.createRadialGradient(x - 0.2 * rx, y - 0.25 * ry, 0.1 * ry, x, y, 1.2 * rx);
  fill.addColorStop(0, shade(base, 1.3));
  fill.addColorStop(1, shade(base, 0.62));
  ctx.fillStyle = fill;
  ctx.fill();

  ctx.save();
  // The clip holds hatching and red tint inside the outline, until the restore below lifts it.
  ctx.clip();
  ctx.strokeStyle = "rgba(0,0,0,.1)";
  ctx.lineWidth = 1;
  ctx.beginPath();
  for (let t = -2.6 * rx; t <= 2.6 * rx; t += 5) {
    ctx.moveTo(x + t - 1.3 * ry, y - 1.3 * ry);
    ctx.lineTo(x + t + 1.3 * ry, y + 1.3 * ry);
  }
  ctx.stroke();
  if (known && node.red) {
    ctx.fillStyle = "rgba(190,40,24,.16)";
    ctx.fillRect(x - 1.3 * rx, y - 1.3 * ry, 2.6 * rx, 2.6 * ry);
  }
  ctx.restore();

  // The hatching replaced the current path, and restore does not bring a path back, so the outline
  // is traced again.
  outline();
  ctx.strokeStyle = "rgba(14,8,4,.9)";
  ctx.lineWidth = 3;
  ctx.stroke();
  ctx.strokeStyle = known ? "#dcc48c" : "#8d867a";
  ctx.lineWidth = 1;
  ctx.stroke();
  if (node.red) {
    outline(1.1);
    ctx.setLineDash([6, 4]);
    ctx.strokeStyle = RED;
    ctx.lineWidth = 2;
    ctx.stroke();
    // Without this reset the ink drawings and posts would inherit the dashes.
    ctx.setLineDash([]);
  }
  if (known) {
    drawInk(ctx, land, layout);
    drawPosts(ctx, land, ry, visited);
  }
  ctx.restore();
}

/** The name of a land, over all that is drawn in it. */
export function drawName(ctx: Ctx, { node, known, label }: PlacedNode): void {
  ctx.save();
  ctx.globalAlpha = known ? 1 : FOG;
  drawLabel(ctx, label, node.red);
  ctx.restore();
}

function drawPosts(ctx: Ctx, { node, x, y }: PlacedNode, ry: number, visited: readonly string[]): void {
  const posts = node.posts.slice(0, 2);
  const p = clamp(0.17 * ry, 5.5, 11);
  posts.forEach(({ key, city, mestre }, i) => {
    // Posts are centred as a group: two stand 1.8 p to either side, one stands in the middle. A
    // post with a master shifts left by 0.7 p to make room for the second glyph, which lands 1.05
    // p right of the post's usual place.
    const px = x + (i - (posts.length - 1) / 2) * 3.6 * p - (mestre ? 0.7 * p : 0);
    const py = y + 0.55 * ry;
    (city ? drawCityGlyph : drawPostGlyph)(ctx, px, py, p, false);
    if (mestre) drawMasterGlyph(ctx, px + 1.75 * p, py + 0.1 * p, 0.62 * p, visited.includes(key));
  });
}

export function drawDungeon(ctx: Ctx, { node, known, x, y, label }: PlacedNode, door: number): void {
  drawDungeonDoor(ctx, x, y, door, node.red, !known);
  ctx.save();
  ctx.globalAlpha = known ? 1 : 0.6;
  drawLabel(ctx, label, node.red);
  ctx.restore();
}
