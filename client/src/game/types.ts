import type { DirectionalLight, HemisphereLight, Object3D, PerspectiveCamera, Scene, Vector3 } from "three";
import type { Sound } from "../audio/types";
import type { Creature } from "../combat/types";
import type { ItemStack } from "../data/types";
import type { AnimState, ArmorLook, Model, ModelOpts } from "../models/types";
import type { NetClient } from "../net/types";
import type { Effects, Quality } from "../render/types";
import type { Hud } from "../ui/types";
import type { GroundPoint, Interactable, ResourceNode, World } from "../world/types";
import type { Held, Patrol } from "./rules/npc-table";
import type { CharacterState, HotbarEntry } from "./rules/types";

export type { StatKey } from "../data/types";
export type { GroundPoint, LawZone } from "../world/types";
export type { Game } from "./game";
export type * from "./rules/types";

/** Innocent, criminal, murderer. */
export type Notoriety = "b" | "g" | "r";

// ---------------------------------------------------------------------------------------------------------------------
// Hotbars

/** What a button shows. The record may be reused at the next call: read it at once. */
export interface HotbarState {
  kind: HotbarEntry["t"];
  id?: string;
  label: string;
  usable: boolean;
  /** Specials: seconds left, 0 when ready. */
  cd?: number;
  armed?: boolean;
  locked?: boolean;
  /** Spells. */
  circle?: number;
  color?: string | number;
  casting?: boolean;
  /** Items and pets. */
  count?: number;
  /** A bandage is being applied. */
  busy?: boolean;
  /** Skills in use. */
  active?: boolean;
}

// ---------------------------------------------------------------------------------------------------------------------
// People, bodies on the ground, plates over heads

/** Puts a person into the world, as `mkNPC` does it: areas get their people through it. */
export type MakeNpc = (
  name: string,
  x: number,
  z: number,
  rot: number,
  look: ModelOpts,
  held?: Held | null,
  patrol?: Patrol | null,
  vendor?: string | null,
  role?: string | null,
) => Npc;

export interface Npc {
  name: string;
  model: Model;
  pos: Vector3;
  /** Facing, in radians. */
  rot: number;
  anim: AnimState;
  patrol?: readonly (readonly [number, number])[] | null;
  /** Index of the way point walked to. */
  pi: number;
  /** A vendor's key, or a service: "bank", "quests", "consign", "viagem", "barco". */
  vendor?: string | null;
  /** What the marker over the head shows. */
  role?: string | null;
  area?: string;
  /** Caravan post of a caravan master. */
  post?: string;
  /** Quay of a boatman. */
  cais?: string;
}

/** Anything that can be looted. */
export interface Corpse {
  /** A creature's id; "eu…" own, "pc…" another player's, "n…" a server creature's; a chest's number. */
  id: number | string;
  x: number;
  z: number;
  name: string;
  /** "player", "chest" or a creature's type. */
  type: string;
  items: ItemStack[];
  gold: number;
  /** Nothing (more) to skin. */
  skinned?: boolean;
  /** Page-clock second of its end. */
  until: number;
  /** A body of its own: players and chests. A creature's own model lies there by itself. */
  mesh?: Object3D | null;
  /** The dead local creature. */
  c?: Creature;
  own?: boolean;
  /** The player may loot it. */
  mine?: boolean;
  /** Id of a server creature's corpse, and the creature's. */
  net?: number | string;
  mob?: number | string;
  /** Id of another player's corpse, and of the own corpse once the server knows it. */
  pnet?: number | string;
  srv?: number | string;
  /** Looting it is a crime. */
  crim?: boolean;
  /** It lies in a lawless area. */
  sem?: boolean;
  /** Game-clock second before which automatic looting leaves it alone. */
  autoT?: number;
  gone?: boolean;
  masm?: unknown;
  crypt?: unknown;
}

/** A name plate. The records are reused at the next call: read them at once. */
export interface OverheadLabel {
  /** Stays the same as long as the plate belongs to the same body. */
  key: string;
  pos: Vector3;
  name: string;
  sub?: string | null;
  /** A protected newcomer. */
  young?: boolean;
  color: string;
  /** Speech. */
  bubble?: string | null;
  /** Danger of a creature, 1 to 5. */
  tier?: number;
  /** Glow colour of a marked creature, else 0. */
  mark?: number;
  /** Fraction of health. */
  hp?: number;
  target?: boolean;
  /** Height of somebody's feet: there his plate hangs while it would cover the hero. */
  feet?: number;
}

