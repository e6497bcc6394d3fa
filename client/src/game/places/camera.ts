import { feature, lasting } from "../../base/feature";
import { uEye, uFoe, uOcc } from "../../render/uniforms";
import type { Game } from "../game";

/** Where the camera stands, for each metre of its distance. */
const UP = 0.8;
const BACK = 0.62;
/** Riders see farther; the camera takes about half a second to get there. */
const RIDING = 1.12;
const GLIDE = 8;
/** It keeps this far above the ground, metres. */
const CLEARANCE = 1.5;

export const cameraOps = feature({
  zoom: lasting(() => 1),
  camShake: 0,
  /** How much farther away the camera stands than behind somebody on foot. */
  camReach: 1,

  /** Follows the player from above and behind, always looking north. */
  updateCamera(dt: number): void {
    const { pos, camTarget: target, camera } = this;
    this.camReach += ((this.mount ? RIDING : 1) - this.camReach) * (1 - Math.exp(-GLIDE * dt));
    const far = 12.5 * this.zoom * this.camReach;
    uOcc.value.copy(pos);
    const foe = this.inCombatT > 0 && this.target?.alive ? this.target : null;
    if (foe) uFoe.value.copy(foe.pos);
    else uFoe.value.y = -999;
    target.x = pos.x;
    target.z = pos.z;
    target.y += (pos.y - target.y) * (1 - Math.exp(-8 * dt));
    let back = BACK;
    if (!clear(this, far, back)) {
      // A cliff that rises behind the player would hide him, and inside it one would see through the ground: the camera looks
      // down from higher up.
      let least = 0.1;
      for (let i = 0; i < 8; i++) {
        const middle = (least + back) / 2;
        if (clear(this, far, middle)) least = middle;
        else back = middle;
      }
      back = least;
    }
    camera.position.set(target.x, target.y + upFor(back) * far, target.z + back * far);
    uEye.value.copy(camera.position);
    if (this.camShake > 0) {
      this.camShake -= dt;
      camera.position.x += (Math.random() - 0.5) * 1.2 * this.camShake;
      camera.position.y += (Math.random() - 0.5) * 1.2 * this.camShake;
    }
    camera.lookAt(target.x, target.y + 1, target.z);
  },
});

/** The height that keeps the camera's distance when it stands `back` behind the player. */
const upFor = (back: number): number => Math.sqrt(UP * UP + BACK * BACK - back * back);

/** Shares of the way from the player to the camera at which the ground could hide him. */
const ON_THE_WAY = [0.25, 0.5] as const;
/** Metres above his feet that must be seen. */
const CHEST = 1.2;

function clear({ world, camTarget: { x, y, z } }: Game, far: number, back: number): boolean {
  const up = upFor(back) * far;
  // Only what is drawn hides him.
  const ground = world.drawnAt ?? world.heightAt;
  for (const share of ON_THE_WAY)
    if (ground(x, z + share * back * far) > y + CHEST + share * (up - CHEST)) return false;
  return ground(x, z + back * far) + CLEARANCE <= y + up;
}
