/*
 * Checks `setNodeState` on modelled trees, whose `solo` is either a group with a crown named
 * `copa` or a single mesh. The nodes are bare objects cast to `ResourceNode`.
 */
import { ConeGeometry, Group, Mesh, Object3D } from "three";
import { expect, it } from "vitest";
import { setNodeState } from "./node-state";
import type { ResourceNode } from "./types";

it("lays a modelled tree down without its crown, and sets it up whole again", () => {
  const crown = new Object3D();
  crown.name = "copa";
  const solo = new Group().add(crown);
  solo.scale.setScalar(1.3);
  const node = { kind: "tree", t: { solo } } as unknown as ResourceNode;
  const shown = (standing: boolean) => {
    setNodeState(node, standing);
    return [solo.scale.x, +solo.scale.y.toFixed(3), crown.visible];
  };
  expect(shown(false)).toEqual([1.3, 0.182, false]);
  // A second call must not shrink it again: the height as placed stays in `userData`, and each
  // call scales from that.
  expect(shown(false)).toEqual([1.3, 0.182, false]);
  expect(shown(true)).toEqual([1.3, 1.3, true]);
});

it("leaves a closed stump of a modelled tree, and no bough", () => {
  const tree = new ConeGeometry(0.5, 8, 6).translate(0, 4, 0);
  const solo = new Mesh(tree);
  const node = { kind: "tree", t: { solo } } as unknown as ResourceNode;
  setNodeState(node, false);
  solo.geometry.computeBoundingBox();
  expect(solo.geometry.boundingBox!.max.y * solo.scale.y).toBeCloseTo(0.55);
  // The face on top covers the whole trunk, and looks up.
  const { position, normal } = solo.geometry.attributes;
  let area = 0;
  for (let i = 0; i < position!.count; i += 3) {
    if (normal!.getX(i) || normal!.getZ(i) || normal!.getY(i) < 0) continue;
    const [a, b, c] = [0, 1, 2].map((k) => [position!.getX(i + k), position!.getZ(i + k)] as const);
    // Counts positive only where the corners run so that the triangle looks up.
    area += ((b![1] - a![1]) * (c![0] - a![0]) - (b![0] - a![0]) * (c![1] - a![1])) / 2;
  }
  // The cone's radius at the cut, about 0.466; the hexagon there is six triangles of r² · sin 60°
  // / 2 each.
  const radius = 0.5 * (1 - 0.55 / 8);
  expect(area).toBeCloseTo(3 * Math.sin(Math.PI / 3) * radius * radius, 4);
  setNodeState(node, true);
  expect(solo.geometry).toBe(tree);
});
