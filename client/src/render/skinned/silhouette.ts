import {
  BackSide,
  BufferAttribute,
  BufferGeometry,
  DoubleSide,
  FrontSide,
  type Material,
  Matrix4,
  MeshBasicMaterial,
  type Object3D,
  type Side,
  type Skeleton,
  SkinnedMesh,
} from "three";
import type { VisibilitySwap } from "../culling/visibility-swap";
import { flagsOf } from "../flags";
import { shadowOfKind } from "../materials/shadow-kinds";
import { charSilhouettes, perf } from "../perf-state";

/** Simple black bodies that stand in for dressed ones in the shadow and occlusion passes: at most two calls each. */

/** Cells along the longest side, into which a silhouette's vertices are gathered. */
const SIMPLIFY_GRID = 72;
/** Their size in metres for one of many. */
const CROWD_CELL = 0.045;

/** What has no shadow of its own. Tested against the names of mesh and material. */
export const FACE_PARTS = /eye|cornea|palpebra|cilio|lash|brow|sobrancelha|teeth|tongue|olhos/i;

export interface SilhouettePart {
  mesh: SkinnedMesh;
  /** Joints numbered as in its bone group, which begins at `offset` among all bones of the body. */
  geometry: BufferGeometry;
  offset: number;
}

/** Whoever is one mesh with his face is no part of it. */
export const facePart = (mesh: SkinnedMesh): boolean =>
  !flagsOf(mesh).sewn && FACE_PARTS.test(`${mesh.name} ${(mesh.material as Material).name ?? ""}`);

export function castsOpaqueShadow(material: Material | Material[]): boolean {
  if (Array.isArray(material)) return false;
  const { visible, transparent, alphaTest, side } = material;
  const { alphaMap } = material as MeshBasicMaterial;
  return visible && !transparent && !alphaTest && !alphaMap && !flagsOf(material).noShadow && side !== BackSide;
}

const eligible = ({ mesh, geometry }: SilhouettePart): boolean =>
  mesh.castShadow &&
  mesh.visible &&
  !flagsOf(mesh).noGhost &&
  !facePart(mesh) &&
  castsOpaqueShadow(mesh.material) &&
  !!geometry.index &&
  !!geometry.getAttribute("skinWeight");

const blacks = new Map<Side, Material>();

function blackOf(side: Side): Material {
  let material = blacks.get(side);
  if (!material) {
    material = new MeshBasicMaterial({ name: "silhueta", color: 0, side });
    blacks.set(side, material);
  }
  return material;
}

export function addCharacterSilhouettes(
  root: Object3D,
  parts: readonly SilhouettePart[],
  skeletonOfAll: () => Skeleton,
): void {
  if (!charSilhouettes.on) return;
  const all = parts.filter(eligible);
  let skeleton: Skeleton | null = null;
  for (const side of [FrontSide, DoubleSide]) {
    const ours = all.filter(({ mesh }) => (mesh.material as Material).side === side);
    if (ours.length < 2) continue;
    skeleton ??= skeletonOfAll();
    const proxy = standIn(
      silhouetteGeometry(ours),
      side,
      ours.map(({ mesh }) => mesh),
    );
    proxy.userData["shared"] = true;
    root.add(proxy);
    proxy.bind(skeleton, new Matrix4());
  }
}

/** A black body that is drawn in place of some meshes where only an outline counts. */
function standIn(shape: BufferGeometry, side: Side, src: readonly SkinnedMesh[]): SkinnedMesh {
  const proxy = shadowOfKind(new SkinnedMesh(shape, blackOf(side)));
  proxy.name = "silhueta";
  proxy.castShadow = true;
  proxy.visible = false;
  Object.assign(proxy.userData, { charProxy: true, src, noGhost: true, noRim: true });
  charSilhouettes.proxies.add(proxy);
  return proxy;
}

