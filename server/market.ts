import { CONSIGN, consignFee, validConsignPrice } from "../client/src/data/consignment";
import { pickFrom } from "../client/src/net/rules/offer";
import { checkConsign } from "../client/src/net/rules/refusals";
import { heroById, heroOf } from "./lookups";
import { clientBag, goldOf, holds } from "./records";
import type { Handlers, Hero, Line } from "./types";
import type { GameServer } from "./world";

/** Goods for sale with the broker, also while their seller sleeps. */

const refuse = (world: GameServer, line: Line, err: string): void => world.say(line, { t: "cerr", err });

const NO_ACCOUNT = "A consignação só funciona online, com uma conta no servidor.";
const GONE = "Essa oferta já foi vendida ou retirada.";

function boardFor(world: GameServer, hero: Hero | null): object {
  const names = new Map<number, string>();
  const l = world.data.listings.map(({ id, seller, item, price }) => {
    if (!names.has(seller)) names.set(seller, heroById(world, seller)?.name ?? "?");
    return { id, item, price, seller: names.get(seller), ...(hero?.uid === seller && { mine: 1 }) };
  });
  return { l, max: CONSIGN.max, fee: CONSIGN.fee };
}

export const marketHandlers: Handlers = {
  clist(world, line) {
    world.say(line, { t: "cl", ...boardFor(world, heroOf(line)) });
  },

  csell(world, line, { i, qty, price }) {
    const hero = heroOf(line);
    if (!hero) return refuse(world, line, NO_ACCOUNT);
    const item = pickFrom(clientBag(hero), i, qty);
    const why = item ? checkConsign(item) : "Escolha um item da mochila.";
    if (!item || why) return refuse(world, line, why ?? "");
    if (!validConsignPrice(price)) return refuse(world, line, "Preço inválido: use um número inteiro.");
    const { listings } = world.data;
    if (listings.filter(({ seller }) => seller === hero.uid).length >= CONSIGN.max)
      return refuse(world, line, `Você já tem ${CONSIGN.max} ofertas: retire uma antes.`);
    if (!holds(hero, [item])) return refuse(world, line, "Esse item não está mais na sua mochila.");
    const id = world.data.next++;
    listings.push({ id, seller: hero.uid, item, price });
    const goods = { give: [item], get: [], goldGive: 0, goldGet: 0 };
    world.decide(hero, { t: "cok", op: "sell", id, price, ...goods, ...boardFor(world, hero) });
  },

  ctake(world, line, { id }) {
    const hero = heroOf(line);
    const listing = world.data.listings.find((each) => each.id === id && each.seller === hero?.uid);
    if (!hero || !listing) return refuse(world, line, hero ? GONE : NO_ACCOUNT);
    world.data.listings = world.data.listings.filter((each) => each !== listing);
    const goods = { give: [], get: [listing.item], goldGive: 0, goldGet: 0 };
    world.decide(hero, { t: "cok", op: "take", id, price: listing.price, ...goods, ...boardFor(world, hero) });
  },

  cbuy(world, line, { id, price }) {
    const hero = heroOf(line);
    if (!hero) return refuse(world, line, NO_ACCOUNT);
    const listing = world.data.listings.find((each) => each.id === id);
    const seller = listing && heroById(world, listing.seller);
    if (!listing || !seller) return refuse(world, line, GONE);
    if (seller === hero) return refuse(world, line, "Essa oferta é sua: retire-a em Minhas ofertas.");
    if (price !== listing.price) return refuse(world, line, "O preço mudou: veja a oferta de novo.");
    if (goldOf(hero) < listing.price)
      return refuse(world, line, `Ouro insuficiente: custa ${listing.price} (o ouro da mochila).`);
    world.data.listings = world.data.listings.filter((each) => each !== listing);
    const { item } = listing;
    const fee = consignFee(listing.price);
    const goods = { give: [], get: [item], goldGive: listing.price, goldGet: 0 };
    world.decide(hero, { t: "cok", op: "buy", id, price: listing.price, ...goods, ...boardFor(world, hero) });
    const sale = { id, buyer: hero.name, item, price: listing.price, net: listing.price - fee, fee };
    world.decide(seller, { t: "csold", ...sale });
  },
};
