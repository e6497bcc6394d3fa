import { feature, lasting } from "../../base/feature";
import type { Creature } from "../../combat/types";
import { MONSTERS } from "../../data/index";
import { cleanStacks } from "../../game/rules/belongings-record";
import type { Corpse, Game } from "../../game/types";
import type { ToClient } from "../rules/messages";
import type { NetMessage } from "../types";

/** Creatures that the server runs take the place of the device's own, which wait unseen until the line ends. */

type Snapshot = ToClient["mobs"]["l"][number];
type CorpseEntry = NonNullable<ToClient["mobs"]["c"]>[number];

export const mirrorOps = feature({
  /** The server runs the creatures. */
  mobsDivivi: lasting(() => false),
  /** Mirrors by the server's number. */
  netMobs: lasting(() => new Map<number | string, Creature>()),
  /** The device's own wild creatures meanwhile. */
  offlineWild: lasting(() => null as Creature[] | null),

  /** A wild creature of a zone that this client runs by itself. */
  isLocalWild(creature: Creature): boolean {
    return !creature.isPet && !creature.owner && creature.net == null && !!creature.zone;
  },

  stashLocalWild(): void {
    const parked = this.creatures.filter((creature) => this.isLocalWild(creature));
    if (!parked.length) return;
    const gone = new Set<unknown>(parked);
    for (const { figure } of parked) if (figure) figure.root.visible = false;
    this.creatures = this.creatures.filter((creature) => !gone.has(creature));
    this.offlineWild = [...(this.offlineWild ?? []), ...parked];
    if (gone.has(this.target)) this.target = null;
    if (gone.has(this.hover)) this.hover = null;
    for (const pet of this.pets) if (gone.has(pet.target)) pet.target = null;
  },

  dropNetMob(id: number | string): void {
    const creature = this.netMobs.get(id);
    if (!creature) return;
    this.netMobs.delete(id);
    this.creatures = this.creatures.filter((other) => other !== creature);
    if (this.target === creature) this.target = null;
    if (this.hover === creature) this.hover = null;
    for (const pet of this.pets) if (pet.target === creature) pet.target = null;
    creature.dispose();
  },

  /** The device runs its own creatures again. */
  leaveMobsDivivi(): void {
    if (!this.mobsDivivi) return;
    for (const id of [...this.netMobs.keys()]) this.dropNetMob(id);
    for (const corpse of this.corpses.filter(({ net }) => net != null)) this.removeCorpse(corpse);
    this.mobsDivivi = false;
    const back = this.offlineWild ?? [];
    this.offlineWild = null;
    for (const { figure, alive } of back) if (figure) figure.root.visible = alive;
    this.creatures = [...this.creatures, ...back];
  },

  onMobs(message: NetMessage): void {
    const { l, c } = message as unknown as ToClient["mobs"];
    if (!this.mobsDivivi) {
      this.mobsDivivi = true;
      this.netMobs = new Map();
      this.stashLocalWild();
    }
    const listed = new Set<number | string>();
    for (const entry of l) {
      listed.add(entry.id);
      mirror(this, entry);
    }
    for (const id of [...this.netMobs.keys()]) if (!listed.has(id)) this.dropNetMob(id);
    if (c) showCorpses(this, c);
  },
});

function mirror(game: Game, entry: Snapshot): void {
  let creature = game.netMobs.get(entry.id);
  const merged = { ...(creature?.netLast as Snapshot | undefined), ...entry };
  const { ty = "", x, z, hp } = merged;
  // What is new must say where it stands.
  if (!MONSTERS[ty] || x === undefined || z === undefined || hp === undefined) return;
  if (creature && creature.type !== ty) {
    game.dropNetMob(entry.id);
    creature = undefined;
  }
  if (!creature) {
    creature = game.newCreature(ty, { net: entry.id, pos: { x, z }, hp });
    game.netMobs.set(entry.id, creature);
    game.creatures.push(creature);
  }
  creature.netLast = merged;
  creature.netApply({ ...merged, x, z, hp, r: merged.r ?? 0 });
}

function showCorpses(game: Game, list: readonly CorpseEntry[]): void {
  const listed = new Set(list.map(({ id }) => id));
  for (const corpse of game.corpses.filter(({ net }) => net != null && !listed.has(net))) game.removeCorpse(corpse);
  for (const { id, mob = null, ty = "", nm, x, z, items = [], gold = 0, mine, sk } of list) {
    let corpse = game.corpses.find(({ net }) => net === id);
    if (!corpse) {
      corpse = layOut(game, { id, mob, ty, nm, x, z });
      game.corpses.push(corpse);
    }
    corpse.items = cleanStacks(items);
    corpse.gold = gold;
    corpse.mine = !!mine;
    corpse.skinned = ty === "chest" || !!sk;
  }
  if (game.ui.panelMode === "loot") game.ui.refresh();
}

function layOut(game: Game, { id, mob, ty = "", nm, x, z }: CorpseEntry): Corpse {
  const corpse: Corpse = {
    id: `n${id}`,
    net: id,
    ...(mob != null && { mob }),
    x,
    z,
    name: nm || MONSTERS[ty]?.name || ty,
    type: ty,
    items: [],
    gold: 0,
    until: Number.POSITIVE_INFINITY,
  };
  if (ty === "chest") {
    const mesh = game.makeChestMesh();
    mesh.position.set(x, game.world.heightAt(x, z), z);
    mesh.rotation.y = Math.PI;
    game.scene.add(mesh);
    corpse.mesh = mesh;
  }
  return corpse;
}
