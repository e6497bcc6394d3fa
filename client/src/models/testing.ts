import { type Bone, Box3, type Object3D, type SkinnedMesh, Texture, Vector3 } from "three";
import { MONSTERS } from "../data/creatures/index";
import type { Surface, TextureSet } from "../render/types";
import { animate, initModels } from "./models";
import type { AnimState, Model } from "./types";

/** Lets tests and measurements build bodies without a page: the textures are empty. */
export function initBareModels(): void {
  const surface: Surface = { map: new Texture(), normalMap: new Texture() };
  initModels({ atlas: surface, cloth: surface, blob: new Texture() } as TextureSet, null);
}

export const STILL: AnimState = { t: 1, moving: false, attack: -1, dead: 0, speedK: 1 };

/** The model keys of the catalogue, each once, and two that only other keys ask for. */
export const MODEL_KEYS = [...new Set([...Object.values(MONSTERS).map((def) => def.model), "warhorse", "raptor"])];

/** Lets a body do something for a while, in steps of 1/60 s. */
export function live(model: Model, state: Partial<AnimState>, seconds = 1): void {
  const now = { ...STILL, ...state };
  for (let i = 0; i < Math.ceil(seconds * 60); i++) {
    now.t = (now.t ?? 0) + 1 / 60;
    animate(model, now, 1 / 60);
  }
}

export function worldPoint(object: Object3D, x = 0, y = 0, z = 0): Vector3 {
  object.updateWorldMatrix(true, false);
  return object.localToWorld(new Vector3(x, y, z));
}

/** The box round all vertices of a body in its present pose; with `bones`, of what hangs on these alone or first of all. */
export function poseBox(model: Model, bones?: readonly string[]): Box3 {
  const mesh = model.mesh as SkinnedMesh;
  model.root.updateMatrixWorld(true);
  mesh.skeleton.update();
  const wanted = bones && new Set(bones.map((name) => mesh.skeleton.bones.indexOf(model.bones[name] as Bone)));
  const position = mesh.geometry.getAttribute("position");
  const skin = mesh.geometry.getAttribute("skinIndex");
  const box = new Box3();
  const point = new Vector3();
  for (let i = 0; i < position.count; i++) {
    if (wanted && !wanted.has(skin.getX(i))) continue;
    box.expandByPoint(mesh.getVertexPosition(i, point).applyMatrix4(mesh.matrixWorld));
  }
  return box;
}
