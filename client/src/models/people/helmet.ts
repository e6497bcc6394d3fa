/*
 * Builds the armour a head wears, as shells shaped over the same face as the skull. The value of
 * `helm` picks the builder: "leather" gives a soft cap, any other set value gives steel, and an
 * unset one adds nothing. The shells are patches in head units, scaled and placed with the
 * HeadFrame that `addHead` returns, so the head has to be measured first.
 */
import { lerp, smoothstep } from "../../base/numbers";
import { tubeGeometry } from "../../render/geometry/shapes";
import { gaussFalloff } from "../kit/head";
import type { HeadFrame } from "./face";
import { LEATHER, METAL, type Sculpt, SKIN, shade } from "./sculpt";

export function addHelmet(s: Sculpt, h: HeadFrame): void {
  if (s.helm === "leather") addLeatherCap(s, h);
  else if (s.helm) addSteelHelmet(s, h);
}

/** A cap that covers the ears and falls on the nape. */
function addLeatherCap(s: Sculpt, { face, v, D, Hc }: HeadFrame): void {
  const cap = s.shapes.patch(face, {
    around: Math.PI,
    columns: 24,
    rows: 9,
    top: () => 1,
    // The edge stays at 0.42 over the brow up to 0.85 rad, then drops to -0.78 by 1.5 rad and
    // keeps that height round the nape.
    bottom: (angle) => lerp(0.42, -0.78, smoothstep(0.85, 1.5, Math.abs(angle))),
    // The last row (t = 1) is drawn in by 0.06 to close the edge toward the skin: 0.06 is left
    // over the brow.
    out: (_angle, y, t) => 0.12 + 0.05 * smoothstep(-0.2, -0.8, y) - (t === 1 ? 0.06 : 0),
  });
  // Must match the scale and offset `addHead` gives the skull, or the cap slides off it.
  const place = { scale: [D, 1.12 * v, 1.05 * v], pos: [0, Hc, 0.015] } as const;
  s.put("head", cap, { ...place, q: LEATHER, color: 0x5a3820 });
  const seam = s.shapes.patch(face, {
    around: Math.PI,
    columns: 24,
    rows: 1,
    top: () => 0.56,
    bottom: () => 0.44,
    out: (angle) => (Math.abs(angle) < 1 ? 0.16 : 0.15),
  });
  s.put("head", seam, { ...place, q: LEATHER, color: 0x3a2416 });
}

function addSteelHelmet(s: Sculpt, { face, v, D, Hc, zs }: HeadFrame): void {
  const c = s.opts.helmColor ?? s.metal;
  const steel = { q: METAL, color: c, metal: 0.95, rough: 0.28 } as const;
  const place = { scale: [D, 1.12 * v, 1.05 * v], pos: [0, Hc + 0.02 * v, 0.015] } as const;
  const bowl = s.shapes.patch(face, {
    around: Math.PI,
    columns: 24,
    rows: 7,
    top: () => 1,
    // The guards start at 0.42, so bowl and guards overlap by 0.02 and leave no gap.
    bottom: () => 0.4,
    // A low comb runs from the brow to the nape.
    out: (angle, y) => 0.15 + 0.06 * y * y + 0.05 * y * gaussFalloff(Math.sin(angle) ** 2 * (1 - y * y), 0.1),
  });
  s.put("head", bowl, { ...steel, ...place });
  if (s.shapes.detail >= 1) {
    const rim = s.shapes.patch(face, {
      around: Math.PI,
      columns: 24,
      rows: 1,
      top: () => 0.5,
      bottom: () => 0.36,
      out: () => 0.185,
    });
    s.put("head", rim, { ...steel, ...place, color: shade(c, 0.7), rough: 0.35 });
  }
  // Guards for cheeks and nape: one piece that leaves the face open.
  const guard = s.shapes.patch(face, {
    around: Math.PI,
    columns: 30,
    rows: s.shapes.detail >= 1 ? 3 : 2,
    top: () => 0.42,
    // Only a strip from 0.42 to 0.38 crosses the brow; the edge falls to -0.66 at the cheeks by
    // 0.98 rad and rises to -0.5 at the nape.
    bottom: (angle) => {
      const a = Math.abs(angle);
      return lerp(lerp(0.38, -0.66, smoothstep(0.68, 0.98, a)), -0.5, smoothstep(1.4, 2, a));
    },
    out: (_angle, _y, t) => 0.14 + 0.05 * t,
  });
  s.put("head", guard, { ...steel, ...place, color: shade(c, 0.88), rough: 0.32 });

  // Height, half-width and clearance before the face. Widths are for a head unit of 0.115, hence
  // the division below.
  const nose = [
    [0.46, 0.022, 0.14],
    [0.16, 0.014, 0.085],
    [-0.2, 0.018, 0.035],
  ] as const;
  s.put(
    "head",
    s.shapes.loft(
      nose.map(([up, rx, out]) => ({
        p: [0, Hc + up * v, zs(0, Hc + up * v) + out * v] as const,
        rx: (rx / 0.115) * v,
        rz: 0.06 * v,
        n: 3,
      })),
      { seg: 8 },
    ),
    { ...steel, rough: 0.3 },
  );
  if (!s.opts.horns) return;
  for (const side of [-1, 1]) {
    // Heights count from the bone, not from `Hc`: 1.6 v is 0.52 v above the head's centre.
    const horn = [
      { x: 0.9 * side * v, y: 1.6 * v, z: 0 },
      { x: 1.7 * side * v, y: 2.1 * v, z: -0.2 * v },
      { x: 1.9 * side * v, y: 2.9 * v, z: -0.5 * v },
    ];
    s.put("head", tubeGeometry(horn, 0.18 * v, 0.03 * v, 5), { q: SKIN, color: 0x2a2622, rough: 0.5 });
  }
}
