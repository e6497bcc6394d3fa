import type { Vector3 } from "three";
import { LEGS, type LegName, type LegPose, type Pose, Puppet, standing } from "./puppet";
import type { Frame, Joints } from "./skeleton";

/** The clips of animals: poses by the second. Lengths are metres, angles radians. */

export type Motion = (seconds: number) => Pose;

export interface Clip {
  seconds: number;
  motion: Motion;
}

/** How an animal moves, beyond what its measures say. */
export interface Manner {
  /** How it strikes: it throws itself at its enemy, rears, or tosses its horns. */
  strike: "bite" | "rear" | "toss";
  /** The back bends in a run, as a hunter's does. */
  supple?: boolean;
  /** How it goes, where that is not as a horse does: on two legs, or in leaps. */
  gait?: "two" | "hop" | "crawl" | "slide";
  /** It eats grass. */
  grazes?: boolean;
  /** How far its tail follows, where that is not all the way: a dragon's is long and heavy. */
  tail?: number;
  /** Half the width of its trunk, on which it lies when it is dead. */
  girth: number;
  /** It falls on the wrists of its forelegs first. Without that the elbows of long legs come out of the back. */
  kneels?: boolean;
}

const TAU = 2 * Math.PI;
const clamp01 = (x: number): number => Math.min(1, Math.max(0, x));
const ease = (x: number): number => {
  const t = clamp01(x);
  return t * t * (3 - 2 * t);
};
const lerp = (a: number, b: number, t: number): number => a + (b - a) * t;

/** Ground speeds for which walk and run are made. Long legs go faster, but not by as much as they are longer. */
export const paceOf = ({ hips }: Frame): { walk: number; run: number } => {
  const size = (hips[0] / 1.12) ** 0.25;
  return { walk: 3.4 * size, run: 7.4 * size };
};

interface Gait {
  pace: number;
  seconds: number;
  /** The share of a step for which a foot stands. */
  duty: number;
  /** When each foot comes down. */
  down: Readonly<Record<LegName, number>>;
  lift: number;
  fold: number;
}

/** The path of a foot over one step: it comes down in front, passes below the body, and swings forward. */
function stepped(u: number, gait: Gait, tall: number, hind: boolean): LegPose {
  const { duty, lift } = gait;
  const stride = gait.pace * gait.seconds * duty;
  const [front, back] = [0.48 * stride, -0.52 * stride];
  const phase = u - Math.floor(u);
  if (phase < duty) {
    const t = phase / duty;
    return { fore: lerp(front, back, t), up: 0, fold: 0, toes: 0.55 * ease((t - 0.72) / 0.28) };
  }
  const s = (phase - duty) / (1 - duty);
  const arc = Math.sin(Math.PI * s ** 0.8);
  return {
    fore: lerp(back, front, ease(s * 1.02)) + 0.05 * stride * Math.sin(Math.PI * s),
    up: lift * tall * arc,
    fold: gait.fold * (hind ? 0.65 : 1.1) * Math.sin(Math.PI * Math.min(1, s * 1.12)) ** 1.5,
    toes:
      lerp(0.55, 0, ease(s * 2)) +
      0.75 * Math.sin(Math.PI * s ** 0.7) * (1 - s) -
      0.12 * ease((s - 0.6) * 2.5) * (1 - s) * 4,
  };
}

/** When the feet come down. */
const WALK = {
  four: { hind_l: 0, fore_l: 0.36, hind_r: 0.5, fore_r: 0.86 },
  two: { hind_l: 0, fore_l: 0, hind_r: 0.5, fore_r: 0.5 },
  hop: { hind_l: 0, fore_l: 0.5, hind_r: 0.02, fore_r: 0.56 },
  slide: { hind_l: 0, fore_l: 0, hind_r: 0, fore_r: 0 },
  crawl: { hind_l: 0, fore_l: 0.5, hind_r: 0.5, fore_r: 0 },
} as const;

