import { type Bone, BufferGeometry } from "three";
import type { ModelOpts, Proportions } from "../types";
import { humanoidMesh } from "./mesh";

/**
 * Sculpting a person takes milliseconds, and a band of goblins is the same goblin many times over: whoever looks alike
 * wears one shape. It is freed when the last of them disposes of it.
 */
const shapes = new Map<string, BufferGeometry>();

class SharedShape extends BufferGeometry {
  wearers = 0;
  key = "";

  override dispose(): void {
    if (--this.wearers > 0) return;
    shapes.delete(this.key);
    super.dispose();
  }
}

/** The shape of somebody of this look. Each call wants one `dispose`. */
export function personShape(P: Proportions, opts: ModelOpts, bones: readonly Bone[]): BufferGeometry {
  const key = JSON.stringify([P, { ...opts, scale: 1 }]);
  let shape = shapes.get(key) as SharedShape | undefined;
  if (!shape) {
    const sculpted = humanoidMesh(P, opts, bones);
    shape = new SharedShape();
    shape.key = key;
    for (const [name, attribute] of Object.entries(sculpted.attributes)) shape.setAttribute(name, attribute);
    shape.setIndex(sculpted.index);
    shape.boundingBox = sculpted.boundingBox;
    shape.boundingSphere = sculpted.boundingSphere;
    shape.userData = sculpted.userData;
    shapes.set(key, shape);
  }
  shape.wearers++;
  return shape;
}
