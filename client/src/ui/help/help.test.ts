/*
 * Checks the encyclopedia's text and source functions against the game's own data tables instead
 * of made-up ones, so a change to the data alone can turn these tests red. The first two sweep
 * through all of ITEMS; the others pin single facts of a few named items.
 */
import { expect, test } from "vitest";
import { FAM_TIER, ITEMS, matGear, SKIN } from "../../data";
import { itemDescription, itemStatLines } from "./item-texts";
import { hasSource, itemSources } from "./sources";
import { itemUses } from "./uses";

test("the book knows where everything comes from, but for what nobody can get", () => {
  const lost = Object.keys(ITEMS).filter((id) => !hasSource(itemSources(id)!));
  // The list is exact both ways: an item that loses its last source fails here, and so does a
  // listed one that gains a source.
  expect(lost.sort()).toEqual(["animal", "escritura_casa", "escritura_torre", "minerio_ouro", "punhos"]);
});

test("no text of any item, in any of its materials, has a hole", () => {
  const holes: string[] = [];
  for (const [id, item] of Object.entries(ITEMS)) {
    // Empty places in a family's tiers are dropped; the loop below puts undefined in front, so the
    // bare item is tested too.
    const materials = matGear(item.type) ? FAM_TIER[item.fam ?? "metal"].filter(Boolean) : [];
    for (const mat of [undefined, ...materials]) {
      const texts = [itemDescription(id, mat), ...itemStatLines(id, mat), JSON.stringify(itemSources(id))];
      // A template string writes a missing value out as a word and raises no error, so the
      // finished text has to be searched.
      if (!texts[0] || texts.some((text) => /undefined|NaN|\[object/.test(text))) holes.push(`${id}:${mat}`);
    }
    // The result goes unread: the call only has to end without throwing.
    itemUses(id);
  }
  expect(holes).toEqual([]);
  // Plain objects inherit "constructor", so a careless table lookup would find a function under
  // that id.
  for (const id of ["constructor", "nada", ""])
    expect([itemSources(id), itemStatLines(id), itemDescription(id)]).toEqual([null, [], ""]);
});

test("hides come from those who wear them, and a better one asks for a better blade", () => {
  const { esfolar, saque } = itemSources("couro")!;
  expect(esfolar.map(({ mob }) => mob).sort()).toEqual(
    Object.keys(SKIN)
      .filter((mob) => SKIN[mob]?.couro)
      .sort(),
  );
  expect(esfolar.find(({ mob }) => mob === "cervo")?.areas[0]).toBe("vale");
  expect(saque.every(({ sorteio }) => sorteio === "")).toBe(true);
  expect(itemSources("couro_grosso")!.esfolar[0]?.lamina).toBe(2);
});

test("what is bought young or carried by one creature alone is told as it is", () => {
  expect(itemSources("filhote")!.loja[0]).toMatchObject({ vendor: "rui", preco: 20, lote: 1 });
  // The array's length must match too, which proves that nobody else carries it.
  expect(itemSources("chave_osso")!.saque).toMatchObject([{ mob: "sentinela", chance: 1, a: 1, b: 1 }]);
});

test("each fish tells its waters, each metal its veins", () => {
  expect(itemSources("peixe_abissal")!.coleta[0]?.areas).toEqual(["ermo", "ice"]);
  expect(itemSources("robalo_salmoura")!.coleta).toMatchObject([{ no: "Pesca no mar", areas: ["coast"] }]);
  expect(itemSources("minerio_bronze")!.coleta[0]).toMatchObject({
    skill: "mineracao",
    rico: ["vale", "coast"],
    nota: "veio rico de Cobre pode dar Bronze (15%)",
  });
});

test("a hide serves the loom in its own material", () => {
  const uses = itemUses("couro_grosso");
  expect(uses.receitas.some(({ r, mat }) => r.station === "tear" && mat === "grosso")).toBe(true);
  expect(itemUses("cinza_sulfurosa").magias.map(({ spell }) => spell)).toContain("seta_magica");
});
