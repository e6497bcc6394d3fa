import {
  BackSide,
  type BufferGeometry,
  Color,
  type Material,
  type Mesh,
  ShaderMaterial,
  SkinnedMesh,
  Mesh as ThreeMesh,
} from "three";
import type { Model } from "../types";

export const RIM_COLOR = 0xb3201a;
/** How far the outline stands out from the surface, in the mesh's own measure. */
export const RIM_WIDTH = 0.012;

const VERTEX = /* glsl */ `
#include <common>
#include <batching_pars_vertex>
#include <morphtarget_pars_vertex>
#include <skinning_pars_vertex>
#include <logdepthbuf_pars_vertex>
uniform float uW;
void main() {
	#include <batching_vertex>
	#include <beginnormal_vertex>
	#include <morphinstance_vertex>
	#include <morphnormal_vertex>
	#include <skinbase_vertex>
	#include <skinnormal_vertex>
	#include <begin_vertex>
	#include <morphtarget_vertex>
	#include <skinning_vertex>
	transformed += normalize( objectNormal ) * uW;
	#include <project_vertex>
	#include <logdepthbuf_vertex>
}`;

const FRAGMENT = /* glsl */ `
#include <common>
#include <logdepthbuf_pars_fragment>
uniform vec3 uRim;
void main() {
	#include <logdepthbuf_fragment>
	gl_FragColor = vec4( uRim, 0.9 );
	#include <tonemapping_fragment>
	#include <colorspace_fragment>
}`;

let rim: ShaderMaterial | null = null;

/** The one material of all hit outlines. */
export function rimMaterial(): ShaderMaterial {
  rim ??= new ShaderMaterial({
    name: "rimGolpe",
    uniforms: { uRim: { value: new Color(RIM_COLOR) }, uW: { value: RIM_WIDTH } },
    vertexShader: VERTEX,
    fragmentShader: FRAGMENT,
    side: BackSide,
    transparent: true,
    depthWrite: false,
  });
  return rim;
}

const firstMaterial = (mesh: Mesh): Material | undefined =>
  Array.isArray(mesh.material) ? mesh.material[0] : mesh.material;

/** Whether a mesh gets an outline of its own. */
function wantsShell(mesh: Mesh): boolean {
  const { rimOf, rimShell, noRim } = mesh.userData;
  if (!mesh.isMesh || rimOf || rimShell || noRim || "isInstancedMesh" in mesh) return false;
  return !firstMaterial(mesh)?.transparent && mesh.geometry.hasAttribute("normal");
}

/** An inverted hull round a mesh. It shares the geometry, and follows the same bones. */
function addShell(mesh: Mesh): void {
  const material = rimMaterial();
  let shell: Mesh;
  if (mesh instanceof SkinnedMesh) {
    const skinned = new SkinnedMesh(mesh.geometry, material);
    skinned.bindMode = mesh.bindMode;
    skinned.bind(mesh.skeleton, mesh.bindMatrix);
    skinned.boundingSphere = mesh.boundingSphere;
    shell = skinned;
  } else shell = new ThreeMesh(mesh.geometry, material);
  shell.morphTargetInfluences = mesh.morphTargetInfluences;
  shell.morphTargetDictionary = mesh.morphTargetDictionary;
  shell.frustumCulled = false;
  shell.castShadow = shell.receiveShadow = false;
  shell.renderOrder = 3;
  shell.name = "rimGolpe";
  Object.assign(shell.userData, { rimOf: mesh, noGhost: true, noAO: true });
  mesh.userData.rimShell = shell;
  mesh.add(shell);
}

/** Gives a mesh another shape. Its outline wears the same skin. */
export function reshape(mesh: Mesh, geometry: BufferGeometry): void {
  mesh.geometry = geometry;
  const shell = mesh.userData.rimShell as Mesh | undefined;
  if (shell) shell.geometry = geometry;
}

/** Shows or hides the red outline of a hit. Outlines are made once and kept: a hidden one costs no draw call. */
export function flashRim(model: Model, on: boolean): void {
  if (!model.root) return;
  const shells: Mesh[] = [];
  const bare: Mesh[] = [];
  model.root.traverse((object) => {
    const mesh = object as Mesh;
    if (mesh.userData.rimOf) shells.push(mesh);
    else if (on && wantsShell(mesh)) bare.push(mesh);
  });
  for (const mesh of bare) {
    addShell(mesh);
    shells.push(mesh.userData.rimShell);
  }
  for (const shell of shells) if (shell.visible !== on) shell.visible = on;
  model.rimOn = on;
}
