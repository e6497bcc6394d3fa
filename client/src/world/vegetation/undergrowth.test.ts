/*
 * Plants the undergrowth into an empty scene, moves it with `follow` and checks the places of the
 * copies that its meshes then hold. The ground, lands and walls are the world's real ones;
 * obstacles are put into a grid by the tests. Most checks look for plants where none may be, so a
 * count comes first: an empty scene would pass them too.
 */
import { type InstancedMesh, Matrix4, Scene, Texture, Vector3 } from "three";
import { expect, it } from "vitest";
import type { TextureSet } from "../../render/types";
import { CollisionGrid } from "../rules/collision";
import { REGIONS } from "../terrain/frames";
import { heightAt, terrainAt } from "../terrain/space";
import { Undergrowth } from "./undergrowth";

/**
 * The cast hides that the rest of the set is absent: a read of another texture gives undefined
 * here.
 */
const T = { grass: { map: new Texture() }, variety: new Texture() } as unknown as TextureSet;

/**
 * Takes every child for an instanced mesh, so nothing else may be added to the scene.
 */
function grown(scene: Scene): Vector3[] {
  const at = new Matrix4();
  return (scene.children as InstancedMesh[]).flatMap((mesh) =>
    Array.from({ length: mesh.count }, (_, i) => {
      // One matrix serves all copies, as the place is read out of it at once.
      mesh.getMatrixAt(i, at);
      return new Vector3().setFromMatrixPosition(at);
    }),
  );
}

const sorted = (points: Vector3[]): string[] => points.map((p) => p.toArray().join()).sort();

it("covers the ground round the player, and every place looks the same when one comes back", () => {
  const scene = new Scene();
  const undergrowth = new Undergrowth(scene, T, new CollisionGrid(), "medio");
  undergrowth.follow(-40, 60);
  const before = sorted(grown(scene));
  expect(before.length).toBeGreaterThan(300);
  for (let step = 0; step < 40; step++) undergrowth.follow(-40 + step, 60 - 0.7 * step);
  // Farther than the square is wide (17 cells of 2 m), so every slot is overwritten.
  undergrowth.follow(900, 10);
  // Ends at step 0 on (-40, 60), the start, after coming back strip by strip.
  for (let step = 40; step >= 0; step--) undergrowth.follow(-40 + step, 60 + step);
  expect(sorted(grown(scene))).toEqual(before);
});

it("stands on the ground, outside of obstacles and of deep water", () => {
  const scene = new Scene();
  const grid = new CollisionGrid();
  grid.add(-72, 30, 6, "house");
  new Undergrowth(scene, T, grid, "alto").follow(-78, 32);
  const points = grown(scene);
  expect(points.length).toBeGreaterThan(100);
  for (const { x, y, z } of points) {
    // Roots are sunk 0.03 m, which the margin must allow.
    expect(Math.abs(y - heightAt(x, z))).toBeLessThan(0.05);
    expect(y).toBeGreaterThan(-1.3);
    expect(Math.hypot(x + 72, z - 30)).toBeGreaterThan(6);
  }
});

it("does not grow through the planks of the quay", () => {
  const scene = new Scene();
  new Undergrowth(scene, T, new CollisionGrid(), "alto").follow(-78, 11);
  const points = grown(scene).filter(({ x }) => x > -86 && x < -74);
  expect(points.length).toBeGreaterThan(20);
  expect(points.filter(({ z }) => Math.abs(z - 7) < 1.4)).toEqual([]);
});

it("grows anew round what has come since, and never in a dungeon's lava or walls", () => {
  const scene = new Scene();
  const grid = new CollisionGrid();
  const undergrowth = new Undergrowth(scene, T, grid, "alto");
  const near = () => grown(scene).filter(({ x, z }) => Math.hypot(x - 1040, z + 80) < 6);
  undergrowth.follow(1040, -80);
  expect(near().length).toBeGreaterThan(5);
  grid.add(1040, -80, 6, "lava");
  // Without this the next call would return early, since the player's cell is unchanged.
  undergrowth.renew();
  undergrowth.follow(1040, -80);
  expect(near()).toEqual([]);

  undergrowth.follow(4400, -4);
  expect(grown(scene).length).toBeGreaterThan(10);
  expect(grown(scene).filter(({ x, z }) => terrainAt(x).wall?.(x, z))).toEqual([]);
});

it("ends where a land's ground ends", () => {
  const scene = new Scene();
  const { cx, half } = REGIONS.varga!;
  new Undergrowth(scene, T, new CollisionGrid(), "alto").follow(cx + half - 3, 20);
  const points = grown(scene);
  expect(points.length).toBeGreaterThan(20);
  // The last cell to grow has its middle at most at half - 1, and reaches 1 m farther.
  expect(Math.max(...points.map(({ x }) => x - cx))).toBeLessThanOrEqual(half);
});
