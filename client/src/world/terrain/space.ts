/** Asks the ground of any world point. World metres in; plain arithmetic, no state. */
import { ilhaTerrain } from "../../island/terrain/ground";
import { SEA_LEVEL } from "./bands";
import { cryptTerrain } from "./dungeons/crypt";
import { masmorraGap, masmorraTerrains } from "./dungeons/levels";
import { ashTerrain } from "./regions/ash";
import { brenhasTerrain } from "./regions/brenhas";
import { coastTerrain } from "./regions/coast";
import { desfiladeiroTerrain } from "./regions/desfiladeiro";
import { ermoTerrain } from "./regions/ermo";
import { grutasTerrain } from "./regions/grutas";
import { ICE_LAIR_CENTRE, iceTerrain } from "./regions/ice";
import { swampTerrain } from "./regions/swamp";
import { vargaTerrain } from "./regions/varga";
import type { GroundKind, RegionTerrain } from "./types";
import { valleyAreaAt, valleyTerrain } from "./valley";

/**
 * Every area's ground. The order matters: the first whose band holds a point answers, and the bands of the crypt and
 * of the dungeon levels also cover what lies between their neighbours. The valley comes first: nearly every question
 * is about it.
 */
const TERRAINS: readonly RegionTerrain[] = [
  valleyTerrain,
  ermoTerrain,
  desfiladeiroTerrain,
  brenhasTerrain,
  vargaTerrain,
  ...masmorraTerrains,
  masmorraGap,
  iceTerrain,
  swampTerrain,
  ashTerrain,
  grutasTerrain,
  coastTerrain,
  ilhaTerrain,
  cryptTerrain,
];

/** The ground record that answers for a world x. */
export function terrainAt(x: number): RegionTerrain {
  for (let i = 0; i < TERRAINS.length; i++) {
    const terrain = TERRAINS[i] as RegionTerrain;
    if (terrain.inBand(x)) return terrain;
  }
  return valleyTerrain; // only for what is no number
}

export function heightAt(x: number, z: number): number {
  const terrain = terrainAt(x);
  return terrain.height(x - terrain.cx, z);
}

export const isWater = (x: number, z: number): boolean => heightAt(x, z) < SEA_LEVEL - 0.25;

export const surfAt = (x: number, z: number): number => terrainAt(x).surf?.(x, z) ?? 1;

export function groundKind(x: number, z: number): GroundKind {
  const terrain = terrainAt(x);
  return terrain.ground(x, z, terrain.height(x - terrain.cx, z));
}

/** Key of the surroundings: a place of the valley, a region, a dungeon, or "icelair" by the dragon's lair. */
export function areaAt(x: number, z: number): string {
  const terrain = terrainAt(x);
  if (terrain === valleyTerrain) return valleyAreaAt(x, z);
  if (terrain === iceTerrain && Math.hypot(x - ICE_LAIR_CENTRE.x, z - ICE_LAIR_CENTRE.z) < 34) return "icelair";
  return terrain.key;
}

/** Where no creature may step: the canyon's walls, and rock, void and lava of the dungeons. Doors count as floor. */
export function wallAt(x: number, z: number): boolean {
  const terrain = terrainAt(x);
  return terrain.wall ? terrain.wall(x, z) : false;
}
