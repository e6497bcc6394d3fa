/**
 * What lies and grows at the player's feet: blades of grass, flowers, fallen leaves, pebbles, reeds by the water. It
 * follows the player in a square of ground cells, so that the whole world is covered for a few draw calls. Every cell
 * always grows the same, nothing casts a shadow or stands in the way.
 */
import {
  type BufferGeometry,
  Color,
  DynamicDrawUsage,
  InstancedMesh,
  type Material,
  Matrix4,
  type Object3D,
  SRGBColorSpace,
  Vector3,
} from "three";
import { hash2d, valueNoise } from "../../base/noise";
import { smoothstep, TAU } from "../../base/numbers";
import { flagsOf } from "../../render/flags";
import { varietyReader } from "../../render/materials/terrain";
import type { Quality, TextureSet } from "../../render/types";
import type { CollisionGrid } from "../rules/collision";
import { heightAt } from "../terrain/space";
import { makeSplatSample, terrainSplat } from "../terrain/splat";
import type { SplatSample } from "../types";
import {
  bladesGeometry,
  blossomsGeometry,
  leafletsGeometry,
  pebblesGeometry,
  smallThingMaterials,
} from "./small-things";

/** Edge of a ground cell in metres, and cells along each side of the covered square. */
const CELL = 2;
const SIDE = 17;
/** The camera looks north and down: more ground is seen before the player than behind. */
const AHEAD = 4;

/** A spot that may be grown over. Weights are shares of the ground's layers. */
export interface Spot {
  x: number;
  z: number;
  /** Height above the sea. */
  y: number;
  grass: number;
  dirt: number;
  rock: number;
  paving: number;
  sand: number;
  /** 0 to 1: how rich the ground is; changes over a few metres. */
  rich: number;
  /** Three numbers from 0 to 1 that belong to the place. */
  dice: [number, number, number];
}

/** Writes the colour and answers the size; 0 where nothing grows. */
type Rule = (spot: Spot, color: Color) => number;

const hsl = (color: Color, h: number, s: number, l: number): Color => color.setHSL(h, s, l, SRGBColorSpace);

export const RULES = {
  blades({ y, grass, dirt, paving, sand, rich, dice: [a, b, c] }, color) {
    if (sand > 0.3 && y < 0.3) {
      // Reeds stand in the shallows.
      if (y < -0.45 || rich < 0.6 || a < 0.35) return 0;
      color.setRGB(1.5, 1.1 + 0.3 * b, 1);
      return 2 + 0.8 * c;
    }
    const much = grass + 0.25 * dirt + 0.16 * paving + 0.15 * sand;
    if (y < 0.25 || a > much * (0.35 + 1.1 * rich)) return 0;
    color.setScalar(0.85 + 0.3 * b);
    return (0.6 + 0.5 * rich + 0.3 * c) * (grass < 0.4 ? 0.65 : 1);
  },
  blossoms({ x, z, y, grass, rich, dice: [a, b, c] }, color) {
    if (grass < 0.55 || y < 0.4 || a > 2.2 * (rich - 0.68)) return 0;
    const kind = valueNoise(0.08 * x, 0.08 * z + 91) + 0.2 * (b - 0.5);
    if (kind < 0.34) hsl(color, 0.12, 0.8, 0.52);
    else if (kind < 0.5) hsl(color, 0.1, 0.25, 0.75);
    else if (kind < 0.72) hsl(color, 0.72, 0.42, 0.56);
    else hsl(color, 0.02, 0.7, 0.45);
    return 0.8 + 0.5 * c;
  },
  leaflets({ grass, dirt, paving, y, rich, dice: [a, b, c] }, color) {
    const much = 0.3 * grass + 0.75 * dirt + 0.22 * paving;
    if (y < 0.4 || a > much * (1.4 - rich)) return 0;
    hsl(color, 0.05 + 0.07 * b, 0.5, 0.27 + 0.14 * c);
    return 0.8 + 0.5 * c;
  },
  pebbles({ grass, dirt, rock, paving, sand, rich, dice: [a, b, c] }, color) {
    if (a > 0.04 * grass + 0.3 * dirt + 0.5 * rock + 0.02 * paving + 0.2 * sand) return 0;
    hsl(color, 0.08, 0.06 + 0.08 * sand, 0.4 + 0.14 * b + 0.12 * sand);
    // Carts and feet leave no large stones on roads and squares.
    return 0.6 + (grass + rock > 0.4 ? 1.6 : 0.4) * c * c * c * (1.3 - 0.5 * rich);
  },
} satisfies Record<string, Rule>;

type Kind = keyof typeof RULES;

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
const _spot: Spot = { x: 0, z: 0, y: 0, grass: 0, dirt: 0, rock: 0, paving: 0, sand: 0, rich: 0, dice: [0, 0, 0] };

const _vary = [0, 0, 0];
let readVariety: ReturnType<typeof varietyReader> = () => {};