function walking(frame: Frame, { gait: way = "four" }: Omit<Manner, "gait"> & { gait?: keyof typeof WALK }): Clip {
  if (way === "hop") return leaping(frame, 0.7);
  const tall = frame.hips[0];
  const { walk: pace } = paceOf(frame);
  const seconds = 0.66 * (tall / 1.12) ** 0.5;
  const gait: Gait = { pace, seconds, duty: 0.53, down: WALK[way], lift: 0.1, fold: 0.75 };
  const swing = way === "crawl" ? 4 : 1;
  const sink = 0.035 * tall;
  return {
    seconds,
    motion: (at) => {
      const u = at / seconds;
      const pose = standing();
      for (const leg of LEGS) pose[leg] = stepped(u - gait.down[leg], gait, tall, leg.startsWith("hind"));
      const beat = Math.sin(2 * TAU * (u + 0.05));
      pose.up = -sink + 0.011 * tall * beat;
      pose.pitch = 0.012 * Math.sin(2 * TAU * (u + 0.2));
      pose.yaw = swing * 0.045 * Math.sin(TAU * (u + 0.06));
      pose.roll = 0.025 * Math.sin(TAU * (u + 0.1));
      pose.neck = 0.05 + 0.035 * Math.sin(2 * TAU * (u + 0.3));
      pose.head = -0.03 - 0.03 * Math.sin(2 * TAU * (u + 0.24));
      pose.look = swing * -0.03 * Math.sin(TAU * (u + 0.06));
      pose.tail = 0.1 + 0.05 * beat;
      pose.wag = 0.14 * Math.sin(TAU * u);
      pose.wings = WINGS + 0.16 * Math.sin(TAU * u);
      return pose;
    },
  };
}

/** A gallop: hind legs gather under the body and throw it over the front ones, then all four are in the air. */
/** Both hind legs throw it forward, and it lands on the front ones. */
function leaping(frame: Frame, share: number): Clip {
  const tall = frame.hips[0];
  const pace = paceOf(frame)[share < 1 ? "walk" : "run"];
  const seconds = (share < 1 ? 0.42 : 0.36) * (tall / 0.2) ** 0.4;
  const gait: Gait = { pace, seconds, duty: 0.4, down: WALK.hop, lift: 0.5, fold: 0.5 };
  return {
    seconds,
    motion: (at) => {
      const u = at / seconds;
      const pose = standing();
      for (const leg of LEGS) pose[leg] = stepped(u - gait.down[leg], gait, tall, leg.startsWith("hind"));
      const flight = Math.sin(TAU * (u - 0.2));
      pose.up = tall * (0.14 + 0.24 * flight) * share;
      pose.pitch = -0.22 * Math.sin(TAU * (u + 0.02)) * share;
      pose.flex = 0.4 * Math.cos(TAU * (u + 0.05)) * share;
      pose.neck = 0.15 * Math.sin(TAU * (u + 0.05)) * share;
      return pose;
    },
  };
}

function running(frame: Frame, { supple, gait: way }: Manner): Clip {
  if (way === "hop") return leaping(frame, 1);
  const tall = frame.hips[0];
  const { run: pace } = paceOf(frame);
  const seconds = 0.48 * (tall / 1.12) ** 0.45;
  const down = way
    ? WALK[way]
    : supple
      ? { hind_l: 0, hind_r: 0.09, fore_r: 0.44, fore_l: 0.56 }
      : { hind_l: 0, hind_r: 0.13, fore_l: 0.34, fore_r: 0.5 };
  const gait: Gait = { pace, seconds, duty: 0.27, down, lift: 0.2, fold: 1.35 };
  const bend = supple ? 0.34 : 0.1;
  return {
    seconds,
    motion: (at) => {
      const u = at / seconds;
      const pose = standing();
      for (const leg of LEGS) pose[leg] = stepped(u - down[leg], gait, tall, leg.startsWith("hind"));
      // Highest when all feet are off the ground, just before the hind legs land.
      const flight = Math.cos(TAU * (u + 0.12));
      pose.up = tall * (-0.045 + 0.032 * flight);
      pose.pitch = 0.085 * Math.sin(TAU * (u + 0.02)) - 0.02;
      pose.flex = bend * Math.cos(TAU * (u + 0.03)) + 0.1 * bend;
      pose.neck = 0.16 - 0.11 * Math.sin(TAU * (u - 0.02));
      pose.head = -0.1 + 0.07 * Math.sin(TAU * (u + 0.04));
      pose.tail = 0.62 + 0.13 * Math.sin(TAU * (u + 0.3));
      pose.wag = 0.05 * Math.sin(TAU * u);
      pose.jaw = supple ? 0.12 + 0.05 * flight : 0;
      pose.wings = 0.4 + 0.42 * Math.sin(TAU * (u + 0.1));
      return pose;
    },
  };
}

