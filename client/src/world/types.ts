/**
 * What the rest of the game knows of the world: its lists, its ground, its areas.
 * Metres, y up, +x east, +z south. "Clock" in a comment is the page's steady clock in seconds.
 */
import type { BufferGeometry, Group, InstancedMesh, Matrix4, Mesh, Object3D, Points, Texture } from "three";
import type { Circle, GroundPoint, WorldPoint } from "../base/points";
import type { BackgroundWork } from "../base/steps";
import type { Creature } from "../combat/types";
import type { Game } from "../game/types";
import type { CityZoneMeshes } from "../render/city/types";
import type { LightPool, MaterialSet, PropModels, TextureSet, VirtualLight } from "../render/types";
import type { AreaManager, MakeTerrain } from "./areas/types";
import type { HouseBuild } from "./houses/house";
import type { CropField } from "./regions/homestead/crops";
import type { CollisionGrid } from "./rules/collision";
import type { Collider, GatheringSpot, SpawnZone } from "./rules/types";
import type { GroundKind } from "./terrain/types";
import type { Undergrowth } from "./vegetation/undergrowth";

export type { SplatSample } from "../base/ground";
export type * from "./rules/types";
export type { Circle, CollisionGrid, GroundPoint, WorldPoint };

// ---------------------------------------------------------------- things that stand in the world

/** One instance of an instanced mesh, and the matrix that shows it. */
export interface InstanceHandle {
  i: number;
  m: Matrix4;
}

export interface TreeRecord extends WorldPoint {
  type: "oak" | "pine" | "dead" | "autumn";
  /** Variant number, 0 or more. */
  v: number;
  /** Scale. */
  s: number;
  /** Turn about the vertical axis. */
  r: number;
  /** Scenery only: no wood to cut. */
  decor?: boolean;
  /** Drawn as a model of its own instead of an instance. */
  solo?: Object3D;
  /** Written by the planter. */
  wood?: InstancedMesh;
  woodI?: InstanceHandle;
  leaves?: InstancedMesh;
  leafI?: InstanceHandle;
  /** What throws its crown's shadow in its place. */
  shadow?: InstanceHandle & { mesh: InstancedMesh };
}

export interface BoulderRecord extends WorldPoint {
  s: number;
  r: number;
}

/** A gathering spot as it stands in the world. */
export interface ResourceNode extends GatheringSpot {
  col?: Collider;
  /** Handles that show the node full or empty; written by the placers. */
  t?: TreeRecord;
  matrix?: Matrix4;
  rockGeo?: BufferGeometry;
  ore?: InstancedMesh;
  oreI?: number;
  bushI?: InstanceHandle;
  flower?: InstancedMesh;
  flowerI?: InstanceHandle;
  crys?: Object3D;
}

/** A place to craft at, or a shrine. */
export interface WorldStation extends Circle {
  /** A key of `STATIONS`. */
  id: string;
  /** Site key of a station on the player's island. */
  ilha?: string;
}

/** The safe circle of a region's outpost. */
export interface RegionPost extends WorldPoint {
  region: string;
  r: number;
}

export interface FireSpot extends WorldPoint {
  /** The billboard that flickers; a spot without one only smokes. */
  flame?: Object3D | null;
  big?: boolean;
  smoke?: boolean;
}

/** A point the player can use. Builders add the fields that their own actions read. */
export interface Interactable extends Circle {
  /** Text of the button; may be a getter. */
  label: string;
  act(game: Game): unknown;
  /** Offered only while this is true. */
  when?: () => boolean;
  /** Area that this gate leads to. */
  gate?: string;
  /** A portal back to the valley. */
  portal?: boolean;
  /** Point of interest: a region's chest is "bau". */
  poi?: string;
  /** Belongs to a world event. */
  ev?: string;
  /** On the island: "barco", "obra", "cova", "curral", "cocho", "lote". */
  ilha?: string;
  /** Island site key. */
  k?: string;
  /** Island plot. */
  cova?: { k: string; i: number };
}

/** A door of the crypt. */
export interface Door extends GroundPoint {
  mesh: Object3D;
  /** The part that moves; absent for a plain panel, which sinks. */
  leaf?: Object3D | null;
  kind?: "porta" | "grade" | null;
  col: Collider;
  open: boolean;
  /** How far it has opened, 0 to 1. */
  t: number;
  /** The Ossário's grate. */
  oss?: boolean;
  /** Seconds until the grate falls again; the game counts it down. */
  left?: number | null;
}

/** A pressure plate or a swinging blade of the crypt. */
export interface Trap extends GroundPoint {
  kind: "plate" | "blade";
  /** Seconds until it can hurt again. */
  cd: number;
  /** Plate: its slab and the slab's resting height. */
  mesh?: Object3D;
  y0?: number;
  /** Blade: its pivot and the phase of the swing. */
  piv?: Object3D;
  ph?: number;
}

// ---------------------------------------------------------------- areas

/** A region's map. Pixel (px, py) shows x = cx + (px / 256 · 2 − 1) · half, and z likewise. */
export interface MinimapInfo {
  canvas: HTMLCanvasElement;
  cx: number;
  cz: number;
  half: number;
  name: string;
  key: string;
}

