/*
 * Pins the rules for names, requirements, armour, wear, weight, worth, loot and meals. The cases
 * run against the real catalogue and creature list, so a changed price, level or material breaks
 * them just as a changed formula does. Most are tables of a piece and its expected result, with
 * pieces holding just the fields that matter. Chance is passed in as a fixed number, which makes
 * the loot cases repeatable.
 */
import { describe, expect, test } from "vitest";
import {
  creatureTier,
  duraCur,
  duraMax,
  equipReq,
  hasDura,
  itemName,
  itemTier,
  itemWeight,
  MONSTERS,
  mealOf,
  npcRepairCost,
  pieceArmor,
  repairStation,
  rollGearMat,
  sellPrice,
  sellUnit,
} from "..";
import type { ItemPiece } from "../types";

/**
 * Shared by the naming and weighing cases; the latter spread it into a new object to add barding,
 * so this one stays unchanged.
 */
const horse = { type: "cavalo", name: "Trovão" };

// Iron is tier 1 and leaves the name bare, and an arrow ignores its material. "constructor" is a
// property that ordinary objects inherit, so as material, animal or item id it must count as
// unknown rather than find a built-in function.
test.each<[ItemPiece, string]>([
  [{ id: "soqueira_couro", mat: "draconico" }, "Soqueira de Couro Dracônico"],
  [{ id: "soqueira", mat: "valorita" }, "Soqueira de Valorita"],
  [{ id: "arco", mat: "teixo" }, "Arco de Teixo"],
  [{ id: "katana", mat: "ouro" }, "Katana de Ouro"],
  [{ id: "espada_larga", mat: "ferro" }, "Espada Larga"],
  [{ id: "espada_larga", mat: "constructor" }, "Espada Larga"],
  [{ id: "flecha", mat: "ebano" }, "Flecha"],
  [{ id: "animal", pet: horse }, "Cavalo guardado (Trovão)"],
  [{ id: "animal", pet: { type: "lobo", name: null } }, "Lobo Cinzento guardado"],
  [{ id: "animal", pet: { type: "constructor" } }, "Animal guardado"],
  [{ id: "constructor" }, "?"],
])("the name of %o is %s", (piece, name) => {
  expect(itemName(piece)).toBe(name);
});

test("an id that no item has is worth nothing and breaks nothing", () => {
  for (const id of ["constructor", "__proto__", "nada"]) {
    const piece = { id, mat: "valorita" };
    // In order: weight, price, tier, armour, durability. The valorita on the piece must not raise
    // the tier, since an unknown item has no type that takes a material.
    expect([itemWeight(piece), sellPrice(id), itemTier(piece), pieceArmor(piece), duraMax(piece)]).toEqual([
      1, 0, 1, 0, 0,
    ]);
    // Level 110 with a boss would give real gear at least tier 4 material whatever the luck, so
    // the null here comes from the id alone.
    expect([equipReq(piece), repairStation(id), rollGearMat(id, 110, true), mealOf(id)]).toEqual([
      null,
      null,
      null,
      null,
    ]);
  }
});

// A weapon asks for its skill, leather for dex and other armour for str. The staff has no
// material, so its tier 5 comes from the item itself. The hammer of tier 3 asks nothing because it
// is a tool, though its type is weapon; rings and cloaks are exempt by type.
test.each<[ItemPiece, ReturnType<typeof equipReq>]>([
  [
    { id: "katana", mat: "verita" },
    { kind: "skill", skill: "espadas", min: 70, tier: 4 },
  ],
  [{ id: "cajado_lodo" }, { kind: "skill", skill: "macas", min: 90, tier: 5 }],
  [
    { id: "peitoral", mat: "bronze" },
    { kind: "str", min: 45, tier: 3 },
  ],
  [
    { id: "gibao_couro", mat: "selvagem" },
    { kind: "dex", min: 45, tier: 3 },
  ],
  [{ id: "peitoral", mat: "ferro" }, null],
  [{ id: "martelo_ferreiro_3" }, null],
  [{ id: "anel_for_5" }, null],
  [{ id: "manto_for_5" }, null],
])("what %o asks of its wearer", (piece, wanted) => {
  expect(equipReq(piece)).toEqual(wanted);
});

