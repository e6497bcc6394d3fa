/**
 * Small plants on one sheet: what grows at the player's feet, from heather to snow roses. Grasses are nearly grey, since
 * each place gives them its colour; whatever belongs to one land alone has its own.
 */
import { TAU } from "../../base/numbers";
import { canvasRandom as rand } from "./foliage";
import type { CanvasPainter } from "./texture-kinds";

type Pen = CanvasRenderingContext2D;
/**
 * Degrees and percent. Lightness is left to `ink`, so one hue serves both the dark and the light
 * parts of a plant.
 */
type Hue = readonly [hue: number, saturation: number];

/** Pictures to each side of the sheet. */
export const FLORA_SIDE = 4;

const ink = ([hue, saturation]: Hue, lightness: number): string => `hsl(${hue},${saturation}%,${lightness}%)`;
/**
 * Maps a random share onto the stretch from a to b: a share of 0.5 between 0.3 and 0.62 gives
 * 0.46.
 */
const between = (a: number, b: number): number => a + (b - a) * rand();

/** A blade from its root to its tip, bent over at the top; dark below, light above. */
function blade(
  pen: Pen,
  root: number,
  tip: readonly [number, number],
  wide: number,
  hue: Hue,
  light: number,
  droop = 0,
) {
  // The tip's second number is a height above the lower edge, while y grows downward on a canvas:
  // a height of 0.9 ends at y = 0.1.
  const [x, high] = tip;
  // The gradient ends at the blade's own tip, so a short blade runs through the same shades as a
  // tall one.
  const colour = pen.createLinearGradient(0, 1, 0, 1 - high);
  colour.addColorStop(0, ink(hue, 0.6 * light));
  colour.addColorStop(0.55, ink(hue, 0.86 * light));
  colour.addColorStop(1, ink(hue, light));
  pen.fillStyle = colour;
  // The curve's control point. Without droop it lies 16% of the way across and 62% of the way up,
  // so the blade rises first and leans later. A droop of 0.5 moves it to 31% and 92%, which bends
  // the top over.
  const bend = root + (0.16 + 0.3 * droop) * (x - root);
  const knee = 1 - (0.62 + 0.6 * droop) * high;
  // The roots make no line.
  const foot = 0.985 - 0.07 * rand();
  pen.beginPath();
  pen.moveTo(root - wide, foot);
  // Up one edge and down the other, so the blade narrows to a point at its tip.
  pen.quadraticCurveTo(bend - wide, knee, x, 1 - high);
  pen.quadraticCurveTo(bend + wide, knee + wide, root + wide, foot);
  pen.fill();
}

/**
 * Lengths are shares of the picture's side. `high` is a range to draw from, before the outer
 * blades are lowered; `light` is a range climbed from the back to the front.
 */
interface Grass {
  count: number;
  high: readonly [number, number];
  reach: number;
  wide: number;
  hue: Hue;
  light: readonly [number, number];
  droop?: number;
  /** How far apart they are rooted, as a share of their reach: low for a tuft, high for a stretch of grass. */
  apart?: number;
}

/** Blades side by side. The ones behind are darker, the outer ones lower. */
function grass(pen: Pen, { count, high, reach, wide, hue, light, droop = 0, apart = 0.2 }: Grass): void {
  for (let k = 0; k < count; k++) {
    const out = 2 * rand() - 1;
    // The square spares the middle and lowers the rim: at out = 1 a height of 0.9 becomes 0.405,
    // at out = 0.5 it is still about 0.78.
    const top = between(...high) * (1 - 0.55 * out * out);
    // Roots spread by only a share of what the tips do, so the blades fan out. With a reach of
    // 0.44 and `apart` at 0.16, roots lie within about 0.07 of the middle, give or take 0.025.
    const root = 0.5 + apart * out * reach + 0.05 * (rand() - 0.5);
    const front = k / count;
    // Later blades cover earlier ones, so 65% of the range follows the order of painting and the
    // rest is chance.
    const shine = light[0] + (light[1] - light[0]) * (0.35 * rand() + 0.65 * front);
    blade(pen, root, [0.5 + reach * out + 0.1 * (rand() - 0.5), top], wide * between(0.7, 1.2), hue, shine, droop);
  }
}