// ---------------------------------------------------------------- the world object

/** A pen on the island: where its animals wander, and their trough. */
export interface PenArea {
  x0: number;
  x1: number;
  z0: number;
  z1: number;
  cocho: GroundPoint;
  cx: number;
  cz: number;
}

/** A region's ground as it is drawn: a square round its middle, world metres. */
export interface DrawnLand {
  cx: number;
  cz: number;
  half: number;
  heightAt(x: number, z: number): number;
  /** How high still water stands over ground that is walked on; -Infinity where there is none. */
  waterAt?(x: number, z: number): number;
}

/**
 * The static world. A plain record: built once, extended and reduced as areas come and go.
 * Code that runs without the map (a scene of the tests) must bear the optional members missing.
 */
export interface World {
  nodes: ResourceNode[];
  stations: WorldStation[];
  /** Zones of every area, mounted or not. */
  spawnZones: SpawnZone[];
  interactables: Interactable[];
  grid: CollisionGrid;
  /** Lights that flicker; user data: base, k (night factor, written by the sky), flick (phase). */
  lights: VirtualLight[];
  fires: FireSpot[];
  chimneys: WorldPoint[];
  /** Pools that burn within 0.85 of their radius. */
  lava?: Circle[];
  posts?: RegionPost[];
  torches?: WorldPoint[];
  doors?: Door[];
  traps?: Trap[];
  torchLights?: VirtualLight[];
  /** What areas move by themselves: called every frame, with the frame's seconds and the frame loop's time. */
  ticks?: ((dt: number, elapsed: number) => void)[];

  heightAt(x: number, z: number): number;
  /** The same for the ground as it is drawn, whose mesh leaves out small bumps: for flat things that lie on it. */
  drawnAt?(x: number, z: number): number;
  isWater(x: number, z: number): boolean;
  /** How much of the area's water is heard at a point, from 0 to 1. */
  surfAt?(x: number, z: number): number;
  areaAt(x: number, z: number): string;
  groundKind?(x: number, z: number): GroundKind;
  /** Whether a creature would walk into a dungeon's rock, void or lava. */
  wallAt?(x: number, z: number): boolean;
  randomSpawnPoint(zone: SpawnZone): GroundPoint;
  /** The map of the region at x; null in the valley, whose map is `mapCanvas`. */
  mapFor(x: number): MinimapInfo | null;
  makeTerrain: MakeTerrain;
  /** Shows a node full or empty; changes no counter. */
  setNodeState(node: ResourceNode, available: boolean): void;
  /** Called for every kill of a creature that this client runs. */
  onKill?: ((creature: Creature, game: Game) => void) | null;
  /** Animates what stands still; `elapsed` is the frame loop's time in seconds. */
  update(dt: number, elapsed: number): void;

  T: TextureSet;
  M: MaterialSet;
  P: PropModels | null;
  lightPool: LightPool | null;
  areas?: AreaManager;
  /** Set when a game starts. */
  game?: Game | null;
  /** Partly used nodes of areas that are not mounted, by position key. */
  nodeMem?: Map<string, { charges: number; respawn: number }>;
  /** Nodes by position key; made on demand, dropped whenever an area comes or goes. */
  nodeMap?: Map<string, ResourceNode> | null;

  // The valley.
  terrain: Group;
  waters: Mesh[];
  water?: Mesh;
  /** The town's houses: x, z, width, depth. */
  houses: [number, number, number, number][];
  ankh?: Object3D;
  ankh2?: Object3D;
  lavaTex?: Texture;
  cidade?: CityZoneMeshes[];
  cauldron?: WorldPoint;
  /** 256 × 256, the square of ±240 m. */
  mapCanvas: HTMLCanvasElement;
  /** Grass, leaves and pebbles round the player. */
  undergrowth?: Undergrowth;
  /** Builds the valley round the town while the title is shown. A game needs all of it. */
  rest: BackgroundWork;
  /** Where one arrives before the ash gate and before the coast gate. */
  passGate: GroundPoint;
  coastGate: GroundPoint;
  /** The village pier: its root, its end and the boat. */
  caisAurora?: { a: GroundPoint; b: GroundPoint; barco: GroundPoint };
  /** How many static objects were frozen, and grouped into render cells. */
  frozen?: number;
  celulas?: number;

  // Known although their area is not mounted.
  dungeonEntry: GroundPoint;
  dungeonBoss: GroundPoint;
  dungeonChest: GroundPoint;

  // Set by areas, and gone with them.
  drawnLand?: DrawnLand;
  ossDoor?: Door;
  cryptGate?: GroundPoint;
  swampWater?: Mesh;
  ermoSnow?: Points;
  grutasFungi?: InstancedMesh;
  fungusLights?: VirtualLight[];
  masmLights?: VirtualLight[];
  masmTorches?: WorldPoint[];
  vargaHouses?: { x: number; z: number; w: number; d: number }[];
  vargaCidade?: CityZoneMeshes[];
  vargaConsign?: GroundPoint;
  vargaSails?: Object3D;
  ilhaCasa?: HouseBuild;
  ilhaPlant?: CropField;
  ilhaPens?: { [site: string]: PenArea };
  ilhaEstacoes?: { k: string; id: string }[];
}
