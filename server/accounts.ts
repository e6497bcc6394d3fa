import { isRecord } from "../client/src/base/loose";
import { NAME_MAX } from "../client/src/net/rules/messages";
import { heardBody, tellOwner } from "./bodies";
import { askAgain, callFor } from "./calls";
import { leaveCompany, tellCompany } from "./company";
import { companyOf, heroOf } from "./lookups";
import { digest, makeSalt, makeToken, sameHash } from "./passwords";
import { dress, fallAsleep, leaveWorld, wake, welcome } from "./players";
import { keepRecord, RECORD_MAX } from "./records";
import { tellRoads } from "./roads";
import { CANNOT_WRITE } from "./talk";
import type { Account, Device, Handlers, Hero, Line } from "./types";
import type { GameServer } from "./world";
import { checkYoung } from "./young";

/** Who plays, and the characters that the server keeps for them. */

const NAME = /^[\w-]{3,16}$/;
const PASSWORD = { least: 6, most: 72 };
const DEVICES = 8;
const TRIES = 5;
const BLOCK_S = 60;
/** Until the line of a device ends whose account went elsewhere, and how long its last save is waited for. */
const KICK_S = 1;
const LAST_SAVE_S = 1;

/** An unknown name costs as much time as a wrong password. */
const NOBODY = { salt: "00".repeat(16), hash: "" };

const keyOf = (user: string): string => user.trim().toLowerCase();

/** One password after the other: each costs much. Null when nobody waits for it any more. */
function hashOf(world: GameServer, line: Line, pass: string, salt: string): Promise<string | null> {
  const hash = world.hashing.then(() => (line.gone ? null : world.secrets.hash(pass, salt)));
  world.hashing = hash.catch(() => null);
  return hash;
}

interface Request {
  slot?: number;
  del?: number[];
  /** The account was made for it. */
  fresh?: boolean;
}

async function enterBy(
  world: GameServer,
  line: Line,
  account: Account | undefined,
  pass: string,
  request: Request,
  wrong: string,
): Promise<void> {
  if (account && account.blockedUntil > world.now())
    return refuse(line, "Muitas senhas erradas: espere um minuto e tente de novo.", { blocked: true });
  const { salt, hash } = account ?? NOBODY;
  const given = await hashOf(world, line, pass, salt);
  if (given === null) return;
  if (!account || !sameHash(given, hash)) {
    if (account && ++account.wrong >= TRIES) {
      account.wrong = 0;
      account.blockedUntil = world.now() + BLOCK_S;
    }
    return refuse(line, wrong);
  }
  account.wrong = 0;
  await enter(world, line, account, request);
}

export const accountHandlers: Handlers = {
  async register(world, line, { user, pass, ...request }) {
    const name = user.trim();
    if (!NAME.test(name)) return refuse(line, "O nome da conta tem de 3 a 16 letras, números, hífens ou sublinhados.");
    if (pass.length < PASSWORD.least || pass.length > PASSWORD.most)
      return refuse(line, `A senha tem de ${PASSWORD.least} a ${PASSWORD.most} caracteres.`);
    const taken = "Esse nome de conta já existe: escolha outro ou entre com a senha.";
    const known = world.data.accounts.get(keyOf(name));
    // Who registers twice with one password did not hear the first answer.
    if (known) return enterBy(world, line, known, pass, request, taken);
    const salt = makeSalt();
    const hash = await hashOf(world, line, pass, salt);
    if (hash === null) return;
    // Somebody else may have taken the name meanwhile.
    if (world.data.accounts.has(keyOf(name))) return refuse(line, taken);
    const account: Account = { name, salt, hash, devices: [], heroes: [null, null, null], wrong: 0, blockedUntil: 0 };
    world.data.accounts.set(keyOf(name), account);
    await enter(world, line, account, { ...request, fresh: true });
  },

  login: (world, line, { user, pass, ...request }) =>
    enterBy(world, line, world.data.accounts.get(keyOf(user)), pass, request, "Conta ou senha incorreta."),

  resume(world, line, { token, ...request }) {
    const account = world.data.accounts.get(keyOf(token.split(".", 1)[0] ?? ""));
    const used = digest(token);
    const device = account?.devices.find((tokens) => tokens.some((kept) => sameHash(kept, used)));
    if (!account || !device) {
      welcome(world, line);
      return refuse(line, "A sessão venceu: entre na conta de novo.", { expired: true });
    }
    device.splice(0, device.length, used);
    return enter(world, line, account, request, device);
  },

  logout(world, line) {
    const { account, device } = line;
    if (account) account.devices = account.devices.filter((each) => each !== device);
    world.touch();
    line.account = null;
    if (line.player) dress(world, line.player, null);
    world.say(line, { t: "auth", ok: false, out: true });
  },

  save(world, line, { state }) {
    const why = save(world, line, state) ?? (world.fails ? CANNOT_WRITE : null);
    line.refused = why !== null;
    world.say(line, why ? { t: "saved", ok: false, err: why } : { t: "saved", ok: true });
  },
};

