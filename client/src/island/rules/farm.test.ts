/*
 * Pins the numbers and the refusals of the field, pen, estate and workshop rules. Time is passed
 * in as an argument, and so is the dice roll where a result hangs on it, so no case waits for a
 * real clock. Pens are changed in place by each day, so the order of calls within a case matters.
 */
import { describe, expect, it } from "vitest";
import type { Pen } from "../types";
import { boatFareTo, checkBoat, checkPortRegistry, deedBuyBack, missingUpgrade } from "./estate";
import { FARM_CYCLE } from "./farm-numbers";
import { checkSeed, harvestYield, plantStage, plantTimeLeft, seedBackChance } from "./field";
import { ISLAND, ISLAND_TEXTS } from "./layout";
import { addPenAnimal, advancePenDays, newPen, penDay } from "./pen-day";
import { checkStation, stationRefund } from "./workshop";

/**
 * Builds a pen at time 0 with `cocho` rations; the number beside each species is the days it has
 * grown.
 */
const penOf = (cocho: number, ...animals: (readonly [species: string, grown: number])[]): Pen => {
  const pen = newPen(0);
  pen.cocho = cocho;
  for (const [sp, g] of animals) addPenAnimal(pen, { sp, g }, 0);
  return pen;
};
/**
 * A roll this high misses the breeding chance, which keeps the herd as it was built.
 */
const never = { rng: () => 0.99 };

describe("the field", () => {
  it("grows by the clock alone", () => {
    const plot = { c: "trigo", t: 0 };
    // The parts are shares of one cycle: 0.4 is already stage 1, 0.7 stage 2, and a crop left for
    // nine cycles stays ripe.
    expect([0, 0.4, 0.7, 1, 9].map((part) => plantStage(plot, part * FARM_CYCLE))).toEqual([0, 1, 2, 3, 3]);
    expect([plantStage(null, 5), plantTimeLeft(plot, FARM_CYCLE / 2), plantTimeLeft(null, 5)]).toEqual([
      -1,
      FARM_CYCLE / 2,
      0,
    ]);
  });

  it("gives more to the skilled and to fertilised plots", () => {
    const cases = [
      ["trigo", 0, false, 0, 4],
      ["trigo", 100, false, 0.999, 8],
      ["nabo", 50, true, 0, 8],
    ] as const;
    // The crop is put into both sides of the comparison so that a failure names the case.
    for (const [crop, skill, manure, luck, units] of cases)
      expect([crop, harvestYield(crop, skill, manure, () => luck)]).toEqual([crop, units]);
    expect([seedBackChance(0, false), seedBackChance(50, false), seedBackChance(100, true)]).toEqual([0.5, 0.7, 1]);
    expect(checkSeed("alho", 1, 100)).toContain("nível 2");
    expect(checkSeed("erva_azul", 1, 10)).toContain("20 em Alquimia");
    // "constructor" is a key that plain objects inherit, so a careless table lookup would find
    // something; it must count as unknown.
    expect(checkSeed("constructor", 3, 100)).toBe("Essa semente não existe.");
    expect(checkSeed("trigo", 1, 0)).toBeNull();
  });
});

describe("a day in the pen", () => {
  it("feeds in order; who is fed gives, and products wait four days", () => {
    const pen = penOf(60, ["galinha", 1], ["ovelha", 2], ["vaca", 3]);
    penDay(pen, never);
    // The three animals eat 6 rations together, 60 down to 54.
    expect([pen.cocho, pen.est, pen.an.map(({ p }) => p)]).toEqual([
      54,
      2.5,
      [{ ovo: 1, pena: 1 }, { la: 1 }, { leite: 2 }],
    ]);
    // Seven fed days in all, yet the wool stops at four days' worth.
    for (let day = 0; day < 6; day++) penDay(pen, never);
    expect(pen.an[1]!.p).toEqual({ la: 4 });
  });

  it("makes the hungry lean, and never takes them", () => {
    const pen = penOf(0, ["galinha", 1]);
    for (let day = 0; day < 5; day++) penDay(pen, never);
    const hen = pen.an[0]!;
    expect([hen.mg, hen.f, hen.p]).toEqual([1, 5, {}]);
    // The first meal only ends the leanness; products come with the second fed day.
    pen.cocho = 9;
    penDay(pen, never);
    expect([hen.mg, hen.p]).toEqual([undefined, {}]);
    penDay(pen, never);
    expect(hen.p).toEqual({ ovo: 1, pena: 1 });
  });

  it("breeds fed pairs with room, where the species may", () => {
    const lucky = { rng: () => 0 };
    const hens = penOf(60, ["galinha", 1], ["galinha", 1]);
    // No birth on the first day even with the luckiest roll; the second day brings one animal with
    // 0 days grown.
    expect([penDay(hens, lucky).length, penDay(hens, lucky).map(({ g }) => g)]).toEqual([0, [0]]);
    // Four animals fill the pen, so the pair of cows has no room for a calf.
    const full = penOf(60, ["vaca", 3], ["vaca", 3], ["ovelha", 2], ["galinha", 1]);
    for (let day = 0; day < 6; day++) expect(penDay(full, lucky)).toEqual([]);
    const horses = (allowed: boolean) => {
      const pen = penOf(60, ["cavalo", 4], ["cavalo", 4]);
      return [1, 2, 3].flatMap(() => penDay(pen, { ...lucky, criaOk: () => allowed })).map(({ cria }) => cria);
    };
    // Three lucky days give no foal where the species is not allowed, and one marked `cria` where
    // it is.
    expect([horses(false), horses(true)]).toEqual([[], [1]]);
  });

  it("catches up whole days, sixty at most, and waits for the first animal", () => {
    const pen = penOf(60, ["galinha", 1]);
    // Of 2.5 cycles two are lived, and the clock stops at 2, so the half day is kept for next
    // time.
    expect(advancePenDays(pen, 2.5 * FARM_CYCLE, never).dias).toBe(2);
    expect([pen.t, pen.an[0]!.p["ovo"]]).toEqual([2 * FARM_CYCLE, 2]);
    // A hundred whole days have passed since then: 60 are lived, but the clock moves over all of
    // them.
    expect([advancePenDays(pen, 102.5 * FARM_CYCLE, never).dias, pen.t]).toEqual([60, 102 * FARM_CYCLE]);
    const empty = newPen(0);
    advancePenDays(empty, 50 * FARM_CYCLE);
    expect(empty.t).toBe(50 * FARM_CYCLE);
  });
});

