/*
 * Reduces a material to a single colour: its base colour times the mean of its texture, plus a
 * share of its glow. `flatColour` asks `textureAverage`, which reads the pixels through `pixelsOf`
 * once and remembers the answer for that texture, even when it is null. An image changed later
 * therefore keeps its first average.
 */
import { Color, type Material, type MeshStandardMaterial, SRGBColorSpace, type Texture } from "three";

const averages = new WeakMap<Texture, Color | null>();

/** Samples taken along each side of a texture. */
const GRID = 32;

interface Pixels {
  data: ArrayLike<number>;
  width: number;
  height: number;
}

function pixelsOf(texture: Texture): Pixels | null {
  const image = texture.image as (Partial<Pixels> & CanvasImageSource) | null;
  if (!image) return null;
  if (image.data && image.width && image.height) return image as Pixels;
  // An image from another origin taints the canvas, and `getImageData` then throws.
  try {
    const canvas = document.createElement("canvas");
    canvas.width = GRID;
    canvas.height = GRID;
    const context = canvas.getContext("2d", { willReadFrequently: true })!;
    context.drawImage(image, 0, 0, GRID, GRID);
    return context.getImageData(0, 0, GRID, GRID);
  } catch {
    return null;
  }
}

/** The mean colour of a texture, in linear light; null when its image cannot be read. */
export function textureAverage(texture: Texture): Color | null {
  const known = averages.get(texture);
  if (known !== undefined) return known;
  const pixels = pixelsOf(texture);
  let average: Color | null = null;
  if (pixels) {
    const { data, width, height } = pixels;
    let r = 0;
    let g = 0;
    let b = 0;
    let weight = 0;
    for (let j = 0; j < GRID; j++) {
      for (let i = 0; i < GRID; i++) {
        // Samples sit in the middle of their grid cell: at a height of 64, j = 0 reads row 1 and j
        // = 31 reads row 63, the last.
        const p = (Math.floor(((j + 0.5) / GRID) * height) * width + Math.floor(((i + 0.5) / GRID) * width)) * 4;
        // Weighting by alpha keeps colour hidden in transparent texels out of the mean.
        const a = data[p + 3]! / 255;
        r += data[p]! * a;
        g += data[p + 1]! * a;
        b += data[p + 2]! * a;
        weight += a * 255;
      }
    }
    if (weight > 0) {
      const space = texture.colorSpace === SRGBColorSpace ? SRGBColorSpace : undefined;
      average = new Color().setRGB(r / weight, g / weight, b / weight, space);
    }
  }
  averages.set(texture, average);
  return average;
}

/** The one colour that a material has from afar. */
export function flatColour(material: Material, out: Color): Color {
  const { color, map, emissive, emissiveIntensity } = material as Partial<MeshStandardMaterial>;
  if (color) out.copy(color);
  else out.setRGB(0.5, 0.5, 0.5);
  const average = map ? textureAverage(map) : null;
  if (average) out.multiply(average);
  if (emissive) {
    // An intensity of 2 adds the glow in full; the sum may pass 1, as nothing clamps it.
    const glow = 0.5 * (emissiveIntensity ?? 1);
    out.r += emissive.r * glow;
    out.g += emissive.g * glow;
    out.b += emissive.b * glow;
  }
  return out;
}
