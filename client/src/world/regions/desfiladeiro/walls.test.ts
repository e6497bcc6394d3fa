import { MeshBasicMaterial } from "three";
import { expect, it } from "vitest";
import { canyonDistance, DESFILADEIRO } from "../../terrain/regions/desfiladeiro";
import { heightAt } from "../../terrain/space";
import { chunkTerrain, drawnGround, terrainGrid } from "../../terrain-mesh";

// 440 m in as many squares as the coarsest and the finest ground have.
it.each([110, 200])("nobody sinks into the foot of a wall, with %i squares a side", (segments) => {
  const { cx, half } = DESFILADEIRO;
  const ground = [cx, 0, half, segments] as const;
  const drawn = drawnGround(chunkTerrain(terrainGrid(...ground), segments, 1, new MeshBasicMaterial()), ...ground);
  let deepest = 0;
  for (let x = cx - 190; x < cx + 200; x += 1.3)
    for (let z = -160; z < 160; z += 1.3)
      if (canyonDistance(x - cx, z) < 1) deepest = Math.max(deepest, drawn(x, z) - heightAt(x, z));
  expect(deepest).toBeLessThan(0.8);
});
