import type { Sound } from "../../client/src/audio/sound";

/**
 * How far drums and blows push the rest down. A quiet steady whistle, higher than all that the game plays, rides with
 * the music and another with the wind: what turns those down turns it down too.
 */

const WHISTLES = { music: 15000, wind: 17000 };
/** Seconds over which the ear forms a loudness. */
const GLANCE = 0.125;

export type Sinking = Record<keyof typeof WHISTLES, number>;

export function addWhistles({ ctx, music, ambBus }: Sound): void {
  for (const [hz, bus] of [
    [WHISTLES.music, music.out!],
    [WHISTLES.wind, ambBus!],
  ] as const) {
    const whistle = ctx!.createOscillator();
    whistle.frequency.value = hz;
    const gain = ctx!.createGain();
    gain.gain.value = 0.006;
    whistle.connect(gain).connect(bus);
    whistle.start();
  }
}

/** Decibels between the loudest and the quietest moment of each whistle after the second `from`. */
export function sinking(data: Float32Array, rate: number, from: number): Sinking {
  const length = Math.round(GLANCE * rate);
  const range = (hz: number): number => {
    const turn = (2 * Math.PI * hz) / rate;
    let least = Infinity;
    let most = 0;
    for (let start = Math.round(from * rate); start + length < data.length; start += length >> 2) {
      let re = 0;
      let im = 0;
      for (let i = 0; i < length; i++) {
        const x = data[start + i]! * Math.sin((Math.PI * (i + 0.5)) / length) ** 2;
        re += x * Math.cos(turn * i);
        im += x * Math.sin(turn * i);
      }
      const level = Math.hypot(re, im);
      least = Math.min(least, level);
      most = Math.max(most, level);
    }
    return 20 * Math.log10(most / least);
  };
  return { music: range(WHISTLES.music), wind: range(WHISTLES.wind) };
}
