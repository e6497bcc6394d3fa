/*
 * Draws three decals on a square canvas: a rune circle, cracked ground and a blood splat. Nearly
 * all measures are fractions of `size`, so the pictures scale with the canvas; the rim signs alone
 * are in fixed pixels. Cracks and blood each start their own seeded generator, so adding, removing
 * or reordering a `rnd()` call changes everything drawn after it.
 */
import { TAU } from "../../base/numbers";
import type { CanvasPainter } from "../textures/texture-kinds";

/** The minimal standard generator: decals look the same on every run. */
function lehmer(seed: number): () => number {
  // Must not be 0, or every later value is 0 as well.
  let s = seed;
  return () => {
    // The product stays below 2^53, so the remainder is exact. Seed 7 gives 117649 first, which is
    // returned as about 0.000055.
    s = (s * 16807) % 2147483647;
    return s / 2147483647;
  };
}

type Stroke = readonly (readonly [x: number, y: number])[];

/** Signs on the rim of the rune circle, in pixels round their own middle. */
const GLYPHS: readonly (readonly Stroke[])[] = [
  [
    [
      [-5, -4],
      [0, 4],
      [5, -4],
    ],
  ],
  [
    [
      [-4, 0],
      [4, 0],
    ],
    [
      [0, -4],
      [0, 4],
    ],
  ],
  [], // an open ring, drawn as an arc
  [
    [
      [-4, 4],
      [0, -4],
      [4, 4],
    ],
    [
      [-2, 1],
      [2, 1],
    ],
  ],
  [
    [
      [-4, -4],
      [4, 4],
    ],
    [
      [4, -4],
      [-4, 4],
    ],
  ],
];

/** Radius in half sides, line width in sides. */
const RINGS = [
  [0.96, 0.012],
  [0.86, 0.006],
  [0.56, 0.008],
  [0.5, 0.004],
] as const;

/** The circle of signs under whoever casts a spell. */
export const paintRuneCircle: CanvasPainter = (context, size) => {
  const m = size / 2;
  context.strokeStyle = context.fillStyle = "#ffffff";
  context.lineCap = "round";
  for (const [radius, width] of RINGS) {
    context.lineWidth = width * size;
    context.beginPath();
    context.arc(m, m, radius * m, 0, TAU);
    context.stroke();
  }
  context.lineWidth = 0.006 * size;
  context.beginPath();
  // Every third of seven corners is joined, which makes a seven-pointed star; k = 7 returns to the
  // first corner and closes it.
  for (let k = 0; k <= 7; k++) {
    const angle = ((k * 3) / 7) * TAU - Math.PI / 2;
    context.lineTo(m + Math.cos(angle) * 0.84 * m, m + Math.sin(angle) * 0.84 * m);
  }
  context.stroke();
  for (let k = 0; k < 28; k++) {
    const angle = (k / 28) * TAU;
    // 7919 leaves 4 when divided by 5, so the signs run 0, 4, 3, 2, 1 and repeat.
    const glyph = (k * 7919) % 5;
    context.save();
    context.translate(m + Math.cos(angle) * 0.91 * m, m + Math.sin(angle) * 0.91 * m);
    // The extra quarter turn points the top of each sign away from the centre.
    context.rotate(angle + Math.PI / 2);
    context.beginPath();
    if (glyph === 2) context.arc(0, 0, 3.5, 0, 1.4 * Math.PI);
    for (const stroke of GLYPHS[glyph] ?? [])
      stroke.forEach(([x, y], i) => {
        if (i) context.lineTo(x, y);
        else context.moveTo(x, y);
      });
    context.stroke();
    context.restore();
  }
  const glow = context.createRadialGradient(m, m, 0, m, m, 0.5 * m);
  glow.addColorStop(0, "rgba(255,255,255,0.35)");
  glow.addColorStop(1, "rgba(255,255,255,0)");
  context.fillStyle = glow;
  // Beyond half the radius the gradient is fully transparent, so filling the whole square leaves
  // the rim as it is.
  context.fillRect(0, 0, size, size);
};

/** Ground that a heavy blow broke open. */
export const paintCracks: CanvasPainter = (context, size) => {
  const rnd = lehmer(7);
  const m = size / 2;
  const dirt = context.createRadialGradient(m, m, 0, m, m, m);
  dirt.addColorStop(0, "rgba(30,22,16,0.7)");
  dirt.addColorStop(0.35, "rgba(30,22,16,0.25)");
  dirt.addColorStop(1, "rgba(30,22,16,0)");
  context.fillStyle = dirt;
  context.fillRect(0, 0, size, size);
  context.strokeStyle = "rgba(20,14,10,0.95)";
  context.lineCap = "round";
  for (let i = 0; i < 11; i++) {
    let heading = (i / 11) * TAU + rnd() * 0.4;
    let reach = 0.04 * size;
    context.lineWidth = 0.018 * size;
    context.beginPath();
    context.moveTo(m, m);
    // Each step adds at least 0.04 of the side, so the loop ends after 11 steps at the latest.
    while (reach < 0.95 * m) {
      reach += size * (0.04 + rnd() * 0.05);
      heading += (rnd() - 0.5) * 0.7;
      const x = m + Math.cos(heading) * reach;
      const y = m + Math.sin(heading) * reach;
      context.lineTo(x, y);
      // Canvas applies the width in force at `stroke()`, so all segments since the last twig come
      // out equally thick.
      context.lineWidth *= 0.86;
      if (rnd() >= 0.25) continue;
      // Paints the crack so far before the twig opens a new path.
      context.stroke();
      const twig = heading + (rnd() - 0.5) * 1.6;
      context.beginPath();
      context.moveTo(x, y);
      context.lineTo(x + Math.cos(twig) * 0.08 * size, y + Math.sin(twig) * 0.08 * size);
      // Back to the fork, so that the crack goes on from there and not from the twig's tip.
      context.moveTo(x, y);
    }
    context.stroke();
  }
};

/** A pool of blood with its drops. */
export const paintBloodSplat: CanvasPainter = (context, size) => {
  const rnd = lehmer(11);
  const m = size / 2;
  const blob = (x: number, y: number, radius: number, alpha: number) => {
    const wet = context.createRadialGradient(x, y, 0, x, y, radius);
    wet.addColorStop(0, `rgba(70,4,3,${alpha})`);
    wet.addColorStop(0.7, `rgba(55,3,2,${0.8 * alpha})`);
    wet.addColorStop(1, "rgba(40,2,2,0)");
    context.fillStyle = wet;
    context.beginPath();
    context.arc(x, y, radius, 0, TAU);
    context.fill();
  };
  // Seven overlapping blobs near the middle merge into one uneven pool.
  for (let i = 0; i < 7; i++) {
    const x = m + (rnd() - 0.5) * 0.25 * size;
    const y = m + (rnd() - 0.5) * 0.25 * size;
    blob(x, y, size * (0.14 + rnd() * 0.12), 0.85);
  }
  for (let i = 0; i < 26; i++) {
    const angle = rnd() * TAU;
    // Distances start inside the pool, so some drops melt into its edge.
    const distance = size * (0.2 + rnd() * 0.27);
    const radius = size * (0.01 + rnd() * 0.03);
    blob(m + Math.cos(angle) * distance, m + Math.sin(angle) * distance, radius, 0.9);
  }
};
