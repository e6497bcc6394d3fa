/*
 * Two fixed catalogues of rewards, plus one lookup worked out from the first. Skinning a creature
 * type gives item ids with quantities; the lookup follows those ids through the item catalogue to
 * their material, and from there finds how good a blade the carcass needs. No tier is written
 * beside a creature, so changing its leather also changes the blade. The treasure levels are plain
 * data that the lookup does not touch.
 */
import { tableOf } from "../../base/table";
import { ITEMS } from "../items/items";
import { MATS } from "../items/tiers";
import type { Amounts, TreasureDef } from "../types";

/** What a carcass yields to a blade. Creatures without an entry have nothing to skin. */
export const SKIN = tableOf<Amounts>()({
  coelho: { couro: 1, carne_crua: 1 },
  cervo: { couro: 8, carne_crua: 4 },
  cavalo: { couro: 10, carne_crua: 6 },
  bufalo: { couro_grosso: 12, carne_crua: 8 },
  lhama: { couro: 8, carne_crua: 4, tecido: 4 },
  urso_pardo: { couro_grosso: 10, carne_crua: 5 },
  javali: { couro: 4, carne_crua: 3 },
  lobo: { couro_grosso: 4, carne_crua: 2 },
  pantera: { couro_selvagem: 6, carne_crua: 2 },
  corredor: { couro_selvagem: 6, carne_crua: 4, pena: 25 },
  corcel_sombrio: { couro_escamado: 8 },
  caranguejo: { carne_crua: 2 },
  grifo: { couro_draconico: 3, carne_crua: 3 },
  lobo_cinzas: { couro_selvagem: 4, carne_crua: 2 },
  draco_cinza: { couro_selvagem: 7 },
  dragao: { couro_draconico: 12 },
  jacare: { couro_escamado: 6, carne_crua: 4 },
  sapo_gigante: { couro_escamado: 3, carne_crua: 3 },
  serpente_lodo: { couro_escamado: 5 },
  lobo_neve: { couro_escamado: 4, carne_crua: 2 },
  urso_polar: { couro_escamado: 8, carne_crua: 6 },
  dragao_branco: { couro_draconico: 8 },
  lobo_brenhas: { couro_grosso: 4, carne_crua: 2 },
  urso_brenhas: { couro_selvagem: 6, carne_crua: 5 },
  lobo_estepe: { couro_selvagem: 4, carne_crua: 2 },
  lobo_geada: { couro_escamado: 5, carne_crua: 2 },
  boi_geada: { couro_draconico: 4, carne_crua: 6 },
  wyrm_geada: { couro_draconico: 10 },
  galinha: { carne_crua: 1, pena: 3 },
  ovelha: { carne_crua: 3, couro: 2, la: 2 },
  vaca: { carne_crua: 6, couro: 5 },
});

/** Tier of the blade that a carcass asks for: that of its best leather, 0 when it has none. */
export function skinTier(type: string): number {
  // The least leather counts as 1, so a result of 0 stays distinct from the plainest hide.
  let tier = 0;
  // A creature without an entry gives undefined here, and for...in over undefined simply runs no
  // rounds, so the 0 stands.
  for (const id in SKIN[type]) {
    const item = ITEMS[id];
    // Only the leather family counts, so meat, feathers and cloth never raise the tier, and
    // quantities play no part. For pantera, couro_selvagem gives 3 and carne_crua is passed over,
    // so the result is 3.
    if (item?.mat && MATS[item.mat]?.fam === "couro") tier = Math.max(tier, item.tier ?? 1);
  }
  return tier;
}

/** The five levels of treasure maps. */
export const TREASURE = tableOf<TreasureDef>()({
  "1": {
    carto: 0,
    region: null,
    guards: ["esqueleto", "esqueleto"],
    gold: [150, 300],
    scrolls: "@scroll1-3",
    mats: ["ferro", "cobre"],
    gems: [1, 2],
  },
  "2": {
    carto: 30,
    region: null,
    guards: ["esqueleto", "zumbi", "esqueleto"],
    gold: [300, 600],
    scrolls: "@scroll2-5",
    mats: ["cobre"],
    gems: [2, 4],
  },
  "3": {
    carto: 50,
    region: "ash",
    guards: ["troll", "draco_cinza", "lobo_cinzas"],
    gold: [600, 1100],
    scrolls: "@scroll4-6",
    mats: ["bronze"],
    gems: [3, 6],
  },
  "4": {
    carto: 70,
    region: "swamp",
    guards: ["bruxa_pantano", "serpente_lodo", "carnical_brejo"],
    gold: [1000, 1800],
    scrolls: "@scroll5-7",
    mats: ["verita"],
    gems: [4, 8],
    power: 0.35,
  },
  "5": {
    carto: 90,
    region: "ice",
    guards: ["troll_gelo", "elemental_gelo", "ieti"],
    gold: [1800, 3200],
    scrolls: "@scroll6-8",
    mats: ["valorita"],
    gems: [6, 12],
    power: 0.8,
  },
});
