import {
  Group,
  type Material,
  type Object3D,
  type PerspectiveCamera,
  type Scene,
  type Texture,
  type WebGLRenderer,
} from "three";
import { patchesOf } from "./materials/patch";

/** Compiles the programs of everything in the scene and of some objects beside it. Resolves to the milliseconds spent. */
export async function precompileShaders(
  renderer: WebGLRenderer,
  scene: Scene,
  camera: PerspectiveCamera,
  objects: readonly Object3D[] = [],
): Promise<number> {
  const start = performance.now();
  const group = new Group();
  if (objects.length) group.add(...objects);
  scene.add(group);
  try {
    await renderer.compileAsync(scene, camera);
  } catch (error) {
    console.warn("pré-compilação", error);
  } finally {
    scene.remove(group);
  }
  return performance.now() - start;
}

type Uploadable = Texture & { isRenderTargetTexture?: boolean; isVideoTexture?: boolean; isTexture?: boolean };

function texturesOf(roots: readonly Object3D[]): Set<Uploadable> {
  const found = new Set<Uploadable>();
  const look = (material: Material) => {
    const more = patchesOf(material).flatMap(({ pictures = [] }) => pictures);
    for (const value of [...Object.values(material), ...more] as (Uploadable | null)[])
      if (value?.isTexture && !value.isRenderTargetTexture && !value.isVideoTexture) found.add(value);
  };
  for (const root of roots)
    root.traverse((object) => {
      const { material } = object as Object3D & { material?: Material | Material[] };
      if (Array.isArray(material)) material.forEach(look);
      else if (material) look(material);
    });
  return found;
}

/**
 * Uploads the textures that the card does not hold yet, for at most `budget` milliseconds a frame.
 * Answers at once with their number and size.
 */
export function preuploadTextures(
  renderer: WebGLRenderer,
  roots: readonly Object3D[],
  budget = 4,
): { n: number; mb: number } {
  const uploaded = (texture: Texture) =>
    (renderer.properties.get(texture) as { __webglTexture?: unknown }).__webglTexture !== undefined;
  const waiting: Texture[] = [];
  /** Weak, for some of these textures live as long as the page: they would keep all others with them. */
  const gone = new WeakSet<Texture>();
  let bytes = 0;
  for (const texture of texturesOf(roots)) {
    const image = texture.image as { width?: number; height?: number } | null;
    if (!image || uploaded(texture)) continue;
    waiting.push(texture);
    bytes += (image.width ?? 0) * (image.height ?? 0) * 4 * 1.33;
    texture.addEventListener("dispose", () => gone.add(texture));
  }
  const n = waiting.length;
  const turn = () => {
    const start = performance.now();
    while (waiting.length && performance.now() - start < budget) {
      const texture = waiting.pop();
      if (!texture || gone.has(texture) || uploaded(texture)) continue;
      try {
        renderer.initTexture(texture);
      } catch {
        // The first drawing will try again.
      }
    }
    if (waiting.length) requestAnimationFrame(turn);
  };
  if (n) requestAnimationFrame(turn);
  return { n, mb: Math.round((bytes / 2 ** 20) * 10) / 10 };
}
