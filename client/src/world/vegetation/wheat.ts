/** A sheaf of wheat: blades that stay, and ears that go with the harvest. */
import {
  type BufferGeometry,
  Color,
  MeshStandardMaterial,
  type Object3D,
  PlaneGeometry,
  SphereGeometry,
  Vector3,
} from "three";
import { makeRng } from "../../base/random";
import { mergeGeos } from "../../render/geometry/merge";
import { tubeGeometry } from "../../render/geometry/shapes";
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
  const ears = Array.from({ length: 11 }, (_, k) => {
    const a = 2.4 * k;
    const [foot, far, high] = [0.03 * (k % 4), 0.1 + 0.11 * (k % 4), 0.92 + 0.09 * ((3 * k) % 5)];
    const at = (out: number, y: number): Vector3 => new Vector3(out * Math.cos(a), y, out * Math.sin(a));
    // Heavy with corn, they nod outward on their stems.
    const ear = new SphereGeometry(0.03, 4, 4)
      .scale(1, 3.6, 1)
      .rotateX(0.5)
      .rotateY(0.5 * Math.PI - a);
    const stem = tubeGeometry([at(foot, 0), at(far, high)], 0.008, 0.008, 3);
    return mergeGeos([stem, ear.translate(1.12 * far * Math.cos(a), high + 0.07, 1.12 * far * Math.sin(a))])!;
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
