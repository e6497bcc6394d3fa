/**
 * How a dungeon is built: rock round a plan of square cells, on a level floor, without a sky.
 *
 * Each dungeon is a list of steps over one `Hall`, as a region is over a `Site`. Where things stand is told by pure
 * functions over the plan (`terrain/dungeons/hall-plan.ts`); the steps make them visible. Whatever draws from `hall.rng`
 * keeps its place among the steps; what only adorns draws from `hall.own`.
 */
import { Color, type Material, MeshStandardMaterial, type Object3D } from "three";
import { makeRng } from "../../base/random";
import { MeshBatcher } from "../../render/geometry/mesh-batcher";
import { cylinder } from "../../render/geometry/round-shapes";
import { virtualLight } from "../../render/light-pool";
import { cavernMaterial, lightCavern } from "../../render/materials/cavern";
import type { MaterialSet, Surface, VirtualLight } from "../../render/types";
import { wearTwins } from "../areas/twins";
import type { AreaBuildContext, Kit } from "../areas/types";
import { regionMinimap } from "../minimap";
import type { Region } from "../regions/site";
import { CELL, type HallPlan } from "../terrain/dungeons/hall-plan";
import { type Glow, LightPicture, PICTURE_SIZE } from "../terrain/dungeons/light-picture";
import type { RegionFrame } from "../terrain/types";
import type { GroundPoint, WorldPoint } from "../types";

/** Static pieces of one square of this many metres are one mesh for each material: the rest is culled. */
const SQUARE = 32;

export interface Hall extends AreaBuildContext {
  frame: RegionFrame;
  plan: HallPlan;
  /** Height of the floor. */
  F: number;
  /** The game's materials and the dungeon's own, all of them lit by its picture of light. */
  M: MaterialSet;
  /** Adds a static piece; the arguments are those of a batcher. */
  put: MeshBatcher["put"];
  /** Placed copies of kit models, merged at the end; `shady` ones throw shadows. */
  copies: Object3D[];
  shady: Object3D[];
  /** What shines, for the picture of light. */
  glows: Glow[];
  /** Chance for what only adorns. */
  own: () => number;
  /** Runs something that opens or closes a door, and paints the light behind it. */
  relight(door: GroundPoint, move: () => void): void;
}

export interface DungeonPlan {
  frame: RegionFrame;
  plan: HallPlan;
  F: number;
  /** The least light on its stone: one always sees where the floor ends. */
  gloom: Glow["rgb"];
  materials(context: AreaBuildContext): { [key: string]: Material };
  steps: readonly ((hall: Hall) => void)[];
  finish?(hall: Hall): void;
  map(context: CanvasRenderingContext2D, size: number): void;
}

export const defineDungeon = (dungeon: DungeonPlan): Region => ({
  build: (context) => buildHall(dungeon, context),
  minimap: () => regionMinimap(dungeon.frame, dungeon.map),
});

/** Rock or earth as a dungeon has it. Weak devices see no relief. */
export function hewn(
  { M, quality }: Pick<AreaBuildContext, "M" | "quality">,
  name: string,
  { map, normalMap }: Surface,
  roughness: number,
  color: number,
): MeshStandardMaterial {
  const relief = quality !== "baixo" && { normalMap, normalScale: M.stone.normalScale };
  return new MeshStandardMaterial({ name, map, ...relief, roughness, color });
}

/** Every material that is asked for, in its form for under the earth. The shared ones are cloned once a build. */
function cavernSet(shared: MaterialSet, own: { [key: string]: Material }): MaterialSet {
  const made = new Map<string, Material>();
  return new Proxy(shared, {
    get(target, key: string) {
      const known = made.get(key);
      if (known) return known;
      const source = own[key] ?? target[key];
      if (!source) return undefined;
      // What lies flat and glows has a shader of its own.
      const lit = (source as MeshStandardMaterial).isMeshStandardMaterial;
      const material = lit ? cavernMaterial(own[key] ?? source.clone(), key) : source;
      made.set(key, material);
      return material;
    },
  });
}

