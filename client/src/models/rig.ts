import type { Progress, Quality } from "../render/types";
import { animStep } from "./motion/throttle";
import type { AnimState, HumanoidModel, Model, ModelOpts } from "./types";

/**
 * The place of the bodies and animals that are loaded from files, with clips of their own. No file is there yet,
 * so every question is answered with "no" and all actors are built in code. Callers ask already, in the right order.
 */

/** A file under assets/animals/, and how the loaded animal is adjusted. */
export interface AnimalRigDef {
  file: string;
  /** Extra scale. */
  k?: number;
  /** Bone and height offset of the saddle, when the file has no bone of that name. */
  seat?: readonly [bone: string, up: number];
  /** Metres by which the rider sits further back. */
  seatBack?: number;
  look?: { env?: number; color?: number; rough?: number; glow?: number; glowK?: number };
}

export const ANIMAL_RIGS: { readonly [key: string]: AnimalRigDef } = Object.assign(Object.create(null), {
  horse: { file: "cavalo" },
  nightmare: { file: "pesadelo" },
  warhorse: { file: "cavalo_guerra" },
  buffalo: { file: "bufalo", seatBack: 0.5 },
  deer: { file: "cervo" },
  llama: { file: "lhama", seat: ["spine", 0.14] },
  bear: { file: "urso" },
  boar: { file: "javali" },
  wolf: { file: "lobo" },
  panther: { file: "pantera" },
  rabbit: { file: "coelho" },
  dragon: { file: "dragao", k: 0.75 },
  lobo_cinzas: { file: "lobo_cinzas" },
  draco_cinza: { file: "draco_cinza", k: 1.18 },
  jacare: { file: "jacare" },
  sapo: { file: "sapo", k: 1.35 },
  serpente: { file: "serpente" },
  spider: { file: "aranha" },
  crab: { file: "caranguejo" },
  ema: { file: "ema" },
  galinha: { file: "galinha" },
  ovelha: { file: "ovelha" },
  vaca: { file: "vaca" },
  griffin: { file: "grifo", look: { env: 2.8, color: 1.15, rough: 0.78, glow: 0xffc86a, glowK: 0.22 } },
} satisfies { [key: string]: AnimalRigDef });

/** Loads the bodies; null when there is nothing to load. */
export const loadRig = async (_quality: Quality, _progress: Progress): Promise<null> => null;

/** The loaded library, or null. */
export const rigLib = (): null => null;

export const rigReady = (): boolean => false;

/** Whether this animal is loaded. */
export const animalRig = (_key: string): boolean => false;

/** Whether the body these options call for is a loaded monster. */
export const rigMonster = (_opts: ModelOpts): boolean => false;

export { animStep };

/** Builds a loaded person or monster; null when its file is not there. */
export const makeRigAdapter = (_opts: ModelOpts): HumanoidModel | null => null;

/** Builds a loaded animal; null when its file is not there. */
export const makeAnimalRig = (_key: string, _scale: number): Model | null => null;

/** Advance the clips of what the two builders made. Without files they are never given a model. */
export const animateRig = (_model: Model, _state: AnimState, _dt: number): void => {};
export const animateAnimal = (_model: Model, _state: AnimState, _dt: number): void => {};
