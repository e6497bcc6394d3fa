import { expect, test } from "vitest";
import type { CreatureDef } from "../types";
import { bodyFront, MONSTERS, mobReach } from ".";

const all = Object.entries<CreatureDef>(MONSTERS);

test("the catalogue keeps its order and its colours", () => {
  const keys = all.map(([type]) => type);
  // The last of each file and the first of the next.
  for (const pair of [
    ["caranguejo", "goblin"],
    ["dragao", "lobo_cinzas"],
    ["rei_carnical", "lobo_neve"],
    ["vortice", "caranguejo_salmoura"],
    ["brania", "salteador"],
    ["atama", "carnical_geada"],
  ])
    expect(keys.slice(keys.indexOf(pair[0]!)).slice(0, 2)).toEqual(pair);
  expect(all.filter(([, def]) => def.tint)).toHaveLength(37);
  expect(all.filter(([, def]) => def.glow)).toHaveLength(4);
});

test.each([
  ["coelho", 1.45],
  ["galinha", 1.05],
  ["goblin", 2.25], // its model has no front of its own
  ["corredor", 2.25],
  ["serpente_lodo", 3.6], // strikes from where its snout is
  ["dragao", 3.85],
  ["wyrm_geada", 4.05],
])("%s reaches %d m", (type, metres) => {
  expect(mobReach(MONSTERS[type])).toBeCloseTo(metres, 9);
});

test("reach needs no definition, and only the sea serpent's body beats its arm", () => {
  expect([bodyFront(), mobReach()]).toEqual([0.4, 1.95]);
  const byBody = all.filter(([, def]) => bodyFront(def) + 0.8 > def.range + 0.45);
  expect(byBody.map(([type]) => type)).toEqual(["serpente_lodo"]);
});

test("no weak boss holds an essence, and the griffin is the fastest mount", () => {
  for (const [type, def] of all)
    if ((def.tierCap ?? 5) <= 2)
      expect([type, def.loot.some(([id]) => id.startsWith("amago_"))]).toEqual([type, false]);
  expect(Math.max(...all.map(([, def]) => def.mount ?? 0))).toBe(MONSTERS.grifo.mount);
});
