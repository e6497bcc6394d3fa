import type { Material } from "three";
import { addPatch, afterStep } from "./patch";

/** A felled tree's instance is as much lower, and as much wider, than the standing one. */
export const FELLED = { high: 0.14, wide: 1.1 } as const;

/**
 * Of a felled tree the trunk stays up to the cut. Without this its boughs would lie flat on the ground, like a star.
 * Metres at the tree's own size; the trunk has a ring of corners a little below the cut.
 */
const CUT = /* glsl */ `
#ifdef USE_INSTANCING
	float felledShape = length( instanceMatrix[ 1 ].xyz ) / length( instanceMatrix[ 0 ].xyz );
	bool felled = abs( felledShape - ${(FELLED.high / FELLED.wide).toFixed(5)} ) < 0.0005;
	bool cutOff = felled && position.y > 0.95;
	if ( cutOff ) transformed = vec3( 0.0, 0.78, 0.0 );
	if ( felled ) transformed.y *= 3.6;
#endif`;

/** For whatever draws trees in another way, such as the pass for hollows. */
export const cutFelled = <M extends Material>(material: M): M =>
  addPatch(material, {
    kind: "felled",
    key: "felled",
    apply(shader) {
      shader.vertexShader = afterStep(shader.vertexShader, "begin_vertex", CUT);
    },
  });

const PALE = /* glsl */ `
#ifdef USE_INSTANCING
	vFreshCut = cutOff ? 1.0 : 0.0;
#endif`;

/** For bark: the fresh cut is pale, and looks up. */
export const felledBark = <M extends Material>(material: M): M =>
  addPatch(material, {
    kind: "felled",
    key: "felledBark",
    apply(shader) {
      shader.vertexShader = afterStep(shader.vertexShader, "common", "varying float vFreshCut;");
      shader.vertexShader = afterStep(shader.vertexShader, "begin_vertex", CUT + PALE);
      let text = afterStep(shader.fragmentShader, "common", "varying float vFreshCut;");
      text = afterStep(
        text,
        "color_fragment",
        "float freshCut = smoothstep( 0.08, 0.16, vFreshCut );\n" +
          "diffuseColor.rgb = mix( diffuseColor.rgb, vec3( 0.42, 0.28, 0.15 ), freshCut );",
      );
      shader.fragmentShader = afterStep(
        text,
        "normal_fragment_maps",
        "normal = normalize( mix( normal, viewMatrix[ 1 ].xyz, freshCut ) );",
      );
    },
  });
