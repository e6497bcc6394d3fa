import type { Material } from "three";
import { flagsOf } from "../flags";
import { uFoe, uOcc } from "../uniforms";
import { addPatch, afterStep, isRebuildable } from "./patch";

/** A number as shader text: always with a decimal point. */
export const glslFloat = (value: number, digits = 3): string => value.toFixed(digits);

const KIND = "occlusion";

/**
 * A number from 0 to 1 for each dot of the picture, in an even pattern without grain: neighbours differ, so that what
 * dissolves by it looks like half a tone.
 */
export const DITHER = "fract( 52.9829189 * fract( dot( floor( gl_FragCoord.xy ), vec2( 0.06711056, 0.00583715 ) ) ) )";

/**
 * Where on the line of sight the hole begins to open: 0 at the camera, 1 at the player. The roof of a house behind
 * which the player walks hangs little more than a third of the way from the camera.
 */
const OPENS = 0.1;

const WORLD_POINT = /* glsl */ `
vec4 occWorld = vec4( transformed, 1.0 );
#ifdef USE_BATCHING
	occWorld = batchingMatrix * occWorld;
#endif
#ifdef USE_INSTANCING
	occWorld = instanceMatrix * occWorld;
#endif
vOccPoint = ( modelMatrix * occWorld ).xyz;
`;

const hole = (start: number): string => /* glsl */ `
uniform vec3 uOcc;
uniform vec3 uFoe;
varying vec3 vOccPoint;
// Whether a point lies in the hole before somebody who stands at a place.
bool hides( vec3 place, float dither ) {
	vec3 sight = place + vec3( 0.0, 1.1, 0.0 ) - cameraPosition;
	vec3 toPoint = vOccPoint - cameraPosition;
	float t = clamp( dot( toPoint, sight ) / dot( sight, sight ), 0.0, 1.0 );
	float radius = 2.4 * smoothstep( ${glslFloat(start)}, ${glslFloat(start + 0.3)}, t )
		* ( 1.0 - smoothstep( 0.97, 1.0, t ) );
	// Low things hide nobody unless they stand right before him: barrels beside the way stay whole.
	radius *= 0.2 + 0.8 * smoothstep( 0.6, 2.2, vOccPoint.y - place.y );
	return vOccPoint.y > place.y + 0.35 && distance( toPoint, sight * t ) < radius * ( 0.74 + 0.26 * dither );
}`;

const CUT = /* glsl */ `
{
	float occDither = ${DITHER};
	if ( hides( uOcc, occDither ) || ( uFoe.y > - 900.0 && hides( uFoe, occDither ) ) ) discard;
}
`;

/**
 * Cuts a soft hole into whatever stands between the camera and the player, and another before his foe.
 * @param name part of the material's key.
 * @param start where the hole begins to open. What hangs right in front of the camera, such as a gate's lintel, needs 0.
 */
export function occlusionCutout<M extends Material>(material: M, name: string, start = OPENS): M {
  // A clone brings its own cut-out along; cutting it out again only renames that.
  flagsOf(material).occPure = isRebuildable(material);
  return addPatch(material, {
    kind: KIND,
    key: `occ${name}${start === OPENS ? "" : glslFloat(start)}`,
    program: `occ${glslFloat(start)}`,
    apply(shader) {
      shader.uniforms["uOcc"] = uOcc;
      shader.uniforms["uFoe"] = uFoe;
      shader.vertexShader = afterStep(shader.vertexShader, "common", "varying vec3 vOccPoint;");
      shader.vertexShader = afterStep(shader.vertexShader, "project_vertex", WORLD_POINT);
      shader.fragmentShader = afterStep(shader.fragmentShader, "common", hole(start));
      shader.fragmentShader = afterStep(shader.fragmentShader, "clipping_planes_fragment", CUT);
    },
  });
}

/** Whether the cut-out is the material's only patch, so that the material can be rebuilt or merged. */
export const isOccPure = (material: Material): boolean => flagsOf(material).occPure === true;
