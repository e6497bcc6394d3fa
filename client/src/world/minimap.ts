/** The maps that the screen shows in its corner: the valley's own, and what the regions' painters share. */
import { clamp } from "../base/numbers";
import { table } from "../base/table";
import { MAX_SLOPE, SEA_LEVEL, VALLEY_HALF } from "./terrain/bands";
import { regionAt } from "./terrain/frames";
import { heightAt } from "./terrain/space";
import { gridSlope, makeSplatSample, terrainSplat } from "./terrain/splat";
import type { RegionFrame } from "./terrain/types";
import type { GroundPoint, MinimapInfo } from "./types";

/** Pixels on each side of every map. */
const MAP_SIZE = 256;

type Painter = (context: CanvasRenderingContext2D, size: number) => void;

function mapCanvas(paint: Painter): HTMLCanvasElement {
  const canvas = document.createElement("canvas");
  canvas.width = MAP_SIZE;
  canvas.height = MAP_SIZE;
  const context = canvas.getContext("2d");
  if (context) paint(context, MAP_SIZE);
  return canvas;
}

/** A region's map, painted once. */
export const regionMinimap = ({ cx, cz, half, name, key }: RegionFrame, paint: Painter): MinimapInfo => ({
  canvas: mapCanvas(paint),
  cx,
  cz,
  half,
  name,
  key,
});

/** Makers of the regions' maps by area key. `regions/builders.ts` fills it. */
export const REGION_MINIMAPS = table<string, (level?: number) => MinimapInfo>({});

/**
 * The map lookup of one world: null in the valley. Each map is made when somebody first asks, and stays.
 * `variant` tells apart the maps of an area that changes: the island grows with its owner.
 */
export function minimapLookup(variant: (key: string) => number = () => 1): (x: number) => MinimapInfo | null {
  const made = new Map<string, MinimapInfo>();
  return (x) => {
    const key = regionAt(x)?.key;
    const make = key === undefined ? undefined : REGION_MINIMAPS[key];
    if (key === undefined || !make) return null;
    const name = key + variant(key);
    let map = made.get(name);
    if (!map) {
      map = make(variant(key));
      made.set(name, map);
    }
    return map;
  };
}

/** Brightness of column i, row j of a grid of n × n heights: light from the lower right, steep slopes dark. */
export function hillShade(heights: ArrayLike<number>, n: number, cellSize: number, i: number, j: number): number {
  const at = (col: number, row: number): number => heights[clamp(row, 0, n - 1) * n + clamp(col, 0, n - 1)] as number;
  const gx = (at(i + 1, j) - at(i - 1, j)) / (2 * cellSize);
  const gz = (at(i, j + 1) - at(i, j - 1)) / (2 * cellSize);
  const slope = Math.sqrt(gx * gx + gz * gz);
  const light = clamp(1 - (gx + gz) * 0.35, 0.7, 1.2);
  const steep = clamp((slope - 0.8 * MAX_SLOPE) / (0.35 * MAX_SLOPE), 0, 1);
  return light * (1 - 0.45 * steep);
}

/** Writes the colour of a pixel, 0 to 255 a channel; values beyond are cut. */
export type PixelColor = (i: number, j: number, x: number, z: number, h: number, out: Float64Array) => void;

/** Samples the ground of a square map and paints every pixel. Returns the heights, row by row. */
export function paintGround(
  context: CanvasRenderingContext2D,
  size: number,
  { cx, cz, half }: Pick<RegionFrame, "cx" | "cz" | "half">,
  color: (heights: Float32Array) => PixelColor,
): Float32Array {
  const heights = new Float32Array(size * size);
  const worldX = (i: number): number => cx + ((i / size) * 2 - 1) * half;
  const worldZ = (j: number): number => cz + ((j / size) * 2 - 1) * half;
  for (let j = 0, p = 0; j < size; j++) for (let i = 0; i < size; i++) heights[p++] = heightAt(worldX(i), worldZ(j));
  const paint = color(heights);
  const image = context.createImageData(size, size);
  const rgb = new Float64Array(3);
  for (let j = 0, p = 0; j < size; j++) {
    for (let i = 0; i < size; i++, p++) {
      paint(i, j, worldX(i), worldZ(j), heights[p] as number, rgb);
      image.data.set(rgb, 4 * p);
      image.data[4 * p + 3] = 255;
    }
  }
  context.putImageData(image, 0, 0);
  return heights;
}

/** Pixels on a square map of `size` pixels for metres from its middle. */
export const mapPixel =
  (size: number, half: number) =>
  (v: number): number =>
    ((v / half + 1) / 2) * size;

/** Marks a place, told in metres from the map's middle, with a disc of `r` pixels. */
export function mapDisc(
  context: CanvasRenderingContext2D,
  pixel: ReturnType<typeof mapPixel>,
  { x, z }: GroundPoint,
  r: number,
  color: string,
): void {
  context.fillStyle = color;
  context.beginPath();
  context.arc(pixel(x), pixel(z), r, 0, 2 * Math.PI);
  context.fill();
}

/** Red, green and blue of grass, dirt, rock, paving and sand. */
const LAYERS = [74, 92, 46, 112, 90, 64, 118, 114, 108, 128, 122, 112, 166, 148, 108] as const;

const valleyGround = (heights: Float32Array): PixelColor => {
  const sample = makeSplatSample();
  const heightOf = (i: number): number => heights[i] as number;
  const step = (2 * VALLEY_HALF) / MAP_SIZE;
  return (i, j, x, z, h, out) => {
    if (h < SEA_LEVEL) {
      const deep = Math.min(1, -h / 3);
      out[0] = 40 - 20 * deep;
      out[1] = 92 - 40 * deep;
      out[2] = 110 - 30 * deep;
      return;
    }
    terrainSplat(x, z, h, sample, gridSlope(heightOf, MAP_SIZE, j * MAP_SIZE + i, step));
    const [grass, dirt, rock, paving] = sample.a;
    const total = grass + dirt + rock + paving + sample.s + 0.0001;
    const light = Math.min(1.3, 0.9 + 0.018 * h);
    for (let k = 0; k < 3; k++) {
      const mixed =
        LAYERS[k]! * grass +
        LAYERS[3 + k]! * dirt +
        LAYERS[6 + k]! * rock +
        LAYERS[9 + k]! * paving +
        LAYERS[12 + k]! * sample.s;
      out[k] = (mixed / total) * sample.t[k]! * light;
    }
  };
};

/** The valley seen from above, with its trees and houses. */
export function valleyMinimap(
  trees: readonly GroundPoint[],
  houses: readonly (readonly [number, number, number, number])[],
): HTMLCanvasElement {
  return mapCanvas((context, size) => {
    paintGround(context, size, { cx: 0, cz: 0, half: VALLEY_HALF }, valleyGround);
    const pixel = mapPixel(size, VALLEY_HALF);
    context.fillStyle = "rgba(20,40,15,0.55)";
    for (const { x, z } of trees) {
      context.beginPath();
      context.arc(pixel(x), pixel(z), 1.4, 0, Math.PI * 2);
      context.fill();
    }
    context.fillStyle = "#4a3020";
    for (const [x, z] of houses) context.fillRect(pixel(x) - 2, pixel(z) - 2, 4, 4);
  });
}