/**
 * `rx` and `ry` are half widths, and `turn` is in radians, clockwise on the canvas.
 */
function dot(pen: Pen, x: number, y: number, rx: number, ry: number, turn: number, colour: string): void {
  pen.fillStyle = colour;
  pen.beginPath();
  pen.ellipse(x, y, rx, ry, turn, 0, TAU);
  pen.fill();
}

/**
 * Round caps reach half of `wide` beyond both ends, so strokes that meet leave no notch.
 */
function stroke(pen: Pen, points: readonly (readonly [number, number])[], wide: number, colour: string): void {
  pen.strokeStyle = colour;
  pen.lineWidth = wide;
  pen.lineCap = "round";
  pen.beginPath();
  points.forEach(([x, y], i) => {
    if (i) pen.lineTo(x, y);
    else pen.moveTo(x, y);
  });
  pen.stroke();
}

const STRAW: Hue = [52, 16];

function seeds(pen: Pen): void {
  grass(pen, { count: 14, high: [0.3, 0.62], reach: 0.36, wide: 0.012, hue: STRAW, light: [62, 92], apart: 0.6 });
  for (let k = 0; k < 9; k++) {
    // Steps of 0.62, wrapped at 1, scatter the stalks without clumps, and odd and even ones take
    // opposite sides: k = 1 lands at 0.748, k = 2 at 0.404.
    const x = 0.5 + 0.4 * ((k * 0.62) % 1) * (k % 2 ? 1 : -1);
    const high = between(0.66, 0.88);
    stroke(
      pen,
      [
        [0.5 + 0.25 * (x - 0.5), 0.95],
        [x, 1.02 - high],
      ],
      0.023,
      ink(STRAW, 66),
    );
    const lean = 1.2 * (x - 0.5);
    // Seven grains climb from the stalk's tip, left and right in turn. On the tallest stalk the
    // last one is centred at y = 0.048, still inside the clip of the sheet.
    for (let i = 0; i < 7; i++)
      dot(
        pen,
        x + lean * 0.016 * i + 0.012 * (i % 2 ? 1 : -1),
        1.03 - high - 0.017 * i,
        0.011,
        0.021,
        lean,
        ink([44, 30], between(60, 82)),
      );
  }
}

function reeds(pen: Pen): void {
  grass(pen, { count: 15, high: [0.5, 0.9], reach: 0.26, wide: 0.013, hue: [54, 14], light: [58, 90] });
  for (let k = 0; k < 3; k++) {
    const x = 0.3 + 0.2 * k;
    const high = between(0.64, 0.8);
    stroke(
      pen,
      [
        [0.5 + 0.4 * (x - 0.5), 0.95],
        [x, 1.03 - high],
      ],
      0.05,
      ink([50, 14], 72),
    );
    // Centred on the stalk's end and wider than it, so it hides the round cap.
    dot(pen, x, 1.03 - high, 0.034, 0.075, 0.25 * (x - 0.5), ink([26, 34], between(34, 42)));
  }
}

/** One frond from its stalk to its tip, with air between its leaflets: it is seen from far above. */
function frond(pen: Pen): void {
  const pairs = 11;
  for (let k = 0; k < pairs; k++) {
    const t = 0.12 + (0.82 * k) / pairs;
    // Leaflets widen quickly above the foot and then taper: the lowest pair is about 0.29 long,
    // the second 0.32, the last 0.11. The added 0.03 keeps those near the tip from vanishing.
    const long = 0.34 * Math.min(1, 0.55 + 2.4 * t) * (1 - t) ** 0.7 + 0.03;
    for (const side of [-1, 1]) {
      const light = (side > 0 ? 34 : 27) + 14 * t + 5 * rand();
      pen.fillStyle = ink([82 + 10 * rand(), 27], light);
      pen.beginPath();
      pen.moveTo(0.5, 1 - t + 0.02);
      pen.quadraticCurveTo(0.5 + side * 0.5 * long, 1 - t + 0.012, 0.5 + side * long, 1 - t - 0.26 * long);
      pen.quadraticCurveTo(0.5 + side * 0.4 * long, 1 - t - 0.052, 0.5, 1 - t - 0.028);
      pen.fill();
    }
  }
  // Painted last, since it covers the seam where the leaflets of both sides meet.
  stroke(
    pen,
    [
      [0.5, 0.98],
      [0.5, 0.05],
    ],
    0.034,
    ink([70, 26], 36),
  );
}