/** It breathes, looks about and shifts its weight. All waves close after the clip's length. */
function idling(frame: Frame): Clip {
  const seconds = 5;
  const tall = frame.hips[0];
  return {
    seconds,
    motion: (at) => {
      const wave = (times: number, late = 0): number => Math.sin(TAU * (times * (at / seconds) + late));
      const pose = standing();
      pose.up = 0.0035 * tall * wave(2) - 0.004 * tall;
      pose.aside = 0.012 * tall * wave(1, 0.1);
      pose.roll = -0.012 * wave(1, 0.1);
      pose.pitch = 0.006 * wave(2, 0.1);
      pose.neck = 0.03 * wave(1, 0.2) + 0.018 * wave(2);
      pose.head = -0.02 * wave(2, 0.05) - 0.02 * wave(1, 0.2);
      // It looks to one side, holds, and looks back.
      pose.look =
        0.32 * (ease((at - 0.8) / 0.5) - ease((at - 2.1) / 0.7)) -
        0.14 * (ease((at - 3.2) / 0.5) - ease((at - 4.2) / 0.6));
      pose.wag = 0.16 * wave(3) * (0.6 + 0.4 * wave(1, 0.3));
      pose.tail = 0.03 * wave(1);
      pose.wings = WINGS + 0.07 * wave(1) + 0.03 * wave(2);
      return pose;
    },
  };
}

/** Lowers the head until the mouth is at the grass. */
function grazing(frame: Frame, joints: Joints, muzzle: Vector3): Clip {
  const seconds = 3.2;
  const puppet = new Puppet(joints);
  const bowed = (share: number): Pose => {
    const pose = standing();
    pose.neck = 1.75 * share;
    pose.head = -0.55 * share;
    // Long legs are spread so that a short neck comes down.
    const spread = ease((share - 0.55) / 0.45);
    pose.pitch = 0.1 * spread;
    pose.up = -0.03 * frame.hips[0] * spread;
    pose.fore_l.fore = 0.1 * frame.hips[0] * spread;
    pose.fore_r.fore = -0.12 * frame.hips[0] * spread;
    return pose;
  };
  let [low, high] = [0, 1.25];
  for (let i = 0; i < 12; i++) {
    const middle = (low + high) / 2;
    puppet.pose(bowed(middle));
    if (puppet.height("head", muzzle) > 0.03 * frame.hips[0]) low = middle;
    else high = middle;
  }
  return {
    seconds,
    motion: (at) => {
      const wave = (times: number, late = 0): number => Math.sin(TAU * (times * (at / seconds) + late));
      const pose = bowed(low);
      const tug = Math.max(0, wave(2)) ** 3;
      pose.neck -= 0.05 * tug + 0.02;
      pose.head += 0.1 * tug + 0.035 * wave(8);
      pose.look = 0.13 * wave(1);
      pose.jaw = 0.05 * (1 + wave(8, 0.2));
      pose.wag = 0.2 * wave(3) * (0.6 + 0.4 * wave(1, 0.3));
      pose.up += 0.003 * frame.hips[0] * wave(1);
      return pose;
    },
  };
}

