import sharp from "sharp";

/**
 * Signs as things: raised metal, and light on a dark field. Works on plain arrays of pixels: no light is simulated that
 * the eye would not miss.
 */

const SIDE = 256;

interface Layer {
  /** Red, green, blue and alpha, from 0 to 1. */
  pixels: Float32Array;
}

const withNamespace = (svg: string): string => svg.replace("<svg ", '<svg xmlns="http://www.w3.org/2000/svg" ');

/** Draws a sign of the HUD's pen, `currentColor` being one colour. `scale` is its share of the picture. */
async function drawn(svg: string, color: string, scale: number, all = SIDE): Promise<Layer> {
  const side = Math.round(all * scale);
  const picture = withNamespace(svg)
    .replaceAll("currentColor", color)
    .replace('class="ico"', `width="${side}" height="${side}" overflow="visible"`);
  const margin = Math.round((all - side) / 2);
  const { data } = await sharp(Buffer.from(picture), { density: 72 })
    .resize(side, side)
    .extend({
      top: margin,
      left: margin,
      bottom: all - side - margin,
      right: all - side - margin,
      background: { r: 0, g: 0, b: 0, alpha: 0 },
    })
    .ensureAlpha()
    .raw()
    .toBuffer({ resolveWithObject: true });
  return { pixels: Float32Array.from(data, (value) => value / 255) };
}

/** Three passes of a running mean are as good as a bell curve. */
function blurred(values: Float32Array, radius: number, side = SIDE): Float32Array {
  let from = values;
  const r = Math.max(1, Math.round(radius / 1.7));
  for (let pass = 0; pass < 3; pass++)
    for (const [step, row] of [
      [1, side],
      [side, 1],
    ] as const) {
      const to = new Float32Array(from.length);
      for (let line = 0; line < side; line++) {
        let sum = 0;
        const at = (i: number) => from[line * row + Math.min(side - 1, Math.max(0, i)) * step]!;
        for (let i = -r; i <= r; i++) sum += at(i);
        for (let i = 0; i < side; i++) {
          to[line * row + i * step] = sum / (2 * r + 1);
          sum += at(i + r + 1) - at(i - r);
        }
      }
      from = to;
    }
  return from;
}

const clamp01 = (x: number): number => (x < 0 ? 0 : x > 1 ? 1 : x);
const smooth = (x: number, low: number, high: number): number => {
  const t = clamp01((x - low) / (high - low));
  return t * t * (3 - 2 * t);
};

type Color = readonly [number, number, number];

/** Metals of the raised signs: in the shade, in the light, and where it shines. */
export const BLACK_IRON: readonly Color[] = [
  [0.035, 0.035, 0.042],
  [0.2, 0.19, 0.19],
  [0.62, 0.6, 0.58],
];
export const BRASS: readonly Color[] = [
  [0.3, 0.17, 0.06],
  [0.86, 0.62, 0.28],
  [1, 0.93, 0.72],
];
export const STEEL: readonly Color[] = [
  [0.2, 0.21, 0.25],
  [0.72, 0.75, 0.8],
  [1, 0.99, 0.96],
];

const toPng = (pixels: Float32Array, side = SIDE): Promise<Buffer> =>
  sharp(Buffer.from(Uint8Array.from(pixels, (value) => Math.round(clamp01(value) * 255))), {
    raw: { width: side, height: side, channels: 4 },
  })
    .png()
    .toBuffer();

/** A sign as a raised piece of metal. Ink lines are cut into it. Lit from the upper left, with a cold edge at the right. */
function raised({ pixels }: Layer, metal: readonly Color[], side = SIDE): Float32Array {
  const [shade, body, shine] = metal as [Color, Color, Color];
  const count = side * side;
  const fine = side / SIDE;
  const form = new Float32Array(count);
  for (let i = 0; i < count; i++) {
    const alpha = pixels[i * 4 + 3]!;
    // White metal stands high, faded parts lie lower, ink is a groove.
    form[i] = pixels[i * 4]! * alpha;
  }
  const edge = blurred(form, 2.2 * fine, side);
  const broad = blurred(form, 9 * fine, side);
  const height = (i: number): number => (edge[i]! * 5 + broad[i]! * 9) * fine;
  const out = new Float32Array(count * 4);
  for (let y = 0; y < side; y++)
    for (let x = 0; x < side; x++) {
      const i = y * side + x;
      const alpha = pixels[i * 4 + 3]!;
      if (!alpha) continue;
      const dx = height(y * side + Math.min(side - 1, x + 1)) - height(y * side + Math.max(0, x - 1));
      const dy = height(Math.min(side - 1, y + 1) * side + x) - height(Math.max(0, y - 1) * side + x);
      const length = Math.hypot(dx, dy, 1.1);
      const [nx, ny, nz] = [-dx / length, -dy / length, 1.1 / length];
      const key = clamp01(nx * -0.52 + ny * -0.6 + nz * 0.6);
      const glint = clamp01(nx * -0.32 + ny * -0.4 + nz * 0.86) ** 26;
      const rim = clamp01(nx * 0.85 + ny * 0.35 + nz * 0.05) ** 2;
      const groove = smooth(form[i]! / Math.max(0.05, alpha), 0.1, 0.75);
      const light = key * (0.35 + 0.65 * groove);
      for (let c = 0; c < 3; c++) {
        let value = shade[c]! + (body[c]! - shade[c]!) * smooth(light, 0.08, 0.86);
        value += (shine[c]! - value) * glint * 0.75 * groove;
        value += [0.16, 0.24, 0.4][c]! * rim;
        out[i * 4 + c] = value * (0.45 + 0.55 * groove);
      }
      out[i * 4 + 3] = alpha;
    }
  return out;
}

