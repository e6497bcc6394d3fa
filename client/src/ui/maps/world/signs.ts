/*
 * Draws the small signs of the world map straight onto a canvas, each sized by one number from the
 * caller. Most signs paint through `at`, which moves the origin to the sign's place and afterwards
 * gives the context back as it was. Thus shapes are written as shares of their size around (0, 0),
 * with y growing downwards. Outlined text and the player's glow paint without that shelter and
 * leave their styles set.
 */
import { TAU } from "../../../base/numbers";

type Ctx = CanvasRenderingContext2D;

/** The signs of the world map. Their colours are those of its legend. */

const EDGE = "#140c06";
const CITY = "#d9a441";
const POST = "#7ab8d8";
const MASTER = "#e2b85c";

/**
 * The outline goes first and the fill covers its inner half, so a width of 3.5 shows 1.75 px
 * around the letters. Font, alignment and spacing are the caller's. Round joins keep sharp letter
 * corners from growing spikes.
 */
export function outlinedText(ctx: Ctx, text: string, x: number, y: number, color: string, width = 3.5): void {
  ctx.lineJoin = "round";
  ctx.lineWidth = width;
  ctx.strokeStyle = "rgba(12,7,3,.92)";
  ctx.strokeText(text, x, y);
  ctx.fillStyle = color;
  ctx.fillText(text, x, y);
}

/** Paints with (x, y) as origin, at a share of the running opacity. */
function at(ctx: Ctx, x: number, y: number, alpha: number, paint: () => void): void {
  ctx.save();
  ctx.translate(x, y);
  // Multiplied, not set: a sign at 0.5 on a canvas already at 0.5 is painted at 0.25.
  ctx.globalAlpha *= alpha;
  paint();
  ctx.restore();
}

/**
 * Only builds the closed path; the caller fills and strokes it.
 */
function polygon(ctx: Ctx, points: readonly (readonly [x: number, y: number])[]): void {
  ctx.beginPath();
  // On an empty path the first `lineTo` acts as a `moveTo`.
  for (const [x, y] of points) ctx.lineTo(x, y);
  ctx.closePath();
}

/** Two posts and a bar across a road that runs along `angle`. */
export function drawRoadGate(ctx: Ctx, x: number, y: number, angle: number, s: number): void {
  at(ctx, x, y, 1, () => {
    // From here x runs along the road, so the bar drawn along y crosses it.
    ctx.rotate(angle);
    // The wide dark stroke first, then the thin gold one, which leaves 0.6 px of edge on either
    // side.
    for (const [color, width] of [
      [EDGE, 2],
      ["#d8ae62", 0.8],
    ] as const) {
      ctx.strokeStyle = color;
      ctx.lineWidth = width;
      ctx.beginPath();
      ctx.moveTo(0, -s);
      ctx.lineTo(0, s);
      ctx.stroke();
    }
    ctx.fillStyle = "#2a1c10";
    ctx.strokeStyle = "#d8ae62";
    ctx.lineWidth = 1;
    for (const side of [-s, s]) {
      ctx.fillRect(-0.3 * s, side - 0.35 * s, 0.6 * s, 0.7 * s);
      ctx.strokeRect(-0.3 * s, side - 0.35 * s, 0.6 * s, 0.7 * s);
    }
  });
}

/** Three houses. */
export function drawCityGlyph(ctx: Ctx, x: number, y: number, o: number, faded: boolean): void {
  // The houses stand on y = 0, so the origin is lowered by half the size to bring the group about
  // level with its spot. It then reaches from 0.5 below to about 0.9 above.
  at(ctx, x, y + 0.5 * o, faded ? 0.5 : 1, () => {
    ctx.fillStyle = CITY;
    ctx.strokeStyle = EDGE;
    ctx.lineWidth = 1.6;
    // Side and scale of each house. The larger middle one comes last because it overlaps both
    // neighbours.
    for (const [side, k] of [
      [-0.9, 0.8],
      [0.9, 0.8],
      [0, 1.05],
    ] as const) {
      const wide = 0.7 * o * k;
      const high = 0.7 * o * k;
      const mid = side * o;
      polygon(ctx, [
        [mid - wide, 0],
        [mid - wide, -high],
        [mid, -high - 0.63 * o * k],
        [mid + wide, -high],
        [mid + wide, 0],
      ]);
      ctx.fill();
      ctx.stroke();
    }
  });
}

