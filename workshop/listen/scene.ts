import { Sound } from "../../client/src/audio/sound";
import type { MusicContext } from "../../client/src/audio/types";

/** Samples a second of everything that is played without a clock. */
export const RATE = 48000;
/** Seconds between two frames. */
const FRAME = 0.05;

/** The real engine on a context that renders as fast as the processor can. Its music is ready to play. */
export function enginePlayingInto(seconds: number, light: boolean): { sound: Sound; ctx: OfflineAudioContext } {
  const ctx = new OfflineAudioContext(2, Math.ceil(seconds * RATE), RATE);
  const sound = new Sound();
  sound.buildGraph(ctx);
  sound.ctx = ctx as unknown as AudioContext;
  sound.lite = light;
  sound.music.init();
  return { sound, ctx };
}

export interface Scene {
  seconds: number;
  light: boolean;
  context: MusicContext;
  /** What happens in a frame, before the engine hears of it. */
  play: (sound: Sound, t: number) => void;
}

/** Plays a scene frame by frame, as the game does, and answers both sides of what left the limiter. */
export async function playScene({ seconds, light, context, play }: Scene): Promise<[Float32Array, Float32Array]> {
  const { sound, ctx } = enginePlayingInto(seconds, light);
  const frame = (t: number): void => {
    sound.listen({ x: 0, z: 0 });
    play(sound, t);
    sound.music.update(FRAME, context);
  };
  frame(0);
  for (let t = FRAME; t < seconds - FRAME; t += FRAME)
    void ctx.suspend(t).then(() => {
      frame(t);
      return ctx.resume();
    });
  const buffer = await ctx.startRendering();
  return [buffer.getChannelData(0), buffer.getChannelData(1)];
}
