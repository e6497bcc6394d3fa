import { clamp } from "../../base/numbers";
import { randInt } from "../../base/random";
import { tableOf } from "../../base/table";
import {
  CROP_NODES,
  CROPS,
  FISH,
  HERB_BONUS,
  HERB_BONUS_CHANCE,
  HERB_NODES,
  MATS,
  SEED_DROP,
  TIERS,
} from "../../data/index";
import type { MaterialDef } from "../../data/types";
import type { GatheringSpot } from "../../world/rules/types";
import { coastFish, coastPearlBonus } from "../../world/terrain/regions/coast";

/** What work on a tree, a rock, a herb or the water brings. Each rule draws its chance in a fixed order. */

/** The base tool of a skill that needs one. */
export const GATHER_TOOLS = tableOf<string>()({ lenhador: "machado", mineracao: "picareta", pesca: "vara" });

/** Herbs that ask for skill as a material of their tier does. */
const HERB_MIN = tableOf<number>()({ herb_swamp: 70, herb_ice: 90 });

/** The material of a tree or a rock. */
export function materialOf(node?: Pick<GatheringSpot, "kind" | "wood" | "mat"> | null): MaterialDef | undefined {
  if (node?.kind === "tree") return MATS[node.wood ?? "pinho"];
  return node?.kind === "rock" ? MATS[node.mat ?? "ferro"] : undefined;
}

export function skillOfNode(node: Pick<GatheringSpot, "kind">): string {
  if (node.kind === "tree") return "lenhador";
  return node.kind === "rock" ? "mineracao" : (CROP_NODES[node.kind]?.skill ?? "alquimia");
}

/** Skill below which work on it fails more often, and whether it teaches what is above one's own level. */
export function threshold(node: GatheringSpot | null, fishTier: number): { min: number; teaches: boolean } {
  if (!node) return { min: TIERS[fishTier]?.min ?? 0, teaches: true };
  const min = materialOf(node)?.min ?? HERB_MIN[node.kind];
  return { min: min ?? 0, teaches: min !== undefined };
}

export const successChance = (skill: number, min: number): number => clamp(0.4 + (skill - min) / 80, 0.25, 0.95);

/** Units from a tree or a rock. */
export const materialQty = (skill: number, min: number): number =>
  randInt(1, Math.max(1, 2 + Math.floor((skill - min) / 40)));

/** What came out of one successful cycle: the yield, and what turned up with it. */
export interface Yield {
  id: string;
  qty: number;
  /** A reagent that goes into the bag without a word. */
  bonus?: string;
  /** Seeds, each announced. */
  seeds?: string[];
  /** So seldom that even a full bag takes it. */
  rare?: boolean;
}

const seedOf = (item: string): string | undefined => Object.values(CROPS).find((crop) => crop.item === item)?.seed;

export function cropYield(kind: string): Yield {
  const item = CROP_NODES[kind]?.item ?? "trigo";
  const qty = randInt(1, 3);
  const seed = seedOf(item);
  return seed && Math.random() < SEED_DROP.trigo ? { id: item, qty, seeds: [seed] } : { id: item, qty };
}

export function herbYield(kind: string): Yield {
  const id = HERB_NODES[kind] ?? "erva_vermelha";
  const found: Yield = { id, qty: randInt(1, 2) };
  const seeds: string[] = [];
  if (Math.random() < HERB_BONUS_CHANCE) {
    const bonus = HERB_BONUS[randInt(0, HERB_BONUS.length - 1)];
    if (bonus) found.bonus = bonus;
    const seedling = bonus && seedOf(bonus);
    if (seedling && Math.random() < SEED_DROP.muda) seeds.push(seedling);
  }
  const seed = seedOf(id);
  if (seed && Math.random() < SEED_DROP.erva) seeds.push(seed);
  return seeds.length ? { ...found, seeds } : found;
}

export function waterYield(x: number, z: number, skill: number, tier: number): Yield {
  const u = Math.random();
  const pearls = coastPearlBonus(x, z);
  if (u < 0.01) return { id: skill >= 70 ? "mapa_2" : "mapa_1", qty: 1, rare: true };
  if (u < 0.025 + pearls) return { id: "perola", qty: 1, rare: true };
  if (u < 0.05 + pearls) return { id: "perola_negra", qty: 1 };
  return { id: coastFish(x, z, tier) ?? FISH[tier - 1] ?? "peixe", qty: 1 };
}

const FISH_TIER_WEIGHTS = [1, 0.8, 0.6, 0.45, 0.3];

/** A fish's tier, up to `top`: the lower ones bite more often. */
export function rollFishTier(top: number): number {
  const open = FISH_TIER_WEIGHTS.slice(0, top);
  let r = Math.random() * open.reduce((sum, weight) => sum + weight, 0);
  for (const [i, weight] of open.entries()) {
    r -= weight;
    if (r < 0) return i + 1;
  }
  return top;
}

/** Seconds of one cycle. A tool above the material's tier is quicker. */
export function cycleSeconds(skill: string, node: GatheringSpot | null, toolTier: number): number {
  let base = 1.2;
  if (skill === "pesca") base = 2.2 + Math.random() * 1.2;
  else if (node && CROP_NODES[node.kind]) base = 1.4;
  else if (skill !== "alquimia") base = 1.6 + Math.random() * 0.7;
  const surplus = Math.max(0, (toolTier || 1) - (materialOf(node)?.tier ?? 1));
  return base * Math.max(0.68, 1 - 0.08 * surplus);
}
