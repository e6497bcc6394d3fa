import type { Effects } from "./effects";

/**
 * Declares a set of operations of the effects service. Inside them `this` is the service.
 * Write the return type of every operation: the service's own type is made of these sets.
 */
export const fxOperations = <T extends object>(ops: T & ThisType<Effects>): T => ops;
