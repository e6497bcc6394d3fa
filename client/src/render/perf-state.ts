import { storedOn } from "./settings";
import type { CharSilhouettes, CityLodState, CullingCells, Perf } from "./types";

/**
 * The records through which builders, culling and the drawing passes know each other.
 * Each `on` is a stored switch, read when somebody first asks; writing it wins over storage.
 */
function withSwitch<T extends object>(key: string, record: T, name = "on"): T & { on: boolean } {
  let value: boolean | null = null;
  Object.defineProperty(record, name, {
    enumerable: true,
    configurable: true,
    get() {
      value ??= storedOn(key);
      return value;
    },
    set(on: boolean) {
      value = on;
    },
  });
  return record as T & { on: boolean };
}

/** Groups of static meshes, 48 m wide, that are shown or hidden as a whole. */
export const cells: CullingCells = withSwitch("tessmar_celulas", { list: [] });

/** Edge of a culling cell, metres. */
export const CULL_CELL = 48;

/** Districts made by the city batcher: their silhouettes and far views. */
export const cityLod: CityLodState = withSwitch("tessmar_cidade", {
  proxies: new Set<never>(),
  lods: [],
  lodDist: 60,
  stats: { far: 0 },
});

/** `hidden`: objects left out of the last shadow pass. */
export const shadowCut = withSwitch("tessmar_sombra_corte", { stats: { hidden: 0 } });

/** Simplified black bodies that stand in for characters in the shadow and occlusion passes. */
export const charSilhouettes: CharSilhouettes = withSwitch("tessmar_silhueta", { proxies: new Set<never>() });

/** Whether a character's skinned meshes are merged. */
export const skinMerge = withSwitch("tessmar_merge", {}, "merge") as unknown as { merge: boolean };

export const perf: Perf = {
  frame: 0,
  ready: false,
  cam: { x: 0, y: 0, z: 0 },
  stats: { merged: 0, culled: 0 },
  city: cityLod,
  char: charSilhouettes,
};
