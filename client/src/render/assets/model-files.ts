import type { GLTF, GLTFLoader } from "three/examples/jsm/loaders/GLTFLoader.js";
import { download } from "../../base/download";
import { NoAnswer } from "../../base/in-time";
import { shipped } from "../../base/shipped";
import { assetPackage, lightAssetPath } from "../asset-package";
import { makeModelLoader } from "./model-loader";

/**
 * The one door for model files. A file is shipped by putting it into `public/assets/`, its light copy under
 * `public/assets/leve/` with the same path; then `loadModelFile("assets/…")` brings it. Whoever asks has a shape of his
 * own at hand: he gets null for a file that the game does not have, and also, after one warning, for a broken one.
 */

/** "glTF", as the first four bytes of a binary file say it. */
const GLB = 0x46546c67;

let loader: Promise<GLTFLoader> | null = null;

/** Loads exactly this file, without a second choice: for scripts that compare files. */
export async function loadGLB(url: string): Promise<GLTF> {
  loader ??= makeModelLoader();
  loader.catch(() => {
    loader = null;
  });
  const [parser, answer] = await Promise.all([loader, download(url)]);
  if (!answer.ok) throw new Error(`${answer.status} ${url}`);
  const bytes = await answer.arrayBuffer();
  if (isCutOff(bytes)) throw new Error(`cut off: ${url}`);
  return parser.parseAsync(bytes, url.slice(0, url.lastIndexOf("/") + 1));
}

/** Whether a file ends before its own header says. Its pieces would be read all the same, without their textures. */
export function isCutOff(bytes: ArrayBuffer): boolean {
  if (bytes.byteLength < 12) return true;
  const header = new DataView(bytes);
  return header.getUint32(0, true) === GLB && header.getUint32(8, true) > bytes.byteLength;
}

/** Whether the game has the model, in full or as its light copy. */
export const hasModelFile = (path: string): boolean => copiesOf(path).length > 0;

/** The copies of a model that may be loaded, the better fitting one first. */
function copiesOf(path: string): string[] {
  const light = lightAssetPath(path);
  const copies = light === path ? [path] : assetPackage.tipo === "leve" ? [light] : [light, path];
  return copies.filter((copy) => shipped.has(copy));
}

export async function loadModelFile(path: string): Promise<GLTF | null> {
  const copies = copiesOf(path);
  let trouble: unknown;
  for (const copy of copies) {
    try {
      return await loadGLB(copy);
    } catch (error) {
      trouble = error;
      if (error instanceof NoAnswer) break; // nor would the other copy come
    }
  }
  if (copies.length) console.warn("modelo indisponível:", path, trouble);
  return null;
}
