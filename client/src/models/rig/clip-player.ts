import type { AnimationClip, Object3D } from "three";
import { asked, mix, PART, read, TIME, type Track, tracksOf, value } from "./clip-tracks";

/** Plays clips on a body, several at once while one fades into the next. Nothing is left behind by a frame. */

const NONE = new Int16Array(0);
const NO_KEYS = new Uint16Array(0);

/** A clip on a body. */
export class ClipAction {
  /** Its second, and how fast it passes. */
  time = 0;
  timeScale = 1;
  /** Counts against the weights of all others that play. */
  weight = 1;
  /** Whether it plays at all. */
  enabled = false;
  /** It ends, and its last moment is held. */
  once = false;
  /** The weight as it is now, in the middle of a fade. */
  now = 0;
  /** How much of it is seen: less than 1 while it fades in or out, by `rate` a second. */
  seen = 1;
  private rate = 0;
  /** What was seen before it began anew. */
  private before = 0;
  /** What it moves: null until it is seen for the first time. */
  tracks: readonly Track[] | null = null;
  /** For each track the number of the part that it moves, and the key that was read last. */
  parts = NONE;
  keys = NO_KEYS;
  private readonly clip: AnimationClip;

  constructor(clip: AnimationClip) {
    this.clip = clip;
  }

  getClip(): AnimationClip {
    return this.clip;
  }

  getEffectiveWeight(): number {
    return this.now;
  }

  /** Plays from the first moment on, for ever or once. */
  begin(once: boolean, speed: number): void {
    this.before = this.enabled ? this.now : 0;
    this.time = 0;
    this.timeScale = speed;
    this.once = once;
    this.weight = 1;
    this.enabled = true;
    this.seen = 1;
    this.rate = 0;
    this.now = 1;
  }

  /** After `begin`: from what was seen of it. */
  fadeIn(seconds: number): void {
    if (seconds <= 0) return;
    this.seen = this.before;
    this.rate = (1 - this.before) / seconds;
  }

  /** From what is seen of it now. */
  fadeOut(seconds: number): void {
    if (seconds > 0) this.rate = -this.seen / seconds;
    else this.enabled = false;
  }

  advance(dt: number): void {
    if (!this.enabled) return;
    const { duration } = this.clip;
    this.time += dt * this.timeScale;
    if (this.once) this.time = Math.min(this.time, duration);
    else if (this.time >= duration) this.time -= duration * Math.floor(this.time / duration);
    this.seen += dt * this.rate;
    if (this.seen >= 1) {
      this.seen = 1;
      this.rate = 0;
    }
    // Sums of small steps hardly ever end at nothing.
    if (this.rate < 0 && this.seen < 1e-6) {
      this.seen = 0;
      this.enabled = false;
    }
    this.now = this.weight * this.seen;
  }
}

/** Owns nothing but numbers: a body needs no word of farewell. */
export class ClipPlayer {
  private readonly root: Object3D;
  private readonly actions: ClipAction[] = [];
  /** All that clips move: the turn or the place of a bone. */
  private readonly parts: { bone: Object3D; turns: boolean }[] = [];
  private readonly known = new Map<string, number>();
  /** By part: how it was before any clip, how it is now, and what all clips weigh that speak of it. */
  private rest = new Float64Array(0);
  private pose = new Float64Array(0);
  private weights = new Float64Array(0);

  constructor(root: Object3D) {
    this.root = root;
  }

  /** Puts a clip on the body. It does not play yet. */
  clipAction(clip: AnimationClip): ClipAction {
    const action = new ClipAction(clip);
    this.actions.push(action);
    return action;
  }

  /** Finds what a clip moves. Nothing is asked of bones that this body lacks. */
  private fit(action: ClipAction): void {
    const tracks = tracksOf(action.getClip()).filter((track) => this.partOf(track) >= 0);
    action.parts = Int16Array.from(tracks, (track) => this.partOf(track));
    action.keys = new Uint16Array(tracks.length);
    action.tracks = tracks;
    if (this.weights.length < this.parts.length) this.grow();
  }

