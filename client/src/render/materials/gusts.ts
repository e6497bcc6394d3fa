import type { Material } from "three";
import { uTime, uWind } from "../uniforms";
import { addPatch, afterStep } from "./patch";

/**
 * Waves that run over open grass, east with a little south: one sees them come, the blades lie down and show their pale
 * side, and stand up again. For grass that already sways, drawn as many copies, its blades as tall as their scale.
 */
export function gusts<M extends Material>(material: M): M {
  return addPatch(material, {
    kind: "gust",
    key: "gust",
    apply(shader) {
      shader.uniforms["uTime"] = uTime;
      shader.uniforms["uWind"] = uWind;
      shader.vertexShader = afterStep(shader.vertexShader, "common", "varying float vGust;");
      shader.vertexShader = afterStep(
        shader.vertexShader,
        "begin_vertex",
        /* glsl */ `
vGust = 0.0;
#ifdef USE_INSTANCING
{
	vec2 root = instanceMatrix[ 3 ].xz;
	float front = dot( root, vec2( 0.13, 0.05 ) ) - uTime * 0.95;
	front += 0.7 * sin( root.y * 0.09 + uTime * 0.17 ) + 0.35 * sin( root.x * 0.05 - root.y * 0.23 );
	float gust = smoothstep( 0.45, 1.0, sin( front ) ) * min( uWind, 1.5 );
	// The wind blows one way, however a tuft is turned.
	mat3 turned = mat3( instanceMatrix );
	vec3 downwind = vec3( 0.93, 0.0, 0.36 ) * turned / dot( turned[ 0 ], turned[ 0 ] );
	float high = max( transformed.y, 0.0 );
	transformed += downwind * ( gust * high * high * 0.5 );
	transformed.y -= gust * high * 0.22;
	vGust = gust * high;
}
#endif`,
      );
      shader.fragmentShader = afterStep(shader.fragmentShader, "common", "varying float vGust;");
      shader.fragmentShader = afterStep(
        shader.fragmentShader,
        "color_fragment",
        "diffuseColor.rgb *= 1.0 + vec3( 0.42, 0.44, 0.5 ) * vGust;",
      );
    },
  });
}
