import { renderSettings } from "../settings";
import type { Progress, Quality, Surface, SurfaceKey, TextureSet } from "../types";
import { bakeAtlas } from "./atlas";
import { type BakedSurface, bakePixels, paintPixels } from "./bake";
import { cutoutTexture } from "./cutout";
import { paintFern, paintFrond, paintGrass, paintLeaves, restartFoliage } from "./foliage";
import { ripples, SURFACES, variety } from "./recipes";
import { blobSprite, glowSprite, poolSprite, smokeSprite } from "./sprites";
import { dataTexture } from "./texture-kinds";

const surface = ({ size, map, normalMap }: BakedSurface): Surface => ({
  map: dataTexture(map, size),
  normalMap: dataTexture(normalMap, size, false),
});

const nextTask = (): Promise<void> => new Promise((resolve) => setTimeout(resolve, 0));

/**
 * Makes every texture of the world. Nothing is loaded, and every start gives the same pictures.
 * Set the anisotropy first: it cannot be changed afterwards.
 */
export async function makeTextures(quality: Quality, progress?: Progress): Promise<TextureSet> {
  const { textureSize: large, smallTextureSize: small } = renderSettings(quality);
  const set = {} as TextureSet;
  const entries = Object.entries(SURFACES) as [SurfaceKey, (typeof SURFACES)[SurfaceKey]][];
  for (const [k, [key, { recipe, large: wide, normalStrength }]] of entries.entries()) {
    progress?.(`Forjando texturas… ${Math.round(((k + 1) / entries.length) * 100)}%`);
    await nextTask(); // the loading screen shows the step, and the page stays awake
    set[key] = surface(bakePixels(wide ? large : small, recipe, normalStrength));
  }
  set.waterN = dataTexture(bakePixels(small, ripples, 6).normalMap, small, false);
  set.variety = dataTexture(paintPixels(256, variety).map, 256, false);
  set.atlas = surface(bakeAtlas(large));
  restartFoliage();
  set.leaf = cutoutTexture(small, paintLeaves(95));
  set.leafAutumn = cutoutTexture(small, paintLeaves(40));
  set.frond = cutoutTexture(small, paintFrond);
  set.grassBlade = cutoutTexture(small, paintGrass);
  set.fern = cutoutTexture(small, paintFern);
  set.glow = glowSprite();
  set.smoke = smokeSprite();
  set.pool = poolSprite();
  set.blob = blobSprite();
  return set;
}