// ---------------------------------------------------------------------------------------------------------------------
// What the player does

/** What the interact button would do. `label` may be a getter: read it when it is shown. */
export type InteractTarget =
  | { kind: "station"; label: string; id: string }
  | { kind: "vendor"; label: string; id: string }
  | { kind: "bank" | "quests" | "consign" | "housechest" | "tame" | "dismount"; label: string }
  | { kind: "viagem"; label: string; post: string }
  | { kind: "barco"; label: string; cais: string }
  | { kind: "dig"; label: string; idx: number }
  | { kind: "corpse"; label: string; corpse: Corpse }
  | { kind: "custom"; label: string; it: Interactable }
  | { kind: "node"; label: string; node: ResourceNode; verb: string; tail: string }
  | { kind: "water"; label: string; x: number; z: number; verb: string }
  | { kind: "mount"; label: string; pet: Creature };

/** The timed work in progress. Scripts may leave out what their kind does not need. */
export interface GatherAction {
  kind: "node" | "water" | "dig";
  /** The worked node; for digging the point where it began. */
  node?: ResourceNode | { x: number; y: number; z: number } | null;
  water?: GroundPoint | null;
  skill: string;
  /** Seconds into the cycle, and its length. */
  t: number;
  dur: number;
  /** Seconds since the last strike. */
  tick?: number;
  /** Where to slide so that the tool meets the rock or the trunk. */
  slide?: GroundPoint | null;
  /** Seconds that are left to walk there first; 0 once he works. */
  walk?: number;
  /** How high above the player's feet it meets it. */
  blow?: number | null;
  /** Bag index of the treasure map. */
  idx?: number;
}

/** A roll, a lunge or a charge: direction, seconds left, speed in m/s (35 when absent). */
export interface Dash {
  dx: number;
  dz: number;
  t: number;
  v?: number;
}

/** The stick, −1 to 1 on each axis (+z is down the screen), and the attack button. */
export interface PlayerInput {
  jx: number;
  jz: number;
  attack: boolean;
}

/** Text over an area crossing. */
export interface CrossingBanner {
  title?: string;
  sub?: string;
}

export interface LastCrossing {
  id: string;
  ok: boolean;
  ms: number;
}

/** The player's training rates, 1 by default. */
export interface RateConfig {
  skillRate?: number;
  statRate?: number;
}

export interface GameOptions {
  renderer: GameRenderer;
  scene: Scene;
  camera: PerspectiveCamera;
  world: World;
  fx: Effects;
  sound: Sound;
  ui: Hud;
  net?: NetClient | null;
  quality: Quality;
  sun: DirectionalLight;
  hemi: HemisphereLight;
  /** Normalised in place. */
  state: CharacterState;
  /** How bodies are made and moved. The models' own by default. */
  bodies?: Bodies;
}

/** All that the game asks of a renderer. */
export interface GameRenderer {
  compileAsync?: (scene: Object3D, camera: PerspectiveCamera) => Promise<unknown>;
  /** Only a real one has these: textures are uploaded through it. */
  properties?: unknown;
}

/** The model operations that the game uses, reached through one field so that a headless game can do without models. */
export interface Bodies {
  makeHumanoid(opts: ModelOpts): Model;
  makeMonsterModel(model: string, scale?: number, type?: string, coat?: number): Model;
  /** Model key to the weapon that this kind of creature carries. */
  monsterWeapon: { readonly [model: string]: string | null | undefined };
  animate(model: Model, state: AnimState, dt: number): void;
  setHeld(
    model: Model,
    right: string | null,
    left?: string | null,
    rightTint?: number | null,
    leftTint?: number | null,
  ): void;
  setHelm(model: Model, look: ArmorLook | false): void;
  setChest(model: Model, look: ArmorLook | false): void;
  setManto(model: Model, tier: number | null): void;
  flash(model: Model, on: boolean): void;
  flashRim(model: Model, on: boolean): void;
  showInFront(model: Model, on: boolean): void;
  makeRing(color: number, radius: number): Object3D;
  /** Replaces a model's colour picture or vertex colours by grey, for coats tinted to white. Answers the mean grey. */
  bleach?(model: Model): void;
}
