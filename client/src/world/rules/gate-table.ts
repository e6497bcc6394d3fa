/** Where each area's ways out stand: the world map leads its roads there, and the areas' tests hold their gates to it. */
import { table } from "../../base/table";
import { ofLands } from "../../data/lands/lands";
import type { GateSpot } from "../../data/lands/types";

export type { GateSpot };

export const GATES = table<readonly GateSpot[]>([
  [
    "vale",
    [
      { to: "ash", x: 0, z: 195 },
      { to: "covas", x: -104, z: -158 },
      { to: "coast", x: -204, z: -32 },
    ],
  ],
  ...ofLands(({ gates }) => (gates.length ? gates : null)),
]);

/** The gate through which one leaves an area toward another; portals do not count. */
export const gateTo = (from: string, to: string): GateSpot | undefined =>
  GATES[from]?.find((gate) => gate.to === to && !gate.portal);
