/*
 * Checks the rules behind the screens without drawing any of them: loading steps and lines,
 * character creation, and the choice of server address. Most cases are tables of input and
 * expected result. The creation tests change one allocation in place, and each change answers
 * whether it was allowed, so the order of their expectations matters.
 */
import { describe, expect, test } from "vitest";
import {
  type Allocation,
  changeSkill,
  changeStat,
  cleanName,
  creationFault,
  fromTemplate,
  skillsLeft,
  specOf,
  toggleSkill,
} from "./creation-rules";
import { FLAVOUR_LINES, tips } from "./loading-lines";
import { stepLabel, stepProgress } from "./loading-steps";
import { migratedServer, serverForPage } from "./server-address";

// "Carregando personagens" runs from 68 to 96, so 50% gives 68 + 28 * 50 / 100 = 82. A bare "120%"
// names no step, and keeps its number because the label drops one only after a space.
test.each([
  ["Carregando personagens… 50%", 82, "Carregando personagens…"],
  ["Forjando texturas… 100%", 20, "Forjando texturas…"],
  ["Carregando texturas realistas… 0%", 20, "Carregando texturas realistas…"],
  ["Esculpindo o terreno…", 54, "Esculpindo o terreno…"],
  ["Afiando as espadas…", null, "Afiando as espadas…"],
  ["120%", null, "120%"],
])("loading step %s", (text, progress, label) => {
  expect(stepProgress(text)).toBe(progress);
  expect(stepLabel(text)).toBe(label);
});

test("there is enough to read while loading, and nothing twice", () => {
  // A repeated line would make its set smaller than the count, so adding or removing a line means
  // changing the number here.
  expect([FLAVOUR_LINES, tips(false), tips(true)].map((list) => new Set(list).size)).toEqual([18, 22, 17]);
  for (const line of FLAVOUR_LINES) expect(line).toMatch(/^\p{Lu}\p{L}+ndo .*…$/u);
});

test("nobody who plays with a finger reads of keys", () => {
  // A and O are left out because they are Portuguese words. The letter lookarounds replace `\b`,
  // which would see a lone V in "Vê".
  const keys = /(?<!\p{L})(?:[B-NP-Z]|Tab|Shift|Enter|Esc|teclas?|mouse)(?!\p{L})/u;
  expect(tips(true).filter((tip) => keys.test(tip))).toEqual([]);
  // Shows that the pattern does find keys, so the empty result above means something.
  expect(tips(false).filter((tip) => keys.test(tip))).toHaveLength(14);
});

describe("creation", () => {
  // The default of 90 points counts as fully spent; a `str` of 25 leaves 5 over and brings the
  // "stats" fault.
  const build = (skills: Record<string, number>, str = 30): Allocation => ({
    template: null,
    skills: { ...skills },
    stats: { str, dex: 30, int: 30 },
  });

  test.each([
    [" Al ", "name"],
    ["<<a>>b", "name"],
    ["<b>Ana", null],
  ])("the name %s", (name, fault) => {
    expect(creationFault(name, fromTemplate("mago"))).toBe(fault);
  });

  test("markup loses its brackets only", () => expect(cleanName(" <b>Ana ")).toBe("bAna"));

  test.each([
    ["unspent attributes", build({ magia: 50 }, 25), "stats"],
    ["no skill", build({}), "skills"],
    ["too many points", build({ magia: 50, espadas: 50, cura: 25 }), "skills"],
    ["unspent skill points", build({ magia: 50, espadas: 50 }), null],
  ])("%s", (_, allocation, fault) => expect(creationFault("Ana", allocation)).toBe(fault));

  test("a template keeps its key until a point moves", () => {
    const a = fromTemplate("mago");
    expect(specOf(a)).toBe("mago");
    expect(changeStat(a, "str", 5)).toBe(false); // nothing is left to spend
    // Taking 5 from `int` frees the points that `str` then receives.
    expect(changeStat(a, "int", -5) && changeStat(a, "str", 5)).toBe(true);
    expect(specOf(a)).toMatchObject({ stats: { str: 25, int: 50 } });
    expect(fromTemplate("mago").stats.int).toBe(55); // the template itself stays
  });

  test("skills start with what is left, and keep to their limits", () => {
    const a = build({ magia: 50, cura: 50, espadas: 8 });
    // 50 + 50 + 8 leaves 12 of the 120 points, and the new skill takes them all.
    expect(toggleSkill(a, "taticas") && a.skills["taticas"]).toBe(12);
    expect(toggleSkill(a, "domar")).toBe(false); // a fifth one
    expect(changeSkill(a, "magia", 5)).toBe(false); // above the cap
    expect(changeSkill(a, "espadas", -5)).toBe(false); // below the least
    // Dropping a skill returns its points: 50 + 8 + 12 = 70 stay in use.
    expect(toggleSkill(a, "magia") && skillsLeft(a)).toBe(50);
    expect(toggleSkill(build({ magia: 50, cura: 50, espadas: 16 }), "domar")).toBe(false); // 4 points are left
  });
});

/**
 * A URL has the same fields that `serverForPage` reads from a Location.
 */
const page = (address: string) => new URL(address) as unknown as Location;

test.each([
  ["https://jogo.example:8443/", "wss://jogo.example:8443"],
  ["http://jogo.example/", "ws://jogo.example"],
  ["http://localhost:5173/", ""],
  ["https://jogo.example/?x=1&debug", ""],
  ["https://jogo.example/?debugger", "wss://jogo.example"],
  ["http://localhost/", "wss://casa"],
  ["file:///app/index.html", "wss://casa"],
])("the server of a page at %s", (address, server) => {
  expect(serverForPage(page(address), "wss://casa")).toBe(server);
});

// 172.32 lies just above the private range, which ends at 172.31, so it counts as the player's
// choice. The retired address matches with a closing slash too.
test.each([
  ["ws://192.168.1.20:7777", "wss://casa"],
  ["10.0.0.7:7777", "wss://casa"],
  ["ws://172.16.0.1", "wss://casa"],
  ["localhost:7777", "wss://casa"],
  ["ws://203.0.113.5:7777/", "wss://casa"],
  ["ws://172.32.0.1", "ws://172.32.0.1"],
  ["wss://outro.example", "wss://outro.example"],
  ["", ""],
])("the stored server %s", (stored, wanted) => {
  expect(migratedServer(stored, "wss://casa", "ws://203.0.113.5:7777")).toBe(wanted);
});
