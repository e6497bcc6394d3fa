import type { ItemStack } from "../../data/types";
import type { Game } from "../../game/types";

/** The small signs that both maps share. */

/** A treasure's red cross. */
export function drawTreasureX(ctx: CanvasRenderingContext2D, x: number, y: number, size = 5): void {
  ctx.strokeStyle = "#ff3a2a";
  ctx.lineWidth = 3;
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

type Spot = ItemStack & { x: number; z: number };

/** Spots of the decoded treasure maps in the bag. */
export const treasureSpots = (game: Game): Spot[] =>
  game.state.inv.filter((stack): stack is Spot => !!stack.decoded && stack.x !== undefined && stack.z !== undefined);
