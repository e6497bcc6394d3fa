import type { AnimState } from "../../client/src/models/types";

const work = (kind: string) => (): Partial<AnimState> => ({ gather: true, work: kind });
const craft = (craftKind: string) => (): Partial<AnimState> => ({ craftT: 1, craftKind });

/** What an actor can do. `u` is the moment of what has a beginning and an end, from 0 to 1. */
export const STATES: { readonly [name: string]: (u: number) => Partial<AnimState> } = {
  stand: () => ({}),
  walk: () => ({ moving: true, speedK: 0.5 }),
  run: () => ({ moving: true, speedK: 1 }),
  attack: (u) => ({ attack: u }),
  dead: (u) => ({ dead: 0.01 + u }),
  cast: () => ({ cast: 1 }),
  chop: work("chop"),
  mine: work("mine"),
  dig: work("dig"),
  fish: work("fish"),
  herb: work("herb"),
  skin: work("skin"),
  smith: craft("smith"),
  cook: craft("cook"),
  table: craft("table"),
  ride: () => ({ mounted: true }),
  "ride on": () => ({ mounted: true, moving: true }),
  dodge: () => ({ dodge: true, moving: true }),
  hurt: () => ({ hurt: true }),
  block: () => ({ block: 1 }),
  drink: () => ({ drink: 1 }),
  loot: () => ({ loot: 1 }),
};

/** What beasts do, too. */
export const BEAST_STATES = ["stand", "walk", "run", "attack", "dead"] as const;
