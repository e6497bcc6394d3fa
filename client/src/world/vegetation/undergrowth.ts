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
import { TAU } from "../../base/numbers";
import { flagsOf } from "../../render/flags";
import { shownTint } from "../../render/materials/ground-tint";
import { GONE, type VarietyReader, varietyReader, WORN } from "../../render/materials/meadow";
import type { Quality, TextureSet } from "../../render/types";
import type { CollisionGrid } from "../rules/collision";
import { regionAt } from "../terrain/frames";
import { heightAt, terrainAt } from "../terrain/space";
import { makeSplatSample, terrainSplat } from "../terrain/splat";
import type { SplatSample } from "../types";
import { GROWTHS, type Kind, type LandGrowth, SHAPES, type Spot } from "./growth";
import { smallThingMaterials } from "./small-things";

/** Edge of a ground cell in metres, and cells along each side of the covered square. */
const CELL = 2;
const SIDE = 17;
/** The camera looks north and down: more ground is seen before the player than behind. */
const AHEAD = 4;

/** Plants or stones of each kind that a cell has room for. */
const ROOM: Record<Quality, Record<Kind, number>> = {
  alto: { blades: 8, blossoms: 1, leaflets: 2, pebbles: 2 },
  medio: { blades: 5, blossoms: 1, leaflets: 1, pebbles: 2 },
  baixo: { blades: 2, blossoms: 1, leaflets: 1, pebbles: 1 },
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
  dice: [0, 0, 0],
};

const _vary = [0, 0, 0];
const _tint: [number, number, number] = [1, 1, 1];

/** What a layer must know of the world. */
interface Ground {
  readonly obstacles: CollisionGrid;
  readonly readVariety: VarietyReader;
}

/** What leaves gather round, and within how many metres of it. */
const LEES = [
  ["tree", 2.2],
  ["house", 0.9],
  ["wall", 0.9],
] as const;

const inLee = (obstacles: CollisionGrid, x: number, z: number): boolean =>
  LEES.some(([tag, reach]) => obstacles.any(x, z, reach, tag));

/** Steepness in metres a metre, from one point to the next cell. */
function slopeAt(x: number, z: number): number {
  const y = heightAt(x, z);
  return Math.hypot(heightAt(x + 1, z) - y, heightAt(x, z + 1) - y);
}

/** Earth shows where the ground's material shows it: in worn grass, between rocks and where paving is gone. */
function bareGround(vary: readonly number[]): void {
  const worn = WORN.at(vary);
  const gone = GONE.at(vary);
  _spot.dirt += worn * (_spot.grass + _spot.rock) + gone * _spot.paving;
  _spot.grass *= 1 - worn;
  _spot.rock *= 1 - worn;
  _spot.paving *= 1 - gone;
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
  for (let k = 0; k < 3; k++) _spot.dice[k] = hash2d(Math.floor(97 * x) + id, Math.floor(89 * z) + k);
  return _spot;
}

/** One kind over the whole square. Slots belong to cells; the mesh holds only those that are filled. */
class Layer {
  readonly mesh: InstancedMesh;
  private readonly room: number;
  private readonly kind: Kind;
  private readonly seed: number;
  private readonly matrices: Float32Array;
  private readonly colors: Float32Array;
  private readonly filled: Uint8Array;
  private readonly shapes = new Map<() => BufferGeometry, BufferGeometry>();

  constructor(material: Material, room: number, kind: Kind, seed: number) {
    const slots = SIDE * SIDE * room;
    const shape = SHAPES[kind]();
    this.shapes.set(SHAPES[kind], shape);
    this.mesh = new InstancedMesh(shape, material, slots);
    this.mesh.name = "undergrowth";
    this.mesh.instanceMatrix.setUsage(DynamicDrawUsage);
    this.mesh.setColorAt(0, _color.setScalar(1));
    this.mesh.count = 0;
    this.mesh.receiveShadow = true;
    this.mesh.frustumCulled = false;
    Object.assign(flagsOf(this.mesh), { moves: true, small: true, noAO: true });
    this.room = room;
    this.kind = kind;
    this.seed = seed;
    this.matrices = new Float32Array(16 * slots);
    this.colors = new Float32Array(3 * slots);
    this.filled = new Uint8Array(slots);
  }

