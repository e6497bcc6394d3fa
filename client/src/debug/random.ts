import { nativeRandom, seededRandom } from "../base/random";
import type { RandomMode } from "./types";

/** Replaces the page's one source of chance. An unknown mode changes nothing. */
export function setRandom(mode: RandomMode = "off"): RandomMode {
  if (mode === "off") Math.random = nativeRandom;
  else if (mode === "lucky") Math.random = () => 0.001;
  else if (mode === "unlucky") Math.random = () => 0.999;
  else if (mode.startsWith("seed:")) Math.random = seededRandom((Number(mode.slice(5)) || 0) >>> 0);
  return mode;
}

/** Runs something under a mode; afterwards chance is free again, whatever happened. */
export async function withRandom<T>(mode: RandomMode, run: () => T | Promise<T>): Promise<T> {
  setRandom(mode);
  try {
    return await run();
  } finally {
    setRandom("off");
  }
}
