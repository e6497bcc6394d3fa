import { type IUniform, ShaderLib, type WebGLRenderer } from "three";
import type { Layout } from "./vertex-arrays";

export type Program = NonNullable<WebGLRenderer["info"]["programs"]>[number];

/** A uniform of a program, as the library keeps it. */
export interface Uniform {
  readonly id: string;
  readonly type?: number;
  /** Its location on the GPU; a sampler's cache holds its texture unit. What lies in a uniform block has none. */
  readonly addr?: WebGLUniformLocation | null;
  readonly cache?: ArrayLike<number>;
  readonly seq?: readonly Uniform[];
  setValue(gl: WebGL2RenderingContext, value: unknown, textures?: unknown): void;
}

export type Uniforms = { readonly [id: string]: IUniform };

/** The binding target of each type of sampler. */
const TARGETS = new Map([
  [0x8b5e, 0x0de1], // 2D
  [0x8b62, 0x0de1], // shadows
  [0x8b60, 0x8513], // cube map
  [0x8dc1, 0x8c1a], // 2D array
]);

export const targetOf = ({ type = 0 }: Uniform): number => TARGETS.get(type) ?? 0;

/** Numbers and colours that are copied from a material whenever it is drawn. */
export const COPIED = ["opacity", "roughness", "metalness", "alphaTest", "aoMapIntensity"] as const;
const COLOURS = ["diffuse", "emissive", "normalScale"];
/** Textures of a material; each has a UV transform, too. */
export const TEXTURES = [
  "map",
  "normalMap",
  "roughnessMap",
  "metalnessMap",
  "emissiveMap",
  "aoMap",
  "alphaMap",
] as const;
/** What the library sets when it chooses a program, or leaves alone. */
const STILL = ["envMap", "envMapRotation", "dfgLUT", "directionalLightShadows"];

const followed = new Set<string>([
  ...COPIED,
  ...COLOURS,
  ...TEXTURES,
  ...TEXTURES.map((name) => `${name}Transform`),
  ...STILL,
]);

/** Uniforms that the library computes from a material. All others are the game's own, and always up to date. */
const computed = new Set(Object.values(ShaderLib).flatMap(({ uniforms }) => Object.keys(uniforms)));

/** Uniforms of the game's own that are set once. */
const STEADY = ["uGain"];

/** Uniforms that belong to an object, not to its material. */
const PER_OBJECT = [
  "modelMatrix",
  "worldNormals",
  "receiveShadow",
  "bindMatrix",
  "bindMatrixInverse",
  "boneTexture",
  "boneStart",
];

/** The uniforms and attributes of a shader program, sorted by who sets them. */
export class KnownProgram {
  readonly program: Program;
  readonly modelMatrix: Uniform | undefined;
  readonly receives: Uniform | undefined;
  readonly bind: Uniform | undefined;
  readonly bindInverse: Uniform | undefined;
  readonly bones: Uniform | undefined;
  readonly shadows: Uniform | undefined;
  readonly textures: readonly Uniform[];
  /** Their binding targets. */
  readonly targets: readonly number[];
  readonly values: readonly Uniform[];
  /** Its vertex attributes. */
  readonly attributes: readonly string[];
  readonly layouts = new WeakMap<object, Layout>();
  /** Whether we know how to set all of its uniforms. */
  readonly plain: boolean;
  readonly written: boolean;
  /** Whether none of its uniforms changes from frame to frame. */
  readonly calm: boolean;
  /** The material uniforms that it was sent last. */
  holder: object | null = null;

  /** `written`: a shader material of the game's own, whose uniforms the library leaves alone. */
  constructor(program: Program, uniforms: Uniforms, written: boolean) {
    this.program = program;
    const { seq, map } = program.getUniforms() as unknown as { seq: Uniform[]; map: { [id: string]: Uniform } };
    [this.modelMatrix, , this.receives, this.bind, this.bindInverse, this.bones] = PER_OBJECT.map((id) => map[id]);
    this.shadows = map["directionalShadowMap"];
    const own = seq.filter(({ id, addr, seq: parts }) => id in uniforms && (addr || parts));
    this.textures = own.filter(targetOf);
    this.targets = this.textures.map(targetOf);
    this.values = own.filter((value) => !targetOf(value));
    const told = new Set([...own.map(({ id }) => id), ...PER_OBJECT, "directionalShadowMap"]);
    this.plain =
      seq.every(({ id, addr, seq: parts }) => told.has(id) || !(addr || parts)) &&
      (written || own.every(({ id }) => followed.has(id) || !computed.has(id)));
    this.written = written;
    this.calm = !written && this.values.every(({ id }) => computed.has(id) || STEADY.includes(id));
    const attributes = program.getAttributes() as { [name: string]: { location: number } };
    this.attributes = Object.keys(attributes).filter((name) => attributes[name]!.location >= 0);
  }

  /** Whether a material that shares the program has all that it asks for. */
  suits(uniforms: Uniforms): boolean {
    return [...this.values, ...this.textures].every(({ id }) => id in uniforms);
  }
}
