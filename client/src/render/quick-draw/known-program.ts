import { type IUniform, ShaderLib, type WebGLRenderer } from "three";
import type { Layout } from "./vertex-arrays";

export type Program = NonNullable<WebGLRenderer["info"]["programs"]>[number];

/** A value of a program, as the library keeps it. */
export interface Uniform {
  readonly id: string;
  readonly type?: number;
  /** Where the card has it; a picture's is the place it is looked up at. What lies in a shared block has none. */
  readonly addr?: WebGLUniformLocation | null;
  readonly cache?: ArrayLike<number>;
  readonly seq?: readonly Uniform[];
  setValue(gl: WebGL2RenderingContext, value: unknown, textures?: unknown): void;
}

export type Uniforms = { readonly [id: string]: IUniform };

/** Which way a picture is bound that a shader reads as the first. */
const TARGETS = new Map([
  [0x8b5e, 0x0de1], // plain
  [0x8b62, 0x0de1], // shadows
  [0x8b60, 0x8513], // six sides
  [0x8dc1, 0x8c1a], // a stack
]);

export const targetOf = ({ type = 0 }: Uniform): number => TARGETS.get(type) ?? 0;

/** Numbers and colours that are copied from a material whenever it is drawn. */
export const COPIED = ["opacity", "roughness", "metalness", "alphaTest", "aoMapIntensity"] as const;
const COLOURS = ["diffuse", "emissive", "normalScale"];
/** Pictures of a material, and how they lie on it. */
export const PICTURES = [
  "map",
  "normalMap",
  "roughnessMap",
  "metalnessMap",
  "emissiveMap",
  "aoMap",
  "alphaMap",
] as const;
/** What the library sets when it works a program out, or leaves alone. */
const STILL = ["envMap", "envMapRotation", "dfgLUT", "directionalLightShadows"];

const followed = new Set<string>([
  ...COPIED,
  ...COLOURS,
  ...PICTURES,
  ...PICTURES.map((name) => `${name}Transform`),
  ...STILL,
]);

/** Values that the library reckons from a material. All others are the game's own, and always up to date. */
const reckoned = new Set(Object.values(ShaderLib).flatMap(({ uniforms }) => Object.keys(uniforms)));

/** Values of the game's own that are set once. */
const STEADY = ["uGain"];

/** What changes from one thing to the next, though both wear one material. */
const BY_THING = [
  "modelMatrix",
  "worldNormals",
  "receiveShadow",
  "bindMatrix",
  "bindMatrixInverse",
  "boneTexture",
  "boneStart",
];

/** What a program has to be told, sorted. */
export class KnownProgram {
  readonly program: Program;
  readonly place: Uniform | undefined;
  readonly receives: Uniform | undefined;
  readonly bind: Uniform | undefined;
  readonly bindInverse: Uniform | undefined;
  readonly bones: Uniform | undefined;
  readonly shadows: Uniform | undefined;
  readonly pictures: readonly Uniform[];
  /** Which way each of them is bound. */
  readonly targets: readonly number[];
  readonly values: readonly Uniform[];
  /** The corners that it reads. */
  readonly attributes: readonly string[];
  readonly layouts = new WeakMap<object, Layout>();
  /** Whether nothing in it is unheard of. */
  readonly plain: boolean;
  readonly written: boolean;
  /** Whether it only asks for what seldom changes. */
  readonly calm: boolean;
  /** Whose values the card has. */
  holder: object | null = null;

  /** `written`: the game's own shader, whose values nobody reckons. */
  constructor(program: Program, uniforms: Uniforms, written: boolean) {
    this.program = program;
    const { seq, map } = program.getUniforms() as unknown as { seq: Uniform[]; map: { [id: string]: Uniform } };
    [this.place, , this.receives, this.bind, this.bindInverse, this.bones] = BY_THING.map((id) => map[id]);
    this.shadows = map["directionalShadowMap"];
    const own = seq.filter(({ id, addr, seq: parts }) => id in uniforms && (addr || parts));
    this.pictures = own.filter(targetOf);
    this.targets = this.pictures.map(targetOf);
    this.values = own.filter((value) => !targetOf(value));
    const told = new Set([...own.map(({ id }) => id), ...BY_THING, "directionalShadowMap"]);
    this.plain =
      seq.every(({ id, addr, seq: parts }) => told.has(id) || !(addr || parts)) &&
      (written || own.every(({ id }) => followed.has(id) || !reckoned.has(id)));
    this.written = written;
    this.calm = !written && this.values.every(({ id }) => reckoned.has(id) || STEADY.includes(id));
    const attributes = program.getAttributes() as { [name: string]: { location: number } };
    this.attributes = Object.keys(attributes).filter((name) => attributes[name]!.location >= 0);
  }

  /** Whether a material that shares the program has all that it asks for. */
  suits(uniforms: Uniforms): boolean {
    return [...this.values, ...this.pictures].every(({ id }) => id in uniforms);
  }
}
