/*
 * Plays contracts, the beginners' guide, the stories and the goals diary through the methods of a
 * headless game, and reads the outcome from its state and the lines and toasts of its HUD. `start`
 * makes the game for one test and `afterEach` stops it. Many tests write `state` directly to begin
 * in the middle of a progression, so the step numbers and ids they use must agree with the rules
 * under test.
 */
import { afterEach, expect, test } from "vitest";
import { QUEST_MAX_ACTIVE, QUESTS } from "../../data/index";
import { type HeadlessOptions, startHeadless } from "../../start/headless/start-headless";
import type { AreaDef } from "../../world/areas/types";
import { AREA_DEFS, openAreas } from "../../world/rules/areas";
import { goodsText, preyText } from "../rules/aims/contract-rules";
import type { GuideEvent } from "../rules/aims/guide-steps";
import { CHAINS, type ChainDef, type ChainStep, checkChains } from "../rules/aims/stories";
import { newCharacter } from "../rules/creation";

/** What a day in the valley is for, played in a game without a page. */

let running: ReturnType<typeof startHeadless> | undefined;
/**
 * Remembers the game so that `afterEach` can stop it even when the test fails; a second call in
 * one test would leave the first game running.
 */
const start = (options?: HeadlessOptions) => {
  running = startHeadless(options);
  return running;
};
afterEach(() => running?.stop());

/**
 * Each slot gets an object of its own, so a change to one stack does not show up in the other 47.
 */
const fullBag = () => Array.from({ length: 48 }, () => ({ id: "arco", qty: 1 }));
const heard = (lines: readonly string[], text: string) => lines.some((line) => line.includes(text));

test("contracts ask in whole sentences", () => {
  // Without `n` the contract's own full amount is asked for; passing 1 tests the singular wording.
  const order = (id: string, n?: number) => goodsText(n ?? QUESTS[id]!.n, QUESTS[id]!);
  expect([preyText(6, ["esqueleto", "zumbi"]), preyText(1, ["troll"]), preyText(1, ["grul"])]).toEqual([
    "6 Esqueletos ou Zumbis",
    "um Troll das Montanhas",
    "Grul, o Quebra-Ossos",
  ]);
  expect([order("peixes"), order("enc_espadas"), order("enc_espadas", 1), order("enc_arcos")]).toEqual([
    "10 Peixes",
    "3 Espadas Largas T1+ feitas por artesão",
    "1 Espada Larga T1+ feita por artesão",
    "4 Arcos T2+ feitos por artesão",
  ]);
});

// Events that the current step does not ask for must return false and leave the step alone; those
// it asks for are counted by their third entry.
test("the six first steps pay 120 gold and five bandages, also into a full bag", () => {
  const { game, hud } = start({ state: newCharacter("Ana", "#2f6fd6", "#cfa386", "guerreiro") });
  const { state } = game;
  state.inv = fullBag();
  const { gold } = state;
  const events: [string, GuideEvent, number][] = [
    ["maura", {}, 1],
    ["kill", { type: "coelho" }, 1],
    ["kill", { type: "caranguejo" }, 2],
    ["gather", { id: "tora" }, 11],
    ["heal", {}, 1],
    ["craft", {}, 1],
    ["accept", {}, 1],
  ];
  // The guide still waits for the talk with Maura, so a rabbit, though right for the next step,
  // counts for nothing yet.
  expect(game.tutEvent("kill", { type: "coelho" })).toBe(false);
  game.tutEvent("maura");
  // Step 2 has begun, but a wolf is not its prey, so the step stays at 2.
  expect([game.tutEvent("kill", { type: "lobo" }), state.tut.step]).toEqual([false, 2]);
  // One rabbit and two crabs finish the hunt together: the logs that follow them could not count
  // otherwise.
  for (const [event, payload, n] of events.slice(1)) expect(game.tutEvent(event, payload, n), event).toBe(true);
  expect([state.gold - gold, game.countItem("bandagem"), state.tut.done]).toEqual([120, 5, true]);
  expect([heard(hud.lines, "goblins e lobos"), heard(hud.lines, "1ª meta")]).toEqual([true, true]);
});

// The last step asks the player to accept a contract, which `acceptQuest` refuses at the maximum.
// Whoever already holds one must therefore skip that step.
test.each([0, 1, QUEST_MAX_ACTIVE])("with %i contracts the last step is never one that cannot be done", (held) => {
  const { game } = start();
  const { state } = game;
  const ids = Object.keys(QUESTS);
  game.quests().active = ids.slice(0, held).map((id) => ({ id, got: 0 }));
  state.tut = { step: 5, n: 0, t: 0 };
  game.tutEvent("sell");
  // Selling passes step 5. With no contract the guide goes on to step 6; with one held it passes
  // over 6 to 7 and is done.
  expect([state.tut.step, !!state.tut.done]).toEqual(held ? [7, true] : [6, false]);
  // The same rule for a guide that was switched off at step 6 and is taken up again.
  state.tut = { step: 6, n: 0, t: 0, off: true };
  game.tutResume();
  expect(!!state.tut.done).toBe(held > 0);
});

