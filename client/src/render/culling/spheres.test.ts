/*
 * Checks groupSphere on an instanced mesh and a plain mesh that share one geometry and stand
 * thousands of metres from the origin.
 */
import { BoxGeometry, Group, InstancedMesh, Matrix4, Mesh, MeshBasicMaterial } from "three";
import { expect, test } from "vitest";
import { groupSphere } from "./spheres";

test("a group far out is bounded where its copies stand, not where their shape was drawn", () => {
  const group = new Group();
  const shape = new BoxGeometry(2, 2, 2);
  const trees = new InstancedMesh(shape, new MeshBasicMaterial(), 2);
  for (const i of [0, 1]) trees.setMatrixAt(i, new Matrix4().makeTranslation(-6000 + 10 * i, 0, 5));
  const rock = new Mesh(shape);
  rock.position.set(-5995, 0, 5);
  group.add(trees, rock);
  const { off, r } = groupSphere(group);
  expect([off.x, off.z]).toEqual([-5995, 5]);
  // The joint box spans x -6001 to -5989, so half its diagonal is about 6.2, plus the margin of 1.
  expect(r).toBeLessThan(9);
});
