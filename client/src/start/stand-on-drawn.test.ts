import { Group, Scene } from "three";
import { expect, test } from "vitest";
import { standAsBefore, standOnDrawn } from "./stand-on-drawn";

test("while a frame is drawn bodies stand on the mesh of the ground, and afterwards where play has them", () => {
  const world = { heightAt: () => 5, drawnAt: (x: number) => (x < 0 ? 1 : 5.3) };
  const scene = new Scene();
  // Afoot, on horseback, on a bridge, at a cliff whose mesh is far below; the last one is no body.
  const heights = [5, 6.1, 9, 5, 5];
  heights.forEach((y, i) => {
    const body = new Group();
    body.position.set(i === 3 ? -1 : 1, y, 0);
    if (i < 4) body.userData["disc"] = {};
    scene.add(body);
  });
  const stands = () => scene.children.map(({ position }) => position.y);
  standOnDrawn(scene, world);
  expect(stands().map((y) => Number(y.toFixed(3)))).toEqual([5.3, 6.4, 9, 4.2, 5]);
  standAsBefore();
  expect(stands()).toEqual(heights);
});
