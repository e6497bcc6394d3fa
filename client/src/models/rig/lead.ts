import { Matrix4, type Object3D, Quaternion, Vector3 } from "three";
import type { HeldTags, HumanoidModel } from "../types";
import { isBow } from "../weapons/tables";
import { elbowFor, twoBoneIk } from "./ik";
import { AT } from "./pole-moves";
import { SHOULDER } from "./two-hands";
import type { RigHuman, Side } from "./types";

/**
 * Leads a thing that is held, and the arm after it. All scratch values are shared: one body is posed at a time. Numbers are
 * handed on in rows and vectors, or the engine would put each into a box of its own.
 */

/** How thick a thing is that lies on the ground, and the hand round it. */
const THICK = 0.035;
/** Where a hand's socket holds a handle. */
const GRIP = new Vector3(0, -0.07, 0.01);

const _root = new Quaternion();
const _frame = new Matrix4();
const _size = new Vector3();
const _shoulder = new Vector3();
const _fist = new Vector3();
const _along = new Vector3();
const _edge = new Vector3();
const _flat = new Vector3();
const _offset = new Vector3();
const _basis = new Matrix4();
const _socket = new Quaternion();
const _hand = new Quaternion();
const _part = new Quaternion();
const _reach = { target: new Vector3(), rotation: _hand, pole: new Vector3(), weight: 0 };

/**
 * Brings the fist of one hand, and what it holds, where a row says; for the left hand all is mirrored. The row's own weight
 * leaves the rest to the clip. What lies on the ground does not sink into it.
 */
export function leadHand(model: HumanoidModel, body: RigHuman, side: Side, thing: Object3D, row: Float64Array): void {
  const { bones } = body;
  const right = side === "r";
  const upper = bones[right ? "upperarm_r" : "upperarm_l"];
  const lower = bones[right ? "lowerarm_r" : "lowerarm_l"];
  const hand = bones[right ? "hand_r" : "hand_l"];
  const across = bones[right ? "upperarm_l" : "upperarm_r"];
  const socket = thing.parent;
  if (!upper || !lower || !hand || !across || !socket) return;
  const { root } = model;
  const high = root.scale.y;
  const mirror = right ? 1 : -1;
  root.getWorldQuaternion(_root);
  _size.x = _size.y = _size.z = ((body.ombroY ?? SHOULDER) / SHOULDER) * high;
  _frame.makeRotationFromQuaternion(_root).scale(_size);
  _shoulder.setFromMatrixPosition(upper.matrixWorld);

  _fist.fromArray(row, AT.fist);
  _fist.x *= mirror;
  _fist.applyMatrix4(_frame).addScaledVector(_shoulder, 0.5);
  _fist.addScaledVector(_offset.setFromMatrixPosition(across.matrixWorld), 0.5);
  _fist.y = Math.max(_fist.y, root.matrixWorld.elements[13] + THICK * high);
  _along.fromArray(row, AT.shaft);
  _along.x *= mirror;
  _along.normalize().applyQuaternion(_root);

  _reach.pole.x = -mirror;
  _reach.pole.y = row[AT.wing]!;
  _reach.pole.z = -0.4;
  _reach.pole.applyQuaternion(_root);
  // The knuckles go on where the forearm points: so no wrist is bent more than it must be.
  _edge.copy(_fist).sub(elbowFor(upper, lower, hand, _fist, _reach.pole));
  _flat.crossVectors(_edge, _along).normalize();
  _edge.crossVectors(_along, _flat);
  if (isBow(model.weaponKind) && !(thing.userData as HeldTags).torch) _basis.makeBasis(_flat, _along, _edge.negate());
  else _basis.makeBasis(_edge, _along, _flat);
  _socket.setFromRotationMatrix(_basis).multiply(_part.copy(thing.quaternion).invert());
  _hand.copy(_socket).multiply(_part.copy(socket.quaternion).invert());
  _size.x = _size.y = _size.z = high;
  _reach.target
    .copy(_fist)
    .sub(_offset.copy(GRIP).multiply(_size).applyQuaternion(_socket))
    .sub(_offset.copy(socket.position).multiply(_size).applyQuaternion(_hand));
  _reach.weight = row[AT.weight]!;
  twoBoneIk(upper, lower, hand, _reach);
}
