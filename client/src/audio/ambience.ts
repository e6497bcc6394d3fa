import { nativeRandom } from "../base/random";
import { profileAt } from "./rules/place-sounds";
import { type AmbienceProfile, LOOPS, type LoopKey, ONE_SHOTS, profileOf, type Surroundings } from "./rules/profiles";
import type { EffectName } from "./rules/sounds";
import type { MusicContext, MusicEngine } from "./types";

/** The country around the music: four loops that never stop, and voices now and then. */

/** A bed of sound that plays for as long as the page lives, at gain 0 when it is not wanted. */
export interface AmbienceLoop {
  n: AudioBufferSourceNode;
  g: GainNode;
  /** Where the rate and the gain are heading. */
  rate: number;
  level: number;
}

/** What the music player keeps for the ambience. Scripts set the two timers to 0 to be heard at once. */
export interface AmbienceState {
  readonly engine: MusicEngine;
  ambBus: AudioNode | null;
  /** How much of the effects rings in the music's reverb, and where that is heading. */
  sfxSend: GainNode | null;
  ring: number;
  amb: Partial<Record<LoopKey, AmbienceLoop>>;
  /** Seconds until the next one-shots, and until the next look around. */
  ambT: number;
  nearT: number;
  /** 0 to 1, from the last look around. */
  waterNear: number;
  fireNear: number;
  surf: number;
  /** What is heard where the listener stands, as of the last look around; and the area that it was asked for. */
  heard: AmbienceProfile | null;
  heardIn: string | null;
  loop(key: LoopKey, sound: EffectName): AmbienceLoop | null;
  scanNear(area: string | null): void;
}

const _now: Surroundings = { area: null, night: false, waterNear: 0, fireNear: 0, surf: 1 };

export function runAmbience(state: AmbienceState, dt: number, context: MusicContext, now: number): void {
  const on = context.enabled !== false;
  state.nearT -= dt;
  if (state.nearT <= 0) {
    state.nearT = 0.5;
    state.scanNear(context.area);
    const { lis } = state.engine;
    state.heard = lis?.ok ? profileAt(context.area, lis.x, lis.z) : null;
    state.heardIn = context.area;
  }
  const profile = (state.heardIn === context.area && state.heard) || profileOf(context.area);
  _now.area = context.area;
  _now.night = context.night;
  _now.waterNear = state.waterNear;
  _now.fireNear = state.fireNear;
  _now.surf = state.surf;

  for (const { key, sound, level, rate } of LOOPS) {
    const loop = state.loop(key, sound);
    if (!loop) continue;
    const wantedLevel = on ? level(profile, _now) : 0;
    if (wantedLevel !== loop.level) {
      loop.level = wantedLevel;
      loop.g.gain.setTargetAtTime(wantedLevel, now, 1.2);
    }
    const wantedRate = rate?.(profile, _now) ?? 1;
    if (Math.abs(wantedRate - loop.rate) > 0.01) {
      loop.rate = wantedRate;
      loop.n.playbackRate.setTargetAtTime(wantedRate, now, 2);
    }
  }
  const ring = profile.rev ?? 0;
  if (ring !== state.ring) {
    state.ring = ring;
    state.sfxSend?.gain.setTargetAtTime(ring, now, 1);
  }

  if (!on) return;
  state.ambT -= dt;
  if (state.ambT > 0) return;
  state.ambT = 0.25;
  for (const { sound, chance, softest } of ONE_SHOTS) {
    const share = chance(profile, _now);
    if (!(share > 0) || nativeRandom() >= share) continue;
    const vol = softest === undefined ? 1 : softest + (1 - softest) * nativeRandom();
    state.engine.play?.(sound, { vol, pan: 1.6 * nativeRandom() - 0.8, delay: 0.2 * nativeRandom() });
  }
}

/** Eight directions, at arm's length from the water and a stone's throw. */
const PROBES = [0, 1, 2, 3, 4, 5, 6, 7].flatMap((i) => {
  const angle = (i * Math.PI) / 4;
  return [4, 10].map((metres) => [Math.cos(angle) * metres, Math.sin(angle) * metres] as const);
});

/** How near water and fire are, and how far off the sea. */
export function lookAround(state: AmbienceState, area: string | null): void {
  state.waterNear = 0;
  state.fireNear = 0;
  state.surf = 1;
  const { world, lis } = state.engine;
  if (!world || !lis?.ok) return;
  if (area !== "dungeon" && world.isWater) {
    let wet = 0;
    for (const [x, z] of PROBES) if (world.isWater(lis.x + x, lis.z + z)) wet++;
    state.waterNear = Math.min(1, wet / 8);
  }
  state.surf = world.surfAt?.(lis.x, lis.z) ?? 1;
  let nearest = Infinity;
  for (const { x, z, big } of world.fires ?? []) {
    const distance = (Math.abs(x - lis.x) + Math.abs(z - lis.z)) / (big ? 1.6 : 1);
    if (distance < nearest) nearest = distance;
  }
  state.fireNear = Math.max(0, 1 - nearest / 14) ** 1.5;
}

/** Starts a bed of sound at gain 0, somewhere within it. Null while its samples are not there yet. */
export function startLoop({ engine, ambBus }: AmbienceState, sound: EffectName): AmbienceLoop | null {
  const buffer = engine.buf?.(sound)?.[0];
  if (!buffer || !engine.ctx || !ambBus) return null;
  const n = engine.ctx.createBufferSource();
  n.buffer = buffer;
  n.loop = true;
  const g = engine.ctx.createGain();
  g.gain.value = 0;
  n.connect(g).connect(ambBus);
  n.start(0, nativeRandom() * buffer.duration);
  return { n, g, rate: 1, level: 0 };
}
