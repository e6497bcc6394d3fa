import { feature } from "../../base/feature";
import { above0, isRecord, numberFrom } from "../../base/loose";
import { FAILURE, GOLD } from "../../base/text-colors";
import { ITEMS, itemName } from "../../data/index";
import { renown } from "../../game/rules/renown";
import type { Game } from "../../game/types";
import { EventCore } from "../rules/events/core";
import { HONOR_BOARD, honorEntry, honorRanking } from "../rules/events/honor";
import { INVASION, RITUAL } from "../rules/events/settings";
import type { EventHost, EventPlayer, SpawnOptions } from "../rules/events/types";
import type { Creature, EventView, HonorRecord } from "../types";
import { cleanLists, type HonorBoard, honorMarkup } from "./honor-lists";
import { type EventMessageLike, eventText } from "./texts";

/** A slain invader without a corpse lies this long, seconds. */
const LIES = 6;

/**
 * The world events as the game has them: offline it runs their engine with its own creatures, online it shows what the
 * server tells. Lives as long as its game; owns the event creatures, the altar and the honour board's use.
 */
export class WorldEvents {
  game: Game;
  /** The engine's creatures by their local ids. */
  mine = new Map<number | string, Creature>();
  NEXT = 1;
  /** What the server told last, and the game-clock seconds at which it did. */
  netView: EventView | null = null;
  netAt = 0;
  honorNet: EventMessageLike | null = null;
  honorAt = 0;
  /** Scripts put others in its place: read it at each use. */
  local: EventCore;

  constructor(game: Game) {
    this.game = game;
    this.local = new EventCore(this.adapter());
    this.local.load(game.state.ev);
    this.placeUses();
  }

  /** Another character plays on: what ran for the old one ends, and the timers are his own. */
  changeCharacter(): void {
    this.dropLocal();
    this.local.restart(this.game.state.ev);
  }

  /** The server runs the creatures, and so the events. */
  get divivi(): boolean {
    return !!this.game.net?.connected && this.game.mobsDivivi;
  }

  get now(): number {
    return this.game.clock;
  }

  /** The altar and the board, once a world. */
  placeUses(): void {
    const { world } = this.game;
    world.interactables = (world.interactables ?? []).filter(({ ev }) => ev !== "altar" && ev !== "honor");
    const { altar, offering } = RITUAL;
    world.interactables.push(
      { ...altar, label: `Altar Afogado (oferenda: ${offering.n} pérolas)`, act: () => this.offer(), ev: "altar" },
      {
        ...HONOR_BOARD,
        label: "Quadro de Honra",
        act: () => this.openHonor(),
        // Behind it one works at the bench.
        when: () => this.game.pos.z > HONOR_BOARD.z,
        ev: "honor",
      },
    );
  }

  /** The game as the engine's host. */
  adapter(): EventHost {
    const { game } = this;
    const me: EventPlayer = { id: "me", x: 0, z: 0, alive: true, party: null };
    const players = [me];
    return {
      now: () => this.now,
      spawn: (type, x, z, options) => this.spawn(type, x, z, options),
      // A creature that somebody tamed is out of the event.
      alive: (id) => !!this.mine.get(id)?.alive && this.mine.get(id)?.ev != null,
      remove: (id) => this.remove(id),
      pos: (id) => this.mine.get(id)?.pos ?? null,
      hits: (id) => this.mine.get(id)?.evHits ?? null,
      players() {
        me.x = game.pos.x;
        me.z = game.pos.z;
        me.alive = !game.state.ghost && !(game.dyingT > 0);
        return players;
      },
      emit: (message) => this.onEvent(message, true),
    };
  }

  spawn(type: string, x: number, z: number, { march, ev, hpMult = 1 }: SpawnOptions): number {
    const { game } = this;
    const creature = game.newCreature(type, { pos: { x, z } });
    creature.ev = ev;
    creature.evHits = new Map();
    if (march) {
      creature.march = march.map((point) => ({ ...point }));
      creature.marchI = 0;
    }
    if (hpMult !== 1) {
      creature.maxHp = Math.round(creature.def.hp * hpMult);
      creature.hp = creature.maxHp;
    }
    game.creatures.push(creature);
    this.mine.set(this.NEXT, creature);
    return this.NEXT++;
  }

  remove(id: number | string): void {
    const { game } = this;
    const creature = this.mine.get(id);
    this.mine.delete(id);
    if (creature?.ev == null) return;
    creature.dispose();
    game.creatures = game.creatures.filter((other) => other !== creature);
    if (game.target === creature) game.target = null;
  }

  update(_dt: number): void {
    const { game } = this;
    if (this.divivi) {
      if (this.mine.size) this.dropLocal();
      return;
    }
    this.local.tick();
    if (this.mine.size) this.clearSlain();
    game.state.ev ??= { invIn: 0, penIn: 0, ritCd: 0 };
    this.local.save(this.now, game.state.ev);
  }

  /** Whoever was slain stays while there is something to take from him. */
  clearSlain(): void {
    for (const [id, { alive, deadT, corpse }] of this.mine)
      if (!alive && deadT > LIES && (!corpse || corpse.gone)) this.remove(id);
  }

  /** Ends the local events; their timers go on. */
  dropLocal(): void {
    for (const id of [...this.mine.keys()]) this.remove(id);
    this.local.close(this.local.inv);
    this.local.close(this.local.rit);
  }

  /** The player has the whole share of an event creature that he or an animal of his kills. */
  onKill(creature: Partial<Creature>): void {
    if (creature.ev != null) {
      creature.evHits ??= new Map();
      creature.evHits.set("me", creature.maxHp ?? creature.def?.hp ?? 1);
    }
    if (creature.def?.boss && creature.net == null) this.honor().bosses++;
  }

