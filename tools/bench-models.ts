import { newAnimState } from "../client/src/models/anim-state";
import { animate, makeHumanoid, makeMonsterModel, setChest } from "../client/src/models/models";
import { initBareModels } from "../client/src/models/testing";
import { garbage } from "./models/garbage";

/** The median of many runs, in milliseconds. */
function median(runs: number, work: (i: number) => void): number {
  const times: number[] = [];
  for (let i = 0; i < runs; i++) {
    const start = performance.now();
    work(i);
    times.push(performance.now() - start);
  }
  times.sort((a, b) => a - b);
  return times[runs >> 1] ?? 0;
}

/** Prints how long bodies take to build and to pose, and the garbage of it. `npm run models -- --costs` has the rest. */
export default function main(): void {
  initBareModels();
  const hero = makeHumanoid({ hero: true, pauldron: "leather" });
  const crowd = Array.from({ length: 100 }, (_, i) => (i % 2 ? makeHumanoid() : makeMonsterModel("wolf")));
  const state = newAnimState({ moving: true, speedK: 0.8 });
  console.table({
    "villager built": median(60, () => void makeHumanoid()).toFixed(2),
    "hero dressed anew": median(60, (i) => setChest(hero, i % 2 ? "metal" : "leather")).toFixed(2),
    "wolf of a known coat": median(60, () => void makeMonsterModel("wolf")).toFixed(2),
    "100 bodies posed": median(400, () => {
      state.t = (state.t ?? 0) + 1 / 60;
      for (const model of crowd) animate(model, state, 1 / 60);
    }).toFixed(2),
  });
  console.log("Bytes left behind by each call of animate. More than a few mean that a fraction became an object:");
  console.table(garbage());
}
