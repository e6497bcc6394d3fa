import { TAU } from "../../../base/numbers";
import { currentRate, sampleCount } from "./rate";

/** What is done to a whole buffer once its layers are mixed, in place unless said otherwise. */

type Samples = Float32Array<ArrayBuffer>;

/** Comb filters: samples at size 2, and how much comes back. */
const COMBS = [
  [1116, 0.8],
  [1188, 0.79],
  [1277, 0.78],
  [1356, 0.77],
] as const;
const ALL_PASSES = [225, 556] as const;

const lineOf = (samples: number, size: number): Float32Array => new Float32Array(Math.round(samples * 0.5 * size));

/** A small room. Its delays are counted in samples, so it is smaller at higher rates. */
export function smallReverb(buffer: Float32Array, wet = 0.25, size = 1): void {
  const room = new Float32Array(buffer.length);
  for (const [samples, feedback] of COMBS) {
    const line = lineOf(samples, size);
    let at = 0;
    let damped = 0;
    for (let i = 0; i < room.length; i++) {
      const delayed = line[at]!;
      damped = delayed * 0.6 + damped * 0.4;
      line[at] = buffer[i]! + damped * feedback;
      room[i]! += delayed * 0.25;
      if (++at === line.length) at = 0;
    }
  }
  for (const samples of ALL_PASSES) {
    const line = lineOf(samples, size);
    let at = 0;
    for (let i = 0; i < room.length; i++) {
      const dry = room[i]!;
      const delayed = line[at]!;
      room[i] = delayed - 0.5 * dry;
      line[at] = dry + 0.5 * delayed;
      if (++at === line.length) at = 0;
    }
  }
  for (let i = 0; i < room.length; i++) buffer[i]! += room[i]! * wet;
}

export function onePoleLowpass(buffer: Float32Array, fc: number): void {
  const keep = Math.exp((-TAU * fc) / currentRate());
  let y = 0;
  for (let i = 0; i < buffer.length; i++) {
    y = buffer[i]! * (1 - keep) + y * keep;
    buffer[i] = y;
  }
}

/** Soft clipping: the harder it is driven, the denser and rougher the sound. */
export function saturate(buffer: Float32Array, drive: number): void {
  const full = Math.tanh(drive);
  for (let i = 0; i < buffer.length; i++) buffer[i] = Math.tanh(buffer[i]! * drive) / full;
}

/** Brings the largest sample to `peak`. Silence stays silent. */
export function scalePeak(buffer: Samples, peak: number): Samples {
  let largest = 0;
  for (const x of buffer) largest = Math.max(largest, Math.abs(x));
  if (largest > 0) for (let i = 0; i < buffer.length; i++) buffer[i]! *= peak / largest;
  return buffer;
}

/** `scalePeak`, and the last 12 ms fade to 0. Not for loops: they would dip at every pass. */
export function normalizePeak(buffer: Samples, peak = 0.9): Samples {
  scalePeak(buffer, peak);
  const fade = Math.min(buffer.length, sampleCount(0.012));
  for (let i = 0; i < fade; i++) buffer[buffer.length - 1 - i]! *= i / fade;
  return buffer;
}

/** A new buffer of `loopSeconds` whose end runs on into its beginning. The source is longer by the fade. */
export function loopCrossfade(buffer: Samples, loopSeconds: number, fadeSeconds: number): Samples {
  const length = sampleCount(loopSeconds);
  const fade = sampleCount(fadeSeconds);
  const loop = buffer.slice(0, length);
  for (let i = 0; i < fade; i++) loop[i] = buffer[length + i]! * (1 - i / fade) + buffer[i]! * (i / fade);
  return loop;
}
