import { REVISION, type WebGLRenderer } from "three";
import { shareProgramsByText } from "./materials/patch";
import { drawQuickly } from "./quick-draw/quick-draw";
import { quickUniforms } from "./quick-uniforms";
import { leavesDrawingToLibrary } from "./settings";
import { drawBodiesAlike } from "./skinned/draw-bodies";
import { shareBones } from "./skinned/quick-bones";

/**
 * Much of the 3D library's own drawing has a quicker one of ours in its place. It reads the library's private notes and
 * changes its shader texts, so it knows one release alone. Without it the game looks the same and is slower.
 */

/** The release that it knows: client/README.md tells how to raise it. */
const KNOWN = "188";

/** Whether our own drawing may be used with a release of the library. */
export const knowsLibrary = (release: string): boolean => release === KNOWN;

/** Call it before anything is drawn. Whoever wonders whether a fault is ours asks for "?library" in the address. */
export function drawOurWay(renderer: WebGLRenderer): void {
  if (leavesDrawingToLibrary()) return;
  if (!knowsLibrary(REVISION)) {
    console.warn(`Our own drawing knows release ${KNOWN} of three, not ${REVISION}: the library draws, more slowly.`);
    return;
  }
  drawQuickly(renderer, quickUniforms(renderer));
  shareProgramsByText(renderer);
  shareBones();
  drawBodiesAlike(renderer);
}
