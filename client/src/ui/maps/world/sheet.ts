/*
 * Paints the still parts of the world map: the parchment with its frame, the title and the compass
 * rose. The parchment is built from the ground up, with light, stains, specks and cracks first and
 * the frame last, so that nothing stains the gold lines. Stains, specks and cracks draw from one
 * seeded stream of random numbers, so their order is part of the picture. Title and rose take
 * their lettering from the signs' outlined text.
 */
import { TAU } from "../../../base/numbers";
import { makeRng } from "../../../base/random";
import { MAP_TITLE_FONT } from "./labels";
import type { MapScale } from "./layout";
import { outlinedText } from "./signs";

type Ctx = CanvasRenderingContext2D;

/** All sheets are the same old skin. */
const SEED = 1836412516;

/** The empty parchment with its frame: the dearest part of the map, so it is painted once for each size. */
export function paintSheet(ctx: Ctx, W: number, H: number): void {
  ctx.fillStyle = "#2a1f14";
  ctx.fillRect(0, 0, W, H);
  // The outer radius passes the corners in any shape, since half a diagonal is at most 0.71 of the
  // longer side.
  const light = ctx.createRadialGradient(W * 0.5, H * 0.45, 10, W * 0.5, H * 0.5, Math.max(W, H) * 0.72);
  light.addColorStop(0, "#5a4228");
  light.addColorStop(0.55, "#38281a");
  light.addColorStop(1, "#120c07");
  ctx.fillStyle = light;
  ctx.fillRect(0, 0, W, H);
  // A fresh generator for each call makes the same size give the same sheet. Another order of the
  // three calls below, or one more draw inside them, shifts whatever comes after.
  const random = makeRng(SEED);
  blotches(ctx, W, H, random);
  specks(ctx, W, H, random);
  cracks(ctx, W, H, random);
  frame(ctx, W, H);
}

function blotches(ctx: Ctx, W: number, H: number, random: () => number): void {
  for (let i = 0; i < 16; i++) {
    const x = random() * W;
    const y = random() * H;
    const radius = 30 + 110 * random();
    const tone = random() < 0.6 ? "14,8,3" : "196,150,92";
    const stain = ctx.createRadialGradient(x, y, 0, x, y, radius);
    stain.addColorStop(0, `rgba(${tone},${tone === "14,8,3" ? 0.2 : 0.07})`);
    // The same tone at zero opacity lets the stain fade out, and leaves the corners of the square
    // filled below untouched.
    stain.addColorStop(1, `rgba(${tone},0)`);
    ctx.fillStyle = stain;
    ctx.fillRect(x - radius, y - radius, 2 * radius, 2 * radius);
  }
}

function specks(ctx: Ctx, W: number, H: number, random: () => number): void {
  // One speck for 80 square pixels: 480 × 250 gives 1500.
  for (let i = Math.floor((W * H) / 80); i > 0; i--) {
    ctx.fillStyle = random() < 0.5 ? "rgba(0,0,0,.13)" : "rgba(236,200,146,.05)";
    const x = random() * W;
    const y = random() * H;
    ctx.fillRect(x, y, random() < 0.2 ? 2 : 1, 1);
  }
}

function cracks(ctx: Ctx, W: number, H: number, random: () => number): void {
  ctx.strokeStyle = "rgba(8,4,2,.32)";
  ctx.lineWidth = 1;
  for (let i = 0; i < 9; i++) {
    const x = random() * W;
    const y = random() * H;
    const long = 40 + 140 * random();
    // Half a turn is enough, as a crack looks the same from either end.
    const angle = Math.PI * random();
    const endX = x + Math.cos(angle) * long;
    const endY = y + Math.sin(angle) * long;
    // The control point lies up to 15 px off the middle on each axis; the curve itself bends half
    // as far.
    const bendX = (x + endX) / 2 + (random() - 0.5) * 30;
    const bendY = (y + endY) / 2 + (random() - 0.5) * 30;
    ctx.beginPath();
    ctx.moveTo(x, y);
    ctx.quadraticCurveTo(bendX, bendY, endX, endY);
    ctx.stroke();
  }
}

