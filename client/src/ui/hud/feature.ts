import type { Hud } from "./hud";

/**
 * Declares a set of operations of the HUD; inside them `this` is the HUD. Write the return type of every operation:
 * the HUD's own type is made of these sets. Each folder names its sets in `sets.ts`.
 */
export const hudFeature = <T extends object>(ops: T & ThisType<Hud>): T => ops;
