/*
 * Answers where an item comes from by searching the data tables anew at each call. itemSources
 * wraps the item and two lookups, homes and grows, into a Question and hands it to the "from"
 * functions, each of which scans its own tables and returns a list, empty when nothing fits. The
 * caller may swap in the zones and the census of the live world; otherwise the static ones answer.
 * Only the graph of areas is kept between calls, for putting areas in order. The texts built here
 * are plain, not HTML.
 */
import { roundHalfUp } from "../../base/numbers";
import {
  BULK,
  CROP_NODES,
  creatureTier,
  FAM_TIER,
  FISH,
  FISH_CAP,
  HERB_BONUS,
  HERB_BONUS_CHANCE,
  HERB_NODES,
  ITEMS,
  itemTier,
  MATS,
  MONSTERS,
  REAGENTS,
  RECIPES,
  SKIN,
  SPELLS,
  TIERS,
  TREASURE,
  VENDORS,
  vendorPrice,
} from "../../data";
import { CARAVAN_POSTS } from "../../data/caravan-posts";
import type { ItemDef, LootEntry, RecipeDef } from "../../data/types";
import { areaName, BASE_AREA, zoneArea } from "../../world/rules/areas";
import { RESOURCE_CENSUS, type ResourceCensus } from "../../world/rules/resource-census";
import { type WorldGraph, worldGraph } from "../../world/rules/world-graph";
import { allSpawnZones } from "../../world/rules/zones";
import { COAST_FISH } from "../../world/terrain/regions/coast";
import type { SpawnZone } from "../../world/types";

/** Where an item comes from, read from the game's own tables: the book can't tell anything else than the world does. */

export interface GatherSource {
  /** Label of the node: "Veio de Ferro". */
  no: string;
  skill: string;
  min: number;
  tool: string | null;
  tier: number;
  areas: string[];
  nota?: string;
  /** Areas whose rich veins may yield it too. */
  rico?: string[];
}

export interface SkinSource {
  mob: string;
  /** Yield of a body. */
  q: number;
  tier: number;
  areas: string[];
  /** Tier of the blade that it asks for; 0 for any. */
  lamina: number;
}

export type Draw = "" | "reagente" | "pergaminho" | "arma" | "poder";

export interface LootSource {
  mob: string;
  /**
   * Taken from the row of loot as it stands. For a drawn row it is not divided by the size of the
   * list, so it isn't the chance of this very item.
   */
  chance: number;
  /** Least and most. */
  a: number;
  b: number;
  tier: number;
  areas: string[];
  /** The list from which it is drawn; empty when the creature carries this very item. */
  sorteio: Draw;
}

export interface ShopSource {
  vendor: string;
  name: string;
  onde: string;
  preco: number;
  /** Units of one purchase. */
  lote: number;
}

export interface ItemSources {
  coleta: GatherSource[];
  esfolar: SkinSource[];
  saque: LootSource[];
  loja: ShopSource[];
  criar: { r: RecipeDef }[];
  tesouro: { nivel: number }[];
  outro: string[];
}

export interface SourceContext {
  zones?: readonly Pick<SpawnZone, "type" | "region">[];
  censo?: ResourceCensus;
}

/** The map of the world, drawn up once. */
let graph: WorldGraph | undefined;
export const areaNode = (area: string) => {
  graph ??= worldGraph();
  return graph.by[area];
};

const tierText = (area: string): string => areaNode(area)?.tier ?? "?";

/** The home valley first, then by danger. */
const sortAreas = (areas: Iterable<string>): string[] =>
  [...new Set(areas)].sort(
    (a, b) =>
      Number(b === BASE_AREA) - Number(a === BASE_AREA) || tierText(a).localeCompare(tierText(b)) || a.localeCompare(b),
  );

/** What the lists are filled from: the item, and who lives and what grows where. */
interface Question {
  readonly id: string;
  readonly item: ItemDef;
  /** Areas of a creature's zones. */
  homes(mob: string): string[];
  /** Areas where nodes of a key stand: "rock:ferro". */
  grows(key: string): string[];
}

const skillMin = (tier: number): number => TIERS[tier]?.min ?? 0;