/** Sprigs that make up a dome, with something at the end of each. */
function dome(
  pen: Pen,
  count: number,
  high: number,
  wood: Hue,
  end: (x: number, y: number, front: number) => void,
): void {
  for (let k = 0; k < count; k++) {
    const front = k / count;
    // From about 11 to 169 degrees, so that no sprig lies flat on the ground.
    const angle = Math.PI * (0.06 + 0.88 * rand());
    // The first sprigs reach the rim and later ones stop short of it, down to about half as far.
    // Painted over the others, these look nearer and fill the middle.
    const out = (0.97 - 0.5 * front) * between(0.82, 1);
    const [x, y] = [0.5 + 0.44 * out * Math.cos(angle), 0.97 - high * out * Math.sin(angle)];
    stroke(
      pen,
      [
        [0.5 + 0.3 * (x - 0.5), 0.97],
        [x, y],
      ],
      0.014,
      ink(wood, 14 + 12 * front),
    );
    // Called right after its own sprig, so later sprigs overlap the ends of earlier ones.
    end(x, y, front);
  }
}

const heather = (pen: Pen): void =>
  dome(pen, 74, 0.72, [20, 18], (x, y, front) => {
    // Grows toward the top, where it makes a rose dot both likelier and lighter: at y = 0.25 the
    // chance is 0.775.
    const lit = 1 - y;
    for (let i = 0; i < 6; i++) {
      const rose = rand() < 0.55 + 0.3 * lit;
      const colour = rose ? ink([326, 17], between(36, 50) + 18 * lit) : ink([48, 14], between(22, 32) + 8 * front);
      dot(pen, x + 0.05 * (rand() - 0.5), y + 0.02 * i - 0.02, 0.015, 0.012, 0, colour);
    }
  });

/** Broad leaves on short stalks, each with its rib and its lighter half. */
function broad(pen: Pen): void {
  // Each row holds the middle, half the length, the turn and the lightness. The order matters:
  // darker leaves come first and lie behind.
  for (const [x, y, long, turn, light] of [
    [0.16, 0.62, 0.2, -1.1, 22],
    [0.85, 0.6, 0.2, 1.1, 24],
    [0.3, 0.36, 0.24, -0.45, 27],
    [0.72, 0.34, 0.23, 0.5, 29],
    [0.5, 0.26, 0.25, 0.04, 33],
    [0.38, 0.66, 0.17, -0.3, 36],
    [0.64, 0.68, 0.16, 0.35, 38],
  ] as const) {
    stroke(
      pen,
      [
        [0.5, 0.97],
        [x, y],
      ],
      0.022,
      ink([74, 26], 0.8 * light),
    );
    const wide = 0.5 * long;
    dot(pen, x, y, wide, long, turn, ink([96, 28], light));
    // Shifted along the leaf's short axis, whichever way it is turned, so the light half stays on
    // the same side of the rib.
    dot(
      pen,
      x - 0.4 * wide * Math.cos(turn),
      y - 0.4 * wide * Math.sin(turn),
      0.5 * wide,
      0.86 * long,
      turn,
      ink([88, 30], light + 7),
    );
    // Half the rib, along the long axis of the turned ellipse. With no turn it points straight up,
    // and it stops at 90% of the leaf.
    const [dx, dy] = [0.9 * long * Math.sin(turn), -0.9 * long * Math.cos(turn)];
    stroke(
      pen,
      [
        [x - dx, y - dy],
        [x + dx, y + dy],
      ],
      0.011,
      ink([70, 24], light + 14),
    );
  }
}

