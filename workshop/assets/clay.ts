import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { type BufferAttribute, Color, type Mesh, type MeshStandardMaterial, type Object3D, Vector3 } from "three";
import { MONSTERS } from "../../client/src/data/creatures/index";
import { makeWeapon } from "../../client/src/models/models";
import { initBareModels } from "../../client/src/models/testing";
import { SKIN_ROW, type Skin, shippedAnimal, shippedWeapon } from "./shipped-shapes";

/** Numbers for each corner of a shape made in code: position, colour, and metalness, roughness and glow. See clay.py. */
const ROW = 9;

const _point = new Vector3();
const _color = new Color();

function corners(root: Object3D): Float32Array {
  const rows: number[] = [];
  root.updateMatrixWorld(true);
  root.traverse((object) => {
    const mesh = object as Mesh;
    if (!mesh.isMesh || !mesh.visible) return;
    const { geometry } = mesh;
    const color = geometry.getAttribute("color") as BufferAttribute | undefined;
    const gloss = geometry.getAttribute("pbr") as BufferAttribute | undefined;
    const own = (mesh.material as MeshStandardMaterial).color;
    const count = geometry.index?.count ?? geometry.getAttribute("position").count;
    for (let k = 0; k < count; k++) {
      const i = geometry.index?.getX(k) ?? k;
      mesh.getVertexPosition(i, _point).applyMatrix4(mesh.matrixWorld);
      _color.setRGB(1, 1, 1);
      if (color) _color.fromBufferAttribute(color, i);
      if (own) _color.multiply(own);
      rows.push(_point.x, _point.y, _point.z, _color.r, _color.g, _color.b);
      rows.push(gloss?.getX(i) ?? 0, gloss?.getY(i) ?? 0.7, gloss?.getZ(i) ?? 0);
    }
  });
  return Float32Array.from(rows);
}

/** Whatever is rendered by a file's name must be made before: see `ClayShop.make`. */
type Maker = () => Promise<void>;

/**
 * Hands the game's weapons and animals to Blender: those of the shipped files, and in the game's own shape what has none.
 * Recipes name them first; only what is wanted is made.
 */
export class ClayShop {
  private readonly folder: string;
  private readonly assets: string;
  private readonly makers = new Map<string, Maker>();

  constructor(folder: string, assets: string) {
    this.folder = folder;
    this.assets = assets;
    initBareModels();
  }

  private order(name: string, make: (path: string) => Promise<void>): string {
    const path = join(this.folder, `${name}.clay`);
    this.makers.set(path, () => make(path));
    return path;
  }

  weapon(kind: string): string {
    return this.order(`weapon_${kind}`, async (path) => {
      const skins = await shippedWeapon(this.assets, kind);
      if (skins) writeSkins(path, skins);
      else writeClay(path, corners(makeWeapon(kind)));
    });
  }

  /** Head and shoulders: what lies behind and below is cut away. */
  animal(type: string, cut: Cut, key = MONSTERS[type]!.model, name = type): string {
    return this.order(`animal_${name}`, async (path) => {
      const skins = await shippedAnimal(this.assets, key, type);
      if (!skins) throw new Error(`there is no file of "${key}"`);
      writeSkins(path, bust(skins, cut));
    });
  }

  /** Makes what some recipes are given. */
  async make(args: readonly unknown[]): Promise<void> {
    for (const path of new Set(args)) await this.makers.get(path as string)?.();
  }
}

function writeClay(path: string, rows: Float32Array): void {
  if (rows.length < ROW * 3) throw new Error(`"${path}" has no form of its own`);
  writeFileSync(path, rows);
}

/** Writes corners, and beside them what they wear: pictures by file, material by material. */
function writeSkins(path: string, skins: readonly Skin[]): void {
  const files = new Map<Buffer, string>();
  const fileOf = (picture: Buffer | undefined): string | undefined => {
    if (!picture) return undefined;
    const known = files.get(picture) ?? `${path}.${files.size}.png`;
    if (!files.has(picture)) writeFileSync(known, picture);
    files.set(picture, known);
    return known;
  };
  const parts = skins.map(({ rows, stuff }) => ({
    corners: rows.length / SKIN_ROW,
    ...stuff,
    colour: fileOf(stuff.colour),
    relief: fileOf(stuff.relief),
    surface: fileOf(stuff.surface),
    glow: fileOf(stuff.glow),
  }));
  writeFileSync(path, Float32Array.from(skins.flatMap(({ rows }) => rows)));
  writeFileSync(`${path}.json`, JSON.stringify(parts));
}

/** What is cut away from an animal: shares of its length from behind, and of its height from below. */
export interface Cut {
  behind: number;
  below: number;
}

/** The front upper part. Animals look toward +z. */
function bust(skins: readonly Skin[], { behind, below }: Cut): Skin[] {
  const low = [Infinity, Infinity, Infinity];
  const high = [-Infinity, -Infinity, -Infinity];
  for (const { rows } of skins)
    for (let i = 0; i < rows.length; i += SKIN_ROW)
      for (let k = 0; k < 3; k++) {
        low[k] = Math.min(low[k]!, rows[i + k]!);
        high[k] = Math.max(high[k]!, rows[i + k]!);
      }
  const at = (axis: number, share: number): number => low[axis]! + (high[axis]! - low[axis]!) * share;
  return skins
    .map(({ rows, stuff }) => ({ rows: cutAt(cutAt(rows, 2, at(2, behind)), 1, at(1, below)), stuff }))
    .filter(({ rows }) => rows.length);
}

/** Keeps what lies beyond a place on an axis. Triangles across it are cut clean. */
function cutAt(rows: readonly number[], axis: number, from: number): number[] {
  const kept: number[] = [];
  for (let i = 0; i < rows.length; i += 3 * SKIN_ROW) {
    const corner = [0, 1, 2].map((k) => rows.slice(i + k * SKIN_ROW, i + (k + 1) * SKIN_ROW));
    const left: number[][] = [];
    for (const [k, a] of corner.entries()) {
      const b = corner[(k + 1) % 3]!;
      const [here, next] = [a[axis]! - from, b[axis]! - from];
      if (here >= 0) left.push(a);
      if (here * next < 0) left.push(a.map((value, n) => value + ((b[n]! - value) * here) / (here - next)));
    }
    for (let k = 2; k < left.length; k++) kept.push(...left[0]!, ...left[k - 1]!, ...left[k]!);
  }
  return kept;
}
