/*
 * Plays the animal rules in a whole game without a screen. Each test starts a scene, sets up
 * player and creatures by hand, lets time pass with play where time matters, and then compares the
 * game's state and often the lines the player was told. Chance is a constant function chosen by
 * the test, so a roll comes out the same in each run. The scenes a test opened are stopped after
 * it.
 */
import { afterEach, expect, test, vi } from "vitest";
import type { Creature } from "../../combat/types";
import { BAG_SLOTS } from "../../data/index";
import { newCharacter } from "../../game/rules/creation";
import { loadSave } from "../../game/rules/saves";
import type { CharacterState, Game } from "../../game/types";
import { startHeadless } from "./start-headless";

/**
 * A test may open two scenes, as those that reload a save do, so the stop functions are gathered
 * in a list. It is emptied afterwards, or the next test would stop old scenes again.
 */
let stops: (() => void)[] = [];
afterEach(() => {
  for (const stop of stops) stop();
  stops = [];
});

/**
 * The options are spread last and so replace the defaults. Only the fresh character loses its
 * pets, which lets tests count the ones they add; a loaded state that is passed in keeps its own.
 */
const start = (options: Parameters<typeof startHeadless>[0] = {}) => {
  const state = newCharacter("Ana", "#123456", "#cfa386", "domador");
  state.pets = [];
  const scene = startHeadless({ state, random: () => 0.5, ...options });
  stops.push(scene.stop);
  return scene;
};

/** Far from everything: the open field west of the town. */
const FIELD = { x: -60, z: 70 };

/**
 * Makes an owned animal without taming it. It must stand in both lists, creatures and pets. The
 * offset counts from where the player is at this moment, so placePlayer has to come first.
 */
function pet(game: Game, type: string, dx = 2, dz = 0): Creature {
  const creature = game.newCreature(type, { owner: "me", pos: { x: game.pos.x + dx, z: game.pos.z + dz } });
  game.creatures.push(creature);
  game.pets.push(creature);
  return creature;
}

/**
 * Without an owner, and only in the creatures list, so it can be a foe or something to tame.
 */
function wild(game: Game, type: string, dx = 2, dz = 0): Creature {
  const creature = game.newCreature(type, { pos: { x: game.pos.x + dx, z: game.pos.z + dz } });
  game.creatures.push(creature);
  return creature;
}

test("a wolf that attacks listens, and becomes a friend; one's own animals leave it alone", () => {
  const { game, hud, play } = start({ random: () => 0.1 });
  game.placePlayer(FIELD.x, FIELD.z);
  game.state.skills.domar = 60;
  const bear = pet(game, "urso_pardo", -2);
  const wolf = wild(game, "lobo");
  // The wolf is caught in the middle of an attack: bound to an event, on a march and chasing the
  // player, while the bear and the player both aim at it. Taming has to undo all of that.
  Object.assign(wolf, { ev: "ritual", march: [{ x: 0, z: 0 }], target: game.me, state: "chase" });
  bear.target = wolf;
  game.inCombatT = 5;
  game.target = wolf;
  game.startTaming();
  expect(game.status.taming?.c).toBe(wolf);
  // After 6.4 s the wolf is unhurt and the bear has let go, but there is still one pet; half a
  // second later there are two. The attempt therefore ends between 6.4 and 6.9 s.
  play(6.4);
  expect([wolf.hp, bear.target, game.pets.length]).toEqual([wolf.maxHp, null, 1]);
  play(0.5);
  expect([wolf.isPet, wolf.ev, wolf.march, game.pets.length]).toEqual([true, null, null, 2]);
  expect(hud.toasts).toContain("Lobo Cinzento domado!");
});

