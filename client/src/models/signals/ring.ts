import { AdditiveBlending, Float32BufferAttribute, Mesh, MeshBasicMaterial, RingGeometry } from "three";

/** The ring on the ground that goes under the selected target: a clear edge that fades toward the middle. */
export function makeRing(color = 0xff3333, radius = 0.9): Mesh<RingGeometry, MeshBasicMaterial> {
  const geometry = new RingGeometry(0.78 * radius, radius, 40).rotateX(-Math.PI / 2) as RingGeometry;
  // The inner circle of points comes first. What is black adds no light.
  const points = geometry.attributes.position?.count ?? 0;
  const glow = Array.from({ length: points * 3 }, (_, i) => (i < (points / 2) * 3 ? 0 : 1));
  geometry.setAttribute("color", new Float32BufferAttribute(glow, 3));
  const material = new MeshBasicMaterial({
    color,
    vertexColors: true,
    transparent: true,
    opacity: 0.8,
    blending: AdditiveBlending,
    depthWrite: false,
    // Between two of its points the drawn ground bulges over its true height, by a hand and more on low quality.
    polygonOffset: true,
    polygonOffsetFactor: -1,
    polygonOffsetUnits: -8000,
  });
  const ring = new Mesh(geometry, material);
  ring.renderOrder = 2;
  return ring;
}