// Exceptional work multiplies the base but not the flat bonus: 12 × 1.2 × 1.36 is 19.584, plus 4
// gives 23.584. Gloves are not among the big pieces, so they get the factor without the 4.
test.each<[ItemPiece, number]>([
  [{ id: "peitoral", mat: "valorita" }, 12 * 1.36 + 4],
  [{ id: "peitoral", mat: "valorita", exc: true }, 12 * 1.2 * 1.36 + 4],
  [{ id: "luvas_placas", mat: "valorita" }, 2.72],
  [{ id: "manto_for_5", exc: true }, 6],
  [{ id: "tocha" }, 0],
])("the armour of %o is %d", (piece, armour) => {
  expect(pieceArmor(piece)).toBeCloseTo(armour, 9);
});

describe("wear", () => {
  // Tier 1 gives 40 and bronze, tier 3, gives 65; exceptional work makes 40 into 48. A stored
  // maximum replaces the computed one even when it is 0, and a remaining value of 60 is cut to the
  // maximum of 47.
  test.each<[ItemPiece, number, number]>([
    [{ id: "espada_larga", mat: "ferro" }, 40, 40],
    [{ id: "espada_larga", mat: "bronze" }, 65, 65],
    [{ id: "espada_larga", exc: true }, 48, 48],
    [{ id: "anel_for_5", exc: true }, 120, 120],
    [{ id: "espada_larga", durMax: 47 }, 47, 47],
    [{ id: "espada_larga", durMax: 47, dur: 60 }, 47, 47],
    [{ id: "espada_larga", durMax: 0 }, 0, 0],
    [{ id: "picareta" }, 0, 0],
    [{ id: "tocha" }, 0, 0],
    [{ id: "punhos" }, 0, 0],
  ])("%o lasts %d, and has %d left", (piece, max, left) => {
    expect([duraMax(piece), duraCur(piece)]).toEqual([max, left]);
  });

  test("barding and jewels wear too", () => {
    expect([hasDura({ id: "barda" }), hasDura({ id: "colar_1" }), hasDura({ id: "flecha" })]).toEqual([
      true,
      true,
      false,
    ]);
  });

  // The copper sword costs 90 and lasts 50, so 25 missing points at tier 2 come to 90 × 0.1 × 25 ×
  // 2 / 50 = 9. A whole piece costs nothing, but the slightest wear costs at least 1.
  test.each<[ItemPiece, number]>([
    [{ id: "espada_larga", mat: "cobre", dur: 25 }, 9],
    [{ id: "colar_1", dur: 15 }, 3], // 3 and a breath of float noise
    [{ id: "espada_larga" }, 0],
    [{ id: "adaga", dur: 39 }, 1],
  ])("a repair of %o costs %d", (piece, gold) => {
    expect(npcRepairCost(piece)).toBe(gold);
  });

  // Null covers both gear that no station takes, such as lanca, and things that do not wear at
  // all, such as bread.
  test.each([
    ["peitoral", "bigorna"],
    ["barda", "bigorna"],
    ["colar_3", "bigorna"],
    ["arco", "bancada"],
    ["manto_int_2", "tear"],
    ["lanca", null],
    ["machado_grul", null],
    ["pao", null],
  ])("%s is repaired at %s", (id, station) => {
    expect(repairStation(id)).toBe(station);
  });
});

// A mount weighs 8, an animal of two or more slots 15, and an unknown one 3. Quantity multiplies
// ordinary goods but not the filhote, and the fists keep their weight of 0 instead of falling back
// to 1.
test.each<[ItemPiece, number]>([
  [{ id: "animal", pet: horse }, 8],
  [{ id: "animal", pet: { ...horse, barda: { mat: "ferro" } } }, 23],
  [{ id: "animal", pet: { type: "dragao_branco" } }, 15],
  [{ id: "animal", pet: { type: "nada" } }, 3],
  [{ id: "filhote", qty: 3, pet: { type: "vaca" } }, 2],
  [{ id: "lingote_ferro", qty: 12 }, 12],
  [{ id: "punhos" }, 0],
])("%o weighs %d", (piece, weight) => {
  expect(itemWeight(piece)).toBe(weight);
});

