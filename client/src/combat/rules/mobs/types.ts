import type { GroundPoint } from "../../../base/points";
import type { CreatureDef, ItemStack } from "../../../data/types";
import type { SpawnZone } from "../../../world/rules/types";

/** The records of the simulation that a server runs. Metres, radians, seconds. */

export type PlayerId = number | string;

/** A player as the creatures know him. Whoever runs the world builds it from what his client streams. */
export interface MobPlayer {
  id: PlayerId;
  x: number;
  z: number;
  alive?: boolean;
  hidden?: boolean;
  party?: PlayerId | null;
  /** Skill of the wielded weapon, armour and parry chance. */
  lv?: number;
  ar?: number;
  pr?: number;
  /** His riposte guard is up. */
  rp?: boolean | number;
  /** Times of his latest accepted hits, single and area ones. Kept by `damage`. */
  hitWin?: number[];
  aoeWin?: number[];
}

/** Who gets the credit for a death. A lasting effect kills after its maker has gone. */
export type Killer = Pick<MobPlayer, "id" | "party">;

/** Damage over time on a creature. */
export interface MobDot {
  t: number;
  dps: number;
  src: PlayerId;
  party: PlayerId | null;
  /** Seconds gathered toward the next tick. */
  acc: number;
}

export interface MobStatus {
  bleed?: MobDot;
  poison?: MobDot;
  para?: number;
  stun?: number;
  mortal?: number;
  disarm?: number;
  stunImm?: number;
  paraImm?: number;
}

/** What a hit does besides damage, as a client asks for it: any field may be anything. */
export interface HitFx {
  bleed?: unknown;
  poison?: unknown;
  para?: unknown;
  stun?: unknown;
  mortal?: unknown;
  disarm?: unknown;
}

export type MobState = "idle" | "chase" | "search" | "flee" | "return" | "dead";

export interface Mob {
  id: number;
  type: string;
  /** The catalogue's entry, or its marked copy. */
  def: CreatureDef;
  zone: SpawnZone;
  mk?: true;
  x: number;
  z: number;
  /** Home. It follows a marching one. */
  hx: number;
  hz: number;
  r: number;
  hp: number;
  mhp: number;
  st: MobState;
  tgt: PlayerId | null;
  atkCD: number;
  slamCD: number;
  breathCD: number;
  castCD: number;
  /** A special attack keeps it busy. */
  busyT: number;
  /** Attacks so far: players' clients swing when it grows. */
  atkN: number;
  wanderT: number;
  wander: GroundPoint | null;
  aggressive: boolean;
  /** Damage by player. */
  hits: Map<PlayerId, number>;
  /** Seconds since its death; 99 for a tamed one, which leaves no body. */
  dead: number;
  status: MobStatus;
  corpse: number | null;
  /** Clock time. */
  respawnAt: number;
  fleeT: number;
  fleeFrom: PlayerId | null;
  searchT: number;
  lost: PlayerId | null;
  /** World event that it belongs to. */
  ev?: string;
  march?: GroundPoint[];
  /** The way point that it walks to. */
  mi: number;
  moving: boolean;
  spd: number;
  stuckT: number;
  /** Seconds on its way home. */
  homingT: number;
}

export interface MobCorpse {
  id: number;
  /** Null for a boss's chest. */
  mob: number | null;
  /** Creature type, or "chest". */
  type: string;
  boss?: string;
  name?: string;
  x: number;
  z: number;
  items: ItemStack[];
  gold: number;
  killer: PlayerId | null;
  party: PlayerId | null;
  /** Clock times: until then only the killer and his party may loot; then it goes. */
  rightsUntil: number;
  until: number;
  skinned: boolean;
}

/** A creature as clients are told of it. Fields that don't apply are absent. */
export interface MobSnapshot {
  id: number;
  ty: string;
  x: number;
  z: number;
  r: number;
  hp: number;
  /** Dead, moving, or neither. */
  st: "d" | "m" | "i";
  k: number;
  /** Speed as a share of 4 m/s. */
  sp: number;
  tg: PlayerId | null;
  mh?: number;
  ev?: string;
  mk?: 1;
}

export interface MobCorpseSnapshot {
  id: number;
  mob: number | null;
  ty: string;
  nm?: string;
  x: number;
  z: number;
  items: ItemStack[];
  gold: number;
  /** Whoever gets this may loot it now. */
  mine: boolean;
  /** Nothing left to skin. */
  sk: boolean;
}

export type StrikeResult = { res: "hit" | "parry" | "miss" | "riposte"; dmg: number; pz?: 1 };

/** What happened between two snapshots. */
export type MobEvent =
  | { t: "mdead"; id: number; by: PlayerId; party: PlayerId | null; type: string; corpse: number }
  | { t: "mchest"; id: number; corpse: number; name: string; x: number; z: number }
  | { t: "mtamed"; id: number; by: PlayerId; ty: string; x: number; z: number; hp: number }
  | { t: "mspawn"; id: number }
  | { t: "mdot"; id: number; dmg: number; k: "bleed" | "poison"; by: PlayerId }
  | { t: "mslam"; id: number; x: number; z: number }
  | { t: "mbreath"; id: number; to: PlayerId; tx: number; tz: number }
  | { t: "mcast"; id: number; to: PlayerId; s: string }
  | ({ t: "mstrike"; id: number; to: PlayerId } & StrikeResult);

export interface MobWorldOptions {
  /** Chance that a creature of a zone is a marked one. */
  mark?: number;
  rnd?: () => number;
  heightAt?: (x: number, z: number) => number;
  /** Rise that a step may take, a metre of way. */
  maxClimb?: number;
  /** Takes the place of the rule for heights. */
  walk?: (x: number, z: number, type: string) => boolean;
  /** Whether nothing hides one point from another. */
  sees?: (from: GroundPoint, to: GroundPoint) => boolean;
  /** Where to head for on the way to a goal; `home` also leads through closed doors. */
  way?: (from: GroundPoint, goal: GroundPoint, home: boolean) => GroundPoint;
  /** Whether a closed door stands at a point. It stops everybody but who goes home. */
  shut?: (x: number, z: number) => boolean;
  isNight?: () => boolean;
  /** Where a boss's chest opens, by his type. */
  chests?: { readonly [boss: string]: GroundPoint | undefined };
  /** No creature enters, and nobody is hunted there. */
  town?: { readonly x: number; readonly z: number; readonly r: number } | null;
  /** Other places where the same holds. */
  haven?: (x: number, z: number) => boolean;
  /** The clock, in seconds. */
  now?: () => number;
}

export type Refusal = { err: string };
