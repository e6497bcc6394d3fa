import type { Color, Material } from "three";
import type { Model } from "../types";

const FLASH = 0x8a1a10;

type Glowing = Material & { emissive?: Color; emissiveIntensity: number };

/** Tints a body red for the moment of a hit. Each material remembers its own glow as `e0` and `ei0`. */
export function flash(model: Model, on: boolean): void {
  if (on && model.animal) model.hitReq = true;
  for (const material of model.mats as Glowing[]) {
    const { emissive, userData } = material;
    if (!emissive) continue;
    userData.e0 ??= emissive.clone();
    userData.ei0 ??= material.emissiveIntensity;
    if (on) emissive.set(FLASH);
    else emissive.copy(userData.e0);
    material.emissiveIntensity = on ? Math.max(1, userData.ei0) : userData.ei0;
  }
}
