import { gatherDiscs } from "../models/signals/shadow-discs";
import { gatherHeld } from "../models/weapons/gather-held";
import {
  cullGroups,
  cullShadows,
  leaveCells,
  restoreCulledGroups,
  returnToCells,
  showThrowers,
  updateBatches,
  updateCells,
  updateCullFrustum,
  updateVisibleMatrices,
} from "../render/culling";
import type { AppContext } from "./context";
import { standAsBefore, standOnDrawn } from "./stand-on-drawn";

/** How far the light's middle lies before the hero where shadows reach less far, metres: the camera looks that way. */
const AHEAD = 8;

/**
 * The one way in which the game is drawn, for the frame loop and for our tools: what a tool's picture shows is what players
 * see. The answer draws the scene as it stands now, or with `shown` false does all but the drawing. It answers when the
 * drawing began.
 */
export function frameDrawer(app: AppContext): (dt: number, elapsed: number, shown: boolean) => number {
  const { scene, camera, sun, settings, post } = app;
  const gatherShadows = gatherDiscs(scene, (x, z) => (app.world.drawnAt ?? app.world.heightAt)(x, z));
  const gatherWeapons = gatherHeld(scene);
  return (dt, elapsed, shown) => {
    const { game } = app;
    const ahead = game && settings.quality !== "alto" ? AHEAD : 0;
    sun.position.z -= ahead;
    sun.target.position.z -= ahead;
    const { x, z } = sun.target.position;
    const reach = sun.castShadow ? settings.shadowBox * 1.5 + 6 : 0;
    updateCullFrustum(camera);
    updateCells(x, z, reach);
    updateBatches();
    try {
      cullGroups(scene, camera, x, z, reach, game?.model?.root ?? null);
      cullShadows(sun);
      // His mount swims, and he on it.
      standOnDrawn(scene, app.world, game?.ring, game?.mount ? null : game?.model?.root);
      updateVisibleMatrices(scene);
      showThrowers(false);
      gatherShadows();
      gatherWeapons();
      const chosen = performance.now();
      if (shown) {
        const hurt = game ? Math.max(0, game.hurtT) * 1.6 : 0;
        leaveCells();
        post.render(dt, elapsed, game?.state.ghost === true, hurt, game?.tint);
      }
      return chosen;
    } finally {
      standAsBefore();
      returnToCells();
      restoreCulledGroups();
      sun.position.z += ahead;
      sun.target.position.z += ahead;
    }
  };
}
