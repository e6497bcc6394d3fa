import { Object3D, type PerspectiveCamera, type WebGLRenderer } from "three";
import { uEye, uOcc } from "../../render/uniforms";
import type { Model } from "../types";

const { onBeforeRender: nothing } = Object3D.prototype;

/** Draws as if half way to the eye: a body keeps its own order from front to back. */
function drawNearer({ getContext }: WebGLRenderer, _scene: unknown, { near }: PerspectiveCamera): void {
  const far = uEye.value.distanceTo(uOcc.value);
  getContext().depthRange(0, (far - 2 * near) / (far - near));
}

function drawThere({ getContext }: WebGLRenderer): void {
  getContext().depthRange(0, 1);
}

function bring(part: Object3D): void {
  if (part.onBeforeRender !== nothing) return;
  part.onBeforeRender = drawNearer as Object3D["onBeforeRender"];
  part.onAfterRender = drawThere;
}

function leave(part: Object3D): void {
  if (part.onBeforeRender !== drawNearer) return;
  part.onBeforeRender = part.onAfterRender = nothing;
}

/** Draws a body over all that hides it from the camera. What it takes into its hands meanwhile comes along. */
export function showInFront(model: Model, on: boolean): void {
  if (!on && !model.inFront) return;
  model.inFront = on;
  model.root.traverse(on ? bring : leave);
}
