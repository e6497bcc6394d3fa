/*
 * Feeds incomplete, malformed and outdated character data to the rules that load, create and equip
 * a character, and pins down what comes out. The first half goes through `normalizeState`, which
 * takes a record of unknown shape and returns a `CharacterState`; the second half calls the
 * helpers for guide, stories, builds, looks and bags directly. The cases share no changing state
 * and build their own records, so their order does not matter. Many expected values are exact, so
 * a changed limit or default shows up here.
 */
import { expect, test } from "vitest";
import { mealOf } from "../../data/index";
import type { ItemStack } from "../../data/types";
import type { CharacterState } from "../types";
import { cleanDiario, cleanTut } from "./aims/guide-record";
import { cleanChains } from "./aims/story-record";
import { HAIR_STYLES, heroOpts, normalizeSkin, sanitizeLook } from "./appearance";
import { fits, putInto } from "./bag";
import { newCharacter, normalizeBuild } from "./creation";
import { combatStyle, decodeEquip, encodeEquip } from "./gear";
import { normalizeState } from "./normalize";

/**
 * Plain objects inherit these names, so a bare lookup such as `table[id]` finds something although
 * nobody defined such an entry. A check for undefined alone would take them for known ids.
 */
const BAD_IDS = ["constructor", "toString", "__proto__"];

test("the barest old record becomes a playable one", () => {
  const state = normalizeState({
    name: "Velho",
    skills: { pesca: 10 },
    inv: [null, { id: "nada" }, { id: "pao", qty: 2 }],
  });
  // Null and the unknown id leave no gap behind: the one valid stack moves to the front.
  expect(state.inv).toEqual([{ id: "pao", qty: 2 }]);
  expect([state.name, state.skills.pesca, state.skills.magia, state.locks.magia]).toEqual(["Velho", 10, 0, "up"]);
  expect([state.pos, state.stats, state.viagem, state.opts]).toEqual([
    { x: 0, z: 6 },
    { str: 30, dex: 30, int: 30 },
    ["vila"],
    {},
  ]);
  expect(state.bank).toEqual({ items: [], gold: 0 });
});

test("ids that look like parts of an object are dropped wherever a record holds them", () => {
  const stacks = BAD_IDS.map((id) => ({ id, qty: 1 }));
  // The skills come from `JSON.parse` because it makes `__proto__` an ordinary own key. Written in
  // an object literal, the same key would address the prototype and never reach the loop over
  // skills.
  const state = normalizeState({
    inv: stacks,
    bank: { items: stacks },
    equip: { weapon: { id: "constructor" } },
    hotbars: { luta: BAD_IDS.map((id) => ({ t: "spell", id })), constructor: [] },
    spells: BAD_IDS,
    pets: BAD_IDS.map((type) => ({ type })),
    quests: { active: BAD_IDS.map((id) => ({ id })), offers: BAD_IDS },
    skills: JSON.parse('{"__proto__":5,"constructor":5}'),
    corpse: { x: 1, z: 1, exp: 1, items: stacks },
  });
  expect([state.inv, state.bank.items, state.spells, state.pets, state.quests.active, state.quests.offers]).toEqual(
    Array(6).fill([]),
  );
  expect(state.equip.weapon).toBeNull();
  // A bar keeps its length, since a position in it is a place on screen: three bad ids leave three
  // nulls. Lists without fixed places, like the corpse's items, shrink instead.
  expect([Object.keys(state.hotbars), state.hotbars.luta, state.corpse?.items]).toEqual([
    ["luta"],
    [null, null, null],
    [],
  ]);
  // The position between the bars decides the slot, so the second part is the helm even though the
  // first is dropped. After the colon only the bad part goes; the helmet itself stays.
  expect(decodeEquip("constructor|elmo:toString||")).toEqual({ helm: { id: "elmo" } });
});

