import type { Camera, Object3D, WebGLRenderer } from "three";

/**
 * What is drawn over the finished picture: signs keep their own colours, whatever light, glow and grading do to the
 * world. Without the chain of passes there is nothing to keep them from, and they are drawn with the scene.
 */
const overlays = new Set<Object3D>();
/** The chain's passes do not see this layer. */
const OVER = 1;

export const addOverlay = (object: Object3D): void => void overlays.add(object);

/** Before the chain draws: it must leave the overlays alone. */
export function hideOverlays(): void {
  for (const object of overlays) object.layers.set(OVER);
}

/** After the chain has drawn to the canvas. */
export function drawOverlays(renderer: WebGLRenderer, camera: Camera): void {
  const { autoClear } = renderer;
  renderer.autoClear = false;
  camera.layers.enable(OVER);
  for (const object of overlays) if (object.visible && object.parent) renderer.render(object, camera);
  camera.layers.disable(OVER);
  renderer.autoClear = autoClear;
}
