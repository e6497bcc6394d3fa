import { type Bone, type Group, type Quaternion, Vector3 } from "three";
import { type Joints, skeletonOf } from "./skeleton";

/** Poses an animal's bones: the trunk as it is told, and the legs so that their feet stand where they are wanted. */

/** One leg: its foot before and above where it stands at rest (metres), and how its joints fold beyond what that asks. */
export interface LegPose {
  fore: number;
  up: number;
  /** Turns the shin's lower end back, and the toes down; radians. */
  fold: number;
  toes: number;
}

export const LEGS = ["hind_l", "hind_r", "fore_l", "fore_r"] as const;
export type LegName = (typeof LEGS)[number];

/** Turns are radians beyond the rest: positive ones let the front of a bone sink, or turn it to its left. */
export interface Pose extends Record<LegName, LegPose> {
  up: number;
  fore: number;
  aside: number;
  pitch: number;
  yaw: number;
  roll: number;
  /** Rounds the back; negative hollows it. */
  flex: number;
  neck: number;
  head: number;
  look: number;
  jaw: number;
  tail: number;
  wag: number;
  /** How far the wings are raised: at about 1.3 they meet over the back. */
  wings: number;
  /** 1: legs hang as they will. */
  limp: number;
  /** Serpents only: how far the body is turned to its left at each joint behind the head. */
  coils?: readonly number[];
}

const leg = (): LegPose => ({ fore: 0, up: 0, fold: 0, toes: 0 });

export const standing = (): Pose => ({
  ...{
    up: 0,
    fore: 0,
    aside: 0,
    pitch: 0,
    yaw: 0,
    roll: 0,
    flex: 0,
    neck: 0,
    head: 0,
    look: 0,
    jaw: 0,
    tail: 0,
    wag: 0,
  },
  ...{ wings: 0, limp: 0, hind_l: leg(), hind_r: leg(), fore_l: leg(), fore_r: leg() },
});

/** A point or way in the plane in which the animal is drawn. */
interface Flat {
  z: number;
  y: number;
}

const minus = (a: Flat, b: Flat): Flat => ({ z: a.z - b.z, y: a.y - b.y });
const long = ({ z, y }: Flat): number => Math.hypot(z, y);
/** A turn about x: what looks ahead then looks down. */
const turned = ({ z, y }: Flat, a: number): Flat => ({
  z: z * Math.cos(a) + y * Math.sin(a),
  y: y * Math.cos(a) - z * Math.sin(a),
});
/** How far before the plumb line something hangs. */
const hang = ({ z, y }: Flat): number => Math.atan2(z, -y);

/** A leg is never quite straight. */
const REACH = 0.995;

const _place = new Vector3();
const _ahead = new Vector3();

export class Puppet {
  readonly root: Group;
  readonly bones: Record<string, Bone>;
  private readonly joints: Joints;
  private readonly hipsAt: Vector3;

  constructor(joints: Joints) {
    this.joints = joints;
    const { root, bones } = skeletonOf(joints);
    this.root = root;
    this.bones = bones;
    this.hipsAt = this.bones["hips"]!.position.clone();
  }

  pose(pose: Pose): void {
    const { bones } = this;
    const turn = (name: string, x: number, y = 0, z = 0): void => {
      bones[name]?.rotation.set(x, y, z);
    };
    const hips = bones["hips"]!;
    hips.position.copy(this.hipsAt).add(_place.set(pose.aside, pose.up, pose.fore));
    hips.rotation.set(pose.pitch - 0.5 * pose.flex, pose.yaw, pose.roll, "ZYX");
    turn("spine", 0.45 * pose.flex, -0.7 * pose.yaw);
    turn("chest", 0.55 * pose.flex, -0.7 * pose.yaw);
    turn("neck_1", 0.6 * pose.neck, 0.4 * pose.look);
    turn("neck_2", 0.4 * pose.neck, 0.3 * pose.look);
    turn("head", pose.head, 0.3 * pose.look);
    turn("jaw", pose.jaw);
    for (const [i, name] of ["tail_1", "tail_2", "tail_3"].entries())
      turn(name, pose.tail * (i ? 0.7 : 1), pose.wag * (1 + 0.35 * i));
    for (const [i, coil] of (pose.coils ?? []).entries())
      turn(`tail_${i + 1}`, 0, coil - (i ? pose.coils![i - 1]! : 0));
    for (const side of ["_l", "_r"]) {
      const way = side === "_l" ? 1 : -1;
      turn(`wing_1${side}`, -0.08, way * 0.1, way * 0.8 * pose.wings);
      turn(`wing_2${side}`, 0, way * 0.15 * pose.wings, way * 0.25 * pose.wings);
      turn(`wing_3${side}`, 0, 0, way * 0.15 * pose.wings);
    }
    this.root.updateMatrixWorld(true);
    for (const name of LEGS) this.stand(name, pose[name], pose.limp);
    this.root.updateMatrixWorld(true);
  }

