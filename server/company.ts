import { nearBank } from "../client/src/data/bankers";
import type { ItemStack } from "../client/src/data/types";
import { countOf, goodsText, mergeIntoBank } from "../client/src/net/rules/goods";
import { pickFrom } from "../client/src/net/rules/offer";
import { COMPANY, chestRefusal, companyName, companyTag, foundingRefusal } from "../client/src/net/rules/refusals";
import { companyOf, heroById, heroOf, playerMeant, playerOf, show } from "./lookups";
import { clientBag, goldOf, holds } from "./records";
import type { Company, Handlers, Hero, Line } from "./types";
import type { GameServer } from "./world";

/** Groups that last: members, a tag, a chat and a common chest. */

const refuse = (world: GameServer, line: Line, err: string): void => world.say(line, { t: "coerr", err });

const chestOf = ({ items, gold, log }: Company): object => ({ items, gold, log, cap: COMPANY.chest });

const wholeGold = (value: unknown): number | null =>
  value === undefined ? 0 : Number.isSafeInteger(value) && Number(value) >= 0 ? Number(value) : null;

/** The chest can be used by members at a bank. */
function atChest(world: GameServer, line: Line): { hero: Hero; company: Company } | null {
  const hero = heroOf(line);
  const company = hero && companyOf(world, hero);
  if (!hero || !company || !line.player) {
    refuse(world, line, "Você não é de nenhuma companhia.");
    return null;
  }
  if (nearBank(line.player.mob.x, line.player.mob.z)) return { hero, company };
  refuse(world, line, "O cofre da companhia fica no banco.");
  return null;
}

function note(company: Company, hero: Hero, txt: string): void {
  company.log = [...company.log, { who: hero.name, txt }].slice(-COMPANY.log);
}

/** The company of which the line's character is the head. */
function led(world: GameServer, line: Line): Company | null {
  const hero = heroOf(line);
  const company = hero && companyOf(world, hero);
  if (company && company.leader === hero?.uid) return company;
  refuse(world, line, "Só o líder da companhia pode fazer isso.");
  return null;
}

const memberNamed = (world: GameServer, company: Company, name: string): Hero | undefined =>
  company.members
    .map((uid) => heroById(world, uid))
    .find((hero): hero is Hero => hero?.name.toLowerCase() === name.trim().toLowerCase());

