/** The boughs of firs under snow: the game's own spruce, with soft snow along the back of each twig. */
import sharp from "sharp";
import {
  alongTwig,
  paintHeart,
  paintTwig,
  restartFoliage,
  spruceTwigs,
  type Twig,
} from "../../client/src/render/textures/foliage";

const RIM = "#7a96c4";
const BACK = "#c6d3e8";

/** As much of a canvas as the game's painter of boughs needs, written down as a drawing. */
class Pen {
  fillStyle = "";
  readonly shapes: string[] = [];
  private path = "";

  beginPath(): void {
    this.path = "";
  }

  moveTo(x: number, y: number): void {
    this.path += `M${x} ${y}`;
  }

  quadraticCurveTo(...to: readonly number[]): void {
    this.path += `Q${to.join(" ")}`;
  }

  ellipse(x: number, y: number, rx: number, ry: number): void {
    this.path += `M${x - rx} ${y}a${rx} ${ry} 0 1 0 ${2 * rx} 0a${rx} ${ry} 0 1 0 ${-2 * rx} 0`;
  }

  fill(): void {
    this.shapes.push(`<path fill="${this.fillStyle}" d="${this.path}"/>`);
  }
}

/** Lumps that melt into one cover: blue at its rim, white along its back. Needles look out between the twigs' ends. */
function snowOn(pen: Pen, n: number, twigs: readonly Twig[]): void {
  for (const [colour, less] of [
    [RIM, 0],
    [BACK, 0.009],
  ] as const) {
    pen.fillStyle = colour;
    for (const twig of twigs)
      for (let t = 0.04; t < (twig.turn ? 0.64 : 0.84); t += 0.05) {
        const [x, y] = alongTwig(twig, t, n);
        // Round the trunk, which is painted from there, all is dark.
        if (y > 0.92 * n) continue;
        const r = n * (0.042 * (1.1 - 0.6 * t) * (1 + 0.2 * Math.sin(17 * t + 40 * twig.from)) - less);
        pen.beginPath();
        pen.ellipse(x, y - 0.4 * less * n, r, r);
        pen.fill();
      }
  }
}

/** Pictures of boughs side by side, each as wide as high, as WebP. */
export async function snowyBoughs(size: number, count: number): Promise<Uint8Array> {
  restartFoliage();
  const boughs = Array.from({ length: count }, (_, k) => {
    const pen = new Pen();
    const context = pen as unknown as CanvasRenderingContext2D;
    paintHeart(context, size);
    const twigs = spruceTwigs();
    // Beside snow needles are dark.
    for (const twig of twigs) paintTwig(context, size, { ...twig, light: 0.7 * twig.light });
    snowOn(pen, size, twigs);
    return `<svg x="${k * size}" width="${size}" height="${size}">${pen.shapes.join("")}</svg>`;
  });
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="${count * size}" height="${size}">${boughs.join("")}</svg>`;
  return sharp(Buffer.from(drawing)).webp({ quality: 82 }).toBuffer();
}
