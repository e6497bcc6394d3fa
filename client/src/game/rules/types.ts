/** The character as it is saved. */
import type { GroundPoint } from "../../base/points";
import type { EventSave, HonorRecord, PetRecord } from "../../combat/rules/types";
import type { Equipment, ItemStack, MealEffect, StatKey } from "../../data/types";
import type { IslandRecord } from "../../island/rules/types";

/** "up" may rise by use, "lock" stays. */
export type SkillLock = "up" | "lock";

/** The whole persistent character, stored as one JSON document a slot. Play times are in seconds of play. */
export interface CharacterState {
  /** Format of the record. */
  v?: number;
  name: string;
  /** Cloth colour, "#rrggbb". */
  color: string;
  skin: string;
  look: Look | null;
  /** A ready-made character's key, or "custom". */
  template?: string;
  /** Every skill id has a value, with one decimal. */
  skills: Record<string, number>;
  locks: Record<string, SkillLock>;
  /** Personal caps raised by power scrolls. */
  skillMax: Record<string, number>;
  stats: Record<StatKey, number>;
  hp: number;
  mana: number;
  stam: number;
  gold: number;
  inv: ItemStack[];
  equip: Equipment;
  bank: { items: ItemStack[]; gold: number };
  spells: string[];
  /** Written from the live pets when the record is saved. */
  pets: PetRecord[];
  /** By combat style. Created when first read. */
  hotbars: Record<string, Hotbar>;
  opts: GameplayOptions;
  /** Written from the live position when the record is saved. */
  pos: GroundPoint;
  /** 0 to 1; 0.5 is noon. */
  dayTime: number;
  ghost?: boolean;
  /** Creatures killed. */
  kills?: number;
  /** Wall-clock milliseconds. */
  created?: number;
  tut: TutorialState;
  /** Seconds played. */
  playT?: number;
  diario: DiaryState;
  quests: QuestLog;
  cadeias: ChainState;
  /** Caravan posts reached, "vila" first. */
  viagem: string[];
  /** Circles that the mage already recommended. */
  dicaMago?: Record<string, number>;
  fame: number;
  karma: number;
  murders: number;
  /** Seconds of play until one murder count expires. */
  murderDecay: number;
  /** The active meal. */
  refeicao?: MealEffect | null;
  ilha?: IslandRecord;
  corpse?: SavedCorpse;
  /** Chests that were dug up, or that a boss left, and still stand. */
  tesouros?: SavedChest[];
  /** When each dead boss comes back, wall-clock milliseconds by his type. */
  chefes?: Record<string, number>;
  /** The account that the character belongs to. */
  conta?: string;
  /** The server's revision of this character. */
  srvRev?: number;
  /** Whose numbers these are, and the counts of other servers. */
  srvDe?: string;
  srvRevs?: { [log: string]: number };
  lastWeapon?: string | null;
  mundi?: string[];
  honor?: HonorRecord;
  ev?: EventSave;
  /** The own listings. */
  consign?: { [field: string]: unknown }[];
  /** Wall-clock milliseconds of the last opening of each region's chest. */
  bauCosta?: number;
  bauBrenhas?: number;
  bauDesf?: number;
  bauVarga?: number;
  bauErmo?: number;
  /** Set on staged test characters. */
  stage?: boolean;
}

export interface GameplayOptions {
  autoLoot?: boolean;
  autoSkin?: boolean;
  /** The notice about automatic looting was given. */
  autoTold?: boolean;
  warMode?: boolean;
  [option: string]: boolean | undefined;
}

/** The player's body left in a lawless place. */
export interface SavedCorpse {
  x: number;
  z: number;
  rot: number;
  items: ItemStack[];
  gold: number;
  /** Wall-clock milliseconds at which it expires. */
  exp: number;
}

export interface SavedChest extends SavedCorpse {
  name: string;
  /** The kinds of its living guards. */
  guards: string[];
  /** The dungeon whose boss left it, or "crypt". */
  lair?: string;
}

export interface Look {
  sex: "male" | "female";
  hair: string;
  hairColor: string;
  beard: false | "rala" | "full" | "goatee";
}

/** A free choice of skills and attributes on the creation screen. */
export interface CharacterBuild {
  skills: Record<string, number>;
  stats: Record<StatKey, number>;
}

export interface QuestLog {
  active: { id: string; got: number }[];
  offers: string[];
  /** Seconds until new offers are drawn. */
  refreshT: number;
  /** Contracts turned in, ever. */
  done: number;
}

/** The first-steps guide. */
export interface TutorialState {
  /** 1 to 6; 7 means finished. */
  step: number;
  /** Progress inside the step. */
  n: number;
  /** Seconds spent with the guide active. */
  t: number;
  done?: boolean;
  /** Dismissed by the player. */
  off?: boolean;
  /** Came from an experienced old record, and so starts finished. */
  antigo?: boolean;
}

/** The goals diary. */
export interface DiaryState {
  /** Goal id to the whole seconds of play at which it was reached. */
  got: Record<string, number>;
  oculto?: boolean;
}

/** The story chains. */
export interface ChainState {
  cur: { id: string; step: number; n: number } | null;
  /** Times each story was finished. */
  done: Record<string, number>;
  /** Seconds of play before which a story may not be taken again. */
  cd: Record<string, number>;
}

export type HotbarEntry =
  | { t: "special"; i: number }
  | { t: "spell"; id: string }
  | { t: "item"; id: string }
  | { t: "skill"; id: string }
  | { t: "pets" };

/** Twelve places, of which any may be empty. */
export type Hotbar = (HotbarEntry | null | undefined)[];
