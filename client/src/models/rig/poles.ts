import { Matrix4, type Object3D, Quaternion, Vector3 } from "three";
import type { HeldTags, HumanoidModel } from "../types";
import { isPole } from "../weapons/tables";
import { heldBy } from "./grip";
import { rotateWorld, sampleLoop, twoBoneIk } from "./ik";
import { CARRIED, GUARD, POLE_MOVES, ROW } from "./pole-moves";
import { leftHandGrip, SHOULDER, SPINE } from "./two-hands";
import type { PoleMemory, RigHuman, RigMemory } from "./types";

/** Spears, halberds and staves on foot: upright beside whoever goes his way, and in both hands of whoever fights. */

const AT_EASE = /^(Idle|Sword_Idle|Walk|Jog|Sprint|Stroll)/;

/** Seconds in which one way to hold the shaft becomes another, and for which a fighter stays on his guard. */
const TAKES = { up: 0.14, down: 0.4 } as const;
const ON_GUARD = 2.5;

export const newPoleMemory = (): PoleMemory => ({
  ...{ row: new Float64Array(ROW), from: new Float64Array(ROW), rows: null, passed: 1, takes: 1, guard: 0 },
  ...{ weight: 1, both: 0 },
});

const tags = (object: Object3D): HeldTags => object.userData;

const _now = new Float64Array(ROW);

/** Whatever follows on what, the shaft never jumps. */
function follow(memory: PoleMemory, rows: readonly Float64Array[], u: number, dt: number): void {
  const { row, from } = memory;
  if (rows !== memory.rows) {
    from.set(memory.rows ? row : rows[0]!);
    memory.rows = rows;
    memory.passed = 0;
    memory.takes = rows === CARRIED || rows === GUARD ? TAKES.down : TAKES.up;
  }
  memory.passed += dt;
  if (rows.length > 1) sampleLoop(rows, u, _now);
  else _now.set(rows[0]!);
  const part = Math.min(1, memory.passed / memory.takes);
  const share = part * part * (3 - 2 * part);
  for (let i = 1; i < ROW; i++) row[i] = from[i]! + (_now[i]! - from[i]!) * share;
}

const UP = new Vector3(0, 1, 0);
const _root = new Quaternion();
const _side = new Vector3();
const _ahead = new Vector3();
const _left = new Vector3();
const _right = new Vector3();
const _by = new Quaternion();

/** Brings one shoulder before the other. The face stays where it looks. */
function turnTrunk({ bones }: RigHuman, yaw: number): void {
  const { upperarm_l: left, upperarm_r: right, neck_01: neck } = bones;
  _left.setFromMatrixPosition(left!.matrixWorld).sub(_right.setFromMatrixPosition(right!.matrixWorld));
  const by = Math.atan2(_left.dot(_ahead), _left.dot(_side)) - yaw;
  _by.setFromAxisAngle(UP, by / SPINE.length);
  for (let i = 0; i < SPINE.length; i++) {
    const bone = bones[SPINE[i]!];
    if (bone) rotateWorld(bone, _by);
  }
  if (neck) rotateWorld(neck, _by.setFromAxisAngle(UP, -0.9 * by));
}

const _fist = new Vector3();
const _shaft = new Vector3();
const _elbow = new Vector3();
const _edge = new Vector3();
const _across = new Vector3();
const _basis = new Matrix4();
const _tool = new Quaternion();
const _hand = new Quaternion();
const _part = new Quaternion();
const _reach = { target: new Vector3(), rotation: _hand, pole: new Vector3(), weight: 0 };
const _grip = { from: 0, to: 0, weight: 0, toward: new Vector3(), pole: new Vector3() };

