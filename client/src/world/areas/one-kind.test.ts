/*
 * Runs oneKindEach over one material worn by a single mesh, by plain instances and by coloured
 * ones, and expects three materials afterwards, with the single wearers unchanged.
 */
import { BoxGeometry, Color, Group, InstancedMesh, Mesh, MeshStandardMaterial } from "three";
import { expect, it } from "vitest";
import { oneKindEach } from "./one-kind";

it("lets no material be worn both by single things and by many", () => {
  const shape = new BoxGeometry();
  const [snow, wood] = [new MeshStandardMaterial({ color: 0xb4c2d4 }), new MeshStandardMaterial()];
  const [rock, caps, drifts, hut] = [
    new Mesh(shape, snow),
    new InstancedMesh(shape, snow, 2),
    new InstancedMesh(shape, snow, 2),
    new Mesh(shape, wood),
  ];
  // Setting a colour creates instanceColor, the only thing that tells drifts from caps.
  drifts.setColorAt(0, new Color(1, 1, 1));
  oneKindEach(new Group().add(new Group().add(caps, drifts), rock, hut));
  expect([rock.material, hut.material]).toEqual([snow, wood]);
  expect(new Set([rock.material, caps.material, drifts.material]).size).toBe(3);
  expect((caps.material as MeshStandardMaterial).color.getHex()).toBe(0xb4c2d4);
});
