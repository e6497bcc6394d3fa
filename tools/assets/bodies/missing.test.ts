/*
 * Builds people and monsters again and again with one model file gone from the rig library, and
 * checks that no human shows a loaded body without clothes. The files found on disk are opened
 * once into `whole`, which stays complete. The library in `lib` is installed once; the test swaps
 * its `parts` for a copy of `whole` less one entry before it builds the bodies of that round.
 */
import { existsSync } from "node:fs";
import { basename } from "node:path";
import type { SkinnedMesh } from "three";
import { beforeAll, expect, it } from "vitest";
import { heroOpts } from "../../../client/src/game/rules/appearance";
import { newAnimState } from "../../../client/src/models/anim-state";
import { animate, makeHumanoid } from "../../../client/src/models/models";
import { prepareClips, type RigLib, setRigLib } from "../../../client/src/models/rig/library";
import {
  ARMOR_BASE,
  ARMOR_PARTS,
  CHAR_BASE,
  CHAR_PARTS,
  HERO_ARMOR,
  HERO_PARTS,
  MONSTER_BASE,
  MONSTER_RIGS,
} from "../../../client/src/models/rig/names";
import { initBareModels } from "../../../client/src/models/testing";
import type { HumanoidModel, ModelOpts } from "../../../client/src/models/types";
import { openAllClips } from "./clips/open";
import { openBare } from "./open";

/** The game's own bodies, with any one of their files taken away. */
const FILES: readonly string[] = [
  ...[...CHAR_PARTS, ...HERO_PARTS].map((name) => `${CHAR_BASE}${name}`),
  ...[...ARMOR_PARTS, ...HERO_ARMOR].map((name) => `${ARMOR_BASE}${name}`),
  ...Object.values(MONSTER_RIGS).map((def) => `${MONSTER_BASE}${def!.file}`),
];

/**
 * Sixteen in all: for each sex four heroes and four plain humans, bare or in one of three
 * materials. Spreading a null look adds no keys.
 */
const PEOPLE: readonly ModelOpts[] = (["male", "female"] as const).flatMap((sex) => [
  ...[null, "leather", "chain", "metal"].map((look) => ({
    ...heroOpts("#2f6fd6", "#cfa386", "", { sex, hair: "long", beard: "full" }),
    ...(look && { chest: look, helm: look, legs: look, hands: look, feet: look, manto: { tier: 3 } }),
  })),
  ...[null, "leather", "chain", "metal"].map((chest) => ({ kind: "human", sex, ...(chest && { chest }) })),
]) as ModelOpts[];
const MONSTERS: readonly ModelOpts[] = ["zombie", ...Object.keys(MONSTER_RIGS)].map((kind) => ({ kind }));

const whole: RigLib["parts"] = Object.create(null);
let lib: RigLib;

beforeAll(async () => {
  initBareModels();
  for (const file of FILES) {
    const path = `client/public/${file}.glb`;
    // The key is the bare file name, without its folder. Files that are not on disk are passed
    // over and get no round.
    if (existsSync(path)) whole[basename(file)] = (await openBare(path)).scene;
  }
  const record = () => Object.create(null);
  lib = {
    ...{ parts: { ...whole }, clips: await openAllClips(), clipsRot: record(), clipsRotBase: record() },
    animals: record(),
  };
  prepareClips(lib);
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
  for (const missing of ["", ...Object.keys(whole)]) {
    lib.parts = { ...whole };
    delete lib.parts[missing];
    // A file from the monster folder is tried on monsters, any other on people.
    for (const opts of existsSync(`client/public/${MONSTER_BASE}${missing}.glb`) ? MONSTERS : PEOPLE) {
      const model = makeHumanoid(opts);
      // One step of a thirtieth of a second. An error thrown here or in building fails the test
      // too, even for monsters, whose names are not checked.
      animate(model, newAnimState({ moving: true, speedK: 1 }), 1 / 30);
      const names = shown(model)?.join();
      // A body made in code gives no names and passes. Options without a kind count as human.
      if (names && !/Roupa_|Peasant|Ranger|armor_|couraca/.test(names) && (opts.kind ?? "human") === "human")
        undressed.push(`${missing}: ${opts.sex} ${opts.chest}`);
    }
  }
  expect(undressed).toEqual([]);
}, 60_000);
