import { type Bone, Matrix4, type Object3D, Quaternion, Vector3 } from "three";
import { clamp } from "../../base/numbers";
import { asked, mixTurn, PART } from "./clip-tracks";

/** Solvers that place hands in the world. All scratch values are shared: nothing here is asked from within itself. */

const _from = new Vector3();
const _to = new Vector3();
const _shoulder = new Vector3();
const _elbow = new Vector3();
const _hand = new Vector3();
const _way = new Vector3();
const _bend = new Vector3();
const _goal = new Vector3();
const _end = new Vector3();
const _line = new Vector3();
const _by = new Quaternion();
const _turn = new Quaternion();
const _parent = new Quaternion();
const _wanted = new Quaternion();
const _old = [new Quaternion(), new Quaternion(), new Quaternion()] as const;

/** Gives a vector the length 1; without any it points down. */
export function toUnit(v: Vector3): void {
  const { x, y, z } = v;
  const length = Math.sqrt(x * x + y * y + z * z);
  v.x = length > 1e-6 ? x / length : 0;
  v.y = length > 1e-6 ? y / length : -1;
  v.z = length > 1e-6 ? z / length : 0;
}

/** Leaves of a vector what is square to a line of length 1, with the length 1. */
export function toSquare(v: Vector3, line: Vector3): void {
  const along = v.x * line.x + v.y * line.y + v.z * line.z;
  v.x -= along * line.x;
  v.y -= along * line.y;
  v.z -= along * line.z;
  toUnit(v);
}

const _four = new Float64Array(4);

/** The shortest turn that brings one way of length 1 onto another, until the next one is asked for. */
function turnOnto(from: Vector3, to: Vector3): Quaternion {
  const { x, y, z } = from;
  const { x: u, y: v, z: w } = to;
  const long = Math.sqrt(Math.max(0, 2 * (1 + x * u + y * v + z * w)));
  // Half a turn may be about any axis that is square to both.
  if (long < 1e-3) return _by.setFromUnitVectors(from, to);
  _four[0] = (y * w - z * v) / long;
  _four[1] = (z * u - x * w) / long;
  _four[2] = (x * v - y * u) / long;
  _four[3] = long / 2;
  return _by.fromArray(_four);
}

/** Gives a bone a rotation in the world. */
export function turnWorld(bone: Object3D, rotation: Quaternion): void {
  bone.parent!.getWorldQuaternion(_parent);
  bone.quaternion.copy(_parent.invert().multiply(rotation));
  bone.updateWorldMatrix(false, true);
}

/** Turns a bone by a rotation that is told in the world's axes. */
export function rotateWorld(bone: Object3D, by: Quaternion): void {
  bone.getWorldQuaternion(_turn);
  turnWorld(bone, _turn.premultiply(by));
}

/** Turns a bone so that its child lies on the line to a point. */
export function aimBone(bone: Object3D, child: Object3D, target: Vector3): void {
  _from.setFromMatrixPosition(bone.matrixWorld);
  toUnit(_to.setFromMatrixPosition(child.matrixWorld).sub(_from));
  toUnit(_way.copy(target).sub(_from));
  rotateWorld(bone, turnOnto(_to, _way));
}

export interface Reach {
  /** Where the hand shall be, in the world. */
  target: Vector3;
  /** How it shall be turned; as it is unless given. */
  rotation?: Quaternion | null;
  /** Where the elbow points; as it does unless given. */
  pole?: Vector3 | null;
  /** 0 leaves the arm as it is. */
  weight: number;
}

/** Finds out where elbow and hand come to lie on the way to a point. */
function bendArm(target: Vector3): void {
  const upper = _line.subVectors(_elbow, _shoulder).lengthSq();
  const lower = _line.subVectors(_hand, _elbow).lengthSq();
  const a = Math.sqrt(upper);
  const b = Math.sqrt(lower);
  _line.subVectors(target, _shoulder);
  const r = clamp(Math.sqrt(_line.lengthSq()), Math.abs(a - b) + 0.001, a + b - 0.001);
  toUnit(_line);
  const along = clamp((upper + r * r - lower) / (2 * r), -a, a);
  const aside = Math.sqrt(upper - along * along);
  toSquare(_bend, _line);
  const { x, y, z } = _line;
  _goal.x = _shoulder.x + x * along + _bend.x * aside;
  _goal.y = _shoulder.y + y * along + _bend.y * aside;
  _goal.z = _shoulder.z + z * along + _bend.z * aside;
  _end.x = _shoulder.x + x * r;
  _end.y = _shoulder.y + y * r;
  _end.z = _shoulder.z + z * r;
}

