/*
 * Multiplies ambient occlusion into a frame that the composer has already drawn. Each frame goes
 * through the same order: the scene's normals and depth are drawn into one target, the occlusion
 * stage reads them into `raw`, the denoise stage evens that out into `smooth`, and the blend stage
 * darkens the composer's read buffer. The full-screen stages share one quad and one set of uniform
 * holders, so a new size or matrix reaches them all. For the normals the scene and renderer are
 * altered for a moment, and put back before the full-screen stages run.
 */
import {
  Color,
  CustomBlending,
  DepthTexture,
  DstColorFactor,
  type Material,
  Matrix4,
  NearestFilter,
  type Object3D,
  type PerspectiveCamera,
  type Scene,
  ShaderMaterial,
  UnsignedIntType,
  Vector2,
  type WebGLRenderer,
  WebGLRenderTarget,
  ZeroFactor,
} from "three";
import { FullScreenQuad, Pass } from "three/examples/jsm/postprocessing/Pass.js";
import { showCityProxies } from "../culling/shadow-pass";
import { VisibilitySwap } from "../culling/visibility-swap";
import { flagsOf } from "../flags";
import { swapInSilhouettes } from "../skinned/silhouette";
import { NormalsByKind } from "./normals-by-kind";
import { blendFragment, denoiseFragment, occlusionFragment, quadVertex } from "./occlusion-shaders";

type Drawn = Object3D & {
  isPoints?: boolean;
  isLine?: boolean;
  isSprite?: boolean;
  material?: Material | Material[];
};

/**
 * Soft is what blends without writing depth, or cuts holes by alpha test. Something transparent
 * that writes depth and has an `alphaTest` of 0 is kept; with an `alphaTest` of 0.5 even an opaque
 * material is soft.
 */
const soft = (material: Material): boolean => (material.transparent && !material.depthWrite) || material.alphaTest > 0;

/** Points, lines, sprites and see-through things would leave square shadows round themselves. */
const throwsNoOcclusion = (object: Drawn): boolean =>
  Boolean(object.isPoints || object.isLine || object.isSprite || flagsOf(object).noAO) ||
  (Array.isArray(object.material)
    ? object.material.some(soft)
    : object.material !== undefined && soft(object.material));

/**
 * Darkens corners and the ground under things. Owns its targets and materials.
 * `scale` is its share of the canvas size, `samples` the depth look-ups of a pixel.
 */
export class OcclusionPass extends Pass {
  private readonly scene: Scene;
  private readonly camera: PerspectiveCamera;
  private readonly scale: number;
  private readonly depth = new DepthTexture(1, 1, UnsignedIntType);
  /**
   * Nearest, because a blend of two neighbouring normals would belong to neither surface.
   */
  private readonly normals = new WebGLRenderTarget(1, 1, {
    minFilter: NearestFilter,
    magFilter: NearestFilter,
    depthTexture: this.depth,
  });
  /**
   * Two targets, since a stage cannot read the texture that it draws into. Neither needs a depth
   * buffer: the stages do not test depth.
   */
  private readonly raw = new WebGLRenderTarget(1, 1, { depthBuffer: false });
  private readonly smooth = new WebGLRenderTarget(1, 1, { depthBuffer: false });
  private readonly kinds = new NormalsByKind();
  private readonly quad = new FullScreenQuad();
  private readonly size = new Vector2(1, 1);
  private readonly unproject = new Matrix4();
  private readonly swap = new VisibilitySwap();
  private readonly clearColor = new Color();
  private readonly occlusion: ShaderMaterial;
  private readonly denoise: ShaderMaterial;
  private readonly blend: ShaderMaterial;

  constructor(scene: Scene, camera: PerspectiveCamera, scale: number, samples: number) {
    super();
    this.scene = scene;
    this.camera = camera;
    this.scale = scale;
    // The last stage draws into the read buffer. Were the composer to swap, the next pass would
    // read the write buffer, which this pass never fills.
    this.needsSwap = false;
    // The spread in `stage` copies the holders, not what they hold, so the size and the matrices
    // must be changed in place: a new object assigned to the field would not reach the shaders.
    const shared = {
      tDepth: { value: this.depth },
      tNormal: { value: this.normals.texture },
      uProjection: { value: camera.projectionMatrix },
      uUnproject: { value: this.unproject },
      uSize: { value: this.size },
    };
    const stage = (fragmentShader: string, uniforms: object, defines: Record<string, number> = {}) =>
      new ShaderMaterial({
        vertexShader: quadVertex,
        fragmentShader,
        uniforms: { ...shared, ...uniforms },
        defines,
        depthTest: false,
        depthWrite: false,
        toneMapped: false,
      });
    // A slice looks to two sides with two steps each, four look-ups in all: 16 samples make 4
    // slices. `samples` must be a multiple of four, for the shader compares `SLICES` with an
    // integer.
    this.occlusion = stage(
      occlusionFragment,
      {
        uRadius: { value: 1.1 },
        uExponent: { value: 1.6 },
        uThickness: { value: 1.5 },
        uScale: { value: 1.25 },
        uFallOff: { value: 1 },
      },
      { SLICES: samples / 4, STEPS: 2 },
    );
    // `uRadius` counts pixels of the scaled target, not of the canvas. The eight samples wind
    // twice round the pixel, from 4 * sqrt(0.5 / 8) = 1 pixel away to 4 * sqrt(7.5 / 8), about
    // 3.9.
    this.denoise = stage(
      denoiseFragment,
      {
        tOcclusion: { value: this.raw.texture },
        uLumaPhi: { value: 10 },
        uDepthPhi: { value: 2 },
        uNormalPhi: { value: 3 },
        uRadius: { value: 4 },
      },
      { SAMPLES: 8, RINGS: 2 },
    );
    this.blend = stage(blendFragment, { tOcclusion: { value: this.smooth.texture }, uIntensity: { value: 0.85 } });
    // The stage's output times the frame, plus nothing of the old frame. An occlusion of 0.5 gives
    // 1 - 0.85 * 0.5 = 0.575, so a frame value of 0.6 becomes 0.345; even full occlusion leaves
    // 0.15 of the light.
    this.blend.blending = CustomBlending;
    this.blend.blendSrc = DstColorFactor;
    this.blend.blendDst = ZeroFactor;
  }