test("what is said fits a llama with and without a name, and a heroine", () => {
  const { game, hud } = start();
  const { state } = game;
  state.look = { sex: "female", hair: "long", hairColor: "#3a2416", beard: false };
  state.gold = 5000;
  const llama = wild(game, "lhama");
  game.befriend(llama);
  game.mountPet(llama);
  game.dodge();
  llama.petName = "Estrela";
  game.mountPet(llama);
  game.dismount(true);
  game.petCommand(llama, "liberar");
  game.becomeCriminal("roubo");
  // Mount figures and plain dismounts are filtered out, and the rest must match in order. Two
  // genders are at work, the animal's in "libertada" and the rider's in "derrubada" and
  // "CRIMINOSA". A name also drops the article: "na Lhama" becomes "em Estrela".
  expect(hud.lines.filter((line) => !/^(Montad.: dano|Você desmontou)/.test(line))).toEqual([
    'Você domou a Lhama! Ela agora segue você. Abra "Animais" para dar ordens ou montar.',
    "Você montou na Lhama.",
    "Montada não dá para rolar (R desmonta).",
    "Você montou em Estrela.",
    "Você foi derrubada da montaria!",
    "Estrela foi libertada.",
    "Você agora é uma CRIMINOSA (roubo). Os guardas da vila vão caçar você por 2 minutos.",
  ]);
  expect([hud.toasts[0], game.title()]).toEqual(["Lhama domada!", "Aprendiz Domadora"]);
});

test("the button that says Parar ends the attempt", () => {
  const { game, hud, play } = start();
  game.placePlayer(FIELD.x, FIELD.z);
  game.state.skills.domar = 60;
  const horse = wild(game, "cavalo");
  game.startTaming(horse);
  // One second is too short to finish the attempt, so the button still offers to stop it, and
  // interact gives up instead of starting something else.
  play(1);
  expect(hud.button).toBe("Parar");
  game.interact();
  expect([game.status.taming, hud.lines.at(-1)]).toEqual([null, "Você desistiu de domar o animal."]);
});

test("one tamed creature leaves one heir to its zone, unseen until its time", () => {
  // With a count of one, a second horse bound to this zone can only be the successor of the tamed
  // one.
  const zone = { type: "cavalo", x: FIELD.x, z: FIELD.z, r: 5, count: 1 };
  const { game, play } = start({ zones: [zone] as never, random: () => 0.1 });
  game.placePlayer(FIELD.x, FIELD.z);
  const [horse] = game.creatures;
  // The zone is 5 wide to each side, so the horse is moved to a known spot 2 away, near enough to
  // be tamed.
  horse!.place(FIELD.x + 2, FIELD.z);
  game.state.skills.domar = 80;
  game.startTaming(horse);
  play(7);
  // One creature with a zone, not yet alive, means that the taming freed the place exactly once
  // and that the successor is still waiting.
  const heirs = game.creatures.filter((creature) => creature.zone);
  expect([game.pets, heirs.length, heirs[0]?.alive]).toEqual([[horse], 1, false]);
});

test("refusals keep their order", () => {
  const { game, hud } = start();
  game.placePlayer(FIELD.x, FIELD.z);
  game.state.skills.domar = 20;
  // Each creature is made just before its attempt. The griffin is too hard for a skill of 20 in
  // both rows: at 9 away the distance is reported first, at the usual 2 the skill. A new check has
  // to keep this order.
  const cases: [() => Creature | null, string][] = [
    [() => null, "Escolha um animal como alvo (toque nele)."],
    [() => wild(game, "goblin"), "Essa criatura não pode ser domada."],
    [() => pet(game, "cavalo"), "Esse animal já tem dono."],
    [() => wild(game, "grifo", 9), "Aproxime-se do animal."],
    [() => wild(game, "grifo"), "Você não tem chance de domar essa criatura (requer ~98)."],
    [() => Object.assign(wild(game, "coelho"), { tamedBefore: 3 }), "Esse animal não confia mais em humanos."],
  ];
  for (const [make, line] of cases) {
    game.startTaming(make());
    expect(hud.lines.at(-1)).toBe(line);
  }
  expect(game.status.taming).toBeFalsy();
});

