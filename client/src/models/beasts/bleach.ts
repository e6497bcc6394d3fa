import { BufferAttribute, BufferGeometry, type Material, type Mesh } from "three";
import type { Model } from "../types";

/** Whitened copies by their source. An owner's geometry may go; its copy goes with it. */
const white = new WeakMap<BufferGeometry, BufferGeometry>();

/** Darker than this is an eye, a nose or a hoof, and stays as it is. */
const DARK = 0.02;

/** The same body with a near-white coat. It shares everything but the colours with its source. */
function whitened(source: BufferGeometry): BufferGeometry {
  const known = white.get(source);
  if (known) return known;
  const from = source.getAttribute("color");
  const pbr = source.getAttribute("pbr");
  const color = new Float32Array(from.count * 3);
  let lightest = 0;
  const light = (i: number) => 0.21 * from.getX(i) + 0.72 * from.getY(i) + 0.07 * from.getZ(i);
  for (let i = 0; i < from.count; i++) lightest = Math.max(lightest, light(i));
  for (let i = 0; i < from.count; i++) {
    const own = light(i);
    const keeps = own < DARK * lightest || (pbr && pbr.getZ(i) > 0);
    // The old markings and hollows remain as ivory. Fur that were as white as paper would be one bright spot in the sun.
    const share = Math.sqrt(own / (lightest || 1));
    const pale = 0.2 + 0.42 * share;
    color[i * 3] = keeps ? from.getX(i) : pale;
    color[i * 3 + 1] = keeps ? from.getY(i) : pale * (0.93 + 0.07 * share);
    color[i * 3 + 2] = keeps ? from.getZ(i) : pale * (0.8 + 0.2 * share);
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
  model.root.traverse((object) => {
    const mesh = object as Mesh;
    const material = mesh.material as Material | undefined;
    if (!mesh.isMesh || !material?.vertexColors || !mesh.geometry.hasAttribute("color")) return;
    mesh.geometry = whitened(mesh.geometry);
    if (mesh.userData.rimShell) (mesh.userData.rimShell as Mesh).geometry = mesh.geometry;
  });
}
