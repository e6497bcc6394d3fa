import { type Color, ShaderChunk, type Texture, type Vector3, type WebGLRenderer } from "three";
import { replaceOnce } from "./materials/patch";
import { ModelMatrix } from "./quick-draw/model-matrix";
import { type SharedBlocks, shareBlocks } from "./shared-blocks";
import { readBones, shareBoneTexture } from "./skinned/bone-store";

/**
 * Monomorphic uniform setters. A frame sets some hundred vec3 uniforms, most of them of lights. The library has one setter
 * for all kinds of vec3, and one for all floats; such a function is megamorphic to a browser, and every number that it
 * touches becomes garbage. These here know what they are given.
 */

type Triple = Vector3 | Color | ArrayLike<number>;

/** A uniform of a program, as the library keeps it. */
interface Uniform {
  id: string | number;
  /** The type that WebGL names; structs have members instead. */
  type?: number;
  addr: WebGLUniformLocation;
  /** Its length, when it is an array. */
  size?: number;
  seq?: Uniform[];
  /** The value that the GPU has. */
  cache: number[] | Float64Array;
  setValue(gl: WebGL2RenderingContext, value: unknown, textures?: unknown): void;
}

type Program = NonNullable<WebGLRenderer["info"]["programs"]>[number];

const FLOAT = 0x1406;
const VECTOR = 0x8b51;

const _triple = new Float32Array(3);
const _number = new Float32Array(1);

function setTriple(this: Uniform, gl: WebGL2RenderingContext, value: Triple): void {
  const { cache } = this;
  let x: number;
  let y: number;
  let z: number;
  if ((value as Vector3).isVector3) {
    const vector = value as Vector3;
    x = vector.x;
    y = vector.y;
    z = vector.z;
  } else if ((value as Color).isColor) {
    const color = value as Color;
    x = color.r;
    y = color.g;
    z = color.b;
  } else {
    const list = value as ArrayLike<number>;
    x = list[0] ?? 0;
    y = list[1] ?? 0;
    z = list[2] ?? 0;
  }
  if (cache[0] === x && cache[1] === y && cache[2] === z) return;
  _triple[0] = cache[0] = x;
  _triple[1] = cache[1] = y;
  _triple[2] = cache[2] = z;
  gl.uniform3fv(this.addr, _triple);
}

function setNumber(this: Uniform, gl: WebGL2RenderingContext, value: number): void {
  const { cache } = this;
  if (cache[0] === value) return;
  _number[0] = cache[0] = value;
  gl.uniform1fv(this.addr, _number);
}

const SETTERS: { readonly [type: number]: [size: number, set: Uniform["setValue"]] | undefined } = {
  [FLOAT]: [1, setNumber],
  [VECTOR]: [3, setTriple],
};

function quicken(uniforms: readonly Uniform[]): void {
  for (const uniform of uniforms) {
    if (uniform.seq) quicken(uniform.seq);
    const [size, set] = (uniform.size === undefined && SETTERS[uniform.type ?? 0]) || [];
    if (!size || !set) continue;
    const told = new Float64Array(size).fill(Number.NaN);
    uniform.cache.forEach((value, i) => {
      told[i] = value;
    });
    uniform.cache = told;
    uniform.setValue = set;
  }
}

/**
 * The textures that nearly all materials sample. The library gives out texture units in the order of a program's uniforms:
 * only when these come first do they keep their units from one program to the next, and need not be bound again.
 */
const COMMON: readonly unknown[] = ["envMap", "dfgLUT"];

function commonFirst(uniforms: Uniform[]): void {
  const found = COMMON.flatMap((name) => uniforms.filter(({ id }) => id === name));
  if (!found.length) return;
  const rest = uniforms.filter((uniform) => !found.includes(uniform));
  // Shadow maps are bound before all else, and stand first already.
  const shadows = rest.findIndex(({ id }) => !/ShadowMap$/.test(String(id)));
  uniforms.splice(0, uniforms.length, ...rest.slice(0, shadows), ...found, ...rest.slice(shadows));
}

function watchShadows(uniform: Uniform, blocks: SharedBlocks): void {
  const { setValue } = uniform;
  uniform.setValue = function (gl, maps, textures) {
    blocks.shadowMaps = maps as readonly Texture[];
    setValue.call(this, gl, maps, textures);
  };
}

/** A program is linked when somebody asks for its uniforms: that must not happen sooner than before. */
function quickenWhenUsed(renderer: WebGLRenderer, program: Program, blocks: SharedBlocks): void {
  const { getUniforms } = program;
  program.getUniforms = () => {
    const uniforms = getUniforms.call(program);
    const { seq, map } = uniforms as unknown as { seq: Uniform[]; map: { [name: string]: Uniform | undefined } };
    const shared = blocks.join(program.program as WebGLProgram);
    const own = seq.filter(({ id }) => !shared.some((part) => part.id === id));
    quicken(own);
    commonFirst(own);
    seq.splice(0, seq.length, ...own, ...(shared as unknown as Uniform[]));
    const { modelMatrix: model, worldNormals, directionalShadowMap: shadows } = map;
    if (model) map["modelMatrix"] = new ModelMatrix(model, worldNormals) as unknown as Uniform;
    if (shadows) watchShadows(shadows, blocks);
    readBones(renderer, map);
    program.getUniforms = getUniforms;
    return uniforms;
  };
}

/** Model files keep roughness and metalness in one texture: it is sampled once. */
const METAL = "vec4 texelMetalness = texture2D( metalnessMap, vMetalnessMapUv );";
const METAL_ALIKE = `#ifdef USE_ROUGHNESSMAP
	vec4 texelMetalness = texelRoughness;
#else
	${METAL}
#endif`;

/** For every program that is compiled from now on. */
function readSurfacesOnce(): void {
  const { metalnessmap_fragment: text } = ShaderChunk;
  if (!text.includes(METAL_ALIKE)) ShaderChunk.metalnessmap_fragment = replaceOnce(text, METAL, METAL_ALIKE);
}

/** From now on every new program of a renderer gets these setters, and shares uniform blocks with all others. */
export function quickUniforms(renderer: WebGLRenderer): SharedBlocks {
  readSurfacesOnce();
  shareBoneTexture();
  const blocks = shareBlocks(renderer);
  const watch = () => {
    const { programs } = renderer.info;
    if (!programs) return;
    programs.push = (...made) => {
      for (const program of made) quickenWhenUsed(renderer, program, blocks);
      return Array.prototype.push.apply(programs, made);
    };
  };
  watch();
  // The library begins a new list when the graphics context is restored.
  renderer.domElement.addEventListener("webglcontextrestored", () => {
    blocks.forget();
    watch();
  });
  return blocks;
}