  private partOf({ bone: name, turns }: Track): number {
    const key = turns ? name : `${name}.`;
    const part = this.known.get(key);
    if (part !== undefined) return part;
    const bone = this.root.getObjectByName(name);
    const next = bone ? this.parts.push({ bone, turns }) - 1 : -1;
    this.known.set(key, next);
    return next;
  }

  private grow(): void {
    const { parts, rest } = this;
    const old = this.weights.length;
    this.weights = new Float64Array(parts.length);
    this.pose = new Float64Array(4 * parts.length);
    this.rest = new Float64Array(4 * parts.length);
    this.rest.set(rest);
    for (let i = old; i < parts.length; i++) {
      const { bone, turns } = parts[i]!;
      this.rest.set(turns ? bone.quaternion.toArray() : bone.position.toArray(), 4 * i);
    }
  }

  /** Lets seconds pass, and poses the bones. */
  update(dt: number): void {
    const { actions } = this;
    let playing = 0;
    let only: ClipAction | null = null;
    for (const action of actions) {
      action.advance(dt);
      if (!action.enabled || action.now <= 0) continue;
      if (!action.tracks) this.fit(action);
      only = action;
      playing++;
    }
    if (!only) return;
    if (playing === 1) this.show(only);
    else this.blend();
  }

  /** Poses the bones by one clip alone, as most bodies are at most times. */
  private show({ tracks, parts: numbers, keys, time }: ClipAction): void {
    if (!tracks) return;
    const { parts, rest, weights } = this;
    weights.fill(0);
    asked[TIME] = time;
    for (let i = 0; i < tracks.length; i++) {
      const part = numbers[i]!;
      weights[part] = 1;
      keys[i] = read(tracks[i]!, keys[i]!);
      const { bone, turns } = parts[part]!;
      if (turns) bone.quaternion.fromArray(value);
      else bone.position.fromArray(value);
    }
    if (tracks.length === parts.length) return;
    for (let i = 0; i < parts.length; i++) {
      if (weights[i]) continue;
      const { bone, turns } = parts[i]!;
      if (turns) bone.quaternion.fromArray(rest, 4 * i);
      else bone.position.fromArray(rest, 4 * i);
    }
  }

  private blend(): void {
    const { actions, parts, pose, rest, weights } = this;
    weights.fill(0);
    let all = 0;
    for (const action of actions) {
      if (!action.enabled || action.now <= 0) continue;
      this.add(action);
      all += action.now;
    }
    for (let i = 0; i < parts.length; i++) {
      // Clips that say nothing of a part leave it at rest.
      const silent = 1 - weights[i]! / all;
      if (silent > 1e-6) {
        asked[PART] = silent;
        if (weights[i]) mix(pose, 4 * i, rest, 4 * i, parts[i]!.turns);
        else for (let k = 4 * i; k < 4 * i + 4; k++) pose[k] = rest[k]!;
      }
      const { bone, turns } = parts[i]!;
      if (turns) bone.quaternion.fromArray(pose, 4 * i);
      else bone.position.fromArray(pose, 4 * i);
    }
  }

  private add({ tracks, parts, keys, time, now }: ClipAction): void {
    const { pose, weights } = this;
    if (!tracks) return;
    for (let i = 0; i < tracks.length; i++) {
      const part = parts[i]!;
      asked[TIME] = time;
      keys[i] = read(tracks[i]!, keys[i]!);
      const before = weights[part]!;
      weights[part] = before + now;
      if (before) {
        asked[PART] = now / (before + now);
        mix(pose, 4 * part, value, 0, tracks[i]!.turns);
      } else for (let k = 0; k < 4; k++) pose[4 * part + k] = value[k]!;
    }
  }
}
