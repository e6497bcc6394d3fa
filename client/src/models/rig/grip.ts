import { MathUtils, type Object3D, Quaternion, Vector3 } from "three";
import { clamp } from "../../base/numbers";
import type { HeldTags, HumanoidModel } from "../types";
import { isBow } from "../weapons/tables";
import { ARCO_CLIP } from "./choose-clip";
import { basisTurn, modelAxes, twoBoneIk } from "./ik";
import { FINGERS } from "./names";
import { DUAS_MAOS, leftHandGrip, miningPose } from "./two-hands";
import type { RigHuman, RigMemory, Side } from "./types";

/** Hands that hold something: clips move arms as if they were empty. */

/** How far the three joints of a finger close, in degrees: on bodies with proportions of their own, and on older ones. */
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

export function curlFingers(body: RigHuman, side: Side, amount: number): void {
  const names = fingerBones(side);
  if (amount < 0.01 || !body.bones[names[0]!]) return;
  const degrees = PEGA_DEDOS[body.own ? "own" : "antigo"];
  for (let i = 0; i < names.length; i++) {
    const name = names[i]!;
    const bone = body.bones[name];
    if (!bone) continue;
    const angle = MathUtils.degToRad(degrees[i % 3]!);
    const rest = body.restDedos[name];
    if (body.own && rest) bone.quaternion.slerp(_closed.copy(rest).multiply(_turn.setFromAxisAngle(X, angle)), amount);
    else bone.quaternion.multiply(_turn.setFromAxisAngle(X, angle * amount));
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
  curlFingers(body, side, 1);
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

/** The weight of the bow's pose: it comes with the arrow and leaves the arms free after the shot. */
const bowWeight = (r: number): number => (r < 0.12 ? r / 0.12 : r <= 0.7 ? 1 : Math.max(0, 1 - (r - 0.7) / 0.3));

const _upright = new Quaternion();
const _handTurn = new Quaternion();
const _way = new Vector3();
const _elbow = new Vector3();
const _hand = new Vector3();
const _bowHand = new Vector3();
const _anchor = new Vector3();
const _reach = { target: new Vector3(), rotation: null as Quaternion | null, pole: new Vector3(), weight: 0 };

/** The turn of a hand whose socket stands upright. */
const handTurn = (socket: Object3D): Quaternion =>
  _handTurn.copy(_upright).multiply(_turn.copy(socket.quaternion).invert());

/** Draws the bow during the clip of a shot. */
export function arcoPose(model: HumanoidModel, body: RigHuman, attacking: boolean): void {
  const { upperarm_l: lUpper, lowerarm_l: lLower, hand_l: lHand } = body.bones;
  const { upperarm_r: rUpper, lowerarm_r: rLower, hand_r: rHand } = body.bones;
  const head = body.bones["Head"] ?? body.bones["head"];
  const { cur } = body;
  if (cur?.getClip().name !== ARCO_CLIP) return;
  const { duration } = cur.getClip();
  if (!attacking && cur.time > duration - 0.02) return;
  const { handL } = model.parts;
  const bow = heldBy(model, handL);
  if (!bow || tags(bow).torch || !handL || !head || !lUpper || !lLower || !lHand || !rUpper || !rLower || !rHand)
    return;
  const r = cur.time / duration;
  const weight = bowWeight(r);
  const { ahead, side, up } = modelAxes(model.root);
  // The bow stands upright before the left shoulder.
  _upright.copy(basisTurn(side, _way.copy(ahead).negate(), up));
  _bowHand.setFromMatrixPosition(lUpper.matrixWorld);
  _elbow.setFromMatrixPosition(lLower.matrixWorld);
  _hand.setFromMatrixPosition(lHand.matrixWorld);
  const arm = _bowHand.distanceTo(_elbow) + _elbow.distanceTo(_hand);
  _bowHand
    .addScaledVector(ahead, 0.93 * arm)
    .addScaledVector(side, -0.06)
    .addScaledVector(up, 0.04);
  _reach.target.copy(_bowHand);
  _reach.pole.copy(side).addScaledVector(up, -0.3);
  _reach.rotation = handTurn(handL);
  _reach.weight = weight;
  twoBoneIk(lUpper, lLower, lHand, _reach);

  const s = clamp((r - 0.12) / 0.3, 0, 1);
  const thrown = clamp((r - 0.45) / 0.08, 0, 1);
  _anchor
    .setFromMatrixPosition(head.matrixWorld)
    .addScaledVector(up, -0.1)
    .addScaledVector(side, -0.07)
    .addScaledVector(ahead, -0.06);
  _reach.target
    .addScaledVector(ahead, -0.12)
    .addScaledVector(side, -0.03)
    .lerp(_anchor, s * s * (3 - 2 * s))
    .addScaledVector(ahead, -0.1 * thrown)
    .addScaledVector(side, -0.04 * thrown);
  _reach.pole.copy(side).negate().addScaledVector(up, 0.25).addScaledVector(ahead, -0.6);
  _reach.rotation = model.parts.handR ? handTurn(model.parts.handR) : null;
  twoBoneIk(rUpper, rLower, rHand, _reach);
}

const fingersMove = new WeakMap<object, boolean>();

/** Whether the present clip closes fingers at all: others have their own idea of the hands. */
function movesFingers({ cur }: RigHuman): boolean {
  const clip = cur?.getClip();
  if (!clip) return false;
  let answer = fingersMove.get(clip);
  if (answer === undefined) {
    answer = clip.tracks.some(({ name }) => name === "middle_01_r.quaternion");
    fingersMove.set(clip, answer);
  }
  return answer;
}

const thumbRests = new WeakMap<object, Map<string, Quaternion>>();

/** A thumb lies beside knuckles as it does in an idle hand. */
export function thumbRelax(body: RigHuman, side: Side, weight: number): void {
  let rests = thumbRests.get(body);
  if (!rests) {
    rests = new Map();
    thumbRests.set(body, rests);
  }
  for (const joint of [1, 2, 3]) {
    const name = `thumb_0${joint}_${side}`;
    const bone = body.bones[name];
    if (!bone) continue;
    let rest = rests.get(name);
    if (!rest) {
      const track = body.actions["Idle_Loop"]?.getClip().tracks.find((one) => one.name === `${name}.quaternion`);
      rest = track ? new Quaternion().fromArray(track.values) : bone.quaternion.clone();
      rests.set(name, rest);
    }
    bone.quaternion.slerp(rest, weight);
  }
}

function ease(weights: Record<Side, number>, side: Side, to: number, dt: number): void {
  weights[side] += (to - weights[side]) * Math.min(1, 10 * dt);
}

/** What is seen in a hand or on a forearm. */
export function heldBy({ held }: HumanoidModel, parent: Object3D | undefined): Object3D | undefined {
  if (parent) for (const item of held) if (item.visible && item.parent === parent) return item;
  return undefined;
}

function restThumb(body: RigHuman, memory: RigMemory, side: Side, item: Object3D | undefined, dt: number): void {
  ease(memory.pol, side, item && tags(item).soqueira ? 1 : 0, dt);
  if (memory.pol[side] > 0.01) thumbRelax(body, side, memory.pol[side]);
}

/** Closes the hands round what they hold. */
export function updateGrip(model: HumanoidModel, body: RigHuman, memory: RigMemory, dt: number): void {
  if (!movesFingers(body)) return;
  const { handR, handL } = model.parts;
  const { work } = memory;
  const borrowed = work.tool?.parent === handR ? work.tool : null;
  const right = borrowed ?? heldBy(model, handR);
  const both = DUAS_MAOS[body.cur?.getClip().name ?? ""];
  const two = both && right ? (body.cur?.getEffectiveWeight() ?? 0) : 0;
  const forearm = model.bones["elL"];
  const left = heldBy(model, handL) ?? heldBy(model, forearm);
  const holds = left && !tags(left).shield;
  const { pega: closed } = memory;
  ease(closed, "r", right ? 1 : 0, dt);
  ease(closed, "l", holds ? 1 : Math.max(two, memory.pole.both), dt);
  if (closed.r > 0.01) curlFingers(body, "r", closed.r);
  if (closed.l > 0.01) curlFingers(body, "l", closed.l);
  if (body.own) {
    restThumb(body, memory, "r", borrowed ? undefined : right, dt);
    restThumb(body, memory, "l", left, dt);
  }
  if (two > 0.01 && right && both) {
    if (body.own && body.cur?.getClip().name === "Mining_Loop") miningPose(model, body, right, two, work.aim);
    else {
      const pega = tags(right).pega ?? 0;
      const end = HANDLE_LEN[borrowed ? work.toolKind : (model.weaponKind ?? "")] ?? 9;
      const [from, to] = [pega + both[0], Math.min(pega + both[1], end)];
      leftHandGrip(body, right, { from, to, weight: two, toward: null, pole: null });
    }
  }
  if (isBow(model.weaponKind)) arcoPose(model, body, memory.clip.lastAtk >= 0);
}