test("a horse keeps name, wounds, barding and coat in the bag, in the bank and over a reload", () => {
  const { game, hud, play } = start();
  game.placePlayer(FIELD.x, FIELD.z);
  game.state.skills.domar = 60;
  const horse = pet(game, "cavalo");
  Object.assign(horse, { petName: "Trovão", coat: 7, aggressive: false });
  game.state.inv.push({ id: "barda", qty: 1, mat: "bronze", dur: 30 });
  // Putting the barding on turns the horse into another kind, with 140 hit points at most and a
  // new kind name; its own name and coat must survive that.
  expect([game.wearBarda(horse), horse.maxHp, horse.def.name]).toEqual([true, 140, "Cavalo de Guerra"]);
  horse.hp = 80;
  expect(game.stowPet(horse)).toBe(true);
  // A true from stowPet only says that the work has begun. After 3.1 s the horse is out of both
  // lists and has become an item in the bag.
  play(3.1);
  const index = game.state.inv.findIndex((stack) => stack.id === "animal");
  expect([game.pets, game.creatures.includes(horse), index >= 0]).toEqual([[], false, true]);
  game.deposit(index, "bank");
  game.save();
  const again = start({ state: loadSave() });
  // The horse was deposited last, so it is the last item in the bank. It returns to the bag first,
  // because releasePet takes a bag index.
  again.game.withdraw(again.game.state.bank.items.length - 1, "bank");
  again.game.releasePet(again.game.state.inv.findIndex((stack) => stack.id === "animal"));
  const [back] = again.game.pets;
  expect([back?.name, back?.coat, back?.barda, back?.def.model]).toEqual([
    "Trovão",
    7,
    { mat: "bronze", exc: false, dura: 30 },
    "warhorse",
  ]);
  // A range, because the horse may heal a little on the way: it was stowed with 80 and must not
  // come back with its full 140.
  expect(back?.hp).toBeGreaterThanOrEqual(80);
  expect(back?.hp).toBeLessThan(90);
  expect(hud.lines.at(-1)).toContain("Trovão foi guardado na bolsa");
});

test("the rider takes over his horse's foes, and a dead horse stays dead where it fell", () => {
  const { game, play } = start();
  game.placePlayer(FIELD.x, FIELD.z);
  const horse = pet(game, "cavalo");
  const wolf = wild(game, "lobo", 5);
  // The wolf hunts the horse, not the player. Mounting has to hand that foe over to the rider.
  wolf.target = horse;
  game.mountPet(horse);
  expect([game.mount, wolf.target]).toEqual([horse, game.me]);
  horse.takeDamage(999);
  expect([game.mount, horse.alive]).toEqual([null, false]);
  // The wolf is taken out, so the 20 s that follow show only what happens to the body: it stays
  // visible, dead and among the pets.
  game.creatures = [horse];
  play(20);
  expect([horse.alive, horse.model.root.visible, game.pets]).toEqual([false, true, [horse]]);
  // Freed, the body goes.
  game.petCommand(horse, "liberar");
  play(6);
  expect([horse.alive, game.pets, game.creatures]).toEqual([false, [], []]);
});

test("who is freed in the saddle dismounts first, and a full bag keeps the barding on", () => {
  const { game } = start();
  const horse = pet(game, "cavalo");
  game.applyBarda(horse, { mat: "ferro", dura: 5 });
  game.mountPet(horse);
  const spare = game.state.inv;
  // One bow in each slot leaves no room for the barding. The release is then refused as a whole:
  // the rider stays mounted and the horse stays his.
  game.state.inv = Array.from({ length: BAG_SLOTS }, () => ({ id: "arco", qty: 1 }));
  game.petCommand(horse, "liberar");
  expect([game.mount, game.pets]).toEqual([horse, [horse]]);
  game.state.inv = spare;
  game.petCommand(horse, "liberar");
  expect([game.mount, game.pets, horse.barda, horse.owner]).toEqual([null, [], null, null]);
  // The barding keeps its 5 points of wear, and iron is not written on the item: toEqual passes
  // over a mat that is undefined, but would reject "ferro".
  expect(game.state.inv.at(-1)).toEqual({ id: "barda", qty: 1, dur: 5 });
});

test("a horse set free in the square walks out of town, and does not come back", () => {
  const { game, play } = start();
  game.placePlayer(5, 5);
  const horse = pet(game, "cavalo");
  // The horse stands at (7, 5), about 8.6 from the centre. A minute later it must be more than 34
  // away.
  game.petCommand(horse, "liberar");
  game.placePlayer(5, 30);
  play(60);
  expect(Math.hypot(horse.pos.x, horse.pos.z)).toBeGreaterThan(34);
});

