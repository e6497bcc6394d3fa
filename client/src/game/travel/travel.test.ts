import { afterEach, expect, test } from "vitest";
import { caravanFare } from "../../data/caravan-fare";
import { CARAVAN_POSTS, travelSpot } from "../../data/caravan-posts";
import type { NetClient, NetMessage } from "../../net/types";
import { startHeadless } from "../../start/headless/start-headless";
import type { Door } from "../../world/types";

let running: ReturnType<typeof startHeadless>;
afterEach(() => running.stop());

/** A rich traveller before the valley's master, who knows the way to Cinzaterra. */
function traveller() {
  running = startHeadless();
  const { game } = running;
  Object.assign(game.state, { gold: 500, viagem: ["vila", "ash"] });
  const { x, z } = travelSpot("vila")!;
  game.placePlayer(x, z);
  return running;
}

const there = (game: ReturnType<typeof traveller>["game"]): boolean => game.pos.x > 800;

/** A server that only listens. */
function listening(game: ReturnType<typeof traveller>["game"], ...features: string[]): NetMessage[] {
  const sent: NetMessage[] = [];
  const client: NetClient = {
    ...{ connected: true, id: 1, account: "ana" },
    send: (message) => sent.push(message),
    saveChar: () => sent.push({ t: "save" }),
  };
  game.net = client;
  game.netFeat = new Set(features);
  return sent;
}

test("a trip costs what the button said, and nothing when the crossing fails", async () => {
  const { game } = traveller();
  const fare = caravanFare("vila", "ash", game.weight());
  const { travel } = game;
  game.travel = async () => false; // the way is blocked before anybody is set down
  expect(game.travelGo("ash")).toBe(true);
  expect([game.state.gold, there(game)]).toEqual([500, false]);
  game.travel = travel;
  expect(game.travelGo("ash")).toBe(true);
  expect([game.state.gold, there(game)]).toEqual([500 - fare, true]);
});

test.each(["constructor", "nada", "vila", "ice"])("no caravan drives to %s", (to) => {
  const { game } = traveller();
  expect([game.travelGo(to), game.state.gold, there(game)]).toEqual([false, 500, false]);
});

test("a new post and its area are one save", () => {
  const { game, play } = traveller();
  let saves = 0;
  game.save = () => ++saves > 0;
  const { x, z } = CARAVAN_POSTS.coast;
  game.placePlayer(x, z);
  play(0.6);
  expect([game.visits(), game.mundiSeen(), saves]).toEqual([["vila", "ash", "coast"], ["coast"], 1]);
});

test("a server decides, and what was earned meanwhile stays", () => {
  const { game } = traveller();
  const sent = listening(game, "viagem");
  expect([game.travelGo("ash"), game.travelGo("ash")]).toEqual([true, false]);
  expect(sent.map(({ t }) => t)).toEqual(["save", "viajar"]);
  expect([game.state.gold, there(game)]).toEqual([500, false]);
  game.state.gold += 30;
  game.onTravelMsg({ t: "vok", to: "ash", cost: 40, gold: 460, rev: 12 });
  expect([game.state.gold, game.state.srvRev, there(game)]).toEqual([490, 12, true]);
});

test("an answer that comes after the wait was given up leaves what was earned meanwhile", () => {
  const { game, play } = traveller();
  listening(game, "viagem");
  game.travelGo("ash");
  play(11);
  game.state.gold += 30;
  game.onTravelMsg({ t: "vok", to: "ash", cost: 40, gold: 460 });
  expect([game.state.gold, there(game)]).toEqual([490, true]);
});

test.each([
  [{ t: "vok", to: "nada", cost: 40, gold: 460 }, 500, false],
  [{ t: "vok", to: "ash", cost: 40 }, 460, true],
  [{ t: "vok", to: "ash", cost: 9000, gold: "x" }, 0, true],
  [{ t: "verr", err: "Não." }, 500, false],
])("the answer %j ends the wait", (message, gold, arrived) => {
  const { game } = traveller();
  listening(game, "viagem");
  game.travelGo("ash");
  game.onTravelMsg(message);
  expect([game.travelWait, game.state.gold, there(game)]).toEqual([null, gold, arrived]);
});

test("no answer, or a cut line, ends the wait too", () => {
  const { game, play } = traveller();
  listening(game, "viagem");
  game.travelGo("ash");
  play(9);
  expect(game.travelWait).toBe("ash");
  play(2);
  expect(game.travelWait).toBeNull();
  game.travelGo("ash");
  game.net = null;
  play(0.1);
  expect([game.travelWait, game.state.gold]).toEqual([null, 500]);
});

test("a protected newcomer is asked at the gate, before the way into a red area", async () => {
  const { game } = traveller();
  const sent = listening(game);
  game.young = true;
  expect([await game.travel("coast"), game.young]).toEqual([true, true]);
  const from = game.pos.clone();
  expect([await game.travel("swamp"), game.pos.equals(from), game.lastCross]).toEqual([false, true, null]);
  expect([game.ui.panelMode, game.ui.panelArg]).toEqual(["young", "red"]);
  game.youngGiveUp("red");
  expect(game.riskAt()).toBe("semlei");
  expect(sent.filter(({ t }) => t === "young_off")).toEqual([{ t: "young_off", why: "red" }]);
});

/** A warrior before the grate of the Ossário. */
function atTheGrate() {
  const { game, play } = traveller();
  const door = { x: 0, z: 0, open: false, t: 0, left: null, col: { on: true } } as unknown as Door;
  game.world.ossDoor = door;
  game.placePlayer(0, -2.4);
  return { game, play, door };
}

test("the grate takes a key from outside and none from inside, and falls on nobody", () => {
  const { game, play, door } = atTheGrate();
  expect([game.ossLabel(door), game.ossarioUse()]).toEqual(["Grade do Ossário (trancada)", false]);
  expect(game.boneKeyGet()).toBe(true);
  expect([game.ossLabel(door), game.ossarioUse()]).toEqual(["Usar a Chave de Osso", true]);
  expect([game.countItem("chave_osso"), door.open, door.left, door.col.on]).toEqual([0, true, 60, false]);
  game.placePlayer(0, 0.2);
  play(61);
  expect(door.open).toBe(true);
  game.placePlayer(0, 6);
  play(0.6);
  expect([door.open, door.col.on, door.left]).toEqual([false, true, null]);
  game.placePlayer(0, 2.4);
  expect([game.ossLabel(door), game.ossarioUse()]).toEqual(["Erguer a grade (sair)", true]);
});

test("online the grate moves for everybody, when the server says so", () => {
  const { game, play, door } = atTheGrate();
  const sent = listening(game, "ossario");
  game.addItem("chave_osso");
  expect([game.ossarioUse(), game.ossarioUse()]).toEqual([true, false]);
  expect(sent.map(({ t }) => t)).toEqual(["save", "ossario"]);
  expect([door.open, game.countItem("chave_osso")]).toEqual([false, 1]);
  game.onOssMsg({ t: "ook", key: 1, rev: 9 });
  game.onOssMsg({ t: "odoor", left: 42 });
  expect([door.open, door.left, game.countItem("chave_osso"), game.state.srvRev]).toEqual([true, 42, 0, 9]);
  game.placePlayer(0, 0.2);
  game.onOssMsg({ t: "odoor" });
  expect(door.open).toBe(true);
  game.placePlayer(0, 6);
  play(0.2);
  expect(door.open).toBe(false);
});
