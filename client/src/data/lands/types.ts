/**
 * One record a land: all that the game knows of it besides the shape of its ground and how it is built. The tables of
 * maps, light, sounds, music, chests and caravans are made from these records. Every field must be there; `null` is what
 * a land has not, or has like any other. Places are local metres: from the land's middle, x east, z south.
 */
import type { Circle, GroundPoint } from "../../base/points";
import type { PersonLook, Range } from "../types";

/** What a foot stands on: footstep sounds and tracks follow it. */
export type GroundKind = "water" | "stone" | "sand" | "dirt" | "gravel" | "leaves" | "grass" | "snow" | "mud";

/** Where an area lies. */
export interface RegionFrame {
  key: string;
  name: string;
  cx: number;
  cz: number;
  /** Half side of the square the area occupies. */
  half: number;
  /** Creature tier shown to the player. */
  tier?: number;
  /** The safe circle, in local metres; null where nobody is safe. */
  post: Circle | null;
  /** Lawless: players may be attacked, and who dies leaves what he carries. */
  red: boolean;
  /** What the player reads on coming in. */
  banner: string;
  /** Ends the sentence that sends a ghost to its shrine. */
  shrine?: string;
  /** The player's island. */
  ilha?: boolean;
  /** A dungeon level. */
  masm?: boolean;
  ground?: GroundKind;
}

export interface GateSpot {
  /** Key of the area behind the gate. */
  readonly to: string;
  readonly x: number;
  readonly z: number;
  /** A way straight home to the valley. */
  readonly portal?: true;
}

/** An area's entry on the world map. */
export interface MundiInfo {
  /** Position on the map, in map units; y grows southward. */
  x: number;
  y: number;
  /** Areas it links to. */
  liga: readonly string[];
  recursos: string;
  perigos: string;
  /** Drawn as a dungeon. */
  masmorra?: boolean;
  /** Replaces the frame's tier. */
  tier?: string;
  red?: boolean;
}

/** What the world map's pen can draw. */
export type SketchName =
  | "tree"
  | "pine"
  | "field"
  | "waves"
  | "lighthouse"
  | "cone"
  | "cracks"
  | "grass"
  | "tent"
  | "horse"
  | "reeds"
  | "deadTree"
  | "water"
  | "mesa"
  | "peak"
  | "pillar"
  | "wind";

export type Triple = readonly [number, number, number];

/** Factors on the day's light; what is absent stays. */
export interface Mood {
  sun?: number;
  hemi?: number;
  env?: number;
  /** Of the fog's distances. A ghost sees as far as ever. */
  fogNear?: number;
  fogFar?: number;
  /** Of the colours of the whole picture. */
  tint?: Triple;
}

/** A colour as people write it, and how much of it is taken on, from 0 to 1. */
export type Pull = readonly [color: number, share: number];

/** The mood of a whole land may also pull colours. */
export interface LandMood extends Mood {
  /** Sky and fog; the share counts in full daylight. */
  skyToward?: Pull;
  /** The sun's light, as long as it is day. */
  sunToward?: Pull;
  /** The light from all sides. */
  hemiToward?: Pull;
  /** The same, by night alone. */
  nightToward?: Pull;
  /** Takes the colour out of the sky: hue and saturation, and the most lightness. */
  skyHue?: readonly [hue: number, saturation: number, lightest: number];
}

/** The light of a place under the earth, which knows no hour of the day. Colours as people write them. */
export interface CaveLight {
  fog: number;
  /** Where the fog begins and ends; a ghost's own distances. */
  near: number;
  far: number;
  ghostNear: number;
  ghostFar: number;
  sun: number;
  sunColor?: number;
  hemi: number;
  hemiColor: number;
  /** Least strength of the light from all sides while night sight lasts. */
  sightHemi: number;
  env: number;
  /** The player's own light without a torch. A ghost keeps his colour. */
  hero: number;
  heroColor?: number;
  /** Light from all sides where the player has no light of his own. */
  low: number;
  lowColor: number;
  tint?: Triple;
}

/** A place with an air or a voice of its own, full within `reach` metres. */
export type Near<T> = readonly [place: GroundPoint, reach: number, what: T];

/** What is heard besides the music. Absent figures count as 0, unless their comment says otherwise. */
export interface AmbienceProfile {
  /** Levels of the loops: insects at night (.5 when absent), `daybugs` by day. */
  readonly wind?: number;
  readonly water?: number;
  readonly fire?: number;
  readonly insects?: number;
  readonly daybugs?: number;
  /** Playback rate of the wind; 1 when absent. */
  readonly windRate?: number;
  /** How often the others are heard. */
  readonly birds?: number;
  readonly owl?: number;
  readonly frogs?: number;
  readonly crows?: number;
  readonly hawk?: number;
  readonly drip?: number;
  readonly rumble?: number;
  readonly anvil?: number;
  /** How much the effects ring. */
  readonly rev?: number;
}

