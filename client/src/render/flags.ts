import type { DrawFlags } from "./types";

/** The draw flags of an object or a material, typed. */
export const flagsOf = (thing: { userData: Record<string, unknown> }): DrawFlags => thing.userData;
