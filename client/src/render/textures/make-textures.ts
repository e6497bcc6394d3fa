import { renderSettings } from "../settings";
import type { Progress, Quality, Surface, SurfaceKey, TextureSet } from "../types";
import { bakeAtlas } from "./atlas";
import { type BakedSurface, bakePixels, paintPixels } from "./bake";
import { cutoutTexture } from "./cutout";
import { paintFern, paintFrond, paintGrass, paintLeaves, restartFoliage } from "./foliage";
import { ripples, SURFACES, variety } from "./recipes";
import { blobSprite, glowSprite, poolSprite, smokeSprite } from "./sprites";
import { dataTexture } from "./texture-kinds";

/** Milliseconds that each texture took, in the order of making. For reports. */
export const textureTimes: Record<string, number> = {};

function timed<T>(name: string, make: () => T): T {
  const start = performance.now();
  const made = make();
  textureTimes[name] = performance.now() - start;
  return made;
}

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
    set[key] = timed(key, () => surface(bakePixels(wide ? large : small, recipe, normalStrength)));
  }
  set.waterN = timed("waterN", () => dataTexture(bakePixels(small, ripples, 6).normalMap, small, false));
  set.variety = timed("variety", () => dataTexture(paintPixels(256, variety).map, 256, false));
  set.atlas = timed("atlas", () => surface(bakeAtlas(large)));
  restartFoliage();
  set.leaf = timed("leaf", () => cutoutTexture(small, paintLeaves(95)));
  set.leafAutumn = timed("leafAutumn", () => cutoutTexture(small, paintLeaves(40)));
  set.frond = timed("frond", () => cutoutTexture(small, paintFrond));
  set.grassBlade = timed("grassBlade", () => cutoutTexture(small, paintGrass));
  set.fern = timed("fern", () => cutoutTexture(small, paintFern));
  set.glow = timed("glow", glowSprite);
  set.smoke = timed("smoke", () => smokeSprite());
  set.pool = timed("pool", poolSprite);
  set.blob = timed("blob", blobSprite);
  return set;
}
