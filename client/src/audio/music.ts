import { clamp01, finite } from "../base/numbers";
import { coarsePointer } from "../base/pointer";
import { nativeRandom } from "../base/random";
import { type AmbienceLoop, type AmbienceState, lookAround, runAmbience, startLoop } from "./ambience";
import { DRUMS, playDrone, playDrum, playLead, playOstinato, playPad, type Studio } from "./instruments";
import { hashName, midiToHz } from "./rules/kit/rate";
import type { AmbienceProfile, LoopKey } from "./rules/profiles";
import { beatOf, chordOf, composeBar, type DrumStyle, drumBar, pitchOf, type ScoreState } from "./rules/score";
import type { EffectName } from "./rules/sounds";
import { type LeadName, type PadName, THEMES, type ThemeDef } from "./rules/themes";
import type { MusicContext, MusicEngine, Volumes } from "./types";
import { readVolumes, storeVolumes } from "./volumes";

/** Bars are scheduled when they are due within so many seconds. */
const AHEAD = 0.4;
/** The fight goes on so long in the music after it is over: its bus fades meanwhile. */
const AFTERMATH = 8;
/** Gain between the music volume and the compressor. */
const BOOST = 2.4;

/**
 * Composes and plays the music of the area the player stands in, and runs the ambience. It owns its part of the audio
 * graph, which comes into being with the first update after the engine has a context.
 */
export class Music implements ScoreState, AmbienceState {
  readonly engine: MusicEngine;
  /** Written by `setVolume` only, which carries them to the gains and stores them. */
  vol: Volumes = readVolumes();
  ready = false;
  /** An echo for a hall, and half the notes in a fight. Decided once, when the graph is built. */
  lite = false;

  theme: string | null = null;
  bar = 0;
  lastDeg = 0;
  seed = 1;
  /** On the audio clock, in seconds. */
  nextBar = 0;
  combatOn = false;
  combatOff = -99;
  night = false;

  amb: Partial<Record<LoopKey, AmbienceLoop>> = {};
  ambT = 0;
  nearT = 0;
  waterNear = 0;
  fireNear = 0;
  surf = 1;
  heard: AmbienceProfile | null = null;
  heardIn: string | null = null;
  ring = 0;

  out: GainNode | null = null;
  post: DynamicsCompressorNode | null = null;
  rev: AudioNode | null = null;
  revIn: GainNode | null = null;
  sfxSend: GainNode | null = null;
  combatBus: GainNode | null = null;
  ambBus: AudioNode | null = null;
  noise: AudioBuffer | null = null;
  /** The theme that plays now; the last one fades out on a bus of its own. */
  bus: GainNode | null = null;
  private leave: (() => void) | null = null;
  /** Closed while sound is switched off: notes that are scheduled already would play on for many seconds. */
  private gate: GainNode | null = null;
  private open = true;

  constructor(engine: MusicEngine) {
    this.engine = engine;
  }

  /** Builds the graph, once the engine has a context. */
  init(): void {
    const { engine } = this;
    const { ctx } = engine;
    if (this.ready || !ctx) return;
    this.lite = engine.lite || coarsePointer();
    engine.applyVolume?.();

    const post = ctx.createDynamicsCompressor();
    post.threshold.value = -20;
    post.ratio.value = 3;
    post.knee.value = 12;
    post.release.value = 0.1; // seconds; with the usual 0.25 the pads breathe with the drums of a fight
    post.connect(engine.mix ?? ctx.destination);
    this.post = post;
    this.gate = this.gain(BOOST, post);
    this.out = this.gain(this.vol.music, this.gate);
    this.revIn = this.gain(0.9);
    this.rev = this.lite ? this.echo(this.revIn, this.out) : this.hall(this.revIn, this.out);
    this.sfxSend = this.gain(0, this.revIn);
    engine.master?.connect(this.sfxSend);
    this.combatBus = this.gain(0, this.out);
    this.ambBus = engine.ambBus ?? this.gain(0.5 * this.vol.sfx, ctx.destination);
    this.noise = this.noiseBuf(4);

    this.amb = {};
    this.ambT = this.nearT = this.waterNear = this.fireNear = this.ring = 0;
    this.combatOff = -99;
    this.ready = true;
  }

