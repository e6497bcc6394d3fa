/*
 * Checks the data catalogue through its public index: the exported names, the sizes of the main
 * tables, the links between tables and some trade rules. The links are gathered by one generator,
 * which walks the tables and yields who mentions an id, where that id should stand and the id
 * itself; a single test then reports the ids that are not found. Importing through the index
 * matters, because the recipes complete the items while they load.
 */
import { expect, test } from "vitest";
import * as data from ".";
import type { CreatureDef, ItemDef, QuestDef, SpellDef, VendorDef } from "./types";

test("the vocabulary is fixed: these names", () => {
  // Sorting makes the order of the exports irrelevant. Types do not exist at run time, so they do
  // not count here.
  expect(Object.keys(data).sort().join(" ")).toBe(NAMES);
  // Has to change together with `NAMES` when an export is added or removed.
  expect(Object.keys(data)).toHaveLength(126);
});

// The counts are exact, so adding or removing an entry means changing its number here too.
test.each([
  ["skills", data.SKILLS, 29],
  ["special moves", data.SPECIALS, 22],
  ["spells", data.SPELLS, 37],
  ["materials", data.MATS, 16],
  ["items", data.ITEMS, 291],
  ["recipes", data.RECIPES, 199],
  ["vendors", data.VENDORS, 16],
  ["contracts", data.QUESTS, 26],
  ["creatures", data.MONSTERS, 81],
  ["carcasses", data.SKIN, 31],
])("%s: all of them, and no entry from a prototype", (_, table, count) => {
  expect(Object.keys(table)).toHaveLength(count);
  // The link test looks ids up with `in`, which also finds inherited names; in a plain object an
  // id like "constructor" would pass as existing. Arrays are exempt, since they inherit a
  // constructor anyway.
  if (!Array.isArray(table)) expect((table as { constructor?: unknown }).constructor).toBeUndefined();
});

/** Every mention of another table's entry: who mentions it, in which table it stands, its id. */
function* references(): Generator<[who: string, where: object, id: string]> {
  const { ITEMS, MONSTERS, MATS, SKILLS, SPELLS, SPECIALS, STATIONS, REAGENTS } = data;
  // Pairs one mentioner and one table with several ids. An empty list yields nothing, which is why
  // optional fields fall back to `[]`.
  const each = (who: string, where: object, ids: Iterable<string>) =>
    [...ids].map((id): [string, object, string] => [who, where, id]);

  for (const [id, item] of Object.entries<ItemDef>(ITEMS)) {
    if (item.mat) yield [id, MATS, item.mat];
    if (item.skill) yield [id, SKILLS, item.skill];
    if (item.spell) yield [id, SPELLS, item.spell];
    if (item.ammo) yield [id, ITEMS, item.ammo];
    if (item.ammoOf) yield [id, ITEMS, item.ammoOf];
    if (item.iconOf) yield [id, ITEMS, item.iconOf];
    yield* each(id, SPECIALS, item.specials ?? []);
  }
  // Walking the values loses the material's id, so its display name stands as the mentioner.
  for (const mat of Object.values(MATS)) yield* each(mat.name, ITEMS, [mat.raw, mat.ref]);
  for (const [id, spell] of Object.entries<SpellDef>(SPELLS)) {
    yield* each(id, REAGENTS, Object.keys(spell.regs));
    // Every spell needs a scroll item named after it, as curar needs perg_curar, and its reagents
    // must exist as items besides being in `REAGENTS`.
    yield* each(id, ITEMS, [`perg_${id}`, ...Object.keys(spell.regs)]);
    yield* each(id, MONSTERS, spell.creature ?? []);
  }
  for (const recipe of data.RECIPES) {
    yield* each(recipe.id, ITEMS, [...Object.keys(recipe.in), recipe.out[0]]);
    yield [recipe.id, STATIONS, recipe.station];
    yield [recipe.id, SKILLS, recipe.skill];
    if (recipe.needSpell) yield [recipe.id, SPELLS, recipe.needSpell];
  }
  for (const [id, vendor] of Object.entries<VendorDef>(data.VENDORS)) {
    yield* each(id, ITEMS, [...vendor.stock, ...Object.keys(vendor.buyMult ?? {})]);
    yield* each(id, MONSTERS, Object.keys(vendor.pets ?? {}));
    yield* each(id, data.FARM, Object.keys(vendor.farm ?? {}));
  }
  yield* each("BULK", ITEMS, Object.keys(data.BULK));
  yield* each("FISH", ITEMS, data.FISH);
  yield* each("herbs", ITEMS, [...Object.values<string>(data.HERB_NODES), ...data.HERB_BONUS]);
  for (const [id, quest] of Object.entries<QuestDef>(data.QUESTS)) {
    yield* each(id, MONSTERS, quest.targets ?? []);
    // Both fields are optional. Without the filter, a quest lacking one would be reported for an
    // item called "undefined".
    yield* each(
      id,
      ITEMS,
      [quest.item_id, quest.item?.[0]].filter((item) => item !== undefined),
    );
  }
  for (const [id, def] of Object.entries<CreatureDef>(MONSTERS)) {
    // `magic` may be one id or a list; wrapping and flattening turns both into a flat list.
    yield* each(id, SPELLS, [def.magic ?? []].flat());
    // Loot names that begin with "@" are not item ids and are left out of the lookup.
    yield* each(
      id,
      ITEMS,
      def.loot.map(([item]) => item).filter((item) => item[0] !== "@"),
    );
    if (def.key) yield [id, ITEMS, def.key];
  }
  for (const [id, spoils] of Object.entries(data.SKIN)) {
    yield [`skin of ${id}`, MONSTERS, id];
    yield* each(`skin of ${id}`, ITEMS, Object.keys(spoils));
  }
  for (const [level, treasure] of Object.entries(data.TREASURE)) {
    yield* each(`treasure ${level}`, MONSTERS, treasure.guards);
    yield* each(`treasure ${level}`, MATS, treasure.mats);
    // Each treasure level requires its own map item, named by the level's key.
    yield [`treasure ${level}`, ITEMS, `mapa_${level}`];
  }
  for (const [id, crop] of Object.entries(data.CROPS)) {
    yield* each(id, ITEMS, [crop.seed, crop.item]);
    yield [id, SKILLS, crop.skill];
  }
  for (const [id, animal] of Object.entries(data.FARM)) {
    yield [`farm ${id}`, MONSTERS, id];
    yield* each(`farm ${id}`, ITEMS, Object.keys(animal.prod ?? {}));
  }
  for (const [id, station] of Object.entries(data.ISLAND_STATIONS)) {
    yield [`island ${id}`, STATIONS, id];
    yield* each(`island ${id}`, ITEMS, Object.keys(station.in));
  }
}