export const companyHandlers: Handlers = {
  cocreate(world, line, message) {
    const hero = heroOf(line);
    if (!hero) return refuse(world, line, "A companhia só funciona online, com uma conta no servidor.");
    if (companyOf(world, hero)) return refuse(world, line, "Saia da sua companhia antes de fundar outra.");
    const name = companyName(message.name);
    const tag = companyTag(message.tag);
    const why = foundingRefusal(name, tag, goldOf(hero));
    if (why) return refuse(world, line, why);
    const taken = world.data.companies.some(
      (other) => other.tag === tag || other.name.toLowerCase() === name.toLowerCase(),
    );
    if (taken) return refuse(world, line, "Esse nome ou essa sigla já tem dono: escolha outro.");
    const company: Company = {
      id: `c${world.data.next++}`,
      name,
      tag,
      leader: hero.uid,
      members: [hero.uid],
      items: [],
      gold: 0,
      log: [],
    };
    world.data.companies.push(company);
    world.decide(hero, { t: "cook", op: "create", give: [], get: [], goldGive: COMPANY.create, goldGet: 0 });
    tellCompany(world, company);
  },

  coinvite(world, line, { to, toName = "" }) {
    const company = led(world, line);
    if (!company) return;
    const player = playerMeant(world, to, toName);
    const guest = player && heroOf(player);
    if (!player?.line || !guest) return refuse(world, line, "Esse jogador não está no mundo com uma conta.");
    if (companyOf(world, guest)) return refuse(world, line, `${guest.name} já é de uma companhia.`);
    if (company.members.length >= COMPANY.max)
      return refuse(world, line, `A companhia está cheia: cabem ${COMPANY.max} membros.`);
    world.invites.set(`company:${company.id}:${guest.uid}`, world.now() + COMPANY.inviteTtl / 1000);
    const { id, name, tag } = company;
    world.tell(player, { t: "coinvited", id, name, tag, from: line.player?.name ?? "" });
  },

  coanswer(world, line, { id, yes }) {
    const hero = heroOf(line);
    const company = world.data.companies.find((each) => each.id === id);
    if (!hero || !company || !world.takeInvite(`company:${company.id}:${hero.uid}`))
      return refuse(world, line, "Esse convite não vale mais: peça outro.");
    if (!yes) return;
    if (companyOf(world, hero)) return refuse(world, line, "Saia da sua companhia antes de entrar em outra.");
    if (company.members.length >= COMPANY.max) return refuse(world, line, "A companhia ficou cheia.");
    company.members.push(hero.uid);
    world.touch();
    tellCompany(world, company);
  },

  coleave(world, line) {
    const hero = heroOf(line);
    if (hero) leaveCompany(world, hero, "Você saiu");
  },

  cokick(world, line, { name }) {
    const company = led(world, line);
    const member = company && memberNamed(world, company, name);
    if (!company) return;
    if (!member || member === heroOf(line)) return refuse(world, line, "Não há outro membro com esse nome.");
    leaveCompany(world, member, "O líder expulsou você");
  },

  colead(world, line, { name }) {
    const company = led(world, line);
    const member = company && memberNamed(world, company, name);
    if (!company) return;
    if (!member) return refuse(world, line, "Não há membro com esse nome.");
    company.leader = member.uid;
    world.touch();
    tellCompany(world, company);
  },

  cochat(world, line, { text }) {
    const hero = heroOf(line);
    const company = hero && companyOf(world, hero);
    if (!company || !hero) return refuse(world, line, "Você não é de nenhuma companhia (/companhia).");
    for (const player of online(world, company))
      world.tell(player, { t: "cochat", tag: company.tag, name: hero.name, text });
  },

  cochest(world, line) {
    const found = atChest(world, line);
    if (found) world.say(line, { t: "cochest", ...chestOf(found.company) });
  },

  codep(world, line, { i, qty, gold }) {
    const found = atChest(world, line);
    if (!found) return;
    const { hero, company } = found;
    const sum = wholeGold(gold);
    const item = i === undefined ? null : pickFrom(clientBag(hero), i, qty);
    if (sum === null || sum > goldOf(hero)) return refuse(world, line, "Você não tem esse ouro na mochila.");
    if (i !== undefined && (!item || !holds(hero, [item])))
      return refuse(world, line, "Esse item não está na sua mochila: escolha de novo.");
    const why = item && chestRefusal(item);
    if (why) return refuse(world, line, why);
    if (!item && !sum) return refuse(world, line, "Escolha um item ou ouro para guardar.");
    const give: ItemStack[] = item ? [item] : [];
    const items = mergeIntoBank(company.items, give, COMPANY.chest);
    if (!items) return refuse(world, line, "O cofre da companhia está cheio.");
    if (company.gold + sum > COMPANY.goldMax) return refuse(world, line, "O cofre não guarda tanto ouro.");
    company.items = items;
    company.gold += sum;
    note(company, hero, `guardou ${goodsText(give, sum)}`);
    const goods = { give, get: [], goldGive: sum, goldGet: 0 };
    world.decide(hero, { t: "cook", op: "dep", chest: chestOf(company), ...goods });
    tellChest(world, company, hero);
  },

  cotake(world, line, { k, id, qty, gold }) {
    const found = atChest(world, line);
    if (!found) return;
    const { hero, company } = found;
    const sum = wholeGold(gold);
    const item = k === undefined ? null : pickFrom(company.items, k, qty);
    if (k !== undefined && (!item || item.id !== id))
      return refuse(world, line, "O cofre mudou: veja de novo o que há nele.");
    if (sum === null || sum > company.gold) return refuse(world, line, "O cofre não tem esse ouro.");
    if (!item && !sum) return refuse(world, line, "Escolha um item ou ouro para retirar.");
    if (item) {
      const entry = company.items[Number(k)] as ItemStack;
      const left = countOf(entry) - item.qty;
      company.items = company.items.flatMap((each) =>
        each !== entry ? [each] : left > 0 ? [{ ...entry, qty: left }] : [],
      );
    }
    company.gold -= sum;
    const get = item ? [item] : [];
    note(company, hero, `retirou ${goodsText(get, sum)}`);
    const goods = { give: [], get, goldGive: 0, goldGet: sum };
    world.decide(hero, { t: "cook", op: "take", chest: chestOf(company), ...goods });
    tellChest(world, company, hero);
  },
};

function* online(world: GameServer, company: Company): Generator<NonNullable<ReturnType<typeof playerOf>>> {
  for (const uid of company.members) {
    const hero = heroById(world, uid);
    const player = hero && playerOf(world, hero);
    if (player) yield player;
  }
}

/** Whoever stands at the chest too sees what was moved. */
function tellChest(world: GameServer, company: Company, mover: Hero): void {
  for (const player of online(world, company))
    if (heroOf(player) !== mover && nearBank(player.mob.x, player.mob.z))
      world.tell(player, { t: "cochest", ...chestOf(company) });
}

export function tellCompany(world: GameServer, company: Company): void {
  const { id, name, tag, leader } = company;
  const members = company.members.flatMap((uid) => {
    const hero = heroById(world, uid);
    return hero ? [{ name: hero.name, lead: uid === leader ? 1 : 0, on: playerOf(world, hero)?.line ? 1 : 0 }] : [];
  });
  const head = heroById(world, leader)?.name ?? "";
  for (const player of online(world, company)) {
    const me = heroOf(player)?.uid === leader ? 1 : 0;
    show(player, { cg: tag });
    world.tell(player, { t: "co", c: { id, name, tag, leader: head, members, max: COMPANY.max, me } });
  }
}

export function leaveCompany(world: GameServer, hero: Hero, how = ""): void {
  const company = companyOf(world, hero);
  if (!company) return;
  const { data } = world;
  if (company.members.length === 1 && how && (company.items.length || company.gold)) {
    const player = playerOf(world, hero);
    if (player) world.tell(player, { t: "coerr", err: "Esvazie o cofre antes de fechar a companhia." });
    return;
  }
  company.members = company.members.filter((uid) => uid !== hero.uid);
  if (!company.members.length) data.companies = data.companies.filter((other) => other !== company);
  else if (company.leader === hero.uid) company.leader = company.members[0] ?? 0;
  world.touch();
  const player = playerOf(world, hero);
  if (player) {
    show(player, { cg: "" });
    world.tell(player, { t: "co", c: null, why: `${how} de ${company.name}.` });
  }
  tellCompany(world, company);
}
