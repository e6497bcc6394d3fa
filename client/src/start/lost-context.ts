import type { Scene, WebGLRenderer } from "three";
import { loadHdriEnvironment, skyEnvironment } from "../render/environment";

/**
 * A device may take the graphics away from a page, most often from one in the background, and give them back later.
 * The library then restores all that came from the page. What the device itself had drawn has to be drawn again:
 * the sky that `lit` scenes mirror.
 */
export function outliveLostContext(renderer: WebGLRenderer, lit: readonly Scene[], hdri?: string | null): void {
  const canvas = renderer.domElement;
  // Browsers show a canvas without graphics as a white sheet.
  canvas.addEventListener("webglcontextlost", () => {
    canvas.style.visibility = "hidden";
  });
  canvas.addEventListener("webglcontextrestored", async () => {
    canvas.style.visibility = "";
    const mirror = (sky: Scene["environment"]) => {
      for (const scene of lit) scene.environment = sky;
    };
    mirror(skyEnvironment(renderer));
    if (hdri) await loadHdriEnvironment(renderer, hdri).then(mirror, () => {});
  });
}
