import type { Texture } from "three";
import { renderSettings } from "../settings";
import type { Progress, Quality, Surface, SurfaceKey, TextureSet } from "../types";
import type { BakedSurface } from "./bake";
import { Bakery } from "./bakery";
import type { FoliageKey } from "./foliage-sheets";
import { loadPhotoTextures } from "./photo";
import { SURFACES } from "./recipes";
import { blobSprite, glowSprite, poolSprite, roundSprite } from "./sprites";
import { dataTexture, emptyTexture, layeredTexture } from "./texture-kinds";

/** `even` takes the place of a relief that nobody sees. */
const surface = ({ size, map, normalMap }: BakedSurface, even?: Texture | null): Surface => ({
  map: dataTexture(map, size),
  normalMap: even ?? dataTexture(normalMap, size, false),
});

const VARIETY_SIZE = 256;
const SMOKE_SIZE = 128;
const FOLIAGE_KEYS: readonly FoliageKey[] = ["leaf", "leafAutumn", "bough", "grassBlade", "fern", "flora"];

/**
 * Makes every texture of the world, the same at every start; photographs take their place where the game has some.
 * Set the anisotropy first: it cannot be changed afterwards.
 */
export async function makeTextures(quality: Quality, progress?: Progress): Promise<TextureSet> {
  const { textureSize: large, smallTextureSize: small } = renderSettings(quality);
  const set = {} as TextureSet;
  const bakery = new Bakery();
  const surfaces = Object.entries(SURFACES) as [SurfaceKey, (typeof SURFACES)[SurfaceKey]][];
  // The plants take longest, and so come first.
  const plants = bakery.plants(small).then((sheets) => {
    for (const key of FOLIAGE_KEYS) set[key] = sheets ? layeredTexture(sheets[key]) : emptyTexture();
  });
  const even = quality === "baixo" ? dataTexture(new Uint8Array([128, 128, 255, 255]), 1, false) : null;
  let done = 0;
  const making = surfaces.map(async ([key, { large: wide }]) => {
    set[key] = surface(await bakery.bake(key, wide ? large : small), even);
    // Each step that is told has the page laid out and painted anew.
    if (++done % 6 === 0 || done === surfaces.length)
      progress?.(`Forjando texturas… ${Math.round((done / surfaces.length) * 100)}%`);
  });
  const bakeOther = async (name: string, size: number, use: (baked: BakedSurface) => void): Promise<void> =>
    use(await bakery.bake(name, size));
  making.push(
    bakeOther("atlas", large, (baked) => {
      set.atlas = surface(baked);
    }),
    bakeOther("waterN", small, ({ normalMap }) => {
      set.waterN = dataTexture(normalMap, small, false);
    }),
    bakeOther("variety", VARIETY_SIZE, ({ map }) => {
      set.variety = dataTexture(map, VARIETY_SIZE, false);
    }),
    bakeOther("smoke", SMOKE_SIZE, ({ map }) => {
      set.smoke = roundSprite(map, SMOKE_SIZE);
    }),
  );
  set.glow = glowSprite();
  set.pool = poolSprite();
  set.blob = blobSprite();
  await Promise.all([plants, ...making]);
  bakery.close();
  await loadPhotoTextures(set, quality, progress);
  return set;
}
