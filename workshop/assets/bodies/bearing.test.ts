import { Vector3 } from "three";
import { beforeAll, expect, it } from "vitest";
import { newAnimState } from "../../../client/src/models/anim-state";
import { animate, makeMonsterModel } from "../../../client/src/models/models";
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
  for (let i = -30; i < frames; i++) {
    if (state.moving) goblin.root.position.z += 1.4 / 30;
    animate(goblin, newAnimState({ ...state }), 1 / 30);
    goblin.root.updateMatrixWorld(true);
    if (i < 0) continue;
    lowest += Math.min(placeOf(goblin, "ftL").y, placeOf(goblin, "ftR").y) / frames;
    lean += (placeOf(goblin, "head").z - placeOf(goblin, "hips").z) / frames;
  }
  // His ankles are 5 cm high.
  expect(Math.abs(lowest - 0.05)).toBeLessThan(0.03);
  expect(lean).toBeGreaterThan(0.1);
});
