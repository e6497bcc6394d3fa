/** Owning an island, from the deed to the first egg. */
import { afterEach, expect, test } from "vitest";
import { caravanFare } from "../../data/caravan-fare";
import { newCharacter } from "../../game/rules/creation";
import { FARM_CYCLE } from "../../island/rules/farm-numbers";
import { ISLAND, quayPoint } from "../../island/rules/layout";
import { cleanIlha } from "../../island/rules/record";
import { startHeadless } from "./start-headless";

/**
 * Does nothing until a scene has started, so the cleanup also works when a test fails before that.
 */
let stop = (): void => {};
// The arrow reads `stop` when the test ends; handing over `stop` itself would keep the empty
// function for good.
afterEach(() => stop());

/**
 * Builds a character with neither animals nor items, so that counts in the tests start from zero.
 * A level above 0 gives it an island record made by `cleanIlha`. Chance is fixed at 0.4 until
 * `stop` puts `Math.random` back.
 */
function start(level = 0) {
  const state = newCharacter("Ana", "#123456", "#cfa386", "domador");
  state.pets = [];
  state.inv = [];
  if (level) state.ilha = cleanIlha({ nivel: level })!;
  const scene = startHeadless({ state, random: () => 0.4 });
  stop = scene.stop;
  const { game, hud, play } = scene;
  return { game, play, said: (text: string) => hud.lines.some((line) => line.includes(text)) };
}

test("a deed makes an island, and the boat finds it", async () => {
  const { game, said } = start();
  // The refusal is a plain false rather than a promise, so it can be checked without waiting.
  expect(game.ilhaGo("vila")).toBe(false);
  expect(said("Arquiteta Lia")).toBe(true);
  game.addItem("escritura_cabana");
  // The deed in bag place 0 is used up, and the new island's port is the village.
  expect([game.ilhaUseDeed(0), game.state.inv.length, game.state.ilha?.porto]).toEqual([true, 0, "vila"]);
  const quay = quayPoint("vila");
  game.placePlayer(quay.x, quay.z);
  await game.ilhaGo("vila");
  expect(Math.round(game.pos.x - ISLAND.x)).toBe(1);
  await game.ilhaBack("vila");
  expect([game.pos.x, game.pos.z]).toEqual([quay.x, quay.z]);
  game.state.ilha!.porto = "coast";
  game.state.gold = 5000;
  const { travel } = game;
  // A journey that fails must leave the purse whole: `ilhaGo` resolves to false and the 5000 gold
  // are still there.
  game.travel = async () => false; // the island cannot be built
  expect([await game.ilhaGo("vila"), game.state.gold]).toEqual([false, 5000]);
  game.travel = travel;
  // With the real `travel` back, the same trip succeeds and costs the fare from village to coast,
  // which depends on the weight carried.
  expect([await game.ilhaGo("vila"), game.state.gold]).toEqual([
    true,
    5000 - caravanFare("vila", "coast", game.weight()),
  ]);
  game.state.ilha!.porto = "vila";
  // "constructor" exists on every plain object, so a careless lookup would take it for a port. An
  // unknown name and a missing one must be refused as well, without touching the gold.
  for (const key of ["constructor", "nada", undefined as unknown as string]) {
    const { gold } = game.state;
    expect([game.ilhaGo(key), game.ilhaBack(key), game.ilhaRegistrar(key), game.state.gold]).toEqual([
      false,
      false,
      false,
      gold,
    ]);
  }
});

test("whoever has no island is sent ashore", () => {
  const { game, said } = start();
  // The player is put on the island without owning one; a single tick has to bring him back to the
  // village quay.
  game.placePlayer(ISLAND.x, 20);
  game.ilhaTick();
  expect([said("Arquiteta Lia"), game.pos.x]).toEqual([true, quayPoint("vila").x]);
});

test("an upgrade takes its materials from bag and chest", () => {
  const { game, said } = start(1);
  const ilha = game.state.ilha!;
  game.addItem("tabua", 200);
  game.addItem("planta_casa");
  game.addItem("lingote_ferro", 60);
  ilha.bau.push({ id: "tabua", qty: 150 });
  // The stone house needs 100 iron ingots; 60 are in the bag, so the message names the 40 that are
  // lacking.
  expect(game.ilhaMelhorar()).toBe(false);
  expect(said("Faltam materiais para a Casa de Pedra: 40x Lingote de Ferro")).toBe(true);
  game.addItem("lingote_ferro", 40);
  // 300 planks are used: the bag's 200 go first, then 100 of the chest's 150, which leaves 50. The
  // plan and all 100 ingots are gone too, so the bag is empty.
  expect([game.ilhaMelhorar(), ilha.nivel, game.state.inv, ilha.bau]).toEqual([
    true,
    2,
    [],
    [{ id: "tabua", qty: 50 }],
  ]);
  game.addItem("escritura_torre");
  expect([game.ilhaUseDeed(0), ilha.nivel, game.ilhaSlots()]).toEqual([true, 3, 125]);
});

