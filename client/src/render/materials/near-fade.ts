import type { Material } from "three";
import { DITHER } from "./occlusion-cutout";
import { addPatch, afterStep } from "./patch";

/** Metres from the camera: nearer than the first all is gone, from the second on all is there. */
const GONE = 4.5;
const WHOLE = 9;

/**
 * Dissolves leaves that hang right before the camera: they would be a curtain as large as the hero. Their shadows stay
 * whole.
 */
export function nearFade<M extends Material>(material: M): M {
  return addPatch(material, {
    kind: "near",
    key: "nearFade",
    apply(shader) {
      shader.fragmentShader = afterStep(
        shader.fragmentShader,
        "clipping_planes_fragment",
        /* glsl */ `
{
	if ( smoothstep( ${GONE.toFixed(1)}, ${WHOLE.toFixed(1)}, length( vViewPosition ) ) < ${DITHER} ) discard;
}`,
      );
    },
  });
}
