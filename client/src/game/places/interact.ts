import { groundDist } from "../../base/distance";
import { feature } from "../../base/feature";
import { REFUSAL } from "../../base/text-colors";
import type { Creature } from "../../combat/types";
import { CROP_NODES, ITEMS, SKIN, STATIONS, skinTier } from "../../data/index";
import { inIlha } from "../../island/rules/layout";
import { SEA_LEVEL } from "../../world/terrain/bands";
import type { Interactable, ResourceNode } from "../../world/types";
import type { Game } from "../game";
import { materialOf } from "../rules/gather-yields";
import { serviceOf } from "../rules/npc-table";
import type { Corpse, InteractTarget, Npc } from "../types";

/** What the one interact button does here: the first thing that fits. */

type TargetOf<K extends InteractTarget["kind"]> = Extract<InteractTarget, { kind: K }>;
type Handlers = { [K in InteractTarget["kind"]]: (game: Game, target: TargetOf<K>) => unknown };

const HANDLERS: Handlers = {
  vendor: (game, { id }) => game.ui.openVendor(id),
  bank: (game) => game.ui.openPanel("bank"),
  consign: (game) => game.consignOpen(),
  viagem: (game, { post }) => game.travelOpen(post),
  barco: (game, { cais }) => game.ilhaOpen(cais),
  quests(game) {
    if (!game.quests().offers.length) game.refreshQuestOffers();
    game.ui.openPanel("quests");
    game.tutEvent("maura");
  },
  housechest: (game) => game.ui.openPanel("bank", "house"),
  dig: (game, { idx }) => game.startDigging(idx),
  corpse(game, { corpse }) {
    warnLooter(game, corpse);
    game.ui.openPanel("loot", corpse.id);
  },
  tame: (game) => game.startTaming(game.target as Creature),
  mount: (game, { pet }) => game.mountPet(pet),
  dismount: (game) => game.dismount(),
  custom: (game, { it }) => it.act(game),
  station(game, { id }) {
    if (id === "vendedor") game.ui.openVendor("tobias");
    else if (id !== "santuario") game.ui.openCraft(id);
    else if (game.state.ghost) game.resurrect();
    else {
      game.state.hp = game.maxHp;
      game.ui.log("Uma luz cálida envolve você.", "#ffe9a8");
      game.sound.play("heal");
    }
  },
  node: (game, { node }) => game.startGathering(node),
  water: (game, { x, z }) => game.startFishing(x, z),
};

/** A panel of a place closes when the player is farther from where he opened it, m. Areas lie farther apart still. */
const PANEL_REACH = 6;

/** One talks to a person whom one points at from farther away than the button finds him, m. */
const TALK_REACH = 5;

/** A panel that the interact button opened, and where the player stood. */
interface PlacePanel {
  readonly mode: string;
  readonly arg: unknown;
  readonly x: number;
  readonly z: number;
}

export const interactOps = feature({
  interactable: null as InteractTarget | null,
  placePanel: null as PlacePanel | null,

  /** Looks for something to use, in a fixed order. Changes nothing. */
  findInteract(): InteractTarget | null {
    if (this.state.ghost) return shrine(this);
    const target = this.target as Creature | null;
    const tameable =
      !!target?.alive && !target.isPet && !target.isRemote && !!target.def.tame && target.pos.distanceTo(this.pos) <= 6;
    return (
      service(this) ??
      treasure(this) ??
      islandChest(this) ??
      body(this) ??
      (tameable && !target?.aggressive ? { kind: "tame", label: "Domar" } : null) ??
      worldThing(this) ??
      station(this) ??
      node(this) ??
      water(this) ??
      ownMount(this) ??
      // Nobody is asked in every fight to tame what he cannot.
      (tameable && this.mayTame(target) ? { kind: "tame", label: "Domar" } : null)
    );
  },

  /** Does it. The same button stops work in progress. */
  interact(): void {
    if (this.placing) this.confirmPlacing();
    else if (this.action) this.cancelAction();
    else if (this.status.taming) this.stopTaming();
    else if (this.interactable) this.useOffer(this.interactable);
  },

  useOffer(target: InteractTarget): void {
    const { panelMode, panelArg } = this.ui;
    (HANDLERS[target.kind] as (game: Game, target: InteractTarget) => unknown)(this, target);
    const { panelMode: mode, panelArg: arg } = this.ui;
    const opened = mode && (mode !== panelMode || arg !== panelArg);
    if (opened) this.placePanel = { mode, arg, x: this.pos.x, z: this.pos.z };
  },

  /** Somebody was tapped; answers whether there was anything to talk about. */
  talkTo(npc: Npc): boolean {
    if (!npc.vendor || this.state.ghost) return false;
    if (npc.pos.distanceTo(this.pos) <= TALK_REACH) this.useOffer(offer(npc, npc.vendor));
    else this.hint("Aproxime-se para conversar.");
    return true;
  },

  /** Banks and shops stay where they are: their panel goes when the player does. Others are left alone. */
  watchPlacePanel(): void {
    const { placePanel: place, ui } = this;
    if (!place) return;
    const open = ui.panelMode === place.mode && ui.panelArg === place.arg;
    if (open && this.me.alive && groundDist(place, this.pos) <= PANEL_REACH) return;
    this.placePanel = null;
    if (open) ui.closePanel();
  },
});

