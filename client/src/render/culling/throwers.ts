import type { Object3D } from "three";

/**
 * What stands outside the picture and only throws a shadow into it. The library looks through all that is visible before
 * it draws the shadows: these are hidden until then, with all their bones.
 */
const throwers: Object3D[] = [];

export const beginThrowers = (): void => {
  throwers.length = 0;
};

/** For an object that is visible, and not in the picture. */
export function addThrower(object: Object3D): void {
  throwers.push(object);
}

/** Leaves out those for whom the answer is no. */
export function keepThrowers(keep: (object: Object3D) => boolean): void {
  let kept = 0;
  for (const object of throwers) if (keep(object)) throwers[kept++] = object;
  throwers.length = kept;
}

let shown = true;

/** Shows them, or hides them while the picture is drawn. Answers how it was before. */
export function showThrowers(visible: boolean): boolean {
  const before = shown;
  if (visible !== before) for (const object of throwers) object.visible = visible;
  shown = visible;
  return before;
}
