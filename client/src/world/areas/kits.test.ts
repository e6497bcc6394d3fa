/*
 * Checks that restoreNames puts the names kept in userData back on the markers, so that
 * namedWorldPos finds "fogo" under both hearths, though one marker arrives as "fogo_1".
 */
import { Group, Object3D } from "three";
import { expect, it } from "vitest";
import { namedWorldPos, restoreNames } from "./kits";

it("finds the fire of the second hearth, whose name the loader had numbered", () => {
  const hearth = (fire: string, height: number): Object3D => {
    const marker = new Object3D();
    marker.name = fire;
    marker.position.y = height;
    marker.userData = { name: "fogo" };
    return new Group().add(marker);
  };
  const [forge, brazier] = [hearth("fogo", 1.3), hearth("fogo_1", 1.1)] as const;
  restoreNames(new Group().add(forge, brazier));
  expect(namedWorldPos(forge, "fogo")?.y).toBe(1.3);
  expect(namedWorldPos(brazier, "fogo")?.y).toBe(1.1);
});
