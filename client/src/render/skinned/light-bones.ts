import type { Object3D, Quaternion } from "three";

/**
 * Less scene graph to traverse. A body from a file has some fifty bones, most of them in its fingers, and each render pass
 * looked through all of them for something to draw. Those that carry nothing are hidden, which hides nothing else: skins follow hidden bones, too.
 */

type Part = Object3D & { isBone?: boolean };
/** The library's types leave out who is told of a new turn. */
type Turn = Quaternion & { _onChange(tell: () => void): void };

/** Bones and empty sockets that are hidden until they carry something. */
const idle = new WeakSet<Object3D>();

/** Bones and sockets: whatever else hangs on a body is there to be seen. */
const isBare = ({ isBone, type }: Part): boolean => isBone === true || type === "Object3D";

/** Hides what carries nothing. Answers whether there is something to see. */
function lighten(part: Part): boolean {
  if (!isBare(part)) return true;
  let carries = false;
  for (const child of part.children) if (lighten(child)) carries = true;
  if (!carries && part.visible) {
    part.visible = false;
    idle.add(part);
  }
  part.addEventListener("childadded", load);
  return carries;
}

/** What bones carry but somebody else draws: a sword among all swords. */
const drawnElsewhere = new WeakSet<Object3D>();

const isSeen = (part: Object3D): boolean => part.visible && !drawnElsewhere.has(part);

/** Tells whether a thing in somebody's hand is drawn together with others like it: the way to it is then hidden, too. */
export function leaveToOthers(item: Object3D, others: boolean): void {
  if (drawnElsewhere.has(item) === others) return;
  if (!others) {
    drawnElsewhere.delete(item);
    for (let up: Part | null = item.parent; up && isBare(up); up = up.parent) if (idle.delete(up)) up.visible = true;
    return;
  }
  drawnElsewhere.add(item);
  for (let up: Part | null = item.parent; up && isBare(up) && !up.children.some(isSeen); up = up.parent) {
    if (up.visible) idle.add(up);
    up.visible = false;
  }
}

function load({ target, child }: { target: Object3D; child: Object3D }): void {
  drawnElsewhere.delete(child);
  if (!lighten(child)) return;
  for (let up: Object3D | null = target; up && isBare(up); up = up.parent) if (idle.delete(up)) up.visible = true;
}

/** Clips write turns alone: nobody asks these bones for their angles, which cost more than the turns. */
const noAngles = (): void => {};

/** For each new body from a file. */
export function lightenBones(bones: Iterable<Part | undefined>): void {
  for (const bone of bones) {
    if (!bone) continue;
    (bone.quaternion as Turn)._onChange(noAngles);
    if (!(bone.parent as Part | null)?.isBone) lighten(bone);
  }
}
