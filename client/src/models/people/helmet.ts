import { lerp, smoothstep } from "../../base/numbers";
import { tubeGeometry } from "../../render/geometry/shapes";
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
    bottom: (angle) => lerp(0.42, -0.78, smoothstep(0.85, 1.5, Math.abs(angle))),
    out: (_angle, y, t) => 0.12 + 0.05 * smoothstep(-0.2, -0.8, y) - (t === 1 ? 0.06 : 0),
  });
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
  // Half the width of the bowl.
  const W = 1.16 * D * (face.wide ?? 0.8);
  const steel = { q: METAL, color: c, metal: 0.95, rough: 0.28 } as const;
  const bowl = s.shapes.patch(face, {
    around: Math.PI,
    columns: 26,
    rows: 9,
    top: () => 1,
    bottom: (angle) => lerp(0.36, -0.42, smoothstep(0.8, 1.5, Math.abs(angle))),
    out: (_angle, y) => 0.17 + 0.06 * y * y,
  });
  s.put("head", bowl, { ...steel, scale: [D, 1.12 * v, 1.05 * v], pos: [0, Hc + 0.02 * v, 0.015] });
  const rim = s.shapes.torso(
    Hc + 0.4 * v,
    Hc + 0.53 * v,
    [
      [0, 1.0 * W, 1.2 * v, { z: 0.07 * v }],
      [1, 0.98 * W, 1.17 * v, { z: 0.07 * v }],
    ],
    { seg: 24, caps: [false, false] },
  );
  s.put("head", rim, { ...steel, color: shade(c, 0.75), rough: 0.35 });

  const nose = [
    [0.42, 0.02, 0.01],
    [0.1, 0.012, 0.009],
    [-0.4, 0.016, 0.008],
  ] as const;
  s.put(
    "head",
    s.shapes.loft(
      nose.map(([up, rx, rz]) => ({
        p: [0, Hc + up * v, zs(0, Hc + up * v) + 0.2 * v] as const,
        rx,
        rz,
        n: 4,
      })),
      { seg: 8 },
    ),
    { ...steel, rough: 0.3 },
  );
  const cheek = [
    [0.05, 0.36],
    [-0.5, 0.3],
  ] as const;
  for (const side of [-1, 1]) {
    s.put(
      "head",
      s.shapes.loft(
        cheek.map(([up, w]) => ({
          p: [side * (0.98 + 0.06 * up) * W, Hc + up * v, 0.18 * v] as const,
          rx: 0.035 * v,
          rz: w * v,
          n: 4,
        })),
        { seg: 8 },
      ),
      { ...steel, rough: 0.3, rot: [0, -0.12 * side, 0] },
    );
    if (!s.opts.horns) continue;
    const horn = [
      { x: 0.9 * side * v, y: 1.6 * v, z: 0 },
      { x: 1.7 * side * v, y: 2.1 * v, z: -0.2 * v },
      { x: 1.9 * side * v, y: 2.9 * v, z: -0.5 * v },
    ];
    s.put("head", tubeGeometry(horn, 0.18 * v, 0.03 * v, 6), { q: SKIN, color: 0x2a2622, rough: 0.5 });
  }
}
