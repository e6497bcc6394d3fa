import { DoubleSide, Mesh, MeshStandardMaterial, PlaneGeometry, type Texture } from "three";
import type { HumanoidModel } from "../types";

/**
 * Hangs a plain cape on the shoulders. It lies round them at the top and widens toward the hem. The animator waves its
 * vertices from these rest places. `high` is its collar's height above the chest bone.
 */
export function attachCape(model: HumanoidModel, color: number, cloth: Texture | null, high = 0.3): void {
  const chest = model.bones["chest"];
  if (!chest) return;
  const bulk = model.P.bulk;
  const half = 0.24 * bulk;
  const geometry = new PlaneGeometry(2 * half, 1, 8, 9).translate(0, -0.5, 0);
  const position = geometry.getAttribute("position");
  for (let i = 0; i < position.count; i++) {
    const down = -position.getY(i);
    const aside = position.getX(i) / half;
    const near = (1 - down) ** 3;
    position.setXYZ(
      i,
      aside * half * (0.8 + 0.42 * down ** 0.7),
      // The hem hangs lower in the middle.
      -down - 0.075 * aside * aside * near + 0.07 * down * aside * aside,
      // It lies round the shoulders, and still clears a breastplate's back.
      (0.11 * near + 0.06 * down) * bulk * aside ** 2 + 0.05 * (1 - down) ** 14,
    );
  }
  geometry.computeVertexNormals();
  const material = new MeshStandardMaterial({ color, map: cloth, roughness: 0.9, side: DoubleSide });
  const cape = new Mesh(geometry, material);
  cape.name = "cape";
  cape.position.set(0, high, -0.16 * bulk);
  cape.castShadow = true;
  chest.add(cape);
  model.cape = cape;
  model.capeBase = (position.array as Float32Array).slice();
  model.mats.push(material);
}
