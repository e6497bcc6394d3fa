/*
 * Checks that instanced meshes from several culling cells are drawn through two shared batches,
 * one for the picture and one for the shadow map. Each test plants bushes along x and points a
 * camera down at them, which updates the frustum, then the cells, then the batches. Batched
 * positions are read back from the copied instance matrices.
 */
import {
  BoxGeometry,
  Group,
  InstancedBufferAttribute,
  InstancedMesh,
  Matrix4,
  MeshStandardMaterial,
  PerspectiveCamera,
  Sphere,
  Vector3,
} from "three";
import { expect, test } from "vitest";
import { updateCullFrustum } from "./frustum";
import { leaveCells, returnToCells, updateBatches, updateShadowBatches } from "./instanced-batches";
import { forgetCells, groupIntoCells, updateCells } from "./statics";
import { VisibilitySwap } from "./visibility-swap";

const bush = new BoxGeometry(1, 1, 1);
const leaves = new MeshStandardMaterial();

/** Bushes along the x axis, each place a mesh of its own. */
function plant(places: readonly number[][], painted = false) {
  const land = new Group();
  const meshes = places.map((xs) => {
    const mesh = new InstancedMesh(bush, leaves, xs.length);
    xs.forEach((x, i) => void mesh.setMatrixAt(i, new Matrix4().makeTranslation(x, 0, 0)));
    if (painted) mesh.instanceColor = new InstancedBufferAttribute(new Float32Array(3 * Math.max(1, xs.length)), 3);
    if (!xs.length) mesh.boundingSphere = new Sphere(new Vector3(48, 0, 0), 1); // something may grow there
    mesh.castShadow = true;
    // Batching accepts only meshes whose world matrix is the identity, so the places live in the
    // instance matrices.
    mesh.matrixAutoUpdate = false;
    land.add(mesh);
    return mesh;
  });
  const cells: Group[] = [];
  groupIntoCells(land, land.children, new Set(), cells);
  // The planted meshes now sit in cell groups; those directly under the land are the batches, the
  // picture's added before the shadows'.
  const [seen, shade] = land.children.filter((child): child is InstancedMesh => child instanceof InstancedMesh);
  return { land, meshes, cells, seen: seen!, shade: shade! };
}

/** Looks down on a place from ten metres. */
function look(x: number): void {
  const camera = new PerspectiveCamera(90, 1, 0.1, 20);
  camera.position.set(x, 10, 0);
  camera.lookAt(x, 0, 0);
  updateCullFrustum(camera);
  updateCells(x, 0, 0);
  updateBatches();
}

/**
 * Reads no further than the count, because room grows in powers of two: 5 bushes get 8 slots.
 */
const placesOf = ({ instanceMatrix, count }: InstancedMesh): number[] =>
  Array.from({ length: count }, (_, i) => instanceMatrix.array[16 * i + 12]!);

test("equal bushes of the cells in sight are drawn as one, and follow what the game does with each", () => {
  const { meshes, cells, seen } = plant([[46, 47], [49, 50, 51], [500]]);
  look(48);
  expect([seen.visible, placesOf(seen)]).toEqual([true, [46, 47, 49, 50, 51]]);
  expect(meshes.map(({ visible, layers }) => [visible, layers.mask])).toEqual(meshes.map(() => [true, 0]));

  meshes[1]!.setMatrixAt(0, new Matrix4().makeTranslation(49, -9, 0));
  meshes[1]!.instanceMatrix.needsUpdate = true;
  meshes[0]!.visible = false;
  look(48);
  expect([placesOf(seen), seen.instanceMatrix.array[13]]).toEqual([[49, 50, 51], -9]);

  look(500);
  expect(placesOf(seen)).toEqual([500]);
  look(300);
  expect(seen.visible).toBe(false);

  forgetCells(cells);
  look(48);
  expect(seen.visible).toBe(false);
});

test("an empty place with a colour left does not burst a batch that is full", () => {
  // Four bushes exactly fill 4 slots, or 12 colour numbers. The empty mesh still has 3, and
  // copying them to offset 12 would throw, so meshes without instances are skipped.
  const { seen } = plant([[46, 47], [49, 50], []], true);
  look(48);
  expect(placesOf(seen)).toEqual([46, 47, 49, 50]);
});

test("shadows are gathered by themselves, for one pass, as far as the light's map reaches", () => {
  const { seen, shade } = plant([[46], [50], [70]]);
  look(48);
  const swap = new VisibilitySwap();
  // The bush at 70 is 22 m from the beam's axis, beyond the reach of 5 plus its radius; the others
  // are 2 m off.
  updateShadowBatches(swap, { from: new Vector3(48, 30, 0), along: new Vector3(0, -1, 0), reach: 5 });
  expect([seen.visible, shade.visible, placesOf(shade)]).toEqual([false, true, [46, 50]]);
  swap.restore();
  expect([seen.visible, shade.visible]).toEqual([true, false]);
});

test("while a frame is drawn nobody looks at the bushes of a cell, and its other things stay", () => {
  const { meshes, cells } = plant([[46], [49]]);
  const cell = cells.find(({ children }) => children.includes(meshes[0]!))!;
  const stone = new Group();
  cell.add(stone);
  look(48);
  leaveCells();
  expect(cell.children).toEqual([stone]);
  returnToCells();
  expect(cell.children).toEqual([meshes[0], stone]);
  // Two children become one, and this change of count makes the next leave pick the others anew
  // instead of reusing the list with the stone.
  cell.remove(stone);
  leaveCells();
  expect(cell.children).toEqual([]);
  returnToCells();
});
