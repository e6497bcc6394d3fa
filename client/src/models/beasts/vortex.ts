import { AdditiveBlending, Color, ConeGeometry, DoubleSide, Group, Mesh, MeshBasicMaterial } from "three";
import { newModel } from "../shared";
import type { Model } from "../types";

/** Three spinning cones of light. It has no skin that a hit could redden. */
export function makeVortexModel(scale: number): Model {
  const root = new Group();
  const spin = [0, 1, 2].map((i) => {
    const cone = new Mesh(
      new ConeGeometry(0.9 - 0.2 * i, 2.6, 16, 1, true),
      new MeshBasicMaterial({
        color: new Color(0x8a5aff).multiplyScalar(0.4 - 0.06 * i),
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
