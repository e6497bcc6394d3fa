import { BufferAttribute, BufferGeometry, type Material, type Mesh } from "three";
import { eachMesh } from "../../render/geometry/meshes";
import type { Model } from "../types";

/** Whitened copies by their source. An owner's geometry may go; its copy goes with it. */
const white = new WeakMap<BufferGeometry, BufferGeometry>();

/** What is smoother than this is an eye, a nose, a claw or a tooth, and stays as it is. */
const FUR = 0.6;

/** The same body with a near-white coat. It shares everything but the colours with its source. */
function whitened(source: BufferGeometry): BufferGeometry {
  const known = white.get(source);
  if (known) return known;
  const from = source.getAttribute("color");
  const pbr = source.getAttribute("pbr");
  const light = (i: number) => 0.21 * from.getX(i) + 0.72 * from.getY(i) + 0.07 * from.getZ(i);
  // Nor is a mouth white within: no coat is as red as that, without any yellow.
  const flesh = (i: number) => from.getX(i) > 5 * from.getY(i) && from.getZ(i) > 0.85 * from.getY(i);
  const coat = Array.from({ length: from.count }, (_, i) => i).filter(
    (i) => !flesh(i) && (!pbr || (pbr.getY(i) >= FUR && pbr.getZ(i) === 0)),
  );
  const usual = coat.reduce((sum, i) => sum + light(i), 0) / coat.length;
  const color = new Float32Array(from.array);
  for (const i of coat) {
    // The old markings and hollows remain as ivory. Fur as white as paper would be one bright spot in the sun.
    const share = Math.min(1, 0.7 * Math.sqrt(light(i) / usual));
    const pale = 0.2 + 0.4 * share;
    color.set([pale, pale * (0.93 + 0.07 * share), pale * (0.8 + 0.2 * share)], 3 * i);
  }
  const copy = new BufferGeometry();
  for (const [name, attribute] of Object.entries(source.attributes)) copy.setAttribute(name, attribute);
  copy.setAttribute("color", new BufferAttribute(color, 3));
  copy.setIndex(source.index);
  copy.boundingSphere = source.boundingSphere?.clone() ?? null;
  copy.userData.shared = true;
  white.set(source, copy);
  return copy;
}

/**
 * Makes a creature's coat white, for snow wolves and polar bears: their tint cannot lighten a dark coat.
 * Their owner then sets the colour of the materials.
 */
export function bleach(model: Model): void {
  eachMesh(model.root, (mesh) => {
    const material = mesh.material as Material | undefined;
    if (!material?.vertexColors || !mesh.geometry.hasAttribute("color")) return;
    mesh.geometry = whitened(mesh.geometry);
    if (mesh.userData.rimShell) (mesh.userData.rimShell as Mesh).geometry = mesh.geometry;
  });
}
