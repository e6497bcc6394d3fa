/**
 * Where people hold a long shaft while they fight with it, and what the dead let go. Clips swing a sword in one hand; these
 * rows lead the shaft, and the arms follow it.
 */

/** A moment of a move. All places are told from the middle between the shoulders, for a shoulder 1.45 m high. */
interface Moment {
  /** Part of the clip. */
  u: number;
  /** The right fist: to the left, up, ahead; metres. */
  fist: readonly [number, number, number];
  /** Where the head of the shaft points, likewise. */
  shaft: readonly [number, number, number];
  /** From the right fist to the left one, along the shaft. */
  apart: number;
  /** How far the left shoulder is ahead of the right one, degrees. */
  turn: number;
  /** Where the right elbow points: -1 hangs down, 0 stands off. */
  wing: number;
  /** How much of the left hand is on the shaft. Trunk and hips move only for both. */
  both: number;
  /** What the whole body adds to the clip: the trunk bends forward, degrees; hips sink, and the left foot steps out, metres. */
  lunge: readonly [bend: number, sink: number, step: number];
}

/** The numbers of a row: which of them begin with what. The last is how much of all this the arms show. */
export const AT = {
  u: 0,
  fist: 1,
  shaft: 4,
  apart: 7,
  turn: 8,
  wing: 9,
  both: 10,
  bend: 11,
  sink: 12,
  step: 13,
  weight: 14,
} as const satisfies Record<Exclude<keyof Moment, "lunge"> | "bend" | "sink" | "step" | "weight", number>;
/** So many of them are a move's own. */
export const ROW = 14;

const RAD = Math.PI / 180;

const row = ({ u, fist, shaft, apart, turn, wing, both, lunge }: Moment): Float64Array => {
  const long = Math.hypot(...shaft);
  const [bend, sink, step] = lunge;
  const way = shaft.map((part) => part / long);
  return Float64Array.of(u, ...fist, ...way, apart, turn * RAD, wing, both, bend * RAD, sink, step);
};

const READY: Moment = {
  ...{ u: 0, fist: [-0.27, -0.42, 0.06], shaft: [0.25, 0.62, 0.74], apart: 0.34, turn: 38, wing: -0.8, both: 1 },
  lunge: [0, 0, 0],
};
/** On the march it stands upright beside its bearer, who needs one hand for it. */
const UPRIGHT: Moment = {
  ...{ u: 0, fist: [-0.33, -0.37, 0.14], shaft: [-0.08, 1, -0.1], apart: 0.34, turn: 0, wing: -0.6, both: 0 },
  lunge: [0, 0, 0],
};

type Changes = readonly (readonly [u: number, change: Partial<Omit<Moment, "u">>])[];

/** Some moments, one after the other. What one does not name stays as before it. */
function after(first: Moment, changes: Changes): readonly Float64Array[] {
  let now = first;
  const rows = [row(now)];
  for (const [u, change] of changes) {
    now = { ...now, ...change, u };
    rows.push(row(now));
  }
  return rows;
}

/** From the guard through some moments back to it. */
const move = (...changes: Changes): readonly Float64Array[] => after(READY, [...changes, [0.97, READY]]);

export const CARRIED = [row(UPRIGHT)];
/** Between two blows. */
export const GUARD = [row(READY)];

/** Whatever he held falls beside him, and lies on the ground along his body. */
export const FALL = "Death01";
export const FALLEN = after(UPRIGHT, [
  [0.12, { fist: [-0.36, -0.4, 0.16], shaft: [-0.06, 0.95, 0.25], wing: -0.4 }],
  [0.22, { fist: [-0.42, -0.43, 0.2], shaft: [0.04, 0.6, 0.8], wing: -0.3 }],
  [0.31, { fist: [-0.48, -0.42, 0.2], shaft: [0, 0.12, 1], wing: -0.2 }],
  [0.44, { fist: [-0.6, -0.3, 0.14], shaft: [-0.1, 0.1, 0.95], wing: 0 }],
  [0.5, { shaft: [-0.12, 0, 1] }],
]);

