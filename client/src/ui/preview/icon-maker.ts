import {
  Box3,
  type Mesh,
  type MeshStandardMaterial,
  type Object3D,
  type PerspectiveCamera,
  type Scene,
  Vector3,
} from "three";
import { ITEMS } from "../../data";
import { makeEl } from "../dom";

/** Pixels of a drawn picture. */
const SIDE = 112;
/** The side from which an item is seen: a little from the right and above. */
const FROM = new Vector3(0.55, 0.45, 1);
/** Milliseconds between two pictures, so that the game runs on between them. */
const PAUSE = 16;
/** After so many pictures the game is asked again what it needs first. */
const ASK_EVERY = 6;

const _box = new Box3();
const _size = new Vector3();
const _middle = new Vector3();

/** Turns the camera to an object so that it fills the picture. */
export function frameObject(camera: PerspectiveCamera, object: Object3D, from: Vector3, margin = 1.18): void {
  object.updateMatrixWorld(true);
  _box.setFromObject(object).getSize(_size);
  _box.getCenter(_middle);
  const radius = (Math.max(_size.x, _size.y, _size.z) / 2) * margin;
  const away = radius / Math.sin((camera.fov * Math.PI) / 360);
  camera.aspect = 1;
  camera.updateProjectionMatrix();
  camera.position.copy(from).normalize().multiplyScalar(away).add(_middle);
  camera.lookAt(_middle);
}

/** What the pictures are drawn with: the preview lends its scene, camera and renderer. */
export interface IconStudio {
  icons: Record<string, string>;
  readonly iconScene: Scene;
  readonly iconCam: PerspectiveCamera;
  readonly mat: MeshStandardMaterial;
  itemObject(id: string): Object3D | null;
  draw(w: number, h: number, canvas: HTMLCanvasElement, scene: Scene, camera: PerspectiveCamera): HTMLCanvasElement;
}

/** Draws the listed items' models as pictures, at once. */
export function drawIcons(studio: IconStudio, ids: readonly string[]): Record<string, string> {
  const canvas = makeEl("canvas");
  for (const id of ids) {
    const object = id === "punhos" ? null : studio.itemObject(id);
    if (!object) continue;
    studio.iconScene.add(object);
    try {
      frameObject(studio.iconCam, object, FROM);
      studio.icons[id] = studio.draw(SIDE, SIDE, canvas, studio.iconScene, studio.iconCam).toDataURL();
    } finally {
      object.removeFromParent();
      object.traverse((child) => {
        if (!child.userData["shared"]) (child as Mesh).geometry?.dispose();
      });
    }
  }
  return studio.icons;
}

/** Scrolls of one circle look alike, and so do all scrolls of power: one drawing serves them all. */
function groupOf(id: string): string | null {
  const { type, circle } = ITEMS[id] ?? {};
  if (type === "power") return "power";
  return type === "scroll" ? `scroll${circle}` : null;
}

/**
 * Draws whatever has no picture yet, one item after the other in the background, what the game wants first.
 * `build` draws one; `onEach` hears of every attempt.
 */
export async function drawMissingIcons(
  icons: () => Record<string, string>,
  build: (id: string) => void,
  onEach: (id: string) => void,
  wanted: () => string[],
): Promise<void> {
  const missing = (id: string): boolean => !!ITEMS[id] && id !== "punhos" && !icons()[id];
  const firstWanted = (rest: readonly string[]): string[] => [...new Set([...wanted().filter(missing), ...rest])];
  const groups = new Map<string, string>();
  let queue = firstWanted(Object.keys(ITEMS));
  let attempts = 0;
  for (let id = queue.shift(); id !== undefined; id = queue.shift()) {
    if (!missing(id)) continue;
    const group = groupOf(id);
    const alike = group && groups.get(group);
    if (alike) {
      icons()[id] = alike;
      onEach(id);
      continue;
    }
    try {
      build(id);
      const made = icons()[id];
      if (group && made) groups.set(group, made);
    } catch (error) {
      console.warn("ícone", id, error);
    }
    onEach(id);
    await new Promise((resolve) => setTimeout(resolve, PAUSE));
    if (++attempts % ASK_EVERY === 0) queue = firstWanted(queue);
  }
}
