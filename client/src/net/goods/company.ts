import { feature, lasting } from "../../base/feature";
import { wholeFrom } from "../../base/loose";
import { FAILURE, REFUSAL } from "../../base/text-colors";
import { nearBank } from "../../data/bankers";
import { BAG_SLOTS, ITEMS } from "../../data/index";
import type { Game } from "../../game/types";
import { ASKED, GAINED, handle, hasService, NOTICE, refuse, type ServerHandlers } from "../handlers";
import { countOf, goodsText } from "../rules/goods";
import { CHAT_MAX, NAME_MAX, type ToClient } from "../rules/messages";
import { COMPANY, chestRefusal, companyName, companyTag, foundingRefusal } from "../rules/refusals";
import type { Company, CompanyChest, CompanyInvite, NetMessage } from "../types";

/** Companies: groups that outlast a login, with a tag, a chat and a common chest. */

const VIOLET = "#c9b6ff";

const MISSING = {
  server: "Este servidor não tem companhias.",
  account: "A companhia só funciona online, com uma conta no servidor.",
};

export const companyOps = feature({
  company: lasting(() => null as Company | null),
  coInvite: lasting(() => null as CompanyInvite | null),
  /** Null until it was asked for. */
  coChest: lasting(() => null as CompanyChest | null),

  coReady(quiet = false): boolean {
    return hasService(this, "companhia", !quiet && MISSING);
  },

  coCreate(typedName: string, typedTag: string): boolean {
    if (!this.coReady()) return false;
    const name = companyName(typedName);
    const tag = companyTag(typedTag);
    const why = foundingRefusal(name, tag, this.state.gold);
    if (why) return refuse(this, why);
    this.askServer({ t: "cocreate", name, tag });
    return true;
  },

  coInviteTo(who?: unknown): boolean {
    if (!this.coReady()) return false;
    const remote = this.partyRemote(who);
    const toName = typeof who === "string" ? who.trim().slice(0, NAME_MAX) : "";
    if (!remote && !toName) return refuse(this, "Escolha um jogador como alvo ou escreva o nome.");
    this.net?.send({ t: "coinvite", to: remote?.id ?? -1, ...(!remote && { toName }) });
    this.ui.log(`Convidando ${remote?.name ?? toName} para a companhia…`, NOTICE);
    return true;
  },

  coAnswer(yes: boolean): boolean {
    const invite = this.coInvite;
    if (!invite) return refuse(this, "Nenhum convite de companhia.");
    this.coInvite = null;
    this.net?.send({ t: "coanswer", id: invite.id, yes });
    if (this.ui.panelMode === "company") this.ui.renderPanel?.();
    return true;
  },

  coLeave(): boolean {
    if (!this.company) return false;
    this.net?.send({ t: "coleave" });
    return true;
  },

  coKick(name: string): boolean {
    if (!this.company?.me) return false;
    this.net?.send({ t: "cokick", name: name.slice(0, NAME_MAX) });
    return true;
  },

  coLead(name: string): boolean {
    if (!this.company?.me) return false;
    this.net?.send({ t: "colead", name: name.slice(0, NAME_MAX) });
    return true;
  },

  coChat(typed: string): boolean {
    const text = typed.trim().slice(0, CHAT_MAX);
    if (!text) return refuse(this, "Use /c mensagem para falar com a companhia.");
    if (!this.company) return refuse(this, "Você não é de nenhuma companhia (/companhia).");
    this.net?.send({ t: "cochat", text });
    return true;
  },

  coChestOpen(): void {
    if (this.company && nearBank(this.pos.x, this.pos.z)) this.net?.send({ t: "cochest" });
  },

  /** Puts a bag entry into the chest, or gold, or both. Without a quantity all of it. */
  coDeposit(index?: number | null, qty?: number, typedGold = 0): boolean {
    if (!this.company) return false;
    if (!nearBank(this.pos.x, this.pos.z)) return refuse(this, "O cofre da companhia fica no banco.");
    const gold = wholeFrom(typedGold, 0);
    const stack = index == null ? null : this.state.inv[index];
    if (index != null) {
      const why = stack ? chestRefusal(stack) : "Escolha um item da mochila.";
      if (why) return refuse(this, why);
    }
    if (gold > this.state.gold) return refuse(this, "Você não tem esse ouro na mochila.");
    const goods = stack && { i: index, qty: within(qty, countOf(stack)) };
    if (!goods && !gold) return false;
    this.askServer({ t: "codep", ...goods, gold });
    return true;
  },

  coTake(index?: number | null, qty?: number, typedGold = 0): boolean {
    const { coChest, state } = this;
    const entry = index == null ? null : coChest?.items[index];
    if (!this.company || !coChest || (index != null && !entry)) return false;
    const gold = wholeFrom(typedGold, 0);
    if (entry) {
      const merges = ITEMS[entry.id]?.stack && state.inv.some(({ id }) => id === entry.id);
      if (state.inv.length >= BAG_SLOTS && !merges) return refuse(this, "Mochila cheia.");
    }
    const goods = entry && { k: index, id: entry.id, qty: within(qty, countOf(entry)) };
    if (!goods && !gold) return false;
    this.askServer({ t: "cotake", ...goods, gold });
    return true;
  },

  onCompanyMsg(message: NetMessage): void {
    handle(HANDLERS, this, message);
    if (this.ui.panelMode === "company") this.ui.refresh();
  },
});