type Flat = Exclude<keyof Pose, LegName | "coils">;
type Key = readonly [
  seconds: number,
  pose: Partial<Record<Flat, number>>,
  legs?: Partial<Record<LegName, Partial<LegPose>>>,
];

/** Poses drawn at some moments; between them all goes on smoothly. What a key does not name is at rest. */
function drawn(keys: readonly Key[]): Clip {
  const seconds = keys.at(-1)![0];
  return {
    seconds,
    motion: (at) => {
      const next = keys.findIndex(([time]) => time > at);
      const b = keys[next < 0 ? keys.length - 1 : next]!;
      const a = keys[next < 0 ? keys.length - 1 : next - 1]!;
      const t = b === a ? 1 : ease((at - a[0]) / (b[0] - a[0]));
      const pose = standing();
      for (const key of Object.keys(pose) as (keyof Pose)[]) {
        if ((LEGS as readonly string[]).includes(key)) {
          const leg = pose[key as LegName];
          for (const part of Object.keys(leg) as (keyof LegPose)[])
            leg[part] = lerp(a[2]?.[key as LegName]?.[part] ?? 0, b[2]?.[key as LegName]?.[part] ?? 0, t);
        } else pose[key as Flat] = lerp(a[1][key as Flat] ?? 0, b[1][key as Flat] ?? 0, t);
      }
      return pose;
    },
  };
}

/** The blow counts at .33 s. */
const STRIKES: Readonly<Record<Manner["strike"], (tall: number) => Clip>> = {
  bite: (h) =>
    drawn([
      [0, {}],
      [
        0.17,
        { up: -0.13 * h, fore: -0.16 * h, pitch: 0.09, neck: -0.3, head: 0.22, jaw: 0.12, tail: 0.3 },
        { fore_l: { fore: -0.02 * h } },
      ],
      [
        0.29,
        { up: 0.0, fore: 0.3 * h, pitch: -0.13, flex: -0.16, neck: 0.28, head: -0.3, jaw: 0.72, tail: 0.5 },
        { fore_l: { fore: 0.42 * h, up: 0.16 * h, fold: 0.5 }, fore_r: { fore: 0.3 * h, up: 0.1 * h, fold: 0.7 } },
      ],
      [
        0.34,
        { up: -0.05 * h, fore: 0.38 * h, pitch: 0.02, neck: 0.34, head: -0.05, jaw: 0.04, tail: 0.4 },
        { fore_l: { fore: 0.5 * h }, fore_r: { fore: 0.34 * h, up: 0.03 * h } },
      ],
      [
        0.46,
        { up: -0.06 * h, fore: 0.36 * h, pitch: 0.03, neck: 0.3, head: 0.04, look: 0.3, jaw: 0.06, tail: 0.2 },
        { fore_l: { fore: 0.5 * h }, fore_r: { fore: 0.36 * h } },
      ],
      [
        0.6,
        { up: -0.04 * h, fore: 0.24 * h, pitch: 0.02, neck: 0.15, look: -0.16, jaw: 0.05 },
        { fore_l: { fore: 0.3 * h, up: 0.05 * h, fold: 0.3 }, fore_r: { fore: 0.34 * h } },
      ],
      [0.95, {}],
    ]),
  rear: (h) =>
    drawn([
      [0, {}],
      [0.08, { up: -0.06 * h, fore: -0.05 * h, pitch: 0.04, neck: 0.1 }],
      [
        0.24,
        { up: 0.0, fore: -0.02 * h, pitch: -0.5, flex: -0.1, neck: -0.1, head: 0.42, jaw: 0.2, tail: 0.35 },
        {
          fore_l: { fore: 0.32 * h, up: 0.62 * h, fold: 1.1, toes: 0.8 },
          fore_r: { fore: 0.16 * h, up: 0.5 * h, fold: 1.4, toes: 0.9 },
        },
      ],
      [
        0.33,
        { up: -0.05 * h, fore: 0.14 * h, pitch: -0.1, neck: 0.26, head: 0.1, tail: 0.3 },
        { fore_l: { fore: 0.4 * h, up: 0.1 * h }, fore_r: { fore: 0.2 * h, up: 0.03 * h } },
      ],
      [
        0.42,
        { up: -0.08 * h, fore: 0.13 * h, pitch: 0.05, neck: 0.32, head: 0.05 },
        { fore_l: { fore: 0.38 * h }, fore_r: { fore: 0.18 * h } },
      ],
      [
        0.62,
        { up: -0.03 * h, fore: 0.06 * h, neck: 0.1 },
        { fore_l: { fore: 0.2 * h, up: 0.07 * h, fold: 0.5 }, fore_r: { fore: 0.12 * h } },
      ],
      [1, {}],
    ]),
  toss: (h) =>
    drawn([
      [0, {}],
      [0.19, { up: -0.07 * h, fore: -0.1 * h, pitch: 0.07, neck: 0.55, head: 0.5, tail: 0.3 }],
      [
        0.33,
        { up: -0.02 * h, fore: 0.24 * h, pitch: -0.04, neck: 0.02, head: -0.1, look: 0.12, tail: 0.4 },
        { fore_l: { fore: 0.34 * h, up: 0.03 * h }, fore_r: { fore: 0.16 * h } },
      ],
      [
        0.43,
        { up: 0.0, fore: 0.25 * h, pitch: -0.08, neck: -0.28, head: -0.3, look: 0.16 },
        { fore_l: { fore: 0.34 * h }, fore_r: { fore: 0.16 * h } },
      ],
      [
        0.62,
        { fore: 0.14 * h, neck: -0.06 },
        { fore_l: { fore: 0.2 * h, up: 0.05 * h, fold: 0.4 }, fore_r: { fore: 0.14 * h } },
      ],
      [0.95, {}],
    ]),
};

