import { Matrix4, type Object3D, Quaternion, Vector3 } from "three";
import type { AnimState, HeldTags, HumanoidModel } from "../types";
import { isBow, isPole } from "../weapons/tables";
import { ANGLE, asked, PART, TIME, turnAbout } from "./clip-tracks";
import { modelAxes, rotateWorld, toSquare, toUnit, twoBoneIk } from "./ik";
import { poseLegs } from "./lower-body";
import { SHOULDER, SPINE } from "./two-hands";
import type { RigHuman, RigMemory } from "./types";

/**
 * Riders: legs stay in the saddle whatever the arms do, blows turn the trunk, and weapons are carried at rest. Poles are
 * carried so on foot, too.
 */

/** How the legs of a sitting clip are bent astride, radians. */
export const RIDE = { pitch: 0.85, spread: 0.55, calf: -0.6 } as const;

interface Carry {
  /** The weapon's shaft: up, backward, and away from the shield. */
  lam: readonly [number, number, number];
  /** The wrist from the right shoulder: down, forward, and away from the shield; metres. */
  punho: readonly [number, number, number];
}

export const CAVALEIRO = {
  /** Degrees: the turn into a blow, the lean with it, and the farthest turn of the shoulders. */
  ...{ giro: 50, inclina: 6, limite: 65 },
  tipos: {
    em_pe: { lam: [1, 0.15, 0.12], punho: [0.4, 0.06, 0.15] },
    deitado: { lam: [0.55, 0.85, 0.12], punho: [0.27, 0.22, 0.03] },
    ombro: { lam: [0.85, 0.45, 0.3], punho: [0.29, 0.19, 0.05] },
  } satisfies Record<string, Carry>,
};

const LYING = new Set(["greatsword", "grulaxe", "doubleaxe", "waraxe", "maul", "warhammer", "longsword"]);

const carryOf = (kind: string): Carry => {
  const { em_pe, deitado, ombro } = CAVALEIRO.tipos;
  if (isPole(kind) || kind === "rod") return em_pe;
  return LYING.has(kind) ? deitado : ombro;
};

const RAD = Math.PI / 180;
const _turn = new Quaternion();
const _place = new Vector3();

/** Keeps the lower body in the gait of the mount while another clip plays. */
function saddleLegs(body: RigHuman, memory: RigMemory, state: AnimState, dt: number): void {
  const { cur, actions, bones } = body;
  const riding = cur?.getClip().name.startsWith("Ride_") ? cur : null;
  if (riding && riding.getEffectiveWeight() > 0.999) {
    memory.selaT = riding.time;
    return;
  }
  const gait = state.moving ? (state.gallop ? "Ride_Gallop" : "Ride_Walk") : "Ride_Idle";
  const clip = (riding ?? actions[gait])?.getClip();
  if (!clip) return;
  if (riding) memory.selaT = riding.time;
  else memory.selaT = (memory.selaT + dt * (state.moving ? (state.rideSpeed ?? 1) : 1)) % clip.duration;
  asked[TIME] = memory.selaT;
  asked[PART] = 1;
  poseLegs(body, clip);
  bones["pelvis"]?.updateWorldMatrix(true, true);
}

/** The shoulders turn into the blow, and no further than a back allows. */
function twist(model: HumanoidModel, body: RigHuman, { rideTwist: weight }: RigMemory): void {
  const { clavicle_l: left, clavicle_r: right } = body.bones;
  const { ahead, up } = modelAxes(model.root);
  const bow = isBow(model.weaponKind);
  let shoulders = 0;
  if (left && right) {
    left.getWorldPosition(_place).sub(right.getWorldPosition(_across));
    _place.applyQuaternion(model.root.getWorldQuaternion(_part).invert());
    shoulders = Math.atan2(_place.z, _place.x);
  }
  const s = bow ? 1 : -1;
  const turn = bow || !model.weaponKind ? 0 : RAD * CAVALEIRO.giro;
  const most = RAD * CAVALEIRO.limite;
  const wanted = Math.min(most, Math.max(-most, shoulders - s * turn));
  asked[ANGLE] = ((shoulders - wanted) * weight) / SPINE.length;
  turnAbout(_turn, up);
  asked[ANGLE] = (-s * RAD * CAVALEIRO.inclina * weight) / SPINE.length;
  _turn.multiply(turnAbout(_part, ahead));
  for (const name of SPINE) {
    const bone = body.bones[name];
    if (!bone) continue;
    bone.updateWorldMatrix(true, false);
    rotateWorld(bone, _turn);
  }
}

