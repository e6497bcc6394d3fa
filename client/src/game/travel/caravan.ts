import { feature } from "../../base/feature";
import { FAILURE } from "../../base/text-colors";
import { caravanFare, checkCaravan, masterNear } from "../../data/caravan-fare";
import { CARAVAN_POST_KEYS, CARAVAN_POSTS, TRAVEL_MASTER_LOOKS, travelSpot } from "../../data/caravan-posts";
import { the } from "../../data/grammar";
import type { NetMessage } from "../../net/types";
import { BASE_AREA } from "../../world/rules/areas";
import type { Game } from "../game";
import type { GroundPoint, MakeNpc } from "../types";

/** Seconds that a request to the server may take. */
const ANSWER_S = 10;

/** Trips with the caravans, from one safe post to another. */
export const caravanOps = feature({
  /** Destination of a trip that the server has not answered yet. */
  travelWait: null as string | null,
  /** Seconds left for its answer. */
  travelWaitT: 0,
  /** The gold at the last request, until it is answered: the answer may come after the wait was given up. */
  travelGold: null as number | null,

  /** Every frame of play. */
  travelTick(dt: number): void {
    this.ossTick(dt);
    this.travelWaitT -= dt;
    if (this.travelWait && (this.travelWaitT <= 0 || !this.net?.connected)) {
      this.travelWait = null;
      redraw(this);
    }
    this.placesTick(dt);
  },

  /** The caravan masters of an area. */
  spawnTravelNPCs(make: MakeNpc, area: string = BASE_AREA): void {
    for (const key of CARAVAN_POST_KEYS) {
      if ((key === "vila" ? BASE_AREA : key) !== area) continue;
      const { name, x, z, rot } = CARAVAN_POSTS[key]!.npc;
      make(name, x, z, rot, { ...TRAVEL_MASTER_LOOKS[key] }, null, null, "viagem").post = key;
    }
  },

  inCombatNow(): boolean {
    return this.inCombatT > 0 || this.hurtT > 0;
  },

  /** Whether a server decides about trips. */
  travelDivivi(): boolean {
    return this.netHas("viagem") && !!this.net?.account;
  },

  /** A master is spoken to: he shows where he drives. */
  travelOpen(post: string): void {
    this.travelVisit(post);
    this.ui.openPanel("viagem", post);
  },

  /** Asks the master who stands near for a trip. False when nothing came of it. */
  travelGo(to: string): boolean {
    if (this.crossing || this.dyingT > 0 || this.travelWait) return false;
    const from = masterNear(this.pos.x, this.pos.z);
    const { gold, ghost } = this.state;
    const kg = this.weight();
    const refusal = checkCaravan({
      ...{ from, to, gold, kg },
      visits: this.visits(),
      combat: this.inCombatNow(),
      ghost: !!ghost,
    });
    if (refusal || !from) {
      this.ui.log(refusal, FAILURE);
      this.sound.play("fail");
      return false;
    }
    if (this.travelDivivi()) {
      this.netSave(true);
      this.travelWait = to;
      this.travelWaitT = ANSWER_S;
      this.travelGold = gold;
      this.net?.send({ t: "viajar", to });
      redraw(this);
      return true;
    }
    this.travelArrive(to, caravanFare(from, to, kg));
    return true;
  },

  /** Drives to a post. Paid is on arrival, in one step with the new place: a failed crossing costs nothing. */
  travelArrive(post: string, cost: number, gold?: () => number): void {
    this.travelWait = null;
    this.ui.closePanel();
    void this.travel("posto", post, null, () => {
      const { gold: held } = this.state;
      const left = gold ? gold() : held - cost;
      if (left > held) this.earn(left - held);
      else this.pay(Math.min(held, held - left));
      this.ui.log(`A caravana leva você ${the(CARAVAN_POSTS[post]?.name ?? "", "a")} (${cost} de ouro).`, "#8ae08a");
      this.sound.play("coin");
    });
  },

  travelSpot(post: string): GroundPoint | null {
    return travelSpot(post);
  },

  /** What a server says of trips and known posts. */
  onTravelMsg(message: NetMessage): void {
    TRAVEL_MESSAGES[message.t]?.(this, message);
    redraw(this);
  },
});

/** The buttons of the open panel rest while a request is under way. */
function redraw(game: Game): void {
  if (game.ui.panelMode === "viagem") game.ui.refresh();
}

const TRAVEL_MESSAGES: { readonly [type: string]: (game: Game, message: NetMessage) => void } = {
  /** The trip is granted. The gold of the answer is that of the request: what came and went since counts too. */
  vok(game, { to, cost, gold, rev }) {
    const { travelGold } = game;
    const known = typeof to === "string" && CARAVAN_POSTS[to];
    const price = Math.max(0, Math.trunc(Number(cost)) || 0);
    if (typeof rev === "number") game.state.srvRev = rev;
    if (!known) {
      game.travelWait = null;
      return;
    }
    const left = Number.isFinite(gold) ? Math.trunc(gold) : null;
    game.travelGold = null;
    game.travelArrive(to, price, () => {
      const now = game.state.gold;
      return left === null ? now - price : Math.max(0, left) + (travelGold === null ? 0 : now - travelGold);
    });
  },
  verr(game, { err }) {
    game.travelWait = null;
    game.travelGold = null;
    game.ui.log(err, FAILURE);
    game.sound.play("fail");
  },
  /** Posts at which the server saw the player. */
  vvis(game, { l }) {
    if (Array.isArray(l)) for (const post of l) game.travelVisit(String(post));
  },
};
