import type { Object3D, SkinnedMesh } from "three";
import { flagsOf } from "../flags";
import { holdBones } from "./quick-bones";

/** Takes a body that lies where it fell out of the frame's work, or back into it. It is drawn as ever. */
export function holdStill(body: Object3D, still: boolean): void {
  if (still) {
    body.updateWorldMatrix(true, false);
    body.updateMatrixWorld(true);
  }
  flagsOf(body).still = still;
  body.traverse((object) => {
    const { isSkinnedMesh, skeleton } = object as SkinnedMesh;
    if (isSkinnedMesh) holdBones(skeleton, still);
  });
}
