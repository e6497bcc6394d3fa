/*
 * Builds a small skinned horse in memory, with tack, and checks that tack goes on and off as part
 * of the body mesh. The made-up file goes into the rig library, two horses are made from it, and
 * only one is told to wear tack. Triangle counts then show what is drawn, and the second horse
 * shows that nothing leaks over to others of the same file. At the end the body's shader patch is
 * run by hand, without a renderer.
 */
import {
  AnimationClip,
  Bone,
  BoxGeometry,
  Group,
  type Material,
  Matrix4,
  MeshStandardMaterial,
  ShaderLib,
  Skeleton,
  SkinnedMesh,
  Texture,
  Uint8BufferAttribute,
  Uint16BufferAttribute,
} from "three";
import { afterEach, beforeAll, expect, it } from "vitest";
import { initBareModels, live } from "../testing";
import type { Model } from "../types";
import { makeAnimalRig } from "./animals";
import { setRigLib } from "./library";

/** A war horse as its file brings it: body, barding and tack on the same bones. */
function warhorse(): Group {
  const bones = [new Bone(), new Bone()];
  bones.forEach((bone, i) => {
    bone.name = ["root", "saddle"][i]!;
  });
  bones[0]!.add(bones[1]!);
  const scene = new Group().add(bones[0]!);
  for (const name of ["cavalo_guerra", "cavalo_guerra_barda", "cavalo_guerra_sela_arreio"]) {
    const shape = new BoxGeometry();
    const corners = shape.getAttribute("position").count;
    // All four joint slots point at bone 1, and 64 of 255 in each weight slot comes to about a
    // quarter, so the weights sum to roughly 1.
    shape.setAttribute("skinIndex", new Uint16BufferAttribute(new Uint16Array(4 * corners).fill(1), 4));
    shape.setAttribute("skinWeight", new Uint8BufferAttribute(new Uint8Array(4 * corners).fill(64), 4, true));
    // Each material needs a picture, since tack is not sewn to a body when either has none.
    const mesh = new SkinnedMesh(shape, new MeshStandardMaterial({ name, map: new Texture() }));
    mesh.name = name;
    scene.add(mesh);
    mesh.bind(new Skeleton(bones), new Matrix4());
  }
  return scene;
}

beforeAll(initBareModels);
// The library outlives a test, so it is emptied again.
afterEach(() => setRigLib(null));

/** What is drawn of a body, each piece with its triangles. */
function drawn({ root }: Model): Record<string, number> {
  const pieces: Record<string, number> = {};
  root.traverseVisible((object) => {
    const { isSkinnedMesh, name, geometry } = object as SkinnedMesh;
    // A box has 36 index entries, so 12 triangles.
    if (isSkinnedMesh) pieces[name] = geometry.index!.count / 3;
  });
  return pieces;
}

it("an animal's tack is drawn with its body, and taken off again", () => {
  const clips = [new AnimationClip("Idle_Loop", 1, [])];
  const none = { parts: {}, clips: {}, clipsRot: {}, clipsRotBase: {} };
  setRigLib({ ...none, animals: { cavalo_guerra: { scene: warhorse(), clips } } });
  const [horse, other] = [makeAnimalRig("warhorse")!, makeAnimalRig("warhorse")!];
  const wild = { cavalo_guerra: 12, cavalo_guerra_barda: 12 };
  // The tack never shows under its own name: worn, it adds its 12 triangles to the 12 of the body.
  for (const [tack, pieces] of [
    [false, wild],
    [true, { ...wild, cavalo_guerra: 24 }],
    [false, wild],
  ] as const) {
    live(horse, { tack }, 0.1);
    expect(drawn(horse)).toEqual(pieces);
    expect(horse.tack?.map(({ visible }) => visible)).toEqual([tack]);
    expect(drawn(other), "another horse of the same file").toEqual(wild);
  }
  // Whoever flashes or frees a body knows the materials that are drawn, and no others.
  expect((horse.mats as Material[]).map(({ name }) => name)).toEqual(["cavalo_guerra", "cavalo_guerra_barda"]);
  const { vertexShader, fragmentShader } = ShaderLib.standard;
  const shader = { uniforms: {} as Record<string, unknown>, vertexShader, fragmentShader };
  // The real standard shader is passed in, because the patch inserts its lines after named steps
  // of it.
  horse.mats[0]!.onBeforeCompile(shader as never, null as never);
  const leather = (horse.tack![0] as SkinnedMesh<never, MeshStandardMaterial>).material.map;
  expect(shader.uniforms["uCouro"]).toEqual({ value: leather });
});
