import type { Group, PerspectiveCamera, Scene, WebGLRenderer } from "three";
import type { Creature } from "../combat/types";
import type { Equipment, ItemStack } from "../data/types";
import type { CharacterState, Game, InteractTarget } from "../game/types";
import type { PostProcessing } from "../render/post/post-processing";
import type { FrameTiming, Perf } from "../render/types";
import type { ResourceNode } from "../world/types";

/** The assertions that a check makes. Each counts itself, and throws when it does not hold. */
export interface ValidationAssert {
  n: number;
  ok(condition: unknown, label?: string): void;
  eq(got: unknown, wanted: unknown, label?: string): void;
  near(got: number, wanted: number, tolerance: number, label?: string): void;
  gt(got: number, bound: number, label?: string): void;
  lt(got: number, bound: number, label?: string): void;
  finite(value: unknown, label?: string): void;
}

/** What a check needs of the page in which it is played. */
export interface CheckNeeds {
  /** It looks at drawn frames. For all others the suite spares the drawing, and a quick run leaves this one out. */
  draws?: boolean;
  /** It is played a second time in a page that draws straight to the canvas. */
  bothWays?: boolean;
  /** It needs no page: "npm run check" plays it in Node, besides the browser. */
  headless?: boolean;
}

export interface ValidationCheck extends CheckNeeds {
  group: string;
  name: string;
  f(assert: ValidationAssert, dbg: DebugApi): unknown;
}

export interface ValidationResult {
  group: string;
  name: string;
  ok: boolean;
  /** Assertions made, a failed one included. */
  checks: number;
  ms: number;
  error: string | null;
}

export interface ValidationReport {
  total: number;
  passed: number;
  failed: number;
  checks: number;
  ms: number;
  failures: ValidationResult[];
  results: ValidationResult[];
}

/** A group key or a piece of a title; or groups to run; or groups to leave out. */
export type ValidationFilter = string | { grupos?: string[]; menos?: string[] } | null | undefined;

export interface ValidationOptions {
  /** Of the selected checks only those with these names. */
  names?: readonly string[];
  onResult?(result: ValidationResult): void;
  /** Hears which assertions and which debug operations checks use: as long as they do, they have not got stuck. */
  onUse?(name: string): void;
}

/** "off", "lucky" (always 0.001), "unlucky" (always 0.999), or "seed:" and a number. */
export type RandomMode = string;

export interface DebugSnapshot {
  name: string;
  hp: number;
  mana: number;
  stam: number;
  gold: number;
  pos: { x: number; z: number };
  style: string;
  weapon: string;
  skills: Record<string, number>;
  stats: { str: number; dex: number; int: number };
  inv: number;
  pets: string[];
  spells: number;
  ghost: boolean;
  notoriety: string;
  weight: number;
  maxWeight: number;
}

export interface StageSummary {
  skills: number;
  bag: number;
  bank: number;
  equip: Record<string, string | null>;
}

export interface SpawnOptions {
  /** Where around the player, in radians; straight ahead when absent. */
  angle?: number;
  passive?: boolean;
  pos?: { x: number; z: number };
  owner?: "me" | null;
  [field: string]: unknown;
}

type Point = { x: number; z: number };
type NodeChoice = string | ((node: ResourceNode) => boolean);

/** The scripting interface of one running game. */
export interface DebugApi {
  readonly g: Game;
  logs: string[];
  lastLogs(count?: number): string[];
  logHas(pattern: string | RegExp, count?: number): boolean;
  clearLogs(): void;

  skill(id: string, value: number): number;
  skills(value: number | Record<string, number>): void;
  lock(id: string, lock: "up" | "lock"): void;
  stat(name: string, value: number): number;
  stats(values: Partial<Record<"str" | "dex" | "int", number>>): void;
  full(): void;
  heal(): void;
  god(on?: boolean): void;
  gold(amount: number): void;
  give(id: string, qty?: number, props?: Partial<ItemStack> | null): boolean;
  clearInv(): void;
  equip(id: string, props?: Partial<ItemStack> | null): Equipment;
  unequipAll(): void;
  learn(spells?: string | string[]): void;
  reagents(count?: number): void;
  stage(value?: number): StageSummary;
  newChar(template?: string, name?: string): CharacterState;
  snapshot(): DebugSnapshot;

  tp(place: string): Point;
  tp(x: number, z: number): Point;
  tpWait(place: string): Promise<Point>;
  tpWait(x: number, z: number): Promise<Point>;
  areas(): string[];
  /** Time of day, 0 to 1. */
  time(t: number): void;

  spawn(type: string, distance?: number, options?: SpawnOptions): Creature;
  remove(creature: Creature | null | undefined): void;
  cleanup(): void;
  clearArea(radius?: number): void;
  restoreArea(): void;
  killAll(radius?: number): void;
  target<T extends Game["target"]>(creature: T): T;
  clearCD(): void;

  nearestNode(choice?: NodeChoice): ResourceNode | null;
  goToNode(node: ResourceNode): void;
  interact(): InteractTarget | null;

  step(seconds?: number, dt?: number): void;
  stepUntil(holds: () => unknown, limit?: number, dt?: number): Promise<boolean>;
  rng(mode?: RandomMode): RandomMode;
  withRng<T>(mode: RandomMode, run: () => T | Promise<T>): Promise<T>;

  validate(filter?: ValidationFilter, options?: ValidationOptions): Promise<ValidationReport>;
  /** All checks, in the order in which they run. */
  checks(): Promise<Omit<ValidationCheck, "f">[]>;
  help(): string[];
  command(line: string): Promise<void>;
}

/** The window object `__tessmar`, there in every mode. */
export interface DebugHandle {
  readonly game: Game | null;
  direct: boolean;
  renderer: WebGLRenderer;
  scene: Scene;
  camera: PerspectiveCamera;
  post: PostProcessing;
  /** What the modules `models` and `rig` export. */
  models: Record<string, unknown>;
  rig: Record<string, unknown>;
  /** Null until a game runs. */
  dbg: DebugApi | null;
  /** The 3D library. */
  THREE: typeof import("three");
  perf: Perf;
  /** Set to a list to record every frame. */
  rec: FrameTiming[] | null;
  /** Leaves out the drawing of frames. Answers what held before. */
  skipRender(flag: boolean): boolean;
  /** Draws one more frame at once, as players would see it, with new shadows. Null until the first one was drawn. */
  drawFrame: ((dt?: number) => void) | null;
  loadGLB(url: string): Promise<{ scene: Group; animations: import("three").AnimationClip[] }>;
}

declare global {
  interface Window {
    __tessmar: DebugHandle;
  }
}