  /** Grows what belongs to a ground cell, in the slots of the cell whose place it takes. */
  grow(place: number, cx: number, cz: number, slope: number, ground: Ground, land: LandGrowth | null): void {
    const rule = land?.rules[this.kind];
    for (let k = 0; k < this.room; k++) {
      const slot = place * this.room + k;
      const id = this.seed + 11 * k;
      const x = (cx + hash2d(cx + id, cz)) * CELL;
      const z = (cz + hash2d(cx, cz + id)) * CELL;
      this.filled[slot] = 0;
      if (!rule || ground.obstacles.any(x, z, 0.05)) continue;
      const { planked, wall } = terrainAt(x);
      if (planked?.(x, z) || wall?.(x, z)) continue;
      _spot.lee = this.kind === "leaflets" && inLee(ground.obstacles, x, z);
      const size = rule(readSpot(x, z, slope, id, ground), _color);
      if (size <= 0) continue;
      this.filled[slot] = 1;
      _matrix.makeRotationY(TAU * hash2d(cx - id, cz + id)).scale(_scale.setScalar(size));
      _matrix.setPosition(x, _spot.y - 0.03, z).toArray(this.matrices, 16 * slot);
      shownTint(_sample.t, _tint);
      const [r, g, b] = _tint;
      _color.setRGB(_color.r * r, _color.g * g, _color.b * b).toArray(this.colors, 3 * slot);
    }
  }

  /** Each land may have shapes of its own; they are made once. */
  wear(land: LandGrowth): void {
    const make = land.shapes?.[this.kind] ?? SHAPES[this.kind];
    let shape = this.shapes.get(make);
    if (!shape) {
      shape = make();
      this.shapes.set(make, shape);
    }
    this.mesh.geometry = shape;
  }

  /** Hands the filled slots to the mesh. */
  show(): void {
    const { mesh, filled, matrices, colors } = this;
    const to = mesh.instanceMatrix.array;
    const paint = mesh.instanceColor!;
    let n = 0;
    for (let slot = 0; slot < filled.length; slot++) {
      if (!filled[slot]) continue;
      for (let i = 0; i < 16; i++) to[16 * n + i] = matrices[16 * slot + i]!;
      for (let i = 0; i < 3; i++) paint.array[3 * n + i] = colors[3 * slot + i]!;
      n++;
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

  constructor(parent: Object3D, textures: TextureSet, obstacles: CollisionGrid, quality: Quality) {
    const { blade, plain } = smallThingMaterials(textures);
    const kinds = Object.keys(SHAPES) as Kind[];
    this.ground = { obstacles, readVariety: varietyReader(textures) };
    this.layers = kinds.map(
      (kind, i) => new Layer(kind === "blades" ? blade : plain, ROOM[quality][kind], kind, 1000 * (i + 1)),
    );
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
    const half = (SIDE - 1) / 2;
    const frame = regionAt(x);
    for (let i = cx - half; i <= cx + half; i++) {
      for (let j = cz - half; j <= cz + half; j++) {
        // Cells that were covered before keep their slots: each has its own, found by its number.
        if (Math.abs(i - this.cx) <= half && Math.abs(j - this.cz) <= half) continue;
        const middle = { x: (i + 0.5) * CELL, z: (j + 0.5) * CELL };
        const slope = slopeAt(middle.x, middle.z);
        // Where a land's ground ends, tufts would float.
        const beyond =
          !!frame && Math.max(Math.abs(middle.x - frame.cx), Math.abs(middle.z - frame.cz)) > frame.half - 1;
        for (const layer of this.layers)
          layer.grow(wrap(i) * SIDE + wrap(j), i, j, slope, this.ground, beyond ? null : land);
      }
    }
    this.cx = cx;
    this.cz = cz;
    for (const layer of this.layers) layer.show();
  }
}

const wrap = (cell: number): number => ((cell % SIDE) + SIDE) % SIDE;
