import type { CanvasTexture, DataTexture, Texture } from "three";
import { download } from "../../base/download";
import { shipped } from "../../base/shipped";
import type { Progress, Quality, Surface, SurfaceKey, TextureSet } from "../types";
import { canvasTexture, pictureTexture } from "./texture-kinds";

/**
 * Photographs in place of baked surfaces, where the game's assets bring some: `manifest.json` in this folder lists them.
 * Whatever is missing or broken keeps its baked maps.
 */
const FOLDER = "assets/polyhaven/";
const LIST = `${FOLDER}manifest.json`;

interface Photos {
  diff?: string;
  nor?: string;
  rough?: string;
}

const STUFFS = ["cloth", "leather", "metal"] as const;
type CharPhotos = Record<(typeof STUFFS)[number], { diff: string; nor: string }>;

interface Manifest {
  textures?: Partial<Record<SurfaceKey, Photos & { id?: string }>>;
  /** A sky panorama. */
  hdri?: string;
  /** For the atlas of characters. */
  char?: CharPhotos;
}

/** They cover the screen. */
const GROUND = new Set(["grass", "dirt", "rock", "cobble", "sand"]);

async function pictureOf(path: string, options: ImageBitmapOptions = {}): Promise<ImageBitmap> {
  const answer = await download(FOLDER + path);
  return createImageBitmap(await answer.blob(), options);
}

/** An image of this size whose top row lies at v = 1, or of its own size where that cannot be had. */
async function loadPhotoTexture(path: string, size: number, color: boolean): Promise<Texture> {
  const answer = await download(FOLDER + path);
  const body = await answer.blob();
  const turned = { imageOrientation: "flipY" } as const;
  const resized = { ...turned, resizeWidth: size, resizeHeight: size, resizeQuality: "high" } as const;
  const image = await createImageBitmap(body, resized).catch(() => createImageBitmap(body, turned));
  return pictureTexture(image, color);
}

async function loadSurface(key: string, photos: Photos & { id?: string }, quality: Quality): Promise<Surface> {
  const size = quality === "alto" || GROUND.has(key) ? 1024 : 512;
  const load = (path: string | undefined, color = false) => (path ? loadPhotoTexture(path, size, color) : null);
  const rough = GROUND.has(key) && key !== "rock" ? undefined : photos.rough;
  const [map, normalMap, roughnessMap] = await Promise.all([load(photos.diff, true), load(photos.nor), load(rough)]);
  return { map, normalMap, roughnessMap, photo: photos.id } as Surface;
}

/** Turns colours into grey detail of this mean brightness: the hue comes from the vertices. */
export function greyDetail(pixels: Uint8ClampedArray, mid: number, contrast: number): void {
  const light = (i: number): number => (0.2126 * pixels[i]! + 0.7152 * pixels[i + 1]! + 0.0722 * pixels[i + 2]!) / 255;
  let sum = 0;
  for (let i = 0; i < pixels.length; i += 4) sum += light(i);
  const mean = sum / (pixels.length / 4);
  for (let i = 0; i < pixels.length; i += 4)
    pixels.fill(Math.min(1, Math.max(0, mid + (light(i) - mean) * contrast)) * 255, i, i + 3);
}

/** Where each stuff lies on the canvas, in halves of it, how often its photo is repeated, and its grey. */
const QUADRANTS = {
  cloth: { x: 1, y: 1, times: 2, mid: 0.82, contrast: 1.3 },
  leather: { x: 0, y: 0, times: 2, mid: 0.8, contrast: 1.5 },
  metal: { x: 1, y: 0, times: 1, mid: 0.84, contrast: 1.2 },
} as const;

/** A baked map as a canvas: its lowest row is the first. */
function canvasOf(texture: Texture): HTMLCanvasElement {
  const { data, width, height } = (texture as DataTexture).image as { data: Uint8Array; width: number; height: number };
  const canvas = document.createElement("canvas");
  Object.assign(canvas, { width, height });
  const context = canvas.getContext("2d")!;
  const pixels = context.createImageData(width, height);
  for (let j = 0; j < height; j++)
    pixels.data.set(data.subarray(j * width * 4, (j + 1) * width * 4), (height - 1 - j) * width * 4);
  for (let i = 3; i < pixels.data.length; i += 4) pixels.data[i] = 255;
  context.putImageData(pixels, 0, 0);
  return canvas;
}

/** The atlas of characters from photographs of cloth, leather and metal. Skin, fur and mail stay as they were baked. */
async function composePhotoAtlas(baked: Surface, char: CharPhotos, size: number): Promise<Surface> {
  const photos = await Promise.all(
    STUFFS.map(async (stuff) => {
      const [diff, nor] = await Promise.all([pictureOf(char[stuff].diff), pictureOf(char[stuff].nor)]);
      return { ...QUADRANTS[stuff], diff, nor };
    }),
  );
  const half = size / 2;
  const compose = (color: boolean): CanvasTexture => {
    const before = canvasOf(color ? baked.map : baked.normalMap);
    const texture = canvasTexture(
      size,
      (context) => {
        context.drawImage(before, 0, 0, size, size);
        if (!color) {
          // Skin is smooth. Fur lies above it in the same quadrant.
          context.fillStyle = "rgb(128,128,255)";
          context.fillRect(0, 1.5 * half, half, half / 2);
        }
        for (const { x, y, times, mid, contrast, diff, nor } of photos) {
          const side = half / times;
          for (let i = 0; i < times * times; i++)
            context.drawImage(
              color ? diff : nor,
              ...([x * half + (i % times) * side, y * half + Math.floor(i / times) * side, side, side] as const),
            );
          if (!color) continue;
          const pixels = context.getImageData(x * half, y * half, half, half);
          greyDetail(pixels.data, mid, contrast);
          context.putImageData(pixels, x * half, y * half);
        }
        // Mail has the upper half of the metal's quadrant.
        const { width, height } = before;
        context.drawImage(before, width / 2, 0, width / 2, height / 4, half, 0, half, half / 2);
      },
      color,
    );
    if (!texture) throw new Error("no canvas");
    return texture;
  };
  return { map: compose(true), normalMap: compose(false), photo: true };
}

async function readManifest(): Promise<Manifest | null> {
  try {
    const answer = await download(LIST);
    return answer.ok ? ((await answer.json()) as Manifest | null) : null;
  } catch {
    return null;
  }
}

/** Replaces what the manifest lists, and tells how many surfaces that were. */
export async function loadPhotoTextures(textures: TextureSet, quality: Quality, progress?: Progress): Promise<number> {
  if (quality === "baixo" || !shipped.has(LIST)) return 0;
  const manifest = await readManifest();
  if (!manifest) return 0;
  const entries = Object.entries(manifest.textures ?? {}) as [SurfaceKey, Photos & { id?: string }][];
  let done = 0;
  await Promise.all(
    entries.map(async ([key, photos]) => {
      try {
        textures[key] = await loadSurface(key, photos, quality);
      } catch (error) {
        console.warn("textura fotográfica indisponível:", key, error);
      }
      progress?.(`Carregando texturas realistas… ${Math.round((++done / entries.length) * 100)}%`);
    }),
  );
  textures.hdri = manifest.hdri ? FOLDER + manifest.hdri : null;
  if (manifest.char) {
    try {
      textures.atlas = await composePhotoAtlas(textures.atlas, manifest.char, quality === "alto" ? 2048 : 1024);
    } catch (error) {
      console.warn("atlas fotográfico indisponível", error);
    }
  }
  return entries.length;
}
