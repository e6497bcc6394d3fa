/*
 * Checks the card texts of itemFacts, sellText and the action labels against the item data that
 * the game itself uses, with a made-up character as reader. The table gives a piece, the texts its
 * card must hold in that order and, where set, one that must be absent. Changes to item data can
 * therefore break these cases too.
 */
import { expect, test } from "vitest";
import { ITEMS } from "../../../data";
import type { ItemPiece } from "../../../data/types";
import { type CardReader, ITEM_ACTIONS, itemFacts, sellText } from "./item-card";

const READER: CardReader = {
  name: "Ana",
  // Skills not listed count as 0; 12.34 shows that the card rounds to "12,3".
  skill: (id) => ({ espadas: 50, domar: 30, cartografia: 12.34 })[id] ?? 0,
  stat: () => 40,
  cap: () => 100,
  knows: (spell) => spell === "curar",
  bookTier: () => 1,
};

/**
 * Strips tags so that expected texts are plain; escaped angle brackets in a maker's name are left
 * and can be checked.
 */
const text = (piece: ItemPiece): string =>
  itemFacts(piece, READER)
    .join(" · ")
    .replace(/<[^>]+>/g, "");

test.each<[what: string, piece: ItemPiece, parts: string[], not?: string]>([
  [
    "a sword of the best metal",
    { id: "espada_longa", mat: "valorita", exc: true, by: "<b>Zé", dur: 10 },
    [
      "T5 · Lendário · Dano ",
      "Skill: Espadas",
      "Uma mão · Golpes: ",
      "Durabilidade 10/",
      "Peso ",
      "Excepcional (+20%)",
      "Criado por &lt;b&gt;Zé",
      "Valorita: +",
      "% dano",
      "Requer ",
    ],
  ],
  ["a blessed tool", { id: "picareta", bl: true }, ["T1 · Comum", "Abençoado (não fica no corpo)", "Coleta até T1"]],
  ["a potion", { id: "pocao_vida", qty: 3 }, ["Peso ", "Cura "], "T1"],
  [
    "a decoded treasure map",
    { id: "mapa_1", decoded: true, x: 10.4, z: -20.6 },
    ["Decifrado: X em (10, -21)"],
    "Cartografia",
  ],
  ["a treasure map", { id: "mapa_1" }, ["Cartografia recomendada: 0 (você: 12,3)"]],
  [
    "one's own stowed horse",
    { id: "animal", pet: { type: "cavalo", hp: 20, dono: "Ana" } },
    ["Vida 20/", "1 vaga de seguidor ao soltar", "Seu animal"],
  ],
  [
    "a stowed horse in barding",
    { id: "animal", pet: { type: "cavalo", hp: 65, dono: "Ana", barda: { mat: "bronze" } } },
    ["Vida 65/140"],
  ],
  ["somebody else's", { id: "animal", pet: { type: "cavalo", dono: "Zé" } }, ["Para soltar: Domar "], "Seu animal"],
  ["barding", { id: "barda", mat: "ferro" }, ["Cavalo: vida 120, armadura 10", "Vestir: Domar 30"]],
  ["a torch", { id: "tocha", burn: 61 }, ["Ilumina em volta", "Queima 2 min"]],
])("the card of %s", (_, piece, parts, not) => {
  const facts = text(piece);
  let from = 0;
  for (const part of parts) {
    // Searching from the last match enforces the order of the card, not just the presence of each
    // text.
    const at = facts.indexOf(part, from);
    expect(at, `"${part}" in "${facts}"`).toBeGreaterThanOrEqual(0);
    from = at;
  }
  if (not) expect(facts).not.toContain(not);
});

test("unknown things have no facts and no buyer", () => {
  // Plain objects inherit a member of this name, so the lookup must not mistake it for an item.
  expect(itemFacts({ id: "constructor" }, READER)).toEqual([]);
  expect(sellText({ id: "constructor" })).toBe("Nenhum mercador compra");
});

test.each(["escritura_cabana", "planta_casa", "filhote"])("%s can be used from its card", (id) => {
  // An id missing from ITEMS would fall back to key, which has no action, and fail here.
  expect(ITEM_ACTIONS[ITEMS[id]?.type ?? "key"]?.label).toBeDefined();
});
