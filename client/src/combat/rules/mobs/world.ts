import type { GroundPoint } from "../../../base/points";
import { type Rng, randBetween } from "../../../base/random";
import { MONSTERS } from "../../../data/index";
import type { CreatureDef, ItemStack } from "../../../data/types";
import type { SpawnZone } from "../../../world/rules/types";
import { wadesTo } from "../creature-rules";
import { markedDef, rollMarked } from "../marked";
import { canLoot, loot, skin } from "./corpses";
import { applyFx, damage, kill, tame } from "./hits";
import { nearMobs, netEntry, view } from "./snapshot";
import type { SpatialHash } from "./spatial-hash";
import { tick } from "./step";
import type {
  HitFx,
  Killer,
  Mob,
  MobCorpse,
  MobCorpseSnapshot,
  MobEvent,
  MobPlayer,
  MobSnapshot,
  MobWorldOptions,
  Refusal,
} from "./types";

/** Tries to find walkable ground in a zone. */
const TRIES = 20;

/** No rise is measured over a shorter way. */
const STEP_MIN = 0.25;

export interface EventSpawn {
  ev?: string;
  march?: readonly GroundPoint[];
  hpMult?: number;
}

/**
 * The wild creatures of a world that players share. It knows neither game nor page: it works on plain records, answers
 * requests at once, and queues what players must see. One caller advances it.
 */
export class MobWorld {
  mobs = new Map<number, Mob>();
  corpses = new Map<number, MobCorpse>();
  next = 1;
  nextCorpse = 1;
  events: MobEvent[] = [];
  /** All creatures by place, for views. Gone after every spawn and step. */
  nearby: SpatialHash<Mob> | null = null;

  mark: number;
  rnd: Rng;
  heightAt: ((x: number, z: number) => number) | null;
  maxClimb: number;
  walk: ((x: number, z: number, type: string) => boolean) | null;
  sees: NonNullable<MobWorldOptions["sees"]>;
  way: NonNullable<MobWorldOptions["way"]>;
  shut: NonNullable<MobWorldOptions["shut"]>;
  isNight: () => boolean;
  chests: NonNullable<MobWorldOptions["chests"]>;
  town: NonNullable<MobWorldOptions["town"]> | null;
  haven: ((x: number, z: number) => boolean) | null;
  now: () => number;

  constructor(zones: readonly SpawnZone[] = [], options: MobWorldOptions = {}) {
    this.mark = options.mark || 0;
    this.rnd = options.rnd ?? Math.random;
    this.heightAt = options.heightAt ?? null;
    this.maxClimb = options.maxClimb || 0;
    this.walk = options.walk ?? null;
    this.sees = options.sees ?? (() => true);
    this.way = options.way ?? ((_, goal) => goal);
    this.shut = options.shut ?? (() => false);
    this.isNight = options.isNight ?? (() => false);
    this.chests = options.chests ?? {};
    this.town = options.town ?? null;
    this.haven = options.haven ?? null;
    this.now = options.now ?? (() => Date.now() / 1000);
    for (const zone of zones) {
      if (!MONSTERS[zone.type] || MONSTERS[zone.type]?.summoned) continue;
      for (let i = 0; i < (zone.count || 1); i++) this.spawn(zone);
    }
  }

  rand(a: number, b: number): number {
    return randBetween(a, b, this.rnd);
  }

  inTown(x: number, z: number): boolean {
    const { town } = this;
    if (town !== null && (x - town.x) ** 2 + (z - town.z) ** 2 < town.r ** 2) return true;
    return this.haven?.(x, z) ?? false;
  }

  okGround(x: number, z: number, type?: string): boolean {
    if (this.inTown(x, z)) return false;
    if (this.walk) return this.walk(x, z, type ?? "");
    return !this.heightAt || this.heightAt(x, z) > -wadesTo(type);
  }

  /** Whether slopes and doors let it through. Going down is free, and so is the way home. */
  climbOk(mob: Mob, x: number, z: number): boolean {
    const { heightAt, maxClimb } = this;
    if (mob.st === "return") return true;
    if (this.shut(x, z)) return false;
    if (!maxClimb || !heightAt) return true;
    const way = Math.max(STEP_MIN, Math.hypot(x - mob.x, z - mob.z));
    return heightAt(x, z) - heightAt(mob.x, mob.z) <= maxClimb * way;
  }

