import type { GroundPoint } from "../../../base/points";
import type { Rng } from "../../../base/random";

/** What the engine of the world events asks of whoever runs it: the game when offline, else a server. Metres, seconds. */

export type EventKind = "inv" | "rit";
export type PlayerKey = number | string;
export type MobId = number | string;

/** One kind of creature of a wave. */
export type WaveUnit = readonly [type: string, count: number, options?: { readonly hpMult?: number }];
export type Wave = readonly WaveUnit[];

export interface SpawnOptions {
  ev: EventKind;
  /** Points that it marches along. */
  march?: readonly GroundPoint[];
  /** Factor on the health of its kind. */
  hpMult?: number;
}

export interface EventPlayer extends GroundPoint {
  id: PlayerKey;
  /** False for the dead. */
  alive?: boolean;
  party?: PlayerKey | null;
}

export type DamageMap = ReadonlyMap<PlayerKey, number>;

export interface EventHost {
  now(): number;
  spawn(type: string, x: number, z: number, options: SpawnOptions): MobId;
  alive(id: MobId): boolean;
  remove(id: MobId): void;
  /** Without it nobody takes part by standing near. */
  pos?(id: MobId): GroundPoint | null;
  /** Damage that each player has dealt to it so far. */
  hits(id: MobId): DamageMap | null;
  players(): readonly EventPlayer[];
  emit(message: EventMessage): void;
}

export interface EventGoods {
  id: string;
  qty: number;
}

export interface EventReward {
  to: string;
  gold: number;
  fame: number;
  karma: number;
  items: EventGoods[];
}

/** What the engine tells. Spans in seconds. */
export type EventMessage =
  | { t: "evwarn"; k: "inv"; in: number }
  | { t: "evcancel"; k: "inv" }
  | { t: "evstart"; k: "inv"; wave: number; of: number; limit: number }
  | { t: "evstart"; k: "rit"; wave: number; of: number; by: string }
  | { t: "evwave"; k: "inv"; wave: number; of: number; endsIn: number }
  | { t: "evwave"; k: "rit"; wave: number; of: number; champion: boolean; hpMult: number }
  | { t: "evend"; k: "inv"; win: boolean; rewards: EventReward[]; penalty: number }
  | { t: "evend"; k: "rit"; win: boolean; loot: { to: string; items: EventGoods[] }[]; champs: string[] };

export interface EventOptions {
  rnd?: Rng;
  /** Seconds to the first invasion. */
  firstIn?: number;
}

/** A running event, or one that rests. */
export interface EventState {
  /** 0 while it rests. */
  wave: number;
  /** Everybody it sent, the dead included. */
  mobs: MobId[];
  /** Damage by creature and player, as last reported: it outlives the creature. */
  dmg: Map<string, { by: PlayerKey; n: number }> | null;
}

export interface Invasion extends EventState {
  st: "idle" | "warn" | "on";
  /** Host time of the next start. */
  next: number;
  /** Who stood by his party. */
  parts: Set<PlayerKey>;
  /** Host times at which its time runs out, and at which prices fall again. */
  until: number;
  penaltyUntil: number;
}

export interface Ritual extends EventState {
  st: "idle" | "on";
  /** Host time at which the altar wakes again. */
  cdUntil: number;
  by: PlayerKey | null;
  /** Host time at which somebody was last near. */
  lastNear: number;
}
