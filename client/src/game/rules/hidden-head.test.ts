import { expect, it } from "vitest";
import { hidesHead } from "./hidden-head";

const HERO = { x: 100, y: 5, z: -30 };
const CAMERA = { x: 100, y: 15, z: -22.2 };

it.each([
  ["a golem that stands before him", 0.9, 2.4, 1.46, 3.5, true],
  ["a golem beside him", 2.4, 0.8, 1.46, 3.5, false],
  ["a golem behind him", 0, -2.3, 1.46, 3.5, false],
  ["a troll over whose shoulder he looks", 0, 2.2, 0.9, 2.7, false],
  ["a wolf at his feet", 0, 1.2, 0.4, 1, false],
  ["a golem far away", 0, 6, 1.46, 3.5, false],
])("knows whether the hero's head is hidden by %s", (_, east, south, side, height, hidden) => {
  const at = { x: HERO.x + east, y: HERO.y, z: HERO.z + south };
  expect(hidesHead(CAMERA, HERO, at, side, height)).toBe(hidden);
});
