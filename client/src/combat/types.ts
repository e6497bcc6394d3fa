import type { Object3D, Vector3 } from "three";
import type { SpecialDef } from "../data/types";
import type { GroundPoint } from "../game/types";
import type { RemotePlayer } from "../net/types";
import type { SpawnZone } from "../world/types";
import type { Creature } from "./creature/creature";
import type { Buff, PetCommand } from "./rules/types";

export type { Creature } from "./creature/creature";
export type { WorldEvents } from "./events/bridge";
export type * from "./rules/types";

/** What travels with a strike. */
export interface HitOptions {
  crit?: boolean;
  /** An area strike. */
  aoe?: boolean;
  kind?: "fire" | "magic" | string;
  /** Id of the spell that strikes. */
  spell?: string;
  /** Colour of the number, "#rrggbb". */
  color?: string;
  /** Special move or spell, for another player. */
  sp?: string;
  /** 1 for a wrestling blow on another player. */
  lt?: number;
  /** Damage over time: a quiet hit. */
  dot?: boolean;
}

/** A blow that has landed, before armour: special moves change it. */
export interface Blow {
  damage: number;
  /** Armour that it meets. */
  armor: number;
  /** Special move that another player's client is told of. */
  sp?: string;
}

/** Anything that can be targeted or struck: a creature, another player, or the player as `game.me`. */
export interface CombatTarget {
  readonly pos: Vector3;
  /** For the player: false as a ghost and while falling. */
  readonly alive: boolean;
  readonly name: string;
  /** Metres. Area tests use 0.5 when it is absent. */
  radius: number;
  /** Creatures: half the length of the body, along the heading. */
  body?: number;
  def: { readonly level: number; readonly armor: number; readonly resist?: number; readonly boss?: boolean };
  /** Empty for players: the player's own states are in `game.status`. */
  status: CreatureStatus;
  readonly isPlayer?: boolean;
  readonly isPet?: boolean;
  readonly isRemote?: boolean;
  /** Writes the point above the head into `out`. */
  headPos?(out: Vector3): Vector3;
  /** Answers the damage dealt. */
  takeDamage?(amount: number, source?: CombatTarget | null, options?: HitOptions): number;
  // Creatures only, but read through this face.
  decor?: boolean;
  mounted?: boolean;
  net?: number | string | null;
  target?: CombatTarget | Vector3 | null;
  state?: string;
  aggressive?: boolean;
}

/** The player as others aim at and strike him: `game.me`. */
export interface PlayerTarget extends CombatTarget {
  readonly isPlayer: true;
}

/** What the player can select. */
export type SelectedTarget = Creature | RemotePlayer;

/** Damage over time. Scripts may set only {t, dps}: a missing `acc` is 0. */
export interface Dot {
  /** Seconds left. */
  t: number;
  /** Damage a tick. */
  dps: number;
  /** Seconds gathered toward the next tick. */
  acc?: number;
  src?: CombatTarget | null;
}

/** The player's timed states, in seconds left. A missing field is 0 or none. Never saved; replaced as a whole. */
export interface PlayerStatus {
  buffs: Buff[];
  poison?: Dot | null;
  para?: number;
  protect?: number;
  reactive?: number;
  reflect?: number;
  /** Night sight. */
  light?: number;
  mortal?: number;
  furia?: number;
  riposte?: number;
  disarm?: number;
  criminal?: number;
  invis?: number;
  taming?: { c: Creature; t: number; stage: number } | null;
  /** Healing of the food being digested: hit points left, and how many a second. */
  meal?: { left: number; rate: number } | null;
  /** Game-clock seconds until which another player's paralysis or disarm is refused. */
  paraImm?: number;
  disImm?: number;
}

/** A creature's timed states, in seconds left. */
export interface CreatureStatus {
  bleed?: Dot | null;
  poison?: Dot | null;
  burn?: Dot | null;
  para?: number;
  stun?: number;
  paraImm?: number;
  stunImm?: number;
  mortal?: number;
  disarm?: number;
  slow?: number;
  taming?: unknown;
}

export interface CreatureOptions {
  zone?: SpawnZone;
  /** "me" makes a pet. */
  owner?: string;
  name?: string | null;
  summonT?: number;
  command?: PetCommand;
  pos?: GroundPoint;
  hp?: number;
  coat?: number;
  /** Server id of a mirrored creature. */
  net?: number | string;
}

/** What every creature's update gets; one record, filled once a frame. */
export interface CreatureContext {
  /** Page-clock seconds. */
  T: number;
  pets: Creature[];
  /** Whom a creature before the player's eyes may touch. */
  all: readonly Creature[];
  /** The player stands where no wild creature comes. */
  safe: boolean;
}

/** A bandage being applied; `pet` null on oneself. Seconds. */
export interface BandageState {
  t: number;
  dur: number;
  pet: Creature | null;
  skill: string;
  slip?: number;
}

/** A spell being cast. */
export interface CastState {
  id: string;
  t: number;
  dur: number;
  target: CombatTarget | null;
  fromScroll?: boolean;
}

export interface PendingHit {
  tgt: CombatTarget;
  t: number;
}

/** A burning patch of ground. */
export interface FireField {
  x: number;
  z: number;
  r: number;
  t: number;
  dps: number;
  color: number;
  acc: number;
  /** Its flames. */
  fire?: readonly Object3D[] | null;
}

/** The state of one special move's button. */
export interface SpecialState {
  id: string;
  def: SpecialDef;
  ok: boolean;
  armed: boolean;
  /** Skill needed. */
  req: number;
  locked: boolean;
  /** Seconds. */
  cd: number;
  active: boolean;
}

export interface SpellButtonState {
  ok: boolean;
  regs: boolean;
  mana: number;
}