function frame(ctx: Ctx, W: number, H: number): void {
  // Inset, width and colour. A stroke lies half on each side of its path, so inset 3 with width 6
  // covers the outermost 6 px, and 13.5 with width 1 fills exactly one row of pixels.
  const lines = [
    [3, 6, "rgba(12,7,3,.9)"],
    [9.5, 1.5, "rgba(214,168,88,.75)"],
    [13.5, 1, "rgba(214,168,88,.3)"],
  ] as const;
  for (const [inset, width, color] of lines) {
    ctx.strokeStyle = color;
    ctx.lineWidth = width;
    ctx.strokeRect(inset, inset, W - 2 * inset, H - 2 * inset);
  }
  // Diamonds on the corners of the middle line, hence the same 9.5.
  for (const x of [9.5, W - 9.5])
    for (const y of [9.5, H - 9.5]) {
      ctx.save();
      ctx.translate(x, y);
      ctx.rotate(Math.PI / 4);
      ctx.fillStyle = "#c99a4c";
      ctx.strokeStyle = "#140c06";
      ctx.lineWidth = 1.5;
      ctx.fillRect(-4, -4, 8, 8);
      ctx.strokeRect(-4, -4, 8, 8);
      ctx.restore();
    }
}

/**
 * Paints nothing on a map at most 420 wide or 220 high. The underline has a fixed length for each
 * letter size and does not follow the measured text.
 */
export function paintTitle(ctx: Ctx, { W, H }: MapScale): void {
  if (W <= 420 || H <= 220) return;
  // Keeps alignment, font and letter spacing from reaching later texts.
  ctx.save();
  ctx.textAlign = "left";
  ctx.font = `600 ${W > 700 ? 15 : 13}px ${MAP_TITLE_FONT}`;
  ctx.letterSpacing = "3px"; // some browsers lack it: the title is a little shorter there
  outlinedText(ctx, "TERRAS DE TESSMAR", 24, 34, "#d8ae62", 3);
  ctx.restore();
  ctx.strokeStyle = "rgba(214,168,88,.4)";
  ctx.lineWidth = 1;
  ctx.beginPath();
  ctx.moveTo(24, 41);
  ctx.lineTo(W > 700 ? 230 : 200, 41);
  ctx.stroke();
}

/** Light and dark halves of eight points; north is up. */
export function drawCompassRose(ctx: Ctx, x: number, y: number, r: number): void {
  ctx.save();
  ctx.translate(x, y);
  ctx.strokeStyle = "rgba(214,168,88,.4)";
  ctx.lineWidth = 1;
  ctx.beginPath();
  ctx.arc(0, 0, 0.62 * r, 0, TAU);
  ctx.stroke();
  ctx.strokeStyle = "#140c06";
  ctx.lineWidth = 0.8;
  // The diagonal points come first, so that the four long ones lie over their roots.
  for (const odd of [1, 0])
    for (let k = odd; k < 8; k += 2) {
      const [long, side] = odd ? [0.55 * r, 0.12 * r] : [r, 0.17 * r];
      ctx.save();
      // Canvas angles run clockwise, so k = 0 points up and k = 2 to the right.
      ctx.rotate((k * Math.PI) / 4);
      for (const half of [-1, 1]) {
        ctx.beginPath();
        ctx.moveTo(0, 0);
        ctx.lineTo(half * side, -side);
        ctx.lineTo(0, -long);
        ctx.closePath();
        // Only the light half of the north point gets the brighter gold.
        ctx.fillStyle = half < 0 ? (k === 0 ? "#f0c468" : "#c29a58") : "#3c2a18";
        ctx.fill();
        ctx.stroke();
      }
      ctx.restore();
    }
  ctx.textAlign = "center";
  ctx.font = `700 ${0.5 * r}px ${MAP_TITLE_FONT}`;
  outlinedText(ctx, "N", 0, -r - 3, "#ecd29a", 3);
  ctx.restore();
}
