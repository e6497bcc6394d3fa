import { AdditiveBlending, SpriteMaterial, type Texture } from "three";
import { addPatch, afterStep, type ShaderPatch } from "../materials/patch";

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

const SOFT_GLOW: ShaderPatch = {
  kind: "soft glow",
  key: "soft glow",
  apply(shader) {
    shader.vertexShader = afterStep(
      shader.vertexShader,
      "logdepthbuf_vertex",
      nearerDepth("mvPosition", "0.45 * scale.y"),
    );
    // Thinner toward the rim: strong colours would otherwise end in a visible disc.
    shader.fragmentShader = afterStep(
      shader.fragmentShader,
      "map_fragment",
      "\tdiffuseColor.a *= texture2D( map, vMapUv ).a;",
    );
    shader.fragmentShader = afterStep(
      shader.fragmentShader,
      "opaque_fragment",
      glowOutput("outgoingLight", "diffuseColor.a"),
    );
  },
};

/** The material of flares and halos. */
export const glowMaterial = (map: Texture): SpriteMaterial =>
  addPatch(new SpriteMaterial({ map, blending: AdditiveBlending, depthWrite: false, fog: false }), SOFT_GLOW);
