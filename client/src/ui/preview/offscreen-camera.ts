/*
 * Renders a scene into a target of its own, reads the pixels back and puts them on a 2D canvas.
 * The composer and the image buffer are kept between calls and built again only when the asked
 * size changes. The renderer is borrowed, so each drawing notes the state it touches and restores
 * it at the end.
 */
import {
  Color,
  type PerspectiveCamera,
  type Scene,
  UnsignedByteType,
  type WebGLRenderer,
  WebGLRenderTarget,
} from "three";
import { EffectComposer } from "three/examples/jsm/postprocessing/EffectComposer.js";
import { OutputPass } from "three/examples/jsm/postprocessing/OutputPass.js";
import { RenderPass } from "three/examples/jsm/postprocessing/RenderPass.js";

const _clear = new Color();

/**
 * Draws a small scene into a page canvas with the game's own renderer, on transparent ground. Reading the picture back
 * makes the graphics card wait, so nobody calls this during play unless a character or an icon is being looked at.
 */
export class OffscreenCamera {
  private readonly renderer: WebGLRenderer;
  private composer: EffectComposer | null = null;
  private pass: RenderPass | null = null;
  /**
   * Also the record of the size that the composer was built for.
   */
  private image = new ImageData(1, 1);

  constructor(renderer: WebGLRenderer) {
    this.renderer = renderer;
  }

  private resize(width: number, height: number, scene: Scene, camera: PerspectiveCamera): void {
    this.dispose();
    // Bytes, since the read-back fills a Uint8Array; the composer's own default would be half
    // floats.
    const target = new WebGLRenderTarget(width, height, { type: UnsignedByteType, samples: 4 });
    this.composer = new EffectComposer(this.renderer, target);
    // Keeps the buffers at exactly width by height, as the read-back expects.
    this.composer.setPixelRatio(1);
    this.composer.renderToScreen = false;
    this.pass = new RenderPass(scene, camera, null, new Color(0), 0);
    this.composer.addPass(this.pass);
    // Must stay last: it applies tone mapping and the output colour space.
    this.composer.addPass(new OutputPass());
    this.image = new ImageData(width, height);
  }

  draw(w: number, h: number, canvas: HTMLCanvasElement, scene: Scene, camera: PerspectiveCamera): HTMLCanvasElement {
    // At least one pixel, because ImageData refuses a size of zero.
    const width = Math.max(1, Math.round(w));
    const height = Math.max(1, Math.round(h));
    if (!this.composer || this.image.width !== width || this.image.height !== height)
      this.resize(width, height, scene, camera);
    const { renderer, composer, pass, image } = this;
    if (!composer || !pass) return canvas;

    const target = renderer.getRenderTarget();
    const alpha = renderer.getClearAlpha();
    const shadows = renderer.shadowMap.enabled;
    renderer.getClearColor(_clear);
    renderer.shadowMap.enabled = false;
    try {
      // A kept composer may still hold the scene of an earlier call.
      pass.scene = scene;
      pass.camera = camera;
      composer.render(0);
      const rows = new Uint8Array(image.data.length);
      renderer.readRenderTargetPixels(composer.readBuffer, 0, 0, width, height, rows);
      // The read-back begins at the bottom.
      const stride = width * 4;
      // With a height of 3, row 0 of the image takes row 2 of the read-back.
      for (let y = 0; y < height; y++)
        image.data.set(rows.subarray((height - 1 - y) * stride, (height - y) * stride), y * stride);
    } finally {
      renderer.shadowMap.enabled = shadows;
      renderer.setRenderTarget(target);
      renderer.setClearColor(_clear, alpha);
    }
    // Setting a canvas size wipes the canvas and its context state, even when the number is the
    // same.
    if (canvas.width !== width) canvas.width = width;
    if (canvas.height !== height) canvas.height = height;
    canvas.getContext("2d")?.putImageData(image, 0, 0);
    return canvas;
  }

  /**
   * The composer does not free the passes added to it, so they go first. The null makes the next
   * drawing build anew.
   */
  dispose(): void {
    for (const pass of this.composer?.passes ?? []) pass.dispose();
    this.composer?.dispose();
    this.composer = null;
  }
}
