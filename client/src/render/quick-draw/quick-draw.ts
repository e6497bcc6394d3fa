import {
  type BufferGeometry,
  type Camera,
  ColorManagement,
  CustomBlending,
  type InstancedBufferGeometry,
  type InstancedMesh,
  type Material,
  type Mesh,
  type MeshStandardMaterial,
  NoToneMapping,
  type Object3D,
  type Points,
  type Scene,
  type SkinnedMesh,
  type Texture,
  type WebGLRenderer,
} from "three";
import { perf } from "../perf-state";
import type { SharedBlocks } from "../shared-blocks";
import { BonePlace } from "../skinned/bone-store";
import { KnownProgram, type Program, targetOf, type Uniforms } from "./known-program";
import { MaterialUniforms } from "./material-uniforms";
import { isLaidOut, type Layout, ownerOf, VertexArrays } from "./vertex-arrays";

/**
 * A fast path for `renderBufferDirect`. For each draw call the library works out program, uniforms and vertex arrays anew:
 * some two hundred questions, whose answers hardly ever change. Here an object that it has drawn once is drawn again with
 * its cached state. Whatever is new or unusual is left to the library.
 *
 * What costs most is not the questions but the cache misses of their answers, which lie all over the memory. So an object
 * of the world whose state has long been the same is checked in one frame of ten only.
 */

type DrawOne = WebGLRenderer["renderBufferDirect"];
type Drawn = MeshStandardMaterial;

/** A draw range. */
interface Span {
  start: number;
  count: number;
}

/** The library's private record of a material. Gone with the material, and with a lost graphics context. */
export interface Notes {
  __version?: number;
  currentProgram?: Program;
  uniforms: Uniforms;
  needsLights: boolean;
  lightsStateVersion: number;
  numLightProbeGrids: number;
  numClippingPlanes?: number;
  outputColorSpace: string;
  toneMapping: number;
  fog: unknown;
  envMap: Texture | null;
  skinning: boolean;
  instancing: boolean;
  batching: boolean;
  /** Ours. */
  materialUniforms?: MaterialUniforms;
}

/** The render state on which the library's choice of a program depends, beside material and object. */
export interface Setting {
  readonly space: string;
  readonly toneMapping: number;
  readonly fog: unknown;
  readonly environment: Texture | null;
  /** The version of the lights, by the library's count. -1 until it has drawn something that is lit by them. */
  readonly lights: number;
  readonly cachedDraws: WeakMap<Object3D, CachedDraw>;
}

/** The light uniforms of a scene. The library writes into the same arrays in every frame. */
interface Lit {
  readonly values: Uniforms;
  readonly shadowMaps: readonly Texture[];
  /** How many there are of each kind, in one number. */
  readonly count: number;
  readonly version: number;
}

const KINDS = ["directionalLights", "hemisphereLights", "pointLights", "spotLights", "rectAreaLights"];
const SHADOWS = ["directionalShadowMatrix", "pointShadowMatrix", "spotLightMatrix"];
const LIGHT = ["ambientLightColor", ...KINDS, ...SHADOWS];

function countLights(values: Uniforms): number {
  let count = 0;
  for (const id of KINDS) count = 32 * count + (values[id]!.value as unknown[]).length;
  for (const id of SHADOWS) count = 8 * count + (values[id]!.value as unknown[]).length;
  return count;
}

/** The state of an object's draw call that has long been the same. */
interface CachedDraw {
  geometry: BufferGeometry;
  material: Material;
  version: number;
  materialUniforms: MaterialUniforms;
  layout: Layout;
  /** See `blendStateOf`. */
  blendState: number;
  /** The frame in which it is checked again. */
  until: number;
}

/** For so many draws in a row a material must have been the same. */
const CALM = 12;
/** Frames until a cached draw is checked again; not the same for all. */
const TRUST = 8;

const POINTS = 0;
const TRIANGLES = 4;
const TEXTURE0 = 0x84c0;
const PLAIN = 0x0de1;

