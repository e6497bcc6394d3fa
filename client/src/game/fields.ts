import type {
  Color,
  DirectionalLight,
  HemisphereLight,
  Material,
  Object3D,
  PerspectiveCamera,
  PointLight,
  Scene,
  Vector3,
} from "three";
import type { Sound } from "../audio/types";
import type {
  BandageState,
  CastState,
  Creature,
  FireField,
  PendingHit,
  PlayerStatus,
  PlayerTarget,
  SelectedTarget,
  WorldEvents,
} from "../combat/types";
import type { DebugApi } from "../debug/types";
import type { AnimState, HumanoidModel } from "../models/types";
import type { NetClient, RemotePlayer } from "../net/types";
import type { Effects, Quality } from "../render/types";
import type { Hud } from "../ui/types";
import type { ResourceNode, World, WorldStation } from "../world/types";
import type {
  Bodies,
  CharacterState,
  Corpse,
  Dash,
  GameRenderer,
  GatherAction,
  GroundPoint,
  InteractTarget,
  LastCrossing,
  LawZone,
  Npc,
  PlayerInput,
  RateConfig,
} from "./types";

/**
 * The plain fields of the running game. Scripts and checks write them from outside: nobody hides one behind a getter,
 * and nobody keeps a reference to a record that may be swapped. Seconds on the game clock unless said otherwise.
 */
export interface GameFields {
  // Handed over at construction.
  renderer: GameRenderer;
  scene: Scene;
  camera: PerspectiveCamera;
  world: World;
  fx: Effects;
  sound: Sound;
  ui: Hud;
  /** May be null, or only {connected, id, send}. */
  net: NetClient | null;
  quality: Quality;
  sun: DirectionalLight;
  hemi: HemisphereLight;
  state: CharacterState;
  bodies: Bodies;

  // The player.
  input: PlayerInput;
  pos: Vector3;
  /** Yaw; facing (dx, dz) is atan2(dx, dz). */
  rotY: number;
  anim: AnimState;
  model: HumanoidModel;
  /** The player as others aim at him. */
  me: PlayerTarget;
  status: PlayerStatus;
  target: SelectedTarget | null;
  /** What the mouse is over. */
  hover: SelectedTarget | Npc | ResourceNode | WorldStation | null;
  hidden: boolean;
  meditating: boolean;
  mount: Creature | null;
  action: GatherAction | null;
  cast: CastState | null;
  castCD: number;
  bandage: BandageState | null;
  /** An animal being stowed, and a charge at a creature. */
  stow: { pet: Creature; t: number; x: number; z: number } | null;
  charge: { t: Creature; from: GroundPoint; time: number } | null;
  /** Seconds left of special moves' own cooldowns, and of the one they share. */
  spCD: Record<string, number>;
  instGCD: number;
  /** The special move that waits for the next hit. */
  armed: string | null;
  dash: Dash | null;
  /** Where the player walks by himself while attack is held. */
  autoMove: GroundPoint | null;
  hitPending: PendingHit | null;
  /** Damage that the ammunition drawn last adds. */
  ammoBonus: number;
  /** Seconds left of a whirl, .45 at its start. */
  spinT: number;
  /** No floor: it may fall below 0. */
  swingCD: number;
  potionCD: number;
  foodCD: number;
  throwCD: number;
  dodgeCD: number;
  /** Page-clock second of the last blow by or against the player. */
  lastCombat: number;
  inCombatT: number;
  /** Seconds left of the hurt look, of the hit outline, and of slow motion. */
  hurtT: number;
  flashT: number;
  hitStop: number;
  /** Seconds left of the fall into death. */
  dyingT: number;
  /** The law where the player died, until he is a ghost. */
  deathRisk: LawZone | null;
  bubble: string | null;
  bubbleT: number;
  warOn: boolean;
  warIdle: number;
  /** Extra load that a pack animal gives now. */
  packNow: number;
  /** Skill to game-clock second of its last gain, and to the factor on its wait. */
  skillCD: Record<string, number>;
  skillCDm: Record<string, number>;
  localCfg: Required<RateConfig> | null;
  netCfg: RateConfig | null;

  // Everybody else.
  creatures: Creature[];
  pets: Creature[];
  remotes: Map<string | number, RemotePlayer>;
  npcs: Npc[];
  corpses: Corpse[];
  fields: FireField[];
  events: WorldEvents;
  /** Chance that a spawning creature is the marked variant. */
  markChance: number;
  /** Delayed calls. */
  timers: { t: number; fn: () => void }[];

  // Places.
  /** Seconds of play; stands still while an area is crossed. */
  clock: number;
  interactable: InteractTarget | null;
  /** Until the next look for something to interact with. */
  interactT: number;
  crossing: Promise<boolean> | null;
  lastCross: LastCrossing | null;
  /** Ambience area under the player, refreshed every .2 s. */
  lastArea: string | null;
  lastRisk: LawZone | null;
  /** Seconds left of combat music. */
  combatT: number;
  saveT: number;
  netT: number;
  netSavedAt: number | undefined;
  /** Seconds until the town's guard strikes, or null. */
  guardT: number | null;
  /** Cadence and once-only marks of the frame. */
  lavaT: number;
  stepAcc: number;
  stepT?: number;
  stepN?: number;
  musicChk?: number;
  autoCorpseT?: number;
  autoFullT?: number;
  toldWeight?: boolean;
  toldSave?: boolean;
  toldGuards?: boolean;
  /** Game-clock seconds: the last word about sparing a friend, and the last showing of each hint. */
  toldFriend?: number;
  hintedAt?: Map<string, number>;
  /** Tier of the best hide for which the player was told that his blade is not good enough. */
  toldHide?: number;
  /** The point that the guide's arrow shows. */
  tutTarget: GroundPoint | null;

  // The picture.
  zoom: number;
  camShake: number;
  camTarget: Vector3;
  ring: Object3D;
  /** Missing on quality "baixo". */
  heroLight: PointLight | null;
  /** Smoothed colour of sky and fog. */
  fogC: Color | null;
  /** Colour factors for the last pass of the picture. */
  tint: Vector3 | null;
  ghostMat: Material | null;
  hideMat: Material | null;

  // Online play.
  netFeat: Set<string>;
  young: boolean;
  consign: unknown;
  remoteHouses: Map<string | number, unknown>;
  /** Player id to the game-clock second of his last blow on us. */
  aggressors: Map<string | number, number>;
  mobsDivivi: boolean;
  offlineWild: Creature[] | null;
  srvDepKeys: Set<string> | null;
  party: unknown;
  trade: unknown;
  company: { tag?: string; [field: string]: unknown } | null;

  // Tools.
  debugMode: boolean;
  dbg: DebugApi | null;
  /** God mode: the player takes no damage. */
  __god: boolean;
  placing: { mesh?: Object3D } | null;
}
