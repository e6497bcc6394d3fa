import type { Material } from "three";
import { EDGE_REACH } from "../geometry/upper-edges";
import { addPatch, afterStep, patchesOf } from "./patch";

const KIND = "upperEdge";

/** Width of the line, m. */
const WIDTH = "0.025";

/** Never thinner than a pixel: farther away it grows fainter instead. */
const LINE = /* glsl */ `
{
	float below = ${EDGE_REACH.toFixed(1)} * ( 2.0 - vUpperEdge );
	float pixel = max( fwidth( below ), 0.0001 );
	float line = clamp( ( ${WIDTH} - below ) / pixel + 0.5, 0.0, 1.0 ) * min( 1.0, ${WIDTH} / pixel );
	// Dark timber is worn down to its pale heart; what is pale already grows little paler.
	float top = max( diffuseColor.r, max( diffuseColor.g, diffuseColor.b ) );
	diffuseColor.rgb *= mix( 1.0, max( 1.5, 0.2 / max( top, 0.02 ) ), line );
}`;

/** Draws a light line along the upper edges of timber and iron, where hands and weather have worn them. */
export const upperEdge = <M extends Material>(material: M): M =>
  addPatch(material, {
    kind: KIND,
    key: KIND,
    apply(shader) {
      shader.vertexShader = afterStep(shader.vertexShader, "common", "varying float vUpperEdge;");
      shader.vertexShader = afterStep(shader.vertexShader, "beginnormal_vertex", "vUpperEdge = length( normal );");
      shader.fragmentShader = afterStep(shader.fragmentShader, "common", "varying float vUpperEdge;");
      shader.fragmentShader = afterStep(shader.fragmentShader, "map_fragment", LINE);
    },
  });

export const hasUpperEdge = (material: Material): boolean => patchesOf(material).some(({ kind }) => kind === KIND);
