import { Matrix4, type Object3D, Quaternion, Vector3 } from "three";
import type { HeldTags, HumanoidModel } from "../types";
import { isBow } from "../weapons/tables";
import { twoBoneIk } from "./ik";
import { AT } from "./pole-moves";
import { SHOULDER } from "./two-hands";
import type { RigHuman, Side } from "./types";

/** Leads a thing that is held, and the arm after it. All scratch values are shared: one body is posed at a time. */

const UP = new Vector3(0, 1, 0);
/** How thick a thing is that lies on the ground, and the hand round it. */
const THICK = 0.035;

const _root = new Quaternion();
const _side = new Vector3();
const _ahead = new Vector3();
const _own = new Vector3();
const _other = new Vector3();
const _fist = new Vector3();
const _along = new Vector3();
const _edge = new Vector3();
const _flat = new Vector3();
const _basis = new Matrix4();
const _tool = new Quaternion();
const _hand = new Quaternion();
const _part = new Quaternion();
const _reach = { target: new Vector3(), rotation: _hand, pole: new Vector3(), weight: 0 };

/**
 * Brings the fist of one hand, and what it holds, where a row says; for the left hand all is mirrored. `weight` leaves the
 * rest to the clip. What lies on the ground never sinks into it.
 */
export function leadHand(
  model: HumanoidModel,
  { bones, ombroY }: RigHuman,
  side: Side,
  thing: Object3D,
  row: Float64Array,
  weight: number,
): void {
  const right = side === "r";
  const upper = bones[right ? "upperarm_r" : "upperarm_l"];
  const lower = bones[right ? "lowerarm_r" : "lowerarm_l"];
  const hand = bones[right ? "hand_r" : "hand_l"];
  const across = bones[right ? "upperarm_l" : "upperarm_r"];
  const socket = thing.parent;
  if (!upper || !lower || !hand || !across || !socket) return;
  const { root } = model;
  const high = root.scale.y;
  const scale = ((ombroY ?? SHOULDER) / SHOULDER) * high;
  root.getWorldQuaternion(_root);
  // Away from the body, on this hand's side.
  _side.set(right ? -1 : 1, 0, 0).applyQuaternion(_root);
  _ahead.set(0, 0, 1).applyQuaternion(_root);
  _own.setFromMatrixPosition(upper.matrixWorld);
  _other.setFromMatrixPosition(across.matrixWorld);
  _fist
    .copy(_own)
    .add(_other)
    .multiplyScalar(0.5)
    .addScaledVector(_side, -row[AT.fist]! * scale)
    .addScaledVector(UP, row[AT.fist + 1]! * scale)
    .addScaledVector(_ahead, row[AT.fist + 2]! * scale);
  _fist.y = Math.max(_fist.y, root.matrixWorld.elements[13] + THICK * high);
  _along
    .copy(_side)
    .multiplyScalar(-row[AT.shaft]!)
    .addScaledVector(UP, row[AT.shaft + 1]!)
    .addScaledVector(_ahead, row[AT.shaft + 2]!)
    .normalize();

  // The knuckles go on where the forearm points: so no wrist is bent more than it must be.
  _edge
    .copy(_fist)
    .sub(_own)
    .addScaledVector(_side, -0.13 * scale)
    .addScaledVector(UP, 0.22 * scale)
    .addScaledVector(_ahead, 0.1 * scale);
  _edge.addScaledVector(_along, -_edge.dot(_along)).normalize();
  _flat.crossVectors(_edge, _along);
  if (isBow(model.weaponKind) && !(thing.userData as HeldTags).torch) _basis.makeBasis(_flat, _along, _edge.negate());
  else _basis.makeBasis(_edge, _along, _flat);
  _tool.setFromRotationMatrix(_basis).multiply(_part.copy(thing.quaternion).invert());
  _hand.copy(_tool).multiply(_part.copy(socket.quaternion).invert());
  _reach.target
    .copy(_fist)
    .addScaledVector(_along, -((thing.userData as HeldTags).pega ?? 0) * high)
    .sub(_flat.copy(thing.position).multiplyScalar(high).applyQuaternion(_tool))
    .sub(_flat.copy(socket.position).multiplyScalar(high).applyQuaternion(_hand));
  _reach.pole.copy(_side).addScaledVector(UP, row[AT.wing]!).addScaledVector(_ahead, -0.4);
  _reach.weight = weight;
  twoBoneIk(upper, lower, hand, _reach);
}
