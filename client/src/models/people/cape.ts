import { DoubleSide, Mesh, MeshStandardMaterial, PlaneGeometry, type Texture } from "three";
import type { HumanoidModel } from "../types";

/** Hangs a plain cape on the shoulders. The animator waves its vertices from their rest places. */
export function attachCape(model: HumanoidModel, color: number, cloth: Texture | null): void {
  const chest = model.bones["chest"];
  if (!chest) return;
  const bulk = model.P.bulk;
  const geometry = new PlaneGeometry(0.48 * bulk, 1, 4, 10).translate(0, -0.5, 0);
  const material = new MeshStandardMaterial({ color, map: cloth, roughness: 0.9, side: DoubleSide });
  const cape = new Mesh(geometry, material);
  cape.name = "cape";
  cape.position.set(0, 0.3, -0.13 * bulk);
  cape.castShadow = true;
  chest.add(cape);
  model.cape = cape;
  model.capeBase = (geometry.getAttribute("position").array as Float32Array).slice();
  model.mats.push(material);
}
