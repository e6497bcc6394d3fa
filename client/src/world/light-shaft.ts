/** Light that falls through a hole: a cone of bright air. */
import { AdditiveBlending, CylinderGeometry, DoubleSide, Float32BufferAttribute, Mesh, MeshBasicMaterial } from "three";
import { flagsOf } from "../render/flags";

/** `color` is linear light at the cone's top; it fades downward. The cone stands on its middle, `height` metres high. */
export function lightShaft(
  height: number,
  top: number,
  foot: number,
  [r, g, b]: readonly [number, number, number],
): Mesh<CylinderGeometry, MeshBasicMaterial> {
  const cone = new CylinderGeometry(top, foot, height, 20, 5, true);
  const position = cone.getAttribute("position");
  const color = new Float32Array(position.count * 3);
  for (let i = 0; i < position.count; i++) {
    const high = position.getY(i) / height + 0.5;
    color.set([r * high, g * high, b * high], 3 * i);
  }
  cone.setAttribute("color", new Float32BufferAttribute(color, 3));
  const air = new MeshBasicMaterial({
    ...{ name: "light shaft", vertexColors: true, transparent: true, blending: AdditiveBlending },
    ...{ depthWrite: false, side: DoubleSide, fog: false },
  });
  flagsOf(air).noShadow = true;
  const mesh = new Mesh(cone, air);
  flagsOf(mesh).noAO = true;
  mesh.renderOrder = 4;
  return mesh;
}
