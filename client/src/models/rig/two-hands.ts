import { type Object3D, Quaternion, Vector3 } from "three";
import { clamp } from "../../base/numbers";
import type { HeldTags, HumanoidModel } from "../types";
import type { ClipAction } from "./clip-player";
import { ANGLE, asked, mixTurn, PART, turnAbout } from "./clip-tracks";
import { basisTurn, modelAxes, rotateWorld, sampleRows, twoBoneIk } from "./ik";
import type { RigHuman, WorkMemory } from "./types";

/** Tools that both hands hold. All scratch values are shared: one body is posed at a time. */

/** Clips in which both hands hold the handle, and where beyond the right one the left may hold it. */
export const DUAS_MAOS: Readonly<Record<string, readonly [number, number] | undefined>> = {
  Mining_Loop: [0.1, 0.5],
  Dig_Loop: [0.1, 0.5],
};

/** The heights in the tables are meant for this shoulder. */
export const SHOULDER = 1.45;

export const SPINE = ["spine_01", "spine_02", "spine_03"] as const;

const tags = (object: Object3D): HeldTags => object.userData;

interface Hold {
  /** Along the handle, from the tool's origin. */
  from: number;
  to: number;
  weight: number;
  /** Where the hand comes from, in the world; from where it is unless given. */
  toward: Vector3 | null;
  pole: Vector3 | null;
}

const Y = new Vector3(0, 1, 0);
/** Half a turn about x, and back. */
const HALF = new Quaternion(1, 0, 0, 0);
const BACK = new Quaternion(-1, 0, 0, 0);
const _origin = new Vector3();
const _turn = new Quaternion();
const _back = new Quaternion();
const _place = new Vector3();
const _goal = new Vector3();
const _held = new Quaternion();
const _about = new Quaternion();
const _left = { target: _place, rotation: _held, pole: null as Vector3 | null, weight: 0 };

/** Brings the left hand onto the handle, as far from its axis as the right one. */
export function leftHandGrip(body: RigHuman, tool: Object3D, { from, to, weight, toward, pole }: Hold): void {
  const { upperarm_l: upper, lowerarm_l: lower, hand_l: left, hand_r: right } = body.bones;
  if (!upper || !lower || !left || !right || weight <= 0.01) return;
  tool.updateWorldMatrix(true, false);
  tool.getWorldPosition(_origin);
  tool.getWorldQuaternion(_turn);
  _back.copy(_turn).invert();
  right.getWorldPosition(_place).sub(_origin).applyQuaternion(_back);
  _place.x *= -1;
  // Mirrored across the plane of the handle and its head.
  right.getWorldQuaternion(_held).premultiply(_back);
  _held.premultiply(HALF).multiply(BACK);
  if (toward) _goal.copy(toward);
  else left.getWorldPosition(_goal);
  _goal.sub(_origin).applyQuaternion(_back);
  asked[ANGLE] = Math.atan2(_goal.x, _goal.z) - Math.atan2(_place.x, _place.z);
  turnAbout(_about, Y);
  _place.applyQuaternion(_about);
  _place.y = clamp(_goal.y, from, to);
  _place.applyQuaternion(_turn).add(_origin);
  _held.premultiply(_about).premultiply(_turn);
  _left.pole = pole;
  _left.weight = weight;
  twoBoneIk(upper, lower, left, _left);
}

interface MiningKey {
  /** Part of the loop. */
  u: number;
  /** The right hand's grip, for a shoulder 1.45 m high. */
  G: readonly [number, number, number];
  /** How steeply the handle rises, and how the trunk leans and turns; degrees. */
  th: number;
  pitch: number;
  yaw: number;
  /** From the right hand to the left one, along the handle. */
  sL: number;
}

const key = (u: number, G: MiningKey["G"], th: number, pitch: number, yaw: number, sL: number): MiningKey => ({
  ...{ u, G, th, pitch, yaw, sL },
});

/** A swing of the pick with both hands, over one loop of the clip. */
export const MINERAR_KEYS: readonly MiningKey[] = [
  key(0, [-0.04, 1.08, 0.38], 14, 18, 0, 0.14),
  key(0.25, [-0.2, 1.36, 0.2], 78, 4, -12, 0.22),
  key(0.5, [-0.18, 1.58, 0.05], 135, -6, -26, 0.28),
  key(0.56, [-0.16, 1.62, 0], 145, -8, -30, 0.28),
  key(0.6, [-0.06, 1.15, 0.5], 55, 18, -12, 0.18),
  key(0.633, [0.01, 0.92, 0.47], -16, 38, 0, 0.1),
  key(0.7, [0.01, 0.95, 0.45], -6, 34, 2, 0.1),
  key(0.85, [-0.01, 1, 0.42], 6, 24, 0, 0.11),
];

const RAD = Math.PI / 180;
/** What a stroke changes that comes down as high, or as low, as it can: for each key how much of it. */
const AIMED = [0.4, 0, 0, 0, 0.5, 1, 1, 0.7] as const;
const HIGH = { y: 0.3, z: 0, th: 20 * RAD, pitch: -40 * RAD } as const;
const LOW = { y: -0.2, z: 0.05, th: -10 * RAD, pitch: 30 * RAD } as const;

