import type { GroundPoint } from "../../base/points";
import { travelSpot } from "../../data/caravan-posts";
import { ilhaArrival } from "../../island/rules/layout";
import { CRYPT_POINTS } from "../../world/terrain/dungeons/crypt";
import { masmorraArrival } from "../../world/terrain/dungeons/levels";
import { ASH, ASH_LAYOUT } from "../../world/terrain/regions/ash";
import { BRENHAS_ARRIVALS } from "../../world/terrain/regions/brenhas";
import { COAST_POINTS } from "../../world/terrain/regions/coast";
import { DESFILADEIRO_ARRIVALS } from "../../world/terrain/regions/desfiladeiro";
import { ERMO_POINTS } from "../../world/terrain/regions/ermo";
import { ICE, ICE_PLACES } from "../../world/terrain/regions/ice";
import { worldSpot } from "../../world/terrain/regions/shared";
import { SWAMP, SWAMP_PLACES } from "../../world/terrain/regions/swamp";
import { VARGA_ARRIVALS } from "../../world/terrain/regions/varga";
import { COAST_GATE_ARRIVAL, PASS_GATE } from "../../world/terrain/valley";

/** Where a journey ends. */

/** Metres inside a gate. */
const IN = 7;

const POINTS = new Map<string, GroundPoint>([
  ["ash", worldSpot(ASH, ASH_LAYOUT.gate, IN)],
  ["ash_east", worldSpot(ASH, ASH_LAYOUT.east, -IN)],
  ["swamp", worldSpot(SWAMP, SWAMP_PLACES.gate, IN)],
  ["swamp_cripta", worldSpot(SWAMP, SWAMP_PLACES.crypt, 0, 6)],
  ["swamp_exit", worldSpot(SWAMP, SWAMP_PLACES.exit, -IN)],
  ["ice", worldSpot(ICE, ICE_PLACES.gate, IN)],
  ["dungeon", CRYPT_POINTS.entry],
]);
for (const table of [BRENHAS_ARRIVALS, DESFILADEIRO_ARRIVALS, COAST_POINTS, VARGA_ARRIVALS, ERMO_POINTS])
  for (const [key, point] of Object.entries(table)) if (!POINTS.has(key)) POINTS.set(key, point);

/**
 * The point that a destination names; `arg` narrows it (a caravan post, a dungeon whose entrance is meant).
 * What nothing knows is the valley.
 */
export function destination(key: string, arg?: string | null, islandLevel = 1): GroundPoint {
  const { x, z } =
    masmorraArrival(key, arg) ??
    ilhaArrival(key, islandLevel) ??
    (key === "posto" ? travelSpot(arg ?? "") : POINTS.get(key)) ??
    (arg === "costa" ? COAST_GATE_ARRIVAL : PASS_GATE);
  return { x, z };
}