  honor(): HonorRecord {
    const { state } = this.game;
    state.honor ??= { bosses: 0, champs: 0 };
    return state.honor;
  }

  view(): EventView | null {
    return this.divivi ? this.netView : this.local.view();
  }

  /** Factor on the prices of the town's vendors. */
  priceMult(): number {
    if (!this.divivi) return this.local.priceMult();
    const left = numberFrom(this.netView?.inv?.penaltyIn, 0) - (this.now - this.netAt);
    return left > 0 ? INVASION.penalty.mult : 1;
  }

  /** A message of the local engine, or one of the server. */
  onEvent(message: EventMessageLike, local = false): void {
    const { ui, sound } = this.game;
    if (message.t === "evstate") {
      this.netView = isRecord(message["v"]) ? (message["v"] as unknown as EventView) : null;
      this.netAt = this.now;
      return;
    }
    const told = eventText(message);
    if (told?.log) ui.log(told.log, told.color);
    if (told?.toast) ui.toast(told.toast);
    if (told?.sound) sound.play(told.sound);
    this.settle(message, local);
    if (ui.panelMode === "honor") ui.refresh();
  }

  /** What a message changes besides what it says. */
  settle(message: EventMessageLike, local: boolean): void {
    const { game } = this;
    switch (message.t) {
      case "evend":
        if (local && message["win"]) this.payLocal(message);
        break;
      case "evreward":
        this.reward(message, String(message["why"] ?? ""));
        break;
      case "evhonor":
        if (isRecord(message["honor"])) {
          const { bosses, champs } = message["honor"];
          game.state.honor = { bosses: numberFrom(bosses, 0), champs: numberFrom(champs, 0) };
        }
        break;
      case "ritual_ok":
        game.removeItem(RITUAL.offering.id, RITUAL.offering.n);
        game.ui.log("Você deposita 5 pérolas no altar…", "#c9a0ff");
        break;
      case "ev_err":
        game.ui.log(String(message["err"] ?? ""), FAILURE);
        break;
      case "honor":
        this.honorNet = message;
        this.honorAt = this.now;
        break;
    }
  }

  /** The engine names everybody who is paid: offline that is the player. */
  payLocal(message: EventMessageLike): void {
    const mine = (list: unknown): { [field: string]: unknown }[] =>
      (Array.isArray(list) ? list : []).filter((entry) => isRecord(entry) && entry.to === "me");
    if (message["k"] === "inv") {
      for (const reward of mine(message["rewards"])) this.reward(reward, "defesa da vila");
      return;
    }
    const { champs } = message;
    if (Array.isArray(champs) && champs.includes("me")) this.honor().champs++;
    const items = mine(message["loot"]).flatMap((entry) => (Array.isArray(entry["items"]) ? entry["items"] : []));
    if (items.length) this.reward({ items }, "campeão");
  }

  /** Pays what makes sense of a reward, and says it in one line. */
  reward(reward: { [field: string]: unknown }, why = ""): void {
    const { game } = this;
    const { state } = game;
    const notes: string[] = [];
    const { gold, fame, karma, items } = reward;
    if (above0(gold)) {
      game.earn(gold);
      notes.push(`${gold} de ouro`);
    }
    if (above0(fame)) {
      state.fame = Math.round(state.fame + fame);
      notes.push(`${fame} de fama`);
    }
    if (typeof karma === "number" && Number.isFinite(karma) && karma !== 0) {
      state.karma = renown(state.karma + karma);
      notes.push(`${karma} de karma`);
    }
    for (const entry of Array.isArray(items) ? items : []) {
      if (!isRecord(entry) || typeof entry.id !== "string" || !ITEMS[entry.id]) continue;
      const qty = entry.qty ?? 1;
      if (!Number.isInteger(qty) || !above0(qty)) continue;
      if (game.receiveItem(entry.id, qty)) notes.push(itemName({ id: entry.id }));
    }
    if (notes.length) {
      game.ui.log(`Recompensa${why && ` (${why})`}: ${notes.join(", ")}.`, GOLD);
      game.sound.play("coin");
    }
    game.ui.refresh();
    game.save();
  }

  /** Lays pearls on the altar; answers whether they were taken, or the server was asked. */
  offer(): boolean {
    const { game } = this;
    const { id, n } = RITUAL.offering;
    const have = game.countItem(id);
    if (have < n) {
      game.ui.log(`O altar pede uma oferenda de ${n} pérolas (você tem ${have}).`, "#c9a0ff");
      return false;
    }
    if (this.divivi) {
      game.net?.send({ t: "ritual" });
      return true;
    }
    const answer = this.local.startRitual({ id: "me", x: game.pos.x, z: game.pos.z, alive: !game.state.ghost });
    if ("err" in answer) {
      game.ui.log(answer.err, FAILURE);
      return false;
    }
    this.onEvent({ t: "ritual_ok" }, true);
    return true;
  }

  openHonor(): void {
    const { net, ui } = this.game;
    if (net?.connected) net.send({ t: "honor" });
    ui.openPanel("honor");
  }

  board(): HonorBoard {
    const { net, state } = this.game;
    if (net?.connected && this.honorNet) {
      const { lists, ago } = this.honorNet;
      return { lists: cleanLists(lists), ago: numberFrom(ago, 0) + this.now - this.honorAt, online: true };
    }
    return { lists: honorRanking([honorEntry({ ...state, honor: this.honor() })]), ago: 0, online: false };
  }

  htmlHonor(): string {
    return honorMarkup(this.board(), this.view(), this.game.state.name);
  }
}

export const worldEventOps = feature({
  /** Made once a game, after its creatures and people. */
  makeEvents(): WorldEvents {
    return new WorldEvents(this);
  },
});
