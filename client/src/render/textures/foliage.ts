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

const LEAVES = 950;

/** How far a spray reaches out at an angle, as a share of the furthest: twigs with air between them. */
const reachOf = (angle: number): number => 0.8 + 0.13 * Math.sin(5 * angle + 0.8) + 0.07 * Math.sin(13 * angle);

/** A spray of leaves: the lowest lie in the shade of the others, and the last ones catch the sun. */
export const paintLeaves =
  (hue: number): CanvasPainter =>
  (context, n) => {
    const rand = canvasRandom;
    for (let i = 0; i < LEAVES; i++) {
      const c = n * (0.041 + 0.028 * rand());
      const out = rand() ** 0.7;
      const angle = rand() * TAU;
      const distance = out * (0.5 * n * reachOf(angle) - c);
      const layer = i / LEAVES;
      const lightness = 16 + 6 * Math.floor(3 * layer) + 10 * rand();
      context.save();
      context.translate(n / 2 + distance * Math.cos(angle), n / 2 + distance * Math.sin(angle));
      // Only at the rim they all point outward: else each spray would be a rosette.
      context.rotate(angle + (5.5 - 3.7 * out) * (rand() - 0.5));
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

/** Pairs of twigs along a spruce's bough. */
const TWIGS = 8;

export interface Twig {
  /** Where it grows out of the bough, as a share of the bough's length, and how far it turns aside there. */
  from: number;
  turn: number;
  /** As a share of the picture. */
  long: number;
  light: number;
}

/** The twigs of a spruce's bough, from the trunk to its tip, and last its own end. */
export function spruceTwigs(): Twig[] {
  const rand = canvasRandom;
  const aside = Array.from({ length: 2 * TWIGS }, (_, i): Twig => {
    const from = (0.78 * (i >> 1)) / TWIGS;
    return {
      from: from + 0.05 * rand(),
      turn: (i % 4 === 0 || i % 4 === 3 ? -1 : 1) * (0.95 - 0.4 * from + 0.2 * rand()),
      long: (0.5 - 0.36 * from) * (0.8 + 0.25 * rand()),
      light: 22 + 6 * rand(),
    };
  });
  return [...aside, { from: 0, turn: 0, long: 0.93, light: 26 }];
}

/** A point of a twig, `t` of the way to its end, and which way it points there. */
export function alongTwig(
  { from, turn, long }: Twig,
  t: number,
  n: number,
): readonly [x: number, y: number, a: number] {
  const a = -0.5 * Math.PI + turn * (1 - 0.35 * t);
  return [n * (0.5 + long * t * Math.cos(a)), n * (1 - from + long * t * Math.sin(a)), a];
}

/** The needles at its end lie on top, and are lighter. */
export function paintTwig(context: CanvasRenderingContext2D, n: number, twig: Twig): void {
  const rand = canvasRandom;
  for (let i = 0; i < 46; i++) {
    const t = i / 46;
    const [x, y, angle] = alongTwig(twig, t, n);
    const aside = (rand() - 0.5) * 0.1 * n * (1 - 0.75 * t);
    const long = n * (0.075 - 0.025 * t);
    const light = twig.light * (0.55 + 0.9 * t * (0.65 + 0.35 * twig.from)) + 3 * rand();
    context.fillStyle = hsl(112 - 0.7 * light + 10 * rand(), 25, light);
    const turn = angle + 0.9 * (rand() - 0.5) + (6 * aside) / n;
    leaflet(context, x - aside * Math.sin(angle), y + aside * Math.cos(angle), turn, long, 0.3 * long);
  }
}

/** Where the twigs are thick no light falls through. */
export function paintHeart(context: CanvasRenderingContext2D, n: number): void {
  context.fillStyle = hsl(110, 25, 10);
  context.beginPath();
  context.ellipse(n / 2, 0.7 * n, 0.2 * n, 0.4 * n, 0, 0, TAU);
  context.fill();
}

/**
 * A spruce's bough from above, from the trunk at the lower edge to its tip: soft twigs that lie over one another and point
 * outward, dark inside and light at their ends.
 */
export const paintBough: CanvasPainter = (context, n) => {
  paintHeart(context, n);
  for (const twig of spruceTwigs()) paintTwig(context, n, twig);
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
