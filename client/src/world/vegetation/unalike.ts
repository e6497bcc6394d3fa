import type { Material } from "three";
import { addPatch, afterStep } from "../../render/materials/patch";

/**
 * Makes each copy of a shape another one: every plant in it has its own size and place there, and some are missing. The
 * attribute "part" names the plant: the place of its root, and a number of its own, above 1 for rare ones.
 */
export function unalikePatch<M extends Material>(material: M): M {
  return addPatch(material, {
    kind: "unalike",
    key: "unalike",
    apply(shader) {
      shader.vertexShader = afterStep(shader.vertexShader, "common", "attribute vec3 part;");
      shader.vertexShader = afterStep(
        shader.vertexShader,
        "begin_vertex",
        /* glsl */ `
if ( part.z > 0.0 ) {
	float luck = fract( dot( instanceMatrix[ 3 ].xz, vec2( 7.31, 5.17 ) ) * part.z );
	float other = fract( luck * 13.7 );
	float size = part.z > 1.0 ? step( 0.46, luck ) * ( 0.2 + luck ) : 0.55 + 0.75 * luck;
	// Low plants spread over the ground, tall ones stand close.
	vec3 wide = instanceMatrix[ 0 ].xyz;
	float tall = instanceMatrix[ 1 ].y * instanceMatrix[ 1 ].y / dot( wide, wide );
	transformed.xz = ( transformed.xz - part.xy ) * size + part.xy * ( 0.55 + 0.9 * other ) / clamp( tall, 0.4, 2.5 );
	transformed.y *= size;
	vColor.rgb *= 0.86 + 0.28 * other;
}`,
      );
    },
  });
}