test("numbers from outside are finite and whole where they must be", () => {
  const qty = (value: unknown) =>
    normalizeState({
      inv: [
        { id: "tora", qty: value },
        { id: "arco", qty: 7 },
      ],
    }).inv;
  // A bad quantity counts as one, so the stack is not lost. The bow's 7 also becomes 1, although
  // it is a sound number, because bows do not stack.
  for (const value of ["x", 0, -2, Number.NaN]) expect(qty(value).map((entry) => entry.qty)).toEqual([1, 1]);
  // Digits in a string are not converted here, unlike in `normalizeBuild` below, where "40" counts
  // as 40.
  const { gold, playT } = normalizeState({ gold: "500", playT: "7" });
  expect([gold, playT]).toEqual([0, 0]);
  const dead = normalizeState({ hp: -3 });
  expect([dead.hp, dead.ghost]).toEqual([0, true]);
});

test("whatever stands in a field, the game gets what it expects there", () => {
  // The round trip through JSON gives the form a stored record has: plain data, without keys whose
  // value is undefined.
  const sound = JSON.parse(JSON.stringify(newCharacter("Ana", "#123456", "#cfa386", "domador")));
  // The loop below runs over the fields of the loaded record, so optional ones must be filled in
  // here to be tried at all. A new optional field belongs in this list too.
  Object.assign(sound, {
    honor: { bosses: 1, champs: 2 },
    ev: { invIn: 1, penIn: 0, ritCd: 5 },
    mundi: ["ash"],
    consign: [{ id: 4 }],
    dicaMago: { 3: 1 },
    corpse: { x: 1, z: 2, rot: 0, items: [], gold: 5, exp: 9 },
    look: { sex: "male", hair: "short", hairColor: "#3a2416", beard: false },
    refeicao: mealOf("costela_cinza", 60),
    lastWeapon: "katana|ouro|0",
    conta: "ana",
    srvRev: 3,
    ghost: true,
    bauCosta: 7,
  });
  const normal = normalizeState(structuredClone(sound)) as unknown as Record<string, unknown>;
  // A sound record is not changed, nor does loading it twice change it.
  expect(normal).toMatchObject(sound);
  // `typeof` says "object" for null and for lists as well, which would let one pass for the other.
  const kind = (v: unknown) => (v === null ? "null" : Array.isArray(v) ? "list" : typeof v);
  // One field at a time is spoilt while all others stay sound, so a failure points to a single
  // field.
  for (const field of Object.keys(normal))
    for (const bad of [{ bad: ["x"] }, ["x"], "x", 7, Number.POSITIVE_INFINITY, null, true]) {
      const loaded = normalizeState({ ...structuredClone(sound), [field]: bad }) as unknown as Record<string, unknown>;
      // A field may vanish, become null or keep its kind. Only the kind is compared: 7 in a
      // numeric field passes whatever number comes out.
      const allowed = ["undefined", "null", kind(normal[field])];
      // In the failure message infinity and null look the same, because JSON writes both as
      // `null`.
      expect(allowed, `${field} = ${JSON.stringify(bad)}`).toContain(kind(loaded[field]));
      // Loading the result again must give the same text, key order included. Otherwise a record
      // would drift a little with each load.
      expect(JSON.stringify(loaded)).toBe(JSON.stringify(normalizeState(structuredClone(loaded))));
    }
  // JSON has no infinity, but 1e999 overflows to it when parsed. One such number discards the
  // whole `ev`, while `honor` is mended field by field.
  const nested = normalizeState(JSON.parse('{"ev":{"invIn":1e999,"penIn":1,"ritCd":1},"honor":{"bosses":1e999}}'));
  expect([nested.ev, nested.honor]).toEqual([undefined, { bosses: 0, champs: 0 }]);
});

test("old forms turn into today's", () => {
  // The cast allows reading `hotbar` and `house`, which today's type no longer has, to check that
  // they are gone.
  const old = normalizeState({
    hotbar: [{ t: "item", id: "pocao_mana" }],
    equip: { weapon: { id: "espada_larga" } },
    house: { type: "torre", chest: [{ id: "nada" }, { id: "tora", qty: 3 }] },
    skin: "#b07a4f",
    locks: { magia: "down", pesca: "lock" },
    refeicao: { id: "costela_cinza", hp: 50, carga: 900, t: 99999 },
  }) as CharacterState & { house?: unknown; hotbar?: unknown };
  // The single old bar goes to the style of the weapon in hand: with a broadsword it lands under
  // `espadas`.
  expect(old.hotbars.espadas?.[0]).toEqual({ t: "item", id: "pocao_mana" });
  expect([old.hotbar, old.house]).toEqual([undefined, undefined]);
  expect(old.ilha).toMatchObject({ nivel: 3, bau: [{ id: "tora", qty: 3 }], migrada: true });
  expect([old.skin, old.locks.magia, old.locks.pesca, old.tut?.antigo]).toEqual(["#a7734f", "up", "lock", true]);
  // The stored figures do not survive as they are: 50 comes back as 0.55, 900 as 0 and 99999 as
  // 1200.
  expect(old.refeicao).toMatchObject({ hp: 0.55, carga: 0, t: 1200 });
  expect(normalizeState({ refeicao: { id: "pocao_vida", t: 5 } }).refeicao).toBeNull();
});

