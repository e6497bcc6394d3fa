import { nearBank } from "../client/src/data/bankers";
import { mergeIntoBank } from "../client/src/net/rules/goods";
import { readOffer } from "../client/src/net/rules/offer";
import { MAIL, mailPostage, mailRefusal } from "../client/src/net/rules/refusals";
import { heroNamed, heroOf } from "./lookups";
import { clientBag, goldOf, holds, truth } from "./records";
import type { Handlers } from "./types";

/** Letters with goods, to anybody who has ever played here. */

export const mailHandlers: Handlers = {
  mail(world, line, { to, off }) {
    const refuse = (err: string): void => world.say(line, { t: "merr", err });
    const hero = heroOf(line);
    if (!hero || !line.player) return refuse("O correio só funciona online, com uma conta no servidor.");
    if (!nearBank(line.player.mob.x, line.player.mob.z)) return refuse("O correio fica no banco: chegue mais perto.");
    const other = heroNamed(world, to);
    if (!other) return refuse(`Ninguém chamado "${to}" neste servidor: confira o nome.`);
    if (other === hero) return refuse("Não dá para mandar uma carta ao próprio personagem.");
    const read = readOffer(off, clientBag(hero), goldOf(hero), MAIL.items);
    if (!read || !holds(hero, read.items, read.gold) || read.gold > MAIL.goldMax)
      return refuse("Essa carta tem algo que não está na sua mochila: escolha de novo.");
    const { items, gold } = read;
    if (!items.length && !gold) return refuse("Escolha um item ou ouro para enviar.");
    const why = items.map((item) => mailRefusal(item)).find(Boolean);
    if (why) return refuse(why);
    const cost = mailPostage(gold);
    if (goldOf(hero) < gold + cost)
      return refuse(`Ouro insuficiente na mochila: o selo e a taxa custam ${cost} de ouro.`);
    if (!mergeIntoBank(truth(other).bank?.items, items))
      return refuse(`O banco de ${other.name} está cheio: mande só ouro, ou espere.`);
    const goods = { give: items, get: [], goldGive: gold + cost, goldGet: 0 };
    world.decide(hero, { t: "mok", to: other.name, cost, ...goods });
    world.decide(other, { t: "mail", from: hero.name, items, gold });
  },
};
