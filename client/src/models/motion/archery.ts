import { Matrix4, type Mesh, type Object3D, Quaternion, Vector3 } from "three";
import { clamp, clamp01, lerp } from "../../base/numbers";
import type { AnimState, Model } from "../types";
import { STRING } from "../weapons/bows";
import { ease, type Weighted } from "./ease";
import type { Stance } from "./legs";
import { type KeyPose, keyPose, lean, restPose } from "./pose";

/** The bow low before the chest, where the hand finds the string. */
const NOCKING = keyPose({
  hipsYaw: -0.1,
  chestYaw: -0.25,
  spine: 0.04,
  headYaw: 0.3,
  headPitch: 0.05,
  armL: -0.7,
  outL: 0.11,
  turnL: -0.12,
  elbowL: -1.11,
  wristL: 0.53,
  armR: -0.9,
  outR: 0.1,
  turnR: 0,
  elbowR: -1.2,
  wristR: 0,
});
/** Side on to the target, the arrow between eye and target. */
const AIMING = keyPose({
  hipsYaw: -0.3,
  chestYaw: -0.8,
  spine: 0.02,
  headYaw: 1,
  headPitch: 0.02,
  armL: -1.58,
  outL: 0.82,
  turnL: -0.15,
  elbowL: -0.08,
  wristL: 0.2,
  armR: -0.57,
  outR: 1.78,
  turnR: -1.43,
  elbowR: -2.15,
});
/** The string is gone from the fingers, and the hand flies back past the ear. */
const LOOSED = keyPose({ turnR: -0.9, elbowR: -2.1, headPitch: -0.04, spine: -0.03 });
const CROSSBOW = keyPose({
  chestYaw: 0.12,
  spine: 0.06,
  headYaw: -0.05,
  headPitch: 0.08,
  armL: -1.3,
  outL: -0.55,
  turnL: -0.3,
  elbowL: -0.4,
  armR: -1.05,
  outR: 0,
  turnR: 0,
  elbowR: -0.5,
  wristR: 0,
});

/** The moments of a shot, as shares of the whole. The arrow flies when the blow counts. */
const SHOT = { nocked: 0.14, drawn: 0.4, loosed: 0.45, over: 0.8 };

/** How the arms were before the shot. */
const home = restPose();
/** How far the string is drawn. */
const pull: Weighted = { weight: 0 };

function draw({ attack }: AnimState): void {
  pull.weight = (attack - SHOT.nocked) / (SHOT.drawn - SHOT.nocked);
  ease(pull);
}

export function shoot(pose: KeyPose, stance: Stance, model: Model, state: AnimState, bow: boolean): void {
  if (!bow) {
    lean(pose, CROSSBOW);
    return;
  }
  const p = state.attack;
  lean(home, pose);
  home.weight = (p - SHOT.over) / (1 - SHOT.over);
  ease(home);
  draw(state);
  lean(pose, NOCKING);
  AIMING.weight = pull.weight;
  lean(pose, AIMING);
  LOOSED.weight = clamp01((p - SHOT.loosed) / 0.05);
  lean(pose, LOOSED);
  lean(pose, home);
  // A rider's hips stay with the saddle.
  if (state.mounted) pose.chestYaw += pose.hipsYaw;
  // Whoever stands sets his left foot toward the target.
  const firm = (1 - model.w) * (1 - home.weight) * pull.weight;
  stance.left.fore += 0.14 * firm;
  stance.right.fore -= 0.14 * firm;
  stance.drop += 0.02 * firm;
}

/** From the wrist to where the fingers close. */
const FINGERS = 0.07;
/** Where the drawing elbow points, as the chest sees it: to the side. */
const ELBOW = new Vector3(-0.85, 0.1, 0.35);

/** The triangle of shoulder, elbow and hand. */
const arm = { upper: 0, lower: 0, far: 0, cos: 0, sin: 0 };
/** From the shoulder to the hand, and from that line out to the elbow. */
const hand = new Vector3();
const elbow = new Vector3();
/** The axes of the upper arm: its hinge, its length, and where the forearm goes. */
const hinged = new Vector3();
const hanging = new Vector3();
const bend = new Vector3();
const basis = new Matrix4();
const turn = new Quaternion();
/** Between the arm's own turn and that one. */
const mix = { x: 0, y: 0, z: 0, w: 1 };
/** How firmly the hand is on the string. */
const hold: Weighted = { weight: 0 };

