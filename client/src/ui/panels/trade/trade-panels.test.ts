/*
 * Checks the rules behind the trade panels without drawing one: how a tapped row finds its goods
 * again, what a recipe card tells, and how recipes and goods are grouped and ordered. The recipes,
 * stations and items are the real data tables, while a small made-up `Crafter` stands for the
 * player. A change of game data can therefore break an expectation here as well as a change of
 * code.
 */
import { expect, test } from "vitest";
import { STATIONS } from "../../../data";
import type { ItemStack } from "../../../data/types";
import type { Crafter } from "../../../game/rules/crafting";
import {
  CRAFT_TABS,
  craftTab,
  lackText,
  PLAIN,
  recipeCard,
  stationMaterials,
  stationRecipes,
  workOrder,
} from "./recipe-cards";
import { shownStacks } from "./shown-goods";
import { goodsGroup } from "./vendor";

const stack = (id: string, qty = 1): ItemStack => ({ id, qty });

test("a row stands for the goods it showed, wherever the bag has moved them", () => {
  let inv = [stack("tora", 3), stack("adaga"), stack("adaga"), stack("couro", 2)];
  const placeOf = shownStacks(() => inv);
  expect([placeOf("2"), placeOf("3")]).toEqual([2, 3]);
  // The stack object stays the same when its quantity changes, and identity is what `shownStacks`
  // looks for.
  inv[3]!.qty = 1; // it shrank
  // Rows 2 and 3 move to places 0 and 1. Row 9 was never shown, so it answers −1 like those that
  // went.
  inv.splice(0, 2); // others went
  expect([placeOf("0"), placeOf("1"), placeOf("2"), placeOf("3"), placeOf("9")]).toEqual([-1, -1, 0, 1, -1]);
  // `placeOf` reads `inv` anew at each call, so it sees the new array, but no copy is the object
  // that was shown.
  inv = inv.map((one) => ({ ...one })); // sorted: every stack is a copy
  expect(placeOf("2")).toBe(-1);
});

const pauper: Crafter = {
  skill: () => 40,
  countItem: (id) => (id === "lingote_cobre" ? 2 : 0),
  toolTier: () => 1,
  knows: () => false,
  state: { mana: 0 },
};

test("every recipe of every station has a named tab and a card that says what is missing", () => {
  // `PLAIN` is added because a station without a family offers no materials and would otherwise go
  // untested.
  for (const station of Object.keys(STATIONS))
    for (const material of [...stationMaterials(station, () => 1), PLAIN])
      for (const recipe of stationRecipes(station, material)) {
        expect(CRAFT_TABS[craftTab(recipe)], recipe.id).toBeDefined();
        const { lacks, name, stats } = recipeCard(recipe, material, pauper);
        const text = [name, ...stats, ...lacks.map(lackText)].join();
        expect(lacks.length, recipe.id).toBeGreaterThan(0);
        expect(text).not.toMatch(/undefined|NaN/);
      }
});

test("a copper dagger says that hammer and ingots are missing", () => {
  const dagger = stationRecipes("bigorna", "cobre").find(({ id }) => id === "r_adaga")!;
  const card = recipeCard(dagger, "cobre", pauper);
  expect([card.name, card.gain, card.tool]).toEqual([
    "Adaga de Cobre",
    "+8% dano",
    { tool: "ferraria", tier: 2, has: false },
  ]);
  // The dagger takes 3 ingots and the pauper has 2, so the card names only the 1 still to get.
  expect(card.lacks.map(lackText)).toEqual(["1 Lingote de Cobre", "Martelo de Ferreiro T2"]);
});

test("a station shows first what can be made now, and the ways to one dish side by side", () => {
  const cook: Crafter = { ...pauper, countItem: (id) => (["peixe_grande", "truta", "erva_azul"].includes(id) ? 9 : 0) };
  const fish = stationRecipes("fogueira", PLAIN).filter((recipe) => craftTab(recipe) === "peixe");
  const cards = workOrder(fish.map((recipe) => recipeCard(recipe, PLAIN, cook)));
  const told = cards.map(({ product, lacks }) => `${product.id} ${lacks.length ? "-" : "+"}`);
  // Rank is the place where a product first appears, plus the number of products when something is
  // lacking. So `peixe_assado` leads both parts.
  expect(told.slice(0, 6)).toEqual([
    ...["peixe_assado +", "peixe_assado +", "truta_ervas +"],
    ...["peixe_assado -", "peixe_assado -", "caldo_brejo -"],
  ]);
});

test("the anvil works gold while there is some", () => {
  expect(stationMaterials("bigorna", () => 0)).toHaveLength(5);
  expect(stationMaterials("bigorna", () => 1).at(-1)).toBe("ouro");
  expect(stationMaterials("fogueira", () => 1)).toEqual([]);
});

test("goods for sale lie in sensible groups", () => {
  // `constructor` is a name that plain objects inherit; it must end in "out" like the unknown
  // `nada`.
  const cases = { adaga: "wpn", picareta: "tool", tocha: "tool", grimorio: "book", ginseng: "reg", flecha: "mat" };
  for (const [id, group] of Object.entries({ ...cases, perg_curar: "p1", nada: "out", constructor: "out" }))
    expect([id, goodsGroup(id)]).toEqual([id, group]);
});
