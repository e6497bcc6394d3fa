import { coarsePointer, touchDevice } from "../base/pointer";
import { readStored, writeStored } from "../base/storage";
import type { Quality } from "./types";

/** What the page's graphics settings come to. Decided once; a change reloads the page. */
export interface RenderSettings {
  quality: Quality;
  /** Draw straight to an antialiased canvas, without post-processing. */
  direct: boolean;
  touch: boolean;
  /** Pixel ratios. The adaptation moves between the last two. */
  startRatio: number;
  maxRatio: number;
  minRatio: number;
  /** Side of the sun's shadow map in texels; 0: no shadows. */
  shadowMap: number;
  /** Half the width of the lit box round the player, metres. */
  shadowBox: number;
  shadowFar: number;
  /** Otherwise the shadow map is drawn every second frame. */
  shadowEveryFrame: boolean;
  ambientOcclusion: boolean;
  /** Share of the canvas size, and samples per pixel. */
  occlusionScale: number;
  occlusionSamples: number;
  bloomScale: number;
  silhouettes: boolean;
  /** Real point lights that the light pool lends. */
  lightSlots: number;
  /** Glowing and normal particles. */
  particles: readonly [number, number];
  flashLight: boolean;
  projectileLight: boolean;
  /** Side of the large and the small baked textures, texels. */
  textureSize: number;
  smallTextureSize: number;
  /** The renderer may allow less. */
  anisotropy: number;
}

export const QUALITIES: readonly string[] = ["baixo", "medio", "alto"];

/** A switch that is on unless the player stored "0". */
export const storedOn = (key: string): boolean => readStored(key) !== "0";

/** The stored quality, or the one that fits the device, which is then stored. */
export function chooseQuality(): Quality {
  const stored = readStored("tessmar_quality");
  if (stored !== null && QUALITIES.includes(stored)) return stored as Quality;
  const chosen = coarsePointer() ? "medio" : "alto";
  writeStored("tessmar_quality", chosen);
  return chosen;
}

export function directMode(quality: Quality, touch = touchDevice()): boolean {
  if (quality !== "medio") return quality === "baixo";
  const stored = readStored("tessmar_direto");
  return stored === "1" || (stored !== "0" && touch);
}

const SMALL_PARTICLES = [400, 200] as const;
const MANY_PARTICLES = [1400, 700] as const;

/** The table of settings. Pure but for `tessmar_ao`, which forces the ambient occlusion on or off. */
export function renderSettings(quality: Quality, direct = directMode(quality), touch = touchDevice()): RenderSettings {
  const low = quality === "baixo";
  const high = quality === "alto";
  const ao = readStored("tessmar_ao");
  const occlusion = ao === "1" || (ao !== "0" && (high || (!low && !touch)));
  return {
    quality,
    direct,
    touch,
    startRatio: low ? 1 : high ? 1.75 : 1.25,
    maxRatio: low ? 1 : high ? 1.75 : direct ? 1.5 : 1.25,
    minRatio: direct ? 0.9 : 0.7,
    shadowMap: low ? 0 : high ? 2048 : 1024,
    shadowBox: low ? 0 : high ? 28 : direct ? 18 : 22,
    shadowFar: high ? 130 : 100,
    shadowEveryFrame: high || direct,
    ambientOcclusion: !direct && occlusion,
    occlusionScale: high ? 1 : 0.5,
    occlusionSamples: high ? 16 : 12,
    bloomScale: high ? 0.5 : 0.35,
    silhouettes: !low,
    lightSlots: low ? 0 : high ? 5 : 2,
    particles: low || (!high && touch) ? SMALL_PARTICLES : MANY_PARTICLES,
    flashLight: !low,
    projectileLight: high,
    textureSize: low ? 256 : 512,
    smallTextureSize: low ? 128 : 256,
    anisotropy: low ? 1 : high ? 8 : 4,
  };
}

function query(): string {
  try {
    return location.search;
  } catch {
    return "";
  }
}

/** The word "debug" anywhere in the page's query: shader errors are then checked. */
export const checksShaders = (): boolean => /\bdebug\b/.test(query());

/** The word "library": the 3D library then draws everything by itself. */
export const leavesDrawingToLibrary = (): boolean => /\blibrary\b/.test(query());

/** Whether the page was asked to stage the test player. */
export const wantsStage = (): boolean => /\bstage\b/.test(query());

/** Debug mode stays on across loads once the page's query has asked for it. */
export function isDebugMode(): boolean {
  if (checksShaders() || wantsStage()) writeStored("tessmar_debug", "1");
  return readStored("tessmar_debug") === "1";
}
