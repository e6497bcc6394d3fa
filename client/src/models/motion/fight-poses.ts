import type { Object3D } from "three";
import { clamp01 } from "../../base/numbers";
import type { AnimState, Model } from "../types";
import { ease, type Weighted } from "./ease";
import type { Stance } from "./legs";
import { type KeyPose, keyPose, lean, type Pose, restPose } from "./pose";

/** The four moments of a blow. */
interface Blow {
  /** The weapon high over one shoulder, the weight on that side's foot. */
  raised: KeyPose;
  /** The blade lies ahead at breast height, before the middle of the body. This is when the blow counts. */
  struck: KeyPose;
  /** It has passed down to the other side. */
  passed: KeyPose;
  /** Its weight has drawn arm and shoulder after it. */
  spent: KeyPose;
}

const RAISED: Partial<Pose> = {
  armR: -2.35,
  outR: 0.5,
  turnR: 0,
  elbowR: -1.35,
  wristR: -0.1,
  armL: -0.85,
  outL: 0.25,
  turnL: 0,
  elbowL: -0.7,
  aside: -0.03,
  hipsYaw: -0.25,
  chestYaw: -0.55,
  chestRoll: 0.08,
  spine: -0.1,
  headYaw: 0.6,
};
const STRUCK: Partial<Pose> = {
  armR: -1.25,
  outR: -0.12,
  elbowR: -0.25,
  wristR: 1.15,
  armL: -0.1,
  outL: 0.35,
  elbowL: -0.9,
  aside: 0.02,
  hipsYaw: 0.05,
  chestYaw: 0.1,
  chestRoll: 0,
  spine: 0.18,
  headYaw: -0.1,
};
const PASSED: Partial<Pose> = {
  armR: -0.7,
  outR: -0.22,
  elbowR: -0.3,
  wristR: 0.95,
  armL: 0.45,
  outL: 0.4,
  elbowL: -0.9,
  aside: 0.04,
  hipsYaw: 0.15,
  chestYaw: 0.2,
  chestRoll: -0.08,
  spine: 0.32,
  headYaw: -0.25,
};
const SPENT: Partial<Pose> = {
  armR: -0.55,
  outR: -0.5,
  elbowR: -0.55,
  wristR: 0.9,
  armL: 0.55,
  elbowL: -0.7,
  hipsYaw: 0.28,
  chestYaw: 0.4,
  chestRoll: -0.1,
  spine: 0.3,
  headYaw: -0.45,
};

/** From the right shoulder down to the left. */
const ONE_HAND: Blow = {
  raised: keyPose(RAISED),
  struck: keyPose(STRUCK),
  passed: keyPose(PASSED),
  spent: keyPose(SPENT),
};
const SHIELD_ARM: Partial<Pose> = { armL: 0.15, outL: 0.45, turnL: 0, elbowL: -0.9 };
/** Every second blow comes back from the left. */
const BACK_HAND: Blow = {
  raised: keyPose({
    ...SHIELD_ARM,
    armR: -1.23,
    outR: -0.1,
    turnR: -1.32,
    elbowR: -1.73,
    wristR: 0.99,
    aside: 0.03,
    hipsYaw: 0.25,
    chestYaw: 0.5,
    chestRoll: -0.08,
    spine: -0.06,
    headYaw: -0.6,
  }),
  struck: keyPose({
    armR: -1.09,
    outR: -0.19,
    turnR: 0,
    elbowR: -0.24,
    wristR: 1.28,
    hipsYaw: 0,
    chestYaw: -0.05,
    chestRoll: 0,
    spine: 0.16,
    headYaw: 0.05,
  }),
  passed: keyPose({
    armR: -0.99,
    outR: 0.15,
    elbowR: -0.1,
    wristR: 1.22,
    aside: -0.02,
    hipsYaw: -0.12,
    chestYaw: -0.25,
    chestRoll: 0.06,
    spine: 0.22,
    headYaw: 0.25,
  }),
  spent: keyPose({ armR: -1.01, outR: 0.44, turnR: 0.5, wristR: 1.19, hipsYaw: -0.2, chestYaw: -0.4, headYaw: 0.5 }),
};
/** The left fist closes on the haft a hand below the right one. */
const BOTH_HANDS: Blow = {
  raised: keyPose({
    ...RAISED,
    armR: -1.9,
    outR: 0.1,
    elbowR: -2,
    wristR: -0.2,
    armL: -2.62,
    outL: -0.78,
    turnL: -0.3,
    elbowL: -0.69,
  }),
  struck: keyPose({ ...STRUCK, armL: -1.07, outL: -0.65, turnL: -0.04, elbowL: -0.1 }),
  passed: keyPose({ ...PASSED, outR: -0.35, armL: -0.47, outL: -0.16, turnL: -1.02, elbowL: -0.85 }),
  spent: keyPose({ ...SPENT, armL: 0, outL: -0.1, turnL: -0.49, elbowL: -1.2 }),
};

