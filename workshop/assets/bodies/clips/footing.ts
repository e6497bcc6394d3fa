import { type Object3D, Quaternion, Vector3 } from "three";
import { newAnimState } from "../../../../client/src/models/anim-state";
import { animateRig } from "../../../../client/src/models/rig/rig";
import type { RigHuman } from "../../../../client/src/models/rig/types";
import type { HumanoidModel } from "../../../../client/src/models/types";

/** Places of a sole on which a foot stands, from its ankle: the heel and the ball. */
const SOLE: readonly Vector3[] = [new Vector3(0, -0.08, -0.05), new Vector3(0, -0.06, 0.14)];
/** Lower than this, in metres, a sole bears weight. */
const LOW = 0.03;

const FPS = 120;
const SECONDS = 6;

interface Footing {
  /** How far feet that bear weight slide, in centimetres a step. A dozen pass while they come down and leave. */
  slides: number;
  /** Steps in a second, and the part of the time for which a foot stands. */
  steps: number;
  stands: number;
  /** The lowest that a sole comes, in centimetres. */
  lowest: number;
}

/** The soles of a body, fixed to its ankles as they stand at rest. */
function solesOf({ bones, root }: RigHuman, size: number): { ankle: Object3D; points: Vector3[] }[] {
  root.updateWorldMatrix(true, true);
  return ["foot_l", "foot_r"].map((name) => {
    const ankle = bones[name]!;
    const turn = ankle.getWorldQuaternion(new Quaternion()).invert();
    const scale = ankle.getWorldScale(new Vector3()).x / size;
    return { ankle, points: SOLE.map((at) => at.clone().applyQuaternion(turn).divideScalar(scale)) };
  });
}

/** Lets a loaded person go straight on, at so many metres a second, and watches the feet. He may strike once a second. */
export function watchFeet(model: HumanoidModel, speed: number, strikes = false, speedK = speed / 6.2): Footing {
  const body = model.inner as RigHuman;
  const size = model.root.scale.y;
  const soles = solesOf(body, size);
  const state = newAnimState({ moving: true, speedK });
  const places = soles.map(({ points }) => points.map(() => new Vector3()));
  const _now = new Vector3();
  let [slides, steps, stands, frames, lowest] = [0, 0, 0, 0, 1];
  let stood = [false, false];
  for (let i = 0; i < FPS * SECONDS; i++) {
    model.root.position.z += speed / FPS;
    if (strikes) state.attack = (i % FPS) / (0.6 * FPS) < 1 ? (i % FPS) / (0.6 * FPS) : -1;
    animateRig(model, state, 1 / FPS);
    model.root.updateMatrixWorld(true);
    const counts = i > FPS * 2;
    if (counts) frames++;
    stood = soles.map(({ ankle, points }, foot) => {
      const heights = points.map((at) => ankle.localToWorld(_now.copy(at)).y);
      const low = heights[0]! < heights[1]! ? 0 : 1;
      const before = places[foot]![low]!;
      ankle.localToWorld(_now.copy(points[low]!));
      const bears = Math.max(_now.y, before.y) < LOW * size;
      if (counts) {
        lowest = Math.min(lowest, _now.y);
        if (bears) {
          slides += Math.abs(_now.z - before.z);
          stands++;
          if (!stood[foot]) steps++;
        }
      }
      for (const [k, at] of points.entries()) places[foot]![k]!.copy(ankle.localToWorld(_now.copy(at)));
      return bears;
    });
  }
  return {
    slides: (100 * slides) / Math.max(1, steps),
    steps: (steps / frames) * FPS,
    stands: stands / frames / 2,
    lowest: 100 * lowest,
  };
}
