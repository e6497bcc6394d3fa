import { AnimationClip, Euler, type Interpolant, Quaternion, QuaternionKeyframeTrack } from "three";
import { expect, it } from "vitest";
import { quickenTurns } from "./quick-turns";

const createOf = (track: QuaternionKeyframeTrack): Interpolant =>
  (track as unknown as { createInterpolant(result?: Float32Array): Interpolant }).createInterpolant(
    new Float32Array(4),
  );

it("turns bones as the library does, before, between and after the keys, and when a clip begins anew", () => {
  const turns = [0, 0.01, 1.2, 2.9, -2.5].map((a) => new Quaternion().setFromEuler(new Euler(a, 0.4 * a, -0.2)));
  const values = turns.flatMap((turn) => turn.toArray());
  const make = () => new QuaternionKeyframeTrack("arm.quaternion", [0.1, 0.2, 0.5, 0.9, 1], values);
  const [plain, quick] = [make(), make()];
  quickenTurns(new AnimationClip("wave", 1, [quick]));
  const [theirs, ours] = [createOf(plain), createOf(quick.clone() as QuaternionKeyframeTrack)];
  for (const time of [0, 0.1, 0.15, 0.2, 0.33, 0.49, 0.7, 0.95, 1, 1.2, 0.05, 0.6, 0.12]) {
    const wanted = [...theirs.evaluate(time)];
    [...ours.evaluate(time)].forEach((value, i) => {
      expect(value, `${time}`).toBeCloseTo(wanted[i]!, 5);
    });
  }
});
