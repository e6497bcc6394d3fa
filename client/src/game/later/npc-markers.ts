import { feature } from "../../base/feature";

export type MarkerOps = typeof markerOps;
/** Until people wear the mark of their trade over their heads. */
export const markerOps = feature({
  npcIconTick(_dt: number): void {},
});
