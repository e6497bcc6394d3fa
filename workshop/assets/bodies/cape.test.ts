/*
 * Puts a shipped cape into a library built around the mannequin, then checks which cape a hero
 * wears and how it moves, once for the full and once for the light file. Each test builds its own
 * hero, so a changed cape or a turned leg does not reach the next.
 */
import type { SkinnedMesh } from "three";
import { beforeAll, describe, expect, it } from "vitest";
import { heroOpts } from "../../../client/src/game/rules/appearance";
import { newAnimState } from "../../../client/src/models/anim-state";
import { makeHumanoid, setManto } from "../../../client/src/models/models";
import { memoryOf } from "../../../client/src/models/rig/animate-rig";
import { type Cape, swayCape } from "../../../client/src/models/rig/cape";
import { setRigLib } from "../../../client/src/models/rig/library";
import type { RigHuman } from "../../../client/src/models/rig/types";
import { initBareModels } from "../../../client/src/models/testing";
import type { HumanoidModel } from "../../../client/src/models/types";
import { openAllClips } from "./clips/open";
import { mannequinLibrary } from "./mannequin";
import { openBare } from "./open";

/** The shipped capes on the body made in code. */
describe.each([
  ["full", "client/public/assets/armors/manto_m.glb"],
  ["light", "client/public/assets/leve/armors/manto_m.glb"],
])("capes, %s copy", (_, path) => {
  beforeAll(async () => {
    initBareModels();
    const lib = mannequinLibrary(await openAllClips());
    lib.parts["manto_m"] = (await openBare(path)).scene;
    setRigLib(lib);
    // The library is shared by the whole module, so the returned teardown empties it before the
    // other copy is loaded.
    return () => setRigLib(null);
  });

  const hero = (): HumanoidModel => makeHumanoid(heroOpts("#2f6fd6", "#cfa386", ""));

  it("everybody has one: plain until a better one is worn", () => {
    const model = hero();
    expect([model.manto, memoryOf(model).capa?.tier]).toEqual([null, 0]);
    setManto(model, 4);
    // The two exclude each other: a worn cape clears the plain one in the rig's memory, and taking
    // it off brings the plain one back as tier 0.
    expect([model.manto?.tier, memoryOf(model).capa]).toEqual([4, null]);
    setManto(model, null);
    expect([model.manto, memoryOf(model).capa?.tier]).toEqual([null, 0]);
  });

  it("hangs behind the heels, and gives way to a leg that stretches back", () => {
    const model = hero();
    const cape = memoryOf(model).capa as Cape;
    const { position } = (cape.mesh as SkinnedMesh).geometry.attributes;
    // Corners lower than 40 cm must lie more than 10 cm behind the middle, where z is negative.
    for (let i = 0; i < position!.count; i++) if (position!.getY(i) < 0.4) expect(position!.getZ(i)).toBeLessThan(-0.1);
    const body = model.inner as RigHuman;
    const liftAfter = (turn: number): number => {
      body.bones["thigh_l"]!.rotation.x = turn;
      model.root.updateMatrixWorld(true);
      // Two seconds in steps of 1/30 let the lift settle.
      for (let i = 0; i < 60; i++) swayCape(cape, model, newAnimState(), 1 / 30);
      return cape.lift;
    };
    const rest = liftAfter(0);
    expect(liftAfter(0.9)).toBeGreaterThan(rest + 0.2);
    // The cape keeps its lift between calls, so this one starts from the raised cape of the line
    // above: it also proves that the cape sinks again within two seconds.
    expect(liftAfter(-0.9)).toBeLessThan(rest + 0.05);
  });
});
