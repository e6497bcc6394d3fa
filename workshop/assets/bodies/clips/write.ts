import { CHAR_BASE, CLIP_FILES } from "../../../../client/src/models/rig/names";
import { writeModel } from "../../pack";
import { clipDocument } from "./document";

/** Writes all files of clips into the folder of the game's assets, and answers their sizes in bytes. */
export async function writeClips(assets: string): Promise<Record<string, number>> {
  const sizes: Record<string, number> = {};
  for (const file of CLIP_FILES) {
    const path = `${assets}/${CHAR_BASE.slice("assets/".length)}${file}.glb`;
    sizes[path] = await writeModel(clipDocument(file), path);
  }
  return sizes;
}
