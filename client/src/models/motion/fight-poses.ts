import type { Object3D } from "three";
import { clamp01, lerp } from "../../base/numbers";
import type { AnimState, Model } from "../types";
import { easeInOutQuad as ease } from "./ease";
import { lean, type Pose, type Stance } from "./pose";

/** The weapon high over the right shoulder. */
const WOUND_UP: Partial<Pose> = {
  armR: -2.35,
  outR: 0.5,
  turnR: 0,
  elbowR: -1.35,
  wristR: -0.1,
  armL: -0.75,
  outL: 0.25,
  elbowL: -0.7,
  chestYaw: -0.6,
  spine: -0.08,
  headYaw: 0.45,
};

/** The moment of the blow: the blade lies ahead at breast height, before the middle of the body. */
const STRUCK: Partial<Pose> = {
  armR: -1.25,
  outR: -0.12,
  elbowR: -0.25,
  wristR: 1.15,
  armL: -0.1,
  outL: 0.35,
  elbowL: -0.9,
  chestYaw: 0.15,
  spine: 0.16,
  headYaw: -0.1,
};

/** The blade has passed down to the left. */
const FOLLOWED: Partial<Pose> = {
  armR: -0.7,
  outR: -0.22,
  elbowR: -0.3,
  wristR: 0.95,
  armL: 0.45,
  outL: 0.4,
  elbowL: -0.9,
  chestYaw: 0.3,
  spine: 0.3,
  headYaw: -0.2,
};

/** Wind-up until .35, the blow at .45, its end at .55; from .75 on back to the carry. `firm` is 1 on standing feet. */
export function strike(pose: Pose, stance: Stance, p: number, firm: number): void {
  const carried = p < 0.35 ? 1 - ease(p / 0.35) : ease(clamp01((p - 0.75) / 0.25));
  const blow = clamp01((p - 0.35) / 0.2);
  if (blow <= 0) lean(pose, WOUND_UP, 1 - carried);
  else {
    // The blade is fastest when it arrives.
    const first = clamp01(blow * 2);
    const second = clamp01(blow * 2 - 1);
    swing(pose, first * first, 1 - (1 - second) ** 2, 1 - carried);
  }
  // The left foot steps into the blow.
  const step = (blow > 0 ? ease(blow) : 0) * (1 - carried) * firm;
  stance.foreL += 0.26 * step;
  stance.foreR -= 0.16 * step;
  stance.drop += 0.07 * step + 0.02 * firm * (1 - carried);
  pose.fore += 0.1 * step;
}

function swing(pose: Pose, first: number, second: number, k: number): void {
  for (const channel in WOUND_UP) {
    const name = channel as keyof Pose;
    const high = WOUND_UP[name] as number;
    const at = lerp(lerp(high, STRUCK[name] ?? high, first), FOLLOWED[name] ?? high, second);
    pose[name] = lerp(pose[name], at, k);
  }
}

/** Chest turned from the target, left arm and eyes on it. */
const BOW_RAISED: Partial<Pose> = {
  chestYaw: -0.3,
  spine: 0.02,
  headYaw: 0.3,
  headPitch: 0,
  armL: -1.4,
  outL: 0.3,
  elbowL: -0.12,
  turnL: 0,
  wristL: 0,
  armR: -1.5,
  outR: -0.85,
  turnR: 0,
  elbowR: -0.1,
  wristR: 0,
};
const BOW_DRAWN: Partial<Pose> = {
  ...BOW_RAISED,
  chestYaw: -0.75,
  headYaw: 0.72,
  outL: 0.75,
  armR: -0.57,
  outR: 1.75,
  turnR: -1.06,
  elbowR: -2.3,
};
const CROSSBOW: Partial<Pose> = {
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
};

export function shoot(pose: Pose, p: number, bow: boolean): void {
  if (!bow) {
    lean(pose, CROSSBOW);
    return;
  }
  lean(pose, BOW_RAISED);
  lean(pose, BOW_DRAWN, p < 0.5 ? ease(clamp01((p - 0.12) / 0.38)) : 1);
}

