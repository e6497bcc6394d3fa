/*
 * Turns a sound of the game into a WAV file and a table of printed figures. An effect is measured
 * straight from its buffer, while an area's theme is first scheduled on the engine and rendered
 * offline. Both then go through the same measures and the same file writer.
 */
import { beatOf } from "../../client/src/audio/rules/score";
import { SOUNDS } from "../../client/src/audio/rules/sounds";
import { THEMES } from "../../client/src/audio/rules/themes";
import type { SoundName } from "../../client/src/audio/types";
import { clippedIn, decibels, levelOf, longestHole, peakOf, seamOf, worstJump } from "./measure";
import { enginePlayingInto, RATE } from "./scene";
import { wavFile } from "./wav";

/** What the command saves and prints of one sound. */
export interface Recording {
  file: string;
  wav: Uint8Array<ArrayBuffer>;
  figures: Record<string, string>;
}

/**
 * Full scale is 0 dB, half of it −6.0 dB, and silence stops at −120.0 dB because of the floor in
 * decibels.
 */
const db = (level: number): string => `${decibels(level).toFixed(1)} dB`;

/** A variant at its own rate; a loop three times over, so that its seam is heard. */
export function recordEffect(name: SoundName, variant: number, buffer: AudioBuffer): Recording {
  const data = buffer.getChannelData(0);
  const rate = buffer.sampleRate;
  const loop = !!SOUNDS[name]?.loop;
  // Variants count from 0 but files from 1: variant 0 keeps the bare name, variant 1 ends in -2.
  const file = `${name}${variant ? `-${variant + 1}` : ""}`;
  const jump = worstJump(data, rate);
  const figures: Recording["figures"] = {
    seconds: (data.length / rate).toFixed(2),
    rate: `${rate}`,
    peak: peakOf([data]).toFixed(2),
    level: db(levelOf(data)),
    jump: jump.size ? `${jump.size.toFixed(2)} (${jump.times.toFixed(0)} × usual, at ${jump.at.toFixed(2)} s)` : "none",
  };
  // The figures describe a single pass; only the saved file holds the loop three times.
  let heard = data;
  if (loop) {
    const { step, dip } = seamOf(data, rate);
    figures.seam = `${step.toFixed(1)} × usual, ${dip.toFixed(0)} dB`;
    heard = new Float32Array(data.length * 3);
    for (let i = 0; i < 3; i++) heard.set(data, i * data.length);
  }
  return { file, wav: wavFile([heard], rate), figures };
}

export interface Mood {
  night: boolean;
  fight: boolean;
  light: boolean;
}

/** The first bars of an area's theme, as they leave the limiter. */
export async function recordArea(area: string, { night, fight, light }: Mood, bars = 12): Promise<Recording> {
  // A lead of 0.1 s, then four beats a bar: with beats of 0.5 s, 12 bars take 24.1 s. The
  // context's length is fixed from this before anything is scheduled.
  const seconds = 0.1 + bars * 4 * beatOf(THEMES[area]!);
  const { sound, ctx } = enginePlayingInto(seconds, light);
  const { music } = sound;
  music.night = night;
  music.combatOn = fight;
  if (fight) music.combatBus!.gain.value = 0.9;
  music.switchTheme(area, 0);
  // No frame loop runs here, so all bars must be scheduled before the rendering starts.
  for (let bar = 0; bar < bars; bar++) music.scheduleBar(0.1 + bar * music.barLen());
  // Only the rendering is timed: 0.5 s of work for 25 s of music makes a core figure of 2 %.
  const start = performance.now();
  const buffer = await ctx.startRendering();
  const work = (performance.now() - start) / 1000;
  // Peak, clipping and holes look at both sides, the level only at the first.
  const channels = [buffer.getChannelData(0), buffer.getChannelData(1)];
  const mood = [night && "night", fight && "fight", light && "light"].filter(Boolean).map((word) => `-${word}`);
  return {
    file: area + mood.join(""),
    wav: wavFile(channels, RATE),
    figures: {
      seconds: seconds.toFixed(1),
      rate: `${RATE}`,
      peak: peakOf(channels).toFixed(2),
      level: db(levelOf(channels[0]!)),
      "beyond 1": `${clippedIn(channels)}`,
      hole: `${longestHole(channels, RATE).toFixed(1)} s`,
      core: `${((100 * work) / seconds).toFixed(0)} %`,
    },
  };
}