function shrine(game: Game): InteractTarget | null {
  let near = Number.POSITIVE_INFINITY;
  let reach = 0;
  for (const place of game.world.stations) {
    if (place.id !== "santuario") continue;
    const d = groundDist(place, game.pos);
    if (d >= near) continue;
    near = d;
    reach = place.r + 1;
  }
  return near <= reach ? { kind: "station", id: "santuario", label: "Ressuscitar" } : null;
}

function service(game: Game): InteractTarget | null {
  for (const npc of game.npcs) if (npc.vendor && npc.pos.distanceTo(game.pos) <= 3) return offer(npc, npc.vendor);
  return null;
}

function offer({ post = "", cais = "" }: Npc, vendor: string): InteractTarget {
  const label = serviceOf(vendor, cais)?.verb ?? "";
  if (vendor === "bank" || vendor === "quests" || vendor === "consign") return { kind: vendor, label };
  if (vendor === "viagem") return { kind: "viagem", post, label };
  return vendor === "barco" ? { kind: "barco", cais, label } : { kind: "vendor", id: vendor, label };
}

function treasure(game: Game): InteractTarget | null {
  const idx = game.nearTreasure();
  return idx >= 0 ? { kind: "dig", idx, label: "Cavar" } : null;
}

function islandChest(game: Game): InteractTarget | null {
  const chest = game.world.ilhaCasa?.chest;
  return game.state.ilha && chest && groundDist(chest, game.pos) <= 2.4
    ? { kind: "housechest", label: "Baú da ilha" }
    : null;
}

/** A local body that was emptied, and that the player cannot skin: it would only hide what stands behind it. */
const isSpent = (game: Game, { gold, items, skinned, type, net, pnet }: Corpse): boolean =>
  net == null &&
  pnet == null &&
  !(gold > 0) &&
  !items.length &&
  (!!skinned || !SKIN[type] || game.bladeTier() < Math.max(1, skinTier(type)));

function body(game: Game): InteractTarget | null {
  let best: Corpse | null = null;
  let near = 2.8;
  for (const corpse of game.corpses) {
    const d = groundDist(corpse, game.pos);
    if (d >= near || isSpent(game, corpse)) continue;
    near = d;
    best = corpse;
  }
  return best && { kind: "corpse", corpse: best, label: "Saquear" };
}

function worldThing(game: Game): InteractTarget | null {
  let best: Interactable | null = null;
  let near = Number.POSITIVE_INFINITY;
  for (const it of game.world.interactables) {
    const d = groundDist(it, game.pos);
    if (d > it.r || d >= near || (it.when && !it.when())) continue;
    near = d;
    best = it;
  }
  if (!best) return null;
  const it = best;
  return {
    kind: "custom",
    it,
    // Read when it is shown: doors and pens change theirs.
    get label() {
      return it.label;
    },
  };
}

function station(game: Game): InteractTarget | null {
  for (const place of game.world.stations)
    if (groundDist(place, game.pos) <= place.r)
      return { kind: "station", id: place.id, label: STATIONS[place.id]?.verb ?? place.id };
  return null;
}

