/*
 * Finds the function that bakes a name and runs it at the size asked for. Entries from `SURFACES`
 * close over their recipe and settings; those written out after them would replace a surface of
 * the same name.
 */
import { bakeAtlas } from "./atlas";
import { type BakedSurface, bakePixels, paintPixels } from "./bake";
import { SURFACES, variety } from "./recipes";
import { bakeRipples } from "./ripples";
import { bakeSmoke } from "./smoke";

/** Everything that is baked, by name: the surfaces, and what the waters, the ground and bodies read besides. */
const BAKERS: { readonly [name: string]: (size: number) => BakedSurface } = {
  ...Object.fromEntries(
    Object.entries(SURFACES).map(([key, { recipe, normalStrength, tall }]) => [
      key,
      (size: number) => bakePixels(size, recipe, normalStrength, tall),
    ]),
  ),
  waterN: bakeRipples,
  // Only colours are wanted here, so the normal map has no bytes.
  variety: (size) => ({ size, map: paintPixels(size, variety).map, normalMap: new Uint8Array(0) }),
  atlas: bakeAtlas,
  smoke: bakeSmoke,
};

export interface BakeJob {
  name: string;
  size: number;
}

export function bakeByName({ name, size }: BakeJob): BakedSurface {
  const baker = BAKERS[name];
  if (!baker) throw new Error(`nobody bakes "${name}"`);
  return baker(size);
}
