import { DynamicDrawUsage, InstancedMesh, type Mesh, type Object3D, type Scene } from "three";
import { flagsOf } from "../../render/flags";
import { modelKit } from "../shared";

/** More bodies than these keep a disc of their own. */
const MOST = 96;

/**
 * Draws the soft patches under all bodies of a scene in one call. The answer gathers them: call it in every frame when
 * bodies have their places.
 */
export function gatherDiscs(scene: Scene): () => void {
  const { shadowPlane, shadowMaterial } = modelKit();
  const field = new InstancedMesh(shadowPlane, shadowMaterial, MOST);
  field.name = "shadows";
  field.instanceMatrix.setUsage(DynamicDrawUsage);
  field.count = 0;
  field.frustumCulled = false;
  field.renderOrder = 1;
  Object.assign(flagsOf(field), { moves: true, small: true, noAO: true });
  scene.add(field);
  const matrices = field.instanceMatrix.array;
  return () => {
    let n = 0;
    for (const body of scene.children) {
      const disc: Mesh | undefined = body.userData["disc"];
      if (!disc) continue;
      disc.visible = n >= MOST;
      if (!body.visible || disc.visible) continue;
      // Nobody else works out the matrix of what is not drawn.
      disc.matrixWorld.multiplyMatrices(body.matrixWorld, disc.matrix).toArray(matrices, 16 * n);
      n++;
    }
    field.count = n;
    field.visible = n > 0;
    field.instanceMatrix.needsUpdate = n > 0;
  };
}

/** Lets a body's disc be found by whoever draws them all. */
export function tellDisc(disc: Mesh): Mesh {
  disc.updateMatrix();
  disc.addEventListener("added", ({ target }) => {
    const body: Object3D | null = target.parent;
    if (body) body.userData["disc"] = disc;
  });
  return disc;
}
