/** The grass of the steppe: one instanced mesh for each piece of ground. */
import {
  type BufferGeometry,
  InstancedBufferAttribute,
  InstancedMesh,
  type Object3D,
  PlaneGeometry,
  Sphere,
  Vector3,
} from "three";
import { fbm } from "../../../base/noise";
import { lerp, smoothstep } from "../../../base/numbers";
import { flagsOf } from "../../../render/flags";
import { mergeGeos } from "../../../render/geometry/merge";
import { gusts } from "../../../render/materials/gusts";
import type { MaterialSet } from "../../../render/types";
import { distTo } from "../../terrain/regions/shared";
import { VARGA } from "../../terrain/regions/varga";
import type { GroundPoint } from "../../types";
import { VEG_CELL } from "../../vegetation/instancing";
import { TUFT } from "./scatter";

function tuftGeometry(): BufferGeometry {
  const planes = Array.from({ length: 4 }, (_, k) => {
    const plane = new PlaneGeometry(1.05, 1)
      .translate(0, 0.5, 0)
      .rotateX(-0.42)
      .rotateY((k * Math.PI) / 2 + 0.4);
    const normal = plane.getAttribute("normal");
    for (let i = 0; i < normal.count; i++) normal.setXYZ(i, 0, 1, 0);
    return plane;
  });
  return mergeGeos(planes)!;
}

/** The tufts of one piece of ground: rows of the table that `scatterSteppeGrass` writes. */
interface Patch {
  mesh: InstancedMesh;
  rows: number[];
  low: number;
  high: number;
}

/** Metres from the hero to the middle of a patch: within the first he may see it, beyond the second nobody draws it. */
const SEEN = 60;
const DRAWN = 120;

/**
 * Adds the steppe's grass. A patch grows when the hero comes near: most of the steppe is never walked on. Answers what is
 * to be called with his place in every frame.
 */
export function placeSteppeGrass(
  group: Object3D,
  materials: MaterialSet,
  tufts: Float32Array,
): (hero: GroundPoint) => void {
  const shape = tuftGeometry();
  const blades = gusts(materials.grass.clone());
  blades.name = "open grass steppe";
  // With a colour from the start, even if it is nobody's: the program for it is made before the first patch grows.
  const noColors = new InstancedBufferAttribute(new Float32Array(3), 3);
  const patches = intoPatches(tufts, () => {
    const mesh = new InstancedMesh(shape, blades, 0);
    mesh.instanceColor = noColors;
    return mesh;
  });
  for (const { mesh, rows, low, high } of patches) {
    const middle = (v: number): number => (Math.floor(v / VEG_CELL) + 0.5) * VEG_CELL;
    const centre = new Vector3(middle(tufts[rows[0]!]!), (low + high) / 2, middle(tufts[rows[0]! + 2]!));
    mesh.boundingSphere = new Sphere(centre, Math.hypot(0.71 * VEG_CELL, (high - low) / 2) + 2);
    mesh.receiveShadow = true;
    mesh.name = "varga:capim";
    flagsOf(mesh).small = true;
    group.add(mesh);
  }
  return (hero) => growAround(hero, patches, tufts);
}

function intoPatches(tufts: Float32Array, makeMesh: () => InstancedMesh): Patch[] {
  const patches = new Map<number, Patch>();
  for (let i = 0; i < tufts.length; i += TUFT) {
    const key = Math.floor(tufts[i]! / VEG_CELL) * 1000 + Math.floor(tufts[i + 2]! / VEG_CELL);
    let patch = patches.get(key);
    if (!patch) {
      patch = { mesh: makeMesh(), rows: [], low: Infinity, high: -Infinity };
      patches.set(key, patch);
    }
    patch.rows.push(i);
    const y = tufts[i + 1]!;
    if (y < patch.low) patch.low = y;
    if (y > patch.high) patch.high = y;
  }
  return [...patches.values()];
}

/** What the hero may see grows at once, what comes into reach one patch a frame. */
function growAround(hero: GroundPoint, patches: Patch[], tufts: Float32Array): void {
  for (;;) {
    let next = -1;
    let near = DRAWN;
    for (let i = 0; i < patches.length; i++) {
      const d = distTo(hero.x, hero.z, patches[i]!.mesh.boundingSphere!.center);
      if (d < near) [next, near] = [i, d];
    }
    if (next < 0) return;
    grow(patches[next]!, tufts);
    patches.splice(next, 1);
    if (near > SEEN) return;
  }
}

function grow({ mesh, rows }: Patch, tufts: Float32Array): void {
  const matrices = new Float32Array(16 * rows.length);
  const colors = new Float32Array(3 * rows.length);
  for (let n = 0; n < rows.length; n++) {
    writeTuft(matrices, 16 * n, tufts, rows[n]!);
    writeColor(colors, 3 * n, tufts, rows[n]!);
  }
  mesh.instanceMatrix = new InstancedBufferAttribute(matrices, 16);
  mesh.instanceColor = new InstancedBufferAttribute(colors, 3);
  mesh.count = rows.length;
}

/** Turned about its foot, which stands a little in the ground. */
function writeTuft(matrix: Float32Array, at: number, tufts: Float32Array, row: number): void {
  const size = tufts[row + 3]!;
  const c = size * Math.cos(tufts[row + 5]!);
  const s = size * Math.sin(tufts[row + 5]!);
  matrix[at] = c;
  matrix[at + 2] = -s;
  matrix[at + 5] = size * tufts[row + 4]!;
  matrix[at + 8] = s;
  matrix[at + 10] = c;
  matrix[at + 12] = tufts[row]!;
  matrix[at + 13] = tufts[row + 1]! - 0.06;
  matrix[at + 14] = tufts[row + 2]!;
  matrix[at + 15] = 1;
}

/** Gold in wide stretches, green between them. */
function writeColor(colors: Float32Array, at: number, tufts: Float32Array, row: number): void {
  const x = tufts[row]! - VARGA.cx;
  const z = tufts[row + 2]!;
  const gold = smoothstep(0.3, 0.72, fbm(0.012 * x + 3, 0.012 * z - 5, 2) + 0.25 * tufts[row + 6]!);
  const light = tufts[row + 7]!;
  colors[at] = lerp(1.05, 2.05, gold) * light;
  colors[at + 1] = lerp(1.12, 1.62, gold) * light;
  colors[at + 2] = lerp(0.78, 0.62, gold) * light;
}
