import {
  CanvasTexture,
  ClampToEdgeWrapping,
  DataTexture,
  LinearFilter,
  LinearMipmapLinearFilter,
  NoColorSpace,
  RepeatWrapping,
  SRGBColorSpace,
  Texture,
} from "three";

let anisotropy = 4;

/** Sharpness of surfaces seen at a slant, for all textures made afterwards. */
export function setTextureAnisotropy(n: number): void {
  anisotropy = n;
}

function filtered<T extends Texture>(texture: T): T {
  texture.magFilter = LinearFilter;
  texture.minFilter = LinearMipmapLinearFilter;
  texture.anisotropy = anisotropy;
  texture.needsUpdate = true;
  return texture;
}

/** A tiling texture of RGBA bytes; row 0 lies at v = 0. Pass false for data that is no colour. */
export function dataTexture(bytes: Uint8Array<ArrayBuffer>, size: number, color = true): DataTexture {
  const texture = new DataTexture(bytes, size, size);
  texture.colorSpace = color ? SRGBColorSpace : NoColorSpace;
  texture.wrapS = RepeatWrapping;
  texture.wrapT = RepeatWrapping;
  texture.generateMipmaps = true;
  return filtered(texture);
}

/** Draws on a square canvas whose top row lies at v = 1. */
export type CanvasPainter = (context: CanvasRenderingContext2D, size: number) => void;

/** A painted canvas; null when there is no page, or no canvas to be had. */
export function paintCanvas(size: number, painter: CanvasPainter): HTMLCanvasElement | null {
  if (typeof document === "undefined") return null;
  const canvas = document.createElement("canvas");
  canvas.width = size;
  canvas.height = size;
  const context = canvas.getContext("2d", { willReadFrequently: true });
  if (!context) return null;
  painter(context, size);
  return canvas;
}

/** A texture painted on a canvas, for decals and signs. Null without a page. Pass false for data that is no colour. */
export function canvasTexture(size: number, painter: CanvasPainter, color = true): CanvasTexture | null {
  const canvas = paintCanvas(size, painter);
  if (!canvas) return null;
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = color ? SRGBColorSpace : NoColorSpace;
  return filtered(texture);
}

/** A tiling texture of a decoded image whose first row lies at v = 0. */
export function pictureTexture(image: ImageBitmap, color: boolean): Texture {
  const texture = new Texture(image);
  texture.flipY = false;
  texture.colorSpace = color ? SRGBColorSpace : NoColorSpace;
  texture.wrapS = RepeatWrapping;
  texture.wrapT = RepeatWrapping;
  return filtered(texture);
}

/** Burnt ground: dark in the middle, gone at the edge. */
export function paintScorch(context: CanvasRenderingContext2D, size: number): void {
  const m = size / 2;
  const burn = context.createRadialGradient(m, m, 0, m, m, m);
  burn.addColorStop(0, "rgba(8,6,5,0.9)");
  burn.addColorStop(0.45, "rgba(18,12,8,0.6)");
  burn.addColorStop(0.8, "rgba(30,20,12,0.15)");
  burn.addColorStop(1, "rgba(30,20,12,0)");
  context.fillStyle = burn;
  context.fillRect(0, 0, size, size);
}

/** A single see-through texel: what painted textures are where nothing can be painted, as in tests. */
export function emptyTexture(): DataTexture {
  const texture = new DataTexture(new Uint8Array(4), 1, 1);
  texture.colorSpace = SRGBColorSpace;
  texture.needsUpdate = true;
  return texture;
}

/** A texture that is not repeated, with its mipmaps given by hand. */
export function layeredTexture(
  levels: { data: Uint8Array<ArrayBuffer>; width: number; height: number }[],
): DataTexture {
  const base = levels[0]!;
  const texture = new DataTexture(base.data, base.width, base.height);
  texture.mipmaps = levels;
  texture.colorSpace = SRGBColorSpace;
  texture.wrapS = ClampToEdgeWrapping;
  texture.wrapT = ClampToEdgeWrapping;
  texture.generateMipmaps = false;
  return filtered(texture);
}
