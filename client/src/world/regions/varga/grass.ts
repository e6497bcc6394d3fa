/** The grass of the steppe: one instanced mesh for each piece of ground. */
import { Color, InstancedBufferAttribute, InstancedMesh, Sphere, Vector3 } from "three";
import { clamp } from "../../../base/numbers";
import { flagsOf } from "../../../render/flags";
import { gusts } from "../../../render/materials/gusts";
import type { CollisionGrid } from "../../rules/collision";
import { distTo } from "../../terrain/regions/shared";
import { VARGA } from "../../terrain/regions/varga";
import type { GroundPoint } from "../../types";
import { steppeGrass } from "../../vegetation/growth";
import { VEG_CELL } from "../../vegetation/instancing";
import { steppeGrassGeometry } from "../../vegetation/sheet-plants";
import type { Site } from "../site";
import { type GrassPatch, MEADOW, scatterSteppeGrass, TUFT } from "./scatter";

/** One piece of ground, and the mesh that waits for its tufts. */
interface Patch extends GrassPatch {
  mesh: InstancedMesh;
}

/** Metres from the hero to the middle of a patch: within the first he may see it, beyond the second nobody draws it. */
const SEEN = 60;
const DRAWN = 120;

const _color = new Color();

/** How far the ground of a patch may rise above the points at which it was measured, with the tufts on it; metres. */
const TALL = 4;

/**
 * Adds the steppe's grass. A patch grows when the hero comes near: most of the steppe is never walked on. Answers what is
 * to be called with his place in every frame.
 */
export function placeSteppeGrass({ grp, M, quality, drawn, world }: Site): (hero: GroundPoint) => void {
  if (quality === "baixo") return () => {};
  const shape = steppeGrassGeometry();
  const blades = gusts(M.flora.clone());
  blades.name = "open grass steppe";
  // With a colour from the start, even if it is nobody's: the program for it is made before the first patch grows.
  const noColors = new InstancedBufferAttribute(new Float32Array(3), 3);
  const patches: Patch[] = [];
  const first = (v: number): number => Math.floor((v - MEADOW) / VEG_CELL) * VEG_CELL;
  for (let x = first(VARGA.cx); x < VARGA.cx + MEADOW; x += VEG_CELL)
    for (let z = first(VARGA.cz); z < VARGA.cz + MEADOW; z += VEG_CELL) {
      const mesh = new InstancedMesh(shape, blades, 0);
      mesh.instanceColor = noColors;
      mesh.boundingSphere = around(x, z, drawn);
      mesh.receiveShadow = true;
      mesh.name = "varga:capim";
      flagsOf(mesh).small = true;
      grp.add(mesh);
      patches.push({ x, z, side: VEG_CELL, mesh });
    }
  return (hero) =>
    growAround(hero, patches, (patch) => {
      const tufts = scatterSteppeGrass(patch, quality, drawn);
      return besideThings(tufts, world.grid);
    });
}

/** The tufts that no stone has crushed. */
function besideThings(tufts: Float32Array, grid: CollisionGrid): Float32Array {
  let end = 0;
  for (let row = 0; row < tufts.length; row += TUFT) {
    const [x, z] = [tufts[row]!, tufts[row + 2]!];
    if (grid.covered(x, z, 0.15) || grid.any(x, z, 0.05)) continue;
    tufts.copyWithin(end, row, row + TUFT);
    end += TUFT;
  }
  return tufts.subarray(0, end);
}

const inMeadow = (v: number, middle: number): number => clamp(v, middle - MEADOW, middle + MEADOW);

/** The sphere that holds whatever may grow on the patch whose corner is given. */
function around(x: number, z: number, drawn: Site["drawn"]): Sphere {
  let [low, high] = [Infinity, -Infinity];
  for (let i = 0; i <= 4; i++)
    for (let k = 0; k <= 4; k++) {
      const y = drawn(inMeadow(x + (i / 4) * VEG_CELL, VARGA.cx), inMeadow(z + (k / 4) * VEG_CELL, VARGA.cz));
      low = Math.min(low, y);
      high = Math.max(high, y);
    }
  const middle = new Vector3(x + VEG_CELL / 2, (low + high) / 2, z + VEG_CELL / 2);
  return new Sphere(middle, Math.hypot(0.71 * VEG_CELL, (high - low) / 2 + TALL));
}

/** What the hero may see grows at once, what comes into reach one patch a frame. */
function growAround(hero: GroundPoint, patches: Patch[], tuftsOf: (patch: Patch) => Float32Array): void {
  for (;;) {
    let next = -1;
    let near = DRAWN;
    for (let i = 0; i < patches.length; i++) {
      const d = distTo(hero.x, hero.z, patches[i]!.mesh.boundingSphere!.center);
      if (d < near) [next, near] = [i, d];
    }
    if (next < 0) return;
    const patch = patches[next]!;
    grow(patch.mesh, tuftsOf(patch));
    patches.splice(next, 1);
    if (near > SEEN) return;
  }
}

function grow(mesh: InstancedMesh, tufts: Float32Array): void {
  const count = tufts.length / TUFT;
  const matrices = new Float32Array(16 * count);
  const colors = new Float32Array(3 * count);
  for (let n = 0; n < count; n++) {
    writeTuft(matrices, 16 * n, tufts, TUFT * n);
    writeColor(colors, 3 * n, tufts, TUFT * n);
  }
  mesh.instanceMatrix = new InstancedBufferAttribute(matrices, 16);
  mesh.instanceColor = new InstancedBufferAttribute(colors, 3);
  mesh.count = count;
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
  matrix[at + 13] = tufts[row + 1]! - 0.05;
  matrix[at + 14] = tufts[row + 2]!;
  matrix[at + 15] = 1;
}

function writeColor(colors: Float32Array, at: number, tufts: Float32Array, row: number): void {
  steppeGrass(_color, tufts[row]!, tufts[row + 2]!, 0.5 * tufts[row + 6]!)
    .multiplyScalar(tufts[row + 7]!)
    .toArray(colors, at);
}