test("a hunt counts up to its number, and its reward needs room", () => {
  const { game, hud } = start();
  const { state } = game;
  const log = game.quests();
  log.offers = ["goblins", "bandagens", "lobos"];
  // Neither an inherited property name nor an unknown id may pass for a contract; `lobos` is on
  // offer.
  expect([game.acceptQuest("constructor"), game.acceptQuest("nada"), game.acceptQuest("lobos")]).toEqual([
    false,
    false,
    true,
  ]);
  // Odd values of `i` are wolves: 1, 3, 5 and 7 give four kills, and the five rabbits add nothing.
  for (let i = 0; i < 9; i++) game.onQuestKill({ type: i % 2 ? "lobo" : "coelho" });
  expect([log.active[0]?.got, game.turnInQuest("lobos"), heard(hud.lines, "Ainda falta 1 ")]).toEqual([4, false, true]);
  // Three more wolves would make seven, but the count stops at the five that are asked for.
  for (let i = 0; i < 3; i++) game.onQuestKill({ type: "lobo" });
  const { gold } = state;
  expect([log.active[0]?.got, game.turnInQuest("lobos"), state.gold - gold]).toEqual([5, true, QUESTS["lobos"]?.gold]);

  log.active = [{ id: "mortos", got: 6 }];
  const { item } = QUESTS["mortos"]!;
  // The last slot holds in turn a bow, the reward's item marked `loja`, and the same item
  // unmarked. The first two leave no room; the third stack takes the 20 pieces and ends at 1 + 20
  // = 21. A refused attempt keeps the contract active, so the same one can be tried three times.
  const room = [null, { id: item![0], qty: 1, loja: 1 }, { id: item![0], qty: 1 }].map((last) => {
    state.inv = [...fullBag().slice(0, 47), last ?? { id: "arco", qty: 1 }];
    return game.turnInQuest("mortos");
  });
  expect([room, heard(hud.lines, "libere espaço"), state.inv.at(-1)?.qty]).toEqual([[false, false, true], true, 21]);
});

test("what an artisan forges passes his fifth step and fills an order of the town; what he bought does not", () => {
  // A fixed random value keeps the three crafts from turning out differently between runs.
  const { game } = start({ state: newCharacter("Ana", "#2f6fd6", "#cfa386", "artesao"), random: () => 0.1 });
  const { state } = game;
  state.tut = { step: 3, n: 9, t: 0 };
  expect(game.tutText()).toContain("10 minérios");
  state.tut = { step: 5, n: 0, t: 0 };
  game.quests().offers = ["enc_espadas"];
  // Accepted before the forging, so that passing step 5 finds a contract held and ends the guide
  // at once.
  game.acceptQuest("enc_espadas");
  // This sword was not forged by the player. It raises the count to 1 + 3 = 4, yet is the one left
  // over when the order takes its three.
  game.addItem("espada_larga", 1);
  game.addItem("lingote_ferro", 60);
  const made = [1, 2, 3].map(() => game.craft("r_larga"));
  expect([made, state.tut.done, game.countItem("espada_larga")]).toEqual([[true, true, true], true, 4]);
  const { gold } = state;
  expect([game.turnInQuest("enc_espadas"), state.gold - gold, game.countItem("espada_larga")]).toEqual([true, 320, 1]);
});

test("nobody is sent where he cannot go: neither by a contract nor by a story", () => {
  // The crypt is ready, but the swamp above it is not.
  const { dungeon, ash } = AREA_DEFS as { dungeon: AreaDef; ash: AreaDef };
  dungeon.build = () => {};
  // A `build` of its own does not open the dungeon while `ash` has none.
  expect([...openAreas()]).toEqual(["vale"]);
  ash.build = () => {};
  expect([...openAreas()]).toEqual(["vale", "ash"]);
  // Closes `ash` again before the game starts, so that its one troll zone lies where the player
  // cannot go.
  delete ash.build;
  const { game } = start({ zones: [{ type: "troll", x: 900, z: 0, r: 5, count: 1, region: "ash" }] });
  game.state.tut.done = true;
  // With the guide over and a high skill, a low tier should not be what keeps the troll contract
  // away.
  game.state.skills["espadas"] = 125;
  expect(game.chainOffers()).toEqual(["colheita", "quebra_ossos"]);
  // A single list could lack the troll by chance, so fifty are drawn.
  for (let i = 0; i < 50; i++) expect(game.refreshQuestOffers()).not.toContain("troll");
});

