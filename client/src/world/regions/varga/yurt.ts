import { TAU } from "../../../base/numbers";
import { type Assembly, assemble } from "../../../render/geometry/assembly";
import { turned } from "../../../render/geometry/round-shapes";
import { beamGeometry } from "../../../render/geometry/shapes";
import { stock } from "../../../render/geometry/stock";

/** A round felt tent of radius `s`. Its door looks toward +z; one sees its roof above all. */
export const yurt = (s: number): Assembly =>
  assemble((parts) => {
    parts.put(stock.cylinder(s, 1.02 * s, 1.9, 16, { open: true, tile: 1.6 }), "felt", 0, 0.95, 0);
    const roof = turned(16, 1.6, [1.1 * s, 1.78], [1.06 * s, 1.92], [0.62 * s, 1.95 + 0.4 * s], [0.34, 1.96 + 0.7 * s]);
    parts.put(roof, "felt", 0, 0, 0);
    // Bands of red and dark felt, and ropes that hold the roof.
    parts.put(stock.cylinder(1.03 * s, 1.03 * s, 0.24, 16, { open: true }), "clothRed", 0, 1.62, 0);
    parts.put(stock.cylinder(1.035 * s, 1.035 * s, 0.09, 16, { open: true }), "hideVarga", 0, 0.7, 0);
    const slope = Math.atan2(0.7 * s, s);
    for (let k = 0; k < 8; k++) {
      const a = ((k + 0.5) / 8) * TAU;
      const rope = beamGeometry(0.05, 0.05, 1.24 * s)
        .rotateX(slope)
        .translate(0, 1.98 + 0.36 * s, 0.58 * s);
      parts.put(rope, "hideVarga", 0, 0, 0, a);
    }
    parts.put(stock.cylinder(0.38, 0.44, 0.2, 10), "darkwood", 0, 2 + 0.7 * s, 0);
    parts.put(stock.box(1.1, 1.6, 0.08, 1.2), "darkwood", 0, 0.8, 1.01 * s);
    parts.put(stock.box(0.8, 1.35, 0.05, 1), "clothBlue", 0, 0.78, 1.03 * s);
    for (const x of [-0.62, 0.62]) parts.put(stock.beam(0.14, 1.75, 0.14), "darkwood", x, 0.86, s);
  });
