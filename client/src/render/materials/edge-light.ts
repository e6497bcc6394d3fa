import type { Material, Mesh, MeshStandardMaterial, Object3D } from "three";
import { uOcc, uOpenDay, uRim } from "../uniforms";
import { addPatch, afterStep, patchesOf, type ShaderPatch, type ShaderText } from "./patch";

/**
 * What lifts people and beasts off their ground, most of all by night: a cool light from the sky along shoulders and
 * heads. The player's own is stronger.
 */
const standingOut = (strength: string): string => /* glsl */ `
{
	vec3 fromPlayer = ( viewMatrix * vec4( uOcc + vec3( 0.0, 1.0, 0.0 ), 1.0 ) ).xyz + vViewPosition;
	float player = 1.0 - smoothstep( 1.0, 1.4, length( fromPlayer ) );
	// Under an open sky skin and white fur would burn out, and dyes be neon: they throw back less, but not to whoever
	// stands close to them.
	float pale = max( diffuseColor.r, max( diffuseColor.g, diffuseColor.b ) );
	float glare = uOpenDay * ( 1.0 - metalnessFactor ) * smoothstep( 5.0, 8.0, vViewPosition.z );
	float pure = 1.0 - min( diffuseColor.r, min( diffuseColor.g, diffuseColor.b ) ) / max( pale, 0.01 );
	diffuseColor.rgb = mix( diffuseColor.rgb, vec3( 0.3 * pale ), 0.3 * glare * smoothstep( 0.7, 1.0, pure ) );
	diffuseColor.rgb *= mix( 1.0, 0.12 / max( pale, 0.12 ), 0.64 * glare );
	// Leather and dark cloth are as brown as many a ground: by day the player's own catch more light.
	float sunlit = uOpenDay * player;
	diffuseColor.rgb *= 1.0 + 0.9 * sunlit * ( 1.0 - smoothstep( 0.05, 0.2, pale ) );
	totalEmissiveRadiance += diffuseColor.rgb * ( 0.16 * player );
	vec3 toEye = normalize( vViewPosition );
	// Where a skirt is stretched between two legs, its face looks at us and its normals do not: that is no edge.
	float facing = abs( dot( normalize( cross( dFdx( vViewPosition ), dFdy( vViewPosition ) ) ), toEye ) );
	// Squared twice it is a thin line: seen from above, whole backs would be pale.
	float rimEdge = 1.0 - clamp( max( dot( normal, toEye ), facing - 0.3 ), 0.0, 1.0 );
	rimEdge *= rimEdge;
	// A line of sun along his head and shoulders keeps him apart from what lies behind.
	float crest = smoothstep( 0.3, 0.75, rimEdge ) * smoothstep( 0.1, 0.6, dot( normal, viewMatrix[ 1 ].xyz ) );
	totalEmissiveRadiance += vec3( 0.3, 0.27, 0.22 ) * ( ${strength} * sunlit * crest );
	// It comes from the sky: shoulders and heads catch it, legs hardly.
	float rimSky = smoothstep( - 0.3, 0.8, dot( normal, viewMatrix[ 1 ].xyz ) );
	// On cloth and fur it takes on their colour: a dark tunic would look dusted with flour.
	vec3 rimTint = mix( vec3( 1.0 ), diffuseColor.rgb / max( max( diffuseColor.r, diffuseColor.g ), max( diffuseColor.b, 0.01 ) ), 0.6 );
	totalEmissiveRadiance += vec3( 0.55, 0.62, 0.8 ) * rimTint * ( ${strength} * rimEdge * rimEdge * uRim * ( 0.2 + 0.8 * rimSky ) * ( 0.7 + ( 1.1 + 0.8 * uOpenDay ) * player ) );
}`;

/** The grade's tone mapping brings the day with it. */
const DECLARED = /* glsl */ `
uniform float uRim;
uniform vec3 uOcc;
#ifndef TONE_MAPPING
	uniform float uOpenDay;
#endif`;

/** Adds the light to a shader, right after what glows by itself. */
export function standOut(shader: ShaderText, strength = "1.2"): void {
  Object.assign(shader.uniforms, { uRim, uOcc, uOpenDay });
  const text = afterStep(shader.fragmentShader, "common", DECLARED);
  shader.fragmentShader = afterStep(text, "emissivemap_fragment", standingOut(strength));
}

export const edgeLight = (key: string, strength: string): ShaderPatch => ({
  kind: "edgeLight",
  key,
  apply(shader) {
    // Whoever only asks for a material's colours brings no text.
    if (shader.fragmentShader) standOut(shader, strength);
  },
});

const PLAIN = edgeLight("edge", "1.2");
/** Stubble and dyed shirts are never without it: their programs are known by what is painted on them alone. */
const PAINTED = new Set(["pelosMpfb", "rostoMpfb", "tingeRoupa"]);
const ON_PAINTED = edgeLight("", "1.2");
/** Hair has edges everywhere, and a cape that is seen from its side is nothing else: in full light both would be grey. */
const FAINT = edgeLight("edgeFaint", "0.3");
const IS_THIN = /^(Fios|manto_)/;

/** Bodies made in code bring it with their own shader, and the workshop puts them in place of files. */
const WITH_IT: readonly string[] = [PLAIN.kind, "vertexPbr"];

const hasIt = (material: Material): boolean => patchesOf(material).some(({ kind }) => WITH_IT.includes(kind));

/** For bodies from files, once they are put together: their materials know nothing of it yet. */
export function lightEdges(root: Object3D): void {
  root.traverse((object) => {
    const { isMesh, material } = object as Mesh<never, MeshStandardMaterial>;
    if (!isMesh || !material.isMeshStandardMaterial || hasIt(material)) return;
    const painted = PAINTED.has(material.customProgramCacheKey());
    addPatch(material, painted ? ON_PAINTED : IS_THIN.test(material.name) ? FAINT : PLAIN);
  });
}
