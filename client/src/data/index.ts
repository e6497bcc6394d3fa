// The catalogue's public vocabulary: exactly these names.
// Whoever wants items, materials or recipes takes them from here: the recipes complete the items while they load.
// Types, and what has no name here, are imported by their own path.

export { BODY_FRONT, bodyFront, MONSTERS, mobReach } from "./creatures";
export {
  ACTIVE_SKILLS,
  carryMax,
  GM_STAT_MAX,
  ITEM_STAT_MAX,
  PERM_STAT_MAX,
  playerTitle,
  SKILL_CAP_TOTAL,
  SKILL_DESC,
  SKILL_GAIN,
  SKILL_MAX,
  SKILL_RANKS,
  SKILL_STEP,
  SKILL_TRAIN,
  SKILLS,
  START,
  STAT_CAP_TOTAL,
  STAT_LABEL,
  STAT_MAX,
} from "./hero/skills";
export { INST_GCD, MELEE_MANA, PVP, PVP_LUTA, RIPOSTE_CD, SPECIAL_REQ, SPECIALS } from "./hero/specials";
export {
  CIRCLE_MANA,
  CIRCLE_MIN,
  CIRCLE_NAMES,
  REAGENT_PRICE,
  REAGENTS,
  SPELLS,
  spellDesc,
  spellTier,
} from "./hero/spells";
export { STYLE_NAMES, TEMPLATES } from "./hero/templates";
export {
  CROP_RULE,
  CROPS,
  FARM,
  FARM_RULE,
  ISLAND_STATION_REFUND,
  ISLAND_STATIONS,
  SEED_CROP,
  SEED_DROP,
} from "./island";
export {
  CROP_NODES,
  FISH,
  FISH_CAP,
  HERB_BONUS,
  HERB_BONUS_CHANCE,
  HERB_NODES,
  RED_GOLD,
  RED_RICH,
  SAL_CINZA,
  TOOL_NAMES,
  toolId,
} from "./items/gathering";
export {
  BAG_SLOTS,
  BANK_SLOTS,
  creatureTier,
  DURA,
  duraCur,
  duraMax,
  equipReq,
  hasDura,
  itemName,
  itemTier,
  itemWeight,
  matGear,
  npcRepairCost,
  petWeight,
  pieceArmor,
  REPAIR_SKILL,
  rollGearMat,
  sellPrice,
  sellUnit,
} from "./items/item-rules";
export { ITEMS, POWER_GROUPS, powerPool } from "./items/items";
export { MEAL_SWAP, mealOf } from "./items/meals";
export {
  ARMOR_STR,
  ARMOR_TYPES,
  BIG_ARMOR,
  BONUS_SLOTS,
  FAM_TIER,
  GEAR_TYPES,
  MAT_KEYS,
  MATS,
  ROMAN,
  skillTier,
  TIER_ARMOR,
  TIER_ARMOR_MULT,
  TIER_DMG,
  TIER_MAT_MULT,
  TIERS,
} from "./items/tiers";
export {
  bardaOk,
  bardaStats,
  cleanFilhote,
  cleanPetStack,
  MAX_FOLLOWERS,
  PACK_GRACE,
  PACK_R,
  PACK_R2,
  PET_STOW_S,
  packBonus,
} from "./pets";
export {
  QUEST_DELIVER_ITEMS,
  QUEST_MAX_ACTIVE,
  QUEST_OFFERS,
  QUEST_REFRESH,
  QUESTS,
  questDanger,
  questTierOf,
} from "./trade/contracts";
export { RECIPES, recipeFor, repairStation } from "./trade/recipes";
export { SKIN, skinTier, TREASURE } from "./trade/spoils";
export { CRAFT_TOOL, STATIONS } from "./trade/stations";
export { BULK, VENDORS, vendorPrice, vendorSellMult } from "./trade/vendors";
