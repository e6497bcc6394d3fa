import type { Scene, WebGLRenderer } from "three";
import { loadHdriEnvironment, skyEnvironment } from "../render/environment";
import { showPageNotice } from "../ui/screens/page-notice";

/**
 * A device may take the graphics away from a page, most often from one in the background, and give them back later.
 * The library then restores all that came from the page. What the device itself had drawn has to be drawn again:
 * the sky that `lit` scenes mirror.
 */
export function outliveLostContext(renderer: WebGLRenderer, lit: readonly Scene[], hdri?: string | null): void {
  const canvas = renderer.domElement;
  let hideNotice = () => {};
  // Browsers show a canvas without graphics as a white sheet. The frame loop waits as well.
  canvas.addEventListener("webglcontextlost", () => {
    canvas.style.visibility = "hidden";
    hideNotice = showPageNotice({ text: "O aparelho parou de desenhar o jogo. Tessmar espera até ele voltar." });
  });
  canvas.addEventListener("webglcontextrestored", async () => {
    canvas.style.visibility = "";
    hideNotice();
    const mirror = (sky: Scene["environment"]) => {
      for (const scene of lit) scene.environment = sky;
    };
    mirror(skyEnvironment(renderer));
    if (hdri) await loadHdriEnvironment(renderer, hdri).then(mirror, () => {});
  });
}
