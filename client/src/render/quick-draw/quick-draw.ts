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
import { Look } from "./look";
import { isLaidOut, type Layout, ownerOf, VertexArrays } from "./vertex-arrays";

/**
 * The library asks each thing in each frame what it may need: some two hundred questions, whose answers hardly ever
 * change. Here a thing that it has drawn once is drawn again with what is known of it. Whatever is new or unusual is left
 * to the library.
 *
 * What costs most is not the questions but where the answers lie: all over the memory. So a thing of the world that has
 * long looked the same is looked at in one frame of ten only.
 */

type DrawOne = WebGLRenderer["renderBufferDirect"];
type Drawn = MeshStandardMaterial;

/** A part of a shape. */
interface Span {
  start: number;
  count: number;
}

/** The library's notes on a material. Gone with the material, and with a lost card. */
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
  look?: Look;
}

/** What the library's choice of a program depends on, beside the material and the thing. */
export interface Setting {
  readonly space: string;
  readonly toneMapping: number;
  readonly fog: unknown;
  readonly environment: Texture | null;
  /** By the library's count. Known as soon as it has drawn something that stands in them; -1 until then. */
  readonly lights: number;
  readonly habits: WeakMap<Object3D, Habit>;
}

/** The lights of a scene. The library writes into the same lists in every frame. */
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

/** How a thing was drawn that has long looked the same. */
interface Habit {
  geometry: BufferGeometry;
  material: Material;
  version: number;
  look: Look;
  layout: Layout;
  /** How its points are mixed with others: see `wayOf`. */
  way: number;
  /** The frame in which it is looked at again. */
  until: number;
}

/** So many times in a row a material must have looked the same. */
const CALM = 12;
/** Frames until a calm thing is looked at again; not the same for all. */
const TRUST = 8;

const POINTS = 0;
const TRIANGLES = 4;
const TEXTURE0 = 0x84c0;
const PLAIN = 0x0de1;

/** One number for all that `setMaterial` tells the card; NaN, which equals nothing, for what is seldom used. */
function wayOf(material: Material, mirrored: boolean): number {
  const { side, blending, transparent, depthFunc, depthTest, depthWrite, colorWrite } = material;
  if (material.stencilWrite || material.polygonOffset || material.alphaToCoverage || blending === CustomBlending)
    return Number.NaN;
  const switches = [mirrored, transparent, depthTest, depthWrite, colorWrite, material.premultipliedAlpha];
  let way = side + 4 * blending + 32 * depthFunc;
  for (let i = 0; i < switches.length; i++) if (switches[i]) way += 256 << i;
  return way;
}

