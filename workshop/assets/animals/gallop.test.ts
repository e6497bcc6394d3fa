/*
 * Moves a griffin forward at three speeds, plays its gait frame by frame, and measures how fast
 * its feet still travel over the ground while they are low. The rig library is filled with this
 * one animal beforehand.
 */
import { Vector3 } from "three";
import { beforeAll, expect, it } from "vitest";
import { newAnimState } from "../../../client/src/models/anim-state";
import { animateAnimal, makeAnimalRig } from "../../../client/src/models/rig/animals";
import { type RigLib, setRigLib } from "../../../client/src/models/rig/library";
import { initBareModels } from "../../../client/src/models/testing";
import { openBare } from "../bodies/open";

beforeAll(async () => {
  initBareModels();
  const { scene, animations } = await openBare("client/public/assets/animals/grifo.glb");
  setRigLib({ parts: {}, animals: { grifo: { scene, clips: animations } } } as unknown as RigLib);
  // Vitest calls a function returned from beforeAll after the tests, so the library does not stay
  // set.
  return () => setRigLib(null);
});

const FPS = 240;

it.each([7.5, 10.4, 13])("a griffin's claws do not slide over the ground at %s m/s", (speed) => {
  const griffin = makeAnimalRig("griffin")!;
  const { root, bones = {} } = griffin;
  const feet = ["fore_4_l", "fore_4_r", "hind_4_l", "hind_4_r"].map((name) => bones[name]!);
  const state = newAnimState({ moving: true, speedK: speed / 4 });
  const heights = feet.map((foot) => foot.getWorldPosition(new Vector3()).y);
  const before = feet.map(() => new Vector3());
  const slides: number[] = [];
  for (let i = 0; i < 4 * FPS; i++) {
    root.position.z += speed / FPS;
    animateAnimal(griffin, state, 1 / FPS);
    root.updateMatrixWorld(true);
    for (const [k, foot] of feet.entries()) {
      const now = foot.getWorldPosition(new Vector3());
      // Low in both frames, within 3 cm of the rest height, so that a claw well off the ground in
      // either is left out.
      const stands = Math.max(now.y, before[k]!.y) < heights[k]! + 0.03;
      // The first second is skipped, and with it the zeros that `before` starts from. A shift of 5
      // mm between frames makes 1.2 m/s.
      if (i > FPS && stands) slides.push(Math.abs(now.z - before[k]!.z) * FPS);
      before[k]!.copy(now);
    }
  }
  slides.sort((a, b) => a - b);
  expect(slides.length).toBeGreaterThan(FPS);
  // The median bears a few fast moments at landing or lifting.
  expect(slides[slides.length >> 1]).toBeLessThan(1);
});
