import { AnimationClip, Euler, type KeyframeTrack, MathUtils, Quaternion, Vector3 } from "three";
import { type HeroPosture, LEG_BONES, type Posture } from "./names";

/** Changes of whole clips, made once when they are loaded. Each answers a new clip. */

export type ClipSet = Record<string, AnimationClip | undefined>;

export const boneOf = ({ name }: KeyframeTrack): string => name.slice(0, name.lastIndexOf("."));
const isTurn = ({ name }: KeyframeTrack): boolean => name.endsWith(".quaternion");

const AXIS_X = new Vector3(1, 0, 0);

function turnOf(degrees: Posture[string]): Quaternion {
  if (typeof degrees === "number") return new Quaternion().setFromAxisAngle(AXIS_X, MathUtils.degToRad(degrees));
  const [x, y, z] = degrees.map(MathUtils.degToRad) as [number, number, number];
  return new Quaternion().setFromEuler(new Euler(x, y, z));
}

/** Turns the bones of a posture in their own frames, all through the clip. */
function turned(tracks: readonly KeyframeTrack[], posture: Posture): KeyframeTrack[] {
  const _key = new Quaternion();
  return tracks.map((track) => {
    const degrees = Object.hasOwn(posture, boneOf(track)) ? posture[boneOf(track)] : undefined;
    if (degrees === undefined || !isTurn(track)) return track;
    const by = turnOf(degrees);
    const copy = track.clone();
    for (let i = 0; i < copy.values.length; i += 4)
      _key
        .fromArray(copy.values, i)
        .multiply(by)
        .toArray(copy.values as unknown as number[], i);
    return copy;
  });
}

/** The same movement in another time. */
function stretched(track: KeyframeTrack, by: number): KeyframeTrack {
  const copy = track.clone();
  for (let i = 0; i < copy.times.length; i++) copy.times[i] = copy.times[i]! * by;
  return copy;
}

const clip = ({ name, duration }: AnimationClip, tracks: KeyframeTrack[], length = duration): AnimationClip =>
  new AnimationClip(name, length, tracks);

export const corrigePostura = (source: AnimationClip, posture: Posture): AnimationClip =>
  clip(source, turned(source.tracks, posture));

/** Moves a body by turning its bones alone, so that it keeps its own lengths. Only the pelvis still travels. */
export const rotOnlyClip = (source: AnimationClip): AnimationClip =>
  clip(
    source,
    source.tracks.filter((track) => isTurn(track) || track.name === "pelvis.position"),
  );

/** Fits a clip to a body that stands upright: see `HeroPosture`. */
export function endireita(source: AnimationClip, posture: HeroPosture, clips: ClipSet): AnimationClip {
  let { tracks, duration } = source;
  const { proprio } = posture;
  const base = posture.base && clips[posture.base];
  if (base) {
    const own = (track: KeyframeTrack): boolean => !!proprio?.test(boneOf(track));
    const scale = base.duration / duration;
    tracks = [
      ...base.tracks.filter((track) => !own(track)),
      ...tracks.filter(own).map((track) => stretched(track, scale)),
    ];
    duration = base.duration;
  }
  const legs = posture.pernas && clips[posture.pernas];
  if (legs) {
    const isLeg = (track: KeyframeTrack): boolean => LEG_BONES.has(boneOf(track));
    const scale = duration / legs.duration;
    tracks = [
      ...tracks.filter((track) => !isLeg(track)),
      ...legs.tracks.filter(isLeg).map((track) => stretched(track, scale)),
    ];
  }
  return clip(source, turned(tracks, posture.giros ?? {}), duration);
}

/** Longer legs carry the pelvis higher: scales its way, so that the feet stay on the ground. */
export function scalePelvis(source: AnimationClip, factor: number): AnimationClip {
  return clip(
    source,
    source.tracks.map((track) => {
      if (track.name !== "pelvis.position") return track;
      const copy = track.clone();
      for (let i = 0; i < copy.values.length; i++) copy.values[i] = copy.values[i]! * factor;
      return copy;
    }),
  );
}