/** The same for a body that is one mesh already. */
export function standInFor(mesh: SkinnedMesh, outline: BufferGeometry): void {
  if (!charSilhouettes.on) return;
  const proxy = standIn(outline, FrontSide, [mesh]);
  flagsOf(proxy).sewn = true;
  mesh.parent?.add(proxy);
  proxy.bind(mesh.skeleton, new Matrix4());
}

const outlines = new WeakMap<BufferGeometry, BufferGeometry>();

/** A piece of clothing in few triangles. */
export function outlineOf(geometry: BufferGeometry): BufferGeometry {
  let outline = outlines.get(geometry);
  if (!outline) {
    outline = gather([{ geometry, offset: 0 }], CROWD_CELL);
    outlines.set(geometry, outline);
  }
  return outline;
}

const made = new Map<string, BufferGeometry>();

function silhouetteGeometry(parts: readonly SilhouettePart[]): BufferGeometry {
  const key = parts.map(({ geometry, offset }) => `${geometry.id}:${offset}`).join("|");
  let shape = made.get(key);
  if (!shape) {
    shape = gather(parts);
    made.set(key, shape);
  }
  return shape;
}

/** All vertices and triangles of some parts, in few bytes. */
function gather(parts: readonly Omit<SilhouettePart, "mesh">[], cell?: number): BufferGeometry {
  const count = parts.reduce((sum, { geometry }) => sum + geometry.getAttribute("position").count, 0);
  const positions = new Float32Array(3 * count);
  const normals = new Int16Array(3 * count);
  const joints = new Uint16Array(4 * count);
  const weights = new Uint8Array(4 * count);
  const index: number[] = [];
  let start = 0;
  for (const { geometry, offset } of parts) {
    const { position, normal, skinIndex, skinWeight } = geometry.attributes;
    for (let i = 0; i < position!.count; i++) {
      const at = start + i;
      for (let k = 0; k < 3; k++) {
        positions[3 * at + k] = position!.getComponent(i, k);
        normals[3 * at + k] = Math.round(32_767 * (normal?.getComponent(i, k) ?? 0));
      }
      for (let k = 0; k < 4; k++) {
        joints[4 * at + k] = skinIndex!.getComponent(i, k) + offset;
        weights[4 * at + k] = Math.round(255 * skinWeight!.getComponent(i, k));
      }
      balance(weights, 4 * at);
    }
    for (let i = 0; i < geometry.index!.count; i++) index.push(start + geometry.index!.getX(i));
    start += position!.count;
  }
  return simplifySkinned(positions, normals, joints, weights, index, cell);
}

/** Rounded weights must still add up to the whole: the heaviest takes what is missing. */
function balance(weights: Uint8Array, at: number): void {
  const sum = weights[at]! + weights[at + 1]! + weights[at + 2]! + weights[at + 3]!;
  if (!sum || sum === 255) return;
  const heaviest = at + strongest(weights, at);
  weights[heaviest] = weights[heaviest]! + 255 - sum;
}

/** Which of four weights is the largest; the first of equal ones. */
function strongest(weights: ArrayLike<number>, at: number): number {
  let best = 0;
  for (let k = 1; k < 4; k++) if (weights[at + k]! > weights[at + best]!) best = k;
  return best;
}

