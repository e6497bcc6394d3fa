import type { Object3D } from "three";
import { clamp01 } from "../../base/numbers";
import type { AnimState, Model } from "../types";
import { ease, type Weighted } from "./ease";
import type { Stance } from "./legs";
import { type KeyPose, keyPose, lean, restPose } from "./pose";

/** The weapon high over the right shoulder. */
const WOUND_UP = keyPose({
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
});

/** The moment of the blow: the blade lies ahead at breast height, before the middle of the body. */
const STRUCK = keyPose({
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
});

/** The blade has passed down to the left. */
const FOLLOWED = keyPose({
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
});

/** How the weapon is carried, before and after the blow. */
const home = restPose();
/** The step into the blow. */
const advance: Weighted = { weight: 0 };

/** Wind-up until .35, the blow at .45, its end at .55; from .75 on back to the carry. */
export function strike(pose: KeyPose, stance: Stance, model: Model, state: AnimState): void {
  const p = state.attack;
  lean(home, pose);
  home.weight = p < 0.35 ? 1 - p / 0.35 : (p - 0.75) / 0.25;
  ease(home);
  const blow = clamp01((p - 0.35) / 0.2);
  // The blade is fastest when it arrives.
  const first = clamp01(blow * 2);
  const second = clamp01(blow * 2 - 1);
  STRUCK.weight = first * first;
  FOLLOWED.weight = 1 - (1 - second) * (1 - second);
  lean(pose, WOUND_UP);
  lean(pose, STRUCK);
  lean(pose, FOLLOWED);
  lean(pose, home);
  // Whoever stands steps into the blow with the left foot.
  advance.weight = blow;
  ease(advance);
  const firm = (1 - model.w) * (1 - home.weight);
  const step = advance.weight * firm;
  stance.left.fore += 0.26 * step;
  stance.right.fore -= 0.16 * step;
  stance.drop += 0.07 * step + 0.02 * firm;
  pose.fore += 0.1 * step;
}

/** Chest turned from the target, left arm and eyes on it. */
const BOW_RAISED = keyPose({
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
});
const BOW_DRAWN = keyPose({
  chestYaw: -0.75,
  headYaw: 0.72,
  outL: 0.75,
  armR: -0.57,
  outR: 1.75,
  turnR: -1.06,
  elbowR: -2.3,
});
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

export function shoot(pose: KeyPose, state: AnimState, bow: boolean): void {
  if (!bow) {
    lean(pose, CROSSBOW);
    return;
  }
  lean(pose, BOW_RAISED);
  BOW_DRAWN.weight = (state.attack - 0.12) / 0.38;
  ease(BOW_DRAWN);
  lean(pose, BOW_DRAWN);
}

const CASTING = keyPose({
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
});
const STAFF_RAISED = keyPose({ armR: -1.35, elbowR: -0.6, outR: 0.2, wristR: 0.4 });

/** Both hands call the spell; a staff is raised instead. */
export function cast(pose: KeyPose, state: AnimState, staff: boolean): void {
  const tremble = 0.04 * Math.sin(17 * (state.t ?? 0));
  lean(pose, CASTING);
  if (staff) lean(pose, STAFF_RAISED);
  else pose.armR -= tremble;
  pose.armL += tremble;
}

const DODGE = keyPose({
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
});
/** The shield before the breast, or the blade across it. */
const SHIELD_UP = keyPose({
  spine: 0.1,
  headPitch: 0.05,
  armL: -0.43,
  outL: 0.09,
  turnL: -0.78,
  elbowL: -1.28,
  chestYaw: -0.2,
  headYaw: 0.2,
});
const BLADE_UP = keyPose({
  spine: 0.1,
  headPitch: 0.05,
  armR: -0.09,
  outR: 0.53,
  turnR: -0.42,
  elbowR: -1.6,
  wristR: 0.67,
  chestYaw: 0.15,
});
const HURT = keyPose({
  spine: -0.16,
  chestPitch: -0.1,
  chestYaw: 0.3,
  headPitch: 0.25,
  headYaw: 0.2,
  armL: -0.6,
  elbowL: -1.2,
  outL: 0.45,
  outR: 0.5,
});
const DRINK = keyPose({
  armL: -1.25,
  outL: 0.2,
  turnL: -0.79,
  elbowL: -2.05,
  wristL: 0.3,
  headPitch: -0.35,
  spine: -0.06,
});
const SEARCH = keyPose({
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
});

const isShield = (object: Object3D): boolean => object.userData.shield === true;

/** Rolling away, blocking, being hit, drinking, searching a body. Answers which, or null. */
export function react(pose: KeyPose, stance: Stance, model: Model, state: AnimState): string | null {
  if (state.dodge) {
    stance.drop += 0.34;
    stance.left.fore = 0.3;
    stance.right.fore = -0.32;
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
    stance.left.fore = 0.24;
    stance.right.fore = -0.3;
    lean(pose, SEARCH);
    const reach = 0.15 * Math.sin(9 * (state.t ?? 0));
    pose.armL += reach;
    pose.armR -= reach;
    return "loot";
  }
  return null;
}
