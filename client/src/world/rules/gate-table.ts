/** Where each area's ways out stand: the world map leads its roads there, and the areas' tests hold their gates to it. */
import { tableOf } from "../../base/table";

export interface GateSpot {
  /** Key of the area behind the gate. */
  readonly to: string;
  /** Metres from the middle of the area; the valley's middle is the world's. */
  readonly x: number;
  readonly z: number;
  /** A way straight home to the valley. */
  readonly portal?: true;
}

const portal = (x: number, z: number): GateSpot => ({ to: "vale", x, z, portal: true });

export const GATES = tableOf<readonly GateSpot[]>()({
  vale: [
    { to: "ash", x: 0, z: 195 },
    { to: "covas", x: -104, z: -158 },
    { to: "coast", x: -204, z: -32 },
  ],
  ash: [
    { to: "vale", x: -156, z: 0 },
    { to: "swamp", x: 156, z: 30 },
    { to: "forja", x: 17, z: -34 },
    { to: "varga", x: 40, z: 151 },
  ],
  dungeon: [{ to: "swamp", x: -33, z: -41 }],
  swamp: [
    { to: "ash", x: -156, z: 0 },
    { to: "dungeon", x: -72, z: -109 },
    { to: "ice", x: 154, z: -20 },
    { to: "desfiladeiro", x: 154, z: 75 },
    portal(-124, 3),
  ],
  ice: [{ to: "swamp", x: -164, z: 0 }, { to: "ermo", x: 146, z: 30 }, portal(-131, 3)],
  covas: [{ to: "vale", x: -39, z: -43 }],
  forja: [{ to: "ash", x: -45, z: -45 }],
  coast: [
    { to: "vale", x: 200, z: -10 },
    { to: "grutas", x: 30, z: -172 },
    { to: "brenhas", x: 168, z: -166 },
  ],
  grutas: [{ to: "coast", x: -53, z: 44 }],
  brenhas: [{ to: "coast", x: 20, z: 205 }],
  desfiladeiro: [{ to: "swamp", x: -207, z: 0 }, portal(-156, 9)],
  ermo: [{ to: "ice", x: -192, z: 0 }, { to: "sepulcro", x: 149, z: -111 }, portal(-146, 27)],
  sepulcro: [{ to: "ermo", x: -45, z: -43 }],
  varga: [{ to: "ash", x: -214, z: 6 }],
});

/** The gate through which one leaves an area toward another; portals do not count. */
export const gateTo = (from: string, to: string): GateSpot | undefined =>
  GATES[from]?.find((gate) => gate.to === to && !gate.portal);
