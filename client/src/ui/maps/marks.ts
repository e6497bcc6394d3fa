import type { ItemStack } from "../../data/types";
import { mapSpot } from "../../game/rules/treasure";
import type { Game } from "../../game/types";
import type { GroundPoint, World } from "../../world/types";
import { VALLEY_SQUARE } from "./projection";

/** What several maps draw alike. */

/** Covers the canvas with the painted ground round a point: `reachX` and `reachZ` metres to each side. */
export function drawGround(
  ctx: CanvasRenderingContext2D,
  world: Pick<World, "mapFor" | "mapCanvas">,
  { x, z }: GroundPoint,
  reachX: number,
  reachZ: number,
): void {
  const region = world.mapFor(x);
  const source = region?.canvas ?? world.mapCanvas;
  const { cx, cz, half } = region ?? VALLEY_SQUARE;
  const scale = source.width / (2 * half);
  const left = (x - cx - reachX + half) * scale;
  const top = (z - cz - reachZ + half) * scale;
  const { width, height } = ctx.canvas;
  ctx.drawImage(source, left, top, 2 * reachX * scale, 2 * reachZ * scale, 0, 0, width, height);
}

/** A treasure's red cross. */
export function drawTreasureX(
  ctx: CanvasRenderingContext2D,
  x: number,
  y: number,
  size = 5,
  color = "#ff3a2a",
  width = 3,
): void {
  ctx.strokeStyle = color;
  ctx.lineWidth = width;
  ctx.beginPath();
  ctx.moveTo(x - size, y - size);
  ctx.lineTo(x + size, y + size);
  ctx.moveTo(x + size, y - size);
  ctx.lineTo(x - size, y + size);
  ctx.stroke();
}

export function drawDot(
  ctx: CanvasRenderingContext2D,
  x: number,
  y: number,
  radius: number,
  color: string,
  outline?: string,
): void {
  ctx.beginPath();
  ctx.arc(x, y, radius, 0, Math.PI * 2);
  ctx.fillStyle = color;
  ctx.fill();
  if (!outline) return;
  ctx.strokeStyle = outline;
  ctx.lineWidth = 2;
  ctx.stroke();
}

/** Text with a dark outline, centred. */
export function drawCaption(
  ctx: CanvasRenderingContext2D,
  text: string,
  x: number,
  y: number,
  font: string,
  color: string,
  outline = 3.5,
): void {
  ctx.font = font;
  ctx.textAlign = "center";
  ctx.textBaseline = "alphabetic";
  ctx.lineJoin = "round";
  ctx.strokeStyle = "#120d08";
  ctx.lineWidth = outline;
  ctx.strokeText(text, x, y);
  ctx.fillStyle = color;
  ctx.fillText(text, x, y);
}

/** The cross over the player's own body; `size` is half its height, px. */
export function drawGrave(ctx: CanvasRenderingContext2D, x: number, y: number, size = 5): void {
  for (const [color, width] of [
    ["#000", 0.8],
    ["#e8e8f0", 0.4],
  ] as const) {
    ctx.strokeStyle = color;
    ctx.lineWidth = width * size;
    ctx.beginPath();
    ctx.moveTo(x, y - size);
    ctx.lineTo(x, y + size);
    ctx.moveTo(x - 0.7 * size, y - 0.3 * size);
    ctx.lineTo(x + 0.7 * size, y - 0.3 * size);
    ctx.stroke();
  }
}

type Spot = ItemStack & { x: number; z: number };

/** Spots of the decoded treasure maps in the bag. */
export const treasureSpots = (game: Game): Spot[] =>
  game.state.inv.filter((stack): stack is Spot => mapSpot(stack) !== null);
