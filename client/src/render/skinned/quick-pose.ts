import { type Bone, Object3D, type SkinnedMesh } from "three";

/**
 * Tells where the bones of a body stand, all in one go. The library asks each bone by itself, and lets each keep a matrix
 * of its own beside that of its place in the world; here nobody needs it. In a fight of twenty these are a thousand bones
 * a frame.
 */

type Part = Object3D & { isBone?: boolean };

interface Frame {
  /** Each after the one that bears it. */
  bones: Bone[];
  /** What else hangs on them: sockets with all they hold, a cape, a mane. */
  borne: Object3D[];
  /** Something was hung on a bone, or taken from it. */
  changed: boolean;
}

const frames = new WeakMap<Object3D, Frame>();

function gather(part: Part, frame: Frame): void {
  if (!part.isBone) {
    frame.borne.push(part);
    return;
  }
  if (!frames.has(part)) {
    part.addEventListener("childadded", change);
    part.addEventListener("childremoved", change);
  }
  frames.set(part, frame);
  frame.bones.push(part as Bone);
  for (const child of part.children) gather(child, frame);
}

function change({ target }: { target: Object3D }): void {
  const frame = frames.get(target);
  if (frame) frame.changed = true;
}

/** Writes a bone's place in the world: its turn, size and place, as whatever bears it sees them. */
function place({ parent, quaternion, position, scale, matrixWorld }: Bone): void {
  const { x, y, z, w } = quaternion;
  const { x: sx, y: sy, z: sz } = scale;
  const { x: px, y: py, z: pz } = position;
  const x2 = x + x;
  const y2 = y + y;
  const z2 = z + z;
  const xx = x * x2;
  const xy = x * y2;
  const xz = x * z2;
  const yy = y * y2;
  const yz = y * z2;
  const zz = z * z2;
  const wx = w * x2;
  const wy = w * y2;
  const wz = w * z2;
  const a0 = (1 - yy - zz) * sx;
  const a1 = (xy + wz) * sx;
  const a2 = (xz - wy) * sx;
  const b0 = (xy - wz) * sy;
  const b1 = (1 - xx - zz) * sy;
  const b2 = (yz + wx) * sy;
  const c0 = (xz + wy) * sz;
  const c1 = (yz - wx) * sz;
  const c2 = (1 - xx - yy) * sz;
  const to = matrixWorld.elements;
  const from = parent!.matrixWorld.elements;
  for (let row = 0; row < 3; row++) {
    const r = from[row]!;
    const s = from[row + 4]!;
    const t = from[row + 8]!;
    to[row] = r * a0 + s * a1 + t * a2;
    to[row + 4] = r * b0 + s * b1 + t * b2;
    to[row + 8] = r * c0 + s * c1 + t * c2;
    to[row + 12] = r * px + s * py + t * pz + from[row + 12]!;
  }
}

function placeAll(top: Object3D): void {
  const frame = frames.get(top)!;
  if (frame.changed) {
    frame.bones.length = frame.borne.length = 0;
    frame.changed = false;
    gather(top, frame);
  }
  for (const bone of frame.bones) place(bone);
  // An empty hand's socket is hidden: whoever asks for its place works it out.
  for (const part of frame.borne) if (part.visible || part.children.length) part.updateMatrixWorld(true);
}

function updateMatrixWorld(this: Object3D): void {
  placeAll(this);
}

function updateWorldMatrix(this: Object3D, parents: boolean, children: boolean, force?: boolean): boolean {
  if (!children) return Object3D.prototype.updateWorldMatrix.call(this, parents, children, force) as unknown as boolean;
  if (parents) this.parent?.updateWorldMatrix(true, false);
  placeAll(this);
  return true;
}

/** For each new body, when it has all its bones. */
export function quickenPose({ skeleton }: SkinnedMesh): void {
  for (const bone of skeleton.bones) {
    if (!bone || frames.has(bone)) continue;
    let top: Part = bone;
    while ((top.parent as Part | null)?.isBone) top = top.parent!;
    if (!top.parent) continue;
    gather(top, { bones: [], borne: [], changed: false });
    Object.assign(top, { updateMatrixWorld, updateWorldMatrix });
  }
}
