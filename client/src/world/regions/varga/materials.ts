/** Straw gold, warm stone, felt: the steppe's own materials, by the names that its builders use. */
import { Color, type Mesh, MeshStandardMaterial, type Object3D } from "three";
import { flagsOf } from "../../../render/flags";
import { occlusionCutout } from "../../../render/materials/occlusion-cutout";
import type { MaterialSet } from "../../../render/types";
import type { Site } from "../site";

/** Name, source, and the colour that takes the place of the source's. */
const TWINS: readonly (readonly [
  key: string,
  from: string,
  name: string,
  color: number | readonly [number, number, number],
  rough?: number,
])[] = [
  ["thatch", "bark", "varga_palha", [1.9, 1.55, 0.92], 1],
  ["thatchOld", "bark", "varga_palha_velha", [1.3, 1.1, 0.74], 1],
  ["plasterVarga", "plaster", "varga_reboco", 0xc2b294],
  ["hideVarga", "hide", "varga_feltro", 0x8a7458],
  ["stoneWarm", "stone", "varga_pedra", 0xd8c8b0],
  ["wheat", "clothTan", "varga_saco", 0x94794a],
  ["clay", "plaster", "varga_barro", 0x8a4a2c],
  ["stake", "bark", "varga_estaca", [1.25, 1.1, 0.95]],
  ["felt", "clothTan", "varga_feltro_claro", 0xcabfa6],
];

export function vargaMaterials({ M, P, kits }: Pick<Site, "M" | "P" | "kits">): MaterialSet {
  const own: MaterialSet = { ...M };
  for (const [key, from, name, color, roughness] of TWINS) {
    const twin = M[from]!.clone() as MeshStandardMaterial;
    twin.name = name;
    if (typeof color === "number") twin.color.set(color);
    else twin.color.setRGB(...color);
    if (roughness !== undefined) twin.roughness = roughness;
    own[key] = twin;
  }
  // The stalls' awnings and the stones' shoulders hide nobody; towers and roofs open.
  for (const key of ["thatch", "thatchOld", "plasterVarga", "stoneWarm", "stake"])
    occlusionCutout(own[key]!, own[key]!.name);
  own["cistern"] = new MeshStandardMaterial({ name: "varga_agua", color: 0x0b120f, roughness: 0.06, metalness: 0.3 });
  const gatewood = occlusionCutout(M.darkwood.clone(), "gate");
  flagsOf(gatewood).noMerge = true;
  own["gatewood"] = gatewood;
  if (P?.wine_barrel_01) own["propBarrel"] = P.wine_barrel_01.mat;
  if (P?.wooden_crate_01) own["propCrate"] = P.wooden_crate_01.mat;
  const kit = kitMaterial(kits["post"]?.["palicada"] ?? kits["post"]?.["torre_vigia"]);
  if (kit) own["kitVarga"] = kit;
  return own;
}

/** The material of the post's timber without its embers: all kit pieces of the steppe wear it. */
function kitMaterial(palisade: Object3D | undefined): MeshStandardMaterial | null {
  let found: MeshStandardMaterial | null = null;
  palisade?.traverse((part) => {
    found ??= ((part as Mesh).material as MeshStandardMaterial | undefined) ?? null;
  });
  if (!found) return null;
  const twin = (found as MeshStandardMaterial).clone();
  twin.name = "varga_madeira";
  twin.emissive = new Color(0);
  twin.emissiveIntensity = 0;
  twin.emissiveMap = null;
  twin.color.multiply(new Color().setRGB(0.9, 0.82, 0.7));
  twin.roughness = 0.95;
  return twin;
}
