import { flatLength, groundDist } from "../client/src/base/distance";
import { isRecord } from "../client/src/base/loose";
import { finite } from "../client/src/base/numbers";
import type { GroundPoint } from "../client/src/base/points";
import type { ToServer } from "../client/src/net/rules/messages";
import { companyOf, show } from "./lookups";
import { tellNodes } from "./nodes";
import { leaveParty, tellParty } from "./party";
import { truth } from "./records";
import { CANNOT_WRITE, inOwnVoice } from "./talk";
import { closeTrade } from "./trade";
import type { Handlers, Hero, Line, Player, Shown } from "./types";
import type { GameServer } from "./world";

/** Who is in the world, and what everybody sees of the others. */

/** Metres. */
const SIGHT = 120;
/** How long a "hello" waits for a message that brings an old place back, when it announces one and when not. */
const BACK_S = 5;
const HELLO_S = 0.1;
/** How long a broken line keeps its place. */
const SLEEP_S = 60;
/** Whoever is silent for so long has hidden his page: creatures leave him alone. */
const SILENT_S = 5;
/** Animals farther away than this do not lengthen their master's arm. */
const ANIMAL_NEAR = 30;

export const presenceHandlers: Handlers = {
  hello(world, line, message) {
    line.calls = !!message.calls;
    if (!line.player) line.hello = { message, until: world.now() + (message.back ? BACK_S : HELLO_S) };
  },

  state(world, line, state) {
    const { player } = line;
    if (!player) return;
    player.stateAt = world.now();
    show(player, state);
    tellCreatures(player, state);
  },
};

function tellCreatures(player: Player, { x, z, hp, gh, hd, lv, ar, pr, rp, pt }: ToServer["state"]): void {
  const { mob } = player;
  if (x !== undefined) mob.x = x;
  if (z !== undefined) mob.z = z;
  if (hp !== undefined || gh !== undefined) mob.alive = !player.shown.gh && finite(player.shown.hp, 1) > 0;
  if (hd !== undefined) mob.hidden = !!hd;
  if (lv !== undefined) mob.lv = lv;
  if (ar !== undefined) mob.ar = ar;
  if (pr !== undefined) mob.pr = pr;
  if (rp !== undefined) mob.rp = !!rp;
  if (pt === undefined) return;
  const places = pt.map((pet) => (Array.isArray(pet) ? { x: finite(pet[1], 1e9), z: finite(pet[2], 1e9) } : mob));
  mob.animals = places.filter((place) => groundDist(place, mob) < ANIMAL_NEAR);
}

/** Acts from where the nearest of a player and his animals stands: a tamer keeps back. */
export function atArmsLength<T>({ mob }: Player, to: GroundPoint, act: (mob: Player["mob"]) => T): T {
  const { x, z } = mob;
  let arm: GroundPoint = { x, z };
  for (const animal of mob.animals) if (groundDist(animal, to) < groundDist(arm, to)) arm = animal;
  mob.x = arm.x;
  mob.z = arm.z;
  try {
    return act(mob);
  } finally {
    mob.x = x;
    mob.z = z;
  }
}

const NAMELESS = "Alguém";
/** Under these names the game itself speaks. */
const RESERVED = new Set(["aviso", "servidor", "correio", "consignacao"]);

/** The name that others see. */
function publicName(name: string): string {
  const letters = name.normalize("NFD").replace(/[^a-z]/gi, "");
  return RESERVED.has(letters.toLowerCase()) ? NAMELESS : name.trim() || NAMELESS;
}

/** Lets a line into the world, at a new place. */
function arrive(world: GameServer, line: Line, hello: ToServer["hello"]): Player {
  const { name = "", color, skin, lk, x = 0, z = 0 } = hello;
  const id = world.nextPlayer++;
  const player: Player = {
    id,
    line,
    sleepsSince: 0,
    account: line.account,
    slot: line.slot,
    name: publicName(name),
    shown: {},
    whole: null,
    changes: "",
    dirty: new Set(),
    stateAt: world.now(),
    mob: { id, x, z, alive: true, hidden: false, party: null, animals: [] },
    knows: new Set(),
    knowsMobs: new Set(),
    corpses: "",
    bodies: "",
    party: null,
    struckBy: new Map(),
    young: false,
  };
  show(player, { name: player.name, color, skin, lk: lk ?? undefined, x, z });
  world.players.set(id, player);
  line.player = player;
  return player;
}

/** Answers a "hello" that has waited. */
export function welcome(world: GameServer, line: Line): void {
  if (!line.hello) return;
  const { message } = line.hello;
  line.hello = null;
  const back = line.player !== null;
  const player = line.player ?? arrive(world, line, message);
  world.say(line, {
    t: "welcome",
    id: player.id,
    count: world.players.size,
    now: Math.round(world.now() * 1000),
    feat: world.features,
    day: world.data.day,
    log: world.data.log,
  });
  if (world.rate !== 1) world.say(line, { t: "cfg", skillRate: world.rate, statRate: world.rate });
  world.say(line, { t: "houses", l: [] });
  tellNodes(world, player);
  if (player.party) tellParty(world, player.party);
  if (world.fails) world.tell(player, inOwnVoice(CANNOT_WRITE));
  if (back) return;
  for (const other of world.players.values()) if (other !== player) world.tell(other, { t: "join", name: player.name });
}