export const metalSign = async (svg: string, metal: readonly Color[], scale = 0.84): Promise<Buffer> =>
  toPng(raised(await drawn(svg, "#ffffff", scale), metal));

const colorOf = (hex: string): Color =>
  [1, 3, 5].map((i) => Number.parseInt(hex.slice(i, i + 2), 16) / 255) as unknown as Color;

/** A round field that fills its button: a little lighter above, with a dark worn rim. */
function field(color: Color, paint: (i: number, ground: number[]) => void): Float32Array {
  const out = new Float32Array(SIDE * SIDE * 4);
  const middle = (SIDE - 1) / 2;
  const radius = SIDE * 0.488;
  for (let y = 0; y < SIDE; y++)
    for (let x = 0; x < SIDE; x++) {
      const away = Math.hypot(x - middle, y - middle) / radius;
      if (away > 1.02) continue;
      const i = y * SIDE + x;
      const light = 1.35 - 0.75 * smooth(Math.hypot(x - middle * 0.8, y - middle * 0.7) / radius, 0, 1.25);
      const rim = 1 - 0.6 * smooth(away, 0.9, 0.97);
      const ground = color.map((c) => c * light * rim);
      paint(i, ground);
      for (let c = 0; c < 3; c++) out[i * 4 + c] = ground[c]!;
      out[i * 4 + 3] = 1 - smooth(away, 0.985, 1.015);
    }
  return out;
}

/** Raised steel on a round field of one colour: it fills a round button. */
export async function steelOnField(svg: string, color: string): Promise<Buffer> {
  const sign = raised(await drawn(svg, "#ffffff", 0.64), STEEL);
  const alpha = new Float32Array(SIDE * SIDE);
  for (let i = 0; i < alpha.length; i++) alpha[i] = sign[i * 4 + 3]!;
  const shadow = blurred(alpha, 6);
  return toPng(
    field(colorOf(color), (i, ground) => {
      // The shadow falls away from the lamp.
      const dark = shadow[Math.max(0, i - 5 * SIDE - 4)] ?? 0;
      for (let c = 0; c < 3; c++) {
        const under = ground[c]! * (1 - 0.75 * dark);
        ground[c] = under + (sign[i * 4 + c]! - under) * alpha[i]!;
      }
    }),
  );
}

/** A scene of light: pale within, full of colour at its edge, and shining on the dark round it. */
export async function lightScene(scene: string, color: string): Promise<Buffer> {
  const svg = `<svg class="ico" viewBox="0 0 64 64">${scene}</svg>`;
  const { pixels } = await drawn(svg, color, 0.76);
  const count = SIDE * SIDE;
  const channel = (c: number): Float32Array => {
    const values = new Float32Array(count);
    for (let i = 0; i < count; i++) values[i] = pixels[i * 4 + c]! * (c < 3 ? pixels[i * 4 + 3]! : 1);
    return values;
  };
  const lit = [0, 1, 2].map(channel);
  const near = lit.map((values) => blurred(values, 7));
  const far = lit.map((values) => blurred(values, 26));
  const brightness = new Float32Array(count);
  for (let i = 0; i < count; i++) brightness[i] = Math.max(lit[0]![i]!, lit[1]![i]!, lit[2]![i]!);
  const depth = blurred(brightness, 4);
  const own = colorOf(color);
  return toPng(
    field([0.05 + own[0] * 0.07, 0.045 + own[1] * 0.07, 0.065 + own[2] * 0.07], (i, ground) => {
      const alpha = pixels[i * 4 + 3]!;
      const core = smooth(depth[i]!, 0.62, 1) * brightness[i]!;
      for (let c = 0; c < 3; c++) {
        const around = ground[c]! + near[c]![i]! * 0.55 + far[c]![i]! * 0.8;
        let value = pixels[i * 4 + c]!;
        // Brighter, not whiter: a fire's heart is gold.
        value += core * (0.6 * value + 0.12);
        ground[c] = around + (value - around) * alpha;
      }
    }),
  );
}

