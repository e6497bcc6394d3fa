import type { MeshStandardMaterial } from "three";
import { waterLight } from "../uniforms";
import { addPatch, afterStep, type ShaderText } from "./patch";

/**
 * What glows is brightest where it faces the eye, so that coals, bottles and rings keep their round form. Nothing glows
 * in one flat colour: a dark crust and pale cores lie over every brew, coal and pane, a few centimetres wide. Above a
 * certain brightness more light would only widen the halo, until a green brew hides its cauldron; by day there is
 * none at all.
 */
const FORM = /* glsl */ `
{
	totalEmissiveRadiance *= mix( 0.25, 1.55, max( dot( normal, normalize( vViewPosition ) ), 0.0 ) );
	// The film will pale it, so its colour is deepened first.
	float glowTop = max( totalEmissiveRadiance.r, max( totalEmissiveRadiance.g, totalEmissiveRadiance.b ) ) + 0.0001;
	totalEmissiveRadiance = glowTop * pow( totalEmissiveRadiance / glowTop, vec3( 1.3 ) );
	float glowLight = dot( totalEmissiveRadiance, vec3( 0.2126, 0.7152, 0.0722 ) );
	glowLight = max( glowLight, max( totalEmissiveRadiance.r * 0.42, totalEmissiveRadiance.g * 0.85 ) );
	totalEmissiveRadiance *= min( 1.0, ( 0.96 + 0.04 * glowLight ) / max( glowLight, 0.001 ) );
	totalEmissiveRadiance *= 1.0 - 0.2 * smoothstep( 0.5, 0.9, uDaylight );
	vec3 glowAt = ( cameraPosition - vViewPosition * mat3( viewMatrix ) ) * 11.0;
	float glowCrust = sin( glowAt.x + 1.6 * sin( 0.8 * glowAt.z + glowAt.y ) ) * sin( 1.1 * glowAt.z + 1.3 * sin( 0.7 * glowAt.x - glowAt.y ) );
	totalEmissiveRadiance *= mix( 0.35, 1.0, smoothstep( - 0.5, - 0.1, glowCrust ) );
	glowTop = max( totalEmissiveRadiance.r, max( totalEmissiveRadiance.g, totalEmissiveRadiance.b ) );
	totalEmissiveRadiance = mix( totalEmissiveRadiance, vec3( 1.0, 0.96, 0.85 ) * glowTop, 0.5 * smoothstep( 0.3, 0.75, glowCrust ) );
}`;

/** Gives form to everything that a material's shader lets glow, after `before` has said how much that is. */
export function addGlowForm(shader: ShaderText, before = ""): void {
  // The sky tells the waters how bright the day is.
  shader.uniforms["uDaylight"] = waterLight.uLight;
  const text = afterStep(shader.fragmentShader, "common", "uniform float uDaylight;");
  shader.fragmentShader = afterStep(text, "emissivemap_fragment", before + FORM);
}

/** Gives form to a glowing material. */
export const glowForm = <M extends MeshStandardMaterial>(material: M): M =>
  addPatch(material, {
    kind: "glow",
    key: "glow",
    apply: (shader) => addGlowForm(shader),
  });