test("told to attack while his master looks at him, a pet finds the foe of before", () => {
  const { game, hud } = start();
  game.placePlayer(FIELD.x, FIELD.z);
  const bear = pet(game, "urso_pardo");
  game.selectPet(bear);
  // No foe has been chosen yet, so the order is refused and the old command "seguir" stays in
  // force.
  game.petCommand(bear, "atacar");
  expect([bear.command, hud.lines.at(-1)]).toEqual(["seguir", "Escolha um alvo primeiro."]);
  const goblin = wild(game, "goblin", 6);
  game.target = goblin;
  // Selecting the bear comes after choosing the goblin. The order must still reach the goblin, and
  // make it the player's target again.
  game.selectPet(bear);
  game.petCommand(bear, "atacar");
  expect([bear.command, bear.target, game.target]).toEqual(["atacar", goblin, goblin]);
});

test("a pack animal carries within its reach, and its loss is said once", () => {
  const { game, hud, play } = start();
  game.placePlayer(FIELD.x, FIELD.z);
  game.state.skills.domar = 45;
  const buffalo = pet(game, "bufalo");
  // Told to stay, the buffalo does not walk back to its master, so the distances below hold while
  // time passes.
  buffalo.command = "ficar";
  const at = (far: number, seconds: number): number => {
    buffalo.pos.x = game.pos.x + far;
    play(seconds);
    return game.packNow;
  };
  // At 10 away the load is kept for 2 s but gone after 3.5 s, so a short straying is forgiven.
  // Back at 7 it returns at once, and at 13 it is lost without delay. That makes two losses, hence
  // two lines.
  expect([at(2, 0.1), at(7.9, 0.1), at(10, 2), at(10, 1.5), at(7, 0.1), at(13, 0.1)]).toEqual([
    145, 145, 145, 0, 145, 0,
  ]);
  expect(hud.lines.filter((line) => line === "O búfalo ficou longe: carga extra perdida.")).toHaveLength(2);
});

test("whoever rode when the page closed sits in the saddle again", () => {
  const first = start();
  const horse = pet(first.game, "cavalo");
  first.game.mountPet(horse);
  first.game.save();
  // The second game gets nothing but the saved record, and nobody calls mountPet: the saddle has
  // to be restored from the save.
  const { game, play } = start({ state: loadSave(), random: () => 0.99 });
  play(0.2);
  expect([game.mount?.type, game.mount?.mounted]).toEqual(["cavalo", true]);
});

test("animals that come at the same spot stand side by side", () => {
  const { game } = start();
  game.placePlayer(FIELD.x, FIELD.z);
  game.state.gold = 5000;
  // The player does not move between purchases, so all four horses arrive for the same place. They
  // cost 2200 of the 5000 gold.
  for (let i = 0; i < 4; i++) game.buyPet("cavalo", 550);
  const [...horses] = game.pets;
  expect(horses).toHaveLength(4);
  for (const a of horses) for (const b of horses) if (a !== b) expect(a.pos.distanceTo(b.pos)).toBeGreaterThan(1);
});

test("what makes no sense changes nothing", () => {
  const { game, hud } = start();
  game.state.gold = 1000;
  const before = JSON.stringify([game.state.gold, game.state.inv]);
  const lines = hud.lines.length;
  const stranger = wild(game, "lobo");
  game.releasePet(99);
  game.releasePet(0);
  game.petCommand(null, "seguir");
  expect(game.stowPet(stranger)).toBe(false);
  expect(game.wearBarda(stranger)).toBe(false);
  // A plain object inherits "constructor", so a bare table lookup would find something there. A
  // comparison with NaN is false, so a test for too little gold lets it through, and a negative
  // price would add gold.
  for (const [type, price] of [
    ["constructor", 5],
    ["cavalo", Number.NaN],
    ["cavalo", -5],
    ["cavalo", 0],
  ] as const)
    game.buyPet(type, price);
  expect([JSON.stringify([game.state.gold, game.state.inv]), game.pets, hud.lines.length]).toEqual([before, [], lines]);
  // A coat that is no number, one below the range and one above it; whatever is loaded must be a
  // whole number from 0 to 11.
  const odd = ["x", -1, 99].map((coat) => ({ type: "cavalo", name: null, hp: 5, command: "seguir", coat }));
  const { game: other } = start({ state: { ...game.state, pets: odd } as unknown as CharacterState });
  for (const { coat } of other.pets) expect(Number.isInteger(coat) && coat >= 0 && coat < 12).toBe(true);
});

