import { feature } from "../../base/feature";

/** Until people wear the mark of their trade over their heads. */
export const markerOps = feature({
  npcIconTick(_dt: number): void {},
});
