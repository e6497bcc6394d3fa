import {
  cullGroups,
  gatherHerds,
  restoreCulledGroups,
  updateCells,
  updateCullFrustum,
  updateVisibleMatrices,
} from "../../client/src/render/culling";

/** For modules that tools load into the running game's page. */

/** Lets the game play on without drawing. */
export function tick(dt: number): void {
  const { game } = window.__tessmar;
  game?.update(dt);
  game?.world.update(dt, performance.now() / 1000);
  game?.fx.update(dt);
}

/** Draws one frame as the frame loop does. */
export function drawFrame(): void {
  const { game, renderer, scene, camera, post } = window.__tessmar;
  if (!game) throw new Error("no game runs");
  const { sun, quality } = game;
  if (quality !== "alto") {
    sun.position.z -= 8;
    sun.target.position.z -= 8;
  }
  const { x, z } = sun.target.position;
  renderer.info.reset();
  updateCullFrustum(camera);
  updateCells(x, z, 60);
  gatherHerds();
  cullGroups(scene, camera, x, z, 60, game.model.root);
  updateVisibleMatrices(scene);
  renderer.shadowMap.needsUpdate = true;
  post.render(0.016, performance.now() / 1000, false, 0, game.tint);
  restoreCulledGroups();
}