export type ModeName = "dorian" | "aeolian" | "phrygian" | "mixolydian" | "harmMinor" | "lydian";
export type LeadName = "lute" | "harp" | "flute" | "horn" | "bell";
export type PadName = "warm" | "glass" | "dark" | "choir";

export interface ThemeDef {
  /** The tonic, as a MIDI note. */
  readonly root: number;
  readonly mode: ModeName;
  /** Beats a minute, four to the bar. */
  readonly bpm: number;
  /** The chord of each of eight bars, as a degree of the scale. */
  readonly prog: readonly number[];
  readonly lead: LeadName;
  /** Chance that an eighth of the bar has a note. */
  readonly dens: number;
  readonly pad: PadName;
  readonly drone?: true;
  /** Hz up to which the pad shines. */
  readonly bright: number;
  /** Loudness of the drums; none when absent. */
  readonly drums?: number;
}

/**
 * A part of a land between its places, which one tells apart underfoot, by its light and by ear. It changes what is seen
 * of the ground, never its height or kind.
 */
export interface Stretch extends Circle {
  /** The ground's colour there, and what is added to the weights of its layers. */
  ground?: Wash;
}

export interface Wash {
  readonly tint: Triple;
  readonly grass?: number;
  readonly dirt?: number;
  readonly rock?: number;
  readonly sand?: number;
}

/** Character fields that hold the wall-clock time of the last looting, in milliseconds. */
export type ChestField = "bauCosta" | "bauBrenhas" | "bauDesf" | "bauVarga" | "bauErmo";

/** What a chest may hold: item, least and most, and the chance of finding it (always, when absent). */
export type LootRow = readonly [id: string, min: number, max: number, chance?: number];

/** The chest that the land's raiders fill again and again. */
export interface ChestFacts {
  readonly field: ChestField;
  readonly label: string;
  /** Why it is empty. */
  readonly phrase: string;
  readonly gold: Range;
  readonly rows: readonly LootRow[];
}

/** The caravan's stop at the land's post. */
export interface CaravanStop {
  readonly name: string;
  /** Place on the road: the stretches between two posts are the difference. */
  readonly hop: number;
  /** The road post that a side post hangs on, one stretch away. */
  readonly via: string | null;
  /** The caravan master; facing in radians. */
  readonly master: GroundPoint & { readonly name: string; readonly rot: number; readonly look: PersonLook };
}

export interface Land {
  /** What has a place of its own there, for whoever shapes the ground or builds on it. */
  readonly places: { readonly [name: string]: GroundPoint & { readonly r?: number } } | null;
  readonly frame: RegionFrame;
  /** Its tier as one reads it. */
  readonly tier: string;
  /** What stands under its name while one crosses: tier and law. */
  readonly sub: string;
  /** Of the builder's chance. */
  readonly seed: number;
  /** Model files, by the names that the builder gives them. */
  readonly kits: { readonly [name: string]: string };
  readonly gates: readonly GateSpot[];
  readonly map: {
    /** A name that fits beside a gate on a small map. */
    readonly short: string | null;
    readonly entry: MundiInfo | null;
    /** What is drawn there, in turn. */
    readonly drawings: readonly SketchName[] | null;
  };
  readonly light: {
    /** Of the whole picture, by day. */
    readonly tint: Triple | null;
    /** Dark lands need more of an open day's brightness, and straw needs less: at noon one sees everywhere that it is day. */
    readonly lift: number | null;
    readonly mood: LandMood | null;
    readonly cave: CaveLight | null;
    readonly near: readonly Near<Mood>[];
    /** A factor on the ground's tint, whose material draws snow as grey as ash, and rock black, where the tint is dark. */
    readonly shade: number | null;
    /** Whether dust floats in the sun. */
    readonly dust: boolean;
  };
  readonly stretches: { readonly [name: string]: Stretch } | null;
  readonly sounds: AmbienceProfile;
  /** What one hears at a place in place of the land's figures. */
  readonly soundsNear: readonly Near<AmbienceProfile>[];
  readonly music: ThemeDef;
  readonly chest: ChestFacts | null;
  readonly caravan: CaravanStop | null;
  /** Highest tier of fish that bites. */
  readonly fish: number | null;
  /** What is gathered there: kind of node, colon, material. */
  readonly grows: readonly string[];
}
