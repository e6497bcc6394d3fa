/*
 * Puts bodies on a small made-up ground, moves them as for a drawn frame and checks their heights.
 * The list of moved bodies outlives a call, so each test ends with `standAsBefore`.
 */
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
  // The mesh lies 0.3 above the ground, which lifts the first two. The third is 4 above the
  // ground, beyond the 2 that count as standing; the fourth would drop by 4, but 0.8 is the most.
  expect(stands().map((y) => Number(y.toFixed(3)))).toEqual([5.3, 6.4, 9, 4.2, 5]);
  standAsBefore();
  expect(stands()).toEqual(heights);
});

test("in a bog's water the hero wades, a beast swims, and the ring round it lies on the water", () => {
  const drawnLand = { cx: 0, cz: 0, half: 9, heightAt: () => 0, waterAt: (x: number) => (x > 0 ? 0.4 : -Infinity) };
  const world = { heightAt: () => 0, drawnAt: () => 0, drawnLand };
  const scene = new Scene();
  const [hero, beast, ashore, ring] = [1, 1, -1, 1].map((x) => {
    const body = new Group();
    body.position.x = x;
    body.userData["disc"] = {};
    scene.add(body);
    return body;
  });
  standOnDrawn(scene, world, ring, hero);
  // The beast floats at 0.4 - 0.15; the ring has no draught. Ashore, -Infinity loses to the mesh
  // at 0.
  expect([hero, beast, ashore, ring].map((body) => body!.position.y)).toEqual([0, 0.25, 0, 0.4]);
  standAsBefore();
});
