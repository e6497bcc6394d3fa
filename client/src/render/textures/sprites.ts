import { ClampToEdgeWrapping, type Texture } from "three";
import { lerp } from "../../base/numbers";
import { dataTexture } from "./texture-kinds";

/** Distance from the middle, 0 to 1 at the edge, and the colour there: red, green, blue (0 to 255) and opacity. */
type Stop = readonly [offset: number, r: number, g: number, b: number, opacity: number];

/** Colours from the middle outward. */
const SHADES = 256;

function shadesOf(stops: readonly Stop[]): Uint8Array {
  const shades = new Uint8Array(SHADES * 4);
  let at = 1;
  for (let i = 0; i < SHADES; i++) {
    const r = i / (SHADES - 1);
    while (stops[at]![0] < r) at++;
    const [from, to] = [stops[at - 1]!, stops[at]!];
    const k = (r - from[0]) / (to[0] - from[0]);
    for (let c = 0; c < 4; c++) shades[4 * i + c] = lerp(from[c + 1]!, to[c + 1]!, k) * (c === 3 ? 255 : 1);
  }
  return shades;
}

/** A round glow from the middle of a square texture to its edge. Computed: the page's first canvas is slow. */
function halo(size: number, stops: readonly Stop[]): Texture {
  const bytes = new Uint8Array(size * size * 4);
  const shades = shadesOf(stops);
  for (let y = 0, p = 0; y < size; y++) {
    for (let x = 0; x < size; x++) {
      const [dx, dy] = [x + 0.5 - size / 2, y + 0.5 - size / 2];
      const r = (2 * Math.sqrt(dx * dx + dy * dy)) / size;
      const shade = 4 * Math.round(Math.min(1, r) * (SHADES - 1));
      for (let c = 0; c < 4; c++) bytes[p++] = shades[shade + c]!;
    }
  }
  return roundSprite(bytes, size);
}

/** A texture that is not repeated. */
export function roundSprite(bytes: Uint8Array<ArrayBuffer>, size: number): Texture {
  const texture = dataTexture(bytes, size);
  texture.wrapS = texture.wrapT = ClampToEdgeWrapping;
  return texture;
}

export const glowSprite = (): Texture =>
  halo(64, [
    [0, 255, 255, 255, 1],
    [0.25, 255, 255, 255, 0.6],
    [1, 255, 255, 255, 0],
  ]);

/** Warm lamp light as it lies on the ground. */
export const poolSprite = (): Texture =>
  halo(128, [
    [0, 255, 170, 80, 0.9],
    [0.35, 255, 120, 40, 0.35],
    [1, 255, 90, 20, 0],
  ]);

/** The soft dark patch under an actor. */
export const blobSprite = (): Texture =>
  halo(64, [
    [0, 0, 0, 0, 0.6],
    [0.6, 0, 0, 0, 0.3],
    [1, 0, 0, 0, 0],
  ]);
