import { DataTexture, LinearFilter, type Material, Vector4 } from "three";
import { PICTURE_MAX } from "../../world/terrain/dungeons/light-picture";
import { occlusionCutout } from "./occlusion-cutout";
import { addPatch, afterStep } from "./patch";

/**
 * Stone under the earth: it wears the painted light of its dungeon, and its top fades into the dark, so that rooms look
 * cut out of the night. One picture serves the whole page: a texture that only a patch holds would never be freed.
 */

/** The light map's north-west corner, one over its side, and the height of the floor. */
const uCavernFrame = { value: new Vector4(0, 0, 0, 0) };
const uCavernLight = { value: new DataTexture(new Uint8Array([0, 0, 0, 255]), 1, 1) };

/** Shows a light map, `size` texels along each side; each holds the root of the light. */
export function lightCavern(
  texels: Uint8Array,
  size: number,
  x0: number,
  z0: number,
  side: number,
  floor: number,
): void {
  const texture = uCavernLight.value;
  if (texture.image.width === size) texture.image.data = texels;
  else {
    texture.dispose(); // another size needs another texture on the GPU
    texture.image = { data: texels, width: size, height: size };
    texture.magFilter = texture.minFilter = LinearFilter;
  }
  texture.needsUpdate = true;
  uCavernFrame.value.set(x0, z0, 1 / side, floor);
}

const WORLD_POINT = /* glsl */ `
vec4 cavernAt = vec4( transformed, 1.0 );
#ifdef USE_INSTANCING
	cavernAt = instanceMatrix * cavernAt;
#endif
vCavern = ( modelMatrix * cavernAt ).xyz;
`;

const LIT = /* glsl */ `
{
	vec3 cavernLit = texture2D( uCavernLight, ( vCavern.xz - uCavernFrame.xy ) * uCavernFrame.z ).rgb;
	cavernLit *= ${PICTURE_MAX.toFixed(1)} * cavernLit * smoothstep( 4.4, 1.4, vCavern.y - uCavernFrame.w );
	reflectedLight.indirectDiffuse += diffuseColor.rgb * cavernLit;
}
`;

const DARK_TOP = /* glsl */ `
#ifdef USE_FOG
	gl_FragColor.rgb = mix( gl_FragColor.rgb, fogColor, 0.9 * smoothstep( 2.3, 3.3, vCavern.y - uCavernFrame.w ) );
#endif
`;

/** Gives a material of walls, floors and fittings the dungeon's light, and the hole before the hero. */
export function cavernMaterial<M extends Material>(material: M, name: string): M {
  occlusionCutout(material, name, "cave");
  return addPatch(material, {
    kind: "cavern",
    key: "cavern",
    apply(shader) {
      Object.assign(shader.uniforms, { uCavernLight, uCavernFrame });
      shader.vertexShader = afterStep(shader.vertexShader, "common", "varying vec3 vCavern;");
      shader.vertexShader = afterStep(shader.vertexShader, "project_vertex", WORLD_POINT);
      shader.fragmentShader = afterStep(
        shader.fragmentShader,
        "common",
        "uniform sampler2D uCavernLight;\nuniform vec4 uCavernFrame;\nvarying vec3 vCavern;",
      );
      shader.fragmentShader = afterStep(shader.fragmentShader, "lights_fragment_end", LIT);
      shader.fragmentShader = afterStep(shader.fragmentShader, "fog_fragment", DARK_TOP);
    },
  });
}
