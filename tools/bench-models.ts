/*
 * Times how long bodies take to build, dress and pose, and prints the garbage that posing leaves.
 * It does so first with the bare models and then with bodies loaded from files. The rig library is
 * state shared by the whole module graph, so the bare round must come before it is set, and it is
 * taken away again at the end.
 */
import { heroOpts } from "../client/src/game/rules/appearance";
import { newAnimState } from "../client/src/models/anim-state";
import { animate, makeHumanoid, makeMonsterModel, setChest } from "../client/src/models/models";
import { setRigLib } from "../client/src/models/rig/library";
import { initBareModels } from "../client/src/models/testing";
import { mergedShapes } from "../client/src/render/skinned/merge";
import { openAnimals, openPeople } from "../workshop/assets/bodies/open";
import { garbage } from "../workshop/models/garbage";

export const HELP =
  "npm run bench:models    how long bodies take to build and to pose, and the garbage of it (their costs: npm run models -- --costs)";

/** The median of many runs, in milliseconds. */
function median(runs: number, work: (i: number) => void): number {
  // A few slow runs, such as the first ones before the code is compiled, do not move a median.
  // With an even count it takes the upper of the two in the middle: of 100 runs, the 51st fastest.
  const times: number[] = [];
  for (let i = 0; i < runs; i++) {
    const start = performance.now();
    work(i);
    times.push(performance.now() - start);
  }
  times.sort((a, b) => a - b);
  return times[runs >> 1] ?? 0;
}

/** The same for bodies from files, as most players see them. */
async function loadedBodies(): Promise<void> {
  const lib = await openPeople();
  // The animals are added to the library that the people opened, and it is put in place only when
  // both are there. Bodies made before that would not come from it.
  await openAnimals(lib);
  setRigLib(lib);
  const hero = makeHumanoid(heroOpts("#2f6fd6", "#cfa386", ""));
  const townsman = (i: number) => makeHumanoid({ kind: "human", sex: i % 2 ? "female" : "male", mantle: 0x905020 });
  const other = (i: number) =>
    makeHumanoid({
      ...heroOpts("#2f6fd6", "#cfa386", ""),
      hero: false,
      chest: i % 2 ? "metal" : "chain",
      helm: "metal",
    });
  // The flag is set after the building, so these are built as townsmen, yet whatever reads the
  // flag while posing takes them for heroes.
  const crowd = Array.from({ length: 20 }, (_, i) => Object.assign(townsman(i), { hero: true }));
  const state = newAnimState({ moving: true, speedK: 0.8 });
  console.table({
    "townsman built": median(100, (i) => void townsman(i)).toFixed(2),
    "hero dressed anew": median(100, (i) => setChest(hero, i % 2 ? "metal" : "leather")).toFixed(2),
    "another player built": median(100, (i) => void other(i)).toFixed(2),
    "20 bodies posed": median(400, () => {
      for (const model of crowd) animate(model, state, 1 / 60);
    }).toFixed(2),
  });
  const before = mergedShapes();
  // Both loops repeat combinations that the timings above have already built: two kinds of armour,
  // two sexes. If the count still grows, shapes are being merged anew instead of shared.
  for (let i = 0; i < 50; i++) setChest(hero, i % 2 ? "metal" : "leather");
  for (let i = 0; i < 100; i++) townsman(i);
  console.log(
    `Merged shapes before fifty changes of armour and a hundred townsmen: ${before}; after: ${mergedShapes()}`,
  );
  console.table(garbage());
  setRigLib(null);
}

export default async function main(): Promise<void> {
  initBareModels();
  const hero = makeHumanoid({ hero: true, pauldron: "leather" });
  // Half are wolves, at the even places, and half are people. The figure below is for posing all
  // hundred once.
  const crowd = Array.from({ length: 100 }, (_, i) => (i % 2 ? makeHumanoid() : makeMonsterModel("wolf")));
  const state = newAnimState({ moving: true, speedK: 0.8 });
  console.table({
    "villager built": median(60, () => void makeHumanoid()).toFixed(2),
    "hero dressed anew": median(60, (i) => setChest(hero, i % 2 ? "metal" : "leather")).toFixed(2),
    "wolf of a known coat": median(60, () => void makeMonsterModel("wolf")).toFixed(2),
    "100 bodies posed": median(400, () => {
      // Time moves on by one frame before each run, so every run poses a different moment of the
      // walk.
      state.t = (state.t ?? 0) + 1 / 60;
      for (const model of crowd) animate(model, state, 1 / 60);
    }).toFixed(2),
  });
  console.log("Bytes left behind by each call of animate. More than a few mean that a fraction became an object:");
  console.table(garbage());
  console.log("Bodies from files:");
  await loadedBodies();
}