test("the thieves of the harvest, from the first word to the last", () => {
  const { game, hud, play } = start({ zones: "valley" });
  const { state } = game;
  state.tut = { step: 7, n: 0, t: 0, done: true };
  game.__god = true;
  // An unknown story cannot start, nor can one that is already running.
  expect([game.chainStart("nada"), game.chainStart("colheita"), game.chainStart("colheita")]).toEqual([
    false,
    true,
    false,
  ]);
  // The arrow goes where a goblin lives, and not to an empty clearing.
  const [near, far] = game.world.spawnZones.filter(({ type }) => type === "goblin").sort((a, b) => a.z - b.z);
  expect(game.chainZone()).toEqual({ x: near?.x, z: near?.z });
  // With its goblins gone the nearer zone is passed over, though it still exists.
  game.creatures = game.creatures.filter((creature) => creature.zone !== near);
  expect(game.chainZone()).toEqual({ x: far?.x, z: far?.z });

  for (let i = 0; i < 4; i++) game.onQuestKill({ type: "goblin" });
  game.onQuestKill({ type: "goblin_batedor" });
  // Four goblins end the first step and the scout the second, so the index stands at 2 with its
  // counter back at 0.
  expect(game.chainCur()).toEqual({ id: "colheita", step: 2, n: 0 });
  // Moves the player to the step's place and lets 0.6 seconds pass, since arrival is noticed while
  // the game runs.
  const reach = (index: number) => {
    const step = CHAINS["colheita"]!.steps[index] as Extract<ChainStep, { kind: "go" | "chest" }>;
    game.placePlayer(...(step.at as [number, number]));
    play(0.6);
  };
  reach(2);
  expect(heard(hud.lines, "Você chegou à pedra marcada.")).toBe(true);
  const { gold } = state;
  reach(3);
  expect([game.chainCur(), state.gold - gold, heard(hud.lines, "História concluída")]).toEqual([null, 240, true]);
  expect(game.corpses.find(({ type }) => type === "chest")?.name).toContain("esconderijo");
  expect(game.chainOffers()).not.toContain("colheita");
  // A finished story leaves the offers but returns after enough playing time.
  state.playT = 99_999;
  expect(game.chainOffers()).toContain("colheita");
});

test("the stories can all be played, and each fault in one is named", () => {
  expect(checkChains()).toEqual([]);
  const { colheita } = CHAINS as { colheita: ChainDef };
  // The real story is the sound base; each variant below changes one thing in it.
  const [hunt, scout, stone, chest] = colheita.steps as [ChainStep, ChainStep, ChainStep, ChainStep];
  const withSteps = (...steps: object[]) => ({ ...colheita, steps: steps as ChainStep[] });
  const broken: [string, ChainDef][] = [
    ["3 passos", withSteps(hunt, scout, chest)],
    ["o final não é chefe nem baú", withSteps(hunt, scout, chest, stone)],
    ['alvo inválido em "Rastros nos campos"', withSteps({ ...hunt, targets: ["nada"] }, scout, stone, chest)],
    ['lugar fora da região em "A pedra marcada"', withSteps(hunt, scout, { ...stone, at: [1000, 0] }, chest)],
    ["baú sem guardiões válidos", withSteps(hunt, scout, stone, { ...chest, tier: 0 })],
    ["passo sem texto", withSteps(hunt, { ...scout, txt: "" }, stone, chest)],
    ["prêmio alto demais para o T1", { ...colheita, reward: { ...colheita.reward, gold: 9999 } }],
    ["item do prêmio não existe", { ...colheita, reward: { ...colheita.reward, item: ["constructor", 1] } }],
  ];
  // The comparison is exact, so a variant must raise its own fault and no second one.
  for (const [fault, chain] of broken) expect(checkChains({ x: chain })).toEqual([`x: ${fault}`]);
});

test("a goal is announced when it is met in play, and only noted when the character brought it along", () => {
  const { game, hud, play } = start();
  const { state } = game;
  state.tut = { step: 7, n: 0, t: 0, done: true };
  // The skill is there before the first tick, so its goal is noted without a toast.
  state.skills["pesca"] = 100;
  play(0.1);
  expect([Object.keys(game.diario().got), hud.toasts]).toEqual([["gm"], []]);
  // The next open goal shows progress: 230 of 550 gold.
  state.gold = 230;
  expect(game.diarioText()).toContain("(230/550 de ouro)");
  game.diarioMark("constructor");
  game.diarioMark("chefe");
  expect([Object.keys(game.diario().got), hud.toasts]).toEqual([
    ["gm", "chefe"],
    ["Meta do Diário: Matador de chefes"],
  ]);
  // Another character in the same game begins quietly, too.
  game.loadState({ ...newCharacter("Rui", "#2f6fd6", "#cfa386", "domador") });
  // The new character's goal is recorded, but the toasts stay at the one from before.
  play(2.5);
  expect([Object.keys(game.diario().got), hud.toasts.length]).toEqual([["cavalo"], 1]);
});

test("the guide leads beginners past the crabs among which giant spiders live, as long as there are others", () => {
  const { game } = start();
  game.state.tut = { step: 2, n: 0, t: 0 };
  game.placePlayer(0, 40);
  // Everything stands on the line z = 60, so distances between animals are differences in x.
  const put = (type: string, x: number) => game.creatures.push(game.newCreature(type, { pos: { x, z: 60 } }));
  put("caranguejo", 10);
  put("aranha", 22);
  // The spider is 12 away from this crab, but there is no other to choose.
  expect(game.tutFindTarget()?.x).toBe(10);
  put("caranguejo", -40);
  // The second crab is farther from the player, about 45 against 22, but 62 from the spider, and
  // so it is preferred.
  expect(game.tutFindTarget()?.x).toBe(-40);
});