/** Twigs that fork at hard angles, lit from above. */
function thorn(pen: Pen): void {
  const grow = (x: number, y: number, angle: number, long: number, wide: number): void => {
    const [ex, ey] = [x + long * Math.cos(angle), y - long * Math.sin(angle)];
    // A twig that would leave the picture is dropped together with its forks, rather than cut off
    // at the edge.
    if (ex < 0.05 || ex > 0.95 || ey < 0.05) return;
    const light = 18 + 20 * (1 - ey);
    stroke(
      pen,
      [
        [x, y],
        [ex, ey],
      ],
      wide,
      ink([20, 8], light),
    );
    for (const side of [-1, 1]) {
      const spike = angle + side * 1.2;
      const [sx, sy] = [(x + ex) / 2, (y + ey) / 2];
      stroke(
        pen,
        [
          [sx, sy],
          [sx + 0.045 * Math.cos(spike), sy - 0.045 * Math.sin(spike)],
        ],
        0.011,
        ink([24, 10], light + 12),
      );
    }
    // Ends the recursion. Widths shrink from 0.03 over 0.022, 0.016 and 0.012 to 0.009, so a main
    // twig forks at most four times and makes 31 twigs at most.
    if (wide < 0.012) return;
    grow(ex, ey, angle + between(0.25, 0.7), long * between(0.66, 0.85), 0.74 * wide);
    grow(ex, ey, angle - between(0.25, 0.7), long * between(0.66, 0.85), 0.74 * wide);
  };
  for (const angle of [0.75, 1.25, 1.7, 2.3]) grow(0.5 + 0.05 * (rand() - 0.5), 0.98, angle, 0.24, 0.03);
}

/** A pine that stays low, from above: dense twigs with dark needles. What looks out at its rim wears frost. */
function pine(pen: Pen): void {
  for (let i = 0; i < 900; i++) {
    const angle = TAU * rand();
    // Whole multiples of the angle let the wavy outline close on itself. It reaches at most 0.382,
    // so even with a twig of 0.1 beyond it the plant stays within half a picture.
    const rim = 0.36 * (0.84 + 0.12 * Math.sin(3 * angle + 1) + 0.1 * Math.sin(8 * angle));
    // The first 500 twigs go from the middle outward, and the square root spreads them evenly over
    // the area instead of crowding the centre. The other 400 fall anywhere inside the outline and
    // break up that order.
    const out = i < 500 ? Math.sqrt(i / 500) : Math.sqrt(rand());
    const [x, y] = [0.5 + rim * out * Math.cos(angle), 0.5 + rim * out * Math.sin(angle)];
    const turn = angle + between(-0.7, 0.7);
    const frost = out > 0.8 && rand() < 0.3;
    stroke(
      pen,
      [
        [x, y],
        [x + 0.1 * Math.cos(turn), y + 0.1 * Math.sin(turn)],
      ],
      0.017,
      frost ? ink([205, 20], between(62, 84)) : ink([162, 22], between(11, 31)),
    );
  }
}

/** Moss from above: a soft ball, lit on its upper side, with ragged rims. */
function moss(pen: Pen): void {
  for (let k = 0; k < 900; k++) {
    // The first 500 dots go from the rim inward, so the lighter middle lies on top; the rest are
    // strewn over it.
    const far = Math.sqrt(k < 500 ? 1 - k / 520 : rand());
    const angle = TAU * rand();
    // Its rim is ragged, and as light as the ground.
    const out = 0.46 * far * (0.8 + 0.12 * Math.sin(3 * angle + 1) + 0.08 * Math.sin(8 * angle));
    const [x, y] = [0.5 + out * Math.cos(angle), 0.5 + out * Math.sin(angle)];
    // Upper dots gain light and lower ones lose it. The cube keeps the darkening to the rim: 15 at
    // far = 1, but less than 2 at far = 0.5.
    const lit = 60 + 20 * (0.5 - y) - 15 * far ** 3 + between(-9, 9);
    dot(pen, x, y, 0.02, 0.016, 0, ink([66, 14], lit));
  }
}