  private gain(value: number, target?: AudioNode): GainNode {
    const gain = this.engine.ctx!.createGain();
    gain.gain.value = value;
    if (target) gain.connect(target);
    return gain;
  }

  private hall(from: AudioNode, to: AudioNode): AudioNode {
    const hall = this.engine.ctx!.createConvolver();
    hall.buffer = this.impulse(3.2, 2.6);
    from.connect(hall).connect(to);
    return hall;
  }

  private echo(from: AudioNode, to: AudioNode): AudioNode {
    const ctx = this.engine.ctx!;
    const delay = ctx.createDelay(1);
    delay.delayTime.value = 0.23;
    const dull = ctx.createBiquadFilter();
    dull.type = "lowpass";
    dull.frequency.value = 1800;
    from.connect(delay).connect(dull);
    dull.connect(this.gain(0.38, delay));
    dull.connect(this.gain(0.55, to));
    return delay;
  }

  /** Noise that dies away: what a hall answers to a clap. */
  impulse(seconds: number, decay: number): AudioBuffer {
    const ctx = this.engine.ctx!;
    const buffer = ctx.createBuffer(2, Math.floor(ctx.sampleRate * seconds), ctx.sampleRate);
    for (let channel = 0; channel < 2; channel++) {
      const data = buffer.getChannelData(channel);
      for (let n = 0; n < data.length; n++) data[n] = (2 * nativeRandom() - 1) * (1 - n / data.length) ** decay;
    }
    return buffer;
  }

  /** Soft noise, most of it low. */
  noiseBuf(seconds: number): AudioBuffer {
    const ctx = this.engine.ctx!;
    const buffer = ctx.createBuffer(1, Math.floor(ctx.sampleRate * seconds), ctx.sampleRate);
    const data = buffer.getChannelData(0);
    let y = 0;
    let largest = 0;
    for (let n = 0; n < data.length; n++) {
      y = (y + 0.02 * (2 * nativeRandom() - 1)) / 1.02;
      data[n] = y;
      largest = Math.max(largest, Math.abs(y));
    }
    for (let n = 0; n < data.length; n++) data[n]! /= largest || 1;
    return buffer;
  }

  /** Once a frame, after the engine's `listen`. */
  update(dt: number, context: MusicContext): void {
    const { ctx } = this.engine;
    if (!ctx) return;
    this.init();
    const now = ctx.currentTime;
    const enabled = context.enabled !== false;
    if (enabled !== this.open) {
      this.open = enabled;
      this.gate!.gain.setTargetAtTime(enabled ? BOOST : 0, now, 0.1);
    }
    const key = context.area && THEMES[context.area] ? context.area : "meadow";
    if (key !== this.theme) this.switchTheme(key, now);
    this.night = context.night;
    if (context.combat !== this.combatOn) {
      this.combatOn = context.combat;
      if (!context.combat) this.combatOff = now;
      this.combatBus!.gain.setTargetAtTime(context.combat ? 0.9 : 0, now, context.combat ? 0.6 : 2.5);
    }
    if (enabled && this.vol.music > 0.001) {
      if (this.nextBar < now) this.nextBar = now + 0.1;
      while (this.nextBar < now + AHEAD) {
        this.scheduleBar(this.nextBar);
        this.nextBar += this.barLen();
      }
    } else this.nextBar = now + 0.2;
    this.ambience(dt, context, now);
  }

  setVolume(kind: keyof Volumes, value: number): void {
    this.vol[kind] = clamp01(finite(value, this.vol[kind]));
    storeVolumes(this.vol);
    if (!this.ready) return;
    if (kind === "music") this.out!.gain.setTargetAtTime(this.vol.music, this.engine.ctx!.currentTime, 0.1);
    else this.engine.applyVolume?.(0.1);
  }