test("one sows, waits and reaps; nothing is taken from whoever walks away", () => {
  const { game, play, said } = start(1);
  game.addItem("semente_trigo", 2);
  // Neither a field "7" nor a hole 99 exists for this island, and both calls are refused before
  // any work begins.
  expect([game.ilhaPlantar("7", 0, "semente_trigo"), game.ilhaPlantar("0", 99, "semente_trigo")]).toEqual([
    false,
    false,
  ]);
  expect(game.ilhaPlantar("0", 4, "semente_trigo")).toBe(true);
  // Sowing takes time, and a second job is refused while the first still runs.
  expect(game.ilhaPlantar("0", 5, "semente_trigo")).toBe(false);
  // Moving three metres away interrupts the work. Both seeds are still there, because a seed is
  // taken when the work is finished and not when it starts.
  game.placePlayer(game.pos.x + 3, game.pos.z);
  play(2);
  expect([said("Interrompido"), game.countItem("semente_trigo")]).toEqual([true, 2]);
  game.ilhaPlantar("0", 4, "semente_trigo");
  play(1.5);
  expect([game.countItem("semente_trigo"), game.ilhaCovaLabel({ k: "0", i: 4 })]).toEqual([1, "Trigo (semeado, 20 h)"]);
  expect(game.ilhaColher("0", 4)).toBe(false);
  // Shifting the server clock's offset ripens the wheat at once, without playing through the
  // hours.
  game.srvOff += FARM_CYCLE;
  expect(game.ilhaCovaLabel({ k: "0", i: 4 })).toBe("Colher trigo");
  game.ilhaColher("0", 4);
  play(1.5);
  // One seed was left after sowing and the harvest returned another, hence two. The hole is empty
  // again.
  expect([game.countItem("trigo"), game.countItem("semente_trigo"), game.ilhaCova("0", 4)]).toEqual([5, 2, null]);
  expect(said("e guardou 1x Semente de Trigo")).toBe(true);
});

test("animals eat, grow and give; a full bag loses nothing", () => {
  const { game, play, said } = start(1);
  game.state.gold = 1000;
  for (let i = 0; i < 5; i++) game.buyFarm("galinha", "rui");
  expect(game.buyFarm("cavalo", "rui")).toBe(false);
  // Five hens were bought but the pen holds four, so the fifth release is refused with a message.
  for (let i = 0; i < 4; i++) expect(game.ilhaSoltarFilhote("0", 0)).toBe(true);
  expect([game.ilhaSoltarFilhote("0", 0), said("está cheio")]).toEqual([false, true]);
  game.addItem("nabo", 70);
  // The trough takes 60 of the 70 turnips; the other 10 stay in the bag.
  expect([game.ilhaCocho("0", "nabo"), game.ilhaCurral("0").cocho, game.countItem("nabo")]).toEqual([true, 60, 10]);
  expect([game.ilhaCocho("0", "constructor"), game.ilhaCocho("9", "nabo"), game.ilhaLevar("0", 99)]).toEqual([
    false,
    false,
    false,
  ]);
  // Three cycles pass at once, and `ilhaFarmAdvance` works them off. The four hens then yield 8
  // eggs, 8 feathers and 4 manure together.
  game.srvOff += 3 * FARM_CYCLE;
  game.ilhaFarmAdvance();
  game.ilhaRecolher("0");
  play(6);
  expect([game.countItem("ovo"), game.countItem("pena"), game.countItem("esterco")]).toEqual([8, 8, 4]);
  game.addItem("adaga");
  const { id } = game.ilhaCurral("0").an[0]!;
  expect([game.ilhaAbater("0", id), game.ilhaCurral("0").an.length]).toEqual([true, 3]);
});

test("a station costs gold and material, and gives half of it back", () => {
  const { game } = start(1);
  game.state.gold = 300;
  game.state.ilha!.bau.push({ id: "minerio_ferro", qty: 40 });
  game.addItem("tabua", 10);
  // The gold is enough for one station. Had either refused call charged anything, the third could
  // not succeed.
  expect([game.ilhaErguer("0", "constructor"), game.ilhaErguer("2", "forja"), game.ilhaErguer("0", "forja")]).toEqual([
    false,
    false,
    true,
  ]);
  expect([game.state.gold, game.ilhaResumo().est]).toEqual([0, ["Fornalha"]]);
  // Half of each material returns: 20 of 40 ore and 5 of 10 planks, although the ore had been paid
  // from the chest.
  expect([game.ilhaDesmontar("0"), game.countItem("minerio_ferro"), game.countItem("tabua")]).toEqual([true, 20, 5]);
});

test("places that do not exist are refused, and leave the record as it was", () => {
  const { game } = start(1);
  game.addItem("semente_trigo");
  // A deep copy, since the calls below work on the live record and a mere reference would change
  // along with it.
  const before = structuredClone(game.state.ilha);
  // The first two names are found on every plain object through its prototype; "9" is simply a
  // place that is not there.
  for (const key of ["constructor", "__proto__", "9"])
    expect([
      game.ilhaPlantar(key, 0, "semente_trigo"),
      game.ilhaColher(key, 0),
      game.ilhaDesmontar(key),
      game.ilhaRecolher(key),
      game.ilhaLevar(key, 1),
      game.ilhaAmansar(key, 1),
    ]).toEqual(Array(6).fill(false));
  expect([game.ilhaPlantar("0", -1, "semente_trigo"), game.ilhaColher("0", -1)]).toEqual([false, false]);
  expect(game.state.ilha).toEqual(before);
});

test("the pond rests after eight fish, and whoever holds the rod puts it away", () => {
  const { game, play, said } = start(1);
  const { ilha } = game.state;
  // The action is set by hand, as if the player were fishing. The eighth catch must clear it.
  game.action = { kind: "water", skill: "pesca", t: 0, dur: 3, water: { x: ISLAND.x, z: 0 } };
  for (let i = 0; i < 8; i++) game.ilhaFishCaught();
  expect([ilha?.peixe.n, game.action, said("descansa")]).toEqual([8, null, true]);
  // Two more updates have to run without an error now that the action is gone.
  play(0.1);
});