  private rest(leg: string, i: number): Flat {
    const [, y, z] = this.joints[`${leg.slice(0, 4)}_${i}`]!;
    return { z, y };
  }

  /** Bends a leg so that its toes are where they are wanted. */
  private stand(leg: LegName, { fore, up, fold, toes }: LegPose, limp: number): void {
    const side = leg.slice(4);
    const parts = [1, 2, 3, 4].map((i) => this.bones[`${leg.slice(0, 4)}_${i}${side}`]);
    if (!parts[0]) return;
    const [j1, j2, j3, j4, j5] = [1, 2, 3, 4, 5].map((i) => this.rest(leg, i)) as [Flat, Flat, Flat, Flat, Flat];
    const [thigh, calf, shin, foot] = [minus(j2, j1), minus(j3, j2), minus(j4, j3), minus(j5, j4)];
    parts[0].getWorldPosition(_place);
    const hip: Flat = { z: _place.z, y: _place.y };
    _ahead.set(0, 0, 1).transformDirection(parts[0].parent!.matrixWorld);
    const lean = Math.atan2(-_ahead.y, _ahead.z);
    const tip: Flat = { z: j5.z + fore, y: j5.y + up };
    const swing = hang(minus(j5, j1)) - hang(minus(tip, hip));
    const ball = minus(tip, turned(foot, toes));
    const reach = REACH * (long(thigh) + long(calf));
    // A shin that stands too far off turns toward the hip.
    const straight = hang(shin) - hang(minus(ball, hip));
    let [turn, heel] = [swing + fold, ball];
    for (let k = 0; k <= 1; k += 0.1) {
      turn = (swing + fold) * (1 - k) + straight * k;
      heel = minus(ball, turned(shin, turn));
      if (long(minus(heel, hip)) <= reach) break;
    }
    const way = minus(heel, hip);
    const d = Math.min(reach, Math.max(long(way), 1.02 * Math.abs(long(thigh) - long(calf)) + 1e-3));
    const [a, b] = [long(thigh), long(calf)];
    const bend = Math.acos(Math.max(-1, Math.min(1, (a * a + d * d - b * b) / (2 * a * d))));
    // Knees look ahead, elbows back.
    const first = hang(way) + (leg.startsWith("hind") ? bend : -bend);
    const knee: Flat = { z: hip.z + a * Math.sin(first), y: hip.y - a * Math.cos(first) };
    const end: Flat = { z: hip.z + (way.z / long(way)) * d, y: hip.y + (way.y / long(way)) * d };
    const r1 = hang(thigh) - first;
    const r2 = hang(calf) - hang(minus(end, knee));
    const bent = [r1 - lean, r2 - r1, turn - r2, toes - turn];
    const loose = leg.startsWith("hind") ? [0.1, 0.3, -0.35, 0.35] : [0.15, -0.35, 0.45, 0.35];
    parts.forEach((part, i) => {
      part!.rotation.set(bent[i]! * (1 - limp) + loose[i]! * limp, 0, 0);
    });
  }

  /** The lowest point of the muzzle. */
  height(bone: string, offset: Vector3): number {
    return this.bones[bone]!.localToWorld(_place.copy(offset)).y;
  }

  turns(): Record<string, Quaternion> {
    return Object.fromEntries(Object.entries(this.bones).map(([name, bone]) => [name, bone.quaternion.clone()]));
  }
}