  /** Fades the theme over into another, which always begins with the same melody. */
  switchTheme(key: string, time: number): void {
    this.bus?.gain.setTargetAtTime(0, time, 1.4);
    if (this.leave) setTimeout(this.leave, 7000);
    const dry = this.gain(0.7, this.out!);
    const wet = this.gain(0.55, this.revIn!);
    const bus = this.gain(0, dry);
    bus.connect(wet);
    bus.gain.setTargetAtTime(1, time + 0.3, 1.2);
    this.bus = bus;
    this.leave = () => {
      for (const node of [bus, dry, wet]) node.disconnect();
    };
    this.theme = key;
    this.bar = 0;
    this.lastDeg = 0;
    this.seed = hashName(key);
  }

  private get score(): ThemeDef {
    return THEMES[this.theme ?? "meadow"] ?? THEMES.meadow;
  }

  private get studio(): Studio {
    return { ctx: this.engine.ctx!, noise: this.noise! };
  }

  barLen(): number {
    return 4 * beatOf(this.score);
  }

  scheduleBar(time: number): void {
    const theme = this.score;
    const beat = beatOf(theme);
    const bar = composeBar(theme, this, this.night);
    const bus = this.bus!;
    if (bar.pad) {
      const cutoff = theme.bright * (this.night ? 0.7 : 1);
      this.pad(chordOf(theme, bar.degree), time, bar.pad * 4 * beat, theme.pad, cutoff, bus);
    }
    if (bar.drone) this.drone(midiToHz(theme.root - 12), time, 16 * beat, bus);
    for (const { slot, degree, beats } of bar.notes)
      this.lead(theme.lead, pitchOf(theme, degree, 1), time + (slot * beat) / 2, beats * beat, bus);
    if (bar.drums) this.percussion(time, beat, bar.drums, bus, bar.index, "sparse");
    if (this.combatOn || this.engine.ctx!.currentTime < this.combatOff + AFTERMATH)
      this.combatBar(time, beat, bar.degree);
  }

  /** A bar of the fight that runs beside the theme. */
  combatBar(time: number, beat: number, degree: number): void {
    const theme = this.score;
    const low = pitchOf(theme, degree, -1);
    const fifth = pitchOf(theme, degree + 4, -1);
    const bus = this.combatBus!;
    const step = this.lite ? 1 : 0.5;
    for (let k = 0; k * step < 4; k++)
      this.ostinato(k % 4 === 3 ? fifth : low, time + k * step * beat, (this.lite ? 0.6 : 0.4) * beat, bus);
    // The counter stands on the next bar already, so the fills come with every other bar, from the first on.
    this.percussion(time, beat, 1, bus, this.bar, this.lite ? "full" : "fills");
  }

  percussion(time: number, beat: number, level: number, bus: AudioNode, barNumber: number, style: DrumStyle): void {
    for (const { at, kind, weight } of drumBar(style, level, barNumber))
      playDrum(this.studio, DRUMS[kind], weight, time + at * beat, bus);
  }

  pad(chord: number[], time: number, length: number, kind: PadName, cutoff: number, bus: AudioNode): void {
    playPad(this.studio, chord, time, length, kind, cutoff, bus);
  }

  lead(instrument: LeadName, hz: number, time: number, length: number, bus: AudioNode): void {
    playLead(this.studio, instrument, hz, time, length, bus);
  }

  drone(hz: number, time: number, length: number, bus: AudioNode): void {
    playDrone(this.studio, hz, time, length, bus);
  }

  ostinato(hz: number, time: number, length: number, bus: AudioNode): void {
    playOstinato(this.studio, hz, time, length, bus);
  }

  ambience(dt: number, context: MusicContext, now: number): void {
    runAmbience(this, dt, context, now);
  }

  /** Measures water and fire near the listener. */
  scanNear(area: string | null): void {
    lookAround(this, area);
  }

  /** A loop of the ambience, started when it is first asked for. */
  loop(key: LoopKey, sound: EffectName): AmbienceLoop | null {
    const known = this.amb[key];
    if (known) return known;
    const started = startLoop(this, sound);
    if (started) this.amb[key] = started;
    return started;
  }
}
