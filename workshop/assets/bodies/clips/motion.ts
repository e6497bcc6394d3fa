import { animate, makeHumanoid, setHeld } from "../../../../client/src/models/models";
import { type Pose, restPose } from "../../../../client/src/models/motion/pose";
import type { AnimState, ModelOpts } from "../../../../client/src/models/types";

/** Motions as functions of time, and the ways to make them: recorded from the game's own bodies, drawn by keys, mixed. */

/** What a clip knows beyond the poses of bodies made in code. Angles in radians unless told otherwise. */
interface Extras {
  /** How far the hands are closed: 0 hangs open, 1 is a fist. */
  fistL: number;
  fistR: number;
  /** Collar bones, beyond what the arms ask for: forward and up, degrees. */
  reachL: number;
  shrugL: number;
  reachR: number;
  shrugR: number;
  /** Turns the right hand about what it holds, so that the edge leads. */
  edge: number;
  /** 1: the feet stand where the next channels say. 0: the legs bend as the pose says. */
  planted: number;
  /** Each foot in front of the body, out from its middle, and above the ground; metres. */
  foreL: number;
  wideL: number;
  raiseL: number;
  foreR: number;
  wideR: number;
  raiseR: number;
  /** How far its toes point down, and outward. */
  toesL: number;
  outwardL: number;
  toesR: number;
  outwardR: number;
  /** The whole body tipped over, and the way that goes with it. */
  tip: number;
  tipUp: number;
  tipFore: number;
}

export type Channels = Pose & Extras;
export type Channel = keyof Channels;
export type Motion = (seconds: number) => Channels;

const HIP = 0.1;

/** How far people lift their faces while they stand, walk and fight: the game looks down on them. */
export const GAZE = -0.26;

/** Upright, arms hanging, both feet on the ground. */
export const still = (): Channels => {
  const { weight: _, ...pose } = restPose();
  return {
    ...pose,
    ...{ fistL: 0, fistR: 0, reachL: 0, shrugL: 0, reachR: 0, shrugR: 0, edge: 0 },
    ...{ planted: 1, foreL: 0, wideL: HIP, raiseL: 0, foreR: 0, wideR: HIP, raiseR: 0 },
    ...{ toesL: 0, outwardL: 0, toesR: 0, outwardR: 0, tip: 0, tipUp: 0, tipFore: 0 },
  };
};

export const CHANNELS = Object.keys(still()) as Channel[];

export interface Recording {
  look?: ModelOpts;
  held?: readonly [weapon: string | null, offhand?: string | null];
  seconds: number;
  /** What the body does at which moment of the clip. Before it, it does for a while what it does at 0. */
  state: (seconds: number) => Partial<AnimState>;
  /** Whether it begins from standing. */
  fresh?: boolean;
}

const RATE = 120;

/** Lets a body made in code do something and keeps what it shows. Its clock stands, so that it does not breathe. */
export function record(recording: Recording): Motion {
  // Only when it is needed: bodies want the game's textures first.
  let frames: readonly Channels[] | null = null;
  return (at) => {
    frames ??= framesOf(recording);
    const place = Math.min(frames.length - 1.001, Math.max(0, at * RATE));
    const [a, b] = [frames[Math.floor(place)]!, frames[Math.floor(place) + 1]!];
    return mix(a, b, place % 1);
  };
}

function framesOf({ look, held, seconds, state, fresh = false }: Recording): Channels[] {
  const model = makeHumanoid({ ...look, procedural: true });
  if (held) setHeld(model, ...held);
  const now: AnimState = { moving: false, attack: -1, dead: 0, speedK: 1, t: 0 };
  const step = (what: Partial<AnimState>): void => animate(model, { ...now, ...what }, 1 / RATE);
  for (let i = 0; i < RATE; i++) step(fresh ? {} : state(0));
  const frames: Channels[] = [];
  for (let i = 0; i <= Math.ceil(seconds * RATE) + 1; i++) {
    step(state(i / RATE));
    const { rotation, position } = model.mesh;
    const { weight: _, ...pose } = model._pose!.shown;
    // Whole somersaults are forgotten when they are over: here they would be turned back within one frame.
    const before = frames.at(-1)?.hipsPitch ?? pose.hipsPitch;
    pose.hipsPitch += 2 * Math.PI * Math.round((before - pose.hipsPitch) / (2 * Math.PI));
    frames.push({ ...still(), ...pose, planted: 0, tip: rotation.x, tipUp: position.y, tipFore: position.z });
  }
  return frames;
}

