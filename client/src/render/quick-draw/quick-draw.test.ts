/*
 * Checks, without a graphics context, the decisions by which a draw may skip the library. The two
 * tables start from records that agree in every respect, change one thing, and expect the answer
 * to turn false. Between them a single material is followed through several changes, and the last
 * test rewrites shader text. The programs and vertex arrays are bare objects, and the uniforms at
 * the top are shared by the tests and written by `follow`.
 */
import {
  BoxGeometry,
  BufferAttribute,
  type BufferGeometry,
  Color,
  Fog,
  InstancedMesh,
  Matrix3,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  SkinnedMesh,
  Texture,
} from "three";
import { expect, test } from "vitest";
import { viewInBlock } from "../view-block";
import type { KnownProgram, Program } from "./known-program";
import { MaterialUniforms } from "./material-uniforms";
import { fits, type Notes, type Setting } from "./quick-draw";
import { isLaidOut, type Layout } from "./vertex-arrays";

const fog = new Fog(0x808080);
const sky = new Texture();
/**
 * Agrees with the notes in the first table: the same `fog` and `sky` objects, for `fits` compares
 * them by identity, and light version 7.
 */
const setting: Setting = {
  ...{ space: "srgb-linear", toneMapping: 0, fog, environment: sky, lights: 7, cachedDraws: new WeakMap() },
};
const program = {} as Program;
const uniforms = {
  diffuse: { value: new Color(1, 1, 1) },
  emissive: { value: new Color(0, 0, 0) },
  roughness: { value: 1 },
  map: { value: null },
  mapTransform: { value: new Matrix3() },
};
const told = (...ids: string[]) => ids.map((id) => ({ id }));
/**
 * `written: false` matters: otherwise `MaterialUniforms` would take no ids, and `follow` would
 * compare nothing. With `mapTransform` listed, it also checks the offset and repeat of the map.
 */
const known = {
  program,
  written: false,
  textures: told("map"),
  values: told("diffuse", "emissive", "roughness", "mapTransform"),
} as unknown as KnownProgram;

/**
 * Needs a map, since `follow` gives up without one. A new texture has offset 0 and repeat 1, which
 * match the identity matrix in `mapTransform`.
 */
const wall = () => new MeshStandardMaterial({ map: new Texture() });

// `Object.assign` runs setters, so `needsUpdate` raises the material's version. Rows without an
// object get a plain `Mesh`.
test.each<[string, boolean, (notes: Notes, material: MeshStandardMaterial) => unknown, Object3D?]>([
  ["a wall as it was", true, () => {}],
  ["one that was changed for good", false, (_, material) => Object.assign(material, { needsUpdate: true })],
  ["one that the library draws by another program now", false, (notes) => Object.assign(notes, { currentProgram: {} })],
  ["what was made for one light less", false, (notes) => Object.assign(notes, { lightsStateVersion: 6 })],
  ["what mirrors another sky", false, (notes) => Object.assign(notes, { envMap: new Texture() })],
  ["what stood in no haze", false, (notes) => Object.assign(notes, { fog: null })],
  ["what went straight onto the page", false, (notes) => Object.assign(notes, { outputColorSpace: "srgb" })],
  ["mere edges", false, (_, material) => Object.assign(material, { wireframe: true })],
  ["a body in the wall's material", false, () => {}, new SkinnedMesh()],
  ["many copies in the wall's material", false, () => {}, new InstancedMesh(undefined, undefined, 2)],
])("%s is drawn by what is known: %s", (_, expected, change, object = new Mesh()) => {
  const material = wall();
  // Must be filled in before `change` runs, so that `__version` holds the earlier version.
  const notes: Notes = {
    ...{
      __version: material.version,
      currentProgram: program,
      uniforms,
      materialUniforms: new MaterialUniforms(known, uniforms),
    },
    ...{ needsLights: true, lightsStateVersion: 7, numLightProbeGrids: 0, batching: false },
    ...{ outputColorSpace: "srgb-linear", toneMapping: 0, fog, envMap: sky, skinning: false, instancing: false },
  };
  change(notes, material);
  expect(fits(notes, material, object, setting)).toBe(expected);
});

test("material uniforms take over what changes, and are calm only while nothing does", () => {
  const material = wall();
  const copy = new MaterialUniforms(known, uniforms);
  // The shared `map` uniform holds another value until now, so this call leaves `calm` at 0. The
  // next three find nothing changed and count 1, 2, 3.
  copy.follow(material);
  for (let i = 0; i < 3; i++) copy.follow(material);
  expect(copy.calm).toBe(3);
  material.emissive.set(0xff0000);
  material.emissiveIntensity = 2;
  expect(copy.follow(material)).toBe(true);
  // Red is 1 and the intensity 2, so the uniform holds 1 * 2 = 2, not clamped to 1.
  expect([copy.calm, uniforms.emissive.value.r]).toEqual([0, 2]);
  material.map = new Texture();
  expect(copy.follow(material)).toBe(true);
  expect(uniforms.map.value).toBe(material.map);
  // Lava flows: the library must compute the texture's transform.
  material.map.offset.x = 0.1;
  // The matrix still has 0 where the offset is now 0.1.
  expect(copy.follow(material)).toBe(false);
});

test.each<[string, boolean, (geometry: BufferGeometry, layout: Layout) => unknown]>([
  ["as it was", true, () => {}],
  [
    "with new vertices",
    false,
    (geometry) => geometry.setAttribute("position", new BufferAttribute(new Float32Array(9), 3)),
  ],
  ["cut otherwise", false, (geometry) => Object.assign(geometry.index!, { needsUpdate: true })],
  ["that the GPU has deleted", false, (_, layout) => Object.assign(layout, { array: null })],
])("a geometry %s lies on the GPU: %s", (_, expected, change) => {
  const geometry = new BoxGeometry();
  const names = ["position", "normal"];
  // Holds the geometry's own attribute objects and the index version before the change; a replaced
  // attribute or a raised version then no longer agrees.
  const layout: Layout = {
    ...{ array: {}, names, attributes: names.map((name) => geometry.attributes[name]) },
    ...{ index: geometry.index, indexVersion: geometry.index!.version, indexType: 0x1403, indexBytes: 2 },
  };
  change(geometry, layout);
  expect(isLaidOut(layout, geometry, new Mesh())).toBe(expected);
});

test("shaders read the wind and the haze from the block, but for what they declare otherwise", () => {
  // Two uniforms that the block supplies, and `uRim`, which must keep its own declaration.
  const text = "uniform mat4 viewMatrix;\nuniform float uTime;\nuniform vec3 uRim;\nvoid main() {}";
  const changed = viewInBlock(text);
  expect(changed).toContain("#define uTime scene_uTime");
  expect(changed).toContain("uniform vec3 uRim;");
  expect(changed).not.toMatch(/uniform (mat4 viewMatrix|float uTime);/);
  expect(viewInBlock("void main() {}")).toBe("void main() {}");
});