/** A wide cut from one side to the other, at breast height. */
const SWEEP: Blow = {
  raised: keyPose({
    ...SHIELD_ARM,
    armR: -1.15,
    outR: 0.95,
    turnR: 0.2,
    elbowR: -0.7,
    wristR: 1,
    aside: -0.04,
    hipsYaw: -0.45,
    chestYaw: -0.85,
    chestRoll: 0.05,
    spine: 0.05,
    headYaw: 0.85,
  }),
  struck: keyPose({ armR: -1.38, outR: 0.1, turnR: 0, elbowR: -0.1, wristR: 1.3, hipsYaw: 0, chestYaw: 0, headYaw: 0 }),
  passed: keyPose({ armR: -1.3, outR: -0.45, elbowR: -0.15, hipsYaw: 0.3, chestYaw: 0.55, spine: 0.15, headYaw: -0.5 }),
  spent: keyPose({ armR: -1.15, outR: -0.7, elbowR: -0.4, aside: 0.05, hipsYaw: 0.45, chestYaw: 0.8, headYaw: -0.75 }),
};
/** The point goes ahead, and the arm holds it there. The other hand lets go. */
const LUNGE = keyPose({
  armR: -1.5,
  outR: -0.05,
  turnR: 0,
  elbowR: -0.05,
  wristR: 1.42,
  armL: 0.75,
  outL: 0.5,
  elbowL: -0.4,
  hipsYaw: 0.2,
  chestYaw: 0.35,
  chestRoll: 0,
  spine: 0.34,
  headYaw: -0.3,
});
const THRUST: Blow = {
  raised: keyPose({
    ...SHIELD_ARM,
    armR: 0.55,
    outR: 0.3,
    turnR: 0,
    elbowR: -2,
    wristR: 1.42,
    aside: -0.03,
    hipsYaw: -0.3,
    chestYaw: -0.6,
    spine: -0.05,
    headYaw: 0.6,
  }),
  struck: LUNGE,
  passed: keyPose({ ...LUNGE }),
  spent: keyPose({ ...LUNGE }),
};
/** Straight down from above the head. */
const FROM_ABOVE: Blow = {
  raised: keyPose({
    ...SHIELD_ARM,
    armR: -2.85,
    outR: 0.12,
    turnR: 0,
    elbowR: -0.95,
    wristR: -0.3,
    hipsYaw: -0.1,
    chestYaw: -0.15,
    spine: -0.28,
    headPitch: 0.2,
  }),
  struck: keyPose({
    armR: -1.35,
    outR: -0.05,
    elbowR: -0.15,
    wristR: 1.1,
    chestYaw: 0.05,
    spine: 0.3,
    headPitch: -0.1,
  }),
  passed: keyPose({ armR: -0.75, outR: -0.1, elbowR: -0.15, wristR: 0.9, hipsYaw: 0.1, chestYaw: 0.12, spine: 0.6 }),
  spent: keyPose({
    armR: -0.55,
    outR: -0.12,
    elbowR: -0.25,
    wristR: 0.85,
    chestYaw: 0.15,
    spine: 0.66,
    headPitch: -0.25,
  }),
};

/** The blows of special moves, by the clip that asks for them. */
const CLIPS: { readonly [clip: string]: Blow | undefined } = {
  Sword_Regular_C: SWEEP,
  Sword_Regular_A: THRUST,
  Sword_Attack: FROM_ABOVE,
};

/** Too heavy or too long for one hand. */
const HEAVY = new Set(
  "greatsword waraxe doubleaxe grulaxe warhammer maul halberd warfork spear qstaff crook staff arcstaff witchstaff".split(
    " ",
  ),
);

/** How the weapon is carried, before and after the blow. */
const home = restPose();
/** The step into the blow. */
const advance: Weighted = { weight: 0 };

