/*
 * Checks which changes make a copied material count as a different look, and that a draw list
 * sorted with `byLook` keeps copies of one material side by side. Both tests clone a single marked
 * and patched material.
 */
import { Color, MeshStandardMaterial, Texture } from "three";
import { expect, test } from "vitest";
import { addPatch } from "../materials/patch";
import { byLook, looksSame, markKin } from "./draw-bodies";

const fur = new MeshStandardMaterial({ map: new Texture() });
// Marked before any clone is made, so that the copies carry its id as their `kin`.
markKin(fur);
addPatch(fur, { kind: "edge", key: "edge", apply: () => {} });
const copy = (change: (material: MeshStandardMaterial) => void = () => {}): MeshStandardMaterial => {
  const twin = fur.clone();
  change(twin);
  return twin;
};

test.each<[string, boolean, (material: MeshStandardMaterial) => void]>([
  ["a plain copy", true, () => {}],
  ["one that flashes", false, ({ emissive }) => emissive.set(0x8a1a10)],
  ["one that glows stronger", false, (material) => Object.assign(material, { emissiveIntensity: 2 })],
  ["another coat", false, ({ color }) => color.copy(new Color(0.5, 0.4, 0.3))],
  ["another picture", false, (material) => Object.assign(material, { map: new Texture() })],
  ["a dye of its own", false, (material) => addPatch(material, { kind: "dye", key: "dye", apply: () => {} })],
])("%s is drawn as its kin: %s", (_, same, change) => {
  expect(looksSame(copy(change), copy())).toBe(same);
});

test("copies of one material are drawn one after the other, whatever was made between", () => {
  const item = (material: MeshStandardMaterial, z: number) => ({
    ...{ id: 1, groupOrder: 0, renderOrder: 0, materialVariant: 1, material, z },
  });
  // Made before both copies, so by its own id it would come first. The copies sort by the id of
  // the older fur instead, which puts it last.
  const stone = new MeshStandardMaterial();
  const [wolf, rock, other] = [item(copy(), 1), item(stone, 2), item(copy(), 3)];
  expect([other, rock, wolf].sort(byLook)).toEqual([wolf, other, rock]);
});
