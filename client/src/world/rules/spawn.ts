/** Where exactly a creature of a zone appears. Chance is drawn anew for every one. */

import type { GroundPoint } from "../../base/points";
import { regionAt } from "../terrain/frames";
import { distTo, pickInZone } from "../terrain/regions/shared";
import { heightAt, terrainAt } from "../terrain/space";
import type { FreeSpot } from "../terrain/types";
import { AREAS } from "../terrain/valley";
import { inSafePost } from "./law";
import type { SpawnZone } from "./types";
import { regionSpawnZones, valleySpawnZones } from "./zones";

/** Metres above the sea. No creature wades deeper than 0.4, so none is born where it could not move. */
const WADES = -0.35;

/** The zones of the running world: those of regions with a rule of their own carry their picker. */
export function worldSpawnZones(free: FreeSpot): SpawnZone[] {
  const regional = regionSpawnZones();
  for (const zone of regional) {
    const terrain = terrainAt(zone.x);
    if (terrain.pickSpawn) zone.pick = () => terrain.pickSpawn?.(zone, free) ?? { x: zone.x, z: zone.z };
  }
  return [...valleySpawnZones(), ...regional];
}

/** A legal point of a zone. Its centre is the last resort. */
export function randomSpawnPoint(zone: SpawnZone, free: FreeSpot): GroundPoint {
  if (zone.pick) return zone.pick();
  if (zone.region) {
    const frame = regionAt(zone.x);
    return pickInZone(zone, 40, (x, z) => {
      const h = heightAt(x, z);
      return h > WADES && h < 22 && !(frame && inSafePost(frame, x, z, 4)) && free(x, z);
    });
  }
  return pickInZone(zone, 60, (x, z) => {
    const h = heightAt(x, z);
    if (!free(x, z)) return false;
    if (zone.shore) return h > 0.15 && h < 1.6;
    return h > 0.3 && h < 24 && distTo(x, z, AREAS.town) > 40;
  });
}
