import type { BodyMaterial } from "../../client/src/audio/rules/creature-sounds";
import { synthSound } from "../../client/src/audio/rules/render";
import { type EffectName, SOUNDS } from "../../client/src/audio/rules/sounds";

/**
 * A listener without eyes. He hears as much as people do: how loud each band of the ear is, on either side, above what
 * plays already. He knows how blows on each material sound, but none of the recordings that the game plays.
 */

/** Limits of the ear's bands in Hz. What falls into one of them is heard as one. */
const LIMITS = [
  20, 50, 80, 130, 200, 300, 400, 510, 630, 770, 920, 1080, 1270, 1480, 1720, 2000, 2320, 2700, 3150, 3700, 4400, 5300,
  6400, 7700, 9500, 12000,
];
const BANDS = LIMITS.length - 1;
/** The ear takes longer over the deep ones. */
const DEEP = 4;
const LONG = 4096;
const SHORT = 1024;
/** Seconds from one moment to the next. */
const MOMENT = 0.01;
/** Power that nobody hears. */
const SILENCE = 1e-8;

/** The power in each band, moment by moment. */
type Hearing = Float32Array[];

/** The fast Fourier transform, in place. The length is a power of two. */
function transform(re: Float64Array, im: Float64Array): void {
  const n = re.length;
  for (let i = 1, j = 0; i < n; i++) {
    let bit = n >> 1;
    for (; j & bit; bit >>= 1) j ^= bit;
    j ^= bit;
    if (i >= j) continue;
    [re[i], re[j]] = [re[j]!, re[i]!];
    [im[i], im[j]] = [im[j]!, im[i]!];
  }
  for (let half = 1; half < n; half *= 2)
    for (let k = 0; k < half; k++) {
      const c = Math.cos((Math.PI * k) / half);
      const s = -Math.sin((Math.PI * k) / half);
      for (let i = k; i < n; i += 2 * half) {
        const j = i + half;
        const x = re[j]! * c - im[j]! * s;
        const y = re[j]! * s + im[j]! * c;
        re[j] = re[i]! - x;
        im[j] = im[i]! - y;
        re[i]! += x;
        im[i]! += y;
      }
    }
}

const bell = (size: number): Float64Array =>
  Float64Array.from({ length: size }, (_, i) => Math.sin((Math.PI * (i + 0.5)) / size) ** 2);
const BELLS = { [LONG]: bell(LONG), [SHORT]: bell(SHORT) };

/** Of a sound's power the bell leaves 3/8, and half of that lies in the mirrored half of the spectrum. */
const HEARD = 3 / 16;

/** Adds the power of the bands from `first` up to `last` around one sample. */
function listenAt(row: Float32Array, data: Float32Array, rate: number, at: number, first: number, last: number): void {
  const size = last <= DEEP ? LONG : SHORT;
  const re = BELLS[size].map((weight, i) => weight * (data[at - size / 2 + i] ?? 0));
  const im = new Float64Array(size);
  transform(re, im);
  let band = first;
  for (let k = Math.ceil((LIMITS[first]! * size) / rate); ; k++) {
    while (k * rate >= LIMITS[band + 1]! * size) if (++band === last) return;
    row[band]! += (re[k]! ** 2 + im[k]! ** 2) / (HEARD * size * size);
  }
}

/** What is heard from the second `from` on. */
function hear(data: Float32Array, rate: number, from: number, moments: number): Hearing {
  return Array.from({ length: moments }, (_, i) => {
    const row = new Float32Array(BANDS);
    const at = Math.round((from + i * MOMENT) * rate);
    listenAt(row, data, rate, at, 0, DEEP);
    listenAt(row, data, rate, at, DEEP, BANDS);
    return row;
  });
}

/** Moments of a blow that tell its material, and those in which the boom of a critical one goes on. */
const BLOW = 20;
const BOOM = 45;
/** Moments before a sound in which the ear takes in what plays already. */
const BEFORE = 8;
/** From the end of those to the blow: the ear's own slowness. */
const PAUSE = 5;

export interface Blow {
  material: BodyMaterial;
  critical: boolean;
}

/** A blow that the listener remembers. */
export interface Memory extends Blow {
  heard: Hearing;
}

export const MATERIALS: readonly BodyMaterial[] = ["flesh", "bone", "armor", "stone", "magic"];
/** Seeds that the game never uses. */
const UNPLAYED = [3, 4, 5, 6, 7, 8];
const SPEEDS = [0.93, 1, 1.07];
/** The engine plays every sound a little quieter, by chance; this is the middle. */
const USUAL_VOLUME = 0.925;

