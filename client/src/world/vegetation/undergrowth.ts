/**
 * What lies and grows at the player's feet: blades of grass, flowers, fallen leaves, pebbles, reeds by the water, heather
 * on the heath. It follows the player in a square of ground cells, so that the whole world is covered for a few draw
 * calls. Every cell always grows the same, nothing casts a shadow or stands in the way.
 */
import {
  type BufferGeometry,
  Color,
  DynamicDrawUsage,
  InstancedMesh,
  type Material,
  Matrix4,
  type Object3D,
  Vector3,
} from "three";
import { hash2d, valueNoise } from "../../base/noise";
import { smoothstep, TAU } from "../../base/numbers";
import { flagsOf } from "../../render/flags";
import { shownTint } from "../../render/materials/ground-tint";
import { type VarietyReader, varietyReader } from "../../render/materials/meadow";
import type { Quality, TextureSet } from "../../render/types";
import type { CollisionGrid } from "../rules/collision";
import { regionAt } from "../terrain/frames";
import { heightAt, terrainAt } from "../terrain/space";
import { makeSplatSample, terrainSplat } from "../terrain/splat";
import type { SplatSample } from "../types";
import { communityAt } from "./communities";
import { COMBED, GROWTHS, type Kind, type LandGrowth, LOOKS, type Spot } from "./growth";
import { smallThingMaterials, type Wear } from "./small-things";

/** Edge of a ground cell in metres, and cells along each side of the covered square. */
const CELL = 2;
const SIDE = 17;
const HALF = (SIDE - 1) / 2;
/** The camera looks north and down: more ground is seen before the player than behind. */
const AHEAD = 4;

/** Plants or stones of each kind that a cell has room for. */
const ROOM: Record<Quality, Record<Kind, number>> = {
  alto: { blades: 8, blossoms: 1, leaflets: 2, pebbles: 2 },
  medio: { blades: 5, blossoms: 1, leaflets: 1, pebbles: 2 },
  baixo: { blades: 2, blossoms: 1, leaflets: 1, pebbles: 1 },
};
/** Room where there is turf, with more flowers in it. */
const TURF: Record<Quality, Record<Kind, number>> = {
  alto: { ...ROOM.alto, blades: 13, blossoms: 3 },
  medio: { ...ROOM.medio, blades: 7, blossoms: 2 },
  baixo: ROOM.baixo,
};

const _matrix = new Matrix4();
const _scale = new Vector3();
const _color = new Color();
const _sample: SplatSample = makeSplatSample();
const _spot: Spot = {
  x: 0,
  z: 0,
  y: 0,
  grass: 0,
  dirt: 0,
  rock: 0,
  paving: 0,
  sand: 0,
  rich: 0,
  lee: false,
  foot: false,
  shore: false,
  dice: [0, 0, 0],
  tall: 1,
  heart: 0,
  kind: 0,
};

const _vary = [0, 0, 0];
const _tint: [number, number, number] = [1, 1, 1];

/** What a layer must know of the world. */
interface Ground {
  readonly obstacles: CollisionGrid;
  readonly readVariety: VarietyReader;
  /** The ground as it is drawn: a root below it would leave the tips of the twigs alone. */
  readonly drawnAt: (x: number, z: number) => number;
}

/** Metres from a trunk within which its leaves fall. */
const CROWN = 2.4;
/** What shelters the plants at its foot, and within how many metres. */
const SHELTERS = [
  ["rock", 0.7],
  ["tree", 0.5],
  ["wall", 0.7],
  ["fence", 0.6],
  ["house", 0.8],
  ["bush", 1],
  ["prop", 0.7],
] as const;

/** Metres from a pool within which its rushes stand. */
const BANK = 1.7;
/** Metres that a plant's root keeps from what stands: none grows through it. */
const FREE = 0.4;

/** Answers whether something stands on a spot, and writes what stands beside it. */
function taken(x: number, z: number, obstacles: CollisionGrid): boolean {
  _spot.lee = _spot.foot = false;
  if (obstacles.covered(x, z, FREE)) return true;
  _spot.foot = obstacles.covered(x, z, 0.6);
  _spot.shore = obstacles.covered(x, z, BANK, "pools");
  if (!obstacles.any(x, z, CROWN)) return false;
  if (obstacles.any(x, z, FREE)) return true;
  _spot.lee = obstacles.any(x, z, CROWN, "tree");
  for (const [tag, reach] of SHELTERS) _spot.foot ||= obstacles.any(x, z, reach, tag);
  return false;
}

/** Steepness in metres a metre, from one point to the next cell. */
function slopeAt(x: number, z: number): number {
  const y = heightAt(x, z);
  return Math.hypot(heightAt(x + 1, z) - y, heightAt(x, z + 1) - y);
}

