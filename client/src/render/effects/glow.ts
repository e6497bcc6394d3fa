import { Color, type ColorRepresentation } from "three";

/** What all glows share: their colours, and pieces of their shaders. */

/** How much more of its hue a glow has than its recipe says: bright light pales, on a meadow as in the dark. */
const DEPTH = 1.7;

/** The colour of a glow, times a gain. */
export const deepen = (color: Color, depth = DEPTH): Color =>
  color.setRGB(color.r ** depth, color.g ** depth, color.b ** depth);

export const glowColor = (color: ColorRepresentation, gain: number): Color =>
  deepen(new Color(color)).multiplyScalar(gain);

/**
 * A round glow is a flat picture: where it dips into the ground it would end in a straight line.
 * So its depth is taken from a point nearer to the camera, in metres `reach` before its middle.
 */
export const nearerDepth = (seen: string, reach: string): string => /* glsl */ `
	vec4 nearer = projectionMatrix * vec4( ${seen}.xy, min( ${seen}.z + ${reach}, - 0.6 ), 1.0 );
	gl_Position.z = nearer.z / nearer.w * gl_Position.w;
`;

/**
 * Ends the fragment of a glow. When light is added straight to the canvas, tones are mapped before it is blended, and
 * a faint part of a strong orange would come out as pale yellow. Half of the fading is therefore done before the
 * mapping and half by the blending; between the passes both come to the same.
 */
export const glowOutput = (color: string, alpha: string): string => /* glsl */ `
	float glow = sqrt( ${alpha} );
	gl_FragColor = vec4( ${color} * glow, glow );
`;

/**
 * Ends the fragment of a glow that draws into a swarm. Light that is only added loses its hue on a bright meadow: a part
 * of what lies behind is covered by it. Tones may be mapped here, before blending; a faint part of a strong orange would
 * come out as pale yellow then, so half of the fading is done before that and half after.
 */
export const glowEnd = (color: string, alpha: string, cover: number | string): string => /* glsl */ `
	float fading = clamp( ${alpha}, 0.0, 1.0 );
	float half_ = sqrt( fading );
	gl_FragColor = vec4( ${color} * half_, 1.0 );
	#include <tonemapping_fragment>
	#include <colorspace_fragment>
	gl_FragColor = vec4( gl_FragColor.rgb * half_, fading * ${typeof cover === "number" ? cover.toFixed(2) : cover} );
}`;
