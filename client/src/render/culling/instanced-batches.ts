import {
  DynamicDrawUsage,
  type Group,
  InstancedBufferAttribute,
  InstancedMesh,
  type Material,
  type Object3D,
  Sphere,
  type Vector3,
} from "three";
import { flagsOf } from "../flags";
import { cityLod } from "../perf-state";
import { inFrustum, isInFrustum, shadowSweepVisible } from "./frustum";
import { meshWorldSphere } from "./spheres";
import type { VisibilitySwap } from "./visibility-swap";

/**
 * Dynamic batching of instanced meshes across culling cells. The same bush stands in many cells, and each cell was a draw
 * call of its own: here the visible instances of all cells are gathered into one. The cells' own meshes stay as they are
 * for the game, on no layer that a camera sees.
 */

/** Where a mesh of a cell stands among its like. */
interface Member {
  mesh: InstancedMesh;
  sphere: Sphere;
  seen: InstancedBatch | null;
  shade: InstancedBatch | null;
}

/** What is drawn nowhere is bounded by nothing: the library would reckon it anew after each change. */
const ANYWHERE = new Sphere();

/** One draw call for the instances of all meshes that were taken since `begin`. Copies their numbers only when they changed. */
class InstancedBatch {
  readonly drawn: InstancedMesh;
  private readonly taken: InstancedMesh[] = [];
  private readonly versions: number[] = [];
  private count = 0;
  private before = 0;
  private changed = false;

  constructor({ geometry, material, instanceColor, name, receiveShadow, customDepthMaterial }: InstancedMesh) {
    const drawn = new InstancedMesh(geometry, material, 0);
    if (instanceColor) drawn.instanceColor = new InstancedBufferAttribute(new Float32Array(0), 3);
    if (customDepthMaterial) drawn.customDepthMaterial = customDepthMaterial;
    drawn.name = name;
    drawn.receiveShadow = receiveShadow;
    drawn.frustumCulled = false;
    drawn.matrixAutoUpdate = false;
    drawn.visible = false;
    drawn.boundingSphere = ANYWHERE;
    this.drawn = drawn;
  }

  begin(): void {
    this.before = this.count;
    this.count = 0;
    this.changed = false;
  }

  take(mesh: InstancedMesh): void {
    // An empty mesh may still have a colour, for which a full batch has no room.
    if (mesh.count === 0) return;
    const at = this.count++;
    const version = mesh.instanceMatrix.version + (mesh.instanceColor?.version ?? 0) + mesh.count;
    if (this.taken[at] === mesh && this.versions[at] === version) return;
    this.taken[at] = mesh;
    this.versions[at] = version;
    this.changed = true;
  }

  /** Answers whether there is anything to draw. */
  end(): boolean {
    if (this.changed || this.count !== this.before) this.gather();
    return this.drawn.count > 0;
  }

  private gather(): void {
    const { drawn, taken, count } = this;
    let room = 0;
    for (let i = 0; i < count; i++) room += taken[i]!.instanceMatrix.count;
    if (room > drawn.instanceMatrix.count) this.grow(room);
    const { instanceMatrix, instanceColor } = drawn;
    let n = 0;
    for (let i = 0; i < count; i++) {
      const mesh = taken[i]!;
      instanceMatrix.array.set(mesh.instanceMatrix.array, 16 * n);
      if (instanceColor && mesh.instanceColor) instanceColor.array.set(mesh.instanceColor.array, 3 * n);
      n += mesh.count;
    }
    drawn.count = n;
    if (n) send(instanceMatrix, n);
    if (n && instanceColor) send(instanceColor, n);
  }

  private grow(room: number): void {
    const { drawn } = this;
    const size = 2 ** Math.ceil(Math.log2(room));
    drawn.dispose();
    drawn.instanceMatrix = new InstancedBufferAttribute(new Float32Array(16 * size), 16).setUsage(DynamicDrawUsage);
    if (drawn.instanceColor)
      drawn.instanceColor = new InstancedBufferAttribute(new Float32Array(3 * size), 3).setUsage(DynamicDrawUsage);
  }
}

function send(attribute: InstancedBufferAttribute, count: number): void {
  attribute.clearUpdateRanges();
  attribute.addUpdateRange(0, count * attribute.itemSize);
  attribute.needsUpdate = true;
}

/** A culling cell whose meshes belong to batches. */
interface CullingCell {
  cell: Group;
  members: Member[];
  /** Middle and radius of each member, one after the other: a frame reads them all, and few of the members. */
  spheres: Float64Array;
  /** All children of the cell, while only the others are listed in their place. */
  all: Object3D[] | null;
  others: Object3D[];
  /** How many children there were when the others were picked. */
  count: number;
}

/** Such cells of one area, with its batches: for the picture, and for the shadow map. */
interface AreaBatches {
  cells: CullingCell[];
  seen: InstancedBatch[];
  shades: InstancedBatch[];
}

let areas: AreaBatches[] = [];

const isPlain = (material: Material | Material[]): material is Material =>
  !Array.isArray(material) && !material.transparent;

/** Copies of one shape that stand where their matrices say, and bring no numbers of their own. */
function canJoin(object: Object3D): object is InstancedMesh {
  const mesh = object as InstancedMesh;
  if (!mesh.isInstancedMesh || mesh.morphTexture || !isPlain(mesh.material) || mesh.children.length) return false;
  if (mesh.matrixWorld.elements.some((value, i) => value !== (i % 5 ? 0 : 1))) return false;
  return !Object.values(mesh.geometry.attributes).some(
    (one) => (one as InstancedBufferAttribute).isInstancedBufferAttribute,
  );
}

