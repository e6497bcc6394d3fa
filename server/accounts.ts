import { isRecord } from "../client/src/base/loose";
import { NAME_MAX } from "../client/src/net/rules/messages";
import { greetOwner, heardBody } from "./bodies";
import { leaveCompany, tellCompany } from "./company";
import { companyOf, heroOf } from "./lookups";
import { digest, makeSalt, makeToken, sameHash } from "./passwords";
import { dress, fallAsleep, leaveWorld, wake, welcome } from "./players";
import { keepRecord, RECORD_MAX, truth } from "./records";
import { tellRoads } from "./roads";
import type { Account, Handlers, Hero, Line, Result } from "./types";
import type { GameServer } from "./world";
import { checkYoung } from "./young";

/** Who plays, and the characters that the server keeps for them. */

const NAME = /^[\w-]{3,16}$/;
const PASSWORD = { least: 6, most: 72 };
const TOKENS = 8;
const TRIES = 5;
const BLOCK_S = 60;
/** Until the line of a device ends whose account went elsewhere. */
const KICK_S = 1;

/** An unknown name costs as much time as a wrong password. */
const NOBODY = { salt: "00".repeat(16), hash: "" };

const keyOf = (user: string): string => user.trim().toLowerCase();

interface Request {
  slot?: number;
  del?: number[];
}

export const accountHandlers: Handlers = {
  async register(world, line, { user, pass, ...request }) {
    const name = user.trim();
    if (!NAME.test(name)) return refuse(line, "O nome da conta tem de 3 a 16 letras, números, hífens ou sublinhados.");
    if (pass.length < PASSWORD.least || pass.length > PASSWORD.most)
      return refuse(line, `A senha tem de ${PASSWORD.least} a ${PASSWORD.most} caracteres.`);
    const taken = "Esse nome de conta já existe: escolha outro ou entre com a senha.";
    if (world.data.accounts.has(keyOf(name))) return refuse(line, taken);
    const salt = makeSalt();
    const hash = await world.secrets.hash(pass, salt);
    // Somebody else may have taken the name meanwhile.
    if (world.data.accounts.has(keyOf(name))) return refuse(line, taken);
    const account: Account = { name, salt, hash, tokens: [], heroes: [null, null, null], wrong: 0, blockedUntil: 0 };
    world.data.accounts.set(keyOf(name), account);
    enter(world, line, account, request, { fresh: true });
  },

  async login(world, line, { user, pass, ...request }) {
    const account = world.data.accounts.get(keyOf(user));
    if (account && account.blockedUntil > world.now())
      return refuse(line, "Muitas senhas erradas: espere um minuto e tente de novo.", { blocked: true });
    const { salt, hash } = account ?? NOBODY;
    const right = sameHash(await world.secrets.hash(pass, salt), hash);
    if (!account || !right) {
      if (account && ++account.wrong >= TRIES) {
        account.wrong = 0;
        account.blockedUntil = world.now() + BLOCK_S;
      }
      return refuse(line, "Conta ou senha incorreta.");
    }
    account.wrong = 0;
    enter(world, line, account, request, { whole: true });
  },

  resume(world, line, { token, ...request }) {
    const account = world.data.accounts.get(keyOf(token.split(".", 1)[0] ?? ""));
    const known = digest(token);
    if (!account?.tokens.some((kept) => sameHash(kept, known))) {
      welcome(world, line);
      return refuse(line, "A sessão venceu: entre na conta de novo.", { expired: true });
    }
    enter(world, line, account, request, {});
  },

  logout(world, line) {
    line.account = null;
    if (line.player) dress(world, line.player, null);
    world.say(line, { t: "auth", ok: false, out: true });
  },

  called: (world, line, { n }) => world.heardCall(heroOf(line), n),

  save(world, line, { state }) {
    const why = save(world, line, state);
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

interface Entry {
  fresh?: boolean;
  /** The client takes the stored character over, whatever it has. */
  whole?: boolean;
}

function enter(world: GameServer, line: Line, account: Account, request: Request, { fresh, whole }: Entry): void {
  const slot = request.slot ?? 0;
  // The same person comes back to his place; on another device he leaves it first.
  for (const other of world.lines)
    if (other !== line && other.account === account) kick(world, other, !whole && !fresh && other.slot === slot);
  line.account = account;
  line.slot = slot;
  wake(world, line, !whole && !fresh);
  welcome(world, line);

  for (const gone of request.del ?? []) {
    const hero = account.heroes[gone];
    account.heroes[gone] = null;
    if (hero) forgetHero(world, hero);
  }
  const token = `${account.name}.${makeToken()}`;
  account.tokens = [...account.tokens, digest(token)].slice(-TOKENS);
  line.told = false;
  // A token that a crash forgets would lock its owner out.
  world.whenSafe(() => {
    if (line.account === account && !line.gone) answer(world, line, account, request, token, { fresh, whole });
  });
}

function answer(
  world: GameServer,
  line: Line,
  account: Account,
  request: Request,
  token: string,
  { fresh }: Entry,
): void {
  const { slot } = line;
  const hero = account.heroes[slot] ?? null;
  // A typed login hears the open results like any other: its device may be ahead of the server's copy.
  const news: Result[] = [];
  const others = account.heroes.flatMap((other, at) =>
    other && at !== slot ? [{ slot: at, char: named(other, truth(other)) }] : [],
  );
  line.told = true;
  world.say(line, {
    t: "auth",
    ok: true,
    user: account.name,
    token,
    char: hero ? named(hero, JSON.parse(hero.text)) : null,
    ...(fresh && { fresh }),
    ...(others.length && { others }),
    ...(request.del?.length && { del: request.del }),
  });

  if (line.player) dress(world, line.player, hero);
  if (!hero) return;
  for (const result of hero.open) {
    world.say(line, result);
    result.told = true;
  }
  tellNews(world, line, news);
  checkYoung(world, line, true);
  tellRoads(world, line);
  const company = companyOf(world, hero);
  if (company) tellCompany(world, company);
  greetOwner(world, line, hero);
}

/** A deleted character leaves nothing behind for others to buy, and no company without a head. */
function forgetHero(world: GameServer, hero: Hero): void {
  world.data.listings = world.data.listings.filter(({ seller }) => seller !== hero.uid);
  leaveCompany(world, hero);
}

const named = (hero: Hero, record: object): object => ({ ...record, name: hero.name });

function tellNews(world: GameServer, line: Line, news: Result[]): void {
  const sales = news.filter(({ t }) => t === "csold");
  const letters = news.filter(({ t }) => t === "mail");
  if (sales.length) world.say(line, { t: "cnews", l: sales });
  if (letters.length) world.say(line, { t: "mnews", l: letters });
}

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
