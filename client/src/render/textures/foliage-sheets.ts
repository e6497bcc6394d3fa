import type { BakedSurface } from "./bake";
import { cutoutLevels, type Level } from "./cutout-levels";
import { paintFern, paintFrond, paintGrass, paintLeaves, restartFoliage } from "./foliage";

/** The cut-out pictures of plants, always painted in this order: they share one source of chance. */
const PAINTERS = {
  leaf: paintLeaves(95),
  leafAutumn: paintLeaves(40),
  frond: paintFrond,
  grassBlade: paintGrass,
  fern: paintFern,
};

export type FoliageKey = keyof typeof PAINTERS;
/** Each picture in all its sizes. */
export type FoliageSheets = Record<FoliageKey, Level[]>;

/** A job of this name asks for all plants at once, every other one for a surface. */
export const FOLIAGE = "foliage";
/** Null when a worker cannot do it. */
export type Baked = BakedSurface | FoliageSheets | null;

/** A square canvas to paint on, or null where there is none. */
export type CanvasMaker = (size: number) => CanvasRenderingContext2D | null;

export const pageCanvas: CanvasMaker = (size) => {
  if (typeof document === "undefined") return null;
  const canvas = document.createElement("canvas");
  canvas.width = canvas.height = size;
  return canvas.getContext("2d", { willReadFrequently: true });
};

/** For workers. */
export const loneCanvas: CanvasMaker = (size) => {
  if (typeof OffscreenCanvas === "undefined") return null;
  const context = new OffscreenCanvas(size, size).getContext("2d", { willReadFrequently: true });
  return context as unknown as CanvasRenderingContext2D | null;
};

/** Paints all plants. Null where nothing can be painted. */
export function paintFoliage(size: number, canvas: CanvasMaker): FoliageSheets | null {
  const sheets = {} as FoliageSheets;
  restartFoliage();
  for (const [key, paint] of Object.entries(PAINTERS)) {
    const context = canvas(size);
    if (!context) return null;
    paint(context, size);
    const painted = context.getImageData(0, 0, size, size).data;
    // Row 0 of a texture is its lowest.
    const data = new Uint8Array(size * size * 4);
    const row = size * 4;
    for (let y = 0; y < size; y++) data.set(painted.subarray(y * row, (y + 1) * row), (size - 1 - y) * row);
    sheets[key as FoliageKey] = cutoutLevels(data, size);
  }
  return sheets;
}