/** Whether the program that the library chose for a material and a kind of thing is still the right one. */
export function fits(notes: Notes, material: Drawn, object: Object3D, setting: Setting): boolean {
  const { isSkinnedMesh = false } = object as SkinnedMesh;
  const { isInstancedMesh = false } = object as InstancedMesh;
  return (
    material.version === notes.__version &&
    notes.currentProgram === notes.look?.known.program &&
    notes.uniforms === notes.look?.uniforms &&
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

  // What is drawn now: whose picture, and under which circumstances.
  camera: Camera | null = null;
  scene: Scene | null = null;
  frame = -1;
  private setting: Setting | null = null;
  private settings: Setting[] = [];
  private lit = new WeakMap<Scene, Lit>();

  // What the card was told last.
  private look: Look | null = null;
  private material: Material | null = null;
  private way = Number.NaN;
  /** Whether the card lacks a picture that it was to look at. */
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

  /** Has everything looked at again: a picture may be gone that a calm thing wears. */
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
    this.look = this.material = null;
    this.way = Number.NaN;
    this.blocks.begin(camera, scene);
  }

  /** Once the library has put a scene's lights somewhere, they are found there until there are more or fewer. */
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
    const setting = { space, toneMapping, fog, environment, lights, habits: new WeakMap() };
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
    const { habits } = setting;
    const habit = group ? undefined : habits.get(object);
    if (
      habit &&
      habit.material === material &&
      habit.geometry === geometry &&
      habit.until > perf.frame &&
      habit.version === material.version &&
      habit.layout.array
    ) {
      if (this.look !== habit.look) this.wearAgain(habit.look, material);
      if (this.way !== habit.way) this.mix(material, habit.way, object);
      this.put(habit.look.known, habit.layout, geometry, object, null);
      return true;
    }

    const notes = this.renderer.properties.get(material) as Notes;
    const { look } = notes;
    if (!look || !fits(notes, material, object, setting)) return false;
    const { known } = look;
    const layout = known.layouts.get(ownerOf(geometry, object));
    if (!layout || !isLaidOut(layout, geometry, object)) return false;
    // From here on the card is told. The library tells it all once more, should something be missing.
    if ((this.look !== look || this.material !== material) && !this.wear(look, material)) return false;
    if (known.bones && !this.pose(known, object as SkinnedMesh)) return false;
    const way = wayOf(material, object.matrixWorld.determinantAffine() < 0);
    if (way !== this.way) this.mix(material, way, object);
    this.put(known, layout, geometry, object, group);
    if (!group && !known.bones && known.calm && look.calm >= CALM) {
      const until = perf.frame + TRUST + (object.id & 7);
      const { version } = material;
      if (habit) Object.assign(habit, { geometry, material, version, look, layout, way, until });
      else habits.set(object, { geometry, material, version, look, layout, way, until });
    }
    return true;
  }

  private mix(material: Material, way: number, object: Object3D): void {
    this.renderer.state.setMaterial(material, object.matrixWorld.determinantAffine() < 0, 0);
    this.way = way;
  }

  /** Tells the card what a material looks like. Answers false when something is missing. */
  private wear(look: Look, material: Drawn): boolean {
    const { known } = look;
    if (!look.follow(material)) return false;
    this.renderer.state.useProgram(known.program.program as WebGLProgram);
    if (!this.showShadows(known)) return false;
    if (look.calm && !known.written && look.setting === this.setting && look.until > perf.frame) this.showAgain(look);
    else {
      if (!this.show(look)) return false;
      look.setting = this.setting;
      look.until = perf.frame + TRUST;
    }
    if (!look.calm || !known.calm || known.holder !== look) this.tell(look);
    this.look = look;
    this.material = material;
    return true;
  }

  /** The same for a material that looks as it did. */
  private wearAgain(look: Look, material: Material): void {
    const { known } = look;
    this.renderer.state.useProgram(known.program.program as WebGLProgram);
    this.showShadows(known);
    this.showAgain(look);
    if (known.holder !== look) this.tell(look);
    this.look = look;
    this.material = material;
  }

  private tell(look: Look): void {
    const { values } = look.known;
    for (let i = 0; i < values.length; i++) values[i]!.setValue(this.gl, look.values[i]!.value);
    look.known.holder = look;
  }

  private showShadows({ shadows }: KnownProgram): boolean {
    if (!shadows) return true;
    const { shadowMaps } = this.blocks;
    for (let i = 0; i < shadowMaps.length; i++) {
      const onCard = this.find(shadowMaps[i]!);
      if (!onCard) return false;
      this.renderer.state.bindTexture(targetOf(shadows), onCard, TEXTURE0 + shadows.cache![i]!);
    }
    return true;
  }

  private show({ known, shown, onCard }: Look): boolean {
    const { pictures, targets } = known;
    for (let i = 0; i < pictures.length; i++) {
      const found = this.find(shown[i]!.value as Texture | null);
      if (!found) return false;
      onCard[i] = found;
      this.renderer.state.bindTexture(targets[i]!, found, TEXTURE0 + pictures[i]!.cache![0]!);
    }
    return true;
  }

  private showAgain({ known: { pictures, targets }, onCard }: Look): void {
    const { state } = this.renderer;
    for (let i = 0; i < pictures.length; i++)
      state.bindTexture(targets[i]!, onCard[i]!, TEXTURE0 + pictures[i]!.cache![0]!);
  }

  /** A picture on the card; null when the card has no such picture, or an old one. */
  private find(picture: Texture | null): WebGLTexture | null {
    if (!picture?.isTexture) return null;
    const { __webglTexture: onCard, __version } = this.renderer.properties.get(picture) as {
      __webglTexture?: WebGLTexture;
      __version?: number;
    };
    const old = picture.version > 0 && !picture.isRenderTargetTexture && __version !== picture.version;
    return old ? null : (onCard ?? null);
  }

  /** Only bodies whose bones lie in the picture that all share. */
  private pose({ bones, bind, bindInverse }: KnownProgram, body: SkinnedMesh): boolean {
    const { skeleton, bindMatrix, bindMatrixInverse } = body;
    if (!(skeleton.boneTexture instanceof BonePlace)) return false;
    this.missing = false;
    bones!.setValue(this.gl, skeleton.boneTexture, this);
    bind?.setValue(this.gl, bindMatrix);
    bindInverse?.setValue(this.gl, bindMatrixInverse);
    return !this.missing;
  }

  /** Called by those who find the place for a picture themselves. */
  setTexture2D(picture: Texture, unit: number): void {
    const onCard = this.find(picture);
    if (onCard) this.renderer.state.bindTexture(PLAIN, onCard, TEXTURE0 + unit);
    else this.missing = true;
  }

  /** Puts a thing in its place and draws it. */
  private put(
    known: KnownProgram,
    { array, index, indexType, indexBytes }: Layout,
    geometry: BufferGeometry,
    object: Object3D,
    group: Span | null,
  ): void {
    const { gl, renderer } = this;
    known.receives?.setValue(gl, object.receiveShadow);
    known.place?.setValue(gl, object.matrixWorld);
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

  /** To be called before the library draws. */
  yieldCard(): void {
    this.arrays.giveBack();
    // The library believes that its last program still holds the values of its last material.
    this.renderer.state.useProgram(null as never);
    this.look = this.material = null;
    this.way = Number.NaN;
  }

  private see(scene: Scene, values: Uniforms, version: number): void {
    if (this.setting?.lights === version) return;
    this.setting = this.settingWith(version);
    // The material may stand in other lights tomorrow; the lists stay the scene's.
    const lists = Object.fromEntries(LIGHT.map((id) => [id, { value: values[id]!.value }]));
    this.lit.set(scene, { values: lists, shadowMaps: this.blocks.shadowMaps, count: countLights(lists), version });
  }

  /** Sees what the library has made of what it drew, or did not. */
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
    if (notes.look?.known !== known || notes.look.uniforms !== uniforms) {
      if (!known.suits(uniforms)) return;
      notes.look = new Look(known, uniforms);
    }
    notes.look.calm = 0;
    const owner = ownerOf(geometry, object);
    const before = known.layouts.get(owner);
    if (before && isLaidOut(before, geometry, object)) return;
    const layout = this.arrays.learn(known.attributes, geometry, object);
    if (layout) known.layouts.set(owner, layout);
  }
}

const isOrdinary = (object: Object3D): boolean => (object as Mesh).isMesh || (object as Points).isPoints;

/** From now on a renderer draws by itself what it knows. Call it before anybody else changes how it draws. */
export function drawQuickly(renderer: WebGLRenderer, blocks: SharedBlocks): void {
  const drawOne: DrawOne = renderer.renderBufferDirect;
  const quick = new QuickDraw(renderer, blocks);
  renderer.renderBufferDirect = (camera, scene, geometry, material, object, group) => {
    // The library counts anew when the card comes back.
    const { render } = renderer.info;
    if (quick.camera !== camera || quick.scene !== scene || quick.frame !== render.frame) quick.begin(camera, scene);
    const ordinary = isOrdinary(object);
    if (ordinary && quick.draw(geometry, material as Drawn, object, group)) return;
    quick.yieldCard();
    const { calls } = render;
    drawOne.call(renderer, camera, scene, geometry, material, object, group);
    if (ordinary) quick.learn(geometry, material as Drawn, object, render.calls > calls);
  };
}
