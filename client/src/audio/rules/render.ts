import { atRate, hashName, lcgRandom, SYNTH_RATE } from "./kit/rate";
import { type EffectName, SOUNDS } from "./sounds";

/** The samples of one variant, and how many of them make a second. */
export interface RenderedSound {
  data: Float32Array<ArrayBuffer>;
  sr: number;
}

/** Makes one variant of a sound: the same samples each time and on every thread. Null for an unknown name. */
export function synthSound(name: string, variant: number): RenderedSound | null {
  const def = SOUNDS[name];
  if (!def) return null;
  const sr = def.sr ?? SYNTH_RATE;
  const rng = lcgRandom(hashName(name) + 7919 * variant);
  return { data: atRate(sr, () => def.gen(rng, variant)), sr };
}

export function renderVariants(name: string): RenderedSound[] {
  const variants: RenderedSound[] = [];
  for (let v = 0; v < (SOUNDS[name]?.vars ?? 0); v++) variants.push(synthSound(name, v)!);
  return variants;
}

/** All sounds, those that the first seconds of play need at the head. */
export function renderOrder(): EffectName[] {
  const names = Object.keys(SOUNDS) as EffectName[];
  return [...names.filter((name) => SOUNDS[name].first), ...names.filter((name) => !SOUNDS[name].first)];
}
