import { Vector3 } from "three";
import { lerp, smoothstep } from "../../../base/numbers";
import type { Look } from "../beast";
import { type Cut, cut } from "../flesh";
import { girthAt } from "./outlines";
import type { QuadSculpt } from "./sculpt";

/** Joints of a standing leg: hip or shoulder, hock or wrist, and where it stands on the ground. */
interface Joints {
  top: Vector3;
  knee: Vector3;
  foot: Vector3;
}

/**
 * A slice of a leg: how far down it lies (0 hip, 1 hock, 2 ground), how far its fore and hind edge stand off the bones,
 * half its width, and its place in the chain trunk, upper leg, lower leg. Girths are those of the shape: of the upper
 * leg above the hock, of the lower leg below it.
 */
type LegCut = readonly [down: number, fore: number, hind: number, half: number, k: number];

const FORE: readonly LegCut[] = [
  [-0.6, 0.9, 1.3, 0.3, 0],
  [-0.3, 1.5, 1.6, 0.78, 0.1],
  [-0.05, 1.75, 1.65, 1, 0.3],
  [0.2, 1.45, 1.5, 1.05, 0.75],
  [0.58, 0.95, 1.05, 0.8, 1],
  [0.9, 0.6, 0.72, 0.6, 1.15],
  [1.04, 1.08, 1, 1.02, 1.6],
  [1.2, 0.82, 0.95, 0.85, 1.95],
  [1.6, 0.72, 0.86, 0.76, 2],
  [1.86, 0.74, 0.85, 0.74, 2],
];

/** Thigh, knee in front, and the hock behind that tells a beast from a table. */
const HIND: readonly LegCut[] = [
  [-0.52, 1.2, 1.1, 0.35, 0],
  [-0.25, 1.9, 1.7, 0.85, 0.1],
  [0, 2.2, 1.9, 1.1, 0.35],
  [0.3, 2.3, 1.7, 1.2, 0.8],
  [0.6, 1.9, 1, 0.98, 1],
  [0.86, 0.95, 0.72, 0.66, 1.1],
  [1, 0.85, 1.5, 0.9, 1.5],
  [1.16, 0.85, 1.15, 0.85, 1.9],
  [1.55, 0.75, 0.86, 0.76, 2],
  [1.86, 0.74, 0.85, 0.74, 2],
];

const _at = new Vector3();

function legCuts(
  plan: readonly LegCut[],
  { top, knee, foot }: Joints,
  thick: number,
  thin: number,
  brawn: number,
  girth: number,
): Cut[] {
  return plan.map(([down, fore, hind, half, k]) => {
    if (down < 1) _at.lerpVectors(top, knee, down);
    else _at.lerpVectors(knee, foot, down - 1);
    // Muscle gathers at the trunk and leaves the joints lean.
    const g = down < 0.95 ? thick * (1 + (brawn - 1) * (1 - Math.max(0, down) ** 2)) : thin;
    // No knee is wider than the leg above it.
    const least = down > 0 && down < 0.95 ? 1.04 * thin : 0;
    const [a, b, c] = [fore * g, hind * g, half * g].map((n) => Math.max(n, least)) as [number, number, number];
    // Shoulder blade and thigh lie against the trunk, straight above their joint, and leave it on the way down.
    if (down < 0) _at.setZ(top.z);
    const side = Math.sign(top.x);
    const flush = side * Math.min(Math.abs(top.x), girth * 0.98 - c);
    _at.setX(lerp(flush, _at.x, smoothstep(-0.3, 0.45, down)));
    return cut([_at.z + a, _at.y], [_at.z - b, _at.y], c, k, _at.x);
  });
}

export function addLeg(s: QuadSculpt, leg: "fl" | "fr" | "bl" | "br"): void {
  const { shape, flesh, palette, jointOf } = s;
  const hind = leg.startsWith("b");
  const [thick, thin] = shape.legR;
  const lean = thin * (shape.stout ?? 1);
  const joints: Joints = { top: jointOf(`${leg}u`), knee: jointOf(`${leg}l`), foot: s.footOf(leg) };
  const girth = girthAt(s.outline, joints.top.z);
  const chain = ["body", `${leg}u`, `${leg}l`];
  flesh("leg", chain, legCuts(hind ? HIND : FORE, joints, thick, lean, shape.brawn ?? 1, girth), 8, {
    color: palette[0],
  });
  const { x, z } = joints.foot;
  const t = thin;
  const lower = [`${leg}l`];
  if (shape.feet === "hoof" || shape.feet === "fire") {
    // Fetlock and pastern slope forward to the hoof.
    const pastern = [
      cut([z + 0.95 * t, 2.9 * t], [z - 1.15 * t, 2.5 * t], 0.92 * t, 0, x),
      cut([z + 1.15 * t, 1.9 * t], [z - 0.65 * t, 1.5 * t], 0.8 * t, 0, x),
      cut([z + 1.4 * t, 1.2 * t], [z - 0.5 * t, 0.9 * t], 0.92 * t, 0, x),
    ];
    flesh("leg", lower, pastern, 7, { color: palette[0] });
    const hoof = [
      cut([z + 1.45 * t, 1.25 * t], [z - 0.6 * t, 0.9 * t], 0.98 * t, 0, x, { n: 2.3 }),
      cut([z + 1.95 * t, 0], [z - 0.85 * t, 0], 1.2 * t, 0, x, { n: 2.3 }),
    ];
    const look: Look =
      shape.feet === "fire"
        ? { q: 3, color: 0xff5a10, metal: 0, emis: 0.4 }
        : { q: 3, color: 0x1a1410, metal: 0, rough: 0.5 };
    s.solid(`${leg}l`, hoof, 8, look);
    return;
  }
  const p = t * (shape.headKind === "round" ? 0.85 : 1);
  const paw = [
    cut([z - 1.1 * p, 1.9 * p], [z - 1.3 * p, 0.05 * p], 0.85 * p, 0, x, { n: 2.5 }),
    cut([z + 0.2 * p, 2 * p], [z, 0], 1.15 * p, 0, x, { n: 2.5 }),
    cut([z + 1.4 * p, 1.5 * p], [z + 1.3 * p, 0], 1.38 * p, 0, x, { n: 2.7 }),
    cut([z + 2.3 * p, 1 * p], [z + 2.3 * p, 0], 1.2 * p, 0, x, { n: 2.7 }),
    cut([z + 2.65 * p, 0.5 * p], [z + 2.65 * p, 0.05 * p], 0.8 * p, 0, x, { n: 2.7 }),
  ];
  flesh("leg", lower, paw, 7, { color: palette[0] });
  if (shape.feet !== "claw" && shape.headKind !== "round") return;
  for (const toe of [-1, 0, 1]) {
    const long = shape.feet === "claw" ? 1.5 : 1;
    const claw = s.g.cone(0.26 * p * long, 1.3 * p * long, 4).rotateX(Math.PI / 2 + 0.35);
    const [right, up, fore] = [x + toe * 0.8 * p, 0.42 * p, z + (2.3 + 0.45 * long) * p];
    s.fix(`${leg}l`, claw.translate(right, up, fore), { q: 0, color: 0x1a1410, rough: 0.4 });
  }
}