/** Blending, depth and culling as one number; NaN, which equals nothing, for what is seldom used. */
function blendStateOf(material: Material, mirrored: boolean): number {
  const { side, blending, transparent, depthFunc, depthTest, depthWrite, colorWrite } = material;
  if (material.stencilWrite || material.polygonOffset || material.alphaToCoverage || blending === CustomBlending)
    return Number.NaN;
  const switches = [mirrored, transparent, depthTest, depthWrite, colorWrite, material.premultipliedAlpha];
  let state = side + 4 * blending + 32 * depthFunc;
  for (let i = 0; i < switches.length; i++) if (switches[i]) state += 256 << i;
  return state;
}

/** Whether the program that the library chose for a material and a kind of object is still the right one. */
export function fits(notes: Notes, material: Drawn, object: Object3D, setting: Setting): boolean {
  const { isSkinnedMesh = false } = object as SkinnedMesh;
  const { isInstancedMesh = false } = object as InstancedMesh;
  return (
    material.version === notes.__version &&
    notes.currentProgram === notes.materialUniforms?.known.program &&
    notes.uniforms === notes.materialUniforms?.uniforms &&
    (!notes.needsLights || notes.lightsStateVersion === setting.lights) &&
    notes.outputColorSpace === setting.space &&
    notes.toneMapping === (material.toneMapped ? setting.toneMapping : NoToneMapping) &&
    (material.fog !== true || notes.fog === setting.fog) &&
    (notes.envMap ?? null) === (material.isMeshStandardMaterial ? setting.environment : null) &&
    notes.skinning === isSkinnedMesh &&
    notes.instancing === isInstancedMesh &&
    !material.wireframe &&
    (material as { uniformsNeedUpdate?: boolean }).uniformsNeedUpdate !== true
  );
}

class QuickDraw {
  private readonly renderer: WebGLRenderer;
  private readonly blocks: SharedBlocks;
  private readonly gl: WebGL2RenderingContext;
  private readonly arrays: VertexArrays;
  private programs = new WeakMap<Program, KnownProgram>();

  // The present pass: its camera, scene and render state.
  camera: Camera | null = null;
  scene: Scene | null = null;
  frame = -1;
  private setting: Setting | null = null;
  private settings: Setting[] = [];
  private lit = new WeakMap<Scene, Lit>();

  // The GPU's present state.
  private materialUniforms: MaterialUniforms | null = null;
  private material: Material | null = null;
  private blendState = Number.NaN;
  /** Whether a texture was missing on the GPU. */
  private missing = false;

  constructor(renderer: WebGLRenderer, blocks: SharedBlocks) {
    this.renderer = renderer;
    this.blocks = blocks;
    const gl = renderer.getContext() as WebGL2RenderingContext;
    this.gl = gl;
    this.arrays = new VertexArrays(gl);
    gl.deleteTexture = (texture) => {
      this.forgetSettings();
      WebGL2RenderingContext.prototype.deleteTexture.call(gl, texture);
    };
    renderer.domElement.addEventListener("webglcontextrestored", () => {
      this.arrays.forget();
      this.programs = new WeakMap();
      this.lit = new WeakMap();
      this.forgetSettings();
    });
  }

  /** Has everything checked again: a deleted texture may be part of a cached draw. */
  private forgetSettings(): void {
    this.settings = [];
    this.setting = null;
    this.frame = -1;
  }

  begin(camera: Camera, scene: Scene | null): void {
    this.camera = camera;
    this.scene = scene;
    this.frame = this.renderer.info.render.frame;
    this.setting = this.settingWith(-1);
    this.materialUniforms = this.material = null;
    this.blendState = Number.NaN;
    this.blocks.begin(camera, scene);
  }

  /** The library keeps a scene's light uniforms in the same place until there are more or fewer lights. */
  private light(scene: Scene): void {
    const lit = this.lit.get(scene);
    if (!lit || countLights(lit.values) !== lit.count) return;
    this.blocks.shadowMaps = lit.shadowMaps;
    this.blocks.light(lit.values);
    this.setting = this.settingWith(lit.version);
  }