  override setSize(width: number, height: number): void {
    // At least one pixel, so that a canvas of no size still gives valid targets.
    this.size.set(Math.max(1, Math.round(width * this.scale)), Math.max(1, Math.round(height * this.scale)));
    for (const target of [this.normals, this.raw, this.smooth]) target.setSize(this.size.x, this.size.y);
  }

  override render(renderer: WebGLRenderer, _write: WebGLRenderTarget, read: WebGLRenderTarget): void {
    this.drawNormals(renderer);
    // The shared uniform holds this very matrix, hence a copy of the values rather than a new
    // reference.
    this.unproject.copy(this.camera.projectionMatrixInverse);
    this.drawStage(renderer, this.occlusion, this.raw);
    this.drawStage(renderer, this.denoise, this.smooth);
    this.drawStage(renderer, this.blend, read);
  }

  /**
   * `raw` and `smooth` need no clearing either, for the triangle covers every pixel of them.
   */
  private drawStage(renderer: WebGLRenderer, material: ShaderMaterial, target: WebGLRenderTarget): void {
    const { autoClear } = renderer;
    this.quad.material = material;
    renderer.setRenderTarget(target);
    renderer.autoClear = false; // the last stage darkens the frame that is there
    this.quad.render(renderer);
    renderer.autoClear = autoClear;
  }

  /** Hides what throws no occlusion. What is hidden already, with all that hangs on it, is not looked at. */
  private leaveOut(object: Drawn): void {
    if (!object.visible) return;
    // `aoProxy` outweighs every reason to hide the object itself, but its children are still
    // judged one by one.
    const flags = flagsOf(object);
    // Twenty foes are twenty calls, for shades that nobody can tell from the patches under their feet.
    if (!flags.aoProxy && (flags.crowd || flags.aoSkip || throwsNoOcclusion(object))) {
      this.swap.set(object, false);
      // The renderer skips the children of a hidden object, so they need no visit.
      return;
    }
    for (const child of object.children) this.leaveOut(child);
  }

  /** The scene's normals and depth, without what throws no occlusion and with silhouettes for whole districts. */
  private drawNormals(renderer: WebGLRenderer): void {
    const { scene, swap, kinds } = this;
    const { background, overrideMaterial } = scene;
    const alpha = renderer.getClearAlpha();
    const shadows = renderer.shadowMap.enabled;
    renderer.getClearColor(this.clearColor);
    try {
      // All three calls get the same `swap`, so one `restore` ends them together. `leaveOut`
      // judges by the visibility it finds, so it must follow whatever the first call changes.
      showCityProxies(swap);
      this.leaveOut(scene);
      swapInSilhouettes(swap, scene);
      // A background would be painted over the cleared colour.
      scene.background = null;
      // The override makes the renderer ask for one material everywhere; `kinds` then puts its own
      // in place at each draw.
      scene.overrideMaterial = kinds.plain;
      renderer.shadowMap.enabled = false;
      renderer.setRenderTarget(this.normals);
      renderer.setClearColor(0x7f7fff, 1);
      // Where nothing is drawn, depth stays 1, by which the later stages know empty sky and leave
      // it unshaded.
      renderer.clear();
      kinds.begin(renderer);
      renderer.render(scene, this.camera);
    } finally {
      // Does nothing if an error came before `begin`, as no draw function is kept then. In
      // `finally`, because a failed draw would otherwise leave the scene hidden in part and drawn
      // as normals.
      kinds.end(renderer);
      swap.restore();
      scene.background = background;
      scene.overrideMaterial = overrideMaterial;
      renderer.shadowMap.enabled = shadows;
      renderer.setClearColor(this.clearColor, alpha);
    }
  }

  override dispose(): void {
    for (const target of [this.normals, this.raw, this.smooth]) target.dispose();
    for (const material of [this.kinds, this.occlusion, this.denoise, this.blend]) material.dispose();
    this.depth.dispose();
    this.quad.dispose();
  }
}
