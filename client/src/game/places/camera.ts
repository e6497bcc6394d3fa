import { uOcc } from "../../render/uniforms";
import { feature } from "../feature";

export type CameraOps = typeof cameraOps;
export const cameraOps = feature({
  /** Follows the player from above and behind, always looking north. */
  updateCamera(dt: number): void {
    const { pos, camTarget: target, camera } = this;
    const far = 12.5 * this.zoom * (this.mount ? 1.12 : 1);
    uOcc.value.copy(pos);
    target.x = pos.x;
    target.z = pos.z;
    target.y += (pos.y - target.y) * (1 - Math.exp(-8 * dt));
    camera.position.set(target.x, target.y + 0.8 * far, target.z + 0.62 * far);
    if (this.camShake > 0) {
      this.camShake -= dt;
      camera.position.x += (Math.random() - 0.5) * 1.2 * this.camShake;
      camera.position.y += (Math.random() - 0.5) * 1.2 * this.camShake;
    }
    camera.lookAt(target.x, target.y + 1, target.z);
  },
});