  private settingWith(lights: number): Setting {
    const { renderer, scene, settings } = this;
    const onPage = renderer.getRenderTarget() === null;
    const space = onPage ? renderer.outputColorSpace : ColorManagement.workingColorSpace;
    const toneMapping = onPage ? renderer.toneMapping : NoToneMapping;
    const fog = scene?.fog ?? null;
    const environment = scene?.environment ?? null;
    for (const known of settings)
      if (
        known.lights === lights &&
        known.fog === fog &&
        known.environment === environment &&
        known.space === space &&
        known.toneMapping === toneMapping
      )
        return known;
    const setting = { space, toneMapping, fog, environment, lights, cachedDraws: new WeakMap() };
    if (settings.length > 15) settings.length = 0;
    settings.push(setting);
    return setting;
  }

  /** Draws, unless the library must. */
  draw(geometry: BufferGeometry, material: Drawn, object: Object3D, group: Span | null): boolean {
    if (this.scene && material.isMeshStandardMaterial && this.setting && this.setting.lights < 0)
      this.light(this.scene);
    const { setting } = this;
    if (!setting) return false;
    const { cachedDraws } = setting;
    const cached = group ? undefined : cachedDraws.get(object);
    if (
      cached &&
      cached.material === material &&
      cached.geometry === geometry &&
      cached.until > perf.frame &&
      cached.version === material.version &&
      cached.layout.array
    ) {
      if (this.materialUniforms !== cached.materialUniforms) this.reuseMaterial(cached.materialUniforms, material);
      if (this.blendState !== cached.blendState) this.setBlendState(material, cached.blendState, object);
      this.drawElements(cached.materialUniforms.known, cached.layout, geometry, object, null);
      return true;
    }

    const notes = this.renderer.properties.get(material) as Notes;
    const { materialUniforms } = notes;
    if (!materialUniforms || !fits(notes, material, object, setting)) return false;
    const { known } = materialUniforms;
    const layout = known.layouts.get(ownerOf(geometry, object));
    if (!layout || !isLaidOut(layout, geometry, object)) return false;
    // From here on GPU state changes. The library sets all of it once more, should something be missing.
    if (
      (this.materialUniforms !== materialUniforms || this.material !== material) &&
      !this.useMaterial(materialUniforms, material)
    )
      return false;
    if (known.bones && !this.bindBones(known, object as SkinnedMesh)) return false;
    const blendState = blendStateOf(material, object.matrixWorld.determinantAffine() < 0);
    if (blendState !== this.blendState) this.setBlendState(material, blendState, object);
    this.drawElements(known, layout, geometry, object, group);
    if (!group && !known.bones && known.calm && materialUniforms.calm >= CALM) {
      const until = perf.frame + TRUST + (object.id & 7);
      const { version } = material;
      if (cached) Object.assign(cached, { geometry, material, version, materialUniforms, layout, blendState, until });
      else cachedDraws.set(object, { geometry, material, version, materialUniforms, layout, blendState, until });
    }
    return true;
  }

  private setBlendState(material: Material, blendState: number, object: Object3D): void {
    this.renderer.state.setMaterial(material, object.matrixWorld.determinantAffine() < 0, 0);
    this.blendState = blendState;
  }

  /** Makes a material current: program, textures, uniforms. Answers false when something is missing. */
  private useMaterial(materialUniforms: MaterialUniforms, material: Drawn): boolean {
    const { known } = materialUniforms;
    if (!materialUniforms.follow(material)) return false;
    this.renderer.state.useProgram(known.program.program as WebGLProgram);
    if (!this.bindShadowMaps(known)) return false;
    if (
      materialUniforms.calm &&
      !known.written &&
      materialUniforms.setting === this.setting &&
      materialUniforms.until > perf.frame
    )
      this.rebindTextures(materialUniforms);
    else {
      if (!this.bindTextures(materialUniforms)) return false;
      materialUniforms.setting = this.setting;
      materialUniforms.until = perf.frame + TRUST;
    }
    if (!materialUniforms.calm || !known.calm || known.holder !== materialUniforms) this.sendUniforms(materialUniforms);
    this.materialUniforms = materialUniforms;
    this.material = material;
    return true;
  }