test("whatever a table mentions exists", () => {
  const lost = [...references()].filter(([, where, id]) => !(id in where));
  // Comparing the list of misses with an empty one makes a failure print every broken link, in the
  // form "curar: perg_curar".
  expect(lost.map(([who, , id]) => `${who}: ${id}`)).toEqual([]);
});

test("craft orders ask for what somebody can make, and vendors sell nothing for free", () => {
  // Only the first element of `out`, the item id, counts as made.
  const made = new Set(data.RECIPES.map((recipe) => recipe.out[0]));
  // The quest's id stands on both sides of the comparison just so that a failure names the quest.
  for (const [id, quest] of Object.entries<QuestDef>(data.QUESTS))
    if (quest.kind === "craft") expect([id, made.has(quest.item_id!)]).toEqual([id, true]);
  // A missing price fails as well as a price of zero, because `undefined > 0` is false; the `!`
  // merely quiets the type checker.
  for (const [id, vendor] of Object.entries<VendorDef>(data.VENDORS))
    for (const item of vendor.stock) expect([id, item, data.vendorPrice(item, id)! > 0]).toEqual([id, item, true]);
});

/**
 * Must be in the order of the default sort, by character code: capitals before small letters, and
 * "S" before "_", hence CROPS before CROP_NODES. Each part but the last ends in a space, so that
 * the joined text matches. The constant may stand below the tests because their callbacks run
 * after the module has loaded.
 */
const NAMES =
  "ACTIVE_SKILLS ARMOR_STR ARMOR_TYPES BAG_SLOTS BANK_SLOTS BIG_ARMOR BODY_FRONT BONUS_SLOTS BULK CIRCLE_MANA " +
  "CIRCLE_MIN CIRCLE_NAMES CRAFT_TOOL CROPS CROP_NODES CROP_RULE DURA FAM_TIER FARM FARM_RULE FISH FISH_CAP " +
  "GEAR_TYPES GM_STAT_MAX HERB_BONUS HERB_BONUS_CHANCE HERB_NODES INST_GCD ISLAND_STATIONS ISLAND_STATION_REFUND " +
  "ITEMS ITEM_STAT_MAX MATS MAT_KEYS MAX_FOLLOWERS MEAL_SWAP MELEE_MANA MONSTERS PACK_GRACE PACK_R PACK_R2 " +
  "PERM_STAT_MAX PET_STOW_S POWER_GROUPS PVP PVP_LUTA QUESTS QUEST_DELIVER_ITEMS QUEST_MAX_ACTIVE QUEST_OFFERS " +
  "QUEST_REFRESH REAGENTS REAGENT_PRICE RECIPES RED_GOLD RED_RICH REPAIR_SKILL RIPOSTE_CD ROMAN SAL_CINZA " +
  "SEED_CROP SEED_DROP SKILLS SKILL_CAP_TOTAL SKILL_DESC SKILL_GAIN SKILL_MAX SKILL_RANKS SKILL_STEP SKILL_TRAIN " +
  "SKIN SPECIALS SPECIAL_REQ SPELLS START STATIONS STAT_CAP_TOTAL STAT_LABEL STAT_MAX STYLE_NAMES TEMPLATES TIERS " +
  "TIER_ARMOR TIER_ARMOR_MULT TIER_DMG TIER_MAT_MULT TOOL_NAMES TREASURE VENDORS bardaOk bardaStats bodyFront " +
  "carryMax cleanFilhote cleanPetStack creatureTier duraCur duraMax equipReq hasDura itemName itemTier itemWeight " +
  "matGear mealOf mobReach npcRepairCost packBonus petWeight pieceArmor playerTitle powerPool questDanger " +
  "questTierOf recipeFor repairStation rollGearMat sellPrice sellUnit skillTier skinTier spellDesc spellTier " +
  "toolId vendorPrice vendorSellMult";
