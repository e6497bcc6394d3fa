import { MathUtils, type Object3D, Quaternion, Vector3 } from "three";
import type { HeldTags, HumanoidModel } from "../types";
import { isHafted, isPole } from "../weapons/tables";
import { heldBy } from "./grip";
import { sampleRows } from "./ik";
import { leadHand } from "./lead";
import { lunge } from "./lunge";
import { AT, CARRIED, FALL, FALLEN, GUARD, POLE_MOVES, ROW } from "./pole-moves";
import { leftHandGrip } from "./two-hands";
import type { PoleMemory, RigHuman, RigMemory } from "./types";

/**
 * Spears, halberds and staves on foot: upright beside whoever goes his way, and in both hands of whoever fights. So are
 * large axes and hammers, which hang on the way.
 */

const AT_EASE = /^(Idle|Sword_Idle|Walk|Jog|Sprint|Stroll)/;

/** Seconds in which one way to hold the shaft becomes another, and for which a fighter stays on his guard. */
const TAKES = { up: 0.14, down: 0.4 } as const;
const ON_GUARD = 2.5;

export function newPoleMemory(): PoleMemory {
  const row = new Float64Array(ROW + 1);
  row[AT.weight] = 1;
  return { row, from: new Float64Array(ROW), rows: null, passed: 1, takes: 1, guard: 0, both: 0 };
}

const tags = (object: Object3D): HeldTags => object.userData;

const _now = new Float64Array(ROW + 1);

/** Whatever follows on what, the shaft never jumps. `_now` knows which part of the clip it is. */
function follow(memory: PoleMemory, rows: readonly Float64Array[]): void {
  const { row, from } = memory;
  if (rows !== memory.rows) {
    // Whoever stands up again does it at once.
    const before = memory.rows && memory.rows !== FALLEN ? row : rows[0]!;
    for (let i = 0; i < ROW; i++) from[i] = before[i]!;
    memory.rows = rows;
    memory.passed = 0;
    memory.takes = rows === CARRIED || rows === GUARD ? TAKES.down : TAKES.up;
  }
  sampleRows(rows, _now);
  const part = Math.min(1, memory.passed / memory.takes);
  const share = part * part * (3 - 2 * part);
  for (let i = 1; i < ROW; i++) row[i] = from[i]! + (_now[i]! - from[i]!) * share;
}

const UP = new Vector3(0, 1, 0);
const _root = new Quaternion();
const _side = new Vector3();
const _grip = { from: 0, to: 0, weight: 0, toward: new Vector3(), pole: new Vector3() };

/** Leads the shaft, and both arms after it. */
function lead(model: HumanoidModel, body: RigHuman, pole: Object3D, memory: RigMemory): void {
  const { row, both } = memory.pole;
  const { upperarm_l: shoulder, upperarm_r } = body.bones;
  if (!shoulder || !upperarm_r) return;
  if (both < 0.01) {
    leadHand(model, body, "r", pole, row);
    return;
  }
  lunge(model, body, memory);
  _side.set(1, 0, 0).applyQuaternion(model.root.getWorldQuaternion(_root));
  leadHand(model, body, "r", pole, row);
  _grip.from = _grip.to = (tags(pole).pega ?? 0) + row[AT.apart]!;
  _grip.toward.setFromMatrixPosition(shoulder.matrixWorld).addScaledVector(_side, 0.13).addScaledVector(UP, -0.22);
  _grip.pole.copy(_side).addScaledVector(UP, -0.4);
  _grip.weight = both * row[AT.weight]!;
  leftHandGrip(body, pole, _grip);
}

/** What a clip does with a weapon. Large axes hang from one hand, whatever else their bearer does. */
function moveOf(clip: string, long: boolean): readonly Float64Array[] | undefined {
  const move = POLE_MOVES[clip];
  return long || move?.[0]?.[AT.both] ? move : undefined;
}

/** Leads long shafts, and whatever the dead held: for all who are on their own feet, or were. */
export function leadHeld(model: HumanoidModel, body: RigHuman, memory: RigMemory, dt: number): void {
  const { pole } = memory;
  const { row } = pole;
  const { cur } = body;
  if (!cur) return;
  const clip = cur.getClip();
  const falls = clip.name === FALL;
  const long = isPole(model.weaponKind);
  const led = long || isHafted(model.weaponKind);
  if (!falls && !led) {
    row[AT.weight] = pole.both = 0;
    return;
  }
  const left = heldBy(model, model.parts.handL);
  const right = heldBy(model, model.parts.handR);
  const u = cur.time / clip.duration;
  _now[AT.u] = u;
  // Arms fall after the body.
  _now[AT.weight] = falls ? MathUtils.smoothstep(u, 0.1, 0.42) : 0;
  if (falls && left && !tags(left).soqueira) {
    sampleRows(FALLEN, _now);
    leadHand(model, body, "l", left, _now);
  }
  if (!right || tags(right).soqueira) return;
  const move = falls ? FALLEN : moveOf(clip.name, long);
  const eased = AT_EASE.test(clip.name);
  if (falls) pole.guard = 0;
  else pole.guard = move && move !== CARRIED ? ON_GUARD : Math.max(0, pole.guard - dt);
  const wanted = move || (eased && (long || pole.guard > 0)) ? 1 : 0;
  // Who dies does not take a firmer hold of what hangs from his hand.
  if (falls) row[AT.weight] = Math.max(row[AT.weight]!, _now[AT.weight]!);
  else row[AT.weight]! += (wanted - row[AT.weight]!) * Math.min(1, dt * (wanted ? 8 : eased ? 5 : 14));
  if (row[AT.weight]! < 0.01) {
    pole.rows = null;
    pole.both = 0;
    return;
  }
  const free = !left && !heldBy(model, model.bones["elL"]);
  pole.passed += dt;
  if (wanted) follow(pole, move ?? (free && pole.guard > 0 ? GUARD : CARRIED));
  pole.both = free ? row[AT.both]! : 0;
  lead(model, body, right, memory);
}
