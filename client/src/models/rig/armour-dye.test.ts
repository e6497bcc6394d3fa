/*
 * Checks that dyeing keeps apart or together what was so before, and that the dye joins the
 * metal's shader patch instead of replacing it. No renderer is needed: the compile hooks are
 * called by hand on three's standard shader source.
 */
import { Color, MeshStandardMaterial, ShaderLib, Texture } from "three";
import { describe, expect, it } from "vitest";
import { materialsMergeable } from "../../render/skinned/merge";
import { dyeArmour } from "./armour-dye";
import { applyMetalLook } from "./metal-look";

const surface = new Texture();
/**
 * A null map stays null, as the default stands in for undefined alone; such a piece is one that
 * dyeArmour skips.
 */
const piece = (metal: string | null, metalnessMap: Texture | null = surface): MeshStandardMaterial => {
  const material = new MeshStandardMaterial({ metalnessMap });
  return metal ? applyMetalLook(material, metal) : material;
};

describe("dyeArmour", () => {
  it("leaves pieces of one metal joinable, and others apart", () => {
    const [helm, chest, gloves] = [piece("ouro"), piece("ouro"), piece("cobre")] as const;
    dyeArmour([helm, chest, gloves], new Color(0x2f6fd6));
    expect(materialsMergeable(helm, chest)).toBe(true);
    expect(materialsMergeable(helm, gloves)).toBe(false);
    // Equal keys let both metals share one program; their difference must then lie in uniforms.
    expect(helm.customProgramCacheKey()).toBe(gloves.customProgramCacheKey());
  });

  it("dyes beside what the metal does, and only where a picture tells cloth", () => {
    const [gold, leather, plain] = [piece("ouro"), piece(null), piece(null, null)] as const;
    const before = plain.onBeforeCompile;
    dyeArmour([gold, leather, plain], new Color(0x2f6fd6));
    expect(plain.onBeforeCompile).toBe(before);
    for (const [material, names] of [
      [gold, ["uPano", "uMetalTint"]],
      [leather, ["uPano"]],
    ] as const) {
      const shader = { uniforms: {}, fragmentShader: ShaderLib.standard.fragmentShader, vertexShader: "" };
      material.onBeforeCompile(shader as never, null as never);
      expect(Object.keys(shader.uniforms)).toEqual(expect.arrayContaining([...names]));
      // Splitting gives one part more than there are occurrences: uPano declared once and used
      // once makes 3. A declaration alone makes 2 and fails.
      for (const name of names) expect(shader.fragmentShader.split(name).length, name).toBeGreaterThan(2);
    }
  });
});
