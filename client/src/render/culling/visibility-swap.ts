import type { Object3D } from "three";

/** Changes of visibility that last for one drawing pass. Always restored in a `finally`. */
export class VisibilitySwap {
  /** Never emptied, for an empty list would be made anew in every frame. */
  private readonly objects: (Object3D | null)[] = [];
  private readonly before: boolean[] = [];
  private count = 0;

  get size(): number {
    return this.count;
  }

  set(object: Object3D, visible: boolean): void {
    if (object.visible === visible) return;
    this.objects[this.count] = object;
    this.before[this.count++] = object.visible;
    object.visible = visible;
  }

  restore(): void {
    // Backwards, so that an object changed twice ends as it began.
    while (this.count > 0) {
      const i = --this.count;
      (this.objects[i] as Object3D).visible = this.before[i] === true;
      this.objects[i] = null;
    }
  }
}
