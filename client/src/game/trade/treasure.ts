import type { Object3D } from "three";
import { nowSeconds } from "../../base/clock";
import { groundDist } from "../../base/distance";
import { feature, fresh } from "../../base/feature";
import { clamp, TAU } from "../../base/numbers";
import { randInt } from "../../base/random";
import { DENIED, FAILURE, GOLD } from "../../base/text-colors";
import type { Creature } from "../../combat/types";
import { the } from "../../data/grammar";
import { ITEMS, TREASURE } from "../../data/index";
import { areaKeyAt } from "../../world/rules/areas";
import { SEA_LEVEL } from "../../world/terrain/bands";
import { REGIONS } from "../../world/terrain/frames";
import { freeBody } from "../character/free-body";
import { showEmptied } from "../death/chest-mesh";
import { savedChest } from "../death/own-corpse";
import type { Game } from "../game";
import { mapSpot, treasureGoods, treasureSpot } from "../rules/treasure";
import type { Corpse, SavedChest } from "../types";

/** One digs within this distance of the cross, m. */
const DIG_REACH = 3.5;
const CHEST_SECONDS = 900;
const CHEST_IDS = 900_000;
/** What a chest keeps free of trees and rocks, m; and how far its guards rise from it. */
const CHEST_RADIUS = 0.9;
const GUARD_RING = 4;
/** Who stands so near to a chest when its guards rise is attacked at once, m. */
const IN_THE_FIGHT = 25;
/** How deep its foot may stand under water, m. */
const SUNK = 0.2;

/** Torn maps become a cross in the wild, a chest and a fight. */
export const treasureOps = feature({
  /** The living guards of each chest. */
  treasureGuards: fresh(() => [] as { creature: Creature; chest: Corpse }[]),

  /** Tries to read the map at a bag index; of a map that was read, tells the spot. */
  decodeMap(index: number): void {
    const { ui } = this;
    const map = this.state.inv[index];
    const def = TREASURE[ITEMS[map?.id ?? ""]?.level ?? ""];
    if (!map || !def) return;
    const known = mapSpot(map);
    if (known) {
      ui.log(`O X está em (${Math.round(known.x)}, ${Math.round(known.z)}). Leve uma picareta e cave no local.`, GOLD);
      return;
    }
    const need = def.carto;
    const skill = this.skill("cartografia");
    if (skill < need - 15) {
      ui.log(`Este mapa é complexo demais (Cartografia ~${need}).`, DENIED);
      return;
    }
    this.gainSkill("cartografia", need + 10);
    if (Math.random() > clamp(0.35 + (skill - need) / 60, 0.05, 0.95)) {
      ui.log("Você não conseguiu decifrar o mapa. Tente de novo.", FAILURE);
      this.sound.play("fail");
      return;
    }
    Object.assign(map, { decoded: true }, treasureSpot(def.region, this.world.heightAt));
    const where = the(REGIONS[def.region ?? ""]?.name ?? "Vale de Aurora", "em");
    ui.log(`Você decifrou o mapa! O X está ${where} e foi marcado no seu mapa.`, GOLD);
    this.sound.play("skill");
    ui.refresh();
  },

  /** Bag index of the first map whose cross lies under the player's feet; −1 for none. */
  nearTreasure(): number {
    return this.state.inv.findIndex((stack) => {
      const spot = mapSpot(stack);
      return spot !== null && groundDist(spot, this.pos) <= DIG_REACH;
    });
  },

  /** Digs up the treasure of the map at a bag index. */
  spawnTreasure(index: number): void {
    const map = this.state.inv[index];
    const spot = map && mapSpot(map);
    const level = ITEMS[map?.id ?? ""]?.level;
    const def = TREASURE[level ?? ""];
    if (!spot || !level || !def) return;
    this.state.inv.splice(index, 1);
    this.treasureChest(spot.x, spot.z, level, `Baú do Tesouro (nível ${level})`, def.guards);
    this.ui.toast("Você encontrou um tesouro!");
    this.gainSkill("mineracao", 40 + 10 * level);
    this.ui.refresh();
  },

  /** Sets down a chest with the goods of a level, and its guards round it. Stories call it too. */
  treasureChest(x: number, z: number, level: number, name: string, guards: readonly string[] = []): Corpse {
    const def = TREASURE[level] ?? TREASURE["1"];
    const items = treasureGoods(def, level);
    const at = { x, z };
    this.world.grid.resolve(at, CHEST_RADIUS);
    const rot = Math.random() * 6;
    const gold = randInt(...def.gold);
    const exp = Date.now() + CHEST_SECONDS * 1000;
    const chest = this.keepChest({ ...at, rot, name, items, gold, exp, guards: [...guards] });

    const y = chest.mesh?.position.y ?? 0;
    const earth = { blend: "normal", speed: 4, up: 4, life: 1, size: 0.3, size1: 0.6, spread: 1 } as const;
    this.fx.emit(at.x, y + 0.5, at.z, 60, 0x8a6a40, earth);
    this.fx.emit(at.x, y + 0.8, at.z, 40, 0xffd76a, { speed: 2, up: 4, gravity: -1, life: 1.2 });
    this.sound.play("coin");
    this.camShake = 0.25;
    guards.forEach((type, i) => {
      raiseGuard(this, chest, type, (i / guards.length) * TAU);
    });
    if (guards.length) this.ui.log("Guardiões surgem para proteger o baú!", DENIED);
    return chest;
  },

  /** Sets a chest down, and into the record: it outlives the page. */
  keepChest(saved: SavedChest): Corpse {
    this.state.tesouros = [...(this.state.tesouros ?? []), saved];
    return lay(this, saved, (saved.exp - Date.now()) / 1000);
  },

  /** Sets the chests of the record back into the world while their time lasts. */
  restoreChests(): void {
    const now = Date.now();
    const left = this.state.tesouros?.filter(({ exp }) => exp > now);
    this.state.tesouros = left?.length ? left : undefined;
    for (const saved of left ?? []) {
      lay(this, saved, (saved.exp - now) / 1000);
      const area = areaKeyAt(saved.x);
      if (this.world.areas?.isMounted(area) ?? true) this.postGuards(area);
    }
  },

  /** Takes the record's chests and their guards out of the world: another record comes. */
  clearChests(): void {
    const chests = new Set(this.corpses.filter((corpse) => savedChest(this, corpse)));
    for (const { mesh } of chests) if (mesh) freeBody(mesh);
    for (const chest of chests) chest.gone = true;
    this.corpses = this.corpses.filter((corpse) => !chests.has(corpse));
    for (const { creature, chest } of this.treasureGuards) if (chests.has(chest)) dismiss(this, creature);
    this.treasureGuards = [];
  },

  /** An area stands again: who guarded a chest there, and lived when it went, guards it still. */
  postGuards(area: string): void {
    for (const chest of this.corpses) {
      const guards = savedChest(this, chest)?.guards;
      if (!guards?.length || areaKeyAt(chest.x) !== area) continue;
      if (this.treasureGuards.some(({ creature, chest: theirs }) => theirs === chest && !creature.gone)) continue;
      guards.forEach((type, i) => {
        raiseGuard(this, chest, type, (i / guards.length) * TAU);
      });
    }
  },

  /** Guards go with their chest, but not while they are after somebody. */
  treasureTick(_dt?: number): void {
    if (!this.treasureGuards.length) return;
    this.treasureGuards = this.treasureGuards.filter(({ creature, chest }) => {
      if (!creature.alive || creature.owner) {
        const guards = savedChest(this, chest)?.guards;
        const at = guards?.indexOf(creature.type) ?? -1;
        if (at >= 0) guards?.splice(at, 1);
        return false;
      }
      if (creature.gone) return false;
      if (!chest.gone || creature.state === "chase") return true;
      dismiss(this, creature);
      return false;
    });
  },
});