describe("the estate", () => {
  const ilha = { porto: "vila", nivel: 1, regT: 0 };
  const trip = { ilha, ghost: false, combat: false, gold: 10, cost: 0 };

  it("carries who may go, and says why not", () => {
    expect([boatFareTo("vila", ilha, 10), boatFareTo("coast", ilha, 10)]).toEqual([0, 40]);
    const cases: [Partial<Parameters<typeof checkBoat>[0]>, string][] = [
      [{ ilha: null }, ISLAND_TEXTS.sem],
      [{ ghost: true }, "Fantasmas"],
      [{ combat: true }, "combate"],
      [{ to: "constructor" }, "não existe"],
      [{ to: "coast", visits: ["vila"] }, "ainda não conhece"],
      [{ cost: 11 }, "Ouro insuficiente"],
    ];
    for (const [change, text] of cases) expect(checkBoat({ ...trip, ...change })).toContain(text);
    // The port of registry needs no earlier visit.
    expect(checkBoat({ ...trip, to: "vila", visits: [] })).toBeNull();
  });

  it("moves the registry once a week", () => {
    const ask = (hours: number, gold = 500) =>
      checkPortRegistry({ ilha: { ...ilha, regT: 1 }, at: "coast", now: 1 + hours * 3_600_000, gold });
    // The wait is 168 hours: after 120 h 48 are left, told as 2 days; exactly 24 left is told in
    // hours; after 167 h one is left, in the singular.
    expect([ask(120), ask(144), ask(167)].map((text) => text?.match(/\(.*\)/)?.[0])).toEqual([
      "(faltam 2 dias)",
      "(faltam 24 h)",
      "(falta 1 h)",
    ]);
    // Gold is rounded down, so 499.9 does not pay for 500.
    expect([ask(192), ask(192, 499.9)]).toEqual([null, "Ouro insuficiente: trocar o registro custa 500 de ouro."]);
  });

  it("counts materials, buys deeds back in time, and refunds half a station", () => {
    const has: { [id: string]: number } = { tabua: 300, lingote_ferro: 60 };
    // The planks suffice and drop out of the answer; of the iron only the missing 40 are named.
    expect(missingUpgrade(2, (id) => has[id] ?? 0)).toEqual({ lingote_ferro: 40 });
    // One millisecond before the deadline; `before + 2` is one after it.
    const before = ISLAND.recompraAte - 1;
    expect(["escritura_cabana", "escritura_torre"].map((deed) => deedBuyBack(deed, { nivel: 1 }, before))).toEqual([
      7500,
      null,
    ]);
    expect(deedBuyBack("escritura_cabana", { nivel: 1 }, before + 2)).toBeNull();
    expect(stationRefund("mo")).toEqual({ minerio_ferro: 30, tabua: 10 });
    const at = { nivel: 1, est: { 0: "forja" }, lote: "1", gold: 500, contar: () => 0 };
    // The cases follow the order of the refusals: unknown station, level too low, already built,
    // materials missing.
    expect(["constructor", "mo", "forja", "bigorna"].map((id) => checkStation(id, at))).toEqual([
      "Essa estação não se ergue na ilha.",
      "A Mó de Mão pede uma ilha de nível 2 (Casa de Pedra) ou maior.",
      "A sua ilha já tem a Fornalha.",
      "Faltam materiais para a Bigorna: 50x Lingote de Ferro (na mochila ou no baú da ilha).",
    ]);
  });
});
