import type { Mesh, MeshStandardMaterial } from "three";
import { lightAssetPath, skipHeavyModels } from "../../render/asset-package";
import type { Quality } from "../../render/types";
import type { Kit } from "./types";

/** Kits whose bright parts glow of themselves. */
const GLOWING = /pantano|picos/;

function prepare(mesh: Mesh, file: string): void {
  for (const material of [mesh.material].flat() as MeshStandardMaterial[]) {
    material.envMapIntensity = 0.9;
    if (material.map) material.map.anisotropy = 4;
    const glows = /^(pantano|picos)\//.test(file) && GLOWING.test(material.name);
    if (glows && material.emissive?.getHex()) material.emissiveIntensity = 2;
  }
}

/** Loads a model kit: its top-level objects by name. Null when there is none; builders then draw plain shapes. */
export async function loadKit(quality: Quality, file: string): Promise<Kit | null> {
  if (skipHeavyModels(quality) || typeof document === "undefined") return null;
  try {
    const { GLTFLoader } = await import("three/examples/jsm/loaders/GLTFLoader.js");
    const { scene } = await new GLTFLoader().loadAsync(lightAssetPath(`assets/${file}`));
    scene.traverse((object) => {
      if ((object as Mesh).isMesh) prepare(object as Mesh, file);
    });
    return Object.fromEntries(scene.children.map((child) => [child.name, child]));
  } catch (error) {
    console.warn("kit indisponível", file, error);
    return null;
  }
}