/** Draws the string with the right hand, and the arrow on it. Call it once the bones are posed. */
export function drawBow(model: Model, state: AnimState): void {
  const bow = model.held[0] as Mesh | undefined;
  if (!bow) return;
  const p = state.dead > 0 ? -1 : state.attack;
  draw(state);
  const influences = bow.morphTargetInfluences;
  if (influences) {
    influences[0] = p > SHOT.nocked && p < SHOT.loosed ? 1 : 0;
    influences[1] = p < SHOT.loosed ? pull.weight : 0;
  }
  if (p < 0 || p > SHOT.loosed + 0.06) return;
  hold.weight = p < SHOT.loosed ? p / SHOT.nocked : 1 - (p - SHOT.loosed) / 0.06;
  ease(hold);
  reachFor(model, bow);
}

/** Bends the right arm so that its fingers close on the string. */
function reachFor({ bones }: Model, bow: Object3D): void {
  const { chest, shR, elR, haR } = bones;
  if (!chest || !shR || !elR || !haR) return;
  // Under the arrow, and from there down the left arm to the chest.
  hand.x = 0;
  hand.y = 0.02;
  hand.z = STRING.rest + pull.weight * STRING.draw;
  for (let at: Object3D | null = bow; at && at !== chest; at = at.parent)
    hand.applyQuaternion(at.quaternion).add(at.position);
  hand.sub(shR.position);
  arm.upper = -elR.position.y;
  arm.lower = FINGERS - haR.position.y;
  measure();
  pointElbow();
  aimUpperArm();
  mixInto(shR.quaternion);
  bendElbow(elR);
}

/** Finds the angle at the shoulder, and makes `hand` the way to the hand: one metre of it. */
function measure(): void {
  const { upper, lower } = arm;
  const long = Math.sqrt(hand.x * hand.x + hand.y * hand.y + hand.z * hand.z) || 1;
  hand.x /= long;
  hand.y /= long;
  hand.z /= long;
  arm.far = clamp(long, 0.1, 0.995 * (upper + lower));
  arm.cos = (upper * upper + arm.far * arm.far - lower * lower) / (2 * upper * arm.far);
  arm.sin = Math.sqrt(Math.max(0, 1 - arm.cos * arm.cos));
}

/** Square to the way to the hand. */
function pointElbow(): void {
  const along = ELBOW.x * hand.x + ELBOW.y * hand.y + ELBOW.z * hand.z;
  const x = ELBOW.x - along * hand.x;
  const y = ELBOW.y - along * hand.y;
  const z = ELBOW.z - along * hand.z;
  const long = Math.sqrt(x * x + y * y + z * z) || 1;
  elbow.x = x / long;
  elbow.y = y / long;
  elbow.z = z / long;
}

/** The arm hangs along its -y, and the elbow bends toward its z. */
function aimUpperArm(): void {
  const { cos, sin } = arm;
  hanging.x = -cos * hand.x - sin * elbow.x;
  hanging.y = -cos * hand.y - sin * elbow.y;
  hanging.z = -cos * hand.z - sin * elbow.z;
  bend.x = sin * hand.x - cos * elbow.x;
  bend.y = sin * hand.y - cos * elbow.y;
  bend.z = sin * hand.z - cos * elbow.z;
  hinged.crossVectors(hanging, bend);
  const at = basis.elements;
  at[0] = hinged.x;
  at[1] = hinged.y;
  at[2] = hinged.z;
  at[4] = hanging.x;
  at[5] = hanging.y;
  at[6] = hanging.z;
  at[8] = bend.x;
  at[9] = bend.y;
  at[10] = bend.z;
  turn.setFromRotationMatrix(basis);
}

function bendElbow({ rotation }: Object3D): void {
  const { upper, lower, far } = arm;
  const fold = Math.acos(clamp((upper * upper + lower * lower - far * far) / (2 * upper * lower), -1, 1)) - Math.PI;
  rotation.x = lerp(rotation.x, fold, hold.weight);
}

/** Turns a joint toward `turn`, as far as the hand holds the string. */
function mixInto(joint: Quaternion): void {
  const { x, y, z, w } = joint;
  const way = x * turn.x + y * turn.y + z * turn.z + w * turn.w < 0 ? -1 : 1;
  const k = hold.weight;
  mix.x = lerp(way * x, turn.x, k);
  mix.y = lerp(way * y, turn.y, k);
  mix.z = lerp(way * z, turn.z, k);
  mix.w = lerp(way * w, turn.w, k);
  const long = Math.sqrt(mix.x * mix.x + mix.y * mix.y + mix.z * mix.z + mix.w * mix.w) || 1;
  turn.x = mix.x / long;
  turn.y = mix.y / long;
  turn.z = mix.z / long;
  turn.w = mix.w / long;
  joint.copy(turn);
}
