import {
  type Camera,
  type Color,
  type IUniform,
  type Matrix4,
  type Scene,
  ShaderChunk,
  type Texture,
  type Vector3,
  type WebGLRenderer,
} from "three";
import { replaceOnce } from "./materials/patch";
import { viewInBlock, writeView } from "./view-block";

/**
 * Uniform buffers for lights, shadows and camera. All that a frame draws shares them, but the library sends them to each
 * program anew: a hundred and fifty colours, directions and matrices a frame. Here they lie in uniform blocks, written once
 * for each render pass.
 */

/** Structs and uniforms of the lights that the game has, and how many floats each takes by the rules of std140. */
const LIGHTS = [
  { name: "directionalLights", count: "NUM_DIR_LIGHTS", struct: "DirectionalLight", size: 8 },
  { name: "hemisphereLights", count: "NUM_HEMI_LIGHTS", struct: "HemisphereLight", size: 12 },
  { name: "pointLights", count: "NUM_POINT_LIGHTS", struct: "PointLight", size: 12 },
] as const;

const SHADOWS = "uniform mat4 directionalShadowMatrix[ NUM_DIR_LIGHT_SHADOWS ];";

/** The library multiplies model and view matrix first, for each vertex anew. */
const WAYS = [
  ["project_vertex", "modelViewMatrix * mvPosition", "viewMatrix * ( modelMatrix * mvPosition )"],
  [
    "defaultnormal_vertex",
    "normalMatrix * transformedNormal",
    "mat3( viewMatrix ) * ( worldNormals * transformedNormal )",
  ],
] as const;

let prepared = false;

/** Moves the uniforms of the library's shaders into the blocks, for every program that is compiled from now on. */
function moveIntoBlocks(): void {
  if (prepared) return;
  prepared = true;
  let text = replaceOnce(ShaderChunk.lights_pars_begin, "uniform vec3 ambientLightColor;", "");
  let structs = "";
  let members = "\tvec3 ambientLightColor;\n";
  for (const { name, count, struct } of LIGHTS) {
    const [whole = `struct ${struct}`] = new RegExp(`struct ${struct} \\{[^}]*\\};`).exec(text) ?? [];
    text = replaceOnce(text, whole, "");
    text = replaceOnce(text, `uniform ${struct} ${name}[ ${count} ];`, "");
    structs += `#if ${count} > 0\n${whole}\n#endif\n`;
    members += `#if ${count} > 0\n\t${struct} ${name}[ ${count} ];\n#endif\n`;
  }
  ShaderChunk.lights_pars_begin = `${structs}layout( std140 ) uniform SceneLights {\n${members}};\n${text}`;
  ShaderChunk.shadowmap_pars_vertex = replaceOnce(
    ShaderChunk.shadowmap_pars_vertex,
    SHADOWS,
    `layout( std140 ) uniform SceneShadows {\n${SHADOWS.replace("uniform ", "\t")}\n};`,
  );
  for (const [step, text, by] of WAYS) ShaderChunk[step] = replaceOnce(ShaderChunk[step], text, by);
}

type Point = { readonly position: Vector3; readonly color: Color; readonly distance: number; readonly decay: number };
type Sun = { readonly direction: Vector3; readonly color: Color };
type Sky = { readonly direction: Vector3; readonly skyColor: Color; readonly groundColor: Color };

/** Numbers in a block; a scene has far fewer. */
const ROOM = 1024;

/** One uniform buffer, at its binding point. */
class Block {
  readonly name: string;
  readonly place: number;
  readonly numbers = new Float32Array(ROOM);
  private buffer: WebGLBuffer | null = null;

  constructor(name: string, place: number) {
    this.name = name;
    this.place = place;
  }

  send(gl: WebGL2RenderingContext, count: number): void {
    if (this.buffer) gl.bindBuffer(gl.UNIFORM_BUFFER, this.buffer);
    else {
      this.buffer = gl.createBuffer();
      gl.bindBufferBase(gl.UNIFORM_BUFFER, this.place, this.buffer);
      gl.bufferData(gl.UNIFORM_BUFFER, this.numbers.byteLength, gl.DYNAMIC_DRAW);
    }
    gl.bufferSubData(gl.UNIFORM_BUFFER, 0, this.numbers, 0, count);
  }