  /** The same for a material whose uniforms are as they were. */
  private reuseMaterial(materialUniforms: MaterialUniforms, material: Material): void {
    const { known } = materialUniforms;
    this.renderer.state.useProgram(known.program.program as WebGLProgram);
    this.bindShadowMaps(known);
    this.rebindTextures(materialUniforms);
    if (known.holder !== materialUniforms) this.sendUniforms(materialUniforms);
    this.materialUniforms = materialUniforms;
    this.material = material;
  }

  private sendUniforms(materialUniforms: MaterialUniforms): void {
    const { values } = materialUniforms.known;
    for (let i = 0; i < values.length; i++) values[i]!.setValue(this.gl, materialUniforms.values[i]!.value);
    materialUniforms.known.holder = materialUniforms;
  }

  private bindShadowMaps({ shadows }: KnownProgram): boolean {
    if (!shadows) return true;
    const { shadowMaps } = this.blocks;
    for (let i = 0; i < shadowMaps.length; i++) {
      const onGpu = this.textureOnGpu(shadowMaps[i]!);
      if (!onGpu) return false;
      this.renderer.state.bindTexture(targetOf(shadows), onGpu, TEXTURE0 + shadows.cache![i]!);
    }
    return true;
  }

  private bindTextures({ known, shown, onGpu }: MaterialUniforms): boolean {
    const { textures, targets } = known;
    for (let i = 0; i < textures.length; i++) {
      const found = this.textureOnGpu(shown[i]!.value as Texture | null);
      if (!found) return false;
      onGpu[i] = found;
      this.renderer.state.bindTexture(targets[i]!, found, TEXTURE0 + textures[i]!.cache![0]!);
    }
    return true;
  }

  private rebindTextures({ known: { textures, targets }, onGpu }: MaterialUniforms): void {
    const { state } = this.renderer;
    for (let i = 0; i < textures.length; i++)
      state.bindTexture(targets[i]!, onGpu[i]!, TEXTURE0 + textures[i]!.cache![0]!);
  }

  /** The GPU's texture; null when it has none yet, or an old one. */
  private textureOnGpu(texture: Texture | null): WebGLTexture | null {
    if (!texture?.isTexture) return null;
    const { __webglTexture: onGpu, __version } = this.renderer.properties.get(texture) as {
      __webglTexture?: WebGLTexture;
      __version?: number;
    };
    const old = texture.version > 0 && !texture.isRenderTargetTexture && __version !== texture.version;
    return old ? null : (onGpu ?? null);
  }

  /** Only for skinned meshes whose bones lie in the shared bone texture. */
  private bindBones({ bones, bind, bindInverse }: KnownProgram, body: SkinnedMesh): boolean {
    const { skeleton, bindMatrix, bindMatrixInverse } = body;
    if (!(skeleton.boneTexture instanceof BonePlace)) return false;
    this.missing = false;
    bones!.setValue(this.gl, skeleton.boneTexture, this);
    bind?.setValue(this.gl, bindMatrix);
    bindInverse?.setValue(this.gl, bindMatrixInverse);
    return !this.missing;
  }

  /** Called by uniforms that choose their texture units themselves. */
  setTexture2D(texture: Texture, unit: number): void {
    const onGpu = this.textureOnGpu(texture);
    if (onGpu) this.renderer.state.bindTexture(PLAIN, onGpu, TEXTURE0 + unit);
    else this.missing = true;
  }

  /** Sets what belongs to the object, and issues the draw call. */
  private drawElements(
    known: KnownProgram,
    { array, index, indexType, indexBytes }: Layout,
    geometry: BufferGeometry,
    object: Object3D,
    group: Span | null,
  ): void {
    const { gl, renderer } = this;
    known.receives?.setValue(gl, object.receiveShadow);
    known.modelMatrix?.setValue(gl, object.matrixWorld);
    this.arrays.bind(array!);
    const { drawRange } = geometry;
    let start = Math.max(0, drawRange.start);
    let end = Math.min(drawRange.start + drawRange.count, (index ?? geometry.attributes["position"]!).count);
    if (group) {
      start = Math.max(start, group.start);
      end = Math.min(end, group.start + group.count);
    }
    const count = end - start;
    if (count < 0) return;
    let copies = -1;
    if ((object as InstancedMesh).isInstancedMesh) copies = (object as InstancedMesh).count;
    else if ((geometry as InstancedBufferGeometry).isInstancedBufferGeometry) {
      const herd = geometry as InstancedBufferGeometry & { _maxInstanceCount?: number };
      copies = Math.min(herd.instanceCount, herd._maxInstanceCount ?? Number.POSITIVE_INFINITY);
    }
    if (copies === 0) return;
    const mode = (object as Mesh).isMesh ? TRIANGLES : POINTS;
    if (index) {
      if (copies < 0) gl.drawElements(mode, count, indexType, start * indexBytes);
      else gl.drawElementsInstanced(mode, count, indexType, start * indexBytes, copies);
    } else if (copies < 0) gl.drawArrays(mode, start, count);
    else gl.drawArraysInstanced(mode, start, count, copies);
    renderer.info.update(count, mode, Math.max(1, copies));
  }