/** Metres round a point within which nodes are kept at hand, and how far the player may go from there. */
const AT_HAND = 10;
const STRAY = 6;
/** So many looks are taken at the same few; nodes may come and go. */
const LOOKS = 10;
const _few: ResourceNode[] = [];
const _kept = { nodes: null as readonly ResourceNode[] | null, count: 0, looks: 0, x: 0, z: 0 };

/** The nodes near the player. The lands together have thousands. */
function nodesAtHand({ world: { nodes }, pos: { x, z } }: Game): readonly ResourceNode[] {
  const fresh = _kept.nodes === nodes && _kept.count === nodes.length && _kept.looks++ < LOOKS;
  if (fresh && Math.abs(x - _kept.x) < STRAY && Math.abs(z - _kept.z) < STRAY) return _few;
  Object.assign(_kept, { nodes, count: nodes.length, looks: 0, x, z });
  _few.length = 0;
  for (const node of nodes) if (Math.abs(node.x - x) < AT_HAND && Math.abs(node.z - z) < AT_HAND) _few.push(node);
  return _few;
}

function node(game: Game): InteractTarget | null {
  let best: ResourceNode | null = null;
  let near = 3.2;
  for (const one of nodesAtHand(game)) {
    const dx = one.x - game.pos.x;
    const dz = one.z - game.pos.z;
    if (one.charges <= 0 || dx > 4 || dx < -4 || dz > 4 || dz < -4) continue;
    const d = Math.sqrt(dx * dx + dz * dz);
    if (d >= near) continue;
    near = d;
    best = one;
  }
  if (!best) return null;
  const verb = best.kind === "tree" ? "cortar" : best.kind === "rock" ? "minerar" : "colher";
  const tail = nodeTail(best);
  return { kind: "node", node: best, verb, tail, label: doLabel(game, verb) + tail };
}

function nodeTail(node: ResourceNode): string {
  const rich = node.rich ? " veio rico de" : "";
  const mat = materialOf(node);
  const crop = CROP_NODES[node.kind];
  if (mat) return `${rich} ${mat.name} T${mat.tier}`;
  return crop ? `${rich} ${(ITEMS[crop.item]?.name ?? "").toLowerCase()}` : rich;
}

const doLabel = (game: Game, verb: string): string =>
  game.mount ? `Desmontar e ${verb}` : verb.charAt(0).toUpperCase() + verb.slice(1);

/** First ahead, then ever farther to the sides. */
const PROBES = [0, 0.6, -0.6, 1.2, -1.2, 1.8, -1.8, 2.4];
const PROBE_FAR = [2, 3.5];

function water(game: Game): InteractTarget | null {
  const { pos, world } = game;
  for (const turn of PROBES)
    for (const far of PROBE_FAR) {
      const x = pos.x + Math.sin(game.rotY + turn) * far;
      const z = pos.z + Math.cos(game.rotY + turn) * far;
      if (world.heightAt(x, z) >= SEA_LEVEL - 0.3 || (inIlha(x) && !game.ilhaFishOk(x, z))) continue;
      return { kind: "water", x, z, verb: "pescar", label: doLabel(game, "pescar") };
    }
  return null;
}

function ownMount(game: Game): InteractTarget | null {
  if (game.mount) return { kind: "dismount", label: "Desmontar" };
  for (const pet of game.pets)
    if (pet.alive && !pet.mounted && pet.def.mount && pet.pos.distanceTo(game.pos) <= 3)
      return { kind: "mount", pet, label: "Montar" };
  return null;
}

function warnLooter(game: Game, corpse: Corpse): void {
  if (corpse.pnet == null) return;
  if (corpse.crim && game.notoriety() === "b")
    game.ui.log(
      `Cuidado: ${corpse.name} era inocente. Saquear este corpo no vale torna você CRIMINOS${game.o.toUpperCase()} por 2 min.`,
      "#c0c0c0",
    );
  else if (corpse.sem) game.ui.log("Área vermelha: o corpo pode ser saqueado sem punição.", REFUSAL);
}