test("a tap on a foe behind one's own bear means the foe while they fight, and the bear in peace", () => {
  vi.stubGlobal("innerWidth", 800);
  vi.stubGlobal("innerHeight", 800);
  const { game, hud, play } = start();
  game.placePlayer(FIELD.x, FIELD.z);
  const bear = pet(game, "urso_pardo", 0, 3.4);
  const wolf = wild(game, "lobo", 0, 3);
  for (const { status } of [bear, wolf]) status.para = 99;
  play(0.1);
  // project reads the camera's matrices, which are brought up to date by hand here before the
  // wolf's place on the screen is worked out.
  game.camera.updateMatrixWorld();
  const at = wolf.pos
    .clone()
    .setY(wolf.pos.y + 0.8)
    .project(game.camera);
  // Both taps hit the same pixel and differ only in the combat time. The projection runs from -1
  // to 1 with y upwards, the 800 pixel screen downwards: x = 0 gives 400, y = 0.5 gives 200.
  const tap = (fight: number): unknown => {
    game.inCombatT = fight;
    game.target = null;
    game.pickAt(400 * (1 + at.x), 400 * (1 - at.y));
    return game.target;
  };
  expect([tap(5) === wolf, hud.panelMode]).toEqual([true, null]);
  expect([tap(0) === bear, hud.panelMode, hud.panelArg]).toEqual([true, "pets", bear.id]);
  vi.unstubAllGlobals();
});

test("mount and followers come along through a gate; who was told to stay, stays", async () => {
  const { game } = start({ areas: ["ash"] });
  const [horse, wolf, llama] = [pet(game, "cavalo"), pet(game, "lobo"), pet(game, "lhama")] as const;
  game.petCommand(llama, "ficar");
  game.mountPet(horse);
  expect(await game.travel("ash")).toBe(true);
  // Beyond x = 600 lies the other area. The mount shares the rider's exact position, the wolf
  // arrives within 6, and the llama is left far behind.
  expect([game.pos.x > 600, game.mount, horse.pos.distanceTo(game.pos)]).toEqual([true, horse, 0]);
  expect(wolf.pos.distanceTo(game.pos)).toBeLessThan(6);
  expect(llama.pos.distanceTo(game.pos)).toBeGreaterThan(100);
});

test("a horse that its rider left for his work stays out of the fight that the work brings", () => {
  const { game, play } = start();
  game.placePlayer(FIELD.x, FIELD.z);
  Object.assign(game, { __god: true });
  const horse = pet(game, "cavalo");
  game.mountPet(horse);
  // The map points to the very field where the player stands, so he can dig without walking. Slot
  // 0, handed to startDigging, is this map.
  game.state.inv = [
    { id: "mapa_1", qty: 1, decoded: true, ...FIELD },
    { id: "picareta", qty: 1 },
  ];
  game.startDigging(0);
  play(4.2);
  const guards = game.treasureGuards.map(({ creature }) => creature);
  game.target = guards[0]!;
  game.markCombat();
  play(6);
  // Six seconds of fighting beside two guards leave the horse unhurt and without a target. Only
  // the explicit order that follows sends it in.
  expect([guards.length, horse.target, horse.hp]).toEqual([2, null, horse.maxHp]);
  game.petCommand(horse, "atacar");
  play(1);
  expect(horse.target).toBe(guards[0]);
});

test("a ghost tames nobody, and a stowed horse carries nobody", () => {
  const { game, play } = start({ random: () => 0.01 });
  game.placePlayer(FIELD.x, FIELD.z);
  const horse = pet(game, "cavalo", 1.5);
  game.stowPet(horse);
  // Goes on in single frames and stops as soon as the stowing is over, so interact comes at the
  // first moment when the horse is no longer there to mount.
  while (game.stow) play(1 / 60, 1 / 60);
  game.interact();
  expect([game.mount, game.countItem("animal")]).toEqual([null, 1]);

  // Full skills and a roll of 0.01 favour success, which leaves being a ghost as the reason for
  // the failure.
  game.state.skills.domar = game.state.skills.conhecimento = 100;
  game.damagePlayer(9999);
  play(2);
  game.target = wild(game, "cavalo");
  game.useSkill("domar");
  play(7);
  expect([game.state.ghost, game.pets]).toEqual([true, []]);
});
