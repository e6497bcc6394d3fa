import type { ItemStack } from "../client/src/data/types";
import { readOffer } from "../client/src/net/rules/offer";
import { callFor } from "./calls";
import { heroNamed, heroOf, playerMeant, playerOf } from "./lookups";
import { clientBag, goldOf, holds } from "./records";
import type { Handlers, Hero, Line, Player } from "./types";
import type { GameServer } from "./world";

/** Goods from hand to hand: trades, in which both agree to the same offers, and gifts. */

const INVITE_S = 60;
const GIFT_S = 120;
/** Entries of the bag in one offer. */
const MOST = 48;
const GIFT_MOST = 12;
/** Time to notice that the other one has changed his offer. */
const LOOK_S = 2;
/** Longest wait for the record of whoever gives. */
const ANSWER_S = 5;

interface Side {
  player: Player;
  hero: Hero;
  items: ItemStack[];
  gold: number;
  ok: boolean;
}

export interface Trade {
  id: number;
  v: number;
  changedAt: number;
  /** Both have agreed: their records are on the way. */
  asked?: boolean;
  sides: [Side, Side];
}

export interface Gift {
  id: number;
  from: Hero;
  to: Hero;
  items: ItemStack[];
  gold: number;
  until: number;
  /** Accepted: its giver's record is on the way. */
  asked?: boolean;
}

const refuse = (world: GameServer, line: Line, err: string): void => world.say(line, { t: "trade_err", err });

const NO_ACCOUNT = "Para trocar, os dois precisam estar numa conta com o personagem salvo.";
const NOT_HELD = "Essa oferta tem algo que não está na sua mochila: monte a oferta de novo.";

const tradeOf = (world: GameServer, player: Player | null): Trade | undefined =>
  player ? world.trades.find(({ sides }) => sides.some((side) => side.player === player)) : undefined;

const emptySide = (player: Player, hero: Hero): Side => ({ player, hero, items: [], gold: 0, ok: false });

export const tradeHandlers: Handlers = {
  tinvite(world, line, { to }) {
    const { player } = line;
    const other = world.players.get(Number(to));
    if (!player || !other?.line || other === player)
      return refuse(world, line, "Esse jogador não está no mundo agora.");
    if (!heroOf(line) || !heroOf(other)) return refuse(world, line, NO_ACCOUNT);
    if (tradeOf(world, player) || tradeOf(world, other))
      return refuse(world, line, "Um de vocês já está numa troca: termine-a antes.");
    world.invites.set(`trade:${player.id}:${other.id}`, world.now() + INVITE_S);
    world.tell(other, { t: "tinvited", from: player.id, name: player.name });
  },

  tanswer(world, line, { from, yes }) {
    const { player } = line;
    const other = world.players.get(Number(from));
    if (!player || !other || !world.takeInvite(`trade:${other.id}:${player.id}`))
      return refuse(world, line, "Esse pedido de troca não vale mais: peça outro.");
    if (!yes) {
      world.tell(other, { t: "trade_err", err: `${player.name} recusou a troca.` });
      return;
    }
    const [mine, theirs] = [heroOf(line), heroOf(other)];
    if (!mine || !theirs || !other.line) return refuse(world, line, NO_ACCOUNT);
    if (tradeOf(world, player) || tradeOf(world, other))
      return refuse(world, line, "Um de vocês já está numa troca: termine-a antes.");
    const id = world.nextTrade++;
    const sides: Trade["sides"] = [emptySide(other, theirs), emptySide(player, mine)];
    world.trades.push({ id, v: 0, changedAt: world.now(), sides });
    world.tell(other, { t: "topen", id, with: player.id, name: player.name });
    world.tell(player, { t: "topen", id, with: other.id, name: other.name });
  },

  toffer(world, line, offer) {
    const trade = tradeOf(world, line.player);
    const side = trade?.sides.find(({ player }) => player === line.player);
    if (!trade || !side) return;
    const read = readOffer(offer, clientBag(side.hero), goldOf(side.hero), MOST);
    if (!read || !holds(side.hero, read.items, read.gold)) return refuse(world, line, NOT_HELD);
    Object.assign(side, read);
    for (const each of trade.sides) each.ok = false;
    trade.v++;
    trade.changedAt = world.now();
    tellTrade(world, trade);
  },

  tok(world, line, { v }) {
    const trade = tradeOf(world, line.player);
    const side = trade?.sides.find(({ player }) => player === line.player);
    if (!trade || !side || v !== trade.v || side.ok) return;
    side.ok = true;
    tellTrade(world, trade);
    finish(world, trade);
  },

  tcancel(world, line) {
    if (line.player) closeTrade(world, line.player, `${line.player.name} cancelou a troca.`);
  },

  gsend(world, line, { to, toName = "", off }) {
    const hero = heroOf(line);
    const known = playerMeant(world, to, toName);
    const other = known ? heroOf(known) : heroNamed(world, toName);
    if (!hero) return refuse(world, line, NO_ACCOUNT);
    if (!other || !playerOf(world, other)?.line)
      return refuse(world, line, "Esse jogador não está no mundo com uma conta. No banco você pode mandar uma carta.");
    if (other === hero) return refuse(world, line, "Não dá para enviar ao próprio personagem: escolha outro jogador.");
    const read = readOffer(off, clientBag(hero), goldOf(hero), GIFT_MOST);
    if (!read || !holds(hero, read.items, read.gold)) return refuse(world, line, NOT_HELD);
    if (!read.items.length && !read.gold) return refuse(world, line, "Escolha um item ou ouro para enviar.");
    // One open gift of a sender: a new one takes the place of the last.
    world.gifts = world.gifts.filter((gift) => gift.from !== hero && gift.until > world.now());
    const gift: Gift = { id: world.nextTrade++, from: hero, to: other, ...read, until: world.now() + GIFT_S };
    world.gifts.push(gift);
    tellGift(world, gift);
  },

  ganswer(world, line, { id, yes }) {
    const hero = heroOf(line);
    const gift = world.gifts.find((each) => each.id === id && each.to === hero && each.until > world.now());
    if (!hero || !gift) return refuse(world, line, "Esse envio não vale mais: peça que mandem de novo.");
    const { from, items, gold } = gift;
    const tellSender = (err: string): void => {
      const sender = playerOf(world, from);
      if (sender) world.tell(sender, { t: "trade_err", err });
    };
    if (!yes) {
      world.gifts = world.gifts.filter((each) => each !== gift);
      return tellSender(`${hero.name} recusou o envio.`);
    }
    if (gift.asked) return;
    gift.asked = true;
    callFor(world, [from], ANSWER_S, (answered) => {
      gift.asked = false;
      if (!world.gifts.includes(gift)) return;
      if (!answered) {
        tellSender(`${hero.name} aceitou, mas a sua conexão não respondeu: nada saiu da sua mochila.`);
        refuse(world, line, `${from.name} está sem conexão agora: aceite de novo daqui a pouco.`);
        tellGift(world, gift);
        return;
      }
      world.gifts = world.gifts.filter((each) => each !== gift);
      if (!holds(from, items, gold)) {
        tellSender(NOT_HELD);
        refuse(world, line, `${from.name} não tem mais o que ia enviar.`);
        return;
      }
      const [to, name] = [hero.name, from.name];
      world.decide(from, { t: "tdone", gift: "sent", name: to, give: items, get: [], goldGive: gold, goldGet: 0 });
      world.decide(hero, { t: "tdone", gift: "got", name, give: [], get: items, goldGive: 0, goldGet: gold });
    });
  },
};

