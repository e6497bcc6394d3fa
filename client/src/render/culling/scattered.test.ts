/*
 * Checks that a mesh of scattered pieces passes the frustum test only where one of its pieces can
 * be seen, not where the camera looks into a gap between them. Each test asks from several x
 * positions, changes the mesh's origin and asks again.
 */
import { BoxGeometry, Frustum, Group, InstancedMesh, Matrix4, MeshBasicMaterial, PerspectiveCamera } from "three";
import { expect, test } from "vitest";
import { recentreFarMeshes } from "../../world/frost";
import { MeshBatcher } from "../geometry/mesh-batcher";
import { drawWhereSeen, roomOfEach } from "./scattered";

const look = (x: number): Frustum => {
  const camera = new PerspectiveCamera(60, 1, 0.1, 30);
  camera.position.set(x, 10, 0);
  camera.lookAt(x, 0, 0);
  camera.updateMatrixWorld();
  return new Frustum().setFromProjectionMatrix(
    new Matrix4().multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse),
  );
};

test("boulders all over a valley are drawn where one of them can be seen, also when their land has been moved", () => {
  const land = new Group();
  const boulders = new InstancedMesh(new BoxGeometry(2, 2, 2), new MeshBasicMaterial(), 3);
  [-80, 0, 84].forEach((x, i) => void boulders.setMatrixAt(i, new Matrix4().makeTranslation(x, 0, 0)));
  land.add(boulders);
  drawWhereSeen(boulders, roomOfEach(boulders));
  land.updateMatrixWorld(true);
  const seenFrom = (...xs: number[]) => xs.map((x) => boulders.intersectsFrustum(look(x)));
  // From 78 the view reaches about 5.8 m aside at ground level; the boulder at 84 is 6 m off and
  // still counts because of its radius.
  expect(seenFrom(-80, -40, 0, 40, 78, 120)).toEqual([true, false, true, false, true, false]);
  land.position.x = 40;
  // The changed world matrix makes the next query work out the places again.
  land.updateMatrixWorld(true);
  expect(seenFrom(-80, -40, 0, 40)).toEqual([false, true, false, true]);
});

test("pieces that were merged far in the east are seen where they stand, also with an origin of their own", () => {
  const land = new Group();
  const batcher = new MeshBatcher();
  for (const x of [7460, 7540]) batcher.put(new BoxGeometry(2, 2, 2), "ice", x, 0, 0);
  const { ice } = batcher.flush(land, { ice: new MeshBasicMaterial() });
  const seenFrom = (...xs: number[]) => xs.map((x) => ice!.intersectsFrustum(look(x)));
  expect(seenFrom(7460, 7500, 7540)).toEqual([true, false, true]);
  // The position becomes 7500, so the pieces must shift by -7500 along with the shape; otherwise
  // the one at 7460 would be sought at 14960.
  recentreFarMeshes(land);
  land.updateMatrixWorld(true);
  expect(ice!.position.x).toBeCloseTo(7500);
  expect(seenFrom(7460, 7500, 7540)).toEqual([true, false, true]);
});