/** A quantity between one and all; all when none is given. */
const within = (qty: number | undefined, all: number): number => Math.min(all, Math.max(1, Math.trunc(qty || all)));

const chestFrom = ({ items = [], gold = 0, log = [], cap = COMPANY.chest }: ToClient["cochest"]): CompanyChest => ({
  items,
  gold,
  log: log.map(({ who = "", txt = "" }) => ({ who, txt })),
  cap,
});

function tellChanges({ ui }: Game, before: Company, now: Company): void {
  const [old, present] = [before, now].map(({ members }) => new Set(members.map(({ name }) => name)));
  for (const { name } of now.members) if (!old?.has(name)) ui.log(`${name} entrou na companhia.`, VIOLET);
  for (const { name } of before.members) if (!present?.has(name)) ui.log(`${name} saiu da companhia.`, VIOLET);
  if (now.me && !before.me) ui.log("Você agora lidera a companhia.", VIOLET);
}

const DONE: { readonly [op: string]: (message: ToClient["cook"]) => string } = {
  create: () => `Companhia fundada (${COMPANY.create} de ouro).`,
  dep: ({ give, goldGive }) => `Guardado no cofre da companhia: ${goodsText(give, goldGive)}.`,
  take: ({ get, goldGet }) => `Retirado do cofre da companhia: ${goodsText(get, goldGet)}.`,
};

const HANDLERS: ServerHandlers = {
  co(game, { c, why }) {
    const before = game.company;
    const now = c
      ? { id: c.id, name: c.name ?? "", tag: c.tag ?? "", leader: c.leader ?? "", members: c.members ?? [] }
      : null;
    game.company = now && { ...now, max: c?.max ?? COMPANY.max, me: !!c?.me };
    if (!game.company) {
      game.coChest = null;
      if (why) game.ui.log(why, REFUSAL);
      return;
    }
    const { id, name, tag } = game.company;
    if (!before)
      game.ui.log(`Companhia ${name} [${tag}]: use /c para falar com ela. O cofre comum fica no banco.`, VIOLET);
    else if (before.id === id) tellChanges(game, before, game.company);
    if (game.ui.panelMode === "company") game.coChestOpen();
  },

  coinvited(game, { id, name = "", tag = "", from = "Alguém" }) {
    game.coInvite = { id, name, tag, from };
    game.ui.log(
      `${from} convidou você para a companhia ${name} [${tag}]. Responda com /caceitar ou /crecusar (ou em /companhia).`,
      ASKED,
    );
    game.sound.play("notify");
  },

  coerr(game, { err }) {
    game.ui.log(err, FAILURE);
    game.sound.play("fail");
  },

  cochat: (game, { tag, name, text }) => game.ui.chatLine(`[${tag}] ${name}`, text, VIOLET),

  cochest(game, chest) {
    game.coChest = chestFrom(chest);
  },

  cook(game, message) {
    const news = game.applyTradeResult(message);
    if (message.chest) game.coChest = chestFrom(message.chest);
    if (!news) return;
    game.sound.play("coin");
    const text = DONE[message.op ?? ""]?.(message);
    if (text) game.ui.log(text, GAINED);
  },
};