  /** The graphics context was lost, and it with it. */
  forget(): void {
    this.buffer = null;
  }
}

/** A uniform as programs list them. The library sets it whenever a program becomes current. */
export interface Part {
  readonly id: string;
  setValue(gl: WebGL2RenderingContext, value: never): void;
}

type Writer = (value: never, to: Float32Array, at: number) => number;

const writers: Record<string, Writer> = {
  ambientLightColor(value: ArrayLike<number>, to, at) {
    to.set(value, at);
    return at + 4;
  },
  directionalLights(suns: readonly Sun[], to, at) {
    for (const { direction, color } of suns) {
      direction.toArray(to, at);
      color.toArray(to, at + 4);
      at += LIGHTS[0].size;
    }
    return at;
  },
  hemisphereLights(skies: readonly Sky[], to, at) {
    for (const { direction, skyColor, groundColor } of skies) {
      direction.toArray(to, at);
      skyColor.toArray(to, at + 4);
      groundColor.toArray(to, at + 8);
      at += LIGHTS[1].size;
    }
    return at;
  },
  pointLights(points: readonly Point[], to, at) {
    for (const { position, color, distance, decay } of points) {
      position.toArray(to, at);
      color.toArray(to, at + 4);
      to[at + 7] = distance;
      to[at + 8] = decay;
      at += LIGHTS[2].size;
    }
    return at;
  },
  directionalShadowMatrix(matrices: readonly Matrix4[], to, at) {
    for (const matrix of matrices) {
      matrix.toArray(to, at);
      at += 16;
    }
    return at;
  },
};

/** Writes the members of one block in the order in which the shader declares them, once for each render pass. */
function partsOf(renderer: WebGLRenderer, block: Block, names: readonly string[]): Part[] {
  let frame = -1;
  let at = 0;
  let written = 0;
  return names.map((id, i) => ({
    id,
    setValue(gl, value) {
      if (i === 0 && frame !== renderer.info.render.frame) {
        frame = renderer.info.render.frame;
        at = written = 0;
      }
      if (written !== i) return;
      at = writers[id]!(value, block.numbers, at);
      written++;
      if (written === names.length) block.send(gl, at);
    },
  }));
}

export interface SharedBlocks {
  /** Begins a render pass: sends all that does not change until the next one. A shadow pass has no scene. */
  begin(camera: Camera, scene: Scene | null): void;
  /** The shadow maps of the present pass. */
  shadowMaps: readonly Texture[];
  /** Sends the lights, from the uniforms of a material that is lit by them. */
  light(values: { readonly [id: string]: IUniform }): void;
  /** Binds a program to the blocks. Answers the uniforms that it must list in place of its own of the same names. */
  join(program: WebGLProgram): Part[];
  forget(): void;
}

/** Call it before the first program is compiled. */
export function shareBlocks(renderer: WebGLRenderer): SharedBlocks {
  moveIntoBlocks();
  const view = new Block("SceneView", 2);
  const blocks = [new Block("SceneLights", 0), new Block("SceneShadows", 1), view] as const;
  const gl = renderer.getContext() as WebGL2RenderingContext;
  gl.shaderSource = (shader, text) => WebGL2RenderingContext.prototype.shaderSource.call(gl, shader, viewInBlock(text));
  const parts = [
    partsOf(renderer, blocks[0], ["ambientLightColor", ...LIGHTS.map(({ name }) => name)]),
    partsOf(renderer, blocks[1], ["directionalShadowMatrix"]),
    [],
  ] as const;
  return {
    shadowMaps: [],
    begin(camera, scene) {
      view.send(gl, writeView(view.numbers, renderer, camera, scene));
    },
    light(values) {
      for (const list of parts) for (const part of list) part.setValue(gl, values[part.id]!.value as never);
    },
    join(program) {
      return blocks.flatMap(({ name, place }, i) => {
        const at = gl.getUniformBlockIndex(program, name);
        if (at === gl.INVALID_INDEX) return [];
        gl.uniformBlockBinding(program, at, place);
        return parts[i] as Part[];
      });
    },
    forget() {
      for (const block of blocks) block.forget();
    },
  };
}
