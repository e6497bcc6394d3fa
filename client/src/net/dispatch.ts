import { feature, lasting } from "../base/feature";
import { finite } from "../base/numbers";
import { type Table, table } from "../base/table";
import { FAILURE } from "../base/text-colors";
import type { Game } from "../game/types";
import type { PanelMode } from "../ui/types";
import { handle, type ServerHandlers } from "./handlers";
import { EVENT_TYPES, readFromServer, type ToClient } from "./rules/messages";
import { FINDS, isNews, NAMELESS } from "./rules/transfer";
import type { NetMessage, PlayerId } from "./types";

/** Every message of a server comes in here, and goes to its feature. */

type Receiver =
  | "onAuth"
  | "onPartyMsg"
  | "onTradeMsg"
  | "onPm"
  | "onPartyHeal"
  | "onMobMsg"
  | "onPCorpseMsg"
  | "onWorldMsg"
  | "onMailMsg"
  | "onCompanyMsg"
  | "onTravelMsg"
  | "onOssMsg"
  | "onPlayersMsg"
  | "onEventMsg"
  | "onConnectionMsg";

/** Messages of these types go to one receiver. */
const to = <T extends keyof ToClient>(receiver: Receiver, ...types: T[]): { [type in T]: Receiver } =>
  Object.fromEntries(types.map((type) => [type, receiver])) as { [type in T]: Receiver };

/** A message without a way to its feature does not compile. */
const ROUTES: Table<Receiver> = table<keyof ToClient, Receiver>({
  ...to("onAuth", "auth"),
  ...to("onPartyMsg", "party", "pinvited", "party_err", "party_info", "pchat", "pkill"),
  ...to("onTradeMsg", "tinvited", "topen", "tstate", "tdone", "tclosed", "trade_err", "gift"),
  ...to("onPm", "pm", "pm_err"),
  ...to("onPartyHeal", "pheal"),
  ...to("onMobMsg", "mobs", "mdmg", "mstrike", "hpfix", "mslam", "mbreath", "mcast", "mdead", "mkill", "mob_err"),
  ...to("onMobMsg", "mchest", "mtamed", "mskinned", "mlooted", "time"),
  ...to("onPCorpseMsg", "pcorpses", "plooted", "mycorpse", "ploot_err"),
  ...to("onWorldMsg", "houses", "herr", "hconflict", "node", "nodes", "young", "pvp_err"),
  ...to("onWorldMsg", "cl", "cok", "cerr", "csold", "cnews"),
  ...to("onMailMsg", "mok", "merr", "mail", "mnews"),
  ...to("onCompanyMsg", "co", "coinvited", "coerr", "cochat", "cochest", "cook"),
  ...to("onTravelMsg", "vok", "verr", "vvis"),
  ...to("onOssMsg", "odoor", "ook", "oerr", "okey"),
  ...to("onPlayersMsg", "states", "chat", "join", "leave", "hit", "kill", "fx"),
  ...to("onConnectionMsg", "welcome", "cfg", "saved", "kicked", "call"),
});
for (const type of EVENT_TYPES) ROUTES[type] = "onEventMsg";

/** The number of a result. World events arrive as they were sent, and may hold anything there. */
const revOf = ({ rev }: NetMessage): number | undefined => (Number.isSafeInteger(rev) ? rev : undefined);

/** Panels that show what only a server knows. */
const ONLINE_PANELS: readonly (PanelMode | null)[] = ["young", "consign", "mail", "company"];

export const dispatchOps = feature({
  /** What the running server can do; empty offline. */
  netFeat: lasting(() => new Set<string>()),
  /** The server's wall clock less this device's, in milliseconds. */
  srvOff: lasting(() => 0),
  /** The id of the running server's memory, to which the numbers of its results belong. */
  srvLog: lasting(() => NAMELESS),
  /** The player's number there. */
  srvPlace: lasting(() => null as PlayerId | null),
  /** Why the last copy to the server was refused; "" when it was not. */
  toldSaved: lasting(() => ""),
  /** Players on the server. */
  diviviN: lasting(() => 0),

  onNet(message: NetMessage): void {
    const read = readFromServer(message);
    const receiver = read && ROUTES[read.t];
    if (!receiver) return;
    // All other results count their numbers where they are applied.
    if (FINDS.has(read.t) && !isNews(this.state, revOf(read))) return;
    this[receiver](read);
  },

  netHas(name: string): boolean {
    return !!this.net?.connected && this.netFeat.has(name);
  },

  /** Shows others what the player does. */
  netFx(fields: Record<string, unknown>): void {
    if (this.net?.connected) this.net.send({ t: "fx", ...fields });
  },

  onEventMsg(message: NetMessage): void {
    this.events.onEvent?.(message);
  },

  onConnectionMsg(message: NetMessage): void {
    handle(CONNECTION, this, message);
  },

  /** The connection is over: whatever the server said of the world no longer holds. */
  netOffline(): void {
    this.forgetNodes();
    this.dropHouses();
    this.ossSrv = null;
    this.young = false;
    this.consign = null;
    this.netFeat = new Set();
    this.company = null;
    this.coChest = null;
    this.coInvite = null;
    if (ONLINE_PANELS.includes(this.ui.panelMode)) this.ui.refresh();
  },
});

/** A factor on learning that a server may ask for. */
const rate = (value: unknown): number => {
  const factor = finite(value, 1);
  return factor >= 0.1 && factor <= 100 ? factor : 1;
};

const CONNECTION: ServerHandlers = {
  welcome(game: Game, { id, now, feat, day, log }) {
    // Whoever is back at his place may still answer what he was asked there.
    const back = log !== undefined && log === game.srvLog && id === game.srvPlace;
    game.srvLog = log ?? NAMELESS;
    game.srvPlace = id;
    game.dropPCorpses();
    if (now !== undefined) game.srvOff = now - Date.now();
    game.netOffline();
    game.netFeat = new Set(feat);
    if (day !== undefined) game.state.dayTime = day;
    game.leaveMobsDivivi();
    game.party = null;
    game.trade = null;
    if (!back) {
      game.partyInvite = null;
      game.giftInvite = null;
      game.tradeInvite = null;
    }
    game.netUp = null;
    if (game.ui.panelMode === "trade") game.ui.closePanel();
  },

  /** Goods are to leave this player, or he goes on at another device: the server wants his newest record. */
  call(game, { n }) {
    game.netSave(true);
    game.net?.send({ t: "called", n });
  },

  cfg(game, message) {
    const skillRate = rate(message.skillRate);
    const statRate = message.statRate === undefined ? skillRate : rate(message.statRate);
    const before = game.trainRate();
    game.netCfg = { skillRate, statRate };
    game.skillCDm = {};
    if (skillRate !== before)
      game.ui.log(`Ritmo de treino do servidor: skills ×${skillRate}, atributos ×${statRate}.`, "#ffd27a");
    game.ui.refresh();
  },

  saved(game, { ok, err = "" }) {
    const why = ok === false ? err : "";
    // Every save may fail for the same reason.
    if (why && why !== game.toldSaved) game.ui.log(`Servidor: ${why}`, FAILURE);
    game.toldSaved = why;
  },

  kicked(game, { reason }) {
    game.ui.log(reason || "Desconectado: sua conta entrou em outro lugar.", FAILURE);
  },
};
