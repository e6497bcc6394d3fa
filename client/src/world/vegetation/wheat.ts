/** A sheaf of wheat: blades that stay, and ears that go with the harvest. */
import { type BufferGeometry, Color, MeshStandardMaterial, type Object3D, PlaneGeometry, SphereGeometry } from "three";
import { TAU } from "../../base/numbers";
import { makeRng } from "../../base/random";
import { mergeGeos } from "../../render/geometry/merge";
import type { MaterialSet } from "../../render/types";
import type { ResourceNode } from "../types";
import { makeInstanced, setInstance } from "./instancing";

export function wheatGeometry(): { stalk: BufferGeometry; ears: BufferGeometry } {
  const planes = Array.from({ length: 4 }, (_, k) => {
    const plane = new PlaneGeometry(1.1, 1.25).translate(0, 0.62, 0).rotateY((k * Math.PI) / 4);
    const normal = plane.getAttribute("normal");
    for (let i = 0; i < normal.count; i++) normal.setXYZ(i, 0, 1, 0);
    return plane;
  });
  const ears = Array.from({ length: 9 }, (_, k) => {
    const o = (k / 9) * TAU + 0.3 * (k % 2);
    const s = 0.12 + 0.1 * (k % 3);
    const ear = new SphereGeometry(0.045, 5, 4).scale(1, 3.4, 1);
    ear.rotateZ(0.3 * Math.cos(o)).rotateX(0.3 * Math.sin(o));
    return ear.translate(s * Math.cos(o), 1.12 + 0.05 * (k % 4), s * Math.sin(o));
  });
  return { stalk: mergeGeos(planes)!, ears: mergeGeos(ears)! };
}

const RIPE = new Color(2.2, 1.68, 0.6);

/** Draws sheaves and gives each node the handle of its ears. `turns` is the seed of the first sheaf's turn. */
export function placeSheaves(
  parent: Object3D,
  materials: MaterialSet,
  sheaves: readonly ResourceNode[],
  turns: number,
  castShadow: boolean,
): void {
  if (!sheaves.length) return;
  const { stalk, ears } = wheatGeometry();
  const straw = new MeshStandardMaterial({
    ...{ name: "varga_espiga", color: 0xc7a046, roughness: 0.75, emissive: 0x3a2808, emissiveIntensity: 0.5 },
  });
  const stalks = makeInstanced(stalk, materials.grass, sheaves.length, false);
  const heads = makeInstanced(ears, straw, sheaves.length, castShadow);
  for (const [i, sheaf] of sheaves.entries()) {
    const { x, y, z } = sheaf;
    const yaw = 6.28 * makeRng(turns + i)();
    const s = 1.05 + 0.08 * (i % 3);
    setInstance(stalks, x, y - 0.03, z, yaw, s, s, RIPE);
    sheaf.flower = heads;
    sheaf.flowerI = setInstance(heads, x, y - 0.03, z, yaw, s);
  }
  for (const mesh of [stalks, heads]) {
    mesh.instanceMatrix.needsUpdate = true;
    mesh.computeBoundingSphere();
    mesh.boundingSphere!.radius += 2;
    parent.add(mesh);
  }
}