const refuse = (line: Line, err: string, more: object = {}): void =>
  line.write(JSON.stringify({ t: "auth", ok: false, err, ...more }));

function save(world: GameServer, line: Line, state: unknown): string | null {
  const { account, slot } = line;
  if (!account) return "Entre numa conta para salvar no servidor.";
  if (!isRecord(state) || typeof state.name !== "string" || !state.name.trim()) return "O personagem não é válido.";
  const text = JSON.stringify(state);
  if (Buffer.byteLength(text) > RECORD_MAX) return "O personagem é grande demais para o servidor.";
  let hero = account.heroes[slot];
  if (hero) {
    const why = keepRecord(hero, text, state);
    if (why) return why;
  } else {
    hero = {
      uid: world.data.next++,
      name: state.name.trim().slice(0, NAME_MAX),
      text,
      rev: 0,
      saved: 0,
      open: [],
      play: 0,
      grown: false,
      body: null,
    };
    account.heroes[slot] = hero;
    keepRecord(hero, text, state);
  }
  hero.at = world.now();
  world.touch();
  if (line.player) dress(world, line.player, hero);
  checkYoung(world, line);
  heardBody(world, line, hero, state);
  return null;
}

/** Lets somebody in: with a password at a new device, or back at one that is known. */
function enter(
  world: GameServer,
  line: Line,
  account: Account,
  request: Request,
  device?: Device,
): Promise<void> | undefined {
  const elsewhere = [...world.lines].filter((other) => other !== line && other.account === account);
  // A device that comes back has its newest record itself. Any other one begins where the last one is.
  const heroes = elsewhere.flatMap((other) => (device && other.device === device ? [] : (heroOf(other) ?? [])));
  if (!heroes.length) {
    admit(world, line, account, request, device);
    return undefined;
  }
  return new Promise((done) =>
    callFor(world, heroes, LAST_SAVE_S, () => {
      if (!line.gone) admit(world, line, account, request, device);
      done();
    }),
  );
}

function admit(world: GameServer, line: Line, account: Account, request: Request, device?: Device): void {
  const slot = request.slot ?? 0;
  const back = device !== undefined;
  // The same person comes back to his place; on another device he leaves it first.
  for (const other of world.lines)
    if (other !== line && other.account === account) kick(world, other, back && other.slot === slot);
  line.account = account;
  line.slot = slot;
  line.device = device ?? [];
  wake(world, line, back);
  welcome(world, line);

  for (const gone of request.del ?? []) {
    const hero = account.heroes[gone];
    account.heroes[gone] = null;
    if (hero) forgetHero(world, hero);
  }
  const token = `${account.name}.${makeToken()}`;
  line.device.push(digest(token));
  account.devices = [...account.devices.filter((each) => each !== line.device), line.device].slice(-DEVICES);
  line.told = false;
  // A token that a crash forgets would lock its owner out.
  world.whenSafe(() => {
    if (line.account === account && !line.gone) answer(world, line, account, request, token);
  });
}

function answer(world: GameServer, line: Line, account: Account, request: Request, token: string): void {
  const { slot } = line;
  const hero = account.heroes[slot] ?? null;
  const others = account.heroes.flatMap((other, at) =>
    other && at !== slot ? [{ slot: at, char: recordOf(other) }] : [],
  );
  line.told = true;
  world.say(line, {
    t: "auth",
    ok: true,
    user: account.name,
    token,
    char: hero && recordOf(hero),
    ...(request.fresh && { fresh: true }),
    ...(others.length && { others }),
    ...(request.del?.length && { del: request.del }),
  });

  if (line.player) dress(world, line.player, hero);
  if (!hero) return;
  // Results that are open are told to everybody: the device may be ahead of the record that is kept here.
  for (const result of hero.open) if (!world.unsafe.has(result)) world.sayResult(line, result, true);
  askAgain(world, line);
  checkYoung(world, line, true);
  tellRoads(world, line);
  const company = companyOf(world, hero);
  if (company) tellCompany(world, company);
  tellOwner(world, hero);
}

/** A deleted character leaves nothing behind for others to buy, and no company without a head. */
function forgetHero(world: GameServer, hero: Hero): void {
  world.data.listings = world.data.listings.filter(({ seller }) => seller !== hero.uid);
  leaveCompany(world, hero);
}

/** As its client sent it, under the name of its first save. */
const recordOf = (hero: Hero): object => ({ ...JSON.parse(hero.text), name: hero.name });

/** The account went to another line: this one loses its rights at once, and ends when it has been told. */
function kick(world: GameServer, line: Line, keepsPlace: boolean): void {
  world.say(line, { t: "kicked" });
  line.account = null;
  line.endsAt = world.now() + KICK_S;
  const { player } = line;
  line.player = null;
  line.hello = null;
  if (!player) return;
  if (keepsPlace) fallAsleep(world, player);
  else leaveWorld(world, player);
}
