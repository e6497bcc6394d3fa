/*
 * Builds the rabbit as one baked skin over the shared four-legged skeleton. Trunk, haunches, paws
 * and arms are flesh, cut in model space and spread over lists of bones; scut, nose, ears and eyes
 * are each put on a single bone and measured from it. The bake takes a paint callback that tints
 * the flesh by the way its surface faces, and its geometry then goes to the assembler with the
 * same bones it was made for.
 */
import type { BufferGeometry } from "three";
import { type BufferAttribute, Color } from "three";
import { smoothstep } from "../../base/numbers";
import type { Model } from "../types";
import { assembleBeast, bakeBeast, type Look } from "./beast";
import { cut, type Patch } from "./flesh";
import { QUAD_INDEX, quadSkeleton } from "./quad/skeleton";

/**
 * No neck, head or jaw is given, so the defaults of quadSkeleton hold. The head bone comes to y
 * 0.2 + 0.03 + 0.06 + 0.0336 = 0.3236, and ears, eyes and nose shift with it when these numbers
 * change.
 */
const MEASURES = { legH: 0.14, len: 0.42, w: 0.07 };
const FUR: Look = { color: 0xb9a58a };
const BLACK: Look = { q: 0, color: 0x0a0a0a, rough: 0.15 };

/** From the scut over the arched back to the nose, as in an outline. */
export const RABBIT_TRUNK = [
  [-0.2, 0.21, -0.19, 0.14, 0.03, 0],
  [-0.185, 0.28, -0.18, 0.08, 0.075, 0],
  [-0.12, 0.325, -0.12, 0.055, 0.1, 0],
  [-0.03, 0.33, -0.03, 0.06, 0.098, 0],
  [0.06, 0.31, 0.07, 0.07, 0.088, 0],
  [0.11, 0.315, 0.165, 0.09, 0.078, 0.2],
  [0.135, 0.345, 0.225, 0.15, 0.07, 0.8],
  [0.165, 0.38, 0.245, 0.2, 0.063, 1.5],
  [0.205, 0.402, 0.265, 0.23, 0.063, 2],
  [0.26, 0.4, 0.29, 0.245, 0.06, 2],
  [0.31, 0.37, 0.315, 0.25, 0.047, 2],
  [0.345, 0.325, 0.34, 0.265, 0.033, 2],
  [0.36, 0.3, 0.355, 0.275, 0.015, 2],
] as const;

/** Brown above, pale below. */
function paint(geometry: BufferGeometry, patches: readonly Patch[]): void {
  const ink = geometry.getAttribute("color") as BufferAttribute;
  const normal = geometry.getAttribute("normal");
  const [pale, dark, color] = [new Color(0xeee4d4), new Color(0x8a745a), new Color()];
  for (const { start, count } of patches) {
    for (let i = start; i < start + count; i++) {
      const up = normal.getY(i);
      color.fromBufferAttribute(ink, i);
      // Flanks whose normal has a y between -0.2 and 0.3 keep their baked colour. The pale edges
      // run downward, so that mix grows as the surface turns under: none at -0.2, all at -0.8. The
      // dark stops at 60 percent and lets the fur show through.
      color.lerp(dark, 0.6 * smoothstep(0.3, 1, up)).lerp(pale, smoothstep(-0.2, -0.8, up));
      ink.setXYZ(i, color.r, color.g, color.b);
    }
  }
}

/** The small four-legged animal: a rabbit. */
export function makeSmallQuadModel(key: string, scale: number): Model {
  const bones = quadSkeleton(MEASURES);
  const geometry = bakeBeast(
    key,
    bones,
    QUAD_INDEX,
    (put, g, flesh) => {
      const trunk = RABBIT_TRUNK.map(([zu, yu, zl, yl, half, k]) => cut([zu, yu], [zl, yl], half, k));
      flesh("trunk", ["body", "neck", "head"], trunk, 12, FUR);
      put("tail", g.ball(0.045, 7, 5), { color: 0xf4ece0, pos: [0, 0.03, -0.03] });
      put("head", g.ball(0.011, 6, 4), { q: 0, color: 0x8a5a50, pos: [0, -0.028, 0.122] });
      for (const side of [-1, 1]) {
        put("head", g.cone(0.032, 0.19, 6), {
          ...FUR,
          pos: [side * 0.035, 0.15, -0.035],
          rot: [-0.35, 0, -side * 0.18],
          scale: [1, 1, 0.5],
        });
        // The inner ear shares the tilt of the outer one but is smaller and 0.013 further forward,
        // so it shows on the front alone.
        put("head", g.cone(0.019, 0.15, 5), {
          color: 0xc89a8a,
          pos: [side * 0.035, 0.142, -0.022],
          rot: [-0.35, 0, -side * 0.18],
          scale: [1, 1, 0.5],
        });
        put("head", g.ball(0.014, 7, 5), { ...BLACK, pos: [side * 0.05, 0.022, 0.055] });
        const x = side * 0.075;
        const [hind, fore] = side < 0 ? ["bl", "fl"] : ["br", "fr"];
        // It sits on its haunches.
        const haunch = [
          cut([-0.08, 0.26], [-0.17, 0.26], 0.02, 0, 0.7 * x),
          cut([-0.05, 0.2], [-0.19, 0.2], 0.042, 0.4, x),
          cut([-0.05, 0.12], [-0.185, 0.12], 0.042, 0.9, x),
          cut([-0.09, 0.05], [-0.175, 0.05], 0.026, 1.5, x),
          cut([-0.12, 0.012], [-0.165, 0.012], 0.016, 2, x),
        ];
        // The topmost cut stands at 0.7 of x, buried in the flank. The fourth number of the cuts
        // climbs from 0 to 2 along the three bones named here, from body to lower leg.
        flesh("leg", ["body", `${hind}u`, `${hind}l`], haunch, 8, FUR);
        const paw = [
          cut([-0.175, 0.03], [-0.175, 0.004], 0.014, 0, x),
          cut([-0.1, 0.034], [-0.1, 0], 0.021, 0, x),
          cut([-0.045, 0.022], [-0.045, 0.002], 0.015, 0, x),
        ];
        flesh("leg", [`${hind}l`], paw, 6, FUR);
        const arm = [
          cut([0.165, 0.2], [0.09, 0.2], 0.02, 0, 0.6 * x),
          cut([0.165, 0.14], [0.105, 0.14], 0.028, 0.7, 0.8 * x),
          cut([0.15, 0.07], [0.115, 0.07], 0.019, 1.4, 0.8 * x),
          cut([0.155, 0.018], [0.12, 0.018], 0.016, 2, 0.8 * x),
          cut([0.18, 0.004], [0.12, 0.002], 0.017, 2, 0.8 * x),
        ];
        flesh("leg", ["body", `${fore}u`, `${fore}l`], arm, 7, FUR);
      }
    },
    { paint, reach: 0.04 },
  );
  // bodyY repeats the height of the body bone, legH + 0.06 = 0.2, so a new legH has to be carried
  // over here by hand.
  return assembleBeast({
    kind: "quad",
    sub: key,
    bones,
    geometry,
    scale,
    height: MEASURES.legH + 0.5,
    shadow: 0.3,
    bodyY: 0.2,
  });
}