/** A tower. */
export function drawPostGlyph(ctx: Ctx, x: number, y: number, o: number, faded: boolean): void {
  at(ctx, x, y, faded ? 0.5 : 1, () => {
    ctx.fillStyle = POST;
    ctx.strokeStyle = EDGE;
    ctx.lineWidth = 1.6;
    polygon(ctx, [
      [-0.55 * o, 0.6 * o],
      [-0.55 * o, -0.3 * o],
      [-0.8 * o, -0.3 * o],
      [0, -o],
      [0.8 * o, -0.3 * o],
      [0.55 * o, -0.3 * o],
      [0.55 * o, 0.6 * o],
    ]);
    ctx.fill();
    ctx.stroke();
    ctx.fillStyle = EDGE;
    ctx.fillRect(-0.15 * o, 0.1 * o, 0.3 * o, 0.5 * o);
  });
}

/** A wagon's wheel; lit when its master takes the player there. */
export function drawMasterGlyph(ctx: Ctx, x: number, y: number, r: number, lit: boolean): void {
  at(ctx, x, y, 1, () => {
    const color = lit ? MASTER : "#8d867a";
    for (const [tone, width] of [
      [EDGE, 3],
      [color, 1.6],
    ] as const) {
      ctx.strokeStyle = tone;
      ctx.lineWidth = width;
      ctx.beginPath();
      ctx.arc(0, 0, r, 0, TAU);
      ctx.stroke();
    }
    ctx.lineWidth = 1.1;
    // Four whole diameters make eight spokes. They keep the stroke colour of the rim's second
    // pass.
    for (let k = 0; k < 4; k++) {
      const [dx, dy] = [Math.cos((k * Math.PI) / 4) * r, Math.sin((k * Math.PI) / 4) * r];
      ctx.beginPath();
      ctx.moveTo(-dx, -dy);
      ctx.lineTo(dx, dy);
      ctx.stroke();
    }
    ctx.fillStyle = color;
    ctx.beginPath();
    ctx.arc(0, 0, 0.28 * r, 0, TAU);
    ctx.fill();
  });
}

/** An arch with steps that lead down. */
export function drawDungeonDoor(ctx: Ctx, x: number, y: number, o: number, red: boolean, faded: boolean): void {
  // Leaves an open-bottomed arch closed by its foot line as the current path. `spring` is the
  // height at which the straight sides turn into the half circle, which runs over the top.
  const arch = (radius: number, spring: number): void => {
    ctx.beginPath();
    ctx.moveTo(-radius, 0.75 * o);
    ctx.lineTo(-radius, spring);
    ctx.arc(0, spring, radius, Math.PI, TAU);
    ctx.lineTo(radius, 0.75 * o);
    ctx.closePath();
  };
  at(ctx, x, y, faded ? 0.45 : 1, () => {
    arch(o, -0.05 * o);
    ctx.fillStyle = "#33241a";
    ctx.fill();
    // Filling and stroking do not use up a path, so both strokes follow the outer arch; the inner
    // one replaces it only below.
    for (const [color, width] of [
      [EDGE, 3],
      [red ? "#d8432e" : "#d8ae62", 1.4],
    ] as const) {
      ctx.strokeStyle = color;
      ctx.lineWidth = width;
      ctx.stroke();
    }
    arch(0.62 * o, 0.02 * o);
    ctx.fillStyle = "#050302";
    ctx.fill();
    ctx.strokeStyle = "rgba(216,174,98,.4)";
    ctx.lineWidth = 1;
    // Each step is higher and narrower than the last, from 0.56 of the size at the sill to 0.29,
    // which gives the depth.
    for (let i = 0; i < 3; i++) {
      const half = 0.62 * o * (0.9 - 0.22 * i);
      const high = (0.68 - 0.2 * i) * o;
      ctx.beginPath();
      ctx.moveTo(-half, high);
      ctx.lineTo(half, high);
      ctx.stroke();
    }
  });
}

/** Where the player is, and where he looks. */
export function drawPlayer(ctx: Ctx, x: number, y: number, m: number, heading: number): void {
  // The glow is round, so it is painted before the context turns.
  const glow = ctx.createRadialGradient(x, y, 0, x, y, 2.4 * m);
  glow.addColorStop(0, "rgba(255,214,110,.75)");
  glow.addColorStop(1, "rgba(255,190,70,0)");
  ctx.fillStyle = glow;
  ctx.fillRect(x - 2.4 * m, y - 2.4 * m, 4.8 * m, 4.8 * m);
  at(ctx, x, y, 1, () => {
    // The arrow is drawn pointing down the map, and canvas angles run clockwise. Heading 0
    // therefore looks down, and a quarter turn looks right.
    ctx.rotate(-heading);
    polygon(ctx, [
      [0, m],
      [0.65 * m, -0.6 * m],
      [0, -0.25 * m],
      [-0.65 * m, -0.6 * m],
    ]);
    // Stroked before the fill, unlike the other signs, so only the outer pixel of the edge remains
    // and the small arrow keeps its full shape.
    ctx.strokeStyle = EDGE;
    ctx.lineWidth = 2;
    ctx.stroke();
    ctx.fillStyle = "#ffe14a";
    ctx.fill();
  });
}
