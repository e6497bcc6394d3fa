/*
 * Keeps the map of other players in step with the server. A states message goes through see, which
 * creates, updates and removes entries; remotesTick moves them between messages. chat and fx look
 * up their player in the same map by id, and the handlers for blows are mixed in from pvpHandlers.
 */
import { feature, fresh, lasting } from "../../base/feature";
import { ITEMS, SPECIALS, SPELLS } from "../../data/index";
import type { Game } from "../../game/types";
import { handle, NOTICE, type ServerHandlers } from "../handlers";
import type { NetMessage, PlayerNetState, RemotePlayer } from "../types";
import { pvpHandlers } from "./pvp";
import { OtherPlayer } from "./remote-player";

/** Everybody else on the server, as far as he is in view. */

const BUBBLE_S = 6;

export const remoteOps = feature({
  /** By player id. */
  remotes: lasting(() => new Map<string | number, RemotePlayer>()),
  /** A body was built in this frame already. */
  remoteBuilt: lasting(() => false),
  /** The last player who struck this one. */
  lastPvP: null as string | number | null,
  /** Game-clock second of the last word about sparing a friend. */
  ffWarn: fresh(() => -99),

  onPlayersMsg(message: NetMessage): void {
    handle(HANDLERS, this, message);
  },

  remotesTick(dt: number): void {
    for (const remote of this.remotes.values()) remote.update(dt);
    // Cleared after the updates, so that one more body may be built before or during the next
    // tick.
    this.remoteBuilt = false;
  },
});

/**
 * The list is taken as everybody in view: whoever is missing from it is disposed of, and an empty
 * list removes them all.
 */
function see(game: Game, list: readonly PlayerNetState[]): void {
  const seen = new Set<string | number>();
  for (const entry of list) {
    const id = entry.id as number;
    // The player's own entry is passed over, or he would meet a double of himself.
    if (id === game.net?.id) continue;
    seen.add(id);
    let remote = game.remotes.get(id);
    if (!remote) {
      remote = new OtherPlayer(game, entry);
      game.remotes.set(id, remote);
    }
    remote.apply(entry);
  }
  // A Map allows entries to be deleted while it is being walked through.
  for (const [id, remote] of game.remotes) {
    if (seen.has(id)) continue;
    remote.dispose();
    game.remotes.delete(id);
  }
}

const HANDLERS: ServerHandlers = {
  ...pvpHandlers,

  states(game, { list, on }) {
    if (on !== undefined) game.diviviN = on;
    see(game, list as PlayerNetState[]);
  },

  chat(game, { id, name = "", text }) {
    // The player's own words are not shown from here. A message without an id is still printed,
    // but gets no bubble.
    if (id !== undefined && id === game.net?.id) return;
    game.ui.chatLine(name, text, "#ffffff");
    const remote = id === undefined ? undefined : game.remotes.get(id);
    if (!remote) return;
    remote.bubble = text;
    remote.bubbleT = BUBBLE_S;
  },

  join(game, { name }) {
    game.ui.log(`${name} entrou no mundo.`, NOTICE);
  },

  leave(game, { name }) {
    game.ui.log(`${name} saiu do mundo.`, NOTICE);
  },

  fx(game, message) {
    const remote = game.remotes.get(message.id);
    if (!remote) return;
    const { k, s = "", x = remote.pos.x, z = remote.pos.z, tx, tz, y } = message;
    // Judged by the weapon last reported; none or an unknown one counts as not ranged.
    const ranged = !!ITEMS[remote.weapon ?? ""]?.ranged;
    const spell = SPELLS[s];
    if (k === "atk") {
      remote.anim.attack = 0;
      game.sound.play(ranged ? "bow" : "swing", { at: remote.pos, vol: 0.7 });
    } else if (k === "sp" && spell) game.remoteSpellFx(remote, spell, { x, z, tx, tz });
    else if (k === "spx" && SPECIALS[s]) {
      const { world } = game;
      const from = { x, y: world.heightAt(x, z), z };
      // A target needs both coordinates; with one of them missing the effect gets none.
      const to = tx === undefined || tz === undefined ? null : { x: tx, y: world.heightAt(tx, tz), z: tz };
      game.fx.specialFx(s, from, remote.rotY, { to, ranged, hit: !!y });
      if (s !== "furia") remote.anim.attack = 0;
    }
  },
};