/** Corners of one cell that hang on the same bone become one, and what shrinks to a line is left out. */
export function simplifySkinned(
  positions: Float32Array,
  normals: Int16Array,
  joints: Uint16Array,
  weights: Uint8Array,
  index: readonly number[],
  size?: number,
): BufferGeometry {
  const count = positions.length / 3;
  const low = [Infinity, Infinity, Infinity];
  const high = [-Infinity, -Infinity, -Infinity];
  for (let i = 0; i < positions.length; i++) {
    low[i % 3] = Math.min(low[i % 3]!, positions[i]!);
    high[i % 3] = Math.max(high[i % 3]!, positions[i]!);
  }
  const cell = size ?? (Math.max(...high.map((top, k) => top - low[k]!)) / SIMPLIFY_GRID || 1);
  const cellAt = (i: number, k: number): number => Math.floor((positions[3 * i + k]! - low[k]!) / cell);
  const first = new Map<number, number>();
  const kept: number[] = [];
  const becomes = new Uint32Array(count);
  for (let i = 0; i < count; i++) {
    // A number for each place and bone: fewer than 128 cells to a side.
    const key =
      ((cellAt(i, 0) * 128 + cellAt(i, 1)) * 128 + cellAt(i, 2)) * 65_536 + joints[4 * i + strongest(weights, 4 * i)]!;
    let at = first.get(key);
    if (at === undefined) {
      at = kept.length;
      first.set(key, at);
      kept.push(i);
    }
    becomes[i] = at;
  }
  const faces: number[] = [];
  for (let i = 0; i < index.length; i += 3) {
    const [a, b, c] = [becomes[index[i]!]!, becomes[index[i + 1]!]!, becomes[index[i + 2]!]!];
    if (a !== b && b !== c && c !== a) faces.push(a, b, c);
  }
  const pick = <T extends Float32Array | Int16Array | Uint16Array | Uint8Array>(from: T, size: number): T => {
    const to = new (from.constructor as new (length: number) => T)(kept.length * size);
    kept.forEach((i, at) => {
      for (let k = 0; k < size; k++) to[size * at + k] = from[size * i + k]!;
    });
    return to;
  };
  const shape = new BufferGeometry();
  shape.setAttribute("position", new BufferAttribute(pick(positions, 3), 3));
  shape.setAttribute("normal", new BufferAttribute(pick(normals, 3), 3, true));
  shape.setAttribute("skinIndex", new BufferAttribute(pick(joints, 4), 4));
  shape.setAttribute("skinWeight", new BufferAttribute(pick(weights, 4), 4, true));
  const Numbers = kept.length > 65_535 ? Uint32Array : Uint16Array;
  shape.setIndex(new BufferAttribute(new Numbers(faces), 1));
  shape.userData["simples"] = { de: index.length / 3, para: faces.length / 3 };
  shape.computeBoundingSphere();
  return shape;
}

const topOf = (object: Object3D): Object3D => {
  let top = object;
  while (top.parent) top = top.parent;
  return top;
};

function seenUnder(object: Object3D, top: Object3D): boolean {
  for (let up: Object3D | null = object; up; up = up.parent) {
    if (up === top) return true;
    if (!up.visible) return false;
  }
  return false;
}

/** A silhouette tells the truth only while everything it stands for is worn as it was when it was made. */
export function silhouetteUsable(proxy: SkinnedMesh): boolean {
  const { parent } = proxy;
  if (!parent) return false;
  const { side } = proxy.material as Material;
  for (const mesh of (flagsOf(proxy).src ?? []) as SkinnedMesh[]) {
    if (!mesh.visible || !mesh.castShadow || flagsOf(mesh).realMat) return false;
    if (!castsOpaqueShadow(mesh.material)) return false;
    if (!flagsOf(mesh).sewn && (mesh.material as Material).side !== side) return false;
    if (!seenUnder(mesh, parent)) return false;
  }
  return true;
}

/** Shows the usable silhouettes in place of their bodies, until the pass restores `swap`. */
export function swapInSilhouettes(swap: VisibilitySwap, root: Object3D): void {
  if (!charSilhouettes.on) return;
  const { proxies } = charSilhouettes;
  const prune = perf.frame % 256 === 128;
  for (const mesh of proxies) {
    const proxy = mesh as SkinnedMesh;
    // Most people are out of sight, and hidden as a whole.
    if (!prune && !proxy.parent?.visible) continue;
    const top = topOf(proxy);
    if (prune && !(top as { isScene?: boolean }).isScene) proxies.delete(proxy);
    else if (top === root && proxy.parent?.visible && silhouetteUsable(proxy)) {
      swap.set(proxy, true);
      for (const source of flagsOf(proxy).src ?? []) swap.set(source, false);
    }
  }
}
