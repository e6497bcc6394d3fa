/*
 * Recolours a baked body vertex by vertex, in place. Only vertices that still wear the palette's
 * first colour are touched; they take patches or a pale belly from the second colour, and are then
 * shaded by height.
 */
import { type BufferAttribute, type BufferGeometry, Color } from "three";
import { valueNoise } from "../../base/noise";
import { smoothstep } from "../../base/numbers";
import type { Palette, QuadShape } from "./quad-shapes";
import { QUAD_INDEX } from "./quad-skeleton";

const _color = new Color();
/** Where scaled animals have a pale belly. */
const trunk = new Set(["body", "chest", "neck", "tail"].map((bone) => QUAD_INDEX[bone]));

/** Shades a finished body as fur does: darker along the back, paler below, and with a cow's patches. */
export function paintCoat(geometry: BufferGeometry, shape: QuadShape, palette: Palette): void {
  const position = geometry.getAttribute("position");
  const color = geometry.getAttribute("color") as BufferAttribute;
  const pbr = geometry.getAttribute("pbr");
  const [r, g, b] = new Color(palette[0]).toArray() as [number, number, number];
  const second = new Color(palette[1]);
  const skin = geometry.getAttribute("skinIndex");
  const normal = geometry.getAttribute("normal");
  const middle = shape.legH + 0.06;
  const low = middle - shape.bodyR;
  const high = middle + shape.bodyR;
  for (let i = 0; i < position.count; i++) {
    // Vertices marked in this channel keep their colour.
    if (pbr.getZ(i) > 0) continue;
    const y = position.getY(i);
    _color.fromBufferAttribute(color, i);
    // The tolerance absorbs rounding in the stored colours. Parts in another colour fail the test
    // and stay as they were sculpted.
    const isCoat = Math.abs(_color.r - r) + Math.abs(_color.g - g) + Math.abs(_color.b - b) < 1e-3;
    if (!isCoat) continue;
    const x = position.getX(i);
    const z = position.getZ(i);
    if (shape.patches) {
      // The offset differs by side, so the two flanks do not mirror each other's patches.
      const spot = valueNoise(z * 2.6 + (x > 0 ? 7 : 40), y * 2.4 + 3);
      if (spot > 0.52) _color.copy(second);
    }
    // Only skin that faces downward turns pale, fully so from a normal of -0.8.
    if (shape.scales && trunk.has(skin.getX(i))) _color.lerp(second, smoothstep(-0.25, -0.8, normal.getY(i)));
    const back = smoothstep(low, high, y);
    // From 1.22 at the belly to 0.72 along the back, before the grain.
    _color.multiplyScalar(1.22 - 0.5 * back + 0.1 * (valueNoise(x * 9, z * 7 + y * 5) - 0.5));
    color.setXYZ(i, _color.r, _color.g, _color.b);
  }
}