/** Four open flowers, each in a quarter of the picture. Their petals are nearly white. */
function flowers(pen: Pen): void {
  [5, 12, 4, 6].forEach((petals, k) => {
    const [x, y] = [0.25 + 0.5 * (k % 2), 0.25 + 0.5 * Math.floor(k / 2)];
    for (let i = 0; i < petals; i++) {
      const angle = (TAU * i) / petals + 0.3 * k;
      const [dx, dy] = [Math.cos(angle), Math.sin(angle)];
      // Many petals must be narrow to stay apart: twelve get 0.035, while four are held at 0.085.
      const wide = Math.min(0.085, 0.42 / petals);
      // A petal ends 0.215 from its flower's middle, short of the 0.25 that belongs to it. Upper
      // petals are lighter, and every second one is darker, so that neighbours stand out.
      dot(pen, x + 0.115 * dx, y + 0.115 * dy, 0.1, wide, angle, ink([40, 10], 82 - 9 * dy + (i % 2 ? 0 : 6)));
    }
    // A loop of its own, since a petal painted later would cover its neighbour's line.
    for (let i = 0; i < petals; i++) {
      const angle = (TAU * i) / petals + 0.3 * k;
      stroke(
        pen,
        [
          [x, y],
          [x + 0.11 * Math.cos(angle), y + 0.11 * Math.sin(angle)],
        ],
        0.012,
        ink([30, 12], 58),
      );
    }
    dot(pen, x, y, 0.045, 0.042, 0, k === 2 ? ink([20, 20], 12) : ink([44, 70], 50));
  });
}

function thistle(pen: Pen): void {
  // Leaves alternate between the sides and grow lighter toward the front.
  for (let k = 0; k < 22; k++) {
    const side = k % 2 ? 1 : -1;
    const angle = between(0.12, 1.2);
    const long = between(0.28, 0.46);
    const [x, y] = [0.5 + side * long * Math.cos(angle), 0.96 - long * Math.sin(angle)];
    const light = 30 + 22 * (k / 22);
    stroke(
      pen,
      [
        [0.5, 0.96],
        [x, y],
      ],
      0.035,
      ink([70, 7], light),
    );
    // Pairs of spines at three places along the leaf, one bent up and one down.
    for (const t of [0.4, 0.6, 0.8])
      for (const up of [-1, 1])
        stroke(
          pen,
          [
            [0.5 + t * (x - 0.5), 0.96 + t * (y - 0.96)],
            [0.5 + (t + 0.12) * (x - 0.5), 0.96 + (t + 0.05) * (y - 0.96) + 0.055 * up],
          ],
          0.013,
          ink([70, 8], light + 14),
        );
  }
  for (const [x, y] of [
    [0.3, 0.38],
    [0.53, 0.16],
    [0.74, 0.33],
  ] as const) {
    stroke(
      pen,
      [
        [0.5, 0.95],
        [0.5 + 0.6 * (x - 0.5), 0.6],
        [x, y],
      ],
      0.032,
      ink([70, 7], 48),
    );
    // Bristles fan upward only, and start at the head's middle.
    for (let i = 0; i < 24; i++) {
      const angle = between(0.25, Math.PI - 0.25);
      stroke(
        pen,
        [
          [x, y],
          [x + 0.085 * Math.cos(angle), y - 0.1 * Math.sin(angle)],
        ],
        0.012,
        ink([300, 16], between(44, 68)),
      );
    }
    // Painted after the bristles, to hide where they start; the lighter dot lies up and to the
    // left of it.
    dot(pen, x, y + 0.025, 0.055, 0.045, 0, ink([70, 8], 40));
    dot(pen, x - 0.01, y + 0.012, 0.035, 0.025, 0, ink([70, 8], 56));
  }
}

