/*
 * Checks that a humanoid made with `hero: false` shows a single skinned mesh that matches the
 * several meshes of its `hero: true` twin in triangles and posed size. Further tests follow a
 * cape's uniform into the common material, and count disposals while armour changes and bodies are
 * freed. All of them build on the rig library that is set once before the first test.
 */
import { Box3, type SkinnedMesh, Vector3 } from "three";
import { beforeAll, expect, it } from "vitest";
import { freeBody } from "../../../client/src/game/character/free-body";
import { heroOpts } from "../../../client/src/game/rules/appearance";
import { newAnimState } from "../../../client/src/models/anim-state";
import { animate, makeHumanoid, setChest, setHelm } from "../../../client/src/models/models";
import { setRigLib } from "../../../client/src/models/rig/library";
import { initBareModels } from "../../../client/src/models/testing";
import type { HumanoidModel, ModelOpts } from "../../../client/src/models/types";
import { mergedShapes } from "../../../client/src/render/skinned/merge";
import { openPeople } from "./open";

/** Whoever is one of many is drawn in one call: other players, and townspeople in armour. */

beforeAll(async () => {
  initBareModels();
  setRigLib(await openPeople());
  // Vitest runs a function returned from `beforeAll` after the tests, so the shared library is
  // unset again.
  return () => setRigLib(null);
}, 60_000);

/**
 * Eight looks, the four male ones first: index 1 is leather with `manto` 1, index 3 metal with
 * `manto` 3. A null look spreads nothing and stays without armour.
 */
const LOOKS = (["male", "female"] as const).flatMap((sex) =>
  [null, "leather", "chain", "metal"].map((look, manto) => ({
    ...heroOpts("#2f6fd6", "#cfa386", "", { sex, hair: "long", beard: "full" }),
    ...(look && { chest: look, helm: look, legs: look, hands: look, feet: look, manto }),
  })),
) as ModelOpts[];

function shown({ root }: HumanoidModel): SkinnedMesh[] {
  const found: SkinnedMesh[] = [];
  root.traverseVisible((object) => {
    if ((object as SkinnedMesh).isSkinnedMesh) found.push(object as SkinnedMesh);
  });
  return found;
}

/** The room that a body takes in the middle of a step, and its triangles. */
function measure(model: HumanoidModel): { box: Box3; triangles: number } {
  // Nobody is posed by halves.
  model.hero = true;
  // Both twins get the same four steps of 0.1 s, so their boxes are compared in the same pose.
  for (let i = 0; i < 4; i++) animate(model, newAnimState({ moving: true, speedK: 1 }), 0.1);
  // Skinned positions are worked out from the bones' world matrices, which must follow the new
  // pose first.
  model.root.updateMatrixWorld(true);
  const box = new Box3();
  const point = new Vector3();
  let triangles = 0;
  for (const mesh of shown(model)) {
    const { index } = mesh.geometry;
    triangles += index!.count / 3;
    mesh.skeleton.update();
    // Going by the index leaves out vertices that no triangle uses.
    for (let i = 0; i < index!.count; i++) box.expandByPoint(mesh.getVertexPosition(index!.getX(i), point));
  }
  return { box, triangles };
}

it("they are one mesh, as large as all that it was made of", () => {
  for (const look of LOOKS) {
    const [own, other] = [makeHumanoid({ ...look, hero: true }), makeHumanoid({ ...look, hero: false })];
    expect(shown(own).length).toBeGreaterThan(2);
    expect(shown(other)).toHaveLength(1);
    const [wanted, sewn] = [measure(own), measure(other)];
    expect(sewn.triangles).toBe(wanted.triangles);
    expect(sewn.box.min.distanceTo(wanted.box.min)).toBeLessThan(1e-3);
    expect(sewn.box.max.distanceTo(wanted.box.max)).toBeLessThan(1e-3);
  }
  const guard: ModelOpts = { kind: "human", chest: "metal", helm: "metal", cape: 0x7a2f2f, mantle: 0x3a2a1c };
  expect(shown(makeHumanoid(guard))).toHaveLength(1);
});

it("a cape goes on swinging in the common mesh", () => {
  const other = makeHumanoid({ ...LOOKS[3], hero: false });
  const shader = { uniforms: {} as Record<string, unknown>, vertexShader: "", fragmentShader: "" };
  expect(other.manto).toBeTruthy();
  const { uManto } = (other.manto as unknown as { U: Record<string, unknown> }).U;
  try {
    (shown(other)[0]!.material as unknown as { onBeforeCompile(text: object): void }).onBeforeCompile(shader);
  } catch {
    // There is no shader text to change here.
  }
  // Identity is the point: a copied uniform would no longer follow the cape's own. It has to be
  // set before the hook can fail on the empty shader texts.
  expect(shader.uniforms["uManto"]).toBe(uManto);
});

it("changes of armour and people who leave free their shapes, and nobody else's", () => {
  const guard: ModelOpts = { kind: "human", chest: "metal", helm: "metal" };
  const other = makeHumanoid({ ...LOOKS[1], hero: false });
  const change = (i: number): void => {
    setChest(other, i % 2 ? "metal" : "leather");
    setHelm(other, i % 3 ? "metal" : null);
  };
  // Six rounds pass through all four pairs of chest and helm before the baseline is read.
  for (let i = 0; i < 6; i++) change(i);
  const before = mergedShapes();
  let alive = 0;
  const count = (model: HumanoidModel): void => {
    alive++;
    shown(model)[0]!.geometry.addEventListener("dispose", () => alive--);
  };
  for (let i = 0; i < 50; i++) {
    // Counted before the change, which should dispose of the shape just counted.
    count(other);
    change(i);
  }
  for (let i = 0; i < 20; i++) {
    const model = makeHumanoid(guard);
    count(model);
    freeBody(model.root);
  }
  // Of 70 counted shapes, at most two may remain.
  expect(alive).toBeLessThan(3);
  // Round 49 ends in metal chest and helm, as round 5 did, so both readings are taken in the same
  // outfit.
  expect(mergedShapes()).toBe(before);
});
