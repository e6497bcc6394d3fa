import type { WorldPoint } from "../base/points";
import type { RenderedSound } from "./rules/render";
import type { SoundName } from "./rules/sounds";
import type { Listener } from "./rules/voices";

export type { SoundName } from "./rules/sounds";
export type { Sound } from "./sound";
export type { Listener };

/** A sound request. Every field is optional. */
export interface PlayOptions {
  /** Multiplies the sound's own volume. What comes out as no number is refused. */
  vol?: number;
  /** −1 (left) to 1 (right), when the play has no place. */
  pan?: number;
  /** Where it sounds, in metres on the ground. */
  at?: { x: number; z: number } | null;
  /** Audible distance in metres; 32 when absent. */
  range?: number;
  /** Playback rate. */
  rate?: number;
  /** Priority against other voices. */
  pri?: number;
  /** Seconds from now. */
  delay?: number;
  /** `hit` only: the critical sound as well. */
  crit?: boolean;
}

/** A playing effect. */
export interface Voice {
  name: string;
  src: AudioBufferSourceNode;
  g: GainNode;
  pri: number;
  /** Scheduled start and end, in seconds of the audio clock. */
  t0: number;
  end: number;
}

/** As much of the world as is heard. */
export interface AudibleWorld {
  isWater(x: number, z: number): boolean;
  /** How much of the area's water is heard at a point, from 0 to 1. */
  surfAt?(x: number, z: number): number;
  fires: readonly (WorldPoint & { big?: boolean })[];
}

/** What the music hears of the game each frame. */
export interface MusicContext {
  /** Null before the first area was found. */
  area: string | null;
  night: boolean;
  combat: boolean;
  /** False when the player switched sound off. */
  enabled: boolean;
}

export interface Volumes {
  music: number;
  sfx: number;
}

/** What the music player needs of the engine it belongs to. The optional half is missing when it plays alone. */
export interface MusicEngine {
  ctx: BaseAudioContext | null;
  lite: boolean;
  mix?: AudioNode | null;
  /** The effects bus, which rings in the area's reverb. */
  master?: AudioNode | null;
  ambBus?: AudioNode | null;
  lis?: Listener;
  world?: Partial<AudibleWorld> | null;
  applyVolume?(timeConstant?: number): void;
  buf?(name: SoundName): AudioBuffer[] | null;
  play?(name: SoundName, options?: PlayOptions): Voice | null;
}

/** What the synthesis worker sends: sounds as they are finished, then the done mark. */
export type SfxWorkerMessage = { name: SoundName; vars: RenderedSound[] } | { done: true };