const alike = (mesh: InstancedMesh): string => {
  const { geometry, material, instanceColor, receiveShadow, castShadow, customDepthMaterial, renderOrder } = mesh;
  const { noAO, small } = flagsOf(mesh);
  const parts = [geometry.id, (material as Material).id, customDepthMaterial?.id, renderOrder];
  return [...parts, !!instanceColor, receiveShadow, castShadow, !!noAO, !!small, cityLod.proxies.has(mesh)].join();
};

/** Joins what stands in several of the new cells of a parent. */
export function batchInstances(parent: Object3D, made: readonly Group[]): void {
  const kinds = new Map<string, { mesh: InstancedMesh; cell: Group }[]>();
  for (const cell of made)
    for (const mesh of cell.children) {
      if (!canJoin(mesh)) continue;
      const key = alike(mesh);
      const kind = kinds.get(key);
      if (kind) kind.push({ mesh, cell });
      else kinds.set(key, [{ mesh, cell }]);
    }
  const area: AreaBatches = { cells: [], seen: [], shades: [] };
  const byCell = new Map<Group, Member[]>();
  for (const kind of kinds.values()) {
    const { mesh: first } = kind[0]!;
    if (kind.length < 2) continue;
    // Shadows of trees are no more than that: nobody sees what throws them.
    const shadeOnly = cityLod.proxies.has(first);
    const seen = shadeOnly ? null : new InstancedBatch(first);
    const shade = first.castShadow ? new InstancedBatch(first) : null;
    if (seen) {
      Object.assign(flagsOf(seen.drawn), { moves: true, small: true, noAO: flagsOf(first).noAO === true });
      area.seen.push(seen);
      parent.add(seen.drawn);
    }
    if (shade) {
      Object.assign(flagsOf(shade.drawn), { moves: true, noAO: true });
      shade.drawn.castShadow = true;
      area.shades.push(shade);
      parent.add(shade.drawn);
    }
    for (const { mesh, cell } of kind) {
      const members = byCell.get(cell) ?? [];
      byCell.set(cell, members);
      members.push({ mesh, sphere: meshWorldSphere(mesh), seen, shade });
      mesh.layers.disableAll();
      if (shadeOnly) cityLod.proxies.delete(mesh);
    }
  }
  for (const [cell, members] of byCell) {
    const spheres = Float64Array.from(members.flatMap(({ sphere: { center, radius } }) => [...center, radius]));
    area.cells.push({ cell, members, spheres, all: null, others: [], count: Number.NaN });
  }
  if (area.cells.length) areas.push(area);
}

/** Lets the batches of cells go that went away. */
export function forgetBatches(gone: ReadonlySet<Group>): void {
  areas = areas.filter(({ cells }) => !cells.some(({ cell }) => gone.has(cell)));
}

/**
 * Takes the members out of their cells while a frame is drawn: the library would look at each of them twice, only to find
 * them on no layer. Whoever calls this must call `returnToCells`, also after an error.
 */
export function leaveCells(): void {
  for (const { cells } of areas)
    for (const cullingCell of cells) {
      const { cell } = cullingCell;
      if (!cell.visible || cullingCell.all) continue;
      if (cell.children.length !== cullingCell.count) {
        cullingCell.count = cell.children.length;
        cullingCell.others = cell.children.filter(({ layers }) => layers.mask);
      }
      cullingCell.all = cell.children;
      cell.children = cullingCell.others;
    }
}

export function returnToCells(): void {
  for (const { cells } of areas)
    for (const cullingCell of cells) {
      if (cullingCell.all) cullingCell.cell.children = cullingCell.all;
      cullingCell.all = null;
    }
}

/** Gathers what can be seen. Call it in every frame when the cells are shown or hidden. */
export function updateBatches(): void {
  for (const { cells, seen } of areas) {
    for (const batch of seen) batch.begin();
    for (const { cell, members, spheres } of cells) {
      // Some are visible for their shadows alone.
      if (!cell.visible || !inFrustum(flagsOf(cell).sphere!)) continue;
      for (let i = 0; i < members.length; i++) {
        if (!isInFrustum(spheres, 4 * i)) continue;
        const { mesh, seen: batch } = members[i]!;
        if (batch && mesh.visible) batch.take(mesh);
      }
    }
    for (const batch of seen) batch.drawn.visible = batch.end();
  }
}

/** Where the shadow map looks: along the light, no further from its middle than this. */
export interface ShadowBeam {
  from: Vector3;
  along: Vector3;
  /** Metres; infinite where nothing is left out. */
  reach: number;
}

function isInBeam(spheres: Float64Array, at: number, { from, along, reach }: ShadowBeam): boolean {
  const x = spheres[at]! - from.x;
  const y = spheres[at + 1]! - from.y;
  const z = spheres[at + 2]! - from.z;
  const ahead = x * along.x + y * along.y + z * along.z;
  const near = reach + spheres[at + 3]!;
  return x * x + y * y + z * z - ahead * ahead < near * near;
}

/** Gathers what throws a shadow in sight, and shows it until the pass restores `swap`. */
export function updateShadowBatches(swap: VisibilitySwap, beam: ShadowBeam | null): void {
  for (const { cells, seen, shades } of areas) {
    for (const batch of shades) batch.begin();
    for (const { cell, members, spheres } of cells) {
      if (!cell.visible) continue;
      for (let i = 0; i < members.length; i++) {
        if (beam && !isInBeam(spheres, 4 * i, beam)) continue;
        const { mesh, sphere, seen: shown, shade } = members[i]!;
        if (!shade || (shown && !mesh.visible)) continue;
        if (!beam || shadowSweepVisible(sphere, beam.along)) shade.take(mesh);
      }
    }
    for (const batch of shades) swap.set(batch.drawn, batch.end());
    for (const batch of seen) swap.set(batch.drawn, false);
  }
}
