/*
 * Checks the finished recipe list and the items tied to it: what a recipe costs in a chosen
 * material, where recipes stand in the list, which gear belongs to which material family and what
 * jewels and cloaks are worth. The costs go through recipeFor, while the other figures are read
 * straight from the shared tables.
 */
import { expect, test } from "vitest";
import { ITEMS, MAT_KEYS, RECIPES, recipeFor, SPELLS } from "..";
import type { Amounts } from "../types";

const recipe = (id: string) => RECIPES.find((r) => r.id === id)!;

// Higher materials need more: 18 ingots become 23 in verita, from 22.5, and 27 in valorita. A
// material that doesn't suit the recipe, such as teixo for r_peit or an unknown name, falls back
// to the basic cost at tier 1.
test.each<[id: string, material: string | undefined, ins: Amounts, diff: number, tier: number]>([
  ["r_larga", undefined, { lingote_ferro: 10 }, 25, 1],
  ["r_peit", "bronze", { lingote_bronze: 18 }, 65, 3],
  ["r_peit", "verita", { lingote_verita: 23 }, 75, 4],
  ["r_peit", "valorita", { lingote_valorita: 27 }, 95, 5],
  ["r_peit", "ouro", { lingote_ouro: 18 }, 65, 3],
  ["r_peit", "teixo", { lingote_ferro: 18 }, 60, 1],
  ["r_peit", "constructor", { lingote_ferro: 18 }, 60, 1],
  ["r_mcrav", "cobre", { lingote_cobre: 10, couro: 2 }, 55, 2],
  ["r_arco", "teixo", { tabua_teixo: 10 }, 75, 4],
  ["r_bestap", "ebano", { tabua_ebano: 21, lingote_ferro: 4 }, 95, 5],
  ["r_gibao", "couro", { couro: 10 }, 30, 1],
  ["r_vip", "ebano", { tabua: 1, pena: 1, lingote_ferro: 1 }, 55, 1],
  ["r_mferr", "valorita", { lingote_ferro: 4 }, 0, 1],
  ["r_pic_3", "valorita", { lingote_cobre: 6, tabua_carvalho: 2 }, 40, 2],
  ["r_grim_2", undefined, { pergaminho_branco: 8, couro: 3 }, 10, 1],
  ["r_grim_5", undefined, { pergaminho_branco: 20, couro_escamado: 3, perola: 2 }, 80, 4],
  ["r_colar_5", "cobre", { lingote_valorita: 3, amago_valorita: 1 }, 90, 5],
  ["r_manto_des_1", undefined, { tecido: 8, couro: 2 }, 0, 1],
  ["r_l_ouro", undefined, { minerio_ouro: 2 }, 50, 1],
  ["r_tab_ebano", undefined, { tora_ebano: 1 }, 90, 1],
  ["i_ressurreicao", undefined, { pergaminho_branco: 1, musgo_sangue: 1, ginseng: 1, alho: 1 }, 95, 5],
])("%s in %s", (id, material, ins, diff, tier) => {
  const cost = recipeFor(recipe(id), material);
  expect(cost).toEqual({ ins, diff, tier });
  // toEqual ignores the order of keys, so the order needs this check of its own.
  expect(Object.keys(cost.ins)).toEqual(Object.keys(ins)); // the player reads them in this order
});

test("the list keeps its order, and no id comes twice", () => {
  const ids = RECIPES.map((r) => r.id);
  expect(new Set(ids).size).toBe(ids.length);
  // Each number is the index where a group begins or ends. The 28 smithing rows after index 6 put
  // r_tab at 34.
  const joints = { r_l_ferro: 0, r_adaga: 6, r_tab: 34, r_tab_ebano: 38, r_band: 54, r_pa: 62, r_pv: 87, r_mach: 98 };
  const later = { r_pic_2: 100, r_grim_5: 127, r_anel_for_1: 128, r_manto_int_5: 157, c_carta_local: 158 };
  for (const [id, at] of Object.entries({ ...joints, ...later })) expect([id, ids.indexOf(id)]).toEqual([id, at]);
  // The scrolls fill the list from index 162 to its end, one for each spell in the order of
  // SPELLS, so a recipe added behind them fails here.
  expect(ids.slice(162)).toEqual(Object.keys(SPELLS).map((id) => `i_${id}`));
});

test("gear knows its family, and every better material of it exists", () => {
  const count = (fam: string) => RECIPES.filter((r) => r.fam === fam).length;
  expect([count("metal"), count("madeira"), count("couro")]).toEqual([26, 10, 6]);
  // Every metal recipe is tried with every material, also those of other families, and no input
  // may be an id without an item.
  for (const r of RECIPES.filter((r) => r.metal))
    for (const metal of MAT_KEYS)
      for (const id of Object.keys(recipeFor(r, metal).ins)) expect([r.id, id in ITEMS]).toEqual([r.id, true]);
  // The last three have no family and so must give undefined.
  const families = ["peitoral", "besta", "gibao_couro", "barda", "martelo_ferreiro", "lanca", "flecha_farpada"];
  expect(families.map((id) => ITEMS[id]?.fam)).toEqual([
    "metal",
    "madeira",
    "couro",
    "metal",
    ...Array(3).fill(undefined),
  ]);
});

test("jewels and cloaks sell for what went into them", () => {
  // One row for each tier, with ring, necklace and cloak in that order. A missing item would show
  // as undefined in its place.
  const worth = [1, 2, 3, 4, 5].map((t) =>
    ["anel_des", "colar", "manto_int"].map((id) => ITEMS[`${id}_${t}`]?.matSell),
  );
  expect(worth).toEqual([
    [6, 9, 12],
    [18, 27, 20],
    [78, 87, 32],
    [174, 186, 58],
    [482, 498, 152],
  ]);
});
