import type { Scene } from "three";
import type { AreaListener, AreaManager, MountedArea } from "../../world/areas/types";
import { CollisionGrid } from "../../world/rules/collision";
import { randomSpawnPoint } from "../../world/rules/spawn";
import { valleySpawnZones } from "../../world/rules/zones";
import { areaAt, groundKind, wallAt } from "../../world/terrain/space";
import { COAST_GATE_ARRIVAL, PASS_GATE } from "../../world/terrain/valley";
import type { SpawnZone, World } from "../../world/types";

export interface FlatWorldOptions {
  /** Height of the ground; flat, 1 m above the water, unless given. */
  ground?: (x: number, z: number) => number;
  /** The zones whose creatures live here: "valley" for all thirty of the valley. */
  zones?: SpawnZone[] | "valley";
  /** Areas that can be built beside the valley. Without the list there is no area manager. */
  areas?: readonly string[];
}

/** A world of plain ground: law, names and zones are the real ones, but nothing stands on it. */
export function flatWorld({ ground = () => 1, zones = [], areas }: FlatWorldOptions = {}): World {
  const grid = new CollisionGrid();
  const free = (x: number, z: number): boolean => !grid.any(x, z, 0.6);
  const world = {
    nodes: [],
    stations: [{ id: "santuario", x: 12, z: -10, r: 3 }],
    spawnZones: zones === "valley" ? valleySpawnZones() : zones,
    interactables: [],
    grid,
    lights: [],
    fires: [],
    chimneys: [],
    lava: [],
    heightAt: ground,
    isWater: (x: number, z: number) => ground(x, z) < -0.25,
    areaAt,
    groundKind,
    wallAt,
    randomSpawnPoint: (zone: SpawnZone) => randomSpawnPoint(zone, free),
    mapFor: () => null,
    setNodeState: () => undefined,
    update: () => undefined,
    passGate: PASS_GATE,
    coastGate: COAST_GATE_ARRIVAL,
  } as unknown as World;
  if (areas) world.areas = plainAreas(world, areas);
  return world;
}

/** Mounts empty areas of the given names, and fails for all others. */
function plainAreas(world: World, known: readonly string[]): AreaManager {
  const listeners: AreaListener[] = [];
  const mounted = new Map<string, MountedArea>();
  const tell = (event: "mount" | "unmount", id: string, area: MountedArea): void => {
    for (const listener of listeners) listener(event, id, area);
  };
  const manager = {
    world,
    scene: null as unknown as Scene,
    mounted,
    listeners,
    instant: false,
    on: (listener: AreaListener) => listeners.push(listener),
    isMounted: (id: string) => id === "vale" || mounted.has(id),
    list: () => [...mounted.keys()],
    mountSync(id: string): boolean {
      if (manager.isMounted(id)) return true;
      if (!known.includes(id)) return false;
      const area = { id, lists: {}, cols: [], lights: [], cells: [], scal: {}, kits: [] } as unknown as MountedArea;
      mounted.set(id, area);
      tell("mount", id, area);
      return true;
    },
    mount: async (id: string) => manager.mountSync(id),
    unmount(id: string): boolean {
      const area = mounted.get(id);
      if (!area) return false;
      area.extra = [];
      tell("unmount", id, area);
      return mounted.delete(id);
    },
    keepOnly(id: string): void {
      for (const other of [...mounted.keys()]) if (other !== id) manager.unmount(other);
    },
  };
  return manager as unknown as AreaManager;
}
