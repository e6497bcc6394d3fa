import type { GLTF } from "three/examples/jsm/loaders/GLTFLoader.js";
import { makeModelLoader } from "../../../client/src/render/assets/model-loader";
import { modelIO } from "../compact";

/** Opens a model as the game does, but for its pictures, which need a page. */
export async function openBare(path: string): Promise<GLTF> {
  const io = await modelIO();
  const document = await io.read(path);
  for (const texture of document.getRoot().listTextures()) texture.dispose();
  for (const extension of document.getRoot().listExtensionsUsed()) extension.dispose();
  const bytes = await io.writeBinary(document);
  return (await makeModelLoader()).parseAsync(new Uint8Array(bytes).buffer, "");
}
