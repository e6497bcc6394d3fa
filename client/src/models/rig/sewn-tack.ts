import { BufferAttribute, type BufferGeometry, type MeshStandardMaterial, type SkinnedMesh, type Texture } from "three";
import { addPatch, afterStep } from "../../render/materials/patch";
import { shapeWith } from "../../render/skinned/merge";
import { reshape } from "../signals/outline";

/**
 * Saddle and harness of an animal from a file cost no draw call: its body has a second shape that wears them. The body's
 * material knows how leather looks from the start, so the first saddle compiles nothing.
 */

type Worn = SkinnedMesh<BufferGeometry, MeshStandardMaterial>;

/** Tells the corners of the saddle, 1, from those of the body, 0. */
function markCorners(shape: BufferGeometry, from: number): void {
  if (shape.hasAttribute("arreio")) return;
  const marks = new Float32Array(shape.getAttribute("position").count).fill(1, from);
  shape.setAttribute("arreio", new BufferAttribute(marks, 1));
}

/** Leather has its own picture, and neither the coat's colour nor its relief and glow. */
function knowLeather(coat: MeshStandardMaterial, picture: Texture, roughness: number): void {
  const uniforms = { uCouro: { value: picture }, uCouroAspero: { value: roughness } };
  addPatch(coat, {
    kind: "tack",
    key: "tack",
    pictures: [picture],
    apply(shader) {
      Object.assign(shader.uniforms, uniforms);
      const vertex = afterStep(shader.vertexShader, "uv_vertex", "vArreio = arreio;");
      shader.vertexShader = `attribute float arreio;\nvarying float vArreio;\n${vertex}`;
      let text = afterStep(
        shader.fragmentShader,
        "map_fragment",
        "vec3 couro = texture2D( uCouro, vMapUv ).rgb;\nif ( vArreio > 0.5 ) diffuseColor.rgb = couro;",
      );
      text = afterStep(text, "roughnessmap_fragment", "if ( vArreio > 0.5 ) roughnessFactor = uCouroAspero;");
      text = afterStep(
        text,
        "normal_fragment_maps",
        /* glsl */ `
if ( vArreio > 0.5 ) {
	normal = nonPerturbedNormal;
	#ifdef USE_EMISSIVEMAP
		totalEmissiveRadiance = vec3( 0.0 );
	#endif
}`,
      );
      shader.fragmentShader = `varying float vArreio;\nuniform sampler2D uCouro;\nuniform float uCouroAspero;\n${text}`;
    },
  });
}

/**
 * Takes the tack off its own meshes and answers what puts it on the body and off again. Null when it cannot be part of
 * the body: then it stays as it is.
 */
export function sewTack(body: Worn, tack: readonly Worn[]): ((on: boolean) => void) | null {
  const [first] = tack;
  const picture = first?.material.map;
  if (!picture || !body.material.map || tack.some(({ material }) => material.map !== picture)) return null;
  const bare = body.geometry;
  const saddled = shapeWith(body, tack);
  if (!saddled?.hasAttribute("uv")) return null;
  const { count } = bare.getAttribute("position");
  markCorners(bare, count);
  markCorners(saddled, count);
  knowLeather(body.material, picture, first.material.roughness);
  for (const mesh of tack) mesh.removeFromParent();
  return (on) => reshape(body, on ? saddled : bare);
}