function buildHall({ frame, plan, F, gloom, materials, steps, finish }: DungeonPlan, context: AreaBuildContext): void {
  const { grp, world, mergeStatic } = context;
  const squares = new Map<string, MeshBatcher>();
  const M = cavernSet(context.M, materials(context));
  let picture: LightPicture | null = null;
  const show = ({ texels, x0, z0, side }: LightPicture): void => lightCavern(texels, PICTURE_SIZE, x0, z0, side, F);
  const hall: Hall = {
    ...{ ...context, frame, plan, F, M, copies: [], shady: [], glows: [], own: makeRng(0x5ee7 ^ frame.cx) },
    put(geometry, key, x, y, z, ...turn) {
      const square = `${Math.floor(x / SQUARE)},${Math.floor(z / SQUARE)}`;
      const batcher = squares.get(square) ?? new MeshBatcher();
      squares.set(square, batcher);
      batcher.put(geometry, key, x, y, z, ...turn);
    },
    relight(door, move) {
      if (!picture) return move();
      picture.change(door, move);
      show(picture);
    },
  };
  tints.clear();
  for (const step of steps) step(hall);
  tints.clear();
  for (const batcher of squares.values()) batcher.flush(grp, M);
  if (hall.copies.length) mergeStatic(grp, hall.copies);
  if (hall.shady.length) mergeStatic(grp, hall.shady, { cast: true });
  finish?.(hall);
  const doors = new Map(world.doors?.map((door) => [cellKey(plan, door), door]));
  picture = new LightPicture(plan, hall.glows, gloom, (i, j) => doors.get(`${i},${j}`)?.open === false);
  show(picture);
}

const cellKey = ({ orx, orz }: HallPlan, { x, z }: GroundPoint): string =>
  `${Math.floor((x - orx) / CELL)},${Math.floor((z - orz) / CELL)}`;

const _color = new Color();

/** Something of our own that shines without a lamp: candles, embers, furnace mouths. `strength` 1 is a torch. */
export function glow(hall: Hall, { x, z }: GroundPoint, color: number, reach: number, strength = 1): void {
  _color.set(color);
  const rgb = [_color.r * strength, _color.g * strength, _color.b * strength] as const;
  hall.glows.push({ x, z, rgb, reach });
}

export type HallLightKind = "poco" | "tocha" | "fogueira" | "lava" | "forja";

/** Firelight in the picture: with the lamps' own deep orange earth and timber would look red. */
const FIRELIGHT: { readonly [kind in HallLightKind]?: number } = { tocha: 0xffb868, fogueira: 0xffb05c };

/** A light of a dungeon level. It shines in the picture, and the pool may lend it a real lamp. */
export function addMasmorraLight(
  hall: Hall,
  kind: HallLightKind,
  { x, y, z }: WorldPoint,
  color: number,
  base: number,
  distance: number,
  decay = 1.8,
): VirtualLight | undefined {
  const { world, frame } = hall;
  glow(hall, { x, z }, FIRELIGHT[kind] ?? color, 0.85 * distance, Math.min(1.3, 0.12 * base));
  if (!world.lightPool) return undefined;
  const light = virtualLight(color, 0, distance, decay, { base, flick: 10 * Math.random(), kind, area: frame.key });
  light.position.set(x, y, z);
  world.masmLights?.push(light);
  return world.lightPool.add(light);
}

/** A kit when it holds a piece without which it is not used. */
export const kitWith = (hall: Hall, kit: string, piece: string): Kit | null =>
  hall.kits[kit]?.[piece] ? hall.kits[kit] : null;

type Tint = <T extends Object3D>(object: T) => T;

/** The tints of the dungeon that is being built. What shares a material is one mesh, however many pieces it has. */
const tints = new Map<number, Tint>();

/** Tints placed kit models and fits them for under the earth. One clone is made of each of their materials. */
export function kitTint(color: number): Tint {
  const known = tints.get(color);
  if (known) return known;
  const tinted = new Map<MeshStandardMaterial, MeshStandardMaterial>();
  const twin = (source: MeshStandardMaterial): MeshStandardMaterial => {
    const own = cavernMaterial(source.clone(), `kit${source.name}`);
    own.color?.multiply(_color.set(color));
    return own;
  };
  const tint: Tint = (object) => {
    wearTwins([object], twin, tinted);
    return object;
  };
  tints.set(color, tint);
  return tint;
}

/** Loose bones on the floor, up to `spread` metres from one to the other. */
export function strewBones(
  { put, own, F }: Hall,
  { x, z }: GroundPoint,
  count: number,
  spread: number,
  [thick, long]: readonly [thick: number, long: number],
): void {
  for (let k = 0; k < count; k++) {
    const bone = cylinder(0.025, thick, long + long * own(), 5);
    const [dx, dz] = [(own() - 0.5) * spread, (own() - 0.5) * spread];
    put(bone, "bone", x + dx, F + 0.04, z + dz, 6 * own(), 1, 1, 1, Math.PI / 2);
  }
}
