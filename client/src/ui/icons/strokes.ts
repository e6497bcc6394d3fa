/**
 * The pen of the icon set. Every pictogram is drawn with these few strokes on a 64 × 64 field, in the colour of
 * the text around it, so that all of them look like one hand's work.
 */

/** For details that lie on top of a filled shape. */
const INK = "#1a120a";

/** An icon stands in page markup: the style sheet sizes it, and its holder's text colour tints it. */
export const svgIcon = (inner: string, attributes = ""): string =>
  `<svg class="ico" viewBox="0 0 64 64"${attributes && ` ${attributes}`}>${inner}</svg>`;

const opacityOf = (opacity: number): string => (opacity === 1 ? "" : ` opacity="${opacity}"`);

/** A stroked line with round ends. */
export const line = (d: string, width = 5, opacity = 1, color = "currentColor"): string =>
  `<path d="${d}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"${opacityOf(opacity)}/>`;

/** A filled shape; holes are cut where outlines cross. */
export const shape = (d: string, opacity = 1, color = "currentColor"): string =>
  `<path d="${d}" fill="${color}" fill-rule="evenodd"${opacityOf(opacity)}/>`;

export const inkLine = (d: string, width = 3, opacity = 1): string => line(d, width, opacity, INK);
export const inkShape = (d: string, opacity = 1): string => shape(d, opacity, INK);

/** The outline of a disc, to be used in a path. */
export const disc = (x: number, y: number, r: number): string =>
  `M${x - r} ${y}a${r} ${r} 0 1 0 ${2 * r} 0a${r} ${r} 0 1 0 ${-2 * r} 0Z`;

/** Turns a drawing about the middle of the field. Weapons are drawn upright and turned. */
export const turned = (angle: number, inner: string, x = 32, y = 32): string =>
  `<g transform="rotate(${angle} ${x} ${y})">${inner}</g>`;

const n1 = (v: number): string => String(Math.round(v * 10) / 10);
const at = (x: number, y: number): string => `${n1(x)} ${n1(y)}`;

export type Point = readonly [x: number, y: number];

/** A toothed ring of sixteen segments with a round hole. */
export function gearIcon(): string {
  const points: string[] = [];
  for (let s = 0; s < 16; s++) {
    const r = s % 2 === 0 ? 28 : 21;
    for (const a of [(s / 16) * Math.PI * 2 + 0.05, ((s + 1) / 16) * Math.PI * 2 - 0.05]) {
      points.push(at(32 + Math.cos(a) * r, 32 + Math.sin(a) * r));
    }
  }
  return svgIcon(shape(`M${points.join("L")}Z${disc(32, 32, 10)}`));
}

/** Lines from one radius to another around the middle. */
export function rays(count: number, from: number, to: number, width: number, first = 0, x = 32, y = 32): string {
  let d = "";
  for (let k = 0; k < count; k++) {
    const a = ((first + (k * 360) / count) * Math.PI) / 180;
    d += `M${at(x + Math.cos(a) * from, y + Math.sin(a) * from)}L${at(x + Math.cos(a) * to, y + Math.sin(a) * to)}`;
  }
  return line(d, width);
}

export const wheelIcon = (): string =>
  svgIcon(line(disc(32, 32, 24), 7) + rays(6, 7, 22, 5, 30) + shape(disc(32, 32, 8)) + inkShape(disc(32, 32, 3)));

export const sunIcon = (): string => svgIcon(shape(disc(32, 32, 11)) + rays(8, 17, 26, 5));

/** An arrow with head and fletching between two points. */
export function arrowShape(tail: Point, tip: Point, width = 3.5): string {
  const length = Math.hypot(tip[0] - tail[0], tip[1] - tail[1]);
  const ux = (tip[0] - tail[0]) / length;
  const uy = (tip[1] - tail[1]) / length;
  // A point `along` the arrow from its tail and `across` it.
  const p = (along: number, across: number) =>
    at(tail[0] + ux * along - uy * across, tail[1] + uy * along + ux * across);
  const neck = length - 11;
  return (
    line(`M${p(0, 0)}L${p(neck, 0)}`, width) +
    shape(`M${p(length, 0)}L${p(neck, 6)}L${p(neck, -6)}Z`) +
    line(`M${p(3, 0)}L${p(-3, 5)}M${p(3, 0)}L${p(-3, -5)}`, 2.5)
  );
}

/** The trace of a blade between two points. */
export function slash(a: Point, b: Point, bulge = 12, opacity = 1): string {
  const length = Math.hypot(b[0] - a[0], b[1] - a[1]);
  const nx = -(b[1] - a[1]) / length;
  const ny = (b[0] - a[0]) / length;
  const mx = (a[0] + b[0]) / 2;
  const my = (a[1] + b[1]) / 2;
  const q = (k: number) => at(mx + nx * bulge * k, my + ny * bulge * k);
  return shape(`M${at(...a)}Q${q(1)} ${at(...b)}Q${q(0.15)} ${at(...a)}Z`, opacity);
}

/** A drop that hangs below its tip. */
export function drop(x: number, y: number, k: number, color: string): string {
  const low = y + 13 * k;
  return shape(
    `M${at(x, y)}C${at(x + 2 * k, y + 5 * k)} ${at(x + 6 * k, y + 8 * k)} ${at(x + 6 * k, low)}` +
      `A${n1(6 * k)} ${n1(6 * k)} 0 0 1 ${at(x - 6 * k, low)}C${at(x - 6 * k, y + 8 * k)} ${at(x - 2 * k, y + 5 * k)} ${at(x, y)}Z`,
    1,
    color,
  );
}

/** A small dagger on the diagonal: other signs are drawn over it. */
export const daggerMotif = (): string =>
  turned(
    45,
    shape("M32 -4L38 5V36H26V5Z") + line("M20 39H44", 5, 0.7) + line("M32 44V56", 6) + inkLine("M32 6V32", 2, 0.7),
  );

/** A filled rectangle turned about its centre. */
export const rotatedBar = (x: number, y: number, width: number, height: number, angle: number): string =>
  turned(angle, shape(`M${x - width / 2} ${y - height / 2}h${width}v${height}h${-width}Z`), x, y);
