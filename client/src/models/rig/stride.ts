import { type Object3D, Quaternion, Vector3 } from "three";

/**
 * Longer steps. A gallop that plays faster and faster looks frantic: from some pace on, each leg reaches further forward and
 * back instead.
 */

interface Leg {
  /** Its bones, from the hip or shoulder down to the hoof. */
  names: readonly string[];
  /** Where the hoof stands at rest, seen from the hip, and the axis about which the leg swings: both as the body sees them. */
  rest: Vector3;
  axis: Vector3;
}

type Bones = Readonly<Record<string, Object3D | undefined>>;

const LEGS = ["fore_l", "fore_r", "hind_l", "hind_r"].map((leg) =>
  [1, 2, 3, 4].map((joint) => leg.replace("_", `_${joint}_`)),
);

const _turn = new Quaternion();
const _reach = new Vector3();
const _cross = new Vector3();

/** Where a leg ends, seen from its hip. */
function reachOf(bones: Bones, names: readonly string[]): Vector3 {
  _reach.set(0, 0, 0);
  for (let i = names.length - 1; i > 0; i--)
    _reach.add(bones[names[i]!]!.position).applyQuaternion(bones[names[i - 1]!]!.quaternion);
  return _reach;
}

/** The legs of a kind, as its file has them: it stands at rest and looks along z. */
function measure(scene: Object3D): readonly Leg[] {
  const bones: Record<string, Object3D> = Object.create(null);
  scene.updateWorldMatrix(true, true);
  scene.traverse((object) => {
    bones[object.name] = object;
  });
  const legs = LEGS.filter((names) => names.every((name) => bones[name]));
  return legs.map((names) => {
    const axis = new Vector3(1, 0, 0);
    axis.applyQuaternion(bones[names[0]!]!.parent!.getWorldQuaternion(_turn).invert());
    return { names, rest: reachOf(bones, names).clone(), axis };
  });
}

const known = new WeakMap<Object3D, readonly Leg[]>();

/** Lets each leg of a posed animal, made of this file, swing so many times as far. */
export function lengthenStride(scene: Object3D, bones: Bones, times: number): void {
  let legs = known.get(scene);
  if (!legs) {
    legs = measure(scene);
    known.set(scene, legs);
  }
  for (const { names, rest, axis } of legs) {
    const reach = reachOf(bones, names);
    const swing = Math.atan2(axis.dot(_cross.crossVectors(rest, reach)), rest.dot(reach));
    bones[names[0]!]!.quaternion.premultiply(_turn.setFromAxisAngle(axis, (times - 1) * swing));
  }
}