  /** To be called before the library draws: it must find the state that it remembers. */
  giveStateBack(): void {
    this.arrays.giveBack();
    // The library believes that its last program still holds the uniforms of its last material.
    this.renderer.state.useProgram(null as never);
    this.materialUniforms = this.material = null;
    this.blendState = Number.NaN;
  }

  private see(scene: Scene, values: Uniforms, version: number): void {
    if (this.setting?.lights === version) return;
    this.setting = this.settingWith(version);
    // The material may be lit by other lights tomorrow; the arrays stay the scene's.
    const lists = Object.fromEntries(LIGHT.map((id) => [id, { value: values[id]!.value }]));
    this.lit.set(scene, { values: lists, shadowMaps: this.blocks.shadowMaps, count: countLights(lists), version });
  }

  /** Caches the state with which the library has drawn, or chosen not to. */
  learn(geometry: BufferGeometry, material: Drawn, object: Object3D, drawn: boolean): void {
    const notes = this.renderer.properties.get(material) as Notes;
    const { currentProgram: program, uniforms } = notes;
    if (!program || !uniforms) return;
    let known = this.programs.get(program);
    if (!known) {
      known = new KnownProgram(
        program,
        uniforms,
        (material as { isShaderMaterial?: boolean }).isShaderMaterial === true,
      );
      this.programs.set(program, known);
    }
    known.holder = null;
    if (this.scene && notes.needsLights && material.isMeshStandardMaterial)
      this.see(this.scene, uniforms, notes.lightsStateVersion);
    if (!drawn || !known.plain || notes.numLightProbeGrids || notes.numClippingPlanes || notes.batching) return;
    if (notes.materialUniforms?.known !== known || notes.materialUniforms.uniforms !== uniforms) {
      if (!known.suits(uniforms)) return;
      notes.materialUniforms = new MaterialUniforms(known, uniforms);
    }
    notes.materialUniforms.calm = 0;
    const owner = ownerOf(geometry, object);
    const before = known.layouts.get(owner);
    if (before && isLaidOut(before, geometry, object)) return;
    const layout = this.arrays.learn(known.attributes, geometry, object);
    if (layout) known.layouts.set(owner, layout);
  }
}

const isOrdinary = (object: Object3D): boolean => (object as Mesh).isMesh || (object as Points).isPoints;

/** Installs the fast path. Call it before anybody else wraps `renderBufferDirect`. */
export function drawQuickly(renderer: WebGLRenderer, blocks: SharedBlocks): void {
  const drawOne: DrawOne = renderer.renderBufferDirect;
  const quick = new QuickDraw(renderer, blocks);
  renderer.renderBufferDirect = (camera, scene, geometry, material, object, group) => {
    // The library counts anew when the graphics context is restored.
    const { render } = renderer.info;
    if (quick.camera !== camera || quick.scene !== scene || quick.frame !== render.frame) quick.begin(camera, scene);
    const ordinary = isOrdinary(object);
    if (ordinary && quick.draw(geometry, material as Drawn, object, group)) return;
    quick.giveStateBack();
    const { calls } = render;
    drawOne.call(renderer, camera, scene, geometry, material, object, group);
    if (ordinary) quick.learn(geometry, material as Drawn, object, render.calls > calls);
  };
}