/** One variant at a speed, with straight lines between its samples, as browsers play it. */
function remember(name: EffectName, variant: number, speed: number, volume: number, rate: number): Hearing {
  const { data, sr } = synthSound(name, variant)!;
  const step = (sr * speed) / rate;
  const lead = LONG;
  const played = new Float32Array(lead + Math.floor((data.length - 1) / step));
  for (let i = lead; i < played.length; i++) {
    const at = (i - lead) * step;
    const k = Math.floor(at);
    played[i] = volume * (data[k]! + (data[k + 1]! - data[k]!) * (at - k));
  }
  return hear(played, rate, lead / rate - 2 * MOMENT, BOOM);
}

/** What a listener knows of blows at arm's length, when the effects are as loud as `bus`. */
export function memories(bus: number, rate: number): Memory[] {
  const loudness = (name: EffectName): number => USUAL_VOLUME * bus * (SOUNDS[name].vol ?? 0.5);
  const booms = UNPLAYED.slice(0, 2).map((v) => remember("crit", v, 1, 0.8 * loudness("crit"), rate));
  return MATERIALS.flatMap((material) => {
    const name = `hit_${material}` as const;
    return UNPLAYED.flatMap((variant) =>
      SPEEDS.flatMap((speed) => {
        const heard = remember(name, variant, speed, loudness(name), rate);
        const both = booms.map((boom) => heard.map((row, i) => row.map((power, band) => power + boom[i]![band]!)));
        return [{ material, critical: false, heard }, ...both.map((heard) => ({ material, critical: true, heard }))];
      }),
    );
  });
}

const inDecibels = (power: number): number => 10 * Math.log10(power + SILENCE);

/** What was struck about the second `t`, by the memory that explains best what is heard. */
export function recognise(known: readonly Memory[], sides: readonly Float32Array[], rate: number, t: number): Blow {
  const [left, right] = sides.map((side) =>
    hear(side, rate, t - (BEFORE + PAUSE) * MOMENT, BEFORE + PAUSE + BOOM + 4),
  ) as [Hearing, Hearing];
  const heard = left.map((row, i) => row.map((power, band) => (power + right[i]![band]!) / 2));
  const around = heard[0]!.map((_, band) => {
    let power = 0;
    for (let i = 0; i < BEFORE; i++) power += heard[i]![band]!;
    return power / BEFORE;
  });
  const loud = heard.map((row) => row.map(inDecibels));

  /** Decibels between what is heard and what this memory would add to the surroundings. */
  const misfit = (
    memory: Hearing,
    gain: number,
    late: number,
    [from, to]: readonly number[],
    bands: number,
  ): number => {
    let sum = 0;
    for (let i = from!; i < to!; i++)
      for (let band = 0; band < bands; band++) {
        const above = loud[i + late]![band]! - inDecibels(around[band]! + gain * memory[i]![band]!);
        // Something else may sound there too.
        sum += Math.max(-12, Math.min(10, above)) ** 2;
      }
    return sum / ((to! - from!) * bands);
  };
  let material: BodyMaterial = "flesh";
  let best = Infinity;
  const boom = new Map<string, number>();
  for (const memory of known)
    for (const gain of [0.7, 1, 1.4])
      for (let late = BEFORE + PAUSE - 3; late < BEFORE + PAUSE + 1; late++) {
        const body = misfit(memory.heard, gain, late, [0, BLOW], BANDS);
        if (body < best) {
          best = body;
          material = memory.material;
        }
        const key = `${memory.material} ${memory.critical}`;
        boom.set(key, Math.min(boom.get(key) ?? Infinity, misfit(memory.heard, gain, late, [4, BOOM], DEEP - 1)));
      }
  return { material, critical: boom.get(`${material} true`)! < boom.get(`${material} false`)! };
}

/** Moments that the ear needs until it judges afresh. */
const AFRESH = 9;

/**
 * How surely something sounds on the right (above 0) or on the left from the second `t` on, for so many seconds: in
 * multiples of what chance would make of the surroundings.
 */
export function leaning(sides: readonly Float32Array[], rate: number, t: number, seconds: number): number {
  const before = 18;
  const start = 25;
  const moments = Math.ceil(seconds / MOMENT);
  const [left, right] = sides.map((side) => hear(side, rate, t - start * MOMENT, start + moments)) as [
    Hearing,
    Hearing,
  ];
  let certainty = 0;
  for (let band = DEEP; band < BANDS; band++) {
    const lean = left.map((row, i) => (right[i]![band]! - row[band]!) / (right[i]![band]! + row[band]! + SILENCE));
    const mean = (part: number[]): number => part.reduce((sum, x) => sum + x, 0) / part.length;
    const usual = mean(lean.slice(0, before));
    const sway = mean(lean.slice(0, before).map((x) => (x - usual) ** 2));
    // Half a decibel is the least difference that is heard.
    certainty += (mean(lean.slice(start)) - usual) / Math.sqrt((sway * AFRESH) / Math.max(AFRESH, moments) + 0.06 ** 2);
  }
  return certainty / Math.sqrt(BANDS - DEEP);
}
