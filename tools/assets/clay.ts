import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { type BufferAttribute, Color, type Mesh, type MeshStandardMaterial, type Object3D, Vector3 } from "three";
import { applyTint } from "../../client/src/combat/creature/tint";
import { MONSTERS } from "../../client/src/data/creatures/index";
import { modelBodies } from "../../client/src/game/bodies";
import { makeMonsterModel, makeWeapon } from "../../client/src/models/models";
import { initBareModels, live } from "../../client/src/models/testing";

/** Numbers for each corner: position, colour, and metalness, roughness and glow. See clay.py. */
const ROW = 9;

const _point = new Vector3();
const _color = new Color();

/** All triangles of a body or weapon as it stands now, for Blender. */
function corners(root: Object3D, keep: (mesh: Mesh) => boolean): Float32Array {
  const rows: number[] = [];
  root.updateMatrixWorld(true);
  root.traverse((object) => {
    const mesh = object as Mesh;
    if (!mesh.isMesh || mesh.name === "shadow" || !mesh.visible || !keep(mesh)) return;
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

/** Hands the game's own weapons and animals to Blender. */
export class ClayShop {
  private readonly folder: string;

  constructor(folder: string) {
    this.folder = folder;
    initBareModels();
  }

  private write(name: string, rows: Float32Array): string {
    if (rows.length < ROW * 3) throw new Error(`"${name}" has no form of its own`);
    const path = join(this.folder, `${name}.clay`);
    writeFileSync(path, rows);
    return path;
  }

  weapon(kind: string): string {
    return this.write(
      `weapon_${kind}`,
      corners(makeWeapon(kind), () => true),
    );
  }

  /** Head and shoulders: what lies behind `behind` (a share of the length) is cut away. */
  animal(type: string, cut: Cut, key = MONSTERS[type]!.model, name = type): string {
    const model = makeMonsterModel(key, 1, type);
    applyTint(model, MONSTERS[type]!, modelBodies);
    live(model, {}, 0.5);
    const rows = corners(model.root, () => true);
    return this.write(`animal_${name}`, bust(rows, cut));
  }
}

/** What is cut away from an animal: shares of its length from behind, and of its height from below. */
export interface Cut {
  behind: number;
  below: number;
}

/** Keeps the triangles of the front upper part. Animals look toward +z. */
function bust(rows: Float32Array, { behind, below }: Cut): Float32Array {
  const low = [Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY];
  const high = [Number.NEGATIVE_INFINITY, Number.NEGATIVE_INFINITY, Number.NEGATIVE_INFINITY];
  for (let i = 0; i < rows.length; i += ROW) {
    for (let k = 0; k < 3; k++) {
      low[k] = Math.min(low[k]!, rows[i + k]!);
      high[k] = Math.max(high[k]!, rows[i + k]!);
    }
  }
  const z = low[2]! + (high[2]! - low[2]!) * behind;
  const y = low[1]! + (high[1]! - low[1]!) * below;
  const kept: number[] = [];
  for (let i = 0; i < rows.length; i += ROW * 3) {
    const middle = (k: number): number => (rows[i + k]! + rows[i + ROW + k]! + rows[i + 2 * ROW + k]!) / 3;
    if (middle(2) >= z && middle(1) >= y) kept.push(...rows.subarray(i, i + ROW * 3));
  }
  return Float32Array.from(kept);
}