/** The keys as rows of numbers: part of the loop, grip, angles, left hand, aim. */
const ROWS = MINERAR_KEYS.map(({ u, G, th, pitch, yaw, sL }, i) =>
  Float64Array.of(u, ...G, th * RAD, pitch * RAD, yaw * RAD, sL, AIMED[i]!),
);
const [X, UP, AHEAD, TH, PITCH, YAW, LEFT, AIM] = [1, 2, 3, 4, 5, 6, 7, 8] as const;
const _now = new Float64Array(9);

/** Finds out where in its swing the pick is, and how high it shall come down. */
function readStroke(swing: ClipAction, { aim }: WorkMemory): void {
  const { duration } = swing.getClip();
  _now[0] = (swing.time % duration) / duration;
  sampleRows(ROWS, _now, true);
  const change = aim < 0 ? LOW : HIGH;
  const far = Math.abs(aim) * _now[AIM]!;
  _now[UP]! += far * change.y;
  _now[AHEAD]! += far * change.z;
  _now[TH]! += far * change.th;
  _now[PITCH]! += far * change.pitch;
}

const _third = new Quaternion();
const _lean = new Quaternion();
const _own = new Quaternion();
const _along = new Vector3();
const _edge = new Vector3();
const _flat = new Vector3();
const _toolTurn = new Quaternion();
const _socketTurn = new Quaternion();
const _handTurn = new Quaternion();
const _target = new Vector3();
const _offset = new Vector3();
const _pole = new Vector3();
const _right = { target: _target, rotation: _handTurn, pole: _pole, weight: 0 };
const _grip: Hold = { from: 0, to: 0, weight: 0, toward: new Vector3(), pole: new Vector3() };

/** The trunk leans into the stroke, and turns with it. */
function swingTrunk({ bones, restEspinha }: RigHuman, side: Vector3, up: Vector3): void {
  asked[ANGLE] = _now[YAW]! / 3;
  turnAbout(_third, up);
  asked[ANGLE] = _now[PITCH]! / 3;
  _third.multiply(turnAbout(_lean, side));
  asked[PART] = _right.weight;
  for (let i = 0; i < SPINE.length; i++) {
    const bone = bones[SPINE[i]!];
    const rest = restEspinha[SPINE[i]!];
    if (!bone || !rest) continue;
    _own.copy(bone.quaternion);
    bone.quaternion.copy(rest);
    bone.updateWorldMatrix(true, false);
    rotateWorld(bone, _third);
    mixTurn(_own, bone.quaternion);
    bone.quaternion.copy(_own);
    bone.updateWorldMatrix(false, true);
  }
}

/** Both arms and the trunk swing the pick, on a body with proportions of its own. */
export function miningPose(model: HumanoidModel, body: RigHuman, tool: Object3D, work: WorkMemory): void {
  const { upperarm_r: upper, lowerarm_r: lower, hand_r: hand, upperarm_l: left } = body.bones;
  const { cur, restEspinha } = body;
  const socket = tool.parent;
  if (!upper || !lower || !hand || !left || !cur || !socket || !restEspinha["spine_01"]) return;
  readStroke(cur, work);
  const { side, up } = modelAxes(model.root);
  _right.weight = _grip.weight = cur.now;
  swingTrunk(body, side, up);

  const scale = (body.ombroY ?? SHOULDER) / SHOULDER;
  const pega = tags(tool).pega ?? 0;
  asked[ANGLE] = 0.6 * _now[YAW]!;
  model.root.getWorldQuaternion(_own).multiply(turnAbout(_lean, Y));
  _along.x = _edge.x = 0;
  _along.y = _edge.z = Math.sin(_now[TH]!);
  _along.z = Math.cos(_now[TH]!);
  _edge.y = -_along.z;
  _along.applyQuaternion(_own);
  _edge.applyQuaternion(_own);
  _toolTurn.copy(basisTurn(_edge, _along, _flat.crossVectors(_edge, _along)));
  _target.x = scale * _now[X]!;
  _target.y = scale * _now[UP]!;
  _target.z = scale * _now[AHEAD]!;
  model.root.localToWorld(_target);
  _target.x -= pega * _along.x;
  _target.y -= pega * _along.y;
  _target.z -= pega * _along.z;

  // From the tool back to the socket, and from there to the hand.
  _socketTurn.copy(_toolTurn).multiply(_lean.copy(tool.quaternion).invert());
  _handTurn.copy(_socketTurn).multiply(_lean.copy(socket.quaternion).invert());
  _target
    .sub(_offset.copy(tool.position).applyQuaternion(_socketTurn))
    .sub(_offset.copy(socket.position).applyQuaternion(_handTurn));
  _pole.copy(side).negate().addScaledVector(up, -0.35);
  twoBoneIk(upper, lower, hand, _right);
  _grip.from = _grip.to = pega + _now[LEFT]!;
  left.getWorldPosition(_grip.toward!);
  _grip.pole!.copy(side).addScaledVector(up, -0.4);
  leftHandGrip(body, tool, _grip);
}
