/**
 * The player's island as it is saved. All times are wall-clock milliseconds, corrected by the server when there is
 * one: crops and animals live on while the player is away.
 */
import type { ItemStack } from "../../data/types";

/** Kinds of building site, as the record names them. */
export type SiteKind = "plant" | "curral" | "est";

export interface IslandRecord {
  /** 1 Cabana, 2 Casa de Pedra, 3 Torre. */
  nivel: number;
  /** Port of registry: a key of `ISLAND_QUAYS`. */
  porto: string;
  /** The island's chest; whoever deposits keeps to the level's room. */
  bau: ItemStack[];
  criada: number;
  /** Used resource nodes by position key: charges left, and when an empty one refills (0: not empty). */
  nos: { [posKey: string]: { c: number; t: number } };
  /** The pond: fish caught in this period, and when its rest ends (0: not resting). */
  peixe: { n: number; t: number };
  lotes: IslandSites;
  /** Last change of the port of registry; absent until the first. */
  regT?: number;
  /** Made from an old house in the village. */
  migrada?: boolean;
  /** The notice of that move, still to be shown: the level's name. */
  aviso?: string | boolean;
}

/** The farm. Site keys are the index of the site in its list of the layout, as text. */
export interface IslandSites {
  /** Exactly nine plots a site. */
  plant: { [site: string]: (IslandPlot | null)[] };
  curral: { [site: string]: Pen };
  /** Station id; each stands at most once. */
  est: { [site: string]: string };
}

export interface IslandPlot {
  /** A key of `CROPS`. */
  c: string;
  /** When it was planted. */
  t: number;
  /** Fertilised. */
  a?: 1;
}

export interface Pen {
  /** Start of the current pen day. */
  t: number;
  /** Rations in the trough. */
  cocho: number;
  /** Manure waiting; may be a fraction. */
  est: number;
  /** Species to days counted toward the next birth. */
  cn: { [species: string]: number };
  an: PenAnimal[];
  /** Last animal id handed out here. */
  uid: number;
}

export interface PenAnimal {
  /** Unique in its pen. */
  id: number;
  /** A key of `FARM`. */
  sp: string;
  /** Days grown. */
  g: number;
  /** Days in a row without food. */
  f: number;
  /** Products waiting to be collected. */
  p: { [item: string]: number };
  /** Lean. */
  mg?: 1;
  /** A mount born here, still to be broken in. */
  cria?: 1;
  /** A mount the player left here. */
  pet?: KeptMount;
  /** Earliest next try at breaking it in. */
  am?: number;
}

export interface KeptMount {
  name: string | null;
  hp: number;
  barda?: { mat: string; exc: boolean; dura: number };
  /** Which of its kind's coats it wears. */
  coat?: number;
}

/** A building site of the layout, at some level. */
export interface IslandSite {
  /** Site key. */
  k: string;
  /** Centre, in island metres. */
  x: number;
  z: number;
  /** Level that unlocks it. */
  n: number;
  livre: boolean;
  /** Side of the square site in metres. */
  lado: number;
}

/** The same, in the list of all sites. */
export interface IslandSiteEntry extends Omit<IslandSite, "k"> {
  tipo: "estacao" | "plant" | "curral";
}