/** Ore and logs. The raw hides are skinned. */
function fromNodes({ id, grows }: Question): GatherSource[] {
  const found: GatherSource[] = [];
  for (const [key, mat] of Object.entries(MATS)) {
    // Legacy materials yield no source. With leather ruled out too, what isn't metal is taken for
    // a tree.
    if (!mat || mat.raw !== id || mat.fam === "couro" || mat.legacy) continue;
    const metal = mat.fam === "metal";
    const source: GatherSource = {
      no: `${metal ? "Veio" : "Árvore"} de ${mat.name}`,
      skill: metal ? "mineracao" : "lenhador",
      min: mat.min,
      tool: metal ? "Picareta" : "Machado",
      tier: mat.tier,
      areas: grows(`${metal ? "rock" : "tree"}:${key}`),
    };
    // Rich veins of the metal one tier below may give this one: for tier 3 the entry at index 2 is
    // looked up. Tier 1 has none below it.
    const lower = metal && mat.tier > 1 ? FAM_TIER.metal[mat.tier - 1] : undefined;
    // Areas with the proper vein are already listed and don't count again.
    const rich = lower ? grows(`rock:${lower}`).filter((area) => !source.areas.includes(area)) : [];
    if (rich.length) {
      source.rico = rich;
      source.nota = `veio rico de ${MATS[lower ?? ""]?.name} pode dar ${mat.name} (15%)`;
    }
    found.push(source);
  }
  return found;
}

function fromHerbs({ id, item, grows }: Question): GatherSource[] {
  const found: GatherSource[] = [];
  const tier = itemTier({ id });
  // Herbs and crops are looked up by a census key that ends at the colon, as no material follows.
  for (const [node, herb] of Object.entries(HERB_NODES)) {
    if (herb !== id) continue;
    const no = `Moita de ${item.name}`;
    found.push({ no, skill: "alquimia", min: skillMin(tier), tool: null, tier, areas: grows(`${node}:`) });
  }
  for (const [node, crop] of Object.entries(CROP_NODES)) {
    if (crop?.item !== id) continue;
    found.push({ no: crop.no, skill: crop.skill, min: 0, tool: null, tier, areas: grows(`${node}:`) });
  }
  // A bonus reagent can come from a herb bush of whatever kind, so the areas of all herb nodes are
  // united and sorted.
  if (HERB_BONUS.includes(id))
    found.push({
      no: "Qualquer moita de erva",
      skill: "alquimia",
      min: 0,
      tool: null,
      tier: 1,
      areas: sortAreas(Object.keys(HERB_NODES).flatMap((node) => grows(`${node}:`))),
      nota: `${Math.round(HERB_BONUS_CHANCE * 100)}% de chance de vir junto (um dos ${HERB_BONUS.length} reagentes)`,
    });
  return found;
}

function fromWater({ id }: Question): GatherSource[] {
  const found: GatherSource[] = [];
  const rod = { skill: "pesca", tool: "Vara de pesca" };
  // The place in FISH sets the tier: index 0 is tier 1, and an id that isn't found turns -1 into
  // 0, which skips the block.
  const tier = FISH.indexOf(id) + 1;
  if (tier) {
    // The cap "outras" is for the waters without an entry of their own and must be taken out, or
    // it would be listed as an area.
    const { outras, ...named } = FISH_CAP;
    // A cap of 3 lets in fish of tiers 1 to 3.
    const areas = sortAreas(Object.keys(named).filter((area) => (FISH_CAP[area] ?? 0) >= tier));
    const nota = outras >= tier ? { nota: `e nas demais águas (vale e regiões: até T${outras})` } : {};
    found.push({ no: "Pesca", ...rod, min: skillMin(tier), tier, areas, ...nota });
  }
  for (const [sea, fish] of Object.entries(COAST_FISH)) {
    if (fish !== id) continue;
    const nota = "no mar (no lugar do peixe do mesmo tier)";
    found.push({ no: "Pesca no mar", ...rod, min: skillMin(Number(sea)), tier: Number(sea), areas: ["coast"], nota });
  }
  return found;
}

function fromSkins({ id, item, homes }: Question): SkinSource[] {
  // Only leather asks for a blade, of the item's own tier, or 1 where the item has none.
  const lamina = item.mat && MATS[item.mat]?.fam === "couro" ? (item.tier ?? 1) : 0;
  return Object.entries(SKIN).flatMap(([mob, yields]) => {
    const def = MONSTERS[mob];
    const q = yields?.[id];
    return def && q ? { mob, q, tier: creatureTier(def), areas: homes(mob), lamina } : [];
  });
}

