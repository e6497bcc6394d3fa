import type { Color, IUniform, Matrix3, MeshStandardMaterial, Texture, Vector2 } from "three";
import { BackSide } from "three";
import { COPIED, type KnownProgram, PICTURES, type Uniforms } from "./known-program";

/** Where a material's picture goes, and how it lies there. */
interface Picture {
  readonly name: (typeof PICTURES)[number];
  readonly shown: IUniform<Texture | null>;
  readonly lie: Matrix3 | null;
}

interface Copied {
  readonly name: (typeof COPIED)[number];
  readonly to: IUniform<number>;
}

/** Turned pictures never do: the library reckons them. */
function liesAs({ offset, repeat }: Texture, lie: ArrayLike<number>): boolean {
  return lie[6] === offset.x && lie[7] === offset.y && lie[0] === repeat.x && lie[4] === repeat.y;
}

/** A material as one program shows it. */
export class Look {
  readonly known: KnownProgram;
  /** What the library reckons from the material; ours to write, too. */
  readonly uniforms: Uniforms;
  readonly values: readonly IUniform[];
  /** Its pictures, and where the card had them when they were last looked at. */
  readonly shown: readonly IUniform[];
  readonly onCard: WebGLTexture[] = [];
  /** Under which circumstances they were, and the frame in which they are looked for again. */
  setting: object | null = null;
  until = 0;
  /** For how many drawings in a row nothing about it has changed. */
  calm = 0;
  private readonly pictures: readonly Picture[];
  private readonly numbers: readonly Copied[];
  private readonly diffuse: Color | null;
  private readonly emissive: Color | null;
  private readonly normalScale: Vector2 | null;

  constructor(known: KnownProgram, uniforms: Uniforms) {
    const told = new Set(known.written ? [] : [...known.values, ...known.pictures].map(({ id }) => id));
    const worth = (id: string) => (told.has(id) ? uniforms[id]!.value : null);
    this.known = known;
    this.uniforms = uniforms;
    this.values = known.values.map(({ id }) => uniforms[id]!);
    this.shown = known.pictures.map(({ id }) => uniforms[id]!);
    this.numbers = COPIED.flatMap((name) => (told.has(name) ? [{ name, to: uniforms[name]! }] : []));
    this.pictures = PICTURES.flatMap((name) => {
      const lie = worth(`${name}Transform`);
      return told.has(name) || lie ? [{ name, shown: uniforms[name]!, lie }] : [];
    });
    this.diffuse = worth("diffuse");
    this.emissive = worth("emissive");
    this.normalScale = worth("normalScale");
  }

  /** Takes over what the material looks like now. Answers false when the library must look at it. */
  follow(material: MeshStandardMaterial): boolean {
    const { pictures, numbers, diffuse, emissive, normalScale } = this;
    let same = true;
    for (let i = 0; i < pictures.length; i++) {
      const { name, shown, lie } = pictures[i]!;
      const picture = material[name];
      if (!picture || (lie && !liesAs(picture, lie.elements))) return false;
      same &&= shown.value === picture;
      shown.value = picture;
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
      const way = material.side === BackSide ? -1 : 1;
      const { x, y } = material.normalScale;
      same &&= normalScale.x === way * x && normalScale.y === way * y;
      normalScale.set(way * x, way * y);
    }
    this.calm = same ? this.calm + 1 : 0;
    return true;
  }
}