test("what vendors pay", () => {
  const goods = (ids: string): number[] => ids.split(" ").map((id) => sellPrice(id));
  expect(goods("minerio_ferro minerio_cobre minerio_bronze minerio_verita minerio_valorita minerio_ouro")).toEqual([
    1, 4, 4, 6, 8, 4,
  ]);
  // From tier 3 on, ingots sell at 0.25 instead of 0.4: the gold one costs 37, so 9.25 is floored
  // to 9.
  expect(goods("lingote_ferro lingote_cobre lingote_bronze lingote_verita lingote_valorita lingote_ouro")).toEqual([
    3, 9, 9, 12, 16, 9,
  ]);
  expect(goods("tora tora_carvalho tora_freixo tora_teixo tora_ebano")).toEqual([1, 2, 2, 4, 7]);
  expect(goods("tabua tabua_carvalho tabua_freixo tabua_teixo tabua_ebano")).toEqual([1, 1, 1, 3, 5]);
  // Hides are not among the discounted raw goods, so the best one, at 60, still brings 0.4 of its
  // price, 24.
  expect(goods("couro couro_grosso couro_selvagem couro_escamado couro_draconico")).toEqual([2, 3, 6, 10, 24]);
  expect(goods("amago_verita amago_valorita chave_osso animal filhote esterco")).toEqual([150, 450, 80, 0, 0, 0]);
  // The sword's price of 90 is multiplied by 0.4, 1, 1.6, 2.2 and 2.8 as the material's tier rises
  // from 1 to 5.
  const swords = ["ferro", "cobre", "bronze", "verita", "valorita"].map((mat) => sellPrice("espada_larga", mat));
  expect(swords).toEqual([36, 90, 144, 198, 252]);
  expect(sellUnit({ id: "espada_larga", exc: true })).toBe(72);
  expect(sellUnit({ id: "anel_for_1", exc: true })).toBe(6);
});

test("the tier of a creature's loot", () => {
  const tiers = {
    lobo: 1,
    lobo_cinzas: 3,
    grakk: 2,
    grul: 3,
    golem_anciao: 3,
    bruxa_anciao: 5,
    troll_gelo: 5,
    dragao: 5,
  };
  // Comparing the id along with the tier makes a failure say which creature is off.
  for (const [id, tier] of Object.entries(tiers)) expect([id, creatureTier(MONSTERS[id]!)]).toEqual([id, tier]);
});

// Level 75 means tier 3. Luck below 0.15 adds one, below 0.55 keeps it and otherwise takes one
// away, so exactly 0.15 stays at bronze and exactly 0.55 drops to copper. A boss of level 110 is
// held at 5, and a cap of 2 limits the tier before luck is applied. Tier 1 gives null, as do
// tools, barding and fixed or rare pieces.
test.each<[string, number, boolean, number, string | null, number?]>([
  ["katana", 30, false, 0.1, "cobre"],
  ["katana", 30, false, 0.3, null],
  ["katana", 75, false, 0.1, "verita"],
  ["katana", 75, false, 0.15, "bronze"],
  ["katana", 75, false, 0.55, "cobre"],
  ["katana", 110, true, 0.1, "valorita"],
  ["katana", 110, true, 0.9, "verita"],
  ["katana", 110, true, 0.3, "cobre", 2],
  ["arco", 75, false, 0.3, "freixo"],
  ["gibao_couro", 75, false, 0.3, "selvagem"],
  ["lanca", 75, false, 0.3, "bronze"],
  ["picareta_5", 110, true, 0.1, null],
  ["martelo_ferreiro", 110, true, 0.1, null],
  ["barda", 110, true, 0.1, null],
  ["machado_grul", 110, true, 0.1, null],
  ["anel_for_1", 110, true, 0.1, null],
])("a %s from a creature of level %d, boss %s, luck %d: %s", (id, level, boss, luck, material, cap) => {
  expect(rollGearMat(id, level, boss, () => luck, cap)).toBe(material);
});

describe("mealOf", () => {
  // The food's own row gives just the family and hp; the bonuses it leaves out are expected as 0,
  // not as missing.
  const ribs = { id: "costela_cinza", tier: 3, fam: "carne", hp: 0.55, mana: 0, carga: 0, vigor: 0 };

  // Time left may come as unchecked data. Too much is cut to the full 1200, a numeric string is
  // read as a number, and nonsense or infinity counts as a full meal. Zero, negative and null mean
  // that the meal is over.
  test.each<[unknown, number | null]>([
    [undefined, 1200],
    [99999, 1200],
    ["300.5", 300.5],
    ["logo", 1200],
    [Number.POSITIVE_INFINITY, 1200],
    [0, null],
    [-5, null],
    [null, null],
  ])("with %s left it lasts %s", (left, t) => {
    const meal = mealOf("costela_cinza", left);
    if (t === null) expect(meal).toBeNull();
    else expect(meal).toMatchObject({ ...ribs, t });
  });

  test("what is no meal gives none", () => {
    expect([mealOf("pocao_vida", 100), mealOf("banquete_cume")]).toEqual([null, null]);
  });
});
