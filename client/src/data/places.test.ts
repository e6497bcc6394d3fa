/*
 * Pins the rules of caravan travel, the bankers' hint and the broker's prices by their results.
 * The travel tests cover fares, distances, arrival points, known posts and the order in which a
 * trip is refused.
 */
import { expect, test } from "vitest";
import { BANK_HINT } from "./bankers";
import { caravanFare, caravanHops, checkCaravan, masterNear } from "./caravan-fare";
import { CARAVAN_POST_KEYS, knownPosts, postAt, travelSpot } from "./caravan-posts";
import { consignFee, validConsignPrice } from "./consignment";

// An empty load to ash costs 20 and 10 kg add 20. A begun kilogram counts in full, so 10.2 is
// charged as 11: 20 + 22 = 42. A load that is no number is charged as empty.
test.each([
  ["vila", "ash", 0, 20],
  ["vila", "ash", 10, 40],
  ["vila", "ash", 10.000000000001, 40], // float noise is no kilogram
  ["vila", "ash", 10.2, 42],
  ["vila", "ice", 10, 120],
  ["ice", "vila", 10, 120],
  ["vila", "vila", 10, 0],
  ["vila", "ash", Number.NaN, 20],
])("the caravan from %s to %s with %d kg costs %d", (from, to, kg, gold) => {
  expect(caravanFare(from, to, kg)).toBe(gold);
});

test("side posts are one stretch off the road", () => {
  expect(caravanHops("vila", "desfiladeiro")).toBe(3);
  expect(caravanHops("varga", "desfiladeiro")).toBe(3);
});

test("a traveller arrives inside the post, within reach of its master", () => {
  for (const post of CARAVAN_POST_KEYS) {
    const { x, z } = travelSpot(post)!;
    // The post stands in both lists so that a failure names it.
    expect([post, postAt(x, z), masterNear(x, z)]).toEqual([post, post, post]);
  }
  expect(travelSpot("constructor")).toBeNull();
});

test("known posts start at home, whatever the record holds", () => {
  for (const list of [undefined, null, "ash", {}, [null, 3, "constructor", "vale"]])
    expect(knownPosts(list)).toEqual(["vila"]);
  // Home moves to the front, the second "ash" is dropped and the others keep their order.
  expect(knownPosts(["ash", "vila", "ice", "ash"])).toEqual(["vila", "ash", "ice"]);
});

test("the caravan refuses in a fixed order", () => {
  // This trip just passes: its 40 gold is exactly the fare for 10 kg to ash.
  const trip = { from: "vila", to: "ash", visits: ["ash"], gold: 40, kg: 10, combat: false, ghost: false };
  expect(checkCaravan(trip)).toBeNull();
  // Most rows break two rules at once, and the expected text shows which check comes first:
  // master, destination, same post, ghost, combat, known way, gold. The NaN row matters because
  // every comparison with NaN is false, so a plain "gold < fare" would let it through.
  const refusals: [object, string][] = [
    [{ from: null, to: "x" }, "Fale com um Mestre de Caravanas num posto seguro."],
    [{ to: "constructor", ghost: true }, "Destino desconhecido."],
    [{ to: "vila", ghost: true }, "Você já está neste posto."],
    [{ ghost: true, combat: true }, "Fantasmas não viajam de caravana."],
    [{ combat: true, visits: [] }, "Você está em combate: a caravana só parte depois da luta."],
    [
      { visits: [], gold: 0 },
      "Você ainda não conhece o caminho até o Posto de Cinzaterra: a primeira ida é a pé ou de montaria.",
    ],
    [{ gold: 39.9 }, "Ouro insuficiente: a viagem custa 40 de ouro (na mochila)."],
    [{ gold: Number.NaN }, "Ouro insuficiente: a viagem custa 40 de ouro (na mochila)."],
  ];
  for (const [change, text] of refusals) expect(checkCaravan({ ...trip, ...change })).toBe(text);
});

test("the bankers' hint ends a sentence", () => {
  // The hint must bring no full stop of its own, since the sentence around it adds one.
  expect(`fale com ${BANK_HINT}.`).toBe(
    "fale com o Banqueiro Otto, na praça da Vila de Aurora, ou com a Banqueira Leocádia, no Posto de Cinzaterra, ou com o Banqueiro Severino, na praça da Cidade de Varga.",
  );
});

test("the broker takes whole prices and rounds her fee up", () => {
  // The fee is a twentieth: 30 gives 1.5, rounded up to 2, and a price of 1 still costs 1.
  expect([30, 20, 1, 1_000_000].map(consignFee)).toEqual([2, 1, 1, 50_000]);
  expect([1, 1_000_000, 0, 2.5, 1_000_001, "30", null, Number.NaN].map(validConsignPrice)).toEqual([
    true,
    true,
    ...Array(6).fill(false),
  ]);
});