const tags = (object: Object3D): HeldTags => object.userData;

const _shaft = new Vector3();
const _edge = new Vector3();
const _across = new Vector3();
const _hold = new Matrix4();
const _held = new Quaternion();
const _part = new Quaternion();
const _reach = { target: new Vector3(), rotation: _held, pole: new Vector3(), weight: 0 };

/** What the right fist holds by a handle. */
function inFist({ held }: HumanoidModel, socket: Object3D | undefined): Object3D | null {
  for (const item of held) if (item.visible && item.parent === socket && !tags(item).soqueira) return item;
  return null;
}

function carry(model: HumanoidModel, body: RigHuman, { rideRest: weight }: RigMemory): void {
  const { upperarm_r: upper, lowerarm_r: lower, hand_r: hand } = body.bones;
  const socket = model.parts.handR;
  const item = inFist(model, socket);
  if (!item || !socket || !upper || !lower || !hand || isBow(model.weaponKind)) return;
  const { lam, punho } = carryOf(model.weaponKind ?? "");
  model.root.getWorldQuaternion(_turn);
  _shaft.x = -lam[2];
  _shaft.y = lam[0];
  _shaft.z = -lam[1];
  toUnit(_shaft.applyQuaternion(_turn));
  toSquare(_edge.set(0, 0, 1).applyQuaternion(_turn), _shaft);
  _held.setFromRotationMatrix(_hold.makeBasis(_edge, _shaft, _across.crossVectors(_edge, _shaft)));
  _held.multiply(_part.copy(item.quaternion).invert()).multiply(_part.copy(socket.quaternion).invert());
  const scale = ((body.ombroY ?? SHOULDER) / SHOULDER) * model.root.scale.y;
  _place.x = -punho[2] * scale;
  _place.y = -punho[0] * scale;
  _place.z = punho[1] * scale;
  upper.getWorldPosition(_reach.target).add(_place.applyQuaternion(_turn));
  _reach.target.sub(_place.copy(socket.position).applyQuaternion(_held));
  _reach.pole.set(-1, -0.6, 0).applyQuaternion(_turn);
  _reach.weight = weight;
  twoBoneIk(upper, lower, hand, _reach);
}

/** A blow's pose comes fast, and the pose at rest returns slowly. */
const rest = (memory: RigMemory, busy: boolean, dt: number): void => {
  memory.rideRest += ((busy ? 0 : 1) - memory.rideRest) * Math.min(1, dt * (busy ? 14 : 6));
};

export function mountedArms(
  model: HumanoidModel,
  body: RigHuman,
  memory: RigMemory,
  state: AnimState,
  dt: number,
): void {
  if (!body.bones["upperarm_r"] || !body.bones["hand_r"] || !body.bones["spine_01"]) return;
  const busy = state.attack >= 0 || (state.cast ?? 0) > 0;
  rest(memory, busy, dt);
  memory.rideTwist += ((busy ? 1 : 0) - memory.rideTwist) * Math.min(1, dt * (busy ? 12 : 5));
  saddleLegs(body, memory, state, dt);
  if (memory.rideTwist > 0.01) twist(model, body, memory);
  if (memory.rideRest > 0.01) carry(model, body, memory);
}

/** Bends the legs of a sitter astride, for bodies without riding clips. */
export function sitLegs(model: HumanoidModel, body: RigHuman): void {
  model.root.updateWorldMatrix(true, true);
  const { ahead, side } = modelAxes(model.root);
  const about = (bone: Object3D | undefined, axis: Vector3, angle: number): void => {
    if (bone) rotateWorld(bone, _turn.setFromAxisAngle(axis, angle).clone());
  };
  for (const [letter, sign] of [
    ["l", 1],
    ["r", -1],
  ] as const) {
    about(body.bones[`thigh_${letter}`], side, RIDE.pitch);
    about(body.bones[`thigh_${letter}`], ahead, sign * RIDE.spread);
    about(body.bones[`calf_${letter}`], side, RIDE.calf);
  }
}
