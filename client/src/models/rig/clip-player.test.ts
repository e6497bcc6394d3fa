/*
 * Runs `ClipPlayer` beside three's `AnimationMixer` on two equal figures: the same clips and the
 * same steps of time go to both, and the poses are compared after each step. A second test turns a
 * bone by hand between updates and expects the player to overwrite it.
 */
import {
  AnimationClip,
  AnimationMixer,
  Euler,
  Group,
  LoopOnce,
  LoopRepeat,
  Object3D,
  Quaternion,
  QuaternionKeyframeTrack,
  VectorKeyframeTrack,
} from "three";
import { expect, it } from "vitest";
import { ClipPlayer } from "./clip-player";

/**
 * The keys of "stand", 2.9 and -2.8, give quaternions whose dot product is negative, so the short
 * way between them needs the flipped sign in `read`.
 */
const turn = (a: number): number[] => new Quaternion().setFromEuler(new Euler(a, 0.4 * a, -0.2)).toArray();

/** Two loops and a blow; only the blow opens the mouth. */
const CLIPS = [
  new AnimationClip("walk", 0.8, [
    new QuaternionKeyframeTrack("arm.quaternion", [0, 0.2, 0.5, 0.8], [0, 1.2, -0.4, 0].flatMap(turn)),
    new VectorKeyframeTrack("arm.position", [0, 0.4, 0.8], [0, 1, 0, 0.2, 1.1, 0, 0, 1, 0]),
  ]),
  new AnimationClip("stand", 1, [
    new QuaternionKeyframeTrack("arm.quaternion", [0.1, 0.9], [2.9, -2.8].flatMap(turn)),
    new VectorKeyframeTrack("arm.position", [0], [0, 1, 0]),
  ]),
  new AnimationClip("blow", 0.3, [
    new QuaternionKeyframeTrack("arm.quaternion", [0, 0.3], [0.3, 1.8].flatMap(turn)),
    new VectorKeyframeTrack("arm.position", [0, 0.3], [0, 1, 0, 0.5, 1, 0]),
    new QuaternionKeyframeTrack("mouth.quaternion", [0, 0.3], [0, 0.9].flatMap(turn)),
  ]),
];

function figure() {
  const root = new Group();
  const parts = ["arm", "mouth"].map((name) => Object.assign(new Object3D(), { name }));
  root.add(...parts);
  // A rest that is not the identity: a mouth put back to zero instead of to its rest would show.
  parts[1]!.rotation.x = 0.1;
  return { root, parts };
}

it("poses bones as the library's own mixer, through loops, fades, a clip that ends, and what only one clip moves", () => {
  const [theirs, ours] = [figure(), figure()];
  const mixer = new AnimationMixer(theirs.root);
  const player = new ClipPlayer(ours.root);
  const actions = CLIPS.map((clip) => ({ plain: mixer.clipAction(clip), own: player.clipAction(clip) }));
  let last: (typeof actions)[number] | null = null;
  const play = (i: number, once = false): void => {
    const next = actions[i]!;
    next.plain.reset().setLoop(once ? LoopOnce : LoopRepeat, Number.POSITIVE_INFINITY);
    // Without this the mixer lets go of a finished clip, while `once` holds its last moment.
    next.plain.clampWhenFinished = once;
    next.own.begin(once, 1);
    if (last) {
      next.plain.crossFadeFrom(last.plain, 0.2, false);
      last.own.fadeOut(0.2);
      // Must follow `begin`, which sets `seen` and `rate` back to a full weight.
      next.own.fadeIn(0.2);
    }
    next.plain.play();
    last = next;
  };
  // The blow lasts 0.3 s, or 18 frames, so it is held for the other 22; the last walk, 1.5 s long,
  // passes its end at 0.8 s.
  for (const [clip, once, frames] of [
    [0, false, 40],
    [2, true, 40],
    [1, false, 50],
    [0, false, 90],
  ] as const) {
    play(clip, once);
    for (let i = 0; i < frames; i++) {
      mixer.update(1 / 60);
      player.update(1 / 60);
      for (const [k, part] of ours.parts.entries()) {
        // In radians. Some slack is needed, as the player mixes nearly equal turns along a
        // straight line.
        expect(part.quaternion.angleTo(theirs.parts[k]!.quaternion), `clip ${clip}, frame ${i}`).toBeLessThan(0.002);
        expect(part.position.distanceTo(theirs.parts[k]!.position)).toBeLessThan(0.001);
      }
    }
  }
});

it("writes the pose anew in every frame, so that nothing laid over it adds up", () => {
  const { root, parts } = figure();
  const player = new ClipPlayer(root);
  player.clipAction(CLIPS[2]!).begin(true, 1);
  // Well past 0.3 s, so time stays clamped and later updates must give the same pose.
  player.update(1);
  const held = parts[0]!.quaternion.clone();
  for (let i = 0; i < 5; i++) {
    // If updates built on the bone's present turn, five of these would add up to 1.5 radians.
    parts[0]!.rotateX(0.3);
    player.update(1 / 60);
  }
  expect(parts[0]!.quaternion.angleTo(held)).toBeLessThan(1e-6);
});
