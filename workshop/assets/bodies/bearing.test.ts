/*
 * Animates a goblin and two heroes at 30 frames a second and judges them by averages over many
 * frames, read from the bones' places and turns in the world. The models draw on one shared rig
 * library, which is set before the tests and emptied after them.
 */
import { Quaternion, Vector3 } from "three";
import { beforeAll, expect, it } from "vitest";
import { newAnimState } from "../../../client/src/models/anim-state";
import { animate, makeHumanoid, makeMonsterModel } from "../../../client/src/models/models";
import { setRigLib } from "../../../client/src/models/rig/library";
import { initBareModels } from "../../../client/src/models/testing";
import type { Model } from "../../../client/src/models/types";
import { openPeople } from "./open";

beforeAll(async () => {
  initBareModels();
  setRigLib(await openPeople());
  return () => setRigLib(null);
}, 60_000);

const placeOf = ({ bones }: Model, bone: string): Vector3 => bones[bone]!.getWorldPosition(new Vector3());

it.each([
  ["stands", { moving: false }],
  ["walks", { moving: true, speedK: 0.6 }],
])("a goblin %s bent forward, and neither floats nor sinks", (_, state) => {
  const goblin = makeMonsterModel("goblin");
  let [lowest, lean] = [0, 0];
  const frames = 60;
  // The 30 frames below zero let the pose settle for one second; the 60 after them are measured.
  for (let i = -30; i < frames; i++) {
    if (state.moving) goblin.root.position.z += 1.4 / 30;
    animate(goblin, newAnimState({ ...state }), 1 / 30);
    goblin.root.updateMatrixWorld(true);
    if (i < 0) continue;
    // Taking the lower foot of each frame keeps a lifted one from raising the mean.
    lowest += Math.min(placeOf(goblin, "ftL").y, placeOf(goblin, "ftR").y) / frames;
    lean += (placeOf(goblin, "head").z - placeOf(goblin, "hips").z) / frames;
  }
  // His ankles are 5 cm high.
  expect(Math.abs(lowest - 0.05)).toBeLessThan(0.03);
  expect(lean).toBeGreaterThan(0.1);
});

it.each(["male", "female"] as const)("a %s hero who is shown at eye level looks ahead, not at the sky", (sex) => {
  const hero = makeHumanoid({ sex, hero: true });
  const head = hero.bones["head"]!;
  const turn = (): Quaternion => head.getWorldQuaternion(new Quaternion());
  // Multiplied by this inverse, a later turn is the change since before the first frame, whatever
  // way the bone's own axes point.
  const rest = turn().invert();
  let up = 0;
  for (let i = 0; i < 90; i++) {
    animate(hero, newAnimState({ vitrine: true }), 1 / 30);
    up += new Vector3(0, 0, 1).applyQuaternion(turn().multiply(rest)).y / 90;
  }
  // The mean height of a unit vector is the sine of the pitch: 0.05 is about 3 degrees.
  expect(Math.abs(Math.asin(up))).toBeLessThan(0.05);
});
