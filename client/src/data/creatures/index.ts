import { table } from "../../base/table";
import type { CreatureDef } from "../types";
import { ANIMALS } from "./animals";
import { ASH_AND_SWAMP } from "./ash-and-swamp";
import { CANYON_AND_STEPPE } from "./canyon-and-steppe";
import { COAST_AND_WOODS } from "./coast-and-woods";
import { FROST } from "./frost";
import { ICE_AND_CRYPTS } from "./ice-and-crypts";
import { VALLEY_MONSTERS } from "./valley";

const ALL = {
  ...ANIMALS,
  ...VALLEY_MONSTERS,
  ...ASH_AND_SWAMP,
  ...ICE_AND_CRYPTS,
  ...COAST_AND_WOODS,
  ...CANYON_AND_STEPPE,
  ...FROST,
};

/** Every kind of creature. The order is the order of listings and of picks by index. */
export const MONSTERS = table<keyof typeof ALL, CreatureDef>(ALL);

/** Metres from a body's centre to its front, by model and before scaling. Other models: `DEFAULT_FRONT`. */
export const BODY_FRONT = table({
  rabbit: 0.2,
  deer: 0.8,
  horse: 1.3,
  llama: 0.85,
  bear: 0.85,
  wolf: 0.8,
  panther: 0.8,
  ema: 1,
  nightmare: 1.3,
  crab: 0.3,
  spider: 1.2,
  dragon: 1.95,
  warhorse: 1.3,
  buffalo: 1.35,
  lobo_cinzas: 0.8,
  draco_cinza: 3,
  jacare: 2,
  sapo: 1.2,
  serpente: 2.8,
  griffin: 1.26,
  galinha: 0.19,
  ovelha: 0.68,
  vaca: 1.37,
});
const DEFAULT_FRONT = 0.4;

/** Metres from the creature's centre to its snout, at its own scale. */
export function bodyFront(def?: Pick<CreatureDef, "model" | "scale"> | null): number {
  return ((def && BODY_FRONT[def.model]) ?? DEFAULT_FRONT) * (def?.scale || 1);
}

/** Half the width of the models that are broader than a man, without their wings; before scaling, metres. */
const BODY_SIDE = table({
  buffalo: 0.62,
  crab: 0.75,
  spider: 0.85,
  dragon: 0.75,
  draco_cinza: 1.4,
  sapo: 0.6,
  troll: 0.6,
  golem_basalto: 0.75,
  ieti: 0.8,
  elemental_gelo: 0.85,
  fire_elemental: 0.6,
});

/** Metres from the creature's middle to its flank, at its own scale; 0 for whoever is as slim as a man. */
export const bodySide = (def: Pick<CreatureDef, "model" | "scale">): number =>
  (BODY_SIDE[def.model] ?? 0) * (def.scale || 1);

/**
 * How far from its centre a creature hits a target whose own radius is `margin`, in metres.
 * A long body strikes from where its snout is, not from its middle.
 */
export function mobReach(def?: Pick<CreatureDef, "model" | "scale" | "range"> | null, margin = 0.45): number {
  return Math.max((def?.range || 1.5) + margin, bodyFront(def) + 0.8);
}
