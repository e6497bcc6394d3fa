import type { Material, Texture, WebGLProgramParametersWithUniforms, WebGLRenderer } from "three";

export type ShaderText = WebGLProgramParametersWithUniforms;

/** A change of the library's own shader. Materials with equal keys share one compiled program. */
export interface ShaderPatch {
  /** A material has at most one patch of each kind: a second one takes the first one's place. */
  kind: string;
  key: string;
  /** The key for the renderer, where patches with keys of their own have the same text. */
  program?: string;
  /** Strength of the wind in it, for the shadow that must sway along. */
  sway?: number;
  /** Pictures that it reads beside the material's own. */
  pictures?: readonly Texture[];
  apply(shader: ShaderText): void;
}

/** Whether the renderer is at work: it alone asks for keys then. */
let drawing = false;

/** Lets materials whose shaders have the same text share a program, whatever they are called. */
export function shareProgramsByText(renderer: Pick<WebGLRenderer, "render" | "compile">): void {
  const whileDrawing = <Args extends unknown[], T>(run: (this: typeof renderer, ...args: Args) => T) =>
    function (this: typeof renderer, ...args: Args): T {
      const before = drawing;
      drawing = true;
      try {
        return run.apply(this, args);
      } finally {
        drawing = before;
      }
    };
  renderer.render = whileDrawing(renderer.render);
  renderer.compile = whileDrawing(renderer.compile);
}

const patches = new WeakMap<Material, ShaderPatch[]>();

export const patchesOf = (material: Material): readonly ShaderPatch[] => patches.get(material) ?? [];

/**
 * Patches that whoever merges materials can add again: the hole before the player, the form of glows, and the light
 * line along upper edges.
 */
const REPEATABLE: readonly string[] = ["occlusion", "glow", "upperEdge"];

/** Whether a material can be rebuilt from its properties alone. */
export const isRebuildable = (material: Material): boolean => {
  const list = patches.get(material);
  return list ? list.every((patch) => REPEATABLE.includes(patch.kind)) : !Object.hasOwn(material, "onBeforeCompile");
};

/**
 * Adds a patch after the material's earlier ones. Clones keep all patches, which the library's
 * own clones would lose.
 */
export function addPatch<M extends Material>(material: M, patch: ShaderPatch): M {
  let list = patches.get(material);
  if (!list) {
    list = [];
    if (Object.hasOwn(material, "onBeforeCompile")) {
      const earlier = material.onBeforeCompile;
      const key = material.customProgramCacheKey();
      list.push({ kind: "earlier", key, apply: (shader) => earlier.call(material, shader, undefined as never) });
    }
    const own = list;
    patches.set(material, own);
    material.onBeforeCompile = (shader) => {
      for (const one of own) one.apply(shader);
    };
    material.customProgramCacheKey = () => own.map(({ key, program = key }) => (drawing ? program : key)).join("");
    material.clone = function (this: M): M {
      const twin = Object.getPrototypeOf(this).clone.call(this) as M;
      for (const one of own) addPatch(twin, one);
      return twin;
    };
  }
  const at = list.findIndex((one) => one.kind === patch.kind);
  if (at < 0) list.push(patch);
  else list[at] = patch;
  material.needsUpdate = true;
  return material;
}

/** Replaces a piece of shader text. A miss means that the library changed: that must not pass in silence. */
export function replaceOnce(text: string, anchor: string, by: string): string {
  const at = text.indexOf(anchor);
  if (at < 0) throw new Error(`The shader has no "${anchor}"`);
  return text.slice(0, at) + by + text.slice(at + anchor.length);
}

const include = (name: string): string => `#include <${name}>`;

/** Puts text right after one of the library's steps, such as "begin_vertex". */
export function afterStep(text: string, step: string, added: string): string {
  return replaceOnce(text, include(step), `${include(step)}\n${added}`);
}

export const replaceStep = (text: string, step: string, by: string): string => replaceOnce(text, include(step), by);