function arum(pen: Pen): void {
  // Leaves come before the blooms, which therefore stand in front of them.
  for (const [x, y, turn, light] of [
    [0.17, 0.56, -0.9, 28],
    [0.84, 0.52, 0.9, 30],
    [0.33, 0.4, -0.4, 35],
    [0.68, 0.36, 0.45, 37],
    [0.5, 0.66, 0.05, 40],
  ] as const) {
    stroke(
      pen,
      [
        [0.5, 0.97],
        [x, y],
      ],
      0.02,
      ink([80, 26], 0.8 * light),
    );
    dot(pen, x, y, 0.1, 0.16, turn, ink([88, 26], light));
    dot(pen, x - 0.03, y - 0.02, 0.045, 0.12, turn, ink([84, 28], light + 8));
  }
  for (const [x, y] of [
    [0.2, 0.25],
    [0.5, 0.16],
    [0.79, 0.22],
  ] as const) {
    stroke(
      pen,
      [
        [0.5 + 0.5 * (x - 0.5), 0.9],
        [x, y + 0.05],
      ],
      0.028,
      ink([80, 26], 44),
    );
    // Three ellipses, each narrower than the one before: a darker rim, a light inside set off up
    // and left, and a yellow middle.
    dot(pen, x, y, 0.062, 0.1, 0.35, ink([56, 16], 74));
    dot(pen, x - 0.012, y - 0.008, 0.042, 0.08, 0.35, ink([56, 18], 88));
    dot(pen, x, y + 0.012, 0.016, 0.05, 0.1, ink([44, 62], 52));
  }
}

function thrift(pen: Pen): void {
  grass(pen, { count: 110, high: [0.2, 0.46], reach: 0.46, wide: 0.022, hue: [92, 14], light: [24, 50] });
  for (let k = 0; k < 10; k++) {
    const x = 0.1 + 0.8 * ((k * 0.618) % 1);
    // The square lowers the outer heads, by 0.08 at x = 0.9, so together they make a low dome.
    const y = between(0.14, 0.52) + 0.5 * (x - 0.5) ** 2;
    stroke(
      pen,
      [
        [0.5 + 0.6 * (x - 0.5), 0.9],
        [x, y],
      ],
      0.026,
      ink([80, 16], 50),
    );
    for (let i = 0; i < 14; i++)
      dot(pen, x + 0.09 * (rand() - 0.5), y + 0.07 * (rand() - 0.5), 0.024, 0.02, 0, ink([340, 30], between(56, 78)));
  }
}

/** Row by row, from the upper left. */
const PICTURES = {
  tussock: (pen: Pen) =>
    grass(pen, {
      count: 26,
      high: [0.3, 0.96],
      reach: 0.44,
      wide: 0.013,
      hue: STRAW,
      light: [56, 94],
      droop: 0.25,
      apart: 0.16,
    }),
  seeds,
  marram: (pen: Pen) =>
    grass(pen, {
      count: 30,
      high: [0.3, 0.96],
      reach: 0.46,
      wide: 0.0105,
      hue: [58, 14],
      light: [50, 94],
      droop: 0.5,
      apart: 0.14,
    }),
  reeds,
  frond,
  heather,
  thorn,
  pine,
  moss,
  flowers,
  thistle,
  broad,
  arum,
  thrift,
};

/**
 * The order of the keys is part of the layout: moving one moves its picture on the sheet and its
 * entry in `FLORA_AT` alike. Fourteen of the sixteen places are taken.
 */
export type FloraPicture = keyof typeof PICTURES;

/** Where each picture lies on the sheet: its lower left corner, in pictures. */
export const FLORA_AT = Object.fromEntries(
  Object.keys(PICTURES).map((name, i) => [name, [i % FLORA_SIDE, FLORA_SIDE - 1 - Math.floor(i / FLORA_SIDE)]]),
) as Record<FloraPicture, [number, number]>;

/**
 * Each painter works in a square of side 1 with y downward, which is moved and scaled to its place
 * here. Rows count from the top, but in `FLORA_AT` from the bottom: the frond, at index 4, is
 * painted in the second row and listed as [0, 2].
 */
export const paintFlora: CanvasPainter = (pen, n) => {
  const side = n / FLORA_SIDE;
  Object.values(PICTURES).forEach((paint, i) => {
    // Without the matching restore, clips would intersect and the next picture would come out
    // empty.
    pen.save();
    pen.translate(side * (i % FLORA_SIDE), side * Math.floor(i / FLORA_SIDE));
    pen.scale(side, side);
    // Nothing may reach its neighbour, not even in the small copies.
    pen.beginPath();
    // With pictures of 256 pixels this leaves about 5 bare pixels at each edge, so about 10
    // between neighbours.
    pen.rect(0.02, 0.02, 0.96, 0.96);
    pen.clip();
    paint(pen);
    pen.restore();
  });
};
