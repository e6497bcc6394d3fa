import type { Hud } from "./hud";

/** Declares a set of operations of the HUD; inside them `this` is the HUD. `install.ts` puts the sets on the class. */
export const hudFeature = <T extends object>(ops: T & ThisType<Hud>): T => ops;
