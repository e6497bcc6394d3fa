import { MeshStandardMaterial } from "three";
import type { TextureSet } from "../types";
import { standOut } from "./edge-light";
import { addPatch, afterStep } from "./patch";

/** Dark iron still mirrors a good part of the light: with its painted colour alone it would be a black hole. */
const METAL = /* glsl */ `
metalnessFactor = vPbr.x;
diffuseColor.rgb = mix( diffuseColor.rgb, pow( max( diffuseColor.rgb, vec3( 0.0001 ) ), vec3( 0.62 ) ), vPbr.x );`;

/** Metalness, roughness and glow come from every vertex, so one draw holds skin, cloth and steel. */
export function vertexPbrPatch<M extends MeshStandardMaterial>(material: M): M {
  return addPatch(material, {
    kind: "vertexPbr",
    key: "pbrv",
    apply(shader) {
      shader.vertexShader = afterStep(shader.vertexShader, "common", "attribute vec3 pbr;\nvarying vec3 vPbr;");
      shader.vertexShader = afterStep(shader.vertexShader, "begin_vertex", "vPbr = pbr;");
      let text = afterStep(shader.fragmentShader, "common", "varying vec3 vPbr;");
      text = afterStep(text, "roughnessmap_fragment", "roughnessFactor = vPbr.y;");
      text = afterStep(text, "metalnessmap_fragment", METAL);
      // A mirror doubles every tilt: the brushed grooves would be black and white stripes on a blade's edge.
      text = afterStep(
        text,
        "normal_fragment_maps",
        "normal = normalize( mix( normal, nonPerturbedNormal, 0.92 * vPbr.x ) );",
      );
      shader.fragmentShader = afterStep(
        text,
        "emissivemap_fragment",
        "totalEmissiveRadiance += diffuseColor.rgb * vPbr.z * 4.0;",
      );
      standOut(shader);
    },
  });
}

/** A new material for a procedural character, creature, weapon or icon, made of atlas parts. */
export function charMaterial(textures: Pick<TextureSet, "atlas">): MeshStandardMaterial {
  const material = new MeshStandardMaterial({
    name: "char",
    vertexColors: true,
    map: textures.atlas.map,
    normalMap: textures.atlas.normalMap,
    envMapIntensity: 1,
    roughness: 1,
    metalness: 0,
  });
  // Down is up in the baked normal maps' green channel.
  material.normalScale.set(0.8, -0.8);
  return vertexPbrPatch(material);
}
