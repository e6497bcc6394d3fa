/*
 * Builds everybody of three kinds and holds the heaviest body of a kind to a limit of triangles.
 * The suite runs twice, with the full files and then with the light copies, for which the limits
 * are halved. Each run sets the light switch and the shared rig library before its tests and
 * clears both after them. Bodies must therefore be built inside the tests, and the table holds
 * functions that make them, not finished models.
 */
import { Mesh, type Object3D } from "three";
import { afterAll, beforeAll, describe, expect, it } from "vitest";
import { CARAVAN_POST_KEYS, TRAVEL_MASTER_LOOKS } from "../../../client/src/data/caravan-posts";
import { npcLook } from "../../../client/src/game/places/npcs";
import { heroOpts } from "../../../client/src/game/rules/appearance";
import { areaPeople, TOWNSPEOPLE } from "../../../client/src/game/rules/npc-table";
import { makeHumanoid, makeMonsterModel } from "../../../client/src/models/models";
import { setRigLib } from "../../../client/src/models/rig/library";
import { MONSTER_RIGS } from "../../../client/src/models/rig/names";
import { initBareModels } from "../../../client/src/models/testing";
import type { Model } from "../../../client/src/models/types";
import { lightModels } from "../../../client/src/render/asset-package";
import { openPeople } from "./open";

/** What is drawn of a body, without the disc of its shadow. */
function triangles({ root }: Model): number {
  let count = 0;
  const add = (object: Object3D): void => {
    // Leaving here skips the children too, so whatever hangs under a hidden object is not counted.
    if (!object.visible || object.name === "shadow") return;
    // An index lists three corners for a triangle, so 36 entries are 12 triangles; without an
    // index the positions are counted instead.
    if (object instanceof Mesh) count += (object.geometry.index ?? object.geometry.attributes.position).count / 3;
    object.children.forEach(add);
  };
  add(root);
  return count;
}

const people = [...TOWNSPEOPLE, ...CARAVAN_POST_KEYS.flatMap(areaPeople)].map(({ look }) => look);

/** Everybody of a kind with the triangles of the whole body. */
const KINDS: Readonly<Record<string, readonly [most: number, bodies: () => Model[]]>> = {
  townspeople: [
    4000,
    () => [...people, ...Object.values(TRAVEL_MASTER_LOOKS)].map((look) => makeHumanoid(npcLook({ ...look }))),
  ],
  monsters: [5000, () => Object.keys(MONSTER_RIGS).map((key) => makeMonsterModel(key))],
  heroes: [
    12_000,
    () =>
      (["male", "female"] as const).flatMap((sex) =>
        ["long", "tranca"].flatMap((hair) =>
          [undefined, "leather", "chain", "metal"].map((look) =>
            makeHumanoid({
              ...heroOpts("#2f6fd6", "#cfa386", "", { sex, hair, beard: "full" }),
              ...(look && { chest: look, legs: look, hands: look, feet: look }),
              manto: 5,
            } as Parameters<typeof makeHumanoid>[0]),
          ),
        ),
      ),
  ],
};

describe.each([
  ["full files", false, 1],
  ["light copies", true, 0.5],
] as const)("%s", (_, light, share) => {
  beforeAll(async () => {
    initBareModels();
    lightModels.on = light;
    setRigLib(await openPeople(light));
  }, 30_000);
  afterAll(() => {
    lightModels.on = false;
    setRigLib(null);
  });

  it.each(Object.entries(KINDS))("%s have no more triangles than they may", (_, [most, bodies]) => {
    // Monsters may have 5000 triangles from the full files and 5000 × 0.5 = 2500 from the light
    // copies.
    expect(Math.max(...bodies().map(triangles))).toBeLessThanOrEqual(most * share);
  });
});
