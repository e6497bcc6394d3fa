import { Matrix4, Object3D as Node, type Object3D, Quaternion, Vector3 } from "three";

/** An empty on a bone in which held things stand upright: y out of the fist, z to the front of the body at rest. */
export function makeSocket(bone: Object3D): Object3D {
  const socket = new Node();
  let top: Object3D = bone;
  while (top.parent && !(top.parent as { isScene?: boolean }).isScene) top = top.parent;
  top.updateWorldMatrix(true, true);
  const model = top.getWorldQuaternion(new Quaternion());
  const inModel = bone.getWorldQuaternion(new Quaternion()).premultiply(model.clone().invert());
  const y = new Vector3(0, -1, 0).applyQuaternion(inModel);
  const z = new Vector3(0, 0, 1);
  z.addScaledVector(y, -z.dot(y)).normalize();
  const turn = new Quaternion().setFromRotationMatrix(new Matrix4().makeBasis(new Vector3().crossVectors(y, z), y, z));
  socket.quaternion.copy(inModel.invert().multiply(turn));
  bone.add(socket);
  return socket;
}
