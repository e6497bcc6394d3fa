/*
 * Checks the material sets of all three qualities without a graphics card, by running their
 * patches over the library's shader text and reading the result. The sets are made once and shared
 * by the cases, so a case that changes a material does it on a clone.
 */
import { Camera, type Material, MeshStandardMaterial, Scene, ShaderLib, type WebGLRenderer } from "three";
import { beforeAll, expect, it } from "vitest";
import { flagsOf } from "../flags";
import { makeTextures } from "../textures/make-textures";
import type { MaterialSet, TextureSet } from "../types";
import { uOcc } from "../uniforms";
import { makeMaterials } from "./material-set";
import { occlusionCutout } from "./occlusion-cutout";
import { type ShaderText, shareProgramsByText } from "./patch";
import { shadowMaterialFor } from "./sway-shadow";
import { charMaterial } from "./vertex-pbr";

let textures: TextureSet;
let sets: Record<"baixo" | "medio" | "alto", MaterialSet>;

beforeAll(async () => {
  // One set of textures serves all three, so differences between the sets come from
  // `makeMaterials` alone.
  textures = await makeTextures("baixo");
  sets = {
    baixo: makeMaterials(textures, "baixo"),
    medio: makeMaterials(textures, "medio"),
    alto: makeMaterials(textures, "alto"),
  };
});

/** Runs a material's patches over the library's own shader text. A missing anchor throws. */
function compile(material: Material, lib: "physical" | "depth" = "physical"): ShaderText {
  const { vertexShader, fragmentShader } = ShaderLib[lib]!;
  // A new object each time, so patches never pile up from one call to the next.
  const shader = { uniforms: {}, vertexShader, fragmentShader } as unknown as ShaderText;
  // There is no renderer here: a patch that used that argument would fail.
  material.onBeforeCompile(shader, undefined as never);
  return shader;
}

/**
 * Splitting at a piece that occurs twice gives three parts, hence the minus 1.
 */
const count = (text: string, piece: string): number => text.split(piece).length - 1;

// For the materials themselves there is no `expect`: the case passes if no anchor is missing.
// Shadow materials, where there are any, must also sway.
it("finds every place in the library's shaders that we change", () => {
  for (const set of Object.values(sets)) {
    for (const material of Object.values(set)) {
      if (!(material instanceof MeshStandardMaterial)) continue;
      compile(material);
      const shadow = shadowMaterialFor(material);
      if (shadow) expect(compile(shadow, "depth").vertexShader).toContain("uWind");
    }
  }
});

// The numbers follow the tables: 29 recipes with char, terrain and water make 32, and the floors
// bring the other nine. Eight is the length of `NO_SHADOW`, 26 that of `CUT_OUT`. A new row there
// changes them.
it("flags what casts no shadow and what can be cut out again", () => {
  const all = Object.entries(sets.alto);
  expect(all).toHaveLength(41);
  expect(all.filter(([, m]) => flagsOf(m).noShadow)).toHaveLength(8);
  // `occPure` may be false on a material that is cut out, so only undefined means uncut.
  const cut = all.filter(([, m]) => m instanceof MeshStandardMaterial && flagsOf(m).occPure !== undefined);
  expect(cut).toHaveLength(26);
  expect(cut.filter(([, m]) => flagsOf(m).occPure)).toHaveLength(23);
});

it("leaves out relief on the lowest quality, but for characters", () => {
  const bumpy = Object.entries(sets.baixo).filter(([, m]) => m instanceof MeshStandardMaterial && m.normalMap);
  expect(bumpy.map(([key]) => key)).toEqual(["char"]);
  expect(sets.medio.stone.normalMap).toBe(textures.rock.normalMap);
});

it("keeps patches on clones, and cuts a clone out only once", () => {
  const tinted = charMaterial(textures).clone().clone();
  expect(compile(tinted).fragmentShader).toContain("vPbr");
  const wall = occlusionCutout(sets.alto.brick.clone(), "mine");
  const shader = compile(wall);
  expect(count(shader.fragmentShader, "varying vec3 vOcc;")).toBe(1);
  expect(shader.uniforms["uOcc"]).toBe(uOcc);
  expect(flagsOf(wall).occPure).toBe(true);
  expect(wall.customProgramCacheKey()).toBe("occmine");
  expect(sets.alto.brick.customProgramCacheKey()).toBe("occbrick");
  // The renderer alone does not care for names: walls share a program.
  const asked: string[] = [];
  // Stands in for the renderer's work and notes the keys as they are during the call, in the order
  // wall, brick, wood. Afterwards the wall must answer with its own key again.
  const ask = () => void asked.push(...[wall, sets.alto.brick, sets.alto.wood].map((m) => m.customProgramCacheKey()));
  const renderer = { render: ask, compile: ask } as unknown as WebGLRenderer;
  shareProgramsByText(renderer);
  renderer.render(new Scene(), new Camera());
  expect(asked[0]).toBe(asked[1]);
  expect(asked[2]).not.toBe(asked[1]);
  expect(wall.customProgramCacheKey()).toBe("occmine");
  const leaf = compile(sets.alto.leaf).vertexShader;
  expect(leaf).toContain("uWind");
  expect(leaf).toContain("occRest");
});

it("shares light and fog among waters, but not their colours", () => {
  const lake = sets.alto.water;
  const swamp = lake.clone() as typeof lake;
  // Changed in place: if the clone shared this colour, the lake would no longer read 0x0e3444
  // below.
  swamp.uniforms.uDeep.value.set(0x202010);
  swamp.uniforms.uRefl.value = 0.25;
  expect(swamp.uniforms.uFog).toBe(lake.uniforms.uFog);
  expect(lake.uniforms.uDeep.value.getHex()).toBe(0x0e3444);
  expect(lake.uniforms.uRefl.value).toBe(1);
});
