/** The plain records of the world, which a server reads, too. Metres. */

import type { Circle, GroundPoint, WorldPoint } from "../../base/points";
import type { MundiInfo } from "../../data/lands/types";

export type { MundiInfo };

/** Who may hurt whom, and what a death costs. */
export type LawZone = "protegida" | "ordeira" | "semlei";

/** One obstacle: an upright circle. */
export interface Collider extends Circle {
  /** "wall", "rock", "tree", "door" … for tests and debugging. */
  tag: string;
  /** False lets everybody through, and marks a removed collider. */
  on: boolean;
}

/** A circle in which creatures of one type live. */
export interface SpawnZone extends Circle {
  /** A key of `MONSTERS`. */
  type: string;
  /** Creatures kept alive. */
  count: number;
  /** Area key; absent in the valley. */
  region?: string;
  /** Seconds until a dead creature returns; absent: the creature's own time. */
  respawn?: number;
  /** Lawless. */
  red?: boolean;
  /** Its creatures stand on the lake shore. */
  shore?: boolean;
  boss?: boolean;
  /** Belongs to a world event. */
  ev?: string | boolean;
  /** The zone's own point picker. */
  pick?: () => GroundPoint;
}

/** One gathering spot. */
export interface GatheringSpot extends WorldPoint {
  /** "tree", "rock", "herb_red", "herb_blue", "herb_swamp", "herb_ice", "wheat". */
  kind: string;
  /** Wood of a tree. */
  wood?: string;
  /** Metal of a rock. */
  mat?: string;
  charges: number;
  max: number;
  /** Clock at which an empty node refills; 0 while full, Infinity while the server holds it empty. */
  respawn: number;
  /** A rich vein: 8 charges. */
  rich?: boolean;
  /** Stands on the player's island. */
  ilha?: boolean;
  /** Emptied by the server. */
  srvDep?: boolean;
  /** Point of interest: "veio". */
  poi?: string;
}

/** An area's entry in the registry. */
export interface AreaDef {
  id: string;
  name: string;
  /** Tier and law, under the name. */
  sub: string;
  /** Seed of the builder's chance. */
  seed: number;
  /** Kit name to model file. */
  kits: { readonly [name: string]: string };
  /** Adds the area to the world; absent while nobody has built it. The area manager knows what it asks for. */
  build?: (context: never) => void;
  mundi?: MundiInfo;
}
