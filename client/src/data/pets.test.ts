/*
 * Checks that animals read from storage are either refused with null or rebuilt with sound values,
 * and that barding and pack animals give the right numbers. Two small builders make the raw
 * stacks, and the tables change one or two fields at a time.
 */
import { expect, test } from "vitest";
import { bardaOk, bardaStats, cleanFilhote, cleanPetStack, packBonus } from "./pets";

/**
 * The extra fields are spread last, so they can override qty as well as add unknown fields.
 */
const stowed = (pet: unknown, more = {}) => ({ id: "animal", qty: 1, pet, ...more });
/**
 * Its 60 health is the full health of a horse without barding, so an expected change of {} below
 * also means "health reset to full".
 */
const horse = (more = {}) => ({ type: "cavalo", name: null, hp: 60, dono: null, ...more });

// The list ["cavalo"] would turn into the key "cavalo" in a lookup, so the check for text has to
// come before it. An inherited name such as "constructor" fails because nothing found under it is
// tame.
test.each([
  ["no stack", null],
  ["a text", "animal"],
  ["no animal", { id: "animal", qty: 1 }],
  ["an animal without type", stowed({ hp: 5 })],
  ["a type from the prototype", stowed({ type: "constructor" })],
  ["a type that is no text", stowed({ type: ["cavalo"] })],
  ["a creature nobody tames", stowed({ type: "esqueleto" })],
  ["a creature of a spell", stowed({ type: "vortice" })],
])("%s is no stowed animal", (_, stack) => {
  expect(cleanPetStack(stack)).toBeNull();
});

const bronze = { mat: "bronze", exc: false, dura: 30 };

// Health outside 1 to the maximum becomes the maximum and isn't clamped to the nearer end, so 0
// gives 60. Bronze is tier 3 and raises the maximum to 110 + 30 = 140, which lets 139 stand; under
// refused barding the same 139 exceeds 60 and falls back to 60.
test.each([
  ["too many, too strong, with markup", { name: "<b>Trovão</b>", hp: 99999 }, { name: "bTrovão/b" }],
  ["health that is no number", { hp: "abc" }, {}],
  ["health as text", { hp: "41.6" }, { hp: 42 }],
  ["no health left", { hp: 0 }, {}],
  ["a long name", { name: "Relâmpago Marinho da Serra" }, { name: "Relâmpago Marinh" }],
  ["a name of brackets", { name: "<<>>", dono: "><" }, {}],
  ["bronze barding", { hp: 139, barda: bronze }, { hp: 139, barda: bronze }],
  [
    "barding worn beyond its measure",
    { hp: 999, barda: { ...bronze, dura: 1e9 } },
    { hp: 140, barda: { ...bronze, dura: 65 } },
  ],
  ["barding without durability", { barda: { mat: "ferro" } }, { barda: { mat: "ferro", exc: false, dura: 0 } }],
  ["barding of nothing", { hp: 139, barda: { mat: "papel", dura: 30 } }, {}],
  ["barding of wood", { hp: 139, barda: { mat: "pinho", dura: 30 } }, {}],
  ["barding of a prototype", { barda: { mat: "toString" } }, {}],
])("a stowed horse with %s is mended", (_, given, clean) => {
  // The quantity of 3 and the stray x must vanish, because the result is built anew with a
  // quantity of 1.
  expect(cleanPetStack(stowed(horse(given), { qty: 3, x: 1 }))).toEqual(stowed(horse(clean)));
});

test("a wolf never wears barding", () => {
  const wolf = cleanPetStack(stowed({ type: "lobo", hp: 20, barda: bronze }));
  expect(wolf?.pet).toEqual({ type: "lobo", name: null, hp: 20, dono: null });
});

test("only farm young are items", () => {
  expect(cleanFilhote({ id: "filhote", qty: 7, pet: { type: "vaca", hp: 999 } })).toEqual({
    id: "filhote",
    qty: 1,
    pet: { type: "vaca" },
  });
  for (const type of ["cavalo", "dragao", "constructor", 5, null]) expect(cleanFilhote({ pet: { type } })).toBeNull();
  for (const stack of [null, "vaca", {}]) expect(cleanFilhote(stack)).toBeNull();
});

test("barding and pack animals give what their tier and master say", () => {
  // Tier 3 gives 110 + 30 health, 8 + 6 armour and 2 + 3 for the rider.
  expect(bardaStats({ mat: "bronze" })).toEqual({ tier: 3, hp: 140, armor: 14, dmg: [6, 10], rider: 5 });
  // Exceptional work raises only the armour: 18 times 1.2 is 21.6, rounded to 22.
  expect(bardaStats({ mat: "valorita", exc: true })).toEqual({ tier: 5, hp: 160, armor: 22, dmg: [7, 11], rider: 7 });
  expect(bardaStats({ mat: "papel" }).tier).toBe(1);
  // Missing durability counts as 1 here, so the barding still protects; only a stored 0 or less
  // ends it.
  expect([bardaOk(bronze), bardaOk({ mat: "ferro" }), bardaOk({ mat: "ferro", dura: 0 }), bardaOk(null)]).toEqual([
    true,
    true,
    false,
    false,
  ]);
  // Taming is capped at 100, so 120 adds no more than 100 would.
  expect([0, 45, 120].map(packBonus)).toEqual([100, 145, 200]);
});