const flinching = (h: number): Clip =>
  drawn([
    [0, {}],
    [
      0.08,
      {
        up: -0.05 * h,
        fore: -0.08 * h,
        aside: 0.03 * h,
        roll: -0.07,
        yaw: 0.07,
        neck: -0.26,
        head: 0.3,
        look: 0.3,
        jaw: 0.3,
        tail: -0.2,
      },
      { fore_l: { up: 0.04 * h, fold: 0.3 } },
    ],
    [
      0.2,
      { up: -0.06 * h, fore: -0.07 * h, aside: 0.03 * h, roll: -0.05, neck: -0.12, head: 0.15, look: 0.2, jaw: 0.1 },
    ],
    [0.5, {}],
  ]);

/** The legs give, and it falls on its side. */
function dying({ hips: [h] }: Frame, { girth, kneels }: Manner, joints: Joints): Clip {
  const [, high] = joints["hips"]!;
  const lying = { roll: -Math.PI / 2, up: girth * 0.92 - high, aside: 0.45 * high, limp: 1, wings: 1.1 };
  return drawn([
    [0, { wings: WINGS }],
    [0.14, { up: -0.05 * h, neck: -0.3, head: 0.35, jaw: 0.3, roll: -0.05, wings: 1.1 }],
    [
      0.42,
      {
        up: -0.42 * h,
        aside: 0.05 * h,
        pitch: 0.07,
        roll: -0.3,
        neck: 0.1,
        head: 0.1,
        jaw: 0.2,
        limp: 0.25,
      },
      kneels ? { fore_l: { fold: 1.4 }, fore_r: { fold: 1.4 } } : {},
    ],
    [0.78, { ...lying, up: lying.up + 0.02 * h, neck: 0.2, look: -0.1, jaw: 0.2, tail: 0.2 }],
    [0.9, { ...lying, up: lying.up + 0.035 * h, neck: 0.1, look: 0.06, jaw: 0.24, tail: 0.2 }],
    [1.05, { ...lying, neck: 0.14, look: -0.3, jaw: 0.2, tail: 0.25 }],
    [1.3, { ...lying, neck: 0.14, look: -0.3, jaw: 0.2, tail: 0.25 }],
  ]);
}