const CASTING: Partial<Pose> = {
  armL: -1.55,
  elbowL: -0.25,
  outL: 0.25,
  wristL: -0.5,
  spine: -0.12,
  headPitch: 0.02,
  armR: -1.65,
  elbowR: -0.2,
  outR: 0.25,
  wristR: -0.5,
};
const STAFF_RAISED: Partial<Pose> = { armR: -1.35, elbowR: -0.6, outR: 0.2, wristR: 0.4 };

/** Both hands call the spell; a staff is raised instead. */
export function cast(pose: Pose, t: number, staff: boolean): void {
  const tremble = 0.04 * Math.sin(17 * t);
  lean(pose, CASTING);
  if (staff) lean(pose, STAFF_RAISED);
  else pose.armR -= tremble;
  pose.armL += tremble;
}

const DODGE: Partial<Pose> = {
  spine: 0.75,
  chestPitch: 0.3,
  headPitch: -0.5,
  chestYaw: 0.2,
  armL: -0.9,
  elbowL: -1.7,
  outL: 0.2,
  armR: -0.7,
  elbowR: -1.7,
  outR: 0.2,
};
/** The shield before the breast, or the blade across it. */
const SHIELD_UP: Partial<Pose> = {
  spine: 0.1,
  headPitch: 0.05,
  armL: -0.43,
  outL: 0.09,
  turnL: -0.78,
  elbowL: -1.28,
  chestYaw: -0.2,
  headYaw: 0.2,
};
const BLADE_UP: Partial<Pose> = {
  spine: 0.1,
  headPitch: 0.05,
  armR: -0.09,
  outR: 0.53,
  turnR: -0.42,
  elbowR: -1.6,
  wristR: 0.67,
  chestYaw: 0.15,
};
const HURT: Partial<Pose> = {
  spine: -0.16,
  chestPitch: -0.1,
  chestYaw: 0.3,
  headPitch: 0.25,
  headYaw: 0.2,
  armL: -0.6,
  elbowL: -1.2,
  outL: 0.45,
  outR: 0.5,
};
const DRINK: Partial<Pose> = {
  armL: -1.25,
  outL: 0.2,
  turnL: -0.79,
  elbowL: -2.05,
  wristL: 0.3,
  headPitch: -0.35,
  spine: -0.06,
};
const SEARCH: Partial<Pose> = {
  spine: 0.62,
  chestPitch: 0.25,
  headPitch: -0.1,
  armL: -0.9,
  elbowL: -0.35,
  outL: 0.05,
  armR: -0.9,
  elbowR: -0.35,
  outR: 0.05,
  wristR: 0,
};

const isShield = (object: Object3D): boolean => object.userData.shield === true;

/** Rolling away, blocking, being hit, drinking, searching a body. Answers which, or null. */
export function react(pose: Pose, stance: Stance, model: Model, state: AnimState): string | null {
  if (state.dodge) {
    stance.drop += 0.34;
    stance.foreL = 0.3;
    stance.foreR = -0.32;
    lean(pose, DODGE);
    return "dodge";
  }
  if ((state.block ?? 0) > 0) {
    stance.drop += 0.05;
    lean(pose, model.held.some(isShield) ? SHIELD_UP : BLADE_UP);
    return "block";
  }
  if (state.hurt) {
    stance.drop += 0.06;
    lean(pose, HURT);
    return "hurt";
  }
  if ((state.drink ?? 0) > 0) {
    lean(pose, DRINK);
    return "drink";
  }
  if ((state.loot ?? 0) > 0) {
    stance.drop += 0.36;
    stance.foreL = 0.24;
    stance.foreR = -0.3;
    lean(pose, SEARCH);
    const reach = 0.15 * Math.sin(9 * (state.t ?? 0));
    pose.armL += reach;
    pose.armR -= reach;
    return "loot";
  }
  return null;
}