/** In places grass stands thin and joints are wide: there grows what likes bare earth. */
function bareGround(vary: readonly number[]): void {
  const worn = smoothstep(0.18, 0.44, 0.6 * vary[2]! - 0.4 * vary[1]!);
  const gone = smoothstep(0.75, 0.93, 0.5 * vary[1]! + 0.5 * vary[2]!);
  _spot.dirt += worn * (_spot.grass + _spot.rock) + gone * _spot.paving;
  _spot.grass *= 1 - worn;
  _spot.rock *= 1 - worn;
  _spot.paving *= 1 - gone;
  // No border runs straight.
  const ragged = vary[2]! - 0.5;
  _spot.grass *= 1 - 0.8 * ragged;
  _spot.dirt *= 1 + 1.3 * ragged;
}

function readSpot(x: number, z: number, slope: number, id: number, { readVariety }: Ground): Spot {
  const y = heightAt(x, z);
  terrainSplat(x, z, y, _sample, slope);
  const { a, s } = _sample;
  const total = a[0] + a[1] + a[2] + a[3] + s || 1;
  _spot.x = x;
  _spot.z = z;
  _spot.y = y;
  _spot.grass = a[0] / total;
  _spot.dirt = a[1] / total;
  _spot.rock = a[2] / total;
  _spot.paving = a[3] / total;
  _spot.sand = s / total;
  readVariety(x, z, _vary);
  bareGround(_vary);
  _spot.rich = valueNoise(0.3 * x + 17, 0.3 * z);
  _spot.tall = 1;
  communityAt(x, z, _spot);
  for (let k = 0; k < 3; k++) _spot.dice[k] = hash2d(Math.floor(97 * x) + id, Math.floor(89 * z) + k);
  return _spot;
}

const wrap = (cell: number): number => ((cell % SIDE) + SIDE) % SIDE;
/** Cells keep their place while the square moves on. */
const placeOf = (i: number, j: number): number => wrap(i) * SIDE + wrap(j);

const turnOf = (make: () => BufferGeometry): number => (COMBED.has(make) ? 0.7 : TAU);

/** One kind over the whole square. Slots belong to cells; the mesh holds only those that are filled. */
class Layer {
  readonly mesh: InstancedMesh;
  private readonly materials: Readonly<Record<Wear, Material>>;
  private readonly room: number;
  /** Room where there is no turf. */
  private readonly sparse: number;
  private readonly kind: Kind;
  private readonly seed: number;
  private readonly matrices: Float32Array;
  private readonly colors: Float32Array;
  private readonly filled: Uint8Array;
  private readonly shapes = new Map<() => BufferGeometry, BufferGeometry>();
  /** How far one copy may be turned from the next, in radians. */
  private turn = TAU;

  constructor(materials: Readonly<Record<Wear, Material>>, quality: Quality, kind: Kind, seed: number) {
    const sparse = ROOM[quality][kind];
    const room = TURF[quality][kind];
    const slots = SIDE * SIDE * room;
    const [make, wear] = LOOKS[kind];
    const shape = make();
    this.shapes.set(make, shape);
    this.turn = turnOf(make);
    this.mesh = new InstancedMesh(shape, materials[wear], slots);
    this.mesh.name = "undergrowth";
    this.mesh.instanceMatrix.setUsage(DynamicDrawUsage);
    this.mesh.setColorAt(0, _color.setScalar(1));
    this.mesh.count = 0;
    this.mesh.receiveShadow = true;
    this.mesh.frustumCulled = false;
    Object.assign(flagsOf(this.mesh), { moves: true, small: true, noAO: true });
    this.materials = materials;
    this.room = room;
    this.sparse = sparse;
    this.kind = kind;
    this.seed = seed;
    this.matrices = new Float32Array(16 * slots);
    this.colors = new Float32Array(3 * slots);
    this.filled = new Uint8Array(slots);
  }

