import {
  type DirectionalLight,
  type Material,
  type Mesh,
  type Object3D,
  type Scene,
  type SkinnedMesh,
  Vector3,
  VSMShadowMap,
  type WebGLRenderer,
} from "three";
import { flagsOf } from "../flags";
import { shadowOfKind } from "../materials/shadow-kinds";
import { charSilhouettes, cityLod, perf, shadowCut } from "../perf-state";
import { swapInSilhouettes } from "../skinned/silhouette";
import { shadowSweepVisible } from "./frustum";
import { isCullable, throwsIntoView } from "./groups";
import { type ShadowBeam, updateShadowBatches } from "./instanced-batches";
import { meshWorldSphere } from "./spheres";
import { showThrowers } from "./throwers";
import { VisibilitySwap } from "./visibility-swap";

const swap = new VisibilitySwap();
const _light = new Vector3();
const _target = new Vector3();
const _beam: ShadowBeam = { from: new Vector3(), along: _light, reach: 0 };

/** City silhouettes stand in for the detailed meshes of near districts, until the pass restores `swap`. */
export function showCityProxies(swap: VisibilitySwap): void {
  for (const proxy of cityLod.proxies) {
    const { parent } = proxy;
    if (!parent) cityLod.proxies.delete(proxy);
    else if (parent.visible) swap.set(proxy, !flagsOf(proxy).far);
  }
}

/** Soft shadows draw what receives them, too. Grass, pebbles and glows would cost more there than all that casts one. */
const isIdle = (mesh: Mesh): boolean => !mesh.castShadow && (flagsOf(mesh).small === true || isGlow(mesh.material));
const isGlow = (material: Material | Material[]): boolean =>
  !Array.isArray(material) && flagsOf(material).noShadow === true;

function hideWithoutShadowInView(parent: Object3D): void {
  for (const child of parent.children) {
    const { area, cell, sphere } = flagsOf(child);
    if (area) hideWithoutShadowInView(child);
    else if ((child as Mesh).isMesh && isIdle(child as Mesh)) swap.set(child, false);
    else if (cell && sphere) {
      if (!child.visible) continue;
      if (!shadowSweepVisible(sphere, _light)) swap.set(child, false);
      else
        for (const mesh of child.children as Mesh[])
          if (
            mesh.visible &&
            mesh.layers.mask &&
            (isIdle(mesh) || (mesh.castShadow && !shadowSweepVisible(meshWorldSphere(mesh), _light)))
          )
            swap.set(mesh, false);
    } else if (isCullable(child) && !throwsIntoView(child, _light)) swap.set(child, false);
  }
}

/** Eyes, brows and thin hair throw no shadow, but soft ones would draw them: they lie on a head that is drawn. */
function hideBareParts(): void {
  for (const proxy of charSilhouettes.proxies) {
    if (!proxy.visible) continue;
    for (const part of proxy.parent?.children ?? [])
      if ((part as SkinnedMesh).isSkinnedMesh && !part.castShadow) swap.set(part, false);
  }
}

type DrawOne = WebGLRenderer["renderBufferDirect"];

/** Whatever body throws a shadow for the first time gets the material of its kind for the next one. */
function drawSorted(renderer: WebGLRenderer, draw: () => void): void {
  const drawOne: DrawOne = renderer.renderBufferDirect;
  renderer.renderBufferDirect = (camera, scene, geometry, material, object, group) => {
    if ((object as SkinnedMesh).isSkinnedMesh) shadowOfKind(object as SkinnedMesh);
    drawOne.call(renderer, camera, scene, geometry, material, object, group);
  };
  try {
    draw();
  } finally {
    renderer.renderBufferDirect = drawOne;
  }
}

type ShadowMap = WebGLRenderer["shadowMap"] & { render(lights: unknown[], scene: Scene, camera: unknown): void };

/** Wraps the renderer's shadow pass, once: it then draws only casters whose shadow can be seen. */
export function installShadowCulling(renderer: WebGLRenderer, mainScene: Scene, sun: DirectionalLight): void {
  const wrap = () => wrapShadowPass(renderer, mainScene, sun);
  wrap();
  // The library makes a new one when the graphics context is restored.
  renderer.domElement.addEventListener("webglcontextrestored", wrap);
}

function wrapShadowPass(renderer: WebGLRenderer, mainScene: Scene, sun: DirectionalLight): void {
  const map = renderer.shadowMap as ShadowMap;
  const draw = map.render;
  map.render = function (lights, scene, camera) {
    if (!map.enabled || !(map.autoUpdate || map.needsUpdate) || lights.length === 0) {
      draw.call(this, lights, scene, camera);
      return;
    }
    const shown = showThrowers(true);
    try {
      showCityProxies(swap);
      swapInSilhouettes(swap, scene);
      if (map.type === VSMShadowMap) hideBareParts();
      const cut = shadowCut.on && perf.ready && scene === mainScene;
      if (cut) {
        _light.copy(sun.target.getWorldPosition(_target)).sub(sun.position).normalize();
        const before = swap.size;
        hideWithoutShadowInView(scene);
        shadowCut.stats.hidden = swap.size - before;
        const { right, top } = sun.shadow.camera;
        _beam.from.copy(sun.position);
        _beam.reach = Math.hypot(right, top);
      }
      if (scene === mainScene) updateShadowBatches(swap, cut ? _beam : null);
      drawSorted(renderer, () => draw.call(this, lights, scene, camera));
    } finally {
      swap.restore();
      showThrowers(shown);
    }
  };
}
