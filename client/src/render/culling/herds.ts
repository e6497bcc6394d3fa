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
import { inFrustum, shadowSweepVisible } from "./frustum";
import { meshWorldSphere } from "./spheres";
import type { VisibilitySwap } from "./visibility-swap";

/**
 * The same bush stands in many culling cells, and each cell was a call of its own. Here all equal ones in sight are drawn
 * in one. The cells' own meshes stay as they are for the game, on no layer that a camera sees.
 */

/** Where a mesh of a cell stands among its like. */
interface Member {
  mesh: InstancedMesh;
  sphere: Sphere;
  seen: Herd | null;
  shade: Herd | null;
}

/** What is drawn nowhere is bounded by nothing: the library would reckon it anew after each change. */
const ANYWHERE = new Sphere();

/** One call for all members that were taken since `begin`. Copies their numbers only when they changed. */
class Herd {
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

/** A cell whose meshes belong to herds. */
interface Fold {
  cell: Group;
  members: Member[];
  /** All children of the cell, while only the others are listed in their place. */
  all: Object3D[] | null;
  others: Object3D[];
  /** How many children there were when the others were picked. */
  count: number;
}

/** Such cells, with the herds that their area has. */
interface Pasture {
  cells: Fold[];
  seen: Herd[];
  shades: Herd[];
}

let pastures: Pasture[] = [];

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
export function joinHerds(parent: Object3D, made: readonly Group[]): void {
  const kinds = new Map<string, { mesh: InstancedMesh; cell: Group }[]>();
  for (const cell of made)
    for (const mesh of cell.children) {
      if (!canJoin(mesh)) continue;
      const key = alike(mesh);
      const kind = kinds.get(key);
      if (kind) kind.push({ mesh, cell });
      else kinds.set(key, [{ mesh, cell }]);
    }
  const pasture: Pasture = { cells: [], seen: [], shades: [] };
  const byCell = new Map<Group, Member[]>();
  for (const kind of kinds.values()) {
    const { mesh: first } = kind[0]!;
    if (kind.length < 2) continue;
    // Shadows of trees are no more than that: nobody sees what throws them.
    const shadeOnly = cityLod.proxies.has(first);
    const seen = shadeOnly ? null : new Herd(first);
    const shade = first.castShadow ? new Herd(first) : null;
    if (seen) {
      Object.assign(flagsOf(seen.drawn), { moves: true, small: true, noAO: flagsOf(first).noAO === true });
      pasture.seen.push(seen);
      parent.add(seen.drawn);
    }
    if (shade) {
      Object.assign(flagsOf(shade.drawn), { moves: true, noAO: true });
      shade.drawn.castShadow = true;
      pasture.shades.push(shade);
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
  for (const [cell, members] of byCell) pasture.cells.push({ cell, members, all: null, others: [], count: Number.NaN });
  if (pasture.cells.length) pastures.push(pasture);
}

/** Lets the herds of cells go that went away. */
export function leaveHerds(gone: ReadonlySet<Group>): void {
  pastures = pastures.filter(({ cells }) => !cells.some(({ cell }) => gone.has(cell)));
}

/**
 * Takes the members out of their cells while a frame is drawn: the library would look at each of them twice, only to find
 * them on no layer. Whoever calls this must call `returnToCells`, also after an error.
 */
export function leaveCells(): void {
  for (const { cells } of pastures)
    for (const fold of cells) {
      const { cell } = fold;
      if (!cell.visible || fold.all) continue;
      if (cell.children.length !== fold.count) {
        fold.count = cell.children.length;
        fold.others = cell.children.filter(({ layers }) => layers.mask);
      }
      fold.all = cell.children;
      cell.children = fold.others;
    }
}

export function returnToCells(): void {
  for (const { cells } of pastures)
    for (const fold of cells) {
      if (fold.all) fold.cell.children = fold.all;
      fold.all = null;
    }
}

/** Gathers what can be seen. Call it in every frame when the cells are shown or hidden. */
export function gatherHerds(): void {
  for (const { cells, seen } of pastures) {
    for (const herd of seen) herd.begin();
    for (const { cell, members } of cells) {
      if (!cell.visible) continue;
      for (const { mesh, sphere, seen: herd } of members)
        if (herd && mesh.visible && inFrustum(sphere)) herd.take(mesh);
    }
    for (const herd of seen) herd.drawn.visible = herd.end();
  }
}

/** Where the shadow map looks: along the light, no further from its middle than this. */
export interface ShadowBeam {
  from: Vector3;
  along: Vector3;
  /** Metres; infinite where nothing is left out. */
  reach: number;
}

const _off = { x: 0, y: 0, z: 0 };

function inBeam({ center, radius }: Sphere, { from, along, reach }: ShadowBeam): boolean {
  _off.x = center.x - from.x;
  _off.y = center.y - from.y;
  _off.z = center.z - from.z;
  const { x, y, z } = _off;
  const ahead = x * along.x + y * along.y + z * along.z;
  return x * x + y * y + z * z - ahead * ahead < (reach + radius) ** 2;
}

/** Gathers what throws a shadow in sight, and shows it until the pass restores `swap`. */
export function gatherShades(swap: VisibilitySwap, beam: ShadowBeam | null): void {
  for (const { cells, seen, shades } of pastures) {
    for (const herd of shades) herd.begin();
    for (const { cell, members } of cells) {
      if (!cell.visible) continue;
      for (const { mesh, sphere, seen: shown, shade } of members) {
        if (!shade || (shown && !mesh.visible)) continue;
        if (!beam || (inBeam(sphere, beam) && shadowSweepVisible(sphere, beam.along))) shade.take(mesh);
      }
    }
    for (const herd of shades) swap.set(herd.drawn, herd.end());
    for (const herd of seen) swap.set(herd.drawn, false);
  }
}