/** Leads the shaft, and both arms after it. */
function lead(model: HumanoidModel, body: RigHuman, pole: Object3D, { row, weight, both }: PoleMemory): void {
  const { upperarm_l, upperarm_r: upper, lowerarm_r: lower, hand_r: hand } = body.bones;
  const socket = pole.parent!;
  if (!upperarm_l || !upper || !lower || !hand) return;
  const high = model.root.scale.y;
  const scale = ((body.ombroY ?? SHOULDER) / SHOULDER) * high;
  model.root.getWorldQuaternion(_root);
  _side.set(1, 0, 0).applyQuaternion(_root);
  _ahead.set(0, 0, 1).applyQuaternion(_root);
  const turned = row[9]! * weight;
  if (turned > 0.01) {
    _left.setFromMatrixPosition(upperarm_l.matrixWorld).sub(_right.setFromMatrixPosition(upper.matrixWorld));
    const own = Math.atan2(_left.dot(_ahead), _left.dot(_side));
    turnTrunk(body, own + (row[8]! - own) * turned);
  }
  _left.setFromMatrixPosition(upperarm_l.matrixWorld);
  _right.setFromMatrixPosition(upper.matrixWorld);
  _fist.set(row[1]!, row[2]!, row[3]!).multiplyScalar(scale).applyQuaternion(_root);
  _fist.addScaledVector(_left, 0.5).addScaledVector(_right, 0.5);
  _shaft.set(row[4]!, row[5]!, row[6]!).normalize().applyQuaternion(_root);

  // The knuckles go on where the forearm points: so no wrist is bent more than it must be.
  _elbow
    .copy(_right)
    .addScaledVector(_side, -0.13 * scale)
    .addScaledVector(UP, -0.22 * scale);
  _elbow.addScaledVector(_ahead, -0.1 * scale);
  _edge.copy(_fist).sub(_elbow);
  _edge.addScaledVector(_shaft, -_edge.dot(_shaft)).normalize();
  _tool.setFromRotationMatrix(_basis.makeBasis(_edge, _shaft, _across.crossVectors(_edge, _shaft)));
  _tool.multiply(_part.copy(pole.quaternion).invert());
  _hand.copy(_tool).multiply(_part.copy(socket.quaternion).invert());
  _reach.target
    .copy(_fist)
    .addScaledVector(_shaft, -(tags(pole).pega ?? 0) * high)
    .sub(_across.copy(pole.position).multiplyScalar(high).applyQuaternion(_tool))
    .sub(_across.copy(socket.position).multiplyScalar(high).applyQuaternion(_hand));
  _reach.pole.copy(_side).negate().addScaledVector(UP, row[10]!).addScaledVector(_ahead, -0.4);
  _reach.weight = weight;
  twoBoneIk(upper, lower, hand, _reach);

  if (both < 0.01) return;
  _grip.from = _grip.to = (tags(pole).pega ?? 0) + row[7]!;
  _grip.toward
    .copy(_left)
    .addScaledVector(_side, 0.13 * scale)
    .addScaledVector(UP, -0.22 * scale);
  _grip.pole.copy(_side).addScaledVector(UP, -0.4);
  _grip.weight = weight * both;
  leftHandGrip(body, pole, _grip);
}

/** Poses the arms of whoever holds a long shaft and stands on his own feet. */
export function holdPole(model: HumanoidModel, body: RigHuman, memory: RigMemory, dt: number): void {
  const { pole } = memory;
  const item = isPole(model.weaponKind) ? heldBy(model, model.parts.handR) : undefined;
  const { cur } = body;
  if (!item || !cur) {
    pole.weight = pole.both = 0;
    return;
  }
  const clip = cur.getClip();
  const move = POLE_MOVES[clip.name];
  const eased = AT_EASE.test(clip.name);
  const wanted = move || eased ? 1 : 0;
  pole.weight += (wanted - pole.weight) * Math.min(1, dt * (wanted ? 8 : 14));
  if (pole.weight < 0.01) {
    pole.rows = null;
    pole.both = 0;
    return;
  }
  pole.guard = move ? ON_GUARD : Math.max(0, pole.guard - dt);
  if (wanted) follow(pole, move ?? (pole.guard > 0 ? GUARD : CARRIED), cur.time / clip.duration, dt);
  const free = !heldBy(model, model.parts.handL) && !heldBy(model, model.bones["elL"]);
  pole.both = free ? pole.row[9]! : 0;
  lead(model, body, item, pole);
}
