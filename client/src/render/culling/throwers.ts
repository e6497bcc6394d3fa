import type { Object3D } from "three";

/**
 * Shadow casters outside the frustum. The library traverses all that is visible before it draws the shadow map: these
 * are hidden until then, with all their bones.
 */
const throwers: (Object3D | null)[] = [];
/** How many there are in this frame. The list is never emptied: it would be made anew each time. */
let count = 0;

/** Forgets those of the last frame: they may have gone with their land. */
export function beginThrowers(): void {
  while (count > 0) throwers[--count] = null;
}

/** For an object that is visible, and not in the frustum. */
export function addThrower(object: Object3D): void {
  throwers[count++] = object;
}

/** Leaves out those for whom the answer is no. */
export function keepThrowers(keep: (object: Object3D) => boolean): void {
  let kept = 0;
  for (let i = 0; i < count; i++) {
    const object = throwers[i]!;
    throwers[i] = null;
    if (keep(object)) throwers[kept++] = object;
  }
  count = kept;
}

let shown = true;

/** Shows them, or hides them while the frame is drawn. Answers how it was before. */
export function showThrowers(visible: boolean): boolean {
  const before = shown;
  if (visible !== before) for (let i = 0; i < count; i++) throwers[i]!.visible = visible;
  shown = visible;
  return before;
}