/** Several signs of different metal, one over the other. */
export async function forged(layers: readonly [svg: string, metal: readonly Color[]][], side: number): Promise<Buffer> {
  const out = new Float32Array(side * side * 4);
  for (const [svg, metal] of layers) {
    const made = raised(await drawn(svg, "#ffffff", 1, side), metal, side);
    for (let i = 0; i < out.length; i += 4) {
      const alpha = made[i + 3]!;
      const under = out[i + 3]! * (1 - alpha);
      const whole = alpha + under;
      if (!whole) continue;
      for (let c = 0; c < 3; c++) out[i + c] = (made[i + c]! * alpha + out[i + c]! * under) / whole;
      out[i + 3] = whole;
    }
  }
  return toPng(out, side);
}

/**
 * A roll of parchment with a large wax seal, in which a sign is pressed. `light`, a round picture, is set into the wax
 * instead.
 */
export async function sealed(
  roll: string,
  sign: string,
  wax: readonly Color[],
  light?: Promise<Buffer>,
): Promise<Buffer> {
  const edge = Array.from({ length: 24 }, (_, i) => {
    const r = 30 + 1.6 * Math.sin(i * 2.1) + Math.sin(i * 5.3);
    return `${(32 + r * Math.cos((i / 24) * Math.PI * 2)).toFixed(1)} ${(32 + r * Math.sin((i / 24) * Math.PI * 2)).toFixed(1)}`;
  });
  const pressed = sign
    .replace(/<\/?svg[^>]*>/g, "")
    .replace(/(fill|stroke)="#(?!0d0910|1a120a)[0-9a-f]{6}"/g, '$1="currentColor"')
    .replaceAll("#0d0910", "#5a5a5a")
    .replaceAll("#1a120a", "#5a5a5a");
  const svg =
    `<svg class="ico" viewBox="0 0 64 64"><path d="M${edge.join("L")}Z" fill="#8a8a8a"/>` +
    `<circle cx="32" cy="32" r="25" fill="#707070"/><g transform="translate(9 9) scale(.72)">${pressed}</g></svg>`;
  const seal = await toPng(raised(await drawn(svg, "#ffffff", 1), wax));
  const side = Math.round(SIDE * 0.72);
  const [left, top] = [Math.round(SIDE * 0.27), Math.round(SIDE * 0.26)];
  const layers = [{ input: await sharp(seal).resize(side, side).toBuffer(), left, top }];
  if (light) {
    const inner = Math.round(side * 0.82);
    const margin = Math.round((side - inner) / 2);
    layers.push({
      input: await sharp(await light)
        .resize(inner, inner)
        .toBuffer(),
      left: left + margin,
      top: top + margin,
    });
  }
  return sharp(roll).resize(SIDE, SIDE).composite(layers).png().toBuffer();
}

/** A paper label with a sign in ink, glued on a rendered thing; `at` is its middle, as shares of the picture. */
export async function labelled(file: string, scene: string, at: readonly [x: number, y: number]): Promise<Buffer> {
  const side = Math.round(SIDE * 0.34);
  const ink = scene
    .replace(/#(?!0d0910)[0-9a-f]{6}/g, "currentColor")
    // What stands dark before the light is bare paper here.
    .replaceAll("#0d0910", "#ead9ae")
    .replaceAll("currentColor", "#2a1a10");
  const label = Buffer.from(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64" width="${side}" height="${side}">` +
      `<circle cx="32" cy="32" r="30" fill="#ead9ae" stroke="#6b4a22" stroke-width="3"/>` +
      `<g transform="rotate(12 32 32) translate(8 8) scale(.75)">${ink}</g></svg>`,
  );
  const [left, top] = at.map((share) => Math.round(SIDE * share - side / 2)) as [number, number];
  return sharp(file)
    .resize(SIDE, SIDE)
    .composite([{ input: label, left, top }])
    .png()
    .toBuffer();
}

/** Wax of one colour: deep in the shade, pale where it shines. */
export const wax = (hex: string): Color[] => {
  const color = colorOf(hex);
  return [color.map((c) => c * 0.28), color, color.map((c) => 0.55 + 0.45 * c)] as unknown as Color[];
};