function tellGift(world: GameServer, { id, from, to, items, gold }: Gift): void {
  const receiver = playerOf(world, to);
  const sender = playerOf(world, from)?.id ?? -1;
  if (receiver) world.tell(receiver, { t: "gift", id, from: sender, name: from.name, items, gold });
}

function tellTrade(world: GameServer, { v, sides }: Trade): void {
  const [a, b] = sides.map(({ items, gold, ok }) => ({ items, gold, ok }));
  world.tell(sides[0].player, { t: "tstate", v, mine: a, theirs: b });
  world.tell(sides[1].player, { t: "tstate", v, mine: b, theirs: a });
}

/** Once both agree and have had the time to look, the newest records decide. */
export function finish(world: GameServer, trade: Trade): void {
  const [a, b] = trade.sides;
  if (!a.ok || !b.ok || trade.asked || world.now() - trade.changedAt < LOOK_S) return;
  trade.asked = true;
  const { v } = trade;
  callFor(world, [a.hero, b.hero], ANSWER_S, (answered) => {
    trade.asked = false;
    if (!world.trades.includes(trade) || trade.v !== v) return;
    if (answered) swap(world, trade);
    else closeTrade(world, a.player, "A conexão falhou: a troca foi fechada, e nada mudou de mãos.");
  });
}

/** Everything in one step. */
function swap(world: GameServer, trade: Trade): void {
  const [a, b] = trade.sides;
  for (const side of trade.sides) {
    if (holds(side.hero, side.items, side.gold)) continue;
    for (const each of trade.sides) each.ok = false;
    trade.v++;
    trade.changedAt = world.now();
    side.items = [];
    side.gold = 0;
    tellTrade(world, trade);
    world.tell(side.player, { t: "trade_err", err: NOT_HELD });
    return;
  }
  world.trades = world.trades.filter((other) => other !== trade);
  world.decide(a.hero, { t: "tdone", give: a.items, get: b.items, goldGive: a.gold, goldGet: b.gold });
  world.decide(b.hero, { t: "tdone", give: b.items, get: a.items, goldGive: b.gold, goldGet: a.gold });
}

export function closeTrade(world: GameServer, player: Player, why: string): void {
  const trade = tradeOf(world, player);
  if (!trade) return;
  world.trades = world.trades.filter((other) => other !== trade);
  for (const side of trade.sides) world.tell(side.player, { t: "tclosed", why });
}