export function mix(a: Channels, b: Channels, k: number): Channels {
  const made = { ...a };
  for (const channel of CHANNELS) made[channel] += (b[channel] - a[channel]) * k;
  return made;
}

/** A moment of a drawn motion. What it does not name stays as the key before it has it. */
export type Key = readonly [seconds: number, change: Partial<Channels>];

/** The slope at a key: a curve never goes beyond its keys, and rests where it turns round. */
function slope(before: number, after: number, h0: number, h1: number): number {
  if (before * after <= 0) return 0;
  const [w0, w1] = [2 * h1 + h0, h1 + 2 * h0];
  return (w0 + w1) / (w0 / before + w1 / after);
}

/** A smooth motion through keys; a loop of that many seconds comes back to the first one. */
export function draw(keys: readonly Key[], loop?: number): Motion {
  const poses: Channels[] = [];
  for (const [, change] of keys) poses.push({ ...(poses.at(-1) ?? still()), ...change });
  const times = keys.map(([seconds]) => seconds);
  if (loop !== undefined) {
    times.push(loop);
    poses.push(poses[0]!);
  }
  const last = times.length - 1;
  const span = (i: number): number => times[i + 1]! - times[i]!;
  const rise = (i: number, channel: Channel): number => (poses[i + 1]![channel] - poses[i]![channel]) / span(i);
  const slopeAt = (i: number, channel: Channel): number => {
    if (i > 0 && i < last) return slope(rise(i - 1, channel), rise(i, channel), span(i - 1), span(i));
    return loop === undefined ? 0 : slope(rise(last - 1, channel), rise(0, channel), span(last - 1), span(0));
  };
  return (seconds) => {
    const t = loop === undefined ? seconds : ((seconds % loop) + loop) % loop;
    if (t <= times[0]!) return { ...poses[0]! };
    if (t >= times[last]!) return { ...poses[last]! };
    let i = 0;
    while (times[i + 1]! <= t) i++;
    const h = span(i);
    const u = (t - times[i]!) / h;
    const made = still();
    for (const channel of CHANNELS) {
      const [a, b] = [poses[i]![channel], poses[i + 1]![channel]];
      if (a === b) {
        made[channel] = a;
        continue;
      }
      const [p, q] = [slopeAt(i, channel) * h, slopeAt(i + 1, channel) * h];
      made[channel] = a + u * (p + u * (3 * (b - a) - 2 * p - q + u * (2 * (a - b) + p + q)));
    }
    return made;
  };
}

/** Seconds by which each part of the body is ahead of the whole: hips lead, hands follow. */
export const FOLLOW: Partial<Record<Channel, number>> = {
  ...{ hipsYaw: 0.05, hipsRoll: 0.05, aside: 0.05, fore: 0.04, chestYaw: 0.025, chestRoll: 0.025, spine: 0.02 },
  ...{ elbowR: -0.012, wristR: -0.012, elbowL: -0.03, armL: -0.02 },
};

/** Lets some channels run ahead and others behind. */
export function shifted(motion: Motion, by: Partial<Record<Channel, number>> = FOLLOW): Motion {
  const shifts = Object.entries(by) as [Channel, number][];
  return (seconds) => {
    const made = motion(seconds);
    for (const [channel, ahead] of shifts) made[channel] = motion(seconds + ahead)[channel];
    return made;
  };
}

/** Adds the changes of a layer, which says how much more of some channels there is at a moment. */
export const plus =
  (motion: Motion, layer: (seconds: number) => Partial<Channels>): Motion =>
  (seconds) => {
    const made = motion(seconds);
    for (const [channel, more] of Object.entries(layer(seconds)) as [Channel, number][]) made[channel] += more;
    return made;
  };

/** Sets some channels for good. */
export const holding =
  (motion: Motion, channels: Partial<Channels>): Motion =>
  (seconds) => ({ ...motion(seconds), ...channels });

/** The same motion at another time: `at` maps the clip's seconds to the motion's. */
export const warped =
  (motion: Motion, at: (seconds: number) => number): Motion =>
  (seconds) =>
    motion(at(seconds));

/** A line through points, level beyond its ends. */
export function line(...points: readonly (readonly [x: number, y: number])[]): (x: number) => number {
  return (x) => {
    const next = points.findIndex(([at]) => at > x);
    if (next === 0) return points[0]![1];
    if (next < 0) return points.at(-1)![1];
    const [[x0, y0], [x1, y1]] = [points[next - 1]!, points[next]!];
    return y0 + ((x - x0) / (x1 - x0)) * (y1 - y0);
  };
}
