import type { Camera } from "three";
import type { World } from "../world/types";

/** A sound request. Every field is optional; a number that is not finite counts as absent. */
export interface PlayOptions {
  /** Multiplies the sound's own volume. */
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

/** What the music hears of the game each frame. */
export interface MusicContext {
  /** Null before the first area was found. */
  area: string | null;
  night: boolean;
  combat: boolean;
  /** False when the player switched sound off. */
  enabled: boolean;
}

export interface Music {
  /** 0 to 1. Only `init` and `setVolume` carry them to the gains. */
  vol: { music: number; sfx: number };
  lite: boolean;
  update(dt: number, context: MusicContext): void;
  setVolume(kind: "music" | "sfx", value: number): void;
}

/** The one sound engine. Silent until `init`, and for good when the browser has no audio. */
export interface Sound {
  ctx: AudioContext | null;
  enabled: boolean;
  /** Reduced audio: phones, and the lowest quality. */
  lite: boolean;
  music: Music;
  init(): void;
  resume(): void;
  play(name: string, options?: PlayOptions): Voice | null;
  hit(material: string, options?: PlayOptions): Voice | null;
  /** Once a frame: where the player stands, and which way the camera looks. */
  listen(pos: { x: number; z: number }, camera: Camera | null, world?: World): void;
}
