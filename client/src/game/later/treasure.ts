import { feature } from "../../base/feature";
import { notYet } from "./not-yet";

/** Until treasure maps can be read. */
export const treasureOps = feature({
  decodeMap(_index: number): void {
    notYet(this);
  },
  nearTreasure(): number {
    return -1;
  },
  spawnTreasure(_index: number): void {},
});