/** Steepness in metres a metre, from one point to the next cell. */
function slopeAt(x: number, z: number): number {
  const y = heightAt(x, z);
  return Math.hypot(heightAt(x + 1, z) - y, heightAt(x, z + 1) - y);
}

/** Earth shows where the ground's material shows it: in worn grass, between rocks and where paving is gone. */
function bareGround([, g = 0, b = 0]: readonly number[]): void {
  const worn = smoothstep(0.6, 0.76, 0.6 * b + 0.4 * (1 - g));
  const gone = smoothstep(0.72, 0.82, 0.5 * (b + g));
  _spot.dirt += worn * (_spot.grass + _spot.rock) + gone * _spot.paving;
  _spot.grass *= 1 - worn;
  _spot.rock *= 1 - worn;
  _spot.paving *= 1 - gone;
}

function readSpot(x: number, z: number, slope: number, id: number): Spot {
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
  private readonly rule: Rule;
  private readonly seed: number;
  private readonly matrices: Float32Array;
  private readonly colors: Float32Array;
  private readonly filled: Uint8Array;

  constructor(geometry: BufferGeometry, material: Material, room: number, rule: Rule, seed: number) {
    const slots = SIDE * SIDE * room;
    this.mesh = new InstancedMesh(geometry, material, slots);
    this.mesh.name = "undergrowth";
    this.mesh.instanceMatrix.setUsage(DynamicDrawUsage);
    this.mesh.setColorAt(0, _color.setScalar(1));
    this.mesh.count = 0;
    this.mesh.receiveShadow = true;
    this.mesh.frustumCulled = false;
    Object.assign(flagsOf(this.mesh), { moves: true, small: true, noAO: true });
    this.room = room;
    this.rule = rule;
    this.seed = seed;
    this.matrices = new Float32Array(16 * slots);
    this.colors = new Float32Array(3 * slots);
    this.filled = new Uint8Array(slots);
  }

  /** Grows what belongs to a ground cell, in the slots of the cell whose place it takes. */
  grow(place: number, cx: number, cz: number, slope: number, grid: CollisionGrid): void {
    for (let k = 0; k < this.room; k++) {
      const slot = place * this.room + k;
      const id = this.seed + 11 * k;
      const x = (cx + hash2d(cx + id, cz)) * CELL;
      const z = (cz + hash2d(cx, cz + id)) * CELL;
      this.filled[slot] = 0;
      if (grid.any(x, z, 0.05)) continue;
      const size = this.rule(readSpot(x, z, slope, id), _color);
      if (size <= 0) continue;
      this.filled[slot] = 1;
      _matrix.makeRotationY(TAU * hash2d(cx - id, cz + id)).scale(_scale.setScalar(size));
      _matrix.setPosition(x, _spot.y - 0.03, z).toArray(this.matrices, 16 * slot);
      const [r, g, b] = _sample.t;
      _color.setRGB(_color.r * r, _color.g * g, _color.b * b).toArray(this.colors, 3 * slot);
    }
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
  private readonly grid: CollisionGrid;
  /** The ground cell in the square's middle. */
  private cx = Number.NaN;
  private cz = Number.NaN;

  constructor(parent: Object3D, textures: TextureSet, grid: CollisionGrid, quality: Quality) {
    const { blade, plain } = smallThingMaterials(textures);
    const shapes: [Kind, BufferGeometry, Material][] = [
      ["blades", bladesGeometry(), blade],
      ["blossoms", blossomsGeometry(), plain],
      ["leaflets", leafletsGeometry(), plain],
      ["pebbles", pebblesGeometry(), plain],
    ];
    this.grid = grid;
    readVariety = varietyReader(textures);
    this.layers = shapes.map(
      ([kind, shape, material], i) => new Layer(shape, material, ROOM[quality][kind], RULES[kind], 1000 * (i + 1)),
    );
    for (const { mesh } of this.layers) parent.add(mesh);
  }

  /** Call it every frame with the player's place. It acts when a ground cell's border is crossed. */
  follow(x: number, z: number): void {
    const cx = Math.floor(x / CELL);
    const cz = Math.floor((z - AHEAD) / CELL);
    if (cx === this.cx && cz === this.cz) return;
    const half = (SIDE - 1) / 2;
    for (let i = cx - half; i <= cx + half; i++) {
      for (let j = cz - half; j <= cz + half; j++) {
        // Cells that were covered before keep their slots: each has its own, found by its number.
        if (Math.abs(i - this.cx) <= half && Math.abs(j - this.cz) <= half) continue;
        const slope = slopeAt((i + 0.5) * CELL, (j + 0.5) * CELL);
        for (const layer of this.layers) layer.grow(wrap(i) * SIDE + wrap(j), i, j, slope, this.grid);
      }
    }
    this.cx = cx;
    this.cz = cz;
    for (const layer of this.layers) layer.show();
  }
}

const wrap = (cell: number): number => ((cell % SIDE) + SIDE) % SIDE;
