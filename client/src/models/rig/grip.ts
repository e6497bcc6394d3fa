import { MathUtils, type Object3D, Quaternion, Vector3 } from "three";
import type { HeldTags, HumanoidModel } from "../types";
import { isBow } from "../weapons/tables";
import { ARCO_CLIP } from "./choose-clip";
import type { ClipAction } from "./clip-player";
import { asked, mixPlace, mixTurn, PART } from "./clip-tracks";
import { twoBoneIk } from "./ik";
import { FINGERS } from "./names";
import { DUAS_MAOS, leftHandGrip, miningPose } from "./two-hands";
import type { RigHuman, RigMemory, Side } from "./types";

/** Hands that hold something: clips move arms as if they were empty. */

/** How far the three joints of a finger close, in degrees: from its rest, or beyond the clip where that is not known. */
export const PEGA_DEDOS = { own: [75, 65, 42], antigo: [10, 8, 4] } as const;

/** Where a tool's handle ends, from its origin. */
const HANDLE_LEN: Readonly<Record<string, number | undefined>> = { pickaxe: 0.56, axe: 0.24, hammer: 0.33 };

const tags = (object: Object3D): HeldTags => object.userData;
const X = new Vector3(1, 0, 0);
const _turn = new Quaternion();
const _closed = new Quaternion();

const bonesOf = (side: Side): readonly string[] =>
  FINGERS.flatMap((finger) => [1, 2, 3].map((joint) => `${finger}_0${joint}_${side}`));
const FINGER_BONES: Readonly<Record<Side, readonly string[]>> = { l: bonesOf("l"), r: bonesOf("r") };

export const fingerBones = (side: Side): readonly string[] => FINGER_BONES[side];

/** Closes a hand's fingers by the asked part. */
function curlFingers(body: RigHuman, side: Side): void {
  const names = fingerBones(side);
  if (!body.bones[names[0]!]) return;
  for (let i = 0; i < names.length; i++) {
    const name = names[i]!;
    const bone = body.bones[name];
    if (!bone) continue;
    const rest = body.restDedos[name];
    const degrees = rest ? PEGA_DEDOS.own : PEGA_DEDOS.antigo;
    _closed.copy(rest ?? bone.quaternion);
    _closed.multiply(_turn.setFromAxisAngle(X, MathUtils.degToRad(degrees[i % 3]!)));
    mixTurn(bone.quaternion, _closed);
  }
}

const GRIP_POINT = new Vector3(0, -0.07, 0.01);

/** Moves a hand's socket to the middle of the closed fist, so that handles run through it. */
export function fitFistSocket(body: RigHuman, socket: Object3D, side: Side): void {
  const names = fingerBones(side);
  const bones = names.map((name) => body.bones[name]);
  const rests = names.map((name) => body.restDedos[name]);
  const joint = (finger: string, n: number) => body.bones[`${finger}_0${n}_${side}`];
  const middle = [1, 2, 3].map((n) => joint("middle", n));
  const index = joint("index", 1);
  if (!index || middle.some((bone) => !bone) || !rests.some(Boolean)) return;
  const before = bones.map((bone) => bone?.quaternion.clone());
  for (const [i, bone] of bones.entries()) if (rests[i]) bone?.quaternion.copy(rests[i]);
  asked[PART] = 1;
  curlFingers(body, side);
  body.root.updateWorldMatrix(true, true);
  const place = (bone: Object3D): Vector3 => socket.worldToLocal(bone.getWorldPosition(new Vector3()));
  const [a, b, c] = middle.map((bone) => place(bone!)) as [Vector3, Vector3, Vector3];
  const first = place(index);
  const last = joint("pinky", 1);
  const z = last ? (first.z + place(last).z) / 2 : first.z;
  for (const [i, bone] of bones.entries()) if (before[i]) bone?.quaternion.copy(before[i]);
  body.root.updateWorldMatrix(true, true);

  const det = 2 * (a.x * (b.y - c.y) + b.x * (c.y - a.y) + c.x * (a.y - b.y));
  if (Math.abs(det) < 1e-8) return;
  const [aa, bb, cc] = [a, b, c].map(({ x, y }) => x * x + y * y) as [number, number, number];
  const fist = new Vector3(
    (aa * (b.y - c.y) + bb * (c.y - a.y) + cc * (a.y - b.y)) / det,
    (aa * (c.x - b.x) + bb * (a.x - c.x) + cc * (b.x - a.x)) / det,
    z,
  );
  fist.x += 0.008 * Math.sign(fist.x - a.x);
  if (fist.distanceTo(GRIP_POINT) > 0.08) return;
  socket.position.add(fist.sub(GRIP_POINT).applyQuaternion(socket.quaternion));
  socket.userData["punho"] = true;
}

