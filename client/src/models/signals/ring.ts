import { AdditiveBlending, Mesh, MeshBasicMaterial, RingGeometry } from "three";

/** A flat ring that marks the chosen target. The caller owns it. */
export function makeRing(color = 0xff3333, radius = 0.9): Mesh<RingGeometry, MeshBasicMaterial> {
  const geometry = new RingGeometry(0.78 * radius, radius, 40).rotateX(-Math.PI / 2) as RingGeometry;
  const material = new MeshBasicMaterial({
    color,
    transparent: true,
    opacity: 0.8,
    blending: AdditiveBlending,
    depthWrite: false,
  });
  const ring = new Mesh(geometry, material);
  ring.renderOrder = 2;
  return ring;
}
