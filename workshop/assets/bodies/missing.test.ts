/*
 * Takes one part at a time out of the loaded library and builds people or monsters without it, to
 * see that they still stand and that people are still dressed. The library is loaded once and
 * handed to the models; the loop then swaps its parts for a copy that lacks one. A model is
 * animated for a single frame, and the names of its visible skinned meshes tell whether clothes
 * are left.
 */
import { existsSync } from "node:fs";
import type { SkinnedMesh } from "three";
import { beforeAll, expect, it } from "vitest";
import { heroOpts } from "../../../client/src/game/rules/appearance";
import { newAnimState } from "../../../client/src/models/anim-state";
import { animate, makeHumanoid } from "../../../client/src/models/models";
import { type RigLib, setRigLib } from "../../../client/src/models/rig/library";
import { MONSTER_BASE, MONSTER_RIGS } from "../../../client/src/models/rig/names";
import { initBareModels } from "../../../client/src/models/testing";
import type { HumanoidModel, ModelOpts } from "../../../client/src/models/types";
import { openPeople } from "./open";

/**
 * Spreading null adds nothing, so the first look is a hero with no armour in his options. Two
 * sexes with four heroes and four plain humans each make 16 people.
 */
const PEOPLE: readonly ModelOpts[] = (["male", "female"] as const).flatMap((sex) => [
  ...[null, "leather", "chain", "metal"].map((look) => ({
    ...heroOpts("#2f6fd6", "#cfa386", "", { sex, hair: "long", beard: "full" }),
    ...(look && { chest: look, helm: look, legs: look, hands: look, feet: look, manto: 3 }),
  })),
  ...[null, "leather", "chain", "metal"].map((chest) => ({ kind: "human", sex, ...(chest && { chest }) })),
]) as ModelOpts[];
const MONSTERS: readonly ModelOpts[] = ["zombie", ...Object.keys(MONSTER_RIGS)].map((kind) => ({ kind }));

let lib: RigLib;

beforeAll(async () => {
  initBareModels();
  lib = await openPeople();
  setRigLib(lib);
  return () => setRigLib(null);
});

/** What a loaded body shows of itself; null for one made in code. */
function shown({ inner, root }: HumanoidModel): string[] | null {
  const names: string[] = [];
  root.traverse((object) => {
    if ((object as SkinnedMesh).isSkinnedMesh && object.visible) names.push(object.name);
  });
  return inner ? names : null;
}

it("everybody stands and is dressed, whichever file is missing", () => {
  const undressed: string[] = [];
  const whole = lib.parts;
  for (const missing of ["", ...Object.keys(whole)]) {
    // A fresh copy per round keeps whole complete, so the part deleted before is back.
    lib.parts = { ...whole };
    delete lib.parts[missing];
    for (const opts of existsSync(`client/public/${MONSTER_BASE}${missing}.glb`) ? MONSTERS : PEOPLE) {
      const model = makeHumanoid(opts);
      animate(model, newAnimState({ moving: true, speedK: 1 }), 1 / 30);
      // A body made in code gives undefined here and is not judged.
      const names = shown(model)?.join();
      if (names && !/Roupa_|Peasant|Ranger|armor_|couraca/.test(names) && (opts.kind ?? "human") === "human")
        undressed.push(`${missing}: ${opts.sex} ${opts.chest}`);
    }
  }
  expect(undressed).toEqual([]);
}, 60_000);
