import { Group, Object3D } from "three";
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
  expect(shown(false)).toEqual([1.3, 0.182, false]);
  expect(shown(true)).toEqual([1.3, 1.3, true]);
});