test("guide, diary and stories keep only what makes sense", () => {
  // A step beyond the end is held at 7 and also sets `done`, so an overshooting record counts as
  // finished.
  expect(cleanTut({ step: 99, n: -4, t: "x", off: 1 }, {})).toEqual({ step: 7, n: 0, t: 0, done: true, off: true });
  expect(cleanTut(null, { playT: 4000 }).antigo).toBe(true);
  // Counts are cut down to whole numbers, 5.9 to 5. An unknown name or a negative count removes
  // the entry.
  expect(cleanDiario({ got: { cavalo: 5.9, outro: 3, gm: -1 }, oculto: 1 })).toEqual({
    got: { cavalo: 5 },
    oculto: true,
  });
  expect(cleanChains({ cur: { id: "constructor" }, done: { selo: 2, x: 1 }, cd: { selo: "x" } })).toEqual({
    cur: null,
    done: { selo: 2 },
    cd: {},
  });
  // The count within a step is held at what the step asks for, here 4, so 99 cannot run past it.
  expect(cleanChains({ cur: { id: "colheita", step: 0, n: 99 } }).cur).toEqual({ id: "colheita", step: 0, n: 4 });
});

test("a free build is forced into the rules, and a fair one is left alone", () => {
  // Right at the limits: the skills add up to 120 with none above 50, and the stats to 90.
  const fair = { skills: { domar: 50, pesca: 40, cartografia: 30 }, stats: { str: 20, dex: 30, int: 40 } };
  expect(JSON.stringify(normalizeBuild(fair))).toBe(JSON.stringify(fair));
  const many = Object.fromEntries(["espadas", "taticas", "magia", "domar", "pesca", "cura"].map((id) => [id, 50]));
  // Only the first four skills stay. They ask for 200 points where 120 are allowed, so each
  // shrinks from 50 to 30.
  expect(normalizeBuild({ skills: many }).skills).toEqual({ espadas: 30, taticas: 30, magia: 30, domar: 30 });
  // Unusable entries are dropped before the limits apply. What remains, 50 and 40, lies below 120
  // and is not filled up.
  expect(
    normalizeBuild({ skills: { voar: 50, pesca: "x", culinaria: -20, cartografia: "40", domar: 999 } }).skills,
  ).toEqual({
    domar: 50,
    cartografia: 40,
  });
  const odd = [
    null,
    { str: 200, dex: 200, int: 200 },
    { str: 0, dex: 0, int: 0 },
    { str: 60, dex: 60, int: -5 },
    { str: "x", dex: null },
  ];
  for (const stats of odd) {
    const built = Object.values(normalizeBuild({ stats }).stats);
    // The sum is exactly 90, not at most 90: low stats are raised just as high ones are lowered.
    expect(built.reduce((a, b) => a + b)).toBe(90);
    expect(built.every((value) => value >= 10 && value <= 60)).toBe(true);
  }
});

