import { renderSettings } from "../settings";
import type { Progress, Quality, Surface, SurfaceKey, TextureSet } from "../types";
import type { BakedSurface } from "./bake";
import { Bakery } from "./bakery";
import { cutoutTexture } from "./cutout";
import { paintFern, paintFrond, paintGrass, paintLeaves, restartFoliage } from "./foliage";
import { SURFACES } from "./recipes";
import { blobSprite, glowSprite, poolSprite, smokeSprite } from "./sprites";
import { dataTexture } from "./texture-kinds";

const surface = ({ size, map, normalMap }: BakedSurface): Surface => ({
  map: dataTexture(map, size),
  normalMap: dataTexture(normalMap, size, false),
});

const VARIETY_SIZE = 256;

/**
 * Makes every texture of the world. Nothing is loaded, and every start gives the same pictures.
 * Set the anisotropy first: it cannot be changed afterwards.
 */
export async function makeTextures(quality: Quality, progress?: Progress): Promise<TextureSet> {
  const { textureSize: large, smallTextureSize: small } = renderSettings(quality);
  const set = {} as TextureSet;
  const bakery = new Bakery();
  const surfaces = Object.entries(SURFACES) as [SurfaceKey, (typeof SURFACES)[SurfaceKey]][];
  let done = 0;
  const making: Promise<void>[] = surfaces.map(async ([key, { large: wide }]) => {
    set[key] = surface(await bakery.bake(key, wide ? large : small));
    progress?.(`Forjando texturas… ${Math.round((++done / surfaces.length) * 100)}%`);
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
  );
  // Painted while the others bake, always in this order: the leaves share one source of chance.
  restartFoliage();
  for (const [key, painter] of [
    ["leaf", paintLeaves(95)],
    ["leafAutumn", paintLeaves(40)],
    ["frond", paintFrond],
    ["grassBlade", paintGrass],
    ["fern", paintFern],
  ] as const) {
    const cut = cutoutTexture(bakery, small, painter);
    making.push(
      cut.then((texture) => {
        set[key] = texture;
      }),
    );
  }
  set.glow = glowSprite();
  set.smoke = smokeSprite();
  set.pool = poolSprite();
  set.blob = blobSprite();
  await Promise.all(making);
  bakery.close();
  return set;
}
