import { feature } from "../../base/feature";
import type { WorldEvents } from "../../combat/types";

/** Until orcs march and altars wake: nothing happens, and prices are fair. */
export const quietEvents = (): WorldEvents => ({
  update() {},
  onKill() {},
  view: () => null,
  priceMult: () => 1,
});

export const worldEventOps = feature({
  /** Made once a game, after its creatures and people. */
  makeEvents(): WorldEvents {
    return quietEvents();
  },
});
