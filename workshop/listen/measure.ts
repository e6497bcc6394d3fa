/** Figures that tell a click, a seam or a hole without ears. Levels are in decibels below full scale. */

type Samples = Float32Array<ArrayBufferLike>;

export const decibels = (level: number): number => 20 * Math.log10(Math.max(level, 1e-6));

export function peakOf(channels: readonly Samples[]): number {
  let peak = 0;
  for (const data of channels) for (const x of data) peak = Math.max(peak, Math.abs(x));
  return peak;
}

export function levelOf(data: Samples, from = 0, to = data.length): number {
  let energy = 0;
  for (let i = from; i < to; i++) energy += data[i]! * data[i]!;
  return Math.sqrt(energy / Math.max(1, to - from));
}

export interface Jump {
  /** From one sample to the next. */
  size: number;
  /** Against the average of the 8 ms around it. */
  times: number;
  /** Seconds from the beginning. */
  at: number;
}

/** Jumps smaller than this are not heard as ticks. */
const LEAST_JUMP = 0.03;

/** The jump that stands out most from those around it, after the first 30 ms: a tick, unless something begins there. */
export function worstJump(data: Samples, rate: number): Jump {
  const jumps = new Float32Array(data.length);
  for (let i = 1; i < data.length; i++) jumps[i] = Math.abs(data[i]! - data[i - 1]!);
  const reach = Math.round(0.004 * rate);
  const worst: Jump = { size: 0, times: 0, at: 0 };
  let around = 0;
  for (let i = 0; i < reach; i++) around += jumps[i] ?? 0;
  for (let i = 0; i < data.length; i++) {
    around += (jumps[i + reach] ?? 0) - (jumps[i - reach - 1] ?? 0);
    const size = jumps[i]!;
    if (i < 0.03 * rate || size < LEAST_JUMP) continue;
    const times = size / (Math.max(0, around - size) / (2 * reach) + 1e-4);
    if (times > worst.times) Object.assign(worst, { size, times, at: i / rate });
  }
  return worst;
}

/** How a loop passes its end: the step there against its usual one, and the level just before it against the whole. */
export function seamOf(data: Samples, rate: number): { step: number; dip: number } {
  let usual = 0;
  for (let i = 1; i < data.length; i++) usual += Math.abs(data[i]! - data[i - 1]!);
  const step = Math.abs(data[0]! - data[data.length - 1]!) / (usual / (data.length - 1));
  const end = levelOf(data, data.length - Math.round(0.003 * rate));
  return { step, dip: decibels(end) - decibels(levelOf(data)) };
}

/** Samples that a sound card would cut off. */
export function clippedIn(channels: readonly Samples[]): number {
  let count = 0;
  for (const data of channels) for (const x of data) if (Math.abs(x) > 1) count++;
  return count;
}

/** The longest stretch of seconds below −40 dB, looked at 50 ms at a time. Before the first sound it does not count. */
export function longestHole(channels: readonly Samples[], rate: number): number {
  const step = Math.round(0.05 * rate);
  const length = channels[0]?.length ?? 0;
  let begun = false;
  let hole = 0;
  let longest = 0;
  for (let from = 0; from + step <= length; from += step) {
    const quiet = channels.every((data) => levelOf(data, from, from + step) < 0.01);
    if (!quiet) begun = true;
    hole = quiet && begun ? hole + 0.05 : 0;
    longest = Math.max(longest, hole);
  }
  return longest;
}