const _root = new Quaternion();
const _upright = new Quaternion();
const _handTurn = new Quaternion();
const _anchor = new Vector3();
const _offset = new Vector3();
const _reach = { target: new Vector3(), rotation: null as Quaternion | null, pole: new Vector3(), weight: 0 };

/** The bow stands upright before the left shoulder, with its back to the enemy. */
const BOW_STANDS = new Quaternion(-Math.SQRT1_2, 0, 0, Math.SQRT1_2);

/** The turn of a hand whose socket stands upright. */
const handTurn = (socket: Object3D): Quaternion =>
  _handTurn.copy(_upright).multiply(_turn.copy(socket.quaternion).invert());

/** Draws the bow during the clip of a shot. */
function arcoPose(model: HumanoidModel, body: RigHuman, attacking: boolean): void {
  const { cur } = body;
  if (cur?.getClip().name !== ARCO_CLIP) return;
  if (!attacking && cur.time > cur.getClip().duration - 0.02) return;
  const bow = heldBy(model, model.parts.handL);
  if (!bow || tags(bow).torch) return;
  model.root.getWorldQuaternion(_root);
  _upright.copy(_root).multiply(BOW_STANDS);
  const r = cur.time / cur.getClip().duration;
  // It comes with the arrow, and leaves the arms free after the shot.
  _reach.weight = Math.max(0, Math.min(r / 0.12, 1, (1 - r) / 0.3));
  holdBow(body, bow.parent!, model.root.scale);
  drawString(body, model.parts.handR, cur);
}

/** The left hand holds it ahead of its shoulder, almost as far off as the arm is long. */
function holdBow({ bones }: RigHuman, socket: Object3D, { y: high }: Vector3): void {
  const { upperarm_l: upper, lowerarm_l: lower, hand_l: hand } = bones;
  if (!upper || !lower || !hand) return;
  const { x, y, z } = lower.position;
  const { x: u, y: v, z: w } = hand.position;
  _offset.set(-0.06, 0.04, 0);
  _offset.z = 0.93 * high * (Math.sqrt(x * x + y * y + z * z) + Math.sqrt(u * u + v * v + w * w));
  _reach.target.setFromMatrixPosition(upper.matrixWorld).add(_offset.applyQuaternion(_root));
  _reach.pole.set(1, -0.3, 0).applyQuaternion(_root);
  _reach.rotation = handTurn(socket);
  twoBoneIk(upper, lower, hand, _reach);
}

/** The right hand goes from the bow to the cheek, and flies back from there when the arrow leaves. */
function drawString({ bones }: RigHuman, socket: Object3D | undefined, shot: ClipAction): void {
  const { upperarm_r: upper, lowerarm_r: lower, hand_r: hand } = bones;
  const head = bones["Head"] ?? bones["head"];
  if (!upper || !lower || !hand || !head) return;
  const r = shot.time / shot.getClip().duration;
  const drawn = Math.min(1, Math.max(0, (r - 0.12) / 0.3));
  const thrown = Math.min(1, Math.max(0, (r - 0.45) / 0.08));
  _anchor.setFromMatrixPosition(head.matrixWorld).add(_offset.set(-0.07, -0.1, -0.06).applyQuaternion(_root));
  _reach.target.add(_offset.set(-0.03, 0, -0.12).applyQuaternion(_root));
  asked[PART] = drawn * drawn * (3 - 2 * drawn);
  mixPlace(_reach.target, _anchor);
  _offset.set(-0.04, 0, -0.1).applyQuaternion(_root).add(_reach.target);
  asked[PART] = thrown;
  mixPlace(_reach.target, _offset);
  _reach.pole.set(-1, 0.25, -0.6).applyQuaternion(_root);
  _reach.rotation = socket ? handTurn(socket) : null;
  twoBoneIk(upper, lower, hand, _reach);
}

