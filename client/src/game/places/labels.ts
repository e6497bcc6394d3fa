import { Vector3 } from "three";
import { feature } from "../../base/feature";
import type { Creature } from "../../combat/types";
import { creatureTier } from "../../data/index";
import type { Game } from "../game";
import { serviceOf } from "../rules/npc-table";
import type { Notoriety, OverheadLabel } from "../types";
import { inSight } from "./in-sight";

const NOTORIETY: { readonly [n in Notoriety]: string } = { b: "#7fb0ff", g: "#c8c8c8", r: "#ff5a5a" };
const GHOST = "#9fd3ff";

/** Records that are filled anew each frame. */
const pool: OverheadLabel[] = [];
let used = 0;

function next(list: OverheadLabel[], key: string, name: string, color: string): OverheadLabel {
  let label = pool[used];
  if (!label) {
    label = { key: "", pos: new Vector3(), name: "", color: "" };
    pool[used] = label;
  }
  list[used++] = label;
  label.key = key;
  label.name = name;
  label.color = color;
  label.sub = null;
  label.bubble = null;
  label.young = false;
  label.target = false;
  label.tier = undefined;
  label.mark = undefined;
  label.hp = undefined;
  label.feet = undefined;
  return label;
}

/** Building a key makes a text: each body's is made once. Ask `keys` first. */
const keys = new WeakMap<object, string>();
function keep(body: object, key: string): string {
  keys.set(body, key);
  return key;
}

export const labelOps = feature({
  /** Fills the HUD's list with the plates to show now. List and records are reused: read them at once. */
  labels(list: OverheadLabel[]): OverheadLabel[] {
    used = 0;
    hero(this, list);
    for (const creature of this.creatures) if (matters(this, creature)) creatureLabel(this, list, creature);
    for (const npc of this.npcs) {
      if (npc.pos.distanceToSquared(this.pos) > 25 * 25) continue;
      const key = keys.get(npc) ?? keep(npc, `n${npc.name}${npc.model.root.id}`);
      const label = next(list, key, npc.name, "#ffe27a");
      label.pos.set(npc.pos.x, npc.pos.y + 2.5, npc.pos.z);
      label.sub = serviceOf(npc.vendor, npc.cais)?.text ?? null;
      label.feet = npc.pos.y;
    }
    for (const remote of this.remotes.values()) {
      if (!remote.model.root.visible || remote.pos.distanceToSquared(this.pos) > 50 * 50) continue;
      const name = remote.cg ? `${remote.name} [${remote.cg}]` : remote.name;
      const color = remote.ghost ? GHOST : (NOTORIETY[remote.n] ?? NOTORIETY.b);
      const label = next(list, keys.get(remote) ?? keep(remote, `p${remote.id}`), name, color);
      label.pos.set(remote.pos.x, remote.pos.y + 2.5, remote.pos.z);
      label.sub = remote.title;
      label.feet = remote.pos.y;
      label.young = !!remote.yg;
      label.hp = remote.hp / remote.maxHp;
      label.target = this.target === remote;
      label.bubble = remote.bubbleT > 0 ? remote.bubble : null;
    }
    // Cut, not emptied: a list that is empty for a moment is made anew.
    list.length = used;
    return list;
  },
});

function hero(game: Game, list: OverheadLabel[]): void {
  const { state, pos } = game;
  const online = !!game.net?.connected;
  const tag = online ? game.company?.tag : null;
  const color = state.ghost ? GHOST : NOTORIETY[game.notoriety()];
  const label = next(list, "me", tag ? `${state.name} [${tag}]` : state.name, color);
  label.pos.set(pos.x, pos.y + 2.5 + (state.ghost ? 0.3 : 0) + (game.mount ? 1.1 : 0), pos.z);
  label.sub = game.title();
  label.young = online && game.young;
  label.bubble = game.bubbleT > 0 ? game.bubble : null;
}

function matters(game: Game, creature: Creature): boolean {
  // Most are far away, and most of those have no body: the cheapest questions come first.
  if (!creature.figure || !creature.alive) return false;
  const far = creature.pos.distanceToSquared(game.pos);
  if (far > 30 * 30 || creature.mounted || creature.decor || !inSight(creature)) return false;
  return (
    far < 8 * 8 ||
    game.target === creature ||
    game.hover === creature ||
    creature.isPet ||
    creature.hp < creature.maxHp ||
    creature.state === "chase" ||
    (creature.marked && far < 20 * 20)
  );
}

function creatureColor(creature: Creature): string {
  if (creature.isPet) return "#8aff9a";
  if (creature.def.boss) return "#ff6b3d";
  if (creature.aggressive) return "#ff9a9a";
  return creature.def.tame ? "#ffe9a8" : "#e0e0e0";
}

function creatureLabel(game: Game, list: OverheadLabel[], creature: Creature): void {
  const key = keys.get(creature) ?? keep(creature, `m${creature.id}`);
  const label = next(list, key, creature.name, creatureColor(creature));
  creature.headPos(label.pos);
  label.tier = creatureTier(creature.def);
  label.mark = creature.marked ? (creature.def.markGlow ?? 0) : 0;
  if (creature.isPet) label.sub = creature.summoned ? "invocado" : creature.command;
  label.hp = creature.hp / creature.maxHp;
  label.feet = creature.pos.y;
  label.target = game.target === creature;
}
