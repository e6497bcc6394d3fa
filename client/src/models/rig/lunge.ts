import { type Object3D, Quaternion, Vector3 } from "three";
import type { HumanoidModel } from "../types";
import { ANGLE, asked, turnAbout } from "./clip-tracks";
import { rotateWorld, twoBoneIk } from "./ik";
import { AT } from "./pole-moves";
import { SHOULDER, SPINE } from "./two-hands";
import type { PoleMemory, RigHuman, RigMemory } from "./types";

/**
 * Puts the weight of a whole body behind a shaft: hips sink and come forward, the trunk turns and bends, and the feet stay
 * where the clip has them, but for one step. All scratch values are shared: one body is posed at a time.
 */

const UP = new Vector3(0, 1, 0);
/** So much of a bend is in the hips; the rest is in the back. The face goes on looking ahead. */
const HIPS = 0.1;
const NECK = 0.55;
/** So much of the left foot's step the hips go with it. */
const FOLLOW = 0.6;

const _root = new Quaternion();
const _side = new Vector3();
const _ahead = new Vector3();
const _line = new Vector3();
const _right = new Vector3();
const _place = new Vector3();
const _turn = new Quaternion();
const _lean = new Quaternion();

const foot = () => ({ target: new Vector3(), rotation: new Quaternion(), pole: new Vector3(), weight: 1 });
const _feet = { l: foot(), r: foot() };

function plant({ bones }: RigHuman, side: "l" | "r"): void {
  const { rotation, target } = _feet[side];
  const ankle = bones[side === "l" ? "foot_l" : "foot_r"];
  if (ankle) target.setFromMatrixPosition(ankle.matrixWorld);
  ankle?.getWorldQuaternion(rotation);
}

/** Brings a foot back to its place. The knee bends as before, and ahead. */
function bendKnee({ bones }: RigHuman, side: "l" | "r"): void {
  const left = side === "l";
  const thigh = bones[left ? "thigh_l" : "thigh_r"];
  const calf = bones[left ? "calf_l" : "calf_r"];
  const ankle = bones[left ? "foot_l" : "foot_r"];
  if (!thigh || !calf || !ankle) return;
  const leg = _feet[side];
  leg.pole.setFromMatrixPosition(calf.matrixWorld).sub(_place.setFromMatrixPosition(thigh.matrixWorld));
  leg.pole.addScaledVector(_ahead, 0.3);
  twoBoneIk(thigh, calf, ankle, leg);
}

/** Lets the hips down between the feet, of which the left one goes ahead. The legs bend under them, unless they walk on. */
function sinkHips(root: Object3D, body: RigHuman, pelvis: Object3D, { pole, strides }: RigMemory): void {
  const { both, row } = pole;
  plant(body, "l");
  plant(body, "r");
  const size = ((body.ombroY ?? SHOULDER) / SHOULDER) * root.scale.y;
  const part = both * row[AT.weight]! * size * (1 - strides);
  _feet.l.target.addScaledVector(_ahead, row[AT.step]! * part);
  _place.setFromMatrixPosition(pelvis.matrixWorld);
  _place.addScaledVector(UP, -row[AT.sink]! * part).addScaledVector(_ahead, FOLLOW * row[AT.step]! * part);
  pelvis.position.copy(pelvis.parent!.worldToLocal(_place));
  asked[ANGLE] = HIPS * row[AT.bend]! * both * row[AT.weight]!;
  rotateWorld(pelvis, turnAbout(_lean, _side));
  bendKnee(body, "l");
  bendKnee(body, "r");
}

/** Brings one shoulder before the other, and both down. */
function turnTrunk({ bones }: RigHuman, { row, both }: PoleMemory): void {
  _line.setFromMatrixPosition(bones["upperarm_l"]!.matrixWorld);
  _line.sub(_right.setFromMatrixPosition(bones["upperarm_r"]!.matrixWorld));
  const part = both * row[AT.weight]!;
  const turn = (Math.atan2(_line.dot(_ahead), _line.dot(_side)) - row[AT.turn]!) * part;
  const bend = row[AT.bend]! * part;
  asked[ANGLE] = turn / SPINE.length;
  turnAbout(_turn, UP);
  asked[ANGLE] = ((1 - HIPS) * bend) / SPINE.length;
  _turn.premultiply(turnAbout(_lean, _side));
  for (let i = 0; i < SPINE.length; i++) {
    const bone = bones[SPINE[i]!];
    if (bone) rotateWorld(bone, _turn);
  }
  const neck = bones["neck_01"];
  if (!neck) return;
  asked[ANGLE] = -0.9 * turn;
  turnAbout(_turn, UP);
  asked[ANGLE] = -NECK * bend;
  rotateWorld(neck, _turn.premultiply(turnAbout(_lean, _side)));
}

/** Before the hands are led. */
export function lunge({ root }: HumanoidModel, body: RigHuman, memory: RigMemory): void {
  const { row } = memory.pole;
  const { pelvis } = body.bones;
  root.getWorldQuaternion(_root);
  _side.set(1, 0, 0).applyQuaternion(_root);
  _ahead.set(0, 0, 1).applyQuaternion(_root);
  const low = Math.abs(row[AT.bend]!) + Math.abs(row[AT.sink]!) + Math.abs(row[AT.step]!) > 1e-3;
  if (pelvis && low) sinkHips(root, body, pelvis, memory);
  turnTrunk(body, memory.pole);
}