const fingersMove = new WeakMap<object, boolean>();

/** Whether the present clip closes fingers at all: others have their own idea of the hands. */
function movesFingers(action: ClipAction): boolean {
  const clip = action.getClip();
  let answer = fingersMove.get(clip);
  if (answer === undefined) {
    answer = clip.tracks.some(({ name }) => name === "middle_01_r.quaternion");
    fingersMove.set(clip, answer);
  }
  return answer;
}

const thumbOf = (side: Side): readonly string[] => [1, 2, 3].map((joint) => `thumb_0${joint}_${side}`);
const THUMBS: Readonly<Record<Side, readonly string[]>> = { l: thumbOf("l"), r: thumbOf("r") };

const thumbRests = new WeakMap<object, Map<string, Quaternion>>();

/** A thumb lies beside knuckles as it does in an idle hand, by the asked part. */
function thumbRelax(body: RigHuman, side: Side): void {
  let rests = thumbRests.get(body);
  if (!rests) {
    rests = new Map();
    thumbRests.set(body, rests);
  }
  for (const name of THUMBS[side]) {
    const bone = body.bones[name];
    if (!bone) continue;
    let rest = rests.get(name);
    if (!rest) {
      const track = body.actions["Idle_Loop"]?.getClip().tracks.find((one) => one.name === `${name}.quaternion`);
      rest = track ? new Quaternion().fromArray(track.values) : bone.quaternion.clone();
      rests.set(name, rest);
    }
    mixTurn(bone.quaternion, rest);
  }
}

/** What is seen in a hand or on a forearm. */
export function heldBy({ held }: HumanoidModel, parent: Object3D | undefined): Object3D | undefined {
  if (parent) for (const item of held) if (item.visible && item.parent === parent) return item;
  return undefined;
}

/** Brings fingers and thumb nearer to how they shall lie round what is held. */
function closeHand(body: RigHuman, memory: RigMemory, side: Side, item: Object3D | null, dt: number): void {
  const hand = memory.hands[side];
  const near = Math.min(1, 10 * dt);
  hand.closed += (hand.grasps - hand.closed) * near;
  asked[PART] = hand.closed;
  if (hand.closed > 0.01) curlFingers(body, side);
  if (!body.own) return;
  hand.thumb += ((item && tags(item).soqueira ? 1 : 0) - hand.thumb) * near;
  asked[PART] = hand.thumb;
  if (hand.thumb > 0.01) thumbRelax(body, side);
}

const _hold = { from: 0, to: 0, weight: 0, toward: null, pole: null };

/** Closes the hands round what they hold. */
export function updateGrip(model: HumanoidModel, body: RigHuman, memory: RigMemory, dt: number): void {
  const { cur } = body;
  if (!cur || !movesFingers(cur)) return;
  const { handR, handL } = model.parts;
  const { work, hands } = memory;
  const clip = cur.getClip().name;
  const borrowed = work.tool?.parent === handR ? work.tool : null;
  const right = borrowed ?? heldBy(model, handR) ?? null;
  const left = heldBy(model, handL) ?? heldBy(model, model.bones["elL"]) ?? null;
  const both = right && DUAS_MAOS[clip];
  hands.r.grasps = right ? 1 : 0;
  if (left && !tags(left).shield) hands.l.grasps = 1;
  else hands.l.grasps = Math.max(both ? cur.now : 0, memory.pole.both);
  closeHand(body, memory, "r", borrowed ? null : right, dt);
  closeHand(body, memory, "l", left, dt);
  if (both && cur.now > 0.01) {
    if (body.own && clip === "Mining_Loop") miningPose(model, body, right, work);
    else {
      const pega = tags(right).pega ?? 0;
      const end = HANDLE_LEN[borrowed ? work.toolKind : (model.weaponKind ?? "")] ?? 9;
      _hold.from = pega + both[0];
      _hold.to = Math.min(pega + both[1], end);
      _hold.weight = cur.now;
      leftHandGrip(body, right, _hold);
    }
  }
  if (isBow(model.weaponKind)) arcoPose(model, body, memory.clip.lastAtk >= 0);
}
