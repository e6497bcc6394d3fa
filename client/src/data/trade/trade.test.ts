/*
 * Pins the numbers that the trade tables and their lookups must give: purchase prices, selling
 * factors, contract tiers and blade tiers. Names such as "constructor" check that properties
 * inherited by plain objects never pass for entries.
 */
import { expect, test } from "vitest";
import { QUEST_DELIVER_ITEMS, QUESTS, questDanger, questTierOf } from "./contracts";
import { skinTier } from "./spoils";
import { vendorPrice, vendorSellMult } from "./vendors";

// The potion's base is 30, so Odete's 1.25 makes 37.5 and rounds up to 38.
test.each([
  ["perola_negra", "selene", 20], // ten of them
  ["pocao_vida", "odete", 38],
  ["pocao_vida", "tome", 45],
  ["pocao_vida", "ivar", 53],
  ["bandagem", "ivar", 35],
  ["arco", "galdino", 104], // 90 × 1.15 lies a hair under the half
  ["pocao_vida", "ninguem", 30],
  ["pocao_vida", "constructor", 30],
  ["nada", "tobias", null],
  ["constructor", "tobias", null],
])("%s costs at %s: %s", (item, vendor, gold) => {
  expect(vendorPrice(item, vendor)).toBe(gold);
});

test("vendors pay more for what they need, and only they do", () => {
  expect(vendorSellMult("raiz_brejo", "tome")).toBe(1.2);
  expect(vendorSellMult("raiz_brejo", "tobias")).toBe(1);
  expect(vendorSellMult("constructor", "tome")).toBe(1);
  expect(vendorSellMult("raiz_brejo")).toBe(1);
});

// A lone first argument reaches tier 2 at exactly 50, not at 49.9. The second can raise the tier
// by itself: 0 with 6000 gives 5.
test.each([
  [1, [49.9]],
  [2, [50]],
  [3, [75]],
  [4, [100]],
  [5, [125]],
  [1, [-40, -900]],
  [2, [0, 1500]],
  [5, [0, 6000]],
  [3, [60, 0, "craft"]],
  [5, [150, 9999, "craft"]],
] as [number, Parameters<typeof questTierOf>][])("contracts up to tier %d are offered for %j", (tier, args) => {
  expect(questTierOf(...args)).toBe(tier);
});

test("the danger of a hunt is that of its strongest target", () => {
  const danger = Object.fromEntries(Object.entries(QUESTS).map(([id, quest]) => [id, questDanger(quest)]));
  expect(danger).toMatchObject({ goblins: 1, lobos: 1, aranhas: 2, mortos: 2, orcs: 2, troll: 3, lich: 3 });
  expect(danger).toMatchObject({ bruxas: 4, gelo_dentes: 5, toras: 0, enc_guardiao: 0 });
});

test("deliveries ask for eight goods", () => {
  expect([...QUEST_DELIVER_ITEMS]).toEqual(
    "couro_escamado flor_gelo tora minerio_ferro peixe couro bandagem pocao_vida".split(" "),
  );
});

test("a carcass asks for a blade of its best leather's tier", () => {
  // map also passes the index, so a second parameter on skinTier would receive it.
  const tiers = ["cervo", "lobo", "pantera", "jacare", "dragao", "caranguejo", "galinha", "orc", "constructor"].map(
    skinTier,
  );
  expect(tiers).toEqual([1, 2, 3, 4, 5, 0, 0, 0, 0]);
});