test("the skills decide the starting kit, all of it blessed", () => {
  const make = (choice: string | object) => newCharacter("Ana", "#123456", "#cfa386", choice as string);
  // Counts the first matching stack only, so an amount split over several stacks would read too
  // low.
  const holds = (state: CharacterState, id: string) => state.inv.find((entry) => entry.id === id)?.qty ?? 0;
  // Empty slots still take a place between the bars; leaving them out would shift the boots and
  // the sword into other slots.
  expect(encodeEquip(make("guerreiro").equip)).toBe("gibao_couro||||botas_couro|espada_larga|escudo_redondo|");
  const mage = make("mago");
  expect([mage.equip.weapon?.id, holds(mage, "perola_negra") >= 15, mage.spells.includes("bola_de_fogo")]).toEqual([
    "cajado_nodoso",
    true,
    true,
  ]);
  expect(make("domador").pets[0]?.type).toBe("cavalo");
  expect(holds(make("arqueiro"), "flecha")).toBeGreaterThanOrEqual(150);
  expect(holds(make("artesao"), "tora")).toBeGreaterThan(0);
  const fisher = make({ skills: { pesca: 80, cartografia: 40, culinaria: 30 } });
  // Fishing is capped from 80 to 50, which brings the sum from 150 to 120, so nothing has to
  // shrink further.
  expect([fisher.skills.pesca, combatStyle(fisher.equip.weapon), fisher.template]).toEqual([50, "luta", "custom"]);
  expect(fisher.inv.every((entry) => entry.bl)).toBe(true);
});

test("stored looks become ones that exist", () => {
  const look = { sex: "female", hair: "buns", hairColor: "#8a3a1a", beard: true };
  // Compared as text, so the order of the keys counts too. A beard is dropped for a female look.
  expect(JSON.stringify(sanitizeLook(look))).toBe('{"sex":"female","hair":"rabo","hairColor":"#8a3a1a","beard":false}');
  const male = (hair: string, beard: unknown) => {
    const clean = sanitizeLook({ hair, beard });
    return [clean?.hair, clean?.beard];
  };
  // A retired style maps to its successor and an unknown one to `short`. A beard given as 1 is an
  // old yes and becomes `full`.
  expect([male("chanel", "rala"), male("xyz", 1), male("bald", 0)]).toEqual([
    ["medio", "rala"],
    ["short", "full"],
    ["bald", false],
  ]);
  expect([sanitizeLook(null), sanitizeLook("x")]).toEqual([null, null]);
  for (const sex of ["male", "female"] as const)
    for (const [hair] of HAIR_STYLES[sex]) expect(sanitizeLook({ sex, hair })?.hair).toBe(hair);
  // Old tones are recognised in either case, "azul" falls back to the default, and a well-formed
  // colour outside the palette is kept.
  expect(["#e0ac7e", "#6B4428", "azul", "#123456"].map(normalizeSkin)).toEqual([
    "#cfa386",
    "#5d3a26",
    "#cfa386",
    "#123456",
  ]);
  // 13607814 is 0xcfa386, so the old tone was replaced before it became a number.
  expect(heroOpts("#2f6fd6", "#e0ac7e", "Ana").skin).toBe(13607814);
});

test("a bag takes exactly what `fits` says it takes", () => {
  // 46 + 1 + 1 stacks fill all 48 places. It is a function because `putInto` changes the bag it
  // gets.
  const full = (): ItemStack[] => [
    ...Array.from({ length: 46 }, () => ({ id: "arco", qty: 1 })),
    { id: "tora", qty: 5 },
    { id: "tora", qty: 1, loja: 1 },
  ];
  // Stacks merge only when their marks agree: plain and `loja` logs each find a partner, while
  // blessed ones would need a place of their own. An unknown id needs no room.
  const cases: [ItemStack, boolean][] = [
    [{ id: "tora", qty: 9 }, true],
    [{ id: "tora", qty: 9, loja: 1 }, true],
    [{ id: "tora", qty: 9, bl: true }, false],
    [{ id: "arco", qty: 1 }, false],
    [{ id: "pao", qty: 1 }, false],
    [{ id: "constructor", qty: 1 }, true],
  ];
  for (const [item, room] of cases) {
    expect(fits(full(), [item]), item.id).toBe(room);
    if (item.id === "constructor") continue;
    const { id, qty, ...marks } = item;
    expect(putInto(full(), id, qty, marks)).toBe(room);
  }
  // With 1 as the last argument both loaves fit into the full bag, because together they take a
  // single new place.
  expect(
    fits(
      full(),
      [
        { id: "pao", qty: 1 },
        { id: "pao", qty: 3 },
      ],
      1,
    ),
  ).toBe(true);
  const bag = full().slice(0, 46);
  // False does not mean unchanged: two of the three bows went in before the places ran out, and
  // they stay there.
  expect([putInto(bag, "arco", 3), bag.length]).toEqual([false, 48]);
});
