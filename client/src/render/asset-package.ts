import { download } from "../base/download";
import { touchDevice } from "../base/pointer";
import { readStored } from "../base/storage";
import type { Quality } from "./types";

/** Which model files the installed game holds: "leve", "completo", or both ("ambos"). */
export const assetPackage = { tipo: "ambos" };

/** Whether the reduced copies of the models are used. Written by `decideLightModels`. */
export const lightModels = { on: false };

/** Reads the package file past the cache. A missing or broken one means both sets. */
export async function probeAssetPackage(): Promise<string> {
  try {
    const answer = await download("assets/pacote.json", { cache: "no-store" });
    const told: unknown = answer.ok ? await answer.json() : null;
    const tipo = (told as { tipo?: unknown } | null)?.tipo;
    if (tipo === "leve" || tipo === "completo") assetPackage.tipo = tipo;
  } catch {
    // No file, no answer, or the start page in its place: both sets.
  }
  return assetPackage.tipo;
}

export function decideLightModels(quality: Quality, touch = touchDevice()): boolean {
  const stored = readStored("tessmar_leve");
  if (assetPackage.tipo === "leve") lightModels.on = true;
  else if (assetPackage.tipo === "completo") lightModels.on = false;
  else if (stored === "1" || stored === "0") lightModels.on = stored === "1";
  else lightModels.on = quality === "baixo" || (quality === "medio" && touch);
  return lightModels.on;
}

const isAnimationClip = (path: string): boolean => /(^|\/)anims[^/]*\.glb$/.test(path);

/** The reduced copy of a model file, when those are in use. Animation clips have none. */
export const lightAssetPath = (path: string): string =>
  lightModels.on && path.startsWith("assets/") && !isAnimationClip(path)
    ? `assets/leve/${path.slice("assets/".length)}`
    : path;

/** Weak devices load no model files at all unless the light copies are in use. */
export const skipHeavyModels = (quality: Quality): boolean =>
  quality === "baixo" && !lightModels.on && assetPackage.tipo !== "completo";