/** The chest shares its list with the record: what is taken from one is taken from both. */
function lay(game: Game, saved: SavedChest, seconds: number): Corpse {
  const { x, z, rot, name, items, gold, lair } = saved;
  const mesh: Object3D = game.makeChestMesh();
  // In shallow water it stands so high that its gold is seen.
  mesh.position.set(x, Math.max(game.world.heightAt(x, z), SEA_LEVEL - SUNK), z);
  mesh.rotation.y = rot;
  game.scene.add(mesh);
  let id = CHEST_IDS + Math.floor(Math.random() * 99_999);
  while (game.corpses.some((corpse) => corpse.id === id)) id++;
  const until = nowSeconds() + seconds;
  const mark = lair && (lair === "crypt" ? { crypt: true } : { masm: lair });
  const chest: Corpse = { id, x, z, name, type: "chest", items, gold, skinned: true, until, mesh, ...mark };
  showEmptied(chest);
  game.corpses.push(chest);
  return chest;
}

function dismiss(game: Game, creature: Creature): void {
  if (game.target === creature) game.target = null;
  creature.dispose();
  game.creatures = game.creatures.filter((other) => other !== creature);
}

function raiseGuard(game: Game, chest: Corpse, type: string, angle: number): void {
  const { world, fx } = game;
  let x = chest.x + GUARD_RING * Math.cos(angle);
  let z = chest.z + GUARD_RING * Math.sin(angle);
  if (world.wallAt?.(x, z)) ({ x, z } = chest);
  const creature = game.newCreature(type, { pos: { x, z } });
  creature.aggressive = true;
  // Whoever comes back from afar meets them at their post.
  if (groundDist(chest, game.pos) < IN_THE_FIGHT) {
    creature.target = game.me;
    creature.state = "chase";
  }
  creature.home.set(chest.x, world.heightAt(chest.x, chest.z), chest.z);
  game.creatures.push(creature);
  game.treasureGuards.push({ creature, chest });
  fx.emit(x, world.heightAt(x, z) + 1, z, 30, 0x9a6aff);
}
