import { expect, test } from "vitest";
import { carryMax, ITEMS, playerTitle, SKILLS, SPECIALS, SPELLS, START, skillTier, spellDesc, TEMPLATES } from "..";
import type { SpellDef, TemplateDef } from "../types";
import { parseRegs } from "./spells";

test.each([
  [{}, "Aventureiro"],
  [{ pesca: 29.9 }, "Aventureiro"],
  [{ pesca: 30 }, "Neófito Pescador"],
  [{ esfolar: 90, pesca: 30 }, "Neófito Pescador"], // a skill of an older save
  [{ constructor: 90 }, "Aventureiro"],
  [{ luta: 40, domar: 100 }, "Grão-Mestre Domador"],
  [{ espadas: 100, macas: 100 }, "Grão-Mestre Espadachim"],
  [{ magia: 125 }, "Lendário Mago"],
])("with %o the player is %s", (skills, title) => {
  expect(playerTitle(skills)).toBe(title);
});

test("strength carries, and skill reaches tiers", () => {
  expect([60, 60.2, 61].map(carryMax)).toEqual([250, 251, 254]);
  expect([0, 29.9, 30, 89.9, 90, 125].map(skillTier)).toEqual([1, 1, 2, 4, 5, 5]);
});

test("ready-made characters keep to the budget of the creation screen", () => {
  const sum = (values: object): number => Object.values(values).reduce((a, b) => a + b, 0);
  for (const { skills, stats } of Object.values<TemplateDef>(TEMPLATES)) {
    expect(Object.keys(skills).filter((id) => !SKILLS[id])).toEqual([]);
    expect(Object.keys(skills).length).toBeLessThanOrEqual(START.skillCount);
    expect(sum(skills)).toBeLessThanOrEqual(START.skillPoints);
    expect(Math.max(...Object.values(skills))).toBeLessThanOrEqual(START.skillMax);
    expect(sum(stats)).toBe(START.statPoints);
    expect(Math.min(...Object.values(stats))).toBeGreaterThanOrEqual(START.statMin);
    expect(Math.max(...Object.values(stats))).toBeLessThanOrEqual(START.statMax);
  }
});

test("every special move belongs to a weapon", () => {
  const carried = new Set(Object.values(ITEMS).flatMap((item) => item.specials ?? []));
  expect(Object.keys(SPECIALS).filter((id) => !carried.has(id))).toEqual([]);
});

test.each<[SpellDef, string]>([
  [SPELLS.seta_magica, "Dano 3–6 num inimigo."],
  [SPELLS.ferir, "Dano 5–9 de perto num inimigo."],
  [SPELLS.terremoto, "Dano 34–46 em área."],
  [SPELLS.agilidade, "+12 de Destreza por 120s."],
  [SPELLS.maldicao, "−10 em todos os atributos do alvo por 40s (em você, treina Resistência)."],
  [SPELLS.elemental_fogo, "Invoca uma criatura aliada."],
  [{ ...SPELLS.curar, amt: undefined }, "Cura – de vida."],
])("$name", (spell, text) => {
  expect(spellDesc(spell)).toBe(text);
});

test("a spell's cost keeps the order in which it is written", () => {
  expect(Object.entries(parseRegs("MS GI AL MS"))).toEqual([
    ["musgo_sangue", 1],
    ["ginseng", 1],
    ["alho", 1],
  ]);
});