/** Gives somebody whose line broke his place back, or clears it. Runs when an account has come in. */
export function wake(world: GameServer, line: Line, samePlace: boolean): void {
  for (const player of world.players.values()) {
    if (player.line || player.account !== line.account) continue;
    if (!samePlace || player.slot !== line.slot || !line.hello) {
      leaveWorld(world, player);
      continue;
    }
    player.line = line;
    line.player = player;
    player.stateAt = world.now();
    forgetSeen(player);
  }
  if (line.player) {
    line.player.account = line.account;
    line.player.slot = line.slot;
  }
}

/** From now on he is told everything whole again. */
function forgetSeen(player: Player): void {
  player.knows.clear();
  player.knowsMobs.clear();
  player.corpses = "";
  player.bodies = "";
}

/** Shows the name and the looks of the account's character, whatever "hello" said. */
export function dress(world: GameServer, player: Player, hero: Hero | null): void {
  player.account = player.line?.account ?? null;
  player.slot = player.line?.slot ?? 0;
  if (!hero) {
    player.young = false;
    show(player, { yg: 0, cg: "" });
    return;
  }
  const { color, skin, look } = truth(hero);
  player.name = publicName(hero.name);
  show(player, {
    name: player.name,
    color: typeof color === "string" ? color.slice(0, 9) : undefined,
    skin: typeof skin === "string" ? skin.slice(0, 9) : undefined,
    lk: isRecord(look) ? { sex: look.sex, hair: look.hair, hairColor: look.hairColor, beard: look.beard } : undefined,
    cg: companyOf(world, hero)?.tag ?? "",
  });
}

export function leaveWorld(world: GameServer, player: Player): void {
  if (!world.players.delete(player.id)) return;
  closeTrade(world, player, `${player.name} saiu do mundo.`);
  leaveParty(world, player);
  if (player.line) player.line.player = null;
  for (const other of world.players.values()) world.tell(other, { t: "leave", name: player.name });
}

/** The line is over. Whoever has an account and did not close it himself keeps his place for a while. */
export function lineEnded(world: GameServer, line: Line, closed: boolean): void {
  const { player } = line;
  line.player = null;
  if (!player) return;
  if (closed || !player.account) leaveWorld(world, player);
  else fallAsleep(world, player);
}

/** His line is over, but his place is kept. */
export function fallAsleep(world: GameServer, player: Player): void {
  player.line = null;
  player.sleepsSince = world.now();
  closeTrade(world, player, `A conexão de ${player.name} caiu: a troca foi fechada.`);
}

/** The players as the creatures may know them now. */
export function watchSleepers(world: GameServer): void {
  const now = world.now();
  for (const player of world.players.values()) {
    const absent = !player.line || now - player.stateAt > SILENT_S;
    player.mob.hidden = absent || !!player.shown.hd;
    player.mob.party = player.party?.id ?? null;
    if (!player.line && now - player.sleepsSince > SLEEP_S) leaveWorld(world, player);
  }
}

/** Everybody is written down once a step, whole and as what changed; a player's message only joins the texts. */
export function tellStates(world: GameServer): void {
  const players = [...world.players.values()];
  for (const player of players) {
    const changes: Shown = { id: player.id };
    for (const name of player.dirty) changes[name] = player.shown[name];
    player.changes = JSON.stringify(changes);
    if (player.dirty.size) player.whole = null;
    player.dirty.clear();
  }
  // Each is compared with each, in every step: plain numbers make that cheap.
  const places = { x: Float64Array.from(players, byX), z: Float64Array.from(players, byZ) };
  for (const [i, viewer] of players.entries()) {
    if (!viewer.line) continue;
    if (world.isBehind(viewer.line)) {
      forgetSeen(viewer);
      continue;
    }
    const seen = inSight(i, players, places);
    if (!seen.length && !viewer.knows.size) continue;
    let news = seen.length !== viewer.knows.size;
    const texts = seen.map((other) => {
      if (viewer.knows.has(other.id)) return other.changes;
      news = true;
      other.whole ??= JSON.stringify({ id: other.id, ...other.shown });
      return other.whole;
    });
    viewer.line.write(`{"t":"states","on":${players.length},"list":[${texts.join(",")}]}`);
    if (news) viewer.knows = new Set(seen.map(({ id }) => id));
  }
}

const byX = ({ mob }: Player): number => mob.x;
const byZ = ({ mob }: Player): number => mob.z;

/** Whom the player of a number sees. */
function inSight(viewer: number, players: readonly Player[], { x, z }: { x: Float64Array; z: Float64Array }): Player[] {
  const seen: Player[] = [];
  for (let i = 0; i < players.length; i++)
    if (flatLength(x[i]! - x[viewer]!, z[i]! - z[viewer]!) <= SIGHT && i !== viewer) seen.push(players[i]!);
  return seen;
}