/** Where the elbow will be when a hand reaches for a point. */
export function elbowFor(upper: Bone, lower: Bone, hand: Bone, target: Vector3, pole: Vector3): Vector3 {
  _shoulder.setFromMatrixPosition(upper.matrixWorld);
  _elbow.setFromMatrixPosition(lower.matrixWorld);
  _hand.setFromMatrixPosition(hand.matrixWorld);
  _bend.copy(pole);
  bendArm(target);
  return _goal;
}

/** Brings a hand to a point by bending shoulder and elbow. A point out of reach leaves the arm straight toward it. */
export function twoBoneIk(upper: Bone, lower: Bone, hand: Bone, { target, rotation, pole, weight }: Reach): void {
  _old[0].copy(upper.quaternion);
  _old[1].copy(lower.quaternion);
  _old[2].copy(hand.quaternion);
  if (rotation) _wanted.copy(rotation);
  else hand.getWorldQuaternion(_wanted);
  _shoulder.setFromMatrixPosition(upper.matrixWorld);
  _elbow.setFromMatrixPosition(lower.matrixWorld);
  _hand.setFromMatrixPosition(hand.matrixWorld);
  if (pole) _bend.copy(pole);
  else _bend.subVectors(_elbow, _shoulder);
  bendArm(target);
  aimBone(upper, lower, _goal);
  aimBone(lower, hand, _end);
  turnWorld(hand, _wanted);
  if (weight >= 0.99) return;
  asked[PART] = 1 - weight;
  mixTurn(upper.quaternion, _old[0]);
  mixTurn(lower.quaternion, _old[1]);
  mixTurn(hand.quaternion, _old[2]);
  upper.updateWorldMatrix(false, true);
}

const _axes = { ahead: new Vector3(), side: new Vector3(), up: new Vector3() };

/** The forward, side and up axes of a model in the world, until somebody asks for another's. */
export function modelAxes(root: Object3D): Readonly<typeof _axes> {
  root.getWorldQuaternion(_turn);
  _axes.ahead.set(0, 0, 1).applyQuaternion(_turn);
  _axes.side.set(1, 0, 0).applyQuaternion(_turn);
  _axes.up.set(0, 1, 0);
  return _axes;
}

const _basis = new Matrix4();
const _basisTurn = new Quaternion();
/** The turn that has these axes, until the next one is asked for. */
export const basisTurn = (x: Vector3, y: Vector3, z: Vector3): Quaternion =>
  _basisTurn.setFromRotationMatrix(_basis.makeBasis(x, y, z));

const spline = (p0: number, p1: number, p2: number, p3: number, d: number): number =>
  0.5 * (2 * p1 + (p2 - p0) * d + (2 * p0 - 5 * p1 + 4 * p2 - p3) * d * d + (3 * p1 - p0 - 3 * p2 + p3) * d * d * d);

/**
 * A smooth curve through the rows of a list. The first number of a row is its own part of the whole, and that of `out` is
 * the part that is asked for: all others are written there. A loop goes on from the last row to the first; elsewhere the
 * last one is held.
 */
export function sampleRows(rows: readonly Float64Array[], out: Float64Array, loop = false): void {
  const n = rows.length;
  const u = out[0]!;
  let i = loop ? n - 1 : 0;
  for (let k = 0; k < n && rows[k]![0]! <= u; k++) i = k;
  const p0 = rows[loop ? (i + n - 1) % n : Math.max(0, i - 1)]!;
  const p1 = rows[i]!;
  const p2 = rows[loop ? (i + 1) % n : Math.min(n - 1, i + 1)]!;
  const p3 = rows[loop ? (i + 2) % n : Math.min(n - 1, i + 2)]!;
  const start = p1[0]!;
  const end = p2[0]! + (loop && i + 1 >= n ? 1 : 0);
  const d = end > start ? clamp(((u < start ? u + 1 : u) - start) / (end - start), 0, 1) : 0;
  for (let k = 1; k < p1.length; k++) out[k] = spline(p0[k]!, p1[k]!, p2[k]!, p3[k]!, d);
}