  /** Grows what belongs to a ground cell, in the slots of the cell whose place it takes. */
  grow(place: number, cx: number, cz: number, slope: number, ground: Ground, land: LandGrowth | null): void {
    const rule = land?.rules[this.kind];
    const room = land?.turf ? this.room : this.sparse;
    for (let k = 0; k < this.room; k++) {
      const slot = place * this.room + k;
      const id = this.seed + 11 * k;
      const x = (cx + hash2d(cx + id, cz)) * CELL;
      const z = (cz + hash2d(cx, cz + id)) * CELL;
      this.filled[slot] = 0;
      if (!rule || k >= room || taken(x, z, ground.obstacles)) continue;
      const { planked, wall } = terrainAt(x);
      if (planked?.(x, z) || wall?.(x, z)) continue;
      const size = rule(readSpot(x, z, slope, id, ground), _color);
      if (size <= 0) continue;
      this.filled[slot] = 1;
      _matrix
        .makeRotationY(this.turn * (hash2d(cx - id, cz + id) - 0.5))
        .scale(_scale.set(size, size * _spot.tall, size));
      _matrix.setPosition(x, ground.drawnAt(x, z) - 0.03, z).toArray(this.matrices, 16 * slot);
      shownTint(_sample.t, _tint);
      // Who has his own colours takes the land's light alone.
      if (this.mesh.material === this.materials.flora) _tint.fill(0.3 * _tint[0] + 0.55 * _tint[1] + 0.15 * _tint[2]);
      const [r, g, b] = _tint;
      _color.setRGB(_color.r * r, _color.g * g, _color.b * b).toArray(this.colors, 3 * slot);
    }
  }

  /** Each land may have looks of its own; a shape is made once. */
  wear(land: LandGrowth): void {
    const [make, wear] = land.looks?.[this.kind] ?? LOOKS[this.kind];
    let shape = this.shapes.get(make);
    if (!shape) {
      shape = make();
      this.shapes.set(make, shape);
    }
    this.turn = turnOf(make);
    this.mesh.geometry = shape;
    this.mesh.material = this.materials[wear];
  }

  /** Hands the filled slots to the mesh. */
  show(cx: number, cz: number): void {
    const { mesh, filled, matrices, colors, room } = this;
    const to = mesh.instanceMatrix.array;
    const paint = mesh.instanceColor!;
    let n = 0;
    for (let i = -HALF; i <= HALF; i++)
      for (let j = -HALF; j <= HALF; j++) {
        const first = placeOf(cx + i, cz + j) * room;
        for (let slot = first; slot < first + room; slot++) {
          if (!filled[slot]) continue;
          for (let k = 0; k < 16; k++) to[16 * n + k] = matrices[16 * slot + k]!;
          for (let k = 0; k < 3; k++) paint.array[3 * n + k] = colors[3 * slot + k]!;
          n++;
        }
      }
    mesh.count = n;
    mesh.visible = n > 0;
    mesh.instanceMatrix.needsUpdate = true;
    paint.needsUpdate = true;
  }
}

/** The square round the player. */
export class Undergrowth {
  private readonly layers: Layer[];
  private readonly ground: Ground;
  /** The ground cell in the square's middle. */
  private cx = Number.NaN;
  private cz = Number.NaN;
  private land = GROWTHS.meadow;

  constructor(
    parent: Object3D,
    textures: TextureSet,
    obstacles: CollisionGrid,
    quality: Quality,
    drawnAt: Ground["drawnAt"] = heightAt,
  ) {
    const materials = smallThingMaterials(textures);
    const kinds = Object.keys(LOOKS) as Kind[];
    this.ground = { obstacles, readVariety: varietyReader(textures), drawnAt };
    this.layers = kinds.map((kind, i) => new Layer(materials, quality, kind, 1000 * (i + 1)));
    for (const { mesh } of this.layers) parent.add(mesh);
  }

  /** Everything grows anew at the next step: obstacles have come or gone. */
  renew(): void {
    this.cx = this.cz = Number.NaN;
  }

  /** Call it every frame with the player's place. It acts when a ground cell's border is crossed. */
  follow(x: number, z: number): void {
    const cx = Math.floor(x / CELL);
    const cz = Math.floor((z - AHEAD) / CELL);
    if (cx === this.cx && cz === this.cz) return;
    const land = GROWTHS[terrainAt(x).grows];
    if (land !== this.land) {
      // Lands lie far apart: every cell is new now.
      this.land = land;
      for (const layer of this.layers) layer.wear(land);
    }
    const frame = regionAt(x);
    for (let i = cx - HALF; i <= cx + HALF; i++) {
      for (let j = cz - HALF; j <= cz + HALF; j++) {
        // Cells that were covered before keep their slots: each has its own, found by its number.
        if (Math.abs(i - this.cx) <= HALF && Math.abs(j - this.cz) <= HALF) continue;
        const middle = { x: (i + 0.5) * CELL, z: (j + 0.5) * CELL };
        const slope = slopeAt(middle.x, middle.z);
        // Where a land's ground ends, tufts would float.
        const beyond =
          !!frame && Math.max(Math.abs(middle.x - frame.cx), Math.abs(middle.z - frame.cz)) > frame.half - 1;
        for (const layer of this.layers) layer.grow(placeOf(i, j), i, j, slope, this.ground, beyond ? null : land);
      }
    }
    this.cx = cx;
    this.cz = cz;
    for (const layer of this.layers) layer.show(cx, cz);
  }
}