  spawnPoint(zone: SpawnZone): GroundPoint {
    for (let i = 0; i < TRIES; i++) {
      const angle = this.rnd() * Math.PI * 2;
      const d = Math.sqrt(this.rnd()) * zone.r;
      const x = zone.x + Math.cos(angle) * d;
      const z = zone.z + Math.sin(angle) * d;
      if (this.okGround(x, z, zone.type)) return { x, z };
    }
    return { x: zone.x, z: zone.z };
  }

  /** Draws the point, the mark, the facing and the first waits, in this order. */
  spawn(zone: SpawnZone, point?: GroundPoint): Mob {
    const { x, z } = point ?? this.spawnPoint(zone);
    const mob: Mob = {
      id: this.next++,
      type: zone.type,
      def: MONSTERS[zone.type] as CreatureDef,
      zone,
      x,
      z,
      hx: x,
      hz: z,
      r: 0,
      hp: 0,
      mhp: 0,
      st: "idle",
      tgt: null,
      atkCD: 0,
      slamCD: 6,
      breathCD: 4,
      castCD: 0,
      busyT: 0,
      atkN: 0,
      wanderT: 0,
      wander: null,
      aggressive: true,
      hits: new Map(),
      dead: 0,
      status: {},
      corpse: null,
      respawnAt: 0,
      fleeT: 0,
      fleeFrom: null,
      searchT: 0,
      lost: null,
      mi: 0,
      moving: false,
      spd: 0,
      stuckT: 0,
      homingT: 0,
    };
    if (!point && !zone.ev) this.reroll(mob);
    mob.r = this.rnd() * 6;
    mob.wanderT = this.rand(1, 5);
    mob.castCD = this.rand(3, 6);
    mob.hp = mob.mhp = mob.def.hp;
    mob.aggressive = !mob.def.passive;
    this.mobs.set(mob.id, mob);
    this.nearby = null;
    return mob;
  }

  /** Draws anew whether a creature is a marked one. */
  reroll(mob: Mob): void {
    const base = MONSTERS[mob.type] as CreatureDef;
    const marked = rollMarked(base, this.mark, this.rnd);
    mob.def = marked ? markedDef(mob.type) : base;
    if (marked) mob.mk = true;
    else delete mob.mk;
  }

  /** A creature of a world event; null when there is no such type. It is never marked. */
  spawnEvent(type: string, x: number, z: number, { ev = "ev", march, hpMult = 1 }: EventSpawn = {}): number | null {
    if (!MONSTERS[type]) return null;
    const mob = this.spawn({ type, x, z, r: 0, count: 1, ev }, { x, z });
    mob.ev = ev;
    if (march?.length) mob.march = march.map((point) => ({ x: point.x, z: point.z }));
    if (hpMult !== 1) mob.hp = mob.mhp = Math.round(mob.def.hp * hpMult);
    return mob.id;
  }

  remove(id: number): void {
    this.mobs.delete(id);
    this.nearby = null;
  }

  damage(
    id: number,
    player: MobPlayer,
    dmg: number,
    kind = "melee",
    fx?: HitFx | null,
  ): Refusal | { ok: true; dmg: number; killed?: MobCorpse } {
    return damage(this, id, player, dmg, kind, fx);
  }

  applyFx(mob: Mob, player: Killer, fx: HitFx): void {
    applyFx(mob, player, fx);
  }

  kill(mob: Mob, killer: Killer): MobCorpse {
    return kill(this, mob, killer);
  }

  tame(
    id: number,
    player: MobPlayer,
    skill?: number,
  ): Refusal | { ok: true; type: string; x: number; z: number; hp: number } {
    return tame(this, id, player, skill);
  }

  skin(id: number, player: MobPlayer): Refusal | { ok: true; items: ItemStack[] } {
    return skin(this, id, player);
  }

  canLoot(corpse: MobCorpse, player: Killer): boolean {
    return canLoot(this, corpse, player);
  }

  loot(id: number, player: MobPlayer, what?: unknown): Refusal | { items: ItemStack[]; gold: number; gone?: true } {
    return loot(this, id, player, what);
  }

  tick(dt: number, players: readonly MobPlayer[]): void {
    tick(this, dt, players);
  }

  nearMobs(point: GroundPoint, r?: number): Mob[] {
    return nearMobs(this, point, r);
  }

  netEntry(mob: Mob): MobSnapshot {
    return netEntry(mob);
  }

  view(player: MobPlayer, r?: number, corpsesOnly?: boolean): { mobs: MobSnapshot[]; corpses: MobCorpseSnapshot[] } {
    return view(this, player, r, corpsesOnly);
  }

  /** Hands over what has happened since the last call. */
  drain(): MobEvent[] {
    const events = this.events;
    this.events = [];
    return events;
  }
}
