import { feature } from "../../base/feature";
import { finite } from "../../base/numbers";
import { tableOf } from "../../base/table";
import { FAILURE, GOLD, REFUSAL } from "../../base/text-colors";
import { ITEMS, itemName } from "../../data/index";
import type { ItemStack } from "../../data/types";
import { atMost } from "../../net/rules/goods";
import { applyTransfer } from "../../net/rules/transfer";
import type { NetMessage } from "../../net/types";
import type { Game } from "../game";
import { heroOpts } from "../rules/appearance";
import { marksOf } from "../rules/bag";
import { cleanStacks } from "../rules/belongings-record";
import type { Corpse } from "../types";
import { isRecorded } from "./own-corpse";

/** What the server says of the bodies of players. */

const HANDLERS = tableOf<(game: Game, message: NetMessage) => void>()({
  pcorpses: (game, message) => showCorpses(game, Array.isArray(message.l) ? message.l : []),
  plooted,
  mycorpse,
  ploot_err(game, { err }) {
    if (!/longe demais/i.test(String(err))) game.ui.log(err, FAILURE);
  },
});

export const playerCorpseOps = feature({
  onPCorpseMsg(message: NetMessage): void {
    HANDLERS[message.t]?.(this, message);
  },

  /** A new connection: the server will tell again. */
  dropPCorpses(): void {
    for (const corpse of this.corpses.filter((corpse) => corpse.pnet != null)) this.removeCorpse(corpse);
    for (const corpse of this.corpses) if (corpse.own) corpse.srv = 0;
  },

  /** Goods may have left the record's body: the one that lies in the world follows. */
  followCorpse(): void {
    const saved = this.state.corpse;
    const corpse = ownBody(this);
    if (!saved || !corpse) return;
    corpse.gold = saved.gold;
    if (!corpse.items.length && !corpse.gold) this.removeCorpse(corpse);
    redrawLoot(this);
  },
});

const ownBody = (game: Game): Corpse | undefined => game.corpses.find((corpse) => isRecorded(game, corpse));

function showCorpses(game: Game, list: NetMessage[]): void {
  const told = new Set(list.map((entry) => entry.id));
  for (const corpse of game.corpses.filter((c) => c.pnet != null && !told.has(c.pnet))) game.removeCorpse(corpse);
  for (const entry of list) {
    if (!Number.isFinite(entry.x) || !Number.isFinite(entry.z)) continue;
    let corpse = game.corpses.find((c) => c.pnet === entry.id);
    if (!corpse) {
      corpse = {
        id: `pc${entry.id}`,
        pnet: entry.id,
        x: entry.x,
        z: entry.z,
        name: String(entry.nm ?? ""),
        type: "player",
        items: [],
        gold: 0,
        skinned: true,
        until: Number.POSITIVE_INFINITY,
      };
      const look = heroOpts(entry.cl ?? "#3366cc", entry.sk ?? "#e0ac7e", entry.nm ?? "", entry.lk);
      game.corpseMesh(corpse, finite(entry.r, 0), look);
      game.corpses.push(corpse);
    }
    corpse.items = cleanStacks(entry.items);
    corpse.gold = finite(entry.gold, 0);
    corpse.crim = !!entry.crim;
    corpse.sem = !!entry.sem;
  }
  redrawLoot(game);
}

function plooted(game: Game, message: NetMessage): void {
  const gold = finite(message.gold, 0);
  const items = cleanStacks(message.items);
  if (message.give) {
    // From the own body: the goods leave it in the same step.
    applyTransfer(game.state, { give: message.give, goldGive: message.goldGive }, true);
    game.followCorpse();
  }
  if (gold > 0) {
    game.earn(gold);
    game.ui.log(`Você pegou ${gold} de ouro.`, GOLD);
    game.sound.play("coin");
  }
  // The server has handed them over already: a full bag must not lose them.
  for (const item of items) if (game.receiveItem(item.id, item.qty, marksOf(item))) logTaken(game, item);
  if (items.length) game.sound.play("pick");
  if (message.crime) game.becomeCriminal(`saqueou o corpo de ${message.name}`);
  const corpse = game.corpses.find((c) => c.pnet != null && c.pnet === message.c);
  if (corpse && message.rest) {
    corpse.items = cleanStacks(message.rest.items);
    corpse.gold = finite(message.rest.gold, 0);
    if (!corpse.items.length && !corpse.gold) game.removeCorpse(corpse);
  }
  game.anim.loot = 0.9;
  game.ui.refresh();
  redrawLoot(game);
  game.save();
}

/** The server's number of the own body, and what somebody took from it. */
function mycorpse(game: Game, { id, by, exp, items, gold, rev, give, goldGive }: NetMessage): void {
  if (rev !== undefined && !game.applyTradeResult({ rev, give, goldGive }, true)) return;
  if (by) game.ui.log(`${by} saqueou o seu corpo!`, "#ff9a9a");
  const saved = game.state.corpse;
  const corpse = ownBody(game);
  // It may speak of an older one.
  if (saved && corpse && (exp === undefined || exp === saved.exp)) {
    corpse.srv = id;
    if (rev === undefined && items) {
      // What the owner took a moment ago is not there again.
      corpse.items = saved.items = atMost(saved.items, cleanStacks(items));
      saved.gold = Math.min(saved.gold, finite(gold, 0));
    }
    game.followCorpse();
  }
  if (by && !game.state.corpse) game.ui.log("Não sobrou nada no seu corpo.", REFUSAL);
  game.ui.refresh();
}

export function logTaken(game: Game, item: ItemStack): void {
  if (!ITEMS[item.id]) return;
  game.ui.log(`Você pegou ${item.qty > 1 ? `${item.qty}x ` : ""}${itemName(item)}.`, GOLD);
}

function redrawLoot(game: Game): void {
  if (game.ui.panelMode === "loot") game.ui.refresh();
}
