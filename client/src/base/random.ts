/** A source of numbers in [0, 1). */
export type Rng = () => number;

/** Mulberry32: the same seed always gives the same sequence, and so the same world. */
export function makeRng(seed: number): Rng {
  let s = seed | 0;
  return () => {
    s = (s + 1831565813) | 0;
    let t = Math.imul(s ^ (s >>> 15), 1 | s);
    t = (t + Math.imul(t ^ (t >>> 7), 61 | t)) ^ t;
    return ((t ^ (t >>> 14)) >>> 0) / 4294967296;
  };
}

/** The same generator, under the name that scripts know. */
export const seededRandom = makeRng;

/**
 * The platform's own source, kept so that a replaced `Math.random` can be put back. What is only seen and heard draws
 * from it too: a spark or a sound must not use up the dice that a script has laid out for a blow.
 */
export const nativeRandom: Rng = Math.random;

/** A number from `a` up to `b`. */
export const randBetween = (a: number, b: number, rnd: Rng = Math.random): number => a + rnd() * (b - a);

/** A whole number from `a` to `b`, both included. */
export const randInt = (a: number, b: number, rnd: Rng = Math.random): number => a + Math.floor(rnd() * (b - a + 1));
