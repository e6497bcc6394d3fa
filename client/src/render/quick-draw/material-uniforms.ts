import type { Color, IUniform, Matrix3, MeshStandardMaterial, Texture, Vector2 } from "three";
import { BackSide } from "three";
import { COPIED, type KnownProgram, TEXTURES, type Uniforms } from "./known-program";

/** One of a material's textures, with the uniforms of its sampler and its UV transform. */
interface TextureSlot {
  readonly name: (typeof TEXTURES)[number];
  readonly shown: IUniform<Texture | null>;
  readonly transform: Matrix3 | null;
}

interface Copied {
  readonly name: (typeof COPIED)[number];
  readonly to: IUniform<number>;
}

/** Whether a texture's offset and repeat are those of a UV matrix. Rotated ones never are: the library computes them. */
function hasTransform({ offset, repeat }: Texture, uv: ArrayLike<number>): boolean {
  return uv[6] === offset.x && uv[7] === offset.y && uv[0] === repeat.x && uv[4] === repeat.y;
}

/** The uniforms of a material for one shader program. */
export class MaterialUniforms {
  readonly known: KnownProgram;
  /** The library's own uniform values for the material; ours to write, too. */
  readonly uniforms: Uniforms;
  readonly values: readonly IUniform[];
  /** Its texture uniforms, and the GPU textures that they had when they were last looked up. */
  readonly shown: readonly IUniform[];
  readonly onGpu: WebGLTexture[] = [];
  /** For which render state that was, and the frame in which they are looked up again. */
  setting: object | null = null;
  until = 0;
  /** For how many draws in a row nothing about it has changed. */
  calm = 0;
  private readonly textures: readonly TextureSlot[];
  private readonly numbers: readonly Copied[];
  private readonly diffuse: Color | null;
  private readonly emissive: Color | null;
  private readonly normalScale: Vector2 | null;

  constructor(known: KnownProgram, uniforms: Uniforms) {
    const told = new Set(known.written ? [] : [...known.values, ...known.textures].map(({ id }) => id));
    const worth = (id: string) => (told.has(id) ? uniforms[id]!.value : null);
    this.known = known;
    this.uniforms = uniforms;
    this.values = known.values.map(({ id }) => uniforms[id]!);
    this.shown = known.textures.map(({ id }) => uniforms[id]!);
    this.numbers = COPIED.flatMap((name) => (told.has(name) ? [{ name, to: uniforms[name]! }] : []));
    this.textures = TEXTURES.flatMap((name) => {
      const transform = worth(`${name}Transform`);
      return told.has(name) || transform ? [{ name, shown: uniforms[name]!, transform }] : [];
    });
    this.diffuse = worth("diffuse");
    this.emissive = worth("emissive");
    this.normalScale = worth("normalScale");
  }

  /** Copies the material's present values. Answers false when only the library can compute them. */
  follow(material: MeshStandardMaterial): boolean {
    const { textures, numbers, diffuse, emissive, normalScale } = this;
    let same = true;
    for (let i = 0; i < textures.length; i++) {
      const { name, shown, transform } = textures[i]!;
      const texture = material[name];
      if (!texture || (transform && !hasTransform(texture, transform.elements))) return false;
      same &&= shown.value === texture;
      shown.value = texture;
    }
    for (let i = 0; i < numbers.length; i++) {
      const { name, to } = numbers[i]!;
      same &&= to.value === material[name];
      to.value = material[name];
    }
    if (diffuse) {
      same &&= diffuse.equals(material.color);
      diffuse.copy(material.color);
    }
    if (emissive) {
      const { emissive: glow, emissiveIntensity: k } = material;
      same &&= emissive.r === glow.r * k && emissive.g === glow.g * k && emissive.b === glow.b * k;
      emissive.copy(glow).multiplyScalar(k);
    }
    if (normalScale) {
      const sign = material.side === BackSide ? -1 : 1;
      const { x, y } = material.normalScale;
      same &&= normalScale.x === sign * x && normalScale.y === sign * y;
      normalScale.set(sign * x, sign * y);
    }
    this.calm = same ? this.calm + 1 : 0;
    return true;
  }
}
