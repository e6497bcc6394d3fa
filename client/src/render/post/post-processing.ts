import {
  HalfFloatType,
  type PerspectiveCamera,
  type Scene,
  UnsignedByteType,
  Vector2,
  type Vector3,
  type WebGLRenderer,
  WebGLRenderTarget,
} from "three";
import { EffectComposer } from "three/examples/jsm/postprocessing/EffectComposer.js";
import { FXAAPass } from "three/examples/jsm/postprocessing/FXAAPass.js";
import { RenderPass } from "three/examples/jsm/postprocessing/RenderPass.js";
import { UnrealBloomPass } from "three/examples/jsm/postprocessing/UnrealBloomPass.js";
import { hdrTargetsSupported } from "../hdr-targets";
import { drawOverlays, hideOverlays } from "../overlays";
import { renderSettings } from "../settings";
import type { Quality } from "../types";
import { uOpenDay, uShades } from "../uniforms";
import { GradePass } from "./grade-pass";
import { OcclusionPass } from "./occlusion-pass";

/** The bloom works on a fraction of the frame, whatever size the composer tells it. */
class ScaledBloom extends UnrealBloomPass {
  private readonly share: number;

  constructor(share: number) {
    super(new Vector2(1, 1), 0.55, 0.55, 0.95);
    this.share = share;
  }

  override setSize(width: number, height: number): void {
    // The library halves what it is given once more; at construction `share` is not there yet.
    const share = this.share ?? 1;
    super.setSize(Math.max(2, Math.round(width * share)), Math.max(2, Math.round(height * share)));
  }
}

/**
 * Programs differ by whether they draw to the canvas or to a target. The chain draws into targets,
 * so what is compiled ahead of time must be compiled for one.
 */
function compileForTargets(renderer: WebGLRenderer, target: WebGLRenderTarget): void {
  const { compile } = renderer;
  renderer.compile = function (this: WebGLRenderer, ...args) {
    const before = this.getRenderTarget();
    this.setRenderTarget(target);
    try {
      return compile.apply(this, args);
    } finally {
      this.setRenderTarget(before);
    }
  };
}

/** By how much an open day outshines the exposure of the night. Straight on the canvas there is no darkened rim to make up for. */
const DAY_EXPOSURE = 0.34;
const DAY_EXPOSURE_DIRECT = 0.17;

const _size = new Vector2();

/** Draws each frame: through the chain of passes, or straight to the canvas in direct mode. */
export class PostProcessing {
  enabled: boolean;
  /** Whether the first frame is drawn. */
  private begun = false;
  hdr = false;
  renderer: WebGLRenderer;
  scene: Scene;
  camera: PerspectiveCamera;
  composer: EffectComposer | null = null;
  gtao: OcclusionPass | null = null;
  bloom: UnrealBloomPass | null = null;
  grade: GradePass | null = null;
  fxaa: FXAAPass | null = null;

  constructor(
    renderer: WebGLRenderer,
    scene: Scene,
    camera: PerspectiveCamera,
    quality: Quality,
    direct = quality === "baixo",
  ) {
    this.renderer = renderer;
    this.scene = scene;
    this.camera = camera;
    this.enabled = !direct;
    uShades.value = direct ? 1 : 0;
    if (direct) return;
    const settings = renderSettings(quality, direct);
    this.hdr = hdrTargetsSupported(renderer);
    renderer.getSize(_size).multiplyScalar(renderer.getPixelRatio());
    const target = new WebGLRenderTarget(_size.x, _size.y, { type: this.hdr ? HalfFloatType : UnsignedByteType });
    this.composer = new EffectComposer(renderer, target);
    compileForTargets(renderer, target);
    this.composer.addPass(new RenderPass(scene, camera));
    if (settings.ambientOcclusion) {
      this.gtao = new OcclusionPass(scene, camera, settings.occlusionScale, settings.occlusionSamples);
      this.composer.addPass(this.gtao);
    }
    if (this.hdr) {
      this.bloom = new ScaledBloom(settings.bloomScale);
      this.composer.addPass(this.bloom);
    }
    this.grade = new GradePass(camera);
    this.fxaa = new FXAAPass();
    this.composer.addPass(this.grade);
    this.composer.addPass(this.fxaa);
    this.showFinishings(false);
    this.resize();
  }

  /**
   * Soft shadows in corners, and the shine round lights. They take a dozen programs: the first picture, behind the loading
   * screen, does without, and the title is there sooner.
   */
  private showFinishings(on: boolean): void {
    for (const pass of [this.gtao, this.bloom]) if (pass) pass.enabled = on;
  }

  /** `dt` and `time` in seconds; `hurt` from 0 up; `tint` multiplies the colours. */
  render(dt: number, time: number, ghost: boolean, hurt: number, tint?: Vector3 | null): void {
    this.renderer.toneMappingExposure = 1 + (this.enabled ? DAY_EXPOSURE : DAY_EXPOSURE_DIRECT) * uOpenDay.value;
    if (!this.composer || !this.grade) {
      this.renderer.render(this.scene, this.camera);
      return;
    }
    const { uTime, uGhost, uHurt, uTint } = this.grade.uniforms;
    uTime.value = time % 100;
    uGhost.value += ((ghost ? 1 : 0) - uGhost.value) * Math.min(1, 3 * dt);
    uHurt.value = hurt;
    if (tint) uTint.value.lerp(tint, Math.min(1, 1.5 * dt));
    hideOverlays();
    this.composer.render(dt);
    if (!this.begun) this.showFinishings(true);
    this.begun = true;
    drawOverlays(this.renderer, this.camera);
  }

  /** After the window or the pixel ratio changed. */
  resize(): void {
    if (!this.composer) return;
    this.composer.setPixelRatio(this.renderer.getPixelRatio());
    this.renderer.getSize(_size);
    this.composer.setSize(_size.x, _size.y);
  }
}
