/** The plain records of fights, animals and world events. */
import type { Barding, StatKey } from "../../data/types";

/** A timed change of attributes. */
export interface Buff {
  stat: StatKey | "all";
  /** Above 0 a buff, else a curse. */
  amt: number;
  /** Seconds left. */
  t: number;
  /** Spell or potion; one entry for each name. */
  name: string;
}

/** The breakdown of one attribute. */
export interface StatParts {
  base: number;
  itemsRaw: number;
  items: number;
  gm: number;
  perm: number;
  buff: number;
  debuff: number;
  pen: number;
  total: number;
}

/** A saved pet. */
export interface PetRecord {
  /** Keeps out of fights until it is ridden or told something. */
  offDuty?: boolean;
  type: string;
  name: string | null;
  hp: number;
  command: PetCommand;
  mounted?: boolean;
  dead?: boolean;
  barda?: Barding;
  coat?: number;
}

export type PetCommand = "seguir" | "ficar" | "atacar";

/** Bosses and champions overcome. */
export interface HonorRecord {
  bosses: number;
  champs: number;
}

/** Timers of the offline world events, in seconds. */
export interface EventSave {
  invIn: number;
  penIn: number;
  ritCd: number;
}

/** The public state of the world events; times in whole seconds. */
export interface EventView {
  inv: {
    st: "idle" | "warn" | "on";
    wave: number;
    of: number;
    left: number;
    endsIn: number;
    startsIn: number;
    penaltyIn: number;
  };
  rit: { st: "idle" | "on"; wave: number; of: number; left: number; cdIn: number };
}