function blowOf({ weaponKind, held, _pose }: Model, clip?: string | null): Blow {
  const own = CLIPS[clip ?? ""];
  const heavy = HEAVY.has(weaponKind ?? "") && held.length === 1;
  // Two hands always come from above; only a thrust lets one of them go.
  if (own && (!heavy || own === THRUST)) return own;
  if (heavy) return BOTH_HANDS;
  const blows = _pose?.blows ?? 0;
  return blows > 0 && blows % 2 === 0 ? BACK_HAND : ONE_HAND;
}

/** Wind-up until .35, the blow at .45, its end at .55; from .75 on back to the carry. */
export function strike(pose: KeyPose, stance: Stance, model: Model, state: AnimState): void {
  const p = state.attack;
  lean(home, pose);
  home.weight = p < 0.35 ? 1 - p / 0.35 : (p - 0.75) / 0.25;
  ease(home);
  const blow = clamp01((p - 0.35) / 0.2);
  const { raised, struck, passed, spent } = blowOf(model, state.forceClip);
  // The blade is fastest when it arrives.
  const first = clamp01(blow * 2);
  const second = clamp01(blow * 2 - 1);
  struck.weight = first * first;
  passed.weight = 1 - (1 - second) * (1 - second);
  spent.weight = (p - 0.55) / 0.15;
  ease(spent);
  lean(pose, raised);
  lean(pose, struck);
  lean(pose, passed);
  lean(pose, spent);
  lean(pose, home);
  // Whoever stands steps into the blow with the left foot.
  advance.weight = blow;
  ease(advance);
  const firm = (1 - model.w) * (1 - home.weight);
  const step = advance.weight * firm;
  stance.left.fore += 0.26 * step;
  stance.right.fore -= 0.16 * step;
  stance.drop += 0.08 * step + 0.03 * firm;
  // He draws back before he throws himself forward.
  pose.fore += 0.15 * step - 0.05 * firm;
}

const CASTING = keyPose({
  armL: -1.15,
  elbowL: -1.15,
  outL: 0.3,
  wristL: -0.5,
  spine: -0.14,
  headPitch: 0.02,
  armR: -1.2,
  elbowR: -1.1,
  outR: 0.3,
  wristR: -0.5,
});
const STAFF_RAISED = keyPose({ armR: -1.35, elbowR: -0.6, outR: 0.2, wristR: 0.4 });

/** The last moment of the casting pose: the spell leaves the hands as they are thrown forward. */
const THROW_SECONDS = 0.2;
const THROWN = keyPose({
  armL: -1.5,
  elbowL: -0.05,
  outL: 0.02,
  wristL: 0.3,
  armR: -1.5,
  elbowR: -0.05,
  outR: 0.02,
  spine: 0.28,
  headPitch: -0.1,
});
const STAFF_THROWN = keyPose({ wristR: 1 });

/** Both hands call the spell, then throw it; a staff is raised instead. */
export function cast(pose: KeyPose, state: AnimState, staff: boolean): void {
  const t = state.t ?? 0;
  const tremble = 0.03 * Math.sin(17 * t) + 0.14 * Math.sin(4.2 * t);
  lean(pose, CASTING);
  pose.outL += 0.12 * Math.cos(4.2 * t);
  pose.outR += 0.12 * Math.cos(4.2 * t);
  pose.chestYaw += 0.1 * Math.sin(2.1 * t);
  if (staff) lean(pose, STAFF_RAISED);
  else pose.armR -= tremble;
  pose.armL += tremble;
  THROWN.weight = STAFF_THROWN.weight = clamp01((1 - (state.cast ?? 0) / THROW_SECONDS) * 3);
  lean(pose, THROWN);
  if (staff) lean(pose, STAFF_THROWN);
}

/** Rolled into a ball. */
const DODGE = keyPose({
  spine: 0.75,
  chestPitch: 0.45,
  headPitch: 0.6,
  chestYaw: 0,
  armL: -1.1,
  elbowL: -1.9,
  outL: 0.1,
  armR: -1,
  elbowR: -1.8,
  outR: 0.1,
  wristR: 0.3,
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
  fore: -0.08,
  spine: -0.22,
  chestPitch: -0.12,
  chestYaw: 0.35,
  chestRoll: 0.14,
  headPitch: 0.35,
  headYaw: 0.25,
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
