import { type Material, ShaderChunk } from "three";
import { uTime, uWind } from "../uniforms";
import { glslFloat } from "./occlusion-cutout";
import { addPatch, afterStep, replaceOnce, replaceStep, type ShaderText } from "./patch";

/** Leans a plant with the wind: the more, the higher above its root. `reach` says how high that is, as shader text. */
export function swayVertices(shader: ShaderText, strength: number, reach = "max( transformed.y, 0.0 )"): void {
  shader.uniforms["uTime"] = uTime;
  shader.uniforms["uWind"] = uWind;
  shader.vertexShader = afterStep(shader.vertexShader, "common", "uniform float uTime;\nuniform float uWind;");
  shader.vertexShader = afterStep(
    shader.vertexShader,
    "begin_vertex",
    /* glsl */ `
{
	vec4 swayAt = vec4( transformed, 1.0 );
	#ifdef USE_INSTANCING
		swayAt = instanceMatrix * swayAt;
	#endif
	float sway = sin( uTime * 1.6 + swayAt.x * 0.25 + swayAt.z * 0.18 ) * 0.6
		+ sin( uTime * 3.1 + swayAt.x * 0.9 + swayAt.z * 0.7 ) * 0.25;
	sway *= ${reach} * uWind;
	transformed.x += sway * ${glslFloat(0.06 * strength)};
	transformed.z += sway * ${glslFloat(0.04 * strength)};
}`,
  );
}

/** Both sides of a leaf or a blade share the normals that the plant gives them: turned ones would be lit from below. */
function keepNormals(shader: ShaderText): void {
  const unturned = replaceOnce(ShaderChunk.normal_fragment_begin, "normal *= faceDirection;", "");
  shader.fragmentShader = replaceStep(shader.fragmentShader, "normal_fragment_begin", unturned);
}

/**
 * A leaf that faces away from the sun lets some light through. A spray of leaves seen from its edge would be a hard
 * streak: it thins out instead.
 */
function lightThroughLeaves(shader: ShaderText): void {
  shader.fragmentShader = afterStep(
    shader.fragmentShader,
    "map_fragment",
    /* glsl */ `
diffuseColor.a *= smoothstep( 0.3, 0.62, abs( dot(
	normalize( cross( dFdx( vViewPosition ), dFdy( vViewPosition ) ) ), normalize( vViewPosition ) ) ) );`,
  );
  shader.fragmentShader = afterStep(
    shader.fragmentShader,
    "lights_fragment_end",
    /* glsl */ `
#if NUM_DIR_LIGHTS > 0
	reflectedLight.indirectDiffuse += diffuseColor.rgb * directionalLights[ 0 ].color
		* ( max( 0.0, - dot( normal, directionalLights[ 0 ].direction ) ) * 0.25 * RECIPROCAL_PI );
#endif`,
  );
}

/** Sunlit above and in cool shade below: so one mass of leaves stands out from the next. */
function shadeUndersides(shader: ShaderText): void {
  shader.fragmentShader = afterStep(
    shader.fragmentShader,
    "normal_fragment_maps",
    /* glsl */ `
diffuseColor.rgb *= mix( vec3( 0.4, 0.5, 0.58 ), vec3( 1.14, 1.12, 1.0 ),
	smoothstep( - 0.45, 0.85, dot( normal, viewMatrix[ 1 ].xyz ) ) );`,
  );
}

export function windSwayPatch<M extends Material>(material: M, strength = 1, key = "wind", backlit = false): M {
  return addPatch(material, {
    kind: "sway",
    sway: strength,
    key: `${key}${strength}${backlit ? "f" : ""}`,
    apply(shader) {
      swayVertices(shader, strength);
      keepNormals(shader);
      if (!backlit) return;
      lightThroughLeaves(shader);
      shadeUndersides(shader);
    },
  });
}

/**
 * The same for the leaves of model kits. Their copies are merged in world metres, so no height tells the root from the
 * tip; but in their picture all roots lie at the lower edge.
 */
export function leafCardPatch<M extends Material>(material: M): M {
  return addPatch(material, {
    kind: "sway",
    key: "cards",
    apply(shader) {
      swayVertices(shader, 1.6, "( 1.0 - uv.y )");
      keepNormals(shader);
      lightThroughLeaves(shader);
    },
  });
}
