import { MeshStandardMaterial } from "three";
import type { TextureSet } from "../types";
import { uOcc, uRim } from "../uniforms";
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
      shader.uniforms["uRim"] = uRim;
      shader.uniforms["uOcc"] = uOcc;
      shader.vertexShader = afterStep(shader.vertexShader, "common", "attribute vec3 pbr;\nvarying vec3 vPbr;");
      shader.vertexShader = afterStep(shader.vertexShader, "begin_vertex", "vPbr = pbr;");
      let text = afterStep(
        shader.fragmentShader,
        "common",
        "uniform float uRim;\nuniform vec3 uOcc;\nvarying vec3 vPbr;",
      );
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
        /* glsl */ `
totalEmissiveRadiance += diffuseColor.rgb * vPbr.z * 4.0;
{
	// The player stands out a little from everybody else.
	vec3 fromPlayer = ( viewMatrix * vec4( uOcc + vec3( 0.0, 1.0, 0.0 ), 1.0 ) ).xyz + vViewPosition;
	float player = 1.0 - smoothstep( 1.0, 1.4, length( fromPlayer ) );
	totalEmissiveRadiance += diffuseColor.rgb * ( 0.16 * player );
	vec3 toEye = normalize( vViewPosition );
	// Where a skirt is stretched between two legs, its face looks at us and its normals do not: that is no edge.
	float facing = abs( dot( normalize( cross( dFdx( vViewPosition ), dFdy( vViewPosition ) ) ), toEye ) );
	// Squared twice it is a thin line: seen from above, whole backs would be pale.
	float rimEdge = 1.0 - clamp( max( dot( normal, toEye ), facing - 0.3 ), 0.0, 1.0 );
	rimEdge *= rimEdge;
	// It comes from the sky: shoulders and heads catch it, legs hardly.
	float rimSky = smoothstep( - 0.3, 0.8, dot( normal, viewMatrix[ 1 ].xyz ) );
	// On cloth and fur it takes on their colour: a dark tunic would look dusted with flour.
	vec3 rimTint = mix( vec3( 1.0 ), diffuseColor.rgb / max( max( diffuseColor.r, diffuseColor.g ), max( diffuseColor.b, 0.01 ) ), 0.6 );
	totalEmissiveRadiance += vec3( 0.55, 0.62, 0.8 ) * rimTint * ( 1.2 * rimEdge * rimEdge * uRim * ( 0.2 + 0.8 * rimSky ) * ( 0.7 + 1.1 * player ) );
}`,
      );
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