export const POLE_MOVES: Readonly<Record<string, readonly Float64Array[] | undefined>> = {
  /** From over the right shoulder down before the left foot, with the whole body's weight. */
  Sword_Regular_B: move(
    [0.13, { fist: [-0.27, 0.06, 0.34], shaft: [-0.02, 0.95, -0.1], apart: 0.22, turn: 25, wing: -0.3 }],
    [0.24, { fist: [-0.24, 0.36, 0.24], shaft: [-0.12, -0.3, -0.9], apart: 0.14, turn: 5, lunge: [-12, 0, 0] }],
    [0.3, { shaft: [-0.14, -0.12, -0.95] }],
    [0.345, { fist: [-0.25, 0.25, 0.28], shaft: [-0.1, 0.75, -0.6], turn: 12, lunge: [-8, 0, 0.04] }],
    [0.39, { fist: [-0.24, 0.1, 0.32], shaft: [0, 0.9, 0.5], turn: 30, wing: 0.2, lunge: [12, 0.03, 0.12] }],
    [0.46, { fist: [-0.2, -0.36, 0.08], shaft: [0.4, -0.23, 0.85], apart: 0.17, turn: 20, lunge: [45, 0.05, 0.22] }],
    [0.72, { lunge: [47, 0.05, 0.22] }],
  ),
  /** The shaft slides through the left hand. */
  Sword_Regular_A: move(
    [0.28, { fist: [-0.35, -0.36, -0.2], shaft: [0.17, 0.06, 1], apart: 0.48, turn: 64, wing: 0, lunge: [0, 0.06, 0] }],
    [0.41, { fist: [-0.23, -0.3, 0.2], shaft: [0.12, 0, 0.99], apart: 0.2, turn: 26, lunge: [26, 0.1, 0.28] }],
    [0.62, { lunge: [24, 0.1, 0.28] }],
  ),
  /** All the way from right to left, the butt before the belly. */
  Sword_Regular_C: move(
    [0.14, { fist: [-0.28, -0.34, 0.27], shaft: [-0.1, 0.9, 0.35], apart: 0.3 }],
    [0.3, { fist: [-0.29, -0.24, 0.28], shaft: [-0.6, 0.7, -0.15], apart: 0.24, turn: 45, lunge: [-4, 0.04, 0] }],
    [0.36, { fist: [-0.07, -0.29, 0.43], shaft: [-0.79, 0.36, 0.5], apart: 0.17, turn: 30, wing: -0.3 }],
    [0.42, { fist: [-0.39, -0.38, -0.05], shaft: [0.18, 0.12, 1], apart: 0.22, turn: 58, lunge: [16, 0.08, 0] }],
    [0.53, { fist: [-0.18, -0.4, 0.12], shaft: [0.8, 0.07, 0.59], apart: 0.2, turn: -29, lunge: [22, 0.1, 0.12] }],
    [0.7, { fist: [-0.21, -0.39, 0.14], shaft: [0.87, 0.06, 0.49], turn: -33 }],
  ),
  /** From above the head. */
  Sword_Attack: move(
    [0.14, { fist: [-0.2, 0.12, 0.34], shaft: [0.02, 1, 0.05], apart: 0.2, turn: 20, lunge: [-6, 0, 0] }],
    [0.26, { fist: [-0.12, 0.36, 0.24], shaft: [0, 0.8, -0.6], apart: 0.12, turn: 4, wing: -0.1, lunge: [-16, 0, 0] }],
    [0.33, { fist: [-0.21, 0.13, 0.36], shaft: [0.02, 0.92, 0.36], turn: 25, wing: 0.3, lunge: [14, 0.04, 0.1] }],
    [0.4, { fist: [-0.24, -0.36, 0.06], shaft: [0.2, -0.16, 0.95], apart: 0.17, turn: 30, lunge: [44, 0.07, 0.14] }],
    [0.72, { lunge: [46, 0.07, 0.14] }],
  ),
  /** Across the breast. */
  Sword_Block: move(
    [0.2, { fist: [-0.32, -0.1, 0.32], shaft: [0.86, 0.42, 0.12], apart: 0.5, turn: 10 }],
    [0.6, { fist: [-0.32, -0.12, 0.28] }],
  ),
  Hit_Chest: move([0.34, { fist: [-0.34, -0.3, 0.2], shaft: [-0.1, 0.9, 0.42], apart: 0.3, lunge: [-24, 0.1, -0.1] }]),
  Hit_Head: move([0.34, { fist: [-0.34, -0.3, 0.2], shaft: [-0.05, 0.9, 0.45], apart: 0.3, lunge: [26, 0.1, -0.1] }]),
  /** At arm's length beside whoever turns over. */
  Roll: after(UPRIGHT, [
    [0.12, { fist: [-0.48, -0.1, 0.1], shaft: [-0.1, 0.15, 1], wing: 0 }],
    [0.7, {}],
    [1, UPRIGHT],
  ]),
  /** One hand raises a staff while the other one gathers the spell, and both throw it. */
  Spell_Simple_Shoot: after(UPRIGHT, [
    [0.32, { fist: [-0.36, -0.12, 0.2], shaft: [-0.1, 1, -0.2] }],
    [0.47, { fist: [-0.22, -0.08, 0.48], shaft: [0.05, 0.8, 0.6] }],
    [1, {}],
  ]),
  Consume: CARRIED,
  PickUp_Table: CARRIED,
};
