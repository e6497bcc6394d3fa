import { MathUtils, type Object3D, Quaternion, Vector3 } from "three";
import type { HeldTags, HumanoidModel } from "../types";
import { isPole } from "../weapons/tables";
import { heldBy } from "./grip";
import { rotateWorld, sampleRows } from "./ik";
import { leadHand } from "./lead";
import { AT, CARRIED, FALL, FALLEN, GUARD, POLE_MOVES, ROW } from "./pole-moves";
import { leftHandGrip, SPINE } from "./two-hands";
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
  sampleRows(rows, u, _now);
  const part = Math.min(1, memory.passed / memory.takes);
  const share = part * part * (3 - 2 * part);
  for (let i = 1; i < ROW; i++) row[i] = from[i]! + (_now[i]! - from[i]!) * share;
}

const UP = new Vector3(0, 1, 0);
const _root = new Quaternion();
const _side = new Vector3();
const _ahead = new Vector3();
const _left = new Vector3();
const _line = new Vector3();
const _by = new Quaternion();
const _grip = { from: 0, to: 0, weight: 0, toward: new Vector3(), pole: new Vector3() };

/** Brings one shoulder before the other. The face stays where it looks. */
function turnTrunk({ bones }: RigHuman, yaw: number, weight: number): void {
  _line
    .setFromMatrixPosition(bones["upperarm_l"]!.matrixWorld)
    .sub(_left.setFromMatrixPosition(bones["upperarm_r"]!.matrixWorld));
  const by = (Math.atan2(_line.dot(_ahead), _line.dot(_side)) - yaw) * weight;
  _by.setFromAxisAngle(UP, by / SPINE.length);
  for (let i = 0; i < SPINE.length; i++) {
    const bone = bones[SPINE[i]!];
    if (bone) rotateWorld(bone, _by);
  }
  const neck = bones["neck_01"];
  if (neck) rotateWorld(neck, _by.setFromAxisAngle(UP, -0.9 * by));
}

/** Leads the shaft, and both arms after it. */
function lead(model: HumanoidModel, body: RigHuman, pole: Object3D, { row, weight, both }: PoleMemory): void {
  const { upperarm_l: shoulder, upperarm_r } = body.bones;
  if (!shoulder || !upperarm_r) return;
  model.root.getWorldQuaternion(_root);
  _side.set(1, 0, 0).applyQuaternion(_root);
  _ahead.set(0, 0, 1).applyQuaternion(_root);
  const turned = both * weight;
  if (turned > 0.01) turnTrunk(body, row[AT.turn]!, turned);
  leadHand(model, body, "r", pole, row, weight);
  if (both < 0.01) return;
  _grip.from = _grip.to = (tags(pole).pega ?? 0) + row[AT.apart]!;
  _grip.toward.setFromMatrixPosition(shoulder.matrixWorld).addScaledVector(_side, 0.13).addScaledVector(UP, -0.22);
  _grip.pole.copy(_side).addScaledVector(UP, -0.4);
  _grip.weight = weight * both;
  leftHandGrip(body, pole, _grip);
}

/** Leads long shafts, and whatever the dead held: for all who are on their own feet, or were. */
export function leadHeld(model: HumanoidModel, body: RigHuman, memory: RigMemory, dt: number): void {
  const { pole } = memory;
  const { cur } = body;
  if (!cur) return;
  const clip = cur.getClip();
  const u = cur.time / clip.duration;
  const falls = clip.name === FALL;
  const left = heldBy(model, model.parts.handL);
  const falling = falls ? MathUtils.smoothstep(u, 0.1, 0.42) : 0;
  if (falling && left && !tags(left).soqueira) {
    sampleRows(FALLEN, u, _now);
    leadHand(model, body, "l", left, _now, falling);
  }
  const right = heldBy(model, model.parts.handR);
  const long = isPole(model.weaponKind);
  if (!right || tags(right).soqueira || !(falls || long)) {
    pole.weight = pole.both = 0;
    return;
  }
  const move = falls ? FALLEN : POLE_MOVES[clip.name];
  const wanted = move || AT_EASE.test(clip.name) ? 1 : 0;
  pole.weight += (wanted - pole.weight) * Math.min(1, dt * (wanted ? 8 : 14));
  if (falls && !long) pole.weight = falling;
  if (pole.weight < 0.01) {
    pole.rows = null;
    pole.both = 0;
    return;
  }
  const free = !left && !heldBy(model, model.bones["elL"]);
  pole.guard = move && move !== CARRIED ? ON_GUARD : Math.max(0, pole.guard - dt);
  if (wanted) follow(pole, move ?? (free && pole.guard > 0 ? GUARD : CARRIED), u, dt);
  pole.both = free ? pole.row[AT.both]! : 0;
  lead(model, body, right, pole);
}
