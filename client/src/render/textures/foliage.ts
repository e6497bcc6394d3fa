import { TAU } from "../../base/numbers";
import type { CanvasPainter } from "./texture-kinds";

let state = 12345;

/** One sequence for all painters, so every start paints the same leaves. */
export function canvasRandom(): number {
  state = (state * 16807) % 2147483647;
  return state / 2147483647;
}

/** Starts the sequence again. Call it before the first texture of a set. */
export function restartFoliage(): void {
  state = 12345;
}

const hsl = (hue: number, saturation: number, lightness: number): string => `hsl(${hue},${saturation}%,${lightness}%)`;

function line(context: CanvasRenderingContext2D, x0: number, y0: number, x1: number, y1: number): void {
  context.beginPath();
  context.moveTo(x0, y0);
  context.lineTo(x1, y1);
  context.stroke();
}

const LEAVES = 640;

/** How far a spray reaches out at an angle, as a share of the furthest: twigs with air between them. */
const reachOf = (angle: number): number => 0.8 + 0.13 * Math.sin(5 * angle + 0.8) + 0.07 * Math.sin(13 * angle);

/** A spray of leaves that point outward: the lowest lie in the shade of the others, and the last ones catch the sun. */
export const paintLeaves =
  (hue: number): CanvasPainter =>
  (context, n) => {
    const rand = canvasRandom;
    for (let i = 0; i < LEAVES; i++) {
      const c = n * (0.05 + 0.035 * rand());
      const out = rand() ** 0.7;
      const angle = rand() * TAU;
      const distance = out * (0.5 * n * reachOf(angle) - c);
      const layer = i / LEAVES;
      const lightness = 16 + 6 * Math.floor(3 * layer) + 10 * rand();
      context.save();
      context.translate(n / 2 + distance * Math.cos(angle), n / 2 + distance * Math.sin(angle));
      context.rotate(angle + 2.2 * (rand() - 0.5));
      const along = context.createLinearGradient(-0.5 * c, 0, c, 0);
      const tint = hue + 18 * rand() - 4 - 4 * layer;
      along.addColorStop(0, hsl(tint, 38, 0.66 * lightness));
      along.addColorStop(1, hsl(tint, 40, lightness));
      context.fillStyle = along;
      context.beginPath();
      context.moveTo(-0.7 * c, 0);
      context.quadraticCurveTo(0.1 * c, -0.85 * c, c, 0);
      context.quadraticCurveTo(0.1 * c, 0.85 * c, -0.7 * c, 0);
      context.fill();
      context.restore();
    }
  };

/** Three branches of a pine, with their needles. */
export const paintFrond: CanvasPainter = (context, n) => {
  const rand = canvasRandom;
  for (let branch = 0; branch < 3; branch++) {
    const y = n * (0.3 + 0.2 * branch);
    const length = n * (0.9 - 0.15 * Math.abs(branch - 1));
    context.strokeStyle = hsl(30, 30, 18);
    context.lineWidth = 2;
    line(context, 0, y, length, y + 6 * (rand() - 0.5));
    for (let i = 0; i < 160; i++) {
      const p = rand() * length;
      const needle = (1 - p / length) * 0.16 * n + 0.03 * n;
      const side = rand() < 0.5 ? -1 : 1;
      const lightness = 14 + 18 * rand() + (10 * p) / length;
      context.strokeStyle = hsl(125 + 30 * rand(), 30 + 20 * rand(), lightness);
      context.lineWidth = 1.2 + rand();
      line(context, p, y, p + 0.5 * needle, y + side * needle * (0.6 + 0.5 * rand()));
    }
  }
};

/** A tuft of grass that grows from the lower edge. */
export const paintGrass: CanvasPainter = (context, n) => {
  const rand = canvasRandom;
  for (let i = 0; i < 88; i++) {
    const x = n * (0.08 + 0.84 * rand());
    const h = n * (0.45 + 0.5 * rand());
    const w = n * (0.006 + 0.011 * rand());
    const lean = (rand() - 0.5) * 0.25 * n;
    const hue = 70 + 30 * rand();
    const dry = rand() < 0.2;
    const up = context.createLinearGradient(0, n, 0, n - h);
    up.addColorStop(0, hsl(hue, 40, 20));
    up.addColorStop(0.6, dry ? hsl(50, 35, 48) : hsl(hue, 48, 40));
    up.addColorStop(1, dry ? hsl(48, 40, 62) : hsl(hue - 5, 55, 55));
    context.fillStyle = up;
    context.beginPath();
    context.moveTo(x - w, n);
    context.quadraticCurveTo(x + 0.3 * lean, n - 0.5 * h, x + lean, n - h);
    context.quadraticCurveTo(x + 0.3 * lean + 0.3 * w, n - 0.5 * h, x + w, n);
    context.fill();
  }
};

/** A leaflet from its foot on the stem to its tip. */
function leaflet(context: CanvasRenderingContext2D, x: number, y: number, angle: number, length: number, w: number) {
  const [c, s] = [Math.cos(angle), Math.sin(angle)];
  const bulge = 0.35 * length;
  context.beginPath();
  context.moveTo(x - 0.5 * w * s, y + 0.5 * w * c);
  context.quadraticCurveTo(x + bulge * c - w * s, y + bulge * s + w * c, x + length * c, y + length * s);
  context.quadraticCurveTo(x + bulge * c + w * s, y + bulge * s - w * c, x + 0.5 * w * s, y - 0.5 * w * c);
  context.fill();
}

const LEAFLETS = 13;

/**
 * Seven fronds that fan out from the middle of the lower edge. Their leaflets touch each other at the stem, so that
 * a fern seen from far above is still a bundle of blades, and not of dashes.
 */
export const paintFern: CanvasPainter = (context, n) => {
  const rand = canvasRandom;
  // The outer fronds first: the middle one lies on top.
  for (const frond of [0, 6, 1, 5, 2, 4, 3]) {
    const angle = -Math.PI / 2 + 0.32 * (frond - 3);
    const length = n * (0.37 + 0.1 * rand());
    const hue = 92 + 14 * rand();
    const shade = frond % 2 ? 1 : 0.84;
    const stem = (t: number): [number, number] => [
      n / 2 + length * t * Math.cos(angle),
      0.98 * n + length * t * Math.sin(angle) - 0.2 * length * t * t,
    ];
    for (let k = 0; k <= LEAFLETS; k++) {
      const t = 0.08 + (0.9 * k) / LEAFLETS;
      const [x, y] = stem(t);
      const reach = n * 0.066 * Math.min(1, 0.45 + 2.2 * t) * (1 - t) ** 0.7 + 0.012 * n;
      const width = 0.62 * (length / LEAFLETS) * (1.1 - 0.4 * t);
      for (const side of [-1, 1]) {
        context.fillStyle = hsl(hue, 44, shade * (19 + 27 * t + 5 * rand()));
        leaflet(context, x, y, angle + side * (1.15 - 0.45 * t), reach, width);
      }
    }
    context.strokeStyle = hsl(78, 38, 40);
    context.lineWidth = Math.max(1, 0.006 * n);
    context.beginPath();
    context.moveTo(...stem(0));
    for (let t = 0.1; t < 1; t += 0.1) context.lineTo(...stem(t));
    context.stroke();
  }
};
