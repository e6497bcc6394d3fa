/** The ground of every area, and where each lies. Metres. */

import type { SplatSample } from "../../base/ground";
import type { GroundPoint } from "../../base/points";
import type { GroundKind, RegionFrame } from "../../data/lands/types";
import type { SpawnZone } from "../rules/types";

export type { GroundKind, RegionFrame };

/** What grows and lies at the player's feet: a row of `GROWTHS` in `vegetation/growth.ts`. */
export type Growth =
  "meadow" | "heath" | "shore" | "woods" | "steppe" | "cave" | "bog" | "canyon" | "snow" | "waste" | "bare";

/** The ground of one area, as plain arithmetic. Nothing here allocates, except a picked point. */
export interface RegionTerrain {
  readonly key: string;
  /** Centre of the area: local x is world x − cx. Every area is centred on z = 0. */
  readonly cx: number;
  /** Whether the area answers for this world x. */
  inBand(x: number): boolean;
  /** Ground height in local metres. */
  height(lx: number, lz: number): number;
  /**
   * Height of a corner of the drawn ground, whose squares are `step` metres wide, where it differs: a square that hangs
   * between floor and wall would bury whoever stands at the wall's foot.
   */
  corner?(lx: number, lz: number, step: number): number;
  /** What grows by itself. */
  readonly grows: Growth;
  /** Whether the planks of a pier lie over a world point: nothing grows through them. */
  planked?(x: number, z: number): boolean;
  /** Ground kind at a world point whose height is `h`. */
  ground(x: number, z: number, h: number): GroundKind;
  /** Layer weights at a world point, without the slope's rock; `coarse` and `fine` are noise in [0, 1]. */
  splat(x: number, z: number, h: number, out: SplatSample, coarse: number, fine: number): void;
  /** Where no creature may step, in world metres: rock, void and lava. Doors count as floor. Open land has none. */
  wall?(x: number, z: number): boolean;
  /** A legal point for a creature of the zone; areas without one take the common rule. */
  pickSpawn?(zone: SpawnZone, free: FreeSpot): GroundPoint;
  /** How much of the area's water is heard at a world point, from 0 to 1; everywhere all of it when absent. */
  surf?(x: number, z: number): number;
}

/** Whether no obstacle stands at a world point. */
export type FreeSpot = (x: number, z: number) => boolean;

/** A dungeon level, laid out from a plan of square cells. Also the level's frame. */
export interface MasmorraDef extends RegionFrame {
  tier: number;
  masm: true;
  /** Subtitle of the crossing. */
  sub: string;
  /** The two lines shown before going down. */
  entry: string;
  hint: string;
  shrine: string;
  ground: GroundKind;
  exitLabel: string;
  /** Creature type of the boss. */
  boss: string;
  /** Seconds. */
  respawn: number;
  bossRespawn: number;
  /** Plan letter to [creature type, count a cell, zone radius]. */
  mobs: { readonly [letter: string]: readonly [string, number, number] };
  /** Plan rows, north first, all of one length. */
  plan: readonly string[];
  /** Plan size in cells. */
  cw: number;
  ch: number;
  /** World position of the plan's north-west corner. */
  orx: number;
  orz: number;
}
