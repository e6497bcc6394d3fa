import { Texture } from "three";
import type { Surface, TextureSet } from "./types";

/** Those of a set that are plain textures; the others are surfaces. */
const PLAIN = ["pool", "leaf", "leafAutumn", "bough", "grassBlade", "fern", "waterN", "glow", "variety"];

/** Lets tests build scenes without a page: each texture is made when it is first asked for, and is empty. */
export function bareTextures(): TextureSet {
  const made: Record<string, Texture | Surface> = {};
  return new Proxy({} as TextureSet, {
    get(_set, name) {
      const key = String(name);
      made[key] ??= PLAIN.includes(key) ? new Texture() : { map: new Texture(), normalMap: new Texture() };
      return made[key];
    },
  });
}
