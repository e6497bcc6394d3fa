/** Where wild creatures live. Every call gives fresh records. */
import { cryptSpawns } from "../terrain/dungeons/crypt";
import { masmorraSpawns } from "../terrain/dungeons/levels";
import { ashSpawns } from "../terrain/regions/ash";
import { brenhasSpawns } from "../terrain/regions/brenhas";
import { coastSpawns } from "../terrain/regions/coast";
import { desfiladeiroSpawns } from "../terrain/regions/desfiladeiro";
import { ermoSpawns } from "../terrain/regions/ermo";
import { swampIceSpawns } from "../terrain/regions/ice";
import { vargaSpawns } from "../terrain/regions/varga";
import { AREAS } from "../terrain/valley";
import type { SpawnZone } from "./types";

/**
 * The graveyard and camp rows below take their centres from here, so they follow AREAS when it is
 * edited. Zones may share a centre: orc spreads over a radius of 18 there, while the single grul
 * is held to 3.
 */
const { graveyard, orccamp } = AREAS;

/** type, x, z, radius, creatures */
const VALLEY_ZONES: readonly (readonly [string, number, number, number, number])[] = [
  ["coelho", 50, -38, 16, 3],
  ["coelho", -48, 45, 16, 3],
  ["coelho", 55, 42, 16, 3],
  ["cavalo", -55, -45, 22, 4],
  ["cavalo", 70, 55, 20, 3],
  ["cervo", 40, -80, 30, 5],
  ["cervo", -70, -150, 25, 3],
  ["lhama", 20, 100, 25, 4],
  ["urso_pardo", -40, -170, 30, 3],
  ["pantera", 150, -40, 30, 3],
  ["corredor", -150, 120, 30, 4],
  ["bufalo", 40, 130, 25, 3],
  ["lobo", 0, -120, 35, 6],
  ["lobo", 120, 10, 30, 5],
  ["lobo", -90, -110, 30, 4],
  ["caranguejo", -130, 10, 70, 6],
  ["goblin", -50, 140, 30, 6],
  ["goblin", 60, 125, 25, 5],
  ["javali", 85, -75, 20, 4],
  ["javali", -30, -72, 16, 3],
  ["goblin_batedor", -85, 60, 10, 1],
  ["goblin_batedor", -20, 95, 10, 1],
  ["goblin_batedor", 95, 80, 10, 1],
  ["goblin_batedor", 80, -20, 10, 1],
  ["esqueleto", graveyard.x, graveyard.z, 24, 6],
  ["zumbi", graveyard.x, graveyard.z, 24, 4],
  ["orc", orccamp.x, orccamp.z, 18, 6],
  ["grul", orccamp.x, orccamp.z, 3, 1],
  ["aranha", -120, -60, 25, 5],
  ["aranha", 60, -170, 22, 4],
];

/**
 * Radius comes before count in a row, and both are plain numbers, so swapping them still compiles.
 * The row "caranguejo", -130, 10, 70, 6 becomes x -130, z 10, r 70, count 6 with shore true; for
 * other types the shore key is absent, not false.
 */
export const valleySpawnZones = (): SpawnZone[] =>
  VALLEY_ZONES.map(([type, x, z, r, count]) =>
    type === "caranguejo" ? { type, x, z, r, count, shore: true } : { type, x, z, r, count },
  );

/** Every zone outside the valley, mounted or not. */
export const regionSpawnZones = (): SpawnZone[] => [
  ...ashSpawns(),
  ...cryptSpawns(),
  ...swampIceSpawns(),
  ...masmorraSpawns(),
  ...coastSpawns(),
  ...brenhasSpawns(),
  ...desfiladeiroSpawns(),
  ...ermoSpawns(),
  ...vargaSpawns(),
];

/**
 * Valley zones come first, then the regions in their listed order. The lists are only joined:
 * overlapping zones both stay, and each call runs all nine region functions again, so keep the
 * result rather than asking repeatedly.
 */
export const allSpawnZones = (): SpawnZone[] => [...valleySpawnZones(), ...regionSpawnZones()];