/** How a row of loot gives the item: by its name, from one of the lists, or not at all. */
function drawOf([token]: LootEntry, id: string, item: ItemDef): Draw | null {
  if (token === id) return "";
  if (token === "@reagent") return id in REAGENTS ? "reagente" : null;
  if (token === "@weapon") {
    const ordinary = item.type === "weapon" && !item.rare && !item.tool && id !== "punhos";
    return ordinary ? "arma" : null;
  }
  if (token === "@power") return item.type === "power" && id.startsWith("poder_") ? "poder" : null;
  const [, from, to] = /^@scroll(\d+)-(\d+)$/.exec(token) ?? [];
  const circle = from && item.type === "scroll" ? SPELLS[item.spell ?? ""]?.c : undefined;
  return circle && circle >= Number(from) && circle <= Number(to) ? "pergaminho" : null;
}

function fromLoot({ id, item, homes }: Question): LootSource[] {
  const found: LootSource[] = [];
  for (const [mob, def] of Object.entries(MONSTERS)) {
    if (!def) continue;
    // The key of a creature is added as a row with chance 1, in a new array so that the shared
    // table stays as it is.
    const loot: readonly LootEntry[] = def.key ? [...def.loot, [def.key, 1]] : def.loot;
    for (const row of loot) {
      const sorteio = drawOf(row, id, item);
      // Compared with null and not by truth, because the empty string is a real answer: the
      // creature carries the item itself.
      if (sorteio === null) continue;
      const [, chance, a = 1, b = 1] = row;
      found.push({ mob, chance, a, b, tier: creatureTier(def), areas: homes(mob), sorteio });
    }
  }
  // Plain loot first, then by falling chance and rising tier. The pages show only the first few
  // drawn rows, so this order decides which ones.
  return found.sort(
    (a, b) => Number(a.sorteio !== "") - Number(b.sorteio !== "") || b.chance - a.chance || a.tier - b.tier,
  );
}

function fromShops({ id }: Question): ShopSource[] {
  return Object.entries(VENDORS).flatMap(([vendor, def]) => {
    if (!def) return [];
    // Where the stock doesn't have it, a filhote is quoted at the lowest price in the vendor's
    // farm table.
    const young = id === "filhote" && def.farm ? Math.min(...Object.values(def.farm)) : null;
    const preco = def.stock.includes(id) ? vendorPrice(id, vendor) : young;
    if (preco === null) return [];
    // A vendor without a post is looked up as "vila"; if no caravan post has the name, the area's
    // name stands in, the home area by default.
    const onde = CARAVAN_POSTS[def.post ?? "vila"]?.name ?? areaName(def.post ?? BASE_AREA);
    return { vendor, name: def.name, onde, preco: roundHalfUp(preco), lote: BULK[id] ?? 1 };
  });
}

/** Everything that gives an item; null for what is no item. */
export function itemSources(
  id: string,
  { zones = allSpawnZones(), censo = RESOURCE_CENSUS }: SourceContext = {},
): ItemSources | null {
  const item = ITEMS[id];
  if (!item) return null;
  const question: Question = {
    id,
    item,
    homes: (mob) => sortAreas(zones.filter(({ type }) => type === mob).map(zoneArea)),
    grows: (key) => sortAreas(Object.keys(censo).filter((area) => censo[area]?.includes(key))),
  };
  // Treasure lists metals by material key, so "lingote_ferro" is looked up as "ferro".
  const metal = id.startsWith("lingote_") ? id.slice("lingote_".length) : "";
  return {
    coleta: [...fromNodes(question), ...fromHerbs(question), ...fromWater(question)],
    esfolar: fromSkins(question),
    saque: fromLoot(question),
    loja: fromShops(question),
    criar: RECIPES.filter(({ out }) => out[0] === id).map((r) => ({ r })),
    tesouro: Object.keys(TREASURE)
      .filter((level) => TREASURE[level]?.mats.includes(metal))
      .map((level) => ({ nivel: Number(level) })),
    outro: item.onde ? [item.onde] : [],
  };
}

/**
 * Counts on each property of ItemSources being a list; a property of another kind would break it.
 */
export const hasSource = (sources: ItemSources): boolean =>
  Object.values(sources).some((list: readonly unknown[]) => list.length > 0);
