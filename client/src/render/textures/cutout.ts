import type { Texture } from "three";
import type { Bakery } from "./bakery";
import { type CanvasPainter, emptyTexture, layeredTexture, paintCanvas } from "./texture-kinds";

/** A painted texture for alpha-tested foliage. The canvas is painted at once, its smaller sizes come from the bakery. */
export function cutoutTexture(bakery: Bakery, size: number, painter: CanvasPainter): Promise<Texture> {
  const canvas = paintCanvas(size, painter);
  const painted = canvas?.getContext("2d")?.getImageData(0, 0, size, size).data;
  if (!painted) return Promise.resolve(emptyTexture());
  const data = new Uint8Array(size * size * 4);
  const row = size * 4;
  for (let y = 0; y < size; y++) data.set(painted.subarray(y * row, (y + 1) * row), (size - 1 - y) * row);
  return bakery.cutOut(data, size).then(layeredTexture);
}
