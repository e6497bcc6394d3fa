import {
  AdditiveBlending,
  BufferAttribute,
  Color,
  ConeGeometry,
  DoubleSide,
  Group,
  Mesh,
  MeshBasicMaterial,
} from "three";
import { newModel } from "../shared";
import type { Model } from "../types";

/** Bands of light that wind round a cone and fade toward its rim: without them nobody would see it spin. */
function twisted(cone: ConeGeometry): ConeGeometry {
  const { radialSegments, heightSegments } = cone.parameters;
  const { count } = cone.getAttribute("position");
  const color = new Float32Array(3 * count);
  for (let i = 0; i < count; i++) {
    const row = Math.floor(i / (radialSegments + 1));
    const column = i % (radialSegments + 1);
    // The tip, which is drawn below, is the first row.
    const band = 0.5 + 0.5 * Math.cos((2 * Math.PI * 3 * column) / radialSegments + 1.1 * row);
    color.fill((0.08 + 0.92 * band * band) * (1 - (row / heightSegments) ** 2), 3 * i, 3 * i + 3);
  }
  cone.setAttribute("color", new BufferAttribute(color, 3));
  return cone;
}

/** Three spinning cones of light. It has no skin that a hit could redden. */
export function makeVortexModel(scale: number): Model {
  const root = new Group();
  const spin = [0, 1, 2].map((i) => {
    const cone = new Mesh(
      twisted(new ConeGeometry(0.9 - 0.2 * i, 2.6, 16, 6, true)),
      new MeshBasicMaterial({
        color: new Color(0x8a5aff).multiplyScalar(0.8 - 0.12 * i),
        vertexColors: true,
        transparent: true,
        opacity: 0.35,
        blending: AdditiveBlending,
        depthWrite: false,
        side: DoubleSide,
      }),
    );
    cone.rotation.x = Math.PI;
    cone.position.y = 1.3;
    root.add(cone);
    return cone;
  });
  root.scale.setScalar(scale);
  root.userData.builtScale = scale;
  return newModel<Model>({
    root,
    kind: "vortex",
    mesh: root,
    bones: {},
    mats: [],
    held: [],
    parts: {},
    height: 2.6 * scale,
    base: {},
    spin,
  });
}
