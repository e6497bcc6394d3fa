import type { Object3D } from "three";

/** Changes of visibility that last for one drawing pass. Always restored in a `finally`. */
export class VisibilitySwap {
  private objects: Object3D[] = [];
  private before: boolean[] = [];

  get size(): number {
    return this.objects.length;
  }

  set(object: Object3D, visible: boolean): void {
    if (object.visible === visible) return;
    this.objects.push(object);
    this.before.push(object.visible);
    object.visible = visible;
  }

  restore(): void {
    // Backwards, so that an object changed twice ends as it began.
    for (let i = this.objects.length - 1; i >= 0; i--) (this.objects[i] as Object3D).visible = this.before[i] === true;
    this.objects.length = 0;
    this.before.length = 0;
  }
}