/** Wings are half raised while nothing else is told of them, and beat down with a blow. */
const WINGS = 0.46;

function winged({ seconds, motion }: Clip, beats: boolean): Clip {
  return {
    seconds,
    motion: (at) => {
      const pose = motion(at);
      const up = ease(at / 0.2) - ease((at - 0.22) / 0.14) * 1.9 + ease((at - 0.4) / 0.5) * 0.9;
      if (!pose.wings) pose.wings = WINGS + (beats ? 0.55 * up : 0);
      return pose;
    },
  };
}

/** A heavy tail follows less. */
function heavy({ seconds, motion }: Clip, share: number): Clip {
  return {
    seconds,
    motion: (at) => {
      const pose = motion(at);
      pose.tail *= share;
      pose.wag *= Math.sqrt(share);
      return pose;
    },
  };
}

const COILS = 8;

/** Coiled at rest; on its way the body follows in waves. */
function sliding(clips: Record<string, Clip>, frame: Frame): Record<string, Clip> {
  const pace = paceOf(frame);
  const coil = (i: number): number => 0.62 * Math.sin(i * 0.8 + 0.5);
  const wave = (i: number, u: number): number => 0.7 * Math.sin(TAU * u - 0.85 * i) * Math.min(1, 0.4 + 0.2 * i);
  const over = ({ seconds, motion }: Clip, turn: (i: number, u: number) => number, level = false): Clip => ({
    seconds,
    motion: (at) => {
      const { pitch, up, roll, aside, yaw, ...pose } = motion(at);
      const coils = Array.from({ length: COILS }, (_, i) => turn(i + 1, at / seconds));
      return { ...pose, pitch: 0, up: 0, roll: 0, aside: 0, yaw: level ? 0 : 0.4 * yaw, tail: 0, wag: 0, coils };
    },
  });
  const dead = drawn([
    [0, {}],
    [0.2, { neck: -0.5, head: 0.4, jaw: 0.4 }],
    [0.6, { neck: 1.15, head: -0.5, look: 0.3, jaw: 0.3 }],
    [0.75, { neck: 1.02, head: -0.45, look: 0.4, jaw: 0.25 }],
    [1, { neck: 1.12, head: -0.5, look: 0.45, jaw: 0.2 }],
  ]);
  const gaits = { Walk_Loop: 3.9 / pace.walk, Run_Loop: 3.9 / pace.run };
  return Object.fromEntries(
    Object.entries(clips).map(([name, clip]) => {
      if (name === "Death") return [name, over(dead, coil)];
      const seconds = gaits[name as keyof typeof gaits];
      if (!seconds)
        return [name, over(clip, (i, u) => coil(i) + (name === "Idle_Loop" ? 0.05 * Math.sin(TAU * u + i) : 0))];
      const still = (at: number): Pose => ({
        ...standing(),
        neck: 0.18 + 0.04 * Math.sin((2 * TAU * at) / seconds),
        look: -0.2 * Math.sin((TAU * at) / seconds),
      });
      return [name, over({ seconds, motion: still }, wave)];
    }),
  );
}

/** All clips of a four-legged animal, by the names the game asks for. `muzzle` lies on its head, from the head's joint. */
export function quadClips(frame: Frame, joints: Joints, manner: Manner, muzzle: Vector3): Record<string, Clip> {
  const clips: Record<string, Clip> = {
    Idle_Loop: idling(frame),
    Walk_Loop: walking(frame, manner),
    Run_Loop: running(frame, manner),
    Attack: winged(STRIKES[manner.strike](frame.hips[0]), true),
    Hit: winged(flinching(frame.hips[0]), false),
    Death: dying(frame, manner, joints),
    ...(manner.grazes && { Eat_Loop: grazing(frame, joints, muzzle) }),
  };
  const { tail = 1 } = manner;
  if (manner.gait === "slide") return sliding(clips, frame);
  return Object.fromEntries(Object.entries(clips).map(([name, clip]) => [name, heavy(clip, tail)]));
}
