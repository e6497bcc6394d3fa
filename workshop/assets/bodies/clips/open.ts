/*
 * Turns clip files into three.js clips in memory: each becomes a document, then slimmed GLB bytes,
 * then goes through the loader, so callers get what survives that trip.
 */
import { WebIO } from "@gltf-transform/core";
import type { AnimationClip } from "three";
import { GLTFLoader } from "three/examples/jsm/loaders/GLTFLoader.js";
import type { ClipSet } from "../../../../client/src/models/rig/clip-ops";
import { CLIP_FILES } from "../../../../client/src/models/rig/names";
import { slim } from "../../slim";
import type { ClipFile } from "./clips";
import { clipDocument } from "./document";

export const clipBytes = async (file: ClipFile): Promise<Uint8Array> =>
  slim(await new WebIO().writeBinary(clipDocument(file)));

/** Makes a file of clips and opens it as the game does. */
export async function openClips(file: ClipFile): Promise<AnimationClip[]> {
  // The copy owns a buffer of exactly these bytes, whereas a view's buffer may be longer.
  const { animations } = await new GLTFLoader().parseAsync(new Uint8Array(await clipBytes(file)).buffer, "");
  return animations;
}

/** All clips of people by their names. */
export async function openAllClips(): Promise<ClipSet> {
  const clips: ClipSet = Object.create(null);
  // A later clip of the same name replaces the earlier one.
  for (const file of CLIP_FILES) for (const clip of await openClips(file)) clips[clip.name] = clip;
  return clips;
}
