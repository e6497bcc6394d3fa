import type { Material } from "three";
import { uOcc } from "../uniforms";
import { addPatch, afterStep } from "./patch";

/**
 * The camera always stands in the south. A steep slope behind the player rises up to it and fills the lower half of the
 * picture: it becomes a dark, bare frame.
 */
export const FOREGROUND = /* glsl */ `
uniform vec3 uOcc;
// 0 to 1: how far a point of the ground rises between the player and the camera. Behind the title there is no player yet.
float foreground( vec3 point ) {
	vec3 fromPlayer = point - uOcc;
	return fromPlayer.y > 900.0 ? 0.0 : smoothstep( 0.8, 4.0, fromPlayer.y ) * smoothstep( 0.5, 3.0, fromPlayer.z );
}`;

/**
 * What the player stands in lies down under his feet, away from him. A plant whose root he treads on shrinks, the more
 * so where it would hide his legs from the camera.
 */
const YIELD = /* glsl */ `
{
	vec3 aside = ( instanceMatrix * vec4( transformed, 1.0 ) ).xyz - uOcc;
	float trodden = transformed.y * smoothstep( 0.85, 0.3, length( aside.xz ) );
	aside = normalize( vec3( aside.x, 0.0, aside.z + 0.001 ) ) * mat3( instanceMatrix );
	transformed += trodden * ( 0.3 * aside / length( instanceMatrix[ 0 ].xyz ) - vec3( 0.0, 0.8, 0.0 ) );
	vec2 root = instanceMatrix[ 3 ].xz - uOcc.xz;
	transformed *= smoothstep( 0.3, 1.1, length( vec2( root.x, root.y * ( root.y > 0.0 ? 0.75 : 1.0 ) ) ) );
}`;

/** Keeps small instanced things off such slopes: right before the camera they would be boulders. */
export function foregroundPatch<M extends Material>(material: M): M {
  return addPatch(material, {
    kind: "foreground",
    key: "foreground",
    apply(shader) {
      shader.uniforms["uOcc"] = uOcc;
      shader.vertexShader = afterStep(shader.vertexShader, "common", FOREGROUND);
      const low = "transformed *= 1.0 - foreground( instanceMatrix[ 3 ].xyz );";
      shader.vertexShader = afterStep(shader.vertexShader, "begin_vertex", `${YIELD}\n${low}`);
    },
  });
}
